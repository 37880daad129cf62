/*
 * Drives the connection details window of the terminal program against a simulated switch, with
 * the address book and the port settings that open from it. A test makes its own Session, finds
 * controls by their object names, and announces a message box with answers.expect() before the
 * step that brings it up. Nearly every test ends by comparing answers.failures() with an empty
 * list, which is where a missing or unannounced message shows. Checks then go to the windows, to
 * the program's line in use, to the stored settings, and to what the switch says it received.
 */
#include "app/terminal/connectionsettings.h"
#include "platform/settings/settings.h"
#include "tests/connections/switchsession.h"
#include "tests/dialogs/controls.h"
#include "tests/terminal/clocks.h"

#include <QMenuBar>
#include <QTcpServer>
#include <QTest>

using namespace Qt::StringLiterals;
using namespace ConnType;

class TestDetails : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void boxesOfEachKind();
    void keysOfTheControls();
    void hostThatCannotBeReached();
    void givenUpWhileConnecting();
    void entryOfTheAddressBook();
    void saveAs();
    void otherKindWhileOpen_data();
    void otherKindWhileOpen();
    void otherSwitchWhileOpen_data();
    void otherSwitchWhileOpen();
    void onlyLookedAt();
    void unpluggedAdapter();
    void sevenBits();
    void logFile();
    void closing();

private:
    // A member and not a local, so that it is in force from the construction of the test object to
    // its end and covers all the tests.
    NoPauses m_clock;
};

namespace {

// Adds shortcuts to the details window. The window is looked up at each call and no pointer is
// kept, as some tests close it and open another within one session.
struct Session : SwitchSession {
    using SwitchSession::SwitchSession;

    QLineEdit *box(const char *name) const { return control<QLineEdit>(details(), QString::fromLatin1(name)); }
    // The number of the kind is the suffix of the radio button's name, so the values of ConnType
    // and the names in the form must stay in step.
    void choose(int kind) const { press(details(), u"optCommType_%1"_s.arg(kind)); }

    // Gives the names in the fixed order of the list below, not in that of the layout, so that a
    // test can compare one string. A widget in a hidden window counts as not visible, so the
    // details window must be on show: for Telnet the result is then "txtHostName txtTelnetPort".
    QString shownBoxes() const
    {
        QStringList shown;
        for (const QString &name : {u"phone_no"_s, u"cmdConfigPort"_s, u"txtHostName"_s, u"txtTelnetPort"_s})
            if (control<QWidget>(details(), name)->isVisible())
                shown.append(name);
        return shown.join(u' ');
    }

    // Starts from a reset file and returns its path, which the tests need to append an entry or to
    // read one back.
    QString makeAddressBook() const
    {
        const QString file = workFile(BookmarkFileName.toString());
        resetBookmarkFile(file, program.paths.glbBookmarkIniPath);
        return file;
    }

    /// Of the line in use.
    const tConnection &connection = program.line.glbConnection;
};

// Searches the top-level windows afresh each time and passes over a hidden address book. Null
// therefore means that none is on show, and tests use that as a check.
QWidget *addressBook()
{
    for (QWidget *window : QApplication::topLevelWidgets())
        if (window->isVisible() && qobject_cast<frmAddress_book *>(window))
            return window;
    return nullptr;
}

/// The only entry of that kind.
void chooseEntry(int kind)
{
    press(addressBook(), u"optType_%1"_s.arg(kind));
    control<QComboBox>(addressBook(), u"cboSitesName"_s)->setCurrentIndex(0);
}

/// In the port settings, by the values of their lists.
void configure(QWidget *window, const QList<std::pair<QString, int>> &settings)
{
    // The button has another name in each window: cmdConfigure in the address book, cmdConfigPort
    // in the connection details.
    press(window, u"cmdConfig"_s + (window == addressBook() ? u"ure"_s : u"Port"_s));
    // The port settings are reached through one of their own lists, since control() finds them
    // from the window that opened them.
    QWidget *port = control<QComboBox>(window, u"cboPort"_s)->window();
    // A value that a list does not offer makes findData() return -1, which clears the choice
    // instead of failing here. An empty settings list just opens the window and confirms it.
    for (const auto &[list, value] : settings)
        control<QComboBox>(port, list)->setCurrentIndex(control<QComboBox>(port, list)->findData(value));
    press(port, u"cmdOk"_s);
    deletePending();
}

}

