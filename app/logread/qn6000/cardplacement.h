#pragma once

#include "app/common/state/loadedsite.h"
#include "app/logread/qn6000/gateways.h"

// Cards that other prints name by their position go into the slots of the site.

/// A kind of server on a card, in the words of its warnings.
struct ServerKind {
    QString name; // "TOLK-SS"
    QString otherCard; // what may be in its slot already
    QString advice; // how to correct the location
};

/// Puts a server into the slot of its location. Null: there is no such slot, or it is taken. The user is told then.
tGatewaySlot *placeServer(const ServerKind &kind, const QString &card, const CardTn &location, LoadedSite &site);

/// Some loops get the code of their card only with the MSDL cards. One that never does is known by its type.
enum class LoopWithoutCode { Waits, GivesItsType };

/// Cards of loops, into gateway slots that are still empty.
void AssignLoopCardsToGateways(LoadedSite &site, LoopWithoutCode withoutCode);

/// Signalling servers on cards. Warns the user of those whose location is no free slot.
void CheckCoResidentServerLocation(LoadedSite &site);

/// TMDI cards, into gateway slots.
void JoinLoopsToGatewayShelves(LoadedSite &site);

/// MSDL cards: those on loops are daughterboards of the loop's card, on small systems all are.
void AssignMsdlCardsToGateways(LoadedSite &site);
