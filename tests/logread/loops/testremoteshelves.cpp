/*
 * Checks AskRemoteShelvesAndApplications, which counts the free slots of shelves, segments and
 * superloops, asks about wall mounting and installed applications, and works out the XCT cards. A
 * test builds a site from a string of sixteen slots, announces the expected questions with their
 * replies, and then makes the one call. The announcements must come first, because the questions
 * are put during that call. Results are read from the site, including its question log.
 */
#include "app/logread/loops/remoteshelves.h"
#include "tests/support/answers.h"
#include "tests/support/failureof.h"

#include <optional>
#include <QTest>

using namespace Qt::StringLiterals;

namespace {

/// An IPE module with these slots: the width of a card, "-" for none.
tShelf shelfWith(const char (&slots)[17], const QString &kind = u"STD"_s)
{
    // The parameter takes exactly sixteen characters and the closing null, so a string with a slot
    // too many or too few doesn't compile.
    tShelf shelf;
    shelf.bInCalculation = true;
    shelf.sShelfKind = kind;
    shelf.sModuleText = u"ANNEX  "_s;
    // Four segments of four slots, all on superloop 4 until a test changes one.
    for (int segment = 0; segment < 4; ++segment)
        shelf.segSuperloop(segment) = u"004"_s;
    for (int slot = 0; slot < 16; ++slot) {
        const bool isFree = slots[slot] == '-';
        shelf.aSlots[slot].sCard = isFree ? u"UNEQUIPPED"_s : u"QBDL16AA"_s;
        shelf.aSlots[slot].iSlotState = isFree ? 0 : slots[slot] - '0';
    }
    return shelf;
}

LoadedSite siteWith(const tShelf &shelf)
{
    LoadedSite site;
    // Shelves are indexed by module number. The blank entry 0 puts the shelf at 1, to match module
    // "01" of the superloop.
    site.glbShelves = {{}, shelf};
    site.glbSuperloops = {
        {.iSuperloop = 4, .sShelfKind = shelf.sShelfKind, .sModule0 = u"01"_s, .sModule1 = u"N/A"_s, .iSegments = 4}};
    return site;
}

QList<int> freeSegmentSlots(tShelf shelf)
{
    QList<int> slots;
    for (int segment = 0; segment < 4; ++segment)
        slots.append(shelf.segFreeSlots(segment));
    return slots;
}

}

class TestRemoteShelves : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void init();
    void cleanup() { m_answers.reset(); }
    void freeSlots();
    void superloops();
    void remoteShelf_data();
    void remoteShelf();
    void xctCards_data();
    void xctCards();
    void applications();

private:
    std::optional<Answers> m_answers;
};

// Qt Test calls init before and cleanup after each data row, so replies announced for one row
// can't reach the next.
void TestRemoteShelves::init()
{
    m_answers.emplace();
}

/// A wide card at the end of a segment takes room of the next, and an application card needs four slots in a row.
void TestRemoteShelves::freeSlots()
{
    // The widths add up to 10. The card in slot 3 also fills slot 4, which leaves 5 to 7 in
    // segment 1; the one in slot 8 leaves 10 and 11; the last card's second slot is deducted from
    // segment 3, which leaves 1. Slots 10 to 13 are the one run of four, and it crosses a segment
    // border.
    LoadedSite site = siteWith(shelfWith("1112----2-----12"));
    AskRemoteShelvesAndApplications(site);
    QCOMPARE(site.glbShelves[1].iFreeSlots, 16 - 10);
    QCOMPARE(freeSegmentSlots(site.glbShelves[1]), QList<int>({0, 3, 2, 1}));
    QCOMPARE(site.glbShelves[1].iFreeAppPositions, 1);
    QCOMPARE(site.glbSuperloops[0].iFreeSlots, 6);
    QCOMPARE(site.glbSpareIpeSlots, 6);
    QCOMPARE(site.glbIpeAppsInstalled, 0);
}

void TestRemoteShelves::superloops()
{
    LoadedSite site = siteWith(shelfWith("11--11111111111-"));
    // The last segment moves to superloop 8, so slot 15 counts there, while slots 2 and 3 stay
    // with superloop 4.
    site.glbShelves[1].sSegSuperloop3 = u"008"_s;
    site.glbSuperloops +=
        {.iSuperloop = 8, .sShelfKind = u"STD"_s, .sModule0 = u"N/A"_s, .sModule1 = u"01"_s, .iSegments = 1};
    site.glbShelves.append(shelfWith("----------------"));
    // Its sixteen free slots must not show up in the totals: 2 + 1 = 3.
    site.glbShelves[2].bInCalculation = false;
    AskRemoteShelvesAndApplications(site);
    QCOMPARE(site.glbSuperloops[0].iFreeSlots, 2);
    QCOMPARE(site.glbSuperloops[1].iFreeSlots, 1);
    QCOMPARE(site.glbEquipableIpeModules, 1);
    QCOMPARE(site.glbSpareNonBlockingSlots, 1);
    QCOMPARE(site.glbSpareIpeSlots, 3);
}

