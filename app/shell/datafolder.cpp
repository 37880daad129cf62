#include "app/shell/datafolder.h"

#include "app/common/showfailure.h"
#include "app/connections/bookmarkfile.h"
#include "platform/database/database.h"
#include "platform/files/files.h"

#include <filesystem>
#include <QDateTime>
#include <QFile>
#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {

/// Tells why a new user can have no folder for data.
void makeFolderOf(const QString &file)
{
    const QString folder = QFileInfo(file).path();
    std::error_code failure;
    std::filesystem::create_directories(QFileInfo(folder).filesystemFilePath(), failure);
    if (failure)
        throw Error::ofFile(Error::PermissionDenied, folder, QString::fromStdString(failure.message()));
}

QFileInfo installedDatabase(const QString &own)
{
    return QFileInfo(installedFile(u"ZVFiles/"_s + QFileInfo(own).fileName()));
}

/// The copy keeps the time of the installed file, so that the next version is known as newer whenever it was installed.
void copyDatabase(const QString &own)
{
    const QFileInfo installed = installedDatabase(own);
    Database::release(own);
    writeWholeFile(own, readWholeFile(installed.filePath()), FileReplacement::OwnerOnly);
    if (QFile copy(own); copy.open(QIODevice::ReadWrite))
        copy.setFileTime(installed.lastModified(), QFile::FileModificationTime);
}

bool isOutdated(const QString &own)
{
    return QFileInfo(own).lastModified() < installedDatabase(own).lastModified();
}

}

DataPaths prepareDataFolder()
{
    const auto own = [](const QString &name) { return workFile(u"ZVFiles/"_s + name); };
    const DataPaths paths{.glbMainDbPath = own(u"ZVMain80.mdb"_s),
        .glbReleaseDbPath = own(u"ZvRelease.mdb"_s),
        .glbEngCodeDbPath = own(u"ZVQBEngCode.mdb"_s),
        .glbScriptsDbPath = own(u"ZVScripts80.mdb"_s),
        .glbBookmarkPath = own(u"ZVBookmark.CFG"_s),
        .glbBookmarkIniPath = installedFile(u"Config/ZVBookmark61Ini.CFG"_s)};

    makeFolderOf(paths.glbMainDbPath);
    const QStringList referenceData = {paths.glbMainDbPath, paths.glbEngCodeDbPath, paths.glbScriptsDbPath};
    for (const QString &database : referenceData)
        if (!QFile::exists(database))
            copyDatabase(database);
    showFailure([&] {
        for (const QString &database : referenceData)
            if (isOutdated(database))
                copyDatabase(database);
    });
    if (!QFile::exists(paths.glbReleaseDbPath)) // never renewed: it holds the releases that the user has added
        showFailure([&] { copyDatabase(paths.glbReleaseDbPath); });

    const QString addressBook = own(BookmarkFileName.toString());
    if (!QFile::exists(addressBook))
        showFailure([&] { resetBookmarkFile(addressBook, paths.glbBookmarkIniPath); });
    return paths;
}
