/*
 * Reads and writes whole files, and replaces a file in one step. FileReplacement makes a new file
 * under a random name in the target's folder; its user writes to path() and closes the file, then
 * commit() brings it to the disk, sets its rights and renames it over the target. As long as
 * m_path is set, the destructor removes the new file. writeWholeFile goes through this whole
 * sequence.
 */
#include "platform/error/error.h"
#include "platform/files/files.h"

#include <QDateTime>
#include <QDir>
#include <QDirIterator>
#include <QFile>
#include <QFileInfo>
#include <QRandomGenerator>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {

/// A link stays a link: the file behind it is replaced.
QString fileBehind(const QString &path)
{
    // Empty for a file that does not exist yet; then the path is used as given.
    const QString real = QFileInfo(path).canonicalFilePath();
    return real.isEmpty() ? path : real;
}

QString newFileName(const QString &token)
{
    // Makes the names as well as the pattern that finds them again, so the two cannot drift apart.
    // The leading dot is why the search asks for hidden files.
    return u".zarvello-%1.new"_s.arg(token);
}

/// A program that is killed leaves its new file behind. A young one may be in use, by another machine, too.
void removeAbandonedFiles(const QDir &folder)
{
    const QDateTime anHourAgo = QDateTime::currentDateTimeUtc().addSecs(-3600);
    for (QDirIterator each(folder.path(), {newFileName(u"*"_s)}, QDir::Files | QDir::Hidden); each.hasNext();)
        if (const QFileInfo file = each.nextFileInfo(); file.lastModified() < anHourAgo)
            QFile::remove(file.filePath());
}

}

FileReplacement::FileReplacement(const QString &target, Rights rights)
    : m_target(fileBehind(target))
{
    const QFileInfo old(m_target);
    // Checked here because a rename may need rights to the folder only, and would replace a
    // write-protected file. A missing target is fine.
    if (old.exists() && !(old.isFile() && old.isWritable()))
        throw Error::ofFile(Error::PermissionDenied, target);

    removeAbandonedFiles(old.dir());
    QFile file(old.dir().filePath(newFileName(QString::number(QRandomGenerator::system()->generate64(), 36))));
    // NewOnly makes the opening fail if the name is already taken.
    constexpr auto Mode = QIODevice::WriteOnly | QIODevice::NewOnly;
    constexpr auto Private = QFileDevice::ReadOwner | QFileDevice::WriteOwner;
    // Beside an existing file the new one is for its owner only until commit() sets the final
    // rights, so its content is not open to more people meanwhile.
    const bool isMade = rights == OwnerOnly || old.exists() ? file.open(Mode, Private) : file.open(Mode);
    if (!isMade)
        throw Error::ofFile(Error::PermissionDenied, target, file.errorString());
    m_path = file.fileName();
    m_permissions = rights == AsBefore && old.exists() ? old.permissions() : file.permissions();
}

FileReplacement::~FileReplacement()
{
    if (!m_path.isEmpty())
        QFile::remove(m_path);
}

void FileReplacement::write(const std::function<void(const QString &path)> &work) const
{
    try {
        work(m_path);
    } catch (Error &failure) {
        // ofFile writes paths with native separators, so both are converted before the search.
        failure.description.replace(QDir::toNativeSeparators(m_path), QDir::toNativeSeparators(m_target));
        throw;
    }
}

void FileReplacement::commit()
{
    QFile file(m_path);
    // Without fsync a power failure after the rename could leave the target without its content.
    // ExistingOnly keeps a vanished new file from being made again, empty, and put in the target's
    // place.
    if (!file.open(QIODevice::ReadWrite | QIODevice::ExistingOnly) || fsync(file.handle()) != 0)
        throw Error::ofFile(Error::PermissionDenied, m_target, qt_error_string());
    file.setPermissions(m_permissions); // not every kind of volume knows rights
    file.close();
    replaceFile(m_target, m_path);
    // Only after the rename: if that throws, the destructor still removes the new file.
    m_path.clear();
}

/// A disk that fills up takes a part first, and says why only when it gets the rest.
void writeAll(QFile &file, QByteArrayView bytes, const QString &name)
{
    qint64 count = 0;
    // Of 100 bytes a write may take 60; the next one gets the other 40, and if it fails, bytes is
    // not empty and the error tells why.
    while (!bytes.isEmpty() && (count = file.write(bytes.data(), bytes.size())) > 0)
        bytes = bytes.sliced(count);
    // Bytes can still wait in the buffer of QFile, so success counts only after a flush.
    if (!bytes.isEmpty() || !(file.flush() || file.flush()))
        throw Error::ofFile(Error::DiskFull, name.isEmpty() ? file.fileName() : name, file.errorString());
}

void writeWholeFile(const QString &path, QByteArrayView content, FileReplacement::Rights rights)
{
    // If a step below throws, file is closed first and then the new file removed, and the target
    // stays untouched.
    FileReplacement replacement(path, rights);
    QFile file(replacement.path());
    if (!file.open(QIODevice::WriteOnly))
        throw Error::ofFile(Error::PermissionDenied, path, file.errorString());
    writeAll(file, content, path);
    file.close();
    replacement.commit();
}

QByteArray readWholeFile(const QString &path)
{
    QFile file(path);
    if (file.open(QIODevice::ReadOnly)) {
        const QByteArray content = file.readAll();
        // An error halfway discards what was read, so a caller never gets a part.
        if (file.error() == QFile::NoError)
            return content;
    }
    throw Error::ofFile(Error::FileNotFound, path, file.errorString());
}
