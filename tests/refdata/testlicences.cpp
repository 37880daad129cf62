/*
 * Checks the licence quantities computed for a site, the limits they are held against, and the
 * question about CLASS sets. Each test begins with an empty site and a fresh licence list, sets
 * the few counts that matter, and queues the boxes it expects before it calls the calculation.
 * Refusals and broken tables arrive as errors, which are compared by number or text. The load
 * state prepared in init describes an upgrade in region NA, and tests change it where the
 * operation, region or release is the point.
 */
#include "app/common/state/codes.h"
#include "app/common/state/licences.h"
#include "app/logread/system/classsets.h"
#include "app/refdata/licencecalculation.h"
#include "app/refdata/licencescripts.h"
#include "tests/platform/errorof.h"
#include "tests/support/answers.h"
#include "tests/support/installeddata.h"
#include "tests/support/markedlog.h"

#include <QTest>

using namespace Qt::StringLiterals;

class TestLicences : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void init();
    // Releasing the answers here ends them with the test they belong to, before init makes the
    // next ones.
    void cleanup() { m_answers.reset(); }
    void negativeQuantities_data();
    void negativeQuantities();
    void negativeAnalogueTelephones();
    void limits();
    void licenceWithoutLimit();
    void ruleThatFails();
    void classQuestion_data();
    void classQuestion();
    void classAnswer();

private:
    int calculated(Licence::Position licence) const { return m_site.glbISMs[licence]->lgCalculated; }

    InstalledData m_data;
    std::unique_ptr<Answers> m_answers;
    LoadState m_load;
    LoadedSite m_site;
};

void TestLicences::init()
{
    m_answers = std::make_unique<Answers>();
    m_load = {.glbLoadRegion = u"NA"_s,
        .glbTargetRelease = u"26.00"_s,
        .glbOperationDescription = u"Upgrade to Dravona Rls 26"_s};
    m_site = {};
    m_site.glbISMs = makeLicences({});
}

void TestLicences::negativeQuantities_data()
{
    QTest::addColumn<QString>("operation");
    QTest::addColumn<int>("messagingPorts");
    QTest::addColumn<QStringList>("boxes"); // how they end
    QTest::addColumn<int>("quantity");
    // An upgrade raises negative quantities to 0 and says so in one box for each licence, with a
    // wording that depends on the messaging ports. An expansion keeps the negative number and
    // shows no box.
    QTest::newRow("upgrade") << "Upgrade to Rls 26" << 0
                             << QStringList{u"Digital License value is forced to 0"_s,
                                    u"ACD Agent License value is forced to 0"_s}
                             << 0;
    QTest::newRow("upgrade with messaging ports") << "Upgrade to Rls 26" << 5
                                                  << QStringList{u"then the Digital License value will be set to 0."_s,
                                                         u"then the ACD Agent License value will be set to 0."_s}
                                                  << 0;
    QTest::newRow("expansion") << "Expansion" << 5 << QStringList() << -5;
}

void TestLicences::negativeQuantities()
{
    QFETCH(QString, operation);
    QFETCH(int, messagingPorts);
    QFETCH(QStringList, boxes);
    QFETCH(int, quantity);
    m_load.glbOperationDescription = operation;
    // Pilot and mail agents always add up to 5. With no telephones or agents counted, the quantity
    // is therefore -5 before any correction, whichever way the ports are split.
    m_site.glbPilotAgents = messagingPorts;
    m_site.glbMailAgents = 5 - messagingPorts;
    m_site.glbVqtTrunkPorts = 8;
    for (const QString &box : boxes)
        m_answers->expect(box);

    CalculateLicences(m_load, m_site);
    QCOMPARE(calculated(Licence::DigitalTelephones), quantity);
    QCOMPARE(calculated(Licence::DigitalTelephonesTotal), quantity);
    QCOMPARE(calculated(Licence::AcdAgents), quantity);
    // The trunk ports have nothing to do with the shortage and must come through unchanged.
    QCOMPARE(calculated(Licence::VqtIsdnTrunks), 8);
}

void TestLicences::negativeAnalogueTelephones()
{
    // Five phantom ports with no analogue sets to take them from make the wired number negative.
    // Here that is no matter of correction: after the box, the calculation ends in an error.
    m_site.glbAnalogPhantomPorts = 5;
    m_site.glbDigitalVoiceSets = 7;
    m_answers->expect(u"Calculated Analog wired for value is negative."_s);
    QCOMPARE(errorOf([&] { CalculateLicences(m_load, m_site); }), ErrorBase + 513);
    // Seven digital sets are configured, but the error leaves their licence at 0.
    QCOMPARE(calculated(Licence::DigitalTelephones), 0);
}

void TestLicences::limits()
{
    m_site.glbSysSize = Small;
    m_site.glbGatewaySystem = 0; // a VELA2C: 1000 agents, 2500 AST
    const auto report = [this](Licence::Position licence, const QString &quantity) {
        m_site.glbISMs[licence]->bVisibleInSummary = true;
        m_site.glbISMs[licence]->sReported = quantity;
    };
    // The limit itself is still allowed: 1001 agents exceed 1000, whereas 2500 AST just fit. The
    // huge RAN number does not count because its licence is not visible in the summary.
    report(Licence::AcdAgents, u"1001"_s);
    report(Licence::Ast, u"2500"_s);
    m_site.glbISMs[Licence::RanCon]->sReported = u"99999"_s; // not in the summary

    const auto excesses = CheckIsmLimits(m_load, m_data.paths, m_site);
    QCOMPARE(excesses.size(), 1);
    QCOMPARE(excesses[0].name, u"ACD AGENTS"_s);
    QCOMPARE(excesses[0].limit, 1000);
    QCOMPARE(excesses[0].reported, u"1001"_s);

    // The same quantities pass once the system is large.
    m_site.glbSysSize = Large;
    QVERIFY(CheckIsmLimits(m_load, m_data.paths, m_site).isEmpty());
}

