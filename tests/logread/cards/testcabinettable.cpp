/*
 * Checks how the slot table of a small system is laid out and then filled from cabinet status,
 * loops, devices and unused slots, and how lists of slots and devices are drawn from such data.
 * smallSite() gives each test a new table, and slotsOf() turns the slots of one kind into text for
 * comparison. Several facts can be read both from a marked log and from a raw capture; cabinets()
 * runs one print through both readers and expects them to agree. Failures are compared as text,
 * with the error number in front.
 */
#include "app/common/state/codes.h"
#include "app/common/state/slottexts.h"
#include "app/logread/cards/cabinettable.h"
#include "app/logread/cards/devicelists.h"
#include "app/logread/cards/unusedslots.h"
#include "tests/support/failureof.h"
#include "tests/support/markedlog.h"

#include <QTest>

using namespace Qt::StringLiterals;

/// Cabinets and slots of a small system, and what else a connected switch is asked by number.
class TestCabinetTable : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void layout_data();
    void layout();
    void cabinets_data();
    void cabinets();
    void unlistedCabinet();
    void loops_data();
    void loops();
    void devices_data();
    void devices();
    void unusedSlots();
    void unusedSlotsInAnyFile_data();
    void unusedSlotsInAnyFile();
    void msdlAndTmdi();
};

namespace {

// Only the main cabinet can be open here. With QN it is closed too, so that in the cabinet tests
// the slots found as IPE come from the print alone.
LoadedSite smallSite(int model = Z1)
{
    LoadedSite site;
    site.glbSysSize = Small;
    site.glbSysModel = model;
    InitCabinetTable(model, 0, false, site.glbCabinets, site.glbCabinetSlots);
    return site;
}

/// The slots of some kind: "1 2 12".
QString slotsOf(QLatin1StringView kind, const LoadedSite &site)
{
    QStringList numbers;
    for (int slot = 0; slot < site.glbCabinetSlots.size(); ++slot)
        if (site.glbCabinetSlots[slot].sSlotKind == kind)
            numbers.append(QString::number(slot));
    return numbers.join(u' ');
}

}

void TestCabinetTable::layout_data()
{
    QTest::addColumn<int>("model");
    QTest::addColumn<int>("gatewaySystem");
    QTest::addColumn<bool>("gatewayModules");
    QTest::addColumn<QString>("ipeSlots");
    QTest::addColumn<int>("expansionSlots");
    // Slot 10 is the last one and no expansion slot, which leaves 9.
    QTest::newRow("older family") << int(Z1) << 0 << false << u"0 1 2 3 4 5 6 7 8 9 10"_s << 9;
    // Without gateway modules or a gateway system this family has no usable slot in the main
    // cabinet.
    QTest::newRow("later family") << int(QN) << 0 << false << QString() << 0;
    // Slots 5 and 6 do not exist here, so 9 - 2 = 7 expansion slots remain. A gateway system, in
    // the row below, has the same effect as the modules.
    QTest::newRow("gateway modules") << int(QN) << 0 << true << u"0 1 2 3 4 7 8 9 10"_s << 7;
    QTest::newRow("gateway system") << int(QN) << 1 << false << u"0 1 2 3 4 7 8 9 10"_s << 7;
}

void TestCabinetTable::layout()
{
    QFETCH(int, model);
    QFETCH(int, gatewaySystem);
    QFETCH(bool, gatewayModules);
    LoadedSite site;
    InitCabinetTable(model, gatewaySystem, gatewayModules, site.glbCabinets, site.glbCabinetSlots);
    const auto &slots = site.glbCabinetSlots;
    QTEST(slotsOf(SlotText::Ipe, site), "ipeSlots");
    QTEST(int(std::ranges::count(slots, true, &tCabinetSlot::bExpansionSlot)), "expansionSlots");
    // The main cabinet is present exactly when its slots are usable.
    QCOMPARE(site.glbCabinets[0].lgPresent, slots[1].sSlotKind == SlotText::Ipe);
    // Slot 0 and ten slots for each of five cabinets.
    QCOMPARE(slots.size(), 51);
    // The stored number counts within the cabinet: slot 20 is number 10 of its cabinet, and slot
    // 21 starts the next one at 1.
    QCOMPARE((QStringList{slots[0].sSlotNumber, slots[20].sSlotNumber, slots[21].sSlotNumber}),
        (QStringList{u"0"_s, u"10"_s, u"1"_s}));
}

