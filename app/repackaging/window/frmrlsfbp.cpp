#include "app/repackaging/window/frmrlsfbp.h"

#include "app/common/showfailure.h"
#include "app/orderfile/generateupload.h"
#include "app/refdata/predicates.h"
#include "app/repackaging/billofmaterials.h"
#include "app/repackaging/servicelevels.h"
#include "app/reports/output/outputchecks.h"
#include "app/reports/output/reportcommands.h"
#include "app/reports/reportupdates.h"
#include "MSGBOXOK/clsmsgboxok.h"
#include "platform/settings/settings.h"

#include <QLineEdit>
#include <QScopedValueRollback>
#include <QScreen>
#include <QScrollBar>
#include <QShortcut>

using namespace Qt::StringLiterals;

namespace {

constexpr int HelpTopic = 110;
constexpr int ReportsHeight = 440; // where the screen has the room
constexpr int LeastReportsHeight = 200; // else all controls scroll
constexpr int FrameWidth = 8; // of the desktop's own frame, left and right together

QString identifierOf(const Program &program)
{
    return isKnownBySerialNo(program.load) ? program.site.glbSerialNo : program.site.glbSiteId;
}

}

frmRlsFBP::frmRlsFBP(Program &program)
    : m_program(program)
    , m_repackaging(program)
    , m_reports(*this, m_repackaging.source)
    , m_survey(program)
{
    setupUi(this);
    letControlsScroll(*this);
    orderTabStops();
    connectCommands();

    // The reports take what room is left. If they asked for more, a window that is being maximised would resize itself.
    QSizePolicy leftOver(QSizePolicy::Ignored, QSizePolicy::Ignored);
    leftOver.setRetainSizeWhenHidden(true);
    PicContainer->setSizePolicy(leftOver);
    arrangeReports();
}

/// The boxes of the allocation have their own order, in the middle of the window's.
void frmRlsFBP::orderTabStops()
{
    QWidgetList stops = {lstService, txtLostPkg, cmdOptionalSelect};
    for (const Wired::Box box : {Wired::Digital, Wired::Analogue, Wired::SplitAnalogue, Wired::SplitClass, Wired::Class,
             Wired::AcdAgents, Wired::Ast})
        stops.append(allocationFrames->box(box));
    stops += {chkViewRawData, cmdPreView, cmdSave_0, cmdSave_1, cmdPrint_0, cmdPrint_1, cmdSiteSurvey, cmdGenUpLoad,
        cmdExit, tabReport, rchReport_0, rchReport_1};
    for (qsizetype i = 1; i < stops.size(); ++i)
        setTabOrder(stops[i - 1], stops[i]);
}

void frmRlsFBP::connectCommands()
{
    const struct {
        Command command;
        QPushButton *button;
        QAction *item;
    } outputs[] = {
        {Command::Upload, cmdGenUpLoad, mnuGenerateUpload},
        {Command::SaveSummary, cmdSave_0, mnuSave},
        {Command::PrintSummary, cmdPrint_0, mnuPrint},
        {Command::SaveDetails, cmdSave_1, mnuSaveDetails},
        {Command::PrintDetails, cmdPrint_1, mnuPrintDetails},
    };
    // Neither a menu, a button's key nor another window takes the focus from the box that is being edited.
    for (const auto &output : outputs) {
        const auto runCommand = [this, command = output.command] {
            applyPendingBoxes();
            run(command);
        };
        connect(output.button, &QPushButton::clicked, this, runCommand);
        connect(output.item, &QAction::triggered, this, runCommand);
    }

    connect(mnuBOM, &QAction::triggered, this, &frmRlsFBP::exportBom);
    connect(cmdSiteSurvey, &QPushButton::clicked, this, &frmRlsFBP::openSiteSurvey);
    connect(mnuSiteSurvey, &QAction::triggered, this, &frmRlsFBP::openSiteSurvey);
    connect(cmdExit, &QPushButton::clicked, this, [this] { unload(); });
    connect(mnuExit, &QAction::triggered, cmdExit, &QPushButton::click);
    connect(cmdPreView, &QPushButton::clicked, this, &frmRlsFBP::toggleReports);
    connect(tabReport, &QTabWidget::currentChanged, this, &frmRlsFBP::showCommandsOf);
    connect(tabReport, &QTabWidget::currentChanged, this, &frmRlsFBP::bringReportUpToDate);
    connect(cmdrebuildDetails, &QPushButton::clicked, this, [this] { m_reports.rebuild(Report::Detailed); });
    connect(&m_survey, &SurveyHost::changed, this, [this] { m_reports.rebuild(Report::Detailed); });
    connect(&m_survey, &SurveyHost::entered, this, [this] { applyPendingBoxes(); });
    connect(new QShortcut(QKeySequence(Qt::Key_F1), this), &QShortcut::activated, this, [] { showHelp(HelpTopic); });
}

