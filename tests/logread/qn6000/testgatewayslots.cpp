/*
 * Checks the steps that work on the gateway table once it is read: marking free slots, counting
 * unused units, closing cabinets, and placing controllers, servers, loop cards and daughterboards.
 * init() sets up a large QN system with two gateways of superloop 004, shelf 0 up and shelf 1
 * down, so that many tests can show both cases side by side. Slots are set by hand or through
 * print lines. Problems come back as failures, as entries in glbErrors, or as dialogs that
 * m_answers must expect beforehand.
 */
#include "app/common/state/codes.h"
#include "app/logread/qn6000/cardplacement.h"
#include "app/logread/qn6000/dedicatedgateways.h"
#include "app/logread/qn6000/gatewayslots.h"
#include "tests/support/answers.h"
#include "tests/support/facts.h"
#include "tests/support/failureof.h"
#include "tests/support/markedlog.h"

#include <optional>
#include <QTest>

using namespace Qt::StringLiterals;

class TestGatewaySlots : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void init();
    void cleanup() { m_answers.reset(); }
    void unusedCards();
    void emptyCabinets();
    void unusedCardFailures_data();
    void unusedCardFailures();
    void unusedUnits();
    void unusedUnitFailures_data();
    void unusedUnitFailures();
    void defaultController();
    void missingExpansion();
    void utilitySlots_data();
    void utilitySlots();
    void dedicatedGateways_data();
    void dedicatedGateways();
    void servers();
    void serversWithoutTable();
    void cardsByPosition();
    void cabinetDaughterboards();
    void loopsWithoutCode();

private:
    PartCodes m_codes = shippedPartCodes();
    LoadedSite m_site;
    // Refers into m_site and so must be declared after it. Assigning a new value to m_site keeps
    // the reference valid, as the list object stays the same.
    QList<tGatewayShelf> &m_gateways = m_site.glbGatewayShelves;
    std::optional<Answers> m_answers;
};

namespace {

// A section with its heading and no units, for tests whose fault lies in the 500 section.
const QByteArray noUnits = "TYPE 2000\nTN\n";

// Fills the slots from first to last, both included.
void setCards(tGatewayShelf &gateway, int first, int last, const QString &card)
{
    for (int slot = first; slot <= last; ++slot)
        gateway.aSlots[slot].sCard = card;
}

}

/// One gateway that is up, and one that is down.
void TestGatewaySlots::init()
{
    m_site = {};
    m_site.glbSysSize = Large;
    m_site.glbSysModel = QN;
    for (const int status : {eGatewayStatus::Up, eGatewayStatus::Down}) {
        tGatewayShelf gateway;
        gateway.sSuperloop = u"004"_s;
        // The size is taken before the gateway is appended, which gives shelves 0 and 1.
        gateway.sShelf = QString::number(m_gateways.size());
        gateway.lgStatus = status;
        gateway.bHasExpansion = true;
        m_gateways.append(gateway);
    }
    m_answers.emplace();
}

void TestGatewaySlots::unusedCards()
{
    // Slots 4 and 5 do not exist in this gateway. Slot 5 is in the list of unused cards all the
    // same and must keep its NOSLOT mark.
    auto &slots = m_gateways[0].aSlots;
    slots[4].sCard = slots[5].sCard = u"NOSLOT"_s;
    CheckUnusedCardList({u"004 0 01"_s, u"004 0 02"_s, u"004 0 03"_s, u"004 0 05"_s, u"004 0 07"_s, u"004 0 08"_s,
                            u"004 0 09"_s, u"004 0 10"_s, u"004 1 01"_s},
        m_gateways);
    QCOMPARE(slots[4].sCard + slots[5].sCard, u"NOSLOTNOSLOT"_s);
    QCOMPARE(slots[7].sCard, u"FREE"_s);
    QCOMPARE(slots[7].sDescription, u"UNEQUIPPED"_s);
    // The gateway that is down gets its free slots marked as well.
    QCOMPARE(m_gateways[1].aSlots[1].sCard, u"FREE"_s);

    // A superloop without gateways takes the slots of both shelves on its first record.
    m_gateways[0].sSuperloopColumn2 = u"----"_s;
    // The record names shelf 1, but the slot is marked in the entry of shelf 0.
    CheckUnusedCardList({u"004 1 06"_s}, m_gateways);
    QCOMPARE(slots[6].sCard, u"FREE"_s);

    // No free slot is no fault.
    CheckUnusedCardList({}, m_gateways);
}

