/*
 * Follows the loop map, a list of strings indexed by loop number, through the functions that fill
 * and evaluate it. ReadNetworkGroups lays it out and marks missing units as NOSHELF, BuildLoopMap
 * enters the configured loops, CountSpareLoops and MarkSpareSlots name the free entries, and
 * SummariseSpareCapacity turns the result into counts. An empty entry is a free loop. The tests
 * build the map by hand for the later steps, so a step can be checked without those before it.
 * ReadMaxLoops stands apart: it settles the loop limit and, for some generics, the system type.
 */
#include "app/logread/loops/loopmap.h"
#include "tests/support/answers.h"
#include "tests/support/facts.h"
#include "tests/support/failureof.h"
#include "tests/support/installeddata.h"
#include "tests/support/markedlog.h"

#include <QTest>

using namespace Qt::StringLiterals;

namespace {

// Sixteen network units, 0 to 15, with sixteen loops on each.
constexpr int loopCount = 256;

/// The entries that are neither free nor missing: "4 SUPL, 5 SUPL".
QString usesIn(const QStringList &loopMap)
{
    // The comparison is with the exact word, so an entry such as "NOSHELF*P", a phantom on a
    // missing unit, is still listed.
    QStringList uses;
    for (qsizetype number = 0; number < loopMap.size(); ++number)
        if (!loopMap[number].isEmpty() && loopMap[number] != u"NOSHELF")
            uses.append(u"%1 %2"_s.arg(number).arg(loopMap[number]));
    return uses.join(u", "_s);
}

}

class TestLoopMap : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void networkGroups_data();
    void networkGroups();
    void missingUnit();
    void maxLoops_data();
    void maxLoops();
    void configuredLoops_data();
    void configuredLoops();
    void oddLoopLeavesTheNextSlotAlone();
    void spareLoops_data();
    void spareLoops();
    void summary();
    void addableGroups_data();
    void addableGroups();

private:
    InstalledData m_data;
    PartCodes m_codes = shippedPartCodes();
};

// A unit is in service when it is enabled, or disabled but responding. An answer without a state,
// such as XMI101, counts as a missing unit.
void TestLoopMap::networkGroups_data()
{
    QTest::addColumn<QByteArray>("answer");
    QTest::addColumn<bool>("inService");
    QTest::newRow("another refusal") << QByteArray("XMI101") << false;
    QTest::newRow("enabled") << QByteArray("PER 5 ENBL") << true;
    QTest::newRow("disabled, responds") << QByteArray("PER 5 DSBL RESPONDING") << true;
    QTest::newRow("disabled, does not respond") << QByteArray("PER 5 DSBL NOT RESPONDING") << false;
    QTest::newRow("unequipped") << QByteArray("UNEQ") << false;
    // The ENBL on the second line must win over the uneq on the first.
    QTest::newRow("state on a later line") << QByteArray("per 5 uneq\nPER 5 ENBL") << true;
}

void TestLoopMap::networkGroups()
{
    QFETCH(QByteArray, answer);
    QFETCH(bool, inService);
    QByteArray lines = "LD 32";
    // Unit 5 gets the tested answer and the others are enabled, so a difference can only come from
    // loops 80 to 95 (5 * 16 onward).
    for (int unit = 0; unit < 16; ++unit)
        lines += "\nSTAT PER " + QByteArray::number(unit) + '\n' + (unit == 5 ? answer : "ENBL");
    const MarkedLog log({{"PERS", lines}});
    LoadedSite loops;
    // The old entry must be replaced, not extended: the size has to be 256, not 257.
    loops.glbLoopMap = {u"old"_s};
    // Loops 79 and 96 lie just outside unit 5. Loop 80 lies on it but carries the mark N, so it
    // must not raise an error when the unit is missing.
    loops.glbLoops = {
        {.sLoopNumber = u"079"_s}, {.sLoopNumber = u"080"_s, .sPart2 = u"N"_s}, {.sLoopNumber = u"096"_s}};
    ReadNetworkGroups(log.path(), loops);
    QCOMPARE(loops.glbLoopMap.size(), loopCount);
    QCOMPARE(loops.glbLoopMap.count(u"NOSHELF"_s), inService ? 0 : 16);
    QCOMPARE(loops.glbLoopMap[80], inService ? QString() : u"NOSHELF"_s);
    // A missing unit takes its sixteen loops off the limit: 256 - 16 = 240.
    QCOMPARE(loops.glbMaxLoops, inService ? 256 : 240);
    QCOMPARE(loops.glbErrors, QStringList());

    // A card is configured on the unit.
    loops.glbLoops.append({.sLoopNumber = u"095"_s});
    // Loop 95 has no mark, so a missing unit 5 now contradicts the configuration: one error is
    // reported and the limit is back at 256.
    ReadNetworkGroups(log.path(), loops);
    QCOMPARE(loops.glbMaxLoops, 256);
    QCOMPARE(loops.glbErrors.filter(u"Network unit (PER) #5"_s).size(), inService ? 0 : 1);
}

