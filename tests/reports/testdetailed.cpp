/*
 * Checks the detailed report by making it from sample sites, changed in memory or by SQL on their
 * survey, and comparing what lands in the file. A table of cases feeds one data-driven test, which
 * makes the survey, applies the row's change, writes the report and looks for lines in its text.
 * Other tests read the raw RTF where italics matter, or call the memory section and the module
 * grid directly. The last one lays the report out for A4 paper and measures its columns.
 */
#include "app/reports/detailed/sections.h"
#include "app/reports/detailedreport.h"
#include "platform/richtext/richtext.h"
#include "tests/reports/reportcases.h"
#include "tests/support/answers.h"

#include <QAbstractTextDocumentLayout>
#include <QPrinter>
#include <QRegularExpression>
#include <QTextBlock>

using namespace Qt::StringLiterals;

namespace {

// For rows that vary only the capture or the SQL; the change pointer is called without a null
// check, so a row must name a function.
void unchanged(Site &) { }

// Leaves a count in just the given groups: {0, 2} should give the columns Grp0 Grp2 Total, and an
// empty list Total alone.
void useOnlyGroups(Site &s, const QList<int> &groups)
{
    // Resets a kind but keeps its key, so that old counts can't bring back a group.
    for (tSpareCount &kind : s.site.glbSpareSummary)
        kind = {.sKey = kind.sKey};
    // One count in the first kind is enough to make a group appear. The number is an index and
    // must lie within aGroupCounts.
    for (const int group : groups)
        s.site.glbSpareSummary.first().aGroupCounts[group] = 1;
    s.site.glbSpareSummary.last().aGroupCounts.fill(32); // loops without a shelf make no group
    s.site.glbLoopMap.fill(u"ENET"_s);
}

// Lines joined in one text must be neighbours in the report, which also pins their order. The
// lambdas capture nothing, since ReportCase stores a plain function pointer. In the row on half
// cards, slots 0 to 2 get a QBHALF01 card and count as 3 x 0.5 = 1.5.
const QList<ReportCase> cases = {
    {"older family in the Americas", "large-older",
        [](Site &s) {
            s.load.glbLoadRegion = u"CALA"_s;
            s.site.glbSerialNo = u"654321"_s;
            s.site.glbDongle.dtManufactured = {};
        },
        {"Site Location : France Serial No. : 654321", "Dongle Date : Not Available",
            "- Mini Carrier Remotes and Multi-IPR Fibre Remotes content are shown as installed on the Main Switch."}},
    {"servers", "large-later", unchanged,
        {"Size\nHlvx {X} 007 03 001 0/0 10.10.2.5 a\\b Ω GK, VTRK, VGW\nCall Server Equipment Totals"}, {},
        "UPDATE NtwkEquipment SET StatusUP = 0 WHERE Hostname <> 'SIGSRV1';"
        "UPDATE NtwkEquipment SET Model = 'Halvex {X}', Row = 7, Col = 3, Tier = 1, Hostname = 'a\\b Ω',"
        " APPS = 'YYYYXYYYY'"},
    {"kind not determined", "small-later", [](Site &s) { s.site.glbSysSize = UnknownSize; },
        {"Installed Signaling Servers"}, {"Equipment"}},

    {"cabinets: letter case, odd codes, no processor", "small-older",
        [](Site &s) {
            // The codes test the order of the summary: abc comes before ABD when case is ignored,
            // although capitals sort first by character code.
            s.site.glbCabinetSlots[1].sCardCode = u"ABD"_s;
            s.site.glbCabinetSlots[2].sCardCode = u"abc"_s;
            s.site.glbCabinetSlots[3].sCardCode = u"A'\"{"_s;
            // A place marked NOSLOT is left out of the details, so slot 5 is followed directly by
            // slot 7.
            s.site.glbCabinetSlots[6].sSlotKind = u"NOSLOT"_s;
            s.site.glbCpuConfig.sCpuCode.clear();
            s.site.glbSpareIpeSlots = 6;
        },
        {"A'\"{ 1\nabc 1\nABD 1", "UNEQUIPP 6", "Main 0 0 N/A", "0 5 ========\n0 7 PRI"}},
    {"cabinets without cards", "small-older", [](Site &s) { s.site.glbCabinetSlots.fill({}); },
        {"Code Qty. Description\n0\nPeripheral Equipment Details"}},
    {"small gateway above 4", "small-later", unchanged, {"'003'Survivable 0 0 QBSS01AA", "'007' 0 0 QBSS01AA"}, {},
        "UPDATE AllModulesQN SET Module_No = 7 WHERE Module_No = 1"},
    {"small gateways with slots freed and an expander added", "small-later", unchanged, {"UNEQUIPP 7"},
        {"IPE Application"},
        "UPDATE AllUEMQN SET CardID = 'UNEQUIPPED' WHERE SlotID IN (3, 4);"
        "INSERT INTO AllModulesQN (ModuleID, Type, Module_No, ShelfNo, IPAddress) VALUES (99, 7, 4, 1, '');"
        "INSERT INTO AllUEMQN (SlotID, Module_ID, Slot_No, CardID) VALUES (97, 99, 7, 'UNEQUIPPED'), "
        "(98, 99, 8, 'UNEQUIPPED'), (99, 99, 9, 'UNEQUIPPED'), (100, 99, 10, 'QBAL01AA')"},

    {"empty call servers", "large-later", unchanged, {"Peripheral Equipment Totals"}, {"Call Server"},
        "UPDATE AllUEMQN SET CardID = 'UNEQUIPPED' WHERE Module_ID < 3"},
    {"gateway without number", "large-later", unchanged,
        {"Media Gateway #004 0 : IP = 10.10.4.10, Name = \"Floor 2\"",
            "004 0 0 QBGC01AA 0 (MUSCON:4)DSP:16 (/QBDB32AA)"},
        {},
        "UPDATE AllModulesQN SET Module_No = NULL, Description = 'Floor 2' WHERE ModuleID = 3;"
        "UPDATE AllUEMQN SET MUSCONPort = 4, DaughterBoard = 'QBDB32AA ' WHERE Module_ID = 3 AND Slot_No = 0"},
    {"gateway with an added expander", "large-later", unchanged, {"UNEQUIPP 10"}, {"IPE Application"},
        "INSERT INTO AllModulesQN (ModuleID, Type, SuperLoop, ShelfNo, IPAddress) VALUES (99, 7, 4, 0, '');"
        "INSERT INTO AllUEMQN (SlotID, Module_ID, Slot_No, CardID) VALUES (999, 99, 7, 'UNEQUIPPED')"},
    {"half cards", "large-later", [](Site &s) { s.program.codes.MGXpecEngCode = u"QBHALF"_s; }, {"QBHALF01 1.5"}, {},
        "UPDATE AllUEMQN SET CardID = 'QBHALF01' WHERE Module_ID = 3 AND Slot_No < 3"},
    {"no gateway, release 27", "large-later", [](Site &s) { s.site.glbReleaseMajor = u"27"_s; },
        {"Code Qty. Description\nThere is no Media Gateway with Status = Up",
            "Media Gateway # : IP = , Name =\nThere is no Media Gateway with Status = Up"},
        {"DSP"}, "DELETE FROM AllModulesQN WHERE Type <> 4"},
    {"generic 10, later family", "large-later", [](Site &s) { s.site.glbSysGeneric = u"10"_s; },
        {"Call Server equipment list not defined\nCall Servers Details\nCall Server equipment list not defined",
            "Media Gateway equipment details not defined\nPeripheral Equipment Details\n"
            "Media Gateway equipment details not defined\nSystem Memory Allocation"}},

    {"generic 10, older family", "large-older", [](Site &s) { s.site.glbSysGeneric = u"10"_s; },
        {"QBAL01AA 24 Analogue line card", "CORE/NET equipment list not defined",
            "CORE/NET equipment details not defined\nSystem Memory Allocation"}},
    {"sites and slots of IPE modules", "large-older", unchanged,
        {"Main 1 0 004 QBDL01AA 0", "Fibre 'ROOM 2 ' 2 0 008 QBDL01AA 1", "3 1 012 QBTR08AA",
            "3 13 020 UNEQUIPPED\n3 16 020 QBAL01AA 2\nMain 'ROOM 4' 4 0 QBAL16AA 7"},
        {"ROOM 3"},
        "UPDATE AllModules SET FREENAME = ' UNKNOWN ' WHERE Module_No = 1;"
        "UPDATE AllModules SET Type2 = 3 WHERE Module_No = 2;"
        "UPDATE AllModules SET SEG0 = '   ' WHERE Module_No = 4;"
        "UPDATE AllUEM SET Slot_No = Slot_No + 2 * (Slot_No > 13), CardID = CASE Slot_No WHEN 0 THEN 'NOSLOT' ELSE "
        "CardID END WHERE Module_ID = (SELECT ModuleID FROM AllModules WHERE Module_No = 3)"},
    {"IPE applications stay where they are", "large-older", unchanged,
        {"UNEQUIPP 10 4 of the unequipped slots are occupied by IPE Application(s)"}, {"loop64-79"},
        "UPDATE AllUEM SET CardID = 'UNEQUIPPED' WHERE SlotID IN (4, 5, 6);"
        "UPDATE AllUEM SET CardID = 'unequipped' WHERE Module_ID = 15"},
    {"only core networks", "large-older", unchanged, {"Site Module# Slot Code\nQBNET100 loop0-15 PWR Power Supply"}, {},
        "DELETE FROM AllModules WHERE Type1 = 2"},
    {"one network group", "large-older",
        [](Site &s) {
            // The summary takes its column from the counts, here Grp3, while the details list
            // loops 0 and 1, within glbMaxLoops, under group 0.
            useOnlyGroups(s, {3});
            s.site.glbMaxLoops = 2;
            s.site.glbSpecialIssue = true;
        },
        {"Grp3 Total", "PR30 0 0\nPCM 0 0\nD2LI 0 0\nSPARE 0 0",
            "Group Loop Code\n0 0 ENET\n0 1 ENET\n* indicates position of superloop"}},
    {"groups with a gap", "large-older",
        [](Site &s) {
            // Group 1 is skipped in both parts. Loops are numbered through, 32 to a group, so the
            // last loop of group 2 is 2 x 32 + 31 = 95.
            useOnlyGroups(s, {0, 2});
        },
        {"Grp0 Grp2 Total", "0 31 ENET 2 95 ENET\n* indicates position of superloop"}},
    {"no network group", "large-older", [](Site &s) { useOnlyGroups(s, {}); },
        {"Networks Summary\nTotal\nENET 0", "SPARE 0\nNetworks Details\n* indicates position of superloop"}},
};

}

