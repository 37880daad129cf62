/*
 * Checks readers that work on raw captures and find their place by overlay number and command
 * instead of section marks. They cover set counts per customer, ACD numbers, the need for a card
 * inventory and the ports of LD 42 and LD 37. Each test writes a short capture, runs one reader
 * and compares a flattened text of the result along with the failure. Much of it concerns prints
 * that are cut short or refused, where a reader must tell an empty result from a failure.
 */
#include "app/logread/loops/extractionlists.h"
#include "app/logread/loops/serialports.h"
#include "tests/support/failureof.h"
#include "tests/support/markedlog.h"

#include <QTest>

using namespace Qt::StringLiterals;

namespace {

/// "SDI 0 on, ESDI 4 off"
QString textOf(const QList<tSdiCard> &ports)
{
    // A port without a type has an empty sText, so its text begins with a space, as in " 9 on".
    QStringList texts;
    for (const tSdiCard &port : ports)
        texts.append(u"%1 %2 %3"_s.arg(port.sText).arg(port.iPortNumber).arg(port.bEnabled ? u"on"_s : u"off"_s));
    return texts.join(u", "_s);
}

}

/// Readers of files without section markers of their own.
class TestLiveCaptures : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void customerSets_data();
    void customerSets();
    void wirelessSets_data();
    void wirelessSets();
    void acdNumbers_data();
    void acdNumbers();
    void acdOverlayRefused();
    void inventory_data();
    void inventory();
    void releaseAbove28_data();
    void releaseAbove28();
    void sdiPorts_data();
    void sdiPorts();
    void ttyPorts_data();
    void ttyPorts();
    void ttyOverlayRefused();
};

void TestLiveCaptures::customerSets_data()
{
    QTest::addColumn<QByteArray>("lines");
    QTest::addColumn<QString>("customers");
    QTest::addColumn<QString>("failure");
    const QString corrupted = u"289 CNT Matrix Corrupted."_s;
    // The number right behind CNT is the count: 00010 00020 gives 10, with the leading zeros gone.
    // WRLS lines belong to another count and are passed over.
    QTest::newRow("two customers") << QByteArray(">LD 81\nREQ CNT\nFEAT CUST\nSETS 0 CNT 120 OK\nWRLS 0 CNT 12 OK\n"
                                                 "SETS 01 CNT 00010 00020\nREQ END\n")
                                   << u"0:120 1:10"_s << QString();
    QTest::newRow("none") << QByteArray("FEAT CUST\nREQ END\n") << QString() << QString();
    // A count that is the last word of its line is taken as cut off, since 120 could be the start
    // of a longer line.
    QTest::newRow("cut off behind the count") << QByteArray("FEAT CUST\nSETS 0 CNT 120") << QString() << corrupted;
    QTest::newRow("no count") << QByteArray("FEAT CUST\nSETS 0 120 OK\n") << QString() << corrupted;
    QTest::newRow("no table") << QByteArray(">LD 81\nSETS 0 CNT 120 OK\n") << QString()
                              << u"289 FEAT CUST not found - CNT Matrix Corrupted."_s;
}

void TestLiveCaptures::customerSets()
{
    QFETCH(QByteArray, lines);
    // The leftover entry shows up in no row, not even in the failing ones, so the list has to be
    // cleared before anything can fail.
    QList<tCustomerSetCount> customers(1);
    QTEST(failureOf([&] { ReadCntSetsForScript(Capture(lines).path(), customers); }), "failure");
    QStringList texts;
    for (const tCustomerSetCount &customer : std::as_const(customers))
        texts.append(u"%1:%2"_s.arg(customer.iCustomer).arg(customer.iSetCount));
    QTEST(texts.join(u' '), "customers");
}

