#pragma once

#include "platform/lines/networkline.h"

#include <QSocketNotifier>

/// A network line that reads and writes its socket itself.
class PLATFORM_EXPORT SocketLine : public NetworkLine {
    Q_OBJECT
public:
    explicit SocketLine(QObject *parent = nullptr);
    ~SocketLine() override;

    qint64 unsent() const override;

protected:
    /// The connection stands, and nothing has gone over it yet.
    virtual void begin() = 0;
    /// Bytes as they came over it.
    virtual void decode(const QByteArray &bytes) = 0;

    void write(const QByteArray &bytes);
    /// From now on urgent bytes are read in their place; otherwise they are dropped.
    void keepUrgentData();

    /// What is told to a host when no terminal was chosen.
    static QByteArray nameOrDefault(const QString &terminal);

private:
    void connected(int socket) final;
    void release() final;
    void read();
    void flush();

    int m_socket = -1;
    bool m_isReset = false; ///< as sending has found out
    QByteArray m_unsent;
    QSocketNotifier m_readable{QSocketNotifier::Read};
    QSocketNotifier m_writable{QSocketNotifier::Write};
};
