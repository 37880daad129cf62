/*
 * Checks how the readers of survivable cabinets, geographic redundancy and MISP cards turn printed
 * switch output into site data. Apart from the last test, the input is a small log built from
 * section names and text, whose path goes to the reader together with a site or a card list. The
 * outcome is then read from that object, from its collected warnings, or from the text that
 * failureOf returns. Fatal problems carry a number in front (518, 525, 543), while milder ones
 * only add to glbErrors and let the reading go on.
 */
#include "app/common/state/codes.h"
#include "app/logread/qn6000/mispcards.h"
#include "app/logread/qn6000/survivability.h"
#include "tests/support/answers.h"
#include "tests/support/failureof.h"
#include "tests/support/markedlog.h"

#include <QTest>

using namespace Qt::StringLiterals;

class TestSurvivability : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void modules();
    // Qt Test pairs a slot with the one of the same name ending in _data: that one fills a table,
    // and the test then runs once for each row.
    void moduleFailures_data();
    void moduleFailures();
    void geoRedundancy_data();
    void geoRedundancy();
    void geoRedundancyWithoutPrint();
    void mispPorts();
    void mispFailures_data();
    void mispFailures();
    void mispCodes();
};

// The three calls share one site, so the warnings add up and the expected counts depend on the
// order of the calls.
void TestSurvivability::modules()
{
    LoadedSite site;
    site.glbSysModel = QN;
    site.glbCabinets[1].lgPresent = site.glbCabinets[4].lgPresent = true;
    // At 25.15 a log without the PRT SURV command passes silently. The same text at 25.30 is
    // failure 518 in moduleFailures(), so the release decides whether the report is required.
    site.glbRelease = u"25.15"_s;
    ReadSurvivableModules(MarkedLog({{"SURV", "OVL003"}}).path(), site);
    site.glbRelease = u"25.30"_s;
    ReadSurvivableModules(
        MarkedLog({{"SURV",
                      "=> PRT SURV\nMedia Gateway/Expansion Cabinet 1 : YES\n"
                      "MEDIA GATEWAY/EXPANSION CABINET 2 : NO\nEXPANSION CAB3 : YES\nEXPANSION CAB4 : YES"}})
            .path(),
        site);
    const auto &cabinets = site.glbCabinets;
    // Only a YES sets the flag, in either letter case and under either name of the cabinet.
    // Cabinet 3 is flagged although it is not marked as present, and that mismatch gives the
    // single warning compared next.
    QCOMPARE(QList<bool>({cabinets[0].bSurvivable, cabinets[1].bSurvivable, cabinets[2].bSurvivable,
                 cabinets[3].bSurvivable, cabinets[4].bSurvivable}),
        QList<bool>({false, true, false, true, true}));
    QCOMPARE(site.glbErrors,
        QStringList{u"WARNING: Out of order: Cabinet #3\r"
                    "    Missing from report and order: all cards there - Check the quantities of their ports"_s});
    // A refused command (NPR506) is not fatal: it adds a second warning to the one already
    // collected.
    ReadSurvivableModules(MarkedLog({{"SURV", "=> PRT SURV\nNPR506\n=> ****"}}).path(), site);
    QCOMPARE(site.glbErrors.size(), 2);
}

void TestSurvivability::moduleFailures_data()
{
    QTest::addColumn<QByteArray>("lines");
    QTest::addColumn<QString>("failure");
    // The rejected number is appended as it was read, so "5" and "-1" appear literally, and a line
    // without a number leaves just a blank at the end.
    const QString number = u"Invalid Cabinet/MediaGateway number found in ***LOGEXTRACT##SURV*** section: "_s;
    QTest::newRow("no command") << QByteArray("OVL003")
                                << "PRT SURV command in ***LOGEXTRACT##SURV*** not found - unable to identify "
                                   "Survivable modules";
    // Cabinet 4 is accepted in modules(), so 5 is the first number beyond the range.
    QTest::newRow("too high") << QByteArray("PRT SURV\nMEDIA GATEWAY/EXPANSION CABINET 5 : YES") << number + u'5';
    QTest::newRow("negative") << QByteArray("PRT SURV\nMEDIA GATEWAY/EXPANSION CABINET -1 : YES") << number + u"-1"_s;
    QTest::newRow("none") << QByteArray("PRT SURV\nEXPANSION CAB : YES") << number + u' ';
}

void TestSurvivability::moduleFailures()
{
    QFETCH(QByteArray, lines);
    QFETCH(QString, failure);
    LoadedSite site;
    // Without a release of this level the "no command" row would not fail at all, as the first
    // call in modules() shows.
    site.glbRelease = u"25.30"_s;
    const MarkedLog log({{"SURV", lines}});
    QCOMPARE(failureOf([&] { ReadSurvivableModules(log.path(), site); }), u"518 "_s + failure);
}

