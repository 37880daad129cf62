#pragma once

#include <QSet>
#include <QString>
#include <QStringList>

/// One licence of a package listing, as the switch prints its quantities.
struct tLicenceLimit {
    QString sTotal = QStringLiteral("0");
    QString sUsed = QStringLiteral("0");
    QString sLeft = QStringLiteral("0");
    bool bFound = false;
};

/// The package grid for releases before the service levels.
struct PreFbpState {
    QStringList glbGridPackageNames; // by package number
    QSet<int> packagesInGrid; // numbers of the packages that are there
    int glbPackagesPresent = 0; // sum of these numbers
    QString glbLd22FileName;
    QString glbLd22SystemType;
    tLicenceLimit glbRanLimit;
    tLicenceLimit glbMusLimit;
    tLicenceLimit glbTnsLimit;
    tLicenceLimit glbAgntLimit;
};
