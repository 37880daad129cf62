#include "app/common/state/codes.h"
#include "app/logread/cards/msdlcards.h"
#include "tests/support/answers.h"
#include "tests/support/facts.h"
#include "tests/support/failureof.h"
#include "tests/support/markedlog.h"

#include <QTest>

using namespace Qt::StringLiterals;

class TestMsdlCards : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void ports();
    void silentCard();
    void groups_data();
    void groups();
    void daughterboards_data();
    void daughterboards();
    void daughterboardsInGateways_data();
    void daughterboardsInGateways();
    void failures_data();
    void failures();
    void tmdiCards();
    void tmdiFailures_data();
    void tmdiFailures();
    void daughterboardOfSmallSystem();

private:
    void read(const QByteArray &lines, LoadedSite &site)
    {
        const MarkedLog log({{"MSDL", lines}});
        ReadMsdlCards(log.path(), m_codes, site);
    }

    PartCodes m_codes = shippedPartCodes();
};

/// What stands in front of the group belongs to no card; what follows the ID comes too late.
void TestMsdlCards::ports()
{
    LoadedSite site;
    read("LD 48\n.STAT MSDL 3 FULL\n AML 9 OPER PORT 3\nMSDL 3: ENBL  GROUP 1\n  AML 8 OPER  PORT 0\n"
         "  STA TTY 5 DSBL  PORT 1\n  STA 6 OPER  PORT 2\n  SDI 6 OPER  PORT 4\n  cardid: qbsd02aa000789\n"
         "  DCH 1 OPER  PORT 3\n.STAT MSDL 012 1 07 FULL\nMSDL ENBL\n  CARDID: QBSD02AA\n"
         ".STAT MSDL  FULL\n.STAT MSDL 5 FULL\n CARDID: QBSD02AA",
        site);
    QCOMPARE(site.glbMsdlCards.size(), 2);
    const tMsdlCard &card = site.glbMsdlCards[0];
    QCOMPARE(card.sDnum + u'|' + card.sGroup + u'|' + card.sCardId, u"3|1|QBSD02AA"_s);
    QStringList ports;
    for (const tMsdlPort &port : card.aPorts)
        ports.append(u"%1 %2 %3"_s.arg(port.lgUse).arg(port.iNumber).arg(port.bOper));
    QCOMPARE(ports, QStringList({u"3 8 1"_s, u"5 5 0"_s, u"4 6 1"_s, u"0 0 0"_s}));
    QCOMPARE(site.glbMsdlCards[1].sDnum, u"012 1 07"_s);
    QCOMPARE(site.glbMsdlCards[1].sGroup, u"N/A"_s);
}

void TestMsdlCards::silentCard()
{
    Answers answers;
    answers.expect(u"WARNING: Unable to identify CARD ID for MSDL Cards DNUM #4"_s);
    LoadedSite site;
    read("STAT MSDL 4 FULL\nMSDL022\nSTAT MSDL 6 FULL\nMSDL 6: MAN DSBL\nSTAT MSDL 5 FULL\nCARDID: QBSD02AA", site);
    QCOMPARE(site.glbErrors,
        QStringList{u"WARNING: Out of order: MSDL Card 4, MSDL Card 6\r"
                    "    Missing from report and order: card - Check the quantities of its ports"_s});
    QCOMPARE(site.glbMsdlCards.size(), 1);
}

void TestMsdlCards::groups_data()
{
    QTest::addColumn<int>("size");
    QTest::addColumn<int>("maxLoops");
    QTest::addColumn<QString>("group");
    QTest::newRow("one group") << int(Large) << 32 << u"0"_s;
    QTest::newRow("group of the device") << int(Large) << 48 << u"2"_s;
    QTest::newRow("small system") << int(Small) << 48 << u"N/A"_s;
}

