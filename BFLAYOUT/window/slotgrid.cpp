/*
 * Fills a grid with the slots of one module and lays an editor over the card of the current one.
 * Row 0 is the heading, so slot i of the list stands in row i + 1. Moving to a cell, clicking,
 * tabbing in or typing all lead to enterSlot, which picks the kind of editor by the slot's action.
 * An entered card leaves through cardEntered, and the grid's own list changes only when showSlots
 * is called again.
 */
#include "BFLAYOUT/window/slotgrid.h"

#include "app/common/state/slottexts.h"
#include "BFLAYOUT/survey/codes.h"
#include "BFLAYOUT/window/look.h"

#include <QCoreApplication>
#include <QHeaderView>
#include <QKeyEvent>
#include <QPainter>
#include <QScopedValueRollback>

using namespace Qt::StringLiterals;

namespace {

// The visible columns must come first: showHeading hides everything from UnusedPortColumn on.
enum Column { SlotColumn, CardColumn, UnusedPortColumn, InitialCardColumn, ActionColumn, ColumnCount };

constexpr QColor ReservedBackground(0x8b, 0x97, 0xa6);

struct CellColours {
    QColor background;
    QColor text;
};

// Only the placeholder colour depends on the family. An action without a case of its own gets
// cyan.
CellColours coloursOf(int action, eSystemModel family)
{
    switch (action) {
    case eActionSlot::None:
        return {Qt::white, Qt::black};
    case eActionSlot::ToUpdate:
        return {Qt::white, Qt::red};
    case eActionSlot::MSDLPlaceHolder:
        return {Qt::white, family == Z1 ? QColor(255, 128, 0) : QColor(Qt::magenta)};
    case eActionSlot::Reserved:
        return {ReservedBackground, Qt::white};
    default:
        return {Qt::cyan, Qt::black};
    }
}

QString slotName(int slotNo, eSystemModel family)
{
    if (slotNo == Survey::PowerSupplySlot)
        return u"PWR"_s;
    // Only the older family names its controller slot; for the others that slot shows its number.
    return slotNo == Survey::ControllerSlot && family == Z1 ? u"Cont."_s : QString::number(slotNo);
}

}

SlotGrid::SlotGrid(QWidget *parent)
    : Grid(1, 1, parent)
    , m_editors(this)
{
    setSelectionMode(NoSelection); // the colours of a slot mean something
    setTabKeyNavigation(false);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    // The columns after the card are hidden, so the card column is the one that stretches.
    horizontalHeader()->setStretchLastSection(true);
    showHeading();

    connect(this, &Grid::enterCell, this, &SlotGrid::enterSlot);
    connect(this, &Grid::cellClicked, this, &SlotGrid::enterClickedSlot);
    connect(&m_editors, &CardEditors::status, this, &SlotGrid::status);
    connect(&m_editors, &CardEditors::cardEntered, this, [this](const QString &card) {
        // Keeps m_edited in step with the card before the signal goes out. If a receiver answers
        // with showSlots, the comparison there finds the slot as the editor knows it and leaves
        // the editor open.
        m_edited.CardID = card;
        Q_EMIT cardEntered(m_edited.SlotID, card);
    });
}

void SlotGrid::setUp(eSystemModel family, int editorIndex, const CardChoices &choices)
{
    m_family = family;
    m_choices = choices;
    m_editors.setIndex(editorIndex);
}

void SlotGrid::showHeading()
{
    setSize(1, ColumnCount);
    QFont bold = font();
    bold.setBold(true);
    int column = 0;
    for (const QString &heading : {u"Slot"_s, u"Eng. Code"_s, u"Hidden Eng. Code"_s}) {
        setText(0, column, heading);
        setColours(0, column, Look::Caption, Qt::white);
        item(0, column)->setTextAlignment(column == SlotColumn ? Qt::AlignRight | Qt::AlignVCenter : Qt::AlignCenter);
        item(0, column++)->setFont(bold);
    }
    for (column = UnusedPortColumn; column < ColumnCount; ++column)
        hideColumn(column);
}

void SlotGrid::showSlots(const QList<SurveySlot> &slots, Content content)
{
    // Resizing and setCurrentCell can move the current cell, which would lead to enterSlot and
    // open an editor in the middle of a refill. The guard falls back by itself on return.
    const QScopedValueRollback refreshing(bRefreshing, true);
    const int count = int(slots.size());
    // Keeps the row within the new list: with 3 slots, row 5 becomes 3 and no row (-1) becomes 1.
    // An empty list gives 0, and then no cell is made current.
    const int row = qMin(qMax(currentRow(), 1), count); // without a current slot the grid would take no keys
    m_slots = slots;
    m_content = content;
    setSize(count + 1, ColumnCount);
    for (int i = 0; i < count; ++i)
        showSlot(i + 1, slots[i]);
    setMaximumHeight(heightFor(count));
    updateGeometry();

    if (row > 0)
        setCurrentCell(row, CardColumn);
    // A slot that is gone or differs in what its comparison covers closes the editor. Unlike
    // hideEditor, this does not validate first, as the text belonged to the old slot.
    if (currentSlot() != m_edited)
        m_editors.hide();
}

