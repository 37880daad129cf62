#pragma once

#include "app/common/state/datapaths.h"
#include "app/common/state/loadedsite.h"
#include "app/common/state/partcodes.h"

/// Identifies the cards in the IPE modules of a large Dravona. Asks about empty slots that may hold a Vocalane server,
/// and reports wide cards without the room they need. Fails with 233.
void ReadShelfCards(const QString &logFile, const DataPaths &paths, const PartCodes &codes, LoadedSite &site);
