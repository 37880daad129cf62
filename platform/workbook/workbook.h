#pragma once

#include "platform/export.h"

#include <QString>
#include <QVariantList>

/// Writes an .xlsx file of one sheet. Texts stay texts, numbers numbers. Throws PermissionDenied; a file that was there
/// then stays as it was.
PLATFORM_EXPORT void writeWorkbook(const QString &path, const QList<QVariantList> &rows);
