/*
 * Drives the choice, package grid and print windows through their named controls, as a user would,
 * and compares what they show and return. Message boxes and the print dialog are answered by
 * scripted objects, so a test queues its expectations before it presses the button that brings up
 * the box. The forms are loaded through a FormSlot, whose pointer also tells whether the window
 * still exists. Several of the scripted objects are locals of a test, which is why cleanup
 * uninstalls whatever setDialogs was last given.
 */
#include "app/prefbp/frmbuildld22.h"
#include "app/prefbp/frmprint.h"
#include "app/prefbp/frmuserchoice.h"
#include "platform/error/error.h"
#include "tests/dialogs/controls.h"
#include "tests/support/answers.h"
#include "tests/support/fixturefile.h"
#include "tests/support/printservice.h"

#include <QPrinter>

using namespace Qt::StringLiterals;

class TestWindows : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void initTestCase() { registerUserChoice(); }
    void cleanup() { setDialogs(nullptr); }
    void choice();
    void closedChoice();
    void packageGrid();
    void packageGridOnASmallScreen();
    void printing();
    void printingFails();

private:
    PrintService m_service;
};

namespace {

const Choice systemType{.window = u"FrmUserChoice"_s, .question = u"Which?"_s, .lines = {u"Z1 - 6"_s, u"RX-4 GV"_s}};

/// Prints into a file.
struct FilePrinter : PreparedAnswers {
    // Names the output file first and then hands over to PreparedAnswers, so the dialog still
    // counts against the expected answers while the job ends up on disk, where its size can be
    // checked.
    bool printer(QPrinter &printer) override
    {
        printer.setOutputFileName(file);
        return PreparedAnswers::printer(printer);
    }
    QString file;
};

// Asking for the printer throws, as on a machine that has none, and the window has to turn the
// error into a message of its own.
struct NoPrinter : PreparedAnswers {
    bool printer(QPrinter &) override { throw Error(Error::PrinterError, u"No printer is installed"_s); }
};

}

void TestWindows::choice()
{
    const auto answer = chooseIn(systemType, [](const QWidget *window) {
        PreparedAnswers answers;
        // Nothing is selected yet, so OK has to complain and leave the window open.
        answers.expect(u"please, select an option first"_s);
        setDialogs(&answers);
        press(window, u"cmdOK"_s);
        setDialogs(nullptr);
        QCOMPARE(answers.failures(), QStringList());
        QVERIFY(window->isVisible());
        // Row 1 is the second line, RX-4 GV, which becomes the answer compared below.
        control<QListWidget>(window, u"lstChoices"_s)->setCurrentRow(1);
        press(window, u"cmdOK"_s);
    });
    QCOMPARE(answer, std::optional(QStringList{u"RX-4 GV"_s}));
}

void TestWindows::closedChoice()
{
    const auto answer = chooseIn(systemType, [](QWidget *window) {
        // Even with a row selected, closing the window gives no answer at all, which is different
        // from an empty list.
        control<QListWidget>(window, u"lstChoices"_s)->setCurrentRow(1);
        closeByUser(window);
    });
    QCOMPARE(answer, std::nullopt);
}

