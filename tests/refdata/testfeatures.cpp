/*
 * Reads feature sets, levels, package numbers and site references from a small Access database and
 * checks both the values returned and the repairs written back. The database is built once with
 * the irregularities of hand editing in it. Each test then works inside a transaction that is
 * dropped afterwards, so repairs and updates do not reach the next test. Results collect in
 * m_features, which is emptied before each test, and an unexpected or missing message box makes
 * cleanup fail.
 */
#include "app/refdata/features.h"
#include "app/refdata/releases.h"
#include "platform/settings/settings.h"
#include "tests/platform/errorof.h"
#include "tests/support/failureof.h"
#include "tests/support/installeddata.h"
#include "tests/support/preparedanswers.h"

#include <QTest>

using namespace Qt::StringLiterals;

/// Packages, levels and sites of a small reference database that somebody has edited by hand.
class TestFeatures : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void initTestCase();
    void cleanupTestCase() { setDialogs(nullptr); }
    void init();
    void cleanup();
    void featureSets();
    void regions_data();
    void regions();
    void unreadableCell();
    void levels();
    void packageNumbers_data();
    void packageNumbers();
    void editedList();
    void sites_data();
    void sites();

private:
    void loadSets(const LoadState &load);

    InstalledData m_installed;
    QTemporaryDir m_folder;
    // Built from m_folder, so it has to be declared after it.
    DataPaths m_paths{.glbMainDbPath = m_folder.filePath(u"main.mdb"_s)};
    std::unique_ptr<Database> m_database;
    // Declared after the database it belongs to, so it is destroyed first.
    std::unique_ptr<Transaction> m_edits;
    PreparedAnswers m_answers;
    SiteFeatures m_features;
};

