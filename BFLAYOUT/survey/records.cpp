/*
 * Turns rows given as text items into SQL statements with bound values, and writes such items from
 * typed fields. Inserts and updates both go through recordOf, which splits each item, reads its
 * value and yields a record only when the names are plain and the values valid. That check matters
 * because table and column names become part of the SQL text, while the values of the items travel
 * beside it.
 */
#include "BFLAYOUT/survey/records.h"

#include "platform/error/error.h"
#include "platform/text/text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr QChar Quote = u'"';

std::pair<QStringView, QStringView> SplitNameValue(QStringView item)
{
    // Only the first comma splits, so a text may hold more of them: Name,"a,b" gives Name and
    // "a,b".
    const qsizetype comma = item.indexOf(u',');
    if (comma < 0)
        throw Error(Error::InvalidArgument, u"No comma between column and value: "_s + item.toString());
    return {item.first(comma), item.sliced(comma + 1)};
}

/// Invalid: neither a text nor a number.
QVariant valueOf(QStringView written)
{
    // The size check keeps a lone quote from counting as both ends. Quotes further in stay: "a"b"
    // reads as a"b.
    if (written.size() >= 2 && written.startsWith(Quote) && written.endsWith(Quote))
        return written.sliced(1, written.size() - 2).toString();
    return isNumeric(written) ? toNumber(written) : QVariant();
}

struct Record {
    QStringList columns;
    QVariantList values;
};

std::optional<Record> recordOf(const QString &table, const QStringList &items)
{
    Record record;
    for (const QString &item : items) {
        if (item.isEmpty())
            continue;
        const auto [name, written] = SplitNameValue(item);
        record.columns.append(name.toString());
        record.values.append(valueOf(written));
    }
    // One bad name or value refuses the whole row, so no statement leaves a column out unnoticed.
    const bool isSound = isPlainName(table) && !record.columns.isEmpty()
        && std::ranges::all_of(record.columns, isPlainName) && std::ranges::all_of(record.values, &QVariant::isValid);
    return isSound ? std::optional(record) : std::nullopt;
}

}

QStringList recordItems(std::initializer_list<RecordField> fields)
{
    QStringList items;
    items.reserve(qsizetype(fields.size()));
    for (const auto &[column, value] : fields) {
        const bool isText = value.typeId() == QMetaType::QString;
        const QString written = isText ? Quote + value.toString() + Quote : numberText(value.toDouble());
        items.append(QLatin1StringView(column) + u',' + written);
    }
    return items;
}

std::optional<RecordStatement> insertStatement(const QString &table, const QStringList &items)
{
    const auto record = recordOf(table, items);
    if (!record)
        return {};
    // Three values give "?, ?, ?". recordOf refuses a row without columns, so the repeat count is
    // at least 0.
    const QString marks = u"?"_s + u", ?"_s.repeated(record->values.size() - 1);
    return RecordStatement{
        u"INSERT INTO [%1] ([%2]) VALUES (%3)"_s.arg(table, record->columns.join("], ["_L1), marks), record->values};
}

std::optional<RecordStatement> updateStatement(const QString &table, const QStringList &items, const QString &condition)
{
    // The items A,1 then an empty one then B,2 set only A here, while insertStatement would take
    // both.
    const auto record = recordOf(table, {items.begin(), std::ranges::find_if(items, &QString::isEmpty)});
    if (!record)
        return {};
    return RecordStatement{
        u"UPDATE [%1] SET [%2] = ? WHERE %3"_s.arg(table, record->columns.join("] = ?, ["_L1), condition),
        record->values};
}

bool isPlainName(QStringView name)
{
    return !name.isEmpty()
        && std::ranges::all_of(name, [](QChar each) { return each.isLetterOrNumber() || each == u'_'; });
}
