/*
 * Checks the readers of media gateway links and of trunk gateway cards. The link tests feed short
 * LINKS sections to ReadGatewayLinks and look at the gateways' status, the warnings and the error
 * texts. The trunk tests build a site by hand, place cards in its slots and check the port total
 * that ReadTrunkGatewayCards leaves in glbVqtTrunkPorts.
 */
#include "app/common/state/codes.h"
#include "app/common/state/licences.h"
#include "app/logread/cards/gatewaylinks.h"
#include "app/logread/cards/trunkgatewaycards.h"
#include "tests/support/answers.h"
#include "tests/support/facts.h"
#include "tests/support/failureof.h"
#include "tests/support/installeddata.h"
#include "tests/support/markedlog.h"

#include <QTest>

using namespace Qt::StringLiterals;

class TestGateways : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void links();
    void linkFailures_data();
    void linkFailures();
    void trunkPorts_data();
    void trunkPorts();
    void usageQuestion();

private:
    InstalledData m_data;
    PartCodes m_codes = shippedPartCodes();
};

void TestGateways::links()
{
    QList<tGatewayShelf> gateways = {
        {.sSuperloop = u"004"_s, .sShelf = u"0"_s, .sModuleNo = u"001"_s, .lgStatus = 1},
        {.sSuperloop = u"004"_s, .sShelf = u"1"_s, .sModuleNo = u"002"_s, .lgStatus = 1},
        {.sSuperloop = u"008"_s, .sShelf = u"0"_s, .sModuleNo = u"003"_s, .lgStatus = 1},
        {.sSuperloop = u"008"_s, .sShelf = u"1"_s, .sModuleNo = u"004"_s, .lgStatus = 1},
        {.sSuperloop = u"012"_s, .sShelf = u"0"_s, .sModuleNo = u"005"_s, .lgStatus = 1},
    };
    // Gateways are named by superloop and shelf, with or without leading zeros, or by module
    // number: IPMG 2 is module 002, at 004 1. No gateway is 99 0, yet its line is passed over. 8 1
    // is down and 012 0 isn't printed, so these two get status 2 and a warning.
    const MarkedLog log({{"LINKS",
        "STAT IPL\nIPMG 4 0: LINK UP\nIPMG 2 : LINK UP\nIPMG 008 0 : LINK UP\nIPMG 8 1: LINK DOWN\n"
        "IPMG 99 0: LINK UP ON ALTERNATE"}});
    // Captures the list by reference, so a later call shows the status after the second read.
    const auto states = [&gateways] {
        QList<int> list;
        for (const tGatewayShelf &gateway : std::as_const(gateways))
            list.append(gateway.lgStatus);
        return list;
    };
    QStringList warnings;
    ReadGatewayLinks(log.path(), gateways, warnings);
    QCOMPARE(states(), QList<int>({1, 1, 1, 2, 2}));
    QCOMPARE(warnings,
        (QStringList{u"WARNING: Media Gateway #8 1 link is down (TN = 008 1)\r"
                     "    This module configuration will be excluded from the system report"_s,
            u"WARNING: Out of order: Media Gateway 012 0\r"
            "    Missing from report and order: all cards there - Check the quantities of their ports"_s}));

    // The last states stay where the switch does not tell them.
    ReadGatewayLinks(MarkedLog({{"LINKS", "STAT IPL\nNPR327"}}).path(), gateways, warnings);
    QCOMPARE(states(), QList<int>({1, 1, 1, 2, 2}));
    // The refused print adds one warning to the two from before.
    QCOMPARE(warnings.size(), 3);
}

void TestGateways::linkFailures_data()
{
    QTest::addColumn<QByteArray>("line");
    QTest::addColumn<QString>("failure");
    // After a module number alone, a space must come before the colon: IPMG 2 : passes in links().
    QTest::newRow("colon at the number") << QByteArray("IPMG 3: LINK UP") << u"Media Gateway number not found"_s;
    QTest::newRow("cut short") << QByteArray("IPMG 3") << u"Media Gateway identifier not found"_s;
    // The list of gateways is empty in linkFailures(), so even a well-formed number is unknown.
    QTest::newRow("unknown") << QByteArray("IPMG 3 1: LINK UP") << u"Unknown Media Gateway number: IPMG#3 1"_s;
}

void TestGateways::linkFailures()
{
    QFETCH(QByteArray, line);
    QFETCH(QString, failure);
    const MarkedLog log({{"LINKS", line}});
    QList<tGatewayShelf> gateways;
    QStringList warnings;
    QCOMPARE(failureOf([&] { ReadGatewayLinks(log.path(), gateways, warnings); }),
        QString(u"529 LD 135 - STAT IPL: "_s + failure));
}

void TestGateways::trunkPorts_data()
{
    QTest::addColumn<int>("size");
    QTest::addColumn<int>("model");
    QTest::newRow("cabinets") << int(Small) << int(Z1);
    QTest::newRow("shelves") << int(Large) << int(Z1);
    QTest::newRow("gateways") << int(Large) << int(QN);
}

/// Two trunk cards on each kind of system, and a place that doesn't exist. Only the system's own kind counts.
void TestGateways::trunkPorts()
{
    QFETCH(int, size);
    QFETCH(int, model);
    const QString card = m_codes.IsdnTrunkCardCode;
    LoadedSite site;
    site.glbSysSize = size;
    site.glbSysModel = model;
    site.glbIpServersPresent.serverFound = true;
    site.glbCabinetSlots = {{.sSlotKind = u"IPE"_s, .sCardCode = card}, {.sSlotKind = u"IPE"_s, .sCardCode = card},
        {.sSlotKind = u"NOCAB"_s, .sCardCode = card}};
    // Three shelves carry the card, but the expected total has room for two.
    site.glbShelves.resize(3);
    for (tShelf &shelf : site.glbShelves)
        shelf.aSlots[15].sCard = card;
    site.glbGatewayShelves.resize(2);
    for (tGatewayShelf &gateway : site.glbGatewayShelves)
        gateway.aSlots[23].sCard = card;
    site.glbVqtTrunkPorts = 7; // of an earlier run
    ReadTrunkGatewayCards(m_data.paths, m_codes, site);
    // A card counts 30 ports, so two give 60. The 7 from before must be replaced; adding to it
    // would give 67.
    QCOMPARE(site.glbVqtTrunkPorts, 2 * 30);
}

/// An IP-line card that the user names as a trunk card counts as one.
void TestGateways::usageQuestion()
{
    const QString card = m_codes.IpLineCardCode + u'A';
    LoadedSite site;
    site.glbSysSize = Small;
    site.glbSysModel = Z1;
    site.glbISMs = makeLicences(m_codes);
    // The card is in the second entry, index 1, which is the slot 1 of the answer below. The empty
    // first entry tells an index from a count that starts at one.
    site.glbCabinetSlots = {{.sSlotKind = u"IPE"_s}, {.sSlotKind = u"IPE"_s, .sCardCode = card}};
    Answers answers;
    answers.expect(
        u"cards below that are being used as VQT ISDN Trunks"_s, card + u"      slot 1 of the main Cabinet"_s);
    ReadTrunkGatewayCards(m_data.paths, m_codes, site);
    QCOMPARE(site.glbVqtTrunkPorts, 30);
}

QTEST_GUILESS_MAIN(TestGateways)
#include "testgateways.moc"
