#pragma once

#include "app/common/state/datapaths.h"
#include "app/common/state/loadstate.h"
#include "app/common/state/partcodes.h"
#include "app/common/state/prefbpstate.h"
#include "app/common/state/siteidentity.h"

/// What system a package list of the releases before the service levels comes from, and which region's rules hold for
/// it. Asks about the Z1 - 8C where the packages leave it open. Fails with 212.
void ReadSystemDefinitionNonFbp(const QString &logFile, const DataPaths &paths, const PartCodes &codes,
    SiteIdentity &site, LoadState &load, PreFbpState &preFbp);
