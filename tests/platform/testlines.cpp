/*
 * Drives every kind of line, over the network and over a serial port, against a simulated switch
 * or a bare TCP server whose bytes the test writes, and compares received text, states, failure
 * codes and what the other end reports. A test starts its host first, then opens a line to it with
 * lineTo, or with call if the opening itself is under test. Received text is taken only up to an
 * expected end, so each step begins where the previous one stopped. Settings and known hosts live
 * in a folder that init renews, so no test sees those of another.
 */
#include "platform/files/files.h"
#include "platform/lines/rloginline.h"
#include "platform/lines/serialline.h"
#include "platform/lines/sshline.h"
#include "platform/lines/telnetline.h"
#include "platform/settings/settings.h"
#include "platform/windows/windows.h"
#include "tests/support/answers.h"
#include "tests/support/linecounters.h"
#include "tests/switch/testswitch.h"

#include <fcntl.h>
#include <libssh/libssh.h>
#include <QDataStream>
#include <QDir>
#include <QSignalSpy>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTemporaryDir>
#include <QTest>
#include <sys/stat.h>
#include <termios.h>
#include <unistd.h>

using namespace Qt::StringLiterals;

Q_DECLARE_METATYPE(TestSwitch::Carrier)

namespace {

// Milliseconds. It bounds each wait here and is also the opening limit of a line unless a test
// gives a shorter one.
constexpr int Patience = 60'000;

// False means that the state was not reached within Patience.
bool reaches(const Line &line, Line::State state)
{
    return waitFor([&] { return line.state() == state; }, Patience);
}

/// What comes up to the end of a text.
QByteArray through(Line &line, const QByteArray &end)
{
    QByteArray data;
    const auto hasCome = [&] {
        // Taking single bytes leaves whatever follows the end for the next call: with "a>b"
        // waiting and the end ">", this gives "a>" and "b" stays in the line.
        while (line.waiting() > 0 && !data.endsWith(end))
            data += line.receive(1);
        // A closed line ends the wait too. The result then lacks the end, as it does after a
        // timeout, so callers have to compare the text.
        return data.endsWith(end) || line.state() == Line::Closed;
    };
    waitFor(hasCome, Patience);
    return data;
}

// The result begins with the echo of the command if the other end echoes. An empty command sends a
// lone CR.
QByteArray ask(Line &line, const QString &command, const QByteArray &prompt)
{
    line.send(command.toLatin1() + '\r');
    return through(line, prompt);
}

/// Opens a line that waits so long for its host.
template <class Kind> std::unique_ptr<NetworkLine> opening(int timeLimit, const auto &...arguments)
{
    // The using-declaration makes the inherited time limit accessible here. It has to be set
    // before open, so that the attempt runs with it.
    struct Timed : Kind {
        using Kind::m_timeLimit;
    };
    auto line = std::make_unique<Timed>();
    line->m_timeLimit.setInterval(timeLimit);
    line->open(arguments...);
    return line;
}

/// A line of a network kind that is opening.
std::unique_ptr<NetworkLine> call(TestSwitch::Carrier carrier, const QString &host, int port,
    const QString &user = u"2000"_s, const QString &password = u"secret"_s, int timeLimit = Patience)
{
    // Telnet has no login of its own, so user and password go unused.
    if (carrier == TestSwitch::Telnet)
        return opening<TelnetLine>(timeLimit, host, port, u"vt220"_s);
    if (carrier == TestSwitch::Ssh)
        return opening<SshLine>(timeLimit, host, port, user, password);
    // The open of an rlogin line takes no port. It has to be in the settings before the line
    // opens.
    Settings(u"Zarvello"_s).setText(u"Properties"_s, u"RloginPort"_s, QString::number(port));
    return opening<RloginLine>(timeLimit, host, user, u"vt220"_s);
}

/// A line to the switch, behind its first prompt.
std::unique_ptr<Line> lineTo(const TestSwitch &pbx, TestSwitch::Carrier carrier)
{
    std::unique_ptr<Line> line;
    // Both serial kinds open with the default setup. The result is not looked at, so a failure
    // shows only in the text that a test then misses.
    if (carrier == TestSwitch::Modem || carrier == TestSwitch::Direct) {
        auto serial = std::make_unique<SerialLine>();
        serial->open({});
        line = std::move(serial);
    } else {
        // Without the key among the known hosts, the line would ask a question that nobody here
        // answers.
        if (carrier == TestSwitch::Ssh)
            pbx.makeKnown();
        line = call(carrier, pbx.host(), pbx.port(), pbx.user(), pbx.password());
    }
    // The modem has to dial before the switch can be heard. What follows the word CONNECT, such as
    // the speed, is taken together with the prompt below.
    if (carrier == TestSwitch::Modem)
        ask(*line, u"ATDT5551234"_s, "CONNECT");
    // With the prompt gone, the first ask of a test gets just its own echo and answer.
    through(*line, ">");
    return line;
}

/// The code with which an opening line fails; 0: it did not.
int failureOf(Line &line, QString *text = nullptr)
{
    // The spy starts only here, after open has returned. A failure signalled within open would be
    // missed and count as none.
    const QSignalSpy failures(&line, &Line::failed);
    // Exactly one failure has to be signalled. None, two or a timeout give 0, and the text stays
    // untouched.
    if (!waitFor([&] { return line.state() != Line::Opening; }, Patience) || failures.size() != 1)
        return 0;
    if (text)
        *text = failures[0][1].toString();
    // A failure counts only if it has also closed the line.
    return line.state() == Line::Closed ? failures[0][0].toInt() : 0;
}

/// A host whose every byte the test writes.
class Host : public QTcpServer {
public:
    // No port is given, so the system picks a free one, which serverPort tells.
    Host() { listen(QHostAddress::LocalHost); }

