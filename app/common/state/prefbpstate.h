#pragma once

#include <QString>
#include <QStringList>

/// The package grid for releases before the service levels.
struct PreFbpState {
    QStringList glbGridPackageNames;
    int glbPackagesPresent = 0; // sum of the places of the packages that are there
    bool glbLd22Changed = false; // the list was edited
    QString glbLd22FileName;
    QString glbLd22SystemType;

    static void members(auto &self, auto &&visit)
    {
        visit("glbGridPackageNames", self.glbGridPackageNames);
        visit("glbPackagesPresent", self.glbPackagesPresent);
        visit("glbLd22Changed", self.glbLd22Changed);
        visit("glbLd22FileName", self.glbLd22FileName);
        visit("glbLd22SystemType", self.glbLd22SystemType);
    }
};
