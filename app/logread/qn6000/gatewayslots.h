#pragma once

#include "app/common/state/loadedsite.h"
#include "app/common/state/partcodes.h"

// Card slots of the media gateways, apart from the cards that the switch identifies in them.

/// Frees the slots that the switch lists as unused: "004 0 03". Fails with 503.
void CheckUnusedCardList(const QStringList &unusedCardSlots, QList<tGatewayShelf> &gateways);

/// Takes the slots from cabinets that hold nothing. The switch lists the slots of server cards as unused, so these must
/// have been placed.
void CloseEmptyCabinets(QList<tGatewayShelf> &gateways);

/// Counts the units that no telephone uses on each card. Fails with 527.
void ReadUnusedVoiceUnitsPerGateway(const QString &logFile, QList<tGatewayShelf> &gateways);

/// Gives the gateways of systems that don't list their controllers the usual one.
void SetDefaultGatewayController(const QString &generic, const PartCodes &codes, QList<tGatewayShelf> &gateways);

/// Takes the expansion from gateways without a card in it. Then counts free slots and IPE applications.
void MarkMissingExpansionSlots(LoadedSite &site);

/// Recognises the BG3510 chassis by its cards in slots 21 to 23, which other gateways lack.
void CheckGatewayUtilitySlots(const PartCodes &codes, QList<tGatewayShelf> &gateways);

/// Tells the user of cards that such a chassis cannot have.
void WarnGatewaySlotConflict(const PartCodes &codes, const tGatewayShelf &gateway);
