/*
 * Checks the summary report, the functions that update finished reports, the tables quoted from
 * the log and the texts on ports. Most tests change a sample site in memory, make the report from
 * its source and compare the text read back, or the raw RTF where its frame matters. Failure tests
 * check the message and what is left on disk. The update test writes both reports first, changes
 * them in place and compares them with reports made anew from the same data. The port tests use a
 * bare LoadedSite and no files.
 */
#include "app/common/referencedata.h"
#include "app/reports/detailedreport.h"
#include "app/reports/logextracts.h"
#include "app/reports/portusage.h"
#include "app/reports/reportupdates.h"
#include "app/reports/summarylicences.h"
#include "app/reports/summaryreport.h"
#include "tests/reports/reportcases.h"
#include "tests/support/answers.h"
#include "tests/support/failureof.h"
#include "tests/support/markedlog.h"

using namespace Qt::StringLiterals;

namespace {

// The test makes no survey, so surveyChange has no effect in this table. Where a print is missing,
// the figures taken from it must read N/A and not 0. In the row on much memory, 64 + 32767 = 32831
// goes beyond a signed 16-bit number.
const QList<ReportCase> cases = {
    {"any characters", "small-older",
        [](Site &s) {
            // Backslashes and braces mean something in RTF, and the site name has a character that
            // needs two UTF-16 units; they must come back as typed. An unescaped brace in the font
            // name would close the font table early, and the end mark shows that the text was read
            // to its end.
            s.load.glbLoad.sFileName = u"C:\\new\\{tab}\\Zoë €.log"_s;
            s.load.glbLoadSite = u"Łódź 東京 😀"_s;
            s.settings.glbUser.sEmailAddress = u"}\\par{@x"_s;
            s.settings.glbPrinterFont.sFontName = u"Odd}"_s;
        },
        {"Site Location : Łódź 東京 😀\nEmail Address : }\\par{@x\nLOG File Name : C:\\new\\{tab}\\Zoë €.log\n"
         "ZVI File Name : No ZVI file saved",
            "{end of file}"}},
    {"inter-group switch", "large-older", [](Site &s) { s.site.glbPkg365Present = false; },
        {"System Type : Z1 - 8 with IGS"}},
    {"security ID", "small-later",
        [](Site &s) {
            s.site.glbSecurityId = u"4711"_s;
            s.site.glbAuxId.clear();
        },
        {"Aux ID : N/A\nDongle/Security ID : 4711"}},
    {"generic without flash", "small-older",
        [](Site &s) {
            s.site.glbSysGeneric = u"14"_s;
            // Taken from the loaded part codes, so the row follows them if they change.
            s.site.glbCpuConfig.sCpuCode = s.program.codes.MscCpuEngCode;
            s.site.glbFreeCeMuxSlots = 7;
        },
        {"DRAM : 16 M-Bytes", "Existing Number of Cabinets : 4",
            "Existing Number of CE MUX Slots Not Occupied by CE MUX Cards : 7"},
        {"Flash"}},
    {"memory unknown", "small-older", [](Site &s) { s.site.glbCpuConfig.bCpuKnown = false; },
        {"DRAM : indeterminate\nFlash daughterboard memory : indeterminate",
            "Primary Flash = indeterminate\nProgram Store = indeterminate"}},
    {"much memory", "large-older", [](Site &s) { s.site.glbCpuConfig.iPrimaryFlash = 32767; },
        {"CPU Memory : 32831 M-Bytes (DRAM:64 Flash:32767)"}},
    {"DSN at home", "small-later", [](Site &s) { s.load.glbDsnSystem = true; }, {"Software Type : DSN North American"}},
    {"DSN abroad", "small-older", [](Site &s) { s.load.glbDsnSystem = true; }, {"Software Type : DSN International"}},
    {"no upgrade", "small-later", [](Site &s) { s.load.glbOperationDescription = u"Expansion"_s; },
        {"Expansion Report", "Total Upgrade Quantity : Not applicable"}, {"phantom"}},
    {"no redundancy print", "large-later", [](Site &s) { s.site.glbGeoRedMissing = true; }, {},
        {"Georedundant", "High Availability", "virtual office"}},
    {"split row", "small-later",
        [](Site &s) {
            // The analogue licence is expected at 32 + 10 = 42 and the class licence at 6, its own
            // split.
            s.choices.plAnalogueAllocatedTotal = u"32"_s;
            s.choices.txtSplitForAnalog = u"10"_s;
            s.choices.txtSplitForCLASS = u"6"_s;
        },
        {"Analogue Telephones Total : 58 (wired for included)",
            "Wired for analogue user License : 42\nWired for class user License : 6"}},
    {"early target release", "small-older", [](Site &s) { s.load.glbTargetRelease = u"25.40"_s; },
        {"Optional Features detected : 0\nExisting Switch Spare Capacity"}},
    {"China", "small-older",
        [](Site &s) {
            s.load.glbLoadSite = u"China"_s;
            // Of the three features just 12, the desired one, is expected in the line.
            s.choices.colOptionalDetected = {{.Number = 126}, {.Number = 12, .Desired = true}, {.Number = 292}};
        },
        {"Optional Features detected : 12 - CHINA"}},
    {"allocated terminals take no slots", "large-older",
        [](Site &s) {
            s.load.glbLoadSite = u"US"_s;
            s.choices.txtDigitalAllocated = u"5"_s;
        },
        {"Existing Number of Spare IPE Slots on Main Switch : 8"}},
    {"no superloop print", "large-older", [](Site &s) { s.site.glbSupMissing = s.site.glbSupOrXpeMissing = true; },
        {"!! Hardware configuration not available !!", "Existing Number of Spare IPE Slots on Main Switch : N/A",
            "Existing Number of Spare Network Loops : N/A\n"
            "Existing Number of Spare Slots on Non-Blocking S'loops : N/A\n"
            "Existing Number of Equipable IPE Modules : N/A\n"
            "Number of additional Network Groups which can be added to the switch : N/A"}},
    {"no controller print", "large-older", [](Site &s) { s.site.glbXpeMissing = true; },
        {"Existing Number of Spare Network Loops : 22", "Existing Number of Equipable IPE Modules : N/A",
            "Existing Number of Remote sites : 0", "-N/A- 0 -N/A-"}},
    {"remote shelf on fibre", "large-older", [](Site &s) { s.site.glbShelves[1].sShelfKind = u"FIBR"_s; },
        {"Existing Number of Remote sites : 2"}},
    {"few XCT cards", "large-older", [](Site &s) { s.site.glbXctShortage = true; },
        {"Existing Number of Spare Network Loops : 22\n"
         "Please note that the number of XCT cards in the system does not meet recommended guidelines."}},
    {"region with its own licences", "small-older", [](Site &s) { s.load.glbLoadRegion = u"U.K. - JW"_s; },
        {"Unused TNs License : 579"}, {"Wired for Licenses"}},
    {"no questions", "small-older", [](Site &s) { s.site.glbQuestionLog.clear(); }, {"Manual Entries\nNone"}},
};

// Drops commandsEnabled; tests that need it call createSummaryReport themselves.
bool writeSummary(const Site &s)
{
    return createSummaryReport(workingFile(Report::Summary), s.source).written;
}

/// Gives the site a scripts database of its own, without the rules of a licence.
void dropRules(Site &s, const QString &licence)
{
    // Rows are deleted from a copy, so the database that the site pointed to stays whole for other
    // tests.
    const QString copy = workFile(u"rules.mdb"_s);
    writeWholeFile(copy, readWholeFile(s.paths.glbScriptsDbPath));
    referenceDatabase(copy).execute(u"DELETE FROM ISM_OUTPUT WHERE ISM = ?"_s, {licence});
    // Comes last, as the copy is read from the old path. A second call for the same site would
    // read the shortened copy, so removals add up.
    s.paths.glbScriptsDbPath = copy;
}

}

