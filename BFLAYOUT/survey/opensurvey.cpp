/*
 * Gives typed access to a site survey in a database file. Opening it checks the tables and
 * converts every row once, so that bad values are found at the start. The family read from the
 * profile then decides which module and slot tables the methods use. Edits go to a working copy,
 * which the queries read as well, until save() commits them or undo() drops them. Totals taken at
 * loading serve as the baseline for the checks before a save and are taken anew when the content
 * is replaced, saved or undone.
 */
#include "BFLAYOUT/survey/opensurvey.h"

#include "app/common/state/codes.h"
#include "app/common/state/slottexts.h"
#include "BFLAYOUT/survey/codes.h"
#include "BFLAYOUT/survey/schema.h"
#include "platform/error/error.h"
#include "platform/files/files.h"

#include <QFile>

using namespace Qt::StringLiterals;

namespace {

/// No number of a survey comes near it, and sums and doubles of such numbers cannot overflow.
constexpr int LargestNumber = 999'999;

Error noSurvey(const QString &reason)
{
    return Error(Error::DatabaseNotUsable, reason);
}

// Null and empty text count as 0, and whole numbers up to LargestNumber in either direction pass.
// Anything else throws: 1000000 is too large, and 2.5 or the text "12" is not stored as a whole
// number.
int number(const Row &row, const QString &column)
{
    const QVariant value = row.value(column);
    if (value.typeId() == QMetaType::LongLong) {
        if (const qint64 whole = value.toLongLong(); whole >= -LargestNumber && whole <= LargestNumber)
            return int(whole);
    } else if (value.toString().isEmpty()) {
        return 0;
    }
    throw noSurvey(u"A value of %1 is out of range"_s.arg(column));
}

int coordinate(const Row &row, const QString &column)
{
    const int value = number(row, column);
    // number() turns null into 0, so without the second test a module that has no coordinates
    // would appear at position 0.
    if (value < 0 || row.isNull(column))
        throw noSurvey(u"A value of %1 is out of range"_s.arg(column));
    return value;
}

SurveyModule toModule(const Row &row)
{
    return {.ModuleID = number(row, u"ModuleID"_s),
        .Module_No = number(row, u"Module_No"_s),
        .place = {coordinate(row, u"Row"_s), coordinate(row, u"Col"_s), coordinate(row, u"Tier"_s)},
        .placedByUser = number(row, u"CoordinatesStatus"_s) == 1,
        .EngCode = row.text(u"EngCode"_s)};
}

ModuleZ1 toModuleZ1(const Row &row)
{
    ModuleZ1 module{toModule(row)};
    module.Type1 = number(row, u"Type1"_s);
    module.Type2 = number(row, u"Type2"_s);
    module.Type3 = number(row, u"Type3"_s);
    module.GroupID = number(row, u"GroupID"_s);
    module.SEG = {row.text(u"SEG0"_s), row.text(u"SEG1"_s), row.text(u"SEG2"_s), row.text(u"SEG3"_s)};
    module.FREENAME = row.text(u"FREENAME"_s);
    return module;
}

ModuleQN toModuleQN(const Row &row)
{
    ModuleQN module{toModule(row)};
    // Module_No is 0 for null as well; this flag keeps the two apart.
    module.hasNumber = !row.isNull(u"Module_No"_s);
    module.Type = number(row, u"Type"_s);
    module.ShelfNo = number(row, u"ShelfNo"_s);
    module.SuperLoop = number(row, u"SuperLoop"_s);
    module.IPAddress = row.text(u"IPAddress"_s);
    module.Description = row.text(u"Description"_s);
    module.IsSurvivable = number(row, u"IsSurvivable"_s) == 1;
    module.DedicatedUpdatable = number(row, u"DedicatedUpdatable"_s) == 1;
    module.IsDedicated = number(row, u"IsDedicated"_s);
    module.MUSCON = number(row, u"MUSCON"_s);
    module.RANCON = number(row, u"RANCON"_s);
    module.ConferencePorts = number(row, u"ConferencePorts"_s);
    module.DSPAvailable = number(row, u"DSPAvailable"_s);
    module.TDMConfigured = number(row, u"TDMConfigured"_s);
    return module;
}

NetworkGroup toGroup(const Row &row)
{
    return {.GroupID = number(row, u"GroupID"_s),
        .GroupNo = number(row, u"GroupNo"_s),
        .ModuleID0 = number(row, u"ModuleID0"_s),
        .ModuleID1 = number(row, u"ModuleID1"_s),
        .NetType = number(row, u"NetType"_s),
        .EngCode = row.text(u"EngCode"_s),
        .HasCPU = number(row, u"HasCPU"_s)};
}

SurveySlot toSlot(const Row &row)
{
    return {.SlotID = number(row, u"SlotID"_s),
        .Slot_No = number(row, u"Slot_No"_s),
        .CardID = row.text(u"CardID"_s),
        .CardIDInit = row.text(u"CardIDInit"_s),
        .UnusedPort = row.text(u"UnusedPort"_s),
        .ActionToRun = number(row, u"ActionToRun"_s)};
}

SurveySlot toSlotQN(const Row &row)
{
    SurveySlot slot = toSlot(row);
    slot.MUSCONPortInit = number(row, u"MUSCONPortInit"_s);
    slot.MGUPowerSupply2 = row.text(u"MGUPowerSupply2"_s);
    return slot;
}

// An error thrown by the converter ends the whole list, which is what checkRows() relies on when
// it drops the results.
template <class Record> QList<Record> records(const QList<Row> &rows, Record (*convert)(const Row &))
{
    QList<Record> list;
    list.reserve(rows.size());
    std::ranges::transform(rows, std::back_inserter(list), convert);
    return list;
}

// A template, so that the same count works on the working copy and on a Database opened just for
// it.
template <class Rows> WiredForCounts countWiredFor(Rows &&rows)
{
    const auto count = [&](const QString &card) {
        return rows.query(u"SELECT count(*) FROM AllUEM WHERE CardID = ?"_s, {card}).first().value(0).toInt();
    };
    return {count(SlotText::WiredForAnalogue), count(SlotText::WiredForDigital)};
}

}

