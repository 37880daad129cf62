/*
 * Resolves a host name and tries its addresses one by one until a non-blocking TCP connection
 * stands. connectTo() starts the lookup, takeAddresses() sorts the result, tryNextAddress() dials,
 * and takeAnswer() moves on to the next address or hands the socket to connected(). The state of
 * an attempt lives in a Call, so an answer that comes late finds its Call gone or replaced. One
 * timer, started in connectTo() and stopped in setOpen() or shut(), limits lookup, connection and
 * log-in together.
 */
#include "platform/lines/networkline.h"

#include <cerrno>
#include <netdb.h>
#include <netinet/tcp.h>
#include <QCoreApplication>
#include <QHostInfo>
#include <QPointer>
#include <QSocketNotifier>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {

constexpr int TimeLimit = 20'000;
constexpr int HighestPort = 65535;
constexpr qint64 MostUnsent = 4 * 1024 * 1024;

int failureOf(int systemError)
{
    switch (systemError) {
    case ECONNREFUSED:
        return NetworkLine::Refused;
    case ECONNRESET:
    case EPIPE:
        return NetworkLine::ResetByPeer;
    case ETIMEDOUT:
        return NetworkLine::TimedOut;
    case ENETDOWN:
        return NetworkLine::NetworkDown;
    case ENETUNREACH:
    case EHOSTUNREACH:
        return NetworkLine::Unreachable;
    default:
        return NetworkLine::OtherFailure;
    }
}

/// Only a privileged user gets one; the socket of any other stays unbound.
void bindReservedPort(int socket, const addrinfo &peer)
{
    for (quint16 port = 1023; port >= 512; --port) {
        const sockaddr_in ip4 = {.sin_family = AF_INET, .sin_port = htons(port)};
        const sockaddr_in6 ip6 = {.sin6_family = AF_INET6, .sin6_port = htons(port)};
        const void *own = peer.ai_family == AF_INET ? static_cast<const void *>(&ip4) : &ip6;
        // Goes down from 1023 only while ports are in use: with 1023 taken it tries 1022, but a
        // missing right ends the search at the first try.
        if (bind(socket, static_cast<const sockaddr *>(own), peer.ai_addrlen) == 0 || errno != EADDRINUSE)
            return;
    }
}

}

/// The way to a connection. It is a plain socket, since QTcpSocket cannot tell a reset from an orderly end, announces
/// no data while a handler waits, and cannot try a second address from a reserved port.
struct NetworkLine::Call : QObject {
    ~Call() override { hangUp(); }

    /// 0: under way.
    int dial(const QHostAddress &address);
    int takeSocket();
    void hangUp();

    int port = 0;
    ClientPort clientPort = ClientPort::Any;
    QList<QHostAddress> untried;
    int firstError = 0;
    int socket = -1;
    QSocketNotifier answered{QSocketNotifier::Write};
};

