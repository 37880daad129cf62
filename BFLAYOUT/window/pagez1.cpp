/*
 * Shows one module with its identity, segments, place, slots and the layout matrix, and passes
 * edits on to the rules. The constructor's steps lean on each other: first the form, then the
 * check boxes and coordinate lists, then their sizes and connections. display() takes m_module
 * from the survey and hands one set of texts to the parts, where a text without a value hides its
 * controls. The connected functions read m_module when they are called, so an edit goes to the
 * module on view.
 */
#include "BFLAYOUT/window/pagez1.h"
#include "ui_pagez1.h"

#include "BFLAYOUT/rules/cardedits.h"
#include "BFLAYOUT/rules/layoutmatrix.h"
#include "BFLAYOUT/rules/moduleedits.h"
#include "BFLAYOUT/rules/moduletexts.h"
#include "BFLAYOUT/survey/codes.h"
#include "BFLAYOUT/window/coordinatelists.h"
#include "BFLAYOUT/window/look.h"
#include "platform/windows/windows.h"

#include <QFontDatabase>
#include <QKeyEvent>

using namespace Qt::StringLiterals;

namespace {

constexpr Place LastPlaceZ1{.Row = 10, .Col = 63, .Tier = 3};
constexpr int MostSlots = 20;

void showValue(QLabel *caption, QLabel *value, const std::optional<QString> &text)
{
    // No text hides the caption with its value; an empty text leaves both in place with nothing
    // after the caption.
    caption->setVisible(text.has_value());
    value->setVisible(text.has_value());
    value->setText(text.value_or(QString()));
}

void showState(QCheckBox *box, std::optional<bool> ticked)
{
    box->setVisible(ticked.has_value());
    box->setChecked(ticked.value_or(false));
}

}

PageZ1::PageZ1(std::shared_ptr<OpenSurvey> survey, const PageOptions &options)
    : ModulePage(std::move(survey), options)
    , ui(std::make_unique<Ui::PageZ1>())
{
    ui->setupUi(this);
    chkBlock = {ui->chkBlock_0, ui->chkBlock_1, ui->chkBlock_2, ui->chkBlock_3};
    m_coordinates = std::make_unique<CoordinateLists>(
        std::array{ui->lbRow, ui->lbCol, ui->lbTier}, std::array{ui->cboRow, ui->cboCol, ui->cboTier}, LastPlaceZ1);
    setPager({ui->cmdPrevious, ui->lbPage, ui->cmdNext, u"First Module"_s, u"Last Module"_s});
    arrange();
    connectEdits();
    if (options.bEditAll)
        connectQuestions();
}

PageZ1::~PageZ1() = default;

void PageZ1::arrange()
{
    applyLook(this);
    for (QWidget *control : ui->fraModule_0->findChildren<QWidget *>(Qt::FindDirectChildrenOnly))
        keepRoom(control);
    // Reckoned from MostSlots and not from the module on view, so the least height is the same for
    // each. Margin and frame count twice, for top and bottom, with the top margin taken for both.
    ui->fraSlots->setMinimumHeight(ui->grdSlots->heightFor(MostSlots)
        + ui->fraSlots->layout()->contentsMargins().top() * 2 + ui->fraSlots->frameWidth() * 2);

    // Each box stands below the superloop of its segment.
    QFont fixed = QFontDatabase::systemFont(QFontDatabase::FixedFont);
    fixed.setPointSizeF(QFontInfo(font()).pointSizeF() * 1.1);
    fixed.setBold(true);
    ui->lbSUPLvalue->setFont(fixed);
    ui->lbSUPLvalue->setText(u"000 000 000 000"_s); // lower without one, and the window is fitted before the first
    // Three digits and a blank are the step from one superloop to the next in lbSUPLvalue, so the
    // widths have to come from its font.
    for (QCheckBox *box : chkBlock)
        box->setFixedWidth(QFontMetrics(fixed).horizontalAdvance(u"000 "_s));
}

void PageZ1::connectEdits()
{
    ui->grdSlots->setUp(Z1, 0, [this](const SurveySlot &slot) { return LoadCardChoicesZ1(survey(), m_module, slot); });
    addGrid(ui->grdSlots);

    connect(m_coordinates.get(), &CoordinateLists::chosen, this, [this](const Place &place) {
        Q_EMIT status({});
        apply([&] {
            ChangeCoordinates(survey(), m_module.ModuleID, place);
            return true;
        });
    });

    ui->chkCPU->installEventFilter(this);
    connect(ui->chkCPU, &QCheckBox::clicked, this, &PageZ1::switchCpu);
    for (int segment = 0; segment < SegmentCount; ++segment) {
        chkBlock[segment]->installEventFilter(this);
        connect(chkBlock[segment], &QCheckBox::clicked, this, [this, segment](bool blocking) {
            apply([&] {
                SwitchBlockingSupl(survey(), m_module.SEG[segment], blocking);
                return true;
            });
        });
    }
}

