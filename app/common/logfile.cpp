#include "app/common/logfile.h"
#include "platform/text/text.h"

#include <algorithm>
#include <array>
#include <QDateTime>
#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {

const QByteArray sectionMark = SectionMark.toLatin1();

/// Search texts are plain ASCII, so folding a to z is all that upper-casing a line has to do.
constexpr std::array<char, 256> upperCase = [] {
    std::array<char, 256> table{};
    for (int code = 0; code < 256; ++code)
        table[code] = static_cast<char>(code >= 'a' && code <= 'z' ? code - 'a' + 'A' : code);
    return table;
}();

char upper(char character)
{
    return upperCase[static_cast<unsigned char>(character)];
}

/// Where a text in capitals begins in the upper-cased line; -1: nowhere.
qsizetype indexIn(QByteArrayView line, QByteArrayView text)
{
    const auto found = std::search(line.begin(), line.end(), text.begin(), text.end(),
        [](char inLine, char wanted) { return upper(inLine) == wanted; });
    return found == line.end() && !text.isEmpty() ? -1 : found - line.begin();
}

/// One item of a search: a plain text, or "A|B".
struct Marker {
    explicit Marker(const QString &text)
        : first(toAnsi(text.section(u'|', 0, 0)))
        , second(toAnsi(text.section(u'|', 1)))
    {
    }

    /// Where the marker begins in the line; -1: nowhere.
    qsizetype start(QByteArrayView line) const
    {
        const auto begin = indexIn(line, first);
        return second.isEmpty() || begin < indexIn(line, second) ? begin : -1;
    }

    bool inAnyOrder(QByteArrayView line) const { return indexIn(line, first) >= 0 && indexIn(line, second) >= 0; }

    bool endsLine(QByteArrayView line) const
    {
        const auto begin = start(line);
        if (begin < 0)
            return false;
        const auto rest = line.sliced(begin);
        if (second.isEmpty())
            return std::all_of(rest.begin() + first.size(), rest.end(), [](char c) { return c == ' '; });
        const auto fillers = std::count_if(rest.begin(), rest.end(), [](char c) { return c == ' ' || c == ':'; });
        return rest.size() - fillers == first.size() + second.size();
    }

    QByteArray first;
    QByteArray second;
};

/// Where the sections of a marked file begin, as long as the file is the one that was marked.
struct SectionNotes {
    qint64 size;
    QDateTime changed;
    QHash<QByteArray, qint64> sections;
};

QHash<QString, SectionNotes> &notes()
{
    static QHash<QString, SectionNotes> all;
    return all;
}

std::optional<QHash<QByteArray, qint64>> notedSections(const QString &path)
{
    const auto noted = notes().constFind(path);
    if (noted == notes().constEnd())
        return {};
    const QFileInfo file(path);
    if (file.size() == noted->size && file.lastModified() == noted->changed)
        return noted->sections;
    notes().erase(noted);
    return {};
}

QByteArray markerLine(QStringView section)
{
    return sectionMark + section.toLatin1() + "***";
}

}

void noteSections(const QString &path)
{
    const QFileInfo file(path);
    SectionNotes found{file.size(), file.lastModified(), {}};
    LineReader reader(path);
    while (!reader.atEnd()) {
        const auto position = reader.nextPosition();
        const auto line = reader.readBytes();
        const auto mark = indexIn(line, sectionMark);
        if (mark < 0)
            continue;
        const auto marker = line.sliced(mark).toByteArray().toUpper().trimmed();
        if (!found.sections.contains(marker) && !reader.atEnd())
            found.sections.insert(marker, position);
    }
    notes().insert(path, found);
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
        fail(QString::fromLatin1(markerLine(section)) + u" not found - unable to "_s + purpose.toString());
}

bool LogFile::findSection(QStringView section)
{
    const auto marker = markerLine(section);
    if (!m_sections) {
        rewind();
        return SeekLogMarkers({QString::fromLatin1(marker)});
    }
    const auto position = m_sections->constFind(marker);
    if (position == m_sections->constEnd())
        return false;
    seek(*position);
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

std::optional<QString> LogFile::nextInSection()
{
    if (!advance())
        return {};
    if (indexIn(m_line, sectionMark) < 0)
        return line();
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
    return m_reader.nextPosition();
}

void LogFile::seek(qint64 position)
{
    m_reader.seek(position);
    m_line = {};
    m_again = false;
}

void LogFile::rewind()
{
    seek(1);
}

std::optional<QString> LogFile::find(QStringView word, Qt::CaseSensitivity letterCase)
{
    const auto text = toAnsi(word.toString());
    const auto wanted = letterCase == Qt::CaseInsensitive ? text.toUpper() : text;
    while (advance())
        if ((letterCase == Qt::CaseInsensitive ? indexIn(m_line, wanted) : m_line.indexOf(wanted)) >= 0)
            return line();
    return {};
}

template <class Test> bool LogFile::findEach(const QStringList &markers, Test test)
{
    for (const auto &text : markers) {
        const Marker marker(text);
        do {
            if (!advance())
                return false;
        } while (!test(marker));
    }
    return !atEnd();
}

bool LogFile::SeekLogMarkers(const QStringList &markers)
{
    return findEach(markers, [this](const Marker &marker) { return marker.start(m_line) >= 0; });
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
            if (!advance() || indexIn(m_line, stop) >= 0)
                return false;
        } while (!marker.inAnyOrder(m_line));
    }
    return !atEnd();
}

void LogFile::fail(QStringView text) const
{
    throw Error::own(m_errorNumber, text.toString());
}
