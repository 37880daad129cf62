#pragma once

#include "app/common/state/program.h"

// The site survey of a large Dravona that has no LOG file.

/// The generics of large Dravonas, each with its system types, in the order of the reference database.
QList<std::pair<QString, QStringList>> largeZ1Systems(const DataPaths &paths);

/// The releases that the reference database knows, ascending.
QStringList knownReleases(const DataPaths &paths);

struct ModuleCounts {
    int core = 0;
    int coreNet = 0;
    int network = 0;
    int ipe = 0;
    int wallMounted = 0;
    int interGroup = 0;

    /// Why no switch can have these modules; empty: it can.
    QString fault() const;
};

/// Makes the survey at glbLayoutDbPath anew, for the generic and system type of the site: modules with empty slots,
/// four to a column. False: that has failed, and the user has been told.
bool createLayoutDBLargeZ1Blank(Program &program, const ModuleCounts &counts);
