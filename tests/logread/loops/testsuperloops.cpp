/*
 * Runs the superloop and controller readers, and the two joins that follow them, on small logs
 * whose text stands in the tests. The data functions give one print line per row, and the test
 * functions wrap it in a marked section, read it and compare the structures or the failure text.
 * failureOf() turns a failed read into its message, and an empty text stands for success. The
 * joins need no log and start from hand-made loops, superloops and shelves.
 */
#include "app/logread/loops/superloops.h"
#include "tests/support/failureof.h"
#include "tests/support/markedlog.h"

#include <QTest>

using namespace Qt::StringLiterals;

namespace {

// Common ending of both module warnings. The leading \r and the curly apostrophe are part of the
// compared text.
const QString excluded =
    u"\rThe module will be excluded from Zarvello calculations as it’s contents cannot be identified."_s;

/// Number, kind, side, and module with segments of both controllers.
QString textOf(const tSuperloop &superloop)
{
    // The three strings go in with one arg() call, so a percent sign in one of them would not be
    // taken for a later place marker.
    return u"%1 %2 %3 %4/%5 %6/%7"_s.arg(superloop.iSuperloop)
        .arg(superloop.sShelfKind, superloop.sSide, superloop.sModule0)
        .arg(superloop.iSegments0)
        .arg(superloop.sModule1)
        .arg(superloop.iSegments1);
}

}

class TestSuperloops : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void superloops_data();
    void superloops();
    void modules();
    void wrongModules_data();
    void wrongModules();
    void missingPrints();
    void joins();
};

void TestSuperloops::superloops_data()
{
    QTest::addColumn<QByteArray>("line");
    QTest::addColumn<QString>("superloop");
    QTest::addColumn<QString>("failure");

    // The message holds the superloop as a number, so "020" in the print appears as 20.
    const auto missingController = [](int superloop) {
        return u"226 LD 32 XPEC - Controller number missing for Superloop %1"_s.arg(superloop);
    };
    // The two figures behind a module are its first and last segment: "0 3" gives 3 - 0 + 1 = 4
    // segments, "2 2" gives 1. A dash stands for no module and gives N/A with 0 segments.
    QTest::newRow("standard") << QByteArray(" 004  LEFT  01 0 3  -") << u"4 STD L 01/4 N/A/0"_s << QString();
    QTest::newRow("mark, two modules") << QByteArray("N008 RGHT 02 0 1  03 2 2") << u"8 STD R 02/2 03/1"_s << QString();
    // A kind such as CARR stands before the side. Where it is missing, the kind is STD.
    QTest::newRow("remote") << QByteArray(" 012 CARR LEFT 04 0 3 - - -") << u"12 CARR L 04/4 N/A/0"_s << QString();
    QTest::newRow("no first module") << QByteArray(" 016 LEFT - - - 05 0 1") << u"16 STD L N/A/0 05/2"_s << QString();
    // A word in place of the second module counts as no module, whereas a line that ends there is
    // a type mismatch, as the last row shows.
    QTest::newRow("words behind") << QByteArray(" 016 LEFT 05 0 3 SPARE") << u"16 STD L 05/4 N/A/0"_s << QString();
    // Neither a superloop nor a failure is expected here: the line is passed over.
    QTest::newRow("phantom") << QByteArray("N096  PHANTOM") << QString() << QString();
    QTest::newRow("heading") << QByteArray("SUPL SUPT SLOT XPEC0 XPEC1") << QString() << QString();
    QTest::newRow("letter for a module") << QByteArray(" 020 LEFT X 0 3 -") << QString() << missingController(20);
    QTest::newRow("ends behind its side") << QByteArray(" 020 LEFT") << QString() << missingController(20);
    QTest::newRow("ends behind its kind") << QByteArray(" 020 CARR") << QString() << missingController(20);
    QTest::newRow("no second column") << QByteArray(" 020 LEFT 01 0 3") << QString() << u"226 Type mismatch"_s;
}

void TestSuperloops::superloops()
{
    QFETCH(QByteArray, line);
    QFETCH(QString, superloop);
    // The superloop behind REQ would make the list one too long if the reader ran past the end of
    // the print.
    const MarkedLog log({{"SUP", "TYPE SUPL\n" + line + "\nREQ\n 099 LEFT 09 0 3 -"}});
    QList<tSuperloop> superloops;
    QTEST(failureOf([&] { ReadSuperloops(log.path(), superloops); }), "failure");
    // Rows with a failure have an empty superloop text too, so a failed line must leave nothing in
    // the list.
    QCOMPARE(superloops.size(), superloop.isEmpty() ? 0 : 1);
    if (!superloops.isEmpty())
        QCOMPARE(textOf(superloops[0]), superloop);
}

