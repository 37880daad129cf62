/*
 * Checks the rules behind repackaging without a window: allocating licences and slots, choosing
 * levels, wording notices, and writing the bill of materials and workbooks. Most tests start from
 * Site, a Program filled with known values, or from rulesOf, which gives bounds directly; they
 * change a few fields, run a rule and compare the result. A slot with the suffix _data supplies
 * the rows for the slot of the same name. Allocation is driven as a user would drive it, with edit
 * for typing and leave for going on to another box.
 */
#include "app/common/state/licences.h"
#include "app/orderfile/generateupload.h"
#include "app/repackaging/allocation.h"
#include "app/repackaging/billofmaterials.h"
#include "app/repackaging/messages.h"
#include "app/repackaging/servicelevels.h"
#include "app/reports/changinglines.h"
#include "platform/database/database.h"
#include "platform/settings/settings.h"
#include "platform/workbook/workbook.h"
#include "tests/support/facts.h"
#include "tests/support/installeddata.h"

#include "tests/support/workbookrows.h"

#include <clocale>
#include <QDir>
#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;
using namespace Wired;

// Qt Test runs the private slots in the order of their declaration, and runs a test once per row
// if it has a _data slot. Q_OBJECT in a source file is why the moc output is included at the end.
class TestRules : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void modes_data();
    void modes();
    void tnLimit_data();
    void tnLimit();
    void shareOfLicences();
    void rowsOfASite();
    void agentsToGiveUp_data();
    void agentsToGiveUp();
    void edits_data();
    void edits();
    void remainder();
    void split();
    void droppedFeatures_data();
    void droppedFeatures();
    void levels();
    void linesOfLostFeatures();
    void optionalFeatureUnknownOrTwice();
    void outcomes_data();
    void outcomes();
    void notices();
    void billOfMaterials();
    void workbook();
};

namespace {

// A large site with 20 left in the Tns licence and 8 spare slots. The two numbers differ on
// purpose for the tests: the quantity that comes out shows which of them a rule has used.
struct Site : Program {
    explicit Site(
        const QString &location = u"France"_s, const QString &region = u"EUROPE"_s, const QString &release = u"25.40"_s)
    {
        codes = shippedPartCodes();
        load.glbLoadSite = location;
        // Set in both the loaded state and the settings, so the two agree whichever of them a rule
        // reads.
        load.glbLoadRegion = settings.glbSiteRegion = region;
        load.glbGotoFbp = true;
        load.glbOperationDescription = u"Upgrade to QN 6000 Rls 7"_s;
        site.glbRelease = release;
        // The first two characters, so "25.40B" gives "25".
        site.glbReleaseMajor = release.left(2);
        site.glbSysSize = Large;
        site.glbSysModel = Z1;
        site.glbSysGeneric = u"27"_s;
        site.glbISMs = makeLicences(codes);
        site.glbSpareIpeSlots = 8;
        licence(Licence::Tns).sLeft = u"20"_s;
    }

    clsISM &licence(Licence::Position position) { return *site.glbISMs[position]; }
};

/// 20 to allocate, 5 of everything to give up, 10 agents at most.
AllocationRules rulesOf(bool countsTns)
{
    AllocationRules rules{.countsTns = countsTns,
        .hasEquipment = true,
        .hasRows = true,
        .hasClassUsers = true,
        .splitsAnalogue = !countsTns,
        .quantity = u"20"_s,
        .maxAcdAgents = 10,
        .maxAst = 10};
    // AcdAgents is left out, so agents have no lower bound here; the rows with "-300" and "-40000"
    // in edits_data rely on that.
    for (const Wired::Box box : {Analogue, Digital, Class, Ast})
        rules.toGiveUp[box] = 5;
    return rules;
}

}

