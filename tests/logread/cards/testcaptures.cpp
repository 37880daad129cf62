/*
 * Puts four sample logs through the readers that find unused slots, cards and units, and compares
 * the site they build with recorded facts. A row fills the site from those facts, cleans and
 * comments a copy of the log, then runs the readers in load order. The system's size and model
 * choose the branch for cabinets, shelves or gateways. Recorded replies stand in for the user
 * while the readers run.
 */
#include "app/common/state/codes.h"
#include "app/common/state/slottexts.h"
#include "app/logprep/cleanlogfile.h"
#include "app/logprep/commentlogfile.h"
#include "app/logread/cards/cabinetcards.h"
#include "app/logread/cards/cabinettable.h"
#include "app/logread/cards/ipcabinets.h"
#include "app/logread/cards/shelfcards.h"
#include "app/logread/cards/unusedslots.h"
#include "app/logread/cards/unusedunits.h"
#include "platform/boxes/boxes.h"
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
    void readCabinets(const QString &log, LoadedSite &site);
    void readShelves(const QString &log, LoadedSite &site);

    InstalledData m_data;
    PartCodes m_codes = shippedPartCodes();
};

namespace {

/// What these readers find.
const QStringList found = {u"glbUnusedPortCards"_s, u"glbUnusedCardSlots"_s, u"glbUnconfigUnits500"_s,
    u"glbUnconfigUnits2000"_s, u"glbUnconfigWireless"_s, u"glbUnusedUnits2000Exp"_s, u"glbCabinetCount"_s,
    u"glbCabinets.lgPresent"_s, u"glbCabinetSlots.sSlotKind"_s, u"glbCabinetSlots.iNotFree"_s,
    u"glbCabinetSlots.sCardCode"_s, u"glbCabinetSlots.iPortCapacity"_s, u"glbCabinetSlots.sCardName"_s,
    u"glbCabinetSlots.sSlotNumber"_s, u"glbShelves.aSlots.iSlotState"_s, u"glbShelves.aSlots.sCard"_s,
    u"glbShelves.aSlots.sCardName"_s, u"glbShelves.aSlots.iPortCapacity"_s};

/// What later steps write into card slots.
bool isWrittenLater(const Fact &fact)
{
    // Matched by value alone, whatever field of the site holds it.
    static const QStringList texts = {
        u"AnalogLC"_s, u"DigitalLC"_s, u"DMAIL Enhanced Processor"_s, u"QBMI01AA"_s /* of a MISP loop */};
    return texts.contains(fact.value.toString());
}

bool isAboutCards(const CaptureFacts::Reply &answer)
{
    return answer.text.startsWith("Is there a Vocalane"_L1) || answer.text.contains("VOXAN"_L1)
        || answer.text.contains("discrepancy"_L1);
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
    // QFile::copy doesn't overwrite, so a leftover file of that name fails the row here, before a
    // reader sees it.
    QVERIFY(QFile::copy(testData(u"logs/%1.log"_s.arg(capture)), log));

    CaptureFacts facts = CaptureFacts::of(capture);
    // Removed before the fill, so these values neither enter the site nor count as expected.
    facts.facts.removeIf(isWrittenLater);
    LoadResult result;
    result.fill(facts.facts);
    LoadedSite &site = result.site;

    const bool hasGatewayCards = site.glbSysSize == Large && site.glbSysModel == QN; // they have a reader of their own
    // A large QN system drops all recorded replies; the others keep those that isAboutCards()
    // accepts.
    facts.answers.removeIf([&](const CaptureFacts::Reply &answer) { return hasGatewayCards || !isAboutCards(answer); });
    PreparedAnswers answers;
    facts.prepare(answers);
    setDialogs(&answers);

    LoadProgress progress;
    CleanLogFile(log, progress);
    CommentLogFile(log, site, site, progress);

    // The units found here are handed on to ReadNonIpeCards, so these two calls keep this order.
    QList<tUnconfiguredUnit> units;
    ReadUnconfiguredUnits(log, site.glbSysSize, units);
    ReadNonIpeCards(log, units, m_data.paths, m_codes, site);
    ReadUnusedVoiceUnits(log, site);
    if (site.glbSysSize == Small)
        readCabinets(log, site);
    else if (hasGatewayCards)
        ReadUnusedCardSlotsLd20(log, site.glbSysSize, site.glbUnusedCardSlots);
    else
        readShelves(log, site);
    // The answers are local and a failing QCOMPARE returns at once, so the pointer is withdrawn
    // before the first check.
    setDialogs(nullptr);

    QCOMPARE(answers.failures(), QStringList());
    QCOMPARE(site.glbErrors, QStringList());
    const QStringList wrong = differences(facts.facts, result.facts(), found);
    QVERIFY2(wrong.isEmpty(), qPrintable(wrong.join(u'\n')));
}

void TestCaptures::readCabinets(const QString &log, LoadedSite &site)
{
    // The fill may have put recorded cabinets here. Once cleared, they can't pass for something
    // the readers found.
    site.glbCabinets = {};
    InitCabinetTable(
        site.glbSysModel, site.glbGatewaySystem, site.glbGatewayModules, site.glbCabinets, site.glbCabinetSlots);
    ReadIpCabinets(log, site);
    ReadCabinetCount(log, site);
    ReadUnusedCardSlots(log, site.glbSysSize, site.glbCabinetSlots);
    ReadCabinetLoops(site.glbCequMissing, site.glbLoops, site.glbCabinetSlots);
    MarkSdiDchSlots(site.glbIoDevices, site.glbCabinetSlots);
    ReadCabinetIpeCards(log, m_data.paths, m_codes, site);
}

void TestCaptures::readShelves(const QString &log, LoadedSite &site)
{
    // Every slot but those marked NoSlot loses its recorded card and figures, so what the
    // comparison sees there must come from ReadShelfCards.
    for (tShelf &shelf : site.glbShelves)
        for (tShelfSlot &slot : shelf.aSlots)
            if (slot.sCard != SlotText::NoSlot)
                slot = {.sCard = SlotText::Unequipped};
    ReadShelfCards(log, m_data.paths, m_codes, site);
}

// Q_OBJECT stands in a .cpp file here, which is why the moc output is included below.
QTEST_GUILESS_MAIN(TestCaptures)
#include "testcaptures.moc"
