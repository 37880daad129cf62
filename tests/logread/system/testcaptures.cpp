/*
 * Runs the system readers one after another over four complete captures and compares the outcome
 * with the facts recorded for each. A capture is copied, cleaned and read once without section
 * marks; then it is marked and read again in three stages: identity, telephones, hardware. The
 * stages share one LoadResult, whose site and load state carry the findings of one reader to the
 * next, so their order matters. Values that come from elsewhere are filled in beforehand from the
 * same recorded facts, and dialogs are answered from prepared replies.
 */
#include "app/common/state/codes.h"
#include "app/logprep/cleanlogfile.h"
#include "app/logprep/commentlogfile.h"
#include "app/logread/system/identity.h"
#include "app/logread/system/licencechecks.h"
#include "app/logread/system/licencelist.h"
#include "app/logread/system/packages.h"
#include "app/logread/system/processor.h"
#include "app/logread/system/release.h"
#include "app/logread/system/systemdefinition.h"
#include "app/logread/system/systemtype.h"
#include "app/logread/system/telephones.h"
#include "platform/boxes/boxes.h"
#include "tests/support/facts.h"
#include "tests/support/installeddata.h"

#include <QTest>

using namespace Qt::StringLiterals;

namespace {

/// What the load command and the readers of other folders leave to these.
const QStringList given = {u"glbLogKind"_s, u"glbLoadSite"_s, u"glbLoadRegion"_s, u"glbTargetRelease"_s,
    u"glbGotoFbp"_s, u"glbOperationDescription"_s, u"glbIpServersPresent"_s, u"glbLoops"_s, u"glbPhantomEquivalents"_s,
    u"glbCabinetSlots"_s, u"glbShelves"_s, u"glbGatewayShelves"_s};

/// What these readers find and no later step changes.
const QStringList found = {u"glbDsnSystem"_s, u"glbExtractDate"_s, u"glbSysSize"_s, u"glbSysModel"_s,
    u"glbSysGeneric"_s, u"glbGenericSuffix"_s, u"glbGenericCpu"_s, u"glbRelease"_s, u"glbReleaseMajor"_s,
    u"glbReleaseIssue"_s, u"glbReleaseDisplay"_s, u"glbSpecialIssue"_s, u"glbPkg365Present"_s, u"glbSuppPackage"_s,
    u"glbCallerIdPackages"_s, u"glbGatewayModules"_s, u"glbGatewaySystem"_s, u"glbIsVela8C"_s,
    u"glbFeatureEditAction"_s, u"glbFeatureEditNumber"_s, u"glbSystemFeatures"_s, u"glbSiteId"_s, u"glbAuxId"_s,
    u"glbSecurityId"_s, u"glbSysType"_s, u"glbSmallSystemKind"_s, u"glbChassisSystem"_s, u"glbCpuConfig"_s,
    u"glbDongle"_s, u"glbISMs.sName"_s, u"glbISMs.sTotal"_s, u"glbISMs.sLeft"_s, u"glbISMs.sUsed"_s,
    u"glbISMs.sPecCode"_s, u"glbISMs.lgDefault"_s, u"glbCntFormat"_s, u"glbCntClassColumns"_s,
    u"glbSetCounts.sColumn"_s, u"glbSetCounts.sCount1"_s, u"glbSetCounts.sCount2"_s, u"glbSetCounts.sCount3"_s,
    u"glbSetCounts.sCount4"_s, u"glbSetCounts.sCount5"_s, u"glbSetCounts.sCount6"_s, u"glbSetCounts.sCount7"_s,
    u"glbSetCounts.sCount8"_s, u"glbSetCounts.sCount9"_s, u"glbSetCounts.sTotal"_s, u"glbDigitalVoiceSets"_s,
    u"glbAcdDigitalSets"_s, u"glbMailAgents"_s, u"glbPilotAgents"_s, u"glbAnalogueSets"_s, u"glbAcdAnalogueSets"_s,
    u"glbAnalogueWirelessSets"_s, u"glbWirelessVisitors"_s, u"glbDcsWirelessSets"_s, u"glbAcdIpSets"_s, u"glbIpSets"_s,
    u"glbTelephoneList"_s, u"glbAnalogPhantomPorts"_s, u"glbDigitalPhantomPorts"_s, u"glbConsoles"_s,
    u"glbConsolePower"_s};

// Compares by prefix, so the entry glbLoops also covers the paths of everything below that list.
// It would equally cover another member whose name starts the same way, which matters when a name
// is added to the list.
bool isGiven(const Fact &fact)
{
    return std::ranges::any_of(given, [&fact](const QString &member) { return fact.path.startsWith(member); });
}

}

/// The readers in the order of a load, on the captures of four switches.
class TestCaptures : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void load_data();
    void load();

private:
    void readIdentity(const QString &log, LoadedSite &site, LoadState &load);
    void readTelephones(const QString &log, LoadedSite &site, const LoadState &load);
    void readHardware(const QString &log, LoadedSite &site, const LoadState &load);

    // Supplies the paths of the data files that many of the readers look things up in.
    InstalledData m_data;
    PartCodes m_codes = shippedPartCodes();
};

void TestCaptures::load_data()
{
    QTest::addColumn<int>("size");
    QTest::addColumn<int>("model");
    QTest::newRow("large-older") << int(Large) << int(Z1);
    QTest::newRow("small-older") << int(Small) << int(Z1);
    QTest::newRow("large-later") << int(Large) << int(QN);
    QTest::newRow("small-later") << int(Small) << int(QN);
}

