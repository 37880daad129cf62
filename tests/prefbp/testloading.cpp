/*
 * Takes whole LOG files and new systems through the loading of the program without showing
 * windows, up to the point where the package grid would appear. The program asks for a file or a
 * release through virtual methods, which answer at once here, and the final state is put into one
 * line of text. The tests compare that line, the boxes and the collected warnings with what each
 * row expects.
 */
#include "tests/loading/windowless.h"
#include "tests/support/fixturefile.h"
#include "tests/support/preparedanswers.h"

#include <QTest>

using namespace Qt::StringLiterals;

class TestLoading : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void cleanup() { setDialogs(nullptr); }
    void listing_data();
    void listing();
    void newSystem_data();
    void newSystem();
};

namespace {

/// Its user replaces an unknown release by the main one.
struct PackageGridProgram : WindowlessProgram {
    using WindowlessProgram::WindowlessProgram;

    // Stands in for the user who picks a file or a new system; the request has to be set before
    // loading.
    void chooseFile() override { program.load.glbLoad = request; }
    void chooseRelease() override
    {
        // Release 22 becomes 22.00, for example. That the question came up is remembered and shows
        // as the word chosen in the result.
        program.site.glbRelease = program.site.glbReleaseMajor + u".00"_s;
        asked = true;
    }
    void showPackageGrid() override
    {
        const PreFbpState &grid = program.preFbp;
        // Gives for example: chosen 22.00 Z1 - 7 1234: 3 of 290. The last two numbers are the
        // packages marked in the grid and the names in it. An empty type and site ID leave two
        // spaces before the colon.
        shown = u"%1%2 %3 %4: %5 of %6"_s.arg(asked ? u"chosen "_s : QString(), program.site.glbRelease,
            grid.glbLd22SystemType, program.site.glbSiteId, QString::number(grid.packagesInGrid.size()),
            QString::number(grid.glbGridPackageNames.size()));
    }

    tLoadRequest request;
    // Stays empty if loading stops before the grid, which is how a row expects a refused file.
    QString shown;
    bool asked = false;
};

/// The prints that every LOG file has.
QByteArray commonPrints(
    const QByteArray &version, const QByteArray &release, const QByteArray &siteId = "SITE ID: 1234")
{
    const QByteArray licences = "RAN CON 14 LEFT 14 USED 0\rMUS CON 22 LEFT 13 USED 9\r"
                                "TNS 862 LEFT 579 USED 283\rACD AGENTS 89 LEFT 14 USED 75\r";
    // The site line is passed in whole, so that a row can use another label or a wrong number.
    return ">LD 22\rREQ:  ISS\rVERSION " + version + "\rRELEASE " + release + "\rISSUE 10 +\rREQ:  TID\r" + siteId
        + "\rREQ:  SLT\r" + licences + ">LD 20\rREQ:  LUC\r004 0 05\rREQ:  ****\r>LD 117\r=> STAT SS\rOVL003\r";
}

}

