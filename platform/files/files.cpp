/*
 * Finds the places of the program's files, reads and writes Windows-1252 text, and renames one
 * file over another. LineReader holds a window of the file in a buffer: its methods work on the
 * offsets start, next and end, and fill() moves the window on when a line or a search needs more.
 * TextWriter only notes a failed write, so its user has to call close() to hear of it.
 */
#include "platform/files/files.h"

#include "platform/error/error.h"
#include "platform/text/text.h"

#include <algorithm>
#include <filesystem>
#include <QCoreApplication>
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QStandardPaths>
#include <vector>

namespace {

/// Where setFolders sends both kinds of files; empty: their usual places.
struct Folders {
    QString installed;
    QString work;
};

Folders &folders()
{
    // Made at the first call, so it can be used even while other static objects are being set up.
    static Folders given;
    return given;
}

}

QString installedFile(const QString &name)
{
    const QString &given = folders().installed;
    return QDir(given.isEmpty() ? QCoreApplication::applicationDirPath() : given).filePath(name);
}

QString workFile(const QString &name)
{
    const QString &given = folders().work;
    const QDir folder(given.isEmpty() ? QStandardPaths::writableLocation(QStandardPaths::AppDataLocation) : given);
    const QString path = folder.filePath(name);
    // Covers folders within the name, too: for "a/b.txt" the folder a is made.
    QDir().mkpath(QFileInfo(path).path());
    return path;
}

QString documentsFolder()
{
    const QString folder = QDir::cleanPath(QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation));
    QDir().mkpath(folder);
    return folder;
}

void setFolders(const QString &installed, const QString &work)
{
    folders() = {installed, work};
}

struct LineReader::Data {
    explicit Data(const QString &path)
        : file(path)
    {
    }

    QFile file;
    // Taken once at opening; bytes that are appended later are not read.
    qint64 size = 0;
    std::vector<char> buffer = std::vector<char>(256 * 1024);
    // Throughout, next <= end <= buffer size, and the file's own read position is start + end.
    // Whoever changes one of them has to keep this.
    qint64 start = 0; // where in the file the buffer begins
    qsizetype next = 0; // the unread bytes of the buffer
    qsizetype end = 0;

    QByteArrayView unread() const { return {buffer.data() + next, end - next}; }
    bool hasMore() const { return start + end < size; }

    /// Reads on behind the unread bytes, which move to the front. A line that fills the buffer makes it longer.
    void fill()
    {
        // With next 200 and end 1000, 800 bytes move to the front and start grows by 200; start +
        // end stays the same, so reading goes on at the right place.
        std::copy(buffer.begin() + next, buffer.begin() + end, buffer.begin());
        start += next;
        end -= next;
        next = 0;
        // Still full after the move means that nothing had been read: 262144 bytes become 524288.
        // Views taken before are no longer valid.
        if (end == std::ssize(buffer))
            buffer.resize(2 * buffer.size());

        // Callers check hasMore() first, so there is room for at least one byte, and a count of 0
        // below does mean a failure.
        const qint64 room = std::min<qint64>(std::ssize(buffer) - end, size - start - end);
        const qint64 count = file.read(buffer.data() + end, room);
        if (count <= 0) // somebody has cut the file meanwhile, or the disk fails
            throw Error(Error::ReadPastEnd);
        end += count;
    }
};

LineReader::LineReader(const QString &path)
    : d(std::make_unique<Data>(path))
{
    // Unbuffered, as Data has a buffer of its own.
    if (!d->file.open(QIODevice::ReadOnly | QIODevice::Unbuffered))
        throw Error::ofFile(Error::FileNotFound, path, d->file.errorString());
    d->size = d->file.size();
}

LineReader::~LineReader() = default;

bool LineReader::atEnd() const
{
    // Positions count from 1: a file of 10 bytes is at its end at 11, an empty one at 1.
    return nextPosition() > d->size;
}

QString LineReader::readLine()
{
    return fromAnsi(readBytes());
}