// A shelf on the wall has ten slots, so three cards leave 7; on the floor it has sixteen and
// leaves 13. A card in slot 15 can't be on a wall, so that row isn't asked.
void TestRemoteShelves::remoteShelf_data()
{
    QTest::addColumn<tShelf>("shelf");
    QTest::addColumn<int>("answer"); // 0: not asked
    QTest::addColumn<int>("freeSlots");
    QTest::newRow("on the wall") << shelfWith("111-------------", u"CARR"_s) << int(Answer::Yes) << 7;
    QTest::newRow("on the floor") << shelfWith("111-------------", u"CARR"_s) << int(Answer::No) << 13;
    QTest::newRow("too large for the wall") << shelfWith("111------------1", u"CARR"_s) << 0 << 12;
}

void TestRemoteShelves::remoteShelf()
{
    QFETCH(tShelf, shelf);
    QFETCH(int, answer);
    if (answer != 0)
        m_answers->expect(
            u"Is remote shelf #1 on superloop 004, indicated by text 'ANNEX', a single"_s, Answer(answer));
    LoadedSite site = siteWith(shelf);
    site.glbShelves[1].sShelfKind = u"STD"_s; // the superloop knows better
    AskRemoteShelvesAndApplications(site);

    const tShelf &settled = site.glbShelves[1];
    const bool onWall = answer == int(Answer::Yes);
    QTEST(settled.iFreeSlots, "freeSlots");
    QCOMPARE(settled.sShelfKind, u"CARR"_s);
    QCOMPARE(settled.sMounting, onWall ? u"W"_s : QString());
    // Slot 10 is the first one beyond the ten that a wall shelf has.
    QCOMPARE(settled.aSlots[10].sCard, onWall ? u"NOSLOT"_s : u"UNEQUIPPED"_s);
    // The question and its reply are logged as two entries.
    QCOMPARE(site.glbQuestionLog.size(), answer == 0 ? 0 : 2);
    if (answer != 0)
        QCOMPARE(site.glbQuestionLog[1], onWall ? u"=> YES"_s : u"=> NO"_s);
}

void TestRemoteShelves::xctCards_data()
{
    QTest::addColumn<int>("cards"); // without the one that a spare CONF and a spare TDS loop make
    QTest::addColumn<bool>("shortage");
    QTest::newRow("enough") << 15 << false;
    QTest::newRow("too few") << 14 << true;
}

void TestRemoteShelves::xctCards()
{
    QFETCH(int, cards);
    QFETCH(bool, shortage);
    if (shortage)
        m_answers->expect(u"does not meet \rrecommended guidelines"_s);
    LoadedSite site;
    site.glbXctCount = cards;
    // Three CONF loops and one TDS loop make a single pair and so one more card. The two CONF
    // loops left over remain as spare network loops.
    site.glbSpareConfCount = 3;
    site.glbSpareTdsCount = 1;
    // For 250 loops 16 cards are enough and 15 are not, so the rows with 14 and 15 lie on either
    // side of the limit.
    site.glbMaxLoops = 250;
    AskRemoteShelvesAndApplications(site);
    QCOMPARE(site.glbXctCount, cards + 1);
    QCOMPARE(site.glbSpareNetworkLoops, 2);
    QCOMPARE(site.glbXctShortage, shortage);
    QCOMPARE(site.glbErrors.size(), shortage ? 1 : 0);
}

void TestRemoteShelves::applications()
{
    const QString question = u"It has been identified that 2 MAX and 1 LINK/CCR applications exist on this system of "
                             "which 2 may be installed in working IPE shelves.Please enter the number"_s;
    // The question comes back until the reply fits: 3 is more than the 2 that have room, -1 is
    // negative, and "one" and "1.5" are no whole numbers.
    for (const QString &answer : {u"3"_s, u"-1"_s, u"one"_s, u"1.5"_s, u"1"_s})
        m_answers->expect(question, answer);
    // Slots 4 to 11 are free, room for two applications of four slots, although three were
    // detected.
    LoadedSite site = siteWith(shelfWith("1111--------1111"));
    site.glbMaxAppCount = 2;
    site.glbLinkCcrAppCount = 1;
    AskRemoteShelvesAndApplications(site);
    QCOMPARE(site.glbIpeAppsDetected, 3);
    QCOMPARE(site.glbIpeAppsInstalled, 1);
    // The one installed application takes four of the eight free slots.
    QCOMPARE(site.glbSpareIpeSlots, 8 - 4);
    // The four refused replies leave no trace in the log.
    QCOMPARE(site.glbQuestionLog,
        QStringList({u"Number of IPE Applications (MAX and/or LINKCCR) installed ?"_s, u"=> 1 of 3"_s}));
}

QTEST_GUILESS_MAIN(TestRemoteShelves)
#include "testremoteshelves.moc"