    QTcpSocket &caller()
    {
        // The first caller is kept and returned from then on. The socket belongs to the server and
        // goes with it.
        if (!m_caller && waitFor([this] { return hasPendingConnections(); }, Patience))
            m_caller = nextPendingConnection();
        // There is no socket to refer to, so the whole program ends here.
        if (!m_caller)
            qFatal("Nobody called");
        return *m_caller;
    }

    QByteArray read(qint64 count)
    {
        // The count is a minimum: everything that has arrived is returned, so surplus bytes show
        // up in a comparison. After a timeout it may be less.
        waitFor([&] { return caller().bytesAvailable() >= count; }, Patience);
        return caller().readAll();
    }

private:
    QTcpSocket *m_caller = nullptr;
};

/// What an SSH client names in its first message: key exchanges, kinds of host key, ciphers and checksums each way.
QList<QByteArrayList> algorithmsOfferedTo(
    Host &host, const std::function<void()> &goOn = [] {})
{
    // That makes 22 bytes ahead of the first list of names.
    constexpr int Header = 4 + 1 + 1 + 16; // length, padding, kind of message, random bytes
    // This drives a client that does not work by the event loop. It has to start before caller
    // waits for its connection, and is called again at each poll to carry it on.
    goOn();
    // The host has to introduce itself before the client goes on to its list of algorithms.
    host.caller().write("SSH-2.0-New\r\n");
    QByteArray data;
    QList<QByteArrayList> lists;
    const auto areComplete = [&] {
        goOn();
        data += host.caller().readAll();
        // Until the line end is there, indexOf gives -1 and the slice starts at 0, which is still
        // in range.
        QDataStream message(data.sliced(data.indexOf('\n') + 1)); // behind the client's version
        message.skipRawData(Header);
        // Each poll parses everything anew, so the lists of an incomplete attempt have to go.
        lists.clear();
        // An SSH name list is a big-endian 32-bit length and its bytes, which is just how
        // QDataStream reads a QByteArray. A cut message sets the status and ends the loop with
        // fewer than six lists.
        for (QByteArray names; lists.size() < 6 && !(message >> names).status();)
            lists += names.split(',');
        return lists.size() == 6;
    };
    waitFor(areComplete, Patience);
    for (QByteArrayList &list : lists)
        list.removeIf([](const QByteArray &name) { // these are no algorithms
            // Such a marker at the end of a short list would stand elsewhere in a longer one and
            // upset a comparison of their beginnings.
            return name.isEmpty() || name == "ext-info-c" || name.startsWith("kex-strict");
        });
    return lists;
}

void addNetworkKinds()
{
    QTest::addColumn<TestSwitch::Carrier>("carrier");
    QTest::newRow("telnet") << TestSwitch::Telnet;
    QTest::newRow("rlogin") << TestSwitch::Rlogin;
    QTest::newRow("SSH") << TestSwitch::Ssh;
}

void addAllKinds()
{
    // This also adds the column, which has to exist before the rows below.
    addNetworkKinds();
    QTest::newRow("modem") << TestSwitch::Modem;
    QTest::newRow("direct") << TestSwitch::Direct;
}

// Counts for the whole process, including sockets that a test holds itself, so only differences
// between two calls tell something.
qsizetype openSockets()
{
    // Sockets are no regular files and are listed only with System.
    const QFileInfoList descriptors = QDir(u"/proc/self/fd"_s).entryInfoList(QDir::Files | QDir::System);
    // The target is given as an absolute path with "socket:" and a number at its end, hence a
    // search within it.
    return std::ranges::count_if(
        descriptors, [](const QFileInfo &link) { return link.symLinkTarget().contains(u"socket:"); });
}

}

class TestLines : public QObject {
    Q_OBJECT

private Q_SLOTS:
    // Runs before each row of each test. The old folder is removed before the new one is made. The
    // work folder has a blank and a percent sign in its name, so a path that is expanded like a
    // format on its way would no longer lead there.
    void init()
    {
        m_work.emplace();
        setFolders(m_work->path(), m_work->filePath(u"100% work"_s));
    }

    void session_data() { addAllKinds(); }
    void session();
    void handlerMayWaitForMore_data() { addAllKinds(); }
    void handlerMayWaitForMore();
    void dropKeepsWhatCame_data();
    void dropKeepsWhatCame();
    void hangEndsWithCr();

    void failsToOpen_data() { addNetworkKinds(); }
    void failsToOpen();
    void silentHost_data();
    void silentHost();
    void hostThatTakesNothing_data() { addNetworkKinds(); }
    void hostThatTakesNothing();
    void closesWithoutTrace_data() { addNetworkKinds(); }
    void closesWithoutTrace();