// Goes through the kinds in one window without reopening it, so that what one kind leaves in the
// boxes is there when the next is chosen. The telephone number typed at the start must come back
// at the end, after four other kinds.
void TestDetails::boxesOfEachKind()
{
    Session user;
    auto *emulation = control<QComboBox>(user.details(), u"cbEmulation"_s);
    // Before any choice, the window shows the boxes for a modem.
    QCOMPARE(user.shownBoxes(), u"phone_no cmdConfigPort"_s);
    user.box("phone_no")->setText(u"5551234"_s);
    user.box("phone_no")->setFocus();
    // The hint follows the focus event, which may arrive only when the event loop runs, hence the
    // repeated comparison.
    QTRY_COMPARE(control<QLabel>(user.details(), u"status_line"_s)->text(), u"Enter the PBX telephone number"_s);
    // Moved off the first entry so that the check for 0 after choosing Telnet proves a reset.
    emulation->setCurrentIndex(3);

    user.choose(Telnet);
    QCOMPARE(user.shownBoxes(), u"txtHostName txtTelnetPort"_s);
    QCOMPARE(user.box("txtTelnetPort")->text(), u"23"_s);
    QCOMPARE(emulation->currentIndex(), 0);
    user.answers.expect(u"Please, enter the HostName"_s); // a number that no longer shows is no host
    press(user.details(), u"cmdOk"_s);
    // insert() respects the validator of a box, whereas setText() goes past it. "1e999" must be
    // refused and leave the box empty, otherwise the digits typed next would not give the expected
    // text.
    user.box("txtTelnetPort")->clear();
    user.box("txtTelnetPort")->insert(u"1e999"_s);
    // Typed key by key: after 6553 the 6 would make 65536 and is refused, then the 5 makes 65535,
    // the highest port.
    QTest::keyClicks(user.box("txtTelnetPort"), u"655365"_s);
    // Choosing the kind that is already chosen must keep the typed port and not put back 23.
    user.choose(Telnet);
    QCOMPARE(user.box("txtTelnetPort")->text(), u"65535"_s);

    user.choose(Rlogin);
    QCOMPARE(user.shownBoxes(), u"txtHostName"_s);
    user.choose(Ssh);
    // The port typed for Telnet does not carry over: SSH starts with its own usual port.
    QCOMPARE(user.box("txtTelnetPort")->text(), u"22"_s);
    user.choose(Direct);
    QCOMPARE(user.shownBoxes(), u"cmdConfigPort"_s);
    user.choose(Modem);
    QCOMPARE(user.box("phone_no")->text(), u"5551234"_s);
    QCOMPARE(user.answers.failures(), QStringList());
}

/// A key that two controls share presses neither.
void TestDetails::keysOfTheControls()
{
    Session user;
    QStringList keys;
    // findChildren() also returns hidden buttons, so keys of boxes that belong to another kind are
    // compared too.
    for (const auto *button : user.details()->findChildren<QAbstractButton *>())
        keys.append(QKeySequence::mnemonic(button->text()).toString());
    for (const QAction *menu : user.details()->menuBar()->actions())
        keys.append(QKeySequence::mnemonic(menu->text()).toString());
    // A text without a marked letter gives an empty key sequence, which is no clash however often
    // it occurs.
    keys.removeAll(QString());
    keys.sort();
    // Since the list is sorted but not made unique, a shared key would stand in it twice, as in
    // "Alt+A Alt+A".
    QCOMPARE(keys.join(u' '), u"Alt+A Alt+C Alt+F Alt+G Alt+O"_s);
}

// Two logons that must fail and one that must succeed, all in the same window: a failure keeps it
// open with the user free to correct the boxes, and success hides it.
void TestDetails::hostThatCannotBeReached()
{
    Session user;
    user.fillIn();
    // Blanks alone count as no host.
    user.box("txtHostName")->setText(u"  "_s);
    user.answers.expect(u"Please, enter the HostName"_s);
    QVERIFY(!user.logOn());

    user.box("txtHostName")->setText(TestSwitch::host());
    // The temporary switch is destroyed at the end of this statement, after its port number has
    // become text. The box then names a port that was free a moment ago and where nobody listens
    // now.
    user.box("txtTelnetPort")->setText(QString::number(TestSwitch({}).port())); // gone again
    user.answers.expect(u"A Fatal error has occured : Error# 10061"_s);
    QVERIFY(!user.logOn());
    QVERIFY(user.details()->isVisible());

    // Overwrites the bad host and port with those of the session's own switch.
    user.fillIn();
    QVERIFY(user.logOn());
    QVERIFY(!user.details()->isVisible());
    QCOMPARE(user.answers.failures(), QStringList());
}

