#pragma once

#include "BFLAYOUT/export.h"

#include <optional>
#include <QStringList>
#include <QVariant>

// A row comes to the library as items: the name of a column, a comma, and the value. A text stands between double
// quotes and is taken as it is, whatever it holds; a number stands bare.
//
//     CardID,"QBAL01AA"    ActionToRun,2

struct RecordField {
    const char *column;
    QVariant value; ///< a text or a number
};

/// The items of a row: recordItems({{"CardID", card}, {"ActionToRun", 2}}).
BFLAYOUT_EXPORT QStringList recordItems(std::initializer_list<RecordField> fields);

/// A statement and the values that are bound to it.
struct RecordStatement {
    QString sql;
    QVariantList values;
};

// No statement: a name or a value that is none. An item without a comma throws InvalidArgument.

/// Empty items are passed over.
std::optional<RecordStatement> insertStatement(const QString &table, const QStringList &items);

/// The first empty item ends the list.
std::optional<RecordStatement> updateStatement(
    const QString &table, const QStringList &items, const QString &condition);

/// Whether a text can stand in brackets as the name of a table or column: letters, digits and "_".
bool isPlainName(QStringView name);
