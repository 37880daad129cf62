#include "app/logprep/messages.h"

#include "app/logprep/lineforms.h"

#include <algorithm>
#include <initializer_list>

namespace {

bool beginsWithOneOf(std::string_view text, std::initializer_list<std::string_view> beginnings)
{
    return std::ranges::any_of(beginnings, [text](auto beginning) { return text.starts_with(beginning); });
}

/// The code that a message begins with: "TIM000", "MSDL022". Empty for other lines, and for telephones of such a name.
std::string_view codeOf(std::string_view line)
{
    constexpr std::string_view forms[] = {"AAA999", "AAA9999", "AAAA999", "AAAA9999"};
    line = withoutLeadingBlanks(line);
    const auto code = line.substr(0, line.find(' '));
    const auto hasWhole = [code](std::string_view form) { return code.size() == form.size() && hasForm(code, form); };
    const bool isCode = std::ranges::any_of(forms, hasWhole) && !code.starts_with("PAT") && !isTelephone(line);
    return isCode ? code : std::string_view();
}

/// Whether a message mostly comes in the middle of a line: "TIM120 10 45 15".
bool isInterruption(std::string_view code)
{
    return beginsWithOneOf(code, {"TIM", "DTC", "IOD", "BSD"}) && code.substr(3, 3) > "100";
}

/// What the switch waits with for a command: ">", ".", "=>", "REQ:". No character: the line has no prompt.
char promptOf(std::string_view line)
{
    if (beginsWithOneOf(line, {"REQ:", "TYPE:", "FEAT"}))
        return ':';
    return beginsWithOneOf(line, {".", ">", "=>"}) && !hasForm(line, ".9") ? line.front() : '\0';
}

/// Whether nothing but messages has such a code.
bool isOwnReport(std::string_view code)
{
    return beginsWithOneOf(code, {"TIM", "DTC", "IOD", "BSD", "AUD"});
}

/// Where a message begins that came while the switch waited for a command: ".TIM000 10:00". At the start: there is
/// none.
size_t messageBehindPrompt(std::string_view line)
{
    const auto prompt = promptOf(line) ? line.find_first_of(">.:") : line.npos;
    const auto begin = prompt == line.npos ? line.npos : line.find_first_not_of(' ', prompt + 1);
    return begin != line.npos && isOwnReport(codeOf(line.substr(begin))) ? begin : 0;
}

/// Whether a line begins as only the second half of one does.
bool beginsInside(std::string_view line)
{
    return (line.front() >= 'a' && line.front() <= 'z') || beginsWithOneOf(line, {":", "/", ",", "+", ")"});
}

/// Whether two lines may be halves of a command. Its words are short, and a longer one ends in an answer: "REQ: ISS"
/// and "VERSION 4111".
bool areOfCommand(std::string_view first, std::string_view second)
{
    constexpr size_t longestWord = 4;
    const size_t begin = first.size() - (first.find_last_of(" .:") + 1);
    return begin + std::min(second.find(' '), second.size()) <= longestWord
        && (begin == 0 || isAlike(first.substr(first.size() - 1), second.substr(0, 1)));
}

/// Whether a prompt or an answer to a command begins the second line.
bool isPromptOrAnswer(std::string_view first, std::string_view second)
{
    constexpr size_t longestNumber = 4; // of a slot: "011 => XDLC"
    const bool isSlot = first.size() <= longestNumber && hasForm(first, "9");
    if (promptOf(second))
        return !isSlot || !second.starts_with('=');
    return promptOf(first) && !codeOf(second).empty();
}

/// Whether the card at the end of a row is cut in two: "=> XFALC QBAL" and "16AA 101077".
bool isCutCard(std::string_view first, std::string_view second)
{
    constexpr std::string_view card = "AAAA99AA 999999";
    const std::string row = std::string(first) + std::string(second);
    return second.size() < card.size() && row.size() > card.size()
        && hasForm(std::string_view(row).substr(row.size() - card.size()), card);
}

/// Whether two lines are of a kind: "CARD1 DCH 11" and "CARD2", "SYS ID: 123" and "SECURITY ID: 456". A first one that
/// ends in a letter may be cut inside a word.
bool areOfAKind(std::string_view first, std::string_view second)
{
    constexpr size_t compared = 4;
    const auto beginning = first.substr(0, compared);
    const auto hasTitle = [](std::string_view line) { return line.find(": ") != line.npos; };
    const bool endsInNumber = !first.empty() && hasForm(first.substr(first.size() - 1), "9");
    return (endsInNumber && !isBlank(beginning) && isAlike(beginning, second.substr(0, compared)))
        || (hasTitle(first) && hasTitle(second));
}

/// Where the end of a line begins that is compared with others: names may stand in front.
size_t endOfNames(std::string_view line)
{
    constexpr size_t longestEnd = 24;
    return std::max(line.size(), longestEnd) - longestEnd;
}

/// Lines of the extraction itself are never cut in two, and behind a patch notice a print goes on with a new line.
bool isWhole(std::string_view line)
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
    const size_t kept = std::min(m_count, m_given.size() - 1);
    size_t before = 0;
    while (before < kept && isBlank(given(before)))
        ++before;
    do
        ++count;
    while (ahead(count) && isBlank(*ahead(count)));
    const char prompt = promptOf(given(before));
    return prompt && ahead(count) && promptOf(*ahead(count)) == prompt;
}

