#include "app/common/state/codes.h"
#include "app/common/state/slottexts.h"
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
#include "app/logread/cards/shelfcards.h"
#include "app/logread/cards/trunkgatewaycards.h"
#include "app/logread/cards/unusedslots.h"
#include "app/logread/cards/unusedunits.h"
#include "app/refdata/predicates.h"
#include "platform/boxes/boxes.h"
#include "platform/text/text.h"
#include "tests/support/facts.h"
#include "tests/support/installeddata.h"

#include <QTest>

using namespace Qt::StringLiterals;

/// The readers in the order of a load, on the captures of four switches.
class TestCaptures : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void load_data();
    void load();

private:
    void readCards(const QString &log, LoadedSite &site);
    void readCabinets(const QString &log, LoadedSite &site);
    void readShelves(const QString &log, LoadedSite &site);
    void readGateways(const QString &log, LoadedSite &site);

    InstalledData m_data;
    PartCodes m_codes = shippedPartCodes();
};

namespace {

bool hasGateways(const LoadedSite &site)
{
    return site.glbSysSize == Large && site.glbSysModel == QN;
}

/// The records hold the facts of a whole load. Takes back what these readers add to them, unless they start anew
/// themselves.
void takeBack(LoadedSite &site)
{
    site.glbErrors.clear();
    site.glbCabinets = {};
    site.glbCoreCards = {};
    for (tShelf &shelf : site.glbShelves)
        for (tShelfSlot &slot : shelf.aSlots)
            if (slot.sCard != SlotText::NoSlot)
                slot = {.sCard = SlotText::Unequipped, .iDtrPortCount = slot.iDtrPortCount};
    for (tGatewayShelf &gateway : site.glbGatewayShelves)
        for (tGatewaySlot &slot : gateway.aSlots)
            if (slot.sCard.endsWith("-CS"_L1))
                slot = {};
    for (tLoop &loop : site.glbLoops)
        loop.sMsdlCardId.clear();
    for (QString &use : site.glbLoopMap)
        use.remove(u"MSDL"_s);
}

/// Later steps give MISP loops their cards, and tell which cabinets are survivable. Others ask questions, too.
bool isFoundElsewhere(const Fact &fact)
{
    return fact.path.startsWith("glbQuestionLog"_L1) || fact.path.endsWith("bSurvivable"_L1)
        || fact.path.endsWith("sDaughterboardCode"_L1) || fact.value == u"QBMI01AA"_s;
}

bool isAsked(const CaptureFacts::Reply &answer)
{
    static const QStringList questions = {u"Is there a Vocalane"_s, u"VOXAN"_s, u"discrepancy"_s, u"Dravona Mail"_s,
        u"Please confirm the number of IPE"_s};
    return std::ranges::any_of(questions, [&answer](const QString &text) { return answer.text.contains(text); });
}

}

void TestCaptures::load_data()
{
    QTest::addColumn<QString>("capture");
    for (const char *capture : {"large-older", "small-older", "large-later", "small-later"})
        QTest::newRow(capture) << QString::fromLatin1(capture);
}

void TestCaptures::load()
{
    QFETCH(QString, capture);
    const QString log = workFile(capture + u".tmp"_s);
    QVERIFY(QFile::copy(testData(u"logs/%1.log"_s.arg(capture)), log));

    CaptureFacts facts = CaptureFacts::of(capture);
    facts.facts.removeIf(isFoundElsewhere);
    LoadResult result;
    result.fill(facts.facts);
    LoadedSite &site = result.site;
    takeBack(site);
    facts.answers.removeIf([&](const CaptureFacts::Reply &answer) { return hasGateways(site) || !isAsked(answer); });
    PreparedAnswers answers;
    facts.prepare(answers);
    setDialogs(&answers);

    LoadProgress progress;
    CleanLogFile(log, progress);
    CommentLogFile(log, site, site, progress);
    readCards(log, site);
    setDialogs(nullptr);

    QCOMPARE(answers.failures(), QStringList());
    const QStringList wrong = differences(facts.facts, result.facts());
    QVERIFY2(wrong.isEmpty(), qPrintable(wrong.join(u'\n')));
    for (const QString &warning : std::as_const(site.glbErrors))
        QVERIFY2(facts.warnings.contains(warning), qPrintable(warning));
}

void TestCaptures::readCards(const QString &log, LoadedSite &site)
{
    QList<tUnconfiguredUnit> units;
    ReadUnconfiguredUnits(log, site.glbSysSize, units);
    ReadNonIpeCards(log, units, m_data.paths, m_codes, site);
    ReadIoDevices(log, site);
    CountIoDevices(int(leadingNumber(site.glbReleaseMajor)), site);
    ReadUnusedVoiceUnits(log, site);
    if (site.glbSysSize == Small)
        readCabinets(log, site);
    else if (hasGateways(site))
        readGateways(log, site);
    else
        readShelves(log, site);
    if (leadingNumber(site.glbReleaseMajor) < 30)
        ReadSdiPorts(log, site.glbSdiCards);
    ReadMsdlCards(log, m_codes, site);
}

void TestCaptures::readCabinets(const QString &log, LoadedSite &site)
{
    InitCabinetTable(
        site.glbSysModel, site.glbGatewaySystem, site.glbGatewayModules, site.glbCabinets, site.glbCabinetSlots);
    ReadIpCabinets(log, site);
    ReadCabinetCount(log, site);
    ReadUnusedCardSlots(log, site.glbSysSize, site.glbCabinetSlots);
    ReadCabinetLoops(site.glbCequMissing, site.glbLoops, site.glbCabinetSlots);
    MarkSdiDchSlots(site.glbIoDevices, site.glbCabinetSlots);
    ReadCabinetIpeCards(log, m_data.paths, m_codes, site);
    AllocateUnusedPorts(site);
    AllocateUnconfiguredUnits(site);
    AllocateConsoles(site);
    AllocateConsolePower(site);
    DetectMailProcessor(site.glbCabinetSlots, site.glbUnusedUnits2000Exp, site.glbQuestionLog);
    AskCabinetIpeApplications(site);
    ReadTrunkGatewayCards(m_data.paths, m_codes, site);
}

void TestCaptures::readShelves(const QString &log, LoadedSite &site)
{
    ReadShelfCards(log, m_data.paths, m_codes, site);
    AllocateUnusedPorts(site);
    AllocateUnconfiguredUnits(site);
    AllocateConsoles(site);
    AllocateConsolePower(site);
    ReadTrunkGatewayCards(m_data.paths, m_codes, site);
    ReadCoreEquipment(log, m_data.paths, m_codes, site);
    ReadFibreRingCards(log, site);
}

void TestCaptures::readGateways(const QString &log, LoadedSite &site)
{
    ReadGatewayLinks(log, site.glbMispPortsMissing, site.glbGatewayShelves, site.glbErrors);
    ReadUnusedCardSlotsLd20(log, site.glbSysSize, site.glbUnusedCardSlots);
    ReadTrunkGatewayCards(m_data.paths, m_codes, site);
    ReadCoreEquipment(log, m_data.paths, m_codes, site);
    ReadTmdiCards(log, site.glbTmdiCards, site.glbErrors);
}

QTEST_GUILESS_MAIN(TestCaptures)
#include "testcaptures.moc"
