/*
 * Drives the layout window as a user does and checks what its pages show and what reaches the
 * survey file. A test builds a SampleLayout from a named capture, often with SQL statements that
 * prepare a special case, then shows it, turns to a page and sends clicks and keys. Results are
 * read as joined texts of named controls or queried from the saved file. Table-driven tests take
 * their cases from the _data slot of the same name. The older family has one slot grid on a page,
 * the later one a grid for the gateway and another for its expander.
 */
#include "BFLAYOUT/rules/layoutmatrix.h"
#include "platform/windows/grid.h"
#include "tests/layout/layoutwindow.h"
#include "tests/support/survey.h"

#include <QClipboard>
#include <QComboBox>
#include <QLineEdit>
#include <QScrollArea>
#include <QScrollBar>

using namespace Qt::StringLiterals;

namespace {

// Adds module 16 with a single slot, which becomes page 17 behind the 16 pages of the large older
// capture. The literals join into one string, so the semicolon between the two statements has to
// stay.
constexpr auto InterGroupModule =
    "INSERT INTO AllModules VALUES (16, 0, 4, 0, 107, 'IGSM01', 9, 0, 0, 99, '', '', '', '', 'InterGroup', 0);"
    "INSERT INTO AllUEM VALUES (900, 16, -2, 'Power Supply', 2, '', '', 'Power Supply', '')";

// Turns an editor into one comparable string. A list gives its entries parted by blanks with ">"
// before the current one, as in "W_F_Anal >QBAL16AA"; other widgets give "text box", and a null
// pointer gives "none".
QString entriesOf(const QWidget *editor)
{
    // qobject_cast returns null for a null pointer as well as for another class, so both cases
    // arrive at the branch below.
    const auto *list = qobject_cast<const QComboBox *>(editor);
    if (!list)
        return editor ? u"text box"_s : u"none"_s;
    QStringList entries;
    for (int i = 0; i < list->count(); ++i)
        entries.append((i == list->currentIndex() ? u">"_s : QString()) + list->itemText(i));
    return entries.join(u' ');
}

// Asks for the Active colour group by name, so the result does not depend on whether the window is
// active or the label enabled while the test runs.
QColor textColour(const QWidget *label)
{
    return label->palette().color(QPalette::Active, QPalette::WindowText);
}

}

/// What the pages show, and the card editors on them.
class TestPages : public QObject {
    Q_OBJECT

private Q_SLOTS:
    // Qt Test runs the private slots as tests in this order. A slot ending in _data is no test
    // itself but fills the table for the one named before the suffix.
    void lookingChangesNothing_data();
    void lookingChangesNothing();
    void olderPage_data();
    void olderPage();
    void laterPage_data();
    void laterPage();
    void turnsPages();
    void coloursSlots();
    void drawsMatrix();
    void keepsCoordinatesThatNoListHas();
    void offersCards_data();
    void offersCards();
    void keysAloneReachEveryGrid_data();
    void keysAloneReachEveryGrid();
    void typedCardGoesToItsOwnSlot();
    void altWritesNothing();
    void limitsOnlyWhatIsTyped();
    void refusesLettersThatTheOrderLacks();
    void pastesOnSlots();
    void numberEntersItsSlot();
    void hostMayWorkTheEditors();
};

// The second column is the number of pages the capture must have, so a page that is lost or added
// fails the test as well.
void TestPages::lookingChangesNothing_data()
{
    QTest::addColumn<QByteArray>("capture");
    QTest::addColumn<int>("pages");
    QTest::newRow("large older") << "large-older"_ba << 16;
    QTest::newRow("large later") << "large-later"_ba << 13;
    QTest::newRow("small later") << "small-later"_ba << 4;
}

