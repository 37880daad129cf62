#pragma once

#include "app/common/logfile.h"
#include "app/common/state/datapaths.h"
#include "app/common/state/extractiondata.h"
#include "app/common/state/loadedsite.h"
#include "app/common/state/partcodes.h"

#include <functional>

// Units of line cards that are not configured as telephones.

/// Lists the cards with such units from any file, marked or not: those of type 500 first, then those of type 2000.
/// Fails with 264.
void ReadUnconfiguredUnits(const QString &logFile, int systemSize, QList<tUnconfiguredUnit> &units);

/// Identifies these cards and makes them the site's cards with unused ports. Fails with 215.
void ReadNonIpeCards(const QString &logFile, const QList<tUnconfiguredUnit> &units, const DataPaths &paths,
    const PartCodes &codes, LoadedSite &site);

/// Counts the units of these cards, one by one and in all. Fails with 219.
void ReadUnusedVoiceUnits(const QString &logFile, LoadedSite &site);

/// Hands out the units in the words of their lines, "TYPE 500 TN 004 0 03 05 UNEQ", first those of type "500", then
/// those of type "2000". Units on virtual and phantom loops have no card and are left out.
void readUnusedUnits(LogFile &log, const std::function<void(const QString &type, const QStringList &words)> &takeUnit);
