#pragma once

#include "platform/lines/socketline.h"

class PLATFORM_EXPORT RloginLine : public SocketLine {
    Q_OBJECT
public:
    using SocketLine::SocketLine;

    /// The user is the local and the remote one. `terminal`: see VtDisplay::terminalName; empty means "vt100".
    /// The port is 513 unless the setting "RloginPort" of "Properties" names another.
    void open(const QString &host, const QString &user, const QString &terminal);
    void send(const QByteArray &bytes) override;

private:
    void begin() override;
    void decode(const QByteArray &bytes) override;

    QByteArray m_greeting;
};
