/*
 * Drives the repackaging window the way a user does, by typing, clicking and choosing menu items,
 * and then compares the report texts, the saved files and the cards in the survey database.
 * OpenWindow brings up a sample and carries the queue of prepared answers. An answer has to be
 * queued before the step that raises its box, and the destructor checks that nothing in the queue
 * went wrong. Some tests leave by cmdExit, alter program.site or program.load, and show the window
 * again through LoadForms, so that it opens on the altered data.
 */
#include "app/refdata/releases.h"
#include "platform/database/database.h"
#include "tests/layout/layoutwindow.h"
#include "tests/repackaging/runningprogram.h"
#include "tests/support/fulldisk.h"
#include "tests/support/survey.h"

#include <QClipboard>
#include <QListWidget>
#include <QTabWidget>

using namespace Qt::StringLiterals;

// Qt Test calls the private slots in the order of their declaration. The class has no fields and
// each slot builds its own program object, so one test hands nothing to the next.
class TestWindow : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void badInput();
    void emptyBoxesStopCommands();
    void menuAppliesTheBox();
    void lowerAllocationEndsAReduction();
    void boxLeftForExit();
    void exitThoughtBetterOf();
    void emptyLevelEntry();
    void levelNamesAreWhole();
    void narrowScreen();
    void correctedIdentity();
    void savingAndPrinting();
    void savedAfterAll();
    void failuresLeaveItUsable();
    void diskWasFull();
    void licencesCannotBeCalculated();
    void laterLoads();
    void reportArea();
    void settings();
    void bayFaceWindow();
    void pendingBoxReachesTheSurvey();
    void namedSurveyStaysAsSaved();
    void otherSurveyOpened();
    void unsavedSurveyEdits();
    void processorMove();
    void surveyCannotBeBuilt();
    void untouchedBoxStaysEmpty();
};

namespace {

// Object names of the two boxes, as enter(), typeInto(), text() and find() take them.
const QString digital = u"txtDigitalAllocated"_s;
const QString analogue = u"txtAnalogueAllocated"_s;

/// The program with the repackaging window of a sample open. At its end every prepared answer has been asked for.
struct OpenWindow : RunningProgram {
    explicit OpenWindow(const QString &capture = u"large-older"_s)
        : RunningProgram(capture)
    {
        // A QVERIFY would merely return from the constructor and let the test go on without a
        // window, so a failed load ends the whole run.
        if (!loadSample(capture))
            qFatal("The window does not open: %s", qPrintable(answers.failures().join(u'\n')));
    }

    // Runs also when a QVERIFY has ended the test early. Unexpected boxes and missed ones are then
    // reported beside the first failure, and a wait cursor left standing is noticed too.
    ~OpenWindow()
    {
        QCOMPARE(answers.failures().join(u'\n'), QString());
        QVERIFY(!QApplication::overrideCursor());
    }

    // Fills both boxes, so that commands do not stop at an empty one. Later counts build on these
    // numbers: 2 digital cards and 1 analogue.
    void allocate()
    {
        enter(digital, u"2"_s);
        enter(analogue, u"1"_s);
    }

    // Index 0 is the summary and 1 the details. The lines are joined by newlines, so a part that
    // ends in one pins the end of a number: "License : 32\n" does not match 320.
    bool reports(int index, const QString &part) const { return report(index).join(u'\n').contains(part); }
    QString saveInfo() const
    {
        // The main window is itself hidden while the repackaging window is open, which would make
        // isVisible() false for the label in either case. isHidden() tells whether the label was
        // hidden on its own account.
        const auto *info = control<QLabel>(&mainWindow, u"ReportSaveInfo"_s);
        return info->isHidden() ? QString() : info->text();
    }

    // Reads the survey file and not the grid, so edits that are not yet saved do not count. The
    // card name has to match the row as a whole.
    qsizetype slotsWith(const QString &card) const
    {
        return surveyRows(program.paths.glbLayoutDbPath, u"SELECT CardID FROM AllUEM"_s).count(card);
    }
};

}

void TestWindow::badInput()
{
    OpenWindow user(u"small-later"_s);
    // A valid 7 is the state to which each refused entry below has to come back.
    user.enter(digital, u"7"_s);
    const QStringList summary = user.report(0);
    // In 7.5 and 7,1 the digit after the sign must go as well, since dropping the sign alone would
    // leave 75 or 71.
    for (const QString &keys : {u"7x"_s, u"+7"_s, u"7.5"_s, u"7,1"_s, u" 7"_s}) {
        user.enter(digital, keys);
        QCOMPARE(user.text(digital), u"7"_s);
    }
    // Pasting puts the text in as one piece instead of key by key. 7E1 would be 70 to a
    // floating-point conversion, 65539 would be 3 if cut to 16 bits (65539 - 65536), and 400 nines
    // exceed even a double.
    for (const QString &pasted : {u"7E1"_s, u"7 sets"_s, u"65539"_s, u"-65539"_s, QString(400, u'9')}) {
        user.typeInto(digital, u"7"_s);
        QApplication::clipboard()->setText(pasted);
        user.find<QLineEdit>(digital)->selectAll();
        user.find<QLineEdit>(digital)->paste();
        // The box is left for a button other than cmdExit, because going to that one leaves an
        // entry as it was typed; see boxLeftForExit().
        user.find(u"cmdPreView"_s)->setFocus();
        QCOMPARE(user.text(digital), u"7"_s);
    }
    // An equal summary shows that none of the refused entries is left in the calculation.
    QCOMPARE(user.report(0), summary);

    // Of -99 the box keeps -9, and the message leaves that in place instead of bringing back the
    // 7.
    user.answers.expect(u"Minimum accepted value = -"_s);
    user.enter(digital, u"-99"_s);
    QCOMPARE(user.text(digital), u"-9"_s);
    QCOMPARE(user.text(u"txtNotAllocated"_s), u"20"_s);
}

