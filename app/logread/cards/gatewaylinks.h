#pragma once

#include "app/common/state/sitegateways.h"

/// Finds out which media gateways are linked to the system. Warns of the others, which the reports leave out. Where the
/// LOG file lacks the prints of the later family, the gateways keep their states. Fails with 529.
void ReadGatewayLinks(
    const QString &logFile, bool mispPortsMissing, QList<tGatewayShelf> &gateways, QStringList &warnings);
