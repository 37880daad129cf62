#include "app/terminal/script/listloops.h"

namespace {

/// A group runs from two lines above its word to the next "END" or "*". Of several that are open the first is served.
constexpr std::array<QStringView, 5> groupWords = {u"TNFORMG", u"TNFORDECT", u"CUSTNO", u"ACDN_CUST", u"TNFORVDECT"};

}

ListLoops::ListLoops(const QList<ScriptLine> &script, const ExtractionData &extract)
    : m_script(script)
    , m_extract(extract)
{
}

qsizetype ListLoops::lineAfter(const QString &command, qsizetype line)
{
    const QString word = command.toUpper();
    const auto group = std::ranges::find(groupWords, word == u"ACDN_DN" ? QStringView(u"ACDN_CUST") : word);
    if (group != groupWords.end())
        m_isGroupOpen[group - groupWords.begin()] = true;
    else
        line -= linesToRepeat(word);

    const QString next = m_script.value(line + 1).sCommand;
    return next == u"END" || next == u"*" ? lineAfterGroup(line) : line + 1;
}

/// The word's own is the last of them.
qsizetype ListLoops::linesToRepeat(const QString &word)
{
    const auto list = placeInList(word, m_extract, positions);
    if (!list || list->isAtEnd())
        return 0;
    return word == u"MISPNO" ? 3 : 1;
}

qsizetype ListLoops::lineAfterGroup(qsizetype line)
{
    const auto open = std::ranges::find(m_isGroupOpen, true);
    if (open == m_isGroupOpen.end())
        return line + 1;

    const QStringView word = groupWords[open - m_isGroupOpen.begin()];
    if (const auto list = placeInList(word, m_extract, positions); list->isAtEnd()) {
        list->position = 0; // a later group goes through the list again
        *open = false;
        return line + 1;
    }
    for (qsizetype start = line; start >= 0; --start)
        if (m_script[start].sCommand.toUpper() == word)
            return start - 2;
    return line + 1;
}
