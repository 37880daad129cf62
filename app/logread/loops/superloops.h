#pragma once

#include "app/common/state/loadedsite.h"

// Superloops of a large Dravona, and the IPE modules that they serve through controllers.

/// Fills the superloops. Fails with 226.
void ReadSuperloops(const QString &logFile, QList<tSuperloop> &superloops);

/// Fills the IPE modules by their numbers. Warns of those that the calculations leave out. Fails with 227.
void ReadXpecControllers(const QString &logFile, LoadedSite &site);

/// Gives each superloop the card code of its loop.
void JoinSuperloopControllers(SiteLoops &loops);

/// Gives each module the code of its controller.
void JoinShelfData(SiteLoops &loops);
