#pragma once

#include <QStringList>

// Work on the copy of the loaded file that the program cleans, marks and reads.

/// What was loaded.
namespace LogKind {
enum Kind { PackageList = 0, ShortListing = 1, FullExtraction = 2 };
}

/// A file of more than 5,500 bytes is a full extraction, a shorter one whose first line holds "BASIC" a package list.
/// Fails with error 20 when the file is empty.
LogKind::Kind ClassifyLoadedFile(const QString &path);

/// Whether one of several markers stands behind the first marker and before the next line with the stop text.
/// "A|B" is a line with both, in any order.
bool FindMarkersInFile(
    const QString &path, const QString &firstMarker, const QString &stopText, const QStringList &alternatives);

/// Inserts a line in front of the line that a search has just found; position: where the file stood behind that line.
/// False when that didn't work, and also for position 0; the file is then as it was.
bool InsertLineInFile(const QString &path, qint64 position, const QString &text);

/// Whether cleaning keeps a byte: backspace, tab, line ends, and 32 to 127.
bool IsPrintableChar(char byte);
