#pragma once

#include "app/common/state/loadedsite.h"

/// Counts the free slots of a small system, and asks how many IPE applications are installed in its cabinets. Fails
/// with 249.
void AskCabinetIpeApplications(LoadedSite &site);

/// Settles whether the mail card in slot 10 is an enhanced processor or takes slot 9 as well. Asks the user when slot 9
/// is free. Fails with 248.
void DetectMailProcessor(QList<tCabinetSlot> &cabinetSlots, int unusedUnits, QStringList &questionLog);
