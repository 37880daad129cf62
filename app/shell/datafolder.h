#pragma once

#include "app/common/state/datapaths.h"

/// Gives the user reference databases of his own, which the program may write to, and an empty address book, and tells
/// where all data files are. Shows what went wrong with a database; the others are there.
DataPaths prepareDataFolder();
