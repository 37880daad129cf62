#pragma once

#include "data/makedatabase/databases.h"

/// Tries each expression of the licence rules and the upgrade routes on a made-up switch, and gives back the cells that
/// the program could not work out.
QStringList brokenExpressions(const Sources &sources, const DatabaseSource &rules, const QString &folder);