void TestMsdlCards::groups()
{
    QFETCH(int, size);
    QFETCH(int, maxLoops);
    LoadedSite site;
    site.glbSysSize = size;
    site.glbSysModel = Z1;
    site.glbMaxLoops = maxLoops;
    site.glbIoDevices = {
        {.sType = u"MSDL"_s, .iDnum = 3, .sGroup = u"N/A"_s}, {.sType = u"MSDL"_s, .iDnum = 3, .sGroup = u"2"_s}};
    read("STAT MSDL 3 FULL\nCARDID: QBSD02AA", site);
    QTEST(site.glbMsdlCards[0].sGroup, "group");
}

void TestMsdlCards::daughterboards_data()
{
    QTest::addColumn<QString>("card");
    QTest::addColumn<int>("loop");
    QTest::addColumn<QString>("loopType");
    QTest::addColumn<QString>("mark");
    QTest::addColumn<QString>("loopCard");

    QTest::newRow("even loop") << m_codes.MsdlDaughterboardCodeA << 10 << u"PRI"_s << u"PRIMSDL"_s
                               << m_codes.PriLoopCardCodeA;
    QTest::newRow("odd loop") << m_codes.MsdlDaughterboardCodeB << 11 << u"PRI"_s << u"PRIMSDL"_s
                              << m_codes.PriLoopCardCodeB;
    QTest::newRow("PRI2, kind A") << m_codes.MsdlDaughterboardCodeA << 10 << u"PRI2"_s << u"PRI2MSDL"_s << u"as read"_s;
    QTest::newRow("PRI2, kind B") << m_codes.MsdlDaughterboardCodeB << 10 << u"PRI2"_s << u"PRI2MSDL"_s
                                  << m_codes.Pri2LoopCardCodeB;
    QTest::newRow("PR30") << m_codes.MsdlDaughterboardCodeB << 10 << u"PR30"_s << u"PR30MSDL"_s << u"as read"_s;
    QTest::newRow("card of its own") << u"QBSD02AA"_s << 10 << u"PRI"_s << u"PRI"_s << u"as read"_s;
}

void TestMsdlCards::daughterboards()
{
    QFETCH(QString, card);
    QFETCH(int, loop);
    QFETCH(QString, loopType);
    QFETCH(QString, mark);
    LoadedSite site;
    site.glbIoDevices = {{.sDevice = u"DCH"_s, .sType = u"MSDL"_s, .iDnum = 3, .iDchl = 9999, .sGroup = u"0"_s},
        {.sDevice = u"DCH"_s, .sType = u"MSDL"_s, .iDnum = 3, .iDchl = loop, .sGroup = u"0"_s}};
    site.glbLoops = {{.sLoopType = loopType, .sLoopNumber = u"0%1"_s.arg(loop), .sCardCode = u"as read"_s}};
    site.glbLoopMap = QStringList(256);
    site.glbLoopMap[10] = site.glbLoopMap[11] = loopType;
    read("STAT MSDL 3 FULL\nMSDL GROUP 0\nCARDID: " + card.toLatin1(), site);

    const bool joined = mark != loopType;
    QCOMPARE(site.glbMsdlCards[0].bOnPriLoop, joined);
    QCOMPARE(site.glbLoops[0].sMsdlCardId, joined ? card : QString());
    QCOMPARE(site.glbLoopMap.mid(9, 4), QStringList({QString(), mark, mark, QString()}));
    QTEST(site.glbLoops[0].sCardCode, "loopCard");
}

void TestMsdlCards::daughterboardsInGateways_data()
{
    QTest::addColumn<QString>("card");
    QTest::addColumn<QString>("loopType");
    QTest::addColumn<QString>("loopCard");
    QTest::newRow("PRI") << m_codes.MsdlDaughterboardCodeB << u"PRI"_s << m_codes.PriLoopCardCodeB;
    QTest::newRow("PRI2") << m_codes.MsdlDaughterboardCodeA << u"PRI2"_s << m_codes.Pri2LoopCardCodeA;
    QTest::newRow("PR30") << m_codes.MsdlDaughterboardCodeA << u"PR30"_s << u"PR30MSDL"_s;
}

