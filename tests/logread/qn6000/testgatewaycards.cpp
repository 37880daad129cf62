/*
 * Feeds the card readers of the gateways with short prints and checks what ends up in the slots.
 * init() gives each test two gateways, 004 0 and 004 1, and a new set of expected dialogs. A card
 * answer belongs to the IDC query above it, and the query names superloop, shelf and slot. Further
 * tests cover daughterboards, the inventory with utility cards and power supplies, and the
 * addresses of the call server.
 */
#include "app/common/state/codes.h"
#include "app/logread/qn6000/cardinventory.h"
#include "app/logread/qn6000/gatewaycards.h"
#include "tests/support/answers.h"
#include "tests/support/facts.h"
#include "tests/support/failureof.h"
#include "tests/support/installeddata.h"
#include "tests/support/markedlog.h"

#include <optional>
#include <QTest>

using namespace Qt::StringLiterals;

class TestGatewayCards : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void init();
    void cleanup() { m_answers.reset(); }
    void cards_data();
    void cards();
    void emptySlots_data();
    void emptySlots();
    void wideCards();
    void unknownPlaces();
    void daughterboards();
    void daughterboardFailures_data();
    void daughterboardFailures();
    void inventory();
    void callServerAddresses();

private:
    // The temporary log lives until the reader returns. Results stay in m_site, so a test can call
    // this several times and build on what was read before.
    void read(const QByteArray &lines)
    {
        ReadGatewayIpeCards(MarkedLog({{"IDC2", lines}}).path(), m_data.paths, m_codes, m_site);
    }

    InstalledData m_data;
    PartCodes m_codes = shippedPartCodes();
    LoadedSite m_site;
    // Optional, so that it can be made anew for each test and ended in cleanup().
    std::optional<Answers> m_answers;
};

/// Two gateways that are up.
void TestGatewayCards::init()
{
    m_site = {};
    m_site.glbRelease = u"25.40"_s;
    for (const QString &shelf : {u"0"_s, u"1"_s}) {
        tGatewayShelf gateway;
        gateway.sSuperloop = u"004"_s;
        gateway.sShelf = shelf;
        gateway.sModuleNo = u"00"_s + shelf;
        gateway.lgStatus = eGatewayStatus::Up;
        gateway.lgGatewayType = eGatewayType::MGC;
        m_site.glbGatewayShelves.append(gateway);
    }
    m_answers.emplace();
}

void TestGatewayCards::cards_data()
{
    QTest::addColumn<QByteArray>("answer");
    QTest::addColumn<QString>("card");
    QTest::addColumn<QString>("unusedPorts");
    // A line card is stored by its code, the second word, with "0" unused ports. A card of an
    // unknown kind keeps the first eight characters of the answer, and its unused ports stay
    // empty: "MVLS QBMT01AA" gives "MVLS QBM".
    QTest::newRow("line card") << QByteArray("=> XDLC QBDL16AA 000201") << u"QBDL16AA"_s << u"0"_s;
    QTest::newRow("unknown kind") << QByteArray("=> MVLS QBMT01AA 000201") << u"MVLS QBM"_s << u""_s;
    QTest::newRow("no code") << QByteArray("NPR047") << u"NPR CODE"_s << u""_s;
    QTest::newRow("unreadable") << QByteArray("=> ***UUU") << u"VOCALANE"_s << u""_s;
    QTest::newRow("nothing") << QByteArray("=>") << u"BLANK   "_s << u""_s;
    // Quotes are plain characters here, and the text is cut to eight like that of other unknown
    // cards.
    QTest::newRow("no part of a statement") << QByteArray("=> X' OR '1'='1") << u"X' OR '1"_s << u""_s;
}

