#pragma once

#include "app/common/state/datapaths.h"
#include "app/common/state/loadedsite.h"
#include "app/common/state/partcodes.h"

/// Counts the ports for VQT ISDN trunks on the cards of the site. Where no signalling server is found, the user first
/// tells which IP-line cards serve as trunks. Fails with 293.
void ReadTrunkGatewayCards(const DataPaths &paths, const PartCodes &codes, LoadedSite &site);
