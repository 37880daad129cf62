#include "app/terminal/script/sender.h"

#include "platform/settings/settings.h"
#include "platform/text/text.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr int UsualPause = 100;
constexpr double LongestPause = 24 * 3600 * 1000;
/// Neither a switch nor the shell in front of one carries out a part of a line that ends so.
constexpr char Spoiler[] = ")****";

/// False: the user has erased it all again. Tab and the arrows may have brought more text than can be counted here.
bool hasLettersLeft(const QByteArray &keys)
{
    int letters = 0;
    for (const uchar key : keys) {
        if (key == '\b' || key == '\x7f')
            letters = std::max(0, letters - 1);
        else if (key < ' ')
            return true;
        else
            ++letters;
    }
    return letters > 0;
}

}

double propertyNumber(const QString &key, double missing)
{
    return Settings(u"Zarvello"_s).number(u"Properties"_s, key, missing);
}

Sender::Sender(Program &state, Lines &lines, const Console &console)
    : m_connection(state.line)
    , m_extract(state.extract)
    , m_lines(lines)
    , m_console(console)
{
}

Line &Sender::line() const
{
    return m_connection.glbUseTelnet ? m_lines.telnet() : m_connection.glbUseSsh ? m_lines.ssh() : m_lines.serial();
}

QByteArray Sender::receiveFrom(Line &line, qint64 most) const
{
    QByteArray bytes = line.receive(most);
    if (m_connection.glbForce7Bits)
        for (char &byte : bytes)
            byte = static_cast<char>(byte & 0x7f);
    bytes.removeIf([](char byte) { return byte == '\0'; });
    return bytes;
}

bool Sender::isCancelled() const
{
    return (m_extract.bScriptRunning && m_connection.glbCancelSend) || m_console.isClosing() || m_programEnds;
}

Line *Sender::lineToSendOn() const
{
    if (m_connection.glbUseTelnet && m_lines.telnet().state() != Line::Closed)
        return &m_lines.telnet();
    if (m_connection.glbUseSsh && m_lines.ssh().state() == Line::Open)
        return &m_lines.ssh();
    return m_lines.serial().state() == Line::Open ? &m_lines.serial() : nullptr;
}

void Sender::SendToSwitch(const QString &text, bool asciiDelay)
{
    Line *target = lineToSendOn();
    if (!target)
        return;

    std::optional<double> gap; // behind each character
    if (asciiDelay) {
        const QString tenths = Settings(u"Zarvello"_s).text(u"Properties"_s, u"AsciiDelay"_s, u"1000"_s);
        if (!isNumeric(tenths))
            return;
        gap = std::nearbyint(toNumber(tenths) / 10);
    } else {
        if (target == &m_lines.telnet())
            PauseTelnet(propertyNumber(u"PauseTelnet"_s, 0) / 10);
        if (text.contains(u"STAT PER")) // its overlay takes no fast typing
            gap = UsualPause;
    }

    const QByteArray bytes = toAnsi(text);
    if (bytes.endsWith('\r') && !m_halfTyped.isEmpty()) {
        if (hasLettersLeft(m_halfTyped))
            line().send(Spoiler);
        sendKeys("\r");
    }
    m_earlierReturns = m_extraReturns;
    if (!gap) {
        target->send(bytes);
        return;
    }
    for (const char character : bytes) {
        target->send(QByteArray(1, character));
        Pause(*gap);
    }
}

void Sender::wakeSwitch()
{
    ++m_extraReturns;
    SendToSwitch(u"\r"_s);
}

void Sender::sendKeys(const QByteArray &keys)
{
    line().send(keys);
    const auto returns = static_cast<int>(keys.count('\r'));
    m_extraReturns += returns;
    m_extraLetters += static_cast<int>(keys.size()) - returns;
    m_halfTyped += keys;
    m_halfTyped.remove(0, m_halfTyped.lastIndexOf('\r') + 1);
}

void Sender::Pause(double length)
{
    pauseUntil([] { return false; }, length);
}

void Sender::PauseTelnet(double length)
{
    const Line &telnet = m_lines.telnet();
    pauseUntil([&] { return telnet.state() == Line::Closed || telnet.waiting() > 0; }, length);
}

void Sender::PauseSSH(double length)
{
    const Line &ssh = m_lines.ssh();
    pauseUntil([&] { return ssh.state() != Line::Opening || ssh.waiting() > 0; }, length);
}

void Sender::pauseUntil(const Clock::Condition &done, double length)
{
    const int milliseconds = length == 0 ? UsualPause : toInt32(std::clamp(length, 0.0, LongestPause));
    if (!isCancelled() && !scriptClock().pause(milliseconds, [&] { return done() || isCancelled(); }))
        m_programEnds = true;
}

void Sender::waitUntil(const Clock::Condition &done, int milliseconds)
{
    if (!isCancelled() && !scriptClock().wait(milliseconds, [&] { return done() || isCancelled(); }))
        m_programEnds = true;
}
