/*
 * Checks how the package section of a log is turned into feature numbers, and what the packages
 * then decide: the 8 or 8C variant, the region and site, and whether the system is a DSN one. The
 * tables give the log text and often pack several result fields into one string, so a single
 * comparison covers them. Questions to the user are answered from m_answers, which init builds and
 * cleanup destroys around every row. An answer therefore has to be prepared inside the test body,
 * before the call that asks for it.
 */
#include "app/common/logcopy.h"
#include "app/logread/system/packages.h"
#include "app/logread/system/systemdefinition.h"
#include "tests/support/answers.h"
#include "tests/support/failureof.h"
#include "tests/support/installeddata.h"
#include "tests/support/markedlog.h"

#include <optional>
#include <QTest>

using namespace Qt::StringLiterals;

/// Software packages, and what they say about the system.
class TestPackages : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void init();
    void cleanup() { m_answers.reset(); }

    void featureList_data();
    void featureList();
    void unknownMnemonics();
    void packageInLog_data();
    void packageInLog();
    void unrestrictedPackage_data();
    void unrestrictedPackage();
    void largestModel_data();
    void largestModel();
    void regionAndSite_data();
    void regionAndSite();
    void unreadableDefinition();

private:
    InstalledData m_data;
    // Optional because the answers must be built and destroyed around each row, while the test
    // object lives for the whole run.
    std::optional<Answers> m_answers;
};

void TestPackages::init()
{
    m_answers.emplace();
}

void TestPackages::featureList_data()
{
    QTest::addColumn<QString>("release");
    QTest::addColumn<QByteArray>("print");
    QTest::addColumn<QList<int>>("features");
    QTest::addColumn<QString>("warning");
    // The list ends at REQ, so X 9 behind it is not taken for package 9. MORE has no number and is
    // passed over.
    QTest::newRow("numbers") << u"25"_s << "TYPE PKG\nBASIC   0\nOPTF    1\nSUPP    131\nMORE\nREQ PRT\nX 9"_ba
                             << QList<int>{0, 1, 131} << QString();
    // Names may hold digits or blanks, run into their number or have blanks around them. The
    // result keeps the printed order, with 122 before 7, and starts with 0 although no package 0
    // is printed.
    QTest::newRow("names like others") << u"25"_s << "OPTF 1\nDES 5\nSLP101  106\nLONGNAME210\nCOM DT  122\n TTY 7 "_ba
                                       << QList<int>{0, 1, 5, 106, 210, 122, 7} << QString();
    // Lines that are not packages do not stop the reading: package 2 behind them is still found.
    // The numbers turned down, 304 and 20040315, are named in one warning.
    QTest::newRow("other text")
        << u"25"_s << "OPTF    1\nADMIN2 LOGGED IN ON TTY 304\nERROR ON LINE 20040315\nPK002   2"_ba
        << QList<int>{0, 1, 2}
        << u"WARNING: The list of packages holds other text - Not taken for packages: 304, 20040315"_s;
    // Release 17 is read by name alone, so each name has to be turned into its number; SUPP2 gives
    // 131.
    QTest::newRow("names") << u"17"_s << "TYPE PKG\nBASIC\nOPTF\nSUPP2"_ba << QList<int>{0, 1, 131} << QString();
}

void TestPackages::featureList()
{
    QFETCH(QString, release);
    QFETCH(QByteArray, print);
    // ADAN 3 stands in the next section and must not show up as package 3.
    const MarkedLog log({{"PKG", print}, {"CFN", "ADAN 3"}});
    const LoadState load{.glbLoadRegion = u"EUROPE"_s, .glbTargetRelease = u"25.40"_s};
    LoadedSite site;
    site.glbReleaseMajor = release;
    LoadProgress progress;
    ReadFeatureList(log.path(), m_data.paths, load, site, progress);
    QTEST(site.glbSystemFeatures, "features");
    // Without warnings the join gives an empty text, which equals the QString() in the table.
    QTEST(site.glbErrors.join(u'\n'), "warning");
}

