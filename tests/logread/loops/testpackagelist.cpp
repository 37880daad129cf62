/*
 * Feeds short package lists to ReadSystemDefinitionNonFbp and checks what it concludes from them:
 * the system type, the region, the package flags and the failures. The tests reach the reader
 * through read(), which puts the text into a fixture file and passes on the state held in the
 * members. Qt Test uses one object for all tests and rows, so that state outlives a test, and a
 * test has to reset or set the parts it depends on before it calls read().
 */
#include "app/common/logcopy.h"
#include "app/logread/loops/listedsystem.h"
#include "tests/support/answers.h"
#include "tests/support/facts.h"
#include "tests/support/failureof.h"
#include "tests/support/fixturefile.h"
#include "tests/support/installeddata.h"

#include <QTest>

using namespace Qt::StringLiterals;

class TestPackageList : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void systemType_data();
    void systemType();
    void region_data();
    void region();
    void packages();
    void failures();

private:
    void read(const QByteArray &lines);

    InstalledData m_data;
    PartCodes m_codes = shippedPartCodes();
    SiteIdentity m_site;
    LoadState m_load;
    PreFbpState m_preFbp;
};

// The file lives only as long as this call; what the tests compare afterwards is in m_site, m_load
// and m_preFbp.
void TestPackageList::read(const QByteArray &lines)
{
    const FixtureFile file(lines);
    ReadSystemDefinitionNonFbp(file.path(), m_data.paths, m_codes, m_site, m_load, m_preFbp);
}

// Generic 27 from release 21 on is told apart by its packages: 298 alone means Z1 - 8, 299 alone
// Z1 - 8C. With both or neither the user is asked, and "edit" holds the correction that follows: D
// and the number of the package that doesn't fit the answer, or A and the one that is lacking.
// Release 20 isn't asked even with both.
void TestPackageList::systemType_data()
{
    QTest::addColumn<QString>("generic");
    QTest::addColumn<QString>("release");
    QTest::addColumn<QByteArray>("packages");
    QTest::addColumn<int>("answer"); // 0: not asked
    QTest::addColumn<QString>("type");
    QTest::addColumn<QString>("edit");

    const QByteArray both = "A 298\r\nB 299\r\n";
    const QString none;
    QTest::newRow("small") << u"14"_s << u"18"_s << QByteArray() << 0 << u"Vela 2"_s << none;
    QTest::newRow("small, later") << u"14"_s << u"19"_s << QByteArray() << 0 << u"Vela 2E"_s << none;
    QTest::newRow("largest, before release 21") << u"27"_s << u"20"_s << both << 0 << u"Z1 - 8"_s << none;
    QTest::newRow("largest") << u"27"_s << u"21"_s << QByteArray("A 298\r\n") << 0 << u"Z1 - 8"_s << none;
    QTest::newRow("largest C") << u"27"_s << u"21"_s << QByteArray("A 299\r\n") << 0 << u"Z1 - 8C"_s << none;
    QTest::newRow("both packages, C") << u"27"_s << u"21"_s << both << int(Answer::Yes) << u"Z1 - 8C"_s << u"D298"_s;
    QTest::newRow("both packages") << u"27"_s << u"21"_s << both << int(Answer::No) << u"Z1 - 8"_s << u"D299"_s;
    QTest::newRow("no package, C") << u"27"_s << u"21"_s << QByteArray() << int(Answer::Yes) << u"Z1 - 8C"_s
                                   << u"A299"_s;
    QTest::newRow("no package") << u"27"_s << u"21"_s << QByteArray() << int(Answer::No) << u"Z1 - 8"_s << u"A298"_s;
}

void TestPackageList::systemType()
{
    QFETCH(QByteArray, packages);
    QFETCH(int, answer);
    m_site = {};
    QFETCH(QString, generic);
    m_site.glbSysGeneric = generic;
    QFETCH(QString, release);
    m_site.glbReleaseMajor = release;
    Answers answers;
    // With neither package the question says "missing", with both "conflict". Where a row has 0,
    // no question is announced.
    if (answer != 0)
        answers.expect(packages.isEmpty() ? u"Is this system an Z1 - 8C\rWarning : Packages 298 and 299 missing"_s
                                          : u"Is this system an Z1 - 8C\rWarning : Packages 298 and 299 conflict"_s,
            Answer(answer));
    // BASIC 0 opens the list and REQ closes it, so the tested packages have to stand between them.
    read("BASIC 0\r\n" + packages + "REQ\r\n");
    QTEST(m_preFbp.glbLd22SystemType, "type");
    QTEST(m_site.glbFeatureEditAction + m_site.glbFeatureEditNumber, "edit");
}