void TestGatewayCards::cards()
{
    QFETCH(QByteArray, answer);
    // The query leaves out the leading zeros, yet must find gateway 004 1.
    read("IDC 4 1 03\n" + answer);
    const tGatewaySlot &slot = m_site.glbGatewayShelves[1].aSlots[3];
    QTEST(slot.sCard, "card");
    QTEST(slot.sUnusedPorts, "unusedPorts");
    // Even a blank or unreadable answer must take up room in the gateway.
    QVERIFY(slot.iSlotsUsed > 0);
    // Only the answer without a code gives a warning, and it writes the place in full, as 004 1
    // 03.
    QCOMPARE(m_site.glbErrors.filter(u": Card 004 1 03\r"_s).size(), slot.sCard == u"NPR CODE" ? 1 : 0);
}

void TestGatewayCards::emptySlots_data()
{
    QTest::addColumn<QByteArray>("slot");
    QTest::addColumn<QString>("amlCard");
    QTest::addColumn<QString>("question");
    // Cabinet 2 starts behind slot 10, so slots 13 and 14 are its slots 3 and 4.
    QTest::newRow("two slots") << QByteArray("13") << u""_s << u"configured on slots 3 and 4 of Cabinet #2 ?"_s;
    QTest::newRow("last slot") << QByteArray("10") << u"10"_s << u"configured in slot 10 of Cabinet #1 ?"_s;
    QTest::newRow("next slot taken") << QByteArray("14") << u""_s << u""_s;
    // The same slot as in the first row, but the link is on card 10, so nothing is asked.
    QTest::newRow("link on card 10") << QByteArray("13") << u"10"_s << u""_s;
    // There is no slot behind 23 that could complete a pair.
    QTest::newRow("last slot of all") << QByteArray("23") << u""_s << u""_s;
}

/// A slot without a card may hold a server that the switch doesn't know.
void TestGatewayCards::emptySlots()
{
    QFETCH(QByteArray, slot);
    QFETCH(QString, amlCard);
    QFETCH(QString, question);
    // The link comes second, so the search must go past a device of another kind.
    m_site.glbIoDevices = {{.sDevice = u"ELAN"_s}, {.sDevice = u"AML"_s, .sCard = amlCard}};
    // Slot 14 is free for the sake of slot 13, which needs a free neighbour for the question about
    // two slots. Slot 14 itself has no free slot behind it.
    m_site.glbGatewayShelves[0].aSlots[14].sCard = u"FREE"_s;
    if (!question.isEmpty())
        m_answers->expect(question, Answer::No);
    read("IDC 004 0 " + slot + "\n=>");
    QCOMPARE(m_site.glbGatewayShelves[0].aSlots[slot.toInt()].sCard, u"BLANK   "_s);
    // A question that was asked leaves two entries in the log.
    QCOMPARE(m_site.glbQuestionLog.size(), question.isEmpty() ? 0 : 2);
    for (const Box &box : std::as_const(m_answers->shown)) // "Cabinet #1" is in every gateway
        QCOMPARE(box.title, u"Media Gateway 004 0"_s);
}

/// A wide card takes the slot behind it, if that is free.
void TestGatewayCards::wideCards()
{
    auto &slots = m_site.glbGatewayShelves[0].aSlots;
    // Only slots 2 and 10 are free, so the wide cards in 1 and 9 fit, while those in 3 and 7 lack
    // a free slot behind them.
    slots[2].sCard = slots[10].sCard = u"FREE"_s;
    slots[10].iSlotsUsed = 1;
    read("IDC 004 0 01\n=> QBXW02AA\nIDC 004 0 03\n=> QBXW02AA\nIDC 004 0 07\n=> QBXW02AA\nIDC 004 0 09\n=> QBXW02AA\n"
         "IDC 004 0 23\n=> QBXW02AA");
    QCOMPARE(slots[2].sCard, u"========"_s);
    QCOMPARE(slots[10].sCard, u"========"_s);
    // It was 1 before: the filler behind a wide card must not count as used on its own.
    QCOMPARE(slots[10].iSlotsUsed, 0);
    QCOMPARE(slots[23].iSlotsUsed, 1); // there is none behind it
    // Slot 3 is reported for the gateway itself, slot 7 for its expansion. The card in slot 23
    // gives no warning.
    const QString warning =
        u"ERROR: Unrecognized configuration: Dual Width card on slot %1 must be followed by 1 FREE slot"_s;
    QCOMPARE(m_site.glbErrors,
        QStringList({warning.arg(u"3 (Media Gateway 000)"), warning.arg(u"7 (Media Gateway Expansion 000)")}));
}

