/*
 * Plays the server's side of SSH through libssh, on sockets that are already connected. SshHost
 * sets up the key and the algorithms once, for any number of sessions. The constructor of SshWire
 * then runs one session through key exchange, log-in and channel up to the shell; the callbacks
 * mark the progress in m_loggedIn, m_channel and m_hasShell. Only then do read() and write() carry
 * data. A wire keeps a reference to its host, which must outlive it.
 */
#include "tests/switch/sshwire.h"

#include "tests/switch/player.h"

#include <QFile>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {

// Each entry replaces the library's own list, so a client that offers none of these cannot agree
// on a connection.
constexpr std::pair<ssh_bind_options_e, const char *> OldAlgorithms[] = {
    {SSH_BIND_OPTIONS_KEY_EXCHANGE, "diffie-hellman-group1-sha1"},
    {SSH_BIND_OPTIONS_HOSTKEY_ALGORITHMS, "ssh-rsa"},
    {SSH_BIND_OPTIONS_CIPHERS_C_S, "aes128-cbc"},
    {SSH_BIND_OPTIONS_CIPHERS_S_C, "aes128-cbc"},
    {SSH_BIND_OPTIONS_HMAC_C_S, "hmac-sha1"},
    {SSH_BIND_OPTIONS_HMAC_S_C, "hmac-sha1"},
};

}

SshHost::SshHost(const QString &keyFile, bool isOld)
{
    const QByteArray file = QFile::encodeName(keyFile);
    ssh_key key = nullptr;
    if (file.isEmpty() || ssh_pki_import_privkey_file(file.constData(), nullptr, nullptr, nullptr, &key) != SSH_OK) {
        // The old server needs RSA, because "ssh-rsa" is the only host key algorithm in its table.
        // An Ed25519 key has a fixed size, hence 0.
        ssh_pki_generate(isOld ? SSH_KEYTYPE_RSA : SSH_KEYTYPE_ED25519, isOld ? 2048 : 0, &key);
        // A file that exists but cannot be read as a key is not overwritten; the new key then
        // lasts for this run only.
        if (!file.isEmpty() && !QFile::exists(keyFile))
            ssh_pki_export_privkey_file(key, nullptr, nullptr, nullptr, file.constData());
    }
    char *digits = nullptr;
    ssh_pki_export_pubkey_base64(key, &digits);
    report("hostkey", ssh_key_type_to_char(ssh_key_type(key)) + " "_ba + digits);
    ssh_string_free_char(digits);

    const bool readSystemConfiguration = false;
    // Otherwise the machine's libssh settings could change which algorithms are offered.
    ssh_bind_options_set(server, SSH_BIND_OPTIONS_PROCESS_CONFIG, &readSystemConfiguration);
    ssh_bind_options_set(server, SSH_BIND_OPTIONS_IMPORT_KEY, key); // takes the key over
    if (isOld)
        for (const auto &[option, names] : OldAlgorithms)
            ssh_bind_options_set(server, option, names);
}

SshHost::~SshHost()
{
    ssh_bind_free(server);
}

SshWire::SshWire(const SshHost &host, int socket)
    : m_host(host)
{
    // The session closes the descriptor it is given, so it gets a duplicate and the caller's
    // socket stays open. After a failure here or in the key exchange m_hasShell stays false, so
    // read() gives nothing and write() does nothing.
    if (ssh_bind_accept_fd(host.server, m_session, dup(socket)) != SSH_OK)
        return;
    ssh_set_auth_methods(
        m_session, m_host.questions.isEmpty() ? SSH_AUTH_METHOD_PASSWORD : SSH_AUTH_METHOD_INTERACTIVE);
    // Before the key exchange, so that no request of the client finds the session without them.
    setCallbacks();
    if (ssh_handle_key_exchange(m_session) != SSH_OK)
        return;

    ssh_event events = ssh_event_new();
    ssh_event_add_session(events, m_session);
    // The callbacks run inside this call. It waits without a limit, until the client has its shell
    // or the connection ends.
    while (!m_hasShell && ssh_is_connected(m_session) && ssh_event_dopoll(events, -1) != SSH_ERROR) { }
    ssh_event_remove_session(events, m_session);
    ssh_event_free(events);
}

