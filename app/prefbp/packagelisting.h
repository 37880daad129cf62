#pragma once

#include "app/common/state/prefbpstate.h"
#include "app/common/state/sitefeatures.h"

// What an LD 22 listing says of packages and licences. The file has no section markers.

/// Reads the package list, marks its packages in the grid and fills glbSystemFeatures. Tells of names that the grid
/// lacks. Fails with 263.
void ReadPackageListNonFbp(const QString &logFile, SiteFeatures &features, PreFbpState &preFbp, QStringList &warnings);

/// Reads the quantities of four licences. Fails with 266.
void ReadLicenseLimitsNonFbp(const QString &logFile, PreFbpState &preFbp, QStringList &warnings);

/// The same for a listing that begins with its packages. Fails with 265.
void ReadLicenseLimitsNonFbpOld(const QString &logFile, PreFbpState &preFbp, QStringList &warnings);