    void telnetNegotiation_data();
    void telnetNegotiation();
    void rloginRefusal();

    void sshAsksOnceAboutNewHost();
    void sshSendsNoPasswordToDoubtfulHost();
    void sshClosedBehindQuestion();
    void sshWrongPassword();
    void sshToHostThatSpeaksNone();
    void sshToOldHost();
    void sshMeetsNewHostsAsBefore();
    void sshQuestions_data();
    void sshQuestions();

    void serialPortMissingOrBusy();
    void serialPortOfOthers();
    void serialSetupWhileOpen();
    void serialErrorsAreCounted();
    void serialDeviceGoes();
    void modemHangsUp();

private:
    std::optional<QTemporaryDir> m_work;
};

// Holds a whole conversation from login to logout, which has to look the same over each carrier.
void TestLines::session()
{
    QFETCH(TestSwitch::Carrier, carrier);
    const TestSwitch pbx({.name = u"large-older"_s, .carrier = carrier, .start = u"logged off"_s});
    const auto line = lineTo(pbx, carrier);

    QCOMPARE(ask(*line, u"LOGI "_s + pbx.user(), "PASS? "), "LOGI " + pbx.user().toLatin1() + "\r\nPASS? ");
    // The password is not echoed: the answer begins with the line end alone.
    QCOMPARE(ask(*line, pbx.password(), "\n>"), "\r\nTTY 00 LOGGED IN\r\n>");
    ask(*line, u"LD 22"_s, "\nREQ");
    QVERIFY(ask(*line, u"ISS"_s, "\nREQ").contains("\r\nVERSION "));
    ask(*line, u"****"_s, "\n>");
    // These bytes are special on the way: 0xFF starts a command in telnet, 0xE9 needs the eighth
    // bit, and 0x11 is XON in software flow control. All three have to reach the switch and come
    // back as data.
    QCOMPARE(ask(*line, u"\xff\xe9\x11"_s, "\n>"), "\xff\xe9\x11\r\nOVL014\r\n>");
    QVERIFY(ask(*line, u"LOGO"_s, "\n>").contains("LOGGED OUT"));

    QCOMPARE(pbx.heard(),
        QStringList(
            {u"LOGI "_s + pbx.user(), pbx.password(), u"LD 22"_s, u"ISS"_s, u"****"_s, u"\xff\xe9\x11"_s, u"LOGO"_s}));
    QCOMPARE(line->waiting(), 0);
    QCOMPARE(line->unsent(), 0);
    // The user goes out twice, as the local and as the remote name, followed by the terminal with
    // its speed.
    if (carrier == TestSwitch::Rlogin)
        QCOMPARE(pbx.reported("localuser") + pbx.reported("user") + pbx.reported("terminal"),
            QStringList({pbx.user(), pbx.user(), u"vt220/9600"_s}));
    // These two protocols can tell the width of the window, which the switch then reports.
    if (carrier == TestSwitch::Telnet || carrier == TestSwitch::Ssh)
        QCOMPARE(pbx.reported("columns"), {u"160"_s});
}

/// The answer is paced, so that it comes in pieces while the first handler still runs.
void TestLines::handlerMayWaitForMore()
{
    QFETCH(TestSwitch::Carrier, carrier);
    const TestSwitch pbx({.carrier = carrier, .start = u"idle"_s, .bytesPerSecond = 100});
    const auto line = lineTo(pbx, carrier);

    // Empty until the handler has finished, which tells a handler still waiting from one that got
    // nothing.
    std::optional<QByteArray> answer;
    // The handler waits inside the signal, and more data may signal again meanwhile. A single-shot
    // connection is cut before its handler runs, so the handler is not entered twice.
    connect(
        line.get(), &Line::received, this, [&] { answer = through(*line, "\n>"); }, Qt::SingleShotConnection);
    // Not with ask, which would compete with the handler for the bytes. At 100 bytes a second the
    // 15 bytes of the answer take about 0.15 seconds.
    line->send("WHAT\r");
    QVERIFY(waitFor([&] { return answer.has_value(); }, Patience));
    QCOMPARE(*answer, "WHAT\r\nOVL014\r\n>");
}

void TestLines::dropKeepsWhatCame_data()
{
    QTest::addColumn<TestSwitch::Carrier>("carrier");
    QTest::addColumn<bool>("resets");
    for (const bool resets : {false, true}) {
        QTest::addRow("telnet, reset %d", resets) << TestSwitch::Telnet << resets;
        QTest::addRow("rlogin, reset %d", resets) << TestSwitch::Rlogin << resets;
        QTest::addRow("SSH, reset %d", resets) << TestSwitch::Ssh << resets;
    }
}

