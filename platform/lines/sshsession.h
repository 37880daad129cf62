#pragma once

#include <memory>
#include <QString>

struct SshLogin {
    QString host;
    int port = 0;
    QString user;
    QString password;
};

/// One SSH connection over a socket that stands. No call blocks: each does what it can, and is made again when the
/// socket is ready.
class SshSession {
public:
    enum class Progress {
        Waiting,
        HostToCheck, ///< nothing of the user has been sent; goes on after trustHost()
        Asked, ///< by the server, for something that only the user knows; goes on after answer()
        Open,
        Ended, ///< in good order
        LoginRefused,
        Failed,
    };
    enum class Host { Known, New, Changed, NotChecked };

    struct Question {
        QString text;
        bool isSecret = false; ///< the answer is not to be seen
    };

    /// Owns the socket.
    SshSession(int socket, const SshLogin &login, const QString &knownHostsFile);
    ~SshSession();

    Progress goOnOpening();

    Host lookUpHost();
    /// "ssh-ed25519 SHA256:..."
    QString fingerprint() const;
    /// False: the file cannot be written.
    bool rememberHost();
    void trustHost();

    Question question() const;
    void answer(const QString &text);

    /// Sends what is queued and takes in what has come.
    Progress exchange();
    bool wantsToWrite() const;
    QString errorText() const;

    QByteArray unsent;
    QByteArray received;

private:
    struct Data;
    std::unique_ptr<Data> d;
};
