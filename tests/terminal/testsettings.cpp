#include "app/terminal/connectionsettings.h"
#include "app/terminal/frmmodemdetails.h"
#include "app/terminal/socketerrors.h"
#include "platform/settings/settings.h"
#include "tests/dialogs/controls.h"
#include "tests/support/answers.h"
#include "tests/support/installeddata.h"

#include <QLineEdit>
#include <QPlainTextEdit>

using namespace Qt::StringLiterals;

namespace {

/// "Section/Key=value", the section being below "Properties".
void store(const QStringList &entries)
{
    for (const QString &entry : entries)
        Settings(u"Zarvello"_s)
            .setText(u"Properties"_s + entry.section(u'/', 0, 0), entry.section(u'/', 1).section(u'=', 0, 0),
                entry.section(u'=', 1));
}

QString textOf(const tSerialSettings &serial)
{
    return u"%1 %2 %3 %4 %5 %6 %7"_s.arg(serial.iCommPort)
        .arg(serial.lgBauds)
        .arg(serial.sParity)
        .arg(serial.iDatabits)
        .arg(serial.dStopbit)
        .arg(serial.lgHandshaking)
        .arg(serial.lgEcho);
}

QString textOf(const tModemProfile &modem)
{
    return QStringList{QString::number(modem.iProfile), modem.sDialPrefix, modem.sDialSuffix, modem.sHangupPrefix,
        modem.sHangupSuffix, modem.sInit, QString::number(modem.lgGuardTime)}
        .join(u'|');
}

QString storedModem()
{
    ConnectionState line;
    LoadPropertySettings(line);
    return textOf(line.glbModem);
}

void useModemCommands(tModemProfile &modem, const std::function<void(QWidget *)> &use)
{
    QTimer::singleShot(0, [&] {
        QWidget *window = QApplication::activeModalWidget();
        use(window);
        if (window->isVisible())
            press(window, u"cmdCancel"_s);
    });
    showModemCommands(modem, nullptr);
    deletePending();
}

}

class TestSettings : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void serialSettingsAreLoaded_data()
    {
        QTest::addColumn<QStringList>("entries");
        QTest::addColumn<bool>("complains");
        QTest::addColumn<QString>("serial");
        QTest::newRow("nothing") << QStringList() << false << u"1 9600 n 8 1 0 1"_s;
        QTest::newRow("lenient") << QStringList{u"/Stopbit=1,5"_s, u"/Echo=abc"_s} << false << u"1 9600 n 8 1.5 0 0"_s;
        QTest::newRow("no number") << QStringList{u"/CommPort=3"_s, u"/Bauds=abc"_s, u"/Parity=e"_s, u"/Databits=x"_s}
                                   << true << u"3 9600 n 8 1 0 1"_s;
        QTest::newRow("too large") << QStringList{u"/CommPort=70000"_s, u"/Echo=0"_s} << true << u"1 9600 n 8 1 0 1"_s;
    }

    void serialSettingsAreLoaded()
    {
        QFETCH(QStringList, entries);
        QFETCH(bool, complains);
        const InstalledData data;
        Answers answers;
        store(entries);
        if (complains)
            answers.expect(u"was not able to retrieve your Serial Port settings"_s);
        ConnectionState line;
        LoadPropertySettings(line);
        QTEST(textOf(line.glbSerial), "serial");

        saveSerialSettings({20, 300, 7, u"o"_s, 1.5, 3, 0});
        LoadPropertySettings(line);
        QCOMPARE(textOf(line.glbSerial), u"20 300 o 7 1.5 3 0"_s);
    }

    void modemProfileIsLoaded_data()
    {
        QTest::addColumn<QStringList>("entries");
        QTest::addColumn<QString>("modem");
        const QString older = u"/Dial_pre=ATDP"_s;
        QTest::newRow("older keys") << QStringList{older} << u"0|ATDP||+++|ATH|ATQ0E1V1S0=0|1000"_s;
        QTest::newRow("custom") << QStringList{older, u"\\Modem/Profile=0"_s, u"\\Modem\\User/Guard_time=long"_s}
                                << u"0|ATDT||+++|ATH|ATQ0E1V1S0=0|1000"_s;
        QTest::newRow("V.90") << QStringList{u"\\Modem/Profile=1"_s}
                              << u"1|ATDT||+++|ATH|ATQ0E1V1S0=0+PIG=1+PMH=1+PQC=3|1000"_s;
        QTest::newRow("V.92") << QStringList{u"\\Modem/Profile=2"_s, u"\\Modem\\V92/Init=ATZ"_s}
                              << u"2|ATDT||+++|ATH|ATZ|1000"_s;
        QTest::newRow("unknown") << QStringList{u"\\Modem/Profile=5"_s} << u"5||||||0"_s;
    }

    void modemProfileIsLoaded()
    {
        QFETCH(QStringList, entries);
        const InstalledData data;
        store(entries);
        QTEST(storedModem(), "modem");
    }

    void customProfileIsCheckedAndSaved()
    {
        const InstalledData data;
        Answers answers;
        store({u"/Hangup_suf=ath0"_s});
        tModemProfile modem{.iProfile = 5};
        answers.expect(u"Guard Time must contain a numeric value"_s);
        answers.expect(u"Guard Time must contain a numeric value"_s);
        answers.expect(u"Guard Time can not exceed 10 seconds"_s);
        answers.expect(u"Guard Time can not exceed 10 seconds"_s);
        useModemCommands(modem, [](QWidget *window) {
            control<QLineEdit>(window, u"dial_pre"_s)->setText(u"atdp"_s);
            for (const QString &time : {u""_s, u"-3000000000"_s, u"10001"_s, u"1e999"_s, u"1501.5"_s}) {
                control<QLineEdit>(window, u"GuardTime"_s)->setText(time);
                press(window, u"cmdOK"_s);
            }
        });
        QCOMPARE(textOf(modem), u"0|ATDP||+++|ATH0|ATQ0E1V1S0=0|1502"_s);
        QCOMPARE(storedModem(), textOf(modem));
    }

    void otherProfilesAreOnlyChosen()
    {
        const InstalledData data;
        tModemProfile modem;
        useModemCommands(modem, [](QWidget *window) { press(window, u"optModemProfile_1"_s); });
        QCOMPARE(textOf(modem), u"0||||||0"_s);
        QVERIFY(storedModem().startsWith(u'0'));

        useModemCommands(modem, [](QWidget *window) {
            press(window, u"optModemProfile_1"_s);
            QVERIFY(!control<QPlainTextEdit>(window, u"originate"_s)->isEnabled());
            press(window, u"cmdOK"_s);
        });
        QCOMPARE(textOf(modem), u"1|ATDT||+++|ATH|ATQ0E1V1S0=0+PIG=1+PMH=1+PQC=3|1000"_s);
        QCOMPARE(storedModem(), textOf(modem));
    }

    void socketErrorsAreRecorded()
    {
        ConnectionState line;
        QVERIFY(recordSocketError(10060, {}, line).startsWith(u"Timed out."));
        QCOMPARE(line.glbTelnetErrCode, 0);
        QCOMPARE(recordSocketError(12345, u"xyz"_s, line), QString());
        QCOMPARE(line.glbTelnetErrText, u"Undefined Error : 12345xyz"_s);
        QCOMPARE(recordSocketError(10060, {}, line), QString());
        recordSocketError(10042, {}, line);
        QVERIFY(line.glbTelnetErrText.endsWith(u"INFO."));
        QCOMPARE(line.glbTelnetErrCode, 12345);
    }
};

QTEST_MAIN(TestSettings)
#include "testsettings.moc"