// The order matters: the tables must be there before the profile can be read, and the profile sets
// m_model, by which checkRows() picks tables and converters. An error at any step leaves no object
// behind.
OpenSurvey::OpenSurvey(const QString &file, const QString &password)
    : m_file(file)
    , m_password(password)
{
    Database::release(file); // a kept connection would answer from memory for a file that was damaged since
    m_rows = std::make_unique<WorkingCopy>(file, password);
    checkSurveyTables(*m_rows);
    readProfile();
    checkRows();
    takeTotals();
}

// Only the first row counts. This runs again after replaceBy() and undo(), since the content may
// then be of another family.
void OpenSurvey::readProfile()
{
    const QList<Row> profile = query(u"SELECT * FROM SystemProfile ORDER BY rowid"_s);
    if (profile.isEmpty())
        throw noSurvey(u"The survey describes no system"_s);
    m_model = number(profile.first(), u"SystemModel"_s);
    m_size = number(profile.first(), u"SystemSize"_s);
    m_systemId = profile.first().text(u"SystemID"_s);
    if (m_model != Z1 && m_model != QN)
        throw noSurvey(u"The survey is of an unknown family of systems"_s);
}

/// Reads every row once, so that no page fails later.
void OpenSurvey::checkRows()
{
    records(query(u"SELECT * FROM %1"_s.arg(slotTable())), m_model == QN ? toSlotQN : toSlot);
    allModulesQN();
    rsAllGroups();
    const QList<ModuleZ1> modules = rsAllModules();
    // For QN the list must have a main module; expanders alone are not enough.
    if (m_model == QN ? rsModulesQN().isEmpty() : modules.isEmpty())
        throw noSurvey(u"The survey has no module"_s);
    for (const ModuleZ1 &module : modules)
        if (module.Type1 == eModuleKind::Network && !group(module.GroupID))
            throw noSurvey(u"A network module has no group"_s);
}

QList<ModuleZ1> OpenSurvey::rsAllModules()
{
    return records(query(u"SELECT * FROM AllModules ORDER BY ModuleID"_s), toModuleZ1);
}

QList<NetworkGroup> OpenSurvey::rsAllGroups()
{
    return records(query(u"SELECT * FROM AllGroups ORDER BY GroupID"_s), toGroup);
}

std::optional<NetworkGroup> OpenSurvey::group(int groupId)
{
    const QList<Row> rows = query(u"SELECT * FROM AllGroups WHERE GroupID = ?"_s, {groupId});
    return rows.isEmpty() ? std::nullopt : std::optional(toGroup(rows.first()));
}

// If a superloop is listed twice, the first row decides. No value means that it is not listed,
// which differs from false.
std::optional<bool> OpenSurvey::isBlocking(const QString &superloop)
{
    const QList<Row> rows = query(u"SELECT Blocking FROM AllSLoops WHERE SUPL_NO = ? ORDER BY rowid"_s, {superloop});
    return rows.isEmpty() ? std::nullopt : std::optional(rows.first().value(0).toInt() == 1);
}

WiredForCounts OpenSurvey::wiredFor()
{
    return countWiredFor(*m_rows);
}

/// Only media gateways and cabinets have such connections; an expander repeats those of its gateway.
int OpenSurvey::musicConnections()
{
    // If no module matches, total() gives 0 where sum() would give null.
    return query(u"SELECT total(MUSCON) FROM AllModulesQN WHERE Type IN (?, ?)"_s,
        {eModuleKindQN::Gateway, eModuleKindQN::Cabinet})
        .first()
        .value(0)
        .toInt();
}

void OpenSurvey::takeTotals()
{
    m_wiredForAsLoaded = wiredFor();
    m_musicAsLoaded = musicConnections();
}

