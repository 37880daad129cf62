/*
 * Feeds printed answers to the card reader of small systems and compares the slot table, warnings
 * and logged questions left behind. The tests share one m_site: init rebuilds its tables, free()
 * then opens single slots, and read() wraps a print into a marked log, runs ReadCabinetIpeCards
 * and turns the outcome into one line of text. Slots have to be freed before read(), since wide
 * cards are placed by the room behind them, and questions have to be announced in m_answers first.
 * Slots are numbered through all cabinets, so slot 12 is slot 2 of Cabinet #1.
 */
#include "app/common/referencedata.h"
#include "app/common/state/codes.h"
#include "app/common/state/slottexts.h"
#include "app/logread/cards/cabinetcards.h"
#include "app/logread/cards/cabinettable.h"
#include "app/logread/cards/ipecards.h"
#include "tests/support/answers.h"
#include "tests/support/facts.h"
#include "tests/support/failureof.h"
#include "tests/support/installeddata.h"
#include "tests/support/markedlog.h"

#include <optional>
#include <QTest>
#include <vector>

using namespace Qt::StringLiterals;

/// IPE cards of small systems.
class TestCabinetCards : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void initTestCase();
    void init();
    void cleanup() { m_answers.reset(); }
    void card_data();
    void card();
    void unlistedCards();
    void emptySlots_data();
    void emptySlots();
    void vocalane();
    void codesToSettle();
    void wideCards_data();
    void wideCards();
    void emptySlotsBehindWideCard();
    void tripleCard();

private:
    QString read(const QByteArray &print);
    void free(const QList<int> &slots);

    InstalledData m_data;
    PartCodes m_codes = shippedPartCodes();
    // Lives through the whole test run. init resets only the fields it names; size, release and
    // devices keep the values of initTestCase, so a test that changes one of them must put it
    // back.
    LoadedSite m_site;
    // Optional so that init can build a new object and cleanup can destroy it. Questions expected
    // by one data row therefore do not reach the next.
    std::optional<Answers> m_answers;
};

void TestCabinetCards::initTestCase()
{
    m_site.glbSysSize = Small;
    // Under this release emptySlots expects questions about a Vocalane, under 23.00 it expects
    // none.
    m_site.glbRelease = u"25.40"_s;
    m_site.glbIoDevices = {{.sDevice = u"ELAN"_s}};
}

/// A main cabinet and an expansion cabinet, all slots taken.
void TestCabinetCards::init()
{
    InitCabinetTable(Z1, 0, false, m_site.glbCabinets, m_site.glbCabinetSlots);
    // The new table has only the main cabinet, slots 0 to 10. Without this call the slots 11 to 20
    // would belong to no cabinet and their answers could not be stored as cards.
    openCabinet(1, Z1, m_site.glbCabinetSlots);
    m_site.glbChassisSystem = false;
    m_site.glbMailAgents = 0;
    m_site.glbUnusedPortCards.clear();
    // read() appends this list to its result, so an old warning would show up in the next
    // comparison.
    m_site.glbErrors.clear();
    m_site.glbQuestionLog.clear();
    m_answers.emplace();
}

// Makes slots available as room behind a wide card. Call it after init, which builds the table
// anew, and before read().
void TestCabinetCards::free(const QList<int> &slots)
{
    for (const int slot : slots) {
        m_site.glbCabinetSlots[slot].sSlotKind = SlotText::Free;
        // Slot 7 gets 0, but slots 10 and 20 get 1 although they are free. The first row of
        // wideCards_data shows that slot 10 still counts as room in that state.
        m_site.glbCabinetSlots[slot].iNotFree = slot % 10 == 0 ? 1 : 0; // a serial link is noted in the last slot
    }
}

