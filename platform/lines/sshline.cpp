/*
 * Runs an SSH session step by step from events. Two notifiers and a timer lead to work(), which
 * calls goOnOpening() until the shell stands and exchange() afterwards. While a question box is
 * open, outlives() stops all three; an inactive m_poll thus marks the line as closed or resting.
 * Each connection has its own SshSession, whose end tells the code that waited behind a box that
 * the line was closed.
 */
#include "platform/lines/sshline.h"

#include "platform/boxes/boxes.h"
#include "platform/files/files.h"

using namespace Qt::StringLiterals;
using Progress = SshSession::Progress;

namespace {

constexpr int PollEvery = 50;

QString knownHostsFile()
{
    return workFile(u"known_hosts"_s);
}

}

SshLine::SshLine(QObject *parent)
    : NetworkLine(parent)
{
    m_poll.setInterval(PollEvery);
    // Queued, so that a round does not run inside the timer's own event. A call already queued can
    // still come after the timer has stopped, and work() drops it.
    connect(&m_poll, &QTimer::timeout, this, &SshLine::work, Qt::QueuedConnection);
    connect(&m_readable, &QSocketNotifier::activated, this, &SshLine::work);
    connect(&m_writable, &QSocketNotifier::activated, this, &SshLine::work);
}

SshLine::~SshLine()
{
    watch(false);
}

void SshLine::open(const QString &host, int port, const QString &user, const QString &password)
{
    close();
    // Set after close(), which clears the password in release(). Port 0 becomes 22.
    m_login = {host.trimmed(), port == 0 ? UsualPort : port, user, password};
    connectTo(m_login.host, m_login.port);
}

void SshLine::send(const QByteArray &bytes)
{
    if (state() != Open)
        return;
    // Only queued here; the write notifier starts the round that sends it.
    m_session->unsent += bytes;
    m_writable.setEnabled(true);
}

qint64 SshLine::unsent() const
{
    return m_session ? m_session->unsent.size() : 0;
}

QString SshLine::stateText() const
{
    const QString texts[] = {u"Not connected"_s, u"Connecting to server"_s, u"Connected to server"_s};
    return texts[state()];
}

void SshLine::connected(int socket)
{
    m_session = std::make_shared<SshSession>(socket, m_login, knownHostsFile());
    m_readable.setSocket(socket);
    m_writable.setSocket(socket);
    m_poll.start();
    // Starts the first round without waiting 50 ms, yet only after connected() has returned. The
    // timer must run by then, or work() would return at once.
    QMetaObject::invokeMethod(this, &SshLine::work, Qt::QueuedConnection);
}

void SshLine::release()
{
    watch(false);
    m_session.reset();
    m_login.password.clear();
}

void SshLine::watch(bool on)
{
    m_readable.setEnabled(on);
    // Needs a session when `on` is true. A running timer is not started again below, since that
    // would put its next round off each time.
    m_writable.setEnabled(on && m_session->wantsToWrite());
    if (!on)
        m_poll.stop();
    else if (!m_poll.isActive())
        m_poll.start();
}

void SshLine::work()
{
    if (!m_poll.isActive()) // closed meanwhile, or the user is being asked
        return;
    if (state() == Open)
        exchange();
    else
        goOnOpening();
}

void SshLine::goOnOpening()
{
    if (m_login.user.isEmpty())
        return fail(LoginRefused, u"The server needs a user ID"_s);

    switch (m_session->goOnOpening()) {
    case Progress::Waiting:
        return watch(true);
    case Progress::HostToCheck:
        return checkHost();
    case Progress::Asked:
        return passQuestionOn();
    case Progress::Open:
        watch(true);
        m_writable.setEnabled(true); // the first text may have come already
        return setOpen();
    case Progress::LoginRefused:
        return fail(LoginRefused, m_session->errorText());
    default:
        return fail(OtherFailure, m_session->errorText());
    }
}

void SshLine::checkHost()
{
    switch (m_session->lookUpHost()) {
    case SshSession::Host::Known:
        m_session->trustHost();
        return goOnOpening();
    case SshSession::Host::New:
        return askAboutHost();
    case SshSession::Host::Changed:
        return fail(OtherFailure,
            u"The key of the host %1 has changed. Somebody may be listening in. If the host was given a new key, "
            "remove its line from %2"_s.arg(m_login.host, knownHostsFile()));
    case SshSession::Host::NotChecked:
        return fail(OtherFailure, u"The key of the host cannot be checked against "_s + knownHostsFile());
    }
}

/// The opening rests behind a box. False: the line was closed there.
bool SshLine::outlives(const std::function<void()> &box)
{
    watch(false);
    m_timeLimit.stop();
    // A weak pointer, so that the session can go while the box is open. It expires also when the
    // line was closed and opened again, since connected() makes a new session.
    const std::weak_ptr<SshSession> session = m_session;
    box();
    if (session.expired())
        return false;
    // The time the user takes does not count: the opening gets its full 20 seconds again.
    m_timeLimit.start();
    return true;
}

void SshLine::askAboutHost()
{
    Answer answer = Answer::No;
    const Box box{
        .text = u"The host %1 is not known yet. The fingerprint of its key is\r\r%2\r\r"
                "Do you trust this key and want to connect?"_s.arg(m_login.host, m_session->fingerprint()),
        .icon = Icon::Question,
        .buttons = Buttons::YesNo,
        .preset = Answer::No,
    };
    if (!outlives([&] { answer = dialogs().ask(box); }))
        return;
    if (answer != Answer::Yes)
        return fail(OtherFailure, u"The key of the host was not accepted"_s);
    // Saved before it is trusted, so a key that cannot be saved ends the opening.
    if (!m_session->rememberHost())
        return fail(OtherFailure, u"The key of the host cannot be saved in "_s + knownHostsFile());
    m_session->trustHost();
    goOnOpening();
}

void SshLine::passQuestionOn()
{
    const SshSession::Question question = m_session->question();
    const Input box{.prompt = u"The host %1 asks:\r\r%2"_s.arg(m_login.host, question.text),
        .title = u"SSH Login"_s,
        .masked = question.isSecret};
    QString answer;
    if (!outlives([&] { answer = dialogs().input(box); }))
        return;
    // An empty answer is not sent on; it ends the opening.
    if (answer.isEmpty())
        return fail(LoginRefused, u"The server wants an answer to: "_s + question.text.simplified());
    m_session->answer(answer);
    goOnOpening();
}

/// The last text is handed over while the line is still open; its end is seen again on the next round.
void SshLine::exchange()
{
    const Progress progress = m_session->exchange();
    // After a failure the session has been released, so nothing below may touch it.
    if (failIfStuck())
        return;
    // If the session has ended with text left, the timer goes on, and a later round that finds
    // received empty closes the line.
    if (progress == Progress::Open) {
        watch(true);
    } else if (!m_session->received.isEmpty()) {
        m_readable.setEnabled(false); // the library may have closed the socket
        m_writable.setEnabled(false);
    } else {
        return progress == Progress::Ended ? close() : fail(ResetByPeer, m_session->errorText());
    }
    // Emptied before it is handed over, since a handler may run events and so start another round,
    // or close the line.
    arrived(std::exchange(m_session->received, {}));
}
