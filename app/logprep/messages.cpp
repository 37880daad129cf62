#include "app/logprep/messages.h"

#include "app/logprep/cleaningrules.h"
#include "app/logprep/lineforms.h"

#include <algorithm>
#include <span>

namespace {

using Comparison = bool (*)(std::string_view, std::string_view);

constexpr size_t LongestEnd = 24;

bool beginsWithOneOf(std::string_view text, std::span<const std::string_view> beginnings)
{
    return std::ranges::any_of(beginnings, [text](auto beginning) { return text.starts_with(beginning); });
}

/// The code that a message begins with: "TIM000", "MSDL022". Empty for other lines, and for telephones of such a name.
std::string_view codeOf(std::string_view line)
{
    constexpr std::string_view forms[] = {"AAA999", "AAA9999", "AAAA999", "AAAA9999", "BUG99", "BUG99999"};
    line = withoutLeadingBlanks(line);
    auto code = line.substr(0, line.find(' '));
    code.remove_suffix(code.ends_with(':'));
    const auto hasWhole = [code](std::string_view form) { return code.size() == form.size() && hasForm(code, form); };
    const bool isCode = std::ranges::any_of(forms, hasWhole) && !code.starts_with("PAT") && !isTelephone(line);
    return isCode ? code : std::string_view();
}

/// Whether a message mostly comes in the middle of a line: "TIM120 10 45 15".
bool isInterruption(std::string_view code)
{
    constexpr std::string_view interruptions[] = {"TIM", "DTC", "IOD", "BSD"};
    return beginsWithOneOf(code, interruptions) && code.substr(3, 3) > "100";
}

/// What the switch reports of its own accord. No command is answered so.
constexpr std::string_view reports[] = {"TIM", "DTC", "IOD", "BSD", "AUD", "BUG"};

/// Answers that stand among other lines, too: overlays refuse a command so, and controllers tell no code.
constexpr std::string_view answers[] = {"OVL", "NPR327", "XMI101"};

/// Refusals, with nothing behind their code.
constexpr std::string_view refusals[] = {"NPR", "SCH", "XMI", "ISR", "CCED", "MSDL", "TMDI"};

/// Where a message begins that came while the switch waited for a command: ".TIM000 10:00". At the start: there is
/// none.
size_t messageBehindPrompt(std::string_view line)
{
    const size_t begin = beginBehindPrompt(line);
    return begin > 0 && beginsWithOneOf(codeOf(line.substr(begin)), reports) ? begin : 0;
}

/// Whether two lines are rows of a table. Only their ends are compared, as names may stand in front, and the few
/// letters of short ones must be the same.
bool areRows(std::string_view first, std::string_view second, size_t longestEnd, Comparison isLike)
{
    constexpr size_t fewLetters = 8;
    first = withoutBlanksBehind(first);
    second = withoutBlanksBehind(second);
    if (second.size() <= fewLetters)
        return hasSameLetters(first, second);
    const size_t begin = std::max(second.size(), longestEnd) - longestEnd;
    return first.size() > begin && isLike(first.substr(begin), second.substr(begin));
}

/// Lines of the extraction itself are never cut in two, and behind a patch notice a print goes on with a new line.
bool isNeverCut(std::string_view line)
{
    line = trimmed(line);
    const bool isNotice = line.starts_with("PAT") && (line.ends_with("INSERTED") || line.ends_with("REMOVED"));
    return isNotice || line.starts_with("~~~~") || isPageHeader(line);
}

}

WithoutMessages::WithoutMessages(LineSource &source)
    : m_source(source)
{
}

/// The line that comes after `count` others; null: the source ends before it.
const std::string *WithoutMessages::ahead(size_t count)
{
    while (m_ahead.size() <= count) {
        std::string line;
        if (!m_source.next(line))
            return nullptr;
        cutSoftwareError(line);
        if (const size_t message = messageBehindPrompt(line)) {
            m_ahead.push_back(line.substr(0, message));
            line.erase(0, message);
        }
        m_ahead.push_back(std::move(line));
    }
    return &m_ahead[count];
}

/// Whether a page header comes next, with its blank lines.
bool WithoutMessages::isAtPageEnd()
{
    const auto has = [this](size_t count, bool (*test)(std::string_view)) {
        const auto *line = ahead(count);
        return line && test(*line);
    };
    return has(0, isBlank) && has(1, isPageHeader) && has(2, isBlank);
}

/// Whether the line after `count` others is all that stands between two commands of an overlay.
bool WithoutMessages::isOnlyAnswer(size_t count)
{
    const auto isPageEnd = [](std::string_view line) { return isBlank(line) || isPageHeader(line); };
    const size_t kept = std::min(m_count, m_given.size() - 1);
    size_t before = 0;
    while (before < kept && isPageEnd(given(before)))
        ++before;
    do
        ++count;
    while (ahead(count) && isPageEnd(*ahead(count)));
    const char prompt = promptOf(given(before));
    return prompt && ahead(count) && promptOf(*ahead(count)) == prompt;
}

/// Whether the line after `count` others is a package of such a name. They come by their numbers: "PK004   4",
/// "ABC123  5".
bool WithoutMessages::isPackage(size_t count)
{
    const int before = m_count > 0 ? packageNumber(last()) : -1;
    const int number = packageNumber(*ahead(count));
    const auto *next = ahead(count + 1);
    const bool isEnd = next && (promptOf(*next) || !codeOf(*next).empty());
    return before >= 0 && before < number && next && (isEnd || number < packageNumber(*next));
}

