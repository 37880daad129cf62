/*
 * Checks the tables that the builder for large Z1 systems writes: modules, slots, groups and
 * places. A test fills the loaded site by hand, runs a whole build or calls one step such as
 * addNetworkModuleLoops or moveProcessor, and compares rows as text, with | between fields and a
 * comma between rows. ModuleIDs count from 0 through the shelves, then the core modules, the
 * network modules and the inter-group module, so adding a module to a site shifts the numbers in
 * the expected texts.
 */
#include "app/sitesurvey/slotrows.h"
#include "tests/sitesurvey/madeupsite.h"
#include "tests/support/failureof.h"

using namespace Qt::StringLiterals;

namespace {

// Yields for example 0:4/2 for module 0 in column 4, tier 2.
constexpr auto Places = "SELECT ModuleID || ':' || Col || '/' || Tier FROM AllModules";
// Action 3 tells the MSDL cards from the cards of loops and shelves, which have 1 or 2 in these
// tests.
constexpr auto MsdlCards = "SELECT Module_ID, Slot_No, CardID FROM AllUEM WHERE ActionToRun = 3";

/// "slot card action daughterboard" of each card but the power supply.
QString cardsOf(const QList<tUemSlotRow> &rows)
{
    // Slot -2 is the power supply. The trim removes the blank left by an empty daughterboard, so
    // "5 DTI 2 " becomes "5 DTI 2".
    QStringList lines;
    for (const tUemSlotRow &row : rows)
        if (row.sSlotNo != u"-2")
            lines.append(
                u"%1 %2 %3 %4"_s.arg(row.sSlotNo, row.sCardID, QString::number(row.lgActionToRun), row.sDaughterBoard)
                    .trimmed());
    return lines.join(u", ");
}

// The fixed number 7 comes back as DNUM#7 in the messages about cards that found no slot.
tMsdlCard msdl(int group, const QString &id)
{
    return {.sGroup = QString::number(group), .sDnum = u"7"_s, .sCardId = id};
}

}

using SiteChange = std::function<void(LoadedSite &)>;

class TestLargeZ1 : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void ipeModules();
    void withoutHardwareSections_data();
    void withoutHardwareSections();
    void loopCards_data();
    void loopCards();
    void firstRowOfASlotStays();
    void coreNetGroup();
    void groupsWithOneModule();
    void msdlCardsMoveOnAndAreMissed();
    void msdlCardsLeaveCoreCardsAlone();
    void missingModuleTypes();
    void places_data();
    void places();
    void placesOfUnknownSystems();
    void wiredForCards();
    void processorMove();
};

// The shelf left out of the calculation still uses up its number but gets no ModuleID: Module_No
// goes from 1 to 3 while ModuleID goes from 0 to 1. NOSLOT yields no row, and card names are cut
// to 12 characters.
void TestLargeZ1::ipeModules()
{
    MadeUpSite made(MadeUpSite::WithCoreModules);
    made.addShelf({u"A-CARD-OF-LONG-NAME"_s, u"NOSLOT"_s, u"UNEQUIPPED"_s}).aSlots[0].sUnusedPorts = u" 3 "_s;
    made.addShelf().bInCalculation = false;
    // The kind decides Type2, 2 for CARR and 3 for FIB or FIBR. The mounting decides Type3, 2 for
    // F and 3 for W.
    for (const auto &[kind, mounting] : {std::pair{"CARR", "F"}, {"CARR", "W"}, {"FIB", "F"}, {"FIBR", "W"}}) {
        tShelf &remote = made.addShelf({u"UNEQUIPPED"_s});
        remote.sShelfKind = QLatin1StringView(kind);
        remote.sMounting = QLatin1StringView(mounting);
    }
    // Asks for two analogue cards and one digital card. They take the first three free slots in
    // module order, and the fourth stays UNEQUIPPED.
    QVERIFY(createLayoutDBLargeZ1(made.program, 0, 2, 1));

    QCOMPARE(made.rows("SELECT ModuleID, Module_No, EngCode, Type2, Type3 FROM AllModules WHERE Type1 = 3"),
        u"0|1|QBIPE100|1|1, 1|3|QBCRF100|2|2, 2|4|QBCRW100|2|3, 3|5|QBFBF100|3|2, 4|6|QBFBW100|3|3");
    QCOMPARE(made.rows("SELECT SlotID, Slot_No, CardID, UnusedPort FROM AllUEM WHERE Module_ID < 4 AND Slot_No >= 0"),
        u"2|0|A-CARD-OF-LO|3, 3|2|W_F_Anal|, 6|0|W_F_Anal|, 9|0|W_F_Digi|, 12|0|UNEQUIPPED|");
}