/// Only when the controls show the choices that the window opens with.
void frmRlsFBP::connectChoices()
{
    connect(lstService, &QListWidget::itemSelectionChanged, this, &frmRlsFBP::levelSelected);
    connect(lstService, &QListWidget::itemClicked, this, &frmRlsFBP::levelSelected); // the same level once more
    connect(allocationFrames, &AllocationFrames::edited, this, &frmRlsFBP::allocationEdited);
    connect(this, &FormWindow::lostFocus, this, &frmRlsFBP::focusLeft);
    connect(mOptionalChoices.get(), &clsOptionalChoices::ExitingForm, this, &frmRlsFBP::optionalFeaturesClosed);
    connect(cmdOptionalSelect, &QPushButton::clicked, this, [this] {
        if (!mb_Rebuilding)
            mOptionalChoices->show();
    });
    connect(chkViewRawData, &QCheckBox::toggled, this, [this](bool ticked) {
        m_repackaging.choices.chkViewRawData = ticked;
        m_reports.updateSummary(updateSummarySwitchData);
    });
}

void frmRlsFBP::opened()
{
    const Settings store(u"Zarvello"_s);
    m_repackaging.choices.chkViewRawData = store.number(u"UpgScreen"_s, u"PrintSLTCNT"_s, 0) == 1;
    m_repackaging.choices.ResultType = zvHistSwCheck1->ResultType;
    chkViewRawData->setChecked(m_repackaging.choices.chkViewRawData);
    if (!m_repackaging.open()) {
        unload();
        return;
    }

    showDetails();
    showServiceLevels();
    offerOptionalFeatures();
    allocationFrames->arrange(m_repackaging.allocation());
    connectChoices();

    m_reports.clear();
    buildSurvey();
    m_reports.rebuild(Report::Summary);
    m_reports.rebuild(Report::Detailed);

    // An empty box that has the focus unasked would become 0 at the user's first click elsewhere.
    if (!lstService->isEnabled())
        chkViewRawData->setFocus();

    fitToControls();
    if (store.number(u"UpgScreen"_s, u"Maximized"_s, 0) == 2)
        setWindowState(Qt::WindowMaximized);
}

bool frmRlsFBP::queryUnload(CloseReason)
{
    mOptionalChoices.reset();
    m_survey.release();
    return true;
}

void frmRlsFBP::showDetails()
{
    const LoadState &load = m_program.load;
    const LoadedSite &site = m_program.site;
    setWindowTitle(load.glbOperationDescription + u" - "_s + load.glbLoad.sFileName);
    plSystemID->setText(isKnownBySerialNo(load) ? u"Serial No."_s : u"Site ID."_s);
    plSystemIDText->setText(identifierOf(m_program));
    plSystemTypeText->setText(site.glbSysType);
    plReleaseText->setText(site.glbReleaseDisplay);
    plGenericText->setText(site.glbSysGeneric);
    plCPUText->setText(site.glbCpuConfig.sCpu);

    cmdGenUpLoad->setText(
        load.isUpgrade() ? u"Generate an Upload file for &KQ"_s : u"Generate Site-Survey File only for &KQ"_s);
    cmdGenUpLoad->setEnabled(HasEquipmentSections(site));
    mnuGenerateUpload->setText(cmdGenUpLoad->text());
    mnuGenerateUpload->setEnabled(cmdGenUpLoad->isEnabled());
}

