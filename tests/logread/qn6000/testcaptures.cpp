/*
 * Replays the gateway and card readers on captured switch logs and compares the outcome with facts
 * recorded from a whole load. load() fills a site with these facts, takes back what the readers
 * under test should find, runs them in load order on a cleaned copy of the capture, and looks for
 * differences. Questions raised on the way are answered from the record. family() checks on the
 * same captures that the later switches are told from the older ones by their gateways and
 * signalling servers.
 */
#include "app/common/state/codes.h"
#include "app/logprep/cleanlogfile.h"
#include "app/logprep/commentlogfile.h"
#include "app/logread/cards/coreequipment.h"
#include "app/logread/cards/gatewaylinks.h"
#include "app/logread/cards/unusedslots.h"
#include "app/logread/qn6000/cardinventory.h"
#include "app/logread/qn6000/cardplacement.h"
#include "app/logread/qn6000/gatewaycards.h"
#include "app/logread/qn6000/gatewayslots.h"
#include "app/logread/qn6000/gatewaytable.h"
#include "app/logread/qn6000/gatewaytypes.h"
#include "app/logread/qn6000/ipcomponents.h"
#include "app/logread/qn6000/mispcards.h"
#include "app/logread/qn6000/portcounts.h"
#include "app/logread/qn6000/survivability.h"
#include "platform/boxes/boxes.h"
#include "platform/text/text.h"
#include "tests/support/facts.h"
#include "tests/support/installeddata.h"

#include <QTest>

using namespace Qt::StringLiterals;

namespace {

/// What these readers find.
const QStringList found = {u"glbIpServersPresent"_s, u"glbIpComponents"_s, u"glbSigServerMissing"_s,
    u"glbGatewayShelves"_s, u"glbElnkLines"_s, u"glbMispCards"_s, u"glbSets5611"_s, u"glbSets5612"_s,
    u"glbGeoRedundancy"_s, u"glbCabinets.bSurvivable"_s, u"glbCabinetSlots.sDaughterboardCode"_s,
    u"glbShelves.aSlots.iDtrPortCount"_s};

// Compared on a gateway system only, because just readGateways() counts these two.
const QStringList foundOnGatewaySystem = {u"glbSpareIpeSlots"_s, u"glbIpeAppsDetected"_s};

// Picks the recorded questions of these readers by words in their text, since the record holds
// those of a whole load.
bool isOfTheseReaders(const CaptureFacts::Reply &answer)
{
    return answer.text.startsWith("Is there a Vocalane"_L1) || answer.text.contains("VOXAN"_L1)
        || answer.text.contains("discrepancy"_L1) || answer.text.contains("Geo-Redundant"_L1);
}

/// The records hold the facts of a whole load. Takes back what the readers under test fill.
void takeBack(LoadedSite &site)
{
    // Assigning through the base class reference resets that part of the site alone. The other
    // facts stay, because the readers need them as input.
    static_cast<SiteGateways &>(site) = {};
    site.glbErrors.clear();
    // The remaining fields sit in structures that also hold facts to keep, so they are reset one
    // by one.
    for (tCabinet &cabinet : site.glbCabinets)
        cabinet.bSurvivable = false;
    for (tCabinetSlot &slot : site.glbCabinetSlots)
        slot.sDaughterboardCode.clear();
    for (tShelf &shelf : site.glbShelves)
        for (tShelfSlot &slot : shelf.aSlots)
            slot.iDtrPortCount = 0;
}

// The position is an index into glbISMs and must exist there. The count is stored as text, of
// which the number at the start is used.
int usedLicences(const LoadedSite &site, int position)
{
    return toInt16(leadingNumber(site.glbISMs[position]->sUsed));
}

}

/// The readers in the order of a load, on the captures of four switches.
class TestCaptures : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void load_data();
    void load();
    void family_data();
    void family();

private:
    // Returns the path of a cleaned work copy, so that the capture itself stays as it is.
    QString cleanCapture(const QString &capture);
    void readGateways(const QString &log, LoadedSite &site);
    void countPorts(const QString &log, LoadedSite &site);

    InstalledData m_data;
    PartCodes m_codes = shippedPartCodes();
};

QString TestCaptures::cleanCapture(const QString &capture)
{
    const QString log = workFile(capture + u".tmp"_s);
    // QFile::copy() does not overwrite, so a copy left by an earlier test or run would make it
    // fail.
    QFile::remove(log);
    if (!QFile::copy(testData(u"logs/%1.log"_s.arg(capture)), log))
        qFatal("The capture cannot be copied");
    LoadProgress progress;
    CleanLogFile(log, progress);
    return log;
}

void TestCaptures::load_data()
{
    // The tag of a row is also the name of its capture: "large-older" reads logs/large-older.log
    // and the facts of that name.
    for (const char *capture : {"large-older", "small-older", "large-later", "small-later"})
        QTest::newRow(capture);
}