void TestLoopMap::missingUnit()
{
    const MarkedLog log({{"PERS", "STAT PER 0\nENBL\nSTAT PER 2\nENBL"}});
    LoadedSite loops;
    QCOMPARE(failureOf([&] { ReadNetworkGroups(log.path(), loops); }),
        u"280 STAT PER 1 not found - unable to establish Network group configuration"_s);
}

// "limit" goes in as printed and "newLimit" is what must come out. Generic 20 replaces 48 by 160,
// 25 keeps the printed figure, and 11 makes the type depend on it: 16 settles the type, 48 has to
// be asked about.
void TestLoopMap::maxLoops_data()
{
    QTest::addColumn<QString>("generic");
    QTest::addColumn<int>("limit");
    QTest::addColumn<QString>("answer");
    QTest::addColumn<int>("newLimit");
    QTest::addColumn<QString>("type");
    QTest::addColumn<QString>("failure");

    const QString noType = u"228 Zarvello can not save this file unless \ra System Type is selected"_s;
    QTest::newRow("fixed") << u"20"_s << 48 << QString() << 160 << u"type"_s << QString();
    QTest::newRow("as printed") << u"25"_s << 48 << QString() << 48 << u"type"_s << QString();
    QTest::newRow("settles the type") << u"11"_s << 16 << QString() << 16 << u"Z1 - 5"_s << QString();
    QTest::newRow("user settles it") << u"11"_s << 48 << u"RX-4 GV"_s << 48 << u"RX-4 GV"_s << QString();
    // Closing the question is a failure, and both the type and the limit keep their old values.
    QTest::newRow("user closes the question") << u"11"_s << 48 << u"cancel"_s << 48 << u"type"_s << noType;
    QTest::newRow("unknown generic") << u"99"_s << 48 << QString() << 48 << u"type"_s
                                     << u"228 GENERIC has no row with VERSION = 99"_s;
}

void TestLoopMap::maxLoops()
{
    QFETCH(QString, generic);
    QFETCH(QString, answer);
    QFETCH(int, limit);
    Answers answers;
    // The word "cancel" in a row stands for closing the question. With an empty answer no question
    // is announced.
    if (answer == u"cancel")
        answers.expect(u"specify if the system is a"_s, Answer::Cancel);
    else if (!answer.isEmpty())
        answers.expect(u"specify if the system is a"_s, answer);
    SiteIdentity site;
    site.glbSysGeneric = generic;
    // A value that is no real type, so that a row can show that the type was left alone.
    site.glbSysType = u"type"_s;
    const QString failure = failureOf([&] { ReadMaxLoops(m_data.paths, site, limit); });
    QTEST(failure, "failure");
    QTEST(limit, "newLimit");
    QTEST(site.glbSysType, "type");
}

