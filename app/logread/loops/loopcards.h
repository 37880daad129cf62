#pragma once

#include "app/common/state/datapaths.h"
#include "app/common/state/loadedsite.h"
#include "app/common/state/partcodes.h"

// The switch identifies the cards of its loops and the controllers behind them.

/// Finds code and description of the cards that serve superloops, MISP and XCT loops. Warns of those that are out of
/// order. Fails with 306.
void ReadLoopCardCodes(const QString &logFile, const DataPaths &paths, const PartCodes &codes, LoadedSite &site);

/// Finds the codes of the controllers of each superloop, and the silent ones. Fails with 307.
void ReadSuperloopXpecCodes(const QString &logFile, const PartCodes &codes, LoadedSite &site);