void TestLines::dropKeepsWhatCame()
{
    QFETCH(TestSwitch::Carrier, carrier);
    QFETCH(bool, resets);
    const TestSwitch pbx({.carrier = carrier, .start = u"idle"_s, .dropAt = u"WHAT"_s, .resets = resets});
    const auto line = lineTo(pbx, carrier);
    // Both signals go into one list, so that their order is checked too.
    QStringList events;
    connect(line.get(), &Line::failed, this, [&](int code) { events += QString::number(code); });
    connect(line.get(), &Line::stateChanged, this, [&](Line::State state) { events += u"state %1"_s.arg(state); });

    line->send("WHAT\r");
    QVERIFY(reaches(*line, Line::Closed));
    // A reset is signalled as a failure before the line changes to Closed, which is 0. An orderly
    // end is no failure.
    QCOMPARE(events.join(u", "), resets ? u"10054, state 0"_s : u"state 0"_s);
    // What came before the end stays readable in a closed line, in portions or at once: 4 bytes
    // here, then the other 5.
    QCOMPARE(line->receive(4), "WHAT");
    QCOMPARE(line->receive(), "\r\nOVL");
    // A closed line drops what it is given instead of keeping it for later.
    line->send("more");
    QCOMPARE(line->unsent(), 0);
}

void TestLines::hangEndsWithCr()
{
    // The first WHAT is answered in full, the second stops in the middle of its answer until the
    // switch is woken.
    const TestSwitch pbx({.start = u"idle"_s, .hangAt = u"WHAT"_s, .occurrence = 2, .wakes = true});
    const auto line = lineTo(pbx, TestSwitch::Telnet);
    QCOMPARE(ask(*line, u"WHAT"_s, ">"), "WHAT\r\nOVL014\r\n>");
    QCOMPARE(ask(*line, u"WHAT"_s, "OVL"), "WHAT\r\nOVL");
    QCOMPARE(line->waiting(), 0);
    // The empty command sends just a CR. The rest of the answer follows without an echo of it.
    QCOMPARE(ask(*line, {}, ">"), "014\r\n>");
}

void TestLines::failsToOpen()
{
    QFETCH(TestSwitch::Carrier, carrier);
    QTcpSocket deaf; // holds a port on which nobody listens
    QVERIFY(deaf.bind(QHostAddress::LocalHost));
    // The temporary line lives until the comparison is done, so failureOf can wait on it.
    QCOMPARE(failureOf(*call(carrier, TestSwitch::host(), deaf.localPort())), NetworkLine::Refused);
    QCOMPARE(failureOf(*call(carrier, u"no..name"_s, 23)), NetworkLine::HostNotFound); // no name server is asked
    // Cut to 16 bits, 65559 would be 23 and reach a valid port. It has to fail instead.
    QCOMPARE(failureOf(*call(carrier, TestSwitch::host(), 65536 + 23)), NetworkLine::OtherFailure);
}

// Telnet has no row, as its protocol needs no answer from the host before data may flow.
void TestLines::silentHost_data()
{
    QTest::addColumn<TestSwitch::Carrier>("carrier");
    QTest::newRow("rlogin") << TestSwitch::Rlogin;
    QTest::newRow("SSH") << TestSwitch::Ssh;
}

void TestLines::silentHost()
{
    QFETCH(TestSwitch::Carrier, carrier);
    // It listens, so the connection itself succeeds, but it writes nothing.
    const Host host;
    QCOMPARE(failureOf(*call(carrier, TestSwitch::host(), host.serverPort(), u"2000"_s, u"secret"_s, 200)),
        NetworkLine::TimedOut);
}

/// It is too slow in answering to read on.
void TestLines::hostThatTakesNothing()
{
    QFETCH(TestSwitch::Carrier, carrier);
    const TestSwitch pbx({.carrier = carrier, .start = u"idle"_s, .bytesPerSecond = 20});
    const auto line = lineTo(pbx, carrier);
    const QSignalSpy failures(line.get(), &Line::failed);
    // At 20 bytes a second, 32 MiB would take more than 19 days. The line has to give up with a
    // failure rather than hold the backlog.
    line->send(QByteArray(32 * 1024 * 1024, 'A'));
    QVERIFY(reaches(*line, Line::Closed));
    // Reading by value gives 0 if nothing was signalled, so the comparison fails instead of
    // reaching beyond the list.
    QCOMPARE(failures.value(0).value(0).toInt(), int{NetworkLine::NoBufferSpace});
    QCOMPARE(line->unsent(), 0);
}

void TestLines::closesWithoutTrace()
{
    QFETCH(TestSwitch::Carrier, carrier);
    const TestSwitch pbx({.carrier = carrier, .start = u"idle"_s});
    // Counted after the switch has started, so that sockets made for it are not taken for those of
    // a line.
    const qsizetype before = openSockets();

    const auto opening = call(carrier, pbx.host(), pbx.port());
    const QSignalSpy failures(opening.get(), &Line::failed);
    // Closed before the event loop runs again, in the middle of opening.
    opening->close();

    // A second line to the same host has to work, and its waits give leftovers of the first one
    // time to show.
    const auto open = lineTo(pbx, carrier);
    // One more, not two: the line closed while opening holds no socket.
    QCOMPARE(openSockets(), before + 1);
    open->close();
    QCOMPARE(openSockets(), before);
    QCOMPARE(opening->state(), Line::Closed);
    // Closing a line oneself is not signalled as a failure.
    QCOMPARE(failures.size(), 0);
}