// One configured loop goes in, and "uses" lists the entries it makes. The type decides how many
// numbers it takes, four for SUPL and SUPC, and the mark decides what is written there.
void TestLoopMap::configuredLoops_data()
{
    QTest::addColumn<QString>("type");
    QTest::addColumn<QString>("mark");
    QTest::addColumn<QString>("number"); // from 240 on the unit is missing
    QTest::addColumn<QString>("uses");
    QTest::addColumn<QString>("failure");

    const QString none;
    QTest::newRow("one number") << u"TERQ"_s << u" "_s << u"010"_s << u"10 ENET"_s << none;
    QTest::newRow("four numbers") << u"SUPC"_s << u" "_s << u"004"_s << u"4 SUPC, 5 SUPC, 6 SUPC, 7 SUPC"_s << none;
    QTest::newRow("with its spare number") << u"CONF"_s << u" "_s << u"030"_s << u"30 CONF, 31 SPARECONF"_s << none;
    // The mark * puts the loop on an XCT card, so it makes no entry of its own.
    QTest::newRow("on an XCT card") << u"TDS"_s << u"*"_s << u"030"_s << none << none;
    QTest::newRow("virtual") << u"SUPL"_s << u"V"_s << u"008"_s << u"8 VIRTUAL, 9 VIRTUAL, 10 VIRTUAL, 11 VIRTUAL"_s
                             << none;
    QTest::newRow("phantom on a missing unit") << u"TERM"_s << u"P"_s << u"250"_s << u"250 NOSHELF*P"_s << none;
    // A phantom beyond 255 is passed over in silence, while the unmarked loop 300 further down is
    // a failure.
    QTest::newRow("phantom outside") << u"SUPL"_s << u"N"_s << u"300"_s << none << none;
    QTest::newRow("phantom card") << u"XCT"_s << u"N"_s << u"016"_s << none << u"229 PHANTOM detected on XCT Loop"_s;
    QTest::newRow("outside") << u"XCT"_s << u" "_s << u"300"_s << none
                             << u"229 Loop number configured out of the range 0-255"_s;
    // The superloop would need 254 to 257. The first two entries are written before the subscript
    // leaves the list, and they stay there after the failure.
    QTest::newRow("beyond the last number")
        << u"SUPL"_s << u"N"_s << u"254"_s << u"254 NOSHELF*P, 255 NOSHELF*P"_s << u"229 Subscript out of range"_s;
    QTest::newRow("no number") << u"XCT"_s << u" "_s << u"ABC"_s << none << u"229 Type mismatch"_s;
}

void TestLoopMap::configuredLoops()
{
    QFETCH(QString, type);
    QFETCH(QString, mark);
    QFETCH(QString, number);
    SiteLoops loops;
    loops.glbLoops = {{.sLoopType = type, .sLoopNumber = number, .sPart2 = mark}};
    loops.glbLoopMap = QStringList(240) + QStringList(16, u"NOSHELF"_s);
    QTEST(failureOf([&] { BuildLoopMap(loops); }), "failure");
    QTEST(usesIn(loops.glbLoopMap), "uses");
}

// CONF 30 also claims 31 as its spare number, but an odd loop has no partner behind it. TDS 3 must
// not overwrite the ENET on 4, and CONF 15 must leave 16 as NOSHELF.
void TestLoopMap::oddLoopLeavesTheNextSlotAlone()
{
    SiteLoops loops;
    loops.glbLoops = {{.sLoopType = u"TERM"_s, .sLoopNumber = u"004"_s},
        {.sLoopType = u"TDS"_s, .sLoopNumber = u"003"_s}, {.sLoopType = u"CONF"_s, .sLoopNumber = u"015"_s}};
    loops.glbLoopMap = QStringList(16) + QStringList(16, u"NOSHELF"_s);
    BuildLoopMap(loops);
    QCOMPARE(usesIn(loops.glbLoopMap), u"3 TDS, 4 ENET, 15 CONF");
}

// Commas separate the entries, and an empty one is free. Loops pair up as even and odd: in the
// first row 1 belongs to the ENET on 0 and 2 to the PHANTOM on 3.
void TestLoopMap::spareLoops_data()
{
    QTest::addColumn<QString>("before");
    QTest::addColumn<QString>("after");
    QTest::newRow("beside single loops") << u"ENET,,,PHANTOM"_s << u"ENET,SPAREENET,SPAREPHANTOM,PHANTOM"_s;
    QTest::newRow("beside others") << u"VIRTUAL,,,CONF"_s << u"VIRTUAL,,,CONF"_s;
    // Four free entries make a superloop only if they start at a multiple of four. In the next row
    // 2 to 5 are free as well, but lie in two such places and become plain slots.
    QTest::newRow("room for a superloop") << u",,,"_s << u"SPARESLOOP,SPARESLOT,SPARESLOT,SPARESLOT"_s;
    QTest::newRow("across two places") << u"XCT,XCT,,,,,XCT,XCT"_s
                                       << u"XCT,XCT,SPARESLOT,SPARESLOT,SPARESLOT,SPARESLOT,XCT,XCT"_s;
}