void TestPackages::unknownMnemonics()
{
    // The apostrophe would end a quoted text in SQL, so this name shows that it comes through the
    // lookup and into the message whole.
    const MarkedLog log({{"PKG", "OPTF\nNOSUCH\nNOR'THIS"}});
    LoadedSite site;
    site.glbReleaseMajor = u"17"_s;
    LoadProgress progress;
    m_answers->expect(u"did not recognize the following features:\r\rNOSUCH ; NOR'THIS"_s);
    ReadFeatureList(
        log.path(), m_data.paths, {.glbLoadRegion = u"EUROPE"_s, .glbTargetRelease = u"25.40"_s}, site, progress);
    // Two unknown names make one box and one warning; the names themselves appear only in the box.
    QCOMPARE(site.glbErrors, QStringList{u"WARNING: Some Features Mnemonics were not recognized"_s});
    QCOMPARE(m_answers->shown[0].help, 501);

    // Package 1 has to be in the list. Without it the reading fails, even though BASIC was found.
    const MarkedLog without({{"PKG", "BASIC   0"}});
    QCOMPARE(failureOf([&] { ReadFeatureList(without.path(), m_data.paths, {}, site, progress); }),
        u"209 Package 1 (OPTF) not found - unable to get the list of Features"_s);
}

void TestPackages::packageInLog_data()
{
    QTest::addColumn<int>("number");
    QTest::addColumn<QString>("mnemonic");
    QTest::addColumn<bool>("found");
    // Number and name must both fit, and case does not count: the log prints sbo. The name may be
    // just a part, and an empty one fits whatever is printed beside the number.
    QTest::newRow("both") << 390 << u"SBO"_s << true;
    QTest::newRow("part of the name") << 390 << u"BO"_s << true;
    QTest::newRow("any name") << 410 << u""_s << true;
    QTest::newRow("another name") << 390 << u"BMG"_s << false;
    // The line with the command holds both PKG and 1, but it is not an entry of the list.
    QTest::newRow("first line") << 1 << u"PKG"_s << false;
    QTest::newRow("next section") << 500 << u"ADAN"_s << false;
}

void TestPackages::packageInLog()
{
    QFETCH(int, number);
    QFETCH(QString, mnemonic);
    // QLatin1StringView owns no characters, so this array has to stay alive while the view is in
    // use.
    const QByteArray name = mnemonic.toLatin1();
    const MarkedLog log({{"PKG", "TYPE PKG 1\nsbo     390\nHIAV    410"}, {"CFN", "ADAN 500"}});
    QTEST(IsPackageInLog(log.path(), {number, QLatin1StringView(name)}), "found");
}

void TestPackages::unrestrictedPackage_data()
{
    QTest::addColumn<QByteArray>("print");
    QTest::addColumn<QString>("result");
    // Three different outcomes: a listed package is unrestricted, a restricted or unlisted one is
    // not, and without the TYPE PKG 370 command the answer is unknown, which has to be a failure
    // and not a no.
    QTest::newRow("listed") << "TYPE PKG 370\nMSMN    370"_ba << u"yes"_s;
    QTest::newRow("restricted") << "TYPE PKG 370\nMSMN 370 IS RESTRICTED"_ba << u"no"_s;
    QTest::newRow("not listed") << "TYPE PKG 370\nREQ"_ba << u"no"_s;
    QTest::newRow("not asked") << "MSMN    370"_ba << u"288 Command for Feature 370 (MSMN) can not be found"_s;
}

void TestPackages::unrestrictedPackage()
{
    QFETCH(QByteArray, print);
    // This function gets a plain log without section marks, with the line ends of a Windows text
    // file.
    const FixtureFile log(print.replace('\n', "\r\n") + "\r\n");
    bool unrestricted = false;
    const QString failure = failureOf([&] { unrestricted = IsPackageUnrestricted(log.path(), Package::MSMN); });
    QTEST(!failure.isEmpty() ? failure : unrestricted ? u"yes"_s : u"no"_s, "result");
}

