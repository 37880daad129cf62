#pragma once

#include "platform/export.h"

#include <memory>
#include <QByteArrayView>
#include <QObject>
#include <QString>

/// A file shipped with the program, read only: "Config/capacity.15".
PLATFORM_EXPORT QString installedFile(const QString &name);

/// A file of the user's own; the folders on the way are made.
PLATFORM_EXPORT QString workFile(const QString &name);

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

/// Writes a Windows-1252 text file. Scripts know it as "fromPrjTs".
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
