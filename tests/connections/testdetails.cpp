#include "app/terminal/connectionsettings.h"
#include "platform/settings/settings.h"
#include "tests/connections/switchsession.h"
#include "tests/dialogs/controls.h"
#include "tests/terminal/clocks.h"

#include <QTcpServer>
#include <QTest>

using namespace Qt::StringLiterals;
using namespace ConnType;

class TestDetails : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void boxesOfEachKind();
    void hostThatCannotBeReached();
    void givenUpWhileConnecting();
    void entryOfTheAddressBook();
    void saveAs();
    void otherKindWhileOpen_data();
    void otherKindWhileOpen();
    void otherSwitchWhileOpen_data();
    void otherSwitchWhileOpen();
    void logFile();
    void closing();

private:
    NoPauses m_clock;
};

namespace {

struct Session : SwitchSession {
    using SwitchSession::SwitchSession;

    QLineEdit *box(const char *name) const { return control<QLineEdit>(details(), QString::fromLatin1(name)); }
    void choose(int kind) const { press(details(), u"optCommType_%1"_s.arg(kind)); }

    QString shownBoxes() const
    {
        QStringList shown;
        for (const QString &name : {u"phone_no"_s, u"cmdConfigPort"_s, u"txtHostName"_s, u"txtTelnetPort"_s})
            if (control<QWidget>(details(), name)->isVisible())
                shown.append(name);
        return shown.join(u' ');
    }

    QString makeAddressBook() const
    {
        const QString file = workFile(BookmarkFileName.toString());
        resetBookmarkFile(file, program.paths.glbBookmarkIniPath);
        return file;
    }

    tConnection &connection = program.line.glbConnection;
};

QWidget *addressBook()
{
    for (QWidget *window : QApplication::topLevelWidgets())
        if (window->isVisible() && qobject_cast<frmAddress_book *>(window))
            return window;
    return nullptr;
}

}

void TestDetails::boxesOfEachKind()
{
    Session user;
    auto *emulation = control<QComboBox>(user.details(), u"cbEmulation"_s);
    QCOMPARE(user.shownBoxes(), u"phone_no cmdConfigPort"_s);
    user.box("phone_no")->setText(u"5551234"_s);
    emulation->setCurrentIndex(3);
    QCOMPARE(user.connection.lgEmulation, 3);

    user.choose(Telnet);
    QCOMPARE(user.shownBoxes(), u"txtHostName txtTelnetPort"_s);
    QCOMPARE(user.connection.lgPort, 23);
    QCOMPARE(user.connection.lgEmulation, 0);
    QCOMPARE(user.connection.sPhoneOrHost, QString()); // a number that no longer shows is no host
    QTest::keyClicks(user.box("txtTelnetPort"), u"2345"_s);
    user.choose(Telnet);
    QCOMPARE(user.connection.lgPort, 2323);

    user.choose(Rlogin);
    QCOMPARE(user.shownBoxes(), u"txtHostName"_s);
    QVERIFY(user.program.line.glbUseTelnet);
    user.choose(Ssh);
    QCOMPARE(user.connection.lgPort, 22);
    QVERIFY(user.program.line.glbUseSsh && !user.program.line.glbUseTelnet);
    user.choose(Direct);
    QCOMPARE(user.shownBoxes(), u"cmdConfigPort"_s);
    QVERIFY(!user.program.line.glbUseSsh);
    user.choose(Modem);
    QCOMPARE(user.connection.sPhoneOrHost, u"5551234"_s);
}

void TestDetails::hostThatCannotBeReached()
{
    Session user;
    user.fillIn();
    user.box("txtHostName")->setText(u"  "_s);
    user.answers.expect(u"Please, enter the HostName"_s);
    QVERIFY(!user.logOn());

    user.box("txtHostName")->setText(TestSwitch::host());
    user.box("txtTelnetPort")->setText(QString::number(TestSwitch({}).port())); // gone again
    user.answers.expect(u"A Fatal error has occured : Error# 10061"_s);
    QVERIFY(!user.logOn());
    QVERIFY(user.details()->isVisible());

    user.fillIn();
    QVERIFY(user.logOn());
    QVERIFY(!user.details()->isVisible());
    QCOMPARE(user.answers.failures(), QStringList());
}