void TestPackages::largestModel_data()
{
    QTest::addColumn<QString>("generic");
    QTest::addColumn<QString>("release");
    QTest::addColumn<QByteArray>("print");
    QTest::addColumn<Answer>("answer");
    QTest::addColumn<QString>("result");
    // A default Answer stands for "no question expected"; the test body then prepares nothing.
    const Answer none = {};
    // Package 298 goes with the 8 and 299 with the 8C. When both are listed, the answer decides
    // which is one too many: yes makes it an 8C and gives D298.
    QTest::newRow("both, yes") << u"27"_s << u"24"_s << "A 298\nB 299"_ba << Answer::Yes << u"8C D298"_s;
    QTest::newRow("both, no") << u"27"_s << u"24"_s << "A 298\nB 299"_ba << Answer::No << u"8 D299"_s;
    // With neither listed, the answer decides which one to add: yes gives 8C and A299, no gives
    // A298.
    QTest::newRow("neither, yes") << u"27"_s << u"24"_s << "A 297"_ba << Answer::Yes << u"8C A299"_s;
    QTest::newRow("neither, no") << u"27"_s << u"24"_s << "A 297"_ba << Answer::No << u"8 A298"_s;
    // A single package of the two settles the variant without a question and without an edit. The
    // expected text then ends in a blank, since action and number stay empty.
    QTest::newRow("only 298") << u"27"_s << u"24"_s << "A 298"_ba << none << u"8 "_s;
    QTest::newRow("only 299") << u"27"_s << u"24"_s << "A 299"_ba << none << u"8C "_s;
    // Below the needed release, or with another generic, both packages are ignored: no question
    // comes and the 8 stays.
    QTest::newRow("old release") << u"27"_s << u"20"_s << "A 298\nB 299"_ba << none << u"8 "_s;
    QTest::newRow("another model") << u"25"_s << u"24"_s << "A 298\nB 299"_ba << none << u"8 "_s;
}

void TestPackages::largestModel()
{
    QFETCH(QString, generic);
    QFETCH(QString, release);
    QFETCH(QByteArray, print);
    QFETCH(Answer, answer);
    const MarkedLog log({{"PKG", print}});
    SiteIdentity site;
    site.glbSysGeneric = generic;
    site.glbReleaseMajor = release;
    if (answer != Answer())
        m_answers->expect(u"\rIs this system an Z1 - 8C"_s, answer);
    CheckPackages298And299(log.path(), m_data.paths, site);
    QTEST(u"%1 %2%3"_s.arg(site.glbIsVela8C ? u"8C"_s : u"8"_s, site.glbFeatureEditAction, site.glbFeatureEditNumber),
        "result");
}

void TestPackages::regionAndSite_data()
{
    QTest::addColumn<QString>("region");
    QTest::addColumn<QString>("site");
    QTest::addColumn<QByteArray>("packages");
    QTest::addColumn<Answer>("dsnAnswer");
    QTest::addColumn<QByteArray>("tns");
    QTest::addColumn<QString>("result");
    const Answer none = {};
    // These four together prove a DSN system without asking. ATVN alone only raises the question,
    // as the two "perhaps" rows show.
    const QByteArray dsn = "ATVN 68\nACDR 69\nSLP 106\nSUPP 131";
    // The result reads region, site and glbFbpReference, followed by DSN when that was found.
    QTest::newRow("Europe") << u"EUROPE"_s << u"France"_s << "OPTF 1"_ba << none << "32767"_ba << u"EUROPE France 0"_s;
    // Without SUPP a CALA site is moved to NA and US, and the reference becomes 3. With SUPP,
    // listed by number or only by name, it stays where it is.
    QTest::newRow("CALA without SUPP") << u"CALA"_s << u"Peru"_s << "OPTF 1"_ba << none << "32767"_ba << u"NA US 3"_s;
    QTest::newRow("CALA with SUPP") << u"CALA"_s << u"Peru"_s << "SUPP 131"_ba << none << "32767"_ba
                                    << u"CALA Peru 0"_s;
    QTest::newRow("CALA with SUPP, names only")
        << u"CALA"_s << u"Peru"_s << "OPTF\nSUPP"_ba << none << "32767"_ba << u"CALA Peru 0"_s;
    QTest::newRow("DSN") << u"EUROPE"_s << u"France"_s << dsn << none << "32767"_ba << u"NA US 3 DSN"_s;
    // Only the TNS total differs from the row above: 32676 leads to Canada and 32767 to US. The
    // two are easy to misread.
    QTest::newRow("Canadian DSN") << u"EUROPE"_s << u"France"_s << dsn << none << "32676"_ba << u"NA Canada 3 DSN"_s;
    // A site already in NA keeps its region and site, and its reference stays 0.
    QTest::newRow("DSN at home") << u"NA"_s << u"Canada"_s << dsn << none << "32767"_ba << u"NA Canada 0 DSN"_s;
    QTest::newRow("perhaps DSN, yes") << u"EUROPE"_s << u"France"_s << "ATVN 68"_ba << Answer::Yes << "32767"_ba
                                      << u"NA US 3 DSN"_s;
    QTest::newRow("perhaps DSN, no") << u"EUROPE"_s << u"France"_s << "ATVN 68"_ba << Answer::No << "32767"_ba
                                     << u"EUROPE France 0"_s;
}

