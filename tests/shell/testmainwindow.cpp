/*
 * Tests how the program starts, and how its main window behaves, by acting as the user would. A
 * test queues the boxes it expects, and what to do in the next window, before the call that brings
 * them up, because that call may not return until the dialogs are answered. startUp() then runs
 * with the arguments of a command line, or the test works on the window alone. Settings pass from
 * one start to the next through the store, so a test can prepare a start by writing there. Most
 * tests end by comparing failures() with an empty list.
 */
#include "app/common/referencedata.h"
#include "app/refdata/releases.h"
#include "app/shell/datafolder.h"
#include "app/shell/frmmain.h"
#include "app/shell/startup.h"
#include "tests/shell/newuser.h"
#include "tests/support/fixturefile.h"

#include <cerrno>
#include <QComboBox>
#include <QLabel>
#include <QLockFile>
#include <QMenu>
#include <QScopeGuard>
#include <QTextBrowser>
#include <sys/file.h>
#include <sys/syscall.h>
#include <unistd.h>

using namespace Qt::StringLiterals;

// Read at each call of flock(), so a test can switch the behaviour while it runs. It has to be
// true again when a test ends, or the lock files of later tests would meet a drive without locks.
static bool driveHasLocks = true;

/// In place of the system's own, for this program and its libraries.
extern "C" int flock(int file, int operation) noexcept
{
    // Goes straight to the kernel, since a call of flock() by name would land in this same
    // function and recurse without end.
    if (driveHasLocks)
        return int(syscall(SYS_flock, file, operation));
    // Keeps to the convention of the real call: -1 as the result and the reason in errno.
    errno = ENOLCK;
    return -1;
}

// Qt Test runs the slots in the order of declaration, and cleanup() after each one, or after each
// row where there is a _data slot. Every test makes its own MainWindow, so none relies on what an
// earlier one did.
class TestMainWindow : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void cleanup();
    void secondStart_data();
    void secondStart();
    void startInsistsOnDefaults();
    void startGivenUp();
    void fileOfTheCommandLine();
    void extractionOfTheCommandLine();
    void regions_data();
    void regions();
    void savedFiles();
    void focusWhenBack();
    void escStopsTheLoad();
    void helpPages();
    void closing();
    void oneLoadAtATime();
    void homeThatCannotBeWritten();
    void damagedReleaseDatabase();
    void emptyVersionTable();
    void updatedReferenceData();
};

namespace {

// A user whose site is set in memory only. A start goes by what is stored: without storeDefaults()
// it still asks for the site, as startInsistsOnDefaults() shows.
struct MainWindow : NewUser {
    MainWindow() { program.settings.glbSiteLocation = u"France"_s; }

    /// What all later starts find.
    void storeDefaults()
    {
        // The site is kept in scrambled form, so it has to go through the same function that the
        // program uses. With the site and an e-mail address stored, a start has nothing left to
        // ask.
        store.setText(u"Environment"_s, u"Site61"_s, ScrambleSiteValue(u"France"_s));
        store.setText(u"Environment"_s, u"UserEmailAddress"_s, u"jane@acme.com"_s);
    }

    QString text(const QString &label) const { return control<QLabel>(&window, label)->text(); }

    // The program is a member of the base class, so it is ready before the window that is built on
    // it and is destroyed after it.
    frmMain window{program};
};

// Takes only the window, so that it can be handed to inNextWindow() as it is.
void pressOk(const QWidget *window)
{
    press(window, u"cmd_ok"_s);
}

}

/// Once the program was told to end, no event loop runs until the main one has.
void TestMainWindow::cleanup()
{
    // The timer fires as soon as the loop runs, so exec() returns at once. Running the main loop
    // is what clears the request to end; without it, the dialogs and waits of the next test would
    // return immediately.
    QTimer::singleShot(0, [] { QCoreApplication::exit(); });
    QCoreApplication::exec();
}

// isOpen is also the expected result: an open program refuses the second start. The row cut off on
// another computer shows that, where locks work, the name left in the file does not block a start
// once nobody holds the lock.
void TestMainWindow::secondStart_data()
{
    QTest::addColumn<QString>("computer");
    QTest::addColumn<bool>("isOpen"); // or else was cut off
    QTest::addColumn<bool>("locks"); // the drive has some
    QTest::addColumn<QString>("message");
    // QLockFile writes this same name into its files, so such a row looks like a lock taken on
    // this computer.
    const QString here = QSysInfo::machineHostName();
    const QString openThere = u"open on the computer other-pc"_s;
    QTest::newRow("open here") << here << true << true << QString();
    QTest::newRow("open on another computer") << u"other-pc"_s << true << true << openThere;
    QTest::newRow("cut off on another computer") << u"other-pc"_s << false << true << QString();
    QTest::newRow("open here, without locks") << here << true << false << QString();
    QTest::newRow("open on another computer, without locks") << u"other-pc"_s << true << false << openThere;
    QTest::newRow("cut off here, without locks") << here << false << false << QString();
}

