/*
 * Runs ReadLoopCardCodes and ReadSuperloopXpecCodes over small logs built from literal text and
 * compares what they leave in a LoadedSite. A test first lists the loops or superloops that the
 * site knows, because the readers match the numbers in the log's IDC commands against them.
 * Results come back as codes, descriptions, silent modules and warnings in the site, while a hard
 * failure is caught by failureOf and compared as numbered text, 306 for the loop cards and 307 for
 * the controllers. The data functions supply the answer text, and the test functions of the same
 * name wrap it in the surrounding log.
 */
#include "app/common/state/codes.h"
#include "app/logread/loops/loopcards.h"
#include "tests/support/facts.h"
#include "tests/support/failureof.h"
#include "tests/support/installeddata.h"
#include "tests/support/markedlog.h"

#include <QTest>

using namespace Qt::StringLiterals;

class TestLoopCards : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void cards_data();
    void cards();
    void superloopsOfOtherSystems();
    void xctCards();
    void controllers_data();
    void controllers();
    void missingPrint();

private:
    InstalledData m_data;
    PartCodes m_codes = shippedPartCodes();
};

// The columns "code" and "description" hold the values of superloop 4 and MISP loop 32 run
// together, so a row that addresses one loop also proves that the other stayed empty.
void TestLoopCards::cards_data()
{
    QTest::addColumn<QByteArray>("answer");
    QTest::addColumn<QString>("code");
    QTest::addColumn<QString>("description");
    QTest::addColumn<QString>("warning");
    QTest::addColumn<QString>("failure");

    const QString none;
    const QString noSuperloopCode = u"WARNING: Invalid Engineering code found for Superloop #4\r"
                                    "         Card code is set to SUPL in the reports"_s;
    QTest::newRow("superloop") << QByteArray("IDC 4\nXNET\n SANE\n  QBSL01AA 0001") << u"QBSL01AA"_s
                               << u"Superloop network card"_s << none << none;
    // The code starts behind "NT-", its dot becomes a blank and the second word is ignored. A code
    // without a known description still counts as read and brings no warning.
    QTest::newRow("code behind a word and signs in it")
        << QByteArray("IDC 4\nSANE\nNT-QBSL.1AA QBXX99AA") << u"QBSL 1AA"_s << none << none << none;
    // The heading alone settles this card: the expected code comes from the part codes, not from
    // the printed text.
    QTest::newRow("fixed code") << QByteArray("IDC 4\nXNPD VERS") << m_codes.XnpdCardCode
                                << u"Network and peripheral controller"_s << none << none;
    // XMI101 in front of the code makes the reader leave the card empty, although a readable code
    // follows, and it does so without a warning.
    QTest::newRow("not identified") << QByteArray("IDC 4\nXMI101\nSANE\n QBSL01AA 0001") << none << none << none
                                    << none;
    QTest::newRow("unreadable") << QByteArray("IDC 4\nSANE\n ****") << u"SUPL"_s << none << noSuperloopCode << none;
    // Cards that gave no usable answer share one warning, so the placeholder takes a list
    // separated by commas.
    const auto outOfOrder = [](const QString &cards) {
        return u"WARNING: Out of order: %1\r    Missing from report and order: card codes"_s.arg(cards);
    };
    QTest::newRow("out of order") << QByteArray("IDC 4\nNPR506") << u"SUPL"_s << none << outOfOrder(u"Superloop #4"_s)
                                  << none;
    // The code below XPEC belongs to a controller. It must not be taken for the superloop's own
    // card, which was refused before it.
    QTest::newRow("out of order in front of its controller")
        << QByteArray("IDC 4\nNPR506\nXPEC VERS\nSANE\n QBPC04AA 0001") << u"SUPL"_s << none
        << outOfOrder(u"Superloop #4"_s) << none;
    // SANE shows that the card did answer, so this counts as an invalid code and not as a card out
    // of order.
    QTest::newRow("no code in front of the controllers")
        << QByteArray("IDC 4\nSANE\nXPEC VERS") << u"SUPL"_s << none << noSuperloopCode << none;
    QTest::newRow("MISP") << QByteArray("IDC 32\n CARD ID: QBMI01AA 0001") << u"QBMI01AA"_s << u"MISP card"_s << none
                          << none;
    QTest::newRow("MISP unreadable") << QByteArray("IDC 32\n CARD ID: *") << u"MISP"_s << none
                                     << u"WARNING: Invalid Engineering code found for MISP Loop #32\r"
                                        "         Card code is set to 'MISP' in the reports"_s
                                     << none;
    // The bare IDC names no loop and is passed over; the search goes on to IDC 4.
    QTest::newRow("command without a loop")
        << QByteArray("IDC\nIDC 4\nSANE\n QBSL01AA") << u"QBSL01AA"_s << u"Superloop network card"_s << none << none;
    // A code of six characters instead of eight stops the reader with a failure, whereas the
    // unreadable stars above only bring a warning.
    QTest::newRow("cut short") << QByteArray("IDC 4\nSANE\n QBSL01") << none << none << none
                               << u"306 Unable to find Engineering Code for Loop#4"_s;
    // IDC 4 is followed directly by the next command. Having no answer is treated like a refusal,
    // so both loops get their type as code: SUPL and MISP make "SUPLMISP".
    QTest::newRow("no answer") << QByteArray("IDC 4\nIDC 32\nNPR522") << u"SUPLMISP"_s << none
                               << outOfOrder(u"Superloop #4, MISP Loop #32"_s) << none;
    QTest::newRow("unknown loop") << QByteArray("IDC 5\nSANE") << none << none << none
                                  << u"306 Loop#5 is not a valid loop"_s;
}

