/*
 * Checks what is entered into the slot table of a small system around the plain card reading: IP
 * expansion cabinets, free slots, the chassis system, applications that need several slots, and
 * the mail processor. A test builds its own site, mostly with smallSite(), changes the few fields
 * that matter, calls one function and looks at the slots, errors or question log. Only the card
 * codes are shared, and no test changes them, so the order of the tests does not matter. Prints
 * come either as sections of a marked log or as a raw capture.
 */
#include "app/common/state/codes.h"
#include "app/common/state/licences.h"
#include "app/common/state/slottexts.h"
#include "app/logread/cards/cabinetapplications.h"
#include "app/logread/cards/cabinettable.h"
#include "app/logread/cards/ipcabinets.h"
#include "app/logread/cards/slotmarks.h"
#include "tests/support/answers.h"
#include "tests/support/facts.h"
#include "tests/support/failureof.h"
#include "tests/support/markedlog.h"

#include <QTest>

using namespace Qt::StringLiterals;

class TestCabinetSlots : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void ipCabinets_data();
    void ipCabinets();
    void survivability_data();
    void survivability();
    void wrongIpCabinets_data();
    void wrongIpCabinets();
    void ipCabinetsOfCapture();
    void freeSlots();
    void chassis_data();
    void chassis();
    void chassisFailures();
    void applicationPlaces_data();
    void applicationPlaces();
    void applicationCounts();
    void mailProcessor_data();
    void mailProcessor();

private:
    LoadedSite smallSite(int model) const;

    PartCodes m_codes = shippedPartCodes();
};

// Builds a site whose expansion cabinets are not open yet. With the older family the slots of the
// main cabinet are IPE, and slots from 11 on are NOCAB until a reader opens their cabinet.
LoadedSite TestCabinetSlots::smallSite(int model) const
{
    LoadedSite site;
    site.glbSysSize = Small;
    site.glbSysModel = model;
    // survivability() writes into an entry of this list, so the list must be filled before.
    site.glbISMs = makeLicences(m_codes);
    InitCabinetTable(model, 0, false, site.glbCabinets, site.glbCabinetSlots);
    return site;
}

void TestCabinetSlots::ipCabinets_data()
{
    QTest::addColumn<int>("model");
    QTest::addColumn<QString>("fifthSlot");
    // Slot 25 is the fifth slot of cabinet 2. In the later family that position does not exist,
    // even in a cabinet that is present.
    QTest::newRow("older family") << int(Z1) << u"IPE"_s;
    QTest::newRow("later family") << int(QN) << u"NOSLOT"_s;
}

void TestCabinetSlots::ipCabinets()
{
    QFETCH(int, model);
    LoadedSite site = smallSite(model);
    // Cabinet 1 is named but does not respond, so it counts as absent. The second heading mixes
    // upper and lower case and has no space before its number, and must be recognized all the
    // same.
    const MarkedLog log({{"ISS", "REQ ISS\nIP EXP CAB 1\n  NOT RESPONDING\nIP exp cab2\n  LINK STATE UP DELAY 2"}});
    ReadIpCabinets(log.path(), site);
    QVERIFY(!site.glbCabinets[1].lgPresent);
    QVERIFY(site.glbCabinets[2].lgPresent);
    QCOMPARE(site.glbCabinetSlots[11].sSlotKind, u"NOCAB"_s);
    // Cabinet 2 starts at slot 21, as 2 * 10 + 1.
    QCOMPARE(site.glbCabinetSlots[21].sSlotKind, u"IPE"_s);
    QTEST(site.glbCabinetSlots[25].sSlotKind, "fifthSlot");
    QVERIFY(site.glbCabinetSlots[29].bExpansionSlot);
    // The last slot of a cabinet is not an expansion slot, so the marks end at 29.
    QVERIFY(!site.glbCabinetSlots[30].bExpansionSlot);
    QCOMPARE(site.glbErrors, QStringList());
}

void TestCabinetSlots::survivability_data()
{
    QTest::addColumn<QByteArray>("cabinets");
    QTest::addColumn<QString>("used");
    QTest::addColumn<QString>("warning"); // its begin

    // The line with the delay is enough to count the cabinet as present.
    const QByteArray one = "IP EXP CAB 1\n  DELAY 2\n";
    // The count is read in spite of the spaces around it: one licence used and one cabinet found,
    // hence no warning.
    QTest::newRow("enough") << one << u" 1 "_s << QString();
    QTest::newRow("one missing") << one << u"2"_s
                                 << u"WARNING: Zarvello has detected only 1 IP cabinet(s) in communication"_s;
    QTest::newRow("none") << QByteArray() << u"1"_s
                          << u"WARNING: Zarvello has detected no IP cabinet in communication"_s;
    // A text that is no number switches the comparison off, even when no cabinet was found.
    QTest::newRow("not licensed") << QByteArray() << u"N/A"_s << QString();
}

