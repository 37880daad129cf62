#include "app/terminal/frmterminal.h"

#include "app/terminal/frmcancelsend.h"
#include "app/terminal/frmmodemdetails.h"
#include "app/terminal/script/interpreter.h"
#include "app/terminal/script/runners.h"
#include "app/terminal/socketerrors.h"
#include "app/terminal/terminalmenus.h"
#include "DYNASCRIPT/clsdynascript.h"
#include "platform/boxes/boxes.h"
#include "platform/files/files.h"
#include "platform/text/text.h"
#include "ui_frmterminal.h"

#include <QDir>
#include <QFontDatabase>
#include <QScopedValueRollback>

using namespace Qt::StringLiterals;

namespace {

constexpr int HelpTopic = 504;
constexpr int DrainTime = 10'000;
const QString placement = u"Terminal"_s;

}

struct frmTerminal::Data {
    Data(frmTerminal &window, Program &program)
        : state(program)
        , ui([&] {
            Ui::frmTerminal controls;
            controls.setupUi(&window);
            return controls;
        }())
        , capture(state.line, state.settings)
        , lines(state, window, capture, *ui.vtterm)
        , dialogue{state, lines.sender(), capture, window}
    {
    }

    Program &state;
    Ui::frmTerminal ui;
    std::array<QLabel *, 4> panels = {}; ///< by Panel
    Capture capture;
    Transports lines;
    Dialogue dialogue;
    FormSlot<frmCancelSend> progress;
    ComponentPtr<clsDynaScript> mclsDynaScript;
    QPointer<QWidget> unsavedScripts; ///< their editor, once it has refused to close
    clsWindowPosition mDfltTerminalPos;

    QTimer Timer1; ///< connect time, and the watch on a network link
    qint64 dtConnectStart = 0; ///< by the script clock
    QTimer sysRefresh;
    QTimer closing; ///< runs while the window waits for its command to return
    int commands = 0; ///< that have not returned yet
    bool isRunning = false;
};

frmTerminal::frmTerminal(Program &program)
    : d(std::make_unique<Data>(*this, program))
{
    Ui::frmTerminal &ui = d->ui;
    ui.txtSys->hide();
    ui.txtSys->setFont(QFontDatabase::systemFont(QFontDatabase::FixedFont));
    ui.plCloseFile->hide();
    ui.mnuSecurity->menuAction()->setVisible(false);
    ui.vtterm->setFocus();

    buildStatusBar();
    connectCommands();
    connectRuns();
    connectLines();
    connectCapture();

    d->Timer1.setInterval(1000);
    connect(&d->Timer1, &QTimer::timeout, this, &frmTerminal::tick);
    d->closing.setInterval(50);
    connect(&d->closing, &QTimer::timeout, this, [this] { unload(); });
}

frmTerminal::~frmTerminal()
{
    if (!d->capture.isOpen())
        return;
    d->capture.disconnect(this);
    try {
        d->capture.CloseCaptureLog();
    } catch (const Error &) {
        // Only a box can fail here, and the file is closed by then.
    }
}

void frmTerminal::opened()
{
    d->mDfltTerminalPos = RestoreWindowPosition(*this, placement);
    showOptionalMenus(d->ui, d->state.load.glbLoadRegion);
    loadCustomScripts();
    progress();
}

void frmTerminal::buildStatusBar()
{
    const struct {
        QString name;
        QString text;
        QString tip;
        int share;
    } panels[] = {
        {u"Status"_s, u"Status:"_s, u"Communications Port Status"_s, 3},
        {u"Settings"_s, u"Settings:"_s, u"Communications Port Settings"_s, 3},
        {u"Port"_s, {}, u"Selected Port"_s, 1},
        {u"ConnectTime"_s, {}, u"Connect Time"_s, 1},
    };
    for (size_t place = 0; const auto &[name, text, tip, share] : panels) {
        auto *panel = d->panels[place++] = new QLabel(text);
        panel->setObjectName(name);
        panel->setToolTip(tip);
        panel->setTextFormat(Qt::PlainText);
        panel->setFrameShape(QFrame::StyledPanel);
        panel->setIndent(4);
        panel->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred); // the panels stay where they are
        d->ui.sbrStatus->addWidget(panel, share);
    }
}

