#pragma once

#include "app/common/state/loadedsite.h"

// Cards that other prints name by their position go into the slots of the site.

/// Cards of loops, into gateway slots that are still empty.
void AssignLoopCardsToGateways(LoadedSite &site);

/// Signalling servers on cards. Warns the user of those whose location is no free slot.
void CheckCoResidentServerLocation(LoadedSite &site);

/// TMDI cards, into gateway slots.
void JoinLoopsToGatewayShelves(LoadedSite &site);

/// MSDL cards: those on loops are daughterboards of the loop's card, on small systems all are.
void AssignMsdlCardsToGateways(LoadedSite &site);