void TestWindow::emptyBoxesStopCommands()
{
    OpenWindow user;
    // The digital box is the one left empty, so each command has to warn and put the focus there.
    user.enter(analogue, u"1"_s);
    for (const QString &button : {u"cmdGenUpLoad"_s, u"cmdSave_0"_s, u"cmdPrint_0"_s, u"cmdSiteSurvey"_s}) {
        user.answers.expect(u"Please, Enter all the required Wired For values first"_s);
        user.find<QAbstractButton>(button)->click(); // as its key does: the focus stays
        QVERIFY(user.find(digital)->hasFocus());
        // Escape closes an ordinary dialog; here the window has to stay open with what was
        // entered.
        QTest::keyClick(user.find(digital), Qt::Key_Escape);
        QVERIFY(user.window());
    }
    QCOMPARE(user.savedFiles(u"*"_s), QStringList());
}

void TestWindow::menuAppliesTheBox()
{
    OpenWindow user(u"large-later"_s);
    user.enter(analogue, u"2"_s);
    user.enter(u"txtSplitForCLASS"_s, u"6"_s);
    // typeInto() leaves the focus in the box, so the 3 is still pending when the menu item is
    // chosen. The command has to apply it before it prints.
    user.typeInto(digital, u"3"_s);
    const QStringList before = user.report(0);
    // Two boxes come in this order: the print dialog, which is cancelled, and then the notice that
    // nothing was printed.
    user.answers.expect(u"Print"_s, Answer::Cancel);
    user.answers.expect(u"Zarvello did not print the summary report"_s);
    QVERIFY(user.chooseMenuItem(u"mnuPrint"_s));
    // The pending 3 counts although the printing was cancelled.
    QVERIFY(user.report(0) != before);
    QCOMPARE(user.text(u"txtSplitForCLASS"_s), u"6"_s); // the analogue box is not applied again
}

void TestWindow::lowerAllocationEndsAReduction()
{
    OpenWindow user(u"small-later"_s);
    user.enter(digital, u"2"_s);
    // The report for 2 is kept here, before any reduction, and has to come out the same after the
    // way over 9.
    const QStringList summary = user.report(0);
    user.enter(digital, u"9"_s);
    clsISM &total = *user.program.site.glbISMs[Licence::DigitalTelephonesTotal];
    // One below the reported number makes a reduction: a reported 48 would give 47. The lower
    // allocation that follows must leave no trace of it in the summary.
    total.sOverWrite = QString::number(total.sReported.toInt() - 1);
    user.enter(digital, u"2"_s);
    QCOMPARE(user.report(0), summary);
}

/// Who does not exit after all still gets the cards.
void TestWindow::boxLeftForExit()
{
    OpenWindow user;
    user.enter(analogue, u"1"_s);
    user.typeInto(digital, u"03"_s);
    // Going to cmdExit without pressing it must not apply the box. The text stays 03, not tidied
    // to 3, and no card is placed.
    user.find(u"cmdExit"_s)->setFocus();
    QCOMPARE(user.text(digital), u"03"_s);
    QCOMPARE(user.slotsWith(u"W_F_Digi"_s), 0);

    // The next command catches up on the pending entry: 03 is read as 3, and three cards are in
    // the survey and in the details.
    user.answers.expect(u"ZVI file saved"_s);
    user.click(u"cmdGenUpLoad"_s);
    QCOMPARE(user.slotsWith(u"W_F_Digi"_s), 3);
    QVERIFY(user.reports(1, u"W_F_Digi"_s));
}

/// The box is back at its number of before, but the licences have followed the one between.
void TestWindow::exitThoughtBetterOf()
{
    OpenWindow user;
    user.enter(digital, u"3"_s);
    user.enter(analogue, u"2"_s);
    // The 5 is left for cmdExit and so stays pending. The entry in the analogue box then applies
    // it, which gives five cards.
    user.typeInto(digital, u"5"_s);
    user.find(u"cmdExit"_s)->setFocus();
    user.enter(analogue, u"1"_s);
    QCOMPARE(user.slotsWith(u"W_F_Digi"_s), 5);
    // A comparison with the 3 entered at first would find nothing to do and leave five cards. The
    // licences show the same step: 3 cards give 48 here, as 2 give 32 in diskWasFull().
    user.enter(digital, u"3"_s);
    QCOMPARE(user.slotsWith(u"W_F_Digi"_s), 3);
    QVERIFY(user.reports(0, u"Wired for digital user License : 48\n"_s));
}

