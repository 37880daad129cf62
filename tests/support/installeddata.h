#pragma once

#include "app/common/state/datapaths.h"
#include "platform/files/files.h"

#include <QCoreApplication>
#include <QTemporaryDir>

/// The reference databases as the build makes them, and a work folder of its own. The test depends on the target
/// referencedata.
class InstalledData {
public:
    InstalledData()
    {
        setFolders(QCoreApplication::applicationDirPath() + QStringLiteral("/../bin"), m_workFolder.path());
        paths.glbMainDbPath = installedFile(QStringLiteral("ZVFiles/ZVMain80.mdb"));
        paths.glbReleaseDbPath = installedFile(QStringLiteral("ZVFiles/ZvRelease.mdb"));
        paths.glbEngCodeDbPath = installedFile(QStringLiteral("ZVFiles/ZVQBEngCode.mdb"));
        paths.glbScriptsDbPath = installedFile(QStringLiteral("ZVFiles/ZVScripts80.mdb"));
    }

    DataPaths paths;

private:
    QTemporaryDir m_workFolder;
};
