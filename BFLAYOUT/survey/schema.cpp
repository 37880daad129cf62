/*
 * Keeps the tables of a site survey in one list, and creates, checks and copies surveys by walking
 * through it. A column that is added to the list is therefore created, demanded and copied with no
 * other change here, but a file that lacks it no longer passes the check. The SQL is in the
 * dialect of SQLite.
 */
#include "BFLAYOUT/survey/schema.h"

using namespace Qt::StringLiterals;

namespace {

enum Type { Number, Text };

// A column with only a name, such as {"GroupID"}, is a number.
struct Column {
    const char *name;
    Type type = Number;
};

// With FirstColumnIsKey the position counts: a column put in front of the present first one would
// become the key.
enum Key { FirstColumnIsKey, NoKey };

struct Table {
    const char *name;
    Key key;
    QList<Column> columns;
};

const Table SurveyTables[] = {
    {"SystemProfile", FirstColumnIsKey,
        {{"SystemName", Text}, {"SystemModel"}, {"SystemSize"}, {"SystemID", Text}, {"DB_version1", Text},
            {"DB_version2", Text}, {"DB_version3", Text}}},
    {"AllGroups", FirstColumnIsKey,
        {{"GroupID"}, {"GroupNo"}, {"ModuleID0"}, {"ModuleID1"}, {"NetType"}, {"EngCode", Text}, {"HasCPU"}}},
    {"AllUEM", FirstColumnIsKey,
        {{"SlotID"}, {"Module_ID"}, {"Slot_No"}, {"CardID", Text}, {"ActionToRun"}, {"UnusedPort", Text},
            {"SUPL", Text}, {"CardIDInit", Text}, {"DaughterBoard", Text}}},
    {"AllUEMQN", FirstColumnIsKey,
        {{"SlotID"}, {"Module_ID"}, {"Slot_No"}, {"CardID", Text}, {"ActionToRun"}, {"UnusedPort", Text},
            {"SUPL", Text}, {"CardIDInit", Text}, {"RANCONPort"}, {"MUSCONPort"}, {"DSPPort"}, {"TDMPort"}, {"DECT"},
            {"DECTVisitors"}, {"DaughterBoard", Text}, {"MUSCONPortInit"}, {"MGUPowerSupply1", Text},
            {"MGUPowerSupply2", Text}}},
    {"AllModules", FirstColumnIsKey,
        {{"ModuleID"}, {"Row"}, {"Col"}, {"Tier"}, {"Module_No"}, {"EngCode", Text}, {"Type1"}, {"Type2"}, {"Type3"},
            {"GroupID"}, {"SEG0", Text}, {"SEG1", Text}, {"SEG2", Text}, {"SEG3", Text}, {"FREENAME", Text},
            {"CoordinatesStatus"}}},
    {"AllModulesQN", FirstColumnIsKey,
        {{"ModuleID"}, {"Row"}, {"Col"}, {"Tier"}, {"Module_No"}, {"EngCode", Text}, {"Type"}, {"ShelfNo"},
            {"StatusUP"}, {"SuperLoop"}, {"IPAddress", Text}, {"VXCT_01", Text}, {"VXCT_No", Text}, {"Zone_01", Text},
            {"Zone_No", Text}, {"IsDedicated"}, {"MUSCON"}, {"RANCON"}, {"ConferencePorts"}, {"DSPAvailable"},
            {"TDMConfigured"}, {"IsSurvivable"}, {"CoordinatesStatus"}, {"DedicatedUpdatable"}, {"Description", Text},
            {"DECT"}, {"DECTVisitors"}, {"DSPDB_1"}, {"DSPDB_2"}}},
    {"AllSLoops", NoKey, {{"SUPL_NO", Text}, {"Blocking"}}},
    {"CROSSREF_MNE_ENGCODE", FirstColumnIsKey, {{"ZV_MNE", Text}, {"IPE_shelf"}, {"Eng_Code", Text}}},
    {"NtwkEquipment", FirstColumnIsKey,
        {{"EQUIPT_ID"}, {"TYPE"}, {"Row"}, {"Col"}, {"Tier"}, {"EngCode", Text}, {"Model", Text}, {"StatusUP"},
            {"IPAddress", Text}, {"Memory", Text}, {"Disk", Text}, {"APPS", Text}, {"Hostname", Text}}},
    {"Licenses", FirstColumnIsKey,
        {{"NAME", Text}, {"TYPE", Text}, {"USED", Text}, {"TOTAL", Text}, {"PECCODE", Text}}},
};

// SQLite may read an unknown name in double quotes as a text. In brackets it stays a name, so that
// a missing column is an error.
QString columnsOf(const Table &table)
{
    QStringList names;
    for (const Column &column : table.columns)
        names.append(QLatin1StringView(column.name));
    return u'[' + names.join("], ["_L1) + u']';
}

/// Texts have no width: a name that is longer than usual must not cost its row.
void CreateLayoutTable(Database &database, const Table &table)
{
    QStringList specs;
    for (const Column &column : table.columns) {
        // NOCASE compares ASCII letters without regard to case, in keys as well: "abc" and "ABC"
        // cannot both be the key of a row.
        const auto type = column.type == Text ? "TEXT COLLATE NOCASE"_L1 : "INTEGER"_L1;
        specs.append(u"[%1] %2"_s.arg(QLatin1StringView(column.name), type));
    }
    // NOT NULL has to be spelled out, since SQLite otherwise admits Null in a primary key of type
    // TEXT.
    if (table.key == FirstColumnIsKey)
        specs.first() += " NOT NULL PRIMARY KEY"_L1;
    database.runScript(u"CREATE TABLE %1 (%2)"_s.arg(QLatin1StringView(table.name), specs.join(", "_L1)));
}

}

void createSurveyTables(Database &database)
{
    // The commit is reached only when no table has thrown.
    Transaction transaction(database);
    for (const Table &table : SurveyTables)
        CreateLayoutTable(database, table);
    transaction.commit();
}

// LIMIT 0 fetches no rows; a missing table or column already fails when the statement is prepared.
// Types, keys and additional columns are not compared.
void checkSurveyTables(WorkingCopy &survey)
{
    for (const Table &table : SurveyTables)
        survey.query(u"SELECT %1 FROM %2 LIMIT 0"_s.arg(columnsOf(table), QLatin1StringView(table.name)));
}

// The two must be different surveys, because each table is emptied before the rows of the other
// are read. The edits are not grouped here, so a caller who wants all or nothing has to do that
// around the call.
void replaceSurvey(WorkingCopy &survey, WorkingCopy &other)
{
    for (const Table &table : SurveyTables) {
        const QLatin1StringView name(table.name);
        const QString columns = columnsOf(table);
        const QString marks = u"?"_s + u", ?"_s.repeated(table.columns.size() - 1);
        survey.edit(u"DELETE FROM "_s + name, {});
        // Rows go in by ascending rowid, which keeps their sequence even in AllSLoops, a table
        // without a key. The same column list serves both statements, so each value meets its own
        // column.
        for (const Row &row : other.query(u"SELECT %1 FROM %2 ORDER BY rowid"_s.arg(columns, name)))
            survey.edit(u"INSERT INTO %1 (%2) VALUES (%3)"_s.arg(name, columns, marks), row.values());
    }
}
