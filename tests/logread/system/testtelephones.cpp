/*
 * Checks how the telephone figures of a switch are read from its log, using small printouts
 * written into the tests. Most tests put the text into named sections of a MarkedLog, hand its
 * path to a reader and compare what the reader leaves in the site record, while counters and
 * ipSetPatches fill that record by hand. Failures are compared as text through failureOf, where an
 * empty string stands for success. Qt Test feeds the rows of a _data function one at a time to the
 * test of the same name.
 */
#include "app/logread/system/telephones.h"
#include "tests/support/answers.h"
#include "tests/support/facts.h"
#include "tests/support/failureof.h"
#include "tests/support/markedlog.h"

#include <QTest>

using namespace Qt::StringLiterals;

/// Telephones of the switch.
class TestTelephones : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void matrixWidth_data();
    void matrixWidth();
    void counts();
    void otherColumns();
    void missingRows_data();
    void missingRows();
    void counters();
    void ipSetPatches_data();
    void ipSetPatches();
    void telephoneList();
    void telephoneListNotNeeded_data();
    void telephoneListNotNeeded();
    void unreadableTelephone_data();
    void unreadableTelephone();
    void consoles();
    void missingSections_data();
    void missingSections();
};

// The ACD row that matrixWidth puts first is 18 characters long. A SETS row of 15 characters is
// three shorter and still passes; one of 14 is four shorter and gives failure 204. FEAT has only 4
// characters yet passes, because a repeated header is not held to the width.
void TestTelephones::matrixWidth_data()
{
    QTest::addColumn<QByteArray>("row");
    QTest::addColumn<QString>("failure");
    const QString corrupted = u"204 CNT matrix (LD 81) is corrupted - Unable to read sets configuration"_s;
    QTest::newRow("three characters less") << "SETS 00  CNT  0"_ba << QString();
    QTest::newRow("four less") << "SETS 00  CNT  "_ba << corrupted;
    QTest::newRow("header again") << "FEAT"_ba << QString();
}

void TestTelephones::matrixWidth()
{
    QFETCH(QByteArray, row);
    // The row under test stands between a full ACD row and the closing NACT line, so it is never
    // the last text of the section.
    const MarkedLog log({{"CNT", "REQ CNT\nFEAT CUST    TOTAL\nACD  00  CNT  0001\n" + row + "\nNACT 00\nREQ"}});
    QTEST(failureOf([&] { CheckCntMatrix(log.path()); }), "failure");
}

