/*
 * Feeds short made-up logs and hand-filled site records to the licence readers and checks, and
 * compares what these leave behind: quantities, defaults, warnings and failure texts. Most tests
 * come in pairs, where the _data method fills a table and the body runs once for each row. Log
 * text is written through MarkedLog under section names such as SLT, and the reader gets only the
 * path. A failure is caught by failureOf and compared as text, so rewording a message breaks a
 * test. The installed data and part codes are shared by all tests, while the site under test is
 * built anew in each body.
 */
#include "app/common/state/codes.h"
#include "app/common/state/licences.h"
#include "app/logread/system/licencechecks.h"
#include "app/logread/system/licencelist.h"
#include "platform/database/database.h"
#include "platform/settings/settings.h"
#include "tests/support/answers.h"
#include "tests/support/facts.h"
#include "tests/support/failureof.h"
#include "tests/support/installeddata.h"
#include "tests/support/markedlog.h"

#include <QTest>

using namespace Qt::StringLiterals;

/// What the switch is licensed for.
class TestLicences : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void rows_data();
    void rows();
    void corruptedRows_data();
    void corruptedRows();
    void missingLicences_data();
    void missingLicences();
    void defaults_data();
    void defaults();
    void multipleCustomers_data();
    void multipleCustomers();
    void wirelessSets_data();
    void wirelessSets();
    void messagingPorts_data();
    void messagingPorts();
    void wiredForLicences();

private:
    // Supplies the paths of the installed database. As a member it is built once with the test
    // object, not once for each row.
    InstalledData m_data;
    PartCodes m_codes = shippedPartCodes();
};

void TestLicences::rows_data()
{
    // QFETCH finds a column by its name and type, while the values in a row are matched by
    // position. A new column therefore needs a value at the same place in every row below.
    QTest::addColumn<QByteArray>("print");
    QTest::addColumn<int>("position");
    QTest::addColumn<QString>("quantities");
    // The expected text is total/left/used, so this line gives 120/20/100.
    QTest::newRow("plain") << "ACD AGENTS    120    LEFT 20    USED 100"_ba << int(Licence::AcdAgents)
                           << u"120/20/100"_s;
    // The last number counts as used even when no USED stands before it.
    QTest::newRow("without the word USED")
        << "ACD AGENTS    120    LEFT 20    100"_ba << int(Licence::AcdAgents) << u"120/20/100"_s;
    // AGNT has to fill the same entry as ACD AGENTS.
    QTest::newRow("older name") << "AGNT 120 LEFT 20 USED 100"_ba << int(Licence::AcdAgents) << u"120/20/100"_s;
    QTest::newRow("longer name") << "DECT VISITOR USERS 5 LEFT 5 USED 0"_ba << int(Licence::DectVisitorUser)
                                 << u"5/5/0"_s;
    // Same print as the row above but another position: one printed name has to fill both entries,
    // DectVisitorUser and WirelessVisitors.
    QTest::newRow("and its older one") << "DECT VISITOR USERS 5 LEFT 5 USED 0"_ba << int(Licence::WirelessVisitors)
                                       << u"5/5/0"_s;
    QTest::newRow("name with a blank") << "TMDI 4 LEFT 3 USED 1"_ba << int(Licence::Tmdi) << u"4/3/1"_s;
    QTest::newRow("name in a name") << "CLASS TELEPHONES TOTAL 9 LEFT 8 USED 1"_ba << int(Licence::ClassTelephonesTotal)
                                    << u"9/8/1"_s;
    // With both names printed, the wireless line wins. DectUsers gets 10/8/2 from it and not the
    // 5/5/0 printed under its own name.
    QTest::newRow("both names") << "WIRELESS TELEPHONES 10 LEFT 8 USED 2\nDECT USERS 5 LEFT 5 USED 0"_ba
                                << int(Licence::DectUsers) << u"10/8/2"_s;
    // A wireless line of zeros gives way to the other name, so here WirelessTelephones takes over
    // 5/5/0. Together with the row above this fixes the precedence of the two names.
    QTest::newRow("older name without") << "WIRELESS TELEPHONES 0 LEFT 0 USED 0\nDECT USERS 5 LEFT 5 USED 0"_ba
                                        << int(Licence::WirelessTelephones) << u"5/5/0"_s;
    // A name that is not known is passed over without a failure, and a licence that was not
    // printed keeps N/A in all three quantities.
    QTest::newRow("not printed") << "NEW LICENCE 5 LEFT 5 USED 0"_ba << int(Licence::Tns) << u"N/A/N/A/N/A"_s;
}

