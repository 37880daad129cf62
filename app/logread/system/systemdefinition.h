#pragma once

#include "app/common/logfile.h"
#include "app/common/state/datapaths.h"
#include "app/common/state/loadstate.h"
#include "app/common/state/siteidentity.h"

#include <QSet>

enum class LogState { Cleaned, Marked };

/// What the generic and some packages say about the system: its size and CPU, and the region and site whose rules hold
/// for it. A cleaned file is read before the load: only then the user is asked about DSN software. Fails with 212.
void ReadSystemDefinition(
    const QString &logFile, LogState state, const DataPaths &paths, SiteIdentity &site, LoadState &load);

/// Which of the packages that decide about more than themselves a package print lists: 68, 69, 106, 131, 298, 299, 332,
/// 333 and 365. The print ends at package 365 or at a line with the end text.
QSet<int> findDecidingPackages(LogFile &log, QStringView endText);

/// Sites whose software comes from North America belong there: those of region CALA without package 131 (SUPP), and all
/// with DSN software.
void correctRegion(const QString &logFile, bool suppListed, LoadState &load);