void frmTerminal::connectCommands()
{
    const Ui::frmTerminal &ui = d->ui;
    const auto on = [this](QAction *item, auto work) {
        connect(item, &QAction::triggered, this, [this, work] { carryOut(work); });
    };
    on(ui.mnuOpenFile, [this] { d->capture.openAnotherLog(); });
    on(ui.mnuCloseFile, [this] { d->capture.CloseCaptureLog(); });
    on(ui.mnuOpenLine, [this] {
        try {
            OpenLine();
        } catch (const Error &) {
            // The user has been told.
        }
    });
    on(ui.mnuCloseLine, [this] { d->lines.CloseLine(); });
    on(ui.mnuConnectIP, [this] { d->lines.reconnect(); });
    on(ui.mmnuDfltCommand, [this] { showModemCommands(d->state.line.glbModem, this); });
    on(ui.mnuLoadCustMenu, [this] {
        if (d->mclsDynaScript && !activateIfOpen(d->mclsDynaScript->UserInterfacehWnd()))
            d->mclsDynaScript->show();
    });
    on(ui.mnuASCIIDelay,
        [this] { setPanel(Status, insertsAsciiDelay() ? u"ASCII delay On"_s : u"ASCII delay Off"_s); });
    on(ui.mnuIgnoreLF,
        [this] { setPanel(Status, ignoresLineFeed() ? u"LineFeed detection On"_s : u"LineFeed detection Off"_s); });
    on(ui.mnuDfltWindowsSize, [this] {
        ApplyWindowPosition(*this, d->mDfltTerminalPos);
        progress().takeDefaultPlace();
    });
    on(ui.mnuHelpExtract, [] { showHelp(HelpTopic); });

    // These may close the window.
    connect(ui.mnuFileExit, &QAction::triggered, this, [this] { unload(); });
    connect(ui.mnuDisconnectIP, &QAction::triggered, this, [this] {
        d->lines.closeLinks();
        if (d->state.line.glbUseSsh) // the timer sees to the others
            closeWithLink();
    });
    connect(ui.mnuProperties, &QAction::triggered, this, [this] {
        hide();
        Q_EMIT propertiesRequested();
    });
    connect(ui.mnuOpenAdsBook, &QAction::triggered, this, &frmTerminal::addressBookRequested);
}

void frmTerminal::connectRuns()
{
    const Ui::frmTerminal &ui = d->ui;
    const auto on = [this](QAction *item, auto run) {
        connect(item, &QAction::triggered, this, [this, run] { startRun(run); });
    };
    on(ui.mnuserverlogon, [this] { RunServerLogin(d->dialogue); });
    on(ui.mnuDialtomodem, [this] { RunDialScript(d->dialogue); });
    on(ui.mnuDial, [this] { RunSystemLogin(d->dialogue); });
    on(ui.mnuLogoff, [this] { RunLogout(d->dialogue); });
    on(ui.mnuLD22Extract, [this] { Q_EMIT ld22ExtractionRequested(); });
    on(ui.mnuFBPRlsScript, [this] { Q_EMIT dataExtractionRequested(); });
    on(ui.mnuLarge, [this] { Q_EMIT shortcutRequested(Large); });
    on(ui.mnuVEL2, [this] { Q_EMIT shortcutRequested(VEL2); });
    on(ui.mnuQNLarge, [this] { Q_EMIT shortcutRequested(QNLarge); });
    on(ui.mnuQNSmall, [this] { Q_EMIT shortcutRequested(QNSmall); });
    connect(ui.mnuSecurity, &QMenu::triggered, this, [this](const QAction *item) {
        if (d->mclsDynaScript)
            startRun(
                [this, number = item->data().toInt()] { RunCustomScript(d->dialogue, *d->mclsDynaScript, number); });
    });
}

