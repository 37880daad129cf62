#pragma once

#include "app/common/state/partcodes.h"
#include "app/common/state/sitecards.h"
#include "app/common/state/siteidentity.h"
#include "app/common/state/siteloops.h"

// Card and channel numbers. The data extraction puts those of the three lists into its commands.

/// Loops that are a card of their own: MISP cards, and the superloops of a large Dravona.
QStringList CollectCardSlots(const QList<tLoop> &loops, int model, int size);

QStringList CollectMispCards(const QList<tLoop> &loops);

/// D-channels on DCHI cards.
QStringList CollectDchNumbers(const QList<tIoDevice> &devices);

/// The D-channels of each DCHI card and of each MSDL card with a D-channel daughterboard. Fails with 315 when a
/// daughterboard is not among the devices.
void BuildDchTable(const SiteIdentity &site, const PartCodes &codes, SiteCards &cards);
