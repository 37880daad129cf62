#pragma once

#include "app/common/state/program.h"
#include "app/common/state/repackchoices.h"

// The site's software packages at the service level that the user chooses.

/// Tells of the packages that the target release has no more. Empty: there are none.
QString droppedFeaturesNotice(const QString &targetRelease, const SiteFeatures &features);

/// The levels that the site can be moved to, the equivalent one first.
QStringList desiredLevels(const SiteFeatures &features);

/// Finds the packages that the site loses and gains at one of these levels. The first loses none.
void chooseDesiredLevel(int place, LoadedSite &site);

/// "12 - 34", seven packages to a line.
QString lostFeaturesText(const QList<int> &packages);

/// Finds the equivalent level of release 25.40 as well, for the upgrades to the later family that name it.
void repackageFor2540(Program &program);

/// The site's optional packages, all of them desired.
QList<clsSwFeature> optionalFeatures(const DataPaths &paths, const SiteFeatures &features);
