#pragma once

#include "app/common/state/sitegateways.h"

/// Finds out which media gateways are linked to the system. Warns of the others, which the reports leave out. Fails
/// with 529.
void ReadGatewayLinks(const QString &logFile, QList<tGatewayShelf> &gateways, QStringList &warnings);
