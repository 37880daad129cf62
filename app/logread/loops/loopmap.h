#pragma once

#include "app/common/state/datapaths.h"
#include "app/common/state/loadedsite.h"
#include "app/common/state/partcodes.h"

// The loop map says of each loop number of a large Dravona what it is used for. These steps build it in this order.

/// Starts the map, with the numbers of missing units marked. The others make the loop limit. Warns of units that are
/// out of order. Fails with 280.
void ReadNetworkGroups(const QString &logFile, LoadedSite &site);

/// Takes the loop limit of the generic where it has a fixed one. Only generic 11 leaves the system type open: the limit
/// settles it, or the user. Fails with 228.
void ReadMaxLoops(const DataPaths &paths, SiteIdentity &site, int &maxLoops);

/// Enters the configured loops. Fails with 229 when one has an impossible number.
void BuildLoopMap(SiteLoops &loops);

/// Marks free numbers that can take a loop: those beside a single loop, and pairs.
void CountSpareLoops(QStringList &loopMap);

/// Marks where a superloop still fits.
void MarkSpareSlots(QStringList &loopMap);

/// Counts the uses in the map and what can be added. Fails with 283.
void SummariseSpareCapacity(const PartCodes &codes, LoadedSite &site);
