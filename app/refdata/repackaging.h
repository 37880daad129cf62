#pragma once

#include "app/common/state/sitefeatures.h"
#include "app/common/state/siteidentity.h"

#include <QStringList>

// From the software packages of a site to the service level that replaces them.

/// Package numbers in their order, repeated ones included.
struct SplitPackages {
    QList<int> others;
    QList<int> inReference;
};
SplitPackages SplitByMembership(const QList<int> &reference, const QList<int> &packages);

// One routine under three names.
inline constexpr auto &SplitByMembership2 = SplitByMembership;
inline constexpr auto &SplitByMembership3 = SplitByMembership;

/// The packages that a reference list lacks.
QList<int> ListDifference(const QList<int> &reference, const QList<int> &packages);

/// Finds the service level for glbRepackFeatures, and the packages that no level carries. How the upper levels combine
/// depends on the target release, whatever release the level matrix is of.
void RepackageFeatures(const QString &targetRelease, SiteFeatures &features, QStringList &warnings);

/// The whole way: sorts out the site's packages that are retired, belong to the generic, are exceptions or optional,
/// and finds the service level for the rest.
void repackageSite(const QString &targetRelease, SiteFeatures &features, QStringList &warnings);

/// Takes package 418 out, which only large QN 6000 systems have, from release 28.5 on.
void RemovePackage418(const SiteIdentity &site, QList<int> &features);