// Opens and leaves the editor of the slots on each page without typing, then saves. Neither the
// command state nor the saved file may show a trace of it.
void TestPages::lookingChangesNothing()
{
    QFETCH(QByteArray, capture);
    QFETCH(int, pages);
    SampleLayout sample(capture.constData());
    sample.show();
    QCoreApplication::processEvents();
    // A scroll range that ends at 0 means that the page fits into the window without scrolling.
    QCOMPARE(sample.layout->UserInterfacehWnd()->findChild<QScrollArea *>()->verticalScrollBar()->maximum(), 0);
    int seen = 0;
    // The bound on seen ends the loop even if the window keeps turning: with 4 pages expected, a
    // fifth makes seen 5, the loop stops and the comparison below fails.
    do {
        ++seen;
        for (const Grid *grid : sample.layout->UserInterfacehWnd()->findChildren<Grid *>()) {
            // Row 0 holds the headings, so slots start at 1. Testing the visibility in the loop
            // condition skips a grid that this page hides.
            for (int row = 1; grid->isVisible() && row < grid->rowCount(); ++row) {
                sample.clickSlot(qPrintable(grid->objectName()), qPrintable(grid->text(row, 0)));
                QCOMPARE(grid->currentRow(), row);
                // A reserved slot must not open an editor; other slots must, and the editor has to
                // cover its cell exactly.
                QCOMPARE(sample.editor() != nullptr, grid->text(row, 1) != u"RESERVED");
                if (sample.editor())
                    QCOMPARE(sample.editor()->geometry(), grid->visualItemRect(grid->item(row, 1)));
                // The first Return goes from the slot into its editor. A second one, sent on even
                // rows, leaves it again, so both ways of leaving are tried.
                sample.key(Qt::Key_Return);
                if (row % 2 == 0) // the others are left by the next click
                    sample.key(Qt::Key_Return);
            }
        }
        // Walks the focus through the controls, since leaving a control could also write
        // something.
        for (int i = 0; i < 12; ++i)
            sample.key(Qt::Key_Tab);
    } while (seen <= pages && sample.turnOn());
    QCOMPARE(seen, pages);
    QCOMPARE(sample.commands(), FileCommands);

    // One edit that changes no value, so that all that the window holds goes to the file.
    const char *grid = capture == "large-older" ? "grdSlots" : "grdSlotsQNExpsion";
    // Cuts the card of slot 2 out of the grid text: from "0 A|1 B|2 C|3 D" the first section
    // leaves "C|3 D" and the second "C". The added blank makes the typed text differ, though the
    // stored value stays the same.
    const QByteArray card = sample.text(grid).section(u"|2 "_s, 1).section(u'|', 0, 0).toLatin1() + ' ';
    sample.enterCard(grid, "2", card.constData());
    sample.click("cmdSaveAll");
    QVERIFY(sample.status().startsWith(u"Last save at "));
    // Compares the saved file with an untouched copy of the same capture; an empty list means no
    // difference.
    QCOMPARE(surveyDifferences(sample.layout->DBFileName(), sampleSurvey(QString::fromLatin1(capture))), QStringList());
}

// The expected strings follow the order of the control names in olderPage(), so a control added
// there needs a new part in each row. In this capture a page is one above its ModuleID: module 0
// is on page 1, module 13 on page 14.
void TestPages::olderPage_data()
{
    QTest::addColumn<QByteArray>("statements");
    QTest::addColumn<int>("page");
    QTest::addColumn<QString>("identity"); // module, type, code, group, side, connection, location, model
    QTest::addColumn<QString>("boxes"); // processor, superloops, blocking
    // The statements column is a QByteArray, so the literal has to be converted. Qt Test itself
    // streams the two plain literals at the end as QString, which is the type of their columns.
    const auto row = [](const char *name, const char *statements, int page, const char *identity, const char *boxes) {
        QTest::newRow(name) << QByteArray(statements) << page << identity << boxes;
    };
    row("IPE", "", 3, "#3, IPE, QBIPE100, -, -, Copper, ROOM 3 , -", "-, 012 012 020 020, [ ], [ ], [ ], [ ]");
    row("remote", "", 6, "#6, IPE, QBCRW100, -, -, Carrier, REMOTE6, Wall Mounted",
        "-, 028 028 028 028, [x], [x], [x], [x]");
    // Segments keep a width of three. Blank, "12", "099" and the loaded "004" show as three
    // blanks, "012", three blanks and "004", so a number that is no superloop leaves a gap instead
    // of moving the next one up.
    row("segments keep their places",
        "UPDATE AllModules SET SEG0 = '   ', SEG1 = '12', SEG2 = '099', Type2 = 3, Type3 = 2 WHERE ModuleID = 0", 1,
        "#1, IPE, QBIPE100, -, -, Fiber, ROOM 1 , Floor Mounted", "-,     012     004, -, -, -, [x]");
    // Doubled quotes are SQL escapes, so the name stored is <b>'" and the label must show it
    // letter by letter, not as bold text. The superloop made of quotes reads as blank.
    row("quotes and markup", R"(UPDATE AllModules SET FREENAME = '<b>''"', SEG0 = '''"', Type1 = 6, Type2 = 0)", 1,
        R"(#1, Media Gateway Extention, QBIPE100, -, -, Copper, <b>'", -)", "-,     004 004 004, -, [x], [x], [x]");
    row("first core has an odd ID", "", 10, "#100, CORE, QBCOR100, -, 0, -, -, -", "[x] Contains CPU, -, -, -, -, -");
    row("network beside cores", "", 15, "#105, NETWORK, QBNET100, 1, 1, -, -, -", "-, -, -, -, -, -");
    row("network with the processor", ProcessorInGroup0, 12, "#102, CORENET, CNET, 0, 0, -, -, -",
        "[x] Contains CPU, -, -, -, -, -");
    // With ModuleID0 at -1 the group no longer names the module, so its side reads "Error" while
    // its group still reads 0.
    row("not named by its group", "UPDATE AllGroups SET ModuleID0 = -1, HasCPU = 0", 12,
        "#102, NETWORK, QBNET100, 0, Error, -, -, -", "[ ] Contains CPU, -, -, -, -, -");
    row("inter-group", InterGroupModule, 17, "#107, IGS, IGSM01, -, -, -, -, -", "-, -, -, -, -, -");
}

