#include "app/shell/datafolder.h"

#include "app/connections/bookmarkfile.h"
#include "app/refdata/showfailure.h"
#include "platform/database/database.h"
#include "platform/files/files.h"

#include <QDateTime>
#include <QFile>
#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {

/// The copy keeps the time of the installed file, so that the next version is known as newer whenever it was installed.
void copyDatabase(const QString &installed, const QString &own)
{
    Database::release(own);
    writeWholeFile(own, readWholeFile(installed), FileReplacement::OwnerOnly);
    if (QFile copy(own); copy.open(QIODevice::ReadWrite))
        copy.setFileTime(QFileInfo(installed).lastModified(), QFile::FileModificationTime);
}

enum Renewal { WhenNewer, Never };

QString ownDatabase(const QString &name, Renewal renewal)
{
    const QString file = u"ZVFiles/"_s + name;
    const QString own = workFile(file);
    const QFileInfo installed(installedFile(file));
    const QFileInfo present(own);
    const bool isGood = present.exists() && (renewal == Never || present.lastModified() >= installed.lastModified());
    if (!isGood)
        showFailure([&] { copyDatabase(installed.filePath(), own); });
    return own;
}

}

DataPaths prepareDataFolder()
{
    const QString emptyAddressBook = installedFile(u"Config/ZVBookmark61Ini.CFG"_s);
    const QString addressBook = workFile(u"ZVFiles/"_s + BookmarkFileName.toString());
    if (!QFile::exists(addressBook))
        showFailure([&] { resetBookmarkFile(addressBook, emptyAddressBook); });

    return {.glbMainDbPath = ownDatabase(u"ZVMain80.mdb"_s, WhenNewer),
        .glbReleaseDbPath = ownDatabase(u"ZvRelease.mdb"_s, Never), // holds the releases that the user has added
        .glbEngCodeDbPath = ownDatabase(u"ZVQBEngCode.mdb"_s, WhenNewer),
        .glbScriptsDbPath = ownDatabase(u"ZVScripts80.mdb"_s, WhenNewer),
        .glbBookmarkPath = workFile(u"ZVFiles/ZVBookmark.CFG"_s),
        .glbBookmarkIniPath = emptyAddressBook};
}
