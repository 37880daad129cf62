#include "app/shell/frmloadoptions.h"
#include "app/shell/frmreleaselist.h"
#include "tests/shell/newuser.h"

#include <QCheckBox>
#include <QComboBox>
#include <QListWidget>
#include <QTabWidget>
#include <QTreeWidget>

using namespace Qt::StringLiterals;

class TestLoadOptions : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void offeredPages_data();
    void offeredPages();
    void existingFile();
    void newSystem();
    void orderFile();
    void previousFile();
    void missingFolder();
    void replacedRelease_data();
    void replacedRelease();
};

namespace {

enum Page { NewLd22, NewZvi, Existing };

struct OpenDialog : NewUser {
    explicit OpenDialog(const QString &region = u"EUROPE"_s)
        : files(program.settings.glbDefaultPaths[DefaultPath::LogFiles])
    {
        files = home();
        program.load.glbLoadRegion = region;
        program.settings.glbUkJwSite = region == u"U.K. - JW";
    }

    frmLoadOptions *open() { return m_slot.load(program, m_currentFolder); }
    bool isOpen() const { return m_slot.get(); }

    QWidget *openPage(Page page)
    {
        QWidget *dialog = open();
        control<QTabWidget>(dialog, u"tbsOptions"_s)->setCurrentIndex(page);
        return dialog;
    }

    QString &files;
    const tLoadRequest &request = program.load.glbLoad;

private:
    FormSlot<frmLoadOptions> m_slot;
    QString m_currentFolder;
};

void makeFile(const QString &path)
{
    QFile file(path);
    QVERIFY(file.open(QIODevice::WriteOnly));
}

void choose(const QWidget *dialog, const QString &list, const QString &line)
{
    auto *lines = control<QListWidget>(dialog, list);
    lines->setCurrentItem(lines->findItems(line, Qt::MatchExactly).value(0));
}

}

void TestLoadOptions::offeredPages_data()
{
    QTest::addColumn<QList<bool>>("pages");
    QTest::newRow("CALA") << QList{false, false, true};
    QTest::newRow("EUROPE") << QList{true, false, true};
    QTest::newRow("U.K. - JW") << QList{true, true, true};
}

void TestLoadOptions::offeredPages()
{
    OpenDialog user(QString::fromLatin1(QTest::currentDataTag()));
    const auto *pages = control<QTabWidget>(user.open(), u"tbsOptions"_s);
    QCOMPARE(pages->currentIndex(), int(Existing));
    QTEST(QList({pages->isTabEnabled(NewLd22), pages->isTabEnabled(NewZvi), pages->isTabEnabled(Existing)}), "pages");
}

void TestLoadOptions::existingFile()
{
    OpenDialog user;
    const QString folder = user.home() + u"/sites"_s;
    QVERIFY(QDir().mkpath(folder));
    makeFile(folder + u"/a.log"_s);
    makeFile(folder + u"/notes.txt"_s);

    QWidget *dialog = user.open();
    auto *folders = control<QTreeWidget>(dialog, u"Dir1"_s);
    Q_EMIT folders->itemActivated(folders->findItems(u"sites"_s, Qt::MatchExactly | Qt::MatchRecursive).value(0), 0);
    user.answers.expect(u"Desktop: File not found"_s);
    press(dialog, u"cmdDesktop"_s);
    auto *files = control<QListWidget>(dialog, u"File1"_s);
    QCOMPARE(files->count(), 1);

    dialog->show();
    QVERIFY(QTest::qWaitForWindowActive(dialog));
    QVERIFY(files->hasFocus());
    user.answers.expect(u"Please, select a Filename"_s);
    QTest::keyClick(files, Qt::Key_Return);
    QVERIFY(user.isOpen());
    QTest::keyClick(files, Qt::Key_Down);
    QTest::keyClick(files, Qt::Key_Return);
    QCOMPARE(user.request.lgLoadType, int(LoadType::LogFile));
    QCOMPARE(user.request.sFileName, folder + u"/a.log"_s);
    QCOMPARE(user.store.text(u"LOGFile"_s, u"LastFilename"_s), folder + u"/a.log"_s);

    // The next time the dialog goes on there.
    QCOMPARE(control<QListWidget>(user.open(), u"File1"_s)->count(), 1);
    QCOMPARE(user.failures(), QStringList());
}

