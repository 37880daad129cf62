/*
 * Checks how packages and licence limits are read out of small listings, and how package names
 * come from the release database. A listing is written to a fixture file, read into the site
 * features and the grid state, and compared with the expected packages, warnings and boxes. Boxes
 * are answered by prepared answers, which must be in place before the reading starts. Packages are
 * counted from 0, and their number is also their index in the list of names.
 */
#include "app/prefbp/packagegrid.h"
#include "app/prefbp/packagelisting.h"
#include "platform/database/database.h"
#include "tests/support/failureof.h"
#include "tests/support/fixturefile.h"
#include "tests/support/preparedanswers.h"

#include <algorithm>
#include <QTest>

using namespace Qt::StringLiterals;

class TestListing : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void cleanup();
    void packages_data();
    void packages();
    void packageNames();
    void marks();
    void limits_data();
    void limits();
};

namespace {

/// Packages 0 to 5, one of them without a name, and some around 122.
SiteFeatures release()
{
    SiteFeatures features;
    features.glbFeatureMnemonics = {u"BASIC"_s, u"OPTF"_s, u"CUST "_s, {}, u"CDR"_s, {}};
    // Fills up with empty names, so that the two that follow get the numbers 122 and 123.
    features.glbFeatureMnemonics.resize(122);
    features.glbFeatureMnemonics += {u"COMDT"_s, u"SUPP"_s};
    // Package 3 has no name but is listed here, so a line with its number is passed over without a
    // warning. Package 5 has no name either and is not listed, so it gives one.
    features.glbOptionalFeatures = {3};
    return features;
}

// A set has no fixed order, so its numbers are sorted before they are compared.
QList<int> sorted(const QSet<int> &packages)
{
    QList<int> numbers = packages.values();
    std::ranges::sort(numbers);
    return numbers;
}

}

// Runs after every row, also after a failed one. The prepared answers are local to the test and
// are gone by then, so nothing may refer to them any longer.
void TestListing::cleanup()
{
    setDialogs(nullptr);
}

void TestListing::packages_data()
{
    QTest::addColumn<QByteArray>("lines");
    QTest::addColumn<QStringList>("boxes");
    QTest::addColumn<QList<int>>("packages");
    QTest::addColumn<QStringList>("warnings");
    const QStringList none;

    // The line without a number is still found by its name, as 122, in spite of the space in it.
    // The REQ line ends the list, so CDR behind it does not count.
    QTest::newRow("numbers") << "OPTF    1\rCUST    2\r\rCOM DT\rSUPP    123\rREQ ****\rCDR   4"_ba << none
                             << QList{0, 1, 2, 122, 123} << none;
    // Going down from 4 to 2 is accepted here. The second CUST is warned about and not added
    // again, and the packages keep the order in which they were read.
    QTest::newRow("numbers that go down")
        << "OPTF    1\rCDR    4\rCUST    2\rPAGE 002\rCUST    2"_ba << none << QList{0, 1, 4, 2}
        << QStringList{u"WARNING: Feature not recognized CUST    2"_s};
    QTest::newRow("numbers without a package")
        << "OPTF    1\rXYZ   3\rXYZ   5\rXYZ   124"_ba << none << QList{0, 1}
        << QStringList{u"WARNING: Feature not recognized XYZ   5"_s, u"WARNING: Feature not recognized XYZ   124"_s};

    // COMDT and the page line add nothing and cause no warning. SUPP behind ZZZZZ does not count,
    // although it does in the next row.
    QTest::newRow("names") << "OPTF\r CUST.\rCOMDT\rPAGE 002\rCDR\rZZZZZ\rSUPP"_ba << none << QList{0, 1, 2, 4} << none;
    // Without numbers the order of the names matters: CUST is package 2 and comes after CDR, which
    // is 4. It is reported and left out, and reading goes on with SUPP.
    QTest::newRow("names in disorder") << "OPTF\rCDR\rCUST\rSUPP"_ba
                                       << QStringList{u"Feature Order appears incorrect"_s, u"Line : 'CUST' is not"_s}
                                       << QList{0, 1, 4, 123} << QStringList{u"CUST"_s};
    QTest::newRow("unknown name") << "OPTF\rPAGEN 1"_ba << QStringList{u"Line : 'PAGEN 1' is not recognised"_s}
                                  << QList{0, 1} << QStringList{u"PAGEN 1"_s};
}

void TestListing::packages()
{
    QFETCH(QByteArray, lines);
    QFETCH(QStringList, boxes);
    QFETCH(QList<int>, packages);
    QFETCH(QStringList, warnings);
    PreparedAnswers answers;
    setDialogs(&answers);
    for (const QString &box : boxes)
        answers.expect(box);

    // BASIC comes before the lines of each row, which is why package 0 is in all the expected
    // lists.
    const FixtureFile listing("TYPE PKG\rBASIC\r" + lines);
    SiteFeatures features = release();
    PreFbpState preFbp;
    QStringList found;
    BuildPackageGrid(features, preFbp);
    ReadPackageListNonFbp(listing.path(), features, preFbp, found);

    QCOMPARE(answers.failures(), QStringList());
    QCOMPARE(features.glbSystemFeatures, packages);
    QCOMPARE(found, warnings);
    MarkPackagesInGrid(preFbp);
    // Sorted only now, because the comparison above also checks the order of reading.
    std::ranges::sort(packages);
    QCOMPARE(sorted(preFbp.packagesInGrid), packages);
}

