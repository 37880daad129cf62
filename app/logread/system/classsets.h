#pragma once

#include "app/common/state/loadedsite.h"
#include "app/common/state/loadstate.h"

/// Asks for the number of CLASS sets where a site to be upgraded has some and the switch does not say how many. The set
/// counts then follow from the answer. Fails with 305, also when there is no answer.
void CheckClassSetsRequired(const QString &logFile, const LoadState &load, LoadedSite &site);
