#pragma once

#include "app/common/logfile.h"
#include "app/common/state/datapaths.h"
#include "app/common/state/loadstate.h"
#include "app/common/state/siteidentity.h"
#include "app/common/state/softwarepackages.h"

#include <QList>

enum class LogState { Cleaned, Marked };

/// What the generic and some packages say about the system: its size and CPU, and the region and site whose rules hold
/// for it. A cleaned file is read before the load: only then the user is asked about DSN software. Fails with 212.
void ReadSystemDefinition(
    const QString &logFile, LogState state, const DataPaths &paths, SiteIdentity &site, LoadState &load);

/// The packages in a package print that decide about region, model or network. The print ends at the last of them or at
/// a line with the end text.
QList<SoftwarePackage> findDecidingPackages(LogFile &log, QStringView endText);

/// Sites whose software comes from North America belong there: those of region CALA without the package SUPP, and all
/// with DSN software.
void correctRegion(const QString &logFile, bool suppListed, LoadState &load);