/// The host takes the call and says nothing.
void TestDetails::givenUpWhileConnecting()
{
    Session user;
    QTcpServer host;
    QVERIFY(host.listen(QHostAddress::LocalHost));
    Settings(u"Zarvello"_s).setText(u"Properties"_s, u"RloginPort"_s, QString::number(host.serverPort()));
    user.choose(Rlogin);
    user.box("txtHostName")->setText(TestSwitch::host());
    const When calling([&] { return host.hasPendingConnections(); },
        [&] {
            const auto *cancel = control<QPushButton>(user.details(), u"cmdCancel"_s);
            QVERIFY(!control<QPushButton>(user.details(), u"cmdOk"_s)->isEnabled());
            QVERIFY(control<QLabel>(user.details(), u"status_line"_s)->text().startsWith(u"Please, Wait"));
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
    user.answers.expect(u"the file doesn't exist"_s);
    press(user.details(), u"cmdAddBook"_s);
    QVERIFY(user.details()->isVisible());

    const TestSwitch &pbx = user.pbx;
    AppendBookmarkEntry(user.makeAddressBook(),
        {u"Lab"_s,
            {pbx.serverUser(), pbx.serverPassword(), pbx.user(), pbx.password(), pbx.host(), 3, pbx.port(), Telnet}});
    press(user.details(), u"cmdAddBook"_s);
    QVERIFY(addressBook() && !user.details()->isVisible());
    press(addressBook(), u"optType_2"_s);
    control<QComboBox>(addressBook(), u"cboSitesName"_s)->setCurrentIndex(0);
    press(addressBook(), u"cmd_ok"_s);
    QVERIFY(user.details()->isVisible());
    QCOMPARE(user.box("txtTelnetPort")->text(), QString::number(pbx.port()));
    QCOMPARE(control<QComboBox>(user.details(), u"cbEmulation"_s)->currentText(), u"vt100"_s);

    press(user.details(), u"cmdOk"_s);
    QVERIFY(user.run(u"mnuserverlogon"_s).contains(pbx.serverPassword()));
    QVERIFY(user.run(u"mnuDial"_s).contains(pbx.password()));

    user.run(u"mnuOpenAdsBook"_s);
    QVERIFY(addressBook() && !user.terminal()->isVisible());
    press(addressBook(), u"cmd_cancel"_s);
    press(user.details(), u"cmdOk"_s);
    QVERIFY(user.terminal()->isVisible());
    QCOMPARE(pbx.reported("ended"), QStringList()); // still the same link
    QCOMPARE(user.answers.failures(), QStringList());
}

void TestDetails::saveAs()
{
    Session user;
    const QString file = user.makeAddressBook();
    user.fillIn();
    QTimer::singleShot(0, [] {
        control<QComboBox>(addressBook(), u"cboSitesName"_s)->setEditText(u"Lab"_s);
        press(addressBook(), u"cmd_ok"_s);
    });
    user.answers.expect(u"Do you want to save"_s, Answer::Yes);
    user.answers.expect(u"Entry Added"_s);
    control<QAction>(user.details(), u"mnuSaveAs"_s)->trigger();
    QCOMPARE(readBookmark(file, Telnet, u"Lab"_s).connection.sPassword, user.pbx.password());
    QVERIFY(user.logOn());
    QCOMPARE(user.answers.failures(), QStringList());
}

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
    Session user({.carrier = static_cast<TestSwitch::Carrier>(open)});
    user.fillIn();
    QVERIFY(user.logOn());
    Transports &lines = user.terminal()->lines();
    const Line &line = open == Direct ? lines.serial() : open == Telnet ? lines.telnet() : lines.ssh();
    const int port = user.connection.lgPort;
    user.run(u"mnuProperties"_s);
    QVERIFY(user.details()->isVisible());

    user.answers.expect(u"You have already a connection opened"_s, Answer::Cancel);
    user.choose(other);
    QVERIFY(control<QRadioButton>(user.details(), u"optCommType_%1"_s.arg(open))->isChecked());
    QCOMPARE(user.connection.lgConnType, open);
    QCOMPARE(user.connection.lgPort, port);
    QCOMPARE(line.state(), Line::Open);

    user.answers.expect(u"You have already a connection opened"_s);
    user.choose(other);
    QCOMPARE(user.connection.lgConnType, other);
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
    const TestSwitch other({.carrier = carrier});
    if (kind == Ssh)
        other.makeKnown();
    Settings(u"Zarvello"_s).setText(u"Properties"_s, u"Device2"_s, other.device());
    const auto chooseOther = [&] {
        user.run(u"mnuProperties"_s);
        user.box("txtPass")->setText(u"of the other"_s);
        if (kind == Modem)
            user.box("phone_no")->setText(u"5554321"_s);
        else if (kind == Direct)
            user.program.line.glbSerial.iCommPort = 2;
        else if (kind == Rlogin)
            user.box("txtHostName")->setText(u"localhost"_s);
        else
            user.box("txtTelnetPort")->setText(QString::number(other.port()));
    };

    if (kind == Rlogin) { // the address book may have emptied the box
        user.run(u"mnuProperties"_s);
        user.box("txtHostName")->clear();
        press(user.details(), u"cmdOk"_s);
        QVERIFY(user.terminal()->isVisible());
    }
    chooseOther();
    user.answers.expect(u"You have already a connection opened"_s, Answer::Cancel);
    press(user.details(), u"cmdOk"_s);
    QVERIFY(user.details()->isVisible());
    press(user.details(), u"cmdOk"_s);
    QVERIFY(user.terminal()->isVisible());
    QCOMPARE(user.connection.sPassword, user.pbx.password());
    QCOMPARE(user.pbx.reported("ended"), QStringList());

    chooseOther();
    user.answers.expect(u"You have already a connection opened"_s);
    press(user.details(), u"cmdOk"_s);
    QVERIFY(user.terminal()->isVisible());
    QTRY_COMPARE_WITH_TIMEOUT(user.pbx.reported("ended").size(), 1, 60'000);
    QCOMPARE(user.connection.sPassword, u"of the other"_s);
    QCOMPARE(user.answers.failures(), QStringList());
}

void TestDetails::logFile()
{
    Session user;
    const QString log = workFile(u"site.LOG"_s);
    user.chooseLog(log);
    QCOMPARE(user.box("retrieved_file_name")->text(), log);
    QVERIFY(user.details()->isVisible()); // that Enter was not for the OK button

    user.answers.expect(u"File already opened\rDo you want to close "_s + log, Answer::No);
    QTest::mouseClick(user.box("retrieved_file_name"), Qt::LeftButton);
    QVERIFY(user.program.line.glbLogFileNo.isOpen());
    QCOMPARE(user.answers.failures(), QStringList());
}

void TestDetails::closing()
{
    Session user;
    press(user.details(), u"cmdConfigPort"_s);
    auto *speed = control<QComboBox>(user.details(), u"cboSpeed"_s);
    speed->setCurrentIndex(speed->findData(2400));
    press(speed->window(), u"cmdOk"_s);
    deletePending();
    user.fillIn();
    QVERIFY(user.logOn());
    user.run(u"mnuProperties"_s);
    closeByUser(user.details());

    QVERIFY(!user.details());
    QTRY_COMPARE_WITH_TIMEOUT(user.pbx.reported("ended").size(), 1, 60'000);
    QCOMPARE(Settings(u"Zarvello"_s).text(u"Properties"_s, u"Bauds"_s), u"2400"_s);
    user.openDetails();
    QCOMPARE(user.shownBoxes(), u"txtHostName txtTelnetPort"_s);
    QCOMPARE(user.box("txtTelnetPort")->text(), QString::number(user.pbx.port()));
    QCOMPARE(user.box("txtPass")->text() + user.box("txtHostName")->text(), QString());
    QCOMPARE(user.answers.failures(), QStringList());
}

QTEST_MAIN(TestDetails)
#include "testdetails.moc"