void TestCabinetTable::cabinets_data()
{
    QTest::addColumn<QByteArray>("print");
    QTest::addColumn<QString>("found"); // slots of the expansion cabinets, or the failure
    // The eight slots of cabinet 1 in the later family, in which 15 and 16 are missing.
    const QString first = u"11 12 13 14 17 18 19 20"_s;
    QTest::newRow("none") << "****"_ba << QString();
    // The disabled loop keeps cabinet 2 closed, and the stars end the list, so cabinet 3 behind
    // them is not read.
    QTest::newRow("one of two") << "CAB .L 1\n\nCARD 11 ENBL\nCAB .L 2\nLOOP DSBL\n****\n.L 3\nCARD 31"_ba << first;
    // Cabinet 1 appears under three states and still counts once. An error code under the heading
    // does not open cabinet 2.
    QTest::newRow("listed by state") << ".LIDL 1\nCARD 11 IDLE\n.LDIS 1\n.LBSY 1\nCARD 12 BUSY\n.LIDL 2\nNPR506"_ba
                                     << first;
    QTest::newRow("nothing behind it") << ".LIDL 1\n\n"_ba << QString();
    // The number is used only if the cabinet has cards. The two rows below name the same cabinet
    // without any, and there is no failure.
    QTest::newRow("fifth") << ".LIDL 5\nCARD 51 IDLE"_ba << u"Subscript out of range"_s;
    QTest::newRow("fifth, missing") << ".LIDL 5\nLOOP UNEQ"_ba << QString();
    QTest::newRow("fifth, silent") << ".LIDL 5\nNOT RESPONDING"_ba << QString();
    // A heading without a number fails only because a card follows it.
    QTest::newRow("no number") << ".LIDL\nCARD 51 IDLE"_ba << u"Type mismatch"_s;
}

/// Its cards have answered. Those of cabinet 2 have not.
void TestCabinetTable::unlistedCabinet()
{
    LoadedSite site = smallSite(QN);
    // The status print calls both loops disabled, but the card answers come first in weight: slot
    // 11 has named a card, slot 21 only an error code.
    ReadCabinetCount(MarkedLog({{"IDC2", ".IDC 11\n=> QBDL01AA\n.IDC 21\nNPR506"},
                                   {"CAB", ".LIDL 1\nLOOP DSBL\n.LIDL 2\nLOOP DSBL"}})
                         .path(),
        site);
    QCOMPARE(slotsOf(SlotText::Ipe, site), u"11 12 13 14 17 18 19 20"_s);
    // The one error belongs to cabinet 2; the cabinet opened by its cards gives none.
    QCOMPARE(site.glbErrors.size(), 1);
}

/// In a marked file as in the capture of a connected switch, which is asked for the two missing slots as well.
void TestCabinetTable::cabinets()
{
    QFETCH(QByteArray, print);
    QFETCH(QString, found);
    LoadedSite site = smallSite(QN);
    const QString failure = failureOf([&] {
        // The section behind CAB lists cabinet 4, which must not be found.
        ReadCabinetCount(MarkedLog({{"CAB", print}, {"END", ".L 4\nCARD 41"}}).path(), site);
    });
    // mid(4) drops the three digits of the error number and the space.
    QCOMPARE(failure.isEmpty() ? slotsOf(SlotText::Ipe, site) : failure.mid(4), found);

    LoadedSite capture = smallSite(QN);
    int count = 0;
    // The same print as a terminal capture, with its overlay line and carriage returns.
    const QByteArray lines = QByteArray(">LD 32\n" + print).replace('\n', "\r\n");
    QCOMPARE(failureOf([&] { CountCabinetsLd32(FixtureFile(lines).path(), capture.glbCabinetSlots, count); }).mid(4),
        failure.mid(4));
    // After a failure the counts have no agreed value, so the checks end here.
    if (!failure.isEmpty())
        return;
    // The main cabinet is included, so one expansion cabinet makes 2.
    QCOMPARE(site.glbCabinetCount, found.isEmpty() ? 1 : 2);
    QCOMPARE(site.glbCabinets[1].lgPresent, !found.isEmpty());
    // Each disabled loop in these prints gives one error; a loop that is not equipped gives none.
    QCOMPARE(site.glbErrors.size(), print.count("DSBL"));
    QCOMPARE(count, site.glbCabinetCount);
    // Ten slots against the eight of the marked file, because the positions 15 and 16 are listed
    // here, too.
    QCOMPARE(ListIpeCabinets(capture.glbCabinetSlots).size(), found.isEmpty() ? 0 : 10);
}