void TestLargeZ1::withoutHardwareSections_data()
{
    QTest::addColumn<SiteChange>("change");
    QTest::newRow("no CEQU") << SiteChange([](LoadedSite &site) { site.glbCequMissing = true; });
    QTest::newRow("no SUP or XPE") << SiteChange([](LoadedSite &site) { site.glbSupOrXpeMissing = true; });
    QTest::newRow("generic 10") << SiteChange([](LoadedSite &site) {
        site.glbSysGeneric = u"10"_s;
        site.glbSysType = u"RX-4 LV"_s;
    });
    QTest::newRow("smallest model") << SiteChange([](LoadedSite &site) {
        site.glbSysGeneric = u"15"_s;
        site.glbSysType = u"Z1 - 3/3A"_s;
    });
}

// The site has core and network modules, yet after each change only the shelf may reach
// AllModules.
void TestLargeZ1::withoutHardwareSections()
{
    QFETCH(SiteChange, change);
    MadeUpSite made(MadeUpSite::WithCoreModules);
    made.addShelf();
    made.addNetworkModules({0, 1});
    change(made.site);
    QVERIFY(made.build());

    QCOMPARE(made.rows("SELECT Type1 FROM AllModules"), u"3");
    QCOMPARE(made.rows("SELECT * FROM AllSLoops"), u"000|0");
    // The union is empty only if both tables are.
    QCOMPARE(made.rows("SELECT GroupID FROM AllGroups UNION SELECT NAME FROM Licenses"), u"");
}

// Two neighbouring loops share a slot: loops 0 and 1 belong to slot 5, 2 and 3 to slot 6, 4 and 5
// to slot 7. The action after the card is 1 where the loop's own record or a print names it, and 2
// where it comes from the partner loop or from the use. QBCT01 gets 2 although its own record
// names it.
void TestLargeZ1::loopCards_data()
{
    using Loops = QList<tLoop>;
    const auto loop = [](const char *number, const char *card, const char *daughterboard = "") {
        return tLoop{.sLoopNumber = QLatin1StringView(number),
            .sCardCode = QLatin1StringView(card),
            .sMsdlCardId = QLatin1StringView(daughterboard)};
    };
    QTest::addColumn<QString>("uses"); // of the first loops
    QTest::addColumn<Loops>("loops");
    QTest::addColumn<QString>("cards");

    QTest::newRow("unknown card") << "DTI DTI" << Loops{} << "5 DTI 2";
    QTest::newRow("known card") << "DTI DTI" << Loops{loop("000", "CARD  ", "DB")} << "5 CARD 1 DB";
    QTest::newRow("deduced card") << "XCT XCT" << Loops{loop("000", "QBCT01")} << "5 QBCT01 2";
    QTest::newRow("partner's card") << "PRI PRI" << Loops{loop("000", ""), loop("001", "CARD  ", "DB")}
                                    << "5 CARD 2 DB";
    QTest::newRow("own daughterboard first")
        << "PRI PRI" << Loops{loop("000", "", "OWN"), loop("001", "", "DB")} << "5 PRI 2 OWN";
    QTest::newRow("only the odd loop") << "SPARE SPARE SPARE PRI" << Loops{loop("003", "CARD")} << "6 CARD 1";
    QTest::newRow("only the odd loop, with a daughterboard")
        << "PRIMSDL PRIMSDL" << Loops{loop("001", "CARD", "DB")} << "5 CARD 1 DB";
    // The split gives loop 3 an empty use because of the trailing blank. Neither it nor SPARECONF
    // yields a card for slot 6.
    QTest::newRow("unmarked number behind a spare one") << "TDS CONF SPARECONF " << Loops{} << "5 TDS 2";
    QTest::newRow("unmarked number before the odd loop") << " CONF" << Loops{} << "5 CONF 2";
    // Loop 0 has a record, but its use is PHANTOM, so CARD must not appear. Only loop 5 yields a
    // card.
    QTest::newRow("phantom and virtual loops")
        << "PHANTOM PHANTOM VIRTUAL VIRTUAL PHANTOM DTI" << Loops{loop("000", "CARD")} << "7 DTI 2";
    // A failed conversion to a number gives 0, which would hand this card to loop 0 and yield "5
    // CARD 1".
    QTest::newRow("a word is not loop 0") << "DTI DTI" << Loops{loop("N/A", "CARD")} << "5 DTI 2";
    QTest::newRow("superloops left, right and unknown")
        << "SUPL SUPL SUPL SUPL SUPF SUPF SUPF SUPF SUPC SUPC SUPC SUPC" << Loops{} << "5 LEFT 1, 8 SUPF 2";
    QTest::newRow("MISP without a print") << "MISP MISP" << Loops{loop("000", "CARD", "DB")} << "5 CARD 1";
    QTest::newRow("MISP by its partner") << "MISP MISP" << Loops{loop("000", ""), loop("001", "CARD", "DB")}
                                         << "5 CARD 2";
    // For loop 2 the print names a card. For loop 4 it merely repeats the use, so the action is 2,
    // and the record of loop 004 isn't consulted.
    QTest::newRow("MISP prints") << "SPARE SPARE MISP MISP MISP MISP" << Loops{loop("004", "CARD")}
                                 << "6 PRINTED 1, 7 MISP 2";
}

