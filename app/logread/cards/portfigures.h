#pragma once

#include "app/common/state/loadedsite.h"

/// Whether these telephones are on a card. Phantom and virtual ones are not.
bool needCard(const tTelephone &telephones);

// These steps show on each card slot how many of its ports are unused and how many units it carries. They run in this
// order. A slot whose card the switch did not identify gets at least the kind of its card.

/// Unused ports. Fails with 287.
void AllocateUnusedPorts(LoadedSite &site);

/// Telephones. Fails with 291.
void AllocateUnconfiguredUnits(LoadedSite &site);

/// Attendant consoles, which the telephone list leaves out. Fails with 298.
void AllocateConsoles(LoadedSite &site);

/// Their power units. Fails with 299.
void AllocateConsolePower(LoadedSite &site);