/// A server card keeps the free slots beside it.
void TestGatewaySlots::emptyCabinets()
{
    // Both gateways start with slots 1 to 4 free. The server card in slot 3 keeps the first
    // cabinet open. The second has no card there and is closed, including the slot that was marked
    // NOSLOT.
    for (tGatewayShelf &gateway : m_gateways)
        setCards(gateway, 1, 4, u"FREE"_s);
    m_gateways[0].aSlots[3].sCard = u"QBTK01AA"_s;
    m_gateways[1].aSlots[4].sCard = u"NOSLOT"_s;
    CloseEmptyCabinets(m_gateways);
    QCOMPARE(m_gateways[0].aSlots[4].sCard, u"FREE"_s);
    QCOMPARE(m_gateways[1].aSlots[1].sCard + m_gateways[1].aSlots[4].sCard, u"NOCABNOCAB"_s);
}

void TestGatewaySlots::unusedCardFailures_data()
{
    QTest::addColumn<QString>("place");
    QTest::addColumn<QString>("failure");
    // This list is strict about form: "  4 0 01" fails although 4 and 004 are the same number.
    // Slot 24 lies behind the last one, 23.
    QTest::newRow("cut short") << u"004 0"_s << u"Invalid list of unused card (LD 20 - LUC print)"_s;
    QTest::newRow("other digits") << u"  4 0 01"_s << u"Unused card '  4 0 01' is associated to an invalid Loop No"_s;
    QTest::newRow("slot") << u"004 0 24"_s << u"Subscript out of range"_s;
}

void TestGatewaySlots::unusedCardFailures()
{
    QFETCH(QString, place);
    QFETCH(QString, failure);
    QCOMPARE(failureOf([&] { CheckUnusedCardList({place}, m_gateways); }), u"503 "_s + failure);
}

void TestGatewaySlots::unusedUnits()
{
    // Both slots start at "0", the value of a line card whose units are not yet counted.
    m_gateways[0].aSlots[1].sUnusedPorts = m_gateways[0].aSlots[3].sUnusedPorts = u"0"_s;
    // Slot 1 has three unused units over both sections: 12 and 13 of type 500, and 14 of type
    // 2000. The short form "4 0 1" counts for the same slot as "004 0 01".
    const MarkedLog log({{"LUVU500", "TYPE 500\nTN\nTYPE 500 TN 4 0 1 12 UNEQ\nTYPE 500 TN 004 0 01 13 UNEQ\nREQ"},
        {"LUVU2000", "TYPE 2000\nTN\nTYPE 2000 TN 004 0 01 14 UNEQ"}});
    ReadUnusedVoiceUnitsPerGateway(log.path(), m_gateways);
    QCOMPARE(m_gateways[0].aSlots[1].sUnusedPorts, u"3"_s);
    // A slot without unused units ends up empty instead of "0".
    QCOMPARE(m_gateways[0].aSlots[3].sUnusedPorts, QString());
}

void TestGatewaySlots::unusedUnitFailures_data()
{
    QTest::addColumn<QByteArray>("line");
    QTest::addColumn<QString>("failure");
    const QString problem = u"Problem reading the LD20 - LUVU 500 section"_s;
    QTest::newRow("cut short") << QByteArray("TYPE 500 TN 004 0") << problem;
    // A shelf must be valid in itself, so 2 fails here. The last row has a valid place, 008 0,
    // that belongs to no gateway.
    QTest::newRow("shelf") << QByteArray("TYPE 500 TN 004 2 01 12 UNEQ") << problem + u": invalid Superloop/ShelfNo"_s;
    QTest::newRow("card") << QByteArray("TYPE 500 TN 004 0 XX 12 UNEQ") << problem + u": invalid Card number"_s;
    QTest::newRow("slot") << QByteArray("TYPE 500 TN 004 0 24 12 UNEQ") << u"Subscript out of range"_s;
    QTest::newRow("gateway") << QByteArray("TYPE 500 TN 008 0 01 12 UNEQ")
                             << problem + u": Superloop/ShelfNo doesn't match an valid MediaGatway"_s;
}

void TestGatewaySlots::unusedUnitFailures()
{
    QFETCH(QByteArray, line);
    QFETCH(QString, failure);
    // The fault is in the 500 section; the other one is there because the reader takes both.
    const MarkedLog log({{"LUVU500", "TYPE 500\nTN\n" + line}, {"LUVU2000", noUnits}});
    QCOMPARE(failureOf([&] { ReadUnusedVoiceUnitsPerGateway(log.path(), m_gateways); }), u"527 "_s + failure);
}