/// A QN 6000 has no loop map.
void TestMsdlCards::daughterboardsInGateways()
{
    QFETCH(QString, card);
    QFETCH(QString, loopType);
    LoadedSite site;
    site.glbIoDevices = {{.sDevice = u"DCH"_s, .sCard = u"004 0 03"_s, .sType = u"MSDL"_s, .iDchl = 64}};
    site.glbLoops = {{.sLoopType = loopType, .sLoopNumber = u"064"_s}};
    read("STAT MSDL 004 0 03 FULL\nCARDID: " + card.toLatin1(), site);
    QVERIFY(site.glbMsdlCards[0].bOnPriLoop);
    QCOMPARE(site.glbLoops[0].sMsdlCardId, card);
    QTEST(site.glbLoops[0].sCardCode, "loopCard");
}

void TestMsdlCards::failures_data()
{
    QTest::addColumn<QByteArray>("lines");
    QTest::addColumn<QString>("failure");

    const QString noNumber = u"Unable to identify MSDL Cards number from command line"_s;
    QTest::newRow("no number") << QByteArray("STAT MSDL FULL") << noNumber;
    QTest::newRow("cut command") << QByteArray("STAT MSDL 3") << noNumber;
    QTest::newRow("port type") << QByteArray("STAT MSDL 3 FULL\n XYZ 8 OPER  PORT 0")
                               << u"Invalid Port Type found for MSDL Cards DNUM #3"_s;
    QTest::newRow("port number") << QByteArray("STAT MSDL 3 FULL\n STA X 8 OPER  PORT 0")
                                 << u"Invalid Port number found for MSDL Cards DNUM #3"_s;
    QTest::newRow("group") << QByteArray("STAT MSDL 3 FULL\nMSDL GROUP")
                           << u"Unable to identify Group for MSDL Cards DNUM #3"_s;
    QTest::newRow("short ID") << QByteArray("STAT MSDL 3 FULL\nMSDL GROUP 1\nCARDID: QBSD02A")
                              << u"Unable to identify CARD ID for MSDL Cards DNUM #3 in Group 1"_s;
    QTest::newRow("loop without PRI")
        << QByteArray("STAT MSDL 3 FULL\nCARDID: " + m_codes.MsdlDaughterboardCodeA.toLatin1())
        << u"DCHL field for MSDL configuration maps to an inappropriate Loop type (TERM)"_s;
    QTest::newRow("unknown loop") << QByteArray("STAT MSDL 004 0 03 FULL\nCARDID: QBSD02AA")
                                  << u"DCHL field for MSDL configuration maps to an inappropriate Loop type ()"_s;
    QTest::newRow("port number out of range")
        << QByteArray("STAT MSDL 3 FULL\n AML 99999 OPER  PORT 0")
        << u"An error has occured while reading MSDL cards.\rLOG file may be corrupted in the LD 48 section.\r"_s
            + Error(Error::Overflow).description;
}

void TestMsdlCards::failures()
{
    QFETCH(QByteArray, lines);
    QFETCH(QString, failure);
    LoadedSite site;
    site.glbIoDevices = {
        {.sDevice = u"DCH"_s, .sCard = u"9999"_s, .sType = u"MSDL"_s, .iDnum = 3, .iDchl = 10, .sGroup = u"N/A"_s},
        {.sDevice = u"DCH"_s, .sCard = u"004 0 03"_s, .sType = u"MSDL"_s, .iDnum = 9999, .iDchl = 64}};
    site.glbLoops = {{.sLoopType = u"TERM"_s, .sLoopNumber = u"010"_s}};
    site.glbLoopMap = QStringList(256);
    site.glbLoopMap[10] = u"TERM"_s;
    QCOMPARE(failureOf([&] { read(lines, site); }), QString(u"312 "_s + failure));
}

