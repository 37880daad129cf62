// How fast the terminal takes a flood of text, how soon it answers a prompt, and what waiting costs.
// Build the target in a release folder and run it on a screen, or with QT_QPA_PLATFORM=offscreen.

#include "app/terminal/connectionsettings.h"
#include "app/terminal/frmterminal.h"
#include "DYNASCRIPT/clsdynascript.h"
#include "platform/files/files.h"
#include "tests/support/preparedanswers.h"

#include <ctime>
#include <QElapsedTimer>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTemporaryDir>
#include <sys/resource.h>

using namespace Qt::StringLiterals;

namespace {

constexpr qint64 Megabyte = 1024 * 1024;
// Sets both the length of the " Many" section and the divisor that turns its total time into a
// time per command.
constexpr int Commands = 1000;

/// A telnet host that floods on "FLOOD", answers "QUIET" after ten seconds, and anything else at once.
class Host : public QTcpServer {
public:
    // No port is given, so the system picks a free one, which main reads with serverPort(). The
    // host runs in the terminal's own thread and answers only while events are processed.
    Host()
    {
        listen(QHostAddress::LocalHost);
        connect(this, &QTcpServer::newConnection, this, [this] {
            m_peer = nextPendingConnection();
            connect(m_peer, &QTcpSocket::readyRead, this, [this] { answer(m_peer->readAll()); });
            connect(m_peer, &QTcpSocket::bytesWritten, this, [this] { pour(); });
        });
    }

    qint64 floodSize = 0;

private:
    // FLOOD and QUIET are looked for before the carriage return, because a typed command contains
    // that too and would get its prompt at once. Bytes with none of the three get no answer.
    void answer(const QByteArray &command)
    {
        if (command.contains("FLOOD")) {
            m_left = floodSize;
            pour();
        } else if (command.contains("QUIET")) {
            QTimer::singleShot(10'000, this, [this] { m_peer->write("\r\n>"); });
        } else if (command.contains('\r')) {
            m_peer->write("\r\n>");
        }
    }

    // Called once by the command and then whenever bytes have gone out. A new block waits until
    // the last has left completely; otherwise the unsent flood would pile up in this process and
    // count in its peak memory. The block has 900 lines of 74 bytes, 66,600 in all, so 10 MB take
    // 158 blocks, slightly more than asked. Only the last ends in the prompt.
    void pour()
    {
        static const QByteArray block =
            "TN  004 0 01 05  TYPE 2616  CUST 0  DES  OFFICE  KEY 00 SCR 4711 0  MARP\r\n"_ba.repeated(900);
        if (m_left <= 0 || m_peer->bytesToWrite() > 0)
            return;
        m_left -= block.size();
        m_peer->write(m_left > 0 ? block : block + '>');
    }

    QTcpSocket *m_peer = nullptr;
    qint64 m_left = 0;
};

/// Has no pauses, so that what remains is the terminal's own time.
class WithoutPauses : public Clock {
    // Returns at once without looking at the time or the condition. The base class's wait stays in
    // use, and main needs it for real waiting.
    bool pause(int, const Condition &) override { return true; }
};

// Linux gives ru_maxrss in kilobytes, so 204,800 becomes 200 MB. The peak never falls: each
// printed value includes everything before it, which is why the small flood comes before the large
// one.
double peakMegabytes()
{
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return static_cast<double>(usage.ru_maxrss) / 1024;
}

// A timer ticks every 5 ms as long as events are processed, so the longest gap between ticks shows
// how long the window could not react. The time since the last tick is compared at the end as
// well: work that processes no events gets no tick at all, and its whole duration counts. The size
// serves only for the printed rate.
void measureFlood(const char *name, qint64 size, const std::function<void()> &flood)
{
    QElapsedTimer whole;
    QElapsedTimer sinceTick;
    qint64 longestGap = 0;
    QTimer tick;
    QObject::connect(&tick, &QTimer::timeout, [&] { longestGap = qMax(longestGap, sinceTick.restart()); });
    tick.start(5);
    whole.start();
    sinceTick.start();
    flood();
    const double megabytes = static_cast<double>(size) / Megabyte;
    std::printf("%4.0f MB %s: %.1f MB/s, window busy for %lld ms at most, peak memory %.0f MB\n", megabytes, name,
        megabytes * 1000 / static_cast<double>(whole.elapsed()), qMax(longestGap, sinceTick.elapsed()),
        peakMegabytes());
}

}

int main(int argc, char **argv)
{
    const Application application(argc, argv);
    const QTemporaryDir folder;
    // Must come before workFile is used, so that the script and the log land in the temporary
    // folder, which is deleted at the end.
    setFolders(folder.path(), folder.path());
    // The section names begin with a space, and runSection is given them with it.
    writeWholeFile(workFile(u"Config/ZV_SCRIPT80.TXT"_s),
        " Flood\rFLOOD\t>\tvbcr\t\r{end}\r Quiet\rQUIET\t>\tvbcr\t\r{end}\r Many\r"
            + "A\t>\tvbcr\t\r"_ba.repeated(Commands) + "{end}\r");
    registerDynaScriptLibrary();
    PreparedAnswers answers;
    setDialogs(&answers);

    Host host;
    Program state;
    state.line.glbConnection = {
        .sPhoneOrHost = u"127.0.0.1"_s, .lgPort = host.serverPort(), .lgConnType = ConnType::Telnet};
    state.line.glbUseTelnet = true;
    FormSlot<frmTerminal> slot;
    frmTerminal &terminal = *slot.load(state);
    answers.expect(u"Log File"_s, workFile(u"flood.LOG"_s));
    terminal.capture().OpenCaptureLog();
    if (!terminal.openConnection())
        return 1;
    terminal.show();

    // std::clock counts the processor time of the whole process. The answer takes ten seconds, so
    // seconds used times 10 are percent: 0.05 s make 0.5 %. This runs before the clock without
    // pauses is set, since the pauses are part of what is measured.
    const std::clock_t before = std::clock();
    terminal.runSection(u" Quiet"_s);
    std::printf("waiting for a silent switch: %.2f %% of a core\n",
        static_cast<double>(std::clock() - before) / CLOCKS_PER_SEC * 10);

    WithoutPauses clock;
    setScriptClock(&clock);
    QElapsedTimer time;
    time.start();
    terminal.runSection(u" Many"_s);
    std::printf("from command to command, without pauses: %.2f ms\n", static_cast<double>(time.elapsed()) / Commands);

    const QFile &log = state.line.glbLogFileNo;
    for (const qint64 size : {10 * Megabyte, 100 * Megabyte}) {
        host.floodSize = size;
        measureFlood("in a script", size, [&] { terminal.runSection(u" Flood"_s); });
        // No script waits for the prompt here, so the growth of the log tells when the flood has
        // arrived, with ten minutes as the limit. The end is worked out before the keys are sent,
        // while the log still stands at its old position.
        measureFlood("typed for", size, [&] {
            const qint64 end = log.pos() + size;
            terminal.lines().sendKeys("FLOOD\r");
            clock.wait(600'000, [&] { return log.pos() >= end; });
        });
        clock.wait(300, [] { return false; }); // the prompt behind the flood
    }
    // The position is read as an argument, before the lambda closes the log, and so gives the size
    // of all that was captured.
    measureFlood("rewritten", log.pos(), [&] { terminal.capture().CloseCaptureLog(); });
}