void TestLargeZ1::loopCards()
{
    QFETCH(QString, uses);
    QFETCH(QList<tLoop>, loops);
    QFETCH(QString, cards);
    MadeUpSite made(MadeUpSite::WithCoreModules);
    // No build runs before the call below, so the module type by which MSDL_SLOTS is searched has
    // to be set here.
    made.site.glbModuleTypes.sNetwork = u"QBNET100"_s;
    made.addNetworkModules({0});
    // Replaces only as many loops as there are words, and comes after addNetworkModules so that
    // the words have the last say.
    std::ranges::copy(uses.split(u' '), made.site.glbLoopMap.begin());
    made.site.glbLoops = loops;
    // There is no entry for superloop 8, hence no card for the four SUPC loops. The right-hand one
    // at 4 lands in slot 8, and its code SUPL gives way to the use SUPF.
    made.site.glbSuperloops = {
        {.iSuperloop = 0, .sCardCode = u"LEFT "_s, .sSide = u"L"_s},
        {.iSuperloop = 4, .sCardCode = u"SUPL"_s, .sSide = u"R"_s},
    };
    made.site.glbMispCards = {{.iLoopNo = 2, .sCard = u"PRINTED"_s}, {.iLoopNo = 4, .sCard = u"MISP"_s}};

    QCOMPARE(cardsOf(addNetworkModuleLoops(made.program, 0, false)), cards);
}

// Of two rows for one slot the earlier wins without an error, so the order in the list decides
// which card is stored.
void TestLargeZ1::firstRowOfASlotStays()
{
    MadeUpSite made(MadeUpSite::WithCoreModules);
    QVERIFY(made.build());
    addUEMRecord(
        {{.sSlotNo = u"3"_s, .sCardID = u"FIRST"_s}, {.sSlotNo = u"3"_s, .sCardID = u"SECOND"_s}}, 0, made.layout);
    QCOMPARE(made.rows("SELECT CardID FROM AllUEM WHERE Module_ID = 0 AND Slot_No = 3"), u"FIRST");
}

