/*
 * Checks three readers that build on one another: one lists the cards with unequipped units, the
 * next turns that list and the IDC answers into glbUnusedPortCards, and the last counts voice
 * units against those cards. Each test makes the input of its reader by hand, so a fault in one
 * reader does not spread to the tests of the next. Small captures are written to files, read back,
 * and the outcome is flattened to short texts for comparison. Failures are compared as whole
 * messages, number included.
 */
#include "app/common/state/codes.h"
#include "app/logread/cards/unusedunits.h"
#include "tests/support/facts.h"
#include "tests/support/failureof.h"
#include "tests/support/installeddata.h"
#include "tests/support/markedlog.h"

#include <QTest>

using namespace Qt::StringLiterals;

/// Units of line cards that are not configured as telephones.
class TestUnusedUnits : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void cards_data();
    void cards();
    void identification();
    void secondAnswer();
    void units();
    void unitsInSlot10_data();
    void unitsInSlot10();
    void unreadableUnits_data();
    void unreadableUnits();

private:
    InstalledData m_data;
    PartCodes m_codes = shippedPartCodes();
};

void TestUnusedUnits::cards_data()
{
    // QTest checks the type of every value against its column, which is why the size is cast to
    // int and the texts are QString or QByteArray literals.
    QTest::addColumn<int>("size");
    QTest::addColumn<QByteArray>("capture");
    QTest::addColumn<QString>("result");
    // Two units of one card give one entry: 004 0 03 05 and 004 0 03 06 become "500: 004 0 03".
    // The same card appears again under 2000, because entries are kept per part, and the PHANTOM
    // unit on 008 0 01 adds nothing.
    QTest::newRow("large") << int(Large) << QByteArray(R"(REQ LUC
004 0 05
REQ LUVU
TYPE 500
TYPE 500 TN 004 0 03 05 UNEQ
TYPE 500 TN 004 0 03 06 UNEQ
TYPE 500 TN 008 0 01 00 PHANTOM
REQ LUVU
TYPE 2000
TYPE 2000 TN 004 0 01 01 UNEQ
TYPE 2000 TN 004 0 03 02 UNEQ
TYPE 2000 TN 004 0 07 02 UNEQ
REQ END
)") << u"500: 004 0 03, 2000: 004 0 03, 2000: 004 0 07"_s;
    // On a small system the card is a single number, so TN 07 05 gives card 07. The last line
    // breaks off inside its TN and is dropped without a failure.
    QTest::newRow("small, cut short") << int(Small)
                                      << "REQ LUU\n500\nTN\nTYPE 500 TN 07 05\nREQ LUU\nTN\n"
                                         "TYPE 2000 TN 08 01\nTYPE 2000 TN 0"_ba
                                      << u"500: 07, 2000: 08"_s;
    QTest::newRow("no request") << int(Small) << "REQ LUC\nTN\n500\n"_ba
                                << u"264 Error reading unused units: REQ LUU/LUVU not found"_s;
    QTest::newRow("no type") << int(Small) << "REQ LUU\nTN\n"_ba << u"264 "_s;
    // The two lists fail with different texts: an empty first list names LD 83, an empty list
    // after it names LD 20 and the part, here 2000.
    QTest::newRow("no first list") << int(Small) << "REQ LUU\n500\nREQ\n"_ba
                                   << u"264 LD 83 - Unable to identify any unconfigured units"_s;
    QTest::newRow("no second list") << int(Small) << "REQ LUU\n500\nTN\nREQ LUU\n2000\n"_ba
                                    << u"264 LD 20 LUVU 2000 - Unable to identify any unconfigured unit"_s;
}

void TestUnusedUnits::cards()
{
    QFETCH(int, size);
    QFETCH(QByteArray, capture);
    // The file gets CRLF line ends, so the reader has to cope with them although the rows are
    // written with plain line feeds.
    const FixtureFile file(capture.replace('\n', "\r\n"));
    QList<tUnconfiguredUnit> units;
    const QString failure = failureOf([&] { ReadUnconfiguredUnits(file.path(), size, units); });
    QStringList found;
    for (const tUnconfiguredUnit &unit : std::as_const(units))
        found.append(unit.sPart + u": "_s + unit.sCard);
    // One column serves both outcomes: an empty failure text means that the reader finished, and
    // then the joined list is compared instead.
    QTEST(failure.isEmpty() ? found.join(u", "_s) : failure, "result");
}

