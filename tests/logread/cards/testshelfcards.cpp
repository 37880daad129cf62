#include "app/common/state/slottexts.h"
#include "app/logread/cards/shelfcards.h"
#include "tests/support/answers.h"
#include "tests/support/facts.h"
#include "tests/support/failureof.h"
#include "tests/support/installeddata.h"
#include "tests/support/markedlog.h"

#include <optional>
#include <QTest>

using namespace Qt::StringLiterals;

/// Cards in the IPE modules of a large Dravona.
class TestShelfCards : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void init();
    void cleanup() { m_answers.reset(); }
    void cards_data();
    void cards();
    void vocalane_data();
    void vocalane();
    void codesToSettle();
    void missingControllers();
    void withoutModules();
    void unlistedModules_data();
    void unlistedModules();
    void outOfOrder();

private:
    QString read(const QByteArray &print);

    InstalledData m_data;
    PartCodes m_codes = shippedPartCodes();
    LoadedSite m_site;
    std::optional<Answers> m_answers;
};

/// Modules 1 and 2; module 3 has no superloop.
void TestShelfCards::init()
{
    m_site = {};
    m_site.glbRelease = u"24.00"_s;
    m_site.glbShelves.resize(4);
    for (tShelf &shelf : m_site.glbShelves)
        shelf.aSlots.fill({.sCard = SlotText::Unequipped});
    m_site.glbShelves[1].bInCalculation = true;
    m_site.glbShelves[2].bInCalculation = true;
    m_answers.emplace();
}

/// The equipped slots, "1/4 QBDL01AA 1" with module, slot and width of the card, or the failure; then the errors
/// without the warnings.
QString TestShelfCards::read(const QByteArray &print)
{
    const MarkedLog log({{"IDCS", "LD 32\n" + print}, {"PERS", ".IDCS 1\nCARD 00 => QBDL01AA 000001"}});
    QStringList found{failureOf([&] { ReadShelfCards(log.path(), m_data.paths, m_codes, m_site); })};
    for (int shelf = 0; shelf < m_site.glbShelves.size(); ++shelf)
        for (int slot = 0; slot < 16; ++slot)
            if (const tShelfSlot &card = m_site.glbShelves[shelf].aSlots.at(slot); card.sCard != SlotText::Unequipped)
                found.append(u"%1/%2 %3 %4"_s.arg(shelf).arg(slot).arg(card.sCard).arg(card.iSlotState));
    found += m_site.glbErrors.filter(u"ERROR"_s);
    found.removeAll(QString());
    return found.join(u", "_s);
}

void TestShelfCards::cards_data()
{
    QTest::addColumn<QByteArray>("print");
    QTest::addColumn<QString>("result");
    QTest::newRow("two modules")
        << ".IDCS 01\nCARD 00 => XDLC QBDL01AA 1\nCARD 15 =>\n.IDCS 02\nCARD 03 => QBAL01AA 1"_ba
        << u"1/0 QBDL01AA 1, 1/15 BLANK 1, 2/3 QBAL01AA 1"_s;
    QTest::newRow("module left out") << ".IDCS 03\nCARD 00 => QBDL01AA 1\nIDCS 2\nCARD 00 => QBAL01AA 1"_ba
                                     << u"2/0 QBAL01AA 1"_s;
    QTest::newRow("wide card") << ".IDCS 01\nCARD 13 => QBWL01AA 1\nCARD 15 => QBWL01AA 1"_ba
                               << u"1/13 QBWL01AA 2, 1/14 ======== 0, 1/15 QBWL01AA 1"_s;
    QTest::newRow("no room") << ".IDCS 01\nCARD 13 => QBWL01AA 1\nCARD 14 => QBDL01AA 1"_ba
                             << u"1/13 QBWL01AA 2, 1/14 QBDL01AA 1, ERROR: Unrecognized configuration: Dual Width card "
                                "on slot 13 (Shelf # 1) must be followed by 1 FREE slot"_s;
    QTest::newRow("48-port cards")
        << ".IDCS 01\nCARD 04 => XDLC QBDL48AA 1\nCARD 08 => QBDL48AA 1\nCARD 09 =>\nCARD 14 => QBDL48AA 1"_ba
        << u"1/4 QBDL48AA 3, 1/5 ======== 0, 1/6 ======== 0, 1/8 QBDL48AA 3, 1/9 ======== 0, 1/10 ======== 0, "
           "1/14 QBDL48AA 2, 1/15 ======== 0"_s;
    QTest::newRow("no module in use") << ".IDCS\nNPR0011\n.****"_ba << QString();
    QTest::newRow("no such module") << ".IDCS 04"_ba << u"233 Subscript out of range"_s;
    QTest::newRow("no such slot") << ".IDCS 01\nCARD 16 => QBDL01AA 1"_ba << u"233 Subscript out of range"_s;
    QTest::newRow("cut short") << ".IDCS 01\nCARD"_ba << u"233 Type mismatch"_s;
}