// QTEST compares with the column of the given name in the current row, so these names must match
// those of addColumn.
void TestPages::olderPage()
{
    QFETCH(QByteArray, statements);
    QFETCH(int, page);
    SampleLayout sample("large-older", statements.constData());
    sample.show();
    sample.turnTo(page);
    QTEST(sample.texts({"lbModuletxt", "lbTypetxt", "lbEngCodetxt", "lbGrouptxt", "lbModuleNotxt", "lbConnectedAstxt",
              "lbLocationtxt", "lbModeltxt"}),
        "identity");
    QTEST(sample.texts({"chkCPU", "lbSUPLvalue", "chkBlock_0", "chkBlock_1", "chkBlock_2", "chkBlock_3"}), "boxes");
}

// A page of this family shows a gateway and its expander together, hence two expected strings. The
// last column lists the slot numbers of both grids, parted by a slash.
void TestPages::laterPage_data()
{
    QTest::addColumn<QByteArray>("capture");
    QTest::addColumn<QByteArray>("statements");
    QTest::addColumn<int>("page");
    QTest::addColumn<QString>("gateway"); // module, type, address, survivable, second supply, dedicated, music
    QTest::addColumn<QString>("expander"); // box, module, type, address
    QTest::addColumn<QString>("slotNumbers");
    const auto row = [](const char *name, const char *capture, const char *statements, int page, const char *gateway,
                         const char *expander, const char *slots) {
        QTest::newRow(name) << QByteArray(capture) << QByteArray(statements) << page << gateway << expander << slots;
    };
    row("call server", "large-later", "", 1, "#0, Call Server, 10.10.1.1, -, -, -, -",
        "[x] Duplicate Call Server, #1, Call Server, 10.10.1.2", "0 1 2 / 0 1 2");
    row("second shelf of a superloop", "large-later", "", 3,
        "#2, Media Gateway, 10.10.4.11, No, -, [x] Dedicated MG, 0", "[x] Expander exists, #2, MG Expander, -",
        "0 1 2 3 4 / 7 8 9 10");
    row("XPEC", "large-later", "", 4, "#3, MG XPEC, 10.10.8.10, No, -, [x] Dedicated MG, 0", "-, -, -, -", "- / -");
    // The code is compared with regard to case: in small letters the page shows a plain gateway
    // with its expander, unlike the row above.
    row("not XPEC in other letters", "large-later", "UPDATE AllModulesQN SET EngCode = 'qbmx01' WHERE ModuleID = 7", 4,
        "#3, Media Gateway, 10.10.8.10, No, -, [x] Dedicated MG, 0", "[x] Expander exists, #3, MG Expander, -",
        "0 1 2 3 4 / 7 8 9 10");
    // The order matters here: slots 21 to 23 come before slot 0 and are not sorted by number.
    row("utility slots", "large-later", "", 9, "#9, MG Cabinet, 10.10.20.10, No, Yes, [x] Dedicated MG, 0",
        "-, -, -, -", "21 22 23 0 1 2 3 4 / -");
    // 7 - Slot_No turns slots 8 and 9 into -1 and -2. The grid then starts with -2, shown as PWR,
    // followed by -1 as a plain number. A module number of NULL also has to leave a page that can
    // be shown.
    row("no number, not dedicated", "large-later",
        "UPDATE AllModulesQN SET Module_No = NULL, IsSurvivable = 1 WHERE ModuleID = 14;"
        "UPDATE AllUEMQN SET Slot_No = 7 - Slot_No WHERE Module_ID = 14 AND Slot_No IN (8, 9)",
        8, "#16 0, MG Cabinet, 10.10.16.10, Yes, -, [ ] Dedicated MG, -", "-, -, -, -",
        "PWR -1 0 1 2 3 4 5 6 7 10 / -");
    row("small core", "small-later", "", 1, "#0, Call Server, -, -, -, -, -", "[ ] Duplicate Call Server, -, -, -",
        "0 / -");
    row("small gateway", "small-later", "", 3, "#2, Media Gateway, -, No, -, -, -",
        "[x] Expander exists, #2, MG Expander, -", "0 1 2 3 4 / 7 8 9 10");
}