void frmTerminal::connectLines()
{
    connect(d->ui.vtterm, &VtDisplay::typed, &d->lines, &Transports::sendKeys);
    connect(d->ui.vtterm, &VtDisplay::answered, this, [this](const QByteArray &answers) {
        if (Line &line = d->lines.sender().line(); line.state() == Line::Open)
            line.send(answers);
    });
    connect(&d->lines, &Transports::serialPortChanged, this, &frmTerminal::showSerialPort);
    connect(&d->lines, &Transports::linkChanged, this, [this] {
        if (!d->isRunning) // all menus are out of reach until it ends
            showLink();
    });
    connect(&d->lines, &Transports::serialTrouble, this, [this](const QString &text) { progress().showTrouble(text); });
    connect(&d->lines, &Transports::sshDropped, this, &frmTerminal::closeWithLink);
}

void frmTerminal::connectCapture()
{
    connect(&d->capture, &Capture::logChanged, this, &frmTerminal::showLog);
    connect(&d->capture, &Capture::rewriting, this, [this](int percent) {
        d->ui.plCloseFile->show();
        d->ui.screen->activate();
        d->ui.prgCloseFile->setValue(percent);
        d->ui.plCloseFile->repaint();
    });

    d->sysRefresh.setSingleShot(true);
    d->sysRefresh.setInterval(50);
    connect(&d->capture, &Capture::preExtractionTextChanged, this, [this] {
        if (!d->sysRefresh.isActive())
            d->sysRefresh.start();
    });
    connect(&d->sysRefresh, &QTimer::timeout, this, [this] {
        d->ui.txtSys->setPlainText(fromAnsi(d->capture.preExtractionText()));
        d->ui.txtSys->moveCursor(QTextCursor::End);
    });
}

void frmTerminal::loadCustomScripts()
{
    try {
        d->mclsDynaScript = createComponent<clsDynaScript>(u"zvDynaScript80.clsDynaScript"_s);
    } catch (const Error &) {
        dialogs().ask({.text = u"Error while loading Terminal Windows"_s, .icon = Icon::Exclamation});
        return;
    }
    const auto fillMenu = [this] {
        d->mclsDynaScript->clearMenuDyna(this);
        d->mclsDynaScript->loadDynaArray();
        d->mclsDynaScript->addMenuDyna(this);
    };
    connect(d->mclsDynaScript.get(), &clsDynaScript::OnChangeCommit, this, fillMenu);
    fillMenu();
}

frmCancelSend &frmTerminal::progress()
{
    if (!d->progress.get()) {
        const frmCancelSend *window = d->progress.load(this);
        connect(window, &frmCancelSend::cancelRequested, this, [this] { d->state.line.glbCancelSend = true; });
        connect(window, &frmCancelSend::returnRequested, this, [this] { d->lines.sendKeys("\r"); });
    }
    return *d->progress.get();
}

Transports &frmTerminal::lines()
{
    return d->lines;
}

Capture &frmTerminal::capture()
{
    return d->capture;
}

void frmTerminal::carryOut(const std::function<void()> &work)
{
    const QScopedValueRollback busy(d->commands, d->commands + 1);
    work();
}

void frmTerminal::startRun(const std::function<void()> &run)
{
    if (d->isRunning || d->state.extract.bScriptRunning)
        return;
    const QScopedValueRollback running(d->isRunning, true);
    carryOut([&] {
        run();
        if (std::exchange(d->state.extract.bCloseLogRequested, false) && d->capture.isOpen())
            d->capture.CloseCaptureLog();
        d->lines.takeReceived();
    });
}

