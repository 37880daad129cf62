#pragma once

#include "app/common/state/program.h"
#include "BFLAYOUT/survey/codes.h"

class clsLayout;

// The cards in the core and network modules of a large Dravona. Network module n = 2 * group + side carries the loops
// 16n to 16n + 15, two to a slot.

/// Whether the site has a shelf for the loops of this network module.
bool hasNetworkModule(const SiteLoops &site, int iNetModuleNo);

/// Whether an MSDL card of this group is yet to be placed. One on a loop has the slot of that loop.
bool lacksSlotIn(const tMsdlCard &card, int group);

/// The power supply and the cards of core module A (0) or B (1).
QList<tUemSlotRow> addCoreModuleLoops(const LoadedSite &site, int iCoreModule);

/// The cards of a network module; bCoreNet: it holds the processor. It takes the MSDL cards of its group that are not
/// yet placed and marks them, so side 0 comes before side 1.
QList<tUemSlotRow> addNetworkModuleLoops(Program &program, int iNetModuleNo, bool bCoreNet);

/// Writes the rows over the slots that the module has already. Of two rows for one slot the first stays.
void addUEMRecord(const QList<tUemSlotRow> &aRows, int iModuleID, clsLayout &objLayout);

/// The items of a slot of the older family that say what is in it.
QStringList cardItems(const QString &card, int action);

/// Writes items over the slots that meet a condition. Throws when that is refused.
void updateSlots(clsLayout &objLayout, const QStringList &items, const QString &condition);
