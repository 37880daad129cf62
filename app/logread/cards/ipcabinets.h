#pragma once

#include "app/common/state/loadedsite.h"

// Expansion cabinets of a small system that the main cabinet reaches over IP.

/// Opens the slots of the cabinets in communication. Warns when licences are in use for more of them. Fails with 279.
void ReadIpCabinets(const QString &logFile, LoadedSite &site);

/// The same from the capture of a connected switch. Fails with 278.
void ReadIpCabinetsLd22(const QString &captureFile, QList<tCabinetSlot> &cabinetSlots);
