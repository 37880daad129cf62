#pragma once

#include "tests/switch/wire.h"

#include <libssh/callbacks.h>
#include <libssh/server.h>
#include <QHash>

/// An SSH server with a key of its own.
class SshHost {
public:
    /// The key is kept in this file, if one is named. Reports the public key. An old server knows only the algorithms
    /// that newer clients have given up.
    SshHost(const QString &keyFile, bool isOld);
    ~SshHost();
    Q_DISABLE_COPY_MOVE(SshHost)

    ssh_bind server = ssh_bind_new();
    QHash<QByteArray, QByteArray> passwords; ///< by user
    QByteArrayList questions; ///< the first one for the password, which is taken in no other way then
};

/// Reports each try to log in, the answers to its questions, and the terminal's type and size.
class SshWire : public Wire {
public:
    /// Returns when the client has its shell, or has gone. Does not own the socket.
    SshWire(const SshHost &host, int socket);
    ~SshWire() override;
    Q_DISABLE_COPY_MOVE(SshWire)

    QByteArray read() override;
    void write(const QByteArray &bytes) override;
    /// The client will not be told of the end.
    void breakOff() { m_breaksOff = true; }

private:
    void setCallbacks();
    bool logIn(const QByteArray &user, const QByteArray &password);
    void askOrLogIn(ssh_message message);
    ssh_channel openChannel();

    const SshHost &m_host;
    ssh_server_callbacks_struct m_serverCalls = {.size = sizeof m_serverCalls, .userdata = this};
    ssh_channel_callbacks_struct m_channelCalls = {.size = sizeof m_channelCalls, .userdata = this};
    ssh_session m_session = ssh_new();
    ssh_channel m_channel = nullptr;
    QByteArray m_user; ///< who is being asked
    bool m_loggedIn = false;
    bool m_hasShell = false;
    bool m_breaksOff = false;
};
