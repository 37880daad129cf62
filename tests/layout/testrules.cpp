/*
 * Checks the rules behind the layout window: which typed values are taken, what an edit changes
 * besides its own field, and what a save refuses or asks about. The tests work a SampleLayout
 * through its controls, and some call the rule functions directly on an opened survey. Expected
 * message boxes and input boxes are queued with expect() before the action that opens them.
 * Comparing commands() with FileCommands or EditCommands tells whether unsaved edits exist. For
 * processor moves a test plays the host by connecting to SwitchCPU and writing slots in the
 * handler.
 */
#include "app/sitesurvey/sitesurvey.h"
#include "BFLAYOUT/rules/moduleedits.h"
#include "BFLAYOUT/rules/savechecks.h"
#include "tests/layout/layoutwindow.h"

#include <QSignalSpy>

using namespace Qt::StringLiterals;

namespace {

/// Notes what each input box offers.
class WatchedInputs : public Answers {
public:
    // Notes the offered text before passing the box on, so the list holds the texts in the order
    // in which the boxes appeared.
    QString input(const Input &input) override
    {
        offered.append(input.text);
        return Answers::input(input);
    }

    // Queues answers for rounds of four segments. The remainder starts again at segment 0, so
    // eight texts serve two rounds. A null string cancels a box, while an empty one is a typed
    // blank.
    void expectSuperloops(const QStringList &typed)
    {
        for (int i = 0; i < typed.size(); ++i)
            expect(u"Enter SuperLoops for Segment %1 of Module #1"_s.arg(i % 4), typed[i]);
    }

    QStringList offered;
};

// Gives one line for each group, which shows whether network type and code have moved together
// with the processor.
constexpr auto Groups = "SELECT NetType, EngCode, HasCPU FROM AllGroups";

}

/// What the edits take and refuse, and the checks before a save.
class TestRules : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void knowsSuperloopsAndAddresses();
    void asksOnlyWhereAllMayBeEdited();
    void asksAgainUntilValid();
    void asksForSuperloops();
    void movesProcessor();
    void movesProcessorOnlyWhenBoxChanges();
    void takesBackMoveThatHostCannotFinish();
    void keepsCardsOfMovedModules();
    void removesOnlyTheExpanderShown();
    void spreadsMusic_data();
    void spreadsMusic();
    void musicMayStayAsLoaded();
    void readsTypedCounts();
    void placesExpander();
    void checksCoordinates_data();
    void checksCoordinates();
    void checksWiredFor();
    void checksMusic();
    void savesSmallLaterSurvey();
};

// A superloop is a multiple of 4 from 0 to 256; blanks around it and even "4.5" are accepted. 2 is
// no multiple, 257 and 260 are too large, and 1e999 does not fit a number at all.
void TestRules::knowsSuperloopsAndAddresses()
{
    for (const QString &text : {u"0"_s, u"256"_s, u" 004 "_s, u"4.5"_s})
        QVERIFY2(IsValidSuperloop(text), qPrintable(text));
    for (const QString &text : {u""_s, u"2"_s, u"257"_s, u"260"_s, u"-4"_s, u"4x"_s, u"1e999"_s})
        QVERIFY2(!IsValidSuperloop(text), qPrintable(text));
    // An address needs four parts of one to three digits, and their size is not checked, so 999
    // passes. The case with the line break matters because a pattern ending in "$" would let it
    // through.
    for (const QString &text : {u"10.1.2.3"_s, u"999.999.999.099"_s})
        QVERIFY2(IsValidIPAddress(text), qPrintable(text));
    for (const QString &text : {u"1.2.3"_s, u"1..2.3"_s, u"1234.1.1.1"_s, u".1.2.3"_s, u"1.2.3.4."_s, u"1.2.3.4\n"_s})
        QVERIFY2(!IsValidIPAddress(text), qPrintable(text));
}