void TestWindow::emptyLevelEntry()
{
    OpenWindow user;
    // An empty choice must not clear the level; the list and the report both stay at Basic.
    user.choose(u"lstService"_s, {});
    QCOMPARE(user.text(u"lstService"_s), u"Basic"_s);
    QVERIFY(user.reports(0, u"Desired Service Level : Basic"_s));

    // The warning comes once for each choice.
    user.allocate();
    // With the file box cancelled, each round ends in the notice that no file was created, and the
    // command can be repeated without a question about overwriting.
    user.answers.cancelsFileBoxes = true;
    // The empty round chooses nothing and so expects no second warning. Choosing Basic again does
    // count as a new choice, although the level is the same.
    for (const QString &level : {u"Basic"_s, {}, u"Basic"_s, u"Standard"_s}) {
        if (!level.isEmpty()) {
            user.choose(u"lstService"_s, level);
            user.answers.expect(u"'Lost Features'"_s);
        }
        user.answers.expect(u"Zarvello did not create an ZVI file"_s);
        user.click(u"cmdGenUpLoad"_s);
    }
    user.choose(u"lstService"_s, u"Complete"_s);
    // text() gives nullopt for a control that is not shown, which differs from one that is shown
    // empty.
    QCOMPARE(user.text(u"txtLostPkg"_s), std::nullopt);
    QVERIFY(user.reports(0, u"Features removed (when downgrading) : 0\n"_s));
}

/// Also on a screen that is too narrow for the window: "Contact Centre" and "Contact Centre Plus" begin alike.
void TestWindow::levelNamesAreWhole()
{
    OpenWindow user(u"small-older"_s);
    // The window is closed and shown anew so that it is laid out with the system features set
    // below.
    user.click(u"cmdExit"_s);
    user.program.site.glbSystemFeatures = {0}; // a short name of the equivalent level above the list
    LoadForms forms(user.program, user.mainWindow);
    forms.showRepackaging();
    QVERIFY(user.choose(u"lstService"_s, u"Standard"_s));
    // Lets pending layout work finish, since the widths are measured right after.
    QCoreApplication::processEvents();
    const auto *levels = user.find<QListWidget>(u"lstService"_s);
    // sizeHintForColumn() is the width of the widest entry; a narrower viewport would cut names
    // off.
    QVERIFY(levels->viewport()->width() >= levels->sizeHintForColumn(0));
}

/// With all that makes the window wide: analogue ports to split, and the longest caption of the order's button.
void TestWindow::narrowScreen()
{
    OpenWindow user(u"large-later"_s);
    user.click(u"cmdExit"_s);
    user.program.load.glbOperationDescription = u"Expansion"_s;
    LoadForms forms(user.program, user.mainWindow);
    forms.showRepackaging();
    QVERIFY(user.enter(analogue, u"1"_s));
    const int width = user.find(u"centralwidget"_s)->minimumSizeHint().width();
    QVERIFY2(width <= 1016, qPrintable(QString::number(width))); // and the desktop's own frame

    // The tests' own screen is smaller still.
    QVERIFY(user.window()->screen()->availableGeometry().contains(user.window()->geometry()));
    // The report makes the window taller, so its place on the screen is checked a second time.
    user.click(u"cmdPreView"_s);
    QVERIFY(user.window()->screen()->availableGeometry().contains(user.window()->geometry()));
}

void TestWindow::correctedIdentity()
{
    OpenWindow user;
    user.allocate();
    // With both identifiers gone, the upload has to ask for one. Braces enclose groups in RTF, the
    // format in which the reports are saved, so the ones in this answer would get lost if they
    // were written as they are.
    user.program.site.glbSerialNo.clear();
    user.program.site.glbSiteId.clear();
    user.answers.expect(u"The current Site_ID is invalid"_s, u"A{47}11"_s);
    user.answers.expect(u"ZVI file saved"_s);
    user.click(u"cmdGenUpLoad"_s);
    QCOMPARE(user.text(u"plSystemIDText"_s), u"A{47}11"_s);
    QVERIFY(user.reports(0, u"System ID : A{47}11"_s));
    QVERIFY(user.reports(1, u"System ID : A{47}11"_s));

    // The survey has the identifier of before, and is this site's all the same.
    user.answers.expect(u"already exists"_s, Answer::Yes);
    user.answers.expect(u"ZVI file saved"_s);
    user.click(u"cmdGenUpLoad"_s);
}

