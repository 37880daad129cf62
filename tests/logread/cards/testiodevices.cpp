/*
 * Checks how I/O devices and serial ports are read from a log, and how devices are counted as
 * applications. Devices come from a marked CFN section, or from a raw capture through
 * ReadIoDevicesForScript; ports come from the CDR section. The device tests turn a record into one
 * line of text, so that a row can compare nine fields at once. Absent values lead to a default, a
 * warning or an error, depending on the field.
 */
#include "app/common/state/codes.h"
#include "app/logread/cards/iodevices.h"
#include "app/logread/cards/sdiports.h"
#include "tests/support/failureof.h"
#include "tests/support/markedlog.h"

#include <QTest>

using namespace Qt::StringLiterals;

namespace {

/// Type, number, card, user, rate, card type, D-channel card, loop, group.
QString textOf(const tIoDevice &device)
{
    // The markers are filled in number order, so the order of these calls is the order of fields
    // in the expected texts. Where a print gives no value, the field shows its default: 9999 for
    // the numbers and the card, N/A for the user, card type and group.
    return u"%1|%2|%3|%4|%5|%6|%7|%8|%9"_s.arg(device.sDevice)
        .arg(device.iDevNumber)
        .arg(device.sCard, device.sUser)
        .arg(device.lgBps)
        .arg(device.sType)
        .arg(device.iDnum)
        .arg(device.iDchl)
        .arg(device.sGroup);
}

QStringList textsOf(const QList<tIoDevice> &devices)
{
    QStringList texts;
    for (const tIoDevice &device : devices)
        texts.append(textOf(device));
    return texts;
}

}

class TestIoDevices : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void devices_data();
    void devices();
    void equipmentAmongDevices();
    void missingValues();
    void corruptDevices_data();
    void corruptDevices();
    void capture();
    void applications_data();
    void applications();
    void serialPorts();
    void refusedSerialPorts_data();
    void refusedSerialPorts();
    void corruptSerialPorts_data();
    void corruptSerialPorts();
};

void TestIoDevices::devices_data()
{
    QTest::addColumn<QByteArray>("lines");
    QTest::addColumn<QStringList>("devices");

    QTest::newRow("none") << QByteArray("TYPE CFN\n  SIZE 1000") << QStringList();
    // A device such as ELAN may go without a number; a TTY may not, as corruptDevices_data()
    // shows.
    QTest::newRow("without a number") << QByteArray("ADAN     ELAN")
                                      << QStringList{u"ELAN|9999|9999|N/A|9999|N/A|9999|9999|N/A"_s};
    // The 11 is taken as the number, and PRIM DCH stays whole as the type. DNUM X isn't a number
    // and leaves 9999.
    QTest::newRow("type of two words") << QByteArray("ADAN  PRIM DCH 11\n  CTYP DCHI\n  CDNO 12\n  DNUM X")
                                       << QStringList{u"PRIM DCH|11|12|N/A|9999|DCHI|9999|9999|N/A"_s};
    QTest::newRow("type of two words alone")
        << QByteArray("ADAN PRIM DCH") << QStringList{u"PRIM DCH|9999|9999|N/A|9999|N/A|9999|9999|N/A"_s};
    // DES contains the word USER but doesn't set the user. The two spaces inside the user text are
    // kept.
    QTest::newRow("all details") << QByteArray("ADAN TTY 5\n  CTYP MSDL\n  GRP  1\n  DNUM 3\n  DES  CARD USER\n"
                                               "  USER MTC  SCH\n  BPS  9600\n  DCHL 20")
                                 << QStringList{u"TTY|5|9999|MTC  SCH|9600|MSDL|3|20|1"_s};
    // The place is reduced to single spaces, 004 0 03, unlike a user text. TTY_TYPE fills the same
    // field as CTYP.
    QTest::newRow("in a media gateway") << QByteArray("ADAN DCH 64\n  MG_CARD  004  0   03\nADAN AML 8\n  TTY_TYPE SDI")
                                        << QStringList{u"DCH|64|004 0 03|N/A|9999|N/A|9999|9999|N/A"_s,
                                               u"AML|8|9999|N/A|9999|SDI|9999|9999|N/A"_s};
}

