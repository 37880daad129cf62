#pragma once

#include "app/common/state/loadedsite.h"
#include "app/common/state/loadstate.h"
#include "app/common/state/partcodes.h"

/// Makes the list of licences anew and reads what the switch has of each. Fails with 214.
void ReadLicenseLimits(const QString &logFile, const PartCodes &codes, const LoadState &load, LoadedSite &site);
