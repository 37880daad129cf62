/*
 * Turns the CNT table of a log into counts of telephones. CheckCntMatrix refuses tables with cut
 * rows, ReadCntUserCount counts the customers, and ReadTelephoneCounts adds each feature up over
 * all customers and fills missing rows from others. These sums are kept as texts in glbSetCounts,
 * from which countSets computes the numbers for each kind of set. ReadCntUserCount empties
 * glbSetCounts, so it must run before ReadTelephoneCounts, and countSets after both.
 */
#include "app/common/logfile.h"
#include "app/common/words.h"
#include "app/logread/system/telephones.h"
#include "platform/boxes/boxes.h"
#include "platform/text/text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

// The CNT print is a table: a row for each feature and customer, a column for each set type.
//
//     FEAT CUST     TOTAL 500   2500  RX4
//     ACD  00  CNT  0031  0005  0000  0003
//     SETS 00  CNT  0283  0077  0018  0041
//     NACT 00

namespace {

using Count = QString tSetCount::*;

// The position of a name is its SetRow number, so the order must match SetRow. The assertion below
// checks the length only, not the order.
constexpr QLatin1StringView featureNames[] = {"ACD"_L1, "SETS"_L1, "DTA"_L1, "VCE"_L1, "AGTA"_L1, "WRLS"_L1, "VMA"_L1,
    "MMA"_L1, "FLXA"_L1, "DCFW"_L1, "CNUA"_L1, "CNUS"_L1, "CNAA"_L1, "VSIT"_L1, "MWA"_L1, "VOLA"_L1, "UEXT"_L1};
static_assert(std::size(featureNames) == SetRow::Count);

// sTotal is left out, so derive doesn't compute it.
constexpr Count setTypeCounts[] = {&tSetCount::sCount1, &tSetCount::sCount2, &tSetCount::sCount3, &tSetCount::sCount4,
    &tSetCount::sCount5, &tSetCount::sCount6, &tSetCount::sCount7, &tSetCount::sCount8, &tSetCount::sCount9,
    &tSetCount::sCount10};

// A column of an unknown set type gives a null pointer, which the callers test for. RX4 and TX1
// share a field. TOTAL goes to sCount10, while sTotal holds UEXT.
Count countOf(const QString &column)
{
    static const QHash<QString, Count> counts = {
        {u"RX4"_s, &tSetCount::sCount1},
        {u"TX1"_s, &tSetCount::sCount1},
        {u"500"_s, &tSetCount::sCount2},
        {u"2500"_s, &tSetCount::sCount3},
        {u"3000"_s, &tSetCount::sCount4},
        {u"4020"_s, &tSetCount::sCount5},
        {u"2000"_s, &tSetCount::sCount6},
        {u"5610"_s, &tSetCount::sCount7},
        {u"DCS"_s, &tSetCount::sCount8},
        {u"ISET"_s, &tSetCount::sCount9},
        {u"TOTAL"_s, &tSetCount::sCount10},
        {u"UEXT"_s, &tSetCount::sTotal},
    };
    return counts.value(column);
}

int valueOf(const tSetCount &row, std::initializer_list<Count> counts)
{
    double sum = 0;
    for (const Count count : counts)
        sum += leadingNumber(row.*count);
    return toInt16(sum);
}

// Takes the TOTAL column as the switch printed it; the set types are not added up.
int totalOf(const tSetCount &row)
{
    return valueOf(row, {&tSetCount::sCount10});
}

constexpr QStringView corruptTable = u"CNT matrix (LD 81) is corrupted - Unable to read sets configuration";

/// Goes to the first row of the table and gives its header.
QString findHeader(LogFile &log)
{
    if (!log.SeekLogMarkers({u"FEAT|CUST"_s}))
        throw Error(Error::ReadPastEnd);
    return log.line();
}

/// The next row of the table, none at its end. Each page repeats the header.
std::optional<QString> nextRow(LogFile &log)
{
    // A loop, as several headers may follow each other. A row with NACT ends the table even if the
    // section goes on.
    auto row = log.nextInSection();
    while (row && row->startsWith("FEAT"_L1))
        row = log.nextInSection();
    return row && !row->contains("NACT"_L1) ? row : std::nullopt;
}

/// One column of the table with its sums over all customers.
struct Column {
    Count count;
    std::array<int, SetRow::Count> sums{};
};

QList<Column> readColumns(LogFile &log)
{
    QList<Column> columns;
    // Unknown columns are kept with a null count: addRow matches values to columns by position,
    // and leaving one out would shift all values behind it.
    for (const QString &name : textBehind(findHeader(log), u"CUST").split(u' ', Qt::SkipEmptyParts))
        columns.append({countOf(name)});
    if (std::ranges::none_of(columns, &Column::count)) // or every count would be 0
        log.fail(corruptTable);
    return columns;
}

/// Adds a row up, unless it is of another feature.
void addRow(const QString &line, QList<Column> &columns, bool &classColumns)
{
    // The feature stands in the first five characters: "ACD  00  CNT  0031" gives "ACD".
    const auto name = std::find(std::begin(featureNames), std::end(featureNames), trimBlanks(line.left(5)).toUpper());
    QString counts = textBehind(line, u"CNT");
    if (name == std::end(featureNames) || !beginsWithDigit(counts))
        return;

    const auto row = name - featureNames;
    // The row alone sets the flag, even if all its counts are 0.
    classColumns |= row == SetRow::Cnaa;
    for (Column &column : columns) {
        const QString count = takeWord(counts);
        // A row that ends early adds nothing to the remaining columns.
        if (!beginsWithDigit(count))
            break;
        // One row comes for each customer: 0031 and 0010 for the same feature make 41.
        column.sums[row] = toInt16(column.sums[row] + leadingNumber(count));
    }
}

void storeSums(const QList<Column> &columns, SiteLicences &site)
{
    for (int row = 0; row < SetRow::Count; ++row) {
        tSetCount &counts = site.glbSetCounts[row];
        counts.sColumn = featureNames[row];
        // Every field starts at "0" so that types without a column in this table still hold a
        // number; the columns found then overwrite it.
        for (const Count count : setTypeCounts)
            if (count != &tSetCount::sCount8) // stays empty where the switch has no such column
                counts.*count = u"0"_s;
        counts.sTotal = u"0"_s;
        for (const Column &column : columns)
            if (column.count)
                counts.*column.count = numberText(column.sums[row]);
    }
}

/// Makes a missing row from two others: voice sets are the sets that are no data terminals.
void derive(tSetCount &missing, const tSetCount &first, const tSetCount &second, int sign)
{
    // Works column by column. With sign -1, 283 SETS and 20 DTA give 263 VCE; with sign 1 the same
    // way leads back to SETS.
    for (const Count count : setTypeCounts)
        missing.*count = numberText(leadingNumber(first.*count) + sign * leadingNumber(second.*count));
}

}

