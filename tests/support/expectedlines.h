#pragma once

#include <QStringList>

/// Compares lines with those of a UTF-8 file, in which <*> stands for any text. Names each line that is missing and
/// each that is too many, with its number in that file.
QStringList lineDifferences(const QString &expectedFile, const QStringList &found);