void TestLoading::listing_data()
{
    QTest::addColumn<QString>("site");
    QTest::addColumn<QByteArray>("listing");
    QTest::addColumn<QStringList>("boxes");
    QTest::addColumn<QString>("shown");
    QTest::addColumn<QStringList>("warnings");
    const QStringList none;
    const QString early = u"Netherlands"_s; // has service levels from release 24 on
    const QString late = u"France"_s; // from release 25 on
    // Package 320 tells the releases apart: where it has no name it gives a warning and only three
    // of the four packages count.
    const QByteArray packages =
        ">LD 22\rREQ:  PRT\rTYPE: PKG\rBASIC   0\rOPTF    1\rSUPP    131\rPK320   320\rREQ:  ****\r";
    const QString unrecognised = u"Some software features were not recognized"_s;
    const QStringList unknown320{u"WARNING: Feature not recognized PK320   320"_s};

    // Here the packages stand at the top without numbers, and the release is settled without a
    // question.
    QTest::newRow("names only") << early
                                << "BASIC\rOPTF\rSUPP\rREQ:  ****\r" + commonPrints("1411", "18", "CART ID: 123456")
                                << none << u"18.00 Vela 2 123456: 3 of 180"_s << none;
    QTest::newRow("with numbers") << early << commonPrints("2011", "22") + packages << QStringList{unrecognised}
                                  << u"chosen 22.00 Z1 - 7 1234: 3 of 290"_s << unknown320;
    // The wrong site ID is reported but does not stop the loading, and it is shown as it stands in
    // the file.
    QTest::newRow("without site ID") << early << commonPrints("2011", "23", "SITE ID: 12/34") + packages
                                     << QStringList{u"Incorrect Site ID Format"_s, unrecognised}
                                     << u"chosen 23.00 Z1 - 7 12/34: 3 of 310"_s
                                     << unknown320 + QStringList{u"ERROR: Incorrect Site ID Format"_s};
    // The packages of release 24 depend on the size.
    QTest::newRow("24, large") << late << commonPrints("2011", "24") + packages << none
                               << u"24.10 Z1 - 7 1234: 4 of 400"_s << none;
    QTest::newRow("24, small") << late << commonPrints("2111", "24") + packages << QStringList{unrecognised}
                               << u"24.10 Z1 - 2C 1234: 3 of 400"_s << unknown320;
    // The same file as in the row for the large system. Only the site differs, and that decides
    // that it is refused.
    QTest::newRow("24, too late") << early << commonPrints("2011", "24") + packages
                                  << QStringList{u"Error #271 - File does not contains enough information"_s}
                                  << QString() << none;
    // The added characters make the file long enough to be taken for a full extraction, which
    // brings up two questions about an upgrade.
    QTest::newRow("full extraction") << late << commonPrints("2011", "24") + packages + QByteArray(5500, '-')
                                     << QStringList{u"Upgrade the system to QN 6000 Rls"_s,
                                            u"Upgrade the system from release"_s}
                                     << u"24.10 Z1 - 7 1234: 4 of 400"_s << none;
    // Takes only the hour, so that two extractions of the same day can be told apart.
    const auto stamp = [](const QByteArray &time) {
        return "~~~~~~~~~Zarvello v8.0.0.0~~~~~~~~~Mon 15 Mar 2004 at  " + time + ":00:00~~~~~Ref: 15032004\r";
    };
    // Two extractions in one file, with different versions and releases. The later one, of 10
    // o'clock, has to win, so type and release are those of the large system, and the warning
    // names its time.
    QTest::newRow("behind a cancelled extraction")
        << late
        << stamp("09") + commonPrints("2111", "23") + stamp("10") + commonPrints("2011", "24") + packages
            + QByteArray(5500, '-') + "\r>LD 83\rREQ:  END\r"
        << QStringList{u"Upgrade the system to QN 6000 Rls"_s, u"Upgrade the system from release"_s}
        << u"24.10 Z1 - 7 1234: 4 of 400"_s
        << QStringList{
               u"WARNING: The LOG file holds several extractions - The one of Mon 15 Mar 2004 at 10:00:00 is loaded"_s};
}

void TestLoading::listing()
{
    QFETCH(QString, site);
    QFETCH(QByteArray, listing);
    QFETCH(QStringList, boxes);
    QFETCH(QString, shown);
    QFETCH(QStringList, warnings);
    PreparedAnswers answers;
    for (const QString &box : boxes)
        answers.expect(box, box.startsWith(u"Upgrade ") ? Answer::No : Answer::Ok);
    setDialogs(&answers);

    const FixtureFile file(listing);
    PackageGridProgram windowless(site);
    windowless.load(file.path());
    QCOMPARE(answers.failures(), QStringList());
    QCOMPARE(windowless.shown, shown);
    QCOMPARE(windowless.program.site.glbErrors, warnings);
}

void TestLoading::newSystem_data()
{
    QTest::addColumn<QString>("site");
    QTest::addColumn<QString>("release");
    QTest::addColumn<QString>("shown");
    QTest::addColumn<QString>("package320");
    QTest::newRow("23") << u"France"_s << u"23.00"_s << u"23.00  : 1 of 310"_s << QString();
    QTest::newRow("25") << u"France"_s << u"25.40"_s << u"25.40  : 1 of 400"_s << QString();
    // The same release as in the row above, but another site. The grid has 376 names instead of
    // 400, and package 320 has one.
    QTest::newRow("25 without service levels") << u"U.K. - JW"_s << u"25.40"_s << u"25.40  : 1 of 376"_s << u"PK320"_s;
}

void TestLoading::newSystem()
{
    QFETCH(QString, site);
    QFETCH(QString, release);
    QFETCH(QString, shown);
    QFETCH(QString, package320);
    PackageGridProgram windowless(site);
    windowless.request = {.lgLoadType = LoadType::NewSystem, .sFileName = u"LARGE"_s, .sNewRelease = release};
    windowless.program.settings.glbUkJwSite = site == u"U.K. - JW";
    // No file is given, so the program has to ask, and chooseFile() hands it the request.
    windowless.load({});
    QCOMPARE(windowless.shown, shown);
    // The list for 23.00 ends before 320, and value() then gives an empty text instead of failing.
    // For 25.40 in France the list is long enough, but the name itself is empty.
    QCOMPARE(windowless.program.preFbp.glbGridPackageNames.value(320), package320);
}

QTEST_GUILESS_MAIN(TestLoading)
#include "testloading.moc"
