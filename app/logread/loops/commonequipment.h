#pragma once

#include "app/common/state/datapaths.h"
#include "app/common/state/loadedsite.h"

// The common equipment print lists the loops of a switch.

/// Fills the loops of the site. Fails with 221.
void ReadCommonEquipment(const QString &logFile, QList<tLoop> &loops);

/// The same from the capture of a connected switch. Fails with 250.
void ReadCommonEquipmentLd22(const QString &captureFile, QList<tLoop> &loops);

/// Collects the numbers of all phantom loops, so that telephones on them can be told apart. Fails with 222.
void ResolvePhantomLoops(const DataPaths &paths, LoadedSite &site);