void TestWindow::savingAndPrinting()
{
    OpenWindow user(u"small-older"_s);
    // This sample does not offer the survey button at all.
    QCOMPARE(user.text(u"cmdSiteSurvey"_s), std::nullopt);
    user.allocate();
    user.answers.expect(u"repsum_small-older.rtf has been saved"_s);
    user.click(u"cmdSave_0"_s);
    user.answers.expect(u"repdet_small-older.rtf has been saved"_s);
    user.chooseMenuItem(u"mnuSaveDetails"_s);
    QVERIFY(readWholeFile(user.savedFiles(u"repdet*"_s).value(0)).contains("Detailed Report"));
    // The answer to the print dialog is a file path, so the output goes into a PDF in the test's
    // own folder.
    user.answers.expect(u"Print"_s, user.answers.saved.filePath(u"details.pdf"_s));
    user.answers.expect(u"Details Report sent to printer"_s);
    user.chooseMenuItem(u"mnuPrintDetails"_s);

    user.answers.expect(u"KVT BOM has been Saved"_s);
    user.chooseMenuItem(u"mnuBOM"_s);
    // After No the command ends quietly, with no further message to expect.
    user.answers.expect(u"small-older.xlsx already exists."_s, Answer::No);
    user.chooseMenuItem(u"mnuBOM"_s);

    user.answers.expect(u"ZVI file saved"_s);
    user.click(u"cmdGenUpLoad"_s);
    // The main window stays hidden until the repackaging window is left, and then shows the result
    // of the last upload.
    QVERIFY(!user.mainWindow.isVisible());
    user.chooseMenuItem(u"mnuExit"_s);
    QVERIFY(!user.window());
    QVERIFY(control<QWidget>(&user.mainWindow, u"pnlDetails"_s)->isVisible());
    QCOMPARE(user.saveInfo(), u"ZVI file %1 has been successfully saved"_s.arg(user.savedFiles(u"*.zvi"_s).value(0)));
}

void TestWindow::savedAfterAll()
{
    OpenWindow user(u"small-older"_s);
    user.allocate();
    const QString inTheWay = user.answers.saved.filePath(u"repsum_small-older.rtf"_s);
    // A directory under the report's name makes the write fail even after the user agrees to
    // replace it, whatever rights the tests run with.
    QVERIFY(QDir().mkdir(inTheWay));
    user.answers.expect(u"already exists"_s, Answer::Yes);
    user.answers.expect(u"An error has occured: "_s);
    user.click(u"cmdSave_0"_s);
    const QString failure = u"An error has prevented Zarvello from saving the Summary Report"_s;
    QVERIFY(user.saveInfo().startsWith(failure));
    user.answers.expect(u"repdet_small-older.rtf has been saved"_s);
    user.chooseMenuItem(u"mnuSaveDetails"_s);
    // Success with the details report must not wipe out the notice about the summary report.
    QVERIFY(user.saveInfo().startsWith(failure));

    QVERIFY(QDir().rmdir(inTheWay));
    user.answers.expect(u"repsum_small-older.rtf has been saved"_s);
    user.click(u"cmdSave_0"_s);
    // Saving the summary itself is what takes the notice away.
    QCOMPARE(user.saveInfo(), QString());
}

void TestWindow::failuresLeaveItUsable()
{
    OpenWindow user;
    user.allocate();
    // Points the program at a file that does not exist and keeps the real path, to put it back
    // further down.
    const QString survey = std::exchange(user.program.paths.glbLayoutDbPath, workFile(u"none.mdb"_s));
    // One entry brings two messages: the survey that cannot be opened, and then the details report
    // that depends on it.
    user.answers.expect(u"none.mdb"_s);
    user.answers.expect(u"unable to generate a Details Report"_s);
    user.enter(digital, u"3"_s);
    // click() and chooseMenuItem() return false for what is not available, so saving the details
    // has to be barred while there are none.
    QVERIFY(!user.click(u"cmdSave_1"_s));
    QVERIFY(!user.chooseMenuItem(u"mnuSaveDetails"_s));
    QCOMPARE(user.text(u"lbstatus"_s), QString());

    user.answers.expect(u"Zarvello is unable to save the KVT BOM"_s);
    user.chooseMenuItem(u"mnuBOM"_s);
    user.answers.expect(u"Zarvello is unable to generate the ZVI file"_s);
    user.click(u"cmdGenUpLoad"_s);
    QCOMPARE(user.savedFiles(u"*"_s), QStringList());

    // The order gets the cards that could not be placed before.
    user.program.paths.glbLayoutDbPath = survey;
    user.answers.expect(u"ZVI file saved"_s);
    user.click(u"cmdGenUpLoad"_s);
    // The 3 was entered while the survey was out of reach; the upload has to place those cards
    // first.
    QCOMPARE(user.slotsWith(u"W_F_Digi"_s), 3);
    user.enter(digital, u"4"_s);
    QCOMPARE(user.slotsWith(u"W_F_Digi"_s), 4);
}

/// What could not be written is made up for when the user looks at it.
void TestWindow::diskWasFull()
{
    OpenWindow user;
    user.enter(analogue, u"1"_s);
    user.click(u"cmdPreView"_s);
    {
        // Writing fails while this object lives, that is, to the end of the block. "File too
        // large" is the system's own text for a file that goes over a size limit.
        const FullDisk disk(1000);
        // The single entry below fails three times, in this order: survey, summary, details.
        user.answers.expect(u"ZVLayout80.mdb"_s);
        user.answers.expect(u"zvtmpsummary.rtf: File too large"_s);
        user.answers.expect(u"zvtmpdetailed.rtf: File too large"_s);
        user.enter(digital, u"2"_s);
        // Printing tries to write the summary again, and fails again, instead of printing the text
        // from before the 2.
        user.answers.expect(u"zvtmpsummary.rtf: File too large"_s);
        user.chooseMenuItem(u"mnuPrint"_s); // not what the report said before
        user.window()->showMinimized(); // to make room on the disk
    }
    // Nothing has been retried yet, since the window is still minimized.
    QVERIFY(!user.reports(1, u"W_F_Digi"_s));
    // Showing the window brings the visible summary up to date; the details follow when their tab
    // is opened.
    user.window()->showNormal();
    QVERIFY(user.reports(0, u"Wired for digital user License : 32\n"_s));
    user.find<QTabWidget>(u"tabReport"_s)->setCurrentIndex(1);
    QVERIFY(user.reports(1, u"W_F_Digi"_s));
    QCOMPARE(user.slotsWith(u"W_F_Digi"_s), 2);
}

