#include "app/common/state/codes.h"
#include "app/logread/qn6000/gatewaytable.h"
#include "app/logread/qn6000/gatewaytypes.h"
#include "tests/support/facts.h"
#include "tests/support/failureof.h"
#include "tests/support/markedlog.h"

#include <QTest>

using namespace Qt::StringLiterals;

namespace {

struct Cell {
    int column; // from 1
    QByteArray text;
};

QByteArray rowOf(const QList<Cell> &cells)
{
    QByteArray row;
    for (const Cell &cell : cells)
        row = row.leftJustified(cell.column - 1) + cell.text;
    return row;
}

/// The print with its seven lines of titles.
QByteArray superloopPrint(const QByteArray &titles, const QList<QByteArray> &rows)
{
    return "TYPE SUPL\n\n\n\n\n\n" + titles + '\n' + rows.join('\n');
}

const QByteArray vxctTitles = " SUPL SUPT                      MOD   VXCT0/1  ZONE     IP ADDRESS";
const QByteArray upRow = rowOf(
    {{2, "004"}, {7, "STD"}, {33, "001"}, {39, "012"}, {43, "1"}, {48, "003"}, {52, "0"}, {57, "10.10.4.10     "}});
const QByteArray secondRow =
    rowOf({{13, "1"}, {33, "002"}, {39, "014"}, {43, "0"}, {48, "003"}, {52, "0"}, {57, "10.10.4.11     "}});
const QByteArray downRow = rowOf({{2, "008"}, {7, "----"}, {33, "---"}, {57, "---------------"}});
const QByteArray phantomRow = rowOf({{2, "096"}, {7, "STD"}, {17, "PHANTOM"}, {33, "---"}, {57, "---------------"}});

QString summary(const tGatewayShelf &gateway)
{
    return QStringList{gateway.sSuperloop, gateway.sShelf, gateway.sSuperloopColumn2, gateway.sModuleNo,
        gateway.sVxctNo, gateway.sVxct01, gateway.sZoneNo, gateway.sZone01, gateway.sIpAddress.trimmed()}
        .join(u'|');
}

QString cards(const tGatewayShelf &gateway)
{
    QStringList cards;
    for (const tGatewaySlot &slot : gateway.aSlots)
        cards.append(slot.sCard + QString::number(slot.iSlotsUsed));
    return cards.join(u' ').replace(u"NOSLOT"_s, u"x"_s).replace(u"NOCAB"_s, u"-"_s);
}

}

class TestGatewayTable : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void superloops();
    void layouts_data();
    void layouts();
    void failures_data();
    void failures();
    void types();
    void typesOfControllers();
    void typeFailures_data();
    void typeFailures();
    void presence_data();
    void presence();
};

/// The marked file and the capture hold the same print, but tell different things about slots.
void TestGatewayTable::superloops()
{
    const QByteArray print = superloopPrint(vxctTitles, {upRow, secondRow, downRow, phantomRow});
    QList<tGatewayShelf> gateways(3);
    ReadSuperloopShelves(MarkedLog({{"SUP", print}}).path(), gateways);
    QStringList found;
    for (const tGatewayShelf &gateway : std::as_const(gateways))
        found.append(summary(gateway) + u" status %1"_s.arg(gateway.lgStatus));
    QCOMPARE(found,
        QStringList(
            {u"004|0|STD |001|012|1|003|0|10.10.4.10 status 1"_s, u"004|1|STD |002|014|0|003|0|10.10.4.11 status 1"_s,
                u"008|0|----|---|   | |   | |--------------- status 2"_s,
                u"096|0|STD |---|   | |   | |--------------- status 2"_s,
                u"096|1|STD |---|   | |   | |--------------- status 2"_s}));
    QVERIFY(gateways[0].bHasExpansion && !gateways[0].bPhantom && gateways[3].bPhantom && gateways[4].bPhantom);
    QCOMPARE(cards(gateways[1]), u"0 0 0 0 0 x1 x1 0 0 0 0 x1 x1 x1 x1 x1 x1 x1 x1 x1 x1 0 0 0"_s);
    QCOMPARE(cards(gateways[2]), u"-1 -1 -1 -1 -1 -1 -1 -1 -1 -1 -1 -1 -1 -1 -1 -1 -1 -1 -1 -1 -1 -1 -1 0"_s);
    QCOMPARE(gateways[0].aSlots[7].sSlotNo, u"7"_s);

    const Capture capture(">LD 97\nREQ PRT\n" + print + "\nREQ END\n" + upRow + '\n');
    ReadSuperloopsLd97(capture.path(), gateways);
    QCOMPARE(gateways.size(), 5);
    QVERIFY(!gateways[0].bHasExpansion);
    QCOMPARE(cards(gateways[1]), u"0 0 0 0 0 0 0 0 0 0 0 x0 x0 x0 x0 x0 x0 x0 x0 x0 x0 0 0 0"_s);
}