void TestMsdlCards::tmdiCards()
{
    Answers answers;
    answers.expect(u"WARNING: Unable to identify CARD ID for TMDI Cards DNUM #4 0 2"_s);
    LoadedSite site;
    site.glbGatewayShelves = {{.sSuperloop = u"012"_s, .sShelf = u"0"_s, .lgStatus = 2}};
    const MarkedLog log({{"TMDI",
        "LD 48\n  .STAT TMDI 4 0 1 FULL\nTMDI 4 0 1 GROUP\n DITI 10 OPER  PORT 0\n CARDID: QBTM01AA000555\n"
        "STAT TMDI 4 0 2 FULL\nTMDI022\nSTAT TMDI 012 0 01 FULL\nTMDI0001\nSTAT TMDI 008 1 01 FULL\n CARDID: "
        "QBTM01AA"}});
    ReadTmdiCards(log.path(), site);
    const QList<tTmdiCard> &cards = site.glbTmdiCards;
    QCOMPARE(site.glbErrors.size(), 1);
    QVERIFY(site.glbErrors[0].contains(u": TMDI Card 4 0 2\r"_s)); // the other one's gateway is down
    QCOMPARE(cards.size(), 2);
    QCOMPARE(cards[0].sCardTn, u"4 0 1"_s);
    QCOMPARE(cards[0].sCardId, u"QBTM01AA"_s);
    QCOMPARE(cards[0].aPorts[0].lgPortType, 2);
    QCOMPARE(cards[0].aPorts[0].iPortNumber, 10);
    QVERIFY(cards[0].aPorts[0].bOperational);
    QCOMPARE(cards[1].sCardTn, u"008 1 01"_s);
}

void TestMsdlCards::tmdiFailures_data()
{
    QTest::addColumn<QByteArray>("lines");
    QTest::addColumn<QString>("failure");
    QTest::newRow("port of another kind") << QByteArray("STAT TMDI 4 0 1 FULL\n SDI 5 OPER  PORT 0")
                                          << u"542 Invalid Port Type found for TMDI Cards DNUM #4 0 1"_s;
    QTest::newRow("short ID") << QByteArray("STAT TMDI 4 0 1 FULL\nCARDID: QBTM01A")
                              << u"542 Unable to identify CARD ID for TMDI Cards DNUM #4 0 1"_s;
}

void TestMsdlCards::tmdiFailures()
{
    QFETCH(QByteArray, lines);
    const MarkedLog log({{"TMDI", lines}});
    LoadedSite site;
    QTEST(failureOf([&] { ReadTmdiCards(log.path(), site); }), "failure");
}

/// A small system has no loop map, though it names the card by its number.
void TestMsdlCards::daughterboardOfSmallSystem()
{
    LoadedSite site;
    site.glbIoDevices = {{.sDevice = u"DCH"_s, .sType = u"MSDL"_s, .iDnum = 3, .iDchl = 3, .sGroup = u"N/A"_s}};
    const auto cardOfLoop = [&](const QString &type) {
        site.glbLoops = {{.sLoopType = type, .sLoopNumber = u"003"_s, .sCardCode = u"as read"_s}};
        read("STAT MSDL 03 FULL\nCARDID: " + m_codes.MsdlDaughterboardCodeA.toLatin1(), site);
        return site.glbLoops[0].sCardCode;
    };
    QCOMPARE(cardOfLoop(u"PRI"_s), m_codes.PriLoopCardCodeA);
    QCOMPARE(cardOfLoop(u"PRI2"_s), u"as read"_s);
    QVERIFY(site.glbMsdlCards[0].bOnPriLoop);
    QCOMPARE(failureOf([&] { cardOfLoop(u"TRK"_s); }),
        u"312 DCHL field for MSDL configuration maps to an inappropriate Loop type (TRK)"_s);
}

QTEST_GUILESS_MAIN(TestMsdlCards)
#include "testmsdlcards.moc"