void TestCabinetTable::loops_data()
{
    QTest::addColumn<QString>("type");
    QTest::addColumn<QString>("number");
    QTest::addColumn<QString>("slot");
    QTest::newRow("trunk") << u"PRI"_s << u"008"_s << u"PRI in 8"_s;
    // An older loop type is stored under its present name.
    QTest::newRow("older name") << u"TRK"_s << u"008"_s << u"DTI in 8"_s;
    // A trunk on loop 0 takes slot 0, but a service loop 0, in the row below, leaves no mark.
    QTest::newRow("trunk 0") << u"PRI"_s << u"000"_s << u"PRI in 0"_s;
    QTest::newRow("service 0") << u"XCT"_s << u"000"_s << QString();
    QTest::newRow("service") << u"TDS"_s << u"007"_s << u"TDS in 7"_s;
    QTest::newRow("telephones") << u"TERM"_s << u"007"_s << QString();
    // Loop 11 lies in cabinet 1, which is not open. This gives a warning for the cabinet, not a
    // failure.
    QTest::newRow("silent cabinet")
        << u"PRI"_s << u"011"_s
        << u"WARNING: Out of order: Cabinet #1\r"
           "    Missing from report and order: all cards there - Check the quantities of their ports"_s;
    QTest::newRow("no slot") << u"PRI"_s << u"051"_s << u"245 Subscript out of range"_s;
}

void TestCabinetTable::loops()
{
    QFETCH(QString, type);
    QFETCH(QString, number);
    LoadedSite site = smallSite();
    site.glbLoops = {{.sLoopType = type, .sLoopNumber = number}};
    QString result = failureOf([&] { ReadCabinetLoops(site.glbLoops, site.glbCabinetSlots, site.glbErrors); });
    result += site.glbErrors.join(u", "_s);
    // The main cabinet is enough, since no other one is open in this table.
    for (int slot = 0; slot < 11; ++slot)
        if (site.glbCabinetSlots[slot].iNotFree != 0)
            result += u"%1 in %2"_s.arg(site.glbCabinetSlots[slot].sSlotKind).arg(slot);
    QTEST(result, "slot");
}

void TestCabinetTable::devices_data()
{
    QTest::addColumn<QString>("card");
    QTest::addColumn<QString>("result");
    // The device gives the slot its name, and the kind stays IPE.
    QTest::newRow("in a slot") << u"10"_s << u"10 IPE"_s;
    QTest::newRow("on the processor") << u"0"_s << QString();
    // This number stands for a device without a card and is skipped, unlike 51, which is taken as
    // a slot and fails.
    QTest::newRow("without card") << u"9999"_s << QString();
    QTest::newRow("no slot") << u"51"_s << u"246 Subscript out of range"_s;
}

void TestCabinetTable::devices()
{
    QFETCH(QString, card);
    LoadedSite site = smallSite();
    QString result = failureOf([&] { MarkSdiDchSlots({{.sCard = card}}, site.glbCabinetSlots); });
    for (int slot = 0; slot < site.glbCabinetSlots.size(); ++slot)
        if (site.glbCabinetSlots[slot].sCardName == u"SDI/DCH")
            result += u"%1 %2"_s.arg(slot).arg(site.glbCabinetSlots[slot].sSlotKind);
    QTEST(result, "result");
}