/// All computers of the user may have the same home folder.
void TestMainWindow::secondStart()
{
    QFETCH(QString, computer);
    QFETCH(bool, isOpen);
    QFETCH(bool, locks);
    QFETCH(QString, message);
    driveHasLocks = locks;
    // A failing check returns from the test early, and the guard resets the switch in that case,
    // too.
    const auto withLocks = qScopeGuard([] { driveHasLocks = true; });
    MainWindow user;
    const QString path = workFile(u"Zarvello.lock"_s);
    QLockFile first(path);
    // Where the program was cut off, nobody takes the lock, and only the file written below is
    // left behind.
    QVERIFY(!isOpen || first.tryLock());
    QFile file(path);
    // The file is rewritten in place, so a lock held through the first object remains on it. Such
    // a lock belongs to the file as that object opened it, and closing this other handle does not
    // release it.
    QVERIFY(file.open(QIODevice::WriteOnly));
    // Process 1 exists but is not this program. The row cut off here, without locks, thus shows
    // that a running process of that number is not enough to count as an open program.
    const QByteArray process = isOpen ? QByteArray::number(QCoreApplication::applicationPid()) : "1";
    const QByteArray program = QFileInfo(QCoreApplication::applicationFilePath()).fileName().toLocal8Bit();
    // The order is that of QLockFile: process, program and computer, then the identifiers of the
    // machine and of its start.
    file.write(process + '\n' + program + '\n' + computer.toLocal8Bit() + "\nits identifier\nits start\n");
    file.close();

    if (!message.isEmpty())
        user.answers.expect(message);
    // The same process can play the second start, because flock() treats a file that was opened
    // twice as having two owners.
    QLockFile second(path);
    QCOMPARE(runsAlready(second), isOpen);
    QCOMPARE(second.isLocked(), !isOpen);
    QCOMPARE(user.failures(), QStringList());
}

// The start goes round three times: OK without a site, OK with a site but no personal details, and
// OK with both. Answers and window actions are queued in the order in which the start will use
// them.
void TestMainWindow::startInsistsOnDefaults()
{
    MainWindow user;
    user.answers.expect(u"Please, select your Site Location First"_s);
    user.inNextWindow(pressOk);
    user.answers.expect(u"Please, select your Site Location First"_s);
    user.inNextWindow([](const QWidget *defaults) {
        control<QComboBox>(defaults, u"cbCountry"_s)->setCurrentText(u"France"_s);
        pressOk(defaults);
    });
    user.answers.expect(u"Please, click <Change...> to complete \ryour personal details first"_s);
    // The three answers are queued only here because the button asks for them while it is being
    // pressed. A failed QVERIFY inside the function leaves only the function, not the test.
    user.inNextWindow([&](const QWidget *defaults) {
        QVERIFY(control<QWidget>(defaults, u"fraPreferedComSettings"_s)->isHidden());
        user.answers.expect(u"Name"_s, u"Jane"_s);
        user.answers.expect(u"Company"_s, u"Acme"_s);
        user.answers.expect(u"Email"_s, u"jane@acme.com"_s);
        press(defaults, u"cmdUserModif"_s);
        pressOk(defaults);
    });
    // Returns only after the rounds queued above. The region is derived from the site: France
    // gives EUROPE.
    QVERIFY(startUp(user.program, user.window, {}));
    QCOMPARE(user.program.settings.glbSiteRegion, u"EUROPE"_s);
    QVERIFY(!user.program.state.glbStartingUp);
    QCOMPARE(user.failures(), QStringList());

    // The next start asks nothing.
    QVERIFY(startUp(user.program, user.window, {}));
    QCOMPARE(user.failures(), QStringList());
}

void TestMainWindow::startGivenUp()
{
    MainWindow user;
    // Both rounds are queued before the start. Answering No leads back to the question for the
    // site, and Yes in the second round makes startUp() return false.
    for (const Answer exits : {Answer::No, Answer::Yes}) {
        user.answers.expect(u"Please, select your Site Location First"_s);
        user.inNextWindow([](const QWidget *defaults) { press(defaults, u"cmd_cancel"_s); });
        user.answers.expect(u"Are you sure you want to exit?"_s, exits);
    }
    QVERIFY(!startUp(user.program, user.window, {}));
    QCOMPARE(user.failures(), QStringList());
}

