/*
 * Pages through the modules, closes the editors of the other grids when one opens, and runs the
 * edits of the derived pages. m_position holds the place; it is brought into range when display()
 * asks for its module by turnTo(), which calls showPosition(). An edit goes through store() or,
 * when the controls must follow, through apply(). setPager() has to come before the first
 * display(), since showPosition() uses the pager's controls.
 */
#include "BFLAYOUT/window/modulepage.h"

#include "BFLAYOUT/rules/cardedits.h"
#include "BFLAYOUT/window/slotgrid.h"
#include "platform/boxes/boxes.h"
#include "platform/error/error.h"
#include "platform/text/typed.h"

#include <QLabel>
#include <QPushButton>

using namespace Qt::StringLiterals;

ModulePage::ModulePage(std::shared_ptr<OpenSurvey> survey, PageOptions options)
    : m_survey(std::move(survey))
    , m_options(std::move(options))
{
}

void ModulePage::setPager(const Pager &pager)
{
    m_pager = pager;
    connect(pager.previous, &QPushButton::clicked, this, [this] { turn(-1); });
    connect(pager.next, &QPushButton::clicked, this, [this] { turn(1); });
}

void ModulePage::addGrid(SlotGrid *grid)
{
    m_grids.append(grid);
    connect(grid, &SlotGrid::status, this, &ModulePage::status);
    connect(grid, &SlotGrid::cellClicked, this, &ModulePage::ClickGridCell);
    connect(grid, &SlotGrid::editorOpened, this, [this, grid] {
        for (SlotGrid *other : std::as_const(m_grids))
            if (other != grid)
                other->hideEditor();
    });
    connect(grid, &SlotGrid::cardEntered, this, [this](int slotId, const QString &card) {
        const QString fault = faultInOrder(card);
        // A faulty card also goes through apply(): the edit gives false, nothing is saved, and
        // display() fills the grid from the survey again.
        apply([&] {
            if (fault.isEmpty())
                SaveSlotChange(survey(), slotId, card);
            return fault.isEmpty();
        });
        if (!fault.isEmpty())
            Q_EMIT status(fault);
    });
}

void ModulePage::validateEditors()
{
    for (SlotGrid *grid : std::as_const(m_grids))
        grid->validateEditor();
}

void ModulePage::focusPageButton()
{
    (m_pager.next->isEnabled() ? m_pager.next : m_pager.previous)->setFocus();
}

void ModulePage::turn(int step)
{
    for (SlotGrid *grid : std::as_const(m_grids))
        grid->hideEditor();
    // May run past either end: at 3/3 a step on gives 3, which showPosition() bounds to 2 again.
    m_position += step;
    display();
}

void ModulePage::showPosition(int count)
{
    if (count == 0) // the file was emptied behind the window's back
        throw Error(Error::NoSuchItem);
    m_position = qBound(0, m_position, count - 1);
    const QString text = u"%1/%2"_s.arg(m_position + 1).arg(count);
    // With the same place and count nothing is sent, so a refill after an edit does not wipe the
    // status.
    if (m_pager.label->text() == text)
        return;

    const bool first = m_position == 0;
    const bool last = m_position == count - 1;
    m_pager.label->setText(text);
    Q_EMIT status(first ? m_pager.firstText : last ? m_pager.lastText : QString());

    // A button that is disabled with the focus would pass it on to the slots.
    m_pager.previous->setEnabled(true);
    m_pager.next->setEnabled(true);
    if (first && m_pager.previous->hasFocus())
        m_pager.next->setFocus();
    else if (last && m_pager.next->hasFocus())
        m_pager.previous->setFocus();
    m_pager.previous->setEnabled(!first);
    m_pager.next->setEnabled(!last);
}

bool ModulePage::store(const std::function<bool()> &edit)
{
    // An edit that comes to nothing leaves together() by an exception, as a failure does, so its
    // changes are taken back. NoEdit is not an Error, so no message is shown.
    struct NoEdit { };
    try {
        m_survey->together([&] {
            if (!edit())
                throw NoEdit();
        });
    } catch (const NoEdit &) {
        return false;
    } catch (const Error &failure) {
        QString text = u"Error occured. Changed can not be recorded"_s;
        if (!failure.description.isEmpty())
            text += u'\r' + failure.description;
        dialogs().ask({.text = text, .icon = Icon::Exclamation, .title = u"Database error"_s});
        display();
        return false;
    }
    Q_EMIT edited();
    return true;
}

bool ModulePage::apply(const std::function<bool()> &edit)
{
    const bool changed = store(edit);
    display();
    return changed;
}