QByteArrayView LineReader::readBytes()
{
    if (atEnd())
        throw Error(Error::ReadPastEnd);

    qsizetype length = d->unread().indexOf('\r');
    while (length < 0 && d->hasMore()) {
        // What has been searched is not searched again. The number stays right after fill(), as it
        // counts from the first unread byte.
        const qsizetype searched = d->unread().size();
        d->fill();
        length = d->unread().indexOf('\r', searched);
    }
    // The last line has no line end, and all that is left belongs to it.
    if (length < 0) {
        const QByteArrayView last = d->unread();
        d->next = d->end;
        return last;
    }

    // The line feed may lie beyond the buffer.
    if (length + 1 == d->unread().size() && d->hasMore())
        d->fill();
    // Taken anew, since fill() may have moved the bytes; length still fits.
    const QByteArrayView rest = d->unread();
    const bool lineFeed = length + 1 < rest.size() && rest[length + 1] == '\n';
    // For "ab\r\ncd" length is 2 and next moves by 4, for "ab\rcd" by 3.
    d->next += length + (lineFeed ? 2 : 1);
    return rest.first(length);
}

bool LineReader::skipTo(QByteArrayView capitals)
{
    while (true) {
        const QByteArrayView rest = d->unread();
        const qsizetype found = indexOfCapitals(rest, capitals);
        if (found >= 0) {
            // The line begins behind the last carriage return before the hit: in "ab\r\nXYZ" the
            // hit is at 4, lineEnd is 2, and next moves by 4. Without one lineEnd is -1, next
            // stays, and the current unread line is the one.
            const qsizetype lineEnd = rest.first(found).lastIndexOf('\r');
            d->next += lineEnd + (lineEnd >= 0 && rest[lineEnd + 1] == '\n' ? 2 : 1);
            return true;
        }
        if (!d->hasMore()) {
            d->next = d->end;
            return false;
        }
        // The last line may go on beyond the buffer. Its line end stays, too: a line feed may follow.
        d->next += std::max<qsizetype>(rest.lastIndexOf('\r'), 0);
        // The kept part is searched again with the new bytes, so a text cut in two by the buffer's
        // end is found as well.
        d->fill();
    }
}

qint64 LineReader::nextPosition() const
{
    return d->start + d->next + 1;
}

void LineReader::seek(qint64 position)
{
    const qint64 offset = position - 1;
    // With start 1000 and end 500, positions 1001 to 1501 only move next, without touching the
    // file.
    if (offset >= d->start && offset <= d->start + d->end) {
        d->next = offset - d->start;
        return;
    }
    if (offset < 0 || !d->file.seek(offset))
        throw Error(Error::InvalidArgument);
    d->start = offset;
    // An empty window; the next read fills it from the new offset.
    d->next = d->end = 0;
}

qint64 LineReader::size() const
{
    return d->size;
}

struct TextWriter::Data {
    QFile file;
    bool failed = false;
};

TextWriter::TextWriter(const QString &path, Mode mode)
    : d(std::make_unique<Data>())
{
    d->file.setFileName(path);
    // WriteOnly empties a file that exists, Append keeps its content.
    if (!d->file.open(mode == New ? QIODevice::WriteOnly : QIODevice::Append))
        throw Error::ofFile(Error::PermissionDenied, path, d->file.errorString());
}

TextWriter::~TextWriter() = default;

void TextWriter::WriteLine(const QString &text)
{
    const QByteArray line = toAnsi(text) + "\r\n";
    // A short count is a failure as well. It is remembered, not thrown, until close().
    if (d->file.write(line) != line.size())
        d->failed = true;
}

void TextWriter::close()
{
    // Without bytes this only flushes, and throws if that fails.
    writeAll(d->file, {});
    d->file.close();
    // Catches an earlier WriteLine that failed even when the last flush went well.
    if (d->failed || d->file.error() != QFile::NoError)
        throw Error::ofFile(Error::DiskFull, d->file.fileName(), d->file.errorString());
}

void replaceFile(const QString &target, const QString &with)
{
    std::error_code failure;
    // Given an error code, rename reports a failure there, and it can be raised as an Error. Both
    // paths have to be on one volume.
    std::filesystem::rename(QFileInfo(with).filesystemFilePath(), QFileInfo(target).filesystemFilePath(), failure);
    if (failure == std::errc::no_such_file_or_directory)
        throw Error::ofFile(Error::FileNotFound, with);
    if (failure)
        throw Error::ofFile(Error::PermissionDenied, target, QString::fromStdString(failure.message()));
}