void frmRlsFBP::showServiceLevels()
{
    lbEquivFound->setText(m_repackaging.choices.lbEquivFound);
    lstService->addItems(desiredLevels(m_program.site) << QString());
    lstService->setCurrentRow(0);
    lstService->setEnabled(m_program.load.isUpgrade() || !isKnownBySerialNo(m_program.load));
    showLostFeatures();
}

void frmRlsFBP::offerOptionalFeatures()
{
    mOptionalChoices = createComponent<clsOptionalChoices>(u"zvChoiceDesk80.clsOptionalChoices"_s);
    const QList<clsSwFeature> &features = m_repackaging.choices.colOptionalDetected;
    for (const clsSwFeature &feature : features)
        mOptionalChoices->AddFeat(feature.Number, feature.Mnemonic, feature.Desired, feature.Description);
    cmdOptionalSelect->setVisible(isKnownBySerialNo(m_program.load));
    cmdOptionalSelect->setEnabled(!features.isEmpty() && lstService->isEnabled());
}

void frmRlsFBP::buildSurvey()
{
    const bool built = m_survey.build();
    cmdSiteSurvey->setVisible(m_survey.hasWindow());
    mnuSiteSurvey->setVisible(m_survey.hasWindow());
    cmdSiteSurvey->setEnabled(built);
    mnuSiteSurvey->setEnabled(built);
    mnuBOM->setEnabled(built);
    m_reports.enableCommands(Report::Detailed, built);
}

// Service level and optional features

void frmRlsFBP::levelSelected()
{
    // One level is always chosen: the empty entry at the end stands for the one above it.
    const int lastLevel = lstService->count() - 2;
    const QList<QListWidgetItem *> selected = lstService->selectedItems();
    const int place = selected.isEmpty() ? lstService->currentRow() : lstService->row(selected.first());
    if (lastLevel < 0)
        return;
    if (selected.isEmpty() || place > lastLevel) {
        lstService->setCurrentRow(std::min(place, lastLevel), QItemSelectionModel::ClearAndSelect);
        return;
    }

    m_repackaging.chooseLevel(place);
    mb_LostFeaturesConfirmed = false;
    showLostFeatures();
    m_reports.updateSummary(updateSummaryServiceLevel);
}

void frmRlsFBP::showLostFeatures()
{
    const QList<int> &lost = m_program.site.glbRemovedFeatures;
    lblostPkg->setText(u"Lost Features:(%1)"_s.arg(lost.isEmpty() ? QString() : QString::number(lost.size())));
    txtLostPkg->setPlainText(lostFeaturesText(lost));
    const bool isOtherLevel = !lstService->item(0)->isSelected();
    lblostPkg->setVisible(isOtherLevel);
    txtLostPkg->setVisible(isOtherLevel);
}

void frmRlsFBP::optionalFeaturesClosed(CloseReason reason)
{
    if (reason != CloseReason::Code)
        return;
    m_repackaging.choices.colOptionalDetected = mOptionalChoices->colOptionalDetected;
    m_reports.updateSummary(updateSummaryOptionalFeatures);
}

// Allocation

void frmRlsFBP::allocationEdited(Wired::Box box, const QString &text)
{
    if (placesCards(box))
        m_typedSlots = box;
    const QString notice = m_repackaging.edit(box, text);
    allocationFrames->showValues(m_repackaging.allocation());
    if (!notice.isEmpty())
        dialogs().ask({.text = notice, .icon = Icon::Information});
}