void TestGatewaySlots::defaultController()
{
    // Generic 40 sets nothing. With 39, the gateway that is up gets the SSC code, while the one
    // that is down stays empty.
    SetDefaultGatewayController(u"40"_s, m_codes, m_gateways);
    QCOMPARE(m_gateways[0].aSlots[0].sCard, QString());
    SetDefaultGatewayController(u"39"_s, m_codes, m_gateways);
    QCOMPARE(m_gateways[0].aSlots[0].sCard, m_codes.SscCpuEngCode);
    QCOMPARE(m_gateways[1].aSlots[0].sCard, QString());
    // Emptied again, so that the next call shows that an MGC gets no default.
    m_gateways[0].aSlots[0].sCard.clear();
    m_gateways[0].lgGatewayType = eGatewayType::MGC;
    SetDefaultGatewayController(u"39"_s, m_codes, m_gateways);
    QCOMPARE(m_gateways[0].aSlots[0].sCard, QString());
}

void TestGatewaySlots::missingExpansion()
{
    m_site.glbMaxAppCount = 2;
    m_site.glbLinkCcrAppCount = 3;
    for (tGatewayShelf &gateway : m_gateways) {
        // Slots count as used except for 7 to 10, the ones under test.
        for (tGatewaySlot &slot : gateway.aSlots)
            slot.iSlotsUsed = 1;
        for (int slot = 7; slot <= 10; ++slot)
            gateway.aSlots[slot].iSlotsUsed = 0;
        setCards(gateway, 7, 10, u"FREE"_s);
    }
    // A card in a slot whose width still says 0. Slots 7, 8 and 10 remain, which makes the three
    // spare slots expected below; the gateway that is down adds none.
    m_gateways[0].aSlots[9].sCard = u"QBDL16AA"_s;
    MarkMissingExpansionSlots(m_site);
    QVERIFY(m_gateways[0].bHasExpansion);
    QCOMPARE(m_site.glbSpareIpeSlots, 3); // a slot with a card is not spare, whatever its width says
    // The sum of the two counts set above, 2 + 3.
    QCOMPARE(m_site.glbIpeAppsDetected, 5);

    m_gateways[0].aSlots[9].sCard = u"FREE"_s;
    // Now slots 7 to 10 are free and unused, so the gateway that is up loses its expansion. The
    // other keeps it, because it is down.
    MarkMissingExpansionSlots(m_site);
    QVERIFY(!m_gateways[0].bHasExpansion && m_gateways[1].bHasExpansion);
    QCOMPARE(m_gateways[0].aSlots[9].sCard, u"NOCAB"_s);
    // The total stays at 3 from the first call, and the closed expansion adds nothing.
    QCOMPARE(m_site.glbSpareIpeSlots, 3);
}

void TestGatewaySlots::utilitySlots_data()
{
    QTest::addColumn<QList<int>>("slots");
    QTest::addColumn<QString>("controller");
    QTest::addColumn<QStringList>("warnings");
    const QString noUtility = u"superloop 004, shelf 0 has a card in %1 but no utility card in slot 21"_s;
    const QString controller = u"superloop 004, shelf 0 has an invalid MGC for BG3510s (%1)."_s;
    // Begins with the prefix of the controllers that do not fit, so it is recognised whatever
    // follows.
    const QString wrong = m_codes.Bg3510InvalidMgcPrefix + u"9AA"_s;
    // The wrong controller gives no warning as long as slots 21 to 23 are empty.
    QTest::newRow("none") << QList<int>() << wrong << QStringList();
    QTest::newRow("utility card") << QList<int>{21} << u"QBGC01AA"_s << QStringList();
    QTest::newRow("22") << QList<int>{22} << u""_s << QStringList(noUtility.arg(u"slot 22"));
    QTest::newRow("23") << QList<int>{23} << u""_s << QStringList(noUtility.arg(u"slot 23"));
    // Two warnings: one names both slots together, the other the controller.
    QTest::newRow("both, wrong controller")
        << QList<int>{22, 23} << wrong << QStringList({noUtility.arg(u"slot 22 and  slot 23"), controller.arg(wrong)});
}