// A quantity of 20 is what is left of the Tns licence, 8 the spare slots of Site. The rows come in
// pairs that differ in size or release, so each shows one condition tipping the choice. "25.40B"
// also makes sure that a letter behind the release does no harm.
void TestRules::modes_data()
{
    QTest::addColumn<QString>("location");
    QTest::addColumn<QString>("region");
    QTest::addColumn<QString>("release");
    QTest::addColumn<int>("size");
    QTest::addColumn<QString>("quantity");
    QTest::newRow("US") << u"US"_s << u"NA"_s << u"22.00"_s << int(Large) << u"20"_s;
    QTest::newRow("small in Canada") << u"Canada"_s << u"NA"_s << u"25.30"_s << int(Small) << u"20"_s;
    QTest::newRow("small in Canada, earlier") << u"Canada"_s << u"NA"_s << u"25.15"_s << int(Small) << u"8"_s;
    QTest::newRow("large in Canada") << u"Canada"_s << u"NA"_s << u"25.30"_s << int(Large) << u"8"_s;
    QTest::newRow("CALA") << u"Peru"_s << u"CALA"_s << u"25.40B"_s << int(Large) << u"20"_s;
    QTest::newRow("CALA, earlier") << u"Peru"_s << u"CALA"_s << u"25.30"_s << int(Large) << u"8"_s;
}

void TestRules::modes()
{
    QFETCH(QString, location);
    QFETCH(QString, region);
    QFETCH(QString, release);
    QFETCH(int, size);
    QFETCH(QString, quantity);
    Site program(location, region, release);
    program.site.glbSysSize = size;
    QCOMPARE(AllocationRules::of(program).quantity, quantity);
    // Slots need a large system as well: the small Canadian site on 25.15 has the quantity 8 and
    // still gives false.
    QCOMPARE(hasWiredForSlots(program), size == Large && quantity == u"8");
}

// With 160 loops a total of 12000 is cut to 10000, and what is left becomes 10000 - 700 = 9300. An
// unknown use counts as 0 and leaves all 10000. If the cap does not bite, or there are no loops,
// the 20 left from Site stays untouched.
void TestRules::tnLimit_data()
{
    QTest::addColumn<int>("loops");
    QTest::addColumn<QString>("total");
    QTest::addColumn<QString>("used");
    QTest::addColumn<QString>("totalAndLeft");
    QTest::newRow("above") << 160 << u"12000"_s << u"700"_s << u"10000 9300"_s;
    QTest::newRow("below") << 160 << u"8000"_s << u"700"_s << u"8000 20"_s;
    QTest::newRow("use unknown") << 160 << u"12000"_s << u"N/A"_s << u"10000 10000"_s;
    QTest::newRow("no loops") << 0 << u"12000"_s << u"700"_s << u"12000 20"_s;
}

void TestRules::tnLimit()
{
    QFETCH(int, loops);
    QFETCH(QString, total);
    QFETCH(QString, used);
    Site program(u"Peru"_s, u"CALA"_s);
    program.site.glbMaxLoops = loops;
    clsISM &tns = program.licence(Licence::Tns);
    tns.sTotal = total;
    tns.sUsed = used;
    limitTns(program);
    QTEST(QString(tns.sTotal + u' ' + tns.sLeft), "totalAndLeft");
}

void TestRules::shareOfLicences()
{
    Site program(u"Canada"_s, u"NA"_s);
    program.site.glbSysType = u"Z1 - "_s + program.codes.Z1Model3Number;
    program.site.glbSysGeneric = u"15"_s;
    program.licence(Licence::AnalogueTelephones).lgCalculated = 100;
    // With the 100 analogue licences the counts add up to 150, 160, 163 and 1281. A fifth of 160
    // is exactly 32, three more lead to 40, the next multiple of 8, and the last row stops at 256.
    for (const auto &[digital, quantity] : {std::pair(50, 32), {60, 32}, {63, 40}, {1181, 256}}) {
        program.licence(Licence::DigitalTelephones).lgCalculated = digital;
        QCOMPARE(AllocationRules::of(program).quantity, QString::number(quantity));
    }
    // The same licences at another location: the quantity is again the 20 left in the Tns licence.
    program.load.glbLoadSite = u"France"_s;
    QCOMPARE(AllocationRules::of(program).quantity, u"20"_s);
}