// Without bEditAll a double click on these labels must open no input box, in either family. No
// answer is queued here.
void TestRules::asksOnlyWhereAllMayBeEdited()
{
    SampleLayout sample("large-older");
    sample.show();
    for (const char *label : {"lbConnectedAstxt", "lbLocationtxt", "lbSUPLvalue"})
        sample.doubleClick(label);
    SampleLayout::makeFile(sample.layout->DBFileNameDflt, "large-later");
    sample.show();
    sample.doubleClick("lbIPAddressQNtxt_0");
    QCOMPARE(sample.commands(), FileCommands);
}

void TestRules::asksAgainUntilValid()
{
    SampleLayout sample("large-older");
    // Declared after the sample, this object receives the input boxes that follow.
    WatchedInputs inputs;
    sample.layout->bEditAll = true;
    sample.show();
    // A refused answer is offered again in the next box: 1 is the loaded value, then come 7 and
    // abc. The null string cancels and ends the asking without an edit.
    for (const QString &typed : {u"7"_s, u"abc"_s, QString()})
        inputs.expect(u"Enter Type of connection to Module #1\r\rCopper = 1\rCarrier = 2\rFiber = 3"_s, typed);
    sample.doubleClick("lbConnectedAstxt");
    inputs.expect(u"Enter Location Name for module #1"_s, QString());
    sample.click("lbLocationtxt");
    QCOMPARE(inputs.offered.join(u'|'), u"1|7|abc|ROOM 1 "_s);
    QCOMPARE(sample.commands(), FileCommands);
}

// The four segments are asked one after another and taken or dropped as a whole. "099" is no valid
// superloop, so its box is offered empty like the blank one.
void TestRules::asksForSuperloops()
{
    SampleLayout sample(
        "large-older", "UPDATE AllModules SET SEG1 = '   ', SEG2 = '099', SEG3 = '012' WHERE ModuleID = 0");
    WatchedInputs inputs;
    sample.layout->bEditAll = true;
    sample.show();
    // The second box is cancelled. The other three are still asked, but the round as a whole
    // changes nothing.
    inputs.expectSuperloops({u"4"_s, {}, u"8"_s, u"8"_s});
    sample.doubleClick("lbSUPLvalue");
    QCOMPARE(sample.commands(), FileCommands);

    // The 6 is no multiple of 4, so a second round follows that offers what was typed in the
    // first. The same superloop may serve two segments, as 60 does here.
    inputs.expectSuperloops({u"60"_s, u"6"_s, u"8"_s, u"64"_s, u"60"_s, u"60"_s, u"8"_s, u"64"_s});
    sample.doubleClick("lbSUPLvalue");
    QCOMPARE(inputs.offered.join(u'|'), u"004|||012|004|||012|60|6|8|64"_s);
    QCOMPARE(sample.text("lbSUPLvalue"), u"060 060 008 064"_s);
    sample.click("cmdSaveAll");
    QCOMPARE(sample.saved("SELECT * FROM AllSLoops WHERE SUPL_NO IN ('004', '008', '060', '064')"),
        u"004|1; 008|1; 060|1; 064|0"_s);

    // A segment may have none, but not all of them.
    const QString superloops = sample.saved("SELECT count(*) FROM AllSLoops");
    inputs.expectSuperloops({u""_s, u""_s, u""_s, u""_s});
    sample.doubleClick("lbSUPLvalue");
    QCOMPARE(sample.commands(), FileCommands);
    // Two blank segments stay visible as gaps: "008", nine blanks, "060", which is two fields of
    // three blanks and three separators.
    inputs.expectSuperloops({u"8"_s, u""_s, u""_s, u"60"_s});
    sample.doubleClick("lbSUPLvalue");
    QCOMPARE(sample.text("lbSUPLvalue"), u"008         060"_s);
    sample.click("cmdSaveAll");
    QCOMPARE(sample.saved("SELECT count(*) FROM AllSLoops"), superloops);
}