void TestCaptures::load()
{
    const QString capture = QString::fromLatin1(QTest::currentDataTag());
    CaptureFacts facts = CaptureFacts::of(capture);
    facts.answers.removeIf(std::not_fn(isOfTheseReaders));
    PreparedAnswers answers;
    facts.prepare(answers);
    setDialogs(&answers);

    LoadResult result;
    result.fill(facts.facts);
    LoadedSite &site = result.site;
    takeBack(site);
    const QString log = cleanCapture(capture);
    LoadProgress progress;
    CommentLogFile(log, site, site, progress);

    ReadSignallingServers(log, site);
    // A gateway system is both large and of model QN. It reads the geographic redundancy inside
    // readGateways(), so the last branch is for the other systems that are not small.
    const bool isGatewaySystem = site.glbSysSize == Large && site.glbSysModel == QN;
    if (isGatewaySystem)
        readGateways(log, site);
    else if (site.glbSysSize == Small)
        ReadSurvivableModules(log, site.glbRelease, site.glbCabinets);
    else if (!site.glbGeoRedMissing)
        ReadGeoRedundancy(log, site);
    CountMispPortsPerGateway(log, site.glbLoops, site.glbMispCards);
    AssignMispCardsToGateways(site);
    CountDtrPerGateway(log, site);
    AssignMsdlCardsToGateways(site);
    // The dialogs point to a local object, so they are let go before the checks, which leave the
    // function at the first mismatch.
    setDialogs(nullptr);

    QCOMPARE(answers.failures(), QStringList());
    const QStringList wrong =
        differences(facts.facts, result.facts(), isGatewaySystem ? found + foundOnGatewaySystem : found);
    QVERIFY2(wrong.isEmpty(), qPrintable(wrong.join(u'\n')));
    // Checked in one direction: a warning raised here must be in the record, but the record may
    // hold more, as it covers the whole load.
    for (const QString &warning : std::as_const(site.glbErrors))
        QVERIFY2(facts.warnings.contains(warning), qPrintable(warning));
}

// The order matters. The superloop shelves make the list of gateways, and the steps behind them
// fill in its entries.
void TestCaptures::readGateways(const QString &log, LoadedSite &site)
{
    QList<tGatewayShelf> &gateways = site.glbGatewayShelves;
    ReadSuperloopShelves(log, gateways);
    ReadGatewayTypes(log, gateways);
    ReadGatewayLinks(log, site.glbMispPortsMissing, gateways, site.glbErrors);
    ReadUnusedCardSlotsLd20(log, site.glbSysSize, site.glbUnusedCardSlots);
    // Needs both the list of unused slots just read and the gateways it marks them in.
    CheckUnusedCardList(site.glbUnusedCardSlots, gateways);
    ReadVirtualOfficeSets(log, site);
    ReadGatewayDaughterboards(log, m_codes, gateways);
    ReadGatewayIpeCards(log, m_data.paths, m_codes, site);
    // Must follow the card reader, which sets the unused ports of a line card to "0". The units
    // are counted on top of that.
    ReadUnusedVoiceUnitsPerGateway(log, gateways);
    SetDefaultGatewayController(site.glbSysGeneric, m_codes, gateways);
    ReadCoreEquipment(log, m_data.paths, m_codes, site);
    ReadCallServerIpAddress(log, site.glbElnkLines);
    ReadInventoryCards(log, site.glbInventoryLines);
    AssignGatewayProcessorCards(site);
    countPorts(log, site);
    ReadGeoRedundancy(log, site);
    JoinLoopsToGatewayShelves(site);
    CheckCoResidentServerLocation(site);
    AssignLoopCardsToGateways(site);
    // Zeroed right before the count, so that the compared totals come from the steps below and not
    // from the recorded facts.
    site.glbSpareIpeSlots = 0;
    site.glbIpeAppsDetected = 0;
    MarkMissingExpansionSlots(site);
    // Comes after the inventory has put the utility cards into slot 21. Before that, a card in
    // slot 22 or 23 would seem to lack one.
    CheckGatewayUtilitySlots(m_codes, gateways);
}

// These counts go into existing gateways, so the table must be complete. Three of them also need
// the number of used licences.
void TestCaptures::countPorts(const QString &log, LoadedSite &site)
{
    QList<tGatewayShelf> &gateways = site.glbGatewayShelves;
    CountRanConPerGateway(log, gateways);
    CountMusConPerGateway(log, usedLicences(site, 6), gateways, site.glbErrors);
    CountDspPerGateway(log, m_codes, gateways);
    CountConferencePortsPerGateway(log, gateways);
    CountTdmPortsPerGateway(log, gateways);
    CountDectUnitsPerGateway(log, usedLicences(site, 4), gateways);
    CountDectVisitorsPerGateway(log, usedLicences(site, 18), gateways);
}

void TestCaptures::family_data()
{
    // QFETCH needs the exact type of the column, so the enum values are stored as int.
    QTest::addColumn<int>("size");
    QTest::addColumn<bool>("isLaterFamily");
    QTest::newRow("large-older") << int(Large) << false;
    QTest::newRow("small-older") << int(Small) << false;
    QTest::newRow("large-later") << int(Large) << true;
    QTest::newRow("small-later") << int(Small) << true;
}

/// A switch of the later family has media gateways and signalling servers.
void TestCaptures::family()
{
    QFETCH(int, size);
    QFETCH(bool, isLaterFamily);
    const QString log = cleanCapture(QString::fromLatin1(QTest::currentDataTag()));
    QStringList unusedSlots;
    ReadUnusedCardSlotsLd20(log, size, unusedSlots);
    const bool hasGateways = DetectGatewayPresence(log, size, unusedSlots);
    QList<std::shared_ptr<clsIPNetworkComponent>> components;
    const bool hasServers = ReadSignallingServersLd117(log, hasGateways, components);
    // Both must be found for the later family. An older switch passes when at least one is
    // missing.
    QCOMPARE(hasGateways && hasServers, isLaterFamily);
}

QTEST_GUILESS_MAIN(TestCaptures)
#include "testcaptures.moc"