// The site writes its loop numbers with three digits, the log prints "IDC 4", so the rows pass
// only if numbers are matched by value. Codes and warnings are compared after a failure too.
void TestLoopCards::cards()
{
    QFETCH(QByteArray, answer);
    const MarkedLog log({{"IDCLOOP", "LD 32\n" + answer}});
    LoadedSite site;
    site.glbSysModel = Z1;
    site.glbSysSize = Large;
    site.glbLoops = {
        {.sLoopType = u"SUPL"_s, .sLoopNumber = u"004"_s}, {.sLoopType = u"MISP"_s, .sLoopNumber = u"032"_s}};
    QTEST(failureOf([&] { ReadLoopCardCodes(log.path(), m_data.paths, m_codes, site); }), "failure");
    QTEST(site.glbLoops[0].sCardCode + site.glbLoops[1].sCardCode, "code");
    QTEST(site.glbLoops[0].sCardDescription + site.glbLoops[1].sCardDescription, "description");
    QTEST(site.glbErrors.join(u'\n'), "warning");
}

/// There a superloop has no card, and another loop may have its number.
void TestLoopCards::superloopsOfOtherSystems()
{
    const MarkedLog log({{"IDCLOOP", "IDC 4\n CARD ID: QBMI01AA 0001\nIDC 8"}});
    LoadedSite site;
    site.glbSysModel = QN;
    site.glbSysSize = Large;
    // The superloop comes first in the list, so a search by number alone would give the MISP code
    // to the wrong entry.
    site.glbLoops = {{.sLoopType = u"SUPL"_s, .sLoopNumber = u"004"_s},
        {.sLoopType = u"MISP"_s, .sLoopNumber = u"004"_s}, {.sLoopType = u"SUPL"_s, .sLoopNumber = u"008"_s}};
    // IDC 8 matches nothing but a superloop and therefore fails. Loop 4 was handled before that,
    // which is why its code can still be checked below.
    QCOMPARE(failureOf([&] { ReadLoopCardCodes(log.path(), m_data.paths, m_codes, site); }),
        u"306 Loop#8 is not a valid loop"_s);
    QCOMPARE(site.glbLoops[1].sCardCode, u"QBMI01AA"_s);
}

// The log holds no IDC command, so the code must follow from the loop list. XCT 010 has TDS on its
// own number and CONF on the next, 011, and gets the combined card; XCT 020 has both on 020 and
// gets none.
void TestLoopCards::xctCards()
{
    const MarkedLog log({{"IDCLOOP", "LD 32"}});
    LoadedSite site;
    for (const char *loop : {"XCT 010", "TDS 010", "CONF 011", "XCT 020", "TDS 020", "CONF 020"}) {
        const QStringList words = QString::fromLatin1(loop).split(u' ');
        site.glbLoops.append({.sLoopType = words[0], .sLoopNumber = words[1]});
    }
    ReadLoopCardCodes(log.path(), m_data.paths, m_codes, site);
    QCOMPARE(site.glbLoops[0].sCardCode, m_codes.ConfTdsCardCode);
    for (int other = 1; other < site.glbLoops.size(); ++other)
        QCOMPARE(site.glbLoops[other].sCardCode, QString());
}

