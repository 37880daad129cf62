// What a data extraction takes, as a multiple of the time that its bytes and its pauses need:
//
//     cmake --preset release && cmake --build --preset release --target extractiontime
//     build/release/bin/extractiontime [SAMPLE [BAUDS]]
//
// The switch is paced at the line's rate, so a run lasts minutes.

#include "tests/connections/switchsession.h"
#include "tests/support/facts.h"

#include <cstdio>
#include <QElapsedTimer>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

using namespace Qt::StringLiterals;

namespace {

constexpr int BitsPerByte = 10;

struct KindOfLine {
    const char *name;
    TestSwitch::Carrier carrier;
    double pausePerCommand; ///< seconds
};

constexpr KindOfLine lines[] = {
    {"direct", TestSwitch::Direct, 0}, {"telnet", TestSwitch::Telnet, 0.1}, {"SSH", TestSwitch::Ssh, 0.5}};

/// Of the echoes, prints and prompts with which a switch answers these commands.
qint64 answerBytes(const QString &sample, const QStringList &commands)
{
    const QJsonValue states =
        QJsonDocument::fromJson(readWholeFile(testData(u"logs/%1.switch.json"_s.arg(sample))))["states"_L1];
    qint64 bytes = 0;
    QJsonValue state = states["idle"_L1];
    for (const QString &command : commands) {
        const QJsonArray answer = state["commands"_L1][command].toArray(state["unknown"_L1].toArray());
        const QString print = answer[0].toString();
        state = states[answer[1].toString()];
        bytes += command.size() + 2 + state["prompt"_L1].toString().size();
        if (!print.isEmpty())
            bytes += print.size() + print.count(u'\n') + 2;
    }
    return bytes;
}

/// In seconds. Some commands are typed slowly, and one overlay is given time to load.
double pauses(const QStringList &commands, const KindOfLine &line)
{
    double seconds = 0;
    for (const QString &command : commands) {
        seconds += line.pausePerCommand;
        if (command.contains(u"STAT PER"))
            seconds += 0.1 * static_cast<double>(command.size() + 1);
        if (command.contains(u"LD 39"))
            seconds += 3;
    }
    return seconds;
}

bool measure(const QString &sample, int bauds, const KindOfLine &line)
{
    SwitchSession session({.name = sample, .carrier = line.carrier, .bytesPerSecond = bauds / BitsPerByte});
    session.fillIn();
    session.chooseLog(workFile(u"capture.log"_s));
    if (!session.logOn())
        return false;

    session.expectCompletion();
    QElapsedTimer watch;
    watch.start();
    const QStringList commands = session.run(u"mnuFBPRlsScript"_s);
    const double taken = static_cast<double>(watch.elapsed()) / 1000;

    const double forBytes = static_cast<double>(answerBytes(sample, commands)) * BitsPerByte / bauds;
    const double forPauses = pauses(commands, line);
    std::printf("%-7s %6.1f s for %6.1f s of bytes and %6.1f s of pauses: %.3f times\n", line.name, taken, forBytes,
        forPauses, taken / (forBytes + forPauses));
    return session.answers.failures().isEmpty();
}

}

int main(int count, char **arguments)
{
    if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
    const Application application(count, arguments);
    const QString sample = Application::arguments().value(1, u"large-older"_s);
    const int bauds = std::max(Application::arguments().value(2, u"19200"_s).toInt(), BitsPerByte);
    return std::ranges::all_of(lines, [&](const KindOfLine &line) { return measure(sample, bauds, line); }) ? 0 : 1;
}
