/*
 * Takes a table of user edits one by one through the layout window: make the edit, undo it, make
 * it again, save it, then compare the survey database and the equipment sections of the order file
 * with what the table expects. The survey is built afresh for each entry from an opened sample,
 * and a small host wires the layout object to that sample's program, so that moving the processor
 * runs the program's own code. Page, file and order are recorded before the first edit, and the
 * later checks are made against these records.
 */
#include "app/orderfile/orderfile.h"
#include "app/sitesurvey/sitesurvey.h"
#include "platform/database/database.h"
#include "tests/layout/layoutwindow.h"
#include "tests/repackaging/openedsample.h"
#include "tests/support/survey.h"

using namespace Qt::StringLiterals;

namespace {

/// One kind of edit, on a survey as the program builds it.
struct Edit {
    // Becomes the name of the data row in the test's output.
    const char *name;
    const char *capture;
    // In the large-older rows page n shows Module_ID n - 1, so that an edit on page 12 is looked
    // up in module 11. The later samples have no such rule: page 2 of large-later has module 3.
    int page;
    // Runs twice for each entry, before and after the undo. It has to queue the answers it needs
    // at each run, and to end on the page where it began, because the page is compared after the
    // undo.
    std::function<void(LayoutWindow &, Answers &)> make;
    // Run on the survey file after the save. Columns come joined by "|" and rows by "; ".
    const char *query;
    const char *rows; ///< that it gives after the save
    const char *newInOrder = nullptr; ///< the beginning of a line; none: the order file has no field for this edit
    // Also the beginning of a line, which has to be there before the edit and gone after the save.
    // With this and newInOrder both null the order must stay the same, line for line.
    const char *goneFromOrder = nullptr;
    const char *before = ""; ///< statements on the survey
    // Changes what the survey is built from, while the statements in "before" change the finished
    // survey.
    std::function<void(Program &)> site = {};
    // Expected while the survey is being built, before the window opens.
    const char *notice = nullptr; ///< of the builder
};

// Each entry that moves the processor uses this, directly or through one of the two functions
// below.
void withoutCoreModules(Program &program)
{
    program.site.glbSysGeneric = u"25"_s;
    program.site.glbSysType = u"Z1 - 6"_s;
}

// Three cards for group 1 and two for group 2, alike but for the group. Both entries that use it
// expect the builder to turn down one card of group 2, and to find 1, 3 and 2 such cards in groups
// 0, 1 and 2 after the move.
void withMoreMsdlCards(Program &program)
{
    withoutCoreModules(program);
    for (const char *group : {"1", "1", "1", "2", "2"})
        program.site.glbMsdlCards.append(
            {.sGroup = QString::fromLatin1(group), .sDnum = u"7"_s, .sCardId = u"QBSD02AA"_s});
}

/// Group 2 has its loops on side 1.
void withoutEvenModule(Program &program)
{
    withoutCoreModules(program);
    QStringList &map = program.site.glbLoopMap;
    // Loops 64 to 79 hand their entries to 80 to 95, so 64 goes to 80 and 79 to 95, and what stood
    // there is lost. The two ranges don't overlap, so no entry is moved twice. The list needs at
    // least 96 entries.
    for (int loop = 64; loop < 80; ++loop)
        map[loop + 16] = std::exchange(map[loop], u"NOSHELF"_s);
}

/// Into group 2, and on into group 1.
void moveProcessorTwice(LayoutWindow &user, Answers &answers)
{
    answers.expect(u"Group #2 has only one module"_s);
    user.click("chkCPU");
    user.turnTo(12);
    user.click("chkCPU");
    // Back to where both entries start, since the undo stays on the page and the comparison after
    // it is with page 14.
    user.turnTo(14);
}

// Each entry stands on its own, as the test makes a new survey for it. The first one reads: TYPED
// goes into slot 2 of page 1, which is SlotID 4. The saved row then has the new card, QBTR06AA as
// the card it began with, and ActionToRun 1, and in the order the line with TYPED takes the place
// of the one with QBTR06AA.
const Edit Edits[] = {
    {"typed card", "large-older", 1, [](auto &user, auto &) { user.enterCard("grdSlots", "2", "TYPED"); },
        "SELECT CardID, CardIDInit, ActionToRun FROM AllUEM WHERE SlotID = 4", "TYPED|QBTR06AA|1",
        "0 0 3 QBIPE100 2 TYPED 0BXX", "0 0 3 QBIPE100 2 QBTR06AA"},
    {"freed slot", "large-older", 1, [](auto &user, auto &) { user.enterCard("grdSlots", "2", "unequipped"); },
        "SELECT CardID FROM AllUEM WHERE SlotID = 4", "UNEQUIPPED", nullptr, "0 0 3 QBIPE100 2"},
    {"chosen card", "large-older", 16,
        [](auto &user, auto &) {
            // The choice from the list goes to the slot clicked before it, here 9.
            user.clickSlot("grdSlots", "9");
            user.choose("cboCardOption_0", "QBPA02AA");
        },
        "SELECT CardID, CardIDInit, ActionToRun FROM AllUEM WHERE Module_ID = 15 AND Slot_No = 9", "QBPA02AA|PRI|2",
        "0 2 0 QBNET100 9 QBPA02AA", "0 2 0 QBNET100 9 PRI"},
    {"coordinates", "large-older", 1,
        [](auto &user, auto &) {
            // Row, column and tier begin the module's order lines, so "0 0 3" turns into "1 5 0"
            // and no line with the former place may be left.
            user.choose("cboRow", "1");
            user.choose("cboCol", "5");
            user.choose("cboTier", "0");
        },
        "SELECT Row, Col, Tier, CoordinatesStatus FROM AllModules WHERE ModuleID = 0", "1|5|0|1", "1 5 0 QBIPE100 PWR",
        "0 0 3 QBIPE100"},
    {"blocking", "large-older", 3, [](auto &user, auto &) { user.click("chkBlock_2"); },
        "SELECT * FROM AllSLoops WHERE SUPL_NO IN ('012', '020')", "012|0; 020|1", "0 2 1 QBIPE100 8 QBDL16AA 0BXX"},
    {"superloops", "large-older", 1,
        [](auto &user, auto &answers) {
            // One double click asks four times. The answers are used in turn, the 4 is accepted
            // twice, and each is saved with three digits, 12 as 012.
            for (const QString &superloop : {u"12"_s, u"4"_s, u"4"_s, u"8"_s})
                answers.expect(u"Enter SuperLoops"_s, superloop);
            user.doubleClick("lbSUPLvalue");
        },
        "SELECT SEG0, SEG1, SEG2, SEG3 FROM AllModules WHERE ModuleID = 0", "012|004|004|008",
        "0 0 3 QBIPE100 0 QBDL01AA 0NXX"},
    {"connection", "large-older", 1,
        [](auto &user, auto &answers) {
            answers.expect(u"Enter Type of connection"_s, u"3"_s);
            user.doubleClick("lbConnectedAstxt");
        },
        "SELECT Type2 FROM AllModules WHERE ModuleID = 0", "3", "0 0 3 QBIPE100 0 QBDL01AA 0BXX X X1"},
    {"location", "large-older", 1,
        [](auto &user, auto &answers) {
            // Both kinds of quotes have to survive the way into the database. Of the 16 characters
            // the survey keeps the first 10, which end after "big", and the order file stays as it
            // was.
            answers.expect(u"Enter Location Name"_s, u"Joe's \"big\" room"_s);
            user.click("lbLocationtxt");
        },
        "SELECT FREENAME FROM AllModules WHERE ModuleID = 0", "Joe's \"big"},
    {"processor", "large-older", 12, [](auto &user, auto &) { user.click("chkCPU"); },
        "SELECT Module_ID, Slot_No FROM AllUEM WHERE CardID = 'QBCO01AA'", "11|15; 12|15", "0 0 1 QBCNT100 15 QBCO01AA",
        "0 0 0 QBCNT100", "", withoutCoreModules},
    {"processor into a module with typed cards", "large-older", 12, [](auto &user, auto &) { user.click("chkCPU"); },
        "SELECT Slot_No, CardID FROM AllUEM WHERE Module_ID = 11 AND CardID LIKE 'TYPED%'", "3|TYPED 8; 10|TYPED 10",
        "0 0 1 QBCNT100 10 TYPED 10", "0 0 1 QBNET100 10 TYPED 10",
        "UPDATE AllUEM SET CardID = 'TYPED ' || Slot_No WHERE Module_ID = 11 AND Slot_No IN (8, 10)",
        withoutCoreModules},
    {"processor into a group with one module", "large-older", 14,
        [](auto &user, auto &answers) {
            answers.expect(u"Module #101, slot 15: QBCO01AA\rModule #101, slot 16: QBSU01AA"_s);
            user.click("chkCPU");
        },
        "SELECT Module_ID, Slot_No FROM AllUEM WHERE CardID = 'QBCO01AA'", "10|15; 13|15", "0 1 0 QBNET100 15 QBCO01AA",
        "0 1 0 QBCNT100", "", withoutCoreModules},
    {"processor on from a group with one module", "large-older", 14, moveProcessorTwice,
        "SELECT Module_ID, Slot_No FROM AllUEM WHERE CardID IN ('QBCO01AA', 'QBSU01AA')", "11|15; 11|16; 12|15",
        "0 0 2 QBCNT100 15 QBCO01AA", nullptr,
        "UPDATE AllUEM SET CardID = 'UNEQUIPPED' WHERE Module_ID = 10 AND Slot_No = 16", withoutCoreModules},
    {"processor into a module with an added card in the slot of another", "large-older", 12,
        [](auto &user, auto &) {
            user.enterCard("grdSlots", "7", "QBSL01AA"); // another one goes there
            // The query lists the slot of each QBSL01AA, so a card overwritten by the move would
            // show as a number missing from 2, 3, 4 and 7.
            user.click("chkCPU");
        },
        "SELECT Slot_No FROM AllUEM WHERE Module_ID = 11 AND CardID = 'QBSL01AA'", "2; 3; 4; 7",
        "0 0 1 QBCNT100 2 QBSL01AA", nullptr, "", withoutCoreModules},
    {"processor away from a card that was typed into its later slot", "large-older", 12,
        [](auto &user, auto &) {
            user.turnTo(10);
            user.enterCard("grdSlots", "9", "UNEQUIPPED");
            user.enterCard("grdSlots", "6", "QBSD02AA");
            // The check box acts on the module of the page that shows, so the move needs page 12
            // again. The card typed on page 10 must still be in module 9, slot 6, afterwards.
            user.turnTo(12);
            user.click("chkCPU");
        },
        "SELECT Module_ID, Slot_No FROM AllUEM WHERE CardID = 'QBSD02AA'", "9|6", "0 0 0 QBNET100 6 QBSD02AA", nullptr,
        "", withoutCoreModules},
    {"processor into a group with room for one more MSDL card", "large-older", 14,
        [](auto &user, auto &answers) {
            answers.expect(u"Group #2 has only one module"_s);
            user.click("chkCPU");
        },
        "SELECT GroupID, count(*) FROM AllUEM JOIN AllModules ON ModuleID = Module_ID WHERE CardID = 'QBSD02AA' "
        "GROUP BY GroupID",
        "0|1; 1|3; 2|2", nullptr, "0 0 0 QBCNT100", "", withMoreMsdlCards,
        "MSDL card 'QBSD02AA' with DNUM#7 in Group 2 can not be inserted"},
    {"processor on from a group that has fewer slots for MSDL cards without it", "large-older", 14, moveProcessorTwice,
        "SELECT GroupID, count(*) FROM AllUEM JOIN AllModules ON ModuleID = Module_ID WHERE CardID = 'QBSD02AA' "
        "GROUP BY GroupID",
        "0|1; 1|3; 2|2", nullptr, "0 0 0 QBCNT100", "", withMoreMsdlCards,
        "MSDL card 'QBSD02AA' with DNUM#7 in Group 2 can not be inserted"},
    {"processor into a group with only its odd module", "large-older", 14,
        [](auto &user, auto &answers) {
            // Gives the middle of the question: the full list of cards that stay, between the end
            // of one sentence and the beginning of the next.
            answers.expect(u"stay where they are:\r\rModule #100, slot 15: QBCO01AA\rModule #100, slot 16: QBSU01AA\r"
                           "Module #100, slot 18: QBCD01AA\r\rDo you"_s);
            user.click("chkCPU");
        },
        "SELECT Module_ID, Slot_No FROM AllUEM WHERE CardID = 'QBCO01AA'", "9|15; 13|15", nullptr, "0 0 0 QBCNT100", "",
        withoutEvenModule},

    {"gateway card", "large-later", 2, [](auto &user, auto &) { user.enterCard("grdSlotsQNExpsion", "1", "TYPED"); },
        "SELECT Module_ID FROM AllUEMQN WHERE CardID = 'TYPED'", "3", "0 01 0 QBMG0100 1 TYPED"},
    {"card of the second call server", "large-later", 1,
        [](auto &user, auto &) { user.enterCard("grdSlotsQNExpder", "1", "TYPED"); },
        "SELECT Module_ID FROM AllUEMQN WHERE CardID = 'TYPED'", "2", "0 00 1 QBCS0100 1 TYPED"},
    {"expander removed", "large-later", 3, [](auto &user, auto &) { user.click("chkExpderExist"); },
        "SELECT count(*) FROM AllUEMQN WHERE Module_ID = 6", "0", nullptr, "0 02 1 QBMG0110"},
    {"expander added", "large-later", 2,
        [](auto &user, auto &) {
            // The statements took expander 4 out, so this click adds one. It is saved as module 24
            // with the slots 7 to 10, of which three are unequipped and the last gets the typed
            // card.
            user.click("chkExpderExist");
            user.enterCard("grdSlotsQNExpder", "10", "TYPED");
        },
        "SELECT ModuleID, Col, Tier, Module_No, Type, ShelfNo, SuperLoop, VXCT_No, IsDedicated, MUSCON, "
        "group_concat(Slot_No || CardID) FROM AllModulesQN, AllUEMQN WHERE ModuleID = 24 AND Module_ID = 24",
        "24|1|1|1|7|0|4|011|1|0|7UNEQUIPPED,8UNEQUIPPED,9UNEQUIPPED,10TYPED", "0 01 1 QBMG0110 10 TYPED", nullptr,
        "DELETE FROM AllModulesQN WHERE ModuleID = 4; DELETE FROM AllUEMQN WHERE Module_ID = 4"},
    {"call server duplicated", "large-later", 1, [](auto &user, auto &) { user.click("chkExpderExist"); },
        "SELECT Slot_No, CardID FROM AllUEMQN WHERE Module_ID = 24", "0|QBCP01AA; 1|UNEQUIPPED; 2|UNEQUIPPED",
        "0 00 1 QBCS0100 Main 0 0 0", nullptr,
        "DELETE FROM AllModulesQN WHERE ModuleID = 2; DELETE FROM AllUEMQN WHERE Module_ID = 2"},
    {"dedicated resources", "large-later", 8,
        [](auto &user, auto &) {
            // Turns the S in the order line into a D. The survey keeps the four numbers typed
            // below, but the order line has 11, 22 and 44 without the 33.
            user.click("chkMGDedicated");
            user.typeOver("txtMGConfPorts", "11");
            user.typeOver("txtMGRANCON", "22");
            user.typeOver("txtMGTDMused", "33");
            user.typeOver("txtMGDSPAvail", "44");
        },
        "SELECT IsDedicated, ConferencePorts, RANCON, TDMConfigured, DSPAvailable FROM AllModulesQN WHERE ModuleID = "
        "14",
        "1|11|22|33|44", "0 06 0 QBMC0100 Main D 11 22 44", "0 06 0 QBMC0100 Main S"},
    {"music connections", "large-later", 2, [](auto &user, auto &) { user.typeOver("txtMGMUSCON", "5"); },
        "SELECT MUSCONPort FROM AllUEMQN WHERE SlotID = 15", "5", "0 01 0 QBMG0100 Main D 32 21", nullptr,
        "UPDATE AllModulesQN SET MUSCON = 1 WHERE MUSCON; UPDATE AllUEMQN SET MUSCONPort = 0"},
    {"location name", "large-later", 2, [](auto &user, auto &) { user.typeOver("txtModuleDescriptionQN_0", "Hall 2"); },
        "SELECT ModuleID FROM AllModulesQN WHERE Description = 'Hall 2'", "3"},
    {"address", "large-later", 1,
        [](auto &user, auto &answers) {
            // An address with three parts is refused and asked for again, so one double click
            // needs two answers.
            answers.expect(u"Enter IP address for module #1"_s, u"1.2.3"_s);
            answers.expect(u"Enter IP address for module #1"_s, u"1.2.3.4"_s);
            user.doubleClick("lbIPAddressQNtxt_1");
        },
        "SELECT IPAddress FROM AllModulesQN WHERE Type = 4", "10.10.1.1; 1.2.3.4"},

    {"small: chosen card", "small-later", 2,
        [](auto &user, auto &) {
            user.clickSlot("grdSlotsQNExpsion", "3");
            user.choose("cboCardOption_0", "QBPA01AA");
        },
        "SELECT CardID FROM AllUEMQN WHERE SlotID = 5", "QBPA01AA", "0 1 0 QBMG0200 3 QBPA01AA",
        "0 1 0 QBMG0200 3 PRI"},
    {"small: controller removed", "small-later", 2,
        [](auto &user, auto &) { user.enterCard("grdSlotsQNExpsion", "0", "UNEQUIPPED"); },
        "SELECT CardID FROM AllUEMQN WHERE SlotID = 2", "UNEQUIPPED"}, // and the slots behind it are still ordered
    {"small: expander removed", "small-later", 3, [](auto &user, auto &) { user.click("chkExpderExist"); },
        "SELECT ModuleID FROM AllModulesQN WHERE Type = 7", "3; 7", nullptr, "0 2 1 QBMG0210"},
    {"small: expander added", "small-later", 4,
        [](auto &user, auto &) {
            // Here the new expander gets the number 7 that the statements freed, unlike in the
            // large sample, where it becomes 24.
            user.click("chkExpderExist");
            user.enterCard("grdSlotsQNExpder", "7", "TYPED");
        },
        "SELECT ModuleID, Module_No, ShelfNo, SlotID FROM AllModulesQN, AllUEMQN WHERE ModuleID = Module_ID AND "
        "CardID = 'TYPED'",
        "7|3|1|25", "0 3 1 QBMG0110 7 TYPED", nullptr,
        "DELETE FROM AllModulesQN WHERE ModuleID = 7; DELETE FROM AllUEMQN WHERE Module_ID = 7"},
};

/// With single blanks.
QStringList equipmentOrdered(const OutputSource &source)
{
    const QString path = workFile(u"order.txt"_s);
    TextWriter stream(path);
    writeEquipmentSections(stream, source);
    // Closed before reading, so that the reader finds the complete text in the file.
    stream.close();
    QStringList lines;
    // Runs of blanks shrink to one, so the table can give the beginning of a line without regard
    // to column widths.
    for (LineReader reader(path); !reader.atEnd();)
        lines.append(reader.readLine().simplified());
    return lines;
}

// A short beginning covers many lines: "0 0 3 QBIPE100" stands for each line of that module.
bool hasLine(const QStringList &lines, const char *beginning)
{
    return std::ranges::any_of(
        lines, [&](const QString &line) { return line.startsWith(QLatin1StringView(beginning)); });
}

/// As the repackaging window is a host, but with every field open.
void host(clsLayout &layout, Program &program)
{
    pointAtSurvey(layout, program.paths);
    layout.bEditAll = true;
    layout.MUSCON_used = 5;
    layout.MGXpecEngCode = program.codes.MGXpecEngCode;
    layout.MGExpanderEngCode = program.codes.MGExpanderEngCode;
    // Connected without a receiver object, so the function runs directly within the signal and the
    // move is done when the click returns. It holds references to program and layout, which must
    // both be alive whenever the signal is sent.
    QObject::connect(&layout, &clsLayout::SwitchCPU,
        [&](int chosenA, int chosenB, int targetA, int targetB, int fromA, int fromB, int toA, int toB) {
            moveProcessor(program, layout, {{chosenA, chosenB}, {targetA, targetB}, {fromA, fromB}, {toA, toB}});
        });
}

}