/// Two customers, a row that is cut off, the header of a new page, and a feature that is not counted.
void TestTelephones::counts()
{
    const MarkedLog log({{"CNT", R"(REQ CNT
FEAT  ACD
FEAT CUST     500   2500  RX4   3000  TOTAL
ACD  01  CNT  0001  0002  0003  0004  0010
NEW  01  CNT  0001  0000  0000  0000  0001
VCE  01  CNT  0001  0000  0000  0000  0001
FEAT CUST     500   2500  RX4   3000  TOTAL
CNAA 01  CNT  0005  0000  ----  ----  ----
ACD  02  CNT  0010  0000  0000  0000  0010
NACT 00)"}});
    LoadedSite site;
    // A leftover value is planted here to prove that ReadCntUserCount empties the counts before
    // ReadTelephoneCounts fills them.
    site.glbSetCounts[0].sCount1 = u"9"_s;
    ReadCntUserCount(log.path(), site);
    QCOMPARE(site.glbCntFormat, 2);
    QVERIFY(site.glbSetCounts[0].sCount1.isEmpty());

    ReadTelephoneCounts(log.path(), site);
    const tSetCount &acd = site.glbSetCounts[SetRow::Acd];
    // Values go to fields by column title and are summed over both customers: 500 gives sCount2 =
    // 1 + 10 = 11, 2500 gives sCount3 = 2, RX4 gives sCount1 = 3, 3000 gives sCount4 = 4 and TOTAL
    // gives sCount10 = 10 + 10 = 20. The sums carry no leading zeros.
    QCOMPARE((QStringList{acd.sColumn, acd.sCount2, acd.sCount3, acd.sCount1, acd.sCount4, acd.sCount10}),
        (QStringList{u"ACD"_s, u"11"_s, u"2"_s, u"3"_s, u"4"_s, u"20"_s}));
    QCOMPARE(acd.sCount9 + acd.sCount8 + acd.sTotal, u"00"_s); // no column, the second one without a preset
    // The CNAA row prints dashes in its last three columns. Its 0005 is still taken, and the
    // dashes under TOTAL count as 0.
    QCOMPARE(site.glbSetCounts[SetRow::Cnaa].sCount2, u"5"_s);
    QCOMPARE(site.glbSetCounts[SetRow::Cnaa].sCount10, u"0"_s);
    QVERIFY(site.glbCntClassColumns);

    // The ACD row breaks after its first value and goes on in the next line. The same site is used
    // again, so the format 2 found above has to be replaced by 1.
    const MarkedLog wrapped({{"CNT", "FEAT CUST     500   2500  RX4\nACD  01  CNT  0010\n0000  0009\nNACT"}});
    ReadCntUserCount(wrapped.path(), site);
    QCOMPARE(site.glbCntFormat, 1);
}

void TestTelephones::otherColumns()
{
    const MarkedLog log({{"CNT", "FEAT CUST TX1 NEW DCS\nVCE  00  CNT 1 2 3\nNACT"}});
    LoadedSite site;
    ReadTelephoneCounts(log.path(), site);
    // There is no WRLS row, yet the DCS column alone sets this field to 0. In counts, which has no
    // such column, sCount8 stays empty.
    QCOMPARE(site.glbSetCounts[SetRow::Wrls].sCount8, u"0"_s);
    QVERIFY(!site.glbCntClassColumns);

    // 32768 is one more than a signed 16-bit number can hold, and the reader refuses it with
    // failure 217.
    const MarkedLog tooMany({{"CNT", "FEAT CUST TOTAL\nVCE  00  CNT 32768\nNACT"}});
    QVERIFY(failureOf([&] { ReadTelephoneCounts(tooMany.path(), site); }).startsWith(u"217 "));

    // TOTAL is cut to TO, so the header holds no known column title and the matrix counts as
    // corrupted.
    const MarkedLog withoutColumns({{"CNT", "FEAT CUST TO\nVCE  00  CNT 1\nNACT"}});
    QCOMPARE(failureOf([&] { ReadTelephoneCounts(withoutColumns.path(), site); }),
        u"217 CNT matrix (LD 81) is corrupted - Unable to read sets configuration"_s);
}

// The header is TOTAL 500, so the first number of a row lands in sCount10 and the second in
// sCount2. A missing VCE row is worked out as SETS less DTA, 10 - 3 = 7, and a missing SETS row as
// VCE plus DTA, 7 + 3 = 10. With both gone nothing can be worked out: the reader fails, except on
// a gateway system, where both become 0.
void TestTelephones::missingRows_data()
{
    QTest::addColumn<QByteArray>("rows");
    QTest::addColumn<bool>("setsMissing");
    QTest::addColumn<int>("gatewaySystem");
    QTest::addColumn<QString>("result");
    QTest::newRow("no VCE") << "SETS 00  CNT 10 10\nDTA  00  CNT 3 3"_ba << false << 0 << u"sets 10, voice 7"_s;
    QTest::newRow("no SETS") << "VCE  00  CNT 7 7\nDTA  00  CNT 3 3"_ba << true << 0 << u"sets 10, voice 7"_s;
    QTest::newRow("neither") << "ACD  00  CNT 0 0"_ba << true << 0
                             << "217 SETS count is missing from CNT table and problem can not be resolved "
                                "automatically by Zarvello.";
    QTest::newRow("neither, gateway system") << "ACD  00  CNT 0 0"_ba << true << 1 << u"sets 0, voice 0"_s;
}

void TestTelephones::missingRows()
{
    QFETCH(QByteArray, rows);
    QFETCH(bool, setsMissing);
    QFETCH(int, gatewaySystem);
    const MarkedLog log({{"CNT", "FEAT CUST TOTAL 500\n" + rows + "\nNACT 00"}});
    LoadedSite site;
    site.glbCntSetsMissing = setsMissing;
    site.glbGatewaySystem = gatewaySystem;
    const QString failure = failureOf([&] { ReadTelephoneCounts(log.path(), site); });
    const auto &counts = site.glbSetCounts;
    const QString found = u"sets %1, voice %2"_s.arg(counts[SetRow::Sets].sCount2, counts[SetRow::Vce].sCount10);
    // A failure text takes the place of the figures, so one result column serves both outcomes.
    QTEST(failure.isEmpty() ? found : failure, "result");
}

void TestTelephones::counters()
{
    SiteLicences site;
    auto &rows = site.glbSetCounts;
    // Only the named fields are set and the rest keep their defaults, so countSets has to cope
    // with rows that are partly filled or not filled at all.
    rows[SetRow::Acd] = {.sCount1 = u"1"_s, .sCount4 = u"2"_s, .sCount6 = u"20"_s, .sCount9 = u"1"_s};
    rows[SetRow::Vce] = {.sCount4 = u"10"_s, .sCount9 = u"4"_s};
    rows[SetRow::Sets] = {.sCount2 = u"30"_s, .sCount3 = u"10"_s};
    rows[SetRow::Agta].sCount10 = u"3"_s;
    rows[SetRow::Wrls] = {.sCount2 = u"2"_s, .sCount8 = u"6"_s};
    rows[SetRow::Vma].sCount10 = u"8"_s;
    rows[SetRow::Mma].sCount10 = u"12"_s;
    rows[SetRow::Cnua].sCount10 = rows[SetRow::Cnus].sCount10 = rows[SetRow::Cnaa].sCount10 = u"7"_s;
    rows[SetRow::Vsit].sCount10 = u"5"_s;
    countSets(site);

    QCOMPARE(site.glbAcdDigitalSets, 23);
    // The difference is not held at zero: 10 voice sets less 23 ACD sets gives -13.
    QCOMPARE(site.glbDigitalVoiceSets, -13); // more ACD than voice sets
    QCOMPARE(site.glbIpSets, 4);
    QCOMPARE(site.glbAcdIpSets, 1);
    QCOMPARE(site.glbAnalogueSets, 35);
    QCOMPARE(site.glbAcdAnalogueSets, 3);
    QCOMPARE(site.glbAnalogueWirelessSets, 2);
    QCOMPARE(site.glbDcsWirelessSets, 6);
    QCOMPARE(site.glbMailAgents, 8);
    QCOMPARE(site.glbPilotAgents, 12);
    // Cnua, Cnus and Cnaa hold 7 each and are added up to 21.
    QCOMPARE(site.glbClassSets, 21);
    QCOMPARE(site.glbWirelessVisitors, 5);
}

// The warning needs a release that is old enough, an upgrade and at least one IP set together.
// Release 25.30 still warns and 25.40 no longer does.
void TestTelephones::ipSetPatches_data()
{
    QTest::addColumn<QString>("release");
    QTest::addColumn<QString>("operation");
    QTest::addColumn<QString>("ipSets");
    QTest::addColumn<bool>("warned");
    QTest::newRow("needed") << u"25.30"_s << u"Upgrade to QN 6000"_s << u"1"_s << true;
    QTest::newRow("later release") << u"25.40"_s << u"Upgrade to QN 6000"_s << u"1"_s << false;
    QTest::newRow("no upgrade") << u"25.15"_s << u"Expansion"_s << u"1"_s << false;
    QTest::newRow("no IP sets") << u"25.15"_s << u"Upgrade to QN 6000"_s << u"0"_s << false;
}

void TestTelephones::ipSetPatches()
{
    QFETCH(QString, release);
    QFETCH(QString, operation);
    QFETCH(QString, ipSets);
    QFETCH(bool, warned);
    Answers answers;
    // The message is announced only for the row that warns; the size of glbErrors then shows that
    // the warning was recorded once or not at all.
    if (warned)
        answers.expect(u"Please check patches P10001/P10002 and P10003 are installed"_s);
    LoadedSite site;
    site.glbRelease = release;
    site.glbSetCounts[SetRow::Vce].sCount9 = ipSets;
    WarnIpSetPatches(shippedPartCodes(), {.glbOperationDescription = operation}, site);
    QCOMPARE(site.glbErrors.size(), warned ? 1 : 0);
}

namespace {

// Meets all the conditions under which ReadTelephoneList reads the list; telephoneListNotNeeded
// breaks them one at a time. Loop 97 is entered twice in glbPhantomEquivalents on purpose, to
// stand for two loops, while 96 stands for one.
LoadedSite siteWithPhantomLoops()
{
    LoadedSite site;
    site.glbReleaseMajor = u"25"_s;
    site.glbGenericSuffix = u"11"_s;
    site.glbLoops = {{.sLoopType = u"SUPL"_s, .sPart2 = u"N"_s}};
    site.glbPhantomEquivalents = {96, 97, 97};
    return site;
}

}

void TestTelephones::telephoneList()
{
    const MarkedLog log({{"LST", R"(REQ LST
PAGE NO
CUST 00 DATA NOT UPDATED SINCE 01 MAR 2004
MKT01   15 MAR 2004 0    004 0 03 00  500 MAIN KEY 00
NO DES  NO DATE     0    004 0 03 01  2500 MAIN KEY 00
SALES   02 FEB 2004 0    004 0 07 00  2000 MAIN KEY 00
SALES   02 FEB 2004 0    004 0 07 16  2000 MAIN KEY 00
SALES   02 FEB 2004 0    12  1 08 00  5612V MAIN KEY 00
SALES   02 FEB 2004 0    096 0 00 01  500 MAIN KEY 00
SALES   02 FEB 2004 0    097 0 00 01  2000 MAIN KEY 00
NACT 00)"}});
    LoadedSite site = siteWithPhantomLoops();
    ReadTelephoneList(log.path(), site);

    QStringList cards;
    for (const tTelephone &card : std::as_const(site.glbTelephoneList))
        cards.append(u"%1: %2 x %3"_s.arg(card.sCardTn).arg(card.iCount).arg(card.sFirstSetType));
    // Telephones are gathered by card, which is the TN without its unit. Units 00 and 01 of 004 0
    // 03 make 2, and the first one gives the type 500. On 004 0 07 unit 16 adds nothing to unit
    // 00, so the count stays 1. The type 5612V loses its letter, and the telephones on loops 96
    // and 97 get no card here.
    QCOMPARE(cards, (QStringList{u"004 0 03: 2 x 500"_s, u"004 0 07: 1 x 2000"_s, u"12  1 08: 1 x 5612"_s}));
    QVERIFY(site.glbTelephoneList[2].bPhantomSet && !site.glbTelephoneList[1].bPhantomSet);
    QCOMPARE(site.glbAnalogPhantomPorts, 1);
    QCOMPARE(site.glbDigitalPhantomPorts, 2); // a loop that stands for two counts for both
}

// Each row changes one value of siteWithPhantomLoops, and that one change is enough to make the
// list unnecessary.
void TestTelephones::telephoneListNotNeeded_data()
{
    QTest::addColumn<QString>("release");
    QTest::addColumn<QString>("suffix");
    QTest::addColumn<QString>("loopMark");
    QTest::newRow("old release") << u"18"_s << u"11"_s << u"N"_s;
    QTest::newRow("first server product") << u"25"_s << u"21"_s << u"N"_s;
    QTest::newRow("plain loops") << u"25"_s << u"11"_s << u" "_s;
}

void TestTelephones::telephoneListNotNeeded()
{
    QFETCH(QString, release);
    QFETCH(QString, suffix);
    QFETCH(QString, loopMark);
    LoadedSite site = siteWithPhantomLoops();
    site.glbReleaseMajor = release;
    site.glbGenericSuffix = suffix;
    site.glbLoops[0].sPart2 = loopMark;
    // The file does not exist, so success proves that the reader returns before it tries to open
    // the log.
    QCOMPARE(failureOf([&] { ReadTelephoneList(u"no such file"_s, site); }), QString());
}

// The short line has 49 characters and the long one 63, against 53 to 55 for the telephones
// accepted in telephoneList. The other two fail on their TN: one has letters for a loop, the other
// breaks off after the loop.
void TestTelephones::unreadableTelephone_data()
{
    QTest::addColumn<QByteArray>("line");
    QTest::newRow("short") << "MKT01   15 MAR 2004 0    004 0 03 00  500 MAIN 01"_ba;
    QTest::newRow("long") << "MKT01   15 MAR 2004 0    004 0 03 00  500 MAIN KEY 00 01 02 03X"_ba;
    QTest::newRow("no loop") << "MKT01   15 MAR 2004 0    ABC 0 03 00  500 MAIN KEY 00"_ba;
    QTest::newRow("cut TN") << "MKT01   15 MAR 2004 0                               004"_ba;
}

void TestTelephones::unreadableTelephone()
{
    QFETCH(QByteArray, line);
    const MarkedLog log({{"LST", "PAGE\n" + line}});
    LoadedSite site = siteWithPhantomLoops();
    QCOMPARE(failureOf([&] { ReadTelephoneList(log.path(), site); }),
        u"223 Unrecognized data in List of telephones equipped\rPlease, check Sets List in LD 83"_s);
    // A refused line must not leave a half-read card behind.
    QVERIFY(site.glbTelephoneList.isEmpty());
}

void TestTelephones::consoles()
{
    // The ATT section ends in a bare TN, which must not add a console, and the 5170 section is
    // present but lists none, which is no failure.
    const MarkedLog log({{"ATT", "REQ PRT\nTN 004 0 03 05\nTN"}, {"4170", "SETN 012 1 07 00"}, {"5170", "REQ PRT"},
        {"PWR", "TN 004 0 03 06\nEXTN 500"}});
    SiteLicences site;
    ReadAttendantConsoles(log.path(), site);
    ReadConsolePowerData(log.path(), site);
    QCOMPARE(site.glbConsoles.size(), 2);
    // The unit is cut from the TN, and the name of the section becomes the text of the console.
    QCOMPARE(site.glbConsoles[0].sCode + site.glbConsoles[0].sText, u"004 0 03ATT"_s);
    QCOMPARE(site.glbConsoles[1].sCode + site.glbConsoles[1].sText, u"012 1 074170"_s);
    QCOMPARE(site.glbConsolePower, (QStringList{u"004 0 03"_s, QString()}));
}

using Reader = void (*)(const QString &, LoadedSite &);

void TestTelephones::missingSections_data()
{
    QTest::addColumn<Reader>("read");
    QTest::addColumn<QString>("failure");
    // Takes the reader as a plain function pointer, so the lambdas passed in cannot capture. They
    // adapt readers whose parameters differ from those of Reader.
    const auto row = [](const char *name, Reader read, const char *failure) {
        QTest::newRow(name) << read << QString::fromLatin1(failure);
    };
    row(
        "width", [](const QString &log, LoadedSite &) { CheckCntMatrix(log); },
        "204 ***LOGEXTRACT##CNT*** not found - unable repair CNT Matrix");
    row(
        "customers", [](const QString &log, LoadedSite &site) { ReadCntUserCount(log, site); },
        "216 ***LOGEXTRACT##CNT*** not found - unable to determine CFN Matrix format / Number of users");
    row("counts", ReadTelephoneCounts,
        "217 ***LOGEXTRACT##CNT*** not found - unable to determine count of telephones equipped");
    row("list", ReadTelephoneList,
        "223 ***LOGEXTRACT##LST*** not found - unable to identify List of telephones equipped");
    // The log of missingSections does have an ATT section, so this reader gets past it and fails
    // at 4170, the next one.
    row(
        "consoles", [](const QString &log, LoadedSite &site) { ReadAttendantConsoles(log, site); },
        "220 ***LOGEXTRACT##4170*** not found - unable to identify K4170 Consoles");
    row(
        "power", [](const QString &log, LoadedSite &site) { ReadConsolePowerData(log, site); },
        "297 ***LOGEXTRACT##PWR*** not found - unable to identify Power data block");
}

void TestTelephones::missingSections()
{
    QFETCH(Reader, read);
    const MarkedLog log({{"ATT", "TN 004 0 03 05"}});
    // A default site would not do: the list reader would return early and never miss its section.
    LoadedSite site = siteWithPhantomLoops();
    QTEST(failureOf([&] { read(log.path(), site); }), "failure");
}

// Runs without a GUI application, so these tests must not create widgets.
QTEST_GUILESS_MAIN(TestTelephones)
#include "testtelephones.moc"