void TestIoDevices::devices()
{
    QFETCH(QByteArray, lines);
    const MarkedLog log({{"CFN", lines}, {"CINV", "ADAN TTY 1"}});
    LoadedSite site;
    ReadIoDevices(log.path(), site);
    QTEST(textsOf(site.glbIoDevices), "devices");
    QCOMPARE(site.glbErrors, QStringList());
}

/// Older switches print their loops inside the section, which then has a marker in its middle.
void TestIoDevices::equipmentAmongDevices()
{
    const MarkedLog log(
        {{"CFN", "ADAN TTY 0\n  BPS 1200"}, {"CEQU", "  BPS 9600\nADAN TTY 1"}, {"CINV", "ADAN TTY 2"}});
    LoadedSite site;
    ReadIoDevices(log.path(), site);
    // The flag is still off, so reading ends at the CEQU marker.
    QCOMPARE(site.glbIoDevices.size(), 1);

    site.glbCequInCfn = true;
    ReadIoDevices(log.path(), site);
    // TTY 1 behind the marker now counts, while TTY 2 in CINV still doesn't. Two and not three
    // also shows that the list starts anew with a read.
    QCOMPARE(site.glbIoDevices.size(), 2);
    // The BPS 9600 right after the marker must not overwrite the 1200 of TTY 0.
    QCOMPARE(site.glbIoDevices[0].lgBps, 1200);
}

void TestIoDevices::missingValues()
{
    // On the TTY, a key without a value gives a NO text for USER and CTYP but plain N/A for GRP,
    // with a warning each. GRP X on ELAN gives N/A without a warning.
    const MarkedLog log({{"CFN", "ADAN TTY 5\n  USER\n  CTYP\n  GRP\nADAN ELAN\n  USER\n  GRP X"}});
    LoadedSite site;
    site.glbSysModel = Z1;
    ReadIoDevices(log.path(), site);
    QCOMPARE(textsOf(site.glbIoDevices),
        QStringList(
            {u"TTY|5|9999|NO USER|9999|NO CTYP|9999|9999|N/A"_s, u"ELAN|9999|9999|NO USER|9999|N/A|9999|9999|N/A"_s}));
    const QStringList warnings = {u"WARNING: No USER has been identified for TTY 5"_s,
        u"WARNING: No CTYP has been identified for TTY 5"_s, u"WARNING: No GRP Number has been identified for TTY 5"_s,
        u"WARNING: No USER has been identified for ELAN "_s};
    QCOMPARE(site.glbErrors, warnings);

    // Reads append to the warnings, so the four from before have to go before counting.
    site.glbErrors.clear();
    site.glbSysModel = QN;
    ReadIoDevices(log.path(), site);
    QCOMPARE(site.glbErrors.size(), 3); // the later family has no groups
}

void TestIoDevices::corruptDevices_data()
{
    QTest::addColumn<QByteArray>("lines");
    QTest::addColumn<QString>("failure");

    QTest::newRow("no type") << QByteArray("ADAN") << u"ADAN (x 1) must have a device type"_s;
    QTest::newRow("terminal without number")
        << QByteArray("ADAN TTY") << u"Device type 'TTY' should have a device number"_s;
    // A USER without a value brings a warning, but CDNO, MG_CARD, BPS and DCHL without a complete
    // one stop the read.
    QTest::newRow("no card") << QByteArray("ADAN TTY 3\n  CDNO") << u"Card in TTY 3 section should have a number"_s;
    QTest::newRow("incomplete place") << QByteArray("ADAN DCH 3\n  MG_CARD 004 0")
                                      << u"Card in DCH 3 section doesn't have a valid card position"_s;
    QTest::newRow("no rate") << QByteArray("ADAN TTY 3\n  BPS") << u"Baud rate in TTY 3 section should have a value"_s;
    QTest::newRow("no loop") << QByteArray("ADAN DCH 3\n  DCHL") << u"DCHL in DCH 3 section should have a value"_s;
}