void TestSurvivability::geoRedundancy_data()
{
    QTest::addColumn<QByteArray>("packages");
    QTest::addColumn<QByteArray>("lines");
    QTest::addColumn<int>("role");
    QTest::addColumn<QString>("failure");
    const QByteArray primary = "GRPRIM  404\n";
    const QByteArray secondary = "GRSEC   405\n";
    const QByteArray status = "Geographic Redundancy status: ";
    QTest::newRow("primary") << primary << QByteArray("Primary Call Server") << 1 << u""_s;
    QTest::newRow("primary without status") << primary + secondary << QByteArray("CCED0026") << 2 << u""_s;
    // The status that counts is the one below the SECONDARY CALL SERVER line. The INACTIVE above
    // it is passed over, so the row ends as 3 and not 4.
    QTest::newRow("secondary, active") << secondary
                                       << status + "SECONDARY CS INACTIVE\nSECONDARY CALL SERVER\n" + status
            + "SECONDARY CS ACTIVE" << 3
                                       << u""_s;
    QTest::newRow("secondary, inactive") << secondary << "SECONDARY CALL SERVER\n" + status + "Secondary CS inactive"
                                         << 4 << u""_s;
    QTest::newRow("secondary without status") << secondary << QByteArray("CCED0026") << 4 << u""_s;
    // Once the status command is refused, the ACTIVE further down no longer counts and the role
    // stays 4, as if there were no status.
    QTest::newRow("secondary, status refused")
        << secondary << QByteArray("SECONDARY CALL SERVER\nCCED0026\n" + status + "SECONDARY CS ACTIVE") << 4 << u""_s;
    QTest::newRow("out of licences") << secondary << "SECONDARY CALL SERVER\n" + status + "OUTOFLICENSES" << 5 << u""_s;
    // The print names a primary server, but with neither package equipped the role is still 0.
    QTest::newRow("not redundant") << QByteArray("BASIC 0\n") << QByteArray("PRIMARY CALL SERVER") << 0 << u""_s;
    QTest::newRow("refused") << primary << QByteArray("NPR506") << 0 << u""_s;
    // The two-argument arg() fills %1 with the package found and %2 with the role printed, so
    // GRSEC with a primary print reads "405 (GRSEC) equipped" and "reports Primary".
    const QString failure =
        u"543 Geo Redundancy: S\\w feature %1 equipped and LD 135/STAT GR reports %2 CS information"_s;
    QTest::newRow("primary with the other package")
        << secondary << QByteArray("PRIMARY CALL SERVER") << 0 << failure.arg(u"405 (GRSEC)", u"Primary");
    QTest::newRow("secondary with the other package")
        << primary << QByteArray("SECONDARY CALL SERVER") << 0 << failure.arg(u"404 (GRPRIM)", u"Secondary");
}

void TestSurvivability::geoRedundancy()
{
    QFETCH(QByteArray, packages);
    QFETCH(QByteArray, lines);
    QFETCH(int, role);
    Answers answers;
    // Only the plain primary role is expected to raise this message; role 2, primary without a
    // status, is not.
    if (role == 1)
        answers.expect(u"this system has Geo-Redundant Call Servers"_s);
    LoadedSite site;
    // Starting from 1 gives the rows with role 0 their point: they pass only if the reader resets
    // the field, even where it goes on to fail.
    site.glbGeoRedundancy = 1; // of the site before
    const MarkedLog log({{"PKG", "TYPE PKG\n" + packages}, {"GEORED", lines}});
    const QString failure = failureOf([&] { ReadGeoRedundancy(log.path(), site); });
    QTEST(failure, "failure");
    QCOMPARE(site.glbGeoRedundancy, role);
    // The condition groups as (role == 1 || refused) ? 1 : 0, so one warning is due for the
    // primary row and one for the refused command.
    QCOMPARE(site.glbErrors.size(), role == 1 || lines == "NPR506" ? 1 : 0);
}

// A log without the GEORED section is a failure only if a redundancy package is equipped; a system
// with just the basic package needs no such print.
void TestSurvivability::geoRedundancyWithoutPrint()
{
    const auto read = [](const QByteArray &packages) {
        LoadedSite site;
        const MarkedLog log({{"PKG", "TYPE PKG\n" + packages}});
        return failureOf([&] { ReadGeoRedundancy(log.path(), site); });
    };
    QCOMPARE(read("BASIC 0\n"), QString());
    QCOMPARE(
        read("GRSEC   405\n"), u"543 ***LOGEXTRACT##GEORED*** not found - unable to analyse Geo-Redundancy feature"_s);
}