/// It loads once, when the window shows, without the Load File dialog.
void TestMainWindow::fileOfTheCommandLine()
{
    MainWindow user;
    user.storeDefaults();
    // The text is no log that can be loaded, so each attempt to load it shows a box, and the boxes
    // tell how many attempts there were.
    const FixtureFile log("no print of a switch\r\n");
    QVERIFY(startUp(user.program, user.window, {u"/l"_s, log.path()}));
    // Queued after startUp(), because the start only notes the file; loading waits for the window.
    user.answers.expect(u"Unable to LOAD the .LOG file"_s);
    user.window.show();
    // The load runs from the event loop after show() has returned, so the test has to wait for its
    // box.
    QTRY_COMPARE(user.answers.shown.size(), 1);
    // A second load would bring a second box, for which no answer is queued.
    user.window.hide();
    user.window.show();
    QCoreApplication::processEvents();
    // The name is remembered although the load failed.
    QCOMPARE(user.store.text(u"LOGFile"_s, u"LastFileName"_s), log.path());
    QCOMPARE(user.failures(), QStringList());
}

void TestMainWindow::extractionOfTheCommandLine()
{
    MainWindow user;
    user.storeDefaults();
    // The two values are the port and the speed. The port ends up in the store, while the speed is
    // found in the serial settings of this run.
    QVERIFY(startUp(user.program, user.window, {u"/x"_s, u"3"_s, u"1200"_s}));
    user.window.show();
    QCoreApplication::processEvents();
    QCOMPARE(user.store.text(u"Properties"_s, u"CommPort"_s), u"3"_s);
    QCOMPARE(user.program.line.glbSerial.lgBauds, 1200);
    // The window stays hidden even after show() as long as the connection details are open.
    // Cancelling them brings it back.
    QVERIFY(!user.window.isVisible());
    QVERIFY(IsAddressBookAvailable(user.program.settings.glbDefaultPaths[DefaultPath::AddressBook]));

    // The cast gives null if another kind of window is in front, which the next check reports.
    auto *details = qobject_cast<frmProperty *>(windowInFront());
    QVERIFY(details);
    press(details, u"cmdCancel"_s);
    QVERIFY(user.window.isVisible());
    QCOMPARE(user.failures(), QStringList());
}

// The name of a row is also its input: regions() uses it as the region of the loaded site.
// Renaming a row therefore changes what is tested.
void TestMainWindow::regions_data()
{
    QTest::addColumn<QString>("label");
    QTest::addColumn<QString>("identifier");
    QTest::addColumn<bool>("hasPackageLists");
    QTest::newRow("NA") << u"Serial No."_s << u"4711"_s << false;
    QTest::newRow("JAPAN") << u"Site ID."_s << u"ABC123"_s << false;
    QTest::newRow("EUROPE") << u"Site ID."_s << u"ABC123"_s << true;
}

void TestMainWindow::regions()
{
    QFETCH(bool, hasPackageLists);
    MainWindow user;
    LoadedSite &site = user.program.site;
    site.glbRelease = u"27.00"_s;
    // The two releases differ on purpose, so that the check of the label can tell which of them is
    // shown.
    site.glbReleaseDisplay = u"4.00"_s;
    site.glbSerialNo = u"4711"_s;
    site.glbSiteId = u"ABC123"_s;
    user.program.load.glbLoadRegion = QString::fromLatin1(QTest::currentDataTag());
    user.window.ShowMainDetails(true);
    // QTEST compares with the column of that name in the current row. NA is known by its serial
    // number, the other two regions by their site ID.
    QTEST(user.text(u"lbSiteId"_s), "label");
    QTEST(user.text(u"pnlSiteId"_s), "identifier");
    QCOMPARE(user.text(u"pnlRelease"_s), u"4.00"_s);
    QCOMPARE(control<QAbstractButton>(&user.window, u"cmd_print"_s)->isEnabled(), hasPackageLists);
    QCOMPARE(control<QAction>(&user.window, u"fil_print"_s)->isEnabled(), hasPackageLists);
    // A menu is itself visible only while it is popped up. Whether it is offered at all is a
    // property of its action.
    QCOMPARE(control<QMenu>(&user.window, u"upgrade"_s)->menuAction()->isVisible(), hasPackageLists);
}