// Moves the processor from group 0 to group 2 and back again. The handler stands in for the host
// and clears the slots of the modules concerned.
void TestRules::movesProcessor()
{
    SampleLayout sample("large-older", ProcessorInGroup0);
    QSignalSpy moves(sample.layout.get(), &clsLayout::SwitchCPU);
    connect(sample.layout.get(), &clsLayout::SwitchCPU, this, [&](int chosenA, int chosenB, int targetA, int targetB) {
        clearMovedModules(*sample.layout, {.chosenModules = {chosenA, chosenB}, .targetModules = {targetA, targetB}});
    });
    sample.show();
    sample.turnTo(16);
    sample.answers.expect(u"Group #2 has only one module"_s);
    sample.click("chkCPU");
    // The first pair is the group that gives the processor and the second the one that gets it.
    // Group 2 has just module 15, so its second place is -1. takeFirst() also empties the spy for
    // the next move.
    QCOMPARE(moves.takeFirst().first(8), QVariantList({11, 12, 15, -1, 0, 1, 4, 5}));
    QCOMPARE(sample.status(), u"CPU set in Group #2"_s);
    sample.click("cmdSaveAll");
    // Type and code travel with the processor: group 2 now has 2 and CNET, while group 0 is back
    // to 3 and QBNET100.
    QCOMPARE(sample.saved(Groups), u"3|QBNET100|0; 3|QBNET100|0; 2|CNET|1"_s);

    // Out of a group, it goes to the first that has none.
    sample.find("chkCPU")->setFocus();
    sample.key(Qt::Key_Return);
    // The pairs are the same as before with giver and taker exchanged.
    QCOMPARE(moves.takeFirst().first(8), QVariantList({15, -1, 11, 12, 4, 5, 0, 1}));
    QCOMPARE(sample.status(), u"CPU set in Group #0"_s);
    sample.answers.expect(u"Group #2 has only one module"_s);
    sample.key(Qt::Key_Space);
    QCOMPARE(sample.status(), u"CPU set in Group #2"_s);
}

// The right button must not switch a box, neither on a group with the processor nor on one
// without.
void TestRules::movesProcessorOnlyWhenBoxChanges()
{
    SampleLayout sample("large-older", ProcessorInGroup0);
    QSignalSpy moves(sample.layout.get(), &clsLayout::SwitchCPU);
    sample.show();
    sample.click("chkBlock_0", Qt::RightButton);
    for (const int page : {12, 14}) {
        sample.turnTo(page);
        sample.click("chkCPU", Qt::RightButton);
    }
    QCOMPARE(sample.commands(), FileCommands);

    // No group holds a processor that could be taken.
    SampleLayout::makeFile(sample.layout->DBFileNameDflt, "large-older", "UPDATE AllGroups SET HasCPU = 0");
    sample.show();
    sample.turnTo(12);
    sample.click("chkCPU");
    QCOMPARE(sample.text("chkCPU"), u"[ ] Contains CPU"_s);
    QCOMPARE(sample.commands(), FileCommands);
    QVERIFY(moves.isEmpty());
}

// The handler writes to the survey and then fails. The whole move has to be undone, including what
// the host has already written, but not the edit made before it.
void TestRules::takesBackMoveThatHostCannotFinish()
{
    SampleLayout sample("large-older", ProcessorInGroup0);
    clsLayout &layout = *sample.layout;
    connect(&layout, &clsLayout::SwitchCPU, this, [&] {
        // Written before the error is thrown, so that there is half-finished work to take back.
        layout.UpdateRecord(
            layout.DBFileName(), u"AllUEM"_s, recordItems({{"CardID", u"HALF"_s}}), u"Module_ID = 13"_s);
        throw Error::own(1, u"No slots"_s);
    });
    sample.show();
    sample.turnTo(14);
    // An unsaved edit from before the move, in the same module that the handler overwrites. It
    // must still be there after the undo.
    sample.enterCard("grdSlots", "2", "KEPT");
    const QStringList before = sample.everything();
    sample.answers.expect(u"Error occured. Changed can not be recorded\rNo slots"_s);
    sample.click("chkCPU");
    QCOMPARE(sample.everything(), before);
    sample.click("cmdSaveAll");
    QCOMPARE(sample.saved("SELECT CardID FROM AllUEM WHERE CardID IN ('HALF', 'KEPT')"), u"KEPT"_s);
    QCOMPARE(sample.saved(Groups), u"2|CNET|1; 3|QBNET100|0; 3|QBNET100|0"_s);
}

