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

bool isDigit(char character)
{
    return character >= '0' && character <= '9';
}

/// Rows of modules and servers begin with their number. Their names are needed.
bool isTableRow(std::string_view line)
{
    line = withoutLeadingBlanks(line);
    return !line.empty() && isDigit(line.front());
}

/// Where the date stands in a row of the telephone list, behind a name of up to eight characters:
/// "TIM101  22 FEB 2003 0 ...", "NO DES  NO DATE     0 ...". The longest names leave no blank. Nowhere: the line is no
/// such row.
size_t dateOfTelephone(std::string_view line)
{
    constexpr size_t longestName = 8;
    const auto isDate = [](std::string_view text) {
        return text.size() > 12 && isDigit(text[1]) && text[2] == ' ' && text[3] >= 'A' && text[3] <= 'Z'
            && text[6] == ' ' && isDigit(text[7]) && isDigit(text[10]) && text[11] == ' ';
    };
    for (size_t place = 1; place <= std::min(longestName + 1, line.size()); ++place) {
        if (line[place - 1] != ' ' && place != longestName)
            continue;
        if (const auto text = line.substr(place); text.starts_with("NO DATE ") || isDate(text))
            return place;
    }
    return line.npos;
}

/// Lines of the extraction itself are never cut in two, and behind a patch notice a print goes on with a new line.
bool isWhole(std::string_view line)
{
    line = trimmed(line);
    const bool isNotice = line.starts_with("PAT") && (line.ends_with("INSERTED") || line.ends_with("REMOVED"));
    return isNotice || line.starts_with("~~~~");
}

bool isMaintenanceMessage(std::string_view line)
{
    line = withoutLeadingBlanks(line);
    const auto code = line.substr(0, 3);
    return (code == "TIM" || code == "DTC" || code == "IOD" || code == "BSD")
        && leadingNumber(textOf(line.substr(3, 3))) > 100 && dateOfTelephone(line) == line.npos;
}

/// Cuts a notice like "PAT 0001 INSERTED" out of a line and tells where it stood; nowhere: there is none.
size_t cutPatchNotice(std::string &line)
{
    for (const auto last : {"INSERTED"sv, "REMOVED"sv}) {
        const auto end = line.find(last, std::min(line.find("PAT"), line.size()));
        if (end == line.npos)
            continue;
        const auto begin = line.rfind("PAT", end);
        line.erase(begin, end + last.size() - begin);
        return begin;
    }
    return line.npos;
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

bool cutSoftwareError(std::string &line)
{
    if (!withoutLeadingBlanks(line).starts_with("BUG") || dateOfTelephone(line) != line.npos)
        return false;
    static const QRegularExpression message(
        u"^ *BUG\\d+( *[+:])?(( +[0-9A-F]+)* +#|( +[0-9A-F]{8})*|( +[0-9A-F]{6})*)( |$)"_s);
    const auto length = message.match(textOf(line)).capturedLength();
    line.erase(0, length);
    return length > 0;
}

namespace {

/// Whether nothing else stands in the line.
bool isSoftwareError(std::string line)
{
    return cutSoftwareError(line) && line.empty();
}

}

void cutNames(std::string &line)
{
    if (const auto date = dateOfTelephone(line); date != line.npos) {
        line.replace(0, date, "NO DES  ");
        return;
    }
    if (const auto quote = line.find('"'); quote != line.npos && line.find("ELNK") < quote) {
        std::fill(line.begin() + quote + 1, line.begin() + std::min(line.find('"', quote + 1), line.size()), '-');
        return;
    }

    // "  DES  SALES", "TYPE 2000 DES SALES", "SDI 0 PORT ENBL DES: SALES"
    const auto title = line.find("DES");
    if (title == line.npos || isTableRow(line) || (title > 0 && line[title - 1] != ' '))
        return;
    if (const char next = line.c_str()[title + 3]; next == ' ' || next == ':')
        line.resize(title + 4);
}

void lengthenAsterisks(std::string &line)
{
    if (isTableRow(line) && line.find("***LOGEXTRACT##") == line.npos)
        return; // it is read by columns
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

/// Whether a notice began the next line of the source: what is left of it belongs to the line before.
bool WithoutPatchNotices::readAhead()
{
    m_more = m_source.next(m_ahead);
    bool isAtStart = false;
    for (auto place = m_more ? cutPatchNotice(m_ahead) : m_ahead.npos; place != m_ahead.npos;
         place = cutPatchNotice(m_ahead)) {
        isAtStart |= place == 0;
        m_found = true;
    }
    return isAtStart;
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

/// Whether a page header comes next, with its blank lines.
bool WithoutMaintenanceMessages::isAtPageEnd()
{
    const auto has = [this](size_t count, bool (*test)(std::string_view)) {
        const auto *line = ahead(count);
        return line && test(*line);
    };
    return has(0, isBlank) && has(1, isPageHeader) && has(2, isBlank);
}

/// Messages with nothing behind them have interrupted nothing: they stay.
bool WithoutMaintenanceMessages::skipMessages()
{
    const size_t first = isAtPageEnd() ? 3 : 0;
    size_t count = first;
    while (!m_atLastMessages) {
        const auto *line = ahead(count);
        if (!line) {
            m_atLastMessages = true;
        } else if (isMaintenanceMessage(*line)) {
            ++count;
        } else if (count == first) {
            break;
        } else {
            m_first += count;
            return true;
        }
    }
    return false;
}

bool WithoutMaintenanceMessages::next(std::string &line)
{
    do {
        skipMessages(); // in front of the first line, or behind a software error
        if (!take(line))
            return false;
    } while (line.starts_with("BUG") && isSoftwareError(line));
    while (skipMessages() && !isWhole(line)) {
        std::string rest;
        while (ahead(0) && !isWhole(*ahead(0)) && take(rest) && cutSoftwareError(rest) && rest.empty())
            skipMessages();
        line += rest;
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