// The warning needs both the failed state and the true argument: with false the same state gives
// the bare text. The second call also shows that the text is replaced, not added to.
void TestMainWindow::savedFiles()
{
    MainWindow user;
    const QString warning = u"\nWARNING: no 'ZVI' file saved"_s;
    user.program.state.glbSaveState = SaveState::SummaryFailed;
    user.window.showSaveInfo(u"Report saved"_s, true);
    QCOMPARE(user.text(u"ReportSaveInfo"_s), u"Report saved"_s + warning);
    user.window.showSaveInfo(u"Report saved"_s, false);
    QCOMPARE(user.text(u"ReportSaveInfo"_s), u"Report saved"_s);
    user.window.ClearMainDetails();
    // isHidden() asks about the label itself. The window is never shown here, so isVisible() would
    // be false in any case.
    QVERIFY(control<QLabel>(&user.window, u"ReportSaveInfo"_s)->isHidden());
}

/// The system may activate the window when it has just been hidden.
void TestMainWindow::focusWhenBack()
{
    MainWindow user;
    user.window.show();
    QVERIFY(QTest::qWaitForWindowActive(&user.window));
    user.window.hide();
    // Imitates the late activation while the window is hidden. Showing it again must still put the
    // focus on the button for loading.
    QApplication::setActiveWindow(&user.window);
    user.window.show();
    QVERIFY(QTest::qWaitForWindowActive(&user.window));
    QVERIFY(control<QWidget>(&user.window, u"cmd_loadLOG"_s)->hasFocus());
}

void TestMainWindow::escStopsTheLoad()
{
    MainWindow user;
    user.window.show();
    LoadForms forms(user.program, user.window);
    forms.showWaitPanel(u"Zarvello"_s, u"a.log"_s);
    QVERIFY(!forms.aborted());
    QWidget *panel = QApplication::activeModalWidget();
    closeByUser(panel); // stops the load, too; the panel stays until that has happened
    QVERIFY(panel->isVisible());
    QVERIFY(user.program.load.glbAbortLoad);
    // Takes back the request made by closing, so that the next check can succeed only through the
    // Esc key.
    user.program.load.glbAbortLoad = false;
    QTest::keyClick(panel, Qt::Key_Escape);
    QVERIFY(forms.aborted());
    forms.hideWaitPanel();
    QVERIFY(!QApplication::activeModalWidget());
}

void TestMainWindow::helpPages()
{
    MainWindow user;
    QStringList pages;
    // Records the page that F1 opens for a window, then closes the help and the window, so that
    // the next round starts without either.
    const auto pressF1 = [&](QWidget *window) {
        QVERIFY(QTest::qWaitForWindowActive(window));
        QTest::keyClick(window, Qt::Key_F1);
        // The help is a window of its own, so it is looked for among the top-level windows by the
        // text browser in it.
        for (const QWidget *each : QApplication::topLevelWidgets())
            if (const auto *page = each->findChild<QTextBrowser *>())
                pages.append(page->source().fileName());
        closeHelp();
        closeByUser(window);
    };
    user.window.show();
    // No start runs in this test, so the folders are set by hand to one that exists.
    user.program.settings.glbDefaultPaths.fill(user.home());
    // Pressing the button does not return while the Load File dialog is open, so F1 has to be
    // queued. The other two windows let the call return and are handled afterwards.
    user.inNextWindow(pressF1);
    press(&user.window, u"cmd_loadLOG"_s);
    control<QAction>(&user.window, u"fil_defaults"_s)->trigger();
    pressF1(windowInFront());
    press(&user.window, u"cmd_load22extract"_s);
    pressF1(windowInFront());
    QCOMPARE(pages, (QStringList{u"load.html"_s, u"defaults.html"_s, u"connections.html"_s}));
    QCOMPARE(user.failures(), QStringList());
}

void TestMainWindow::closing()
{
    MainWindow user;
    // One temporary file and one that must outlive the program. Refusing to exit leaves both
    // alone, and exiting removes only site.tmp.
    for (const QString &name : {u"site.tmp"_s, u"known_hosts"_s})
        QVERIFY(QFile(workFile(name)).open(QIODevice::WriteOnly));
    user.window.show();
    user.answers.expect(u"Are you sure you want to exit?"_s, Answer::No);
    closeByUser(&user.window);
    QVERIFY(user.window.isVisible());
    QVERIFY(QFile::exists(workFile(u"site.tmp"_s)));

    user.answers.expect(u"Are you sure you want to exit?"_s, Answer::Yes);
    closeByUser(&user.window);
    QVERIFY(!user.window.isVisible());
    QVERIFY(!QFile::exists(workFile(u"site.tmp"_s)));
    QVERIFY(QFile::exists(workFile(u"known_hosts"_s)));
    QCOMPARE(user.failures(), QStringList());
}

