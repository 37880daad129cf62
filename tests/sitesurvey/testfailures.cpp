/*
 * Runs survey builds that are meant to go wrong and checks what is left on disk afterwards. A test
 * prepares a MadeUpSite, queues the expected messages with answers.expect, and only then calls
 * build, whose result tells whether the program went on. Several tests build successfully first,
 * so that the later failure can be put down to the one thing changed in between and an old survey
 * is there to be dealt with. Small older systems are the exception: their build reports success
 * although no file appears.
 */
#include "platform/settings/settings.h"
#include "tests/sitesurvey/madeupsite.h"
#include "tests/support/fulldisk.h"

#include <QDir>

using namespace Qt::StringLiterals;

namespace {

const QString FailureText = u"Zarvello is unable to generate a Details Report for this System."_s;

}

// Qt Test runs a slot once for each row of the slot with the same name plus _data.
class TestFailures : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void unknownSystem_data();
    void unknownSystem();
    void missingReferenceRows_data();
    void missingReferenceRows();
    void missingFolder();
    void protectedFolder_data();
    void protectedFolder();
    void missingPassword();
    void oldFileThatStays();
    void fullDisk_data();
    void fullDisk();
    void registrationIsRepaired();
    void smallOlderFailsSilently();
};

void TestFailures::unknownSystem_data()
{
    QTest::addColumn<MadeUpSite::System>("system");
    QTest::newRow("large older") << MadeUpSite::WithCoreModules;
    QTest::newRow("large later") << MadeUpSite::LargeLater;
    QTest::newRow("small later") << MadeUpSite::SmallLater;
}

void TestFailures::unknownSystem()
{
    QFETCH(MadeUpSite::System, system);
    MadeUpSite made(system);
    QVERIFY(made.build());

    // Pasted between the quotes of an SQL condition this would read '' OR ''='' and match any row,
    // so the build fails here only if the text is compared as a plain value.
    made.site.glbSysType = u"' OR ''='"_s;
    made.answers.expect(FailureText);
    QVERIFY(!made.build());
    QVERIFY(!QFile::exists(defaultSurveyPath()));
}

void TestFailures::missingReferenceRows_data()
{
    QTest::addColumn<QString>("change");
    QTest::addColumn<QString>("reason");
    QTest::newRow("before the modules") << "DELETE FROM CROSSREF_MNE_ENGCODE"
                                        << "\rTable CROSSREF_MNE_ENGCODE is empty";
    // The expected text stops before the module's name, which depends on the site.
    QTest::newRow("amidst the modules") << "DELETE FROM MSDL_SLOTS"
                                        << "\rTable MSDL_SLOTS has no row with ModuleID = ";
    QTest::newRow("slot outside its module") << "UPDATE MSDL_SLOTS SET MSDLSlots = '5;13'"
                                             << "Please, contact";
}

void TestFailures::missingReferenceRows()
{
    // The shelf and the network modules give the build rows to look up in both reference tables.
    MadeUpSite made(MadeUpSite::WithCoreModules);
    made.addShelf();
    made.addNetworkModules({0, 1});
    QVERIFY(made.build());

    QFETCH(QString, change);
    QFETCH(QString, reason);
    made.changeReferenceData(qPrintable(change));
    made.answers.expect(reason);
    QVERIFY(!made.build());
    QVERIFY(!QFile::exists(defaultSurveyPath()));
}

void TestFailures::missingFolder()
{
    MadeUpSite made(MadeUpSite::LargeLater);
    made.program.paths.glbLayoutDbPath += u"/gone/survey.mdb";
    made.answers.expect(FailureText);
    QVERIFY(!made.build());
}

void TestFailures::protectedFolder_data()
{
    QTest::addColumn<bool>("isFileProtected");
    QTest::newRow("old survey is emptied") << false;
    QTest::newRow("old survey is given up") << true;
}