void TestGatewayTable::layouts_data()
{
    QTest::addColumn<QByteArray>("titles");
    QTest::addColumn<QByteArray>("row");
    QTest::addColumn<QString>("gateway");
    QTest::newRow("without VXCT") << QByteArray(" SUPL  MOD  ZONE")
                                  << rowOf({{2, "004"}, {33, "001"}, {40, "003"}, {44, "0"}, {49, "10.1.1.1"}})
                                  << u"004|0||001|||003|0|10.1.1.1"_s;
    QTest::newRow("shelf of one digit") << QByteArray(" SUPL  SHLF  ZONE")
                                        << rowOf({{2, "004"}, {34, "1"}, {38, "003"}, {42, "0"}, {47, "10.1.1.1"}})
                                        << u"004|0|||||003|0|10.1.1.1"_s;
    QTest::newRow("longer shelf") << QByteArray(" SUPL  SHLF  ZONE")
                                  << rowOf({{2, "004"}, {33, "01"}, {40, "003"}, {44, "0"}, {49, "10.1.1.1"}})
                                  << u"004|0|||||003|0|10.1.1.1"_s;
    QTest::newRow("shortest row") << vxctTitles << upRow.left(61) << u"004|0|STD |001|012|1|003|0|10.10"_s;
    QTest::newRow("cut short") << vxctTitles << upRow.left(60) << QString();
}

void TestGatewayTable::layouts()
{
    QFETCH(QByteArray, titles);
    QFETCH(QByteArray, row);
    QFETCH(QString, gateway);
    QList<tGatewayShelf> gateways;
    ReadSuperloopShelves(MarkedLog({{"SUP", superloopPrint(titles, {row})}}).path(), gateways);
    QCOMPARE(gateways.isEmpty() ? QString() : summary(gateways[0]).replace(u"|    |"_s, u"||"_s), gateway);
}

void TestGatewayTable::failures_data()
{
    QTest::addColumn<QByteArray>("lines");
    QTest::addColumn<QString>("failure");
    QTest::newRow("no overlay") << QByteArray("REQ PRT\n\n")
                                << u"LD 97 not found - unable to read Superloop Information"_s;
    QTest::newRow("no titles") << QByteArray("LD 97\nTYPE SUPL\n 004\n")
                               << u"LD 97-SUPL header not found - unable to read Superloop Information"_s;
    QTest::newRow("cut short") << QByteArray("LD 97\nTYPE SUPL\nSUPL ZONE\n 004\n") << u"Input past end of file"_s;
}

void TestGatewayTable::failures()
{
    QFETCH(QByteArray, lines);
    QFETCH(QString, failure);
    QList<tGatewayShelf> gateways;
    QCOMPARE(failureOf([&] { ReadSuperloopsLd97(Capture(lines).path(), gateways); }), u"226 "_s + failure);
}

