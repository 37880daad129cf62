/*
 * Rules that work on one line in place, and two line sources that need to see more than one. The
 * sources wrap another source and hold only a reference to it, so that must outlive them.
 * WithoutPatchNotices reads one line ahead, because a notice at the start of a line changes the
 * line before it. WithJoinedUnits depends on the form in which cutNames leaves a described unit.
 */
#include "app/logprep/cleaningrules.h"

#include "app/logprep/lineforms.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using namespace std::string_view_literals;

namespace {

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

/// Cuts a notice like "PAT 0001 INSERTED" out of a line and tells where it stood; nowhere: there is none.
size_t cutPatchNotice(std::string &line)
{
    for (const auto last : {"INSERTED"sv, "REMOVED"sv}) {
        // Without "PAT" the search starts at the end of the line and finds nothing. Otherwise the
        // nearest "PAT" before the last word is taken: "TN 004PAT 0001 INSERTED 0 11" becomes "TN
        // 004 0 11", and 6 is returned.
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

bool isIdleDisplay(std::string_view line)
{
    return withoutLeadingBlanks(line).starts_with("IDLE_SET_DISPLAY");
}

void cutSoftwareError(std::string &line)
{
    if (!withoutLeadingBlanks(line).starts_with("BUG") || isTelephone(line))
        return;
    // The hex words must share one width, from 4 to 8, or end in "#"; a word of another width
    // already belongs to the print line.
    static const QRegularExpression message(
        u"^ *BUG\\d+( *[+:])?(( +[0-9A-F]+)* +#|( +[0-9A-F]{8})+|( +[0-9A-F]{7})+|( +[0-9A-F]{6})+|( +[0-9A-F]{5})+"
        "|( +[0-9A-F]{4})+|)( |$)"_s);
    const auto length = message.match(textOf(line)).capturedLength();
    if (length < qsizetype(line.size()))
        line.erase(0, length);
}

void cutNames(std::string &line)
{
    if (const auto date = dateOfTelephone(line); date != line.npos) {
        line.replace(0, date, "NO DES  ");
        return;
    }
    if (const auto quote = line.find('"'); quote != line.npos && line.find("ELNK") < quote) {
        // The name is overwritten, not removed, so the columns behind it keep their places.
        // Without a closing quote it runs to the end of the line.
        std::fill(line.begin() + quote + 1, line.begin() + std::min(line.find('"', quote + 1), line.size()), '-');
        return;
    }

    // "  DES  SALES", "TYPE 2000 DES SALES", "SDI 0 PORT ENBL DES: SALES", but not the package "DES     5"
    const auto title = line.find("DES");
    if (title == line.npos || isTableRow(line) || packageNumber(line) >= 0 || (title > 0 && line[title - 1] != ' '))
        return;
    // The character after the title is kept: "TYPE 2000 DES SALES" becomes "TYPE 2000 DES ", and
    // WithJoinedUnits looks for just that, blank included. At the end of a line c_str() gives a
    // null here, and nothing is cut.
    if (const char next = line.c_str()[title + 3]; next == ' ' || next == ':')
        line.resize(title + 4);
}

void lengthenAsterisks(std::string &line)
{
    if (isTableRow(line) && line.find("***LOGEXTRACT##") == line.npos)
        return; // it is read by columns
    // Going on 4 places later skips the asterisks just made, which would otherwise be found
    // without end. Six in a row become eight.
    for (auto run = line.find("***"); run != line.npos; run = line.find("***", run + 4))
        line.insert(run, 1, '*');
}

void testVersion(std::string_view stamp)
{
    static const QRegularExpression number(u"Zarvello[^v]*v(\\d+)\\.(\\d+)"_s);
    const auto version = number.match(textOf(stamp));
    if (!version.hasMatch())
        throw Error(Error::TypeMismatch);
    // The numbers are compared as a pair, so 7.10 is higher than 7.2, and 6.9 is refused.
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
    // A line may hold several notices, and one that comes to the start after an earlier cut counts
    // as well.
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
        // The result is ignored here: the first line has no line before it to join.
        readAhead();
    }
    if (!m_more)
        return false;

    line.swap(m_ahead);
    // From "TN 0" and "PAT 0001 INSERTED04" come "TN 004" and an empty line, so the number of
    // lines stays the same.
    while (readAhead()) {
        line += m_ahead;
        ++m_emptied;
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
        // "TYPE 2000 DES " and "TN 004 0 11 06" become "TYPE 2000 TN 004 0 11 06". A capture that
        // ends between the two is an error.
        line.resize(line.find("DES "));
        line += m_second;
    }
    return true;
}