void TestPages::laterPage()
{
    QFETCH(QByteArray, capture);
    QFETCH(QByteArray, statements);
    QFETCH(int, page);
    SampleLayout sample(capture.constData(), statements.constData());
    sample.show();
    sample.turnTo(page);
    QTEST(sample.texts({"lbModuletxtQN_0", "lbTypetxtQN_0", "lbIPAddressQNtxt_0", "lbSurvivableQNtxt_0",
              "lbPowerSupply2txt_0", "chkMGDedicated", "txtMGMUSCON"}),
        "gateway");
    QTEST(sample.texts({"chkExpderExist", "lbModuletxtQN_1", "lbTypetxtQN_1", "lbIPAddressQNtxt_1"}), "expander");
    // Keeps the slot numbers and drops the cards: the expression removes from a blank up to the
    // next bar, so "0 AB|1 CD" becomes "0|1" and then "0 1".
    const auto slotNumbers = [&](const char *grid) {
        return sample.text(grid).remove(QRegularExpression(u" [^|]*"_s)).replace(u'|', u' ');
    };
    QTEST(slotNumbers("grdSlotsQNExpsion") + u" / "_s + slotNumbers("grdSlotsQNExpder"), "slotNumbers");
    // Compares two truth values, so the note must be visible on an XPEC page and hidden on the
    // others.
    QCOMPARE(sample.find("lblXPECNote1")->isVisible(), sample.text("lbTypetxtQN_0") == u"MG XPEC");
    QCOMPARE(sample.texts({"cboRowQN_0", "cboRowQN_1", "lbWFAnalog"}), u"-, -, -"_s);
}

void TestPages::turnsPages()
{
    SampleLayout sample("large-older");
    sample.show();
    QCOMPARE(sample.layout->UserInterfacehWnd()->windowTitle(), u"BayFace Layout"_s);
    QCOMPARE(sample.status(), u"First Module"_s);
    QVERIFY(!sample.find("cmdPrevious")->isEnabled());

    // The current row survives a turn, but the editor does not. Slot 12 is row 15 because the
    // heading, PWR and Cont. come before slot 0; on page 4 the current row becomes 10.
    sample.clickSlot("grdSlots", "12");
    sample.turnTo(2);
    QCOMPARE(sample.status(), QString());
    QCOMPARE(sample.editor(), nullptr);
    QCOMPARE(sample.find<Grid>("grdSlots")->currentRow(), 15);
    sample.turnTo(4);
    QCOMPARE(sample.find<Grid>("grdSlots")->currentRow(), 10);

    sample.turnTo(16);
    QCOMPARE(sample.status(), u"Last Module"_s);
    sample.key(Qt::Key_Space); // the focus has gone to the other button
    QCOMPARE(sample.text("lbPage"), u"15/16"_s);

    // Puts a file of the other family under the same path and shows the same layout again. Just
    // one page is left, so it can be turned neither back nor on.
    SampleLayout::makeFile(sample.layout->DBFileNameDflt, "small-later", "DELETE FROM AllModulesQN WHERE ModuleID > 1");
    sample.show();
    QCOMPARE(sample.status(), u"First item"_s);
    QVERIFY(!sample.find("cmdPreviousQN")->isEnabled() && !sample.turnOn());
}

