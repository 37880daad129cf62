#pragma once

#include "data/makedatabase/databases.h"

/// What speaks against the tables, a line for each fault.
struct BrokenRules {
    QStringList cells;
    QStringList lackingRows; ///< that other tables need; a release that is written wrong lacks hundreds
};

/// Holds the tables against each other, and against what the program takes for granted in them.
BrokenRules brokenRules(const Sources &sources, const QList<DatabaseSource> &databases, const QString &folder);
