#pragma once

#include <QString>
#include <QStringList>

/// Tests the switch's own sums in a marked LOG file: what is left and what is used of each licence, and the first row
/// of the telephone counts. A wrong sum gives a warning. Fails with 205 when one of the two sections is missing.
void ValidateLogChecksums(const QString &logFile, QStringList &warnings);
