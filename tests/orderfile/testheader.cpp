/*
 * Builds order headers and whole order files from sample data and compares their text with what is
 * expected. A test creates its own OutputSample, changes fields in it or rows in the databases its
 * paths name, and then hands sample.source to the code under test. Single fields go through
 * header(), which filters the lines of build_ZVI_HEADER; tests on the file as a whole use
 * createQuorvaneReport and read the file back. Changes stay in the sample until the test ends, so
 * later comparisons in a test build on earlier ones.
 */
#include "app/orderfile/orderfile.h"
#include "app/orderfile/sections.h"
#include "platform/database/database.h"
#include "platform/settings/settings.h"
#include "tests/orderfile/outputsample.h"
#include "tests/support/failureof.h"

#include <QTest>

using namespace Qt::StringLiterals;

namespace {

/// The lines of the header that begin like this, with "=" for their tabs and "|" between them.
QString header(const OutputSample &sample, const QString &beginning)
{
    // The builder runs anew on each call, so a test can change the sample between two calls and
    // compare both results.
    QStringList lines = linesOf(build_ZVI_HEADER, sample.source);
    // The beginning is matched with its case and as a prefix: "System Dongle" keeps three lines,
    // "System Dongle ID Date" one. An empty beginning keeps them all.
    lines.removeIf([&](const QString &line) { return !line.startsWith(beginning); });
    // A field that is absent gives an empty string, and so fails a comparison instead of passing
    // unnoticed.
    return lines.join(u'|').replace(u'\t', u'=');
}

}