void TestLiveCaptures::wirelessSets_data()
{
    QTest::addColumn<QByteArray>("lines");
    QTest::addColumn<bool>("found");
    QTest::addColumn<QString>("failure");
    // The first number behind CNT decides. Customer 0 has 0 there, and its 5 does not matter;
    // customer 1 has 12, so wireless sets are found.
    QTest::newRow("of the second customer")
        << QByteArray("FEAT CUST\nWRLS 0 CNT 0 5\nWRLS 1 CNT 12\nEND\n") << true << QString();
    QTest::newRow("none") << QByteArray("FEAT CUST\nWRLS 0 CNT 0 5\nEND\n") << false << QString();
    // The same gap that is failure 289 for the set counts just means no wireless sets here.
    QTest::newRow("no table") << QByteArray("WRLS 0 CNT 12\nEND\n") << false << QString();
    QTest::newRow("cut off") << QByteArray("FEAT CUST\nWRLS 0 CNT") << false << u"541 CNT Matrix Corrupted."_s;
}

void TestLiveCaptures::wirelessSets()
{
    QFETCH(QByteArray, lines);
    bool found = false;
    QTEST(failureOf([&] { found = ReadCntWirelessForScript(Capture(lines).path()); }), "failure");
    QTEST(found, "found");
}

void TestLiveCaptures::acdNumbers_data()
{
    QTest::addColumn<QByteArray>("answers");
    QTest::addColumn<QString>("numbers");
    QTest::addColumn<QString>("failure");
    QTest::newRow("two customers") << QByteArray("CUST 0\nACDN 6000\nTYPE ACD\nCUST 1\nACDN 6100\nREQ END\n")
                                   << u"0:6000 1:6100"_s << QString();
    // A second request repeats the prompts with blank CUST and ACDN lines. These must neither end
    // the list nor count as a customer without a number.
    QTest::newRow("in two prints") << QByteArray(
        "CUST 0\nACDN 6000\nREQ PRT\nTYPE ACD\nCUST\nACDN\nTYPE ACD\nCUST 1\nACDN 6100\nREQ ****\n")
                                   << u"0:6000 1:6100"_s << QString();
    // The blank CUST line also clears the customer, so 6100 is dropped rather than added to
    // customer 0.
    QTest::newRow("number without a customer")
        << QByteArray("CUST 0\nACDN 6000\nTYPE ACD\nCUST\nACDN 6100\nREQ END\n") << u"0:6000"_s << QString();
    // Customer 1 is still without a number when TYPE ACD comes, and that is the failure. Customer
    // 0 was complete before it and stays in the list.
    QTest::newRow("customer without a number")
        << QByteArray("CUST 0\nACDN 6000\nCUST 1\nTYPE ACD\nACDN 6100\nREQ END\n") << u"0:6000"_s
        << u"520 LD 23 / ACDN - ACDN port missing for CustNo=1"_s;
    // REQ END closes the print, so the customer behind it is not read.
    QTest::newRow("none") << QByteArray("REQ END\nCUST 0\nACDN 6000\n") << QString() << QString();
}

void TestLiveCaptures::acdNumbers()
{
    QFETCH(QByteArray, answers);
    // The fixed head repeats the request itself, with prompts that hold no values, and the answers
    // of each row follow. LD 42 bounds the overlay for rows that do not end it themselves.
    const Capture file(">LD 23\nREQ PRT\nTYPE ACD\nCUST\nACDN\nTYPE ACD\n" + answers + ">LD 42\n");
    QList<tAcdnEntry> numbers;
    QTEST(failureOf([&] { ReadAcdnListForScript(file.path(), numbers); }), "failure");
    QStringList texts;
    for (const tAcdnEntry &number : std::as_const(numbers))
        texts.append(u"%1:%2"_s.arg(number.iCustomer).arg(number.lgAcdn));
    QTEST(texts.join(u' '), "numbers");
}

void TestLiveCaptures::acdOverlayRefused()
{
    QList<tAcdnEntry> numbers;
    const auto read = [&](const QByteArray &lines) {
        return failureOf([&] { ReadAcdnListForScript(Capture(lines).path(), numbers); });
    };
    // An overlay refused with OVL014 gives an empty list without a failure, whereas ACD000, with
    // the overlay loaded, is reported as an ACD command that was not found.
    QCOMPARE(read("LD 23\nOVL014\n>LD 42\n.STAT\n"), QString());
    QCOMPARE(
        read("LD 23\nACD000\nREQ ****\n>LD 42\n"), u"520 LD 23 / ACD command not found - unable to read ACDN list"_s);
    QVERIFY(numbers.isEmpty());
}

