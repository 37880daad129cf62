#include "tests/switch/sshwire.h"

#include "tests/switch/player.h"

#include <QFile>
#include <unistd.h>

using namespace Qt::StringLiterals;

SshHost::SshHost(const QString &keyFile)
{
    const QByteArray file = QFile::encodeName(keyFile);
    ssh_key key = nullptr;
    if (file.isEmpty() || ssh_pki_import_privkey_file(file.constData(), nullptr, nullptr, nullptr, &key) != SSH_OK) {
        ssh_pki_generate(SSH_KEYTYPE_ED25519, 0, &key);
        if (!file.isEmpty() && !QFile::exists(keyFile))
            ssh_pki_export_privkey_file(key, nullptr, nullptr, nullptr, file.constData());
    }
    char *digits = nullptr;
    ssh_pki_export_pubkey_base64(key, &digits);
    report("hostkey", ssh_key_type_to_char(ssh_key_type(key)) + " "_ba + digits);
    ssh_string_free_char(digits);

    const bool readSystemConfiguration = false;
    ssh_bind_options_set(server, SSH_BIND_OPTIONS_PROCESS_CONFIG, &readSystemConfiguration);
    ssh_bind_options_set(server, SSH_BIND_OPTIONS_IMPORT_KEY, key); // takes the key over
}

SshHost::~SshHost()
{
    ssh_bind_free(server);
}

SshWire::SshWire(const SshHost &host, int socket)
    : m_host(host)
{
    if (ssh_bind_accept_fd(host.server, m_session, dup(socket)) != SSH_OK)
        return;
    ssh_set_auth_methods(m_session, SSH_AUTH_METHOD_PASSWORD);
    setCallbacks();
    if (ssh_handle_key_exchange(m_session) != SSH_OK)
        return;

    ssh_event events = ssh_event_new();
    ssh_event_add_session(events, m_session);
    while (!m_hasShell && ssh_is_connected(m_session) && ssh_event_dopoll(events, -1) != SSH_ERROR) { }
    ssh_event_remove_session(events, m_session);
    ssh_event_free(events);
}

SshWire::~SshWire()
{
    if (m_hasShell && !m_breaksOff && ssh_is_connected(m_session))
        ssh_channel_close(m_channel);
    ssh_free(m_session);
}

void SshWire::setCallbacks()
{
    m_channelCalls.channel_pty_request_function = [](ssh_session, ssh_channel, const char *type, int columns, int, int,
                                                      int, void *) {
        report("terminal", type);
        report("columns", QByteArray::number(columns));
        return 0;
    };
    m_channelCalls.channel_shell_request_function = [](ssh_session, ssh_channel, void *self) {
        static_cast<SshWire *>(self)->m_hasShell = true;
        return 0;
    };

    m_serverCalls.auth_password_function = [](ssh_session, const char *user, const char *password, void *self) {
        return int(static_cast<SshWire *>(self)->logIn(user, password) ? SSH_AUTH_SUCCESS : SSH_AUTH_DENIED);
    };
    m_serverCalls.channel_open_request_session_function = [](ssh_session, void *self) {
        return static_cast<SshWire *>(self)->openChannel();
    };
    ssh_set_server_callbacks(m_session, &m_serverCalls);
}

bool SshWire::logIn(const QByteArray &user, const QByteArray &password)
{
    report("user", user);
    m_loggedIn = m_host.passwords.contains(user) && m_host.passwords.value(user) == password;
    return m_loggedIn;
}

ssh_channel SshWire::openChannel()
{
    if (!m_loggedIn || m_channel)
        return nullptr;
    m_channel = ssh_channel_new(m_session);
    ssh_set_channel_callbacks(m_channel, &m_channelCalls);
    return m_channel;
}

QByteArray SshWire::read()
{
    char block[4096];
    int count = 0;
    while (m_hasShell && count == 0 && ssh_channel_is_open(m_channel) && !ssh_channel_is_eof(m_channel))
        count = ssh_channel_read(m_channel, block, sizeof block, 0);
    return count > 0 ? QByteArray(block, count) : QByteArray();
}

void SshWire::write(const QByteArray &bytes)
{
    if (m_hasShell)
        ssh_channel_write(m_channel, bytes.constData(), bytes.size());
}