/// The identified slots, "4 VOCALANE 2" with the width of the card, or the failure; then the errors.
QString TestCabinetCards::read(const QByteArray &print)
{
    // The second section names another card for slot 1. It must not appear in any result, which
    // shows that reading ends with the section IDC2.
    const MarkedLog log({{"IDC2", "LD 32\n" + print}, {"IDC3", "IDC 1\n=> QBAL01AA 000001"}});
    // The failure goes first and is an empty text when the reader succeeds; the empty entry is
    // removed before joining.
    QStringList found{failureOf([&] { ReadCabinetIpeCards(log.path(), m_data.paths, m_codes, m_site); })};
    // Slots still at "Not Available" were not identified and are left out, so a result lists just
    // the slots that the print has changed.
    for (int slot = 0; slot < m_site.glbCabinetSlots.size(); ++slot)
        if (const tCabinetSlot &card = m_site.glbCabinetSlots[slot]; card.sCardCode != u"Not Available")
            found.append(u"%1 %2 %3"_s.arg(slot).arg(card.sCardCode).arg(card.iNotFree));
    found += m_site.glbErrors;
    found.removeAll(QString());
    return found.join(u", "_s);
}

void TestCabinetCards::card_data()
{
    QTest::addColumn<QByteArray>("print");
    QTest::addColumn<QString>("result");
    // The kind in front of the code and the number behind it are both dropped.
    QTest::newRow("with its kind") << ".IDC 1\n=> XDLC QBDL01AA 000201"_ba << u"1 QBDL01AA 1"_s;
    // A text that holds no known code is cut to eight characters: "SOME CARD 1" becomes "SOME
    // CAR".
    QTest::newRow("unknown") << "IDC 1\n=> SOME CARD 1"_ba << u"1 SOME CAR 1"_s;
    // The first 12 characters, "1 NPR CODE 1", describe the slot. mid(12) in the rows below keeps
    // the warning alone, so that other slots can be put in front of it.
    const QString unknown = u"1 NPR CODE 1, WARNING: Out of order: slot 1 of the main Cabinet\r"
                            "    Missing from report and order: card - Check the quantities of its ports"_s;
    QTest::newRow("error code") << "IDC 1\nNPR0044"_ba << unknown;
    // The next IDC command follows at once, and slot 1 counts as out of order just as with an
    // error code.
    QTest::newRow("no answer") << "IDC 1\nIDC 2\n=> QBDL01AA 1"_ba << u"1 NPR CODE 1, 2 QBDL01AA 1"_s + unknown.mid(12);
    // Two silent slots share one warning. The replacement adds the second place to its first line,
    // with slot 12 written as slot 2 of Cabinet #1.
    QTest::newRow("two") << "IDC 1\nNOT RESPONDING\nIDC 12\nDSBL"_ba
                         << u"1 NPR CODE 1, 12 NPR CODE 1"_s
            + QString(unknown.mid(12)).replace(u"Cabinet\r"_s, u"Cabinet, slot 2 of Cabinet #1\r"_s);
    QTest::newRow("command without slot") << "IDC\n=> QBDL01AA 000201"_ba << QString();
    // The same printed code is stored as QBNA02AA in slot 9 but kept in slot 8. The table is
    // listed by slot, not in the order of the print.
    QTest::newRow("slot nine") << "IDC 9\n=> QBNA01AA 000201\nIDC 8\n=> QBNA01AA 000202"_ba
                               << u"8 QBNA01AA 1, 9 QBNA02AA 1"_s;
    // Slot 21 lies in the second expansion cabinet, which init does not open. The card is not
    // stored, and the warning names the whole cabinet instead of the slot.
    QTest::newRow("no cabinet")
        << "IDC 21\n=> QBDL01AA"_ba
        << u"WARNING: Out of order: Cabinet #2\r"
           "    Missing from report and order: all cards there - Check the quantities of their ports"_s;
    // The table ends at slot 50, so 51 is a failure and not a warning.
    QTest::newRow("no such slot") << "IDC 51\n=> QBDL01AA"_ba << u"247 Subscript out of range"_s;
    QTest::newRow("free slot") << "IDC 7\n=> QBDL01AA"_ba
                               << u"247 Configuration not recognized : IPE card slot #7 stored as non-IPE Card slot"_s;
}