void TestCabinetSlots::survivability()
{
    QFETCH(QByteArray, cabinets);
    QFETCH(QString, used);
    QFETCH(QString, warning);
    LoadedSite site = smallSite(Z1);
    site.glbISMs[Licence::Survivability]->sUsed = used;
    const MarkedLog log({{"ISS", "REQ ISS\n" + cabinets}});
    ReadIpCabinets(log.path(), site);
    // Needed beside the next check, because every text starts with an empty one: an unexpected
    // warning would pass there.
    QCOMPARE(site.glbErrors.isEmpty(), warning.isEmpty());
    QVERIFY2(site.glbErrors.value(0).startsWith(warning), qPrintable(site.glbErrors.value(0)));
}

void TestCabinetSlots::wrongIpCabinets_data()
{
    QTest::addColumn<QByteArray>("lines");
    QTest::addColumn<QString>("cause");
    // The table has room for four expansion cabinets, slots 11 to 50.
    QTest::newRow("fifth cabinet") << QByteArray("IP EXP CAB 5\n DELAY 2") << u"IP cabinet number incorrect"_s;
    QTest::newRow("no number") << QByteArray("IP EXP CAB\n DELAY 2")
                               << u"IP Cabinet number can not be read from the ISS command"_s;
}

void TestCabinetSlots::wrongIpCabinets()
{
    QFETCH(QByteArray, lines);
    QFETCH(QString, cause);
    LoadedSite site = smallSite(Z1);
    const MarkedLog log({{"ISS", lines}});
    // A wrong heading ends the reading with a failure instead of being skipped; the cause stands
    // between the number and the fixed text.
    QCOMPARE(failureOf([&] { ReadIpCabinets(log.path(), site); }),
        QString(u"279 "_s + cause + u" - unable to identify IP Cabinets: Unable to identify IP Cabinets"_s));
}

void TestCabinetSlots::ipCabinetsOfCapture()
{
    QList<tCabinetSlot> slots = smallSite(QN).glbCabinetSlots;
    // The answer to REQ ISS ends at the next REQ. Cabinet 2 follows behind it and must stay
    // closed, though its link is up.
    const FixtureFile capture(
        ">LD 22\r\nREQ ISS\r\nVERSION 1411\r\nIP EXP CAB 1\r\nLINK STATE UP DELAY 2\r\nREQ PRT\r\n"
        "IP EXP CAB 2\r\nLINK STATE UP DELAY 2\r\n>");
    ReadIpCabinetsLd22(capture.path(), slots);
    QCOMPARE(slots[15].sSlotKind, u"IPE"_s); // the switch is asked for all ten
    QVERIFY(slots[19].bExpansionSlot);
    QCOMPARE(slots[21].sSlotKind, u"NOCAB"_s);

    // Reads the file anew at each call, so that it can be rewritten between the checks below.
    const auto failure = [&] { return failureOf([&] { ReadIpCabinetsLd22(capture.path(), slots); }); };
    capture.write(">LD 22\r\nREQ PRT\r\n>");
    QCOMPARE(
        failure(), u"278 REQ ISS (LD 22) not found - unable to identify IP Cabinets: Unable to identify IP Cabinets"_s);
    // An empty file has a message of its own, under the same number as the missing request.
    capture.write("");
    QCOMPARE(failure(), u"278 Extracted file is empty: Unable to identify IP Cabinets"_s);
}

void TestCabinetSlots::freeSlots()
{
    QList<tCabinetSlot> slots = smallSite(Z1).glbCabinetSlots;
    // An empty list leaves the table as it was.
    MarkFreeSlots({}, slots);
    QCOMPARE(slots[0].sSlotKind, u"IPE"_s);
    // "004" is read as slot 4. Slot 12 belongs to a cabinet that is not open and keeps its kind,
    // and 60 lies beyond the table and is passed over.
    MarkFreeSlots({u"004"_s, u"12"_s, u"60"_s}, slots);
    QCOMPARE(slots[4].sSlotKind, u"FREE"_s);
    QCOMPARE(slots[4].sCardName, u"UNEQUIPPED"_s);
    QCOMPARE(slots[12].sSlotKind, u"NOCAB"_s);
}

