/*
 * Speaks Telnet over a socket. decode passes each received byte to take, whose state in m_expect
 * outlasts a read, so commands may arrive in pieces; the text of one read is gathered and
 * delivered together. Commands go through takeCommand to negotiate, which answers the host and
 * notes in m_ours and m_theirs which options are in force. These in turn decide how send and take
 * treat a CR.
 */
#include "platform/lines/telnetline.h"

using namespace Qt::StringLiterals;

namespace {

constexpr qsizetype LongestRequest = 1024; // a subnegotiation that never ends must not swallow the session

// RFC 854, and the options of RFC 856, 857, 858, 1091 and 1073.
enum Command : quint8 { SE = 240, SB = 250, WILL, WONT, DO, DONT, IAC };
enum Option : quint8 { Binary = 0, Echo = 1, SuppressGoAhead = 3, TerminalType = 24, WindowSize = 31 };
enum TerminalTypeWord : quint8 { Is, Send };

QByteArray bytesOf(std::initializer_list<int> codes)
{
    QByteArray bytes;
    for (const int code : codes)
        bytes += char(code);
    return bytes;
}

QByteArray escaped(QByteArray data)
{
    return data.replace(char(IAC), bytesOf({IAC, IAC}));
}

bool weCan(quint8 option)
{
    return option == Binary || option == SuppressGoAhead || option == TerminalType || option == WindowSize;
}

bool theyMay(quint8 option)
{
    return option == Binary || option == Echo || option == SuppressGoAhead;
}

}

void TelnetLine::open(const QString &host, int port, const QString &terminal)
{
    close();
    m_terminal = nameOrDefault(terminal);
    connectTo(host, port == 0 ? UsualPort : port);
}

/// The host begins every negotiation: a terminal server that speaks none gets no byte that the user did not send.
void TelnetLine::begin()
{
    m_expect = Expect::Data;
    m_ours.reset();
    m_theirs.reset();
    keepUrgentData(); // it is a byte of a command
    setOpen();
}

void TelnetLine::send(const QByteArray &bytes)
{
    if (state() != Open)
        return;
    QByteArray data = escaped(bytes);
    // Each CR gets a NUL after it, and the second replacement takes it away again before an LF: CR
    // LF turns into CR NUL LF and back into CR LF.
    if (!m_ours[Binary]) // in text a CR never stands alone
        data.replace('\r', "\r\0"_ba).replace("\r\0\n"_ba, "\r\n");
    write(data);
}

void TelnetLine::decode(const QByteArray &bytes)
{
    QByteArray data;
    data.reserve(bytes.size());
    for (const char byte : bytes)
        take(quint8(byte), data);
    arrived(data);
}

void TelnetLine::take(quint8 byte, QByteArray &data)
{
    switch (std::exchange(m_expect, Expect::Data)) {
    case Expect::DataAfterCr:
        // The NUL that pads a CR is dropped; any other byte is treated as usual, so an IAC here
        // still starts a command.
        if (byte == 0 && !m_theirs[Binary])
            break;
        [[fallthrough]];
    case Expect::Data:
        if (byte == IAC) {
            m_expect = Expect::Command;
            break;
        }
        data += char(byte);
        if (byte == '\r')
            m_expect = Expect::DataAfterCr;
        break;
    case Expect::Command:
        takeCommand(byte, data);
        break;
    case Expect::Option:
        negotiate(m_verb, byte);
        break;
    case Expect::Request:
        m_request += char(byte);
        // At the limit m_expect stays at Data, and the rest counts as text.
        if (m_request.size() < LongestRequest)
            m_expect = byte == IAC ? Expect::RequestCommand : Expect::Request;
        break;
    case Expect::RequestCommand:
        // Of a doubled IAC the first is already in m_request, so the second is skipped. Any other
        // byte ends the request, whose last byte is then that IAC; hence startsWith.
        if (byte == IAC)
            m_expect = Expect::Request;
        else if (m_ours[TerminalType] && m_request.startsWith(bytesOf({TerminalType, Send})))
            tell(TerminalType, char(Is) + m_terminal);
        break;
    }
}

void TelnetLine::takeCommand(quint8 command, QByteArray &data)
{
    if (command == IAC) {
        data += char(IAC);
    } else if (command == SB) {
        m_request.clear();
        m_expect = Expect::Request;
    } else if (command >= WILL) {
        m_verb = command;
        m_expect = Expect::Option;
    }
}

/// What is in force already gets no answer, or both sides would confirm it for ever.
void TelnetLine::negotiate(quint8 verb, quint8 option)
{
    const bool aboutUs = verb == DO || verb == DONT;
    const bool wanted = verb == DO || verb == WILL;
    // A reference into the bitset, not a copy: the assignment below changes the option itself. DO
    // 24 sets m_ours[24] and is answered with WILL 24; DO 1 is answered with WONT 1 and leaves it
    // unset.
    auto inForce = (aboutUs ? m_ours : m_theirs)[option];
    if (inForce == wanted)
        return;

    inForce = wanted && (aboutUs ? weCan(option) : theyMay(option));
    const Command yes = aboutUs ? WILL : DO;
    const Command no = aboutUs ? WONT : DONT;
    write(bytesOf({IAC, inForce ? yes : no, option}));
    // Each size takes two bytes, the high one first; the 0 holds while the sizes stay below 256.
    if (inForce && option == WindowSize)
        tell(WindowSize, bytesOf({0, TerminalColumns, 0, TerminalRows}));
}

void TelnetLine::tell(quint8 option, const QByteArray &value)
{
    write(bytesOf({IAC, SB, option}) + escaped(value) + bytesOf({IAC, SE}));
}