void SlotGrid::showSlot(int row, const SurveySlot &slot)
{
    const bool board = m_content == JunctionBoards;
    const QString boardText = u"Junction Board"_s;
    setText(row, SlotColumn, board ? QString() : slotName(slot.Slot_No, m_family));
    setText(row, CardColumn, board ? boardText : slot.CardID);
    setText(row, UnusedPortColumn, slot.UnusedPort);
    setText(row, InitialCardColumn, board ? boardText : slot.CardIDInit);
    setText(row, ActionColumn, QString::number(slot.ActionToRun));

    // Junction boards are drawn in the plain colours of None, whatever action their slot carries.
    const auto [background, text] = coloursOf(board ? eActionSlot::None : slot.ActionToRun, m_family);
    setColours(row, SlotColumn, palette().color(QPalette::Window), Look::Caption);
    setColours(row, CardColumn, background, text);
    setColours(row, UnusedPortColumn, background, text);
    item(row, SlotColumn)->setTextAlignment(Qt::AlignRight | Qt::AlignVCenter);
    item(row, CardColumn)->setTextAlignment(Qt::AlignCenter);
}

std::optional<SurveySlot> SlotGrid::currentSlot() const
{
    // Without a current row this is -2 and on the heading -1; both give no slot.
    const int index = currentRow() - 1;
    return index >= 0 && index < m_slots.size() ? std::optional(m_slots[index]) : std::nullopt;
}

void SlotGrid::enterSlot()
{
    if (bRefreshing || !isVisible())
        return;
    // Must come before the current slot is read: validating the old editor may report a card, and
    // a receiver may refill the grid in response.
    hideEditor(); // the arrow keys of an editor lead here, too
    const std::optional<SurveySlot> slot = currentSlot();
    if (!slot || m_content == JunctionBoards)
        return;
    // Also sent for a reserved slot, which then gets no editor.
    Q_EMIT editorOpened();
    if (slot->CardID == SlotText::Reserved)
        return;

    const int row = currentRow();
    m_edited = *slot;
    // A slot without an action takes free text. Any other offers the choices that the function
    // given to setUp returns for it.
    if (slot->ActionToRun == eActionSlot::None) {
        m_editors.openTextBox(*item(row, CardColumn));
    } else {
        const QStringList choices = m_choices(*slot);
        m_editors.openList(*item(row, CardColumn), choices);
    }
}

void SlotGrid::openEditorIfNone()
{
    if (!m_editors.openEditor())
        enterSlot();
}

/// A click on its number enters a slot as well, though that cell cannot be the current one.
void SlotGrid::enterClickedSlot(int row)
{
    if (row == 0)
        return;
    // A click on the row that is already current moves no cell, so enterSlot has to be reached
    // through openEditorIfNone. If the move did open an editor, that one is kept.
    setCurrentCell(row, CardColumn);
    openEditorIfNone();
}

void SlotGrid::hideEditor()
{
    m_editors.validate();
    m_editors.hide();
}

int SlotGrid::heightFor(int slots) const
{
    // The heading counts as one more row: 4 slots need 5 row heights plus the frame above and
    // below.
    return (slots + 1) * verticalHeader()->defaultSectionSize() + 2 * frameWidth();
}

QSize SlotGrid::sizeHint() const
{
    return {fontMetrics().horizontalAdvance(u'0') * 34, heightFor(int(m_slots.size()))};
}

QSize SlotGrid::minimumSizeHint() const
{
    return {sizeHint().width(), Grid::minimumSizeHint().height()}; // its rows can scroll, its columns cannot
}

void SlotGrid::focusInEvent(QFocusEvent *event)
{
    // Focus gained by the mouse is left out, since enterClickedSlot then opens the editor for the
    // row that was clicked.
    const bool byKeyboard = event->reason() == Qt::TabFocusReason || event->reason() == Qt::BacktabFocusReason;
    Grid::focusInEvent(event);
    if (byKeyboard)
        openEditorIfNone();
    // The frame lines in paintEvent depend on the focus, so gaining or losing it needs a repaint.
    viewport()->update();
}

void SlotGrid::focusOutEvent(QFocusEvent *event)
{
    Grid::focusOutEvent(event);
    viewport()->update();
}

/// Enter leads into the editor. So do a letter and what is pasted, which then replace the card.
void SlotGrid::keyPressEvent(QKeyEvent *event)
{
    const bool enter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    const bool letter = !event->text().isEmpty() && event->text().front().isPrint() && !isWithAlt(*event);
    if (!enter && !letter && !event->matches(QKeySequence::Paste))
        return Grid::keyPressEvent(event);
    // Without this return the key would be sent to the editor again and could travel back and
    // forth between the two.
    if (QWidget *editor = m_editors.openEditor(); editor && editor->hasFocus())
        return; // it has passed the key on

    openEditorIfNone();
    if (QWidget *editor = m_editors.openEditor()) {
        editor->setFocus(Qt::TabFocusReason); // which selects its text
        // Enter has done its work by opening the editor. A letter or a paste is delivered now and
        // replaces the selected text.
        if (!enter)
            QCoreApplication::sendEvent(editor, event);
    }
}

/// Heavier lines mark the grid that has the focus.
void SlotGrid::paintEvent(QPaintEvent *event)
{
    Grid::paintEvent(event);
    if (!hasFocus())
        return;
    // A scroll area paints on its viewport, not on the widget itself.
    QPainter painter(viewport());
    painter.setPen(QPen(Look::Rule.darker(115), 2));
    for (int row = 1; row < rowCount(); ++row)
        painter.drawRect(visualItemRect(item(row, CardColumn)).adjusted(0, 0, 1, 1));
}

void SlotGrid::resizeEvent(QResizeEvent *event)
{
    Grid::resizeEvent(event);
    // A sixth of the width, but never less than the longest slot name with a margin: at a width of
    // 300 that is 50 pixels, if "Cont." and 16 pixels fit into it.
    setColumnWidth(SlotColumn, qMax(width() / 6, fontMetrics().horizontalAdvance(u"Cont."_s) + 16));
}
