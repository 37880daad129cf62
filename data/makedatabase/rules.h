#pragma once

#include "data/makedatabase/databases.h"

/// What the tables say about each other, and what the program takes for granted in them. Gives back each cell that
/// breaks a rule, and each row that is missing.
QStringList brokenRules(const Sources &sources, const QList<DatabaseSource> &databases, const QString &folder);
