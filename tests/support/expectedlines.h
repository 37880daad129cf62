#pragma once

#include <QStringList>

/// <*> stands for any text within a line, or within one of its cells, which tabs separate.
bool isAsExpected(const QString &expected, const QString &found, bool hasCells = false);

/// Compares lines with those of a UTF-8 file, which have cells if it is a ".tsv" file. Names each line that differs, is
/// missing or is too many, with its number in that file.
QStringList lineDifferences(const QString &expectedFile, const QStringList &found);