void TestLicences::licenceWithoutLimit()
{
    // No limits exist for this release. With a visible licence to check, that is an error and must
    // not be taken for an absence of limits.
    m_load.glbTargetRelease = u"99.00"_s;
    m_site.glbISMs[Licence::Ast]->bVisibleInSummary = true;
    m_answers->expect(u"Table ISM_DEFAULT has no row with"_s);
    QCOMPARE(errorOf([&] { CheckIsmLimits(m_load, m_data.paths, m_site); }), ErrorBase + 2003);
}

/// It may only fail on some switches, and somebody has to find it then.
void TestLicences::ruleThatFails()
{
    clsSharedData data;
    // Comparing the text N/A with a number is what goes wrong in this rule. The name of the Sub
    // consists of the prefix passed below and MUSCON, for the licence MUS CON.
    const QString script = u"Sub ScriptZVI_MUSCON()\r\nIf \"N/A\" > 10 Then\r\nEnd If\r\nEnd Sub"_s;
    try {
        runLicenceScript(script, u"ScriptZVI_"_s, *m_site.glbISMs[Licence::MusCon], data);
        // Reached only if the script raises no error, which would mean the type mismatch went
        // unnoticed.
        QFAIL("the rule works");
    } catch (const Error &failure) {
        // The message has to name the table and the licence, and the cause has to point at the
        // table, so that the faulty rule can be found.
        QCOMPARE(failure.description, u"ISM_OUTPUT has a rule for MUS CON that cannot be worked out: Type mismatch"_s);
        QCOMPARE(failure.cause, Error::Cause::Table);
    }
}

void TestLicences::classQuestion_data()
{
    QTest::addColumn<int>("size");
    QTest::addColumn<QString>("region");
    QTest::addColumn<QString>("used");
    QTest::addColumn<bool>("hasClassColumns");
    QTest::addColumn<QString>("cnuaSets");
    QTest::addColumn<bool>("asked");
    // A small system is asked about unless the region is EUROPE or no CLASS set is in use; N/A as
    // the number in use does not prevent the question. A large one is asked when both services
    // have sets, here 3 and 2, or when the log has no columns for them. With sets of one service
    // alone, the answer is clear without asking.
    QTest::newRow("small") << int(Small) << u"NA"_s << u"N/A"_s << true << u"0"_s << true;
    QTest::newRow("region that never upgrades CLASS sets")
        << int(Small) << u"EUROPE"_s << u"N/A"_s << true << u"0"_s << false;
    QTest::newRow("no CLASS set") << int(Small) << u"NA"_s << u"0"_s << true << u"0"_s << false;
    QTest::newRow("large, sets of both services") << int(Large) << u"NA"_s << u"4"_s << true << u"3"_s << true;
    QTest::newRow("large, sets of one service") << int(Large) << u"NA"_s << u"4"_s << true << u"0"_s << false;
    QTest::newRow("large, services not printed") << int(Large) << u"NA"_s << u"4"_s << false << u"0"_s << true;
}

void TestLicences::classQuestion()
{
    QFETCH(int, size);
    QFETCH(QString, region);
    QFETCH(QString, used);
    QFETCH(bool, hasClassColumns);
    QFETCH(QString, cnuaSets);
    QFETCH(bool, asked);
    const MarkedLog log({{"PKG", "REQ PRT\nCNUMB   332\n"}});
    m_load.glbLoadRegion = region;
    m_site.glbSysSize = size;
    m_site.glbReleaseMajor = u"25"_s;
    m_site.glbCntClassColumns = hasClassColumns;
    m_site.glbSetCounts[SetRow::Cnua].sCount10 = cnuaSets;
    m_site.glbSetCounts[SetRow::Cnaa].sCount10 = u"2"_s;
    m_site.glbISMs[Licence::ClassTelephones]->sUsed = used;
    // The question is cancelled, which ends the check with error 305. Where no question is due, no
    // answer is queued and the result has to be 0, for no error.
    if (asked)
        m_answers->expect(u"the number of CLASS sets configured"_s, Answer::Cancel);
    QCOMPARE(errorOf([&] { CheckClassSetsRequired(log.path(), m_load, m_site); }), asked ? ErrorBase + 305 : 0);
}

void TestLicences::classAnswer()
{
    const MarkedLog log({{"PKG", "REQ PRT\nCNAME   333\n"}});
    m_site.glbSysSize = Small;
    m_site.glbReleaseMajor = u"25"_s;
    m_site.glbAnalogueSets = 7;
    m_site.glbSetCounts[SetRow::Cnus].sCount10 = u"2"_s;
    // Seven CLASS sets are entered, as many as there are analogue sets. The 2 already counted for
    // Cnus stay, and 2 for Cnua and 3 for Cnaa make up the rest: 2 + 2 + 3 = 7.
    m_answers->expect(u"the number of CLASS sets configured"_s, u"7"_s);
    CheckClassSetsRequired(log.path(), m_load, m_site);
    QCOMPARE(m_site.glbSetCounts[SetRow::Cnus].sCount10, u"2"_s);
    QCOMPARE(m_site.glbSetCounts[SetRow::Cnua].sCount10, u"2"_s);
    QCOMPARE(m_site.glbSetCounts[SetRow::Cnaa].sCount10, u"3"_s);
    QCOMPARE(m_site.glbClassSets, 7);
    // The answer goes into the question log as its last entry, after an arrow.
    QCOMPARE(m_site.glbQuestionLog.last(), u"=> 7"_s);
}

QTEST_MAIN(TestLicences)
#include "testlicences.moc"