void TestLines::telnetNegotiation_data()
{
    QTest::addColumn<QByteArray>("fromHost");
    QTest::addColumn<QByteArray>("data");
    QTest::addColumn<QByteArray>("toHost"); // the answers, then a CR and a CR LF as they are sent

    // The columns are hexadecimal. Blanks only group them, as fromHex skips them.
    const auto row = [](const char *name, const QByteArray &fromHost, const QByteArray &data, const char *toHost) {
        QTest::newRow(name) << QByteArray::fromHex(fromHost) << QByteArray::fromHex(data)
                            << QByteArray::fromHex(toHost);
    };
    // CR NUL stands for a bare CR, a doubled ff for one ff byte, and the command fff1 vanishes. A
    // lone CR is sent as CR NUL, too.
    row("none", "41 0d00 42 0d0a ffff fff1", "41 0d 42 0d0a ff", "0d00 0d0a");
    // Once both directions are binary, the NUL behind a CR is data, and a CR is sent without one.
    row("binary", "fffd00 fffb00 0d00", "0d00", "fffb00 fffd00 0d 0d0a");
    // fb is WILL, fd DO, fc WONT and fe DONT. The host's WILL for echo is answered with DO, its DO
    // with WONT.
    row("the host echoes, we do not", "fffb01 fffd01", "", "fffd01 fffc01 0d00 0d0a");
    // The first two are refused. The last two only confirm what is off already and get no answer,
    // as answering confirmations could go on forever.
    row("others are refused", "fffd22 fffb05 fffe22 fffc05", "", "fffc22 fffe05 0d00 0d0a");
    row("each change is answered once", "fffd03 fffd03 fffe03 fffe03", "", "fffb03 fffc03 0d00 0d0a");
    // The agreement is followed at once by the size: 00a0 is 160 columns, 0018 is 24 rows.
    row("window size", "fffd1f", "", "fffb1f fffa1f00a00018fff0 0d00 0d0a");
    // The host asks with 01 and gets 00 and the name: 7674323230 is "vt220".
    row("terminal type", "fffd18 fffa1801fff0", "", "fffb18 fffa1800 7674323230 fff0 0d00 0d0a");
    // Within a subnegotiation ffff is a data byte, so only fff0 ends it. Nothing of it reaches the
    // data, and nothing is answered.
    row("unknown subnegotiation", "41 fffa27 01 ffff 02 fff0 42", "41 42", "0d00 0d0a");
    // After 1024 bytes without an end the line gives up the subnegotiation, and the next byte, 41,
    // is data again.
    row("endless subnegotiation", "fffa" + "20"_ba.repeated(1024) + "41", "41", "0d00 0d0a");
}

void TestLines::telnetNegotiation()
{
    QFETCH(QByteArray, fromHost);
    QFETCH(QByteArray, data);
    QFETCH(QByteArray, toHost);
    Host host;
    const auto line = call(TestSwitch::Telnet, TestSwitch::host(), host.serverPort());

    // Otherwise the system could join the single bytes into larger packets.
    host.caller().setSocketOption(QAbstractSocket::LowDelayOption, 1);
    // The full stop marks the end. It occurs in no row, and once it has been read, all commands
    // before it have been handled.
    for (const char byte : fromHost + '.') { // commands are cut anywhere
        host.caller().putChar(byte);
        host.caller().flush();
        QCoreApplication::processEvents();
    }
    QCOMPARE(through(*line, "."), data + '.');
    // Sent only now, so that these bytes follow the answers to the commands.
    line->send("\r");
    line->send("\r\n");
    QCOMPARE(host.read(toHost.size()).toHex(), toHost.toHex());
}

void TestLines::rloginRefusal()
{
    Host host;
    const auto line = call(TestSwitch::Rlogin, TestSwitch::host(), host.serverPort(), u"0"_s);
    // The bars stand for NUL bytes. Written as an escape, a NUL before the user "0" would swallow
    // that digit as part of an octal number.
    const QByteArray greeting = "|0|0|vt220/9600|"_ba.replace('|', '\0');
    QCOMPARE(host.read(greeting.size()), greeting);
    // Sending the greeting does not open the line; it still waits for the host's verdict.
    QCOMPARE(line->state(), Line::Opening);

    // A first byte of 1 instead of 0 is a refusal, with its reason as text behind it.
    host.caller().write("\001Permission denied.\r\n");
    QString text;
    QCOMPARE(failureOf(*line, &text), NetworkLine::LoginRefused);
    QVERIFY(text.endsWith(u"Permission denied."));
}

void TestLines::sshAsksOnceAboutNewHost()
{
    const TestSwitch pbx({.carrier = TestSwitch::Ssh});
    Answers answers;
    answers.expect(u"The host 127.0.0.1 is not known yet"_s, Answer::Yes);
    SshLine line;
    // Just one question is expected, so the second round has to find the key that the first one
    // stored.
    for (int round = 0; round < 2; ++round) {
        line.open(pbx.host(), pbx.port(), pbx.user(), pbx.password());
        QCOMPARE(through(line, "$ "), "\r\n$ ");
    }
    // The reported key is its kind, a blank and the key in base 64.
    const QByteArray key = QByteArray::fromBase64(pbx.reported("hostkey")[0].section(u' ', 1).toLatin1());
    // The 32 bytes of a SHA-256 hash make 44 characters in base 64, the last a padding sign that
    // fingerprints leave out.
    const QByteArray hash = QCryptographicHash::hash(key, QCryptographicHash::Sha256).toBase64().chopped(1);
    QVERIFY(answers.shown[0].text.contains(u"ssh-ed25519 SHA256:"_s + QString::fromLatin1(hash)));
    // Confirming the box without a choice must not accept a key.
    QCOMPARE(answers.shown[0].preset, Answer::No);
}

