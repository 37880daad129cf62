#pragma once

#include "app/common/state/extractiondata.h"
#include "app/common/state/loadedsite.h"
#include "app/common/state/partcodes.h"

// Card slots of a small system whose state no print tells outright.

/// Frees the slots that the switch lists as unused. Some of its numbers stand for no card slot.
void MarkFreeSlots(const QStringList &unusedSlots, QList<tCabinetSlot> &cabinetSlots);

/// Whether a small system is a chassis: a 48-port card takes the slots 4 to 6 there. Fails with 247.
void ReadChassisIpeCards(
    const QString &logFile, const PartCodes &codes, const QList<tUnconfiguredUnit> &units, LoadedSite &site);