void frmRlsFBP::focusLeft(const QWidget *control)
{
    // Nobody who is about to close the window waits for its reports.
    if (focusWidget() == cmdExit
        && (control == allocationFrames->box(Wired::Analogue) || control == allocationFrames->box(Wired::Digital)))
        return;
    const bool isClick = QGuiApplication::mouseButtons() != Qt::NoButton;
    auto *button = qobject_cast<QAbstractButton *>(focusWidget());
    applyPendingBoxes(control);

    // The button is yet to be pressed, but a warning has taken the end of the click.
    if (isClick && button && QGuiApplication::mouseButtons() == Qt::NoButton)
        QMetaObject::invokeMethod(
            button,
            [button] {
                button->setDown(false);
                button->click();
            },
            Qt::QueuedConnection);
}

/// Whether the number in a box is that of placeholders in the site survey.
bool frmRlsFBP::placesCards(Wired::Box box) const
{
    return (box == Wired::Analogue || box == Wired::Digital) && hasWiredForSlots(m_program);
}

/// The user may type the same number again to have its cards in a survey that he has opened.
bool frmRlsFBP::isMissedBySurvey(Wired::Box box) const
{
    return m_typedSlots == box && m_survey.lacksCards();
}

void frmRlsFBP::leaveBox(Wired::Box box)
{
    const bool isMissed = isMissedBySurvey(box);
    m_typedSlots.reset();
    const bool changed = m_repackaging.leave(box) || isMissed;
    allocationFrames->showValues(m_repackaging.allocation());
    if (box == Wired::AcdAgents && m_repackaging.allocation().number(box) > 0)
        showFailure([this] { acknowledge(acdAgentsNotice()); });
    if (changed)
        followAllocation(box);
}

/// Licences, site survey and reports, for the new number in a box.
void frmRlsFBP::followAllocation(Wired::Box box)
{
    const QScopedValueRollback rebuilding(mb_Rebuilding, true);
    const Pointer hourglass;
    if (!m_repackaging.calculateLicences())
        return;
    showFailure([this] { withdrawNeedlessReductions(m_repackaging.source); });

    const Allocation &allocation = m_repackaging.allocation();
    const bool changesCards = (box == Wired::Analogue || box == Wired::Digital) && !allocation.rules().countsTns;
    if (placesCards(box))
        showFailure([&] {
            m_survey.placeCards(allocation.number(Wired::Analogue) + allocation.number(Wired::Class),
                allocation.number(Wired::Digital));
        });
    m_reports.rebuild(Report::Summary);
    if (changesCards)
        m_reports.rebuild(Report::Detailed);
}

/// The box that is being left, and each with a number that licences or survey have not followed yet: who goes to
/// another window or thinks better of Exit has not left it.
void frmRlsFBP::applyPendingBoxes(const QWidget *left)
{
    const auto isPending = [this](Wired::Box box) {
        return !mb_Rebuilding && (m_repackaging.allocation().isPending(box) || isMissedBySurvey(box));
    };
    for (const Wired::Box box : Wired::boxes)
        if (allocationFrames->box(box) == left || isPending(box))
            leaveBox(box);
}

void frmRlsFBP::focusFirstEmptyBox()
{
    if (const auto box = m_repackaging.allocation().firstEmpty())
        allocationFrames->box(*box)->setFocus();
}

// Commands

void frmRlsFBP::acknowledge(const Notice &notice)
{
    const QPointer<QWidget> front(windowInFront()); // the bay-face window, when the user is on the way there
    const auto mMsgBoxOK = createComponent<clsMsgBoxOK>(u"zvMsgBoxOK80.clsMsgBoxOK"_s);
    mMsgBoxOK->eIcon = msgboxokIconExclamation;
    mMsgBoxOK->iFontColor = 255; // red
    mMsgBoxOK->sText = notice.text;
    mMsgBoxOK->sCaption = u"Zarvello v%1 - %2"_s.arg(m_program.state.glbVersion, notice.subject);
    mMsgBoxOK->Show();
    waitFor([&] { return mMsgBoxOK->bAcknowledged || !mMsgBoxOK->UserInterfacehWnd(); });
    if (!activateIfOpen(front))
        activateWindow();
}

