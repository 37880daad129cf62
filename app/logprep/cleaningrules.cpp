#include "app/logprep/cleaningrules.h"

#include "platform/error/error.h"
#include "platform/text/text.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using namespace std::string_view_literals;

namespace {

std::string_view withoutLeadingBlanks(std::string_view line)
{
    return line.substr(std::min(line.find_first_not_of(' '), line.size()));
}

std::string_view trimmed(std::string_view line)
{
    line = withoutLeadingBlanks(line);
    return line.substr(0, line.find_last_not_of(' ') + 1);
}

QString textOf(std::string_view bytes)
{
    return fromAnsi(QByteArrayView(bytes.data(), static_cast<qsizetype>(bytes.size())));
}

bool isMaintenanceMessage(std::string_view line)
{
    const auto code = withoutLeadingBlanks(line).substr(0, 3);
    return (code == "TIM" || code == "DTC" || code == "IOD" || code == "BSD")
        && leadingNumber(textOf(line.substr(3, 3))) > 100;
}

/// Cuts "PAT 0001 INSERTED" and the like out of a line; false when there is none.
bool cutPatchNotices(std::string &line)
{
    bool found = false;
    for (const auto last : {"INSERTED"sv, "REMOVED"sv}) {
        while (true) {
            const auto begin = line.find("PAT");
            const auto end = begin == line.npos ? line.npos : line.find(last, begin);
            if (end == line.npos)
                break;
            line.erase(begin, end + last.size() - begin);
            found = true;
        }
    }
    return found;
}

}

bool isPageHeader(std::string_view line)
{
    const auto text = withoutLeadingBlanks(line);
    if (!text.starts_with("PAGE"))
        return false;
    const auto header = trimmed(text);
    return header.size() <= 8 && isNumeric(textOf(header.substr(header.size() - 3)));
}

bool isBlank(std::string_view line)
{
    return withoutLeadingBlanks(line).empty();
}

bool isIdleDisplay(std::string_view line)
{
    return withoutLeadingBlanks(line).starts_with("IDLE_SET_DISPLAY");
}

void cutSoftwareError(std::string &line)
{
    const auto message = withoutLeadingBlanks(line);
    if (!message.starts_with("BUG") || !isNumeric(textOf(trimmed(message).substr(3, 3))))
        return;

    std::string_view rest = line;
    rest.remove_prefix(rest.find(' ') + 1);
    rest = withoutLeadingBlanks(rest.substr(rest.find_last_of("+#:") + 1));

    // The addresses behind the error number are as wide as the first of them.
    if (const auto width = rest.find(' '); width != rest.npos) {
        while (rest.size() > width) {
            const auto words = withoutLeadingBlanks(rest);
            if (words.substr(0, width).find(' ') != words.npos)
                break;
            rest = words.substr(std::min(width + 1, words.size()));
        }
    }
    line = std::string(rest);
}

void lengthenAsterisks(std::string &line)
{
    for (auto run = line.find("***"); run != line.npos; run = line.find("***", run + 4))
        line.insert(run, 1, '*');
}

void testVersion(std::string_view stamp)
{
    static const QRegularExpression number(u"Zarvello[^v]*v(\\d+)\\.(\\d+)"_s);
    const auto version = number.match(textOf(stamp));
    if (!version.hasMatch())
        throw Error(Error::TypeMismatch);
    if (std::pair(version.captured(1).toInt(), version.captured(2).toInt()) < std::pair(7, 2))
        throw Error::own(200, u"The log file must be from a version of Zarvello 7.2 or higher"_s);
}

WithoutPatchNotices::WithoutPatchNotices(LineSource &source)
    : m_source(source)
{
}

bool WithoutPatchNotices::anyFound() const
{
    return m_found;
}

/// Whether the next line of the source held a notice.
bool WithoutPatchNotices::readAhead()
{
    m_more = m_source.next(m_ahead);
    const bool notice = m_more && cutPatchNotices(m_ahead);
    m_found = m_found || notice;
    return notice;
}

bool WithoutPatchNotices::next(std::string &line)
{
    if (m_emptied > 0) {
        --m_emptied;
        line.clear();
        return true;
    }
    if (!m_started) {
        m_started = true;
        readAhead();
    }
    if (!m_more)
        return false;

    line.swap(m_ahead);
    while (readAhead()) {
        line += m_ahead;
        ++m_emptied;
    }
    return true;
}

WithoutMaintenanceMessages::WithoutMaintenanceMessages(LineSource &source)
    : m_source(source)
{
}

/// The line that comes after `count` others; null: the source ends before it.
const std::string *WithoutMaintenanceMessages::ahead(size_t count)
{
    if (m_first == m_end)
        m_first = m_end = 0;
    for (; m_end <= m_first + count; ++m_end) {
        if (m_end == m_lines.size())
            m_lines.emplace_back();
        if (!m_source.next(m_lines[m_end]))
            return nullptr;
    }
    return &m_lines[m_first + count];
}

bool WithoutMaintenanceMessages::take(std::string &line)
{
    if (!ahead(0))
        return false;
    line.swap(m_lines[m_first++]);
    return true;
}

/// Whether that many bytes, line ends included, come after the next line.
bool WithoutMaintenanceMessages::followedByMoreThan(size_t bytes)
{
    size_t found = 0;
    for (size_t count = 1; found <= bytes; ++count) {
        const auto *line = ahead(count);
        if (!line)
            return false;
        found += line->size() + 2;
    }
    return true;
}

/// A message with hardly anything behind it has interrupted nothing: it stays.
bool WithoutMaintenanceMessages::skipMessages()
{
    bool skipped = false;
    for (const auto *line = ahead(0); line && isMaintenanceMessage(*line) && followedByMoreThan(line->size() + 1);
         line = ahead(0)) {
        ++m_first;
        skipped = true;
    }
    return skipped;
}

bool WithoutMaintenanceMessages::next(std::string &line)
{
    skipMessages(); // in front of the first line
    if (!take(line))
        return false;
    while (skipMessages()) {
        line += *ahead(0);
        ++m_first;
    }
    return true;
}

WithJoinedUnits::WithJoinedUnits(LineSource &source)
    : m_source(source)
{
}

bool WithJoinedUnits::next(std::string &line)
{
    if (!m_source.next(line))
        return false;
    if (line.find("TYPE 2000 DES ") != line.npos) {
        if (!m_source.next(m_second))
            throw Error(Error::ReadPastEnd);
        line.resize(line.find("DES "));
        line += m_second;
    }
    return true;
}
