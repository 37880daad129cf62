#pragma once

#include "app/common/state/sitegateways.h"

// The table of media gateways: a record for each shelf of a superloop, in the order of the switch's print. Both readers
// replace the table and fail with 226.

/// From a capture without marks.
void ReadSuperloopsLd97(const QString &captureFile, QList<tGatewayShelf> &gateways);

/// From a marked LOG file.
void ReadSuperloopShelves(const QString &logFile, QList<tGatewayShelf> &gateways);