void TestWindow::licencesCannotBeCalculated()
{
    OpenWindow user;
    const QString survey = user.program.paths.glbLayoutDbPath;
    // The survey file is held open as long as the window is, and leaving has to release it. The
    // failed opening below must release it as well.
    QVERIFY(isHeldOpen(survey));
    user.click(u"cmdExit"_s);
    QVERIFY(!isHeldOpen(survey));
    user.mainWindow.ClearMainDetails();
    // So many phantom ports push the calculated analogue number below zero, which stops the window
    // from opening.
    user.program.site.glbAnalogPhantomPorts = 30000;
    user.answers.expect(u"are not supported"_s);
    user.answers.expect(u"Calculated Analog wired for value is negative."_s);
    LoadForms forms(user.program, user.mainWindow);
    forms.showRepackaging();
    // After the failure the user has to be back in the main window, with no half-built window left
    // over.
    QVERIFY(!user.window());
    QVERIFY(!isHeldOpen(survey));
    QVERIFY(user.mainWindow.isVisible());
}

/// Each load gives what it gives as the first of a run.
void TestWindow::laterLoads()
{
    OpenWindow user;
    // A snapshot of all that could carry over: both reports without their date line, each widget's
    // text or "hidden", and each row of the survey.
    const auto shown = [&] {
        QStringList texts = user.report(0) + user.report(1);
        texts.removeIf([](const QString &line) { return line.contains(u"Report Date"); });
        for (const QWidget *each : user.window()->findChildren<QWidget *>())
            texts.append(each->objectName() + u'=' + user.text(each->objectName()).value_or(u"hidden"_s));
        return texts + surveyRows(user.program.paths.glbLayoutDbPath, u"SELECT * FROM AllUEM"_s);
    };
    const QStringList first = shown();
    // large-older comes last because the window began with it, so the final snapshot can be
    // compared with the first. Before each load an allocation, a level and a toggled check box are
    // left behind as possible remains.
    for (const QString &capture : {u"small-later"_s, u"large-older"_s}) {
        user.allocate();
        user.choose(u"lstService"_s, u"Basic"_s);
        user.click(u"chkViewRawData"_s);
        user.click(u"cmdExit"_s);

        UserSettings &settings = user.program.settings;
        // Location and region are settings, not part of the load, so they are set for the next
        // sample before it is opened.
        settings.glbSiteLocation = CaptureFacts::of(capture).siteLocation();
        settings.glbSiteRegion =
            GetSiteFbpReference(user.program.paths, settings.glbSiteLocation, settings.glbFbpReference);
        QVERIFY(user.loadSample(capture));
        const Session session = Session::of(capture);
        // session.opened maps the names of controls to the texts they must show right after
        // opening.
        for (const auto &[name, text] : session.opened.asKeyValueRange())
            QCOMPARE(user.text(name), text);
    }
    QCOMPARE(shown(), first);
}

void TestWindow::reportArea()
{
    OpenWindow user;
    const int small = user.window()->height();
    QCOMPARE(user.text(u"tabReport"_s), std::nullopt);
    user.click(u"cmdPreView"_s);
    QCOMPARE(user.text(u"cmdPreView"_s), u"&Hide Report"_s);
    QVERIFY(user.window()->height() > small);

    user.find<QTabWidget>(u"tabReport"_s)->setCurrentIndex(1);
    QVERIFY(user.text(u"cmdSave_1"_s) && user.text(u"cmdPrint_1"_s));
    QVERIFY(!user.text(u"cmdSave_0"_s) && !user.text(u"cmdPrint_0"_s));
    user.click(u"cmdPreView"_s);
    // Hiding the report must give back exactly the former height, or the window would grow with
    // each use of the button.
    QCOMPARE(user.window()->height(), small);
}

void TestWindow::settings()
{
    // The settings have to be stored before the window opens, so this starts from RunningProgram
    // and loads the sample itself. OpenWindow's closing checks do not run here.
    RunningProgram user(u"small-older"_s);
    user.store.setText(u"UpgScreen"_s, u"Maximized"_s, u"2"_s);
    user.store.setText(u"UpgScreen"_s, u"PrintSLTCNT"_s, u"1"_s);
    QVERIFY(user.loadSample(u"small-older"_s));
    QVERIFY(user.window()->isMaximized());
    // A maximized window shows the report at once and offers no button to hide it.
    QVERIFY(user.text(u"tabReport"_s) && !user.text(u"cmdPreView"_s));
    QVERIFY(user.report(0).contains(u"Existing Switch Data"_s));
    user.click(u"chkViewRawData"_s);
    QVERIFY(!user.report(0).contains(u"Existing Switch Data"_s));

    user.window()->showNormal();
    // The change of window state may arrive later through the event loop, so this waits instead of
    // checking once.
    QTRY_VERIFY(!user.text(u"tabReport"_s) && user.text(u"cmdPreView"_s));
}

