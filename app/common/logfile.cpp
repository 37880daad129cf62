/*
 * Reads a LOG file line by line and finds its sections and markers. noteSections goes through a
 * marked file once and leaves the places of its sections in one shared note; a LogFile opened
 * later copies them if they still fit, and findSection then jumps instead of searching from the
 * top. All reading goes through advance, which first gives out a line that was put back. A section
 * reader can therefore stop at the next mark without losing it.
 */
#include "app/common/logfile.h"

#include "app/common/marker.h"
#include "platform/text/text.h"

#include <QDateTime>
#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {

const QByteArray sectionMark = SectionMark.toLatin1();

/// Where the sections of the marked file begin, as long as it is the one that was marked.
struct SectionNotes {
    QString path;
    qint64 size = 0;
    QDateTime changed;
    QHash<QByteArray, qint64> sections;
};

/// A load works on one file.
SectionNotes &notes()
{
    static SectionNotes last;
    return last;
}

std::optional<QHash<QByteArray, qint64>> notedSections(const QString &path)
{
    const SectionNotes &noted = notes();
    if (path != noted.path)
        return {};
    // A file that was rewritten after noteSections usually differs in size or time. Its old
    // positions would lead to wrong lines, so none are given and findSection searches.
    const QFileInfo file(path);
    return file.size() == noted.size && file.lastModified() == noted.changed ? std::optional(noted.sections)
                                                                             : std::nullopt;
}

}

QString sectionMarker(QStringView section)
{
    return u"%1%2***"_s.arg(SectionMark, section);
}

void noteSections(const QString &path)
{
    // Size and time are taken before the reading, so a change made meanwhile does not pass for the
    // noted state.
    const QFileInfo file(path);
    SectionNotes found{path, file.size(), file.lastModified(), {}};
    LineReader reader(path);
    while (reader.skipTo(sectionMark)) {
        // Taken before the line is read, so it is the start of the marker line.
        const auto position = reader.nextPosition();
        const auto line = reader.readBytes();
        const auto marker = line.sliced(indexOfCapitals(line, sectionMark)).toByteArray().toUpper().trimmed();
        // The first of several equal markers counts, as in a search from the top. A marker on the
        // last line is left out, because findEach reports no success there either.
        if (!found.sections.contains(marker) && !reader.atEnd())
            found.sections.insert(marker, position);
    }
    notes() = found;
}

LogFile::LogFile(const QString &path, int errorNumber)
    : m_reader(path)
    , m_errorNumber(errorNumber)
    , m_sections(notedSections(path))
{
}

void LogFile::seekSection(QStringView section, QStringView purpose)
{
    if (!findSection(section))
        fail(sectionMarker(section) + u" not found - unable to "_s + purpose.toString());
}

bool LogFile::findSection(QStringView section)
{
    const QString marker = sectionMarker(section);
    if (!m_sections) {
        rewind();
        return SeekLogMarkers({marker});
    }
    // The noted keys are in capitals and compared exactly, so the section has to be given in
    // capitals.
    const auto position = m_sections->constFind(marker.toLatin1());
    if (position == m_sections->constEnd())
        return false;
    seek(*position);
    // Reads the marker line itself; the next read then gives the first line of the section, just
    // as after a search.
    return advance();
}

bool LogFile::advance()
{
    if (m_again) {
        m_again = false;
        return true;
    }
    if (m_reader.atEnd())
        return false;
    m_line = m_reader.readBytes();
    return true;
}

bool LogFile::advanceTo(const QByteArray &capitals)
{
    // The reader is already past a line that was put back, so that line has to be tested here
    // first.
    if (m_again && indexOfCapitals(m_line, capitals) >= 0)
        return advance();
    m_again = false;
    m_line = {};
    return m_reader.skipTo(capitals) && advance();
}

std::optional<QString> LogFile::nextInSection()
{
    if (!advance())
        return {};
    if (indexOfCapitals(m_line, sectionMark) < 0)
        return line();
    // The mark stays unread for whoever comes next; calling this again gives nothing again.
    putBack();
    return {};
}

std::optional<QString> LogFile::next()
{
    return advance() ? std::optional(line()) : std::nullopt;
}

QString LogFile::readLine()
{
    if (!advance())
        throw Error(Error::ReadPastEnd);
    return line();
}

QString LogFile::line() const
{
    return fromAnsi(m_line);
}

void LogFile::putBack()
{
    m_again = true;
}

bool LogFile::atEnd() const
{
    return !m_again && m_reader.atEnd();
}

qint64 LogFile::position() const
{
    // Lies behind the current line even when that line was put back, which is the position
    // InsertLineInFile expects.
    return m_reader.nextPosition();
}

void LogFile::seek(qint64 position)
{
    m_reader.seek(position);
    m_line = {};
    // A line put back before the jump would otherwise be read at the new place.
    m_again = false;
}

void LogFile::rewind()
{
    seek(1);
}

std::optional<QString> LogFile::find(QStringView word, Qt::CaseSensitivity letterCase)
{
    const auto text = toAnsi(word.toString());
    // advanceTo ignores the letter case, so an exact search has to test each line it stops at once
    // more.
    while (advanceTo(text.toUpper()))
        if (letterCase == Qt::CaseInsensitive || m_line.contains(text))
            return line();
    return {};
}

template <class Test> bool LogFile::findEach(const QStringList &markers, Test test)
{
    // Each marker has to stand on a later line than the one before: for "A", "B" a line with both
    // counts for "A" only.
    for (const auto &text : markers) {
        const Marker marker(text);
        do {
            if (!advanceTo(marker.first))
                return false;
        } while (!test(marker));
    }
    // A match on the last line gives false, since nothing follows it to be read.
    return !atEnd();
}

bool LogFile::SeekLogMarkers(const QStringList &markers)
{
    return findEach(markers, [this](const Marker &marker) { return marker.start(m_line) >= 0; });
}

std::optional<QString> LogFile::SeekLogMarkersKeepLine(const QStringList &markers)
{
    return SeekLogMarkers(markers) ? std::optional(line()) : std::nullopt;
}

bool LogFile::SeekLogMarkersExact(const QStringList &markers)
{
    return findEach(markers, [this](const Marker &marker) { return marker.endsLine(m_line); });
}

bool LogFile::SeekLogMarkersUntil(const QString &stopText, const QStringList &markers)
{
    const auto stop = toAnsi(stopText.toUpper());
    for (const auto &text : markers) {
        const Marker marker(text.toUpper());
        do {
            // The stop text is tested first, so a line that holds both it and the marker ends the
            // search without success.
            if (!advance() || indexOfCapitals(m_line, stop) >= 0)
                return false;
        } while (!marker.inAnyOrder(m_line));
    }
    return !atEnd();
}

void LogFile::fail(QStringView text) const
{
    throw Error::own(m_errorNumber, text.toString());
}