class TestDetailed : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void lines_data() { addRows(cases); }
    void lines();
    void withoutHardware();
    void unusableSurvey_data();
    void unusableSurvey();
    void guessedPlacesInItalics();
    void memory_data();
    void memory();
    void moduleGrid();
    void fitsPrintedPage_data();
    void fitsPrintedPage();
};

void TestDetailed::lines()
{
    QFETCH(int, index);
    Site s(cases[index].capture);
    Answers answers;
    s.survey(cases[index].surveyChange);
    cases[index].change(s);
    // Fails for false and for an empty optional alike.
    QCOMPARE(createDetailedReport(workingFile(Report::Detailed), s.source).commandsEnabled, std::optional(true));
    // Must stay last: a failed QVERIFY2 inside check returns from check alone, so statements after
    // it would still run.
    cases[index].check(Report::Detailed);
}

// A missing hardware print doesn't stop the report: no survey is made here, and a report with a
// notice is still expected.
void TestDetailed::withoutHardware()
{
    Site s("small-later");
    s.site.glbCequMissing = true;
    const ReportResult result = createDetailedReport(workingFile(Report::Detailed), s.source);
    // The negation tests whether the optional holds a value, so commandsEnabled must be empty; one
    // that holds false would fail.
    QVERIFY(result.written && !result.commandsEnabled);
    const QStringList shown = reportLines(workingFile(Report::Detailed));
    QCOMPARE(shown[1], u"!! Hardware configuration not available !!");
    QCOMPARE(shown.last(2), (QStringList{QString(28, u'_'), u"{end of file}"_s}));
}

