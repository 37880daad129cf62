#pragma once

#include "platform/database/database.h"
#include "platform/error/error.h"

/// A value that the order cannot do without: Null fails.
inline QString required(const Row &row, const QString &column)
{
    if (row.isNull(column))
        throw Error(Error::TypeMismatch, QStringLiteral("Invalid use of Null in ") + column);
    return row.text(column);
}
