#include "app/terminal/script/answerwatch.h"

#include "platform/text/text.h"

qsizetype Lookout::look(const QByteArray &piece)
{
    if (m_text.isEmpty())
        return -1;
    const QByteArray bytes = m_tail + piece;
    const qsizetype start = bytes.indexOf(m_text);
    const qsizetype end = start < 0 ? -1 : start + m_text.size() - m_tail.size();
    m_count += bytes.count(m_text);
    m_tail = bytes.right(m_text.size() - 1);
    return end;
}

void RefusalWatch::look(const QByteArray &piece)
{
    const bool wasRefused = isRefused();
    const qsizetype end = qMax(m_denied.look(piece), m_inUse.look(piece));
    if (isRefused() && piece.indexOf('>', wasRefused ? 0 : end) >= 0)
        m_isShutOut = true;
}

Reply RefusalWatch::replyWith(bool isOwnPrompt) const
{
    return {.isOwnPrompt = isOwnPrompt,
        .overlayDenied = m_denied.hasSeen(),
        .overlayInUse = m_inUse.hasSeen(),
        .isShutOut = m_isShutOut};
}

AnswerWatch::AnswerWatch(const Awaited &awaited, const QByteArray &otherPrompt, Letters letters)
    : m_letters(letters)
    , m_echo(toAnsi(awaited.sent).trimmed().toUpper()) // some switches answer small letters with capitals
    , m_own(folded(toAnsi(awaited.prompt)))
    , m_other(folded(otherPrompt))
    , m_looksForRefusal(awaited.command != u"AHST") // that history may tell of old ones
{
}

void AnswerWatch::look(QByteArray piece)
{
    if (const qsizetype echoEnd = hasEcho() ? -1 : m_echo.look(piece.toUpper()); echoEnd >= 0) {
        piece.remove(0, echoEnd);
        m_own.forget();
        m_other.forget();
        m_refusal = {};
        m_hasText = false;
    }
    m_hasText |= !piece.isEmpty();
    if (m_looksForRefusal)
        m_refusal.look(piece);
    piece = folded(piece);
    m_own.look(piece);
    m_other.look(piece);
}