void TestShelfCards::cards()
{
    QFETCH(QByteArray, print);
    QTEST(read(print), "result");
}

void TestShelfCards::vocalane_data()
{
    QTest::addColumn<QByteArray>("print");
    QTest::addColumn<QString>("question");
    QTest::addColumn<QString>("result");
    QTest::newRow("gap behind an empty slot")
        << "IDCS 1\nCARD 5 =>\nCARD 8 => QBDL01AA 1\nCARD 10 =>\nCARD 13 => QBDL01AA 1"_ba << u"in slot 5 and 6 of"_s
        << u"1/5 VOCALANE 2, 1/6 ======== 0, 1/8 QBDL01AA 1, 1/10 BLANK 1, 1/13 QBDL01AA 1"_s;
    QTest::newRow("last card") << "IDCS 1\nCARD 14 =>\n****"_ba << u"on slot 14 and 15 of"_s
                               << u"1/14 VOCALANE 2, 1/15 ======== 0"_s;
    QTest::newRow("no gap") << "IDCS 1\nCARD 5 =>\nCARD 6 => QBDL01AA 1\n****"_ba << QString()
                            << u"1/5 BLANK 1, 1/6 QBDL01AA 1"_s;
    QTest::newRow("last slot of a half") << "IDCS 1\nCARD 7 =>\nCARD 9 => QBDL01AA 1\n****"_ba << QString()
                                         << u"1/7 BLANK 1, 1/9 QBDL01AA 1"_s;
}

void TestShelfCards::vocalane()
{
    QFETCH(QByteArray, print);
    QFETCH(QString, question);
    m_site.glbIoDevices = {{.sDevice = u"ELAN"_s}};
    if (!question.isEmpty())
        m_answers->expect(question + u" Shelf #1?"_s, Answer::Yes);
    QTEST(read(print), "result");
}

void TestShelfCards::codesToSettle()
{
    // The empty slot of one module is none of the next.
    m_site.glbIoDevices = {{.sDevice = u"ELAN"_s}};
    m_answers->expect(u"on slot 3 and 4 of Shelf #1?"_s, Answer::No);
    m_answers->expect(u"an unrecognized card (QBMR99AA) in slot 8 of Shelf#2."_s);
    m_answers->expect(u"Media Gateway card QBVX01 in slot 9 of Shelf#2"_s, Answer::No);
    QCOMPARE(read("IDCS 1\nCARD 3 =>\nIDCS 2\nCARD 8 => QBMR99AA 1\nCARD 9 => QBVX01AA 1\nCARD 10 => QBDB96AA 1\n"
                  "CARD 11 => QBDB96BA 1\nCARD 12 => QBDL01AA 1"),
        u"1/3 BLANK 1, 2/8 QBMG01AA 1, 2/9 QBMG01AA 1, 2/10 QBDB96AA 1, 2/11 QBDB96BA 1, 2/12 QBDL01AA 1"_s);

    const auto &slots = m_site.glbShelves[2].aSlots;
    QCOMPARE((QStringList{slots[8].sCardName, slots[10].sCardName, slots[11].sCardName}),
        (QStringList{u"Media gateway card"_s, u"DSP board"_s, u"Not Available"_s}));
    QCOMPARE(slots[12].iPortCapacity, 16);
    QCOMPARE(slots[12].sUnusedPorts + slots[12].sUnconfiguredUnits + slots[8].sUnusedPorts, u"00"_s);
}