/// Whether the line after `count` others is a message. Answers to commands and packages may look the same.
bool WithoutMessages::isMessage(size_t count, bool isFirst)
{
    const std::string_view line = trimmed(*ahead(count));
    const auto code = codeOf(line);
    if (code.empty() || beginsWithOneOf(code, answers))
        return false;
    if (beginsWithOneOf(code, reports))
        return true;
    if (isPackage(count))
        return false;

    const bool hasText = code != line;
    const bool mayRefuse = beginsWithOneOf(code, refusals);
    if (hasText && !mayRefuse) // "ERR4001 004 0 03"
        return true;
    if (!hasText && mayRefuse) // "NPR0011"
        return false;

    // "SCH5439 NO MISP" and "ABC123" may be either: it depends on what stands around them. Behind another message, a
    // code alone is a name in the rest of a line.
    return (hasText || isFirst) && !isOnlyAnswer(count);
}

/// Skips the messages that come next, with a page header in front of them or, where the switch waits for a command,
/// with the blank lines around them. False: there are none.
bool WithoutMessages::skipMessages()
{
    const bool isAtPrompt = m_count > 0 && isBarePrompt(last());
    size_t first = isAtPageEnd() ? 3 : 0;
    while (isAtPrompt && first < 3 && ahead(first) && isBlank(*ahead(first)))
        ++first;
    m_isInterrupted = false;
    for (size_t count = first; !m_atLastMessages; ++count) {
        const auto *line = ahead(count);
        if (!line) {
            m_atLastMessages = true;
        } else if (isMessage(count, count == first)) {
            m_isInterrupted |= first == 0 && isInterruption(codeOf(*line));
        } else if (count == first) {
            break;
        } else {
            while (isAtPrompt && ahead(count + 1) && isBlank(*ahead(count)))
                ++count;
            m_ahead.erase(m_ahead.begin(), m_ahead.begin() + count);
            return true;
        }
    }
    return false;
}

/// Whether a line near the last one looks like a text. Most are rows of a table, so that they show what a whole one
/// looks like. What may be a half is not compared with other halves: they have a message on one side.
bool WithoutMessages::isRow(std::string_view text, size_t longestEnd, Comparison isLike, bool mayBeHalf)
{
    const auto isLikeText = [&](const std::string &line) { return areRows(line, text, longestEnd, isLike); };
    if (std::ranges::any_of(m_given, [&](const auto &line) { return &line != &last() && isLikeText(line); }))
        return true;
    const auto isMessageAt = [this](size_t count) { return ahead(count) && isMessage(count, false); };
    const auto isHalf = [&](size_t count) { return isMessageAt(count - 1) != isMessageAt(count + 1); };
    for (size_t count = 1; count <= m_given.size() && ahead(count); ++count)
        if (isLikeText(*ahead(count)) && !(mayBeHalf && isHalf(count)))
            return true;
    return false;
}

/// Whether one of two halves is a line of its own.
bool WithoutMessages::isLine(std::string_view half)
{
    constexpr bool mayBeHalf = true;
    return !isBlank(half) && (isRareLine(half) || isRow(half, LongestEnd, isAlike, mayBeHalf));
}

/// Both halves of a row whose first an editor or a terminal has ended with fewer blanks or more; none: they are no such
/// row.
std::optional<std::string> WithoutMessages::rowWithGap(std::string_view first, const std::string &second)
{
    constexpr size_t widestGap = 30;
    constexpr size_t compared = 6; // in front of the gap
    first = withoutBlanksBehind(first);
    if (first.empty())
        return {};
    for (size_t gap = 0; gap <= widestGap; ++gap)
        if (auto row = std::string(first) + std::string(gap, ' ') + second;
            isRow(row, second.size() + gap + compared, isAlike))
            return row;
    return {};
}

/// The line that the last one and the next are halves of; none: they are two lines. What they make together tells more
/// than either of them, since a half may look like a shorter line. Lines that are like no others are joined behind
/// messages that mostly cut one in two.
std::optional<std::string> WithoutMessages::wholeLine()
{
    constexpr size_t longestScrap = 2;
    const auto isScrap = [](const std::string &half, bool isWhole) {
        return withoutBlanksBehind(half).size() <= longestScrap && !isWhole;
    };
    const std::string &first = last();
    const std::string &second = *ahead(0);
    const std::string joined = first + second;
    if (isPageHeader(joined)) // "PAGE 01", "6": the first half passes for a header, too
        return joined;
    if (areRows(first, second, LongestEnd, isAlike) || isNeverCut(first) || isNeverCut(second)
        || (isRareLine(first) && isRareLine(second)))
        return {};
    if (isRow(joined, LongestEnd, isAlike))
        return joined;
    if (auto row = rowWithGap(first, second))
        return row;
    for (const std::string &line : {joined, first + ' ' + second}) // an editor may have taken the blank
        if (isRareLine(line))
            return line;
    const bool isFirstWhole = isLine(first);
    const bool isSecondWhole = isLine(second);
    if (isFirstWhole && isSecondWhole)
        return {};
    if (isRow(joined, LongestEnd, hasSameColumns) || isScrap(first, isFirstWhole) || isScrap(second, isSecondWhole))
        return joined;
    if (isFirstWhole || isSecondWhole || promptOf(second))
        return {};
    // In some captures all lines end in blanks.
    const bool isCutAtBlank = first.ends_with(' ') && !second.ends_with(' ');
    return m_isInterrupted || isCutAtBlank ? std::optional(joined) : std::nullopt;
}

bool WithoutMessages::next(std::string &line)
{
    if (m_count == 0)
        skipMessages(); // in front of the first line
    if (!ahead(0))
        return false;
    std::string &given = m_given[++m_count % m_given.size()];
    given.swap(m_ahead.front());
    m_ahead.pop_front();
    while (skipMessages()) {
        auto whole = wholeLine();
        if (!whole)
            break;
        given.swap(*whole);
        m_ahead.pop_front();
    }
    line = given;
    return true;
}