// Setting ActionToRun to the slot number gives slots 0 to 4 one action each, so one page shows the
// colours of five actions.
void TestPages::coloursSlots()
{
    SampleLayout sample("large-older", "UPDATE AllUEM SET ActionToRun = Slot_No WHERE Module_ID = 0");
    sample.show();
    const auto colours = [&](int slot) {
        // The offset of 3 skips the heading and the rows of PWR and Cont.; column 1 holds the
        // card.
        const QTableWidgetItem *cell = sample.find<Grid>("grdSlots")->item(slot + 3, 1);
        return cell->foreground().color().name() + u" on "_s + cell->background().color().name();
    };
    QCOMPARE(colours(0), u"#000000 on #00ffff"_s);
    QCOMPARE(colours(1), u"#000000 on #ffffff"_s);
    QCOMPARE(colours(2), u"#ff0000 on #ffffff"_s);
    QCOMPARE(colours(3), u"#ff8000 on #ffffff"_s);
    QVERIFY(colours(4).startsWith(u"#ffffff on"));

    // Choosing the number that is there confirms the place.
    QCOMPARE(textColour(sample.find("lbTier")), QColor(Qt::black));
    sample.choose("cboRow", "0");
    QCOMPARE(textColour(sample.find("lbTier")), QColor(0, 128, 0));
    // The green mark belongs to the module, so the next page starts with a black label again.
    sample.turnOn();
    QCOMPARE(textColour(sample.find("lbTier")), QColor(Qt::black));

    // The label is green while the slots set match those wanted. Overwriting the card in slot 4
    // leaves 2 of 3 digital ones and turns it red; the analog label must not follow.
    QCOMPARE(textColour(sample.find("lbWFDigitalIni")), QColor(0, 128, 0));
    sample.enterCard("grdSlots", "4", "QBDL01AA");
    QCOMPARE(sample.texts({"lbWFDigitalIni", "lbWFDigital"}), u"3 slots to fit, 2 already set"_s);
    QCOMPARE(textColour(sample.find("lbWFDigitalIni")), QColor(Qt::red));
    QCOMPARE(textColour(sample.find("lbWFAnalogIni")), QColor(0, 128, 0));
}

void TestPages::drawsMatrix()
{
    // Modules 1 and 2 are put on one place, where the expected picture draws just one of them, IPE
    // #3. Module 3 gets a type that has no label.
    SampleLayout sample("large-older",
        "DELETE FROM AllModules WHERE ModuleID NOT IN (0, 1, 2, 3, 10, 12);"
        "UPDATE AllModules SET Row = 2, Col = 12, Tier = 0 WHERE ModuleID IN (1, 2);"
        "UPDATE AllModules SET Type1 = 4, Row = 1 WHERE ModuleID = 3;"
        "UPDATE AllGroups SET NetType = 2");
    OpenSurvey survey(sample.layout->DBFileName(), sample.layout->DBPassword);
    // A column is 12 characters wide, and "||" parts one floor row from the next. Columns without
    // a module are left out, so Col-12 follows Col-1 at once. Row-0 spans two columns and their
    // bar, which makes 25 characters. The module given as second argument is set in bold and
    // colour.
    QCOMPARE(BuildLayoutMatrixRTF(survey, 0),
        u"|   \\b\\cf1 IPE #1\\cf0\\b0    |            ||            |\\par\n"
        "|CORENET 0,1 |            ||            |\\par\n"
        "|            |            ||            |\\par\n"
        "|            |  CORE #1   ||   IPE #3   |\\par\n"
        "|============|============||============|\\par\n"
        "|   Col-0    |   Col-1    ||   Col-12   |\\par\n"
        "|~~~~~~~~~~Row-0~~~~~~~~~~||~~~Row-2~~~~|"_s);
    QVERIFY(BuildLayoutMatrixRTF(survey, 3).contains(u"Row-1")); // a module without a label shows when it is marked

    // The picture follows an edit before it is saved.
    sample.show();
    sample.choose("cboCol", "7");
    QVERIFY(sample.text("rchLayoutMatrix").contains(u"Col-7"));
}

// Row 11, column 5000 and tier 4 are in none of the lists, which therefore show empty. Saving
// after a change of the tier must write the tier alone, not blanks for the other two.
void TestPages::keepsCoordinatesThatNoListHas()
{
    SampleLayout sample("large-older", "UPDATE AllModules SET Row = 11, Col = 5000, Tier = 4 WHERE ModuleID = 0");
    sample.show();
    QCOMPARE(sample.texts({"cboRow", "cboCol", "cboTier"}), u", , "_s);
    sample.choose("cboTier", "0");
    sample.click("cmdSaveAll");
    QCOMPARE(sample.saved("SELECT Row, Col, Tier FROM AllModules WHERE ModuleID = 0"), u"11|5000|0"_s);
}