SshWire::~SshWire()
{
    // Closing the channel tells the client of the end, which breakOff() is there to prevent.
    // ssh_free() releases the channel along with the session.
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

    // With questions set, this callback stays empty and a plain password is refused.
    if (m_host.questions.isEmpty())
        m_serverCalls.auth_password_function = [](ssh_session, const char *user, const char *password, void *self) {
            return int(static_cast<SshWire *>(self)->logIn(user, password) ? SSH_AUTH_SUCCESS : SSH_AUTH_DENIED);
        };
    const auto takeMessage = [](ssh_session, ssh_message message, void *self) {
        const bool isForQuestions = ssh_message_type(message) == SSH_REQUEST_AUTH
            && ssh_message_subtype(message) == int(SSH_AUTH_METHOD_INTERACTIVE);
        if (isForQuestions)
            static_cast<SshWire *>(self)->askOrLogIn(message);
        return isForQuestions ? 0 : 1; // 1: the library refuses it
    };
    ssh_set_message_callback(m_session, takeMessage, this);
    m_serverCalls.channel_open_request_session_function = [](ssh_session, void *self) {
        return static_cast<SshWire *>(self)->openChannel();
    };
    // The library keeps pointers to the callback structures and to this object, so neither may
    // move while the session lives.
    ssh_set_server_callbacks(m_session, &m_serverCalls);
}

bool SshWire::logIn(const QByteArray &user, const QByteArray &password)
{
    report("user", user);
    // Without contains(), an unknown user with an empty password would match the empty default of
    // value().
    m_loggedIn = m_host.passwords.contains(user) && m_host.passwords.value(user) == password;
    return m_loggedIn;
}

/// All questions come at once. Any answer will do for those behind the password.
void SshWire::askOrLogIn(ssh_message message)
{
    // The first message starts the log-in and gets the questions; the next one brings the answers.
    // Those come without the user's name, so it is kept in m_user.
    if (!ssh_message_auth_kbdint_is_response(message)) {
        m_user = ssh_message_auth_user(message);
        QList<const char *> texts;
        for (const QByteArray &question : m_host.questions)
            texts += question.constData();
        // Zeros ask the client not to show what is typed, for any of the questions.
        QByteArray isShown(texts.size(), 0);
        ssh_message_auth_interactive_request(
            message, "", "", static_cast<unsigned>(texts.size()), texts.data(), isShown.data());
        return;
    }
    // Answer 0 is the password and is left to logIn(). With three questions, answers 1 and 2 are
    // reported here.
    for (int answer = 1; answer < ssh_userauth_kbdint_getnanswers(m_session); ++answer)
        report("answer", ssh_userauth_kbdint_getanswer(m_session, answer));
    if (logIn(m_user, ssh_userauth_kbdint_getanswer(m_session, 0)))
        ssh_message_auth_reply_success(message, 0);
    else
        ssh_message_reply_default(message);
}

ssh_channel SshWire::openChannel()
{
    // Null refuses the channel: nobody gets one before the log-in, nor a second one in the same
    // session.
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
    // Waits until there is data, so an empty result means that the client is gone, the channel has
    // ended or reading failed.
    while (m_hasShell && count == 0 && ssh_channel_is_open(m_channel) && !ssh_channel_is_eof(m_channel))
        count = ssh_channel_read(m_channel, block, sizeof block, 0);
    return count > 0 ? QByteArray(block, count) : QByteArray();
}

void SshWire::write(const QByteArray &bytes)
{
    if (m_hasShell)
        ssh_channel_write(m_channel, bytes.constData(), bytes.size());
}
