/*
 * Runs the loop readers one after another on whole captures and compares the site they fill with
 * recorded facts. The site starts with the few facts that other readers would have supplied, the
 * log is cleaned and commented, and then each reader works on what the ones before it left in the
 * site. Large systems of model Z1 also go through the loop map and the shelves. Questions to the
 * user are answered from recorded replies, and the comparison is limited to members that these
 * readers settle.
 */
#include "app/common/state/codes.h"
#include "app/logprep/cleanlogfile.h"
#include "app/logprep/commentlogfile.h"
#include "app/logread/loops/commonequipment.h"
#include "app/logread/loops/loopcards.h"
#include "app/logread/loops/loopmap.h"
#include "app/logread/loops/remoteshelves.h"
#include "app/logread/loops/serialports.h"
#include "app/logread/loops/superloops.h"
#include "platform/boxes/boxes.h"
#include "platform/text/text.h"
#include "tests/support/facts.h"
#include "tests/support/installeddata.h"

#include <QTest>

using namespace Qt::StringLiterals;

namespace {

/// What earlier readers leave to these.
const QStringList given = {
    u"glbSys"_s, u"glbRelease"_s, u"glbPkg365Present"_s, u"glbMaxAppCount"_s, u"glbLinkCcrAppCount"_s};

/// What these readers find on every system and no later step changes.
const QStringList found = {u"glbLoops.size()"_s, u"glbLoops.sLoopType"_s, u"glbLoops.sLoopNumber"_s,
    u"glbLoops.sPart2"_s, u"glbLoops.sMgLocation"_s, u"glbLoops.sCardCode"_s, u"glbLoops.sCardDescription"_s,
    u"glbPhantomEquivalents"_s, u"glbMaxLoops"_s};

// Compared in addition to the general list when the site is Large and Z1, since readMap and
// readShelves run for that case alone. A member filled by either of them belongs here, otherwise
// its differences go unseen or other systems are tested for it.
const QStringList foundOnLargeDravona = {u"glbLoopMap"_s, u"glbSpareSummary"_s, u"glbSpareNetworkLoops"_s,
    u"glbAddableNetworkGroups"_s, u"glbXctCount"_s, u"glbSpareConfCount"_s, u"glbSpareTdsCount"_s, u"glbXctShortage"_s,
    u"glbEquipableIpeModules"_s, u"glbSpareNonBlockingSlots"_s, u"glbSuperloops"_s, u"glbShelves"_s,
    u"glbSpareIpeSlots"_s, u"glbIpeAppsDetected"_s, u"glbIpeAppsInstalled"_s};

/// What later readers write over it: cards with D-channels, and the slots of small systems.
const QStringList laterValues = {u"PRIMSDL"_s, u"QBPA01  "_s, u"DTI"_s};

}

/// The readers in the order of a load, on the captures of four switches.
class TestCaptures : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void load_data();
    void load();

