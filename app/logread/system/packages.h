#pragma once

#include "app/common/loadprogress.h"
#include "app/common/state/datapaths.h"
#include "app/common/state/loadedsite.h"
#include "app/common/state/loadstate.h"
#include "app/common/state/softwarepackages.h"

// Software packages of the switch.

/// The package numbers of the site. Up to release 17 the switch prints names only; the unknown ones are shown.
/// Fails with 209.
void ReadFeatureList(
    const QString &logFile, const DataPaths &paths, const LoadState &load, LoadedSite &site, LoadProgress &progress);

/// Whether a largest Dravona is a Z1 - 8C, which has package 299 in place of 298. Where the switch lists both or none,
/// the user is asked, and a package is to be deleted or added (glbFeatureEditAction). Fails with 507.
void CheckPackages298And299(const QString &logFile, const DataPaths &paths, SiteIdentity &site);

/// The same for packages found elsewhere. The question holds "%1" where the warning belongs.
bool isVela8C(bool has298, bool has299, const QString &question, SiteIdentity &site);

/// Whether a line of the marked package print holds both number and name. Fails with 303.
bool IsPackageInLog(const QString &logFile, const SoftwarePackage &package);

/// Whether an unmarked print of one package lists it without restriction. Fails with 288 when there is no such print.
bool IsPackageUnrestricted(const QString &file, const SoftwarePackage &package);
