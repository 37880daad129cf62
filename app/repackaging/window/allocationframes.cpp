/*
 * Shows an Allocation in two frames of boxes and passes on what the user types. arrange() fits
 * wording, rows and column widths to the rules of the site, then calls showValues(), which is
 * enough by itself after each later change. The widget keeps no numbers of its own: typing emits
 * edited(), the owner updates the Allocation, and showValues() brings the result back into the
 * boxes.
 */
#include "app/repackaging/window/allocationframes.h"

#include "platform/windows/windows.h"
#include "ui_allocationframes.h"

#include <QFocusEvent>

using namespace Qt::StringLiterals;

namespace {

void setShown(bool shown, std::initializer_list<QWidget *> controls)
{
    for (QWidget *control : controls)
        control->setVisible(shown);
}

// Serves both to measure the label and to fill it, so that the reserved width fits the real
// wording.
QString splitCaption(const QString &ports)
{
    return u"Allocate %1 wired for analog ports as"_s.arg(ports);
}

}

AllocationFrames::AllocationFrames(QWidget *parent)
    : QWidget(parent)
    , m_ui(std::make_unique<Ui::AllocationFrames>())
{
    m_ui->setupUi(this);
    // Must stand in the order of the Wired::Box values, because box() uses them as an index. One
    // box too few would leave a null pointer at the end.
    m_boxes = {m_ui->txtAnalogueAllocated, m_ui->txtDigitalAllocated, m_ui->txtCLASSAllocated, m_ui->txtSplitForCLASS,
        m_ui->txtSplitForAnalog, m_ui->txtAcdAgentAllocated, m_ui->txtASTAllocated};

    for (const Wired::Box each : Wired::boxes) {
        box(each)->installEventFilter(this);
        // textEdited, unlike textChanged, is not emitted by setText(), so showValues() can write
        // to the boxes without setting off another edit.
        connect(
            box(each), &QLineEdit::textEdited, this, [this, each](const QString &text) { Q_EMIT edited(each, text); });
    }
}

// Defined here because unique_ptr needs the complete Ui::AllocationFrames to delete it, and the
// header only declares that class.
AllocationFrames::~AllocationFrames() = default;

void AllocationFrames::word(const AllocationRules &rules)
{
    const bool tns = rules.countsTns;
    const QString wiredFor = tns ? u"Wired for %1 users"_s : u"Slots wired for %1 users"_s;
    if (rules.showsQuantity)
        m_ui->fraWiredAlloc->setTitle(tns ? u"Unequipped TNs Allocation"_s : u"Unequipped IPE Slots Allocation"_s);
    m_ui->plWiredToAllocate->setText(tns ? u"Total no. of Spare TNs"_s : u"Total no. of unequipped slots detected"_s);
    m_ui->plDigitalAllocated->setText(wiredFor.arg(u"digital"));
    m_ui->plAnalogueAllocated->setText(wiredFor.arg(u"analogue"));
    m_ui->plCLASSAllocated->setText(wiredFor.arg(u"CLASS"));
    m_ui->plNotAllocated->setText(tns ? u"Spare TNs remaining"_s : u"Spare slots remaining"_s);
}

void AllocationFrames::arrange(const Allocation &allocation)
{
    const AllocationRules &rules = allocation.rules();
    const Ui::AllocationFrames &ui = *m_ui;
    word(rules);
    ui.txtWiredForToAllocate->setText(rules.quantity);

    const bool hasSlots = rules.hasRows && !rules.countsTns;
    setShown(rules.showsQuantity, {ui.plWiredToAllocate, ui.txtWiredForToAllocate});
    setShown(rules.hasRows,
        {ui.plDigitalAllocated, ui.plEqual, ui.txtDigitalAllocated, ui.plAnalogueAllocated, ui.plPlus1,
            ui.txtAnalogueAllocated, ui.plNotAllocated, ui.plPlus2, ui.txtNotAllocated});
    setShown(hasSlots, {ui.lbTime_1, ui.lbTime_2, ui.plDigitalAllocatedTotal});
    // The analogue total has two labels, one for each layout. Just one of them may show, and
    // showValues() chooses the one to fill by the same test.
    setShown(hasSlots && !allocation.hasSplitLayout(), {ui.plAnalogueAllocatedTotal});
    setShown(hasSlots && allocation.hasSplitLayout(), {ui.plAnalogueAllocatedTotalTemp});
    setShown(allocation.isShown(Wired::Class), {ui.plCLASSAllocated, ui.plPlus3, ui.txtCLASSAllocated});
    arrangeAgents(rules);

    // The split row keeps its room, so that nothing moves while the user types.
    keepRoom(ui.splitRow, rules.hasRows && rules.splitsAnalogue);
    // Room for four digits from the start, so that a total going from 8 to 16 does not widen the
    // label.
    ui.plSplitAnal1->setMinimumWidth(fontMetrics().horizontalAdvance(splitCaption(u"0000"_s)));
    showValues(allocation);
}

