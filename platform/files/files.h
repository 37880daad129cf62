#pragma once

#include "platform/export.h"

#include <functional>
#include <memory>
#include <QByteArrayView>
#include <QFile>
#include <QObject>
#include <QString>

/// A file shipped with the program, read only: "Config/capacity.15".
PLATFORM_EXPORT QString installedFile(const QString &name);

/// A file of the user's own; the folders on the way are made.
PLATFORM_EXPORT QString workFile(const QString &name);

/// Where the user looks for documents; made when missing.
PLATFORM_EXPORT QString documentsFolder();

/// Other places for both kinds of files, for tests.
PLATFORM_EXPORT void setFolders(const QString &installed, const QString &work);

/// A Windows-1252 text file, read forward line by line.
/// A line ends at a carriage return, alone or with a line feed behind it; a lone line feed belongs to its line.
class PLATFORM_EXPORT LineReader {
public:
    /// Throws FileNotFound.
    explicit LineReader(const QString &path);
    ~LineReader();

    /// True as soon as no byte is left.
    bool atEnd() const;

    /// Throws ReadPastEnd.
    QString readLine();

    /// The same line, not converted; good until the next read.
    QByteArrayView readBytes();

    /// Goes to the next line that contains a text, given in capitals, in any letter case.
    /// False: there is none, and no line is left.
    bool skipTo(QByteArrayView capitals);

    /// Byte position of the next unread line, from 1.
    qint64 nextPosition() const;

    /// The line that begins at this position comes next.
    void seek(qint64 position);

    qint64 size() const;

private:
    struct Data;
    std::unique_ptr<Data> d;
};

/// Writes a Windows-1252 text file. Scripts can write to it, too.
class PLATFORM_EXPORT TextWriter : public QObject {
    Q_OBJECT
public:
    enum Mode { New, Append };

    /// Throws PermissionDenied.
    explicit TextWriter(const QString &path, Mode mode = New);
    ~TextWriter() override;

    /// The line gets a carriage return and a line feed.
    Q_INVOKABLE void WriteLine(const QString &text = {});

    /// Throws when anything could not be written.
    void close();

private:
    struct Data;
    std::unique_ptr<Data> d;
};

/// Moves a file over another in one step: the target is the old file or the new one, never a part.
PLATFORM_EXPORT void replaceFile(const QString &target, const QString &with);

/// A new file that takes another's place only when it is whole. It is written beside that one, and gets its rights.
class PLATFORM_EXPORT FileReplacement {
public:
    enum Rights { AsBefore, OwnerOnly };

    /// Makes the new file, empty. Throws PermissionDenied, also for a target that is write-protected.
    explicit FileReplacement(const QString &target, Rights rights = AsBefore);

    /// Removes the new file unless it has taken the target's place.
    ~FileReplacement();
    Q_DISABLE_COPY_MOVE(FileReplacement)

    /// Where to write.
    QString path() const { return m_path; }

    /// Lets some work write there. Its failures name the target, which the user knows.
    void write(const std::function<void(const QString &path)> &work) const;

    /// Puts the file, which must be closed by now, on the disk and in the target's place. Throws PermissionDenied.
    void commit();

private:
    QString m_target;
    QString m_path;
    QFileDevice::Permissions m_permissions;
};

/// Writes to an open file, or throws DiskFull. The failure names the file unless it is given another name.
PLATFORM_EXPORT void writeAll(QFile &file, QByteArrayView bytes, const QString &name = {});

/// Gives a file this content, or throws PermissionDenied or DiskFull and leaves it as it was.
PLATFORM_EXPORT void writeWholeFile(
    const QString &path, QByteArrayView content, FileReplacement::Rights rights = FileReplacement::AsBefore);

/// All bytes of a file. Throws FileNotFound.
PLATFORM_EXPORT QByteArray readWholeFile(const QString &path);