void TestLicences::rows()
{
    QFETCH(QByteArray, print);
    QFETCH(int, position);
    // The PKG section ends the SLT section, and its only line has the shape of a licence line.
    const MarkedLog log({{"SLT", "REQ SLT\n" + print}, {"PKG", "BRAND 1 LEFT 1 USED 0"}});
    LoadedSite site;
    ReadLicenseLimits(log.path(), m_codes, {}, site);
    // The list has one entry for each licence, however few the log prints. Only this makes it
    // valid to index it with a Licence value below.
    QCOMPARE(site.glbISMs.size(), int(Licence::Count));
    const clsISM &licence = *site.glbISMs[position];
    QTEST(u"%1/%2/%3"_s.arg(licence.sTotal, licence.sLeft, licence.sUsed), "quantities");
}

// Known names with incomplete quantities. These must stop the reading, where an unknown name would
// just be skipped.
void TestLicences::corruptedRows_data()
{
    QTest::addColumn<QByteArray>("row");
    QTest::newRow("name alone") << "ACD AGENTS"_ba;
    // Only the used quantity is cut off here. The same line with 100 at its end and no USED is
    // accepted in rows_data.
    QTest::newRow("cut") << "ACD AGENTS    120    LEFT 20    USED"_ba;
    // Three numbers are present, but LEFT follows the name directly, so counting numbers is not
    // enough to accept a line.
    QTest::newRow("no total") << "ACD AGENTS LEFT 20 USED 100 0"_ba;
}

void TestLicences::corruptedRows()
{
    QFETCH(QByteArray, row);
    const MarkedLog log({{"SLT", row}});
    LoadedSite site;
    QCOMPARE(failureOf([&] { ReadLicenseLimits(log.path(), m_codes, {}, site); }), u"214 LD 22 SLT Matrix corrupted"_s);
}

void TestLicences::missingLicences_data()
{
    QTest::addColumn<QString>("region");
    QTest::addColumn<QString>("release");
    QTest::addColumn<int>("warnings");
    // The next two rows move only the release: 25.00 gives 5 warnings, 24.21 one fewer, and 24.20
    // none at all.
    QTest::newRow("Japan") << u"JAPAN"_s << u"25.00"_s << 5;
    QTest::newRow("before CLASS licences") << u"JAPAN"_s << u"24.21"_s << 4;
    QTest::newRow("earlier release") << u"JAPAN"_s << u"24.20"_s << 0;
    QTest::newRow("Europe") << u"EUROPE"_s << u"25.00"_s << 0;
    QTest::newRow("only terminal numbers") << u"U.K. - JW"_s << u"25.00"_s << 1;
}

void TestLicences::missingLicences()
{
    QFETCH(QString, region);
    QFETCH(QString, release);
    // No licence is printed, so the number of warnings depends on region and release alone.
    const MarkedLog log({{"SLT", "REQ SLT"}});
    LoadedSite site;
    site.glbRelease = release;
    ReadLicenseLimits(log.path(), m_codes, {.glbLoadRegion = region, .glbGotoFbp = true}, site);
    QTEST(int(site.glbErrors.size()), "warnings");
}

void TestLicences::defaults_data()
{
    QTest::addColumn<int>("size");
    QTest::addColumn<int>("model");
    QTest::addColumn<bool>("gatewayModules");
    QTest::addColumn<QString>("type");
    // The type is the TARGET_SYSTEM_TYPE under which the defaults are stored. It has to follow
    // from size, model and gateway modules together: QN and Z1 lead to different types for a small
    // system.
    QTest::newRow("large") << int(Large) << int(QN) << false << u"LARGE"_s;
    QTest::newRow("large with gateway modules") << int(Large) << int(Z1) << true << u"BG3500B"_s;
    QTest::newRow("small, later family") << int(Small) << int(QN) << false << u"BG3500TS"_s;
    QTest::newRow("small, older family") << int(Small) << int(Z1) << false << u"VELA2C"_s;
}

