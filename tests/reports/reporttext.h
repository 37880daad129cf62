#pragma once

#include <QStringList>

/// A report as its reader sees it: a line for each paragraph that is not empty, with single blanks between its words.
QStringList reportLines(const QString &rtfFile);