/// The host only knows a card X in slot 5 of a module that holds no processor, and in slot 0 of one that does.
void TestRules::keepsCardsOfMovedModules()
{
    // Sets up three cases: Y replaced the surveyed X in slot 5, ADDED fills a slot that was
    // unequipped, and IN THE WAY occupies slot 0, where X will go. The joined text is a temporary
    // that ends with this statement, so the constructor may not keep its pointer.
    SampleLayout sample("large-older",
        (QByteArray(ProcessorInGroup0)
            + "UPDATE AllUEM SET CardID = 'UNEQUIPPED', CardIDInit = 'UNEQUIPPED' WHERE Module_ID BETWEEN 11 AND 15;"
              "UPDATE AllUEM SET CardID = 'Y', CardIDInit = 'X' WHERE Module_ID = 13 AND Slot_No = 5;"
              "UPDATE AllUEM SET CardID = 'ADDED', DaughterBoard = 'BOARD' WHERE Module_ID = 14 AND Slot_No = 8;"
              "UPDATE AllUEM SET CardID = 'IN THE WAY' WHERE Module_ID = 13 AND Slot_No = 0;")
            .constData());
    clsLayout &layout = *sample.layout;
    // Clears the daughter board together with both card columns, so a board seen afterwards was
    // brought back by the layout.
    const auto write = [&layout](const QString &card, const QString &condition) {
        layout.UpdateRecord(layout.DBFileName(), u"AllUEM"_s,
            recordItems({{"CardID", card}, {"CardIDInit", card}, {"DaughterBoard", QString()}}), condition);
    };
    // Plays the host: it reserves all slots of the five modules and places X in slot 0 only if
    // module 13 gets the processor. A handler may take fewer arguments than the signal has.
    connect(&layout, &clsLayout::SwitchCPU, this, [&](int, int, int targetA) {
        write(u"RESERVED"_s, u"Module_ID BETWEEN 11 AND 15"_s);
        if (targetA == 13)
            write(u"X"_s, u"Module_ID = 13 AND Slot_No = 0"_s);
    });
    // Leaves out reserved and unequipped slots, so what remains are the cards carried through the
    // move.
    constexpr auto Cards = "SELECT Module_ID, Slot_No, CardID, CardIDInit, DaughterBoard FROM AllUEM "
                           "WHERE Module_ID BETWEEN 11 AND 15 AND CardID NOT IN ('RESERVED', 'UNEQUIPPED')";
    sample.show();
    sample.turnTo(14);
    // Module #104 is module 13, shown on page 14. Y follows X from slot 5 to slot 0, so the card
    // there has no place left and the user is asked first.
    const QString question = u"These cards lose their slots to others:\r\rModule #104, slot 0: IN THE WAY\r\r"_s;
    sample.answers.expect(question, Answer::Cancel);
    sample.click("chkCPU");
    QCOMPARE(sample.commands(), FileCommands);
    QCOMPARE(sample.text("chkCPU"), u"[ ] Contains CPU"_s);

    sample.answers.expect(question);
    sample.click("chkCPU");
    sample.click("cmdSaveAll");
    // Y stands in slot 0 with X as its initial card. ADDED kept its slot, its initial state and
    // its board, although the handler had overwritten all three.
    QCOMPARE(sample.saved(Cards), u"13|0|Y|X|; 14|8|ADDED|UNEQUIPPED|BOARD"_s);

    // Now it knows none.
    sample.turnTo(16);
    sample.click("chkCPU");
    sample.click("cmdSaveAll");
    // The processor has left module 13, so the host places no X and Y returns to slot 5, where it
    // was before the first move.
    QCOMPARE(sample.saved(Cards), u"13|5|Y|X|; 14|8|ADDED|UNEQUIPPED|BOARD"_s);
}

