/*
 * Tests how the user's defaults are loaded, changed in their dialog and stored. A test writes keys
 * to the store or works on the open dialog, then looks at the settings in memory, at the store, or
 * at what a fresh loadSystemDefaults() makes of it. What is typed in the dialog counts only after
 * OK, and a refused OK leaves the dialog open. Boxes and prompts are queued before the step that
 * brings them up, and each test ends with a check that failures() is empty.
 */
#include "app/shell/frmsystemdefaults.h"
#include "tests/shell/newuser.h"

#include <QCheckBox>
#include <QComboBox>
#include <QLabel>
#include <QScopeGuard>
#include <QSignalSpy>

using namespace Qt::StringLiterals;

class TestSystemDefaults : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void firstStart();
    void olderKeys();
    void missingFolders();
    void oddlyWrittenFolders();
    void storedByOk();
    void emptyFolderRow();
    void accessCode();
    void maxBuffer();
    void badAddress();
    void lostComponent();
};

namespace {

const QString environment = u"Environment"_s;

// A user who can open the dialog more than once. The acceptance of the administrator's password is
// kept here and not in the dialog, so a dialog opened later is given it, too.
struct OpenDialog : NewUser {
    frmSystemDefaults *open() { return m_slot.load(program, adminAccepted); }
    bool isOpen() const { return m_slot.get(); }
    bool adminAccepted = false;

private:
    // Declared last, so it is destroyed first, while the flag and the program that were passed to
    // it still exist.
    FormSlot<frmSystemDefaults> m_slot;
};

void chooseSite(const QWidget *dialog, const QString &site)
{
    control<QComboBox>(dialog, u"cbCountry"_s)->setCurrentText(site);
}

}

void TestSystemDefaults::firstStart()
{
    OpenDialog user;
    const QWidget *dialog = user.open();
    const UserSettings &settings = user.program.settings;
    const QString documents = user.home() + u"/Documents"_s;
    // With nothing stored, the three folders for files fall back to Documents, while the address
    // book lies in the program's own data folder.
    for (const int files : {DefaultPath::LogFiles, DefaultPath::OrderFiles, DefaultPath::SummaryReports})
        QCOMPARE(settings.glbDefaultPaths[files], documents);
    QCOMPARE(settings.glbDefaultPaths[DefaultPath::AddressBook], workFile(u"ZVFiles"_s));
    QCOMPARE(settings.glbLogExtension, u"LOG"_s);
    QCOMPARE(settings.glbMaxBuffer, 1000);
    // Joined, the two are empty only if both are.
    QCOMPARE(settings.glbSiteLocation + settings.glbSiteRegion, QString());
    QVERIFY(!hasEmailAddress(settings.glbUser));
    QCOMPARE(
        control<QLabel>(dialog, u"lbPreferedComSettingsValues"_s)->text(), u"9600, 8, n, 1\nFlow: None\nEcho: off"_s);
    const auto *sites = control<QComboBox>(dialog, u"cbCountry"_s);
    // No site is preselected, so the user has to choose one. The list leaves out entries that
    // begin with DSN.
    QCOMPARE(sites->currentIndex(), -1);
    QVERIFY(sites->findText(u"France"_s) >= 0);
    QVERIFY(sites->findText(u"DSN"_s, Qt::MatchStartsWith) < 0);
    QCOMPARE(user.failures(), QStringList());
}

