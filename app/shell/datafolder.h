#pragma once

#include "app/common/state/datapaths.h"

/// Gives the user copies of the reference databases beside the program, which it may write to, and an empty address
/// book, and tells where all data files are. Fails when there are no such copies; shows what else went wrong.
DataPaths prepareDataFolder();
