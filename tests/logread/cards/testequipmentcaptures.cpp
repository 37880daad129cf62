/*
 * Runs the equipment readers over four sample logs, starting from the recorded facts of a complete
 * load. takeBack() first undoes what these readers add, so that they don't build on finished
 * figures. A copy of the log is then cleaned, commented and read in the order that readEquipment()
 * gives, with steps chosen by system size, model and release. At the end the site must match the
 * recorded facts again, and its warnings must be among the recorded ones.
 */
#include "app/common/state/codes.h"
#include "app/logprep/cleanlogfile.h"
#include "app/logprep/commentlogfile.h"
#include "app/logread/cards/cabinetapplications.h"
#include "app/logread/cards/cabinetcards.h"
#include "app/logread/cards/cabinettable.h"
#include "app/logread/cards/coreequipment.h"
#include "app/logread/cards/gatewaylinks.h"
#include "app/logread/cards/iodevices.h"
#include "app/logread/cards/ipcabinets.h"
#include "app/logread/cards/msdlcards.h"
#include "app/logread/cards/portfigures.h"
#include "app/logread/cards/sdiports.h"
#include "app/logread/cards/trunkgatewaycards.h"
#include "app/logread/cards/unusedslots.h"
#include "app/refdata/predicates.h"
#include "platform/boxes/boxes.h"
#include "platform/text/text.h"
#include "tests/support/facts.h"
#include "tests/support/installeddata.h"

#include <QTest>

using namespace Qt::StringLiterals;

namespace {

/// The records hold the facts of a whole load. Takes back what the readers under test add to them, unless they start
/// anew themselves.
void takeBack(LoadedSite &site)
{
    site.glbErrors.clear();
    site.glbCoreCards = {};
    // An empty figure stays empty and others restart at 0: 12 becomes 0, but a slot without a
    // figure doesn't gain one.
    const auto resetFigure = [](QString &figure) {
        if (!figure.isEmpty())
            figure = u"0"_s;
    };
    for (tShelf &shelf : site.glbShelves)
        for (tShelfSlot &slot : shelf.aSlots) {
            resetFigure(slot.sUnusedPorts);
            resetFigure(slot.sUnconfiguredUnits);
        }
    // ReadCoreEquipment puts cards with this ending into gateway slots. Left in place, they would
    // make it ask about a location that is already taken.
    for (tGatewayShelf &gateway : site.glbGatewayShelves)
        for (tGatewaySlot &slot : gateway.aSlots)
            if (slot.sCard.endsWith("-CS"_L1))
                slot = {};
    for (tLoop &loop : site.glbLoops)
        loop.sMsdlCardId.clear();
    // Takes out the text MSDL alone; whatever else the same entry notes remains.
    for (QString &use : site.glbLoopMap)
        use.remove(u"MSDL"_s);
}

/// Questions of these readers, and of those that identify the cards in cabinets.
bool isAsked(const CaptureFacts::Reply &answer, int systemSize)
{
    const auto asksFor = [&answer](QStringView text) { return answer.text.contains(text); };
    // Replies are kept for small systems only, so a question on a large one finds no prepared
    // reply.
    return systemSize == Small
        && (asksFor(u"Is there a Vocalane") || asksFor(u"VOXAN") || asksFor(u"discrepancy") || asksFor(u"Dravona Mail")
            || asksFor(u"Please confirm the number of IPE"));
}

/// What a later step writes into the slots of MISP loops.
bool isWrittenLater(const Fact &fact)
{
    // An empty daughterboard code stays among the facts to compare; a filled one is dropped.
    return fact.path.startsWith("glbQuestionLog"_L1) || fact.value == u"QBMI01AA"_s
        || (fact.path.endsWith("sDaughterboardCode"_L1) && fact.value != QString());
}

}

/// The readers in the order of a load, on the captures of four switches.
class TestEquipmentCaptures : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void load_data();
    void load();

private:
    void readEquipment(const QString &log, LoadedSite &site);
    void readCabinets(const QString &log, LoadedSite &site);

    InstalledData m_data;
    PartCodes m_codes = shippedPartCodes();
};

void TestEquipmentCaptures::load_data()
{
    QTest::addColumn<QString>("capture");
    for (const char *capture : {"large-older", "small-older", "large-later", "small-later"})
        QTest::newRow(capture) << QString::fromLatin1(capture);
}