void TestGatewaySlots::utilitySlots()
{
    QFETCH(QList<int>, slots);
    QFETCH(QString, controller);
    QFETCH(QStringList, warnings);
    tGatewayShelf &gateway = m_gateways[0];
    for (const int slot : std::as_const(slots))
        gateway.aSlots[slot].sCard = u"QBGU01AA"_s;
    gateway.aSlots[0].sCard = controller;
    // These warnings come as dialogs, so they are announced before the check runs.
    for (const QString &warning : std::as_const(warnings))
        m_answers->expect(warning);
    CheckGatewayUtilitySlots(m_codes, m_gateways);
    // A card in one of the slots 21 to 23 is enough to make the gateway a BG3510, which has no
    // expansion. Without one, slot 21 is marked NOSLOT.
    QCOMPARE(gateway.lgGatewayType, int(slots.isEmpty() ? eGatewayType::NotSet : eGatewayType::BG3510));
    QCOMPARE(gateway.bHasExpansion, slots.isEmpty());
    QCOMPARE(gateway.aSlots[21].sCard == u"NOSLOT", slots.isEmpty());
}

void TestGatewaySlots::dedicatedGateways_data()
{
    // The two answers are not opposites: an IP line card makes a gateway both dedicated and
    // updatable, and as a voice gateway neither.
    QTest::addColumn<QString>("card");
    QTest::addColumn<int>("voiceGatewayUnits");
    QTest::addColumn<int>("ranConnections");
    QTest::addColumn<bool>("isDedicated");
    QTest::addColumn<bool>("isUpdatable");
    const QString ipLine = m_codes.IpLineCardCode + u'A';
    QTest::newRow("telephones") << u"QBDL16AA"_s << 0 << 0 << false << true;
    QTest::newRow("announcements") << u""_s << 0 << 1 << true << false;
    QTest::newRow("trunk loop") << u"PRI2MSDL"_s << 0 << 0 << true << false;
    // The letters behind the listed code show that the beginning of the card code decides.
    QTest::newRow("listed card") << m_codes.DedicatedGatewayCardCodes.last() + u"AA"_s << 0 << 0 << true << false;
    QTest::newRow("IP line") << ipLine << 0 << 0 << true << true;
    QTest::newRow("IP line as voice gateway") << ipLine << 8 << 0 << false << false;
}

void TestGatewaySlots::dedicatedGateways()
{
    QFETCH(QString, card);
    QFETCH(int, voiceGatewayUnits);
    QFETCH(int, ranConnections);
    tGatewayShelf &gateway = m_gateways[0];
    // The last slot, so the search must go through the whole gateway.
    gateway.aSlots[23].sCard = card;
    gateway.aSlots[23].iDspPorts = voiceGatewayUnits;
    gateway.iRanCon = ranConnections;
    QTEST(IsGatewayDedicated(m_codes, gateway), "isDedicated");
    QTEST(IsGatewayDedicatedUpdatable(m_codes, gateway), "isUpdatable");
}

/// Each server goes into the slot that it names, if that exists, is up and free.
void TestGatewaySlots::servers()
{
    // Without the table the check stops at one general warning, as in serversWithoutTable().
    m_site.glbIpServersPresent.tablePresent = true;
    // The first two places name no slot and are passed over. "4 0 7" goes into slot 7, so "004 0
    // 07" finds it taken. Shelf 1 is down, and slot 24 does not exist. This makes three dialogs
    // and three warnings.
    for (const char *location : {"", "0 0 0", "4 0 7", "004 0 07", "4 1 7", "4 0 24"}) {
        auto server = std::make_shared<clsIPNetworkComponent>();
        server->HW_Location = QString::fromLatin1(location);
        server->HW_EngCode = u"QBTK01AA-SS"_s;
        m_site.glbIpComponents.append(server);
    }
    m_answers->expect(u"another card slot (QBTK01AA-SS).\rTOLK-SS will not be presented in site survey.\r\r"
                      "Incorrect location found: 004 0 07\r\rUse"_s);
    m_answers->expect(u"provisioned correctly.\r\rIncorrect location found: 4 1 7\r\rUse"_s);
    m_answers->expect(u"Incorrect location found: 4 0 24"_s);
    CheckCoResidentServerLocation(m_site);
    // The server that came first keeps the slot.
    QCOMPARE(m_gateways[0].aSlots[7].sCard, u"QBTK01AA-SS"_s);
    QCOMPARE(m_gateways[0].aSlots[7].iSlotsUsed, 1);
    QCOMPARE(m_gateways[1].aSlots[7].sCard, QString());
    QCOMPARE(m_site.glbErrors.size(), 3);
    QCOMPARE(m_site.glbErrors[0], u"WARNING: TOLK-SS (004 0 07) can not be presented in Site Survey"_s);
}

void TestGatewaySlots::serversWithoutTable()
{
    // No server is listed here, so dialog and warning name no location.
    m_answers->expect(u"provisioned correctly.\r\rUse \"tolkLoopChange ll\""_s);
    CheckCoResidentServerLocation(m_site);
    QCOMPARE(m_site.glbErrors, QStringList(u"WARNING: TOLK-SS can not be presented in Site Survey"_s));
}