void TestMainWindow::oneLoadAtATime()
{
    MainWindow user;
    user.window.show();
    user.program.settings.glbDefaultPaths.fill(user.home());
    bool secondBegan = false;
    // Runs while the first load is waiting in its dialog, and tries to begin another from there.
    user.inNextWindow([&](QWidget *first) {
        // The timer is set before the second press. If that opened a dialog, the timer would run
        // in its loop and find another window in front; if it is refused, the timer runs later and
        // finds the first. The pointer is captured by value, as the parameter is gone by then.
        QTimer::singleShot(0, first, [&, first] { // runs inside a second load, or else after it was refused
            QWidget *front = QApplication::activeModalWidget();
            secondBegan = front != first;
            closeByUser(front);
            closeByUser(first);
        });
        press(&user.window, u"cmd_loadLOG"_s);
        // While a load runs, the button is not the default one; it becomes so again once the first
        // load has ended.
        QVERIFY(!control<QPushButton>(&user.window, u"cmd_loadLOG"_s)->isDefault());
    });
    press(&user.window, u"cmd_loadLOG"_s);
    QVERIFY(!secondBegan);
    QCOMPARE(user.failures(), QStringList());
    QVERIFY(control<QPushButton>(&user.window, u"cmd_loadLOG"_s)->isDefault());
}

/// A new user gets one box, and the program ends.
void TestMainWindow::homeThatCannotBeWritten()
{
    MainWindow user;
    // /dev/null is a device, so no folder can be made below it, whatever rights the user has. That
    // gives the same error everywhere.
    setFolders(installedFile({}), u"/dev/null/home"_s);
    user.answers.expect(u"/dev/null/home/ZVFiles: Not a directory"_s);
    QVERIFY(!startUp(user.program, user.window, {}));
    QCOMPARE(user.failures(), QStringList());
}

void TestMainWindow::damagedReleaseDatabase()
{
    MainWindow user;
    user.storeDefaults();
    // Written before the start, which keeps a release database that it finds, as
    // updatedReferenceData() shows. The damage therefore stays in place.
    writeWholeFile(workFile(u"ZVFiles/ZvRelease.mdb"_s), "This is no database, and long enough to tell.");
    user.answers.expect(u"ZvRelease.mdb"_s);
    QVERIFY(startUp(user.program, user.window, {}));
    // The start succeeds in spite of the box, and the Load File dialog still opens.
    user.inNextWindow([](const QWidget *dialog) { press(dialog, u"cmdCancel"_s); });
    press(&user.window, u"cmd_loadLOG"_s);
    QCOMPARE(user.failures(), QStringList());
}

void TestMainWindow::emptyVersionTable()
{
    MainWindow user;
    const DataPaths paths = prepareDataFolder();
    // Empties the table in the user's copy, whose path prepareDataFolder() returned. An empty
    // table is reported by a box and an empty result.
    referenceDatabase(paths.glbMainDbPath).execute(u"DELETE FROM VERSIONLD22"_s);
    user.answers.expect(u"VERSION table is empty"_s);
    QVERIFY(LoadVersionTable(paths).isEmpty());
    QCOMPARE(user.failures(), QStringList());
}

/// The reference data is that beside the program, whatever another copy of it has left. The releases are kept: the user
/// may have added some.
void TestMainWindow::updatedReferenceData()
{
    const MainWindow user;
    const DataPaths paths = prepareDataFolder();
    for (const QString &own :
        {paths.glbMainDbPath, paths.glbReleaseDbPath, paths.glbEngCodeDbPath, paths.glbScriptsDbPath})
        writeWholeFile(own, "newer, of another copy");

    // The second call finds four files that differ from the installed ones. It has to replace
    // three of them and leave the releases as they are.
    prepareDataFolder();
    QCOMPARE(readWholeFile(paths.glbReleaseDbPath), "newer, of another copy"_ba);
    for (const QString &own : {paths.glbMainDbPath, paths.glbEngCodeDbPath, paths.glbScriptsDbPath})
        QVERIFY2(readWholeFile(own) == readWholeFile(installedFile(u"ZVFiles/"_s + QFileInfo(own).fileName())),
            qPrintable(own));
}

// Creates the QApplication that widgets need. The moc file is included below because the class
// with Q_OBJECT is defined in this source file.
QTEST_MAIN(TestMainWindow)
#include "testmainwindow.moc"