void TestCabinetCards::card()
{
    QFETCH(QByteArray, print);
    // Only the last row asks for slot 7. The others are not touched by it being free.
    free({7});
    QTEST(read(print), "result");
}

/// Another version of a known card is nothing to warn of, and neither is a card that only lacks a description.
void TestCabinetCards::unlistedCards()
{
    DataPaths paths = m_data.paths;
    // The database is copied to a work file because the next statement but one inserts a row,
    // which must not end up in the installed data.
    paths.glbMainDbPath = workFile(u"tables.mdb"_s);
    writeWholeFile(paths.glbMainDbPath, readWholeFile(m_data.paths.glbMainDbPath));
    referenceDatabase(paths.glbMainDbPath).execute(u"INSERT INTO IPE_CARDS VALUES ('QBOLD1', 'OLD', 1, 'Old card')"_s);
    // These codes have no version letters. QBZZ01 also stands in a slot as QBZZ01AA and is
    // reported once; QBXX01 occurs only here and is reported as it is; QBWL01, the inserted QBOLD1
    // and the shortened "NPR CO" are not reported.
    for (const QString &code : {u"QBZZ01"_s, u"QBXX01"_s, u"QBWL01"_s, u"QBOLD1"_s, u"NPR CO"_s})
        m_site.glbUnusedPortCards.append(std::make_shared<clsLCunusedPorts>(clsLCunusedPorts{.QBCode = code}));
    // Run only to fill the slots; the returned text is not needed. QBYY01AA sits in two slots but
    // is named once, and QBDL01ZZ passes as another version of QBDL01AA.
    read("IDC 1\n=> XMLC QBZZ01AA 1\nIDC 2\n=> QBYY01AA\nIDC 3\n=> ZZBOARD1\nIDC 11\n=> QBYY01AA\nIDC 12\n=> QBDL01ZZ");
    warnOfUnlistedCards(paths, m_codes, m_site);
    QCOMPARE(m_site.glbErrors,
        QStringList(u"WARNING: The reference data does not fit this system - It lacks these cards: QBZZ01AA, QBYY01AA, "
                    "QBXX01\r    Their ports and slots may be counted wrong"_s));
}

void TestCabinetCards::emptySlots_data()
{
    QTest::addColumn<QString>("release");
    QTest::addColumn<int>("mailAgents");
    QTest::addColumn<QString>("result");
    // Codes are padded to eight characters, hence the wide gap before the 1. Mail agents turn the
    // empty answer of slot 10 into DMAIL, while slot 20, the last one of the expansion cabinet,
    // stays blank.
    QTest::newRow("mail") << u"23.00"_s << 8 << u"10 DMAIL    1, 15 BLANK    1, 20 BLANK    1"_s;
    QTest::newRow("no mail") << u"23.00"_s << 0 << u"10 BLANK    1, 15 BLANK    1, 20 BLANK    1"_s;
    QTest::newRow("mail, no Vocalane") << u"25.40"_s << 8 << u"10 DMAIL    1, 15 BLANK    1, 20 BLANK    1"_s;
}

void TestCabinetCards::emptySlots()
{
    QFETCH(QString, release);
    QFETCH(int, mailAgents);
    m_site.glbRelease = release;
    m_site.glbMailAgents = mailAgents;
    // Questions are expected for the last slots of both cabinets, 10 and 20, but not for slot 15,
    // which has a taken slot behind it.
    if (release == u"25.40") {
        m_answers->expect(u"in slot 10 of the main Cabinet ?"_s, Answer::No);
        m_answers->expect(u"in slot 10 of Cabinet #1 ?"_s, Answer::No);
    }
    // The answer of slot 15 ends in a space and still has to count as empty.
    QTEST(read("IDC 10\n=>\nIDC 15\n=> \nIDC 20\n=>"), "result");
    QCOMPARE(m_site.glbCabinetSlots[10].sSlotKind, mailAgents > 0 ? u"DMAIL"_s : u"IPE"_s);
    // init does not set the release, so the value of initTestCase is put back for the tests that
    // follow.
    m_site.glbRelease = u"25.40"_s;
}

