/*
 * Lets the switch talk over plain descriptors, telnet, rlogin or a modem through the same read()
 * and write(). The telnet and rlogin wires build on PlainWire, while ModemWire wraps another Wire.
 * An empty result of read() means that the other side has gone, so the telnet and modem versions
 * go on reading until they have data or the line ends. Bytes that end within a telnet or modem
 * command stay in m_pending until more arrive.
 */
#include "tests/switch/wire.h"

#include "tests/switch/player.h"

#include <poll.h>
#include <QtEndian>
#include <sys/socket.h>
#include <unistd.h>

using namespace Qt::StringLiterals;

PlainWire::PlainWire(int input, int output)
    : m_input(input)
    , m_output(output)
{
}

QByteArray PlainWire::read()
{
    char block[4096];
    const ssize_t count = ::read(m_input, block, sizeof block);
    return count > 0 ? QByteArray(block, count) : QByteArray();
}

void PlainWire::write(const QByteArray &bytes)
{
    // In small blocks: a pseudo terminal that nobody holds open any more takes data until it is full, and then blocks.
    for (QByteArrayView rest = bytes; !rest.isEmpty();) {
        pollfd output = {.fd = m_output, .events = POLLOUT};
        // Waits without limit for room. A hang-up or error flag, even beside POLLOUT, ends the
        // writing, and the rest of the bytes is dropped.
        if (poll(&output, 1, -1) < 0 || output.revents != POLLOUT)
            return;
        const ssize_t count = ::write(m_output, rest.data(), qMin<qsizetype>(rest.size(), 1024));
        if (count < 0)
            return;
        rest = rest.sliced(count);
    }
}

TelnetWire::TelnetWire(int socket)
    : PlainWire(socket, socket)
{
    // WILL echo, WILL suppress go-ahead, DO terminal type, DO window size
    PlainWire::write(QByteArray::fromHex("fffb01 fffb03 fffd18 fffd1f"));
}

QByteArray TelnetWire::read()
{
    QByteArray data;
    while (data.isEmpty()) {
        const QByteArray bytes = PlainWire::read();
        if (bytes.isEmpty())
            break;
        m_pending += bytes;
        // The 1 only lets the loop begin. When takeCommand() gives 0, nothing is removed and the
        // started command waits for more bytes.
        for (qsizetype taken = 1; taken > 0 && !m_pending.isEmpty(); m_pending.remove(0, taken)) {
            if (m_pending.front() == '\xff') {
                taken = takeCommand(data);
            } else {
                data += m_pending.front();
                taken = 1;
            }
        }
    }
    return data;
}

qsizetype TelnetWire::takeCommand(QByteArray &data)
{
    if (m_pending.startsWith("\xff\xff")) {
        data += '\xff';
        return 2;
    }
    if (m_pending.startsWith("\xff\xfa")) { // a subnegotiation
        const qsizetype end = m_pending.indexOf("\xff\xf0");
        if (end < 0)
            return 0;
        // The text lies between four leading bytes and the closing FF F0: with end at 9 it is five
        // bytes long.
        if (end > 4 && m_pending[2] == '\x18')
            report("terminal", m_pending.sliced(4, end - 4));
        // The width is the two bytes behind the option: 00 50 gives 80.
        if (end > 4 && m_pending[2] == '\x1f')
            report("columns", QByteArray::number(qFromBigEndian<quint16>(m_pending.constData() + 3)));
        return end + 2;
    }
    if (m_pending.size() >= 2 && quint8(m_pending[1]) < 0xfa) // without an option
        return 2;
    if (m_pending.startsWith("\xff\xfb\x18")) // WILL terminal type: SEND it
        PlainWire::write(QByteArray::fromHex("fffa1801fff0"));
    // WILL, WONT, DO and DONT are followed by an option, so three bytes belong together.
    return m_pending.size() >= 3 ? 3 : 0;
}

void TelnetWire::write(const QByteArray &bytes)
{
    // A data byte FF is doubled, or the client would take it for the start of a command. The
    // negotiation calls PlainWire::write() directly, as its FF bytes must stay single.
    PlainWire::write(QByteArray(bytes).replace('\xff', "\xff\xff"));
}

RloginWire::RloginWire(int socket)
    : PlainWire(socket, socket)
{
    QByteArray greeting;
    while (greeting.count('\0') < 4) {
        const QByteArray bytes = PlainWire::read();
        if (bytes.isEmpty())
            return;
        greeting += bytes;
    }
    // The greeting is NUL, local name, NUL, user, NUL, terminal, NUL. Field 0 is the empty text
    // before the first NUL, and the four NULs make sure that fields 1 to 3 exist.
    const QByteArrayList fields = greeting.split('\0');
    report("localuser", fields[1]);
    report("user", fields[2]);
    report("terminal", fields[3]);
    PlainWire::write("\0"_ba);
    send(socket, "\x80", 1, MSG_OOB); // every server asks for the window size in this way
}

ModemWire::ModemWire(Wire &port)
    : m_port(port)
{
}

QByteArray ModemWire::readCommand()
{
    while (true) {
        while (!m_pending.contains('\r')) {
            const QByteArray bytes = m_port.read();
            if (bytes.isEmpty())
                return {};
            m_port.write(bytes);
            m_pending += bytes;
        }
        const qsizetype end = m_pending.indexOf('\r');
        const QByteArray command = m_pending.first(end).trimmed().toUpper();
        m_pending.remove(0, end + 1);
        if (command.startsWith("AT")) {
            report("modem", command);
            return command;
        }
    }
}

void ModemWire::say(const QByteArray &result)
{
    m_port.write("\r\n" + result + "\r\n");
}

bool ModemWire::waitForCall(const QByteArray &dialResult)
{
    m_escaped = false;
    m_pluses = 0;
    for (QByteArray command = readCommand(); !command.isEmpty(); command = readCommand()) {
        const bool dials = command.startsWith("ATD");
        say(dials ? dialResult : "OK"_ba);
        // A result such as "BUSY" leaves the modem waiting for the next command.
        if (dials && dialResult.contains("CONNECT"))
            return true;
    }
    return false;
}

void ModemWire::loseCarrier()
{
    say("NO CARRIER");
}

QByteArray ModemWire::read()
{
    QByteArray data;
    while (data.isEmpty()) {
        if (m_escaped) {
            const QByteArray command = readCommand();
            // ATO goes back to the call, ATH and a closed port end it, and other commands get OK
            // and leave the modem in command mode.
            m_escaped = !command.startsWith("ATO");
            say(m_escaped ? "OK" : "CONNECT");
            if (command.isEmpty() || command.startsWith("ATH"))
                break;
            continue;
        }
        if (m_pending.isEmpty() && (m_pending = m_port.read()).isEmpty())
            break;
        // Pluses are held back, even across reads, until it is clear whether three come in a row:
        // in "a+b" the "+" comes out together with the "b". What stands behind "+++" stays in
        // m_pending for readCommand().
        for (; !m_pending.isEmpty() && !m_escaped; m_pending.remove(0, 1)) {
            if (m_pending.front() != '+') {
                data += QByteArray(std::exchange(m_pluses, 0), '+') + m_pending.front();
            } else if (++m_pluses == 3) {
                m_pluses = 0;
                m_escaped = true;
                report("modem", "+++");
                say("OK");
            }
        }
    }
    return data;
}

void ModemWire::write(const QByteArray &bytes)
{
    m_port.write(bytes);
}
