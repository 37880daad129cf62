#pragma once

#include "app/shell/program.h"

/// Shows the packages of a release before the service levels in the package grid: those of a new system, or those that
/// the working copy lists. The size of a system with a file is what the cleaned file tells. Returns when the grid is
/// closed. Fails with 270.
void LoadNonFbpRelease(Program &program, int systemSize, LoadWindows &windows);