void TestLoopMap::spareLoops()
{
    QFETCH(QString, before);
    QStringList loopMap = before.split(u',');
    CountSpareLoops(loopMap);
    MarkSpareSlots(loopMap);
    QTEST(loopMap.join(u','), "after");
}

void TestLoopMap::summary()
{
    LoadedSite site;
    // The map has 54 entries: XCT on 0 to 4, SPARETDS on 5 to 34, SPARECONF on 35, NOSHELF on 36
    // to 51, then VIRTUAL and a marked NOSHELF.
    site.glbSpareNetworkLoops = 1;
    site.glbLoopMap = QStringList(5, u"XCT"_s) + QStringList(30, u"SPARETDS"_s) + QStringList{u"SPARECONF"_s}
        + QStringList(16, u"NOSHELF"_s) + QStringList{u"VIRTUAL"_s, u"NOSHELF*D"_s};
    SummariseSpareCapacity(m_codes, site);
    QCOMPARE(site.glbSpareSummary.size(), 37);
    const tSpareCount &tds = site.glbSpareSummary[26];
    QCOMPARE(tds.sKey, u"SPARETDS"_s);
    QCOMPARE(tds.iCount, 30);
    // A group covers 32 loops, so the spare TDS loops split into 5 to 31, which are 27, and 32 to
    // 34, which are 3.
    QCOMPARE(tds.aGroupCounts[0], 27);
    QCOMPARE(tds.aGroupCounts[1], 3);
    QCOMPARE(site.glbSpareSummary[34].iCount, 16);
    // Five XCT entries make two whole cards, at two loops a card.
    QCOMPARE(site.glbXctCount, 2);
    QCOMPARE(site.glbSpareTdsCount, 30);
    QCOMPARE(site.glbSpareConfCount, 1);
    // The count adds to what was there: 1 + 30 TDS + 1 CONF = 32.
    QCOMPARE(site.glbSpareNetworkLoops, 32);
    // Only real loops on present units count: 5 + 30 + 1 = 36. The sixteen NOSHELF, the VIRTUAL
    // and the NOSHELF*D entries drop out.
    QCOMPARE(site.glbMaxLoops, 36);
}

// 80 missing loops are 2.5 groups of 32, of which package 365 allows 2. Without the package the
// largest type ends three lower when nothing is missing, and that -3 is kept rather than raised to
// 0. With the same 144 missing loops Z1 - 7 gets 2 groups and Z1 - 6 none, so the type decides as
// well.
void TestLoopMap::addableGroups_data()
{
    QTest::addColumn<QString>("type");
    QTest::addColumn<bool>("package365");
    QTest::addColumn<int>("missing");
    QTest::addColumn<int>("groups");
    QTest::newRow("largest, nothing missing") << u"Z1 - 8C"_s << false << 0 << -3;
    QTest::newRow("largest") << u"Z1 - 8"_s << false << 80 << 0;
    QTest::newRow("largest with package 365") << u"Z1 - 8"_s << true << 80 << 2;
    QTest::newRow("Z1 - 7") << u"Z1 - 7"_s << true << 144 << 2;
    QTest::newRow("other") << u"Z1 - 6"_s << true << 144 << 0;
}

void TestLoopMap::addableGroups()
{
    QFETCH(QString, type);
    QFETCH(bool, package365);
    QFETCH(int, missing);
    LoadedSite site;
    site.glbSysType = type;
    site.glbPkg365Present = package365;
    site.glbLoopMap = QStringList(missing, u"NOSHELF"_s);
    SummariseSpareCapacity(m_codes, site);
    QTEST(site.glbAddableNetworkGroups, "groups");
}

QTEST_GUILESS_MAIN(TestLoopMap)
#include "testloopmap.moc"