// The class has no fields, so the slots share nothing through it and build what they need
// themselves.
class TestSummary : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void lines_data() { addRows(cases); }
    void lines();
    void frame();
    void failuresKeepTheEarlierReport();
    void licencesKeepTheirLines();
    void acdAgentsComeBeforeAst();
    void updatesReadLikeNewReports();
    void updateWithoutFile();
    void quotedTables();
    void missingTables();
    void portsWithoutTheirPrints();
    void portsThatDontCount();
};

void TestSummary::lines()
{
    QFETCH(int, index);
    Site s(cases[index].capture);
    Answers answers;
    cases[index].change(s);
    QVERIFY(writeSummary(s));
    cases[index].check(Report::Summary);
}

void TestSummary::frame()
{
    Site s("small-older");
    // Feature 34 isn't desired and must be struck through below; 12 is desired and stays plain.
    s.choices.colOptionalDetected = {{.Number = 34}, {.Number = 12, .Desired = true}};
    QCOMPARE(createSummaryReport(workingFile(Report::Summary), s.source).commandsEnabled, std::optional(true));
    const QString code = codeOf(Report::Summary);
    // The file's lines end in CR LF while the literal has bare line breaks, hence split and join.
    QCOMPARE(code.split(u"\r\n"_s).first(4).join(u'\n'),
        uR"({\rtf1\ansi\deff0\deftab720\margl1200\margr1200{\fonttbl{\f1 \fswiss Arial;}
{\f0 Courier;}}{\colortbl\red0\green0\blue0;}
\pard\ql\plain\f1\fs20
\pard\qr\plain{\pict\wmetafile8\picw4022\pich1085\picwgoal2280\pichgoal615 }\par)");
    QVERIFY(code.contains(uR"(detected\tab :\tab \strike 34\strike0  - 12\par)"));
    // The final brace closes the group opened on the first line; without it the RTF would be
    // incomplete.
    QVERIFY(code.endsWith(
        u"\\pard\\plain\\ql\\plain\\f0\\fs20\r\n\\pard\\ql\\plain\\f0\\fs20\\{end of file\\} \\par }\r\n"));
}

