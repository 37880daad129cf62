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

bool isCapital(char character)
{
    return character >= 'A' && character <= 'Z';
}

/// Rows of modules and servers begin with their number. Their names are needed.
bool isTableRow(std::string_view line)
{
    line = withoutLeadingBlanks(line);
    return !line.empty() && isDigit(line.front());
}

/// Whether a text begins in a form where 9 is any digit and A any capital.
bool hasForm(std::string_view text, std::string_view form)
{
    const auto fits = [](char meant, char character) {
        return meant == '9' ? isDigit(character) : meant == 'A' ? isCapital(character) : character == meant;
    };
    return text.size() >= form.size() && std::equal(form.begin(), form.end(), text.begin(), fits);
}

/// Where the date stands in a row of the telephone list, behind a name of up to eight characters:
/// "TIM101  22 FEB 2003 0 ...", "NO DES  NO DATE     0 ...". The longest names leave no blank. Nowhere: the line is no
/// such row.
size_t dateOfTelephone(std::string_view line)
{
    constexpr size_t longestName = 8;
    constexpr std::string_view forms[] = {"NO DATE ", "99 AAA 9999 9 ", "99 AAA 99 9 ", "99 99 9999 9 "};
    for (size_t place = 1; place <= std::min(longestName + 1, line.size()); ++place) {
        if (line[place - 1] != ' ' && place != longestName)
            continue;
        if (std::ranges::any_of(forms, [text = line.substr(place)](auto form) { return hasForm(text, form); }))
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

/// A message that interrupts a print line at any place: "TIM120 10 45 15".
bool isInterruption(std::string_view line)
{
    line = withoutLeadingBlanks(line);
    const auto code = line.substr(0, 3);
    return (code == "TIM" || code == "DTC" || code == "IOD" || code == "BSD")
        && leadingNumber(textOf(line.substr(3, 3))) > 100 && dateOfTelephone(line) == line.npos;
}

/// Any other message: "TIM000 10:00 15/3/2004 CPU 0", "ERR4001 004 0 03 05". The answers to commands, which the readers
/// need, look the same.
bool isMessage(std::string_view line)
{
    constexpr std::string_view forms[] = {"AAA999", "AAA9999", "AAAA999", "AAAA9999"};
    constexpr std::string_view notMessages[] = {
        "BUG", "PAT", "NPR", "OVL", "SCH", "XMI", "ISR", "CCED", "MSDL", "TMDI"};
    const auto code = line.substr(0, line.find(' '));
    return std::ranges::any_of(forms, [code](auto form) { return code.size() == form.size() && hasForm(code, form); })
        && std::ranges::none_of(notMessages, [code](auto other) { return code.starts_with(other); })
        && dateOfTelephone(line) == line.npos;
}

/// Whether two lines have their words at the same places, as the rows of a table do.
bool isAlike(std::string_view first, std::string_view second)
{
    const auto form = [](char character) { return isDigit(character) ? '9' : isCapital(character) ? 'A' : character; };
    return std::ranges::equal(first, second, {}, form, form);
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
        u"^ *BUG\\d+( *[+:])?(( +[0-9A-F]+)* +#|( +[0-9A-F]{8})+|( +[0-9A-F]{7})+|( +[0-9A-F]{6})+|( +[0-9A-F]{5})+"
        "|( +[0-9A-F]{4})+|)( |$)"_s);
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

/// Whether a telephone with the name of a message stands there, cut in two within its date by true ones.
bool WithoutMaintenanceMessages::isCutTelephone(size_t count)
{
    constexpr size_t longestName = 8; // the dates stand below each other
    const std::string name = *ahead(count);
    const size_t first = ++count;
    while (ahead(count) && (isInterruption(*ahead(count)) || isMessage(*ahead(count))))
        ++count;
    return count > first && ahead(count) && name.size() > longestName
        && dateOfTelephone(name + *ahead(count)) == longestName;
}

/// Whether a line is all that stands between two commands, and so the answer to the first: ".IDC 25", ".IDC 26".
bool WithoutMaintenanceMessages::isAnswer(size_t count)
{
    const auto *next = ahead(count + 1);
    return next && next->starts_with('.') && m_before[(m_given - 1) % m_before.size()].starts_with('.');
}

/// Messages with nothing behind them have interrupted nothing: they stay.
bool WithoutMaintenanceMessages::skipMessages()
{
    const size_t first = isAtPageEnd() ? 3 : 0;
    size_t count = first;
    m_interrupted = false;
    while (!m_atLastMessages) {
        const auto *line = ahead(count);
        const bool interrupts = line && isInterruption(*line);
        // Behind a message, a code alone is a name in the rest of a line.
        const bool isOther = line && isMessage(*line) && (count == first || line->find(' ') != line->npos);
        if (!line) {
            m_atLastMessages = true;
        } else if ((interrupts || (isOther && !isAnswer(count))) && !isCutTelephone(count)) {
            m_interrupted |= interrupts && first == 0;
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

/// Whether the messages behind a line have cut it in two. Most lines are rows of a table, so that others near them are
/// like both halves together.
bool WithoutMaintenanceMessages::isCut(const std::string &line)
{
    const std::string rest = *ahead(0);
    const std::string joined = line + rest;
    const bool isTelephone = dateOfTelephone(joined) != joined.npos && dateOfTelephone(line) == line.npos;
    if (isBlank(rest) || isPageHeader(joined) || isTelephone)
        return true;

    const size_t begin = std::max<size_t>(line.size(), 4) - 4; // names may stand in front
    const auto isLikeJoined = [&](std::string_view other) {
        return other.size() == joined.size() && isAlike(other.substr(begin), std::string_view(joined).substr(begin));
    };
    if (std::ranges::any_of(m_before, isLikeJoined))
        return true;
    for (size_t count = 1; count <= m_before.size() && ahead(count); ++count)
        if (isLikeJoined(*ahead(count)))
            return true;

    const bool areTwoRows = dateOfTelephone(rest) != rest.npos || (line.size() > 8 && isAlike(line, rest));
    return m_interrupted && !areTwoRows;
}

bool WithoutMaintenanceMessages::next(std::string &line)
{
    do {
        skipMessages(); // in front of the first line, or behind a software error
        if (!take(line))
            return false;
    } while (line.starts_with("BUG") && isSoftwareError(line));
    std::string &given = m_before[m_given++ % m_before.size()];
    given = line;
    while (skipMessages() && !isWhole(line) && isCut(line)) {
        std::string rest;
        while (ahead(0) && !isWhole(*ahead(0)) && take(rest) && cutSoftwareError(rest) && rest.empty())
            skipMessages();
        line += rest;
    }
    given = line;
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