void TestWindow::bayFaceWindow()
{
    OpenWindow user;
    user.allocate();
    user.click(u"cmdSiteSurvey"_s);
    const QWidget *opened = shownWindow(u"frmLayout"_s);
    // A second request has to find the window that is already open, not make another one.
    user.chooseMenuItem(u"mnuSiteSurvey"_s);
    QVERIFY(opened && shownWindow(u"frmLayout"_s) == opened);

    LayoutWindow survey(shownWindow(u"frmLayout"_s));
    // This edit is in the grid but not saved. The allocation of 3 goes into the survey file at
    // once, while the edited card must reach the details no sooner than cmdSaveAll.
    survey.enterCard("grdSlots", "2", "QBZZ99AA");
    user.enter(digital, u"3"_s);
    QCOMPARE(user.slotsWith(u"W_F_Digi"_s), 3);
    QVERIFY(!user.reports(1, u"QBZZ99AA"_s));
    LayoutWindow(shownWindow(u"frmLayout"_s)).click("cmdSaveAll");
    QVERIFY(user.reports(1, u"QBZZ99AA"_s));

    survey.click("cmdExit");
    QVERIFY(!shownWindow(u"frmLayout"_s));
    user.click(u"cmdSiteSurvey"_s);
    QVERIFY(shownWindow(u"frmLayout"_s));
    // Leaving the repackaging window takes the open survey window with it.
    user.click(u"cmdExit"_s);
    QVERIFY(!shownWindow(u"frmLayout"_s));
    QVERIFY(user.mainWindow.isVisible());
}

/// Else the next command would place the cards anew, wherever the user has moved them meanwhile.
void TestWindow::pendingBoxReachesTheSurvey()
{
    OpenWindow user;
    user.allocate();
    user.typeInto(digital, u"3"_s);
    // The 3 is still pending here, and opening the survey has to place its cards first.
    user.chooseMenuItem(u"mnuSiteSurvey"_s);
    QCOMPARE(user.slotsWith(u"W_F_Digi"_s), 3);

    user.typeInto(digital, u"4"_s);
    const LayoutWindow survey(shownWindow(u"frmLayout"_s)); // the user clicks straight into it
    QCOMPARE(user.slotsWith(u"W_F_Digi"_s), 4);

    user.typeInto(digital, u"5"_s);
    user.answers.expect(u"repdet_large-older.rtf has been saved"_s);
    // Saving the details applies the pending 5, so the report is made with five cards.
    user.chooseMenuItem(u"mnuSaveDetails"_s);
    QCOMPARE(user.slotsWith(u"W_F_Digi"_s), 5);
}

/// Only Save changes a file that the user has named.
void TestWindow::namedSurveyStaysAsSaved()
{
    OpenWindow user;
    user.allocate();
    Database(user.program.paths.glbLayoutDbPath, secret(u"SurveyPassword"_s))
        .runScript(QString::fromLatin1(ProcessorInGroup0));
    tModuleTypeCodes &types = user.program.site.glbModuleTypes;
    types.sCoreNet = types.sNetwork;
    // Queues No for the question about the last changes before it leaves; that the question comes
    // is part of the test.
    const auto leaveWithoutSaving = [&](LayoutWindow &survey) {
        user.answers.expect(u"Do you wish to save last changes"_s, Answer::No);
        survey.click("cmdExit");
    };

    user.click(u"cmdSiteSurvey"_s);
    LayoutWindow survey(shownWindow(u"frmLayout"_s));
    survey.click("cmdSaveAs");
    // It is the first file this test saves, so value(0) is the one that the user named.
    const QString kept = user.savedFiles(u"*"_s).value(0);
    const QByteArray bytes = readWholeFile(kept);
    user.enter(digital, u"3"_s);
    QCOMPARE(user.slotsWith(u"W_F_Digi"_s), 3);
    // Together with the allocation above, this changes the open survey in two ways, and neither
    // may reach the named file.
    LayoutWindow(shownWindow(u"frmLayout"_s)).turnTo(14);
    survey.click("chkCPU");
    leaveWithoutSaving(survey);
    QVERIFY(readWholeFile(kept) == bytes);

    user.click(u"cmdSiteSurvey"_s);
    LayoutWindow again(shownWindow(u"frmLayout"_s));
    user.answers.expect(u"Open Site-Survey File"_s, kept);
    again.click("cmdLoadNew");
    leaveWithoutSaving(again);
    QVERIFY(readWholeFile(kept) == bytes);
    // The named file was saved with 2 digital cards. Loading it and leaving without saving keeps
    // the 3 in the order's own survey.
    QCOMPARE(user.slotsWith(u"W_F_Digi"_s), 3);
}