void TestLines::sshSendsNoPasswordToDoubtfulHost()
{
    const TestSwitch pbx({.carrier = TestSwitch::Ssh});
    const auto reasonOfFailure = [&] {
        QString text;
        failureOf(*call(TestSwitch::Ssh, pbx.host(), pbx.port(), pbx.user(), pbx.password()), &text);
        return text;
    };
    Answers answers;
    answers.expect(u"is not known yet"_s, Answer::No);
    QCOMPARE(reasonOfFailure(), u"The key of the host was not accepted"_s);
    // A refused key must not be stored, or the next call would accept it silently.
    QVERIFY(!QFile::exists(workFile(u"known_hosts"_s)));

    // Used only for its key, which is stored under the address of the first switch, so that the
    // host seems to have changed.
    const TestSwitch other({.carrier = TestSwitch::Ssh});
    writeWholeFile(workFile(u"known_hosts"_s),
        u"[127.0.0.1]:%1 %2\n"_s.arg(pbx.port()).arg(other.reported("hostkey")[0]).toLatin1());
    QVERIFY(reasonOfFailure().contains(u"has changed"));

    // Both connections have to be over first, or a user name that arrives late would escape the
    // next check.
    QVERIFY(waitFor([&] { return pbx.reported("ended").size() == 2; }, Patience));
    QCOMPARE(pbx.reported("user"), QStringList());
}

void TestLines::sshClosedBehindQuestion()
{
    const TestSwitch pbx({.carrier = TestSwitch::Ssh});
    struct Closing : Dialogs {
        Answer ask(const Box &) override
        {
            // Destroys the line while it is still waiting for this answer. After the return it
            // must not touch its own members.
            line.reset();
            return Answer::Yes;
        }
        std::unique_ptr<Line> line;
    } user;
    setDialogs(&user);
    user.line = call(TestSwitch::Ssh, pbx.host(), pbx.port(), pbx.user(), pbx.password());
    const bool ended = waitFor([&] { return !pbx.reported("ended").isEmpty(); }, Patience);
    // Put back before the checks: a failing one returns at once, and the dialogs would point to an
    // object that is gone.
    setDialogs(nullptr);
    QVERIFY(ended && !user.line);
    QCOMPARE(pbx.reported("user"), QStringList());
}

void TestLines::sshWrongPassword()
{
    const TestSwitch pbx({.carrier = TestSwitch::Ssh});
    pbx.makeKnown();
    QString text;
    QCOMPARE(failureOf(*call(TestSwitch::Ssh, pbx.host(), pbx.port(), pbx.user(), u"guess"_s), &text),
        NetworkLine::LoginRefused);
    QCOMPARE(text, u"The server refused the user ID or the password"_s);
    QCOMPARE(failureOf(*call(TestSwitch::Ssh, pbx.host(), pbx.port(), {}, pbx.password())), NetworkLine::LoginRefused);
}

void TestLines::sshToHostThatSpeaksNone()
{
    // One host hangs up without a word. The other sends a proper version, then noise whose first
    // four bytes would be a packet length of over two thousand million.
    for (const QByteArray &noise : {""_ba, "SSH-2.0-Noise\r\n"_ba + "\x93\x07noise"_ba.repeated(500)}) {
        Host host;
        const auto line = call(TestSwitch::Ssh, TestSwitch::host(), host.serverPort());
        // The client's version shows that it is connected before the host speaks.
        QVERIFY(host.read(4).startsWith("SSH-"));
        host.caller().write(noise);
        // Written data still goes out before the socket closes. The line hears of it only in
        // failureOf, where the spy is already in place.
        host.caller().disconnectFromHost();
        QCOMPARE(failureOf(*line), NetworkLine::OtherFailure);
    }
}

void TestLines::sshToOldHost()
{
    const TestSwitch pbx({.carrier = TestSwitch::Ssh, .start = u"idle"_s, .speaksOldSsh = true});
    const auto line = lineTo(pbx, TestSwitch::Ssh);
    QCOMPARE(ask(*line, u"WHAT"_s, "\n>"), "WHAT\r\nOVL014\r\n>");
}

