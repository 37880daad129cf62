#pragma once

#include "app/common/state/datapaths.h"
#include "app/common/state/loadedsite.h"
#include "app/common/state/partcodes.h"

/// Fills the cards of the core modules of a large system, and puts call-server cards into their media gateways. Tells
/// the user of those without a place. Fails with 310.
void ReadCoreEquipment(const QString &logFile, const DataPaths &paths, const PartCodes &codes, LoadedSite &site);

/// Fills the cards that join the network modules of a large Dravona to the fibre ring. Fails with 311.
void ReadFibreRingCards(const QString &logFile, LoadedSite &site);