void TestIoDevices::corruptDevices()
{
    QFETCH(QByteArray, lines);
    QFETCH(QString, failure);
    const MarkedLog log({{"CFN", lines}});
    LoadedSite site;
    QCOMPARE(failureOf([&] { ReadIoDevices(log.path(), site); }),
        QString(u"224 Corruption detected in CFN section: "_s + failure));
}

void TestIoDevices::capture()
{
    // DES REQ is a value and doesn't end the section, while the next request does, so TTY 1 under
    // CEQU is left out. CDNO 5 is stored as 05.
    const FixtureFile capture(">LD 22\r\nREQ PRT\r\nTYPE CFN\r\nADAN TTY 0\r\nCTYP SDI\r\nDES REQ\r\nUSER MTC SCH\r\n"
                              "ADAN DCH 10\r\nCTYP MSDL\r\nGRP A1\r\nCDNO 5\r\nDCHL 12\r\nREQ PRT\r\nTYPE CEQU\r\n"
                              "ADAN TTY 1\r\nREQ END\r\n>");
    QList<tIoDevice> devices;
    QStringList warnings;
    ReadIoDevicesForScript(capture.path(), devices, warnings);
    QCOMPARE(textsOf(devices),
        QStringList({u"TTY|0|9999|MTC SCH|9999|SDI|9999|9999|N/A"_s, u"DCH|10|05|N/A|9999|MSDL|9999|12|A1"_s}));

    // Without TYPE CFN there is nothing to read, which is an error and not an empty list.
    capture.write(">LD 22\r\nREQ PRT\r\n>");
    QCOMPARE(failureOf([&] { ReadIoDevicesForScript(capture.path(), devices, warnings); }),
        u"224 CFN command not found - unable to read I/O devices data"_s);
}

void TestIoDevices::applications_data()
{
    QTest::addColumn<int>("release");
    QTest::addColumn<int>("links");
    QTest::newRow("by user") << 17 << 1;
    QTest::newRow("by type") << 18 << 2;
}

void TestIoDevices::applications()
{
    QFETCH(int, release);
    SiteCards cards;
    // At release 17 one of the two CMS terminals counts as a link, at 18 two of the three AML
    // devices do, so the rate matters as well as the kind.
    cards.glbIoDevices = {
        {.sDevice = u"TTY"_s, .sUser = u"HSL"_s, .lgBps = 1200},
        {.sDevice = u"TTY"_s, .sUser = u"CMS"_s, .lgBps = 19200},
        {.sDevice = u"TTY"_s, .sUser = u"CMS"_s, .lgBps = 9600},
        {.sDevice = u"AML"_s, .lgBps = 19200},
        {.sDevice = u"AML"_s, .lgBps = 9999}, // rate not printed
        {.sDevice = u"AML"_s, .lgBps = 9600},
    };
    CountIoDevices(release, cards);
    QCOMPARE(cards.glbMaxAppCount, 1);
    QTEST(cards.glbLinkCcrAppCount, "links");
}

void TestIoDevices::serialPorts()
{
    // ESDI4 is split into type and number without a space. The IDLE line gives no port, even with
    // ENBL in its DES text. The line of asterisks ends the print, so SDI 9 isn't read.
    const MarkedLog log({{"CDR",
        "LD 42\n.STAT\nSDI 0 PORT ENBL DES: CONSOLE\nESDI4 PORT DSBL\nTTY 7 PORT IDLE DES: ENBL\n.****\nSDI 9 PORT "
        "ENBL"}});
    LoadedSite site;
    ReadSdiPorts(log.path(), site);
    const QList<tSdiCard> &ports = site.glbSdiCards;
    QCOMPARE(ports.size(), 2);
    QCOMPARE(ports[0].sText, u"SDI"_s);
    QCOMPARE(ports[0].iPortNumber, 0);
    QVERIFY(ports[0].bEnabled);
    QCOMPARE(ports[1].sText, u"ESDI"_s);
    QCOMPARE(ports[1].iPortNumber, 4);
    QVERIFY(!ports[1].bEnabled);
}