// The rows break the survey in different ways: a table gone, core or gateways without a real card,
// no groups, or a group that no longer points to its module.
void TestDetailed::unusableSurvey_data()
{
    QTest::addColumn<QByteArray>("capture");
    QTest::addColumn<QByteArray>("change");
    QTest::newRow("no table") << "large-later"_ba
                              << "DROP TABLE AllUEMQN"_ba;
    QTest::newRow("no card in the gateways") << "small-later"_ba
                                             << "UPDATE AllUEMQN SET CardID = '========'"_ba;
    QTest::newRow("no card in the core") << "large-older"_ba
                                         << "UPDATE AllUEM SET CardID = 'UNEQUIPPED'"_ba;
    QTest::newRow("no group") << "large-older"_ba
                              << "DELETE FROM AllGroups"_ba;
    QTest::newRow("module not in its group") << "large-older"_ba
                                             << "UPDATE AllGroups SET ModuleID1 = -1"_ba;
}

// The report must be refused as a whole: a message, an explicit false for the commands, and no
// file. The last check also fails on a report left at that path by an earlier test.
void TestDetailed::unusableSurvey()
{
    QFETCH(QByteArray, capture);
    QFETCH(QByteArray, change);
    Site s(capture.constData());
    s.survey(change.constData());
    Answers answers;
    answers.expect(u"Zarvello is unable to generate a Details Report for this System."_s);
    const ReportResult result = createDetailedReport(workingFile(Report::Detailed), s.source);
    QVERIFY(!result.written);
    QCOMPARE(result.commandsEnabled, std::optional(false));
    QVERIFY(!QFile::exists(workingFile(Report::Detailed)));
}

