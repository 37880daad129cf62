#pragma once

#include "app/common/state/datapaths.h"
#include "app/common/state/prefbpstate.h"
#include "app/common/state/programstate.h"
#include "app/common/state/sitefeatures.h"
#include "app/common/state/sitemessages.h"
#include "app/common/state/usersettings.h"

// The package grid: all packages of a release before the service levels, and which of them a switch has. A package's
// number is its place in the grid, which fills column after column.

inline constexpr int GridRows = 25;
inline constexpr int GridColumns = 16;

constexpr int GridCellIndex(int column, int row)
{
    return column * GridRows + row;
}

constexpr int GridColumnOf(int index)
{
    return index / GridRows;
}

constexpr int GridRowOf(int index)
{
    return index % GridRows;
}

/// Empties the grid, and what was saved and noted for the load before.
void ResetLoadState(PreFbpState &preFbp, ProgramState &program, SiteMessages &messages);

/// The package names of a release ("23.00") from the release database, by package number. Fails with 259.
void LoadReleaseFeatures(
    const DataPaths &paths, const UserSettings &settings, const QString &release, QStringList &mnemonics);

/// Takes the names of the release's packages into the grid, none of them marked. Fails with 260 when there are too
/// many.
void BuildPackageGrid(const SiteFeatures &features, PreFbpState &preFbp);

/// Marks packages 0 and 1, which every switch has.
void MarkBasicPackages(PreFbpState &preFbp);

/// Marks ("A") or unmarks ("D") a package as the user has settled it; any other action does nothing. Fails with 268.
void MarkSystemTypePackage(const QString &number, const QString &action, PreFbpState &preFbp);

/// Marks package 0 and sums up the numbers of all that are marked.
void MarkPackagesInGrid(PreFbpState &preFbp);