void TestLicences::defaults()
{
    QFETCH(int, size);
    QFETCH(int, model);
    QFETCH(bool, gatewayModules);
    QFETCH(QString, type);
    LoadedSite site;
    site.glbSysSize = size;
    site.glbSysModel = model;
    site.glbGatewayModules = gatewayModules;
    site.glbGatewaySystem = 0;
    // No log is read here, so the entries that receive the defaults have to be made first.
    site.glbISMs = makeLicences(m_codes);
    ReadLicenseDefaults(m_data.paths, {.glbTargetRelease = u"30.00"_s}, site);

    // Reads the expected values straight from the database, so the test holds no copy of them and
    // follows a change of the installed data.
    const auto rows = Database(m_data.paths.glbScriptsDbPath, secret(u"DatabasePassword"_s))
                          .query(u"SELECT ISM_NAME, DFLT_VALUE FROM ISM_DEFAULT WHERE TARGET_RELEASE = '30.00' "
                                 "AND TARGET_SYSTEM_TYPE = ?"_s,
                              {type});
    // The loops below compare only entries whose names agree, so the number of entries is compared
    // separately.
    QCOMPARE(rows.size(), site.glbISMs.size());
    for (const Row &row : rows)
        for (const auto &licence : std::as_const(site.glbISMs))
            if (licence->sName == row.text(u"ISM_NAME"_s))
                QCOMPARE(licence->lgDefault, row.value(u"DFLT_VALUE"_s).toInt());

    // A release without rows has to fail, not leave the old defaults standing unnoticed. The text
    // names the first licence looked for and the type derived from this row's site.
    QCOMPARE(failureOf([&] { ReadLicenseDefaults(m_data.paths, {.glbTargetRelease = u"1.00"_s}, site); }),
        u"292 ISM_DEFAULT has no row with TARGET_RELEASE = 1.00, TARGET_SYSTEM_TYPE = %1, ISM_NAME = ACD AGENTS"_s.arg(
            type));
}

void TestLicences::multipleCustomers_data()
{
    QTest::addColumn<QString>("release");
    QTest::addColumn<int>("customers");
    QTest::addColumn<int>("row");
    QTest::addColumn<bool>("refused");
    // Refused only when release, number of customers and kind of set all apply. Each following row
    // changes one of the three, and that alone lifts the refusal.
    QTest::newRow("two with DCS sets") << u"25.30"_s << 2 << int(SetRow::Sets) << true;
    QTest::newRow("one") << u"25.30"_s << 1 << int(SetRow::Sets) << false;
    QTest::newRow("later release") << u"25.40"_s << 2 << int(SetRow::Sets) << false;
    QTest::newRow("earlier release") << u"24.25"_s << 2 << int(SetRow::Sets) << false;
    QTest::newRow("extensions only") << u"25.30"_s << 2 << int(SetRow::Uext) << false;
}

void TestLicences::multipleCustomers()
{
    QFETCH(QString, release);
    QFETCH(int, customers);
    QFETCH(int, row);
    LoadedSite site;
    site.glbRelease = release;
    site.glbCntFormat = customers;
    site.glbSetCounts[row].sCount8 = u"1"_s;
    const QString failure = failureOf([&] { CheckMultipleCustomers(site); });
    // Only the start of the message is compared. Without a failure the text is empty, which gives
    // false.
    QTEST(failure.startsWith(u"290 ERROR: Multiple customers configuration identified."), "refused");
}

void TestLicences::wirelessSets_data()
{
    QTest::addColumn<QString>("region");
    QTest::addColumn<QString>("card");
    QTest::addColumn<QList<int>>("features");
    QTest::addColumn<int>("boxes");
    QTest::addColumn<int>("warnings");
    // Boxes and warnings are counted apart, since a card can be noted without the user being told.
    QTest::newRow("told and noted") << u"CALA"_s << u"QBWL01AA"_s << QList<int>{0} << 1 << 1;
    // Package 240 suppresses the box but not the warning, and the asterisk before the code must
    // not hide the card.
    QTest::newRow("package 240") << u"NA"_s << u"*QBWL02AA"_s << QList<int>{0, 240} << 0 << 1;
    QTest::newRow("other cards") << u"NA"_s << u"QBDL01AA"_s << QList<int>{0} << 0 << 0;
    QTest::newRow("other region") << u"EUROPE"_s << u"QBWL01AA"_s << QList<int>{0} << 0 << 0;
}