void TestLiveCaptures::inventory_data()
{
    QTest::addColumn<QByteArray>("status");
    QTest::addColumn<bool>("needed");
    // An inventory is needed when the status says OFF. A switch that makes one at midnight needs
    // none, and a question without any answer is treated the same way.
    QTest::newRow("made at midnight") << QByteArray("\nThe switch will\nGenerate inventory file for ALL\n=>") << false;
    QTest::newRow("not made") << QByteArray("\nMidnight inventory is OFF\n=> ****\n") << true;
    QTest::newRow("no answer") << QByteArray() << false;
}

void TestLiveCaptures::inventory()
{
    QFETCH(QByteArray, status);
    const Capture file(">LD 117\n=> INV MIDNIGHT STATUS" + status);
    QTEST(ReadInventoryRequirement(file.path(), u"29"_s), "needed");
    // Release 28 needs no inventory whatever the status says; the row with midnight inventory OFF
    // is the one that proves it.
    QVERIFY(!ReadInventoryRequirement(file.path(), u"28"_s));
    // An overlay 117 without the status question is a failure, unlike the row where the question
    // is there but not answered.
    QCOMPARE(failureOf([] { ReadInventoryRequirement(Capture(">LD 117\n=>\n").path(), u"29"_s); }),
        u"546 LD 117 / midnight status not found - "
        "unable to check requirement for card inventory generation"_s);
}

void TestLiveCaptures::releaseAbove28_data()
{
    QTest::addColumn<QString>("release");
    QTest::addColumn<bool>("above");
    // A plain comparison with 28 would call 28.5 above. The rows fit rounding to a whole number
    // with halves going to the even one: 28.5 becomes 28, while 28.51 becomes 29.
    QTest::newRow("half") << u"28.5"_s << false;
    QTest::newRow("more than half") << u"28.51"_s << true;
    // Text that is not wholly a number counts as not above, even though 30B starts with 30.
    QTest::newRow("no number") << u"30B"_s << false;
}

void TestLiveCaptures::releaseAbove28()
{
    QFETCH(QString, release);
    QTEST(IsReleaseAbove28(release), "above");
}

void TestLiveCaptures::sdiPorts_data()
{
    QTest::addColumn<QByteArray>("lines");
    QTest::addColumn<QString>("ports");
    QTest::addColumn<QString>("failure");
    // The state has to be the last word, so the port with CONSOLE behind ENBL is left out. The
    // line of asterisks ends the status, which keeps port 6 out.
    QTest::newRow("state at the end") << QByteArray(
        "SDI 0 PORT ENBL\nSDI 1 PORT ENBL CONSOLE\nESDI4 5 : DSBL\n.****\nSDI 6 PORT ENBL\n")
                                      << u"SDI 0 on, ESDI4 5 off"_s << QString();
    // A line that does not name a port is passed over, so this is an empty list and no failure.
    QTest::newRow("refused") << QByteArray("LOOP DSBL\n.****\n") << QString() << QString();
    QTest::newRow("no number") << QByteArray("SDI X PORT ENBL\n") << QString()
                               << u"521 LD 42 / CDR port number invalid for port type = SDI"_s;
    // The state is looked for behind a third word such as PORT or a colon; with ENBL directly
    // behind the number, no valid state is found.
    QTest::newRow("no state") << QByteArray("SDI 2 ENBL\n") << QString()
                              << u"521 LD 42 / CDR port status invalid for port = SDI 2"_s;
}