// "newRegion" holds the region, the site and the reference number. A changed region moves the
// reference from 1 to 3, while CALA with SUPP keeps all three values.
void TestPackageList::region_data()
{
    QTest::addColumn<QString>("region");
    QTest::addColumn<bool>("dsn");
    QTest::addColumn<QByteArray>("packages");
    QTest::addColumn<QString>("newRegion");
    // SUPPX 13 resembles SUPP 131 in name and number but must not be taken for it.
    QTest::newRow("CALA without SUPP") << u"CALA"_s << false << QByteArray("SUPPX 13\r\n") << u"NA US 3"_s;
    QTest::newRow("CALA with SUPP") << u"CALA"_s << false << QByteArray("SUPP 131\r\n") << u"CALA site 1"_s;
    QTest::newRow("DSN, unlimited terminals") << u"EMEA"_s << true << QByteArray() << u"NA US 3"_s;
    // The terminal line with the limit 32676 is what makes this system Canadian; the row above has
    // none and becomes US.
    QTest::newRow("DSN in Canada") << u"EMEA"_s << true << QByteArray("REQ SLT\r\nTNS 32676 LEFT 5 USED 5\r\n")
                                   << u"NA Canada 3"_s;
}

void TestPackageList::region()
{
    QFETCH(QString, region);
    QFETCH(bool, dsn);
    QFETCH(QByteArray, packages);
    m_site = {};
    m_site.glbSysGeneric = u"25"_s;
    m_load = {};
    m_load.glbLoadRegion = region;
    m_load.glbLoadSite = u"site"_s;
    m_load.glbFbpReference = 1;
    m_load.glbDsnSystem = dsn;
    // In the Canadian row the list already ends with its own REQ SLT, so the one added here is a
    // second, without figures.
    read("BASIC 0\r\n" + packages + "REQ SLT\r\nREQ\r\n");
    QTEST(u"%1 %2 %3"_s.arg(m_load.glbLoadRegion, m_load.glbLoadSite).arg(m_load.glbFbpReference), "newRegion");
}

void TestPackageList::packages()
{
    m_site = {};
    m_site.glbSysGeneric = u"27"_s;
    // For a full extraction the list starts at TYPE PKG, and no BASIC 0 is needed.
    m_load.glbLogKind = LogKind::FullExtraction;
    read("CNUMB 332\r\nTYPE PKG\r\nSUPP 131\r\nX 365\r\nCNAME 333\r\n");
    QVERIFY(m_site.glbSuppPackage);
    QVERIFY(m_site.glbPkg365Present);
    QVERIFY(!m_site.glbCallerIdPackages); // in front of the list and behind its end
    QCOMPARE(m_site.glbGenericCpu, u"TOLKI"_s);

    // Only the site is reset. The log kind set above still applies, so TYPE PKG opens this list
    // too.
    m_site = {};
    m_site.glbSysGeneric = u"25"_s;
    read("TYPE PKG\r\nCNAME 333\r\nX 365\r\n");
    // The same line X 365 sets the flag for generic 27 but not for 25.
    QVERIFY(!m_site.glbPkg365Present);
    QVERIFY(m_site.glbCallerIdPackages);
}

void TestPackageList::failures()
{
    m_site = {};
    m_site.glbSysGeneric = u"99"_s;
    QCOMPARE(failureOf([&] { read("BASIC 0\r\n"); }), u"212 VERSIONLD22 has no row with VERSION = 99"_s);
    m_site.glbSysGeneric = u"25"_s;
    // In a short listing TYPE PKG is no start, so the reader insists on package 0.
    m_load.glbLogKind = LogKind::ShortListing;
    QCOMPARE(failureOf([&] { read("SUPP 131\r\nTYPE PKG\r\n"); }), u"212 Package 0 (BASIC) not found"_s);
}

QTEST_GUILESS_MAIN(TestPackageList)
#include "testpackagelist.moc"
