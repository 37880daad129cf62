#include "app/logprep/commandsearch.h"

#include "platform/files/files.h"

namespace {

/// The last character that a word may end with, in capitals.
unsigned char lastCharacter(QByteArrayView line)
{
    const auto text = withoutFillers(line);
    if (text.isEmpty())
        return 0;
    const char last = text.back();
    return last >= 'a' && last <= 'z' ? last - 'a' + 'A' : last;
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
    const auto known = m_texts.indexOf(word);
    if (known >= 0)
        return known;
    m_texts.append(word);
    m_words.emplace_back(word);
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
        for (const size_t word : m_wordsByEnd[lastCharacter(bytes)])
            if (m_words[word].endsLine(bytes))
                advance(word);
    }
}

void CommandSearch::advance(size_t word)
{
    for (auto &search : m_searches) {
        const bool waiting = search.matched < search.words.size() && search.words[search.matched] == word;
        if (waiting && search.line.begin != m_line.begin) {
            search.line = m_line;
            ++search.matched;
        }
    }
}

CommandSearch::Line CommandSearch::found(size_t search) const
{
    const auto &wanted = m_searches[search];
    return wanted.matched == wanted.words.size() ? wanted.line : Line{};
}