void TestCaptures::load()
{
    const QString capture = QString::fromLatin1(QTest::currentDataTag());
    const QString log = workFile(capture + u".tmp"_s);
    // QFile::copy does not overwrite, so a copy left by an earlier run would make the next line
    // fail. The test works on a copy because the cleaning and marking steps are given only this
    // path and later readers use what they leave there.
    QFile::remove(log);
    QVERIFY(QFile::copy(testData(u"logs/%1.log"_s.arg(capture)), log));

    CaptureFacts facts = CaptureFacts::of(capture);
    LoadResult result;
    // Filters a copy, as the full list is still needed for the comparison at the end. Only the
    // given facts reach the result, so the readers have to find the others themselves.
    QList<Fact> before = facts.facts;
    before.removeIf([](const Fact &fact) { return !isGiven(fact); });
    result.fill(before);
    // The recording holds the replies of a whole load; only those to the two questions that these
    // readers ask are kept.
    facts.answers.removeIf([](const CaptureFacts::Reply &answer) {
        return !answer.text.contains(u"Defence Switched Network") && !answer.text.contains(u"number of Vocalane ports");
    });
    PreparedAnswers answers;
    facts.prepare(answers);
    // The dialogs hold a pointer to a local object, so it has to be taken back before the test
    // ends.
    setDialogs(&answers);

    QFETCH(int, size);
    QFETCH(int, model);
    LoadedSite &site = result.site;
    site.glbSysSize = size;
    site.glbSysModel = model;
    LoadProgress progress;
    CleanLogFile(log, progress);
    // A separate identity takes the values read from the unmarked file, so they cannot hide
    // something that the marked readers miss. Its size and release are checked against the other
    // pass.
    SiteIdentity first;
    GetGenericFromFile(log, first);
    GetReleaseFromFile(log, result.load.glbLogKind, first);
    ReadSystemDefinition(log, LogState::Cleaned, m_data.paths, first, result.load);
    QCOMPARE(first.glbSysSize, size);

    // From here on the log carries section marks, which the readers in the three stages depend on.
    // The second pass therefore names the state Marked instead of Cleaned.
    CommentLogFile(log, site, site, progress);
    readIdentity(log, site, result.load);
    readTelephones(log, site, result.load);
    readHardware(log, site, result.load);
    setDialogs(nullptr);

    QCOMPARE(first.glbRelease, site.glbRelease);
    QCOMPARE(answers.failures(), QStringList());
    // The list of found members limits the comparison to what no later step of a real load
    // changes.
    const QStringList wrong = differences(facts.facts, result.facts(), found);
    QVERIFY2(wrong.isEmpty(), qPrintable(wrong.join(u'\n')));
    // Works in one direction only: a warning that was not recorded fails the test, a recorded one
    // that does not appear here does not. as_const keeps the loop from detaching the list.
    for (const QString &warning : std::as_const(site.glbErrors))
        QVERIFY2(facts.warnings.contains(warning), qPrintable(warning));
}

void TestCaptures::readIdentity(const QString &log, LoadedSite &site, LoadState &load)
{
    // ReadSystemDefinition gets the whole site and may set the model. The row's value is put back
    // after it, because readHardware() chooses its readers by the model.
    const int model = site.glbSysModel;
    ReadSystemDate(log, site, site.glbErrors);
    // The generic number comes before the release, whose meaning depends on it: under version
    // 4121, release 3 stands for 26.
    ReadGenericNumber(log, site);
    ReadSoftwareRelease(log, site);
    ReadSystemDefinition(log, LogState::Marked, m_data.paths, site, load);
    site.glbSysModel = model;
    LoadProgress progress;
    ReadFeatureList(log, m_data.paths, load, site, progress);
    ReadLicenseLimits(log, m_codes, load, site);
    AskGatewayModuleType(log, site);
    // Gets no log, so it has to follow the readers whose findings in the site it works on.
    DetectGatewaySystemFromIsm(site);
    CheckPackages298And299(log, m_data.paths, site);
    ReadSystemTypeDisplay(m_data.paths, site);
    ReadSiteId(log, site, site.glbErrors);
    ReadSecurityId(log, site);
    ReadAuxId(log, site, site.glbErrors);
}

void TestCaptures::readTelephones(const QString &log, LoadedSite &site, const LoadState &load)
{
    CheckCntMatrix(log);
    ReadCntUserCount(log, site);
    ReadTelephoneCounts(log, site);
    // Works on the site alone and therefore comes after the two readers of the counts.
    CheckMultipleCustomers(site);
    WarnIpSetPatches(m_codes, load, site);
    AskMessagingPorts(log, load, site);
    ReadAttendantConsoles(log, site);
    ReadConsolePowerData(log, site);
    ReadTelephoneList(log, site);
}

void TestCaptures::readHardware(const QString &log, LoadedSite &site, const LoadState &load)
{
    // Small and large systems take separate readers for memory and processor. The dongle is read
    // only on the large system of the older model, so the four captures cover three different
    // paths.
    if (site.glbSysSize == Small) {
        ReadSmallSystemMemory(log, m_data.paths, m_codes, site);
        ResolveDaughterBoard(site);
        ResolveSmallCpuType(log, m_codes, {}, site);
    } else {
        if (site.glbSysModel == Z1)
            ReadDongleDetails(log, site);
        ReadLargeSystemMemory(log, m_data.paths, site);
    }
    // Both sizes meet again here, once the hardware has been read.
    CheckWirelessSets(m_data.paths, load, site);
    ReadLicenseDefaults(m_data.paths, load, site);
}

QTEST_GUILESS_MAIN(TestCaptures)
#include "testcaptures.moc"
