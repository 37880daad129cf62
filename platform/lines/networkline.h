#pragma once

#include "platform/lines/line.h"

#include <memory>
#include <QTimer>

class QTcpSocket;

/// What telnet, rlogin and SSH share: a connection that opens in the background, within a time limit.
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
        TimedOut = 10060,
        Refused = 10061,
        HostNotFound = 11001,
        OtherFailure = 11100,
        LoginRefused = 12012,
    };

    explicit NetworkLine(QObject *parent = nullptr);
    ~NetworkLine() override;

    State state() const override;
    qint64 unsent() const override;
    void close() override;

    /// How long opening may take: 20 seconds unless set.
    void setTimeLimit(int milliseconds);

protected:
    void connectTo(const QString &host, int port);

    /// The connection stands.
    virtual void connected() = 0;
    /// Bytes as they came over it.
    virtual void decode(const QByteArray &bytes) = 0;

    void write(const QByteArray &bytes);
    void setOpen();
    void fail(int code, const QString &text);

private:
    State m_state = Closed;
    QTimer m_timeLimit;
};