bool frmTerminal::openConnection()
{
    ConnectionState &line = d->state.line;
    line.glbExtractInterrupted = false;
    line.glbSerialWaitBroken = false;
    line.glbTelnetErrCode = 0; // it would be given as the reason when this line drops
    if ((line.glbUseTelnet && d->lines.telnet().state() == Line::Open)
        || (line.glbUseSsh && d->lines.ssh().state() != Line::Closed))
        return true;

    const QScopedValueRollback busy(d->commands, d->commands + 1);
    if (!openLineOfConnection() || isClosing())
        return false;
    showMenusOfKind(d->ui, line.glbConnection);
    showLink();
    return true;
}

bool frmTerminal::openLineOfConnection()
{
    if (!d->state.line.glbUseTelnet && !d->state.line.glbUseSsh)
        return d->lines.openSerial();

    StopTiming();
    setPanel(Settings, {});
    setPanel(Port, {});
    d->panels[Settings]->setEnabled(true);
    d->panels[Port]->setEnabled(true);
    if (d->state.line.glbUseSsh) {
        d->lines.openSsh();
        return true;
    }
    const bool isOpen = d->lines.openTelnet();
    if (!d->state.extract.bScriptRunning) {
        d->state.line.glbCancelSend = false;
        d->progress.unload();
    }
    if (isOpen)
        StartTiming();
    return isOpen;
}

void frmTerminal::OpenLine()
{
    d->lines.OpenLine();
}

void frmTerminal::showSerialPort(bool isOpen)
{
    d->ui.mnuCloseLine->setEnabled(isOpen);
    d->ui.mnuOpenLine->setEnabled(!isOpen);
    d->panels[Settings]->setEnabled(isOpen);
    d->panels[Port]->setEnabled(isOpen);
    if (isOpen)
        StartTiming();
    else
        StopTiming();
}

void frmTerminal::showLink()
{
    showLinkInMenus(d->ui, d->lines.sender().line().state() == Line::Closed);
}

void frmTerminal::showLog()
{
    const bool isOpen = d->capture.isOpen();
    setWindowTitle(isOpen ? u"PBX Terminal - "_s + d->state.line.glbLogFileName : u"PBX Terminal"_s);
    d->ui.mnuOpenFile->setEnabled(!isOpen);
    d->ui.mnuCloseFile->setEnabled(isOpen);
    d->ui.plCloseFile->hide();
}

void frmTerminal::clearDisplay()
{
    d->ui.vtterm->clear();
}

void frmTerminal::showReceived(const QByteArray &bytes)
{
    d->ui.vtterm->show(bytes);
    d->lines.answerShellPrompt(bytes);
}

void frmTerminal::drainToDisplay()
{
    const Sender &sender = d->lines.sender();
    d->ui.vtterm->show(sender.receiveFrom(sender.line()));
}

void frmTerminal::setPanel(Panel panel, const QString &text)
{
    d->panels[panel]->setText(text);
}

bool frmTerminal::runSection(const QString &name)
{
    const QScopedValueRollback busy(d->commands, d->commands + 1);
    return runScriptSection(d->dialogue, name);
}

void frmTerminal::setPreExtraction(bool on)
{
    d->state.extract.bPreExtractCapture = on;
    d->capture.clearPreExtractionText();
    d->ui.txtSys->clear();
    d->ui.txtSys->setVisible(on);
}

void frmTerminal::setProgressText(const QString &text)
{
    progress().setWaitingText(text);
}

void frmTerminal::runStarted(const QString &waitingFor, int commandCount)
{
    progress().setWaitingText(waitingFor);
    progress().startCount(commandCount);
    progress().setVisible(!isClosing());
}

void frmTerminal::commandReached(int number)
{
    progress().showCommandNumber(number);
}

void frmTerminal::showBuffer(const QByteArray &text)
{
    progress().showBuffer(text);
}

void frmTerminal::runEnded()
{
    progress().hide();
    setWindowState(Qt::WindowNoState);
    d->ui.vtterm->scrollToEnd();
    show();
}

bool frmTerminal::insertsAsciiDelay() const
{
    return d->ui.mnuASCIIDelay->isChecked();
}