void TestSurvivability::mispPorts()
{
    // The loop list decides what is looked up: with an empty list the same log yields no cards and
    // no failure.
    const QList<tLoop> loops = {{.sLoopType = u"MISP"_s, .sLoopNumber = u"020"_s}};
    const MarkedLog log(
        {{"MISPPORTS", "TYPE: MISP\nLOOP 020\nCARD1 DCH 11\nCARD2\nREQ\nTYPE: MISP\nLOOP 20\nCARD1\nCARD4 BRI\nREQ"}});
    QList<tMispCard> cards;
    CountMispPortsPerGateway(log.path(), {}, cards);
    QVERIFY(cards.isEmpty());
    // A refused print (SCH5439) is tolerated even though a MISP loop is configured.
    CountMispPortsPerGateway(MarkedLog({{"MISPPORTS", "SCH5439\nREQ"}}).path(), loops, cards);
    QVERIFY(cards.isEmpty());
    CountMispPortsPerGateway(log.path(), loops, cards);
    QCOMPARE(cards.size(), 1);
    QCOMPARE(cards[0].iLoopNo, 20);
    // Both blocks mean the same loop, written 020 and 20, and end in one card. CARD4 sets index 3,
    // while the DCH on CARD1 leaves no mark. The extra parentheses keep the commas inside the
    // braces from splitting the macro's arguments.
    QCOMPARE(cards[0].aPortInUse, (std::array{false, false, false, true}));
}

void TestSurvivability::mispFailures_data()
{
    QTest::addColumn<QByteArray>("lines");
    QTest::addColumn<QString>("failure");
    const QString purpose = u" - unable to count MISP ports per Media Gateway"_s;
    QTest::newRow("no command") << QByteArray("REQ") << u"LD 27 - TYPE MISP command not found"_s + purpose;
    QTest::newRow("no loop") << QByteArray("TYPE MISP\nLOOP")
                             << u"LD 27 - MISP Loop number missing from LOG file"_s + purpose;
    // Loop 021 does exist in the test's list, but as TERD, so a number that is merely known is not
    // enough.
    QTest::newRow("other loop") << QByteArray("TYPE MISP\nLOOP 021")
                                << u"LD 27 - Invalid MISP Loop number found (021)"_s + purpose;
    QTest::newRow("no port") << QByteArray("TYPE MISP\nLOOP 020\nCARD")
                             << u"LD 27 - Invalid Port number found for MISP loop #020"_s + purpose;
    // A card has four ports, so CARD5 would be index 4. This failure comes without the purpose
    // text that the other rows share.
    QTest::newRow("port outside the card") << QByteArray("TYPE MISP\nLOOP 020\nCARD5") << u"Subscript out of range"_s;
}

void TestSurvivability::mispFailures()
{
    QFETCH(QByteArray, lines);
    QFETCH(QString, failure);
    const QList<tLoop> loops = {
        {.sLoopType = u"MISP"_s, .sLoopNumber = u"020"_s}, {.sLoopType = u"TERD"_s, .sLoopNumber = u"021"_s}};
    QList<tMispCard> cards;
    const MarkedLog log({{"MISPPORTS", lines}});
    QCOMPARE(failureOf([&] { CountMispPortsPerGateway(log.path(), loops, cards); }), u"525 "_s + failure);
}

/// On a small system the loop is the slot of its card.
void TestSurvivability::mispCodes()
{
    LoadedSite site;
    site.glbSysSize = Small;
    // Loop numbers are used as slot indexes here, so the list has to reach past 9 before the cards
    // are assigned.
    site.glbCabinetSlots.resize(51);
    site.glbLoops = {{.sLoopType = u"MISP"_s, .sLoopNumber = u"008"_s, .sCardCode = u"QBMI01AA"_s},
        {.sLoopType = u"PRI"_s, .sLoopNumber = u"009"_s, .sCardCode = u"QBPA01"_s}};
    site.glbMispCards.resize(1);
    site.glbMispCards[0].iLoopNo = 8;
    AssignMispCardsToGateways(site);
    QCOMPARE(site.glbMispCards[0].sCard, u"QBMI01AA"_s);
    QCOMPARE(site.glbCabinetSlots[8].sCardCode, u"QBMI01AA"_s);
    // The PRI loop has a card code as well, but only MISP loops pass theirs on, so slot 9 keeps
    // its placeholder text.
    QCOMPARE(site.glbCabinetSlots[9].sCardCode, u"Not Available"_s);
}

// The Q_OBJECT class is declared in a source file, so its moc output has to be included below the
// class.
QTEST_GUILESS_MAIN(TestSurvivability)
#include "testsurvivability.moc"