void TestLargeZ1::coreNetGroup()
{
    MadeUpSite made(MadeUpSite::WithCoreNet);
    made.addNetworkModules({0, 1, 2, 3});
    // A group has 32 loops, so 34 is loop 2 of group 1. The same loop number gives slot 6 in the
    // network module of group 0 but slot 1 in group 1, whose modules become QBCNT100 because the
    // processor is there.
    made.site.glbLoopMap[34] = made.site.glbLoopMap[2] = u"DTI"_s;
    made.site.glbCoreCards[0][15].sCode = u"CPU-A"_s;
    made.site.glbCoreCards[1][15].sCode = u"CPU-B"_s;
    made.site.glbFibreRingCards[0][1] = made.site.glbFibreRingCards[1][1] = u"fiji"_s;
    made.site.glbPkg365Present = true;
    QVERIFY(createLayoutDBLargeZ1(made.program, 1));

    QCOMPARE(made.rows("SELECT * FROM AllGroups"), u"0|0|0|1|3|QBNET100|0, 1|1|2|3|2|QBCNT100|1");
    QCOMPARE(made.rows("SELECT Module_ID, Slot_No, CardID FROM AllUEM "
                       "WHERE CardID NOT IN ('RESERVED', 'UNEQUIPPED', 'Power Supply')"),
        u"0|6|DTI, 1|2|FIJI, 2|1|DTI, 2|15|CPU-A, 3|8|FIJI, 3|15|CPU-B");
    QCOMPARE(made.rows("SELECT Module_ID FROM AllUEM WHERE CardID = 'Power Supply'"), u"0, 1, 2, 3");
    // The place of group 0 lies beyond the one column that four modules need.
    QCOMPARE(made.rows(Places), u"0:4/2, 1:4/3, 2:0/0, 3:0/1");
}

// Module numbers pair up into groups: 0 is the first half of group 0, 3 the second half of group
// 1, and 4 and 5 fill group 2. A missing half is stored as -1.
void TestLargeZ1::groupsWithOneModule()
{
    MadeUpSite made(MadeUpSite::WithCoreModules);
    made.addShelf();
    made.addNetworkModules({0, 3, 4, 5});
    // With 16 loops to a module, this is the first loop of module 1, which the site doesn't have.
    made.site.glbLoopMap[16] = u"NOSHELF*P"_s;
    QVERIFY(made.build());

    QCOMPARE(made.rows("SELECT GroupID, ModuleID0, ModuleID1 FROM AllGroups"), u"0|3|-1, 1|-1|4, 2|5|6");
    QCOMPARE(made.rows("SELECT ModuleID, Module_No, FREENAME FROM AllModules WHERE Type1 = 9"), u"7|106|InterGroup");
    QCOMPARE(made.rows(Places), u"0:0/2, 1:0/0, 2:1/0, 3:0/1, 4:1/1, 5:2/0, 6:2/1, 7:0/3");
}

void TestLargeZ1::msdlCardsMoveOnAndAreMissed()
{
    MadeUpSite made(MadeUpSite::WithCoreModules);
    made.addNetworkModules({0, 1, 2}, "DTI"); // which leaves slot 13 of each
    // A takes slot 13 of module 2, C moves on to module 3 of the same group, and D finds nothing
    // left. Group 1 has a single module, so B fills it and E is missed. ONLOOP is on a PRI loop
    // and needs no slot.
    made.site.glbMsdlCards = {
        msdl(0, u"ONLOOP"_s), msdl(0, u"A"_s), msdl(1, u"B"_s), msdl(0, u"C"_s), msdl(0, u"D "_s), msdl(1, u"E"_s)};
    made.site.glbMsdlCards[0].bOnPriLoop = true;
    // A still has to be placed, so a build may not rely on flags left in the site.
    made.site.glbMsdlCards[1].bPlaced = true; // by an earlier build

    made.answers.expect(u"MSDL card 'D' with DNUM#7 in Group 0 can not be inserted into its module."_s);
    made.answers.expect(u"MSDL card 'E' with DNUM#7 in Group 1"_s);
    QVERIFY(made.build());
    QCOMPARE(made.rows(MsdlCards), u"2|13|A, 3|13|C, 4|13|B");
}

// C shows that slot 9 is the first choice in a module without core cards. In module 0 CORE holds
// it, so A goes to slot 10 and B to slot 0.
void TestLargeZ1::msdlCardsLeaveCoreCardsAlone()
{
    MadeUpSite made(MadeUpSite::WithoutNetworkModules);
    made.addNetworkModules({0, 2});
    made.site.glbCoreCards[0][9].sCode = u"CORE"_s;
    made.site.glbMsdlCards = {msdl(0, u"A"_s), msdl(0, u"B"_s), msdl(1, u"C"_s)};
    QVERIFY(made.build());

    QCOMPARE(made.rows(MsdlCards), u"0|0|B, 0|10|A, 1|9|C");
    QCOMPARE(made.rows("SELECT Module_ID, Slot_No FROM AllUEM WHERE CardID = 'CORE'"), u"0|9");
}

