#pragma once

#include "app/common/state/loadedsite.h"
#include "app/common/state/loadstate.h"
#include "app/common/state/partcodes.h"

// Telephones of the switch: how many there are of each kind, and on which cards.

/// Refuses a CNT print with rows that are cut off. Fails with 204.
void CheckCntMatrix(const QString &logFile);

/// The number of customers in the CNT print. Fails with 216.
void ReadCntUserCount(const QString &logFile, SiteLicences &site);

/// Sets by feature and type, all customers together. Fails with 217.
void ReadTelephoneCounts(const QString &logFile, LoadedSite &site);

/// The set counters that follow from glbSetCounts; to be called again when these change.
void countSets(SiteLicences &site);

/// The same, once for each load. Warns when IP sets are counted right only with certain patches. Fails with 218.
void WarnIpSetPatches(const PartCodes &codes, const LoadState &load, LoadedSite &site);

/// Cards with telephones, and the telephones on phantom loops. Fails with 223.
void ReadTelephoneList(const QString &logFile, LoadedSite &site);

/// Fails with 220.
void ReadAttendantConsoles(const QString &logFile, SiteLicences &site);

/// Fails with 297.
void ReadConsolePowerData(const QString &logFile, SiteLicences &site);