int NetworkLine::Call::dial(const QHostAddress &address)
{
    const addrinfo wanted = {.ai_flags = AI_NUMERICHOST | AI_NUMERICSERV, .ai_socktype = SOCK_STREAM};
    addrinfo *peer = nullptr;
    // Numeric only, so no name is looked up and nothing blocks; it builds the socket address for
    // either family.
    if (getaddrinfo(qPrintable(address.toString()), QByteArray::number(port).constData(), &wanted, &peer) != 0)
        return EINVAL;
    const auto freePeer = qScopeGuard([peer] { freeaddrinfo(peer); });

    socket = ::socket(peer->ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (socket < 0)
        return errno;
    const int on = 1;
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    setsockopt(socket, SOL_SOCKET, SO_KEEPALIVE, &on, sizeof on);
    if (clientPort == ClientPort::Reserved)
        bindReservedPort(socket, *peer);
    // A non-blocking connect normally reports EINPROGRESS. After another error the socket stays in
    // the Call, and the hangUp() of the next round closes it.
    if (::connect(socket, peer->ai_addr, peer->ai_addrlen) != 0 && errno != EINPROGRESS)
        return errno;
    answered.setSocket(socket);
    answered.setEnabled(true);
    return 0;
}

int NetworkLine::Call::takeSocket()
{
    // The notifier must be off before the descriptor is closed or handed on, or it would watch a
    // number that is no longer its own.
    answered.setEnabled(false);
    return std::exchange(socket, -1);
}

void NetworkLine::Call::hangUp()
{
    if (socket >= 0)
        ::close(takeSocket());
}

NetworkLine::NetworkLine(QObject *parent)
    : Line(parent)
{
    m_timeLimit.setSingleShot(true);
    m_timeLimit.setInterval(TimeLimit);
    connect(&m_timeLimit, &QTimer::timeout, this, [this] { fail(TimedOut, u"The host does not answer"_s); });
}

Line::State NetworkLine::state() const
{
    return m_state;
}

void NetworkLine::connectTo(const QString &host, int port, ClientPort clientPort)
{
    receive();
    Call *call = m_call = new Call;
    call->setParent(this);
    call->port = port;
    call->clientPort = clientPort;
    connect(&call->answered, &QSocketNotifier::activated, this, &NetworkLine::takeAnswer);
    // Qt never frees a handler whose receiver is gone when the answer comes, so the receiver is not the call.
    QHostInfo::lookupHost(host.trimmed(), qApp, [this, asking = QPointer<Call>(call)](const QHostInfo &found) {
        // The Call is a child of the line: if the line is gone, `asking` is null and `this` is not
        // touched. Comparing with m_call also drops the answer for a Call that still waits for its
        // deletion.
        if (asking && asking == m_call)
            takeAddresses(found);
    });

    m_state = Opening;
    m_timeLimit.start();
    Q_EMIT stateChanged(Opening);
}

void NetworkLine::takeAddresses(const QHostInfo &host)
{
    if (host.addresses().isEmpty())
        return fail(HostNotFound, u"Host not found"_s);
    if (m_call->port < 1 || m_call->port > HighestPort)
        return fail(OtherFailure, u"There is no port %1"_s.arg(m_call->port));
    m_call->untried = host.addresses();
    // IPv4 first: an address that leads nowhere would use up the time.
    std::ranges::stable_sort(m_call->untried, {}, &QHostAddress::protocol);
    tryNextAddress(0);
}

void NetworkLine::tryNextAddress(int lastError)
{
    do {
        m_call->hangUp();
        // The first error is the one reported: if the first address refuses and the second is
        // unreachable, the code is Refused. The 0 of the first call leaves the place free.
        if (m_call->firstError == 0)
            m_call->firstError = lastError;
        if (m_call->untried.isEmpty())
            return failWith(m_call->firstError);
        lastError = m_call->dial(m_call->untried.takeFirst());
    } while (lastError != 0);
}

void NetworkLine::takeAnswer()
{
    int error = 0;
    socklen_t size = sizeof error;
    // Writable means only that the attempt is over; SO_ERROR tells how, with 0 for success.
    getsockopt(m_call->socket, SOL_SOCKET, SO_ERROR, &error, &size);
    if (error != 0)
        return tryNextAddress(error);
    // Taken out first, so that the hangUp() in endCall() finds -1 and leaves the connection
    // standing.
    const int socket = m_call->takeSocket();
    endCall();
    connected(socket);
}

void NetworkLine::endCall()
{
    if (Call *call = std::exchange(m_call, nullptr)) {
        call->hangUp();
        // Not deleted at once, since takeAnswer() runs inside a signal of the Call's own notifier.
        call->deleteLater();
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
    endCall();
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
    // All is released before the signal, so a handler can open the line again at once; the state
    // is then Opening, and Closed is not announced.
    shut();
    Q_EMIT failed(code, text);
    if (m_state == Closed) // the handler may open it again
        Q_EMIT stateChanged(Closed);
}

void NetworkLine::failWith(int systemError)
{
    fail(failureOf(systemError), qt_error_string(systemError));
}

bool NetworkLine::failIfStuck()
{
    const bool isStuck = unsent() > MostUnsent;
    if (isStuck)
        fail(NoBufferSpace, u"The host takes no data"_s);
    return isStuck;
}
