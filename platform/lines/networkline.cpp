#include "platform/lines/networkline.h"

#include <fcntl.h>
#include <QNetworkProxy>
#include <QPointer>
#include <QTcpSocket>

using namespace Qt::StringLiterals;

namespace {

constexpr int DefaultTimeLimit = 20'000;
constexpr int HighestPort = 65535;

int failureOf(QAbstractSocket::SocketError error)
{
    switch (error) {
    case QAbstractSocket::ConnectionRefusedError:
        return NetworkLine::Refused;
    case QAbstractSocket::HostNotFoundError:
        return NetworkLine::HostNotFound;
    case QAbstractSocket::SocketTimeoutError:
        return NetworkLine::TimedOut;
    case QAbstractSocket::NetworkError:
        return NetworkLine::Unreachable;
    default:
        return NetworkLine::OtherFailure;
    }
}

/// Only a privileged user gets one; the socket of any other stays unbound.
void bindReservedPort(QTcpSocket &socket)
{
    for (quint16 port = 1023; port >= 512; --port)
        if (socket.bind(port, QAbstractSocket::DontShareAddress)
            || socket.error() != QAbstractSocket::AddressInUseError)
            break;
    if (socket.state() != QAbstractSocket::BoundState)
        socket.abort();
}

}

NetworkLine::NetworkLine(QObject *parent)
    : Line(parent)
{
    m_timeLimit.setSingleShot(true);
    m_timeLimit.setInterval(DefaultTimeLimit);
    connect(&m_timeLimit, &QTimer::timeout, this, [this] { fail(TimedOut, u"The host does not answer"_s); });
}

Line::State NetworkLine::state() const
{
    return m_state;
}

void NetworkLine::setTimeLimit(int milliseconds)
{
    m_timeLimit.setInterval(milliseconds);
}

void NetworkLine::connectTo(const QString &host, int port, ClientPort clientPort)
{
    receive();
    auto *socket = m_connecting = new QTcpSocket(this);
    socket->setProxy(QNetworkProxy::NoProxy);
    if (clientPort == ClientPort::Reserved)
        bindReservedPort(*socket);

    // A failure comes from the event loop, never out of open().
    const auto failLater = [this, attempt = QPointer(socket)](int code, const QString &text) {
        QTimer::singleShot(0, this, [this, attempt, code, text] {
            if (attempt && attempt == m_connecting)
                fail(code, text);
        });
    };
    connect(socket, &QTcpSocket::connected, this, &NetworkLine::takeOverSocket);
    connect(socket, &QTcpSocket::errorOccurred, this, [socket, failLater](QAbstractSocket::SocketError error) {
        failLater(failureOf(error), socket->errorString());
    });

    m_state = Opening;
    m_timeLimit.start();
    Q_EMIT stateChanged(Opening);
    if (socket != m_connecting)
        return;
    if (port < 1 || port > HighestPort)
        failLater(OtherFailure, u"There is no port %1"_s.arg(port));
    else
        socket->connectToHost(host.trimmed(), port);
}

/// QTcpSocket finds the host and tries its addresses. The traffic does without it: it cannot tell a reset from an
/// orderly end, announces no data while a handler waits, and the SSH library wants the socket for itself.
void NetworkLine::takeOverSocket()
{
    m_connecting->setSocketOption(QAbstractSocket::LowDelayOption, 1);
    m_connecting->setSocketOption(QAbstractSocket::KeepAliveOption, 1);
    const int socket = fcntl(int(m_connecting->socketDescriptor()), F_DUPFD_CLOEXEC, 0);
    if (socket < 0)
        return fail(OtherFailure, qt_error_string());
    stopConnecting();
    connected(socket);
}

void NetworkLine::stopConnecting()
{
    if (QTcpSocket *socket = std::exchange(m_connecting, nullptr)) {
        socket->disconnect(this);
        socket->abort();
        socket->deleteLater();
    }
}

void NetworkLine::setOpen()
{
    m_timeLimit.stop();
    m_state = Open;
    Q_EMIT stateChanged(Open);
}

void NetworkLine::shut()
{
    m_timeLimit.stop();
    stopConnecting();
    release();
    m_state = Closed;
}

void NetworkLine::close()
{
    if (m_state == Closed)
        return;
    shut();
    Q_EMIT stateChanged(Closed);
}

void NetworkLine::fail(int code, const QString &text)
{
    shut();
    const QPointer alive(this); // the handler may show a box, behind which the line's window goes
    Q_EMIT failed(code, text);
    if (alive && m_state == Closed)
        Q_EMIT stateChanged(Closed);
}
