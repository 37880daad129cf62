/*
 * Checks how loops and I/O devices are boiled down to lists of cards and D-channels. The inputs
 * are small hand-made tables in which neighbouring entries differ in one respect, so that each
 * expected list shows which entries are taken and which are passed over. BuildDchTable gets its
 * part codes from the shipped set and writes its result into the same SiteCards that hold its
 * input.
 */
#include "app/common/state/codes.h"
#include "app/refdata/cardlists.h"
#include "tests/platform/errorof.h"
#include "tests/support/facts.h"

#include <QTest>

using namespace Qt::StringLiterals;

class TestCardLists : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void loops();
    void channelCards();
    void daughterboards_data();
    void daughterboards();
    void missingDevice();

private:
    PartCodes m_codes = shippedPartCodes();
};

void TestCardLists::loops()
{
    const QList<tLoop> loops{{.sLoopType = u"MISP"_s, .sLoopNumber = u"004"_s, .sPart2 = u" "_s},
        {.sLoopType = u"MISP"_s, .sLoopNumber = u"006"_s, .sPart2 = u"C"_s},
        {.sLoopType = u"SUPL"_s, .sLoopNumber = u"008"_s}, {.sLoopType = u"TERM"_s, .sLoopNumber = u"012"_s}};
    // Only the type decides here: both MISP loops are listed, whatever their second part says.
    QCOMPARE(CollectMispCards(loops), (QStringList{u"004"_s, u"006"_s}));
    // Loop 006 has a C in its second part and drops out of the slots. The SUPL loop counts for a
    // large Z1, but neither for a large QN nor for a small system, and TERM counts in none of the
    // three.
    QCOMPARE(CollectCardSlots(loops, Z1, Large), (QStringList{u"004"_s, u"008"_s}));
    QCOMPARE(CollectCardSlots(loops, QN, Large), QStringList{u"004"_s});
    QCOMPARE(CollectCardSlots(loops, Z1, Small), QStringList{u"004"_s});
}

void TestCardLists::channelCards()
{
    SiteCards cards;
    cards.glbIoDevices = {{.sDevice = u"DCH"_s, .sType = u"DCHI"_s, .iDnum = 10, .iDchl = 3},
        {.sDevice = u"BKUP DCH"_s, .sType = u"DCHI"_s, .iDnum = 13, .iDchl = 5},
        {.sDevice = u"DCH"_s, .sType = u"DCHI"_s, .iDnum = 11, .iDchl = 3},
        {.sDevice = u"PRIM DCH"_s, .sType = u"DCHI"_s, .iDnum = 12, .iDchl = 3},
        {.sDevice = u"DCH"_s, .sType = u"MSDL"_s, .iDnum = 14, .iDchl = 3}};
    // The match on the device name is exact, so the primary and backup channels 12 and 13 are left
    // out, as is 14 because of its type.
    QCOMPARE(CollectDchNumbers(cards.glbIoDevices), (QStringList{u"10"_s, u"11"_s}));

    BuildDchTable({}, m_codes, cards);
    // The table takes every DCHI entry, whatever the device is called, and groups by iDchl: card 3
    // collects 10, 11 and 12 although 13 stands between them, and card 5 has 13 alone. The MSDL
    // entry adds nothing to card 3.
    QCOMPARE(cards.glbDChannelCards.size(), 2);
    QCOMPARE(cards.glbDChannelCards[0].sCard, u"3"_s);
    QCOMPARE(cards.glbDChannelCards[0].iCount, 3);
    QCOMPARE(cards.glbDChannelCards[0].asTexts, (QStringList{u"10"_s, u"11"_s, u"12"_s}));
    QCOMPARE(cards.glbDChannelCards[1].asTexts, QStringList{u"13"_s});
}

void TestCardLists::daughterboards_data()
{
    QTest::addColumn<int>("size");
    QTest::addColumn<int>("model");
    QTest::addColumn<QString>("number");
    QTest::addColumn<QString>("card");
    // The same number leads to a different device on each kind of switch. On a large Z1, 07
    // matches iDnum 7, and group 0 goes with the device whose group is N/A, not with group 2. A
    // large QN compares the whole place with sCard. A small system compares 07 with the card 7 and
    // ignores that its iDnum is 9.
    QTest::newRow("large Dravona, by number and group") << int(Large) << int(Z1) << u"07"_s << u"41"_s;
    QTest::newRow("large QN 6000, by place") << int(Large) << int(QN) << u"012 1 07"_s << u"42"_s;
    QTest::newRow("small, by number of the place") << int(Small) << int(Z1) << u"07"_s << u"43"_s;
}

void TestCardLists::daughterboards()
{
    QFETCH(int, size);
    QFETCH(int, model);
    QFETCH(QString, number);
    SiteIdentity site;
    site.glbSysSize = size;
    site.glbSysModel = model;
    SiteCards cards;
    cards.glbIoDevices = {{.sCard = u"012 1 07"_s, .sType = u"MSDL"_s, .iDnum = 1, .iDchl = 42, .sGroup = u"1"_s},
        {.sCard = u"1"_s, .sType = u"MSDL"_s, .iDnum = 7, .iDchl = 40, .sGroup = u"2"_s},
        {.sCard = u"1"_s, .sType = u"MSDL"_s, .iDnum = 7, .iDchl = 41, .sGroup = u"N/A"_s},
        {.sCard = u"7"_s, .sType = u"MSDL"_s, .iDnum = 9, .iDchl = 43}};
    cards.glbMsdlCards = {{.sGroup = u"0"_s,
        .sDnum = number,
        .sCardId = m_codes.MsdlDaughterboardCodeA,
        .aPorts = {tMsdlPort{.iNumber = 20, .bOper = true}, {.iNumber = 21}, {.iNumber = 22, .bOper = true}, {}}}};
    BuildDchTable(site, m_codes, cards);
    QCOMPARE(cards.glbDChannelCards.size(), 1);
    QTEST(cards.glbDChannelCards[0].sCard, "card");
    QCOMPARE(cards.glbDChannelCards[0].asTexts, (QStringList{u"20"_s, u"22"_s}));
}

void TestCardLists::missingDevice()
{
    SiteCards cards;
    // No I/O device exists for this daughterboard, which is an error and not an empty table.
    cards.glbMsdlCards = {{.sDnum = u"7"_s, .sCardId = m_codes.MsdlDaughterboardCodeB}};
    QCOMPARE(errorOf([&] { BuildDchTable({}, m_codes, cards); }), ErrorBase + 315);
}

QTEST_MAIN(TestCardLists)
#include "testcardlists.moc"