// Page 3 shows modules 5 and 6, and only the expander 6 may vanish, both from the modules and from
// the slots. Descriptions typed afterwards must reach module 5 and, on page 1, module 2, cut to 20
// characters.
void TestRules::removesOnlyTheExpanderShown()
{
    SampleLayout sample("large-later");
    sample.show();
    sample.turnTo(3);
    sample.click("chkExpderExist");
    sample.typeOver("txtModuleDescriptionQN_0", "Alone");
    sample.turnTo(1);
    sample.typeOver("txtModuleDescriptionQN_1", "More than twenty letters");
    sample.click("cmdSaveAll");
    QCOMPARE(sample.saved("SELECT ModuleID, Description FROM AllModulesQN WHERE ModuleID < 8"),
        u"1|; 2|More than twenty let; 3|; 4|; 5|Alone; 7|"_s);
    QCOMPARE(sample.saved("SELECT DISTINCT Module_ID FROM AllUEMQN WHERE Module_ID < 8"), u"1; 2; 3; 4; 5; 7"_s);
}

void TestRules::spreadsMusic_data()
{
    // The gateway has the slots 7 to 11, its expander 12 to 15.
    QTest::addColumn<QByteArray>("carrying");
    QTest::addColumn<int>("connections");
    QTest::addColumn<QString>("ports");
    // Each card gets an equal share, and the first ones get one more until the rest is used up: 7
    // over three cards is 3, 2, 2, and 5 is 2, 2, 1. With fewer connections than cards the last
    // get 0.
    QTest::newRow("rest to the first") << "8, 9, 15"_ba << 7 << "3; 2; 2";
    QTest::newRow("fewer than cards") << "8, 9, 15"_ba << 2 << "1; 1; 0";
    QTest::newRow("gateway first") << "11, 12, 15"_ba << 5 << "2; 2; 1";
    QTest::newRow("expander only") << "12, 15"_ba << 5 << "3; 2";
    // No slot has the ID 0, so no card carries music and no ports are expected.
    QTest::newRow("no such card") << "0"_ba << 4 << "";
}

void TestRules::spreadsMusic()
{
    QFETCH(QByteArray, carrying);
    QFETCH(int, connections);
    // The IN comparison yields 1 or 0 and so marks the carrying cards, while the ports themselves
    // start at 0.
    const QByteArray statement = "UPDATE AllUEMQN SET MUSCONPort = 0, MUSCONPortInit = SlotID IN (" + carrying + ")";
    SampleLayout sample("large-later", statement.constData());
    // Makes the system's total equal to the typed number, since the check on saving compares the
    // two.
    sample.layout->MUSCON_used = connections;
    sample.show();
    sample.turnTo(2);
    // The value is spread anew with each change of the text, so the warning comes once for the 0
    // and again for the digit typed behind it.
    if (carrying == "0")
        sample.answers.expect(u"None of the remaining cards in the Media Gateway supports MUS CON ports\rYou may"_s);
    sample.typeOver("txtMGMUSCON", "0");
    if (carrying == "0")
        sample.answers.expect(u"None of the remaining cards"_s);
    sample.type(QByteArray::number(connections).constData());
    QCOMPARE(sample.status(), u"Value split across cards in module"_s);
    sample.click("cmdSaveAll");
    // The count is stored with the gateway, module 3, and with its expander, module 4.
    QCOMPARE(sample.saved("SELECT MUSCON FROM AllModulesQN WHERE ModuleID IN (3, 4)"), u"%1; %1"_s.arg(connections));
    QTEST(sample.saved("SELECT MUSCONPort FROM AllUEMQN WHERE MUSCONPort OR MUSCONPortInit"), "ports");
}

