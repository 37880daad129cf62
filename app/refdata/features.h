#pragma once

#include "app/common/state/datapaths.h"
#include "app/common/state/loadstate.h"
#include "app/common/state/sitefeatures.h"
#include "app/common/state/siteidentity.h"
#include "app/common/state/usersettings.h"
#include "platform/database/database.h"

#include <optional>

// Software packages and service levels of a release.

/// Which packages are to be read.
struct FeatureSetKey {
    QString release;
    QString systemType; // "VEL2" small, "LARGE" large
    int generic = 0;

    /// Those of a loaded site.
    static FeatureSetKey of(const SiteIdentity &site, const QString &release);
};

/// Fills the packages of a release and the levels that carry them. The generic's packages are always those of the
/// target release. Fails with 253, also when the reference data lacks the release.
void LoadFeatureSets(const FeatureSetKey &key, const DataPaths &paths, const LoadState &load,
    const UserSettings &settings, const SiteIdentity &site, SiteFeatures &features);

/// Names and children of the service levels, by level number. Fails for a release without any.
void LoadFeatureLevels(const DataPaths &paths, const QString &release, QStringList &children, QStringList &names);

/// The number of a package by the name that a switch prints, from the open main database. Fails with 209.
std::optional<int> FindPackageNumber(
    Database &database, const LoadState &load, const QString &genericSuffix, const QString &mnemonic);

/// Adds ("A") or deletes ("D") a package as the user has settled it; any other action does nothing. Fails with 210.
void UpdateFeatureList(const QString &number, const QString &action, QList<int> &features);