void TestLicences::wirelessSets()
{
    QFETCH(QString, region);
    QFETCH(QString, card);
    QFETCH(QList<int>, features);
    QFETCH(int, boxes);
    Answers answers;
    for (int box = 0; box < boxes; ++box)
        answers.expect(u"will be counted as Analogue Telephone Set Licenses"_s);

    // Takes the site by value, so warnings from the first call are not counted again in the
    // second.
    const auto warningsOf = [&](LoadedSite site) {
        site.glbSystemFeatures = features;
        CheckWirelessSets(m_data.paths, {.glbLoadRegion = region}, site);
        return int(site.glbErrors.size());
    };
    LoadedSite small;
    small.glbSysSize = Small;
    small.glbCabinetSlots = {{.sSlotKind = u"IPE"_s, .sCardCode = card}};
    QTEST(warningsOf(small), "warnings");

    // The same card in a NOCAB slot must give no warning.
    small.glbCabinetSlots[0].sSlotKind = u"NOCAB"_s;
    QCOMPARE(warningsOf(small), 0);
}

void TestLicences::messagingPorts_data()
{
    QTest::addColumn<QString>("operation");
    QTest::addColumn<int>("digitalSets");
    QTest::addColumn<QStringList>("answers");
    QTest::addColumn<QString>("result");
    const QString upgrade = u"Upgrade to QN 6000"_s;
    // With 12 digital sets, the empty text, abc, 13, -1 and 2.5 are all turned down and the
    // question comes again. " 5" is accepted despite its blank.
    QTest::newRow("asked until it fits") << upgrade << 12
                                         << QStringList{u""_s, u"abc"_s, u"13"_s, u"-1"_s, u"2.5"_s, u" 5"_s}
                                         << u"MMA 5, agents 5, log 2"_s;
    // Without digital sets nothing is asked, yet the count still drops from 1 to 0.
    QTest::newRow("nothing left over") << upgrade << 0 << QStringList() << u"MMA 0, agents 0, log 0"_s;
    QTest::newRow("no upgrade") << u"Expansion"_s << 12 << QStringList() << u"MMA 1, agents 0, log 0"_s;
}

void TestLicences::messagingPorts()
{
    QFETCH(QString, operation);
    QFETCH(int, digitalSets);
    QFETCH(QStringList, answers);
    // The log is the same for all rows, so only the operation and the number of digital sets
    // decide whether the question comes.
    const MarkedLog log({{"PKG", "TYPE PKG\nNMCE    364"}, {"LUVU500", "TN"}, {"LUVU2000", "TN"}});
    Answers prepared;
    for (const QString &answer : answers)
        prepared.expect(u"total number of Vocalane ports"_s, answer);

    LoadedSite site;
    site.glbAcdDigitalSets = digitalSets;
    // Starting from 1 tells the outcomes apart: 5 was answered, 0 was cleared, and 1 was left
    // alone.
    site.glbSetCounts[SetRow::Mma].sCount10 = u"1"_s;
    const QString failure =
        failureOf([&] { AskMessagingPorts(log.path(), {.glbOperationDescription = operation}, site); });
    const QString found = u"MMA %1, agents %2, log %3"_s.arg(site.glbSetCounts[SetRow::Mma].sCount10)
                              .arg(site.glbPilotAgents)
                              .arg(site.glbQuestionLog.size());
    QTEST(failure.isEmpty() ? found : failure, "result");
}

void TestLicences::wiredForLicences()
{
    const auto shown = [](const QString &region, const QString &release, bool gotoFbp = true) {
        SiteIdentity site;
        site.glbRelease = release;
        return IsWiredForLicenseShown(site, {.glbLoadRegion = region, .glbGotoFbp = gotoFbp});
    };
    // Region, release and glbGotoFbp all take part. Japan changes from shown to hidden between
    // 24.15 and 25.00, and clearing glbGotoFbp hides it even for the European case accepted here.
    QVERIFY(shown(u"EUROPE"_s, u"25.40"_s));
    QVERIFY(shown(u"JAPAN"_s, u"24.15"_s));
    QVERIFY(!shown(u"JAPAN"_s, u"25.00"_s));
    QVERIFY(!shown(u"U.K. - JW"_s, u"25.40"_s));
    QVERIFY(!shown(u"EUROPE"_s, u"25.40"_s, false));
}

// Supplies a main without a GUI application. The moc file has to be included below because the
// Q_OBJECT class is defined in this source file and not in a header.
QTEST_GUILESS_MAIN(TestLicences)
#include "testlicences.moc"