void TestSummary::failuresKeepTheEarlierReport()
{
    Site s("small-older");
    Answers answers;
    QVERIFY(writeSummary(s));
    // The yardstick for the last check: neither failure may change this file.
    const QString earlier = codeOf(Report::Summary);

    answers.expect(u"Please ensure the report file in not already opened"_s);
    // Uses the existing report as if it were a folder, so the file can't be created. The optional
    // must then be empty, unlike in the second failure, where it holds false.
    ReportResult result = createSummaryReport(workingFile(Report::Summary) + u"/no folder.rtf"_s, s.source);
    QVERIFY(!result.written && !result.commandsEnabled);

    dropRules(s, u"DIGITAL TELEPHONES TOTAL"_s);
    answers.expect(u"unable to generate a Summary Report"_s);
    result = createSummaryReport(workingFile(Report::Summary), s.source);
    QVERIFY(!result.written);
    QCOMPARE(result.commandsEnabled, std::optional(false));
    QCOMPARE(codeOf(Report::Summary), earlier);
}

void TestSummary::licencesKeepTheirLines()
{
    Site s("small-older");
    // Gives the licences known lines and index 0, so that just those placed below can appear.
    for (const auto &licence : s.site.glbISMs) {
        licence->bAlwaysCalculate = false;
        licence->sLineOutput1 = licence->sName;
        licence->sLineOutput2.clear();
        licence->iIndexInSummary = 0;
        licence->sTypeInSummary = u"System"_s;
    }
    const auto place = [&](Licence::Position licence, qint16 index) {
        s.site.glbISMs[licence]->iIndexInSummary = index;
    };
    // Two licences share index 7, and RAN CON alone is expected there. The one with Licence::Count
    // as its index must not appear.
    place(Licence::RanCon, 7);
    place(Licence::MusCon, 7);
    place(Licence::Ast, 2);
    place(Licence::Pca, Licence::Count);
    s.site.glbISMs[Licence::Ast]->sLineOutput2 = u"second"_s;

    RtfWriter rtf;
    writeSummaryLicences(rtf, u"System"_s, s.source);
    // AST at 2 comes before RAN CON at 7, with nothing written for the unused places between them.
    QCOMPARE(rtf.lines().mid(4).join(u'|'), uR"(AST|second|RAN CON|\par)");
}

