/*
 * Logs in to an SSH server by user ID and password over a connected socket, then carries the bytes
 * of a shell, using libssh without blocking. goOnOpening works through the steps in order and
 * returns whenever it has to wait; it also halts for the host key, until trustHost, and for a
 * question of the server, until answer. Once it reports Open, exchange sends from unsent, while
 * the library hands what arrives to collect, which adds it to received. The state between calls
 * lies in Data.
 */
#include "platform/lines/sshsession.h"

#include "platform/lines/line.h"

#include <libssh/callbacks.h>
#include <libssh/libssh.h>
#include <QFile>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {

// goOnOpening counts through these in order: CheckHost stands before LogIn so that no password
// goes to a host that has not been accepted.
enum Step { Greet, CheckHost, LogIn, OpenChannel, AskForTerminal, AskForShell, Done };

/// The servers in front of these switches are as old as the switches, and speak what the library no longer offers by
/// itself. It takes only whole lists, so its own ones are written out here. A name that it does not know it leaves out.
struct Offer {
    std::initializer_list<ssh_options_e> options;
    const char *usual; ///< the library's own list
    const char *older; ///< for servers that know nothing of the first
};

const Offer offers[] = {
    {{SSH_OPTIONS_KEY_EXCHANGE},
        "curve25519-sha256,curve25519-sha256@libssh.org,ecdh-sha2-nistp256,ecdh-sha2-nistp384,ecdh-sha2-nistp521,"
        "diffie-hellman-group18-sha512,diffie-hellman-group16-sha512,diffie-hellman-group-exchange-sha256,"
        "diffie-hellman-group14-sha256",
        "diffie-hellman-group14-sha1,diffie-hellman-group-exchange-sha1,diffie-hellman-group1-sha1"},
    {{SSH_OPTIONS_HOSTKEYS},
        "ssh-ed25519,ecdsa-sha2-nistp521,ecdsa-sha2-nistp384,ecdsa-sha2-nistp256,sk-ssh-ed25519@openssh.com,"
        "sk-ecdsa-sha2-nistp256@openssh.com,rsa-sha2-512,rsa-sha2-256",
        "ssh-rsa,ssh-dss"},
    {{SSH_OPTIONS_CIPHERS_C_S, SSH_OPTIONS_CIPHERS_S_C},
        "chacha20-poly1305@openssh.com,aes256-gcm@openssh.com,aes128-gcm@openssh.com,aes256-ctr,aes192-ctr,aes128-ctr",
        "aes256-cbc,aes192-cbc,aes128-cbc,3des-cbc"},
    {{SSH_OPTIONS_HMAC_C_S, SSH_OPTIONS_HMAC_S_C},
        "hmac-sha2-256-etm@openssh.com,hmac-sha2-512-etm@openssh.com,hmac-sha2-256,hmac-sha2-512",
        "hmac-sha1-etm@openssh.com,hmac-sha1"},
};

// Whatever is not reported as taken stays in the library's buffer, so the full length is returned.
// Normal and error output land in the same array, since the flag that tells them apart is ignored.
int collect(ssh_session, ssh_channel, void *data, uint32_t length, int, void *received)
{
    static_cast<QByteArray *>(received)->append(static_cast<const char *>(data), length);
    return int(length);
}

}

struct SshSession::Data {
    bool offerAlgorithms();
    int takeStep();
    int logIn();
    int tryQuestions(bool isPasswordWrong);
    int answerQuestions();

    ssh_session session = ssh_new();
    ssh_channel channel = nullptr; // freed with the session
    ssh_channel_callbacks_struct callbacks = {};
    QByteArray password;
    // Also set when the password was accepted as one part of the login; from then on hidden
    // questions go to the user as well.
    bool isPasswordGiven = false;
    bool asksQuestions = false; ///< the server, in place of taking the password at once
    int answered = 0; ///< of those that it has asked together
    std::optional<Question> question;
    bool hasUserAnswered = false;
    QString refusal;
    int step = Greet;
    bool usable = false;
};