void TestRules::rowsOfASite()
{
    // Builds the rules and the allocation anew on each call, so every change made to the site
    // below takes effect.
    const auto allocationOf = [](const Program &program) { return Allocation(AllocationRules::of(program)); };
    Site program;
    QCOMPARE(allocationOf(program).firstEmpty(), Analogue);
    // Without spare slots there is nothing to allocate: no box waits to be filled and the
    // remainder is "0", not empty.
    program.site.glbSpareIpeSlots = 0;
    QCOMPARE(allocationOf(program).firstEmpty(), std::nullopt);
    QCOMPARE(allocationOf(program).remainder(), u"0"_s);

    program.site.glbSpareIpeSlots = 8;
    program.site.glbCequMissing = true;
    QCOMPARE(allocationOf(program).rules().quantity, u"N/A"_s);
    QCOMPARE(allocationOf(program).firstEmpty(), std::nullopt);
    QVERIFY(!allocationOf(Site(u"Japan"_s, u"JAPAN"_s)).isShown(Digital));

    // Three steps of the Canadian layout: 22 has no split, 23 has the split layout without the box
    // for CLASS, 24 has both.
    for (const QString &release : {u"22.00"_s, u"23.00"_s, u"24.00"_s}) {
        Site canada(u"Canada"_s, u"NA"_s, release);
        canada.site.glbCallerIdPackages = true;
        canada.site.glbClassSets = 4;
        canada.licence(Licence::ClassTelephones).sUsed = u"N/A"_s;
        Allocation allocation = allocationOf(canada);
        allocation.edit(Analogue, u"1"_s);
        // Compares texts, which works because the major releases here all have two digits; "23.00"
        // is not less than "23", as it is the longer of the two.
        QCOMPARE(allocation.hasSplitLayout(), release >= u"23");
        QCOMPARE(allocation.isShown(SplitClass), release >= u"24");
        RepackChoices choices;
        allocation.fill(choices);
        // One analogue slot makes 16 ports. Where the CLASS split is shown the total stays empty,
        // as the ports are then given by the split.
        QCOMPARE(choices.plAnalogueAllocatedTotal, release >= u"24" ? QString() : u"16"_s);
    }
}

void TestRules::agentsToGiveUp_data()
{
    QTest::addColumn<QString>("region");
    QTest::addColumn<QString>("release");
    QTest::addColumn<int>("agents");
    QTest::newRow("CALA, early") << u"CALA"_s << u"24.21"_s << 26;
    QTest::newRow("CALA") << u"CALA"_s << u"24.22"_s << 30;
    QTest::newRow("NA, early") << u"NA"_s << u"24.21"_s << 16;
    QTest::newRow("NA") << u"NA"_s << u"24.22"_s << 20;
    QTest::newRow("no limit") << u"EUROPE"_s << u"24.22"_s << -1;
}

void TestRules::agentsToGiveUp()
{
    QFETCH(QString, region);
    QFETCH(QString, release);
    Site program(u"Anywhere"_s, region, release);
    program.licence(Licence::AcdAgents).sUsed = u"30"_s;
    program.licence(Licence::AcdAgents).lgCalculated = 20;
    program.site.glbSetCounts[SetRow::Vma].sCount10 = u"4"_s;
    AllocationRules rules;
    rules.takeLicenceBounds(program);
    // The -1 stands for no bound at all, since a missing value cannot be written in the int
    // column.
    QTEST(rules.toGiveUp[AcdAgents].value_or(-1), "agents");
}

