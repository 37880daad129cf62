#include "app/common/referencedata.h"

#include "platform/error/error.h"
#include "platform/settings/settings.h"

using namespace Qt::StringLiterals;

Database referenceDatabase(const QString &path)
{
    return {path, secret(u"DatabasePassword"_s)};
}

Database savedSurvey(const QString &path)
{
    return {path, secret(u"SurveyPassword"_s)};
}

QString TableRows::condition() const
{
    QStringList tests;
    for (const auto &[column, value] : key)
        tests.append(column + u" = ?"_s);
    return tests.isEmpty() ? u"1"_s : tests.join(u" AND ");
}

QVariantList TableRows::values() const
{
    QVariantList values;
    for (const auto &[column, value] : key)
        values.append(value);
    return values;
}

Error missingRows(const TableRows &rows)
{
    QStringList wanted;
    for (const auto &[column, value] : rows.key)
        wanted.append(column + u" = "_s + value.toString());
    return Error::ofTable(rows.table, wanted.isEmpty() ? u"is empty"_s : u"has no row with "_s + wanted.join(u", "));
}

QList<Row> requiredRows(Database database, const QString &columns, const TableRows &rows, const QString &order)
{
    const QString sql = u"SELECT %1 FROM %2 WHERE %3 ORDER BY %4"_s.arg(columns, rows.table, rows.condition(), order);
    const QList<Row> found = database.query(sql, rows.values());
    if (found.isEmpty())
        throw missingRows(rows);
    return found;
}
