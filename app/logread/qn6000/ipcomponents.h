#pragma once

#include "app/common/state/loadedsite.h"

// Signalling servers and other equipment on the site's network, as the switch lists them. Both readers replace the list
// and fail with 504.

/// From a capture without marks. Gives whether there is a server. Where the print has no table, there is one if the
/// site has media gateways.
bool ReadSignallingServersLd117(
    const QString &captureFile, bool hasGateways, QList<std::shared_ptr<clsIPNetworkComponent>> &components);

/// From a marked LOG file.
void ReadSignallingServers(const QString &logFile, LoadedSite &site);