void TestLiveCaptures::sdiPorts()
{
    QFETCH(QByteArray, lines);
    QList<tSdiCard> ports;
    QTEST(failureOf([&] { ReadLd42SdiPorts(Capture(">LD 42\n.STAT\n" + lines).path(), ports); }), "failure");
    QTEST(textOf(ports), "ports");
    QCOMPARE(failureOf([&] { ReadLd42SdiPorts(Capture(">LD 48\n.STAT\n").path(), ports); }),
        u"521 LD 42 not found - unable to read SDI Ports"_s);
}

void TestLiveCaptures::ttyPorts_data()
{
    QTest::addColumn<QByteArray>("status");
    QTest::addColumn<QString>("ports");
    QTest::addColumn<QString>("failure");
    // The number may be joined to TTY, as in TTY0, or stand apart. TTY 2 comes after the asterisks
    // and is not read.
    QTest::newRow("fewer ports than types")
        << QByteArray("TTY0 PORT ENBL\n.****\nTTY 2 PORT ENBL") << u"SDI 0 on"_s << QString();
    // Types are dealt out by position, not by port number: the first port gets SDI, the second
    // SDI2, and the third has none left.
    QTest::newRow("more ports than types") << QByteArray("TTY 0 PORT ENBL\nTTY 5 PORT DSBL\nTTY 9 PORT ENBL")
                                           << u"SDI 0 on, SDI2 5 off,  9 on"_s << QString();
    QTest::newRow("none") << QByteArray("SDI 0 PORT ENBL") << QString() << QString();
    // The message has two spaces before the 3 because the type is still empty at this point, even
    // though the device list could supply one.
    QTest::newRow("no state") << QByteArray("TTY 3 PORT") << QString()
                              << u"521 LD 37 / CDR port status invalid for port =  3"_s;
}

/// The types come from the list of devices, in its order.
void TestLiveCaptures::ttyPorts()
{
    QFETCH(QByteArray, status);
    // Two types result from this list: SDI from TTY 0, whose second CTYP is ignored, and SDI2 from
    // TTY 5. The AML device is no TTY, and TTY 9 stands behind the asterisks. TTY 7 in the MSDL
    // section must not be taken for a port of the CDR section.
    const MarkedLog log({{"CFN", ">LD 22\nADAN HIST\nADAN TTY 0\n  CTYP SDI\n  CTYP X\nADAN AML 8\n  CTYP MSDL"},
        {"CEQU", "MPED 8D\nADAN TTY 5\n  CTYP  SDI2 X\n.****\nADAN TTY 9\n  CTYP X"},
        {"CDR", ">LD 37\n.STAT\n" + status}, {"MSDL", "TTY 7 PORT ENBL"}});
    QList<tSdiCard> ports(1);
    QStringList warnings;
    QTEST(failureOf([&] { ReadLd37SdiPorts(log.path(), ports, warnings); }), "failure");
    QTEST(textOf(ports), "ports");
}

void TestLiveCaptures::ttyOverlayRefused()
{
    // Joins ports and warnings into one text, so a refused overlay has to give the warning and no
    // ports. Each capture begins with an LD 37 that ran into a conflict.
    const auto read = [](const QByteArray &lines) {
        QList<tSdiCard> ports;
        QStringList warnings;
        ReadLd37SdiPorts(Capture(">LD 37\nOVERLAY CONFLICT\n" + lines).path(), ports, warnings);
        return textOf(ports) + warnings.join(u'\n');
    };
    // The reader goes on to the second LD 37 after the conflict. There is no device list in this
    // capture, so the port has no type.
    QCOMPARE(read(">LD 37\n.STAT\nTTY 0 PORT ENBL\n.****\n"), u" 0 on"_s);
    // In the first case the STAT belongs to LD 48 and must not be used, in the second it is
    // refused, and in the third it has no ports. A warning is enough here, so the load can go on
    // without the port count.
    for (const char *refused : {">LD 48\n.STAT MSDL 3 FULL\n.****\n", ".STAT\nNPR0044\n.****\n", ".STAT\n.****\n"})
        QCOMPARE(read(refused), u"WARNING: LD 37 / STAT is not available - SDI ports are not counted"_s);
}

QTEST_GUILESS_MAIN(TestLiveCaptures)
#include "testlivecaptures.moc"
