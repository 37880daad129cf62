/*
 * Plays a state machine kept as JSON, where each state has a prompt and its commands with a print
 * and the next state. take() echoes the bytes, endCommand() applies a due mishap, and answer()
 * looks up the rest. Output is only returned: the caller sends it and then asks hasDropped(). The
 * mishap is held by reference, so one that is spent stays spent for a later Player that gets the
 * same object.
 */
#include "tests/switch/player.h"

#include <QFile>
#include <QJsonArray>

using namespace Qt::StringLiterals;

namespace {

QFile &reportFile()
{
    static QFile file;
    return file;
}

}

bool reportTo(const QString &file)
{
    if (file == u"-")
        return reportFile().open(stdout, QIODevice::WriteOnly);
    reportFile().setFileName(file);
    return reportFile().open(QIODevice::Append);
}

void report(const char *word, const QByteArray &text)
{
    if (!reportFile().isOpen())
        return;
    // Line breaks are escaped so that each event stays one line, and the flush lets a waiting
    // reader see it at once.
    reportFile().write(word + " "_ba + QByteArray(text).replace('\n', "\\n") + '\n');
    reportFile().flush();
}

Player::Player(const QJsonObject &states, const QString &start, Mishap &mishap)
    : m_states(states)
    , m_state(start)
    , m_mishap(mishap)
{
}

QJsonObject Player::state() const
{
    return m_states[m_state].toObject();
}

QByteArray Player::prompt() const
{
    return state().value(u"prompt").toString().toLatin1();
}

QByteArray Player::greeting() const
{
    return "\r\n" + prompt();
}

QByteArray Player::take(QByteArrayView typed)
{
    QByteArray output = std::exchange(m_late, {});
    for (const char byte : typed) {
        if (byte == '\0' || hasDropped())
            continue;
        // CR LF and CR NUL count as one return, even when split between two calls.
        if (std::exchange(m_behindCr, byte == '\r') && byte == '\n')
            continue;
        if (byte == '\r') {
            output += endCommand();
            continue;
        }
        m_command += byte;
        if (m_trouble == Mishap::None && !state().value(u"secret").toBool())
            output += byte;
    }
    return output;
}

QByteArray Player::endCommand()
{
    const QByteArray command = std::exchange(m_command, {});
    report("heard", command);
    if (m_trouble == Mishap::Hang)
        return {};
    // The return only frees the held half; what was typed during the silence is not answered.
    if (std::exchange(m_trouble, Mishap::None) == Mishap::HangUntilCr)
        return m_heldBack;

    // The countdown comes last, so only matching commands lower it. From 2, the first match is
    // answered normally and the second strikes.
    if (m_mishap.kind == Mishap::None || command != m_mishap.command || --m_mishap.countdown > 0)
        return answer(command);
    // The kind is not cleared, so every later match is denied too. The state stays as it was.
    if (m_mishap.kind == Mishap::Denial)
        return "\r\nOVL309\r\n" + prompt();
    const Mishap::Kind trouble = std::exchange(m_mishap.kind, Mishap::None);
    if (trouble == Mishap::Conflict)
        return "\r\nOVERLAY CONFLICT\r\nREQ DENIED\r\n" + prompt();

    // The state moves on even if the caller never sees the whole answer.
    const QByteArray whole = answer(command);
    if (trouble == Mishap::Repeat) {
        m_late = answer({});
        return whole;
    }
    // Half of the print, without the prompt: of 100 bytes with a prompt of 4, 48 go out and 52
    // stay behind.
    const qsizetype half = (whole.size() - prompt().size()) / 2;
    if (trouble == Mishap::Loss)
        return whole.first(half);
    m_trouble = trouble;
    m_heldBack = whole.sliced(half);
    return whole.first(half);
}

QByteArray Player::answer(const QByteArray &command)
{
    const QJsonObject now = state();
    const QJsonValue known = now[u"commands"][QString::fromLatin1(command)];
    // A command that the state does not list gets its "unknown" entry.
    const QJsonArray printAndState = (known.isArray() ? known : now[u"unknown"]).toArray();
    m_state = printAndState.at(1).toString();

    QByteArray print = printAndState.at(0).toString().toLatin1();
    if (!print.isEmpty())
        print += '\n';
    // The prompt is already that of the new state. "A\nB" goes out as a line break, A and B on
    // lines of their own, and the prompt.
    return "\r\n" + print.replace('\n', "\r\n") + prompt();
}
