#pragma once

#include "app/common/state/datapaths.h"
#include "app/common/state/extractiondata.h"
#include "app/common/state/loadedsite.h"
#include "app/common/state/partcodes.h"

// Which model the system is.

/// Whether the site has media-gateway modules. Older captures don't tell their type, so the user is asked. Fails with
/// 511.
void AskGatewayModuleType(const QString &logFile, LoadedSite &site);

/// A small system without licences for cards of its own is a media-gateway system.
void DetectGatewaySystemFromIsm(LoadedSite &site);

/// Asks which of the two systems it is that share a generic, one from 10 to 13.
QString askSystemType(int generic);

/// The name of the system type. For some generics the user chooses it. Fails with 301.
void ReadSystemTypeDisplay(const DataPaths &paths, LoadedSite &site);

/// Processor and housing of a small system whose generic leaves them open. Fails with 241.
void ResolveSmallCpuType(
    const QString &logFile, const PartCodes &codes, const QList<tUnconfiguredUnit> &units, LoadedSite &site);