void TestDetailed::guessedPlacesInItalics()
{
    Site s("large-older");
    // Slot 15 gets 2, slot 8 gets 3 and the others 4. The number and code of the first two are
    // expected in italics, while the code in brackets after slot 8 stays upright.
    s.survey("UPDATE AllUEM SET ActionToRun = CASE Slot_No WHEN 15 THEN 2 WHEN 8 THEN 3 ELSE 4 END;"
             "UPDATE AllModules SET ModuleID = 99 WHERE ModuleID = 0");
    QVERIFY(createDetailedReport(workingFile(Report::Detailed), s.source));
    const QStringList code = codeOf(Report::Detailed).split(u"\r\n"_s);
    QVERIFY(code.contains(uR"(\i0 QBCOR100\tab Core0\tab \i0 PWR\tab Power Supply\i0 \par)"));
    QVERIFY(code.contains(uR"(\i0 \tab Core1\tab \i 15\tab QBCO01AA\i0 \par)"));
    QVERIFY(code.filter(uR"(\cf1)"_s).isEmpty()); // no module stands out in the bay face
    QCOMPARE(code.filter(u"QBDC01AA").join(u'|'), uR"(\i0 \tab loop64-79\tab \i 8\tab QBPA01\i0 \tab (QBDC01AA)\par)");
}

