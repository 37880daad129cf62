#include "platform/lines/sshsession.h"

#include "platform/lines/line.h"

#include <libssh/callbacks.h>
#include <libssh/libssh.h>
#include <QFile>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {

enum Step { Greet, CheckHost, LogIn, OpenChannel, AskForTerminal, AskForShell, Done };

int collect(ssh_session, ssh_channel, void *data, uint32_t length, int, void *received)
{
    static_cast<QByteArray *>(received)->append(static_cast<const char *>(data), length);
    return int(length);
}

}

struct SshSession::Data {
    int takeStep();

    ssh_session session = ssh_new();
    ssh_channel channel = nullptr; // freed with the session
    ssh_channel_callbacks_struct callbacks = {};
    QByteArray password;
    int step = Greet;
    bool usable = false;
    bool refused = false;
};

SshSession::SshSession(int socket, const SshLogin &login, const QString &knownHostsFile)
    : d(std::make_unique<Data>())
{
    d->password = login.password.toUtf8();
    d->callbacks.size = sizeof d->callbacks;
    d->callbacks.userdata = &received;
    d->callbacks.channel_data_function = collect;

    const auto set = [this](ssh_options_e option, const void *value) {
        return ssh_options_set(d->session, option, value) == SSH_OK;
    };
    const QByteArray hosts = QFile::encodeName(knownHostsFile).replace('%', "%%");
    const bool readUsersConfiguration = false;
    d->usable = set(SSH_OPTIONS_PROCESS_CONFIG, &readUsersConfiguration)
        && set(SSH_OPTIONS_HOST, login.host.toUtf8().constData()) && set(SSH_OPTIONS_PORT, &login.port)
        && set(SSH_OPTIONS_USER, login.user.toUtf8().constData()) && set(SSH_OPTIONS_KNOWNHOSTS, hosts.constData())
        && set(SSH_OPTIONS_GLOBAL_KNOWNHOSTS, hosts.constData()) && set(SSH_OPTIONS_FD, &socket);
    ssh_set_blocking(d->session, 0);
    if (d->usable)
        d->usable = ssh_connect(d->session) != SSH_ERROR; // from here on the library closes the socket
    else
        close(socket);
}

SshSession::~SshSession()
{
    // Not ssh_disconnect: after it the library would leave a socket open that it did not make itself.
    if (d->channel && ssh_is_connected(d->session))
        ssh_channel_close(d->channel);
    ssh_free(d->session);
}

/// SSH_OK, SSH_AGAIN or SSH_ERROR.
int SshSession::Data::takeStep()
{
    switch (step) {
    case Greet:
        return ssh_connect(session);
    case LogIn: {
        const int answer = ssh_userauth_password(session, nullptr, password.constData());
        refused = answer == SSH_AUTH_DENIED || answer == SSH_AUTH_PARTIAL;
        return answer == SSH_AUTH_SUCCESS ? SSH_OK : answer == SSH_AUTH_AGAIN ? SSH_AGAIN : SSH_ERROR;
    }
    case OpenChannel:
        if (!channel) {
            channel = ssh_channel_new(session);
            ssh_set_channel_callbacks(channel, &callbacks);
        }
        return ssh_channel_open_session(channel);
    case AskForTerminal:
        return ssh_channel_request_pty_size(channel, "vt100", TerminalColumns, TerminalRows);
    case AskForShell:
        return ssh_channel_request_shell(channel);
    default:
        return SSH_ERROR;
    }
}

SshSession::Progress SshSession::goOnOpening()
{
    for (; d->step != Done; ++d->step) {
        if (d->step == CheckHost)
            return Progress::HostToCheck;
        const int result = d->usable ? d->takeStep() : SSH_ERROR;
        const bool lost = ssh_get_status(d->session) & (SSH_CLOSED | SSH_CLOSED_ERROR);
        if (result == SSH_AGAIN && !lost)
            return Progress::Waiting;
        if (result != SSH_OK)
            return d->refused ? Progress::LoginRefused : Progress::Failed;
    }
    return Progress::Open;
}

SshSession::Host SshSession::lookUpHost()
{
    switch (ssh_session_is_known_server(d->session)) {
    case SSH_KNOWN_HOSTS_OK:
        return Host::Known;
    case SSH_KNOWN_HOSTS_UNKNOWN:
    case SSH_KNOWN_HOSTS_NOT_FOUND:
        return Host::New;
    case SSH_KNOWN_HOSTS_CHANGED:
    case SSH_KNOWN_HOSTS_OTHER: // a key of another type than the known one
        return Host::Changed;
    default:
        return Host::NotChecked;
    }
}

QString SshSession::fingerprint() const
{
    ssh_key key = nullptr;
    unsigned char *hash = nullptr;
    size_t length = 0;
    QString text;
    if (ssh_get_server_publickey(d->session, &key) == SSH_OK
        && ssh_get_publickey_hash(key, SSH_PUBLICKEY_HASH_SHA256, &hash, &length) == SSH_OK) {
        const QByteArray digits = QByteArrayView(hash, length).toByteArray().toBase64(QByteArray::OmitTrailingEquals);
        text = QString::fromLatin1(ssh_key_type_to_char(ssh_key_type(key)) + " SHA256:"_ba + digits);
    }
    ssh_clean_pubkey_hash(&hash);
    ssh_key_free(key);
    return text;
}

bool SshSession::rememberHost()
{
    return ssh_session_update_known_hosts(d->session) == SSH_OK;
}

void SshSession::trustHost()
{
    d->step = LogIn;
}

SshSession::Progress SshSession::exchange()
{
    if (!unsent.isEmpty() && !wantsToWrite()) // the library would keep all that the socket does not take
        unsent.remove(0, qMax(0, ssh_channel_write(d->channel, unsent.constData(), unsent.size())));
    const int result = ssh_channel_poll(d->channel, 0);
    if (result == SSH_EOF || ssh_channel_is_eof(d->channel))
        return Progress::Ended;
    return result == SSH_ERROR || ssh_channel_is_closed(d->channel) ? Progress::Failed : Progress::Open;
}

bool SshSession::wantsToWrite() const
{
    return ssh_get_poll_flags(d->session) & SSH_WRITE_PENDING;
}

QString SshSession::errorText() const
{
    const QString text = QString::fromUtf8(ssh_get_error(d->session)).simplified();
    return text.isEmpty() ? u"The host has closed the connection"_s : text;
}