void TestCabinetSlots::chassis_data()
{
    QTest::addColumn<QByteArray>("answers");
    QTest::addColumn<QString>("unit"); // type and slot of an unconfigured one
    QTest::addColumn<bool>("isChassis");

    // An answer that names no known card, given alike by slots 4, 5 and 6. Such a triple is taken
    // for the 48-port card.
    const QByteArray same = "IDC 4\n=> DLC48\nIDC 5\n=> DLC48\nIDC 6\n=> DLC48";
    const QByteArray card48 = "IDC 4\n=> " + m_codes.DigitalLine48CardCode.toLatin1();
    QTest::newRow("48-port card") << card48 << u"2000 4"_s << true;
    // A unit of type 500 on slot 5 speaks against the 48-port card, which would take slots 4 to 6.
    // The row below shows the same for slot 6, whereas the type 2000 on slot 4 above does no harm.
    QTest::newRow("analogue units on it") << card48 << u"500 05"_s << false;
    QTest::newRow("in its last slot") << card48 << u"500 06"_s << false;
    QTest::newRow("three answers alike") << same << u"500 7"_s << true;
    // The added letter changes just the answer of slot 6, which is enough to reject the triple.
    QTest::newRow("an answer differs") << same + 'X' << u"500 7"_s << false;
    QTest::newRow("an answer missing") << QByteArray("IDC 4\n=> DLC48\nIDC 5\n=> DLC48") << u"500 7"_s << false;
    // Equal error codes are no equal cards.
    QTest::newRow("out of order") << QByteArray("IDC 4\nNPR506\nIDC 5\nNPR506\nIDC 6\nNPR506") << u"500 7"_s << false;
    // Here the answers hold the code of another card, so being alike proves nothing.
    QTest::newRow("three cards alike") << QByteArray("IDC 4\n=> XDLC QBDL01AA\nIDC 5\n=> XDLC QBDL01AA\n"
                                                     "IDC 6\n=> XDLC QBDL01AA")
                                       << u"500 7"_s << false;
}

void TestCabinetSlots::chassis()
{
    QFETCH(QByteArray, answers);
    QFETCH(QString, unit);
    LoadedSite site = smallSite(Z1);
    const MarkedLog log({{"IDC2", answers}});
    // Splits the unit at its space: "500 05" becomes type "500" and slot "05".
    ReadChassisIpeCards(log.path(), m_codes, {{unit.section(u' ', 0, 0), unit.section(u' ', 1)}}, site);
    QTEST(site.glbChassisSystem, "isChassis");
}

void TestCabinetSlots::chassisFailures()
{
    LoadedSite site = smallSite(Z1);
    const MarkedLog log({});
    const auto failure = [&] { return failureOf([&] { ReadChassisIpeCards(log.path(), m_codes, {}, site); }); };
    QCOMPARE(failure(), u"247 ***LOGEXTRACT##IDC2*** not found - unable to identify IPE Cards"_s);
    site.glbChassisSystem = true; // settled, so the file is not read
    QCOMPARE(failure(), QString());
}

void TestCabinetSlots::applicationPlaces_data()
{
    QTest::addColumn<QList<int>>("freeSlots");
    QTest::addColumn<int>("wideCard"); // it takes two slots
    QTest::addColumn<bool>("hasPlace");

    QTest::newRow("end of the main cabinet") << QList<int>{8, 9, 10} << 0 << true;
    // Four free slots in a row, but only two on each side of the border between slots 10 and 11.
    // An application needs three in one run.
    QTest::newRow("into the next cabinet") << QList<int>{9, 10, 11, 12} << 0 << false;
    QTest::newRow("from the second cabinet on") << QList<int>{19, 20, 21} << 0 << true;
    // The card in slot 3 is two slots wide and takes slot 4, which leaves only 5 and 6.
    QTest::newRow("behind a wide card") << QList<int>{4, 5, 6} << 3 << false;
}

void TestCabinetSlots::applicationPlaces()
{
    QFETCH(QList<int>, freeSlots);
    QFETCH(int, wideCard);
    QFETCH(bool, hasPlace);
    LoadedSite site;
    site.glbCabinetSlots.resize(51);
    for (const int slot : freeSlots) {
        site.glbCabinetSlots[slot].sSlotKind = SlotText::Free;
        site.glbCabinetSlots[slot].iNotFree = 0;
    }
    // Without a wide card the value is 0 and this changes slot 0, which is next to none of the
    // free slots used here.
    site.glbCabinetSlots[wideCard].iNotFree = 2;
    site.glbMaxAppCount = 1;
    Answers answers;
    // The question is expected only where a place exists.
    if (hasPlace)
        answers.expect(u"1 MAX application(s) exist(s) on this system, which may be installed"_s, u"1"_s);
    AskCabinetIpeApplications(site);
    // An installed application uses three slots and a wide card one. The rows give 3 - 3 = 0, 4, 3
    // - 3 = 0 and 3 - 1 = 2.
    QCOMPARE(site.glbSpareIpeSlots, int(freeSlots.size()) - (hasPlace ? 3 : 0) - (wideCard > 0));
}