/// Earlier versions kept the folders under other names, or had one for all files.
void TestSystemDefaults::olderKeys()
{
    OpenDialog user;
    // The folders have to exist: one that is missing would be replaced by Documents, as
    // missingFolders() shows.
    const QTemporaryDir common;
    const QTemporaryDir orders;
    user.store.setText(environment, u"DfltDir"_s, common.path());
    // The key for a single kind of file goes before the common folder. The logs have no key of
    // their own here and get the common one.
    user.store.setText(environment, u"PathZVI"_s, orders.path());
    // Lower case and a trailing space are accepted: "france " is found as France, and the region
    // EUROPE follows from it.
    user.store.setText(environment, u"Site"_s, ScrambleSiteValue(u"france "_s));
    user.store.setText(u"Properties"_s, u"Bauds"_s, u"1200"_s);
    // A decimal comma is read, too: "1,5" becomes 1.5.
    user.store.setText(u"Properties"_s, u"Stopbit"_s, u"1,5"_s);
    const SystemDefaults defaults = loadSystemDefaults(user.program);
    QCOMPARE(user.program.settings.glbDefaultPaths[DefaultPath::LogFiles], common.path());
    QCOMPARE(user.program.settings.glbDefaultPaths[DefaultPath::OrderFiles], orders.path());
    QCOMPARE(user.program.settings.glbSiteLocation, u"France"_s);
    QCOMPARE(user.program.load.glbLoadRegion, u"EUROPE"_s);
    QCOMPARE(defaults.mPreferredSerial.lgBauds, 1200);
    QCOMPARE(defaults.mPreferredSerial.dStopbit, 1.5);
}

/// As when a share or a stick is out of reach at one start.
void TestSystemDefaults::missingFolders()
{
    OpenDialog user;
    const QString documents = user.home() + u"/Documents"_s;
    const QString share = user.home() + u"/share"_s;
    // A reference, so the checks below see the result of each new load.
    const auto &folders = user.program.settings.glbDefaultPaths;
    user.store.setText(environment, u"PathLOG61"_s, share);
    user.store.setText(environment, u"PathZVI61"_s, share);
    user.store.setText(environment, u"PathAddressBook"_s, u"/no/such/folder"_s);
    // One box tells of all three folders. The share is not created until later in the test.
    user.answers.expect(
        u"LOG files\r(%1) is no longer available.\r%2 will be used<*>ZVI files\r(%1)<*>"
        "Path to your Address Book \r(/no/such/folder) is no longer available."_s.arg(share, documents));
    loadSystemDefaults(user.program);
    QCOMPARE(folders[DefaultPath::LogFiles], documents);

    // Told once, and stored only when the user chooses another.
    const QWidget *dialog = user.open();
    // The rows of the grid have the numbers of DefaultPath.
    control<QTableWidget>(dialog, u"grdPath"_s)->selectRow(DefaultPath::OrderFiles);
    user.answers.expect(u"Select the directory to save ZVI files"_s, documents);
    press(dialog, u"cmdPathModif"_s);
    press(dialog, u"cmd_ok"_s);
    // Now the share is back. The logs return to it, because OK did not store the replacement. The
    // orders stay in Documents, because the user chose that folder, although it is the same as the
    // replacement.
    QVERIFY(QDir().mkdir(share));
    loadSystemDefaults(user.program);
    QCOMPARE(folders[DefaultPath::LogFiles], share);
    QCOMPARE(folders[DefaultPath::OrderFiles], documents);
    QCOMPARE(user.failures(), QStringList());
}

void TestSystemDefaults::oddlyWrittenFolders()
{
    OpenDialog user;
    const QString papers = user.home() + u"/Papers"_s;
    // Qt looks for user-dirs.dirs in this folder, so the test can say where Documents is.
    qputenv("XDG_CONFIG_HOME", user.home().toLocal8Bit());
    // The variable belongs to the whole process and would otherwise move the Documents folder of
    // later tests, also when a check here fails.
    const auto restore = qScopeGuard([] { qunsetenv("XDG_CONFIG_HOME"); });
    writeWholeFile(user.home() + u"/user-dirs.dirs"_s, "XDG_DOCUMENTS_DIR=\"$HOME//Desk/../Papers\"\n");
    user.store.setText(environment, u"PathZVI61"_s, user.home() + u"/./"_s);
    loadSystemDefaults(user.program);
    // Paths are tidied before use: "//Desk/../Papers" comes down to "/Papers", and the "/./" of
    // the stored folder disappears.
    QCOMPARE(user.program.settings.glbDefaultPaths[DefaultPath::LogFiles], papers);
    QCOMPARE(user.program.settings.glbDefaultPaths[DefaultPath::OrderFiles], user.home());
    QCOMPARE(user.failures(), QStringList());
}

