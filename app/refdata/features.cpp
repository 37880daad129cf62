#include "app/refdata/features.h"

#include "app/common/referencedata.h"
#include "app/common/state/codes.h"
#include "app/refdata/predicates.h"
#include "platform/boxes/boxes.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

#include <QCoreApplication>

using namespace Qt::StringLiterals;

namespace {

constexpr int FirstLevelColumn = 6; // of FEATURES_SETS, from 0

/// The columns of a table as a statement names them. The user's own headings may hold anything.
QStringList columnNames(Database &database, const QString &table)
{
    QStringList names = database.columns(table);
    for (QString &name : names)
        name = u'`' + name.replace(u'`', u"``"_s) + u'`';
    return names;
}

/// Repairs cells in the file itself. They can be read as they are, so nothing is lost where that fails: in a file that
/// is write-protected, or under a heading with a double quote, which no statement may hold.
void repair(
    Database &database, const TableRows &rows, const QString &column, const QString &fault, const QString &value)
{
    const QString faulty = u"%1 AND %2 %3"_s.arg(rows.condition(), column, fault);
    const QVariantList key = rows.values();
    try {
        if (!database.query(u"SELECT 1 FROM %1 WHERE %2 LIMIT 1"_s.arg(rows.table, faulty), key).isEmpty())
            database.execute(u"UPDATE %1 SET %2 = %3 WHERE %4"_s.arg(rows.table, column, value, faulty), key);
    } catch (const Error &) {
        return;
    }
}

void replaceNull(Database &database, const TableRows &rows, const QStringList &columns)
{
    for (const QString &column : columns)
        repair(database, rows, column, u"IS NULL"_s, u"''"_s);
}

/// Every item of a package list has a semicolon behind it.
void closeLists(Database &database, const TableRows &rows, const QStringList &columns)
{
    for (const QString &column : columns)
        repair(database, rows, column, u"NOT IN ('') AND %1 NOT LIKE '%;'"_s.arg(column), column + u" || ';'"_s);
}

/// Package numbers of a list like "131;248;". Whatever is no number is left out.
QList<int> packageNumbers(const QString &list)
{
    QList<int> numbers;
    for (const QString &item : list.split(u';'))
        if (isNumeric(item))
            numbers.append(toInt16(toNumber(item)));
    return numbers;
}

/// What stands for region and site of a system with defence software; empty for all others.
QString defenceNetwork(const LoadState &load, const UserSettings &settings, const SiteIdentity &site)
{
    if (!load.glbDsnSystem)
        return {};
    return isNorthAmericanDsn(load, settings, site) ? u"DSN-NA"_s : u"DSN-INTER"_s;
}

bool isCarried(const QString &cell)
{
    if (trimBlanks(cell.left(3)).toUpper() == u"YES")
        return true;
    if (trimBlanks(cell.left(2)).toUpper() != u"NO" && !trimBlanks(cell).isEmpty())
        throw Error::ofTable(u"FEATURES_SETS"_s, u"has a level that is neither YES nor NO: "_s + cell);
    return false;
}

void readLevels(Database &database, const FeatureSetKey &key, const QString &country, SiteFeatures &features)
{
    const TableRows packages{
        u"FEATURES_SETS"_s, {{u"RELEASE"_s, key.release}, {u"TYPE"_s, key.systemType}, {u"COUNTRY"_s, country}}};
    const QStringList levels = columnNames(database, packages.table).mid(FirstLevelColumn);
    replaceNull(database, packages, levels);
    const QList<Row> rows = requiredRows(database, u"*"_s, packages, u"PKG_NO"_s);

    features.glbLevelMatrix = QList<QList<bool>>(levels.size() + 1, QList<bool>(rows.size(), false));
    features.glbFeatureMnemonics = QStringList(rows.size());
    for (int package = 0; package < rows.size(); ++package) {
        const Row &row = rows[package];
        for (int level = 1; level <= levels.size(); ++level) {
            if (isCarried(row.value(FirstLevelColumn - 1 + level).toString())) {
                features.glbLevelMatrix[level][package] = true;
                features.glbFeatureMnemonics[package] = row.value(4).toString();
            }
        }
        if (row.value(5).toString() == u"RETIRED")
            features.glbRetiredFeatures.append(toInt16(leadingNumber(row.value(3).toString())));
    }
}

void readOptionsAndExceptions(Database &database, const FeatureSetKey &key, const QString &site, SiteFeatures &features)
{
    const TableRows lists{
        u"PKG_OPTION_EXCEPTION"_s, {{u"RELEASE"_s, key.release}, {u"TYPE"_s, key.systemType}, {u"SITE"_s, site}}};
    const QStringList columns = columnNames(database, lists.table).mid(3, 2);
    replaceNull(database, lists, columns);
    closeLists(database, lists, columns);
    const Row row = requiredRows(database, u"*"_s, lists).first();
    features.glbOptionalFeatures = packageNumbers(row.value(3).toString());
    features.glbExceptionFeatures = packageNumbers(row.value(4).toString());
}

/// The packages that come with a generic. Without a row of its own it has package 0.
QList<int> genericFeatures(Database &database, int generic, const QString &targetRelease)
{
    const TableRows lists{u"SYSTEM_FEATURES"_s, {{u"VERSION"_s, generic}, {u"RELEASE"_s, targetRelease}}};
    closeLists(database, lists, {u"FEATURES"_s});
    const QList<Row> rows = database.query(
        u"SELECT FEATURES FROM SYSTEM_FEATURES WHERE %1 ORDER BY rowid"_s.arg(lists.condition()), lists.values());
    return rows.isEmpty() ? QList{0} : packageNumbers(rows.first().text(u"FEATURES"_s));
}

}

