#pragma once

#include "data/makedatabase/databases.h"

/// What speaks against the tables: the faults of each kind.
struct BrokenRules {
    QList<QStringList> cells;
    QList<QStringList> lackingRows; ///< that other tables need; a release that is written wrong lacks hundreds
};

/// Holds the tables against each other, and against what the program takes for granted in them.
BrokenRules brokenRules(const Sources &sources, const QList<DatabaseSource> &databases, const QString &folder);