/// Whether the line is a message. Answers to commands look the same: "NPR327". They have no text behind their code, or
/// are all that stands between two commands. Refusals of overlays always are answers.
bool WithoutMessages::isMessage(size_t count, bool isFirst)
{
    const std::string_view line = trimmed(*ahead(count));
    const auto code = codeOf(line);
    if (code.empty() || code.starts_with("OVL"))
        return false;
    if (isOwnReport(code))
        return true;

    const bool hasText = code != line;
    if (beginsWithOneOf(code, {"NPR", "SCH", "XMI", "ISR", "CCED", "MSDL", "TMDI"}))
        return hasText && !isOnlyAnswer(count);
    // Behind a message, a code alone is a name in the rest of a line.
    return hasText || (isFirst && !isOnlyAnswer(count));
}

/// Skips the messages that come next, with a page header in front of them. False: there are none.
bool WithoutMessages::skipMessages()
{
    const size_t first = isAtPageEnd() ? 3 : 0;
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
            m_ahead.erase(m_ahead.begin(), m_ahead.begin() + count);
            return true;
        }
    }
    return false;
}

/// Whether a text looks like a line near it. Most lines are rows of a table, so that others show what a whole one looks
/// like. Only their ends are compared, as names may stand in front.
bool WithoutMessages::isRow(std::string_view text, size_t begin, Comparison isLike)
{
    const auto isLikeText = [&](const std::string &line) {
        return line.size() > begin && &line != &last()
            && isLike(std::string_view(line).substr(begin), text.substr(begin));
    };
    if (std::ranges::any_of(m_given, isLikeText))
        return true;
    for (size_t count = 1; count <= m_given.size() && ahead(count); ++count)
        if (isLikeText(*ahead(count)))
            return true;
    return false;
}

/// Whether two lines are whole ones. A long one tells that alone; a half may look like a short row.
bool WithoutMessages::areRows(std::string_view first, std::string_view second)
{
    constexpr size_t longestHalf = 8;
    constexpr size_t shortestRow = 3;
    const bool isFirst = isRow(first, endOfNames(first), isAlike);
    const bool isSecond = isRow(second, endOfNames(second), isAlike);
    if ((isFirst && first.size() > longestHalf) || (isSecond && second.size() > longestHalf))
        return true;
    return isFirst && isSecond && std::min(first.size(), second.size()) >= shortestRow && !first.ends_with(' ');
}

/// Both halves of a row from which an editor has taken the blanks at the end of the first; none: they are no such row.
std::optional<std::string> WithoutMessages::rowWithGap(const std::string &first, const std::string &second)
{
    constexpr size_t widestGap = 30;
    constexpr size_t compared = 4; // in front of the gap
    if (first.size() < 2 || first.ends_with(' ') || second.starts_with(' '))
        return {};
    for (size_t gap = 1; gap <= widestGap; ++gap)
        if (auto row = first + std::string(gap, ' ') + second;
            isRow(row, std::max(first.size(), compared) - compared, isAlike))
            return row;
    return {};
}

/// Whether two lines are probably halves of one that is like no other.
bool WithoutMessages::isCut(std::string_view first, std::string_view second)
{
    if (isPromptOrAnswer(first, second))
        return false;
    if (beginsWithOneOf(first, {"REQ:", "TYPE:", "."}))
        return areOfCommand(first, second);
    if (std::min(first.size(), second.size()) == 1 || beginsInside(second) || isCutCard(first, second))
        return true;
    return (first.ends_with(' ') || (m_isInterrupted && !areOfAKind(first, second))) && !areRows(first, second);
}

/// The line that the last one and the next are halves of; none: they are two lines.
std::optional<std::string> WithoutMessages::wholeLine()
{
    constexpr size_t longestName = 8;
    const std::string &line = last();
    const std::string &rest = *ahead(0);
    const std::string joined = line + rest;
    if (isBlank(rest) || isPageHeader(joined) || (dateOfTelephone(joined) == longestName && !isTelephone(line)))
        return joined;
    if (isWhole(line) || isWhole(rest))
        return {};
    const bool isJoinedRow = !isAlike(line, rest) && isRow(joined, endOfNames(joined), hasSameColumns);
    if (isJoinedRow || (promptOf(joined) && !promptOf(line)))
        return joined;
    if (auto row = rowWithGap(line, rest))
        return row;

    return isCut(line, rest) ? std::optional(joined) : std::nullopt;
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