void PageZ1::connectQuestions()
{
    // The function given as change answers whether there was an edit; on false apply() takes back
    // what it did and refills the page.
    const auto offer = [this](ValueLabel *label, ValueLabel::Gesture gesture, auto change) {
        label->makeEditable(gesture);
        connect(label, &ValueLabel::changeWanted, this,
            [this, change] { apply([&] { return change(survey(), m_module); }); });
    };
    offer(ui->lbConnectedAstxt, ValueLabel::DoubleClick, ChangeConnectedAs);
    offer(ui->lbLocationtxt, ValueLabel::Click, ChangeLocation);
    offer(ui->lbSUPLvalue, ValueLabel::DoubleClick, ChangeSuperloops);
}

void PageZ1::display()
{
    m_module = turnTo(survey().rsAllModules());
    const PageTextsZ1 texts = describeModule(survey(), m_module);
    showIdentity(texts);
    showSegments(texts);
    m_coordinates->show(m_module);
    ui->rchLayoutMatrix->setRtf(layoutMatrixDocument(BuildLayoutMatrixRTF(survey(), m_module.ModuleID)));
    ui->grdSlots->showSlots(survey().slotsOf(m_module.ModuleID),
        m_module.Type1 == eModuleKind::InterGroup ? SlotGrid::JunctionBoards : SlotGrid::Cards);
}

void PageZ1::setColorFlag()
{
    m_coordinates->setColorFlag(m_module);
}

void PageZ1::showIdentity(const PageTextsZ1 &texts)
{
    ui->lbModuletxt->setText(moduleText(m_module));
    ui->lbTypetxt->setText(texts.type);
    ui->lbEngCodetxt->setText(texts.engCode);
    showValue(ui->lbGroup, ui->lbGrouptxt, texts.group);
    showValue(ui->lbModuleNo, ui->lbModuleNotxt, texts.moduleNo);
    showValue(ui->lbConnectedAs, ui->lbConnectedAstxt, texts.connectedAs);
    showValue(ui->lbLocation, ui->lbLocationtxt, texts.location);
    showValue(ui->lbModel, ui->lbModeltxt, texts.model);
    showState(ui->chkCPU, texts.containsCpu);
    ui->chkCPU->setEnabled(texts.cpuCanMove);
}

void PageZ1::showSegments(const PageTextsZ1 &texts)
{
    showValue(ui->lbSUPLheader, ui->lbSUPLvalue, texts.superloops);
    ui->lbBlocking->setVisible(texts.hasSegments);
    for (int segment = 0; segment < SegmentCount; ++segment) {
        showState(chkBlock[segment], texts.blocking[segment]);
        // A segment without a value compares unequal to true and gets the second text, but
        // showState() has hidden its box by then.
        chkBlock[segment]->setToolTip(texts.blocking[segment] == true
                ? u"Blocking by default when Superloop controls more than two segments"_s
                : u"Non-blocking by default when Superloop controls more two segments or less"_s);
    }
}

void PageZ1::switchCpu(bool intoGroup)
{
    // Declared outside the edit because the status below needs it; it holds a value whenever
    // apply() gives true.
    std::optional<GroupExchange> move;
    const bool moved = apply([&] {
        const Pointer hourglass;
        move = exchangeGroups(survey(), m_module.GroupID, intoGroup);
        if (!move)
            return false;
        // The object is made before processorMoves goes out and puts the cards back after it, so
        // slots connected directly to the signal run while the exchange can still be taken back.
        // When putBack() gives false, the exchange is undone too and display() resets the check
        // box.
        const MovedCards cards(survey(), *move);
        Q_EMIT processorMoves(*move);
        return cards.putBack(survey());
    });
    if (moved)
        Q_EMIT status(u"CPU set in Group #%1"_s.arg(move->taking.GroupID));
}

/// Enter changes a check box as the space bar does. Its press counts: the release may be that of a closing box.
bool PageZ1::eventFilter(QObject *box, QEvent *event)
{
    if (event->type() != QEvent::KeyPress)
        return false;
    const auto *press = static_cast<QKeyEvent *>(event);
    if (press->key() != Qt::Key_Return && press->key() != Qt::Key_Enter)
        return false;
    // A key held down repeats its press and would flip the box again and again, so only the first
    // counts. click() sends clicked as the mouse does, which starts the edit. The cast holds
    // because the filter is installed on check boxes alone.
    if (!press->isAutoRepeat())
        static_cast<QCheckBox *>(box)->click();
    // Repeats are swallowed too, so that Enter does not go on to the box or its parents.
    return true;
}
