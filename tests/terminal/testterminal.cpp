#include "app/terminal/connectionsettings.h"
#include "app/terminal/frmcancelsend.h"
#include "app/terminal/frmterminal.h"
#include "DYNASCRIPT/clsdynascript.h"
#include "platform/lines/vtdisplay.h"
#include "platform/settings/settings.h"
#include "tests/dialogs/controls.h"
#include "tests/support/answers.h"
#include "tests/support/installeddata.h"
#include "tests/switch/testswitch.h"
#include "tests/terminal/clocks.h"

#include <QLabel>
#include <QMenu>
#include <QPlainTextEdit>
#include <QRandomGenerator>
#include <QTcpServer>
#include <QTcpSocket>

using namespace Qt::StringLiterals;

namespace {

constexpr int Patience = 60'000;
const QString listing = u" LD22Extraction"_s;
const QString completed = u"Extraction completed successfully"_s;
const QString savePosition = u"Do you want to save the current Terminal Display"_s;
const QString closedByTimeOut = u"Connection Closed due to TimeOut"_s;

/// The terminal as the connection dialog leaves it.
class Session {
    InstalledData m_data;

public:
    Session()
    {
        registerDynaScriptLibrary();
        LoadPropertySettings(state.line);
    }
    ~Session()
    {
        state.line.glbLogFileNo.close();
        deletePending();
    }

    frmTerminal *window() { return terminal.load(state); }

    bool open(int kind, int port = 0)
    {
        tConnection &connection = state.line.glbConnection;
        connection.lgConnType = kind;
        connection.lgPort = port;
        connection.sPhoneOrHost = kind == ConnType::Modem ? u"5551234"_s : TestSwitch::host();
        state.line.glbUseTelnet = kind == ConnType::Telnet || kind == ConnType::Rlogin;
        state.line.glbUseSsh = kind == ConnType::Ssh;
        if (!window()->openConnection())
            return false;
        window()->show();
        return true;
    }

    /// Returns when the switch is ready for a command; over a modem, when it can be dialled.
    bool connectTo(const TestSwitch::Setup &setup)
    {
        pbx.emplace(setup);
        state.line.glbConnection = {pbx->serverUser(), pbx->serverPassword(), pbx->user(), pbx->password()};
        if (setup.carrier == TestSwitch::Ssh)
            pbx->makeKnown();
        if (!open(setup.carrier, pbx->port()))
            return false;
        if (isSerialKind(state.line.glbConnection))
            return true;
        // Behind an SSH shell the terminal sends two commands of its own.
        const int prompts = setup.carrier == TestSwitch::Ssh && setup.start.isEmpty() ? 2 : 1;
        return waitFor([&] { return display().count(setup.start == u"server" ? u':' : u'>') >= prompts; }, Patience);
    }

    QAction *item(const char *name) { return control<QAction>(window(), QString::fromLatin1(name)); }
    void choose(const char *name) { item(name)->trigger(); }
    QString text(const char *label) { return control<QLabel>(window(), QString::fromLatin1(label))->text(); }
    VtDisplay *screen() { return control<VtDisplay>(window(), u"vtterm"_s); }
    QString display() { return screen()->text(); }
    frmCancelSend *progress() { return window()->findChild<frmCancelSend *>(); }
    bool closes()
    {
        return waitFor([&] { return !terminal.get(); }, Patience);
    }

    /// The names of the items that can be chosen in a menu.
    QString offered(const char *menu)
    {
        QStringList names;
        for (const QAction *action : control<QMenu>(window(), QString::fromLatin1(menu))->actions())
            if (action->isVisible() && action->isEnabled() && !action->isSeparator())
                names.append(action->text().remove(u'&'));
        return names.join(u',');
    }

    void openLog()
    {
        answers.expect(u"Open Communications Log File"_s, workFile(u"site.LOG"_s));
        choose("mnuOpenFile");
    }

    QByteArray log() const
    {
        QFile file(workFile(u"site.LOG"_s));
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }

    /// Done once, during whatever wait makes the condition true.
    void when(const std::function<bool()> &condition, const std::function<void()> &deed)
    {
        auto *watch = new QTimer(&m_watches);
        QObject::connect(watch, &QTimer::timeout, watch, [=] {
            if (condition()) {
                watch->stop();
                deed();
            }
        });
        watch->start(5);
    }

