#pragma once

#include "app/common/state/sitecards.h"

// Card slots that the switch lists as unused.

/// Frees them in the slot table of a small system. Fails with 244.
void ReadUnusedCardSlots(const QString &logFile, QList<tCabinetSlot> &cabinetSlots);

/// Lists them from any file, marked or not: "012" on small systems, "004 0 03" on large ones. Fails with 252.
void ReadUnusedCardSlotsLd20(const QString &logFile, int systemSize, QStringList &unusedCardSlots);
