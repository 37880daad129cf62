/*
 * Decides what kind of file was loaded, looks for markers in it and inserts lines into it. Each
 * function opens the file by its path and keeps nothing between calls, so a position from an
 * earlier search is valid only while the file is unchanged.
 */
#include "app/common/logcopy.h"

#include "app/common/logfile.h"
#include "platform/error/error.h"
#include "platform/files/files.h"
#include "platform/text/text.h"

#include <algorithm>
#include <QSaveFile>

using namespace Qt::StringLiterals;

LogKind::Kind ClassifyLoadedFile(const QString &path)
{
    constexpr qint64 LongestListing = 5500;

    LineReader file(path);
    if (file.size() == 0)
        throw Error::own(20, u"File loaded is empty"_s);
    if (file.size() > LongestListing)
        return LogKind::FullExtraction;

    QString line;
    // Blank lines at the top are passed over; the first line with text decides.
    do {
        line = file.readLine();
    } while (trimBlanks(line).isEmpty());
    return line.contains(u"BASIC") ? LogKind::PackageList : LogKind::ShortListing;
}

bool FindMarkersInFile(
    const QString &path, const QString &firstMarker, const QString &stopText, const QStringList &alternatives)
{
    return std::any_of(alternatives.begin(), alternatives.end(), [&](const QString &alternative) {
        // A new LogFile for each alternative, so that each search starts at the top again.
        LogFile log(path);
        return log.SeekLogMarkers({firstMarker}) && log.SeekLogMarkersUntil(stopText, {alternative});
    });
}

bool InsertLineInFile(const QString &path, qint64 position, const QString &text)
{
    try {
        LineReader file(path);
        if (file.atEnd())
            return true;
        // Writes to a temporary file that replaces the original only on commit, so an early return
        // leaves the original as it was.
        QSaveFile changed(path);
        if (position == 0 || !changed.open(QIODevice::WriteOnly))
            return false;

        bool inserted = false;
        while (!file.atEnd()) {
            const auto line = file.readBytes();
            // The first line whose end reaches the position is the one that was found. The last
            // line serves for a position beyond the end.
            if (!inserted && (file.nextPosition() >= position || file.atEnd())) {
                changed.write(toAnsi(text) + "\r\n");
                inserted = true;
            }
            changed.write(line.data(), line.size());
            changed.write("\r\n");
        }
        return changed.flush() && changed.commit(); // commit alone overlooks a disk that is full
    } catch (const Error &) {
        return false;
    }
}

bool IsPrintableChar(char byte)
{
    const auto code = static_cast<unsigned char>(byte);
    return (code >= 32 && code <= 127) || (code >= 8 && code <= 10) || code == 13;
}
