/*
 * Checks how loops are read from the common equipment print and how phantom loops are turned into
 * loop numbers. One reader expects a log with section marks, the other a live capture in which it
 * finds the print by its overlay. Both fill a list of loops, which the tests flatten to one text
 * per loop. ResolvePhantomLoops takes such loops from the site and looks up small systems in the
 * installed data, so its test sets the loops and the system size directly.
 */
#include "app/common/state/codes.h"
#include "app/logread/loops/commonequipment.h"
#include "tests/support/failureof.h"
#include "tests/support/installeddata.h"
#include "tests/support/markedlog.h"

#include <QTest>

using namespace Qt::StringLiterals;

namespace {

/// Type, mark, number and place of each loop: "SUPL N096 N/A".
QStringList textsOf(const QList<tLoop> &loops)
{
    // Mark and number are joined without a space. A blank mark therefore shows as two spaces, as
    // in "SUPL  004 N/A", and an empty one as a single space, as in "MISP 032 004 0 04".
    QStringList texts;
    for (const tLoop &loop : loops)
        texts.append(u"%1 %2%3 %4"_s.arg(loop.sLoopType, loop.sPart2, loop.sLoopNumber, loop.sMgLocation));
    return texts;
}

}

class TestCommonEquipment : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void loops_data();
    void loops();
    void impossibleNumbers_data();
    void impossibleNumbers();
    void missingPrint();
    void liveCapture_data();
    void liveCapture();
    void phantomLoops_data();
    void phantomLoops();

private:
    InstalledData m_data;
};

void TestCommonEquipment::loops_data()
{
    QTest::addColumn<QByteArray>("lines");
    QTest::addColumn<QStringList>("loops");

    // Lines that start without a type continue the type above. The mark may stand apart from its
    // number, so "V 112" and "N096" both work, and a number keeps its printed form: 2 is not
    // filled up to 002.
    QTest::newRow("marks and further lines") << QByteArray("  SUPL 004 N096\n       V 112\n  C 008\n  TDS *000 2")
                                             << QStringList{u"SUPL  004 N/A"_s, u"SUPL N096 N/A"_s, u"SUPL V112 N/A"_s,
                                                    u"SUPL C008 N/A"_s, u"TDS *000 N/A"_s, u"TDS  2 N/A"_s};
    // MTYP ends the print, but loop 020 on the same line is still taken, while XCT 016 on the next
    // line is not.
    QTest::newRow("the line that ends the print counts")
        << QByteArray("PRI 020 24 MTYP\nXCT 016") << QStringList{u"PRI  020 N/A"_s};
    // MCFN is no loop type, so its 064 and the 008 that continues it are both ignored. A blank
    // line ends a list too, which leaves 016 without a type.
    QTest::newRow("other words end a list") << QByteArray("TERM 004\nMCFN 064\n 008\nTERM 012\n\n 016")
                                            << QStringList{u"TERM  004 N/A"_s, u"TERM  012 N/A"_s};
    // Once a line has details, just its first number is a loop; 24 and 004 0 02 are not. A trunk
    // printed as "0/-" is unused and adds nothing.
    QTest::newRow("one loop with details") << QByteArray("PRI  020 24 ESF 004 0 02\n 022 24 ESF\nTRK 0/- 5")
                                           << QStringList{u"PRI  020 N/A"_s, u"PRI  022 N/A"_s};
    // The MG_CARD heading makes the three numbers at the end of a line the place of the gateway
    // card. Lines without them get an empty place instead of N/A.
    QTest::newRow("details end with a gateway card")
        << QByteArray("DLOP NUM DCH FRM MG_CARD\nPRI  020 24 ESF 004 0 02\nTRK 024 24 ESF\nLINK 026")
        << QStringList{u"PRI  020 004 0 02"_s, u"TRK  024 "_s, u"LINK  026 "_s};
    // Here the type stands in the heading and the loops follow below it. The place is three words,
    // so the X is ignored, and the heading no longer applies to PRI2.
    QTest::newRow("gateway cards") << QByteArray("MISP MG_CARD\n032  004 0 04\n034 004 1 05 X\nPRI2 010")
                                   << QStringList{u"MISP 032 004 0 04"_s, u"MISP 034 004 1 05"_s, u"PRI2  010 N/A"_s};
    // Under an IPMG heading the place has two words, 004 0, instead of the three of a card.
    QTest::newRow("gateways") << QByteArray("MGCONF IPMG  CARD\n 064  004 0\nMGTDS 066")
                              << QStringList{u"MGCONF 064 004 0"_s, u"MGTDS  066 N/A"_s};
    // A word that is no number is passed over among D2LI loops, whereas it makes a SUPL list fail.
    QTest::newRow("words among D2LI loops")
        << QByteArray("D2LI 040 AB 044") << QStringList{u"D2LI  040 N/A"_s, u"D2LI  044 N/A"_s};
}

void TestCommonEquipment::loops()
{
    QFETCH(QByteArray, lines);
    // No row expects XCT 099, so reading has to stop at OVLY NO.
    const MarkedLog log({{"CEQU", lines + "\nOVLY NO\nXCT 099"}});
    // The list starts with one leftover loop that no row expects, so the reader must clear it.
    QList<tLoop> loops(1);
    ReadCommonEquipment(log.path(), loops);
    QTEST(textsOf(loops), "loops");
}

