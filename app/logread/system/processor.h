#pragma once

#include "app/common/state/datapaths.h"
#include "app/common/state/loadedsite.h"
#include "app/common/state/partcodes.h"

// Processor and memory.

/// Fails with 239.
void ReadSmallSystemMemory(const QString &logFile, const DataPaths &paths, const PartCodes &codes, LoadedSite &site);

/// Fails with 237.
void ReadLargeSystemMemory(const QString &logFile, const DataPaths &paths, LoadedSite &site);

/// Refuses a small system whose memory belongs to no known daughter board. Fails with 240.
void ResolveDaughterBoard(LoadedSite &site);
