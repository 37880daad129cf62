#pragma once

#include "app/common/state/loadedsite.h"

// MISP cards, each of which is a loop of its own.

/// Lists the cards with the use of their ports. Fails with 525.
void CountMispPortsPerGateway(const QString &logFile, const QList<tLoop> &loops, QList<tMispCard> &mispCards);

/// Gives them the codes of their loops, which on a small system also go into the slot table.
void AssignMispCardsToGateways(LoadedSite &site);