void TestGatewayTable::types()
{
    QList<tGatewayShelf> gateways(4);
    for (int i = 0; i < 4; ++i) {
        gateways[i].sSuperloop = i < 2 ? u"004"_s : u"008"_s;
        gateways[i].sShelf = QString::number(i % 2);
        gateways[i].aSlots[5].sCard = gateways[i].aSlots[6].sCard = u"NOSLOT"_s;
    }
    const auto found = [&gateways] {
        QString text;
        for (const tGatewayShelf &gateway : std::as_const(gateways))
            text += u"%1%2 "_s.arg(gateway.lgGatewayType).arg(gateway.aSlots[6].sCard);
        return text.trimmed();
    };
    const QByteArray table = "VERSION 4121\nIPMG   Type  CSP/SW\n4 0  MGC  GC07\n004 1  MGX  GX02\n008 0  SSC  SC01";
    ReadGatewayTypes(MarkedLog({{"ISS", table}, {"TID", "004 0 MGS"}}).path(), gateways);
    QCOMPARE(found(), u"2NOSLOT 3NOSLOT 1 0NOSLOT"_s);
    ReadGatewayTypesLd22(Capture("REQ ISS\n" + table + "\n008 1 MGS\nREQ END\n4 0 SSC\n").path(), gateways);
    QCOMPARE(found(), u"2NOSLOT 3NOSLOT 1 5NOSLOT"_s);
    // Older releases print no table.
    ReadGatewayTypes(MarkedLog({{"ISS", "VERSION 4121"}}).path(), gateways);
    ReadGatewayTypesLd22(Capture("REQ ISS\nVERSION 4121\nREQ TID\n").path(), gateways);
    QCOMPARE(found(), u"2NOSLOT 3NOSLOT 1 5NOSLOT"_s);
}

void TestGatewayTable::typesOfControllers()
{
    const PartCodes codes = shippedPartCodes();
    LoadedSite site;
    site.glbSysGeneric = u"40"_s;
    QList<tGatewayShelf> &gateways = site.glbGatewayShelves;
    for (const QString &card : {u"QBGC01AA"_s, u"QBMX01AA"_s, u"QBSS01AA"_s, u"NPR CODE"_s, u"        "_s, QString()}) {
        tGatewayShelf gateway{
            .sSuperloop = u"004"_s, .sShelf = QString::number(gateways.size()), .lgStatus = eGatewayStatus::Up};
        gateway.aSlots[0].sCard = card;
        gateway.aSlots[5].sCard = gateway.aSlots[6].sCard = u"NOSLOT"_s;
        gateways.append(gateway);
    }
    gateways.append(tGatewayShelf{.lgStatus = eGatewayStatus::Up, .lgGatewayType = eGatewayType::MGS});
    gateways.append(tGatewayShelf{.lgStatus = eGatewayStatus::Down});
    const auto types = [&gateways] {
        QStringList found;
        for (const tGatewayShelf &gateway : std::as_const(gateways))
            found.append(QString::number(gateway.lgGatewayType));
        return found.join(u' ');
    };
    site.glbUnusedCardSlots = {u"004 0 05"_s, u"004 2 05"_s, u"004 5 05"_s};
    TakeTypesFromControllers(codes, site);
    QCOMPARE(types(), u"2 3 1 0 0 0 5 0"_s);
    QCOMPARE(gateways[2].aSlots[5].sCard + gateways[2].aSlots[6].sCard, u"FREE"_s); // slots that only an SSC has
    QCOMPARE(gateways[0].aSlots[5].sCard, u"NOSLOT"_s);

    QStringList warnings;
    WarnOfUnknownTypes(gateways, warnings);
    QCOMPARE(warnings.size(), 1);
    QVERIFY(warnings[0].contains(u": 004 3, 004 4, 004 5\r"));
    WarnOfUnknownTypes(gateways.first(3), warnings);
    QCOMPARE(warnings.size(), 1);

    // Nobody knows whether one that was not asked has them.
    site.glbSysGeneric = u"39"_s;
    TakeTypesFromControllers(codes, site);
    QCOMPARE(types(), u"2 3 1 0 0 1 5 0"_s);
    QCOMPARE(gateways[5].aSlots[5].sCard, u"NOSLOT"_s);
}