    void whenHeard(const QString &command, const std::function<void()> &deed)
    {
        when([this, command] { return pbx->heard().contains(command); }, deed);
    }

    NoPauses clock;
    Answers answers;
    Program state;
    std::optional<TestSwitch> pbx;
    FormSlot<frmTerminal> terminal;

private:
    QObject m_watches;
};

void addCarriers()
{
    QTest::addColumn<TestSwitch::Carrier>("carrier");
    QTest::newRow("modem") << TestSwitch::Modem;
    QTest::newRow("direct") << TestSwitch::Direct;
    QTest::newRow("telnet") << TestSwitch::Telnet;
    QTest::newRow("rlogin") << TestSwitch::Rlogin;
    QTest::newRow("ssh") << TestSwitch::Ssh;
}

int portOfNobody()
{
    QTcpServer server;
    server.listen(QHostAddress::LocalHost);
    return server.serverPort();
}

}

class TestTerminal : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void logsOnRunsASectionAndLogsOff_data() { addCarriers(); }

    void logsOnRunsASectionAndLogsOff()
    {
        QFETCH(TestSwitch::Carrier, carrier);
        Session session;
        QVERIFY(session.connectTo({.carrier = carrier}));
        if (carrier == TestSwitch::Modem)
            session.choose("mnuDialtomodem");
        session.choose("mnuDial");

        session.openLog();
        QCOMPARE(session.window()->windowTitle(), u"PBX Terminal - "_s + workFile(u"site.LOG"_s));
        session.answers.expect(completed);
        QVERIFY(session.window()->runSection(listing));
        QCOMPARE(session.text("Status"), u"Status: Extraction Completed"_s);
        QCOMPARE(session.text("lbTaskNo"), u"Command sent #15 / 14"_s);
        session.choose("mnuCloseFile");
        QCOMPARE(session.window()->windowTitle(), u"PBX Terminal"_s);
        QVERIFY2(session.log().contains("\r\nVERSION "), session.log());
        QVERIFY(session.display().contains(u"\nVERSION "));

        session.choose("mnuLogoff");
        const QString heard = session.pbx->heard().join(u',');
        QVERIFY2(heard.endsWith(u",LOGI %1,%2,****,LD 22,ISS,TID,PRT,PKG,SLT,****,LD 20,LUC,****,LD 117,STAT SS,****,"
                                "****,LOGO"_s.arg(session.pbx->user(), session.pbx->password())),
            qPrintable(heard));
        QCOMPARE(heard.count(u"qnlogin"_s), carrier == TestSwitch::Ssh ? 1 : 0);
        QVERIFY(!session.display().contains(session.pbx->password()));
        if (carrier == TestSwitch::Modem)
            QCOMPARE(session.pbx->reported("modem").join(u','), u"ATQ0E1V1S0=0,ATDT5551234,+++,ATH"_s);

        writeWholeFile(workFile(u"PE3a1.tmp"_s), "x");
        session.answers.expect(savePosition, Answer::No);
        session.choose("mnuFileExit");
        QVERIFY(session.closes());
        QVERIFY(!QFile::exists(workFile(u"PE3a1.tmp"_s)));
    }

    void logsOnThroughAServer_data()
    {
        QTest::addColumn<TestSwitch::Carrier>("carrier");
        QTest::newRow("telnet") << TestSwitch::Telnet;
        QTest::newRow("ssh") << TestSwitch::Ssh;
    }

    void logsOnThroughAServer()
    {
        QFETCH(TestSwitch::Carrier, carrier);
        Session session;
        QVERIFY(session.connectTo({.carrier = carrier, .start = u"server"_s}));
        session.choose("mnuserverlogon");
        QCOMPARE(session.pbx->heard(),
            (QStringList{{}, session.pbx->serverUser(), session.pbx->serverPassword(), u"qnlogin"_s}));
    }

    void menusFollowTheKindOfLine()
    {
        Session session;
        QVERIFY(session.connectTo({.carrier = TestSwitch::Direct}));
        QCOMPARE(session.offered("mnuFile"), u"Open File,Close Line,Exit"_s);
        QCOMPARE(session.offered("mnuCall"), u"System Login,Data Extraction,Logout"_s);
        QCOMPARE(session.text("Settings") + session.text("Port"), u"Settings: 9600,8,n,1COM1"_s);
        QTRY_VERIFY_WITH_TIMEOUT(session.text("ConnectTime").contains(QRegularExpression(u"^00:0.:.. $"_s)), Patience);
        session.choose("mnuCloseLine");
        QCOMPARE(session.offered("mnuFile"), u"Open File,Open Line,Exit"_s);
        QCOMPARE(session.text("Status") + session.text("ConnectTime"), u"Status: Line Closed "_s);
        session.choose("mnuOpenLine");
        session.window()->EnableAllMenus();
        session.choose("mnuOpenLine"); // although it is open
        QCOMPARE(session.offered("mnuFile"), u"Open File,Close File,Close Line,Exit"_s);
        session.choose("mnuCloseLine");

        QVERIFY(session.connectTo({}));
        QCOMPARE(session.offered("mnuFile"), u"Open File,Close File,Disconnect,Exit"_s);
        QCOMPARE(session.offered("mnuCall"), u"Server Login,System Login,Data Extraction,Logout"_s);
        session.window()->DisableAllMenus();
        QCOMPARE(session.offered("mnuFile") + session.offered("mnuExtractOptions"), QString());
        session.window()->EnableAllMenus();
        QCOMPARE(session.offered("mnuFile"), u"Open File,Close File,Connect,Disconnect,Exit"_s);

        session.answers.expect(savePosition, Answer::No);
        session.choose("mnuDisconnectIP");
        QVERIFY(session.closes());
    }

    void maintenanceMenus_data()
    {
        QTest::addColumn<QString>("region");
        QTest::addColumn<QString>("setting");
        QTest::addColumn<bool>("hasListing");
        QTest::addColumn<bool>("hasTest");
        QTest::newRow("neither") << u"CALA"_s << u"0"_s << false << false;
        QTest::newRow("region") << u"EUROPE"_s << u"2"_s << true << false;
        QTest::newRow("setting") << u"CALA"_s << u"1"_s << true << true;
        QTest::newRow("no number") << u"CALA"_s << u"yes"_s << true << true;
    }

    void maintenanceMenus()
    {
        QFETCH(QString, region);
        QFETCH(QString, setting);
        Session session;
        session.state.load.glbLoadRegion = region;
        Settings(u"Zarvello"_s).setText(u"Environment"_s, u"ViewPreExtraction"_s, setting);
        for (int box = 0; setting == u"yes" && box < 2; ++box)
            session.answers.expect(u"Error while loading Terminal Windows"_s);
        QTEST(session.item("mnuLD22Extract")->isVisible(), "hasListing");
        QTEST(control<QMenu>(session.window(), u"mnuTest"_s)->menuAction()->isVisible(), "hasTest");
    }

    void typedDialogueIsCapturedExceptOverSsh_data() { addCarriers(); }

    void typedDialogueIsCapturedExceptOverSsh()
    {
        QFETCH(TestSwitch::Carrier, carrier);
        Session session;
        QVERIFY(session.connectTo({.carrier = carrier, .start = u"idle"_s}));
        if (carrier == TestSwitch::Modem)
            session.choose("mnuDialtomodem");
        session.openLog();
        QTest::keyClicks(session.screen(), u"LD 22"_s);
        QTest::keyClick(session.screen(), Qt::Key_Return);
        QTRY_VERIFY_WITH_TIMEOUT(session.display().contains(u"\nREQ"), Patience);
        QCOMPARE(session.log().contains("LD 22\r\n"), carrier != TestSwitch::Ssh);
    }

    /// The address book or the connection details show in its place.
    void hiddenWindowKeepsOnCapturing()
    {
        Session session;
        QVERIFY(session.connectTo({.carrier = TestSwitch::Direct, .start = u"idle"_s}));
        session.openLog();
        session.window()->hide();
        Q_EMIT session.screen()->typed("LD 22\r");
        QTRY_VERIFY_WITH_TIMEOUT(session.display().contains(u"\nREQ"), Patience);
        session.choose("mnuCloseFile");
        QVERIFY(session.log().contains("LD 22\r\nREQ"));
    }

    /// Text that the user types disturbs an extraction.
    void answerOfTheTerminalIsNotTyped()
    {
        Session session;
        QVERIFY(session.connectTo({.start = u"idle"_s}));
        const Sender &sender = session.window()->lines().sender();
        session.screen()->show("\x1b[5n");
        QCOMPARE(sender.extraLetters(), 0);
        Q_EMIT session.screen()->typed("LD 22\r");
        QCOMPARE(sender.extraLetters(), 5);
        QTRY_COMPARE_WITH_TIMEOUT(session.pbx->heard().join(u','), u"\x1b[0nLD 22"_s, Patience);
    }

    void customScriptRunsFromItsMenu()
    {
        Session session;
        Settings(u"Zarvello"_s)
            .setText(u"DynaScript"_s, u"Scripts"_s,
                uR"([["Look", "LD <CUSTOM1><CR>-----REQ", "ISS<CR>-----VERSION", "<CUSTOM2><CR>-----"],
                    ["Empty", "-----"]])"_s);
        QVERIFY(session.connectTo({.start = u"idle"_s}));
        QCOMPARE(session.offered("mnuSecurity"), u"Look,Empty"_s);
        session.state.line.glbConnection.sCustom1 = u"22"_s;
        session.state.line.glbConnection.sCustom2 = u"vendor..."_s; // no marker
        session.choose("mnuDyna_1");
        QTRY_COMPARE_WITH_TIMEOUT(session.pbx->heard().join(u','), u"LD 22,ISS,vendor..."_s, Patience);
        session.answers.expect(u"Script 'Empty' doesn't have any valid command line"_s);
        session.choose("mnuDyna_2");
    }

    void preExtractionShowsInItsOwnBox()
    {
        Session session;
        QVERIFY(session.connectTo({.start = u"idle"_s}));
        session.state.line.glbTempFileNo.setFileName(workFile(u"PE1.tmp"_s));
        QVERIFY(session.state.line.glbTempFileNo.open(QIODevice::WriteOnly));
        session.window()->setPreExtraction(true);
        QVERIFY(session.window()->runSection(u" RunPreSysExtract"_s));
        const auto *box = control<QPlainTextEdit>(session.window(), u"txtSys"_s);
        QTRY_VERIFY_WITH_TIMEOUT(box->isVisible() && box->toPlainText().contains(u"\nVERSION "), Patience);
        QVERIFY(!session.display().contains(u"VERSION"));
    }

    void serialPortThatFails()
    {
        Session session;
        session.pbx.emplace(TestSwitch::Setup{.carrier = TestSwitch::Direct});
        Settings(u"Zarvello"_s).setText(u"Properties"_s, u"Device2"_s, workFile(u"nothing"_s));
        tSerialSettings &serial = session.state.line.glbSerial;

        serial.sParity = u"x"_s;
        session.answers.expect(u"Parity unknown. Please, reselect Parity"_s);
        QVERIFY(!session.open(ConnType::Direct));

        serial = {1, 2400, 8, u"n"_s, 1.5, 7, 1};
        session.answers.expect(u"Stop bit unknown. Please, reselect StopBit"_s);
        session.answers.expect(u"Flow control unknown. Please, reselect a Flow control"_s);
        QVERIFY(session.open(ConnType::Direct));
        QCOMPARE(session.text("Settings"), u"Settings: 2400,8,n,1"_s);

        serial = {2, 9600, 8, u"n"_s, 1, 0, 1};
        session.answers.expect(u"Port 2 can not be opened\r\rThere is no device "_s + workFile(u"nothing"_s));
        QVERIFY(!session.open(ConnType::Direct));
        QCOMPARE(session.text("Status") + session.text("Port"), u"Status: Line ClosedCOM2"_s);
    }

    void refusedHostIsReported()
    {
        Session session;
        session.answers.expect(u"A Fatal error has occured : Error# 10061\rConnection refused."_s);
        QVERIFY(!session.open(ConnType::Telnet, portOfNobody()));
    }

    void hostThatHangsUpIsReported()
    {
        Session session;
        QTcpServer host;
        QVERIFY(host.listen(QHostAddress::LocalHost));
        connect(&host, &QTcpServer::newConnection, this, [&] { host.nextPendingConnection()->disconnectFromHost(); });
        Settings(u"Zarvello"_s).setText(u"Properties"_s, u"RloginPort"_s, QString::number(host.serverPort()));
        session.answers.expect(u"A Fatal error has occured : Error# 10061\rConnection refused."_s);
        QVERIFY(!session.open(ConnType::Rlogin));
    }

    void newLineKeepsNothingOfTheOneBefore_data()
    {
        QTest::addColumn<TestSwitch::Carrier>("carrier");
        QTest::newRow("direct") << TestSwitch::Direct;
        QTest::newRow("telnet") << TestSwitch::Telnet;
        QTest::newRow("ssh") << TestSwitch::Ssh;
    }

    void newLineKeepsNothingOfTheOneBefore()
    {
        QFETCH(TestSwitch::Carrier, carrier);
        Session session;
        session.screen()->setEmulation(VtDisplay::Tty);
        session.state.line.glbTelnetErrCode = NetworkLine::ResetByPeer;
        QVERIFY(session.connectTo({.carrier = carrier, .start = u"idle"_s, .hangAt = u"PKG"_s}));
        QCOMPARE(session.screen()->emulation(), VtDisplay::Vt220);
        session.whenHeard(u"PKG"_s, [&] { closeByUser(session.window()); });
        session.answers.expect(closedByTimeOut);
        QVERIFY(!session.window()->runSection(listing));
    }

    void silentHostTimesOutOrIsGivenUp()
    {
        Session session;
        QTcpServer host;
        QVERIFY(host.listen(QHostAddress::LocalHost));
        Settings(u"Zarvello"_s).setText(u"Properties"_s, u"RloginPort"_s, QString::number(host.serverPort()));

        session.when([&] { return host.hasPendingConnections(); }, [&] { QVERIFY(!session.terminal.unload()); });
        QVERIFY(!session.open(ConnType::Rlogin));
        QVERIFY(session.closes());

        session.when([&] { return session.terminal.get(); }, [&] { // in place of twenty seconds
            Line &link = session.window()->lines().telnet();
            link.close();
            Q_EMIT link.failed(NetworkLine::TimedOut, {});
        });
        session.answers.expect(u"Timed out. A connection attempt failed"_s);
        QVERIFY(session.open(ConnType::Rlogin));
        session.answers.expect(savePosition, Answer::No);
        QVERIFY(session.closes());
    }

    void wrongSshPasswordLeavesTheReasonOnTheDisplay()
    {
        Session session;
        session.pbx.emplace(TestSwitch::Setup{.carrier = TestSwitch::Ssh});
        session.pbx->makeKnown();
        session.state.line.glbConnection = {.sUserID = session.pbx->user(), .sPassword = u"wr0ng"_s};
        QVERIFY(session.open(ConnType::Ssh, session.pbx->port()));
        QTRY_VERIFY_WITH_TIMEOUT(session.display().startsWith(u"Connect failed: "), Patience);
        QVERIFY(!session.display().contains(u"wr0ng"));

        const auto isOffered = [&](const char *item) {
            return control<QAction>(session.window(), QString::fromLatin1(item))->isEnabled();
        };
        QVERIFY(isOffered("mnuConnectIP") && !isOffered("mnuDisconnectIP"));

        session.state.line.glbConnection.sPassword = session.pbx->password();
        session.choose("mnuConnectIP");
        QVERIFY(!isOffered("mnuConnectIP") && isOffered("mnuDisconnectIP"));
        QTRY_COMPARE_WITH_TIMEOUT(session.display().count(u'>'), 2, Patience);
        QCOMPARE(session.text("Port"), u"connected"_s);

        session.answers.expect(savePosition, Answer::No);
        session.choose("mnuDisconnectIP");
        QVERIFY(session.closes());
    }

    void unsavedScriptsOutliveTheLink_data()
    {
        QTest::addColumn<TestSwitch::Carrier>("carrier");
        QTest::newRow("telnet") << TestSwitch::Telnet;
        QTest::newRow("ssh") << TestSwitch::Ssh;
    }

    void unsavedScriptsOutliveTheLink()
    {
        QFETCH(TestSwitch::Carrier, carrier);
        Session session;
        QVERIFY(session.connectTo({.carrier = carrier, .start = u"idle"_s}));
        session.choose("mnuLoadCustMenu");
        const QWidgetList windows = QApplication::topLevelWidgets();
        const auto editor = std::ranges::find(windows, u"frmScripts"_s, &QWidget::objectName);
        QVERIFY(editor != windows.end());
        session.answers.expect(u"Name of the script"_s, u"New"_s);
        press(*editor, u"cmdAddScript"_s);

        if (carrier == TestSwitch::Ssh)
            session.answers.expect(u"Connection has dropped"_s);
        session.answers.expect(u"discard your changes"_s, Answer::No);
        session.pbx.reset();
        const QList<Box> &shown = session.answers.shown;
        QTRY_VERIFY_WITH_TIMEOUT(!shown.isEmpty() && shown.last().text.contains(u"discard your changes"), Patience);
        QTest::qWait(2500); // the timer does not ask again
        QVERIFY(session.terminal.get() && (*editor)->isVisible());

        session.answers.expect(savePosition, Answer::No);
        press(*editor, u"cmdSave"_s);
        QVERIFY(session.closes());
        QVERIFY(Settings(u"Zarvello"_s).text(u"DynaScript"_s, u"Scripts"_s).contains(u"New"));
    }

    void droppedLinkEndsTheRunThenTheWindow_data()
    {
        QTest::addColumn<TestSwitch::Carrier>("carrier");
        QTest::addColumn<bool>("resets");
        QTest::addColumn<QStringList>("messages");
        QTest::newRow("telnet") << TestSwitch::Telnet << false << QStringList{closedByTimeOut};
        QTest::newRow("rlogin, reset") << TestSwitch::Rlogin << true
                                       << QStringList{u"Error# 10054\rConnection reset"_s};
        QTest::newRow("ssh") << TestSwitch::Ssh << false << QStringList{u"Connection has dropped"_s, closedByTimeOut};
    }

    void droppedLinkEndsTheRunThenTheWindow()
    {
        QFETCH(TestSwitch::Carrier, carrier);
        QFETCH(bool, resets);
        QFETCH(QStringList, messages);
        Session session;
        QVERIFY(session.connectTo({.carrier = carrier, .dropAt = u"PKG"_s, .resets = resets}));
        session.choose("mnuDial");
        session.openLog();
        for (const QString &message : messages)
            session.answers.expect(message);
        QVERIFY(!session.window()->runSection(listing));
        QVERIFY(session.terminal.get() && !session.progress()->isVisible());

        session.answers.expect(savePosition, Answer::No);
        QVERIFY(session.closes());
        QVERIFY(session.log().contains("\r\nVERSION "));
    }

    void droppedSerialLineEndsTheRunOnly_data()
    {
        QTest::addColumn<TestSwitch::Carrier>("carrier");
        QTest::newRow("no carrier") << TestSwitch::Modem;
        QTest::newRow("device gone") << TestSwitch::Direct;
    }

    void droppedSerialLineEndsTheRunOnly()
    {
        QFETCH(TestSwitch::Carrier, carrier);
        Session session;
        QVERIFY(session.connectTo({.carrier = carrier, .start = u"idle"_s, .dropAt = u"PKG"_s}));
        session.choose("mnuDialtomodem");
        session.openLog();
        session.answers.expect(u"Connection has dropped"_s);
        QVERIFY(!session.window()->runSection(listing));
        QVERIFY(session.terminal.get() && !session.progress()->isVisible());
        QVERIFY(session.log().contains("\r\nVERSION "));
    }

    void cancelEndsTheWaitForAHangingSwitch_data() { addCarriers(); }

    void cancelEndsTheWaitForAHangingSwitch()
    {
        QFETCH(TestSwitch::Carrier, carrier);
        Session session;
        QVERIFY(session.connectTo({.carrier = carrier, .start = u"idle"_s, .hangAt = u"PKG"_s}));
        if (carrier == TestSwitch::Modem)
            session.choose("mnuDialtomodem");
        session.openLog();
        session.whenHeard(u"PKG"_s, [&] {
            session.choose("mnuLogoff"); // no second run
            press(session.progress(), u"Command1"_s);
        });
        QVERIFY(!session.window()->runSection(listing));
        QCOMPARE(session.pbx->heard().last(), u"PKG"_s);
        QVERIFY(session.log().contains("\r\nVERSION "));
    }

    void returnFromTheProgressWindowGoesToTheSwitch()
    {
        Session session;
        QVERIFY(session.connectTo({.start = u"idle"_s, .hangAt = u"PKG"_s, .wakes = true}));
        session.whenHeard(u"PKG"_s, [&] { QTest::keyClick(session.progress(), Qt::Key_Return); });
        session.answers.expect(completed);
        QVERIFY(session.window()->runSection(listing));
    }

    void windowNeverClosesUnderACommand()
    {
        Session session;
        QVERIFY(session.connectTo({.start = u"idle"_s, .hangAt = u"PKG"_s}));
        bool wasKept = false;
        connect(session.window(), &frmTerminal::dataExtractionRequested, this, [&] {
            session.whenHeard(u"PKG"_s, [&] { closeByUser(session.window()); });
            QVERIFY(!session.window()->runSection(listing));
            // Between two sections.
            closeByUser(session.window());
            QVERIFY(!session.window()->runSection(listing));
            QTest::qWait(120);
            wasKept = session.terminal.get();
        });
        session.answers.expect(closedByTimeOut);
        session.choose("mnuFBPRlsScript");
        QVERIFY(wasKept);
        QCOMPARE(session.pbx->heard().count(u"****"_s), 1);
        session.answers.expect(savePosition, Answer::Yes);
        QVERIFY(session.closes());
    }

    void serialDataThatCannotLeaveHoldsTheWindow()
    {
        struct Hurried : Clock {
            qint64 now() const override { return Clock::now() * 200; }
        } hurried;
        Session session;
        session.state.line.glbSerial.lgHandshaking = 1;
        QVERIFY(session.connectTo({.carrier = TestSwitch::Direct, .start = u"idle"_s, .bytesPerSecond = 1}));
        session.window()->lines().serial().send("LD 22\r"_ba + QByteArray(8'000'000, 'x'));
        setScriptClock(&hurried);
        session.answers.expect(u"Data cannot be sent"_s, Answer::Retry);
        session.answers.expect(u"Data cannot be sent"_s, Answer::Abort);
        QVERIFY(!session.terminal.unload());
        QCOMPARE(session.window()->lines().serial().state(), Line::Open);
        session.answers.expect(u"Data cannot be sent"_s, Answer::Ignore);
        session.answers.expect(savePosition, Answer::No);
        QVERIFY(session.terminal.unload());
    }

    void endlessNoiseCanBeCancelled()
    {
        QByteArray noise(20'000, '\0');
        QRandomGenerator random(7);
        for (char &byte : noise)
            byte = static_cast<char>(random.bounded(255));
        noise = noise.replace('>', '\33') + "\33[" + QByteArray(5000, '9') + "\33]";

        Session session;
        QTcpServer host;
        QVERIFY(host.listen(QHostAddress::LocalHost));
        connect(&host, &QTcpServer::newConnection, this, [&] {
            QTcpSocket *peer = host.nextPendingConnection();
            connect(peer, &QTcpSocket::bytesWritten, peer, [&noise, peer] {
                if (peer->bytesToWrite() == 0)
                    peer->write(noise);
            });
            peer->write(noise);
        });
        session.openLog();
        QVERIFY(session.open(ConnType::Telnet, host.serverPort()));
        session.when([&] { return session.state.line.glbLogFileNo.size() > 500'000; },
            [&] { press(session.progress(), u"Command1"_s); });
        QVERIFY(!session.window()->runSection(listing));
        session.answers.expect(savePosition, Answer::No);
        QVERIFY(session.terminal.unload());
        QVERIFY(session.log().size() > 100'000);
    }

    void progressWindowUnfolds()
    {
        Session session;
        frmCancelSend *progress = session.progress();
        progress->show();
        const int compact = progress->height();
        const auto *buffer = control<QPlainTextEdit>(progress, u"txtBuffer"_s);
        progress->showBuffer("REQ");
        QTest::mouseDClick(progress, Qt::LeftButton, {}, QPoint(4, 4));
        QTRY_VERIFY(progress->height() > compact);
        QCOMPARE(buffer->toPlainText(), u"REQ"_s);
        QTest::mouseDClick(progress, Qt::LeftButton, {}, QPoint(4, 4));
        QTRY_COMPARE(progress->height(), compact);
        QTest::mouseDClick(progress, Qt::LeftButton, {}, QPoint(4, 4));
        QTRY_VERIFY(progress->height() > compact);
        session.choose("mnuDfltWindowsSize");
        QTRY_COMPARE(progress->height(), compact);

        Q_EMIT session.window()->lines().serial().failed(7, {});
        QCOMPARE(session.text("Label2"), u"Error 7: P=0 F=0O=0"_s);
        closeByUser(progress);
        QVERIFY(progress->isVisible());
    }
};

QTEST_MAIN(TestTerminal)
#include "testterminal.moc"