void TestSystemDefaults::storedByOk()
{
    OpenDialog user;
    const QTemporaryDir reports;
    {
        const QWidget *dialog = user.open();
        chooseSite(dialog, u"Canada"_s);
        control<QLineEdit>(dialog, u"outputext"_s)->setText(u"txt"_s);
        press(dialog, u"chkMaximizedUpgScreen"_s);
        user.answers.expect(u"Name"_s, u"Jane Doe"_s);
        user.answers.expect(u"Company"_s, u"Acme"_s);
        user.answers.expect(u"Email"_s, u"jane@acme.com"_s);
        press(dialog, u"cmdUserModif"_s);
        control<QTableWidget>(dialog, u"grdPath"_s)->selectRow(DefaultPath::SummaryReports);
        user.answers.expect(u"Select the directory to save Summary reports"_s, reports.path());
        press(dialog, u"cmdPathModif"_s);
        // The answers are still held by the dialog at this point; the settings get them with OK.
        QVERIFY(user.program.settings.glbUser.sName != u"Jane Doe"_s);
        press(dialog, u"cmd_ok"_s);
    }
    QVERIFY(!user.isOpen());
    QCOMPARE(user.program.load.glbLoadRegion, u"NA"_s);
    // 2 is the number of Qt::Checked, so the state of the box is stored rather than a yes or no.
    QCOMPARE(user.store.text(u"UpgScreen"_s, u"Maximized"_s), u"2"_s);
    // The site must not be readable in the store.
    QVERIFY(!user.store.text(environment, u"Site61"_s).contains(u"Canada"_s));

    // The next start finds all of it.
    user.program.settings = {};
    const SystemDefaults defaults = loadSystemDefaults(user.program);
    const UserSettings &settings = user.program.settings;
    QCOMPARE(settings.glbSiteLocation, u"Canada"_s);
    // Entered as txt, the extension comes back in capitals.
    QCOMPARE(settings.glbLogExtension, u"TXT"_s);
    QCOMPARE(settings.glbUser.sEmailAddress, u"jane@acme.com"_s);
    QCOMPARE(settings.glbDefaultPaths[DefaultPath::SummaryReports], reports.path());
    QVERIFY(defaults.maximizedUpgScreen);
    QCOMPARE(user.failures(), QStringList());
}

void TestSystemDefaults::emptyFolderRow()
{
    OpenDialog user;
    QWidget *dialog = user.open();
    // The click below needs a laid-out grid, as it aims at the position of a row.
    dialog->show();
    auto *grid = control<QTableWidget>(dialog, u"grdPath"_s);
    const auto *modify = control<QPushButton>(dialog, u"cmdPathModif"_s);
    // The folders take rows 0 to Count - 1, so row Count is the first one without a folder.
    const QPoint emptyRow = grid->visualRect(grid->model()->index(DefaultPath::Count, 0)).center();
    // The rows are drawn on the viewport, which therefore has to receive the click.
    QTest::mouseClick(grid->viewport(), Qt::LeftButton, {}, emptyRow);
    QVERIFY(!modify->isEnabled());
    QTest::keyClick(grid, Qt::Key_Up);
    QVERIFY(modify->isEnabled());

    // This time the key leads to the empty row. The button then answers with a box instead of the
    // choice of a folder.
    QTest::keyClick(grid, Qt::Key_Down);
    user.answers.expect(u"impossible to select this type of Reports"_s);
    press(dialog, u"cmdPathModif"_s);
    QCOMPARE(user.failures(), QStringList());
}