void TestSummary::acdAgentsComeBeforeAst()
{
    Site s("small-older");
    // References into the site's licences, so the results of the calculation show here directly.
    QString &agents = s.site.glbISMs[Licence::AcdAgents]->sReported;
    QString &ast = s.site.glbISMs[Licence::Ast]->sReported;
    agents = ast = u"old"_s;
    calcAcdAstLicences(s.source);
    QCOMPARE(agents + u' ' + ast, u"60 16");

    // Set back so that a value from the first run can't pass for a new one.
    agents = ast = u"old"_s;
    dropRules(s, u"AST"_s);
    QCOMPARE(failureOf([&] { calcAcdAstLicences(s.source); }), u"0 ISM_OUTPUT has no row with ISM = AST");
    // The agents were already calculated when AST failed, which proves the order; their new value
    // stays in place.
    QCOMPARE(agents + u' ' + ast, u"60 old");
}

void TestSummary::updatesReadLikeNewReports()
{
    for (const char *capture : {"small-older", "small-later"}) {
        Site s(capture);
        Answers answers;
        s.survey();
        const auto bothReports = [] {
            return reportLines(workingFile(Report::Summary)) + reportLines(workingFile(Report::Detailed));
        };
        // Makes both reports anew over the old files, then reads them.
        const auto newReports = [&] {
            writeSummary(s);
            createDetailedReport(workingFile(Report::Detailed), s.source);
            return bothReports();
        };
        // The labels stand in a line that must stay.
        s.load.glbLoad.sFileName = u"/System ID/Serial Number/Serial No./Email Address/Existing Switch Data"_s;
        const QStringList before = newReports();

        // An update must escape braces and backslashes just as a new report does.
        s.site.glbSiteId = s.site.glbSerialNo = u"{47\\11}"_s;
        s.site.glbOrderFilePath = u"C:\\orders\\é.zvi"_s;
        s.settings.glbUser.sEmailAddress = u"new@example.com"_s;
        s.choices.lstService = u"Other"_s;
        s.site.glbRemovedFeatures = {12, 34};
        s.site.glbAddedFeatures = {};
        s.choices.colOptionalDetected = {{.Number = 5}};
        s.choices.chkViewRawData = true;
        for (const auto update : {updateSystemId, updateSummaryZviFileName, updateSummaryEmailAddress,
                 updateSummaryServiceLevel, updateSummaryOptionalFeatures, updateSummarySwitchData})
            QVERIFY(update(s.source));
        // Read before newReports overwrites the same files. The comparison with the earlier text
        // catches updates that change nothing.
        QStringList updated = bothReports();
        QVERIFY(updated != before);
        QCOMPARE(updated, newReports());

        // Switches the raw data off again, so the switch data is updated in the other direction as
        // well.
        s.choices.chkViewRawData = false;
        QVERIFY(updateSummarySwitchData(s.source));
        updated = bothReports();
        QCOMPARE(updated, newReports());
    }
}

void TestSummary::updateWithoutFile()
{
    const Site s("small-older");
    // With no report written yet, the update must return false and create no file.
    QVERIFY(!updateSystemId(s.source));
    QVERIFY(!QFile::exists(workingFile(Report::Summary)));
}

void TestSummary::quotedTables()
{
    // Lines up to the SLT headings and the NARROW line must be dropped, as must the short FEAT
    // line and the NACT line of CNT.
    const MarkedLog log({{"SLT", "SLT of old    1\nreq  slt\nHEAD    LEFT\n  1st {A}    5 \nNARROW 5"},
        {"CNT",
            "FEAT only\nFEAT CUST            TOTAL\n"
            "TEN          123\n   LEAD              123\nEND    7          \nNACT"}});
    QCOMPARE(getLogExtractSLT(log.path()), u"\\ql\\plain\\f0\\fs20 1st \\{A\\}    5\\par\r\n");
    // Wide gaps shrink, while the four blanks before the 7 stay. The bar at the end shows that the
    // last line is closed by a paragraph mark too.
    QCOMPARE(getLogExtractCNT(log.path()).split(u"\\par\r\n"_s).join(u'|'),
        uR"(\ql\plain\f0\fs20 FEAT CUST TOTAL|TEN 123|LEAD   123|END    7|)");
}

void TestSummary::missingTables()
{
    const MarkedLog log({{"CNT", "no table"}});
    Answers answers;
    // Expected in the order of the calls below: SLT without its mark, CNT without a table, and SLT
    // from a file that doesn't exist.
    answers.expect(u"Zarvello is unable to include SLT table in Summary report"_s);
    answers.expect(u"include CNT table"_s);
    answers.expect(u"include SLT table"_s);
    QCOMPARE(getLogExtractSLT(log.path()), QString());
    QCOMPARE(getLogExtractCNT(log.path()), QString());
    QCOMPARE(getLogExtractSLT(log.path() + u".gone"_s), QString());
}

