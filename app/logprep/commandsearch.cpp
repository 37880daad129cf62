/*
 * Runs a set of searches in one pass over a file. A line is first held against the row of loads
 * under way, which may set the searches back to where they stood before that row, and only then
 * against the words, so that a command on this line counts from the corrected state. Words are
 * numbered once and shared between searches, which keep how many of their words they have met.
 * Searches are added before the run and asked for their lines after it.
 */
#include "app/logprep/commandsearch.h"

#include "platform/files/files.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

constexpr QByteArrayView RefusalStamp = "~~~~~~~~~Refused: "; // "~~~~~~~~~Refused: LD 32~~~~~~~~~"

/// The last character that a word may end with, in capitals.
unsigned char lastCharacter(QByteArrayView line)
{
    const auto text = withoutFillers(line);
    if (text.isEmpty())
        return 0;
    const char last = text.back();
    return last >= 'a' && last <= 'z' ? last - 'a' + 'A' : last;
}

bool isRefusal(QByteArrayView line)
{
    return line.contains("OVERLAY CONFLICT") || line.contains("OVL309");
}

enum class Typed { Nothing, Load, Command };

/// What the user has typed stands behind a prompt: ">LD 32", ".IDC 4", "REQ: PRT", "=> STAT SS". So may a message of
/// the switch, ">OVL000", but no command has a word that long. ".****" leaves an overlay, while ">****" finds none to
/// leave.
Typed typedIn(QByteArrayView line)
{
    static const QRegularExpression typed(uR"(^[\s>]*(LD\s*\d))"
                                          R"(|^\s*(?:[.>]|=>|REQ\b:?|TYPE\b:?)\s*\w{1,4}\b)"
                                          R"(|^\s*(?:\.|=>|\w+:?)?\s*\*{4,5}\s*$)"_s,
        QRegularExpression::CaseInsensitiveOption);
    const auto match = typed.match(QString::fromLatin1(line));
    return !match.hasMatch() ? Typed::Nothing : match.hasCaptured(1) ? Typed::Load : Typed::Command;
}

}

size_t CommandSearch::add(const QStringList &words)
{
    Search search;
    for (const auto &word : words)
        search.words.push_back(wordNumber(word));
    m_searches.push_back(search);
    return m_searches.size() - 1;
}

size_t CommandSearch::wordNumber(const QString &word)
{
    // The number serves for both m_texts and m_words, so the two must grow together.
    const auto known = m_texts.indexOf(word);
    if (known >= 0)
        return known;
    m_texts.append(word);
    m_words.emplace_back(word);
    // A line is compared only with the words under its own last character: "LD|22" stands under
    // '2'.
    m_wordsByEnd[lastCharacter(word.toLatin1())].push_back(m_words.size() - 1);
    return m_words.size() - 1;
}

void CommandSearch::run(const QString &path)
{
    LineReader reader(path);
    while (!reader.atEnd()) {
        const qint64 begin = reader.nextPosition();
        const auto bytes = reader.readBytes();
        m_line = {begin, reader.nextPosition()};
        readLine(bytes);
    }
}

void CommandSearch::readLine(QByteArrayView line)
{
    if (line.startsWith(RefusalStamp))
        noteRefusal(QString::fromLatin1(line.sliced(RefusalStamp.size())).section(u'~', 0, 0));
    // A repeated load of the same overlay keeps the row open; any other line may bring a refusal,
    // a command or another load.
    if (m_attempts && !m_words[m_attempts->word].endsLine(line)) {
        m_attempts->isLastRefused |= isRefusal(line);
        const Typed typed = typedIn(line);
        // After LD 48, a refusal, LD 48 and a command, a search for two loads has met both; it
        // goes back and counts the second alone. This must precede endAttempts, which drops the
        // saved state.
        if (typed == Typed::Command)
            countLastAttemptOnly();
        if (typed != Typed::Nothing) // an overlay that the switch lacks is refused each time, and each time counts
            endAttempts();
    }
    for (const size_t word : m_wordsByEnd[lastCharacter(line)]) {
        if (!m_words[word].endsLine(line))
            continue;
        if (m_words[word].first == "LD")
            noteLoad(word);
        advance(word, m_line);
    }
}

void CommandSearch::noteLoad(size_t word)
{
    // The copy is taken before readLine hands this load to advance, so it holds the searches
    // without any load of the row.
    if (!m_attempts || m_attempts->word != word)
        m_attempts = Attempts{word, m_line, m_searches};
    m_attempts->last = m_line;
    // A new load starts clean, so a refusal is noted only when no later load of the row was
    // granted.
    m_attempts->isLastRefused = false;
}

void CommandSearch::endAttempts()
{
    if (m_attempts->isLastRefused)
        noteRefusal(QString(m_texts[m_attempts->word]).replace(u'|', u' '));
    m_attempts.reset();
}

void CommandSearch::noteRefusal(const QString &overlay)
{
    if (!m_refusedOverlays.contains(overlay))
        m_refusedOverlays.append(overlay);
}

void CommandSearch::countLastAttemptOnly()
{
    m_searches = std::move(m_attempts->before);
    advance(m_attempts->word, m_attempts->last);
}

void CommandSearch::advance(size_t word, Line line)
{
    for (auto &search : m_searches) {
        const bool waiting = search.matched < search.words.size() && search.words[search.matched] == word;
        // A line may end with more than one of the words, but it takes a search only one step
        // further.
        if (waiting && search.line.begin != line.begin) {
            search.line = line;
            ++search.matched;
        }
    }
}

CommandSearch::Line CommandSearch::found(size_t search) const
{
    const auto &wanted = m_searches[search];
    return wanted.matched == wanted.words.size() ? wanted.line : Line{};
}
