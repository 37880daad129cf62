#pragma once

#include "platform/lines/line.h"

#include <QTimer>

class QHostInfo;

/// What telnet, rlogin and SSH share: a connection that opens in the background, within 20 seconds.
/// Each `open` returns at once in the state Opening; it ends in Open, or with `failed` in Closed. When the other side
/// hangs up in good order, the line closes without a failure.
class PLATFORM_EXPORT NetworkLine : public Line {
    Q_OBJECT
public:
    /// The codes of `failed`.
    enum Failure {
        NetworkDown = 10050,
        Unreachable = 10051,
        ResetByPeer = 10054,
        NoBufferSpace = 10055,
        TimedOut = 10060,
        Refused = 10061,
        HostNotFound = 11001,
        OtherFailure = 11100,
        LoginRefused = 12012,
    };

    explicit NetworkLine(QObject *parent = nullptr);

    State state() const override;
    void close() override;

protected:
    enum class ClientPort { Any, Reserved };

    /// Starts to open a line that is closed.
    void connectTo(const QString &host, int port, ClientPort clientPort = ClientPort::Any);

    /// The connection stands. Its socket does not block, and belongs to the callee from now on.
    virtual void connected(int socket) = 0;
    /// Gives up the socket, if there is one, and all that belongs to its connection.
    virtual void release() = 0;

    void setOpen();
    void fail(int code, const QString &text);
    void failWith(int systemError);
    /// A host that asks for answers and takes none must not fill the memory. True: the line has failed.
    bool failIfStuck();

    QTimer m_timeLimit; ///< runs while the line opens

private:
    struct Call;

    void takeAddresses(const QHostInfo &host);
    void tryNextAddress(int lastError);
    void takeAnswer();
    void endCall();
    void shut();

    State m_state = Closed;
    Call *m_call = nullptr; ///< a child, until the connection stands
};