void TestPages::offersCards_data()
{
    QTest::addColumn<QByteArray>("capture");
    QTest::addColumn<QByteArray>("statements");
    QTest::addColumn<int>("page");
    QTest::addColumn<QByteArray>("slot");
    QTest::addColumn<QString>("entries");
    // The capture comes last with a default, so only the row of the later family has to name one.
    const auto row = [](const char *name, const char *statements, int page, const char *slot, const char *entries,
                         const char *capture = "large-older") {
        QTest::newRow(name) << QByteArray(capture) << QByteArray(statements) << page << QByteArray(slot) << entries;
    };
    row("placeholder", "", 1, "10", ">W_F_Anal QBAL01AA QBAL16AA");
    row("allowed card", "UPDATE AllUEM SET CardID = 'QBAL16AA'", 1, "10", "W_F_Anal QBAL01AA >QBAL16AA");
    // Cards are matched with regard to case: "qbal16aa" is not the QBAL16AA of the list, so it is
    // put in front as an entry of its own.
    row("other card", "UPDATE AllUEM SET CardID = 'qbal16aa'", 1, "10", ">qbal16aa W_F_Anal QBAL01AA QBAL16AA");
    row("nothing to do", "UPDATE AllUEM SET ActionToRun = 1", 1, "10", "text box");
    row("codes of the other shelves", "", 3, "13", ">UNEQUIPPED");
    // "A; B ;" gives the entries A and B without their blanks. In the next row "A;B", which has no
    // blanks and no closing semicolon, is reported as an error and adds no entry.
    row("network module", "UPDATE CROSSREF_MNE_ENGCODE SET Eng_Code = 'A; B ;'", 12, "7", ">UNEQUIPPED A B");
    row("damaged list", "UPDATE CROSSREF_MNE_ENGCODE SET Eng_Code = 'A;B'", 12, "7", ">UNEQUIPPED");
    // The text that looks like a condition has to come back as one ordinary entry, which shows
    // that it is handled as a value and not as part of a query.
    row("quotes", R"(UPDATE AllUEM SET CardIDInit = '" OR ''1''=''1')", 1, "10", R"(>W_F_Anal " OR '1'='1)");
    row("reserved", "", 12, "0", "none");
    row("junction board", InterGroupModule, 17, "", "none");
    row("later family knows no shelves", "", 2, "3", ">PRI QBPA01AA QBPA02AA", "small-later");
}

void TestPages::offersCards()
{
    QFETCH(QByteArray, capture);
    QFETCH(QByteArray, statements);
    QFETCH(int, page);
    QFETCH(QByteArray, slot);
    SampleLayout sample(capture.constData(), statements.constData());
    sample.show();
    sample.turnTo(page);
    // The answer must be waiting before the click, because opening the editor is what reads the
    // list and reports the error. The _ba suffix makes this compare texts instead of pointers.
    if (QTest::currentDataTag() == "damaged list"_ba)
        sample.answers.expect(u"ERROR Reading list of possible Cards in the database"_s);
    sample.clickSlot(capture == "large-older" ? "grdSlots" : "grdSlotsQNExpsion", slot.constData());
    QTEST(entriesOf(sample.editor()), "entries");
}

void TestPages::keysAloneReachEveryGrid_data()
{
    QTest::addColumn<QByteArray>("capture");
    QTest::addColumn<QList<const char *>>("controls");
    QTest::newRow("older family") << "large-older"_ba << QList{"grdSlots"};
    QTest::newRow("later family") << "small-later"_ba << QList{"grdSlotsQNExpder", "grdSlotsQNExpsion"};
    // The check box is named twice: the first Space removes the expander and the second makes it
    // again, so the grid then belongs to a new expander.
    QTest::newRow("new expander") << "small-later"_ba << QList{"chkExpderExist", "chkExpderExist", "grdSlotsQNExpder"};
}

void TestPages::keysAloneReachEveryGrid()
{
    QFETCH(QByteArray, capture);
    QFETCH(QList<const char *>, controls);
    SampleLayout sample(capture.constData());
    sample.show();
    sample.key(Qt::Key_Space); // to the second page
    for (const char *name : controls) {
        const QWidget *control = sample.find(name);
        // A control that Tab never reaches ends the loop after 100 steps instead of hanging the
        // test.
        for (int i = 0; i < 100 && !control->hasFocus(); ++i)
            sample.key(Qt::Key_Tab);
        // This is the check box. Space switches it and Tab moves on, so the same name in the next
        // round has to be reached again.
        if (!qobject_cast<const Grid *>(control)) {
            sample.key(Qt::Key_Space);
            sample.key(Qt::Key_Tab);
            continue;
        }
        sample.type("ONE");
        sample.key(Qt::Key_Down);
        sample.type("TWO");
        sample.key(Qt::Key_Return);
        // Looks at the first two rows whatever their numbers are, since the expander does not
        // start at slot 0. Down must have stored ONE before moving on.
        QVERIFY(QRegularExpression(u"^\\S+ ONE\\|\\S+ TWO\\|"_s).match(sample.text(name)).hasMatch());
    }
}