void TestLargeZ1::missingModuleTypes()
{
    MadeUpSite made(MadeUpSite::WithCoreModules);
    // X counts as no type at all, while the apostrophe in the network type must reach the lookup
    // and the message unchanged.
    made.site.glbModuleTypes = {.sCore = u"X"_s, .sCoreNet = u"X"_s, .sNetwork = u"O'THER"_s};
    QCOMPARE(failureOf([&] { addCoreModuleLoops(made.site, 0); }),
        u"1 Error adding Core Module equipment Loops informationNo CORE Module Type defined for this configuration");
    QCOMPARE(failureOf([&] { addNetworkModuleLoops(made.program, 0, false); }),
        u"0 MSDL_SLOTS has no row with ModuleID = O'THER");
}

void TestLargeZ1::places_data()
{
    QTest::addColumn<bool>("hasCoreModules");
    QTest::addColumn<int>("ipeModules");
    QTest::addColumn<int>("networkModules");
    QTest::addColumn<QString>("expected"); // IPE, core, network modules, inter-group module

    QTest::newRow("core modules") << true << 3 << 4
                                  << "0:1/3, 1:2/0, 2:2/1, 3:0/0, 4:1/0, 5:0/1, 6:0/2, 7:1/1, 8:1/2, 9:0/3";
    QTest::newRow("CoreNet") << false << 2 << 4 << "0:1/1, 1:1/2, 2:0/0, 3:1/0, 4:0/1, 5:0/2, 6:0/3";
    // A column has four tiers. Four modules fill column 0, but a fifth makes a second column
    // necessary, and the two network modules then stand side by side at the bottom, 0/0 and 1/0.
    QTest::newRow("four modules") << false << 1 << 2 << "0:0/2, 1:0/0, 2:0/1, 3:0/3";
    QTest::newRow("five modules") << false << 2 << 2 << "0:0/1, 1:0/2, 2:0/0, 3:1/0, 4:0/3";
}

void TestLargeZ1::places()
{
    QFETCH(bool, hasCoreModules);
    QFETCH(int, ipeModules);
    QFETCH(int, networkModules);
    MadeUpSite made(hasCoreModules ? MadeUpSite::WithCoreModules : MadeUpSite::WithCoreNet);
    for (int i = 0; i < ipeModules; ++i)
        made.addShelf();
    for (int i = 0; i < networkModules; ++i)
        made.addNetworkModules({i});
    QVERIFY(made.build());
    QTEST(made.rows(Places), "expected");
}

void TestLargeZ1::placesOfUnknownSystems()
{
    MadeUpSite made(MadeUpSite::WithCoreModules);
    made.addShelf();
    made.addShelf();
    made.addNetworkModules({0});
    made.changeReferenceData("DELETE FROM NET_GRP_POS");
    QVERIFY(made.build());
    // The modules 2 and 3 are the cores. The others keep column ModuleID / 4 and tier ModuleID %
    // 4, for example 1/1 for module 5, so two modules may share a place.
    const QString onlyCoresPlaced = u"0:0/0, 1:0/1, 2:0/0, 3:1/0, 4:1/0, 5:1/1"_s;
    QCOMPARE(made.rows(Places), onlyCoresPlaced);

    // A third core module, which would come first.
    QVERIFY(made.layout.UpdateRecord(made.layout.DBFileName(), u"AllModules"_s, {u"Type1,2"_s}, u"ModuleID = 1"_s));
    // Called directly, because a new build would write AllModules afresh and lose the changed
    // type.
    positionLargeModules(made.layout, made.program.paths);
    QCOMPARE(made.rows(Places), onlyCoresPlaced);
}

