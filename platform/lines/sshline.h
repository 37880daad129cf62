#pragma once

#include "platform/lines/networkline.h"

/// A shell behind a password log-in. The host's key is checked against the user's "known_hosts" before the password is
/// sent: the user is asked once about a new host, and a changed key is refused.
class PLATFORM_EXPORT SshLine : public NetworkLine {
    Q_OBJECT
public:
    using NetworkLine::NetworkLine;

    /// Port 0 means 22.
    void open(const QString &host, int port, const QString &user, const QString &password);
    void send(const QByteArray &bytes) override;

    /// For a status bar: "Not connected", "Connecting to server", "Connected to server".
    QString stateText() const;

private:
    void connected() override;
    void decode(const QByteArray &bytes) override;
};