/// One site needs a code, in the right letter case, until it is the stored one.
void TestSystemDefaults::accessCode()
{
    OpenDialog user;
    const QString site = u"U.K. - JW"_s;
    const QString question = u"Enter Admin. Password:"_s;
    const QWidget *dialog = user.open();
    chooseSite(dialog, site);
    // The right code in the wrong case is refused. The dialog stays open, the choice of site is
    // cleared and nothing is stored.
    user.answers.expect(question, secret(u"AccessCode"_s).toLower());
    press(dialog, u"cmd_ok"_s);
    QVERIFY(user.isOpen());
    QCOMPARE(control<QComboBox>(dialog, u"cbCountry"_s)->currentIndex(), -1);
    QCOMPARE(user.store.text(environment, u"Site61"_s), QString());

    // The refusal cleared the list, so the site has to be chosen again.
    chooseSite(dialog, site);
    user.answers.expect(question, secret(u"AccessCode"_s));
    press(dialog, u"cmd_ok"_s);
    QVERIFY(user.program.settings.glbUkJwSite);
    // The site is the stored one by now, so OK goes through without a question being queued.
    press(user.open(), u"cmd_ok"_s);
    QVERIFY(!user.isOpen());
    QCOMPARE(user.failures(), QStringList());
}

void TestSystemDefaults::maxBuffer()
{
    OpenDialog user;
    const QString question = u"Admin. Password required:"_s;
    frmSystemDefaults *dialog = user.open();
    auto *buffer = control<QLineEdit>(dialog, u"txtMaxBufferSearch"_s);
    user.answers.expect(question, u"guess"_s);
    // The first key brings up the question. After a wrong password the key is dropped and the text
    // stays at 1000.
    QTest::keyClicks(buffer, u"5"_s);
    QCOMPARE(buffer->text(), u"1000"_s);
    // Unlike the access code, this password is accepted in another letter case. The key then goes
    // through and 1000 becomes 10005.
    user.answers.expect(question, secret(u"AdminPassword"_s).toUpper());
    QTest::keyClicks(buffer, u"5"_s);
    QCOMPARE(buffer->text(), u"10005"_s);

    // Not asked again, also when the dialog opens anew.
    press(dialog, u"cmd_cancel"_s);
    dialog = user.open();
    buffer = control<QLineEdit>(dialog, u"txtMaxBufferSearch"_s);
    // 32677 is one above the highest value allowed. 1e999 is too large for a double, yet counts as
    // exceeding the limit and not as text. Each fault keeps the dialog open and puts 1000 back.
    for (const auto &[entry, fault] : {std::pair(u"32677"_s, u"can not exceed 32 kBytes"_s),
             std::pair(u"1e999"_s, u"can not exceed 32 kBytes"_s), std::pair(u"12a"_s, u"must be numeric"_s)}) {
        buffer->clear();
        QTest::keyClicks(buffer, entry);
        user.answers.expect(fault);
        press(dialog, u"cmd_ok"_s);
        QVERIFY(user.isOpen());
        QCOMPARE(buffer->text(), u"1000"_s);
    }
    buffer->setText(u"32676"_s);
    press(dialog, u"cmd_ok"_s);
    QCOMPARE(user.program.settings.glbMaxBuffer, 32676);
    QCOMPARE(user.failures(), QStringList());
}

void TestSystemDefaults::badAddress()
{
    OpenDialog user;
    const frmSystemDefaults *dialog = user.open();
    const QSignalSpy ends(dialog, &frmSystemDefaults::programEnds);
    user.answers.expect(u"Name"_s, u"Jane"_s);
    user.answers.expect(u"Company"_s, u"Acme"_s);
    // Only the address is asked for again. The sixth bad one ends the attempts, and the dialog
    // reports this by its signal, once.
    for (int i = 0; i < 6; ++i)
        user.answers.expect(u"Email"_s, u"jane"_s);
    user.answers.expect(u"Zarvello will now exit"_s);
    press(dialog, u"cmdUserModif"_s);
    QCOMPARE(ends.size(), 1);
    QCOMPARE(user.failures(), QStringList());
}

void TestSystemDefaults::lostComponent()
{
    OpenDialog user;
    // Has to happen before the dialog is opened, since that is when the lost component is noticed.
    // After the box the dialog opens all the same.
    unregisterComponent(u"zvPortSetting80.clsPort"_s);
    user.answers.expect(u"Zarvello will now attempt to fix it."_s);
    QVERIFY(user.open());
    QCOMPARE(user.failures(), QStringList());
}

QTEST_MAIN(TestSystemDefaults)
#include "testsystemdefaults.moc"
