#pragma once

#include "app/common/state/loadedsite.h"

// The configuration print lists the I/O devices of a switch: terminals, application links, D-channels.

/// Fills the devices of the site. Fails with 224.
void ReadIoDevices(const QString &logFile, LoadedSite &site);

/// The same from the capture of a connected switch. Fails with 224.
void ReadIoDevicesForScript(const QString &captureFile, QList<tIoDevice> &devices, QStringList &warnings);

/// Counts the MAX and the LINK/CCR applications among them.
void CountIoDevices(int majorRelease, SiteCards &cards);
