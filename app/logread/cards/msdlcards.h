#pragma once

#include "app/common/state/loadedsite.h"
#include "app/common/state/partcodes.h"

// Cards with serial links and D-channels. The switch prints the state of their ports and identifies them.

/// Fills the MSDL cards. Those that are daughterboards of a PRI loop card are joined to the loop, which shows the kind
/// of loop card. Fails with 312.
void ReadMsdlCards(const QString &logFile, const PartCodes &codes, LoadedSite &site);

/// Fills the TMDI cards. Fails with 542.
void ReadTmdiCards(const QString &logFile, LoadedSite &site);