/// The first Yes ends the questions.
void TestCabinetCards::vocalane()
{
    // Gives the empty answers of slots 4, 14 and 16 a free slot behind them, so that three places
    // could be asked about.
    free({5, 15, 17});
    const QString question = u"Is there a Vocalane configured on slots 4 and 5 of %1 ?"_s;
    const QString main = question.arg(u"the main Cabinet"_s);
    const QString expansion = question.arg(u"Cabinet #1"_s);
    m_answers->expect(main, Answer::No);
    m_answers->expect(expansion, Answer::Yes);
    // No leaves slot 4 blank. Yes makes slot 14 two slots wide and covers slot 15 with width 0.
    // Slot 16 then becomes blank without a question, although slot 17 is free.
    QCOMPARE(read("IDC 4\n=>\nIDC 14\n=>\nIDC 16\n=>"), u"4 BLANK    1, 14 VOCALANE 2, 15 ======== 0, 16 BLANK    1"_s);
    QCOMPARE(m_site.glbQuestionLog, (QStringList{main, u"=> NO"_s, expansion, u"=> YES"_s}));
    // The dialog shows an explanation below the question, whereas the log keeps the question line
    // alone.
    QCOMPARE(m_answers->shown[0].text,
        main
            + u"\r\rA 'No' response indicates that slot 4 is occupied by an unidentified pack and that slot 5 is "
              "unequipped.\rIn this case slot 5 will be included in the spare IPE slot count and can be allocated as "
              "'wired for' "_s);
}

/// A card that the switch reports wrongly, and one with two uses.
void TestCabinetCards::codesToSettle()
{
    // An expectation needs only a part of the text shown. This one is merely acknowledged, so it
    // has no answer and is logged as OK.
    m_answers->expect(u"an unrecognized card (QBMR99AA) in slot 10 of the main Cabinet."_s);
    m_answers->expect(u"Media Gateway card QBVX01 in slot 1 of Cabinet #1"_s, Answer::No);
    m_answers->expect(u"Media Gateway card QBVX01 in slot 2 of Cabinet #1"_s, Answer::Yes);
    // QBMR99AA is replaced by QBMG01AA. The answer decides about QBVX01AA: No turns it into
    // QBMG01AA, Yes keeps it.
    QCOMPARE(read("IDC 10\n=> QBMR99AA 1\nIDC 11\n=> QBVX01AA 2\nIDC 12\n=> QBVX01AA 3"),
        u"10 QBMG01AA 1, 11 QBMG01AA 1, 12 QBVX01AA 1"_s);
    QCOMPARE(m_site.glbQuestionLog,
        (QStringList{u"Media Gateway card, QBMG01AA, substituted for QBMR99AA in slot 10 of the main Cabinet."_s,
            u"=> OK"_s, u"Is Media Gateway card QBVX01 in slot 1 of Cabinet #1 a VOXAN CARD ?"_s, u"=> NO"_s,
            u"Is Media Gateway card QBVX01 in slot 2 of Cabinet #1 a VOXAN CARD ?"_s, u"=> YES"_s}));
}

