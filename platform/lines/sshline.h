#pragma once

#include "platform/lines/networkline.h"
#include "platform/lines/sshsession.h"

#include <functional>
#include <memory>
#include <QSocketNotifier>

/// A shell behind a password log-in. The host's key is checked against the user's "known_hosts" before the password is
/// sent: the user is asked once about a new host, and a changed key is refused. What the host wants to know beyond the
/// password, the user is asked in a box.
class PLATFORM_EXPORT SshLine : public NetworkLine {
    Q_OBJECT
public:
    static constexpr int UsualPort = 22;

    explicit SshLine(QObject *parent = nullptr);
    ~SshLine() override;

    /// Port 0 means the usual one.
    void open(const QString &host, int port, const QString &user, const QString &password);
    void send(const QByteArray &bytes) override;
    qint64 unsent() const override;

    /// For a status bar: "Not connected", "Connecting to server", "Connected to server".
    QString stateText() const;

private:
    void connected(int socket) override;
    void release() override;

    void work();
    void goOnOpening();
    void checkHost();
    bool outlives(const std::function<void()> &box);
    void askAboutHost();
    void passQuestionOn();
    void exchange();
    void watch(bool on);

    SshLogin m_login;
    std::shared_ptr<SshSession> m_session;
    QSocketNotifier m_readable{QSocketNotifier::Read};
    QSocketNotifier m_writable{QSocketNotifier::Write};
    QTimer m_poll; ///< what the library has read ahead wakes no notifier
};
