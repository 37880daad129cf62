/*
 * Writes the two equipment summaries of an order file as fixed-width lines, one for each row that
 * the query on the saved survey returns. Both builders do their work in the lambda they hand to
 * writeSection: they query the survey, turn a row into a list of strings and let fixedLine lay
 * these out by a table of fields. Strings and fields belong together by position alone, so a
 * change to one needs the same change to the other. A Null among the values taken through
 * required() fails the module summary, whereas a server line leaves a missing position empty.
 */
#include "app/common/referencedata.h"
#include "app/orderfile/lines.h"
#include "app/orderfile/sections.h"
#include "app/orderfile/survey.h"
#include "app/reports/sitefacts.h"
#include "BFLAYOUT/survey/codes.h"

using namespace Qt::StringLiterals;

namespace {

// Thirteen fields, filled in this order by moduleLine: five values of its own, four from
// gatewayResources, then the two daughterboards and the two DECT counts.
constexpr Field moduleFields[] = {
    {.width = 3, .ifEmpty = u"0"}, // row
    {4}, // running number of the column
    {3}, // tier
    {27}, // engineering code
    {30}, // description
    {3, Field::LeftBehindBlank}, // dedicated or shared
    {4, Field::RightBeforeBlank, Field::Fail}, // conference ports
    {5, Field::RightBeforeBlank, Field::Fail}, // announcement and music connections
    {5, Field::RightBeforeBlank, Field::Fail}, // DSP ports available
    {4, Field::RightBeforeBlank, Field::Fail}, // DSP daughterboard 1
    {4, Field::RightBeforeBlank, Field::Fail}, // DSP daughterboard 2
    {4, Field::RightBeforeBlank, Field::Fail}, // DECT users
    {4, Field::RightBeforeBlank, Field::Fail}, // DECT visitors
};

// Ten fields for serverLine: the three positions, then the seven columns in the order of its loop.
constexpr Field serverFields[] = {
    {3, Field::Right, Field::LeaveBlank}, // row
    {3, Field::Right, Field::LeaveBlank}, // column
    {4, Field::Right, Field::LeaveBlank}, // tier
    {10, Field::Right, Field::LeaveBlank}, // engineering code
    {17, Field::LeftBehindBlank}, // model
    {21, Field::LeftBehindBlank}, // host name
    {16, Field::LeftBehindBlank}, // IP address
    {8, Field::RightBeforeBlank, Field::LeaveBlank}, // memory
    {6, Field::RightBeforeBlank, Field::LeaveBlank}, // disk
    {10, Field::RightBeforeBlank, Field::LeaveBlank}, // applications
};

/// Dedicated or shared; conference ports, announcement and music connections, DSP ports. A call server has none.
QStringList gatewayResources(const Row &module)
{
    // Decided before any required(), so that Null resources of a call server do not fail the
    // order.
    if (module.value(u"Type"_s).toInt() == eModuleKindQN::CallServer)
        return {{}, u"0"_s, u"0"_s, u"0"_s};
    // One field holds both kinds: MUSCON 10 and RANCON 20 give "30". Text that is no number counts
    // as 0.
    const qint64 connections = required(module, u"MUSCON"_s).toLongLong() + required(module, u"RANCON"_s).toLongLong();
    return {module.text(u"IsDedicated"_s) == u"0" ? u"S"_s : u"D"_s, required(module, u"ConferencePorts"_s),
        QString::number(connections), required(module, u"DSPAvailable"_s)};
}

/// The columns of generic 40 count from 1, all others from 0.
int firstColumnNumber(const SiteIdentity &site)
{
    return site.glbSysGeneric == u"40" ? 1 : 0;
}

// The column printed is the running number from the caller, not the survey's own Col.
QString moduleLine(const Row &module, int columnNumber)
{
    QStringList values = {required(module, u"Row"_s), withDigits(columnNumber, 2), required(module, u"Tier"_s),
        required(module, u"EngCode"_s), u"Main"_s};
    values += gatewayResources(module);
    // Needed from call servers too: a Null in one of these fails whatever the type.
    for (const QString &column : {u"DSPDB_1"_s, u"DSPDB_2"_s, u"DECT"_s, u"DECTVisitors"_s})
        values += required(module, column);
    return fixedLine(moduleFields, values);
}

QString serverLine(const Row &server)
{
    // The Null check comes first because toInt() would turn a missing position into a
    // genuine-looking 0.
    const auto position = [&](const QString &column, int digits) {
        return server.isNull(column) ? QString() : withDigits(server.value(column).toInt(), digits);
    };
    QStringList values = {position(u"Row"_s, 3), position(u"Col"_s, 2), position(u"Tier"_s, 3)};
    for (const QString &column :
        {u"EngCode"_s, u"Model"_s, u"Hostname"_s, u"IPAddress"_s, u"Memory"_s, u"Disk"_s, u"APPS"_s})
        values += server.text(column);
    return fixedLine(serverFields, values);
}

}

void build_ZVI_ENG_SUMMARY_QN6000E(TextWriter &stream, const OutputSource &source)
{
    writeSection(stream, u"ENG SUMMARY"_s, [&] {
        // This return leaves just the lambda, so the section ends without lines and the builder
        // still returns normally.
        if (!hasHardwareConfiguration(source))
            return;
        // The values fill the question marks in order: three kinds, the code to leave out, and the
        // kind to sort first. "Type <> ?" is false for call servers, and false sorts before true.
        // A row whose EngCode is Null drops out as well, since SQL does not count a comparison
        // with Null as true.
        const QList<Row> modules =
            savedSurvey(source.paths.glbLayoutDbPath)
                .query(u"SELECT * FROM AllModulesQN WHERE Type IN (?, ?, ?) AND EngCode <> ? "
                       "ORDER BY Type <> ?, ModuleID"_s, // a call server that the user has added stays with the first
                    {eModuleKindQN::CallServer, eModuleKindQN::Gateway, eModuleKindQN::Cabinet,
                        source.codes.MGXpecEngCode, eModuleKindQN::CallServer});
        if (modules.isEmpty())
            throw Error(Error::NoSuchItem, u"The site survey has neither call servers nor gateways"_s);

        // Starts one below the first number, because the first module differs from the "-1" and
        // moves it up at once. Modules with Col 3, 3, 5 get 1, 1, 2 with generic 40 and 0, 0, 1
        // otherwise.
        int columnNumber = firstColumnNumber(source.site) - 1;
        QString lastColumn = u"-1"_s;
        for (const Row &module : modules) {
            const QString column = required(module, u"Col"_s);
            // Exchange stores the new column and returns the one before, so the number rises just
            // where Col differs from that of the previous row.
            if (std::exchange(lastColumn, column) != column)
                ++columnNumber;
            writeLine(stream, moduleLine(module, columnNumber));
        }
    });
}

void build_ZVI_SS_SUMMARY(TextWriter &stream, const OutputSource &source)
{
    writeSection(stream, u"SS SUMMARY"_s, [&] {
        // A small Z1 gets the section without lines, whatever its survey holds.
        if (!hasHardwareConfiguration(source) || (source.site.glbSysSize == Small && source.site.glbSysModel == Z1))
            return;
        Database survey = savedSurvey(source.paths.glbLayoutDbPath);
        // The surveys of earlier versions lack the table.
        if (survey.columns(u"NtwkEquipment"_s).isEmpty())
            return;
        for (const Row &server :
            survey.query(u"SELECT * FROM NtwkEquipment WHERE TYPE = 1 AND StatusUP = 1 ORDER BY rowid"_s))
            writeLine(stream, serverLine(server));
    });
}
