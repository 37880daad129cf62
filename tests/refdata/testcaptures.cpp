/*
 * Recomputes the reference data and licences of recorded switches and compares them with the
 * recorded facts. A capture fills the shared LoadResult, the derived values are wiped, the
 * calculations run again in their working order, and the outcome is turned back into facts. A
 * second test starts from one capture and checks the quantities that go into the licence output.
 * The dialogs stay installed for the whole run, with no question expected.
 */
#include "app/common/state/licences.h"
#include "app/logread/system/identity.h"
#include "app/refdata/cardlists.h"
#include "app/refdata/features.h"
#include "app/refdata/licencecalculation.h"
#include "tests/support/facts.h"
#include "tests/support/installeddata.h"
#include "tests/support/preparedanswers.h"

#include <QTest>

using namespace Qt::StringLiterals;

/// What the reference data makes of four switches, whose LOG files have been read.
class TestCaptures : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void initTestCase() { setDialogs(&m_noQuestions); }
    void cleanupTestCase() { setDialogs(nullptr); }
    void init();
    void captures_data();
    void captures();
    void reportedLicences();

private:
    InstalledData m_data;
    PartCodes m_codes = shippedPartCodes();
    PreparedAnswers m_noQuestions;
    LoadResult m_result;
};

void TestCaptures::init()
{
    // The result is shared by the tests and rows, so each starts from an empty one.
    m_result = {};
}

void TestCaptures::captures_data()
{
    QTest::addColumn<QString>("name");
    for (const QString &name : {u"large-older"_s, u"small-older"_s, u"large-later"_s, u"small-later"_s})
        QTest::newRow(qPrintable(name)) << name;
}

void TestCaptures::captures()
{
    QFETCH(QString, name);
    const QList<Fact> facts = CaptureFacts::of(name).facts;
    m_result.fill(facts);
    auto &[site, load, settings] = m_result;
    // Assigning through the base class resets the feature part of the site and leaves the other
    // recorded values, which the calculations need as input.
    static_cast<SiteFeatures &>(site) = {};
    site.glbDChannelCards.clear();
    site.glbSerialNo.clear();
    // With -1 in place, a licence that the calculation skips shows up as a difference instead of
    // passing with its recorded number.
    for (const auto &licence : site.glbISMs)
        licence->lgCalculated = -1;

    // The licences come last, after the features, levels and D-channel table of the site have been
    // rebuilt.
    LoadFeatureSets(FeatureSetKey::of(site, load.glbTargetRelease), m_data.paths, load, settings, site, site);
    LoadFeatureLevels(m_data.paths, load.glbTargetRelease, site.glbLevelChildren, site.glbLevelNames);
    BuildDchTable(site, m_codes, site);
    PadCodeForRelease(site);
    CalculateLicences(load, site);

    // The names are those of the values wiped above and rebuilt since, so the comparison is about
    // recomputed facts.
    QCOMPARE(differences(facts, m_result.facts(),
                 {u"glbRetiredFeatures"_s, u"glbExceptionFeatures"_s, u"glbOptionalFeatures"_s, u"glbGenericFeatures"_s,
                     u"glbLevelMatrix"_s, u"glbFeatureMnemonics"_s, u"glbLevelNames"_s, u"glbLevelChildren"_s,
                     u"glbDChannelCards"_s, u"glbSerialNo"_s, u"glbISMs.lgCalculated"_s}),
        QStringList());
}

/// With 32 and 8 analogue and 16 digital telephones allocated.
void TestCaptures::reportedLicences()
{
    m_result.fill(CaptureFacts::of(u"small-later"_s).facts);
    auto &[site, load, settings] = m_result;
    const auto fixed = makeLicences(m_codes);
    // The position of a licence in the summary is taken from the fixed list, matched by index. The
    // size check stops a short sample before the index runs past its end.
    for (int place = 0; place < Licence::Count; ++place) {
        QVERIFY2(place < site.glbISMs.size(), qPrintable(u"The sample lacks the licence "_s + fixed[place]->sName));
        site.glbISMs[place]->iIndexInSummary = fixed[place]->iIndexInSummary;
    }
    // A licence without this flag keeps its reported text, hence "kept" below, whereas the 200 put
    // into TNS is replaced by an empty text.
    site.glbISMs[Licence::Brand]->bAlwaysCalculate = false;
    site.glbISMs[Licence::Brand]->sReported = u"kept"_s;
    site.glbISMs[Licence::Tns]->sReported = u"200"_s;

    BuildLicenceOutput(load, m_data.paths,
        {.plAnalogueAllocatedTotal = u"32"_s, .plDigitalAllocatedTotal = u"16"_s, .txtSplitForAnalog = u"8"_s}, site);

    // The allocated telephones enter the totals: 43 digital telephones and 16 allocated ones make
    // 59. Trunks are rounded up to whole packs, so 78 become 10 packs of 8, which is 80.
    const std::pair<Licence::Position, QString> expected[] = {
        {Licence::AcdAgents, u"16"_s}, // counted
        {Licence::DigitalTelephones, u"43"_s}, {Licence::DigitalTelephonesTotal, u"59"_s}, // and allocated
        {Licence::AnalogueTelephonesTotal, u"56"_s}, {Licence::ClassTelephonesTotal, u"17"_s},
        {Licence::VqtIsdnTrunks, u"80"_s}, // 78 in packs of 8
        {Licence::Ast, u"12"_s}, // in use
        {Licence::RanCon, u"50"_s}, // as licensed
        {Licence::H323AccessPorts, u"50"_s}, {Licence::Brand, u"kept"_s}, {Licence::Tns, u""_s}, // not in the summary
    };
    // The name stands on both sides so that a failed comparison tells which licence it was.
    for (const auto &[licence, quantity] : expected)
        QCOMPARE(site.glbISMs[licence]->sName + u' ' + site.glbISMs[licence]->sReported,
            site.glbISMs[licence]->sName + u' ' + quantity);
}

QTEST_MAIN(TestCaptures)
#include "testcaptures.moc"
