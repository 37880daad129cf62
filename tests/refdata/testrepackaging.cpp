/*
 * Tests how the features of a site are sorted into groups and which level covers those left to
 * repackage. Most tests fill a SiteFeatures by hand, with a small level matrix from matrixOf(),
 * run one step or the whole calculation on it, and compare the lists and the level it holds
 * afterwards. The last test is about a single package, which stays or goes with the size and the
 * major release of the site.
 */
#include "app/common/state/codes.h"
#include "app/refdata/repackaging.h"

#include <QTest>

using namespace Qt::StringLiterals;

class TestRepackaging : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void equivalentLevel_data();
    void equivalentLevel();
    void unsupported();
    void wholeWay();
    void package418();
};

namespace {

/// A matrix of seven levels from the levels that carry each package; package 0 is on all of them.
QList<QList<bool>> matrixOf(const QList<QList<int>> &levelsOfPackages)
{
    // Row 0 stays false, so that a level is its own row index from 1 to 7. Packages are shifted by
    // one to make room for package 0: {{2, 5}, {1}} sets column 1 in rows 2 and 5, and column 2 in
    // row 1.
    QList<QList<bool>> matrix(8, QList<bool>(levelsOfPackages.size() + 1, false));
    for (int level = 1; level < 8; ++level) {
        matrix[level][0] = true;
        for (int package = 0; package < levelsOfPackages.size(); ++package)
            matrix[level][package + 1] = levelsOfPackages[package].contains(level);
    }
    return matrix;
}

}

void TestRepackaging::equivalentLevel_data()
{
    QTest::addColumn<QList<QList<int>>>("carriedBy");
    QTest::addColumn<QString>("release");
    QTest::addColumn<int>("expected");

    using Levels = QList<QList<int>>;
    // Package 1 is first found on level 2 and package 2 on level 1; the higher of the two is the
    // answer.
    QTest::newRow("lowest level of each, highest of all") << Levels{{2, 5}, {1}} << "25.30" << 2;
    // The lowest levels are 3 and 6, yet the answer is 7, the one level that carries both
    // packages. In the next row package 1 is on level 5 as well, and 6 is enough.
    QTest::newRow("both branches") << Levels{{3, 7}, {6, 7}} << "25.30" << 7;
    QTest::newRow("upper branch has it too") << Levels{{3, 5, 7}, {6, 7}} << "25.30" << 6;
    QTest::newRow("lower branch alone") << Levels{{3, 7}, {4, 7}} << "25.30" << 4;
    QTest::newRow("both branches from 26 on") << Levels{{3, 5}, {4, 5}} << "26.00" << 5;
    QTest::newRow("next level has it too from 26 on") << Levels{{3, 4, 5}, {4, 5}} << "26.00" << 4;
    QTest::newRow("higher level from 26 on") << Levels{{3}, {6}} << "26.00" << 6;
}

void TestRepackaging::equivalentLevel()
{
    QFETCH(QList<QList<int>>, carriedBy);
    QFETCH(QString, release);
    SiteFeatures features;
    features.glbLevelMatrix = matrixOf(carriedBy);
    // Package 0 is on each level from 1 to 7, so it must not change the expected result.
    features.glbRepackFeatures = {0, 1, 2};
    QStringList warnings;
    RepackageFeatures(release, features, warnings);
    QTEST(features.glbEquivLevel, "expected");
    QCOMPARE(warnings, QStringList());
}

void TestRepackaging::unsupported()
{
    SiteFeatures features;
    features.glbLevelMatrix = matrixOf({{}, {}});
    // No level carries either package. The level is then 0, and the unsupported ones are listed in
    // the order of the request, not sorted.
    features.glbRepackFeatures = {2, 1};
    QStringList warnings;
    RepackageFeatures(u"26.00"_s, features, warnings);
    QCOMPARE(features.glbEquivLevel, 0);
    QCOMPARE(features.glbUnsupportedFeatures, (QList{2, 1}));

    // The matrix has columns 0 to 2, so 500 lies outside it and gives a warning instead of an
    // unsupported feature. The list from the first call is replaced, not extended.
    features.glbRepackFeatures = {2, 500};
    RepackageFeatures(u"26.00"_s, features, warnings);
    QCOMPARE(features.glbEquivLevel, 1);
    QCOMPARE(features.glbUnsupportedFeatures, QList{2});
    QCOMPARE(warnings, QStringList{u"WARNING: Feature not recognized 500"_s});
}

void TestRepackaging::wholeWay()
{
    SiteFeatures features;
    // Feature 5 is retired, 0 and 4 are generic, 3 is an exception and 2 is optional. That leaves
    // the two entries of 1, both of which are kept. The optional 9 is not on the system and so
    // appears nowhere.
    features.glbSystemFeatures = {0, 1, 2, 3, 4, 5, 1};
    features.glbRetiredFeatures = {5};
    features.glbGenericFeatures = {4, 0};
    features.glbExceptionFeatures = {3};
    features.glbOptionalFeatures = {2, 9};
    features.glbLevelMatrix = matrixOf({{2}, {}, {}, {}, {}});
    QStringList warnings;
    repackageSite(u"26.00"_s, features, warnings);
    QCOMPARE(features.glbRetiredSystemFeatures, QList{5});
    QCOMPARE(features.glbSystemSpecificFeatures, (QList{0, 4}));
    QCOMPARE(features.glbOptionalSystemFeatures, QList{2});
    QCOMPARE(features.glbRepackFeatures, (QList{1, 1}));
    QCOMPARE(features.glbEquivLevel, 2);

    // With 1 optional too, nothing is left to repackage. The list then holds just package 0, for
    // which level 1 is enough.
    features.glbOptionalFeatures = {1, 2};
    repackageSite(u"26.00"_s, features, warnings);
    QCOMPARE(features.glbRepackFeatures, QList{0});
    QCOMPARE(features.glbEquivLevel, 1);
}

void TestRepackaging::package418()
{
    SiteIdentity site;
    site.glbSysSize = Large;
    site.glbSysModel = QN;
    // The site is captured by reference, so the size set further down counts for the later call.
    // Only a large site with major release 29 keeps 418 here; 7 stays each time.
    const auto left = [&site](const QString &major) {
        site.glbReleaseMajor = major;
        QList<int> features{418, 7};
        RemovePackage418(site, features);
        return features;
    };
    QCOMPARE(left(u"29"_s), (QList{418, 7}));
    QCOMPARE(left(u"28"_s), QList{7});
    site.glbSysSize = Small;
    QCOMPARE(left(u"29"_s), QList{7});
}

QTEST_MAIN(TestRepackaging)
#include "testrepackaging.moc"