void TestDetailed::memory_data()
{
    QTest::addColumn<QString>("cpu");
    QTest::addColumn<bool>("known");
    QTest::addColumn<QList<int>>("values");
    QTest::addColumn<QString>("shown");
    // The expected text doubles as the row's name, so it should differ from row to row.
    const auto row = [](const char *cpu, bool known, const QList<int> &values, const char *shown) {
        QTest::newRow(shown) << QString::fromLatin1(cpu) << known << values << QString::fromLatin1(shown);
    };
    // A known but empty list gives 0, an unknown one indeterminate. The 68030 values are listed
    // singly, while for the 68040 32, 32, 64, 64 become 32 + 32 = 64 and 64 + 64 = 128.
    row("68030", true, {16, 16, 32}, "CP 1|DRAM: 16 + 16 + 32|Flash: Not Applicable");
    row("68030", true, {}, "CP 1|DRAM: 0|Flash: Not Applicable");
    row("68030", false, {}, "CP 1|DRAM: indeterminate|Flash: Not Applicable");
    row("68040", true, {32, 32, 64, 64}, "CP 2|DRAM: 64 + 128|Flash: 8");
    row("68060", false, {}, "CP 3|DRAM: indeterminate|Flash: indeterminate");
    row("68060e", false, {}, "CP unknown - Unexpected result|DRAM: not available|Flash: Not available");
}

// Calls the section's writer directly, without a site or a file. Flash is 8 in each row, yet only
// the 68040 row shows it.
void TestDetailed::memory()
{
    QFETCH(QString, cpu);
    QFETCH(bool, known);
    QFETCH(QList<int>, values);
    RtfWriter rtf;
    writeMemoryAllocation(rtf, {.sCpu = cpu, .iPrimaryFlash = 8, .aMemoryValues = values, .bCpuKnown = known});
    // Takes one blank along with the control word, because that blank ends the word and isn't
    // text.
    static const QRegularExpression controlWords(uR"(\\\w+ ?)"_s);
    QTEST(rtf.lines().mid(5, 3).join(u'|').remove(controlWords), "shown");
}