/// The host counts five connections in use, but the gateway that has two of them was down.
void TestRules::musicMayStayAsLoaded()
{
    SampleLayout sample("large-later");
    // Keeps the old total and sets one that does not match the survey. As long as no music count
    // is edited, the save must pass without a question.
    const int loaded = std::exchange(sample.layout->MUSCON_used, 9);
    sample.show();
    sample.turnTo(2);
    sample.typeOver("txtModuleDescriptionQN_0", "North");
    sample.click("cmdSaveAll");
    QCOMPARE(sample.commands(), FileCommands);

    // Once the count is edited the check applies, and it asks for the total that was loaded, not
    // for the 9. The refused save leaves the edit pending.
    sample.typeOver("txtMGMUSCON", "0");
    sample.answers.expect(u"Music connection on the system = "_s + QString::number(loaded));
    sample.click("cmdSaveAll");
    QCOMPARE(sample.commands(), EditCommands);
}

// DedicatedUpdatable is set for module 3 so that the counts on page 2 can be edited.
void TestRules::readsTypedCounts()
{
    SampleLayout sample("large-later", "UPDATE AllModulesQN SET DedicatedUpdatable = 1 WHERE ModuleID = 3");
    sample.show();
    sample.turnTo(2);
    const QString warning = u"Warning: Value must be numeric"_s;
    sample.typeOver("txtMGRANCON", "12x");
    QCOMPARE(sample.status(), warning);
    sample.typeOver("txtMGConfPorts", "32767");
    QCOMPARE(sample.status(), QString());
    // The last digit is refused: 4000 fits, but 40000 is above 32767, the largest count taken, so
    // 4000 remains.
    sample.typeOver("txtMGDSPAvail", "40000");
    QCOMPARE(sample.status(), warning);
    sample.typeOver("txtMGMUSCON", "x");
    QCOMPARE(sample.status(), warning + u" - Value split across cards in module"_s);
    // Leaving the box puts the accepted value in place of the typed text: "12x" becomes 12 and "x"
    // becomes 0.
    sample.key(Qt::Key_Tab);
    QCOMPARE(sample.texts({"txtMGRANCON", "txtMGConfPorts", "txtMGDSPAvail", "txtMGMUSCON"}), u"12, 32767, 4000, 0"_s);

    // Where the cards decide, nothing can be changed but music connections that are there.
    sample.turnTo(3);
    QVERIFY(!sample.find("chkMGDedicated")->isEnabled());
    QVERIFY(!sample.find("txtMGRANCON")->isEnabled() && !sample.find("txtMGMUSCON")->isEnabled());
}

// The expander shares the number of its gateway, so the message names Module#1 twice: on tier 2
// and on tier 0, with tier 1 free between them. After the confirmation only the expander, module
// 4, is marked as placed.
void TestRules::placesExpander()
{
    SampleLayout sample("large-later");
    sample.show();
    sample.turnTo(2);
    sample.find("fraCoordinates_1")->show(); // no page of this family shows the lists by itself
    sample.choose("cboTierQN_1", "2");
    sample.answers.expect(u"Module#1\t Row=0 Col=1 Tier=2\rModule#1\t Row=0 Col=1 Tier=0"_s);
    sample.click("cmdSaveAll");
    QCOMPARE(sample.saved("SELECT ModuleID, Row, Col, Tier FROM AllModulesQN WHERE CoordinatesStatus"), u"4|0|1|2"_s);
}