void AllocationFrames::arrangeAgents(const AllocationRules &rules)
{
    const Ui::AllocationFrames &ui = *m_ui;
    // What counts is whether there is a maximum, not its size: a maximum of 0 still shows its row,
    // with "Max. 0". The second frame goes only when both are absent.
    setShown(rules.maxAcdAgents.has_value(), {ui.plAcdAgentAllocated, ui.txtAcdAgentAllocated, ui.lbAcdAgenttoAlloc});
    setShown(rules.maxAst.has_value(), {ui.plASTAllocated, ui.txtASTAllocated, ui.lbASTtoAlloc});
    setShown(rules.maxAcdAgents || rules.maxAst, {ui.fraWiredAlloc2});
    for (const auto &[label, maximum] :
        {std::pair(ui.lbAcdAgenttoAlloc, rules.maxAcdAgents), {ui.lbASTtoAlloc, rules.maxAst}}) {
        label->setText(u"Max. %1"_s.arg(maximum.value_or(0)));
        label->setToolTip(label->text());
    }

    // The boxes of both frames stand one below the other.
    const int factor = ui.lbTime_1->sizeHint().width();
    const int total = ui.plDigitalAllocatedTotal->minimumWidth();
    ui.telephoneRows->setColumnMinimumWidth(3, factor);
    ui.telephoneRows->setColumnMinimumWidth(4, total);
    // One column here spans two columns and the gap between them above: with a factor of 10, a
    // spacing of 6 and a total of 40 it gets 56.
    ui.agentRows->setColumnMinimumWidth(2, factor + ui.telephoneRows->horizontalSpacing() + total);
}

void AllocationFrames::showValues(const Allocation &allocation)
{
    for (const Wired::Box each : Wired::boxes)
        if (box(each)->text() != allocation.text(each)) // else the caret stays where it is
            box(each)->setText(allocation.text(each));

    const QString analoguePorts = allocation.total(Wired::Analogue);
    (allocation.hasSplitLayout() ? m_ui->plAnalogueAllocatedTotalTemp : m_ui->plAnalogueAllocatedTotal)
        ->setText(analoguePorts);
    m_ui->plDigitalAllocatedTotal->setText(allocation.total(Wired::Digital));
    m_ui->txtNotAllocated->setText(allocation.remainder());
    m_ui->plSplitAnal1->setText(splitCaption(analoguePorts));
    // Decided at each change, as the row can come and go with the numbers typed; arrange() has
    // settled whether it keeps its room while hidden.
    m_ui->splitRow->setVisible(allocation.isShown(Wired::SplitAnalogue));
}

/// What the user types into a box takes the place of its number.
bool AllocationFrames::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::FocusIn) {
        // The cast holds because the filter is installed on the line edits alone.
        auto *entered = static_cast<QLineEdit *>(watched);
        const Qt::FocusReason reason = static_cast<QFocusEvent *>(event)->reason();
        // Selecting at once would be undone by the mouse press that follows, so the call is queued
        // behind it. OtherFocusReason is what a plain setFocus() gives, as when the window turns
        // to the first empty box. Tab needs nothing here, since QLineEdit then selects its text
        // itself.
        if (reason == Qt::MouseFocusReason) // the click itself is yet to set the caret
            QMetaObject::invokeMethod(entered, &QLineEdit::selectAll, Qt::QueuedConnection);
        else if (reason == Qt::OtherFocusReason)
            entered->selectAll();
    }
    // The event is not consumed, so the box still handles its own focus change.
    return QWidget::eventFilter(watched, event);
}