void frmRlsFBP::run(Command command)
{
    if (mb_Rebuilding)
        return;
    try {
        for (const Notice &notice : noticesBefore(command, m_program.load))
            acknowledge(notice);
        const QString success = work(command);
        m_failures.remove(command);
        tellMainWindow();
        dialogs().ask({.text = success, .icon = Icon::Information});
    } catch (const Error &outcome) {
        tellOutcome(command, outcome);
    }
}

/// Gives the message of its success.
QString frmRlsFBP::work(Command command)
{
    const OutputSource &source = m_repackaging.source;
    if (command == Command::Upload) {
        checkWiredFor(*this); // the survey can only be compared with a whole allocation
        requireSurvey(u"create the ZVI file"_s);
        save_QuorvaneReport(m_program, m_repackaging.choices, *this);
        return u"ZVI file saved"_s;
    }
    const bool isSummary = concernsSummary(command);
    const Report report = isSummary ? Report::Summary : Report::Detailed;
    const bool saves = command == Command::SaveSummary || command == Command::SaveDetails;
    if (!isSummary)
        requireSurvey(saves ? u"save the details report"_s : u"print the details report"_s);
    if (saves) {
        save_Report(report, source, *this);
        return source.site.glbReportFilePath + u" has been saved"_s;
    }
    if (!m_reports.rebuildFailed(report)) // what is shown is printed
        throw Error::own(Outcome::NotWritten);
    print_report(report, source, *this);
    return isSummary ? u"Summary Report sent to printer"_s : u"Details Report sent to printer"_s;
}

void frmRlsFBP::tellOutcome(Command command, const Error &outcome)
{
    if (const QString info = outcomeSaveInfo(command, outcome); !info.isEmpty()) {
        if (command != Command::Upload)
            m_program.state.glbSaveState =
                concernsSummary(command) ? SaveState::SummaryFailed : SaveState::DetailsFailed;
        m_failures[command] = info;
        tellMainWindow();
    }
    if (const auto box = outcomeBox(command, outcome))
        dialogs().ask(*box);
    if (outcome.ownNumber() == Outcome::WiredForMissing)
        focusFirstEmptyBox();
}

/// The order that there is, and what could not be saved.
void frmRlsFBP::tellMainWindow()
{
    const QString &order = m_program.site.glbOrderFilePath;
    QStringList lines = m_failures.values();
    if (!order.isEmpty())
        lines.prepend(u"ZVI file %1 has been successfully saved"_s.arg(order));
    Q_EMIT saveInfo(lines.join(u'\n'), cmdGenUpLoad->isEnabled() && order.isEmpty());
}

void frmRlsFBP::openSiteSurvey()
{
    if (mb_Rebuilding)
        return;
    applyPendingBoxes();
    if (m_survey.isOpen() || !hasWiredForSlots(m_program) || !wiredForBoxIsEmpty()) {
        m_survey.show();
        return;
    }
    dialogs().ask(wiredForMissingBox());
    focusFirstEmptyBox();
}

/// For each output that comes from the survey.
bool frmRlsFBP::confirmsSurvey(const QString &work) const
{
    const QStringList differences = m_survey.differences();
    return differences.isEmpty() || dialogs().ask(otherSurveyBox(differences, work)) == Answer::Ok;
}

void frmRlsFBP::requireSurvey(const QString &work)
{
    m_survey.placeMissingCards();
    if (!confirmsSurvey(work))
        throw Error::own(Outcome::SurveyRefused);
}

void frmRlsFBP::exportBom()
{
    showFailure([this] {
        if (confirmsSurvey(u"save the KVT BOM"_s))
            ExportBomReport(m_repackaging.source);
    });
}

// Size, and the area of the reports