// An empty message means that the places pass. The others start either with a refusal or with a
// request to review, which checksCoordinates() uses to tell them apart.
void TestRules::checksCoordinates_data()
{
    QTest::addColumn<bool>("later");
    QTest::addColumn<QByteArray>("places"); // number, row, column, tier
    QTest::addColumn<QString>("message");
    const QString review = u"Please review the following information and \rconfirm to save changes\r\r\r"_s;
    QTest::newRow("stacks from the floor") << false << "(1, 0, 0, 0), (2, 0, 0, 1), (3, 1, 0, 0)"_ba
                                           << "";
    QTest::newRow("one place twice")
        << false << "(7, 0, 1, 0), (8, 0, 2, 3), (2, 0, 1, 0)"_ba
        << "Coordinates can not be duplicated, please change values \raccordingly before "
           "saving changes\r\rModule#7\t Row=0 Col=1 Tier=0\rModule#2\t Row=0 Col=1 Tier=0";
    // The places are given out of order on purpose. Sorted by tier they are 0, 1 and 3, so tier 2
    // alone is free and the singular wording is due.
    QTest::newRow("one free tier") << false << "(3, 0, 0, 3), (1, 0, 0, 0), (2, 0, 0, 1)"_ba
                                   << review
            + u"Module#3\t Row=0 Col=0 Tier=3\rModule#2\t Row=0 Col=0 Tier=1\r\rcan not be stacked unless a module not "
              "represented\rby Zarvello exists between these positions"_s;
    // Tiers 1 and 2 are free between 0 and 3, which calls for the plural wording.
    QTest::newRow("two free tiers") << false << "(1, 0, 0, 0), (2, 0, 0, 3)"_ba
                                    << review
            + u"Module#2\t Row=0 Col=0 Tier=3\rModule#1\t Row=0 Col=0 Tier=0\r\rcan not be stacked unless modules not "
              "represented\rby Zarvello exist between these positions"_s;
    // Here the lowest module must stand on the floor as well. Tier 2 has nothing at 0 below it, 4
    // over 2 leaves one tier free, and 7 over 4 leaves two, so all three wordings appear in one
    // message.
    QTest::newRow("later family, in the air") << true << "(1, 0, 0, 2), (2, 0, 0, 4), (3, 0, 0, 7)"_ba
                                              << review
            + u"Module#1\t Row=0 Col=0 Tier=2\rcan not be stacked unless a module not represented by Zarvello exist at "
              "Tier = 0\r\rModule#2\t Row=0 Col=0 Tier=4\rModule#1\t Row=0 Col=0 Tier=2\rcan not be stacked unless a "
              "module not represented by Zarvello exists between these positions\r\rModule#3\t Row=0 Col=0 Tier=7\r"
              "Module#2\t Row=0 Col=0 Tier=4\rcan not be stacked unless modules not represented by Zarvello exist "
              "between these positions"_s;
}

void TestRules::checksCoordinates()
{
    QFETCH(bool, later);
    QFETCH(QByteArray, places);
    QFETCH(QString, message);
    const QByteArray table = later ? "AllModulesQN" : "AllModules";
    // Replaces all modules by the listed places. A place has no ModuleID, so NULL fills that
    // column.
    const QByteArray statements = "DELETE FROM " + table + "; INSERT INTO " + table
        + " (ModuleID, Module_No, Row, Col, Tier) SELECT NULL, * FROM (VALUES " + places
        + "); UPDATE AllModulesQN SET Type = 6";
    SampleLayout sample(later ? "large-later" : "large-older", statements.constData());
    OpenSurvey survey(sample.layout->DBFileName(), sample.layout->DBPassword);
    const auto check = later ? CheckCoordinatesQN : CheckCoordinatesZ1;
    if (message.isEmpty()) {
        QVERIFY(check(survey));
        return;
    }

    // A place used twice fails the check even when the message is acknowledged. A review passes
    // when confirmed and fails when cancelled, which is why it runs a second time below.
    const bool onlyWarns = message.startsWith(u"Please review");
    sample.answers.expect(message);
    QCOMPARE(check(survey), onlyWarns);
    // Compares the complete text, because expect() also accepts just a part of a message.
    QCOMPARE(sample.answers.shown.last().text, message);
    if (onlyWarns) {
        sample.answers.expect(message, Answer::Cancel);
        QVERIFY(!check(survey));
    }
}