void TestEquipmentCaptures::load()
{
    QFETCH(QString, capture);
    const QString log = workFile(capture + u".tmp"_s);
    QVERIFY(QFile::copy(testData(u"logs/%1.log"_s.arg(capture)), log));

    CaptureFacts facts = CaptureFacts::of(capture);
    LoadResult result;
    // The fill comes before the removal, so values written by later steps are in the site but
    // aren't compared. The choice of replies needs it too, as it reads the system size from the
    // site.
    result.fill(facts.facts);
    takeBack(result.site);
    facts.facts.removeIf(isWrittenLater);
    facts.answers.removeIf(
        [&result](const CaptureFacts::Reply &answer) { return !isAsked(answer, result.site.glbSysSize); });
    PreparedAnswers answers;
    facts.prepare(answers);
    setDialogs(&answers);

    LoadProgress progress;
    CleanLogFile(log, progress);
    CommentLogFile(log, result.site, result.site, progress);
    readEquipment(log, result.site);
    setDialogs(nullptr);

    QCOMPARE(answers.failures(), QStringList());
    const QStringList wrong = differences(facts.facts, result.facts());
    QVERIFY2(wrong.isEmpty(), qPrintable(wrong.join(u'\n')));
    // Checked one way: a warning that the record doesn't have fails the row, but a recorded one
    // that isn't raised doesn't, since the record covers a whole load.
    for (const QString &warning : std::as_const(result.site.glbErrors))
        QVERIFY2(facts.warnings.contains(warning), qPrintable(warning));
}

void TestEquipmentCaptures::readEquipment(const QString &log, LoadedSite &site)
{
    const bool isLarge = site.glbSysSize == Large;
    const bool hasGateways = isLarge && site.glbSysModel == QN;
    // The devices come first: CountIoDevices counts them, and MarkSdiDchSlots in readCabinets()
    // works from them.
    ReadIoDevices(log, site);
    CountIoDevices(int(leadingNumber(site.glbReleaseMajor)), site);
    if (!isLarge)
        readCabinets(log, site);
    if (hasGateways)
        ReadGatewayLinks(log, site.glbMispPortsMissing, site.glbGatewayShelves, site.glbErrors);
    AllocateUnusedPorts(site);
    if (!hasGateways) {
        AllocateUnconfiguredUnits(site);
        AllocateConsoles(site);
        AllocateConsolePower(site);
    }
    // DetectMailProcessor works on the cabinet slots that readCabinets() has filled, so this block
    // can't move above that call.
    if (!isLarge) {
        DetectMailProcessor(site.glbCabinetSlots, site.glbUnusedUnits2000Exp, site.glbQuestionLog);
        AskCabinetIpeApplications(site);
    }
    ReadTrunkGatewayCards(m_data.paths, m_codes, site);
    if (isLarge)
        ReadCoreEquipment(log, m_data.paths, m_codes, site);
    // Large systems take one of these two readers, small ones neither.
    if (hasGateways)
        ReadTmdiCards(log, site.glbTmdiCards, site.glbErrors);
    else if (isLarge)
        ReadFibreRingCards(log, site);
    // From release 30 on, this step is left out.
    if (leadingNumber(site.glbReleaseMajor) < 30)
        ReadSdiPorts(log, site.glbSdiCards);
    ReadMsdlCards(log, m_codes, site);
}

void TestEquipmentCaptures::readCabinets(const QString &log, LoadedSite &site)
{
    // Sets up the slot table that the calls below work on, so it has to stay first.
    InitCabinetTable(
        site.glbSysModel, site.glbGatewaySystem, site.glbGatewayModules, site.glbCabinets, site.glbCabinetSlots);
    ReadIpCabinets(log, site);
    ReadCabinetCount(log, site);
    ReadUnusedCardSlots(log, site.glbSysSize, site.glbCabinetSlots);
    ReadCabinetLoops(site.glbCequMissing, site.glbLoops, site.glbCabinetSlots);
    MarkSdiDchSlots(site.glbIoDevices, site.glbCabinetSlots);
    ReadCabinetIpeCards(log, m_data.paths, m_codes, site);
}

QTEST_GUILESS_MAIN(TestEquipmentCaptures)
#include "testequipmentcaptures.moc"