void TestCabinetCards::wideCards_data()
{
    QTest::addColumn<QByteArray>("print");
    QTest::addColumn<QList<int>>("freeSlots");
    QTest::addColumn<QString>("result");
    const QList<int> none;
    QTest::newRow("room behind it") << "IDC 9\n=> QBWL01AA 1"_ba << QList{10} << u"9 QBWL01AA 2, 10 ======== 0"_s;
    QTest::newRow("both slots answer") << "IDC 1\n=> QBWL01AA 1\nIDC 2\n=> QBWL01AA 1"_ba << none
                                       << u"1 QBWL01AA 2, 2 ======== 0"_s;
    // The silent slot belongs to the wide card in front of it, so it is covered and gives no
    // warning.
    QTest::newRow("silent second slot") << "IDC 1\n=> QBWL01AA 1\nIDC 2\nNPR506"_ba << none
                                        << u"1 QBWL01AA 2, 2 ======== 0"_s;
    // The other way round nothing joins the two: slot 1 is warned of, and the card in slot 2 keeps
    // width 1.
    QTest::newRow("silent first slot")
        << "IDC 1\nNPR506\nIDC 2\n=> QBWL01AA 1"_ba << none
        << u"1 NPR CODE 1, 2 QBWL01AA 1, WARNING: Out of order: slot 1 of the main Cabinet\r"
           "    Missing from report and order: card - Check the quantities of its ports"_s;
    QTest::newRow("silent in front of a free slot")
        << "IDC 9\nNPR506"_ba << QList{10}
        << u"9 NPR CODE 1, WARNING: Out of order: slot 9 of the main Cabinet\r"
           "    Missing from report and order: card - Check the quantities of its ports. "
           "The free slot behind it may be taken, too"_s;
    // No slot of the cabinet lies behind slot 20, so the card keeps width 1 and no error is
    // raised.
    QTest::newRow("last slot") << "IDC 20\n=> QBWL01AA 1"_ba << none << u"20 QBWL01AA 1"_s;
    // Slot 15 is taken and has not answered with this card. The width of 2 stays, slot 15 is not
    // covered, and the error reports slot 14 as slot 4 of Cabinet #1.
    QTest::newRow("no room") << "IDC 14\n=> QBWL01AA 1"_ba << none
                             << u"14 QBWL01AA 2, ERROR: Unrecognized configuration: Dual Width card on slot 4 "
                                "of Cabinet #1 must be followed by 1 FREE slot"_s;
}

void TestCabinetCards::wideCards()
{
    QFETCH(QByteArray, print);
    QFETCH(QList<int>, freeSlots);
    free(freeSlots);
    QTEST(read(print), "result");
}

/// Those of a card of three slots may answer without a card, in cabinets as on shelves.
void TestCabinetCards::emptySlotsBehindWideCard()
{
    QStringList cards{u"QBXX03AA"_s, SlotText::Blank, SlotText::Blank, u"QBXX02AA"_s, SlotText::Blank};
    QList<int> widths{3, 1, 1, 2, 1};
    std::vector<SlotWidth> slots;
    // coverSlots changes cards and widths through these entries, so neither list may be resized
    // while they are in use.
    for (int slot = 0; slot < cards.size(); ++slot)
        slots.push_back({cards[slot], widths[slot], false});
    QStringList errors;
    coverSlots(
        slots, [](int slot) { return u"slot %1"_s.arg(slot); }, errors);
    QCOMPARE(cards.mid(0, 3), (QStringList{u"QBXX03AA"_s, SlotText::Covered, SlotText::Covered}));
    // The card of width 3 covers the two blanks behind it, whose widths drop to 0. The card of
    // width 2 in slot 3 does not accept the blank in slot 4: both widths stay and an error is
    // added.
    QCOMPARE(widths, (QList{3, 0, 0, 2, 1}));
    QCOMPARE(errors,
        QStringList{u"ERROR: Unrecognized configuration: Dual Width card on slot 3 must be followed by 1 FREE slot"_s});
}