/// An order must not lose its layout, or take that of another customer, without a word.
void TestWindow::otherSurveyOpened()
{
    OpenWindow user;
    user.allocate();
    user.click(u"cmdSiteSurvey"_s);
    const auto press = [](const char *button) { LayoutWindow(shownWindow(u"frmLayout"_s)).click(button); };
    // Makes a survey file from a sample, alters it with the given statements, and loads it through
    // the file box. It becomes the order's survey with cmdSaveAll.
    const auto open = [&](const char *capture, const char *statements = "") {
        const QString file = SampleLayout::makeFile(QString::fromLatin1(capture), capture, statements);
        user.answers.expect(u"Open Site-Survey File"_s, file);
        press("cmdLoadNew");
    };

    open("large-older", "UPDATE AllUEM SET CardID = 'QBZZ99AA' WHERE SlotID = 2");
    press("cmdSaveAll");
    QVERIFY(user.reports(1, u"QBZZ99AA"_s));
    // The loaded sample has 2 analogue and 3 digital cards, against the 1 and 2 of allocate().
    // Cancel has to stop the upload without a file.
    user.answers.expect(
        u"\r - It has 2 slots wired for analogue and 3 for digital users, where 1 and 2 are allocated\r"_s,
        Answer::Cancel);
    user.answers.expect(u"Zarvello did not create an ZVI file"_s);
    user.click(u"cmdGenUpLoad"_s);
    QCOMPARE(user.savedFiles(u"*"_s), QStringList());

    // To have them in this survey, too, the user types a number again, or places them by hand.
    user.enter(digital, u"2"_s);
    QCOMPARE(user.slotsWith(u"W_F_Anal"_s), 1);
    QCOMPARE(user.slotsWith(u"W_F_Digi"_s), 2);
    open("large-older");
    press("cmdSaveAll");
    LayoutWindow survey(shownWindow(u"frmLayout"_s));
    QCOMPARE(survey.texts({"lbWFAnalogIni", "lbWFDigitalIni"}), u"1 slots to fit, 2 slots to fit"_s);
    // Takes out one card here and one after turnTo(2), so that the digital ones fall from 3 to the
    // 2 that are allocated.
    survey.enterCard("grdSlots", "10", "UNEQUIPPED");
    survey.turnTo(2);
    survey.enterCard("grdSlots", "4", "UNEQUIPPED");
    survey.click("cmdSaveAll");
    QCOMPARE(user.slotsWith(u"W_F_Digi"_s), 2);

    // The cards of another customer, in the right number.
    open("large-older", "UPDATE SystemProfile SET SystemID = '4711'");
    press("cmdSaveAll");
    user.enter(digital, u"3"_s);
    // The two breaks after this point show that it is the last one in the list: the numbers agree
    // and are not complained about. The upload then goes ahead.
    user.answers.expect(u"\r - It is of the system 4711\r\r"_s);
    user.answers.expect(u"ZVI file saved"_s);
    user.click(u"cmdGenUpLoad"_s);

    // Back with the order's own survey, the upload asks about the existing file and no longer
    // about the system.
    press("cmdOwnSurvey");
    press("cmdSaveAll");
    user.enter(digital, u"2"_s);
    user.answers.expect(u"already exists"_s, Answer::Yes);
    user.answers.expect(u"ZVI file saved"_s);
    user.click(u"cmdGenUpLoad"_s);
}

/// All that comes from the survey takes it as it was saved.
void TestWindow::unsavedSurveyEdits()
{
    OpenWindow user;
    user.allocate();
    user.click(u"cmdSiteSurvey"_s);
    LayoutWindow(shownWindow(u"frmLayout"_s)).enterCard("grdSlots", "2", "QBZZ99AA");
    // An empty refusal means that the command ends without a message after Cancel.
    const struct {
        QString item;
        QString work;
        QString refusal;
        QString success;
    } outputs[] = {
        {u"mnuGenerateUpload"_s, u"create the ZVI file"_s, u"Zarvello did not create an ZVI file"_s,
            u"ZVI file saved"_s},
        {u"mnuSaveDetails"_s, u"save the details report"_s, u"Zarvello did not save the details report"_s,
            u"has been saved"_s},
        {u"mnuBOM"_s, u"save the KVT BOM"_s, {}, u"KVT BOM has been Saved"_s},
    };
    for (const auto &output : outputs) {
        // The blank line right after this point shows that no other objection follows it.
        user.answers.expect(
            u"\r - Its last changes are not saved, and would be missing\r\rDo you want to %1 with"_s.arg(output.work),
            Answer::Cancel);
        if (!output.refusal.isEmpty())
            user.answers.expect(output.refusal);
        user.chooseMenuItem(output.item);
    }
    QCOMPARE(user.savedFiles(u"*"_s), QStringList());

    LayoutWindow(shownWindow(u"frmLayout"_s)).click("cmdSaveAll");
    // Once the survey is saved, the same three commands run through without the question.
    for (const auto &output : outputs) {
        user.answers.expect(output.success);
        user.chooseMenuItem(output.item);
    }
}

