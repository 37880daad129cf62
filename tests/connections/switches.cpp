// Extracts switches as a user does, and compares what they heard, and what a load finds in the capture, with their
// files.

#include "tests/connections/switchsession.h"
#include "tests/loading/loadoutcome.h"
#include "tests/terminal/clocks.h"

#include <csignal>
#include <cstdio>
#include <QCommandLineParser>
#include <QDir>
#include <QJsonDocument>
#include <QJsonObject>
#include <QTimer>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {

constexpr int LongestAnswer = 20'000;
constexpr unsigned LongestTurn = 300; // seconds

const QString switchSuffix = u".switch.json"_s;
const QString factsSuffix = u".facts.json"_s;
const QString commandsSuffix = u".commands.txt"_s;
const QStringList lineNames = {u"modem"_s, u"direct line"_s, u"telnet"_s, u"rlogin"_s, u"SSH"_s};

/// The texts of boxes hold carriage returns, which would write over the line.
void say(QString line)
{
    std::fputs(qUtf8Printable(line.replace(u'\r', u' ') + u'\n'), stderr);
}

/// The facts of the switch's own capture, but for what an extraction finds beyond it.
CaptureFacts expectedLoad(const QString &stem)
{
    CaptureFacts expected = CaptureFacts::fromFile(stem + factsSuffix);
    expected.except(QJsonDocument::fromJson(readWholeFile(stem + switchSuffix))["exceptions"_L1].toObject());
    return expected;
}

/// A line for each command that is missing or too many, by the longest sequence that both lists share.
QStringList differentCommands(const QStringList &expected, const QStringList &heard)
{
    // shared[e][h]: how many the lists share from these places on.
    QList<QList<int>> shared(expected.size() + 1, QList<int>(heard.size() + 1));
    for (qsizetype e = expected.size() - 1; e >= 0; --e)
        for (qsizetype h = heard.size() - 1; h >= 0; --h)
            shared[e][h] =
                expected[e] == heard[h] ? shared[e + 1][h + 1] + 1 : std::max(shared[e + 1][h], shared[e][h + 1]);

    QStringList lines;
    for (qsizetype e = 0, h = 0; e < expected.size() || h < heard.size();) {
        const QString place = u"command %1: "_s.arg(e + 1);
        if (e < expected.size() && h < heard.size() && expected[e] == heard[h]) {
            ++e;
            ++h;
        } else if (h == heard.size() || (e < expected.size() && shared[e + 1][h] >= shared[e][h + 1])) {
            lines.append(place + u"\"%1\" was not sent"_s.arg(expected[e++]));
        } else {
            lines.append(place + u"\"%1\" was sent, but not expected"_s.arg(heard[h++]));
        }
    }
    return lines;
}

/// A user who presses Cancel when a script gets no further. The terminal itself would wait for minutes.
class Impatience {
public:
    Impatience(SwitchSession &session, QStringList &problems)
    {
        m_timer.callOnTimeout([&session, &problems, before = qsizetype{-1}]() mutable {
            const QStringList heard = session.pbx.heard();
            if (std::exchange(before, heard.size()) != heard.size() || !session.program.extract.bScriptRunning)
                return;
            problems.append(u"the awaited prompt did not come behind \"%1\""_s.arg(heard.value(heard.size() - 1)));
            session.program.line.glbCancelSend = true;
        });
        m_timer.start(LongestAnswer);
    }

private:
    QTimer m_timer;
};