void TestRules::checksWiredFor()
{
    SampleLayout sample("large-older");
    clsLayout &layout = *sample.layout;
    sample.show();
    // Slot 10 held an analog placeholder, so overwriting it leaves too few and the save is refused
    // with the edit still pending.
    sample.enterCard("grdSlots", "10", "QBAL01AA");
    sample.answers.expect(u"have \r    - 2 Wired For Analog slots and \r    - 3 Wired For Digital slots\r\r(Wired"_s);
    sample.click("cmdSaveAll");
    QCOMPARE(sample.commands(), EditCommands);

    // The user allocates another one meanwhile, and the host places it.
    layout.WiredForSlots.analog = 3;
    // SlotID 2 is slot 0 of the first module. Refreshing must show the host's card there without
    // losing the unsaved one in slot 10.
    layout.UpdateRecord(layout.DBFileName(), u"AllUEM"_s, recordItems({{"CardID", u"W_F_Anal"_s}}), u"SlotID = 2"_s);
    layout.RefreshSlotsDisplay();
    QVERIFY(sample.text("grdSlots").contains(u"|0 W_F_Anal|") && sample.text("grdSlots").contains(u"|10 QBAL01AA|"));
    QCOMPARE(sample.texts({"lbWFAnalogIni", "lbWFAnalog"}), u"3 slots to fit, 2 already set"_s);

    // The third analog placeholder makes up the number wanted, so this save passes without a
    // message.
    sample.enterCard("grdSlots", "11", "W_F_Anal");
    sample.click("cmdSaveAll");
    QCOMPARE(sample.saved("SELECT Slot_No FROM AllUEM WHERE Module_ID = 0 AND CardID = 'W_F_Anal'"), u"0; 11"_s);

    // They are the ones to fit in an opened survey, too, but that can be saved as it is.
    sample.answers.expect(u"Open Site-Survey File"_s, SampleLayout::makeFile(u"other.mdb"_s, "large-older"));
    sample.click("cmdLoadNew");
    QCOMPARE(sample.texts({"lbWFAnalogIni", "lbWFAnalog"}), u"3 slots to fit, 2 already set"_s);
    sample.click("cmdSaveAll");
    QCOMPARE(sample.commands(), FileCommands);
    sample.enterCard("grdSlots", "11", "W_F_Anal");
    sample.click("cmdSaveAll");
    QCOMPARE(sample.text("lbWFAnalog"), u"3 already set"_s);

    // Without wired-for slots the check is skipped, and the same overwriting that was refused at
    // first can be saved.
    layout.HasWiredForSlots = false;
    sample.enterCard("grdSlots", "11", "QBAL01AA");
    sample.click("cmdSaveAll");
    QCOMPARE(sample.commands(), FileCommands);
    QCOMPARE(sample.text("lbWFAnalog"), u"-"_s);
}

// The system has 5 music connections and the gateway is given 6. The save is refused, the edit
// stays pending and the file keeps its 5.
void TestRules::checksMusic()
{
    SampleLayout sample("large-later");
    sample.show();
    sample.turnTo(2);
    sample.typeOver("txtMGMUSCON", "6");
    sample.answers.expect(u"Gateways\rPlease ensure the total number of Music connection on the system = 5"_s);
    sample.click("cmdSaveAll");
    QCOMPARE(sample.commands(), EditCommands);
    QCOMPARE(sample.saved("SELECT MUSCON FROM AllModulesQN WHERE ModuleID = 3"), u"5"_s);
}

// Two modules share a place and the music total does not match, yet no message is expected:
// neither check may hold up a small survey of the later family.
void TestRules::savesSmallLaterSurvey()
{
    SampleLayout sample("small-later", "UPDATE AllModulesQN SET Col = 0 WHERE Module_No = 1"); // the core's place
    sample.layout->MUSCON_used = 12;
    sample.show();
    sample.enterCard("grdSlotsQNExpsion", "0", "NEW");
    sample.click("cmdSaveAll");
    QCOMPARE(sample.saved("SELECT CardID FROM AllUEMQN WHERE SlotID = 1"), u"NEW"_s);
}

QTEST_MAIN(TestRules)
#include "testrules.moc"