void TestPackages::regionAndSite()
{
    QFETCH(QString, region);
    QFETCH(QString, site);
    QFETCH(QByteArray, packages);
    QFETCH(Answer, dsnAnswer);
    QFETCH(QByteArray, tns);
    // The order matters here: CNAME 333 has to stand behind NAME 365 for the check at the end of
    // this test.
    const MarkedLog log({{"SLT", "REQ SLT\nTNS   " + tns + "   LEFT 1 USED 1"},
        {"PKG", "TYPE PKG\n" + packages + "\nNAME 365\nCNAME 333\nREQ PRT"}});
    if (dsnAnswer != Answer())
        m_answers->expect(u"Defence Switched Network"_s, dsnAnswer);

    LoadState load{.glbLoadSite = site, .glbLoadRegion = region, .glbLogKind = LogKind::FullExtraction};
    SiteIdentity system;
    system.glbSysGeneric = u"25"_s;
    // Both passes share system and load, so the second starts from what the first left. A European
    // DSN site has become NA by then and must keep reference 3, not drop to 0 as a site that was
    // in NA from the start.
    ReadSystemDefinition(log.path(), LogState::Cleaned, m_data.paths, system, load);
    ReadSystemDefinition(log.path(), LogState::Marked, m_data.paths, system, load); // asks and changes nothing more
    QTEST(u"%1 %2 %3%4"_s.arg(load.glbLoadRegion, load.glbLoadSite)
              .arg(load.glbFbpReference)
              .arg(load.glbDsnSystem ? u" DSN"_s : QString()),
        "result");
    // These two come from the generic, which is 25 for all rows, and so do not vary with the
    // packages.
    QCOMPARE(system.glbSysSize, 2);
    QCOMPARE(system.glbGenericCpu, u"68030"_s);
    QVERIFY(system.glbPkg365Present);
    QVERIFY(!system.glbCallerIdPackages); // listed behind package 365
}

void TestPackages::unreadableDefinition()
{
    // Without a PKG section, each way of looking for the packages fails with a text of its own.
    const MarkedLog log({{"CFN", "ADAN"}});
    const auto failure = [&](const QString &generic, LogState state, int kind) {
        SiteIdentity site;
        site.glbSysGeneric = generic;
        LoadState load{.glbLogKind = kind};
        return failureOf([&] { ReadSystemDefinition(log.path(), state, m_data.paths, site, load); });
    };
    // The generic is looked up first, so an unknown one is reported before the lack of a package
    // list.
    QCOMPARE(failure(u"99"_s, LogState::Marked, 2), u"212 GENERIC has no row with VERSION = 99"_s);
    // A marked log is searched for the section mark, a cleaned one for the command, and a package
    // list for its first package, BASIC.
    QCOMPARE(failure(u"25"_s, LogState::Marked, 2),
        u"212 ***LOGEXTRACT##PKG*** not found - unable to get the list of Features"_s);
    QCOMPARE(failure(u"25"_s, LogState::Cleaned, 2), u"212 PKG command not found"_s);
    QCOMPARE(failure(u"25"_s, LogState::Cleaned, LogKind::PackageList), u"212 Package 0 (BASIC) not found"_s);
}

QTEST_GUILESS_MAIN(TestPackages)
#include "testpackages.moc"
