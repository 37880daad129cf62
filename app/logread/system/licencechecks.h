#pragma once

#include "app/common/state/datapaths.h"
#include "app/common/state/loadedsite.h"
#include "app/common/state/loadstate.h"

// What else a load has to know or to ask about licences.

/// The default quantity of each licence for the target release. Fails with 292.
void ReadLicenseDefaults(const DataPaths &paths, const LoadState &load, LoadedSite &site);

/// Releases from 25 to below 25.4 do not tell whose DCS sets are whose: fails with 290 when several customers have
/// some.
void CheckMultipleCustomers(const LoadedSite &site);

/// Warns that wireless sets configured as analogue ones count as such. For a site whose cards are known.
void CheckWirelessSets(const DataPaths &paths, const LoadState &load, LoadedSite &site);

/// Reads the unused voice units, and asks how many messaging ports a site has that is to be upgraded. Fails with 304.
void AskMessagingPorts(const QString &logFile, const LoadState &load, LoadedSite &site);

/// Whether the site has licences that are only wired for, to be allocated by the user.
bool IsWiredForLicenseShown(const SiteIdentity &site, const LoadState &load);