// The box holds 2 before each entry. An entry that is refused brings that 2 back, while one that
// cannot be read as a number ends as 0. With 20 to allocate, "20" passes and "21" does not, so the
// new number replaces the 2 and is not added to it.
void TestRules::edits_data()
{
    QTest::addColumn<bool>("countsTns");
    QTest::addColumn<int>("box");
    QTest::addColumn<QString>("typed");
    QTest::addColumn<QString>("text"); // when it is left; it was 2
    QTest::addColumn<QString>("notice");
    const auto row = [](const char *name, bool countsTns, Wired::Box box, const char *typed, const char *text,
                         const char *notice = "") {
        QTest::newRow(name) << countsTns << int(box) << QString::fromUtf8(typed) << QString::fromUtf8(text)
                            << QString::fromUtf8(notice);
    };
    row("all", true, Digital, "20", "20");
    row("one too many", true, Digital, "21", "2");
    row("minimum", true, Class, "-5", "-5");
    row("below the minimum", true, Class, "-6", "2", "Minimum accepted value = -5");
    row("sign alone", false, Digital, "-", "0");
    row("negative slots", false, Digital, "-1", "0");
    row("agents above the maximum", true, AcdAgents, "11", "2");
    row("agents without a minimum", true, AcdAgents, "-300", "-300");
    // Agents have no minimum in these rules, so it is the 16-bit range, down to -32768, that turns
    // this entry away, and without a notice.
    row("beyond 16 bits", true, AcdAgents, "-40000", "2");
    row("AST below the minimum", false, Ast, "-6", "2", "Minimum accepted value = -5");
    // Reading stops at the first character that does not belong to a whole number: "3.5" gives 3
    // and "1E1" gives 1. Blanks are skipped even between digits, and digits of other scripts do
    // not count.
    row("fraction", true, Digital, "3.5", "3");
    row("exponent", true, Digital, "1E1", "1");
    row("hexadecimal", true, Digital, "&H4", "0");
    row("blanks and a sign", true, Digital, " +1 2", "12");
    row("other digits", true, Digital, "٣", "0");
}

void TestRules::edits()
{
    QFETCH(bool, countsTns);
    QFETCH(int, box);
    QFETCH(QString, typed);
    Allocation allocation(rulesOf(countsTns));
    allocation.edit(Wired::Box(box), u"2"_s);
    // The notice comes while typing, but the text is settled only when the box is left, so leave
    // must stand between the two comparisons.
    QTEST(allocation.edit(Wired::Box(box), typed), "notice");
    allocation.leave(Wired::Box(box));
    QTEST(allocation.text(Wired::Box(box)), "text");
}

void TestRules::remainder()
{
    AllocationRules rules = rulesOf(true);
    Allocation allocation(rules);
    allocation.edit(Digital, u"15"_s);
    allocation.edit(Class, u"-4"_s);
    // Digital takes 15 of the 20, and the 4 that Class gives up do not come back to the pool. Only
    // 5 remain, so the 6 is refused and the box falls back to 0.
    allocation.edit(Analogue, u"6"_s);
    QCOMPARE(allocation.text(Analogue), u"0"_s);
    QCOMPARE(allocation.remainder(), u"5"_s);

    QVERIFY(allocation.leave(Digital));
    // The same number in another spelling is no change: nothing is pending, leave reports false,
    // and the text is tidied to "15".
    allocation.edit(Digital, u"015"_s);
    QVERIFY(!allocation.isPending(Digital));
    QVERIFY(!allocation.leave(Digital));
    QCOMPARE(allocation.text(Digital), u"15"_s);

    // With less than nothing to allocate, each entry ends as 0, even the negative one.
    rules.quantity = u"-3"_s;
    Allocation overdrawn(rules);
    for (const QString &typed : {u"1"_s, u"-1"_s, u"0"_s}) {
        overdrawn.edit(Digital, typed);
        QCOMPARE(overdrawn.text(Digital), u"0"_s);
    }
}

