#pragma once

#include "platform/error/error.h"
#include "platform/files/files.h"

#include <optional>
#include <QHash>
#include <QStringList>

/// What every marker line begins with. A section runs to the next line that contains it.
inline constexpr QStringView SectionMark = u"***LOGEXTRACT##";

/// The line in front of a section: "***LOGEXTRACT##TID***" for "TID".
QString sectionMarker(QStringView section);

/// A LOG file while a reader is at work on it. Readers get theirs from readLog().
///
/// Searches test the upper-cased line, so search texts are given in capitals. All of them leave the file behind the
/// line that matched: the next line read is the first of the section, or the answer to the command.
class LogFile {
public:
    /// The number is for fail().
    explicit LogFile(const QString &path, int errorNumber = 0);

    // Sections. They are found wherever the file stands.

    /// Goes to the first line of a section.
    /// Without it the reader ends with "***LOGEXTRACT##TID*** not found - unable to " + purpose.
    void seekSection(QStringView section, QStringView purpose);

    /// The same for readers that go on without the section, or that fail() with a text of their own.
    bool findSection(QStringView section);

    /// The next line of the section as it stands, none at its end. The marker line that ends the section is not used
    /// up: asked again there is still none, so loops may be nested. line() then gives the marker, and next() goes on
    /// with it.
    std::optional<QString> nextInSection();

    // Lines, whatever section they belong to

    /// The next line, none at the end of the file.
    std::optional<QString> next();

    /// The next line; a failure at the end of the file.
    QString readLine();

    /// The line read or matched last, in its own letter case. Empty when a search found nothing.
    QString line() const;

    /// The line read last comes once more: for loops that end at a line which the loop around them needs.
    void putBack();

    bool atEnd() const;

    /// Byte position behind the line read last, from 1.
    qint64 position() const;

    /// Goes to the line that begins at such a position.
    void seek(qint64 position);

    /// Back to the first line.
    void rewind();

    // Searches from here on

    /// The first line that contains a word, none if there is none up to the end of the file. Also the last line counts.
    std::optional<QString> find(QStringView word, Qt::CaseSensitivity letterCase = Qt::CaseInsensitive);

    /// Finds each marker in turn, every one on a line of its own. "A|B" is a line with A and, further right, B.
    /// False when one is missing, and also when the last one stands on the last line of the file.
    bool SeekLogMarkers(const QStringList &markers);

    /// The same, and gives the line of the last marker in its own letter case: the header of a table.
    std::optional<QString> SeekLogMarkersKeepLine(const QStringList &markers);

    /// As SeekLogMarkers, for markers that end their line: "LD|2" is found in ">LD 2", not in "LD 22". In "A|B" only
    /// blanks and colons may stand between and behind the two.
    bool SeekLogMarkersExact(const QStringList &markers);

    /// Gives up behind the first line that contains the stop text, even if a marker stands there, too.
    /// Here A and B of "A|B" stand in any order, and markers may be written in any letter case.
    bool SeekLogMarkersUntil(const QString &stopText, const QStringList &markers);

    /// Ends the reader with this text under the reader's number.
    [[noreturn]] void fail(QStringView text) const;

private:
    bool advance();
    bool advanceTo(const QByteArray &capitals);
    template <class Test> bool findEach(const QStringList &markers, Test test);

    LineReader m_reader;
    int m_errorNumber;
    std::optional<QHash<QByteArray, qint64>> m_sections;
    QByteArrayView m_line;
    bool m_again = false;
};

/// Notes where each section of a marked file begins, so that readers jump there. To be called once after the marking.
/// A file that has changed since is searched from its start, as are all others.
void noteSections(const QString &path);

/// The frame of all readers: opens the file, hands it to the reader, closes it, and raises every failure under the
/// reader's number. Gives back what the reader gives back.
///
///     readLog(logFile, 238, [&](LogFile &log) {
///         log.seekSection(u"TID", u"determine Aux ID");
///         while (const auto line = log.nextInSection())
///             ...
///     });
template <class Read> auto readLog(const QString &path, int errorNumber, Read read)
{
    return underNumber(errorNumber, [&] {
        LogFile log(path, errorNumber);
        return read(log);
    });
}