void TestFailures::protectedFolder()
{
    QFETCH(bool, isFileProtected);
    MadeUpSite made(MadeUpSite::LargeLater);
    QVERIFY(made.build());
    const QString folder = QFileInfo(defaultSurveyPath()).path();
    // The init capture reads the permissions before the next line changes them. The guard restores
    // them on each way out, including the early returns of QVERIFY and QSKIP, so that the folder
    // can be cleaned up.
    const auto open = qScopeGuard([&, before = QFile::permissions(folder)] { QFile::setPermissions(folder, before); });
    // Without write permission on the folder a file in it can't be removed or created, but a
    // writable file can still be emptied. Protecting the file too takes that way out as well.
    QFile::setPermissions(folder, QFile::ReadOwner | QFile::ExeOwner);
    if (isFileProtected)
        QFile::setPermissions(defaultSurveyPath(), QFile::ReadOwner);
    if (QFileInfo(folder).isWritable())
        QSKIP("This user may write everywhere");

    made.answers.expect(FailureText);
    QVERIFY(!made.build());
    QVERIFY_THROWS_EXCEPTION(Error, Database(made.program.paths.glbLayoutDbPath, made.layout.DBPassword));
}

void TestFailures::missingPassword()
{
    MadeUpSite made(MadeUpSite::LargeLater);
    QVERIFY(made.build());
    // Must be read before the folders change. It is then the one key written back.
    const QString password = secret(u"DatabasePassword"_s);
    const QTemporaryDir withoutKeys;
    setFolders(withoutKeys.path(), withoutKeys.path());
    Settings(u"Zarvello"_s).setText(u"Keys"_s, u"DatabasePassword"_s, password);

    made.answers.expect(FailureText);
    QVERIFY(!made.build());
    QVERIFY(!QFile::exists(made.layout.DBFileName()));
}

void TestFailures::oldFileThatStays()
{
    MadeUpSite made(MadeUpSite::LargeLater);
    QVERIFY(made.build());
    Database oldSurvey(made.layout.DBFileName(), made.layout.DBPassword);
    // The open transaction keeps the old survey in use during the build. Locals are destroyed in
    // reverse order, so it ends before its database closes.
    const Transaction inUse(oldSurvey);

    made.answers.expect(u"Please close"_s, Answer::Cancel);
    made.answers.expect(FailureText);
    QVERIFY(!made.build());
    QCOMPARE(made.program.paths.glbLayoutDbPath, u"");
}

void TestFailures::fullDisk_data()
{
    QTest::addColumn<int>("ipeModules");
    QTest::addColumn<bool>("hasRoomForTables");
    QTest::newRow("at the tables") << 1 << false;
    QTest::newRow("at the end") << 100 << true;
    QTest::newRow("amidst the rows") << 5000 << true; // more than the database keeps in memory
}

void TestFailures::fullDisk()
{
    QFETCH(int, ipeModules);
    QFETCH(bool, hasRoomForTables);
    MadeUpSite made(MadeUpSite::WithCoreModules);
    QVERIFY(made.build());
    // The size of a survey without shelves serves as the limit: a quarter of it is too little for
    // the tables, the whole leaves no room for the added shelves, 100 * 16 = 1600 cards in the
    // second row.
    const qint64 size = QFileInfo(defaultSurveyPath()).size();
    for (int i = 0; i < ipeModules; ++i)
        made.addShelf(QStringList(16, u"QBAL01AA"_s));

    made.answers.expect(FailureText);
    // The lambda ends the life of FullDisk as soon as the build returns, so the last build below
    // has room again.
    const bool isBuilt = [&] {
        const FullDisk full(hasRoomForTables ? size : size / 4);
        return made.build();
    }();
    QVERIFY(!isBuilt);
    QVERIFY(!QFile::exists(defaultSurveyPath()));
    // A full disk must end the build, not be noted as single refused rows.
    QCOMPARE(made.site.glbErrors, QStringList());
    QVERIFY(made.build());
}

void TestFailures::registrationIsRepaired()
{
    MadeUpSite made(MadeUpSite::SmallLater);
    unregisterComponent(LayoutClassId);
    made.answers.expect(u"will now attempt to register this module"_s);
    QVERIFY(made.build());
    QCOMPARE(made.rows("SELECT SystemName FROM SystemProfile"), u"QN 6000S");
}

// The same troubles that stop other systems yield true here, with no message queued, so only the
// absent file shows them.
void TestFailures::smallOlderFailsSilently()
{
    MadeUpSite made(MadeUpSite::SmallOlder);
    made.changeReferenceData("DELETE FROM CROSSREF_MNE_ENGCODE");
    QVERIFY(made.build());
    QVERIFY(!QFile::exists(defaultSurveyPath()));

    unregisterComponent(LayoutClassId);
    QVERIFY(made.build());
    QVERIFY(!QFile::exists(defaultSurveyPath()));
}

QTEST_GUILESS_MAIN(TestFailures)
#include "testfailures.moc"