void TestCabinetTable::unusedSlots()
{
    // Slots 3 and 10 are accepted in spite of leading zeros and a trailing space. Slot 12 has no
    // open cabinet, 60 lies beyond the table, and the other lines are no slot numbers. The next
    // REQ ends the list, and the 004 of the following section is not read.
    const MarkedLog log({{"LUC", "REQ LUC\n003 \n 12\n010\n060\n-01\n9E9\nAB\nREQ LUVU"}, {"ATT", "004"}});
    LoadedSite site = smallSite();
    ReadUnusedCardSlots(log.path(), site.glbCabinetSlots);
    QCOMPARE(slotsOf(SlotText::Free, site), u"3 10"_s);
    QCOMPARE(site.glbCabinetSlots[3].sCardName, u"UNEQUIPPED"_s);
    QCOMPARE(failureOf([&] { ReadUnusedCardSlots(MarkedLog({}).path(), site.glbCabinetSlots); }),
        u"244 ***LOGEXTRACT##LUC*** not found - unable to identify unused card slots"_s);
}

void TestCabinetTable::unusedSlotsInAnyFile_data()
{
    QTest::addColumn<QByteArray>("capture");
    QTest::addColumn<int>("size");
    QTest::addColumn<QString>("result");
    // Three numbers make a place on a large system. The text behind them is cut off, the line with
    // two numbers and the one that starts with a word are skipped, and TYPE ends the list before
    // 008 0 01.
    const QByteArray large =
        ">LD 20\r\nREQ:  LUC\r\n004 0 03\r\n 004 1 07 X\r\n004 0\r\nNONE 004\r\nTYPE\r\n008 0 01\r\n"_ba;
    QTest::newRow("large") << large << int(Large) << u"004 0 03, 004 1 07"_s;
    // On a small system a single number is enough. It is kept as printed, with its zeros.
    QTest::newRow("small") << ">LD 20\r\nREQ LUC\r\n004\r\n014\r\nREQ\r\n015\r\n"_ba << int(Small) << u"004, 014"_s;
    QTest::newRow("none") << ">LD 20\r\nREQ LUC\r\nREQ\r\n"_ba << int(Small) << QString();
    QTest::newRow("empty file") << QByteArray() << int(Small) << u"252 "_s;
    QTest::newRow("no overlay") << "REQ LUC\r\n"_ba << int(Small)
                                << u"252 LD 20 not found - unable to identify unused card slots"_s;
    QTest::newRow("no request") << ">LD 20\r\nREQ PRT\r\n"_ba << int(Small)
                                << u"252 REQ LUC (LD 20) not found - unable to identify unused card slots"_s;
}

void TestCabinetTable::unusedSlotsInAnyFile()
{
    QFETCH(QByteArray, capture);
    QFETCH(int, size);
    // The old entry must be gone afterwards, even if the capture lists no slot; the row "none"
    // would show it otherwise.
    QStringList found{u"of the last switch"_s};
    const QString failure = failureOf([&] { ReadUnusedCardSlotsLd20(FixtureFile(capture).path(), size, found); });
    QTEST(failure.isEmpty() ? found.join(u", "_s) : failure, "result");
}

void TestCabinetTable::msdlAndTmdi()
{
    const QList<tIoDevice> devices = {
        {.sDevice = u"DCH"_s, .sCard = u"5"_s, .sType = u"MSDL"_s, .iDnum = 10},
        {.sDevice = u"BKUP DCH"_s, .sCard = u"5"_s, .sType = u"MSDL"_s, .iDnum = 10},
        {.sDevice = u"ELAN"_s, .sCard = u"6"_s, .sType = u"MSDL"_s, .iDnum = 11},
        {.sDevice = u"TTY"_s, .sCard = u"7"_s, .sType = u"TMDI"_s, .iDnum = 12},
        {.sDevice = u"AML"_s, .sType = u"MSDL"_s, .iDnum = 13},
    };
    // With 1 the cards are listed. Card 5 carries two channels and appears once, the ELAN device
    // on card 6 is left out, and AML has no card to list.
    QCOMPARE(ListMsdlDevices(1, devices), QStringList{u"5"_s});
    // With 2 the list holds iDnum instead, so AML is included as 13. The ELAN device is left out
    // again.
    QCOMPARE(ListMsdlDevices(2, devices), (QStringList{u"10"_s, u"13"_s}));
    QCOMPARE(ListTmdiDevices(4, devices), QStringList{u"7"_s});
}

QTEST_GUILESS_MAIN(TestCabinetTable)
#include "testcabinettable.moc"