// Leaves an editor in each of several ways: a click in the same grid, an arrow key, a click in the
// other grid, a page turn and Escape. The text must land in the slot it was typed for, even when
// the window has already moved on.
void TestPages::typedCardGoesToItsOwnSlot()
{
    SampleLayout sample("small-later");
    sample.show();
    sample.turnTo(2);
    sample.clickSlot("grdSlotsQNExpsion", "0");
    sample.type("BYCLICK");
    sample.clickSlot("grdSlotsQNExpsion", "1");
    sample.type("BYARROW");
    sample.key(Qt::Key_Down);
    sample.type("  ");
    sample.clickSlot("grdSlotsQNExpsion", "3");
    sample.type("INLIST");
    sample.clickSlot("grdSlotsQNExpder", "7");
    QCOMPARE(sample.editor()->objectName(), u"txtCardOption_1"_s);
    sample.type(" BYTURN");
    sample.turnOn();
    sample.clickSlot("grdSlotsQNExpsion", "0");
    sample.type("BYESC");
    // Escape asks about saving, so the answer is queued before the key is sent.
    sample.answers.expect(u"Do you wish to save last changes"_s, Answer::Yes);
    sample.key(Qt::Key_Escape);
    // Columns are joined by bars and rows by semicolons. Modules 2 and 3 are the gateway and
    // expander of page 2, and module 4 is on page 3. Two blanks are stored as an empty card, and "
    // BYTURN" loses its leading blank.
    QCOMPARE(sample.saved("SELECT Module_ID, Slot_No, CardID, ActionToRun FROM AllUEMQN WHERE CardID <> CardIDInit"),
        u"2|0|BYCLICK|1; 2|1|BYARROW|1; 2|2||1; 2|3|INLIST|2; 3|7|BYTURN|1; 4|0|BYESC|1"_s);
}

/// Neither on a slot nor in its text box or list.
void TestPages::altWritesNothing()
{
    SampleLayout sample("large-older");
    sample.show();
    const QString before = sample.text("grdSlots");
    // Slot 0 opens a text box and slot 10 a list. The first Alt+X meets the slot, the second the
    // editor that Return has opened.
    for (const char *slot : {"0", "10"}) {
        sample.clickSlot("grdSlots", slot);
        sample.key(Qt::Key_X, Qt::AltModifier);
        sample.key(Qt::Key_Return);
        sample.key(Qt::Key_X, Qt::AltModifier);
        sample.key(Qt::Key_Return);
    }
    QCOMPARE(sample.text("grdSlots"), before);
}

void TestPages::limitsOnlyWhatIsTyped()
{
    SampleLayout sample("large-older");
    sample.show();
    // "Power Supply" is already longer than the limit of 10. It may stay and be shortened, but
    // takes no further letter.
    sample.clickSlot("grdSlots", "PWR");
    sample.key(Qt::Key_Return);
    sample.key(Qt::Key_Home);
    sample.type("x");
    QCOMPARE(sample.text("txtCardOption_0"), u"Power Supply"_s);
    sample.key(Qt::Key_Delete);
    QCOMPARE(sample.text("txtCardOption_0"), u"ower Supply"_s);

    sample.clickSlot("grdSlots", "Cont.");
    sample.type("123456789");
    QCOMPARE(sample.status(), QString());
    // The 0 is the tenth character and still fits; A is refused and brings up the message.
    sample.type("0AB");
    QCOMPARE(sample.status(), u"Card ID can not exceed 10 digits"_s);

    // A list takes 12 characters where a text box takes 10, with the same message: 1234567890ABCD
    // is kept as 1234567890AB.
    sample.clickSlot("grdSlots", "10");
    sample.type("1234567890ABCD");
    QCOMPARE(sample.status(), u"Card ID can not exceed 10 digits"_s);
    sample.key(Qt::Key_Return);
    QVERIFY(sample.find("grdSlots")->hasFocus());
    QVERIFY(sample.text("grdSlots").startsWith(u"PWR ower Supply|Cont. 1234567890|"));
    QVERIFY(sample.text("grdSlots").contains(u"|10 1234567890AB|"));
}

