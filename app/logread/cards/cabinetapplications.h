#pragma once

#include "app/common/state/loadedsite.h"

/// Counts the free slots of a small system, and asks how many IPE applications are installed in its cabinets. Fails
/// with 249.
void AskCabinetIpeApplications(LoadedSite &site);