// "codes" joins three values with blanks: both controllers of superloop 4, then the one of
// superloop 8. A leading blank or two blanks in a row therefore mean an empty code.
void TestLoopCards::controllers_data()
{
    QTest::addColumn<QByteArray>("answer"); // superloop 8 has one module and follows superloop 4, which has two
    QTest::addColumn<QString>("codes");
    QTest::addColumn<QList<int>>("silent"); // modules
    QTest::addColumn<QString>("warning");
    QTest::addColumn<QString>("failure");

    const QString none;
    const QList<int> all;
    const QByteArray first = "XPEC VERS\n SANE\n QBPC04AA 0001\n";
    const QByteArray second = "FPEC VERS\n SANE\n QBPC02AA 0001\n";
    QTest::newRow("both") << first + second << u"QBPC04AA QBPC02AA QBPC04AA"_s << all << none << none;
    // An answer that can't be identified leaves both codes empty but doesn't make the modules
    // silent, unlike the refusals below.
    QTest::newRow("not identified") << QByteArray("XMI101\n") << u"  QBPC04AA"_s << all << none << none;
    QTest::newRow("first out of order") << "NPR327\nXNPD VERS\n" + second << u" QBPC02AA QBPC04AA"_s << QList{1} << none
                                        << none;
    // The refusal uses up the first controller's place, so the code that follows belongs to module
    // 2.
    QTest::newRow("first out of order, without its heading")
        << "NPR506\n" + first << u" QBPC04AA QBPC04AA"_s << QList{1} << none << none;
    // UNEQ and DSBL behind another word are no refusal here; compare the rows with DSBL alone and
    // with LOOP DSBL.
    QTest::newRow("other lines with such words")
        << "UNIT UNEQ\n" + first + "STATE DSBL\n" + second << u"QBPC04AA QBPC02AA QBPC04AA"_s << all << none << none;
    // Two headings in a row stand for one controller. Counting both would push the codes one place
    // on.
    QTest::newRow("heading repeated") << "XPEC VERS\n" + first + second << u"QBPC04AA QBPC02AA QBPC04AA"_s << all
                                      << none << none;
    QTest::newRow("first disabled") << "XPEC VERS\n DSBL\n" + second << u" QBPC02AA QBPC04AA"_s << QList{1} << none
                                    << none;
    QTest::newRow("second out of order") << first + "LOOP DSBL\n"
                                         << u"QBPC04AA  QBPC04AA"_s << QList{2} << none << none;
    QTest::newRow("no second") << first << u"QBPC04AA  QBPC04AA"_s << QList{2} << none << none;
    QTest::newRow("one refusal for both") << QByteArray("NPR506\n") << u"  QBPC04AA"_s << QList{1, 2} << none << none;
    // An unreadable code is stored as a star filled up with blanks to eight characters, the length
    // of a real code; the eighth blank in the text is the separator.
    QTest::newRow("unreadable") << "XPEC VERS\nSANE\n *\n" + second << u"*        QBPC02AA QBPC04AA"_s << all
                                << u"WARNING: Invalid XPEC Engineering code found : Sloop 4, Shelf 0"_s << none;
    QTest::newRow("answer ends in front of a code")
        << first + "XPEC VERS\nSANE\n"
        << u"QBPC04AA *        QBPC04AA"_s << all
        << u"WARNING: Invalid XPEC Engineering code found : Sloop 4, Shelf 1"_s << none;
    // The failure ends the whole run, so superloop 8 stays without a code as well.
    QTest::newRow("cut short") << QByteArray("XPEC VERS\nSANE\n QBPC\n") << u"  "_s << all << none
                               << u"307 Unable to Engineering Code for Loop#004"_s;
}

void TestLoopCards::controllers()
{
    QFETCH(QByteArray, answer);
    // The superloop's own code QBSL01AA and its UNEQ come before the tested answer and must not
    // count as a controller's. The MISP loop in front and superloop 8 behind show that reading
    // stays within one command.
    const MarkedLog log({{"IDCLOOP",
        "IDC 32\n CARD ID: QBMI01AA 0001\nIDC 004\nXNET\n SANE\n QBSL01AA UNEQ\n" + answer
            + "IDC 8\nXNPD VERS\n SANE\n QBXC01AA\nXPEC VERS\nSANE\n QBPC04AA 0001\nIDC 12\nNPR327"}});
    LoadedSite site;
    // Superloop 8 has its single module in the second place, so the first XPEC answer under IDC 8
    // has to land in sXpec1Code.
    site.glbSuperloops = {
        {.iSuperloop = 4, .sModule0 = u"01"_s, .sModule1 = u"02"_s},
        {.iSuperloop = 8, .sModule0 = u"N/A"_s, .sModule1 = u"03"_s},
        {.iSuperloop = 12, .sModule0 = u"04"_s}, // its own card is out of order
    };
    QTEST(failureOf([&] { ReadSuperloopXpecCodes(log.path(), m_codes, site); }), "failure");
    const auto &superloops = site.glbSuperloops;
    QTEST(QStringList({superloops[0].sXpec0Code, superloops[0].sXpec1Code, superloops[1].sXpec1Code}).join(u' '),
        "codes");
    // No row names module 4, although superloop 12 was refused: that refusal concerns the
    // superloop's card, not its controller.
    QTEST(site.glbSilentControllers, "silent");
    QTEST(site.glbErrors.join(u'\n'), "warning");
}

// Without the IDCLOOP print both readers give the same cause, each behind its own failure number.
void TestLoopCards::missingPrint()
{
    const MarkedLog log({{"CFN", "TYPE CFN"}});
    LoadedSite site;
    const QString cause = u"***LOGEXTRACT##IDCLOOP*** not found - Type of Loop not recognized"_s;
    QCOMPARE(failureOf([&] { ReadLoopCardCodes(log.path(), m_data.paths, m_codes, site); }), u"306 "_s + cause);
    QCOMPARE(failureOf([&] { ReadSuperloopXpecCodes(log.path(), m_codes, site); }), u"307 "_s + cause);
}

QTEST_GUILESS_MAIN(TestLoopCards)
#include "testloopcards.moc"