void TestGatewaySlots::cardsByPosition()
{
    const auto &slots = m_gateways[0].aSlots;
    // The PRI loop below is located in this slot, which must still read FREE afterwards.
    m_gateways[0].aSlots[2].sCard = u"FREE"_s;
    // The location ties a loop to a slot, so the loop with "N/A" goes nowhere.
    m_site.glbLoops = {{.sLoopType = u"MISP"_s, .sCardCode = u"QBMI01AA"_s, .sMgLocation = u"004 0 01"_s},
        {.sLoopType = u"PRI"_s, .sCardCode = u"QBPA01"_s, .sMgLocation = u"004 0 02"_s},
        {.sLoopType = u"TERD"_s, .sCardCode = u"QBTD01"_s, .sMgLocation = u"N/A"_s}};
    // The position must be written in full: "4 0 04" finds no slot, and slot 4 stays empty.
    m_site.glbTmdiCards = {
        {.sCardTn = u"004 0 03"_s, .sCardId = u"QBTM01AA"_s}, {.sCardTn = u"4 0 04"_s, .sCardId = u"QBTM01AA"_s}};
    // The second card sits on a PRI loop and shares slot 1 with the loop card, where it becomes
    // the daughterboard. The first one takes a slot of its own.
    m_site.glbMsdlCards = {{.sDnum = u"004 0 05"_s, .sCardId = u"QBSD02AA"_s},
        {.sDnum = u"004 0 01"_s, .sCardId = u"QBDC01AA"_s, .bOnPriLoop = true}};

    // Loop cards come before the MSDL cards, so slot 1 already has its card when the daughterboard
    // arrives.
    JoinLoopsToGatewayShelves(m_site);
    AssignLoopCardsToGateways(m_site, LoopWithoutCode::Waits);
    AssignMsdlCardsToGateways(m_site);
    QCOMPARE(slots[1].sCard, u"QBMI01AA"_s);
    QCOMPARE(slots[1].sDaughterboard, u"QBDC01AA"_s);
    QCOMPARE(slots[1].iSlotsUsed, 1);
    QCOMPARE(slots[2].sCard, u"FREE"_s);
    QCOMPARE(slots[3].sCard, u"QBTM01AA"_s);
    QCOMPARE(slots[3].iSlotsUsed, 1);
    QCOMPARE(slots[4].sCard, QString());
    QCOMPARE(slots[5].sCard, u"QBSD02AA"_s);
}

void TestGatewaySlots::cabinetDaughterboards()
{
    m_site.glbSysSize = Small;
    // Gives the indexes 0 to 50. "08" is index 8, and 51 is the first number that must fail.
    m_site.glbCabinetSlots.resize(51);
    m_site.glbMsdlCards = {{.sDnum = u"08"_s, .sCardId = u"QBSD02AA"_s}};
    AssignMsdlCardsToGateways(m_site);
    QCOMPARE(m_site.glbCabinetSlots[8].sDaughterboardCode, u"QBSD02AA"_s);
    m_site.glbMsdlCards[0].sDnum = u"51"_s;
    QVERIFY(!failureOf([&] { AssignMsdlCardsToGateways(m_site); }).isEmpty());
}

void TestGatewaySlots::loopsWithoutCode()
{
    const auto &slots = m_gateways[0].aSlots;
    m_site.glbLoops = {{.sLoopType = u"PRI"_s, .sMgLocation = u"004 0 01"_s},
        {.sLoopType = u"PRI"_s, .sMgLocation = u"004 0 02"_s}, {.sLoopType = u"TRK"_s, .sMgLocation = u"004 0 03"_s}};
    // A loop that waits for its code must not take up its slot.
    AssignLoopCardsToGateways(m_site, LoopWithoutCode::Waits);
    QCOMPARE(slots[1].iSlotsUsed, 0);

    m_site.glbLoops[0].sCardCode = u"QBPA01  "_s;
    // Loops that still lack a code now enter their type instead: PRI stays PRI, and TRK becomes
    // DTI. The loop with a code uses that code.
    AssignLoopCardsToGateways(m_site, LoopWithoutCode::GivesItsType);
    // The two spaces behind QBPA01 belong to the code and must be kept.
    QCOMPARE(slots[1].sCard + slots[2].sCard + u' ' + slots[3].sCard, u"QBPA01  PRI DTI"_s);
    QCOMPARE(slots[3].iSlotsUsed, 1);
}

QTEST_GUILESS_MAIN(TestGatewaySlots)
#include "testgatewayslots.moc"
