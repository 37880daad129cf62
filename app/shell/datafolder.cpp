#include "app/shell/datafolder.h"

#include "app/common/showfailure.h"
#include "app/connections/bookmarkfile.h"
#include "platform/database/database.h"
#include "platform/files/files.h"

#include <filesystem>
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

QString installedDatabase(const QString &own)
{
    return installedFile(u"ZVFiles/"_s + QFileInfo(own).fileName());
}

void copyDatabase(const QString &own)
{
    Database::release(own);
    QFile::remove(own + u"-journal"_s); // what a crash has left behind would be played back into the copy
    writeWholeFile(own, readWholeFile(installedDatabase(own)), FileReplacement::OwnerOnly);
}

/// Another copy of the program may have left its own here, of any date.
bool isInstalledOne(const QString &own)
{
    return QFile::exists(own) && readWholeFile(own) == readWholeFile(installedDatabase(own));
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
        if (!isInstalledOne(database))
            copyDatabase(database);
    if (!QFile::exists(paths.glbReleaseDbPath)) // never renewed: it holds the releases that the user has added
        showFailure([&] { copyDatabase(paths.glbReleaseDbPath); });

    const QString addressBook = own(BookmarkFileName.toString());
    if (!QFile::exists(addressBook))
        showFailure([&] { resetBookmarkFile(addressBook, paths.glbBookmarkIniPath); });
    return paths;
}
