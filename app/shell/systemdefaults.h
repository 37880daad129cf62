#pragma once

#include "app/shell/program.h"

#include <QSet>

// The user's settings in the settings store.

/// The system defaults that only their dialog works with. Who else needs them reads the store.
struct SystemDefaults {
    QSet<int> missingFolders; // by DefaultPath::Position: replaced, but stored only when the user chooses another
    QString mStoredSite;
    tSerialSettings mPreferredSerial; // without the port
    bool passiveFtp = false;
    bool maximizedUpgScreen = false; // the repackaging window opens maximized
    bool sltCntTableInReport = false;
};

/// Reads all system defaults and puts them into force. Folders that are gone are replaced, which the user is told once.
/// Fails with 276 when there is no site to choose from.
SystemDefaults loadSystemDefaults(Program &program);

/// Shows what could not be stored; everything else is.
void storeSystemDefaults(const UserSettings &settings, const SystemDefaults &defaults);

/// Makes this the user's site and that of the next load, with its region.
void putSiteIntoForce(Program &program, const QString &site);

/// All site locations, in alphabetical order. Fails with 276 when there are none.
QStringList Get_SiteList(const DataPaths &paths);

/// Stands in the e-mail address until the user has given one.
bool hasEmailAddress(const clsUser &user);

// The store keeps the site location scrambled.
QString ScrambleSiteValue(const QString &site);
QString UnscrambleSiteValue(const QString &value);