void TestGatewayTable::typeFailures_data()
{
    QTest::addColumn<QByteArray>("row");
    QTest::addColumn<QString>("cause");
    QTest::newRow("no number") << QByteArray("X 0 MGC") << u"Invalid TN found"_s;
    QTest::newRow("small letters") << QByteArray("004 0 mgc") << u"Invalid MG Type"_s;
    QTest::newRow("unknown gateway") << QByteArray("004 1 MGC") << u"Invalid TN number found"_s;
}

void TestGatewayTable::typeFailures()
{
    QFETCH(QByteArray, row);
    QFETCH(QString, cause);
    QList<tGatewayShelf> gateways(1);
    gateways[0].sSuperloop = u"004"_s;
    const MarkedLog log({{"ISS", "IPMG TYPE CSP/SW\n" + row}});
    QCOMPARE(
        failureOf([&] { ReadGatewayTypes(log.path(), gateways); }), u"532 Error reading LD 22/ISS section: "_s + cause);
}

void TestGatewayTable::presence_data()
{
    QTest::addColumn<int>("size");
    QTest::addColumn<int>("unusedSlots");
    QTest::addColumn<QByteArray>("capture");
    QTest::addColumn<bool>("found");
    const QByteArray links = "LD 135\nSTAT IPL\n";
    const QByteArray version = "LD 22\nREQ ISS\n";
    const int small = Small;
    const int large = Large;
    QTest::newRow("link of a small system")
        << small << 10 << links + "MEDIA GATEWAY/EXPANSION CABINET 1 : LINK UP\n>" << true;
    QTest::newRow("older name") << small << 11 << links + "IP EXP. 2 : LINK UP\n>" << true;
    QTest::newRow("link down") << small << 10 << links + "IP EXP. 2 : LINK DOWN\n>" << false;
    QTest::newRow("cards in the main cabinet") << small << 9 << links + "IP EXP. 2 : LINK UP\n>" << false;
    QTest::newRow("any link of a large system") << large << 0 << links + "IPMG 004 0: LINK DOWN\n>" << true;
    QTest::newRow("line of the prompt") << large << 0 << links + "IPMG 004 0: LINK UP >\n" << true;
    QTest::newRow("behind the prompt") << large << 0 << links + ">\nIPMG 004 0: LINK UP\n" << false;
    QTest::newRow("no links, listed") << large << 0 << version + "Media Gateway 004 0\nREQ\n" << true;
    QTest::newRow("links refused") << large << 0 << version + "IPMG   TYPE  CSP/SW\nREQ\n" + links + "NPR327\n>"
                                   << true;
    QTest::newRow("links refused, not listed") << large << 0 << version + "REQ\n" + links + "NPR327\n>" << false;
    QTest::newRow("no links, not listed") << large << 0 << version + "REQ\nMEDIA GATEWAY\nREQ\n" << false;
    QTest::newRow("no links, small") << small << 10 << version + "CALL SERVER/MAIN CAB\nREQ\n" << true;
}

void TestGatewayTable::presence()
{
    QFETCH(int, size);
    QFETCH(int, unusedSlots);
    QFETCH(QByteArray, capture);
    QFETCH(bool, found);
    QStringList unused;
    for (int slot = 1; slot <= unusedSlots; ++slot)
        unused.append(u"%1"_s.arg(slot, 3, 10, QChar(u'0')));
    QCOMPARE(DetectGatewayPresence(Capture(capture).path(), size, unused), found);
}

QTEST_GUILESS_MAIN(TestGatewayTable)
#include "testgatewaytable.moc"
