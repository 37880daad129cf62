/*
 * Ties three lists to the row, column and tier of a module and emits the whole place when the user
 * picks a number. The lists are filled from 0 upwards, so an index is also the coordinate, and
 * show() and place() convert nothing.
 */
#include "BFLAYOUT/window/coordinatelists.h"

#include "BFLAYOUT/window/look.h"

#include <QComboBox>
#include <QEvent>
#include <QLabel>

namespace {

// The captions and lists passed to the constructor must follow this order.
constexpr std::array Coordinates{&Place::Row, &Place::Col, &Place::Tier};

}

CoordinateLists::CoordinateLists(std::array<QLabel *, 3> captions, std::array<QComboBox *, 3> lists, const Place &last)
    : m_captions(captions)
    , m_lists(lists)
{
    for (size_t i = 0; i < Coordinates.size(); ++i) {
        for (int number = 0; number <= last.*Coordinates[i]; ++number)
            m_lists[i]->addItem(QString::number(number));
        m_lists[i]->setMinimumContentsLength(3);
        m_lists[i]->installEventFilter(this);
        // activated comes from the user alone, so show() does not emit chosen.
        connect(m_lists[i], &QComboBox::activated, this, [this] { Q_EMIT chosen(place()); });
    }
}

void CoordinateLists::show(const SurveyModule &module)
{
    m_stored = module.place;
    for (size_t i = 0; i < Coordinates.size(); ++i)
        m_lists[i]->setCurrentIndex(m_stored.*Coordinates[i]);
    setColorFlag(module);
}

void CoordinateLists::setColorFlag(const SurveyModule &module)
{
    for (QLabel *caption : m_captions)
        setTextColour(caption, module.placedByUser ? Look::Good : caption->palette().color(QPalette::ButtonText));
}

/// The wheel would move the module under a passing pointer.
bool CoordinateLists::eventFilter(QObject *, QEvent *event)
{
    if (event->type() != QEvent::Wheel)
        return false;
    event->ignore();
    return true;
}

Place CoordinateLists::place() const
{
    Place now = m_stored;
    // A list without a selection keeps the stored number. If Row 7 is stored and its list ends at
    // 5, choosing Tier 2 sends Row 7 with Tier 2.
    for (size_t i = 0; i < Coordinates.size(); ++i)
        if (m_lists[i]->currentIndex() >= 0)
            now.*Coordinates[i] = m_lists[i]->currentIndex();
    return now;
}