void TestPages::pastesOnSlots()
{
    SampleLayout sample("large-older");
    sample.show();
    // Returns the status after pasting, which is empty when the whole text fitted.
    const auto paste = [&](const QString &text, const char *slot) {
        QGuiApplication::clipboard()->setText(text);
        sample.clickSlot("grdSlots", slot);
        sample.key(Qt::Key_V, Qt::ControlModifier);
        return sample.status();
    };
    const QString tooLong = u"Card ID can not exceed 10 digits"_s;
    QCOMPARE(paste(u"QBDL16AA\r\n"_s, "0"), QString()); // a code from a list comes with its line end
    QCOMPARE(paste(u"QBTK01AA-SS\n"_s, "1"), tooLong);
    QCOMPARE(paste(u"1234567890ABCD"_s, "10"), tooLong);
    // Eleven characters are cut to QBTK01AA-S. At Home nothing more fits; after Delete there is
    // room for one character, so the next paste adds just the Q and restores the same text.
    QCOMPARE(paste(u"QBTK01AA-SS"_s, "PWR"), tooLong);
    sample.key(Qt::Key_Home);
    sample.key(Qt::Key_V, Qt::ControlModifier); // there is no room left
    sample.key(Qt::Key_Delete);
    sample.key(Qt::Key_V, Qt::ControlModifier);
    sample.key(Qt::Key_Return);
    QVERIFY(sample.text("grdSlots").startsWith(u"PWR QBTK01AA-S|Cont. QBPC04AA|0 QBDL16AA|1 QBTK01AA-S|2"));
    QVERIFY(sample.text("grdSlots").contains(u"|10 1234567890AB|"));
}

void TestPages::numberEntersItsSlot()
{
    SampleLayout sample("large-older");
    sample.show();
    const QString before = sample.text("grdSlots");
    // The last argument picks the number column. Typing there must fill the card of that row and
    // leave the number alone.
    sample.clickSlot("grdSlots", "3", 0);
    sample.type("THREE");
    sample.clickSlot("grdSlots", "5", 0);
    sample.type("FIVE");
    sample.key(Qt::Key_Return);
    // Builds the expected text from the earlier one, so a change in another slot fails too. The
    // leading bar keeps "3 " from matching inside 13.
    QCOMPARE(sample.text("grdSlots"),
        QString(before).replace(u"|3 QBDL16AA|"_s, u"|3 THREE|"_s).replace(u"|5 ========|"_s, u"|5 FIVE|"_s));
}

// The clipboard text starts with a letter that Latin-1 cannot hold. The whole paste is refused,
// not just that letter, and no edit is recorded.
void TestPages::refusesLettersThatTheOrderLacks()
{
    SampleLayout sample("large-older");
    sample.show();
    const QString before = sample.text("grdSlots");
    QGuiApplication::clipboard()->setText(u"\u0141BDL16AA"_s);
    sample.clickSlot("grdSlots", "10");
    sample.key(Qt::Key_Return);
    sample.key(Qt::Key_V, Qt::ControlModifier);
    sample.key(Qt::Key_Return);
    QCOMPARE(sample.status(), u"The order file cannot hold \u0141"_s);
    QCOMPARE(sample.text("grdSlots"), before);
    QCOMPARE(sample.commands(), FileCommands);
}

// Calls the editor methods directly, as a host program may, at moments when no fitting editor is
// open. Such calls must change nothing.
void TestPages::hostMayWorkTheEditors()
{
    SampleLayout sample("large-later");
    clsLayout &layout = *sample.layout;
    layout.m_frmMain_grdSlotsQNEnterCell(1); // there is no window yet
    layout.displayQN();
    sample.show();
    sample.clickSlot("grdSlotsQNExpder", "1");
    sample.type("TYPED");
    layout.m_frmMain_txtCardOptionValidate(0, -1); // the other family's
    // Index 0 is the gateway's editor, but the open one is the expander's, so nothing is written
    // until the call with index 1.
    layout.m_frmMain_txtCardOptionValidate(0, 0);
    QCOMPARE(sample.commands(), FileCommands);
    layout.m_frmMain_txtCardOptionValidate(1, 1);
    QVERIFY(sample.text("grdSlotsQNExpder").contains(u"|1 TYPED|"));

    sample.turnOn();
    QCOMPARE(sample.editor(), nullptr);
    // After the turn no editor is open; this call opens the expander's and loads the card of the
    // current slot into it.
    layout.m_frmMain_grdSlotsQNEnterCell(1);
    QCOMPARE(sample.text("txtCardOption_1"), u"========"_s);
}

// The test class is declared in this source file, so its meta-object code has to be included after
// it.
QTEST_MAIN(TestPages)
#include "testpages.moc"