void TestWindows::packageGrid()
{
    // Package 0 is in the grid, package 1 is not, and number 2 has no name. That yields one cell
    // of each colour: black, white and silver.
    PreFbpState preFbp{.glbGridPackageNames = {u"BASIC"_s, u"OPTF"_s, {}},
        .packagesInGrid = {0},
        .glbRanLimit = {.sTotal = u"10"_s, .sUsed = u"1"_s, .sLeft = u"9"_s, .bFound = true},
        .glbMusLimit = {.sTotal = u"20"_s, .sUsed = u"2"_s, .sLeft = u"18"_s, .bFound = true},
        .glbTnsLimit = {.sTotal = u"862"_s, .sUsed = u"283"_s, .sLeft = u"579"_s, .bFound = true}};
    LoadedSite site;
    site.glbRelease = u"23.00"_s;
    ProgramState program;
    const LoadState load{.glbLoad = {.lgLoadType = LoadType::LogFile, .sFileName = u"/Sites/Bristol.LOG"_s}};
    FormSlot<frmBuildLD22> slot;
    const QWidget *window = slot.load(preFbp, site, program, load, UserSettings());
    const auto *grid = control<QTableWidget>(window, u"grdPkg"_s);
    const auto colours = [grid] {
        return QList{grid->item(0, 0)->background(), grid->item(1, 0)->background(), grid->item(2, 0)->background()};
    };
    const auto text = [window](const QString &panel) { return control<QLineEdit>(window, panel)->text(); };
    const QBrush silver(QColor(192, 192, 192));

    QCOMPARE(colours(), QList<QBrush>({QColor(Qt::black), QColor(Qt::white), silver}));
    // The panel shows the path in lower case, unlike the name in the load state.
    QCOMPARE(text(u"name_panel"_s), u"/sites/bristol.log"_s);
    QCOMPARE(text(u"total_pkgs_panel"_s), u"1"_s);
    const auto label = [window](const QString &name) { return control<QLabel>(window, name)->text(); };
    QCOMPARE(label(u"lbRan"_s), u"RAN CON: 10 (1 used, 9 left)"_s);
    QCOMPARE(label(u"lbMus"_s), u"MUS CON: 20 (2 used, 18 left)"_s);
    QCOMPARE(label(u"lbTns"_s), u"TNS: 862 (283 used, 579 left)"_s);
    // No agent limit was filled in above, so the label falls back to N/A.
    QCOMPARE(label(u"lbAgnt"_s), u"AGNT: N/A"_s);
    QVERIFY(!control<QMenu>(window, u"mnuISM"_s)->menuAction()->isVisible());

    // Clearing turns the black cell white and empties the file name and the count, but the release
    // of the site stays.
    control<QAction>(window, u"mnuClear"_s)->trigger();
    QCOMPARE(colours(), QList<QBrush>({QColor(Qt::white), QColor(Qt::white), silver}));
    QCOMPARE(text(u"name_panel"_s) + text(u"total_pkgs_panel"_s), QString());
    QCOMPARE(text(u"lbrelease"_s), u"23.00"_s);

    // The menu entry sets the request flag in the program state and closes the form, which leaves
    // the slot empty.
    control<QAction>(window, u"mnuLoad"_s)->trigger();
    QVERIFY(program.glbReloadRequested);
    QVERIFY(!slot.get());
}

void TestWindows::packageGridOnASmallScreen()
{
    PackageTable grid(nullptr);
    const QSize all = grid.sizeHint();
    const int bar = grid.style()->pixelMetric(QStyle::PM_ScrollBarExtent, nullptr, &grid);
    const QSize cell(grid.columnWidth(0), grid.rowHeight(0));
    const auto sizeIn = [&](const QSize &room) {
        grid.setRoom(room);
        return grid.sizeHint();
    };
    QCOMPARE(sizeIn(all), all);
    // One pixel too few in height costs a whole row, and the vertical scroll bar that is now
    // needed adds its extent to the width. The next check does the same for a column.
    QCOMPARE(sizeIn({2000, all.height() - 1}), all + QSize(bar, -cell.height())); // whole rows, and a scroll bar
    QCOMPARE(sizeIn({all.width() - 1, 2000}), all + QSize(-cell.width(), bar));
}

void TestWindows::printing()
{
    // The same apostrophe in two encodings: the single byte 0x92 of Windows-1252 and the UTF-8
    // sequence. Both lines have to read alike in the window.
    const FixtureFile listing("it\x92s    0\r\nit’s    1\r\n");
    const QTemporaryDir folder;
    FilePrinter answers;
    answers.file = folder.filePath(u"listing.pdf"_s);
    answers.expect(u"Print LD22 File"_s, listing.path());
    answers.expect(u"Print"_s);
    setDialogs(&answers);

    const UserSettings settings;
    FormSlot<frmPrint> slot;
    const QWidget *window = slot.load(settings);
    // Printing stays disabled until a listing has been browsed for.
    QVERIFY(!control<QPushButton>(window, u"cmdPrint"_s)->isEnabled());
    press(window, u"cmdBrowse"_s);
    QCOMPARE(control<QPlainTextEdit>(window, u"txtListing"_s)->toPlainText(), u"it’s    0\nit’s    1"_s);
    press(window, u"cmdPrint"_s);

    QCOMPARE(answers.failures(), QStringList());
    QVERIFY(QFileInfo(answers.file).size() > 0);
}

void TestWindows::printingFails()
{
    const FixtureFile listing("BASIC   0\r\n");
    m_service.refusesJobs = true;
    const UserSettings settings;
    FormSlot<frmPrint> slot;
    const QWidget *window = slot.load(settings);
    {
        // The block ends the life of these answers before NoPrinter is installed for the second
        // attempt.
        Answers answers;
        answers.expect(u"Print LD22 File"_s, listing.path());
        answers.expect(u"Print"_s);
        answers.expect(u"An error has occured while creating document for printer\rserver-error-not-accepting-jobs"_s);
        press(window, u"cmdBrowse"_s);
        press(window, u"cmdPrint"_s);
    }
    NoPrinter answers;
    answers.expect(u"To print, you must configure a printer first."_s);
    setDialogs(&answers);
    press(window, u"cmdPrint"_s);
    QCOMPARE(answers.failures(), QStringList());
}

QTEST_MAIN(TestWindows)
#include "testwindows.moc"