void TestWindow::processorMove()
{
    OpenWindow user;
    user.allocate();
    const QString file = user.program.paths.glbLayoutDbPath;
    Database(file, secret(u"SurveyPassword"_s)).runScript(QString::fromLatin1(ProcessorInGroup0));
    tModuleTypeCodes &types = user.program.site.glbModuleTypes;
    types.sCoreNet = types.sNetwork;
    // The cards of two neighbouring slots in slot order: from 5 means slots 5 and 6.
    const auto cardsIn = [&](int module, int from) {
        return surveyRows(file,
            u"SELECT CardID FROM AllUEM WHERE Module_ID = %1 AND Slot_No BETWEEN %2 AND %2 + 1 ORDER BY Slot_No"_s
                .arg(module)
                .arg(from));
    };
    const QStringList loops = cardsIn(13, 5);
    // If both pairs held the same cards, the comparison after the move would prove nothing.
    QVERIFY(cardsIn(13, 0) != loops);

    user.click(u"cmdSiteSurvey"_s);
    LayoutWindow survey(shownWindow(u"frmLayout"_s));
    survey.turnTo(14);
    survey.click("chkCPU");
    survey.click("cmdSaveAll");
    // The pair from slots 5 and 6 now stands in slots 0 and 1.
    QCOMPARE(cardsIn(13, 0), loops);

    // The loaded site knows nothing of another customer's cards, nor of those in an older survey of its own.
    user.program.site.glbMsdlCards.append({.sGroup = u"0"_s, .sDnum = u"15"_s, .sCardId = u"NEW"_s});
    // Sorted by name and without reserved or empty slots, the list stays equal when cards merely
    // move, and differs when one is lost or added.
    const auto allCards = [&] {
        return surveyRows(
            file, u"SELECT CardID FROM AllUEM WHERE CardID NOT IN ('RESERVED', 'UNEQUIPPED') ORDER BY 1"_s);
    };
    // The quoted value makes the survey another system's; the bare column name sets the field to
    // itself and leaves it this site's own.
    for (const char *systemId : {"'4711'", "SystemID"}) {
        user.answers.expect(u"Open Site-Survey File"_s,
            SampleLayout::makeFile(u"other.mdb"_s, "large-older",
                (QByteArray(ProcessorInGroup0) + "UPDATE SystemProfile SET SystemID = " + systemId
                    + "; UPDATE AllUEM SET CardID = 'OTHER', CardIDInit = 'OTHER' "
                      "WHERE Module_ID = 13 AND Slot_No = 9")
                    .constData()));
        survey.click("cmdLoadNew");
        survey.click("cmdSaveAll");
        const QStringList cards = allCards();
        survey.turnTo(14);
        survey.click("chkCPU");
        survey.click("cmdSaveAll");
        // OTHER has to survive the move, and NEW, known just to the loaded site, must not slip in.
        QCOMPARE(allCards(), cards);
    }
}

/// The builder gets as far as the network modules.
void TestWindow::surveyCannotBeBuilt()
{
    OpenWindow user;
    user.click(u"cmdExit"_s);
    // No spare slots and an emptied table make the builder fail partway.
    user.program.site.glbSpareIpeSlots = 0;
    Database(user.program.paths.glbMainDbPath, secret(u"DatabasePassword"_s)).execute(u"DELETE FROM MSDL_SLOTS"_s);
    user.answers.expect(u"are not supported"_s);
    user.answers.expect(u"unable to generate a Details Report"_s); // of the builder, then of the report
    user.answers.expect(u"unable to generate a Details Report"_s);
    LoadForms forms(user.program, user.mainWindow);
    forms.showRepackaging();
    // The summary does without the survey and is still made, while the details stay empty and the
    // commands that need them are barred.
    QVERIFY(!user.report(0).isEmpty());
    QCOMPARE(user.report(1), QStringList());
    for (const QString &item : {u"mnuSiteSurvey"_s, u"mnuBOM"_s, u"mnuSaveDetails"_s})
        QVERIFY(!user.chooseMenuItem(item));

    // The upload can still be started, and has to end in its own error without leaving a file.
    user.answers.expect(u"Zarvello is unable to generate the ZVI file"_s);
    user.click(u"cmdGenUpLoad"_s);
    QVERIFY(user.saveInfo().startsWith(u"An error has prevented Zarvello from saving the following ZVI file: /"));
    QCOMPARE(user.savedFiles(u"*"_s), QStringList());
}

/// Where the level cannot be chosen, the first box would be the first to get the focus.
void TestWindow::untouchedBoxStaysEmpty()
{
    OpenWindow user(u"large-later"_s);
    user.click(u"cmdExit"_s);
    user.program.load.glbOperationDescription = u"Site Survey"_s;
    LoadForms forms(user.program, user.mainWindow);
    forms.showRepackaging();
    // Zero is a valid entry. Entering it moves the focus about, and the digital box must not take
    // on a number of its own by that.
    QVERIFY(user.enter(analogue, u"0"_s));
    QVERIFY(!user.find(u"lstService"_s)->isEnabled());
    QCOMPARE(user.text(digital), QString());
}

// QTEST_MAIN creates the QApplication that widgets and the clipboard need. The moc file is
// included below because a Q_OBJECT class is defined in this source file.
QTEST_MAIN(TestWindow)
#include "testwindow.moc"
