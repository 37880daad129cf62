#pragma once

#include "app/common/state/datapaths.h"
#include "app/common/state/loadedsite.h"
#include "app/common/state/partcodes.h"

/// Identifies the card in each IPE slot of a small system. Asks about empty slots that may hold a Vocalane server, and
/// reports wide cards without the room they need. Fails with 247.
void ReadCabinetIpeCards(const QString &logFile, const DataPaths &paths, const PartCodes &codes, LoadedSite &site);
