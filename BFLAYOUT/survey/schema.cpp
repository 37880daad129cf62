#include "BFLAYOUT/survey/schema.h"

using namespace Qt::StringLiterals;

namespace {

enum Type { Number, Text };

struct Column {
    const char *name;
    Type type = Number;
};

enum Key { FirstColumnIsKey, NoKey };

/// Texts have no width: a name that is longer than usual must not cost its row.
void CreateLayoutTable(Database &database, const char *tblName, Key key, std::initializer_list<Column> columns)
{
    QStringList specs;
    for (const Column &column : columns) {
        const auto type = column.type == Text ? "TEXT COLLATE NOCASE"_L1 : "INTEGER"_L1;
        specs.append(u"[%1] %2"_s.arg(QLatin1StringView(column.name), type));
    }
    if (key == FirstColumnIsKey)
        specs.first() += " NOT NULL PRIMARY KEY"_L1;
    database.runScript(u"CREATE TABLE %1 (%2)"_s.arg(QLatin1StringView(tblName), specs.join(", "_L1)));
}

}

void createSurveyTables(Database &database)
{
    Transaction transaction(database);
    CreateLayoutTable(database, "SystemProfile", FirstColumnIsKey,
        {{"SystemName", Text}, {"SystemModel"}, {"SystemSize"}, {"SystemID", Text}, {"DB_version1", Text},
            {"DB_version2", Text}, {"DB_version3", Text}});
    CreateLayoutTable(database, "AllGroups", FirstColumnIsKey,
        {{"GroupID"}, {"GroupNo"}, {"ModuleID0"}, {"ModuleID1"}, {"NetType"}, {"EngCode", Text}, {"HasCPU"}});
    CreateLayoutTable(database, "AllUEM", FirstColumnIsKey,
        {{"SlotID"}, {"Module_ID"}, {"Slot_No"}, {"CardID", Text}, {"ActionToRun"}, {"UnusedPort", Text},
            {"SUPL", Text}, {"CardIDInit", Text}, {"DaughterBoard", Text}});
    CreateLayoutTable(database, "AllUEMQN", FirstColumnIsKey,
        {{"SlotID"}, {"Module_ID"}, {"Slot_No"}, {"CardID", Text}, {"ActionToRun"}, {"UnusedPort", Text},
            {"SUPL", Text}, {"CardIDInit", Text}, {"RANCONPort"}, {"MUSCONPort"}, {"DSPPort"}, {"TDMPort"}, {"DECT"},
            {"DECTVisitors"}, {"DaughterBoard", Text}, {"MUSCONPortInit"}, {"MGUPowerSupply1", Text},
            {"MGUPowerSupply2", Text}});
    CreateLayoutTable(database, "AllModules", FirstColumnIsKey,
        {{"ModuleID"}, {"Row"}, {"Col"}, {"Tier"}, {"Module_No"}, {"EngCode", Text}, {"Type1"}, {"Type2"}, {"Type3"},
            {"GroupID"}, {"SEG0", Text}, {"SEG1", Text}, {"SEG2", Text}, {"SEG3", Text}, {"FREENAME", Text},
            {"CoordinatesStatus"}});
    CreateLayoutTable(database, "AllModulesQN", FirstColumnIsKey,
        {{"ModuleID"}, {"Row"}, {"Col"}, {"Tier"}, {"Module_No"}, {"EngCode", Text}, {"Type"}, {"ShelfNo"},
            {"StatusUP"}, {"SuperLoop"}, {"IPAddress", Text}, {"VXCT_01", Text}, {"VXCT_No", Text}, {"Zone_01", Text},
            {"Zone_No", Text}, {"IsDedicated"}, {"MUSCON"}, {"RANCON"}, {"ConferencePorts"}, {"DSPAvailable"},
            {"TDMConfigured"}, {"IsSurvivable"}, {"CoordinatesStatus"}, {"DedicatedUpdatable"}, {"Description", Text},
            {"DECT"}, {"DECTVisitors"}, {"DSPDB_1"}, {"DSPDB_2"}});
    CreateLayoutTable(database, "AllSLoops", NoKey, {{"SUPL_NO", Text}, {"Blocking"}});
    CreateLayoutTable(
        database, "CROSSREF_MNE_ENGCODE", FirstColumnIsKey, {{"ZV_MNE", Text}, {"IPE_shelf"}, {"Eng_Code", Text}});
    CreateLayoutTable(database, "NtwkEquipment", FirstColumnIsKey,
        {{"EQUIPT_ID"}, {"TYPE"}, {"Row"}, {"Col"}, {"Tier"}, {"EngCode", Text}, {"Model", Text}, {"StatusUP"},
            {"IPAddress", Text}, {"Memory", Text}, {"Disk", Text}, {"APPS", Text}, {"Hostname", Text}});
    CreateLayoutTable(database, "Licenses", FirstColumnIsKey,
        {{"NAME", Text}, {"TYPE", Text}, {"USED", Text}, {"TOTAL", Text}, {"PECCODE", Text}});
    transaction.commit();
}
