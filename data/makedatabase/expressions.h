#pragma once

#include "data/makedatabase/databases.h"

/// Tries the licence rules and the upgrade routes on made-up switches, and gives back the cells that the program could
/// not work out, by kind.
QList<QStringList> brokenExpressions(
    const Sources &sources, const QList<DatabaseSource> &databases, const QString &folder);
