#pragma once

#include "app/common/state/datapaths.h"
#include "app/common/state/loadedsite.h"
#include "app/common/state/partcodes.h"

// Cards that the switch identifies in the media gateways.

/// Controllers and their daughterboards. Fails with 536.
void ReadGatewayDaughterboards(const QString &logFile, const PartCodes &codes, LoadedSite &site);

/// The cards in all other slots. Asks the user what the switch doesn't tell. Fails with 509.
void ReadGatewayIpeCards(const QString &logFile, const DataPaths &paths, const PartCodes &codes, LoadedSite &site);

/// Whether a slot that shows no card may hold a Vocalane server.
bool MayHostMessagingCard(const LoadedSite &site, const tGatewayShelf &gateway, int slot);
