#pragma once

#include "app/common/state/datapaths.h"
#include "platform/database/database.h"
#include "platform/error/error.h"
#include "platform/settings/settings.h"

/// The site survey as it was last saved.
inline Database savedSurvey(const DataPaths &paths)
{
    return Database(paths.glbLayoutDbPath, secret(QStringLiteral("SurveyPassword")));
}

/// A value that the order cannot do without: Null fails.
inline QString required(const Row &row, const QString &column)
{
    if (row.isNull(column))
        throw Error(Error::TypeMismatch, QStringLiteral("Invalid use of Null in ") + column);
    return row.text(column);
}