void TestUnusedUnits::identification()
{
    // Card 03 is answered on the line that repeats its number, 07 on a bare "=>" line, and 08 is
    // refused with an NPR message. The last question names no card, so its NPR0011 must not be
    // given to another one.
    const MarkedLog log({{"IDC1", R"(LD 32
.IDC 004 0 03
004 0 03 => MWLC QBWL01AA 000123
.IDC 004 0 07
=> SOMETHING
.IDC 004 0 08
NPR0044
.IDC
NPR0011)"}});
    LoadedSite site;
    // Card 08 stands before 07 here but after it in the log. The expected cards follow this list,
    // which shows that the list and not the log sets their order. Card 09 has no answer in the log
    // at all.
    const QList<tUnconfiguredUnit> units = {
        {u"500"_s, u"004 0 03"_s}, {u"500"_s, u"004 0 08"_s}, {u"2000"_s, u"004 0 07"_s}, {u"2000"_s, u"004 0 09"_s}};
    ReadNonIpeCards(log.path(), units, m_data.paths, m_codes, site);
    QStringList found;
    for (const auto &card : std::as_const(site.glbUnusedPortCards))
        found.append(u"%1 %2 %3 %4 %5"_s.arg(card->SlotNumber, card->LUVUSection, card->QBCode, card->CardType)
                         .arg(card->Capacity));
    // Codes are cut to six characters: QBWL01AA becomes QBWL01 and SOMETHING becomes SOMETH.
    // Without an answer the code stays empty, and the 2000 card 09 is taken as DIGITAL with 16
    // ports.
    QCOMPARE(found,
        (QStringList{u"004 0 03 500 QBWL01 DECT 32"_s, u"004 0 08 500 NPR CO OTHER 16"_s,
            u"004 0 07 2000 SOMETH OTHER 16"_s, u"004 0 09 2000  DIGITAL 16"_s}));

    // The NPR0044 refusal is what causes a warning; the unknown code of card 07 and the unanswered
    // card 09 cause none.
    QCOMPARE(site.glbErrors,
        QStringList{u"WARNING: Out of order: Card 004 0 08\r"
                    "    Not known: the kind and number of spare ports"_s});
    // With an empty list the first card in the log, 004 0 03, has no unit to belong to, and that
    // stops the reader.
    QCOMPARE(failureOf([&] { ReadNonIpeCards(log.path(), {}, m_data.paths, m_codes, site); }),
        u"215 Error in IDC1 section: 004 0 03 does not have unused 500 units"_s);
}

/// A card that refuses the first question may answer the one that goes to the IPE cards. If not, it keeps its ports.
void TestUnusedUnits::secondAnswer()
{
    // Both systems go through the same site. The second result has five cards and not nine, so the
    // reader must replace the cards of an earlier run.
    LoadedSite site;
    const auto cardsIn = [&](const MarkedLog &log, const QStringList &slots) {
        QList<tUnconfiguredUnit> units;
        for (const QString &slot : slots)
            units.append({u"500"_s, slot});
        ReadNonIpeCards(log.path(), units, m_data.paths, m_codes, site);
        QStringList found;
        for (const auto &card : std::as_const(site.glbUnusedPortCards))
            found.append(u"%1 %2"_s.arg(card->CardType).arg(card->Capacity));
        return found.join(u", "_s);
    };
    // IDC2 holds the second answers and writes its numbers without the leading zero, so "IDC 25"
    // has to match card 025. Card 036 gets an empty answer, 037 is refused again and 038 is not
    // asked again; these three stay OTHER with 16 ports.
    const MarkedLog small({{"IDC1", "IDC 025\nNPR506\nIDC 036\nNPR506\nIDC 037\nNPR506\nIDC 038\nNPR506"},
        {"IDC2", "IDC 25\n=> QBWL01AA\nIDC 36\n=>\nIDC 37\nNPR506"}});
    QCOMPARE(cardsIn(small, {u"025"_s, u"036"_s, u"037"_s, u"038"_s}), u"DECT 32, OTHER 16, OTHER 16, OTHER 16");
    QCOMPARE(site.glbErrors, QStringList());

    // In the list of module 2, the third card is missing.
    const QByteArray silent = "IDC 004 1 05\nNPR506\nIDC 004 1 06\nNPR506\nIDC 004 1 07\nNPR506\n"
                              "IDC 008 0 07\nNPR506\nIDC 076 3 07\nNPR506";
    // IDCS answers go by module and card, so SUP has to translate the place: shelf 1 of superloop
    // 004 is module 02, and card 05 there is found. The code of card 07 in module 01 must not
    // reach 004 1 07. Module 03 has no IDCS list and superloop 076 is not in SUP.
    const MarkedLog large(
        {{"IDC1", silent}, {"IDCS", ".IDCS 01\nCARD 07 => QBWL01AA\n.IDCS 02\nCARD 05 => QBWL01AA\nCARD 06 =>"},
            {"SUP", " 004  RIGHT  01  0 1   02  0 1\n 008  RIGHT  03  0 3   -   - -"}});
    site.glbSysSize = Large;
    site.glbSysModel = Z1;
    QCOMPARE(cardsIn(large, {u"004 1 05"_s, u"004 1 06"_s, u"004 1 07"_s, u"008 0 07"_s, u"076 3 07"_s}),
        u"DECT 32, OTHER 16, OTHER 16, OTHER 16, OTHER 16");
    // Unlike NPR0044, a refusal with NPR506 leaves no warning, even where no second answer helps.
    QCOMPARE(site.glbErrors, QStringList());
}

namespace {

// The section starts as 500 for each card, so a test can see when the reader changes it to 2000.
std::shared_ptr<clsLCunusedPorts> cardIn(const QString &slot, const QString &type)
{
    auto card = std::make_shared<clsLCunusedPorts>();
    card->SlotNumber = slot;
    card->CardType = type;
    card->LUVUSection = u"500"_s;
    return card;
}

}

/// A load counts them twice.
void TestUnusedUnits::units()
{
    // Just one of units 15 and 16 counts on the analog card, the VIRTUAL unit does not count on
    // the DECT card, and 004 0 09 belongs to no known card. The DIGITAL card accounts for both
    // units in the 2000 total; the MGATE unit leaves it at 2 but moves its card to section 2000.
    const MarkedLog log({{"LUVU500", R"(TYPE 500
TN
TYPE 500 TN 004 0 03 15 UNEQ
TYPE 500 TN 004 0 03 16 UNEQ
TYPE 500 TN 004 0 04 01 UNEQ
TYPE 500 TN 004 0 04 02 VIRTUAL
TYPE 500 TN 004 0 09 01 UNEQ)"},
        {"LUVU2000", R"(TYPE 2000
TN
TYPE 2000 TN 004 0 05 01 UNEQ
TYPE 2000 TN 004 0 05 02 UNEQ
TYPE 2000 TN 004 0 06 02 UNEQ)"}});
    LoadedSite site;
    site.glbSysSize = Large;
    site.glbUnusedPortCards = {cardIn(u"004 0 03"_s, u"ANALOG"_s), cardIn(u"004 0 04"_s, u"DECT"_s),
        cardIn(u"004 0 05"_s, u"DIGITAL"_s), cardIn(u"004 0 06"_s, u"MGATE"_s)};
    // Both passes use the same site, so the reader must start its counts anew; if it added to
    // them, the second pass would find 2 instead of 1 for the 500 units.
    for (int pass = 0; pass < 2; ++pass) {
        ReadUnusedVoiceUnits(log.path(), site);
        QCOMPARE(site.glbUnconfigUnits500, 1);
        QCOMPARE(site.glbUnconfigWireless, 1);
        QCOMPARE(site.glbUnconfigUnits2000, 2);
        QCOMPARE(site.glbUnusedPortCards[2]->UnusedPorts, u"2"_s);
        QCOMPARE(site.glbUnusedPortCards[3]->LUVUSection, u"2000"_s);
    }
}

void TestUnusedUnits::unitsInSlot10_data()
{
    QTest::addColumn<int>("mailAgents");
    QTest::addColumn<QString>("cardType");
    QTest::addColumn<int>("units2000");
    // The same unit in slot 10 is left out of the total with 12 mail agents, but counts with 13 or
    // when the card is an MGATE.
    QTest::newRow("mail card") << 12 << u"OTHER"_s << 0;
    QTest::newRow("more agents") << 13 << u"OTHER"_s << 1;
    QTest::newRow("message gateway") << 12 << u"MGATE"_s << 1;
}

void TestUnusedUnits::unitsInSlot10()
{
    QFETCH(int, mailAgents);
    QFETCH(QString, cardType);
    const MarkedLog log({{"LUVU500", "TN"}, {"LUVU2000", "TN\nTYPE 2000 TN 010 0 00 07 UNEQ"}});
    LoadedSite site;
    site.glbSysSize = Small;
    site.glbMailAgents = mailAgents;
    // The card is known as 010 while the list prints 010 0 00 07, so on a small system the first
    // number alone has to match.
    site.glbUnusedPortCards = {cardIn(u"010"_s, cardType)};
    ReadUnusedVoiceUnits(log.path(), site);
    // This second counter takes the unit in every row; the exception for slot 10 touches
    // glbUnconfigUnits2000 alone.
    QCOMPARE(site.glbUnusedUnits2000Exp, 1);
    QTEST(site.glbUnconfigUnits2000, "units2000");
}

void TestUnusedUnits::unreadableUnits_data()
{
    QTest::addColumn<QByteArray>("print500");
    QTest::addColumn<QByteArray>("print2000");
    QTest::addColumn<QString>("failure");
    // Without its state the line has seven words where a complete one such as "TYPE 500 TN 004 0
    // 03 05 UNEQ" has eight.
    QTest::newRow("seven words") << "TN\nTYPE 500 TN 004 0 03 05"_ba
                                 << "TN"_ba << u"219 Problem reading the LD20 - LUVU 500 section"_s;
    // A 500 section with nothing but TN is accepted as an empty list, so the failure comes from
    // the 2000 section, which has no TN.
    QTest::newRow("no list") << "TN"_ba
                             << "TYPE 2000"_ba
                             << u"219 ***LOGEXTRACT##LUVU2000*** + 'TN' not found - unable to identify List of unused "
                                "Voice units"_s;
}

void TestUnusedUnits::unreadableUnits()
{
    QFETCH(QByteArray, print500);
    QFETCH(QByteArray, print2000);
    LoadedSite site;
    const MarkedLog log({{"LUVU500", print500}, {"LUVU2000", print2000}});
    QTEST(failureOf([&] { ReadUnusedVoiceUnits(log.path(), site); }), "failure");
}

// Runs without a GUI application. The moc file has to be included after it because the Q_OBJECT
// class is defined in this source file.
QTEST_GUILESS_MAIN(TestUnusedUnits)
#include "testunusedunits.moc"