// Opens the file itself and so does not count unsaved edits.
WiredForCounts OpenSurvey::wiredForInFile() const
{
    return countWiredFor(Database(m_file, m_password));
}

// The condition becomes part of the SQL text, so it must be built from constants and not from
// input.
QList<ModuleQN> OpenSurvey::modulesQN(const QString &condition)
{
    return records(query(u"SELECT * FROM AllModulesQN WHERE %1 ORDER BY ModuleID"_s.arg(condition)), toModuleQN);
}

QList<ModuleQN> OpenSurvey::allModulesQN()
{
    return modulesQN(u"1"_s);
}

// Shelf 0 of a call server or small core is listed here and shelf 1 by rsExpandersQN(), so no row
// is in both lists.
QList<ModuleQN> OpenSurvey::rsModulesQN()
{
    using namespace eModuleKindQN;
    return modulesQN(u"Type IN (%1, %2) OR (Type IN (%3, %4) AND ShelfNo = 0)"_s.arg(Gateway)
                         .arg(Cabinet)
                         .arg(CallServer)
                         .arg(SmallCore));
}

QList<ModuleQN> OpenSurvey::rsExpandersQN()
{
    using namespace eModuleKindQN;
    return modulesQN(u"Type = %1 OR (Type IN (%2, %3) AND ShelfNo = 1)"_s.arg(Expander).arg(CallServer).arg(SmallCore));
}

QString OpenSurvey::moduleTable() const
{
    return m_model == QN ? u"AllModulesQN"_s : u"AllModules"_s;
}

QString OpenSurvey::slotTable() const
{
    return m_model == QN ? u"AllUEMQN"_s : u"AllUEM"_s;
}

QList<SurveySlot> OpenSurvey::slotsOf(int moduleId)
{
    return records(query(u"SELECT * FROM %1 WHERE Module_ID = ? ORDER BY SlotID"_s.arg(slotTable()), {moduleId}),
        m_model == QN ? toSlotQN : toSlot);
}

QList<Row> OpenSurvey::query(const QString &sql, const QVariantList &values)
{
    return m_rows->query(sql, values);
}

void OpenSurvey::edit(const QString &sql, const QVariantList &values)
{
    m_rows->edit(sql, values);
}

// Builds, for example, "UPDATE AllUEM SET [CardID] = ? WHERE SlotID = ?". The values are bound in
// the order of the fields, with the id last for the WHERE. At least one field is needed, or the
// statement is not valid SQL.
void OpenSurvey::update(const QString &table, const QString &key, int id, std::initializer_list<RecordField> fields)
{
    QStringList settings;
    QVariantList values;
    for (const RecordField &field : fields) {
        settings.append(u"[%1] = ?"_s.arg(QLatin1StringView(field.column)));
        values.append(field.value);
    }
    edit(u"UPDATE %1 SET %2 WHERE %3 = ?"_s.arg(table, settings.join(u", "_s), key), values << id);
}

void OpenSurvey::updateModule(int moduleId, std::initializer_list<RecordField> fields)
{
    update(moduleTable(), u"ModuleID"_s, moduleId, fields);
}

void OpenSurvey::updateSlot(int slotId, std::initializer_list<RecordField> fields)
{
    update(slotTable(), u"SlotID"_s, slotId, fields);
}

void OpenSurvey::updateGroup(int groupId, std::initializer_list<RecordField> fields)
{
    update(u"AllGroups"_s, u"GroupID"_s, groupId, fields);
}

void OpenSurvey::together(const std::function<void()> &edits)
{
    m_rows->together(edits);
}

bool OpenSurvey::hasEdits() const
{
    return m_rows->hasEdits();
}

// Profile and totals are read again after the exchange, so the save checks compare with the new
// content. m_isReplaced stays set until save() or undo().
void OpenSurvey::replaceBy(OpenSurvey &other)
{
    together([&] { replaceSurvey(*m_rows, *other.m_rows); });
    m_isReplaced = true;
    readProfile();
    takeTotals();
}

// The commit comes first: if it throws, the flag and the old totals remain.
void OpenSurvey::save()
{
    m_rows->commit();
    m_isReplaced = false;
    takeTotals();
}

void OpenSurvey::undo()
{
    m_rows->rollback();
    m_isReplaced = false;
    readProfile();
    takeTotals();
}

// The baseline is counted in the file, because the working copy may hold unsaved edits. The music
// total is left as it was.
void OpenSurvey::refresh()
{
    const WiredForCounts inFile = wiredForInFile();
    m_rows->refresh();
    m_wiredForAsLoaded = inFile;
}

// Copies the file as it is on disk, without unsaved edits. It is read completely before the target
// is touched, so a failed read leaves the target as it was.
void OpenSurvey::copyTo(const QString &file) const
{
    const QByteArray content = readWholeFile(m_file);
    Database::release(file);
    writeWholeFile(file, content);
    QFile::remove(file + u"-journal"_s); // left by a crash, it would be played back into the copy
}
