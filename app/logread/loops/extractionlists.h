#pragma once

#include "app/common/state/extractiondata.h"

// What the data extraction must know of a connected switch before its main section runs. All read a capture.

/// Customers and their telephone sets. Fails with 289.
void ReadCntSetsForScript(const QString &captureFile, QList<tCustomerSetCount> &customers);

/// Whether there are wireless sets. Fails with 541.
bool ReadCntWirelessForScript(const QString &captureFile);

/// The ACD number of each customer, added to the list. A switch that refuses LD 23 has none. Fails with 520.
void ReadAcdnListForScript(const QString &captureFile, QList<tAcdnEntry> &numbers);

/// Whether the switch has to make its card inventory first: its midnight routine doesn't. Fails with 546.
bool ReadInventoryRequirement(const QString &captureFile, const QString &release);

bool IsReleaseAbove28(const QString &release);