/// A host takes the first algorithm that it knows, so the old ones stand behind all that the library offers by itself.
/// A host whose key has been accepted is met with the same kind of key.
void TestLines::sshMeetsNewHostsAsBefore()
{
    Host host;
    const std::unique_ptr<ssh_session_struct, decltype(&ssh_free)> session(ssh_new(), ssh_free);
    // Otherwise the configuration of whoever runs the test could change the lists. libssh takes
    // the address of the value, as it does for the port below, which has to be an unsigned int.
    const bool readUsersConfiguration = false;
    const unsigned port = host.serverPort();
    ssh_options_set(session.get(), SSH_OPTIONS_PROCESS_CONFIG, &readUsersConfiguration);
    ssh_options_set(session.get(), SSH_OPTIONS_HOST, qPrintable(TestSwitch::host()));
    ssh_options_set(session.get(), SSH_OPTIONS_PORT, &port);
    // Client and host share this thread. A blocking ssh_connect would wait for a host that never
    // gets its turn, so it is called again and again instead.
    ssh_set_blocking(session.get(), 0);
    const QList<QByteArrayList> usual = algorithmsOfferedTo(host, [&] { ssh_connect(session.get()); });

    Host newHost;
    const auto line = call(TestSwitch::Ssh, TestSwitch::host(), newHost.serverPort());
    const QList<QByteArrayList> offered = algorithmsOfferedTo(newHost);
    // Only the beginning is compared: a usual "a,b" agrees with "a,b,old", but not with "old,a,b".
    for (qsizetype list = 0; list < usual.size(); ++list)
        QCOMPARE(offered[list].first(usual[list].size()), usual[list]);

    // It only lends its key, which is stored under the address of knownHost. The line calls that
    // one.
    const TestSwitch pbx({.carrier = TestSwitch::Ssh, .speaksOldSsh = true});
    Host knownHost;
    writeWholeFile(workFile(u"known_hosts"_s),
        u"[127.0.0.1]:%1 %2\n"_s.arg(knownHost.serverPort()).arg(pbx.reported("hostkey")[0]).toLatin1());
    const auto again = call(TestSwitch::Ssh, TestSwitch::host(), knownHost.serverPort());
    // List 1 holds the kinds of host key. All three names belong to RSA keys and differ in the
    // signature, with the old one last.
    QCOMPARE(algorithmsOfferedTo(knownHost)[1].first(3), QByteArrayList({"rsa-sha2-512", "rsa-sha2-256", "ssh-rsa"}));
}

// An empty password stands for the right one, an empty failure for a line that opens.
void TestLines::sshQuestions_data()
{
    QTest::addColumn<QStringList>("questions");
    QTest::addColumn<QString>("password");
    QTest::addColumn<QString>("answer");
    QTest::addColumn<QString>("failure");
    const QString refusal = u"The server refused the user ID or the password"_s;
    const QStringList two = {u"Password: "_s, u"See your token.\nCode: "_s};
    QTest::newRow("password") << QStringList{u"Password: "_s} << QString() << QString() << QString();
    QTest::newRow("wrong password") << QStringList{u"Password: "_s} << u"guess"_s << QString() << refusal;
    QTest::newRow("password and code") << two << QString() << u"4711"_s << QString();
    QTest::newRow("no code") << two << QString() << QString()
                             << u"The server wants an answer to: See your token. Code:"_s;
}

/// The password goes to the first hidden one only.
void TestLines::sshQuestions()
{
    QFETCH(QStringList, questions);
    QFETCH(QString, password);
    QFETCH(QString, answer);
    QFETCH(QString, failure);
    const TestSwitch pbx({.carrier = TestSwitch::Ssh, .start = u"idle"_s, .sshQuestions = questions});
    pbx.makeKnown();
    Answers user;
    // Only the second question may bring up a box. Its line ends are shown as CR, and the blank at
    // its end is gone.
    if (questions.size() > 1)
        user.expect(u"The host 127.0.0.1 asks:\r\rSee your token.\rCode:"_s, answer);

    const auto line =
        call(TestSwitch::Ssh, pbx.host(), pbx.port(), pbx.user(), password.isEmpty() ? pbx.password() : password);
    QString text;
    // The code is not needed. If the line opens, the text stays empty, just as the failure column
    // is.
    failureOf(*line, &text);
    QCOMPARE(text, failure);
    QCOMPARE(line->state(), failure.isEmpty() ? Line::Open : Line::Closed);
    QCOMPARE(pbx.reported("answer").join(u','), answer);
}

void TestLines::serialPortMissingOrBusy()
{
    const TestSwitch pbx({.carrier = TestSwitch::Direct});
    Settings settings(u"Zarvello"_s);
    settings.setText(u"Properties"_s, u"Device2"_s, m_work->filePath(u"missing"_s));
    SerialLine first;
    SerialLine second;
    QVERIFY(!first.open({.parity = u'x'}));
    QVERIFY(first.open({}));
    QVERIFY(!second.open({}));
    QCOMPARE(second.obstacle(), u"Another program uses "_s + pbx.device());

    // A failed open of an open line leaves it closed and gives its device back, which is why the
    // second line can take it at the end.
    QVERIFY(!first.open({.port = 2}));
    QCOMPARE(first.state(), Line::Closed);
    QCOMPARE(first.obstacle(), u"There is no device "_s + m_work->filePath(u"missing"_s));
    QVERIFY(!second.open({.port = 21}));
    QVERIFY(second.open({}));
}