/// By itself a window gets no more than two thirds of the screen.
void frmRlsFBP::fitToControls()
{
    ensurePolished();
    const int longestLevel = lstService->sizeHintForColumn(0) + lstService->verticalScrollBar()->sizeHint().width()
        + 2 * lstService->frameWidth();
    const auto sizeWithList = [&](int listWidth) {
        lstService->setMinimumWidth(std::max(listWidth, longestLevel));
        const QList<QLayout *> layouts =
            findChildren<QLayout *>(); // those of a hidden window don't follow by themselves
        std::for_each (layouts.rbegin(), layouts.rend(), [](QLayout *inner) { inner->activate(); });
        centralWidget()->updateGeometry();
        return sizeHint();
    };
    // A whole line of lost features, unless the screen is too narrow for that.
    const int line = txtLostPkg->fontMetrics().horizontalAdvance(u" 000 -"_s.repeated(8))
        + txtLostPkg->verticalScrollBar()->sizeHint().width();
    const QSize room = screen()->availableSize() - QSize(FrameWidth, 0);
    const int excess = std::max(sizeWithList(line).width() - room.width(), 0);
    resize(sizeWithList(line - excess).boundedTo(room));
}

void frmRlsFBP::toggleReports()
{
    if (isMaximized() || isMinimized())
        return;
    m_reportsWanted = !m_reportsWanted;
    cmdPreView->setText(m_reportsWanted ? u"&Hide Report"_s : u"&View Report"_s);
    cmdPreView->setFocus();
    if (m_reportsWanted)
        m_smallHeight = height();
    arrangeReports();

    // The window grows downwards, and moves up where the screen ends.
    placeOnScreen(*this, {x(), y(), width(), m_smallHeight + (m_reportsWanted ? ReportsHeight : 0)});
}

/// A maximised window always has room for the reports.
void frmRlsFBP::arrangeReports()
{
    const bool shown = isMaximized() || m_reportsWanted;
    cmdPreView->setVisible(!isMaximized());
    PicContainer->setVisible(shown);
    PicContainer->setMinimumHeight(shown ? LeastReportsHeight : 0);
    bringReportUpToDate();
}

/// Of the report that the user turns to. On a full disk it may have stayed behind the numbers in the boxes.
void frmRlsFBP::bringReportUpToDate()
{
    if (!PicContainer->isVisible() || isMinimized())
        return;
    showFailure([this] { m_survey.placeMissingCards(); });
    m_reports.rebuildFailed(tabReport->currentIndex() == 0 ? Report::Summary : Report::Detailed);
}

void frmRlsFBP::changeEvent(QEvent *event)
{
    if (event->type() == QEvent::WindowStateChange)
        arrangeReports();
    FormWindow::changeEvent(event);
}

void frmRlsFBP::showCommandsOf(int page)
{
    cmdSave_0->setVisible(page == 0);
    cmdPrint_0->setVisible(page == 0);
    cmdSave_1->setVisible(page == 1);
    cmdPrint_1->setVisible(page == 1);
}

// What saving, printing and ordering need

bool frmRlsFBP::wiredForBoxIsEmpty() const
{
    return m_repackaging.allocation().firstEmpty().has_value();
}

void frmRlsFBP::plSystemIDTextChange()
{
    plSystemIDText->setText(identifierOf(m_program));
    if (!updateSystemId(m_repackaging.source))
        return;
    m_reports.load(Report::Summary);
    if (QFile::exists(workingFile(Report::Detailed)))
        m_reports.load(Report::Detailed);
}

clsOptionalChoices *frmRlsFBP::optionalChoices()
{
    return !cmdOptionalSelect->isHidden() && cmdOptionalSelect->isEnabled() ? mOptionalChoices.get() : nullptr;
}

QString frmRlsFBP::lostFeatures() const
{
    return txtLostPkg->toPlainText();
}

bool frmRlsFBP::writeReport(Report report, const QString &path)
{
    return m_reports.write(report, path);
}

void frmRlsFBP::loadReport(Report report)
{
    m_reports.load(report);
}

const QTextDocument &frmRlsFBP::shownReport(Report report) const
{
    return *m_reports.box(report)->document();
}

void frmRlsFBP::showStatus(const QString &text)
{
    m_reports.showStatus(text);
}

QString frmRlsFBP::browseFolder(const QString &title, const QString &startPath)
{
    return zvBrowserFolder1->BrowseFolder(this, title, startPath);
}
