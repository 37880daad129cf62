#pragma once

#include <QVariantList>

/// The cells of the first sheet of an .xlsx file, from row 1 on: texts as texts, numbers as numbers. Rows without a
/// cell are empty.
QList<QVariantList> workbookRows(const QString &path);