void TestLargeZ1::wiredForCards()
{
    MadeUpSite made(MadeUpSite::WithCoreModules);
    made.addShelf({u"UNEQUIPPED"_s, u"CARD"_s, u"UNEQUIPPED"_s});
    made.addShelf({u"UNEQUIPPED"_s});
    made.addNetworkModules({0}); // whose free slots take none
    QVERIFY(made.build());
    // The query wants CardID and CardIDInit equal, so placing has to set both. Its LIKE part would
    // also reveal a card put into a module other than the two shelves.
    const auto place = [&made](int analogue, int digital) {
        placeWiredForCards(made.layout, analogue, digital);
        return made.rows("SELECT CardID, ActionToRun FROM AllUEM WHERE CardID = CardIDInit AND "
                         "(Module_ID < 2 AND Slot_No >= 0 OR CardID LIKE 'W_F%')");
    };

    QCOMPARE(place(2, 1), u"W_F_Anal|2, CARD|1, W_F_Anal|2, W_F_Digi|2");
    // A negative count means none. The cards of the previous call are taken back first, which is
    // why two slots read UNEQUIPPED again.
    QCOMPARE(place(-1, 1), u"W_F_Digi|2, CARD|1, UNEQUIPPED|2, UNEQUIPPED|2");
    made.answers.expect(u"too few unequipped IPE slots"_s);
    // Four cards are wanted and three slots are free. The message appears, yet the slots are
    // filled as far as they go.
    QCOMPARE(place(1, 3), u"W_F_Anal|2, CARD|1, W_F_Digi|2, W_F_Digi|2");

    made.site.glbShelves.resize(1);
    QVERIFY(made.build());
    // Asking for no cards raises no message, so the answer is queued only after this call.
    placeWiredForCards(made.layout, 0, 0);
    made.answers.expect(u"too few unequipped IPE slots"_s);
    placeWiredForCards(made.layout, 1, 0);
}

/// After the move the slots are as if the processor had always been there.
void TestLargeZ1::processorMove()
{
    // The ordering matters because a move may leave the same rows in another sequence than a
    // build.
    constexpr auto slots =
        "SELECT Module_ID, Slot_No, CardID, ActionToRun, CardIDInit, DaughterBoard FROM AllUEM ORDER BY 1, 2";
    MadeUpSite made(MadeUpSite::WithCoreNet);
    // Group 1 lacks its first module and group 2 its second, so the moves also meet a group with a
    // gap.
    made.addNetworkModules({0, 1, 3, 4});
    made.site.glbLoopMap[2] = made.site.glbLoopMap[50] = u"DTI"_s;
    made.site.glbCoreCards[0][15].sCode = u"CPU-A"_s;
    made.site.glbCoreCards[1][9].sCode = u"CPU-B"_s;
    made.site.glbLoops = {{.sLoopNumber = u"002"_s, .sCardCode = u"CARD"_s, .sMsdlCardId = u"BOARD"_s}};
    made.site.glbMsdlCards = {msdl(0, u"A"_s), msdl(1, u"B"_s), msdl(2, u"C"_s)};
    made.answers.expect(u"core cards of that module: CPU-A<*>core cards of that module: CPU-B"_s);
    QVERIFY(createLayoutDBLargeZ1(made.program, 3)); // which has no modules
    made.answers.expect(u"Network group 1 holds the processor, but its module 0 is missing. The Site Survey and the "
                        "order lack these core cards of that module: CPU-A"_s);
    QVERIFY(createLayoutDBLargeZ1(made.program, 1));
    const QString inGroup1 = made.rows(slots);
    QVERIFY(createLayoutDBLargeZ1(made.program, 0));
    const QString inGroup0 = made.rows(slots);
    // If both builds gave the same slots, the comparisons below would prove nothing.
    QVERIFY(inGroup0 != inGroup1);

    // The first two pairs match the ModuleIDs of the groups 0 and 1, with -1 for the missing
    // module. The way back swaps the first pair with the second and the third with the fourth.
    moveProcessor(made.program, made.layout, {{0, 1}, {-1, 2}, {0, 1}, {2, 3}});
    QCOMPARE(made.rows(slots), inGroup1);
    moveProcessor(made.program, made.layout, {{-1, 2}, {0, 1}, {2, 3}, {0, 1}});
    QCOMPARE(made.rows(slots), inGroup0);
}

QTEST_GUILESS_MAIN(TestLargeZ1)
#include "testlargez1.moc"
