#pragma once

#include "app/terminal/script/promptwait.h"

/// Looks for a text in what comes piece by piece, and keeps no more than it needs for that.
class Lookout {
public:
    explicit Lookout(const QByteArray &text = {})
        : m_text(text)
    {
    }

    /// Where in this piece the text ends for the first time; -1: nowhere. An empty text is never found.
    qsizetype look(const QByteArray &piece);

    qsizetype count() const { return m_count; }
    bool hasSeen() const { return m_count > 0; }
    bool isEmpty() const { return m_text.isEmpty(); }
    void forget() { *this = Lookout(m_text); }

private:
    QByteArray m_text;
    QByteArray m_tail;
    qsizetype m_count = 0;
};

/// Looks for an overlay that is refused. The switch is then back at its ">", and the prompt of the overlay never comes.
class RefusalWatch {
public:
    void look(const QByteArray &piece);

    bool isRefused() const { return m_denied.hasSeen() || m_inUse.hasSeen(); }
    bool isShutOut() const { return m_isShutOut; }
    Reply replyWith(bool isOwnPrompt) const;

private:
    Lookout m_denied{"OVL309"};
    Lookout m_inUse{"OVERLAY CONFLICT"};
    bool m_isShutOut = false;
};

/// Follows the answer to a command. What stands before the echo of the command belongs to an earlier one.
class AnswerWatch {
public:
    enum Letters { AsTheyAre, InAnyCase };

    AnswerWatch(const Awaited &awaited, const QByteArray &otherPrompt, Letters letters = AsTheyAre);

    void look(QByteArray piece);

    bool hasText() const { return m_hasText; }
    bool hasOwnPrompt() const { return m_own.hasSeen(); }
    bool hasOtherPrompt() const { return m_other.hasSeen(); }
    qsizetype promptCount() const { return m_own.count() + m_other.count(); }
    const RefusalWatch &refusal() const { return m_refusal; }

    bool hasEcho() const { return m_echo.hasSeen(); }
    /// An empty line has none that could be told from another one's.
    bool expectsEcho() const { return !m_echo.isEmpty(); }

private:
    QByteArray folded(const QByteArray &text) const { return m_letters == InAnyCase ? text.toUpper() : text; }

    Letters m_letters;
    Lookout m_echo;
    Lookout m_own;
    Lookout m_other;
    RefusalWatch m_refusal;
    bool m_looksForRefusal;
    bool m_hasText = false;
};