void TestGatewayCards::unknownPlaces()
{
    // A card in slot 5 makes an SSC of a gateway, unless it is an MGX.
    for (tGatewayShelf &gateway : m_site.glbGatewayShelves)
        gateway.aSlots[5].sCard = gateway.aSlots[6].sCard = u"NOSLOT"_s;
    m_site.glbGatewayShelves[1].lgGatewayType = eGatewayType::MGX;
    // Gateway 099 0 is not in the table, and the bare IDC names no place, so both answers must be
    // passed over. The blank answer for slot 06 clears its NOSLOT mark.
    read("IDC 004 0 05\n=> QBDL16AA\nIDC 004 1 05\n=> QBDL16AA\nIDC 099 0 01\n=> QBDL16AA\nIDC\nNPR002\nIDC 004 0 "
         "06\n=>");
    QCOMPARE(m_site.glbGatewayShelves[0].lgGatewayType, int(eGatewayType::SSC));
    QCOMPARE(m_site.glbGatewayShelves[0].aSlots[6].sCard, QString());
    QCOMPARE(m_site.glbGatewayShelves[1].lgGatewayType, int(eGatewayType::MGX));
    QCOMPARE(m_site.glbGatewayShelves[1].aSlots[5].sCard, u"QBDL16AA"_s);

    // The last slot is 23. Just the number in front of the failure text is compared.
    QCOMPARE(failureOf([&] { read("IDC 004 0 24\n=> QBDL16AA"); }).left(4), u"509 "_s);
    // A query without a slot asks for the controller, which sits in slot 0.
    read("IDC 004 0\n=> QBGC01AA");
    QCOMPARE(m_site.glbGatewayShelves[0].aSlots[0].sCard, u"QBGC01AA"_s);
}

void TestGatewayCards::daughterboards()
{
    QList<tGatewayShelf> &gateways = m_site.glbGatewayShelves;
    // In 004 0, ports 0 and 13 hold boards and fill entries 0 and 1, while port 12 answers with an
    // error and goes to the silent ports. In 004 1 the controller itself answers with an error.
    const MarkedLog log({{"IDCMGC",
        "IDC 004 0\n=> QBGC01AA 0001\nIDC 004 0 0\n=> QBDB96AA\nIDC 004 0 12\nNPR0011\nIDC 004 0 13\n=> QBDB96A*\n"
        "IDC 004 1\nNPR0011\nIDC 004 1 11\n=> QBDB96AA\nIDC\nIDC 004 1\n=> QBGC01AA"}});
    ReadGatewayDaughterboards(log.path(), m_codes, m_site);
    QCOMPARE(gateways[0].aSlots[0].sCard, u"QBGC01AA"_s);
    QCOMPARE(gateways[0].aDaughterboards[0].iPort, 0);
    QCOMPARE(gateways[0].aDaughterboards[1].iPort, 13);
    // The star in the code becomes a space.
    QCOMPARE(gateways[0].aDaughterboards[1].sCard, u"QBDB96A "_s);
    // The later answer for this controller, behind the bare IDC, does not replace the first.
    QCOMPARE(gateways[1].aSlots[0].sCard, u"NPR CODE"_s);
    QCOMPARE(gateways[1].aDaughterboards[0].iPort, 11);
    QCOMPARE(gateways[0].aSilentPorts, QList{12});
    // The silent port 12 gives no warning; the one entry is for the controller of 004 1.
    QCOMPARE(m_site.glbErrors.size(), 1);
    QVERIFY(m_site.glbErrors[0].contains(u": Controller of Media Gateway 004 1\r"_s));
}

