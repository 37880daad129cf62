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

    static void members(auto &self, auto &&visit)
    {
        visit("sTotal", self.sTotal);
        visit("sUsed", self.sUsed);
        visit("sLeft", self.sLeft);
        visit("bFound", self.bFound);
    }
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

    static void members(auto &self, auto &&visit)
    {
        visit("glbGridPackageNames", self.glbGridPackageNames);
        visit("packagesInGrid", self.packagesInGrid);
        visit("glbPackagesPresent", self.glbPackagesPresent);
        visit("glbLd22FileName", self.glbLd22FileName);
        visit("glbLd22SystemType", self.glbLd22SystemType);
        visit("glbRanLimit", self.glbRanLimit);
        visit("glbMusLimit", self.glbMusLimit);
        visit("glbTnsLimit", self.glbTnsLimit);
        visit("glbAgntLimit", self.glbAgntLimit);
    }
};