SshSession::SshSession(int socket, const SshLogin &login, const QString &knownHostsFile)
    : d(std::make_unique<Data>())
{
    d->password = login.password.toUtf8();
    d->callbacks.size = sizeof d->callbacks;
    // The library keeps the address of received, so the session must stay where it was made.
    d->callbacks.userdata = &received;
    d->callbacks.channel_data_function = collect;

    const auto set = [this](ssh_options_e option, const void *value) {
        return ssh_options_set(d->session, option, value) == SSH_OK;
    };
    // The library expands % sequences in file names; doubled, the sign stands for itself: "a%20b"
    // is passed as "a%%20b".
    const QByteArray hosts = QFile::encodeName(knownHostsFile).replace('%', "%%");
    const bool readUsersConfiguration = false;
    // The chain ends at the first option that fails. The socket comes last, so that after an
    // earlier failure it is still ours to close.
    d->usable = set(SSH_OPTIONS_PROCESS_CONFIG, &readUsersConfiguration)
        && set(SSH_OPTIONS_HOST, login.host.toUtf8().constData()) && set(SSH_OPTIONS_PORT, &login.port)
        && set(SSH_OPTIONS_USER, login.user.toUtf8().constData()) && set(SSH_OPTIONS_KNOWNHOSTS, hosts.constData())
        && set(SSH_OPTIONS_GLOBAL_KNOWNHOSTS, hosts.constData()) && d->offerAlgorithms()
        && set(SSH_OPTIONS_FD, &socket);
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

bool SshSession::Data::offerAlgorithms()
{
    // SSH takes the first name on the client's list that the server also has, so the older ones,
    // put last, serve only where none of the usual ones fits. One option that fails makes the
    // whole session unusable.
    return std::ranges::all_of(offers, [this](const Offer &offer) {
        const QByteArray names = offer.usual + ","_ba + offer.older;
        return std::ranges::all_of(offer.options,
            [&](ssh_options_e option) { return ssh_options_set(session, option, names.constData()) == SSH_OK; });
    });
}

/// SSH_OK, SSH_AGAIN or SSH_ERROR.
int SshSession::Data::takeStep()
{
    switch (step) {
    case Greet:
        return ssh_connect(session);
    case LogIn:
        return logIn();
    case OpenChannel:
        // After SSH_AGAIN this step runs again and must go on with the same channel. The callbacks
        // are set before it opens, so that the first bytes of the host already reach collect.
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

int SshSession::Data::logIn()
{
    // A set of questions is half answered and must be finished before the library is called again,
    // as that call sends the answers.
    if (answered > 0)
        return answerQuestions();
    const int result = asksQuestions ? ssh_userauth_kbdint(session, nullptr, nullptr)
                                     : ssh_userauth_password(session, nullptr, password.constData());
    switch (result) {
    case SSH_AUTH_SUCCESS:
        return SSH_OK;
    case SSH_AUTH_AGAIN:
        return SSH_AGAIN;
    case SSH_AUTH_INFO:
        return answerQuestions();
    case SSH_AUTH_DENIED:
        // A refusal means a wrong password only if the server takes passwords in this way at all,
        // or if the questions were in use already. Otherwise the questions get their turn.
        return tryQuestions(asksQuestions || (ssh_userauth_list(session, nullptr) & SSH_AUTH_METHOD_PASSWORD));
    case SSH_AUTH_PARTIAL:
        isPasswordGiven = true;
        return tryQuestions(false);
    default:
        return SSH_ERROR;
    }
}

/// Many servers take a password only as the answer to a question, and refuse it before. Others want more than that.
int SshSession::Data::tryQuestions(bool isPasswordWrong)
{
    // asksQuestions is never cleared, so the switch to questions cannot repeat itself. SSH_AGAIN
    // leads to another logIn, which then takes the other method.
    if (!isPasswordWrong && !asksQuestions && (ssh_userauth_list(session, nullptr) & SSH_AUTH_METHOD_INTERACTIVE)) {
        asksQuestions = true;
        return SSH_AGAIN;
    }
    refusal = !isPasswordWrong ? u"The server wants more than a user ID and a password"_s
        : hasUserAnswered      ? u"The server refused the user ID, the password or the answer to its question"_s
                               : u"The server refused the user ID or the password"_s;
    return SSH_ERROR;
}

/// The first hidden question is the one for the password. All others are the user's.
int SshSession::Data::answerQuestions()
{
    for (; answered < ssh_userauth_kbdint_getnprompts(session); ++answered) {
        char isShown = 0;
        const char *text = ssh_userauth_kbdint_getprompt(session, answered, &isShown);
        // With the hidden prompts "Password:" and "Code:", the first finds isPasswordGiven false
        // and gets the password, and the second finds it true and goes to the user. A shown prompt
        // ends the test at once and leaves the flag as it was.
        if (isShown || std::exchange(isPasswordGiven, true)) {
            const QByteArray instruction = ssh_userauth_kbdint_getinstruction(session);
            question = {QString::fromUtf8(instruction + '\n' + text).trimmed(), !isShown};
            return SSH_AGAIN;
        }
        ssh_userauth_kbdint_setanswer(session, answered, password.constData());
    }
    // All answers are set; with answered at 0, the next logIn calls the library, which sends them.
    answered = 0;
    return SSH_AGAIN;
}

SshSession::Progress SshSession::goOnOpening()
{
    for (; d->step != Done; ++d->step) {
        if (d->step == CheckHost)
            return Progress::HostToCheck;
        const int result = d->usable ? d->takeStep() : SSH_ERROR;
        // Looked at before the result, because answerQuestions returns SSH_AGAIN with a question
        // too. answer() must be called before this method is called again.
        if (d->question)
            return Progress::Asked;
        // On a closed connection SSH_AGAIN would mean waiting for ever.
        const bool lost = ssh_get_status(d->session) & (SSH_CLOSED | SSH_CLOSED_ERROR);
        if (result == SSH_AGAIN && !lost)
            return Progress::Waiting;
        if (result != SSH_OK)
            return d->refusal.isEmpty() ? Progress::Failed : Progress::LoginRefused;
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
        // The 32 bytes of a SHA-256 hash give 43 digits, as the one "=" at the end is left out.
        const QByteArray digits = QByteArrayView(hash, length).toByteArray().toBase64(QByteArray::OmitTrailingEquals);
        text = QString::fromLatin1(ssh_key_type_to_char(ssh_key_type(key)) + " SHA256:"_ba + digits);
    }
    // Both calls accept null, so they also serve when one of the steps above failed; the text is
    // then empty.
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
    // Nothing is stored here; that is rememberHost's part. To be called only at HostToCheck, since
    // it sets the step whatever the present one is.
    d->step = LogIn;
}

SshSession::Question SshSession::question() const
{
    return d->question.value_or(Question());
}

void SshSession::answer(const QString &text)
{
    ssh_userauth_kbdint_setanswer(d->session, d->answered++, text.toUtf8().constData());
    d->question.reset();
    d->hasUserAnswered = true;
}

SshSession::Progress SshSession::exchange()
{
    // Only what the channel accepted leaves unsent; an error is negative, counts as 0 and leaves
    // it whole.
    if (!unsent.isEmpty() && !wantsToWrite()) // the library would keep all that the socket does not take
        unsent.remove(0, qMax(0, ssh_channel_write(d->channel, unsent.constData(), unsent.size())));
    // Polling makes the library read the socket, and so call collect. The end of the data is
    // tested first, because a channel that ended in order may be closed as well.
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
    if (!d->refusal.isEmpty())
        return d->refusal;
    const QString text = QString::fromUtf8(ssh_get_error(d->session)).simplified();
    return text.isEmpty() ? u"The host has closed the connection"_s : text;
}
