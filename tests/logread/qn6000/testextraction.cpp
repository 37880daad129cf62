/*
 * Builds the position lists for the data extraction from one small capture and compares them entry
 * by entry. The superloop print gives the gateways, the type print tells MGC from SSC, and the
 * list of unused cards marks the free slots. The tests share this table.
 */
#include "app/logread/qn6000/extractionitems.h"
#include "app/logread/qn6000/gatewayslots.h"
#include "app/logread/qn6000/gatewaytable.h"
#include "app/logread/qn6000/gatewaytypes.h"
#include "tests/support/markedlog.h"

#include <QTest>

using namespace Qt::StringLiterals;

/// The lists of the data extraction, from a capture of the switch.
class TestExtraction : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void initTestCase();
    void lists();
    void unwantedLists();
    void manyGateways();
    void emptyCabinet();

private:
    // Filled once in initTestCase(). The tests must leave it unchanged, so emptyCabinet() marks
    // slots in a copy.
    QList<tGatewayShelf> m_gateways;
};

void TestExtraction::initTestCase()
{
    // The line that starts with shelf 1 belongs to superloop 004 above it. Superloop 012 with
    // dashes and the phantom 096 must not turn up as gateways in the lists.
    const Capture capture(">LD 22\n"
                          "REQ ISS\n"
                          "VERSION 4121\n"
                          "IPMG TYPE CSP/SW\n"
                          "004 0 MGC CSP 01\n"
                          "004 1 SSC CSP 01\n"
                          "REQ END\n"
                          ">LD 97\n"
                          "REQ PRT\n"
                          "TYPE SUPL\n"
                          " SUPL SUPT                      MOD   VXCT0/1  ZONE     IPADDR\n"
                          " 004  IPMG                      001   010 1    001 0    192.168.10.4\n"
                          "      1                         002   011 1    001 0    192.168.10.5\n"
                          " 012  ----                      003   010 1    001 0    192.168.10.6\n"
                          " 096  STD                       001   010 1    001 0    --------------- PHANTOM\n"
                          "REQ END\n"
                          ">LD 81\n");
    // The types are added to gateways that are already in the table, so the superloops are read
    // first.
    ReadSuperloopsLd97(capture.path(), m_gateways);
    ReadGatewayTypesLd22(capture.path(), m_gateways);
    CheckUnusedCardList({u"004 0 03"_s, u"004 1 07"_s}, m_gateways);
}

void TestExtraction::lists()
{
    // Of slots 01 to 10 in both gateways, five drop out: 01, 02 and 10 through the three lists
    // passed in, 03 and 07 as unused. This leaves 20 - 5 = 15.
    QCOMPARE(BuildIdcForIpeList(m_gateways, {u"004 0 01"_s}, {u"004 0 02"_s}, {u"004 1 10"_s}),
        QStringList({u"004 0 04"_s, u"004 0 05"_s, u"004 0 06"_s, u"004 0 07"_s, u"004 0 08"_s, u"004 0 09"_s,
            u"004 0 10"_s, u"004 1 01"_s, u"004 1 02"_s, u"004 1 03"_s, u"004 1 04"_s, u"004 1 05"_s, u"004 1 06"_s,
            u"004 1 08"_s, u"004 1 09"_s}));
    const QStringList gateways = {u"004 0"_s, u"004 1"_s};
    QCOMPARE(BuildTnForMgList(m_gateways), gateways);
    QCOMPARE(BuildTnForDectList(m_gateways, true), gateways);
    // The shelf number is kept, while 096 takes the place of superloop 004.
    QCOMPARE(BuildTnForVDectList(m_gateways, true), QStringList({u"096 0"_s, u"096 1"_s}));
    // An MGC gives itself and its ports 0, 11, 12 and 13. Gateway 004 1 is an SSC and gives
    // nothing.
    QCOMPARE(BuildTnForDspDbList(m_gateways),
        QStringList({u"004 0"_s, u"004 0 0"_s, u"004 0 11"_s, u"004 0 12"_s, u"004 0 13"_s}));
}

void TestExtraction::unwantedLists()
{
    // An unwanted list holds the one word "abord", which sets it apart from the empty list of a
    // system without gateways.
    QCOMPARE(BuildTnForDectList(m_gateways, false), QStringList(u"abord"_s));
    QCOMPARE(BuildTnForVDectList(m_gateways, false), QStringList(u"abord"_s));
    QCOMPARE(BuildTnForMgList({}), QStringList());
}

void TestExtraction::manyGateways()
{
    // With five entries for each copy of the MGC, the list must reach 110 and not be cut off.
    QCOMPARE(BuildTnForDspDbList(QList<tGatewayShelf>(22, m_gateways[0])).size(), 22 * 5);
}

void TestExtraction::emptyCabinet()
{
    QList gateways{m_gateways[1]};
    // With slots 01 to 04 marked unused, the list must start at 05.
    CheckUnusedCardList({u"004 1 01"_s, u"004 1 02"_s, u"004 1 03"_s, u"004 1 04"_s}, gateways);
    QCOMPARE(BuildIdcForIpeList(gateways, {}, {}, {}).first(), u"004 1 05"_s);
}

QTEST_GUILESS_MAIN(TestExtraction)
#include "testextraction.moc"