void CheckCntMatrix(const QString &logFile)
{
    readLog(logFile, 204, [&](LogFile &log) {
        if (!log.findSection(u"CNT"))
            log.fail(u"***LOGEXTRACT##CNT*** not found - unable repair CNT Matrix");
        qsizetype width = findHeader(log).size();
        QStringList rows;
        while (const auto row = nextRow(log))
            rows.append(*row);

        // The header can be shorter than the rows, so the first four rows may raise the expected
        // width. A row may fall short of it by 3 characters: at width 60, 57 passes and 56 is
        // refused.
        for (const QString &row : rows.mid(0, 4))
            width = std::max(width, row.size());
        for (const QString &row : std::as_const(rows))
            if (row.size() < width - 3)
                log.fail(corruptTable);
    });
}

void ReadCntUserCount(const QString &logFile, SiteLicences &site)
{
    readLog(logFile, 216, [&](LogFile &log) {
        log.seekSection(u"CNT", u"determine CFN Matrix format / Number of users");
        const auto width = findHeader(log).size();
        QSet<double> customers;
        while (auto row = nextRow(log)) {
            // The continuation is read here, so the loop doesn't take it for a row of its own.
            if (row->size() < width - 5) // the row goes on in the next line
                *row += log.nextInSection().value_or(QString());
            if (row->contains("CNT"_L1))
                customers.insert(leadingNumber(row->mid(5)));
        }
        // The format is the number of different customers in the table.
        site.glbCntFormat = toInt16(customers.size());
        site.glbSetCounts = {};
    });
}