void TestCabinetSlots::applicationCounts()
{
    LoadedSite site = smallSite(Z1);
    // Leaves two runs of free slots, 1 to 3 and 7 to 10, around the taken slots 4 to 6.
    for (const int slot : {1, 2, 3, 7, 8, 9, 10})
        site.glbCabinetSlots[slot].sSlotKind = SlotText::Free;
    for (const int slot : {4, 5, 6})
        site.glbCabinetSlots[slot].iNotFree = 1;
    site.glbCabinetSlots[4].sSlotKind = u"DMAIL"_s;
    site.glbChassisSystem = true;
    site.glbMaxAppCount = 1;
    site.glbLinkCcrAppCount = 1;

    Answers answers;
    // Two applications are wanted, but the question offers a place for only one of them in the
    // working cabinets.
    answers.expect(u"1 MAX and 1 LINK/CCR application exist on this system, of which 1 may be installed in working "
                   "cabinets.Please confirm"_s,
        u"1"_s);
    AskCabinetIpeApplications(site);
    // Of the seven slots set free, slot 10 loses its kind on this chassis system, and the count
    // expected next is 6.
    QCOMPARE(site.glbCabinetSlots[10].sSlotKind, u"NOCAB"_s);
    QCOMPARE(site.glbFreeCeMuxSlots, 6);
    QCOMPARE(site.glbSpareIpeSlots, 0);
    // The log holds a shorter question than the dialog, and its answer gives the installed number
    // out of 1 + 1 applications.
    QCOMPARE(site.glbQuestionLog,
        QStringList({u"Number of IPE Applications (MAX and/or LINKCCR) installed ?"_s, u"=> 1 of 2"_s}));
}

void TestCabinetSlots::mailProcessor_data()
{
    QTest::addColumn<int>("unusedUnits");
    QTest::addColumn<QString>("nextSlot");
    QTest::addColumn<QString>("answer");
    QTest::addColumn<QString>("mailName");
    QTest::addColumn<QString>("nextCard");
    // The limit lies between 9 and 10 unused units: with 10 nothing is asked and neither slot
    // changes.
    QTest::newRow("too many unused units") << 10 << u"FREE"_s << u""_s << u"Not Available"_s << u"Not Available"_s;
    // Slot 9 holds something else, so the mail can only be the one-slot processor, and no question
    // is needed.
    QTest::newRow("no room beside it") << 9 << u"TDS"_s << u""_s << u"DMAIL Enhanced Processor"_s << u"Not Available"_s;
    QTest::newRow("enhanced") << 9 << u"FREE"_s << u"YES"_s << u"DMAIL Enhanced Processor"_s << u"Not Available"_s;
    // The answer No means that the mail fills two slots, so slot 9 receives its code. UNEQUIPPED
    // counts as room just like FREE.
    QTest::newRow("two slots") << 9 << u"UNEQUIPPED"_s << u"NO"_s << u"Not Available"_s << u"DMAIL   "_s;
}

void TestCabinetSlots::mailProcessor()
{
    QFETCH(int, unusedUnits);
    QFETCH(QString, nextSlot);
    QFETCH(QString, answer);
    Answers answers;
    if (!answer.isEmpty())
        answers.expect(u"Is it an Enhanced Processor Mail ?"_s, answer == u"YES" ? Answer::Yes : Answer::No);

    QList<tCabinetSlot> cabinetSlots(51);
    cabinetSlots[10].sSlotKind = u"DMAIL"_s;
    cabinetSlots[9].sSlotKind = nextSlot;
    // Starts at 0, so that the 1 checked below can only come from the mail taking this slot.
    cabinetSlots[9].iNotFree = 0;
    QStringList questionLog;
    DetectMailProcessor(cabinetSlots, unusedUnits, questionLog);

    QTEST(cabinetSlots[10].sCardName, "mailName");
    QTEST(cabinetSlots[9].sCardCode, "nextCard");
    QCOMPARE(cabinetSlots[9].iNotFree, cabinetSlots[9].sSlotKind == u"DMAIL" ? 1 : 0);
    // Entry 0 is the question and entry 1 the answer. value() gives an empty text when nothing was
    // asked.
    QCOMPARE(questionLog.value(1), answer.isEmpty() ? QString() : u"=> "_s + answer);
}

QTEST_GUILESS_MAIN(TestCabinetSlots)
#include "testcabinetslots.moc"