private:
    void readMap(const QString &log, LoadedSite &site);
    void readShelves(const QString &log, const QList<Fact> &facts, LoadResult &result);

    InstalledData m_data;
    PartCodes m_codes = shippedPartCodes();
};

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
    // QFile::copy refuses to overwrite, so a copy left by an earlier run has to go first. The
    // preparation steps then work on this copy and not on the stored capture.
    QFile::remove(log);
    QVERIFY(QFile::copy(testData(u"logs/%1.log"_s.arg(capture)), log));

    CaptureFacts facts = CaptureFacts::of(capture);
    LoadResult result;
    LoadedSite &site = result.site;
    QList<Fact> before = facts.facts;
    // Members are matched by the start of their path, so "glbSys" lets through both glbSysSize and
    // glbSysModel.
    before.removeIf([](const Fact &fact) {
        return std::ranges::none_of(given, [&](const QString &member) { return fact.path.startsWith(member); });
    });
    result.fill(before);
    // Keeps the replies to the two questions that AskRemoteShelvesAndApplications can lead to
    // here; replies meant for other steps of a load are dropped.
    facts.answers.removeIf([](const CaptureFacts::Reply &answer) {
        return !answer.text.contains(u"remote shelf") && !answer.text.contains(u"installed in the system");
    });
    PreparedAnswers answers;
    facts.prepare(answers);
    // The dialogs point to a local object, so they are reset below before it goes out of scope.
    // Nothing in between may leave the function early, which is why the checks come after the
    // reset.
    setDialogs(&answers);

    LoadProgress progress;
    CleanLogFile(log, progress);
    CommentLogFile(log, site, site, progress);
    // Fills glbLoops, which ResolvePhantomLoops and the readers after it take from the site, so it
    // has to come first.
    ReadCommonEquipment(log, site.glbCequMissing, site.glbLoops);
    ResolvePhantomLoops(m_data.paths, site);
    const bool isLargeDravona = site.glbSysSize == Large && site.glbSysModel == Z1;
    // Card codes are skipped when the MISP ports are marked as missing, except on a large Z1
    // system, which reads them in either case.
    if (!site.glbMispPortsMissing || isLargeDravona)
        ReadLoopCardCodes(log, m_data.paths, m_codes, site);
    if (isLargeDravona) {
        readMap(log, site);
        readShelves(log, facts.facts, result);
    } else if (site.glbSysSize == Small) {
        ReadMaxLoops(m_data.paths, site, site.glbMaxLoops);
    }
    setDialogs(nullptr);

    QCOMPARE(answers.failures(), QStringList());
    // Facts are dropped by value, whatever their path, so a loop with card code DTI is not
    // compared at all.
    facts.facts.removeIf([](const Fact &fact) { return laterValues.contains(fact.value.toString()); });
    const QStringList wrong =
        differences(facts.facts, result.facts(), isLargeDravona ? found + foundOnLargeDravona : found);
    QVERIFY2(wrong.isEmpty(), qPrintable(wrong.join(u'\n')));
    // This check goes one way: a warning that the capture does not record fails the test, but a
    // recorded warning that did not appear is not noticed, as it may come from another reader.
    for (const QString &warning : std::as_const(site.glbErrors))
        QVERIFY2(facts.warnings.contains(warning), qPrintable(warning));
}

// The order matters: the map is built after groups and highest loops are known, then spare loops
// are counted and spare slots marked in that same map, and the summary comes last.
void TestCaptures::readMap(const QString &log, LoadedSite &site)
{
    ReadNetworkGroups(log, site);
    ReadMaxLoops(m_data.paths, site, site.glbMaxLoops);
    BuildLoopMap(site.glbCequMissing, site);
    CountSpareLoops(site.glbCequMissing, site.glbLoopMap);
    MarkSpareSlots(site.glbCequMissing, site.glbLoopMap);
    SummariseSpareCapacity(m_codes, site);
}

void TestCaptures::readShelves(const QString &log, const QList<Fact> &facts, LoadResult &result)
{
    // Refers to the site inside the result, so the values put in by fill further down are seen by
    // the last step through the same name.
    LoadedSite &site = result.site;
    ReadSuperloops(log, site.glbSupMissing, site.glbSuperloops);
    JoinSuperloopControllers(site);
    ReadSuperloopXpecCodes(log, m_codes, site.glbSuperloops, site.glbErrors);
    ReadXpecControllers(log, site);
    JoinShelfData(site);

    // Cards come from another reader. Slots that the answers take away are still there.
    QList<Fact> withCards = result.facts();
    for (const Fact &fact : facts)
        if (fact.path.contains(u"].aSlots["_s) && fact.value != u"NOSLOT"_s)
            withCards.append(fact);
    result.fill(withCards);
    // Needs the prepared dialogs that load has set, and the slots just filled in, so it must stay
    // last.
    AskRemoteShelvesAndApplications(site);
}

QTEST_GUILESS_MAIN(TestCaptures)
#include "testcaptures.moc"