void TestFeatures::initTestCase()
{
    setDialogs(&m_answers);
    Database::create(m_paths.glbMainDbPath, secret(u"DatabasePassword"_s));
    m_database = std::make_unique<Database>(m_paths.glbMainDbPath, secret(u"DatabasePassword"_s));
    // The cells mix NULL, empty text, stray blanks and differing case. Two column names contain
    // quotes and brackets, which any statement built from them has to escape, and the package
    // lists lack their closing semicolon or hold an entry that is no number.
    m_database->runScript(uR"(
        CREATE TABLE FEATURES_SETS
            (RELEASE, TYPE, COUNTRY, PKG_NO INTEGER, MNE, STATUS, [Level 1], `Multi-Site``s] OR 1`, [19" rack]);
        INSERT INTO FEATURES_SETS VALUES
            ('26.00', 'LARGE', 'NA', 2, 'PK2', 'RETIRED', 'no ', NULL, NULL),
            ('26.00', 'LARGE', 'NA', 0, 'BASIC', NULL, 'Yes', 'YES', ''),
            ('26.00', 'LARGE', 'NA', 1, 'OPTF', '', '', 'YES', ''),
            ('26.00', 'LARGE', 'DSN-NA', 0, 'american', '', 'YES', '', ''),
            ('26.00', 'LARGE', 'DSN-INTER', 0, 'other', '', 'YES', NULL, '');
        CREATE TABLE PKG_OPTION_EXCEPTION (RELEASE, TYPE, SITE, OPTION_PKG, EXCEPTION_PKG);
        INSERT INTO PKG_OPTION_EXCEPTION VALUES
            ('26.00', 'LARGE', 'Canada', '131;ABC; 248', NULL),
            ('26.00', 'LARGE', 'DSN-NA', '', ''),
            ('26.00', 'LARGE', 'DSN-INTER', '', '');
        CREATE TABLE SYSTEM_FEATURES (VERSION INTEGER, RELEASE, FEATURES);
        INSERT INTO SYSTEM_FEATURES VALUES (20, '27.00', '7;8');
        CREATE TABLE FEAT_LEVEL (RELEASE, SERVICE, SERVICE_NAME, CHILDREN);
        INSERT INTO FEAT_LEVEL VALUES ('26.00', 1, 'Basic', NULL), ('26.00', 2, 'More', '2;1;');
        CREATE TABLE MULTI_MNE_PKG (PKG_MNE, PKG_NUMBER INTEGER);
        INSERT INTO MULTI_MNE_PKG VALUES ('OPT F', 1);
        CREATE TABLE MULTI_MNE_PKG_X08 (PKG_MNE, PKG_NUMBER INTEGER);
        INSERT INTO MULTI_MNE_PKG_X08 VALUES ('BAS', 0);
        CREATE TABLE CTRY_SITE (SITE, REGION, FBP_TYPE, FBP_TYPE_ISSUE);
        INSERT INTO CTRY_SITE VALUES ('Canada', 'NA', '26 ', '00'), ('Brazil', 'CALA', '2', '530'),
            ('Atlantis', 'EUROPE', '27', '00');
    )"_s);
}

void TestFeatures::init()
{
    m_features = {};
    // The old transaction was already released by cleanup, so two are never open on the database
    // at once.
    m_edits = std::make_unique<Transaction>(*m_database);
}

void TestFeatures::cleanup()
{
    m_edits.reset(); // each test finds the database as it was
    QCOMPARE(m_answers.failures(), QStringList());
}

// The feature set is always that of release 26.00 for a large switch, while the target release,
// region and site come from the caller. The site goes into the settings as well as the load state.
void TestFeatures::loadSets(const LoadState &load)
{
    UserSettings settings;
    settings.glbSiteLocation = load.glbLoadSite;
    LoadFeatureSets({u"26.00"_s, u"LARGE"_s, 20}, m_paths, load, settings, {}, m_features);
}

void TestFeatures::featureSets()
{
    loadSets({.glbLoadSite = u"Canada"_s, .glbLoadRegion = u"NA"_s, .glbTargetRelease = u"27.00"_s});
    QCOMPARE(m_features.glbRetiredFeatures, QList{2});
    // ABC is no number and is skipped, and the blank before 248 does no harm.
    QCOMPARE(m_features.glbOptionalFeatures, (QList{131, 248}));
    QCOMPARE(m_features.glbExceptionFeatures, QList<int>());
    QCOMPARE(m_features.glbGenericFeatures, (QList{7, 8})); // of the target release
    // The list is indexed by package number, not by row order. Package 2 is retired and leaves an
    // empty name at its place.
    QCOMPARE(m_features.glbFeatureMnemonics, (QStringList{u"BASIC"_s, u"OPTF"_s, u""_s}));
    // The first index is the level and the second the package, with level 0 unused. In level 1
    // package 0 has Yes, which counts regardless of case, while the empty cell and "no " count as
    // false. In level 2 packages 0 and 1 have YES.
    QCOMPARE(m_features.glbLevelMatrix,
        (QList<QList<bool>>{{false, false, false}, {true, false, false}, {true, true, false}, {false, false, false}}));

    const auto repaired =
        m_database->query(u"SELECT * FROM PKG_OPTION_EXCEPTION, SYSTEM_FEATURES WHERE SITE = 'Canada'"_s);
    // Loading also writes to the tables: lists get their closing semicolon and a NULL list becomes
    // a text. The entry ABC stays in the cell although it was skipped on reading.
    QCOMPARE(repaired[0].text(u"OPTION_PKG"_s), u"131;ABC; 248;"_s);
    QCOMPARE(repaired[0].text(u"FEATURES"_s), u"7;8;"_s);
    QVERIFY(!repaired[0].isNull(u"EXCEPTION_PKG"_s));
    const auto level = [&](const QString &mnemonic) {
        // Column 7, counted from 0, is the one with the awkward name. It is read by position, so a
        // change to the order in CREATE TABLE has to be followed here.
        return m_database->query(u"SELECT * FROM FEATURES_SETS WHERE MNE = ?"_s, {mnemonic})[0].value(7);
    };
    QVERIFY(level(u"PK2"_s).isValid());
    // The NULL of a country that was not loaded stays as it was.
    QVERIFY(!level(u"other"_s).isValid()); // of another country

    loadSets({.glbLoadSite = u"Canada"_s, .glbLoadRegion = u"NA"_s, .glbTargetRelease = u"28.00"_s});
    QCOMPARE(m_features.glbGenericFeatures, QList{0}); // no row of its own
}

void TestFeatures::regions_data()
{
    QTest::addColumn<QString>("region");
    QTest::addColumn<QString>("location");
    QTest::addColumn<QString>("mnemonic");
    // On a defence network the row comes from DSN-NA only when region NA and location US go
    // together. Either one alone leads to DSN-INTER, as the other two rows show.
    QTest::newRow("american defence network") << u"NA"_s << u"US"_s << u"american"_s;
    QTest::newRow("other defence network") << u"EUROPE"_s << u"US"_s << u"other"_s;
    QTest::newRow("region alone") << u"NA"_s << u"France"_s << u"other"_s;
}

void TestFeatures::regions()
{
    QFETCH(QString, region);
    QFETCH(QString, location);
    loadSets({.glbLoadSite = location, .glbLoadRegion = region, .glbDsnSystem = true});
    QTEST(m_features.glbFeatureMnemonics[0], "mnemonic");
}

void TestFeatures::unreadableCell()
{
    const LoadState load{.glbLoadSite = u"Canada"_s, .glbLoadRegion = u"NA"_s};
    // The transaction of the test covers this update too, so the X is gone before the next one.
    m_database->execute(u"UPDATE FEATURES_SETS SET [Level 1] = 'X' WHERE PKG_NO = 1"_s);
    QCOMPARE(failureOf([&] { loadSets(load); }), u"253 FEATURES_SETS has a level that is neither YES nor NO: X"_s);
}

void TestFeatures::levels()
{
    LoadFeatureLevels(m_paths, u"26.00"_s, m_features.glbLevelChildren, m_features.glbLevelNames);
    // The service number is the index, so place 0 stays empty. A NULL in CHILDREN arrives as an
    // empty text.
    QCOMPARE(m_features.glbLevelNames, (QStringList{u""_s, u"Basic"_s, u"More"_s}));
    QCOMPARE(m_features.glbLevelChildren, (QStringList{u""_s, u""_s, u"2;1;"_s}));

    QCOMPARE(failureOf([&] {
        LoadFeatureLevels(m_paths, u"99.00"_s, m_features.glbLevelChildren, m_features.glbLevelNames);
    }),
        u"0 FEAT_LEVEL has no row with RELEASE = 99.00"_s);
}

void TestFeatures::packageNumbers_data()
{
    QTest::addColumn<QString>("suffix");
    QTest::addColumn<QString>("mnemonic");
    QTest::addColumn<int>("number"); // -1: unknown
    // With suffix 11 both the name in the feature set and the spelling in MULTI_MNE_PKG are found.
    // Suffix 08 looks in its own table, where BAS is known but OPTF is not. The quote must end in
    // an unknown name, not in a broken statement.
    QTest::newRow("of the release") << u"11"_s << u"OPTF"_s << 1;
    QTest::newRow("other spelling") << u"11"_s << u"OPT F"_s << 1;
    QTest::newRow("quote") << u"11"_s << u"OPT'F"_s << -1;
    QTest::newRow("stream 08") << u"08"_s << u"BAS"_s << 0;
    QTest::newRow("stream 08 has its own names") << u"08"_s << u"OPTF"_s << -1;
}

void TestFeatures::packageNumbers()
{
    QFETCH(QString, suffix);
    QFETCH(QString, mnemonic);
    const LoadState load{.glbLoadRegion = u"NA"_s, .glbTargetRelease = u"26.00"_s};
    QTEST(FindPackageNumber(*m_database, load, suffix, mnemonic).value_or(-1), "number");
}

void TestFeatures::editedList()
{
    // Step by step: deleting 299 leaves 0 and 298, adding 5 appends it at the end, adding 298
    // changes nothing because it is there already, and N/A is ignored.
    QList<int> features{0, 298, 299};
    UpdateFeatureList(u"299"_s, u"D"_s, features);
    UpdateFeatureList(u"5"_s, u"A"_s, features);
    UpdateFeatureList(u"298"_s, u"A"_s, features);
    UpdateFeatureList(u"N/A"_s, u"N/A"_s, features);
    QCOMPARE(features, (QList{0, 298, 5}));

    // By now 299 is gone, so a second deletion brings up a box and leaves the list alone. A text
    // that is no number raises an error instead.
    m_answers.expect(u"Error: Feature 299 cannot be deleted"_s);
    UpdateFeatureList(u"299"_s, u"D"_s, features);
    QCOMPARE(errorOf([&] { UpdateFeatureList(u"x"_s, u"D"_s, features); }), ErrorBase + 210);
}

void TestFeatures::sites_data()
{
    QTest::addColumn<QString>("location");
    QTest::addColumn<QString>("region");
    QTest::addColumn<int>("reference");
    // The two type columns are read as one text, which is why 2 and 530 identify a release
    // together, and the blank after 26 is no obstacle. A site without a row gives an empty region
    // and no message, unlike Atlantis, which is listed but has an unknown release.
    QTest::newRow("blanks") << u"Canada"_s << u"NA"_s << 3;
    QTest::newRow("both columns together") << u"Brazil"_s << u"CALA"_s << 2;
    QTest::newRow("unknown release") << u"Atlantis"_s << u"EUROPE"_s << 1;
    QTest::newRow("unknown site") << u"Mu"_s << u""_s << 1;
}

void TestFeatures::sites()
{
    QFETCH(QString, location);
    if (location == u"Atlantis")
        m_answers.expect(u"Can not identify FBP Release Reference"_s);
    // Starts at 1, which is also what the two unknown cases are expected to end with.
    int reference = 1;
    QTEST(GetSiteFbpReference(m_paths, location, reference), "region");
    QTEST(reference, "reference");
}

QTEST_MAIN(TestFeatures)
#include "testfeatures.moc"