/// A new user is not in the group of the devices.
void TestLines::serialPortOfOthers()
{
    const QString device = m_work->filePath(u"device"_s);
    writeWholeFile(device, {});
    // The owner gets no rights at all. The system looks at the owner's rights first, so being in
    // the group does not help the user who runs the test.
    QFile::setPermissions(device, QFile::ReadGroup | QFile::WriteGroup);
    Settings(u"Zarvello"_s).setText(u"Properties"_s, u"Device1"_s, device);
    const bool isRoot = getuid() == 0; // whom nothing is forbidden
    if (isRoot) {
        constexpr uid_t nobody = 65534;
        constexpr gid_t anotherGroup = 1;
        QCOMPARE(chown(qPrintable(device), 0, anotherGroup), 0);
        // A temporary folder is open to its owner only. Without this the other user could not even
        // reach the settings and the device.
        for (const QString &path : {m_work->path(), workFile({}), workFile(u"Zarvello.ini"_s)})
            QCOMPARE(chmod(qPrintable(path), 0755), 0);
        // The saved user ID stays 0, without which the way back below would be barred.
        QCOMPARE(setresuid(nobody, nobody, 0), 0);
    }
    SerialLine line;
    // Checked only after the return to root, as a failed check would leave the following tests
    // running as another user.
    const bool isOpen = line.open({});
    if (isRoot)
        QCOMPARE(setresuid(0, 0, 0), 0);
    QVERIFY(!isOpen);
    QCOMPARE(line.obstacle(),
        u"You have no right to use %1. Ask your administrator to add you to the group %2, then log in to the computer "
        "again"_s.arg(device, QFileInfo(device).group()));
}

void TestLines::serialSetupWhileOpen()
{
    const TestSwitch pbx({.carrier = TestSwitch::Direct});
    // Through this second descriptor the test reads the modes that the line has set.
    const int device = open(qPrintable(pbx.device()), O_RDWR | O_NOCTTY); // before the line takes it for itself
    const auto closeDevice = qScopeGuard([device] { close(device); });
    SerialLine line;
    QVERIFY(line.open({}));
    const QSignalSpy changes(&line, &Line::stateChanged);
    termios modes = {};

    // Flow 3 turns on the handshake by wires and by characters, flow 2 below only that by wires.
    QVERIFY(line.open({.bauds = 1200, .stopBits = 2, .flow = 3}));
    QCOMPARE(tcgetattr(device, &modes), 0);
    QCOMPARE(cfgetospeed(&modes), speed_t(B1200));
    QVERIFY((modes.c_cflag & CSTOPB) && (modes.c_cflag & CRTSCTS) && (modes.c_iflag & IXON) && (modes.c_iflag & IXOFF));

    // The terminal interface knows no 1.5 stop bits, so they are set as two.
    QVERIFY(line.open({.stopBits = 1.5, .flow = 2}));
    QCOMPARE(tcgetattr(device, &modes), 0);
    QVERIFY((modes.c_cflag & CSTOPB) && (modes.c_cflag & CRTSCTS) && !(modes.c_iflag & (IXON | IXOFF)));
    // New settings apply to the open line without closing it in between.
    QCOMPARE(changes.size(), 0);
}

void TestLines::serialErrorsAreCounted()
{
    const TestSwitch pbx({.carrier = TestSwitch::Direct, .start = u"idle"_s});
    // The counters do not start at 0, so the line has to count from their state at its opening: 9
    // - 7 = 2 parity errors.
    lineCounters = {.frame = 5, .parity = 7};
    SerialLine line;
    QVERIFY(line.open({}));
    const QSignalSpy failures(&line, &Line::failed);
    lineCounters.parity += 2; // nothing is received with them
    QCOMPARE(line.errorCounts().parity, 2);
    QCOMPARE(line.errorCounts().framing, 0);
    // Traffic makes the line notice the errors. Two of them are signalled as one failure.
    QVERIFY(!ask(line, u"WHAT"_s, "\n>").isEmpty());
    QCOMPARE(failures.size(), 1);
    QCOMPARE(failures[0][0].toInt(), SerialLine::ParityError);
}

void TestLines::serialDeviceGoes()
{
    const TestSwitch pbx({.carrier = TestSwitch::Direct, .dropAt = u"WHAT"_s});
    const auto line = lineTo(pbx, TestSwitch::Direct);
    const QSignalSpy failures(line.get(), &Line::failed);
    line->send("WHAT\r");
    QVERIFY(reaches(*line, Line::Closed));
    QCOMPARE(failures.size(), 1);
    QCOMPARE(failures[0][0].toInt(), SerialLine::DeviceLost);
}

void TestLines::modemHangsUp()
{
    const TestSwitch pbx({.carrier = TestSwitch::Modem, .dropAt = u"WHAT"_s});
    const auto line = lineTo(pbx, TestSwitch::Modem);
    // A lost carrier is only text from the modem. The line itself stays open, and the next command
    // can dial again.
    QVERIFY(!ask(*line, u"WHAT"_s, "NO CARRIER\r\n").isEmpty());
    QCOMPARE(ask(*line, u"ATDT1"_s, ">"), "ATDT1\r\r\nCONNECT 9600\r\n\r\n>");
    // Sent without a CR, unlike the other commands, and not echoed.
    line->send("+++");
    QCOMPARE(through(*line, "OK\r\n"), "\r\nOK\r\n");
    QCOMPARE(ask(*line, u"ATH"_s, "OK\r\n"), "ATH\r\r\nOK\r\n");
    // The first number comes from lineTo. Commands to the modem must not reach the switch, which
    // has heard nothing but WHAT.
    QCOMPARE(pbx.reported("modem"), QStringList({u"ATDT5551234"_s, u"ATDT1"_s, u"+++"_s, u"ATH"_s}));
    QCOMPARE(pbx.heard(), {u"WHAT"_s});
}

QTEST_MAIN(TestLines)
#include "testlines.moc"