/// From the connection details to a closed LOG file. Gives what went wrong.
QStringList extract(const QString &stem, TestSwitch::Carrier carrier, const QString &site, const QString &log)
{
    const NoPauses clock;
    SwitchSession session({.name = stem + switchSuffix, .carrier = carrier}, site);
    // A switch need not have shelves, nor every overlay; the commands show what was made of that.
    session.answers.notices = {u"Cannot identify list of IPE Shelves"_s};
    session.answers.ignoresDeniedOverlays = true;
    QStringList problems;
    const Impatience user(session, problems);
    const auto attempt = [&](const std::function<void()> &step) {
        try {
            step();
        } catch (const Error &failure) {
            problems.append(u"the session was broken off: "_s + failure.description);
        }
    };

    attempt([&] {
        session.fillIn();
        session.chooseLog(log);
        if (!session.logOn())
            throw Error(Error::PermissionDenied, u"no log-in"_s);
        const qsizetype before = session.pbx.heard().size();
        session.expectCompletion();
        attempt([&] { session.run(u"mnuFBPRlsScript"_s); });
        problems += differentCommands(commandsIn(stem + commandsSuffix), session.pbx.heard().mid(before));
        session.run(u"mnuLogoff"_s);
        session.run(u"mnuFileExit"_s);
        if (session.details())
            problems.append(u"the windows did not close"_s);
    });
    return session.answers.failures() + problems;
}

QStringList unreadableFiles(const QString &stem)
{
    QStringList problems;
    for (const QString &suffix : {switchSuffix, factsSuffix, commandsSuffix}) {
        QFile file(stem + suffix);
        if (!file.open(QIODevice::ReadOnly)
            || (suffix != commandsSuffix && !QJsonDocument::fromJson(file.readAll()).isObject()))
            problems.append(u"cannot read "_s + file.fileName());
    }
    return problems;
}

QStringList extractAndLoad(const QString &stem, TestSwitch::Carrier carrier)
{
    if (const QStringList problems = unreadableFiles(stem); !problems.isEmpty())
        return problems;
    const CaptureFacts expected = expectedLoad(stem);
    const QTemporaryDir folder;
    const QString log = folder.filePath(u"capture.log"_s);
    const QStringList problems = extract(stem, carrier, expected.siteLocation(), log);
    return problems + loadCapture(log, expected).differencesFrom(expected);
}

/// Whatever it hangs in by then. A later call sets a new time.
void endProgramAfter(unsigned seconds)
{
    std::signal(SIGALRM, [](int) {
        constexpr std::string_view text = "The next switch took too long; it and the rest are not checked\n";
        std::ignore = write(STDERR_FILENO, text.data(), text.size());
        _exit(1);
    });
    alarm(seconds);
}

bool check(const QString &switchFile, TestSwitch::Carrier carrier)
{
    const QString stem = switchFile.chopped(switchSuffix.size());
    endProgramAfter(LongestTurn);
    const QStringList problems = extractAndLoad(stem, carrier);

    say(u"%1 over %2: %3"_s.arg(
        QFileInfo(stem).fileName(), lineNames[carrier], problems.isEmpty() ? u"as expected"_s : u"different"_s));
    for (const QString &problem : std::as_const(problems))
        say(u"  "_s + problem);
    return problems.isEmpty();
}

}

int main(int count, char **arguments)
{
    if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
    const Application application(count, arguments);
    Application::setQuitOnLastWindowClosed(false);
    QCommandLineParser options;
    options.setApplicationDescription(u"Extracts each NAME.switch.json of a folder, and compares the commands with "
                                      "NAME.commands.txt and the load of the capture with NAME.facts.json."_s);
    options.addHelpOption();
    options.addPositionalArgument(u"folder"_s, u"Default: the sample switches."_s, u"[folder]"_s);
    options.process(application);

    const QDir folder(options.positionalArguments().value(0, testData(u"logs"_s)));
    const QFileInfoList switches = folder.entryInfoList({u'*' + switchSuffix}, QDir::Files, QDir::Name);
    if (switches.isEmpty()) {
        say(u"No switch in "_s + folder.path());
        return 1;
    }

    // The kinds of line take turns, until every switch and every kind has had one.
    bool allAgree = true;
    for (qsizetype turn = 0; turn < std::max(switches.size(), lineNames.size()); ++turn)
        allAgree &= check(switches[turn % switches.size()].absoluteFilePath(),
            static_cast<TestSwitch::Carrier>(turn % lineNames.size()));
    return allAgree ? 0 : 1;
}