void TestRules::split()
{
    Allocation allocation(rulesOf(false));
    allocation.edit(Analogue, u"2"_s);
    allocation.leave(Analogue);

    // Passing through both boxes makes no split.
    QVERIFY(!allocation.leave(SplitAnalogue));
    QVERIFY(!allocation.leave(SplitClass));
    QCOMPARE(allocation.firstEmpty(), SplitClass);

    // Two slots give 32 ports. 6 is accepted, 33 is more than there are and -1 is below zero, so
    // the box returns to 6 and the other side becomes 32 - 6 = 26.
    for (const QString &typed : {u"6"_s, u"33"_s, u"-1"_s})
        allocation.edit(SplitClass, typed);
    QVERIFY(allocation.leave(SplitClass));
    // The box that was filled in by the split counts as settled, as if the user had left it.
    QVERIFY(!allocation.isPending(SplitAnalogue));
    QVERIFY(!allocation.leave(Analogue));
    RepackChoices choices;
    allocation.fill(choices);
    QCOMPARE(choices.txtSplitForAnalog, u"26"_s);
    QCOMPARE(choices.txtSplitForCLASS, u"6"_s);
    QCOMPARE(choices.plAnalogueAllocatedTotal, QString()); // or the ports would count twice

    // Another number of slots makes the old split void. Joining both texts checks in one go that
    // both are empty.
    allocation.edit(Analogue, u"1"_s);
    QVERIFY(allocation.leave(Analogue));
    QCOMPARE(allocation.text(SplitAnalogue) + allocation.text(SplitClass), QString());
}

void TestRules::droppedFeatures_data()
{
    QTest::addColumn<QString>("notice");
    QTest::newRow("25.00")
        << u"The following Features are not supported on Release 25\rand will be removed from your keycode\r\r7"_s;
    QTest::newRow("25.40")
        << u"The following Features are not supported on Release 25.40\rand will be removed from your keycode\r\r7"_s;
    QTest::newRow("27.50")
        << u"The following features are not supported on QN 6000 Rls 4.5 and will be removed from your keycode\r\r101 - 205"_s;
}

void TestRules::droppedFeatures()
{
    // The row name doubles as the release, so a renamed row changes what is tested.
    const QString release = QString::fromLatin1(QTest::currentDataTag());
    // Both lists are filled each time. The 25 releases must name only the unsupported 7, and 27.50
    // only the retired 101 and 205.
    QTEST(droppedFeaturesNotice(release, {.glbRetiredSystemFeatures = {101, 205}, .glbUnsupportedFeatures = {7}}),
        "notice");
    // A list with nothing but 0 stands for no features and gives no notice.
    QCOMPARE(droppedFeaturesNotice(release, {.glbUnsupportedFeatures = {0}}), QString());
}

void TestRules::levels()
{
    LoadedSite site;
    // Levels count from 1, so place 0 is empty in the names, the children and the matrix alike.
    site.glbLevelNames = {{}, u"Basic"_s, u"Plus"_s, u"Max"_s};
    site.glbLevelChildren = {{}, u"1;2;3;"_s, u"2;3;1;"_s, u"3;2;1;"_s};
    for (const QList<int> &packages : {QList<int>{}, {10, 20}, {10, 20, 30, 31}, {10, 20, 30, 31, 40, 418}}) {
        site.glbLevelMatrix.append(QList<bool>(420));
        for (const int package : packages)
            site.glbLevelMatrix.last()[package] = true;
    }
    site.glbRelease = site.glbReleaseMajor = u"25"_s;
    site.glbRepackFeatures = {10, 30};
    site.glbEquivLevel = 2;
    // Level 2 has the children "2;3;1;", and the choices appear in that order.
    QCOMPARE(desiredLevels(site), QStringList({u"Plus"_s, u"Max"_s, u"Basic"_s}));

    // The place is a position in the list above, not a level number: 2 means Basic, 1 Max and 0
    // Plus.
    const auto choose = [&](int place) {
        chooseDesiredLevel(place, site);
        return u"%1 lost, %2 gained"_s.arg(
            featureListText(site.glbRemovedFeatures), featureListText(site.glbAddedFeatures));
    };
    // Basic has 10 and 20 while the site has 10 and 30, so 30 is lost and 20 gained. Each later
    // call must replace the lists of the one before. An empty list reads as "0", and 418 is in Max
    // but is not named as gained.
    QCOMPARE(choose(2), u"30 lost, 20 gained"_s);
    QCOMPARE(choose(1), u"0 lost, 20 - 31 - 40 gained"_s);
    QCOMPARE(choose(0), u"0 lost, 20 - 31 gained"_s);
    site.glbEquivLevel = 0; // no level to choose
    QCOMPARE(choose(0), u"0 lost, 0 gained"_s);
}

