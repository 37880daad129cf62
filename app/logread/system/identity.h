#pragma once

#include "app/common/state/loadedsite.h"
#include "app/common/state/partcodes.h"

// Who the switch is, and when it was read. What cannot be read is "N/A" and stops no load.

/// Needs the system size. Fails with 213.
void ReadSiteId(const QString &logFile, SiteIdentity &site, QStringList &warnings);

/// Fails with 528.
void ReadSecurityId(const QString &logFile, SiteIdentity &site);

/// Auxiliary ID of a small system. Large systems have none, and most small ones repeat the site ID. Fails with 238.
void ReadAuxId(const QString &logFile, SiteIdentity &site, QStringList &warnings);

/// Sets the serial number: the auxiliary ID of small systems from release 22 on, else the site ID, with at least six
/// characters.
void PadCodeForRelease(SiteIdentity &site);

/// The site ID from a file without section markers. An unusable one stays in its place, and the reader fails with 261.
void GetSiteIdFromFile(const QString &file, SiteIdentity &site);

/// When the data was extracted: the switch's own time, else the stamp of the capture, else now. Fails with 206.
void ReadSystemDate(const QString &logFile, SiteIdentity &site, QStringList &warnings);

/// Both IDs and the date of manufacture of a large Dravona's dongle. Fails with 313.
void ReadDongleDetails(const QString &logFile, const PartCodes &codes, LoadedSite &site);