/// The host takes the call and says nothing.
void TestDetails::givenUpWhileConnecting()
{
    Session user;
    // The system completes the connection for a listening socket by itself. As the test never
    // takes it from the queue, the program is connected but waits for an answer in vain.
    QTcpServer host;
    QVERIFY(host.listen(QHostAddress::LocalHost));
    // Rlogin shows no port box, so the port has to come from the settings. They are written before
    // the kind is chosen and the call is made.
    Settings(u"Zarvello"_s).setText(u"Properties"_s, u"RloginPort"_s, QString::number(host.serverPort()));
    user.choose(Rlogin);
    user.box("txtHostName")->setText(TestSwitch::host());
    // Must exist before OK is pressed, because its checks belong to the time in which the press is
    // still being handled: OK is disabled and the status line asks the user to wait.
    const When calling([&] { return host.hasPendingConnections(); },
        [&] {
            const auto *cancel = control<QPushButton>(user.details(), u"cmdCancel"_s);
            QVERIFY(!control<QPushButton>(user.details(), u"cmdOk"_s)->isEnabled());
            QVERIFY(control<QLabel>(user.details(), u"status_line"_s)->text().startsWith(u"Please, Wait"));
            // Goes to the native window at the place of the button, so that the click takes the
            // way of a real one through the window's event handling while the connection is being
            // made.
            QTest::mouseClick(user.details()->windowHandle(), Qt::LeftButton, {},
                cancel->mapTo(user.details(), cancel->rect().center()));
        });
    press(user.details(), u"cmdOk"_s);
    QTRY_VERIFY_WITH_TIMEOUT(!user.details(), 10'000);
    QCOMPARE(user.answers.failures(), QStringList());
}

/// Of another kind than the window shows, and with a server in front of the switch.
void TestDetails::entryOfTheAddressBook()
{
    Session user({.start = u"server"_s});
    // There is no address book file yet, so the first press brings a message and leaves the
    // details on show.
    user.answers.expect(u"the file doesn't exist"_s);
    press(user.details(), u"cmdAddBook"_s);
    QVERIFY(user.details()->isVisible());

    const TestSwitch &pbx = user.pbx;
    // fillIn() is not called in this test. The logon can reach the switch only with the host, port
    // and passwords that come from this entry.
    AppendBookmarkEntry(user.makeAddressBook(),
        {u"Lab"_s,
            {pbx.serverUser(), pbx.serverPassword(), pbx.user(), pbx.password(), pbx.host(), 3, pbx.port(), Telnet}});
    press(user.details(), u"cmdAddBook"_s);
    // The two windows take turns: the details hide while the address book is open and return after
    // its OK.
    QVERIFY(addressBook() && !user.details()->isVisible());
    chooseEntry(Telnet);
    press(addressBook(), u"cmd_ok"_s);
    QVERIFY(user.details()->isVisible());
    QCOMPARE(user.box("txtTelnetPort")->text(), QString::number(pbx.port()));
    QCOMPARE(control<QComboBox>(user.details(), u"cbEmulation"_s)->currentText(), u"vt100"_s);

    press(user.details(), u"cmdOk"_s);
    // The entry holds two pairs of user and password. The server's password must go out with the
    // server logon and the switch's with the dialling, so a mix-up of the pairs shows here.
    QVERIFY(user.run(u"mnuserverlogon"_s).contains(pbx.serverPassword()));
    QVERIFY(user.run(u"mnuDial"_s).contains(pbx.password()));
    QCOMPARE(user.answers.failures(), QStringList());
}

void TestDetails::saveAs()
{
    Session user;
    const QString file = user.makeAddressBook();
    user.fillIn();
    // Queued beforehand because trigger() does not return until the address book has been dealt
    // with. The function runs from the event loop, when the book is on show and addressBook() can
    // find it.
    QTimer::singleShot(0, [] {
        control<QComboBox>(addressBook(), u"cboSitesName"_s)->setEditText(u"Lab"_s);
        press(addressBook(), u"cmd_ok"_s);
    });
    user.answers.expect(u"Do you want to save"_s, Answer::Yes);
    user.answers.expect(u"Entry Added"_s);
    control<QAction>(user.details(), u"mnuSaveAs"_s)->trigger();
    // Read back from the file and not from a window, to prove that the entry was written with its
    // password.
    QCOMPARE(readBookmark(file, Telnet, u"Lab"_s).connection.sPassword, user.pbx.password());
    QVERIFY(user.logOn());
    QCOMPARE(user.answers.failures(), QStringList());
}

// The columns are int because QFETCH must name exactly the type of the column. The test casts the
// number back to a carrier.
void TestDetails::otherKindWhileOpen_data()
{
    QTest::addColumn<int>("open");
    QTest::addColumn<int>("other");
    QTest::newRow("serial") << int{Direct} << int{Rlogin};
    QTest::newRow("telnet") << int{Telnet} << int{Ssh};
    QTest::newRow("SSH") << int{Ssh} << int{Modem};
}

void TestDetails::otherKindWhileOpen()
{
    QFETCH(int, open);
    QFETCH(int, other);
    // One number serves as the kind in the window and as the carrier of the switch, so both
    // enumerations must agree in their values.
    Session user({.carrier = static_cast<TestSwitch::Carrier>(open)});
    user.fillIn();
    QVERIFY(user.logOn());
    Transports &lines = user.terminal()->lines();
    // Taken while the line is open and kept, so that the same line can be asked for its state
    // after each answer.
    const Line &line = open == Direct ? lines.serial() : open == Telnet ? lines.telnet() : lines.ssh();
    const QString port = user.box("txtTelnetPort")->text();
    user.run(u"mnuProperties"_s);
    QVERIFY(user.details()->isVisible());

    // Cancel undoes the click altogether: the old kind is checked again, the port text is as
    // before and the line stays open.
    user.answers.expect(u"You have already a connection opened"_s, Answer::Cancel);
    user.choose(other);
    QVERIFY(control<QRadioButton>(user.details(), u"optCommType_%1"_s.arg(open))->isChecked());
    QCOMPARE(user.box("txtTelnetPort")->text(), port);
    QCOMPARE(line.state(), Line::Open);

    // Agreeing closes the line at once, on the choice of the kind and without waiting for OK.
    user.answers.expect(u"You have already a connection opened"_s);
    user.choose(other);
    QVERIFY(control<QRadioButton>(user.details(), u"optCommType_%1"_s.arg(other))->isChecked());
    QCOMPARE(line.state(), Line::Closed);
    QCOMPARE(user.answers.failures(), QStringList());
}

void TestDetails::otherSwitchWhileOpen_data()
{
    QTest::addColumn<int>("kind");
    QTest::newRow("modem: number") << int{Modem};
    QTest::newRow("direct: COM port") << int{Direct};
    QTest::newRow("telnet: port") << int{Telnet};
    QTest::newRow("rlogin: host") << int{Rlogin};
    QTest::newRow("SSH: port") << int{Ssh};
}

/// The open line would lead to the first switch.
void TestDetails::otherSwitchWhileOpen()
{
    QFETCH(int, kind);
    const auto carrier = static_cast<TestSwitch::Carrier>(kind);
    Session user({.carrier = carrier});
    user.fillIn();
    QVERIFY(user.logOn());
    // A second switch on the same kind of carrier, so that only the address tells the two apart.
    const TestSwitch other({.carrier = carrier});
    if (kind == Ssh)
        other.makeKnown();
    // Port 2 leads to the other switch. The direct case selects that port in chooseOther().
    Settings(u"Zarvello"_s).setText(u"Properties"_s, u"Device2"_s, other.device());
    // Changes the one setting that makes it another switch for this kind, and the password as a
    // marker: by it the later checks tell whose details are in use. It runs twice, for the refused
    // and for the accepted question.
    const auto chooseOther = [&] {
        user.run(u"mnuProperties"_s);
        // The modem case arrives with Direct chosen, so the kind has to be set again.
        user.choose(kind);
        user.box("txtPass")->setText(u"of the other"_s);
        if (kind == Modem)
            user.box("phone_no")->setText(u"5554321"_s);
        else if (kind == Direct)
            configure(user.details(), {{u"cboPort"_s, 2}, {u"cboSpeed"_s, 1200}});
        else if (kind == Rlogin)
            user.box("txtHostName")->setText(u"localhost"_s);
        else
            user.box("txtTelnetPort")->setText(QString::number(other.port()));
    };

    // An emptied box is no other switch, so OK goes back to the terminal without a question.
    if (kind == Modem || kind == Rlogin) { // the address book may have emptied the box
        user.run(u"mnuProperties"_s);
        user.box(kind == Modem ? "phone_no" : "txtHostName")->clear();
        press(user.details(), u"cmdOk"_s);
        QVERIFY(user.terminal()->isVisible());
    }
    if (kind == Modem) { // the call stays up
        user.run(u"mnuProperties"_s);
        user.choose(Direct);
        press(user.details(), u"cmdOk"_s);
        QVERIFY(user.terminal()->isVisible());
    }
    // First round: Cancel keeps the details open, and a second OK returns to the terminal without
    // asking again. The old password, 9600 bauds instead of 1200, and no reported end prove that
    // nothing of the new choice was taken over.
    chooseOther();
    user.answers.expect(u"You have already a connection opened"_s, Answer::Cancel);
    press(user.details(), u"cmdOk"_s);
    QVERIFY(user.details()->isVisible());
    press(user.details(), u"cmdOk"_s);
    QVERIFY(user.terminal()->isVisible());
    QCOMPARE(user.connection.sPassword, user.pbx.password());
    QCOMPARE(user.program.line.glbSerial.lgBauds, 9600);
    QCOMPARE(user.pbx.reported("ended"), QStringList());

    chooseOther();
    user.answers.expect(u"You have already a connection opened"_s);
    press(user.details(), u"cmdOk"_s);
    QVERIFY(user.terminal()->isVisible());
    // The end of the call reaches the first switch some time after the window has changed, hence
    // the wait.
    QTRY_COMPARE_WITH_TIMEOUT(user.pbx.reported("ended").size(), 1, 60'000);
    QCOMPARE(user.connection.sPassword, u"of the other"_s);
    QCOMPARE(user.answers.failures(), QStringList());
}

/// Neither the open line nor the next one is another for it.
void TestDetails::onlyLookedAt()
{
    Session user({.carrier = TestSwitch::Direct});
    // The entry has port settings of its own, beginning with port 3. The last check, that CommPort
    // is still 1, shows that looking at it stored none of them.
    AppendBookmarkEntry(user.makeAddressBook(), {u"Paris"_s, {.lgConnType = Direct}, {3, 1200, 7, u"e"_s, 2, 0, 1}});
    press(user.details(), u"cmdAddBook"_s);
    chooseEntry(Direct);
    press(addressBook(), u"cmd_cancel"_s);
    QVERIFY(user.details()->isVisible());
    press(user.details(), u"cmdAddBook"_s);
    chooseEntry(Direct);
    press(addressBook(), u"optType_2"_s);
    press(addressBook(), u"cmd_ok"_s);
    user.fillIn();
    press(user.details(), u"cmdConfigPort"_s);
    // A guarded pointer, as the window may be deleted or merely hidden by the logon and both are
    // right.
    const QPointer<QWidget> port = control<QComboBox>(user.details(), u"cboPort"_s)->window();
    QVERIFY(user.logOn());
    QVERIFY(!port || !port->isVisible());

    // From the terminal, Cancel in the address book leads straight back. OK leads to the details,
    // and Cancel there leads back as well, with the line still open.
    user.run(u"mnuOpenAdsBook"_s);
    QVERIFY(addressBook() && !user.terminal()->isVisible());
    chooseEntry(Direct);
    press(addressBook(), u"cmd_cancel"_s);
    QVERIFY(user.terminal()->isVisible());

    user.run(u"mnuOpenAdsBook"_s);
    chooseEntry(Direct);
    press(addressBook(), u"cmd_ok"_s);
    press(user.details(), u"cmdCancel"_s);
    QVERIFY(user.terminal()->isVisible() && !user.details()->isVisible());
    // Commands that still arrive at the switch prove that the line works, not just that the window
    // is shown.
    QVERIFY(!user.run(u"mnuDial"_s).isEmpty());
    QCOMPARE(user.pbx.reported("ended"), QStringList());

    // The settings are read after the unloading, so that whatever the program stores on its way
    // out is included.
    user.terminal()->unload();
    QCOMPARE(Settings(u"Zarvello"_s).text(u"Properties"_s, u"CommPort"_s), u"1"_s);
    QCOMPARE(user.answers.failures(), QStringList());
}

/// The choice stays. Only where it was to take the place of an open port, that one's settings come back.
void TestDetails::unpluggedAdapter()
{
    Session user({.carrier = TestSwitch::Direct});
    Settings store(u"Zarvello"_s);
    // Binds a port number to a device through the setting of that number: plug(3, "gone") writes
    // Device3, and opening port 3 then fails for /dev/gone.
    const auto plug = [&](int port, const QString &device) {
        store.setText(u"Properties"_s, u"Device%1"_s.arg(port), device);
    };
    const auto expectFailureOf = [&](int port) {
        user.answers.expect(u"Port %1 can not be opened\r\rThere is no device /dev/gone"_s.arg(port));
    };
    plug(1, u"gone"_s);
    plug(3, u"gone"_s);
    user.fillIn();
    // Port 3 is chosen once. The second logon, with the device back, succeeds without another
    // visit to the port settings, so the choice outlived the failure.
    configure(user.details(), {{u"cboPort"_s, 3}});
    expectFailureOf(3);
    QVERIFY(!user.logOn());
    plug(3, user.pbx.device());
    QVERIFY(user.logOn());
    QCOMPARE(user.program.line.glbSerial.iCommPort, 3);

    user.run(u"mnuProperties"_s);
    // Port 1 is to replace the open port 3 but has no device. After the question and the failure
    // the details stay, and the next OK finds port 3 in the settings again.
    configure(user.details(), {{u"cboPort"_s, 1}});
    user.answers.expect(u"You have already a connection opened"_s);
    expectFailureOf(1);
    press(user.details(), u"cmdOk"_s);
    QVERIFY(user.details()->isVisible());
    press(user.details(), u"cmdOk"_s);
    QVERIFY(user.terminal()->isVisible());
    QCOMPARE(user.program.line.glbSerial.iCommPort, 3);
    QCOMPARE(user.answers.failures(), QStringList());
}

/// Only the connection details show the box.
void TestDetails::sevenBits()
{
    Session user({.carrier = TestSwitch::Direct});
    user.makeAddressBook();
    user.fillIn();
    press(user.details(), u"cmdConfigPort"_s);
    control<QCheckBox>(user.details(), u"chkforceAsciiSeven"_s)->setChecked(true);
    // An empty list changes nothing and just confirms the window with the box checked.
    configure(user.details(), {});
    press(user.details(), u"cmdAddBook"_s);
    // Here the port settings are confirmed from the address book, without the box. That must not
    // clear the choice made in the details.
    configure(addressBook(), {});
    press(addressBook(), u"cmd_ok"_s);
    press(user.details(), u"cmdOk"_s);
    QVERIFY(user.terminal()->isVisible());
    QVERIFY(user.program.line.glbForce7Bits);
    QCOMPARE(user.answers.failures(), QStringList());
}

void TestDetails::logFile()
{
    Session user;
    const QString log = workFile(u"site.LOG"_s);
    user.chooseLog(log);
    QCOMPARE(user.box("retrieved_file_name")->text(), log);
    QVERIFY(user.details()->isVisible()); // that Enter was not for the OK button

    // A click on the box while a log is open asks to close that log first. No keeps it open.
    user.answers.expect(u"File already opened\rDo you want to close "_s + log, Answer::No);
    QTest::mouseClick(user.box("retrieved_file_name"), Qt::LeftButton);
    QVERIFY(user.program.line.glbLogFileNo.isOpen());
    QCOMPARE(user.answers.failures(), QStringList());
}

void TestDetails::closing()
{
    Session user;
    // The speed is set although the session uses no serial line, to show that the port settings
    // are stored all the same.
    configure(user.details(), {{u"cboSpeed"_s, 2400}});
    user.fillIn();
    QVERIFY(user.logOn());
    user.run(u"mnuProperties"_s);
    // No question is announced: closing the window with a line open ends the call without one.
    closeByUser(user.details());

    QVERIFY(!user.details());
    QTRY_COMPARE_WITH_TIMEOUT(user.pbx.reported("ended").size(), 1, 60'000);
    QCOMPARE(Settings(u"Zarvello"_s).text(u"Properties"_s, u"Bauds"_s), u"2400"_s);
    // A new window starts from the stored settings: the kind and the port are back, while password
    // and host are blank.
    user.openDetails();
    QCOMPARE(user.shownBoxes(), u"txtHostName txtTelnetPort"_s);
    QCOMPARE(user.box("txtTelnetPort")->text(), QString::number(user.pbx.port()));
    // Joined so that one comparison proves both boxes empty.
    QCOMPARE(user.box("txtPass")->text() + user.box("txtHostName")->text(), QString());
    QCOMPARE(user.answers.failures(), QStringList());
}

// Sets up a QApplication, which the widgets need. The include that follows is required because a
// class with Q_OBJECT is declared in a source file and not in a header.
QTEST_MAIN(TestDetails)
#include "testdetails.moc"