/// Each kind of edit, from the window to the order file.
class TestEdits : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { registerLayoutLibrary(); }
    // Qt Test calls this after each entry, a failed one too, so that objects waiting for deletion
    // don't reach into the next.
    void cleanup() { deletePending(); }
    void isUndoneOrReachesOrder_data();
    void isUndoneOrReachesOrder();
};

// Passes just the index, so a new entry in the table becomes a test without a change here.
void TestEdits::isUndoneOrReachesOrder_data()
{
    QTest::addColumn<int>("index");
    for (int i = 0; i < std::ssize(Edits); ++i)
        QTest::newRow(Edits[i].name) << i;
}

void TestEdits::isUndoneOrReachesOrder()
{
    QFETCH(int, index);
    const Edit &edit = Edits[index];
    OpenedSample sample(QString::fromLatin1(edit.capture), edit.site);
    Answers answers;
    // Has to be queued before the survey is built, since the builder shows its notice on the way.
    if (edit.notice)
        answers.expect(QString::fromLatin1(edit.notice));
    QVERIFY(createSiteSurvey(sample.program));
    const ComponentPtr<clsLayout> layout(new clsLayout);
    host(*layout, sample.program);
    const QString file = layout->DBFileName();
    // Comes before the file and the order are recorded, so these statements don't count as changes
    // made by the edit.
    Database(file, layout->DBPassword).runScript(QString::fromLatin1(edit.before));
    const QByteArray fileBefore = readWholeFile(file);
    const QStringList orderBefore = equipmentOrdered(sample.repackaging.source);

    layout->Show();
    LayoutWindow user(layout->UserInterfacehWnd());
    user.turnTo(edit.page);
    const QStringList pageBefore = user.everything();
    edit.make(user, answers);
    // The exact match also says that Save as and Open are not offered while there are unsaved
    // edits.
    QCOMPARE(user.commands(), EditCommands);
    QVERIFY(user.everything() != pageBefore);

    user.click("cmdRollBack");
    QCOMPARE(user.commands(), FileCommands);
    QCOMPARE(user.everything(), pageBefore);

    // The same edit again, from the state the undo left. Up to the save the file must not differ
    // in a single byte.
    edit.make(user, answers);
    QVERIFY(readWholeFile(file) == fileBefore);
    user.click("cmdSaveAll");
    QCOMPARE(user.commands(), FileCommands);
    QCOMPARE(surveyRows(file, QString::fromLatin1(edit.query)).join(u"; "_s), QLatin1StringView(edit.rows));

    const QStringList order = equipmentOrdered(sample.repackaging.source);
    // Also looks at the earlier order, as a line that was there already would prove nothing.
    if (edit.newInOrder)
        QVERIFY(hasLine(order, edit.newInOrder) && !hasLine(orderBefore, edit.newInOrder));
    if (edit.goneFromOrder)
        QVERIFY(!hasLine(order, edit.goneFromOrder) && hasLine(orderBefore, edit.goneFromOrder));
    if (!edit.newInOrder && !edit.goneFromOrder)
        QCOMPARE(order, orderBefore);
}

QTEST_MAIN(TestEdits)
#include "testedits.moc"