void TestCommonEquipment::impossibleNumbers_data()
{
    QTest::addColumn<QByteArray>("lines");
    QTest::addColumn<QString>("type");
    QTest::newRow("word") << QByteArray("SUPL 004 ABC") << u"SUPL"_s;
    // The same "0/-" that is accepted behind a type is an error at the start of a further line.
    QTest::newRow("unused trunk on a further line") << QByteArray("PRI 020\n0/- 5") << u"PRI"_s;
}

void TestCommonEquipment::impossibleNumbers()
{
    QFETCH(QByteArray, lines);
    QFETCH(QString, type);
    const MarkedLog log({{"CEQU", lines}});
    QList<tLoop> loops;
    QCOMPARE(failureOf([&] { ReadCommonEquipment(log.path(), loops); }),
        u"221 Non-numeric loop number found in CEQU section (Loop type = %1)"_s.arg(type));
}

void TestCommonEquipment::missingPrint()
{
    const MarkedLog log({{"CFN", "TYPE CFN"}});
    QList<tLoop> loops(1);
    QCOMPARE(failureOf([&] { ReadCommonEquipment(log.path(), loops); }),
        u"221 ***LOGEXTRACT##CEQU*** not found - unable to read Common Equipment data"_s);
}

void TestCommonEquipment::liveCapture_data()
{
    QTest::addColumn<QByteArray>("capture");
    QTest::addColumn<QString>("failure");
    QTest::addColumn<QStringList>("loops");

    // MTYP closes the loops here as well, so the same lines can follow either kind of print.
    const QByteArray loops = "TERM 000 N 004\nSUPL 008\nMTYP CPP4\nREQ END\n";
    const QStringList found{u"TERM  000 N/A"_s, u"TERM N004 N/A"_s, u"SUPL  008 N/A"_s};
    QTest::newRow("equipment print") << ">LD 22\nREQ PRT\nTYPE CEQU\n" + loops << QString() << found;
    // There is no TYPE CEQU in this capture; MPED 8D inside the CFN print is enough to find the
    // loops.
    QTest::newRow("inside the configuration print") << ">LD 22\nTYPE CFN\nMPED 8D\n" + loops << QString() << found;
    QTest::newRow("neither") << ">LD 22\n" + loops << u"250 CEQU not found - unable to read Common Equipment data"_s
                             << QStringList();
    // A line with CEQU does not help when the overlay is not LD 22: the overlay is looked for
    // first and named in the failure.
    QTest::newRow("other overlay") << ">LD 21\nCEQU\n" + loops
                                   << u"250 LD 22 not found - unable to read Common Equipment data"_s << QStringList();
}

void TestCommonEquipment::liveCapture()
{
    QFETCH(QByteArray, capture);
    const Capture file(capture);
    QList<tLoop> loops;
    QTEST(failureOf([&] { ReadCommonEquipmentLd22(file.path(), loops); }), "failure");
    QTEST(textsOf(loops), "loops");
}

void TestCommonEquipment::phantomLoops_data()
{
    QTest::addColumn<int>("size");
    QTest::addColumn<tLoop>("loop");
    QTest::addColumn<QList<int>>("numbers");
    QTest::addColumn<QString>("failure");

    // Leaves the place and the card fields at their defaults; the rows vary type, mark and number
    // alone.
    const auto loop = [](const QString &type, const QString &mark, const QString &number) {
        return tLoop{.sLoopType = type, .sLoopNumber = number, .sPart2 = mark};
    };
    // A TERD loop with mark P gives its own number, 012 as 12, even on a small system.
    QTest::newRow("terminal loop") << int(Small) << loop(u"TERD"_s, u"P"_s, u"012"_s) << QList<int>{12} << QString();
    QTest::newRow("virtual loop") << int(Small) << loop(u"SUPL"_s, u"V"_s, u"096"_s) << QList<int>() << QString();
    QTest::newRow("other type") << int(Large) << loop(u"XCT"_s, u"N"_s, u"096"_s) << QList<int>() << QString();
    // The size decides how superloop N096 is resolved: a large system takes the number 96 itself,
    // a small one takes 61, 62 and 63 from the PHANTOM_REF table.
    QTest::newRow("superloop") << int(Large) << loop(u"SUPL"_s, u"N"_s, u"096"_s) << QList<int>{96} << QString();
    QTest::newRow("superloop of a small system")
        << int(Small) << loop(u"SUPL"_s, u"N"_s, u"096"_s) << QList<int>{61, 62, 63} << QString();
    // Mark C is looked up as well, and a superloop without a row in the table is a failure, not an
    // empty result.
    QTest::newRow("unknown superloop") << int(Small) << loop(u"SUPL"_s, u"C"_s, u"004"_s) << QList<int>()
                                       << u"222 PHANTOM_REF has no row with SUPL = 004"_s;
}

void TestCommonEquipment::phantomLoops()
{
    QFETCH(tLoop, loop);
    QFETCH(int, size);
    LoadedSite site;
    site.glbSysSize = size;
    site.glbLoops = {loop};
    QTEST(failureOf([&] { ResolvePhantomLoops(m_data.paths, site); }), "failure");
    QTEST(site.glbPhantomEquivalents, "numbers");
}

QTEST_GUILESS_MAIN(TestCommonEquipment)
#include "testcommonequipment.moc"