void TestGatewayCards::daughterboardFailures_data()
{
    QTest::addColumn<QByteArray>("lines");
    QTest::addColumn<QString>("failure");
    QTest::newRow("port") << QByteArray("IDC 004 0 5\nNPR0011")
                          << u"536 LD 32 (x4): Invalid MGC port queried for Daughterboards identification"_s;
    // The third answer fails, as a gateway has room for two boards. The message repeats the place
    // as the query wrote it.
    QTest::newRow("third board") << QByteArray("IDC 4 0 0\n=> A\nIDC 4 0 11\n=> A\nIDC 4 0 12\n=> A")
                                 << u"536 LD 32 (x4): More than two Daughterboards found on Media Gateway 4 0"_s;
}

void TestGatewayCards::daughterboardFailures()
{
    QFETCH(QByteArray, lines);
    const MarkedLog log({{"IDCMGC", lines}});
    QTEST(failureOf([&] { ReadGatewayDaughterboards(log.path(), m_codes, m_site); }), "failure");
}

/// The last card of a kind counts. Power supplies belong to a utility card.
void TestGatewayCards::inventory()
{
    // "004 0" and "4 0" are the same gateway, so its second utility card replaces the first. The
    // last line has no code, which leaves the power supply of 004 1 without a card to belong to.
    const MarkedLog log({{"INVPRTCARDS",
        "MGU, 004 0, QBGU01AA 01\nMGU, 4 0, QBGU02AA-LONG 02\nMPS1,004 0,QBPS01AA-1\nMPS2,004 1,QBPS02AA\nMGU,004 1"}});
    m_site.glbErrors.clear();
    ReadInventoryCards(log.path(), m_site.glbInventoryLines);
    AssignGatewayProcessorCards(m_site);
    const tGatewaySlot &slot = m_site.glbGatewayShelves[0].aSlots[21];
    // The card keeps what follows the dash, whereas the power supply below loses it.
    QCOMPARE(slot.sCard, u"QBGU02AA-LONG"_s);
    QCOMPARE(slot.sPowerSupply1, u"QBPS01AA"_s);
    QCOMPARE(slot.sPowerSupply2, QString());
    QCOMPARE(m_site.glbGatewayShelves[1].aSlots[21].sPowerSupply2, QString());
    QCOMPARE(m_site.glbErrors, QStringList());

    // An error message instead of a list must give one warning.
    m_site.glbInventoryLines = QStringList{u"INV0012"_s};
    AssignGatewayProcessorCards(m_site);
    QCOMPARE(m_site.glbErrors.size(), 1);

    // A log without the inventory section must empty the list, not leave the lines from before.
    ReadInventoryCards(MarkedLog({{"TID", "x"}}).path(), m_site.glbInventoryLines);
    QCOMPARE(m_site.glbInventoryLines, QStringList());
}

void TestGatewayCards::callServerAddresses()
{
    // The first name has a stray quote, which must not shift the address. Of the two inactive
    // lines the later one counts, so the address of C is expected.
    const MarkedLog log({{"ELNK",
        "ACTIVE ELNK : \"\"A\" \"10.1.1.1\"\nINACTIVE : \"B\" \"10.1.1.2\"\nELNK\nINACTIVE : \"C\" \"10.1.1.3\""}});
    ReadCallServerIpAddress(log.path(), m_site.glbElnkLines, m_site.glbErrors);
    QCOMPARE(m_site.glbElnkLines[0].sIpAddress, u"10.1.1.1"_s);
    QCOMPARE(m_site.glbElnkLines[1].sIpAddress, u"10.1.1.3"_s);
    QCOMPARE(m_site.glbErrors, QStringList());

    // Both answers lack the addresses, yet together they must leave a single warning.
    for (const QByteArray &answer : {"ELNK ENABLED"_ba, "NPR506"_ba})
        ReadCallServerIpAddress(
            MarkedLog({{"ELNK", "=> STAT ELNK\n" + answer}}).path(), m_site.glbElnkLines, m_site.glbErrors);
    QCOMPARE(m_site.glbErrors,
        QStringList{
            u"WARNING: Out of order: LD 117 / STAT ELNK\r    Not known: the IP addresses of the call server"_s});
}

QTEST_GUILESS_MAIN(TestGatewayCards)
#include "testgatewaycards.moc"