void TestRules::linesOfLostFeatures()
{
    QCOMPARE(lostFeaturesText({}), QString());
    // Seven numbers fill a line, and it is ended even if none follow. With an eighth, the
    // separator is broken after its dash, so the next line starts with a blank.
    QCOMPARE(lostFeaturesText({1, 2, 3, 4, 5, 6, 7}), u"1 - 2 - 3 - 4 - 5 - 6 - 7\n"_s);
    QCOMPARE(lostFeaturesText({1, 2, 3, 4, 5, 6, 7, 8}), u"1 - 2 - 3 - 4 - 5 - 6 - 7 -\n 8"_s);
}

void TestRules::optionalFeatureUnknownOrTwice()
{
    const InstalledData data;
    // 126 appears twice and must come out once. 999 is not known, but stays in the list with its
    // number as the mnemonic.
    const QList<clsSwFeature> features = optionalFeatures(data.paths, {.glbOptionalSystemFeatures = {126, 999, 126}});
    QCOMPARE(features.size(), 2);
    QCOMPARE(features[0].Description, u"Wake-up calls"_s);
    QCOMPARE(features[1].Mnemonic, u"999"_s);
    QVERIFY(optionalFeatures(data.paths, {.glbOptionalSystemFeatures = {0}}).isEmpty());
}

// Each text is only the end of the message, as the test uses endsWith. Cancelling or lacking a
// printer is mere information, a refusal is an exclamation, and an error with a cause is critical
// and shows that cause.
void TestRules::outcomes_data()
{
    QTest::addColumn<Command>("command");
    QTest::addColumn<int>("outcome");
    QTest::addColumn<QString>("text");
    QTest::addColumn<Icon>("icon");
    QTest::newRow("upload refused") << Command::Upload << 2004 << u"Zarvello did not create an ZVI file"_s
                                    << Icon::Exclamation;
    QTest::newRow("upload cancelled") << Command::Upload << 2005 << u"Zarvello did not create an ZVI file"_s
                                      << Icon::Information;
    QTest::newRow("order not written") << Command::Upload << 2007
                                       << u"\r\rReference: \r    Err# 2007\r    in \"routine\"\r    why"_s
                                       << Icon::Critical;
    QTest::newRow("order not sealed") << Command::Upload << 2011 << u"support desk for assistance\r\rwhy"_s
                                      << Icon::Critical;
    QTest::newRow("save cancelled") << Command::SaveDetails << 2005 << u"Zarvello did not save the details report"_s
                                    << Icon::Information;
    QTest::newRow("not replaced") << Command::SaveSummary << 2006
                                  << u"Zarvello did not overwrite existing Summary Report"_s << Icon::Exclamation;
    QTest::newRow("save failed") << Command::SaveDetails << 2009 << u"while saving Details Report\rwhy"_s
                                 << Icon::Critical;
    QTest::newRow("no printer") << Command::PrintSummary << 2012 << u"Zarvello did not print the summary report"_s
                                << Icon::Information;
    QTest::newRow("unforeseen") << Command::PrintDetails << 1 << u"while sending document to printer\rwhy"_s
                                << Icon::Critical;
}

void TestRules::outcomes()
{
    QFETCH(Command, command);
    QFETCH(int, outcome);
    QFETCH(QString, text);
    // The routine is handed over for every command, but among these rows only the order that was
    // not written names it.
    const auto box = outcomeBox(command, OrderFileError(Error::own(outcome, u"why"_s), u"routine"_s, {}));
    QVERIFY(box);
    QVERIFY2(box->text.endsWith(text), qPrintable(box->text));
    QTEST(box->icon, "icon");
    // This outcome shows no box, whichever command it came from.
    QVERIFY(!outcomeBox(command, Error::own(Outcome::FeaturesNotChosen)));
}

