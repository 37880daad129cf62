#pragma once

#include "app/common/state/datapaths.h"
#include "app/common/state/loadedsite.h"
#include "app/common/state/loadstate.h"
#include "app/common/state/partcodes.h"
#include "app/common/state/usersettings.h"

// Small decisions that readers, windows and writers take in the same way.

/// Whether the LOG file shows the hardware. Without it there is no picture of the cabinets.
bool HasEquipmentSections(const LoadedSite &site);

/// Systems without a picture of their cabinets. A generic of four digits counts without its suffix. Fails when the
/// generic is no number.
bool IsType21OnGeneric10_15_20(const QString &systemType, const QString &generic, const PartCodes &codes);

/// Regions, and some releases there, that handle licences in their own way.
bool IsRegionException(const SiteIdentity &site, const LoadState &load);

/// In "NA" and "CALA" a site goes by its serial number, elsewhere by its site ID.
bool isKnownBySerialNo(const LoadState &load);

/// Which of its two kinds DSN software is.
bool isNorthAmericanDsn(const LoadState &load, const UserSettings &settings, const SiteIdentity &site);

/// Whether the order also names the service level in the terms of release 25.40: for sites outside America that move
/// to a QN 6000 release.
bool needsLevelOf2540(const SiteIdentity &site, const LoadState &load);

/// Whether the user allocates spare TNs to those who are only wired for; else unequipped IPE slots.
bool allocatesTns(const SiteIdentity &site, const LoadState &load, const PartCodes &codes);

/// Whether an empty slot of a small system may hold a Vocalane server, which the switch does not list.
bool CheckElanAml(const QString &release, const QList<tCabinetSlot> &cabinetSlots, const QList<tIoDevice> &devices,
    bool vocalaneFound, int slot);

/// The same for the shelves of a large system.
bool HasElanForRelease24(const QString &release, const QList<tIoDevice> &devices, bool vocalaneFound);

/// The part code in a card text, cut free of the word in front of it: "XDLC QBDL16AA" gives "QBDL16AA" for "XDLC".
/// The whole text when it does not begin with the word or has no complete code. An empty word stands for any.
QString ExtractPartCode(const QString &text, const QString &word, const PartCodes &codes);

/// What the software of the site is installed from, for the reports.
QString GetInstallMediaKind(const SiteIdentity &site, const DataPaths &paths, const PartCodes &codes);

/// The system type under which the scripts database has the site's default quantities and limits of licences.
QString licenceSystemType(const SiteIdentity &site);
