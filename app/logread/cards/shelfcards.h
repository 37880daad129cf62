#pragma once

#include "app/common/logfile.h"
#include "app/common/state/datapaths.h"
#include "app/common/state/loadedsite.h"
#include "app/common/state/partcodes.h"

#include <optional>
#include <QHash>
#include <utility>

/// An IPE module and one of its slots.
using ModuleSlot = std::pair<int, int>;

/// Where "004 0 07" is. No value for the cards of other loops.
std::optional<ModuleSlot> findModuleSlot(const QString &cardTn, const QList<tSuperloop> &superloops);

/// The modules that the print names, and by their slots the card texts that each lists. Empty for a card that does not
/// tell its code.
QHash<int, QHash<int, QString>> readModuleCards(LogFile &log);

/// Identifies the cards in the IPE modules of a large Dravona. Asks about empty slots that may hold a Vocalane server,
/// and reports wide cards without the room they need. Fails with 233.
void ReadShelfCards(const QString &logFile, const DataPaths &paths, const PartCodes &codes, LoadedSite &site);