namespace {

// Joins the texts in a fixed order, MSDL, DTR, MISP, SDI, DCHI, so the place of a difference tells
// which one is wrong.
QString portTexts(const LoadedSite &site, PortsForm form)
{
    return QStringList{GetMsdlAvailablePortsText(site, shippedPartCodes(), form), GetDtrAvailablePortsText(site, form),
        GetMispAvailablePortsText(site, form), GetSdiConfiguredPortsText(site, form),
        GetDchiConfiguredPortsText(site, form)}
        .join(u'|');
}

}

void TestSummary::portsWithoutTheirPrints()
{
    LoadedSite site;
    site.glbSysSize = Large;
    site.glbSysModel = QN;
    site.glbMispPortsMissing = true;
    site.glbMsdlCards = {{.sCardId = u"QBSD02AA"_s}};
    site.glbDChannelCards = {{.iCount = 2}, {.iCount = 1}};
    // For QN the cards entered above are ignored; one form says N/A where the other says 0.
    QCOMPARE(portTexts(site, PortsForm::Report), u"N/A|N/A|N/A|N/A|N/A");
    QCOMPARE(portTexts(site, PortsForm::Header), u"0|0|0|0|0");

    site.glbSysModel = Z1;
    // One card with no port in operation gives 4, and the D-channel counts 2 + 1 give the 3 at the
    // end.
    QCOMPARE(portTexts(site, PortsForm::Report), u"4  (1 card(s))|N/A|N/A|N/A|3");
    QCOMPARE(portTexts(site, PortsForm::Header), u"4|0|0|0|3");
}

void TestSummary::portsThatDontCount()
{
    LoadedSite site;
    site.glbSysSize = Large;
    site.glbSysModel = Z1;
    // The empty entry and the daughterboard don't count as cards. The third does, but its ports
    // are in operation, so 0 are free on one card.
    site.glbMsdlCards = {{}, {.sCardId = shippedPartCodes().MsdlDaughterboardCodeB}, {.sCardId = u"QBSD02AA"_s}};
    site.glbMsdlCards.last().aPorts.fill({.bOper = true});
    // The second shelf is outside the calculation, so its slot is ignored. The 3 ports on two
    // cards fit eight to a card: (8 - 5) + (8 - 8).
    site.glbShelves = {{.bInCalculation = true}, {}};
    site.glbShelves[0].aSlots[1].iDtrPortCount = 5;
    site.glbShelves[0].aSlots[15].iDtrPortCount = 8;
    site.glbShelves[1].aSlots[0].iDtrPortCount = 1;
    // The empty card is skipped; the other has one port in use and 3 left.
    site.glbMispCards = {{}, {.iLoopNo = 4, .aPortInUse = {true}}};
    // The cards add up to 3 and four devices are listed below, yet 2 is expected, so the text is
    // neither of these sums.
    site.glbSdiCards = {{u"ESDI"_s, 1}, {u"TTY"_s, 2}};
    site.glbIoDevices = {
        {.iDevNumber = 1}, {.iDevNumber = 1}, {.iDevNumber = 1, .sType = u"MSDL"_s}, {.iDevNumber = 2}};
    QCOMPARE(portTexts(site, PortsForm::Report), u"0  (1 card(s))|3  (2 card(s))|3  (1 card(s))|2|0");

    // For QN the figure comes from gateway shelves that are Up: 4 counts, the 9 of the shelf that
    // is Down doesn't, and the slots filled above add no cards.
    site.glbSysModel = QN;
    site.glbGatewayShelves = {
        {.lgStatus = eGatewayStatus::Up, .iDtrAvailable = 4}, {.lgStatus = eGatewayStatus::Down, .iDtrAvailable = 9}};
    QCOMPARE(GetDtrAvailablePortsText(site, PortsForm::Report), u"4  (0 card(s))");
}

// Defines a main of its own, so this source can't be linked into one program with another test
// that does the same.
QTEST_MAIN(TestSummary)
#include "testsummary.moc"
