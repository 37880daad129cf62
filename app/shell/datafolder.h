#pragma once

#include "app/common/state/datapaths.h"

/// Gives the user reference databases of his own, which the program may write to, and an empty address book, and tells
/// where all data files are. Fails when a new user gets no reference data; shows what else went wrong.
DataPaths prepareDataFolder();