void TestDetailed::moduleGrid()
{
    Site s("large-older");
    // Empties both tables first and ends with a semicolon, so it can lead each script below and
    // give the same five modules.
    const QByteArray modules =
        "DELETE FROM AllModules; DELETE FROM AllGroups;"
        "INSERT INTO AllGroups (GroupID, ModuleID0, ModuleID1, NetType) VALUES (5, -1, 4, 2);"
        "INSERT INTO AllModules (ModuleID, Row, Col, Tier, Type1, Module_No, GroupID) VALUES (1, 0, 0, 0, 2, 3, 99),"
        " (2, 0, 1, 0, 3, 4, 99), (3, 2, 7, 3, 9, 0, 99), (4, 0, 0, 1, 1, 0, 5), (5, 1, 0, 0, 7, 0, 99);";
    s.survey(modules.constData());
    // Module 3 is the one to mark, hence bold and colour around IGS. Cells are 12 characters wide,
    // not counting control words or the blank that ends one. Tier 0 is at the bottom, and the
    // Row-0 label fills 2 x 12 + 1 = 25 characters. Module 5, of type 7, isn't drawn.
    QCOMPARE(BuildModuleGridRtf(s.paths, 3), uR"(|            |            ||    \b\cf1 IGS\cf0\b0      |\par
|            |            ||            |\par
|            |CORENET 5,1 ||            |\par
|   IPE #4   |  CORE #1   ||            |\par
|============|============||============|\par
|   Col-1    |   Col-0    ||   Col-7    |\par
|~~~~~~~~~~Row-0~~~~~~~~~~||~~~Row-2~~~~|)");

    // Seven columns stand side by side.
    s.survey((modules
        + "UPDATE AllModules SET Type1 = 3, Row = 0, Col = ModuleID, Tier = 0;"
          "INSERT INTO AllModules (ModuleID, Row, Col, Tier, Type1, Module_No) VALUES "
          "(6, 0, 6, 0, 3, 6), (7, 0, 7, 0, 3, 7), (8, 0, 8, 0, 3, 8), (9, 1, 0, 0, 9, 9)")
                 .constData());
    // No module has ID 99, so nothing is marked. Column 8 moves to a second strip, where the Row-0
    // label is repeated beside row 1.
    QVERIFY(BuildModuleGridRtf(s.paths, 99).endsWith(uR"(   Col-7    |\par
|~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~Row-0~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~|\par
\par
|            ||            |\par
|            ||            |\par
|            ||            |\par
|   IPE #8   ||    IGS     |\par
|============||============|\par
|   Col-8    ||   Col-0    |\par
|~~~Row-0~~~~||~~~Row-1~~~~|)"));

    // These can't be drawn: tier 4 when tiers run from 0 to 3, a module whose group is gone,
    // negative columns, and no modules. The grid must come back empty, not partly drawn.
    for (const char *damage : {"UPDATE AllModules SET Tier = 4 WHERE ModuleID = 3", "DELETE FROM AllGroups",
             "UPDATE AllModules SET Col = -1", "DELETE FROM AllModules"}) {
        s.survey(QByteArray(modules + damage).constData());
        QCOMPARE(BuildModuleGridRtf(s.paths, 99), QString());
    }
}

void TestDetailed::fitsPrintedPage_data()
{
    QTest::addColumn<QByteArray>("capture");
    QTest::addColumn<QByteArray>("change");
    QTest::newRow("address and applications")
        << "large-later"_ba
        << "UPDATE NtwkEquipment SET IPAddress = '192.168.100.100', Hostname = 'SIGSERVER100', APPS = 'YYYYYYYYY'"_ba;
    // The grid is spread by ModuleID: 15 goes to row 15 / 8 = 1 and column 15 % 8 = 7.
    QTest::newRow("remote module, wide bay face")
        << "large-older"_ba
        << "UPDATE AllModules SET Type2 = 2, FREENAME = 'WAREHOUSE1' WHERE Type1 = 3; "
           "UPDATE AllModules SET Row = ModuleID / 8, Col = ModuleID % 8; UPDATE AllUEM SET CardID = 'TWELVE CHARS'"_ba;
}

/// Each cell of a table begins at its own tab stop, and no line is broken.
void TestDetailed::fitsPrintedPage()
{
    QFETCH(QByteArray, capture);
    QFETCH(QByteArray, change);
    Site s(capture.constData());
    s.survey(change.constData());
    QVERIFY(createDetailedReport(workingFile(Report::Detailed), s.source));

    QPrinter printer;
    // A twip is 1/1440 inch, so at 600 dots per inch 720 twips give 300 dots.
    const auto dots = [&](qreal twips) { return twips * printer.resolution() / 1440; };
    QTextDocument document;
    readRtf(readWholeFile(workingFile(Report::Detailed)), document);
    // Must be set before the layout is measured, as other metrics could break lines elsewhere.
    document.documentLayout()->setPaintDevice(&printer);
    document.setUseDesignMetrics(true);
    // The default margin would narrow the lines and shift the measured positions.
    document.setDocumentMargin(0);
    // A4 is 11906 by 16838 twips, less 1000 on each side.
    document.setPageSize({dots(9906), dots(14838)}); // A4 without the margins
    QVERIFY(document.pageCount() > 1); // lays it out

    for (QTextBlock block = document.begin(); block.isValid(); block = block.next()) {
        const QString text = block.text();
        // Running text may wrap; table rows, known by a tab, and grid lines, known by a leading
        // bar, may not.
        if (!text.contains(u'\t') && !text.startsWith(u'|'))
            continue;
        QVERIFY2(block.layout()->lineCount() == 1, qPrintable(text));
        qsizetype end = -1;
        // Pairs the first stop with the first tab, the second with the second, until the line has
        // no more tabs. If a cell runs past its stop, the tab jumps to a later one and the
        // difference exceeds the dot allowed. A position counts 15 twips, or 1/96 inch: a stop at
        // 48 lies at 720 twips.
        for (const QTextOption::Tab &stop : block.blockFormat().tabPositions())
            if ((end = text.indexOf(u'\t', end + 1)) < 0)
                break;
            else
                QVERIFY2(qAbs(block.layout()->lineAt(0).cursorToX(int(end) + 1) - dots(stop.position * 15)) < 1,
                    qPrintable(text));
    }
}

// Defines main with a Qt application, which fonts and printer need. The moc include must follow,
// as Q_OBJECT stands in a source file.
QTEST_MAIN(TestDetailed)
#include "testdetailed.moc"