bool frmTerminal::ignoresLineFeed() const
{
    return d->ui.mnuIgnoreLF->isChecked();
}

void frmTerminal::DisableAllMenus()
{
    setAllMenusEnabled(d->ui, false);
}

void frmTerminal::EnableAllMenus()
{
    setAllMenusEnabled(d->ui, true);
}

void frmTerminal::StartTiming()
{
    d->dtConnectStart = scriptClock().now();
    d->Timer1.start();
}

void frmTerminal::StopTiming()
{
    d->Timer1.stop();
    setPanel(ConnectTime, {});
}

void frmTerminal::tick()
{
    const ConnectionState &line = d->state.line;
    const qint64 elapsed = (scriptClock().now() - d->dtConnectStart + 500) / 1000; // a tick may come a little early
    setPanel(ConnectTime,
        line.glbUseTelnet ? QString() : QTime(0, 0).addSecs(static_cast<int>(elapsed)).toString(u"hh:mm:ss "));
    const bool hasDropped =
        (line.glbUseTelnet || line.glbUseSsh) && d->lines.sender().line().state() == Line::Closed && isVisible();
    if (hasDropped && !d->unsavedScripts)
        unload();
}

/// The timer tries again, should the window have to stay now. Over SSH it runs only behind a log-in.
void frmTerminal::closeWithLink()
{
    if (!unload() && !d->Timer1.isActive())
        StartTiming();
}

bool frmTerminal::isClosing() const
{
    return d->closing.isActive();
}

bool frmTerminal::queryUnload(CloseReason)
{
    if (progress().isVisible()) {
        cancelForClosing();
        return false;
    }
    if (d->commands > 0 || d->lines.isBusy()) {
        d->closing.start();
        return false;
    }
    d->closing.stop();
    if (d->mclsDynaScript && !d->mclsDynaScript->closeEditor()) {
        d->unsavedScripts = d->mclsDynaScript->UserInterfacehWnd();
        return false;
    }

    d->lines.closeLinks();
    if (!drainSerialPort())
        return false;
    d->lines.CloseLine();
    if (d->capture.isOpen())
        d->capture.CloseCaptureLog();
    tidyUp();
    return true;
}

void frmTerminal::cancelForClosing()
{
    d->state.line.glbCancelSend = true;
    progress().hide();
    setWindowState(Qt::WindowNoState);
    if (d->state.line.glbTelnetErrCode > 0)
        reportFatalError(d->state.line);
    else
        dialogs().ask({.text = u"Connection Closed due to TimeOut"_s, .icon = Icon::Information});
}

/// False: the user wants the port to stay open.
bool frmTerminal::drainSerialPort()
{
    const Line &port = d->lines.serial();
    const auto isDrained = [&] { return port.state() != Line::Open || port.unsent() == 0; };
    while (!isDrained()) {
        // A port says nothing when its last byte has left.
        for (const qint64 end = scriptClock().now() + DrainTime; !isDrained() && scriptClock().now() < end;)
            if (!scriptClock().wait(20, isDrained))
                return true;
        if (isDrained())
            break;
        const Answer answer = dialogs().ask(
            {.text = u"Data cannot be sent"_s, .icon = Icon::Question, .buttons = Buttons::AbortRetryIgnore});
        if (answer != Answer::Retry)
            return answer == Answer::Ignore;
    }
    return true;
}

void frmTerminal::tidyUp()
{
    QDir workFolder(workFile({}));
    for (const QString &file : workFolder.entryList({u"PE*.tmp"_s}, QDir::Files))
        workFolder.remove(file);
    try {
        if (testAttribute(Qt::WA_WState_Created)) // one that has never been shown has not been moved
            SaveWindowPosition(*this, placement, true);
    } catch (const Error &) {
        // A store that cannot be written must not keep the window open.
    }
    d->progress.unload();
    d->mclsDynaScript.reset();
}
