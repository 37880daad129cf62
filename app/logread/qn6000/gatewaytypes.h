#pragma once

#include "app/common/state/loadedsite.h"
#include "app/common/state/partcodes.h"

// Media gateways as the switch itself lists them.

/// Whether a capture shows a call server with media gateways. On a small system these take the place of the main
/// cabinet's cards, so that all its slots are unused. Fails with 506.
bool DetectGatewayPresence(const QString &captureFile, int systemSize, const QStringList &unusedCardSlots);

/// Sets the types of gateways from a capture without marks. Older releases don't tell them. Fails with 531.
void ReadGatewayTypesLd22(const QString &captureFile, QList<tGatewayShelf> &gateways);

/// The same from a marked LOG file. Fails with 532.
void ReadGatewayTypes(const QString &logFile, QList<tGatewayShelf> &gateways);

/// Takes the types that the switch has not told from the controllers that have answered. Comes behind the list of
/// unused cards.
void TakeTypesFromControllers(const PartCodes &codes, LoadedSite &site);

/// Names the gateways without a type: the survey has no code for their modules.
void WarnOfUnknownTypes(const QList<tGatewayShelf> &gateways, QStringList &warnings);