void TestIoDevices::refusedSerialPorts_data()
{
    QTest::addColumn<QByteArray>("print");
    QTest::addColumn<QString>("cardOfTerminal");
    QTest::addColumn<bool>("warns");

    // The status under LD 37 belongs to another overlay. Its TTY 0 : ENBL must not be taken for an
    // answer from LD 42.
    const QByteArray refused = ">LD 42\nOVL014\n>LD 37\n.STAT\nTTY 0 : ENBL";
    const QByteArray noAnswer = ">LD 42\n.STAT\n.****";
    QTest::newRow("status of the next overlay") << refused << u"SDI"_s << true;
    QTest::newRow("refused status") << ">LD 42\n.STAT\nLOOP DSBL\n.****"_ba << u"SDI"_s << true;
    QTest::newRow("no answer") << noAnswer << u"SDI"_s << true;
    QTest::newRow("sent all the same") << ">LD 42\nOVERLAY CONFLICT\nREQ DENIED\n>STAT\nOVL014\n>****"_ba << u"SDI"_s
                                       << true;
    // When STAT was accepted and the terminals are on MSDL cards, an empty answer brings no
    // warning. A refused STAT warns even then.
    QTest::newRow("all terminals on MSDL cards") << noAnswer << u"MSDL"_s << false;
    QTest::newRow("the same, refused") << refused << u"MSDL"_s << true;
}

void TestIoDevices::refusedSerialPorts()
{
    QFETCH(QByteArray, print);
    QFETCH(QString, cardOfTerminal);
    QFETCH(bool, warns);
    const MarkedLog log({{"CDR", print}});
    LoadedSite site;
    // The DCH keeps its DCHI type in all rows. It isn't a terminal, so it doesn't stand in the way
    // of the MSDL case.
    site.glbIoDevices = {{.sDevice = u"TTY"_s, .sType = cardOfTerminal}, {.sDevice = u"DCH"_s, .sType = u"DCHI"_s}};
    ReadSdiPorts(log.path(), site);
    QVERIFY(site.glbSdiCards.isEmpty());
    const QStringList warning = {u"WARNING: LD 42 / STAT is not available - SDI ports are not counted"_s};
    QCOMPARE(site.glbErrors, warns ? warning : QStringList());
}

void TestIoDevices::corruptSerialPorts_data()
{
    QTest::addColumn<QByteArray>("lines");
    QTest::addColumn<QString>("failure");

    QTest::newRow("no print") << QByteArray("LD 42")
                              << u"526 LD 42 / STAT command not found - unable to read SDI Ports"_s;
    QTest::newRow("no number") << QByteArray("STAT\nSDI X PORT ENBL")
                               << u"526 LD 42 / CDR port number invalid for port type = SDI"_s;
    QTest::newRow("cut short") << QByteArray("STAT\nSDI 4 ENBL")
                               << u"526 LD 42 / CDR port status invalid for port = SDI 4"_s;
}

void TestIoDevices::corruptSerialPorts()
{
    QFETCH(QByteArray, lines);
    // The STAT in the MSDL section must not pass for the one that CDR lacks in the first row.
    const MarkedLog log({{"CDR", lines}, {"MSDL", "STAT MSDL 3 FULL"}});
    LoadedSite site;
    QTEST(failureOf([&] { ReadSdiPorts(log.path(), site); }), "failure");
}

QTEST_GUILESS_MAIN(TestIoDevices)
#include "testiodevices.moc"