void TestListing::packageNames()
{
    const FixtureFile file({});
    const DataPaths paths{.glbReleaseDbPath = file.path()};
    Database::create(file.path(), {});
    Database database(file.path(), {});
    database.runScript(u"CREATE TABLE ALL_RELEASES (RLS23_00 TEXT, RLS24_00 TEXT)"_s);
    // One column for each release and one row for each package. The space behind BASIC is to be
    // cut off, and NULL gives an empty name.
    database.execute(u"INSERT INTO ALL_RELEASES VALUES ('BASIC ', 'BASIC'), (NULL, 'END')"_s);
    for (int package = 2; package < 192; ++package)
        database.execute(u"INSERT INTO ALL_RELEASES VALUES (?, NULL)"_s, {u"PK%1"_s.arg(package)});
    // END stops the reading. Two rows, then 190 from the loop, make 192 names, and OLD is not
    // among them.
    database.execute(u"INSERT INTO ALL_RELEASES VALUES ('END', NULL), ('OLD', NULL)"_s);

    QStringList names;
    UserSettings settings;
    LoadReleaseFeatures(paths, settings, u"23.00"_s, names);
    QCOMPARE(names.size(), 192);
    QCOMPARE(names.first(3), QStringList({u"BASIC"_s, {}, u"PK2"_s}));
    // Package 190 is PK190 in the table but stays nameless here. With the UK setting below it gets
    // the name UK.
    QCOMPARE(names.last(2), QStringList({{}, u"PK191"_s}));
    settings.glbUkJwSite = true;
    LoadReleaseFeatures(paths, settings, u"23.00"_s, names);
    QCOMPARE(names[190], u"UK"_s);
    // In this column END is already in the second row, so one name is left. The longer list from
    // before is replaced, not added to.
    LoadReleaseFeatures(paths, settings, u"24.00"_s, names);
    QCOMPARE(names, QStringList{u"BASIC"_s});

    const auto failure = [&](const QString &release) {
        return failureOf([&] { LoadReleaseFeatures(paths, settings, release, names); });
    };
    // The first release has no point in it, and the second has a proper form but no column in the
    // table.
    QCOMPARE(failure(u"2300"_s), u"259 Incorrect Release Format : 2300"_s);
    QCOMPARE(failure(u"22.00"_s), u"259 ALL_RELEASES has no packages in RLS22_00"_s);
    Database::release(file.path());
}

void TestListing::marks()
{
    SiteFeatures features;
    // As many names as the grid has cells, the most that it takes. One more name makes building
    // fail at the end of this test.
    features.glbFeatureMnemonics.resize(GridRows * GridColumns);
    PreFbpState preFbp;
    BuildPackageGrid(features, preFbp);
    MarkBasicPackages(preFbp);
    MarkSystemTypePackage(u"298"_s, u"A"_s, preFbp);
    // This pair marks nothing, and neither does the empty one. Only 298 joins the basic package 0.
    MarkSystemTypePackage(u"1"_s, u"D"_s, preFbp);
    MarkSystemTypePackage({}, {}, preFbp);
    MarkPackagesInGrid(preFbp);
    QCOMPARE(sorted(preFbp.packagesInGrid), QList({0, 298}));
    QCOMPARE(preFbp.glbPackagesPresent, 298);
    // Column and row of a package have to lead back to the same package.
    QCOMPARE(GridCellIndex(GridColumnOf(298), GridRowOf(298)), 298);

    features.glbFeatureMnemonics.append(u"ONE TOO MANY"_s);
    QVERIFY(failureOf([&] { BuildPackageGrid(features, preFbp); }).startsWith(u"260 "));
}

void TestListing::limits_data()
{
    QTest::addColumn<QByteArray>("agents");
    QTest::newRow("newer name") << "ACD AGENTS               60      LEFT 29      USED 31"_ba;
    QTest::newRow("older name") << "AGENT 60 LEFT 29 USED 31"_ba;
    QTest::newRow("short name") << "AGNT 60 LEFT 29 USED 31"_ba;
}

void TestListing::limits()
{
    QFETCH(QByteArray, agents);
    // The AST line is passed over. The bare REQ ends the table, so MUS CON behind it counts as not
    // found and gives the warning.
    const FixtureFile listing("REQ:  SLT\r" + agents
        + "\rRAN CON                  14      LEFT 14      USED 0\rAST  1  LEFT 1  USED 0\r"
          "TNS                      862     LEFT 579     USED 283\rREQ\rMUS CON 22 LEFT 13 USED 9\r"_ba);
    PreFbpState preFbp;
    QStringList warnings;
    ReadLicenseLimitsNonFbp(listing.path(), preFbp, warnings);

    const auto text = [](const tLicenceLimit &limit) {
        // Puts used before left, the other way round than in the listing: 60, LEFT 29, USED 31
        // becomes 60 31 29. A limit that was not found gives an empty text.
        return limit.bFound ? QStringList{limit.sTotal, limit.sUsed, limit.sLeft}.join(u' ') : QString();
    };
    QCOMPARE(text(preFbp.glbAgntLimit), u"60 31 29"_s);
    QCOMPARE(text(preFbp.glbRanLimit), u"14 0 14"_s);
    QCOMPARE(text(preFbp.glbTnsLimit), u"862 283 579"_s);
    QCOMPARE(text(preFbp.glbMusLimit), QString());
    QCOMPARE(warnings, QStringList{u"WARNING: License Limits - MUS CON Not found"_s});

    // The same file now has no table at all. That is an error and not a warning, with a different
    // number for each of the two readers.
    listing.write("BASIC\r");
    QCOMPARE(failureOf([&] { ReadLicenseLimitsNonFbp(listing.path(), preFbp, warnings); }),
        u"266 Unable to read SLT Matrix"_s);
    QCOMPARE(failureOf([&] { ReadLicenseLimitsNonFbpOld(listing.path(), preFbp, warnings); }),
        u"265 Unable to read SLT Matrix"_s);
}

QTEST_GUILESS_MAIN(TestListing)
#include "testlisting.moc"