void ReadTelephoneCounts(const QString &logFile, LoadedSite &site)
{
    readLog(logFile, 217, [&](LogFile &log) {
        log.seekSection(u"CNT", u"determine count of telephones equipped");
        QList<Column> columns = readColumns(log);
        while (const auto row = nextRow(log))
            addRow(*row, columns, site.glbCntClassColumns);
        storeSums(columns, site);

        auto &rows = site.glbSetCounts;
        // A voice row that is missing or adds up to 0 is made from SETS without the data
        // terminals.
        if (totalOf(rows[SetRow::Vce]) == 0)
            derive(rows[SetRow::Vce], rows[SetRow::Sets], rows[SetRow::Dta], -1);
        if (!site.glbCntSetsMissing)
            return;
        // With both rows at 0 there is nothing to make SETS from. Only a gateway system may go on
        // like this, and its SETS total becomes 0.
        const bool noneCounted = totalOf(rows[SetRow::Vce]) == 0 && totalOf(rows[SetRow::Dta]) == 0;
        if (noneCounted && site.glbGatewaySystem != 1)
            log.fail(u"SETS count is missing from CNT table and problem can not be resolved automatically by "
                     "Zarvello.");
        derive(rows[SetRow::Sets], rows[SetRow::Vce], rows[SetRow::Dta], 1);
    });
}

void countSets(SiteLicences &site)
{
    const auto digital = [](const tSetCount &row) {
        return valueOf(row,
            {&tSetCount::sCount1, &tSetCount::sCount4, &tSetCount::sCount5, &tSetCount::sCount6, &tSetCount::sCount7});
    };
    const auto analogue = [](const tSetCount &row) { return valueOf(row, {&tSetCount::sCount2, &tSetCount::sCount3}); };
    const auto ip = [](const tSetCount &row) { return valueOf(row, {&tSetCount::sCount9}); };
    const auto &rows = site.glbSetCounts;

    site.glbAcdDigitalSets = digital(rows[SetRow::Acd]);
    // The voice row includes the ACD sets, so they are taken off: 100 voice sets with 30 of ACD
    // leave 70. The ACD count must therefore be computed first.
    site.glbDigitalVoiceSets = digital(rows[SetRow::Vce]) - site.glbAcdDigitalSets;
    site.glbMailAgents = totalOf(rows[SetRow::Vma]);
    site.glbPilotAgents = totalOf(rows[SetRow::Mma]);
    site.glbAcdAnalogueSets = totalOf(rows[SetRow::Agta]);
    site.glbAnalogueWirelessSets = analogue(rows[SetRow::Wrls]);
    // Agents and wireless sets are part of the analogue SETS and have counts of their own, so both
    // are computed before and subtracted here.
    site.glbAnalogueSets = analogue(rows[SetRow::Sets]) - site.glbAcdAnalogueSets - site.glbAnalogueWirelessSets;
    site.glbClassSets = totalOf(rows[SetRow::Cnua]) + totalOf(rows[SetRow::Cnus]) + totalOf(rows[SetRow::Cnaa]);
    site.glbWirelessVisitors = totalOf(rows[SetRow::Vsit]);
    site.glbDcsWirelessSets = valueOf(rows[SetRow::Wrls], {&tSetCount::sCount8});
    // Unlike the digital sets, these are stored without taking the ACD sets off.
    site.glbIpSets = ip(rows[SetRow::Vce]);
    site.glbAcdIpSets = ip(rows[SetRow::Acd]);
}

void WarnIpSetPatches(const PartCodes &codes, const LoadState &load, LoadedSite &site)
{
    underNumber(218, [&] {
        // Stands before the early return, so the counts are stored whether or not a warning
        // follows.
        countSets(site);
        // Five characters leave out the letter of the issue: "25.30B" needs the patches, too.
        const QString release = site.glbRelease.left(5);
        const bool patchesNeeded = release == u"25.15" || release == u"25.30";
        if (!patchesNeeded || !load.isUpgrade() || site.glbIpSets <= 0)
            return;
        dialogs().ask({
            .text = u"Please check patches %1 are installed on the Dravona1\r"
                    "This will ensure accurate License calculation"_s.arg(codes.IpSetPatchList),
            .icon = Icon::Exclamation,
            .title = dialogs().title + u" - IP Set configuration"_s,
        });
        // The user sees the message once; this entry keeps it in the site's list of errors.
        warnAbout(site.glbErrors, u"IP Set configuration requires patches %1 installed"_s.arg(codes.IpSetPatchList));
    });
}