void TestShelfCards::missingControllers()
{
    QCOMPARE(failureOf([&] { ReadShelfCards(MarkedLog({}).path(), m_data.paths, m_codes, m_site); }),
        u"233 ***LOGEXTRACT##IDCS*** not found - unable to identify List of Card ID per controller"_s);
}

void TestShelfCards::withoutModules()
{
    m_site.glbShelves.clear();
    QCOMPARE(read(".IDCS \nNPR0002\n.****"), QString());
    QCOMPARE(read(".IDCS 0\nNPR0002\n.****"), QString());
}

void TestShelfCards::unlistedModules_data()
{
    QTest::addColumn<QByteArray>("print");
    QTest::addColumn<QString>("modules");
    QTest::newRow("all") << ".IDCS \nNPR0002\n.IDCS 0\nNPR0002\n.****"_ba << u"#1, #2"_s;
    QTest::newRow("one") << ".IDCS 01\nCARD 00 => QBDL01AA 1\n.****"_ba << u"#2"_s;
    QTest::newRow("none") << ".IDCS 01\n.IDCS 02\n.****"_ba << QString();
}

/// The extraction asks for the modules that it knows. Those in use that it missed must not pass for empty ones.
void TestShelfCards::unlistedModules()
{
    QFETCH(QString, modules);
    QFETCH(QByteArray, print);
    read(print);
    QCOMPARE(m_site.glbErrors.size(), modules.isEmpty() ? 0 : 1);
    QVERIFY(modules.isEmpty() || m_site.glbErrors.first().contains(u" IPE Module %1 - "_s.arg(modules)));
}

/// The slots of such a module are not free.
void TestShelfCards::outOfOrder()
{
    m_site.glbShelves[3].bInCalculation = true;
    m_site.glbSilentControllers = {0, 1, 3};
    QCOMPARE(read(".IDCS 01\nLOOP DSBL\n.IDCS 02\nXPEC 02 DSBL\nCARD 00 => QBDL01AA 1\nCARD 04 NPR327\n.IDCS 03"),
        u"2/0 QBDL01AA 1, 2/4 NPR CODE 1"_s);
    QVERIFY(!m_site.glbShelves[1].bInCalculation);
    QVERIFY(m_site.glbShelves[2].bInCalculation);
    QCOMPARE(m_site.glbErrors.size(), 3);
    QVERIFY(m_site.glbErrors[0].contains(u": IPE Module #1\r"_s));
    QVERIFY(m_site.glbErrors[1].contains(u": Controller of IPE Module #3\r"_s));
    QVERIFY(m_site.glbErrors[2].contains(u": slot 4 of Shelf#2\r"_s));

    // Without an answer the telephones tell that there are cards.
    m_site.glbSuperloops = {{.iSuperloop = 4, .sModule0 = u"02"_s, .sModule1 = u"03"_s}};
    m_site.glbTelephoneList = {{.sCardTn = u"004 1 07"_s}};
    read(".IDCS 02\n.IDCS 03\n.****");
    QVERIFY(m_site.glbShelves[2].bInCalculation);
    QVERIFY(!m_site.glbShelves[3].bInCalculation);

    m_site.glbShelves[3].bInCalculation = true;
    m_site.glbTelephoneList.append({.sCardTn = u"004 1 09"_s, .bPhantomSet = true});
    QVERIFY(read(".IDCS 03\nCARD 06 => QBDL01AA 1").endsWith(u"3/6 QBDL01AA 1, 3/7 NPR CODE 1"_s));
    QVERIFY(m_site.glbErrors.join(u'|').contains(u"slot 7 of Shelf#3"_s));
}

QTEST_GUILESS_MAIN(TestShelfCards)
#include "testshelfcards.moc"
