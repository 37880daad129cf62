#pragma once

#include "app/common/state/loadedsite.h"

/// Settles what is free on the IPE modules of a large Dravona, and asks what no print tells: whether a remote module is
/// a cabinet on the wall, and how many IPE applications are installed. Fails with 236.
void AskRemoteShelvesAndApplications(LoadedSite &site);
