/*
 * Takes paths apart, manages the temporary files of the work folder and runs other programs. Names
 * and folders are cut at the same place, found by nameStart, so the two parts fit together.
 */
#include "app/common/files.h"

#include "platform/files/files.h"
#include "platform/text/text.h"
#include "platform/windows/windows.h"

#include <algorithm>
#include <QDir>
#include <QProcess>
#include <QTemporaryFile>

using namespace Qt::StringLiterals;

namespace {

/// Paths come from users and settings of any system.
qsizetype nameStart(const QString &path)
{
    // Without a separator both searches give -1, so the name starts at 0 and the folder is empty.
    return std::max(path.lastIndexOf(u'/'), path.lastIndexOf(u'\\')) + 1;
}

}

QString GetFileBaseName(const QString &path, bool keepExtension)
{
    const QString name = path.mid(nameStart(path));
    // Only the last extension goes: "a.b.log" gives "a.b". A name without a dot stays whole.
    return keepExtension ? name : name.left(name.lastIndexOf(u'.'));
}

QString GetParentFolder(const QString &path)
{
    return trimBlanks(path.left(nameStart(path)));
}

QString GetTempFileInDir(const QString &prefix)
{
    QTemporaryFile file(workFile((prefix.isEmpty() ? u"vbn"_s : prefix) + u"XXXXXX.tmp"_s));
    // The file has to outlive this object, which would otherwise delete it on return.
    file.setAutoRemove(false);
    return file.open() ? file.fileName() : QString();
}

void deleteTemporaryFiles(const QString &kept)
{
    for (const QFileInfo &file : QDir(workFile({})).entryInfoList({u"*.tmp"_s}, QDir::Files | QDir::Hidden))
        if (file != QFileInfo(kept))
            QFile::remove(file.filePath());
}

QString ShortenPathForDisplay(const QString &folder, int length)
{
    constexpr int MarkLength = 6; // "C:\..."
    if (folder.size() <= length + MarkLength)
        return folder;
    const QDir found(folder);
    if (!found.exists())
        return {};

    const QString path = QDir::toNativeSeparators(QDir::cleanPath(folder));
    // With length 20, "C:\Data\Archive\Customers\Site12" leaves the tail "stomers\Site12"; cut at
    // its first separator, that gives "C:\...\Site12".
    const QString tail = path.right(length - MarkLength);
    const QString drive = path.left(path.indexOf(QDir::separator()));
    return drive + QDir::separator() + u"..."_s + tail.mid(std::max<qsizetype>(tail.indexOf(QDir::separator()), 0));
}

bool RunAndWait(const QString &program, const QStringList &arguments)
{
    QProcess process;
    process.start(program, arguments);
    // The exit code of the program plays no part in the result.
    return process.waitForStarted() && waitFor([&] { return process.state() == QProcess::NotRunning; });
}
