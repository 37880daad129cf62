/*
 * Moves bytes between a connected socket and the derived class with two notifiers. connected()
 * takes the socket over and calls begin(); read() passes each block to decode(), and write()
 * queues bytes that flush() sends as far as the system takes them. A failed sending does not end
 * the line itself: flush() drops the bytes, and read() finds the end.
 */
#include "platform/lines/socketline.h"

#include <cerrno>
#include <sys/socket.h>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {

constexpr qsizetype BlockSize = 32 * 1024; // at a time, so that the windows have their turn

bool onlyNotNow(int systemError)
{
    return systemError == EAGAIN || systemError == EINTR;
}

}

SocketLine::SocketLine(QObject *parent)
    : NetworkLine(parent)
{
    connect(&m_readable, &QSocketNotifier::activated, this, &SocketLine::read);
    connect(&m_writable, &QSocketNotifier::activated, this, &SocketLine::flush);
}

SocketLine::~SocketLine()
{
    release();
}

qint64 SocketLine::unsent() const
{
    return m_unsent.size();
}

QByteArray SocketLine::nameOrDefault(const QString &terminal)
{
    return terminal.isEmpty() ? "vt100"_ba : terminal.toLatin1();
}

void SocketLine::connected(int socket)
{
    m_socket = socket;
    m_isReset = false;
    m_readable.setSocket(socket);
    m_writable.setSocket(socket);
    m_readable.setEnabled(true);
    begin();
}

void SocketLine::release()
{
    // Off before the socket is closed, as its number can be given out again at once. A second call
    // finds -1 and closes nothing.
    m_readable.setEnabled(false);
    m_writable.setEnabled(false);
    m_unsent.clear();
    if (m_socket >= 0)
        ::close(std::exchange(m_socket, -1));
}

void SocketLine::keepUrgentData()
{
    const int on = 1;
    setsockopt(m_socket, SOL_SOCKET, SO_OOBINLINE, &on, sizeof on);
}

void SocketLine::read()
{
    // Looked at before more is read, since decode() may answer what it gets and so add to
    // m_unsent.
    if (failIfStuck())
        return;

    QByteArray bytes(BlockSize, Qt::Uninitialized);
    const ssize_t count = recv(m_socket, bytes.data(), bytes.size(), 0);
    if (count > 0)
        decode(bytes.first(count));
    else if (count == 0 && state() == Opening)
        fail(Refused, u"The host has hung up"_s);
    else if (count == 0 && m_isReset)
        failWith(ECONNRESET);
    else if (count == 0)
        close();
    else if (const int error = errno; !onlyNotNow(error))
        failWith(error);
}

void SocketLine::write(const QByteArray &bytes)
{
    m_unsent += bytes;
    flush();
}

/// A broken connection is left to read(), which first hands over what came before the break. The system tells of a
/// reset only once.
void SocketLine::flush()
{
    // Without MSG_NOSIGNAL a broken connection would raise SIGPIPE, which by default ends the
    // program.
    const ssize_t count = ::send(m_socket, m_unsent.constData(), m_unsent.size(), MSG_NOSIGNAL);
    if (count >= 0) {
        m_unsent.remove(0, count);
    } else if (const int error = errno; !onlyNotNow(error)) {
        // Kept once set, so that a later EPIPE does not hide the reset.
        m_isReset |= error == ECONNRESET;
        m_unsent.clear();
    }
    // On only while bytes are left, or an idle socket would wake the program without end. If 10000
    // of 30000 bytes go, 20000 wait for the next turn.
    m_writable.setEnabled(!m_unsent.isEmpty());
}