void TestRules::notices()
{
    const LoadState japan{.glbLoadRegion = u"JAPAN"_s};
    // In Japan an upload brings two notices and saving the summary one; the other commands checked
    // here, and an upload in another region, bring none.
    QCOMPARE(noticesBefore(Command::Upload, japan).size(), 2);
    QCOMPARE(noticesBefore(Command::SaveSummary, japan).size(), 1);
    QCOMPARE(noticesBefore(Command::SaveDetails, japan).size(), 0);
    QCOMPARE(noticesBefore(Command::PrintSummary, japan).size(), 0);
    QCOMPARE(noticesBefore(Command::Upload, {.glbLoadRegion = u"U.K. - JW"_s}).size(), 0);
}

void TestRules::billOfMaterials()
{
    const InstalledData data;
    const QString file = workFile(u"survey.mdb"_s);
    Database::create(file, secret(u"SurveyPassword"_s));
    // Licences used '0', 'N/A' or not at all drop out, and so do Q_CT01 and the unequipped place.
    // Q_DL16AA is there twice and is counted as 2.
    Database(file, secret(u"SurveyPassword"_s)).runScript(uR"(
        CREATE TABLE Licenses (PECCODE TEXT, USED TEXT);
        INSERT INTO Licenses VALUES ('Q_L9', '12'), ('Q_L2', '0'), ('Q_L3', 'N/A'), ('Q_L4', ''), ('Q_L1', '05'), ('QXL5', '7');
        CREATE TABLE AllUEM (CardID TEXT);
        INSERT INTO AllUEM VALUES ('Q_DL16AA'), ('Q_AL16AA'), ('Q_DL16AA'), ('Q_CT01'), ('UNEQUIPPED'), ('QXDL16AA');)"_s);
    PartCodes codes;
    // In an SQL pattern the underscore matches any character, and then QXL5 and QXDL16AA would
    // wrongly be listed.
    codes.PartCodePrefix = u"Q_"_s; // no wildcard
    // Licences keep the order of the table and their use as text, so "05" keeps its zero. Cards
    // carry a number, and AL comes before DL although it was inserted later.
    const QList<QVariantList> items = {
        {u"Q_L9"_s, u"12"_s}, {u"Q_L1"_s, u"05"_s}, {u"Q_AL16AA"_s, 1}, {u"Q_DL16AA"_s, 2}};
    // The leading :: is needed, since the test slot of the same name hides the free function.
    QCOMPARE(::billOfMaterials(file, codes), items);
}

/// On a machine that writes a comma for the decimal point.
void TestRules::workbook()
{
    const QTemporaryDir locales;
    QVERIFY(QDir(locales.path()).mkdir(u"comma"_s));
    const QByteArray numbers = readWholeFile(u"/usr/lib/locale/C.utf8/LC_NUMERIC"_s);
    // One byte is swapped for one byte, so the layout of the binary locale file stays intact.
    writeWholeFile(locales.filePath(u"comma/LC_NUMERIC"_s), QByteArray(numbers).replace('.', ','));
    // Must be set before setlocale, which looks up the name "comma" in this folder. The locale
    // then holds for the rest of the process, so a test placed after this one would run with it
    // too.
    qputenv("LOCPATH", locales.path().toLocal8Bit());
    QVERIFY(std::setlocale(LC_NUMERIC, "comma"));

    const QTemporaryDir folder;
    const QString path = folder.filePath(u"Zürich.xlsx"_s);
    // Each value has its trap: markup characters, an empty row that must keep its place, "05" and
    // "=1+1" that must stay text, and 2.5, which must not be written as "2,5".
    const QList<QVariantList> rows = {{u"<Zürich> & co"_s}, {}, {u"05"_s, 2.5}, {u"=1+1"_s, 7.0}};
    writeWorkbook(path, rows);
    QCOMPARE(workbookRows(path), rows);

    // A failed write must leave the earlier workbook as it was, and no partly written file beside
    // it; hidden files are counted for that reason.
    QVERIFY_THROWS_EXCEPTION(Error, writeWorkbook(path, {{QString(40000, u'x')}})); // more than a cell takes
    QCOMPARE(workbookRows(path), rows);
    QCOMPARE(QDir(folder.path()).entryList(QDir::Files | QDir::Hidden).size(), 1);
}

// Runs without a GUI application, so these tests need no display.
QTEST_GUILESS_MAIN(TestRules)
#include "testrules.moc"