void TestSuperloops::modules()
{
    // The columns count by position. Module 01 leaves its third segment blank, and that blank must
    // arrive as three spaces instead of moving 000 forward.
    const MarkedLog log({{"XPE",
        "XPEC SEG0 SEG1 SEG2 SEG3 TEXT    DISABLED\n"
        "01 004 004     000 FREQ\\1  NO \n"
        "04 004                     YES\n"
        "05 12*             SPARE   NO \n"
        "REQ\n07 004"}});
    LoadedSite site;
    // Module 01 names superloop 004, which must be known before the controllers are read, or the
    // read fails as in wrongModules().
    site.glbSuperloops = {{.iSuperloop = 4}};
    ReadXpecControllers(log.path(), site);

    // The module number is the index, so module 05 gives six shelves, 0 to 5. Reading module 07
    // behind REQ would give eight.
    QCOMPARE(site.glbShelves.size(), 6);
    const tShelf &first = site.glbShelves[1];
    QVERIFY(first.bInCalculation);
    // The backslash in the print becomes a space, and the text keeps its column width.
    QCOMPARE(first.sModuleText, u"FREQ 1 "_s);
    QCOMPARE(first.sSegSuperloop1, u"004"_s);
    QCOMPARE(first.sSegSuperloop2, u"   "_s);
    QCOMPARE(first.aSlots[7].sCard, u"UNEQUIPPED"_s);
    QCOMPARE(first.aSlots[8].sCard, u"NOSLOT"_s);
    QCOMPARE(first.aSlots[8].iSlotState, 1);
    QCOMPARE(first.aSlots[12].iSlotState, 0);

    QCOMPARE(site.glbShelves[4].sModuleText, u"UNKNOWN"_s);
    // Module 4 is disabled, module 5 has "12*" instead of a superloop, and 0, 2 and 3 have no line
    // in the print.
    for (int module : {0, 2, 3, 4, 5})
        QVERIFY(!site.glbShelves[module].bInCalculation);
    // A module without a line still gets a kind and a mounting.
    QCOMPARE(site.glbShelves[2].sShelfKind + site.glbShelves[2].sMounting, u"STDF"_s);
    // The gaps 0, 2 and 3 are left out of the calculation without a warning.
    QCOMPARE(site.glbErrors,
        QStringList({u"WARNING: IPE Module #4 is disabled."_s + excluded,
            u"WARNING: IPE Module #5 has no Superloop assigned to it."_s + excluded}));
}

void TestSuperloops::wrongModules_data()
{
    QTest::addColumn<QByteArray>("line");
    QTest::addColumn<QString>("failure");
    QTest::newRow("unknown superloop") << QByteArray("01 008                     NO")
                                       << u"227 Segment does not match Superloop"_s;
    // The line ends before the last column, so neither YES nor NO can be found.
    QTest::newRow("cut short")
        << QByteArray("01 004 004")
        << u"227 Controller (XPEC) should have YES or NO in the column describing its Enable/Disable status"_s;
}

void TestSuperloops::wrongModules()
{
    QFETCH(QByteArray, line);
    const MarkedLog log({{"XPE", line}});
    LoadedSite site;
    site.glbSuperloops = {{.iSuperloop = 4}};
    QTEST(failureOf([&] { ReadXpecControllers(log.path(), site); }), "failure");
}

void TestSuperloops::missingPrints()
{
    // The log has a section, but neither of the two that the readers look for.
    const MarkedLog log({{"CFN", "TYPE CFN"}});
    LoadedSite site;
    QCOMPARE(failureOf([&] { ReadSuperloops(log.path(), site.glbSuperloops); }),
        u"226 ***LOGEXTRACT##SUP*** not found - unable to read Superloop Information"_s);
    QCOMPARE(failureOf([&] { ReadXpecControllers(log.path(), site); }),
        u"227 ***LOGEXTRACT##XPE*** not found - unable to read Conrollers informations"_s);
}

void TestSuperloops::joins()
{
    SiteLoops loops;
    // The loop has its number as text and the superloop as a number, so "004" must match 4.
    // Superloop 8 has no loop and keeps the code it had.
    loops.glbLoops = {{.sLoopNumber = u"004"_s, .sCardCode = u"QBSL01AA"_s}};
    loops.glbSuperloops = {
        {.iSuperloop = 4, .sModule0 = u"01"_s, .sXpec0Code = u"QBPC04AA"_s, .sModule1 = u"N/A"_s},
        {.iSuperloop = 8,
            .sCardCode = u"kept"_s,
            .sModule0 = u"01"_s,
            .sModule1 = u"02"_s,
            .sXpec1Code = u"QBPC02AA"_s},
    };
    // Shelves are found by module number, so modules 01 and 02 need at least three entries. "N/A"
    // leads to no shelf.
    loops.glbShelves.resize(4);
    JoinSuperloopControllers(loops);
    JoinShelfData(loops);
    QCOMPARE(loops.glbSuperloops[0].sCardCode, u"QBSL01AA"_s);
    QCOMPARE(loops.glbSuperloops[1].sCardCode, u"kept"_s);
    QStringList codes;
    for (const tShelf &shelf : std::as_const(loops.glbShelves))
        codes.append(shelf.sXpecCode);
    // Both superloops name module 01, but superloop 8 has no code for it. That empty code must not
    // wipe out the one from superloop 4.
    QCOMPARE(codes, QStringList({QString(), u"QBPC04AA"_s, u"QBPC02AA"_s, QString()}));
}

QTEST_GUILESS_MAIN(TestSuperloops)
#include "testsuperloops.moc"
