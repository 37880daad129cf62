#pragma once

#include "app/common/state/sitegateways.h"

/// Finds out which media gateways are linked to the system. Warns of the others, which the reports leave out. Where the
/// switch doesn't tell, the states stay as they are. Fails with 529.
void ReadGatewayLinks(const QString &logFile, QList<tGatewayShelf> &gateways, QStringList &warnings);