class TestHeader : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void expansionOfAnUnknownSystem()
    {
        OutputSample sample(u"large-older"_s);
        // Major and minor number are filled up to two digits in the file: 8.1.123 becomes
        // 08.01.123.
        sample.program.state.glbVersion = u"8.1.123"_s;
        sample.program.load.glbOperationDescription = u"upgrade to nothing"_s;
        sample.site.glbSysModel = UnknownModel;
        // One empty entry still takes a line of its own, the "\t \r\n" between the two EVENTSLOG
        // lines at the end of the file.
        sample.site.glbQuestionLog = {QString()};
        const QString path = workFile(u"order.tmp"_s);
        createQuorvaneReport(path, sample.source);

        const QByteArray order = readWholeFile(path);
        QVERIFY(order.startsWith(
            "Zarvello Version\t08.01.123\r\nZVI file Type\tFBP\r\nEdited ZVI file\t0\r\nHEADER:\t \r\n"));
        QVERIFY(!order.contains("\nFNF\t"));
        // The line break before the name and the \r after the 0 pin the whole field, so a longer
        // number that starts with 0 would not pass.
        QVERIFY(order.contains("\nUpgrade Quantity\t0\r"));
        QVERIFY(order.endsWith("END OF HEADER:\t \r\nEVENTSLOG:\t \r\n\t \r\nEND OF EVENTSLOG:\t \r\n"));
    }

    // Absence comes in several forms here: blanks, empty text, "Not Available", default values and
    // a false flag. Text fields then report N/A or a single blank, while counts report 0, as with
    // "N/A" licences left, which become "TN unused=0".
    void valuesThatAreMissing()
    {
        OutputSample sample(u"large-older"_s);
        sample.program.settings.glbUser.sName = u"  "_s;
        sample.site.glbAuxId.clear();
        sample.site.glbDongle = {u"Not Available"_s, {}, {}};
        sample.site.glbCpuConfig.bCpuKnown = false;
        sample.site.glbSystemSpecificFeatures.clear();
        sample.site.glbISMs[Licence::Tns]->sLeft = u"N/A"_s;
        QCOMPARE(header(sample, u"UserName"_s), u"UserName= "_s);
        QCOMPARE(header(sample, u"System Aux"_s), u"System Aux ID=N/A"_s);
        QCOMPARE(header(sample, u"System Dongle"_s),
            u"System Dongle ID1=N/A|System Dongle ID2=N/A|System Dongle ID Date=N/A"_s);
        QCOMPARE(header(sample, u"Processor Memory"_s), u"Processor Memory DRAM=N/A|Processor Memory Flash=N/A"_s);
        QCOMPARE(header(sample, u"System Specific"_s), u"System Specific Feature=0"_s);
        QCOMPARE(header(sample, u"TN unused"_s), u"TN unused=0"_s);
    }

    // Midnight stands for a date without a time. Day and month come in that order with two digits,
    // so 5 March is 05-03.
    void dongleDateHasATimeUnlessAtMidnight()
    {
        OutputSample sample(u"large-older"_s);
        sample.site.glbDongle.dtManufactured = QDateTime({1999, 3, 5}, {14, 7, 9});
        QCOMPARE(header(sample, u"System Dongle ID Date"_s), u"System Dongle ID Date=05-03-1999 14:07:09"_s);
        sample.site.glbDongle.dtManufactured.setTime({0, 0});
        QCOMPARE(header(sample, u"System Dongle ID Date"_s), u"System Dongle ID Date=05-03-1999"_s);
    }

    /// Text from outside can neither end a line or field nor forge one.
    void controlCharactersAreBlanks()
    {
        OutputSample sample(u"large-older"_s);
        // The second entry is only a place for orderWith to overwrite; without it index 1 would be
        // out of range.
        sample.site.glbQuestionLog = {u"Wall cabinet ?\r\r\rCabinet 1"_s, {}};
        const auto orderWith = [&](const QString &text) {
            // If a line break in the text survived, "EMail" would start a line and look like a
            // field of its own.
            sample.program.settings.glbUser.sCompanyName = u"Acme"_s + text + u"EMail"_s;
            sample.site.glbISMs[Licence::SipAccessPorts]->sTotal = u"8"_s + text;
            sample.site.glbQuestionLog[1] = u"=> "_s + text;
            // The database object is a temporary, gone before the report is created. Binding the
            // text as a value keeps its control characters out of the SQL.
            Database(sample.program.paths.glbLayoutDbPath, secret(u"SurveyPassword"_s))
                .execute(u"UPDATE AllUEM SET CardID = ? WHERE SlotID = 2"_s, {u"QBDL01AA"_s + text});
            const QString path = workFile(u"order.tmp"_s);
            createQuorvaneReport(path, sample.source);
            return fromAnsi(readWholeFile(path));
        };
        // \r is left out on purpose of the comparison, because the question log keeps it, as the
        // last check shows.
        const QString controls = u"\n\t\v\x01\x7f\u0085\u009d\u2028\u2029"_s;
        const QString order = orderWith(controls);
        // Comparing with an order made from nine blanks proves that the nine characters are
        // replaced one for one, neither dropped nor merged.
        QCOMPARE(order, orderWith(QString(controls.size(), u' ')));
        QVERIFY(order.contains(u"\r\nWall cabinet ?\r\r\rCabinet 1\t \r\n"));
    }

    void systemTypeByRelease()
    {
        OutputSample sample(u"large-older"_s);
        const QString copy = workFile(u"main.mdb"_s);
        // std::exchange yields the old path for reading while the sample is switched to the copy,
        // so the updates below leave the original database alone.
        writeWholeFile(copy, readWholeFile(std::exchange(sample.program.paths.glbMainDbPath, copy)));
        Database reference(copy, secret(u"DatabasePassword"_s));
        // A doubled quote is one quote in SQL, so the stored types are a'0, a'3 and a'4. A lookup
        // that pasted the type unquoted into its SQL would break on them.
        reference.runScript(u"UPDATE SYSTEM_DEF SET DISPLAY_SW0 = 'a''0', DISPLAY_SW3 = 'a''3', DISPLAY_SW4 = 'a''4',"
                            "ZVI_SYS_NAME_SW0 = 'K0', ZVI_SYS_NAME_SW3 = 'K3', ZVI_SYS_NAME_SW4 = 'K4'"_s);
        // The release decides which pair of columns is used: 25 reads SW0, 26 reads SW3 and 27
        // reads SW4, so 26 with a'3 gives K3.
        for (const auto &[release, generation] : {std::pair(25, 0), {26, 3}, {27, 4}}) {
            sample.site.glbReleaseMajor = QString::number(release);
            sample.site.glbSysType = u"a'%1"_s.arg(generation);
            QCOMPARE(header(sample, u"System Type"_s), u"System Type=K%1"_s.arg(generation));
        }
        // Release 27 and type a'4 are still set from the loop. First the row is found but its name
        // holds N/A; then the name is good but no row shows a'4. Both must end in the same error.
        for (const QString &damage : {u"ZVI_SYS_NAME_SW4 = 'K N/A'"_s, u"ZVI_SYS_NAME_SW4 = 'K', DISPLAY_SW4 = ''"_s}) {
            reference.runScript(u"UPDATE SYSTEM_DEF SET "_s + damage);
            QCOMPARE(failureOf([&] { createQuorvaneReport(workFile(u"order.tmp"_s), sample.source); }),
                u"2007 Error in build_ZVI_HEADER\r\rThe reference data does not fit this system.\r\r"
                "Table SYSTEM_DEF has no name for the order system for a'4\rSite: France"_s);
        }
    }

    void surveyIsCompleteWhenEveryPositionIsConfirmed()
    {
        OutputSample sample(u"large-older"_s);
        const auto completionAfter = [&](const QString &change) {
            Database(sample.program.paths.glbLayoutDbPath, secret(u"SurveyPassword"_s)).runScript(change);
            return header(sample, u"Site Survey completion"_s).right(1);
        };
        // Two different identifiers are set, so that the SystemID of the survey can be matched
        // against either one.
        sample.site.glbSiteId = u"SITE"_s;
        sample.site.glbSerialNo = u"SERIAL"_s;
        // Confirmed positions alone are not enough while the SystemID fits neither identifier.
        QCOMPARE(completionAfter(u"UPDATE AllModules SET CoordinatesStatus = 1"_s), u"0"_s);
        QCOMPARE(completionAfter(u"UPDATE SystemProfile SET SystemID = 'SITE'"_s), u"1"_s);
        QCOMPARE(completionAfter(u"UPDATE SystemProfile SET SystemID = 'SERIAL'"_s), u"1"_s);
        // The SystemID still fits, so the one unconfirmed module is what turns the result back to
        // 0.
        QCOMPARE(completionAfter(u"UPDATE AllModules SET CoordinatesStatus = 0 WHERE ModuleID = 3"_s), u"0"_s);

        sample.program.paths.glbLayoutDbPath = workFile(u"none.mdb"_s);
        QCOMPARE(header(sample, u"Site Survey completion"_s), u"Site Survey completion=0"_s);
    }

    void featuresOfChinaGoAsOne()
    {
        OutputSample sample(u"large-older"_s);
        // 126 is desired and is covered by the single word CHINA, without its number. 300 is not,
        // and is still listed by number as deselected.
        sample.repackaging.choices.colOptionalDetected = {{.Number = 126, .Desired = true}, {.Number = 300}};
        sample.program.load.glbLoadSite = u"China"_s;
        QCOMPARE(header(sample, u"Optional"_s),
            u"Optional Feature Deselected=300|Optional Feature=0|Optional Feature=CHINA"_s);
    }

    void installedLevelOnlyOutsideAmerica()
    {
        OutputSample sample(u"large-older"_s);
        // The level is an index into the names: 1 picks "Old", and entry 0 is empty.
        sample.site.glbLevelNames2540 = {{}, u"Old"_s};
        sample.site.glbEquivLevel2540 = 1;
        const auto level = [&](int release, const char16_t *region, const char16_t *operation) {
            sample.site.glbReleaseMajor = QString::number(release);
            sample.program.load.glbLoadRegion = QString::fromUtf16(region);
            sample.program.load.glbOperationDescription = QString::fromUtf16(operation);
            return header(sample, u"Installed Service Level"_s).section(u'=', 1);
        };
        // Releases 15 and 26 are the edges that still report the level; 14 and 27 lie just
        // outside. The last two lines keep release 25 and spoil only the region or the operation.
        QCOMPARE(level(15, u"EUROPE", u"Upgrade to QN 6000 Rls 5"), u"Old"_s);
        QCOMPARE(level(26, u"JAPAN", u"Upgrade to QN 6000 Rls 5"), u"Old"_s);
        QCOMPARE(level(14, u"EUROPE", u"Upgrade to QN 6000 Rls 5"), u"Not Available"_s);
        QCOMPARE(level(27, u"EUROPE", u"Upgrade to QN 6000 Rls 5"), u"Not Available"_s);
        QCOMPARE(level(25, u"CALA", u"Upgrade to QN 6000 Rls 5"), u"Not Available"_s);
        QCOMPARE(level(25, u"EUROPE", u"Upgrade to Release 25"), u"Not Available"_s);
    }

    /// Only American orders count the telephones that are wired for.
    void upgradeQuantityGoesByTheUsersRegion()
    {
        OutputSample sample(u"small-later"_s);
        // The two American regions count 18 telephones more than Europe, 194 against 176.
        for (const auto &[region, quantity] : {std::pair(u"NA"_s, 194), {u"CALA"_s, 194}, {u"EUROPE"_s, 176}}) {
            sample.program.settings.glbSiteRegion = region;
            QCOMPARE(header(sample, u"Upgrade"_s), u"Upgrade Quantity=%1"_s.arg(quantity));
        }
    }

    void failingRuleLeavesTheQuantities()
    {
        OutputSample sample(u"small-later"_s);
        // Besides collecting the quantities this sets bAlwaysCalculate, so the first call must
        // come before the header is built.
        const auto quantities = [&] {
            QStringList reported;
            for (const auto &licence : std::as_const(sample.site.glbISMs)) {
                licence->bAlwaysCalculate = true;
                reported.append(licence->sReported);
            }
            return reported;
        };
        const QStringList before = quantities();
        sample.site.glbISMs[Licence::AcdAgents]->sName = u"WITHOUT RULES"_s;
        // Requiring a failure keeps the next comparison meaningful: the quantities must be
        // unchanged although the calculation broke off.
        QVERIFY(!failureOf([&] { header(sample, {}); }).isEmpty());
        QCOMPARE(quantities(), before);
    }
};

QTEST_MAIN(TestHeader)
#include "testheader.moc"