/// The 48-port card in the slots 4 to 6.
void TestCabinetCards::tripleCard()
{
    // The capacity must add up to 48 whether the card is stored as three slots or as one wide
    // card.
    const auto ports = [this] {
        const auto &slots = m_site.glbCabinetSlots;
        return slots[4].iPortCapacity + slots[5].iPortCapacity + slots[6].iPortCapacity;
    };
    // Three taken slots keep width 1 each. The code is stored as QBDL48xx, without the version.
    QCOMPARE(read("IDC 4\n=> QBDL48AA 1\nIDC 5\n=>\nIDC 6\n=>"), u"4 QBDL48xx 1, 5 ======== 1, 6 ======== 1"_s);
    QCOMPARE(ports(), 48);

    // Starts the next case with a new table, no errors and no chassis system. Slots must be freed
    // after this call, not before.
    init();
    free({5, 6});
    // With slots 5 and 6 free the same card is stored with width 3, and the slots behind it get
    // width 0.
    QCOMPARE(read("IDC 4\n=> QBDL48AA 1"), u"4 QBDL48xx 3, 5 ======== 0, 6 ======== 0"_s);
    QCOMPARE(ports(), 48);

    init();
    m_site.glbChassisSystem = true;
    // On a chassis system three empty answers are enough to recognize the card.
    QCOMPARE(read("IDC 4\n=>\nIDC 5\n=>\nIDC 6\n=>"), u"4 QBDL48xx 1, 5 ======== 1, 6 ======== 1"_s);

    init();
    // Three equal cards of another type stay three cards.
    QCOMPARE(read("IDC 4\n=> QBDL01AA\nIDC 5\n=> QBDL01AA\nIDC 6\n=> QBDL01AA"),
        u"4 QBDL01AA 1, 5 QBDL01AA 1, 6 QBDL01AA 1"_s);

    init();
    QCOMPARE(read("IDC 4\n=> QBDL48AA 1\nIDC 5\nNPR506\nIDC 6\n=>"), u"4 QBDL48xx 1, 5 ======== 1, 6 ======== 1"_s);
    init();
    free({6});
    QCOMPARE(read("IDC 4\n=> QBDL48AA 1\nIDC 5\nNPR506"), u"4 QBDL48xx 3, 5 ======== 0, 6 ======== 0"_s);
    init();
    // Unlike a card of two slots, this one is recognized although its first slot is silent, as
    // slots 5 and 6 both name it.
    QCOMPARE(read("IDC 4\nNPR506\nIDC 5\n=> QBDL48AA 1\nIDC 6\n=> QBDL48AA 1"),
        u"4 QBDL48xx 1, 5 ======== 1, 6 ======== 1"_s);
    init();
    QVERIFY(read("IDC 4\nNPR506\nIDC 5\nNPR506\nIDC 6\nNPR506")
                .startsWith(u"4 NPR CODE 1, 5 NPR CODE 1, 6 NPR CODE 1, WARNING"));

    init();
    free({5});
    // Equal answers, including the number behind the code, mean one card that spans the free slot
    // 5. With the numbers 1 and 2 below, slot 6 is a card of its own and an error follows.
    QCOMPARE(read("IDC 4\n=> QBDL48AA 1\nIDC 6\n=> QBDL48AA 1"), u"4 QBDL48xx 3, 5 ======== 0, 6 ======== 0"_s);
    init();
    free({5});
    QVERIFY(read("IDC 4\n=> QBDL48AA 1\nIDC 6\n=> QBDL48AA 2").contains(u"6 QBDL48AA 1, ERROR: "));

    init();
    // Another card in slot 5 rules out the triple card. Slot 4 keeps the code as printed, and the
    // error names all three slots.
    QCOMPARE(read("IDC 4\n=> QBDL48AA 1\nIDC 5\n=> QBDL01AA 1"),
        u"4 QBDL48AA 1, 5 QBDL01AA 1, ERROR: Unrecognized configuration: Slot 4, 5 and 6 should report a 48 ports "
        "digital Line-Card"_s);
}

QTEST_GUILESS_MAIN(TestCabinetCards)
#include "testcabinetcards.moc"