FeatureSetKey FeatureSetKey::of(const SiteIdentity &site, const QString &release)
{
    return {release, site.glbSysSize == Small ? u"VEL2"_s : u"LARGE"_s, toInt16(toNumber(site.glbSysGeneric))};
}

void LoadFeatureSets(const FeatureSetKey &key, const DataPaths &paths, const LoadState &load,
    const UserSettings &settings, const SiteIdentity &site, SiteFeatures &features)
{
    features.glbRetiredFeatures.clear();
    features.glbExceptionFeatures.clear();
    features.glbOptionalFeatures.clear();
    underNumber(253, [&] {
        Database database = referenceDatabase(paths.glbMainDbPath);
        const QString defence = defenceNetwork(load, settings, site);
        readLevels(database, key, defence.isEmpty() ? load.glbLoadRegion : defence, features);
        readOptionsAndExceptions(database, key, defence.isEmpty() ? load.glbLoadSite : defence, features);
        features.glbGenericFeatures = genericFeatures(database, key.generic, load.glbTargetRelease);
    });
}

void LoadFeatureLevels(const DataPaths &paths, const QString &release, QStringList &children, QStringList &names)
{
    Database database = referenceDatabase(paths.glbMainDbPath);
    const TableRows levels{u"FEAT_LEVEL"_s, {{u"RELEASE"_s, release}}};
    replaceNull(database, levels, {u"CHILDREN"_s});
    const QList<Row> rows = requiredRows(database, u"SERVICE_NAME, CHILDREN"_s, levels);
    names = children = {QString()}; // level 0 is none
    for (const Row &row : rows) {
        names.append(row.text(u"SERVICE_NAME"_s));
        children.append(row.text(u"CHILDREN"_s));
    }
}

std::optional<int> FindPackageNumber(
    Database &database, const LoadState &load, const QString &genericSuffix, const QString &mnemonic)
{
    return underNumber(209, [&]() -> std::optional<int> {
        QList<Row> rows;
        if (genericSuffix == u"08") {
            rows = database.query(u"SELECT PKG_NUMBER FROM MULTI_MNE_PKG_X08 WHERE PKG_MNE = ?"_s, {mnemonic});
        } else {
            rows = database.query(
                u"SELECT PKG_NO FROM FEATURES_SETS WHERE MNE = ? AND RELEASE = ? AND COUNTRY = ? ORDER BY rowid LIMIT 1"_s,
                {mnemonic, load.glbTargetRelease, load.glbLoadRegion});
            if (rows.isEmpty())
                rows = database.query(u"SELECT PKG_NUMBER FROM MULTI_MNE_PKG WHERE PKG_MNE = ?"_s, {mnemonic});
        }
        if (rows.isEmpty())
            return {};
        return rows.first().value(0).toInt();
    });
}

void UpdateFeatureList(const QString &number, const QString &action, QList<int> &features)
{
    if (number.isEmpty() || (action != u"A" && action != u"D"))
        return;

    const int feature = underNumber(210, [&] { return toInt16(toNumber(number)); });
    if (action == u"A") {
        if (!features.contains(feature))
            features.append(feature);
    } else if (!features.removeOne(feature)) {
        dialogs().ask({.text = u"Error: Feature %1 cannot be deleted"_s.arg(number),
            .title = QCoreApplication::applicationName()});
    }
}