void TestLoadOptions::newSystem()
{
    OpenDialog user;
    QWidget *dialog = user.openPage(NewLd22);
    user.answers.expect(u"Please, select a Release"_s);
    press(dialog, u"cmdOK"_s);

    const auto *small = control<QAbstractButton>(dialog, u"optsystem_0"_s);
    choose(dialog, u"lstRelease"_s, u"23.00"_s);
    QVERIFY(small->isHidden());
    choose(dialog, u"lstRelease"_s, u"24.00"_s);
    QVERIFY(!small->isHidden());
    user.answers.expect(u"Please, select a Type of System"_s);
    press(dialog, u"cmdOK"_s);
    press(dialog, u"optsystem_0"_s);
    press(dialog, u"cmdOK"_s);
    QCOMPARE(user.request.lgLoadType, int(LoadType::NewSystem));
    QCOMPARE(user.request.sFileName, u"VEL2"_s);
    QCOMPARE(user.request.sNewRelease, u"24.00"_s);
    QCOMPARE(user.store.text(u"LOGFile"_s, u"LastFileName"_s), QString());

    // The one site with packages of its own is not asked.
    user.program.settings.glbUkJwSite = true;
    dialog = user.openPage(NewLd22);
    choose(dialog, u"lstRelease"_s, u"24.00"_s);
    press(dialog, u"cmdOK"_s);
    QCOMPARE(user.request.sFileName, QString());
    QCOMPARE(user.failures(), QStringList());
}

void TestLoadOptions::orderFile()
{
    OpenDialog user(u"U.K. - JW"_s);
    QWidget *dialog = user.openPage(NewZvi);
    const auto *ok = control<QAbstractButton>(dialog, u"cmdOK"_s);
    QVERIFY(!ok->isEnabled());
    auto *agreement = control<QCheckBox>(dialog, u"chkAgree"_s);
    dialog->show();
    agreement->setFocus();
    QTest::keyClick(agreement, Qt::Key_Return);
    QVERIFY(ok->isEnabled());
    press(dialog, u"cmdOK"_s);
    QCOMPARE(user.request.lgLoadType, int(LoadType::OrderFile));
}

void TestLoadOptions::previousFile()
{
    OpenDialog user;
    QVERIFY(!control<QAbstractButton>(user.open(), u"cmdLast"_s)->isEnabled());
    press(user.open(), u"cmdCancel"_s);

    const QString file = user.home() + u"/last.log"_s;
    user.store.setText(u"LOGFile"_s, u"LastFileName"_s, file);
    user.store.setText(u"LOGFile"_s, u"LastFileType"_s, u"3"_s);
    QWidget *dialog = user.open();
    user.answers.expect(file + u" can not be found\rPlease, select another LOG file"_s);
    press(dialog, u"cmdLast"_s);
    closeByUser(dialog);
    QCOMPARE(user.request.lgLoadType, int(LoadType::Cancelled));

    makeFile(file);
    press(user.open(), u"cmdLast"_s);
    QVERIFY(!user.isOpen());
    QCOMPARE(user.request.lgLoadType, int(LoadType::LogFile));
    QCOMPARE(user.request.sFileName, file);

    press(user.open(), u"cmdCancel"_s);
    QCOMPARE(user.request.lgLoadType, int(LoadType::Cancelled));
    QCOMPARE(user.request.sFileName, QString());
    QCOMPARE(user.failures(), QStringList());
}

void TestLoadOptions::missingFolder()
{
    OpenDialog user;
    user.files = u"/no/such/folder"_s;
    user.answers.expect(
        u"LOG files\r(/no/such/folder) is no longer available.\r%1/Documents will be used"_s.arg(user.home()));
    user.open();
    QCOMPARE(user.files, user.home() + u"/Documents"_s);
    QCOMPARE(user.failures(), QStringList());
}

void TestLoadOptions::replacedRelease_data()
{
    QTest::addColumn<QString>("offered");
    QTest::newRow("24.10") << u"24.00"_s;
    QTest::newRow("99.00") << QString();
    QTest::newRow("01.00") << QString();
}

/// A release without a package list. The one before it is offered.
void TestLoadOptions::replacedRelease()
{
    QFETCH(QString, offered);
    NewUser user;
    SiteIdentity site;
    site.glbRelease = QString::fromLatin1(QTest::currentDataTag());
    FormSlot<frmReleaseList> slot;
    QWidget *window = slot.load(user.program.paths, user.program.state, site);
    auto *releases = control<QComboBox>(window, u"cbRelease"_s);
    QCOMPARE(releases->currentText(), offered);
    closeByUser(window);
    if (offered.isEmpty())
        press(window, u"cmd_ok"_s);
    QVERIFY(slot.get());
    releases->setCurrentText(u"25.40"_s);
    press(window, u"cmd_ok"_s);
    QVERIFY(!slot.get());
    QCOMPARE(site.glbRelease + site.glbReleaseMajor + site.glbReleaseIssue, u"25.402540"_s);
    QCOMPARE(site.glbReleaseDisplay, u"25.40"_s); // the main window shows it
}

QTEST_MAIN(TestLoadOptions)
#include "testloadoptions.moc"
