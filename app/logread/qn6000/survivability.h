#pragma once

#include "app/common/state/loadedsite.h"

// What keeps a site going when its call server fails.

/// Marks the cabinets of a small system that go on by themselves. Fails with 518.
void ReadSurvivableModules(const QString &logFile, LoadedSite &site);

/// The role of a call server that has a second one elsewhere. Tells the user of the cards that the survey lacks then.
/// Fails with 543.
void ReadGeoRedundancy(const QString &logFile, LoadedSite &site);
