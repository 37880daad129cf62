// Plays a switch, for the tests and for trying the terminal by hand: see --help.

#include "tests/switch/stage.h"

#include <csignal>
#include <QCommandLineParser>
#include <QCoreApplication>
#include <QFile>
#include <QJsonDocument>

using namespace Qt::StringLiterals;

namespace {

// The keys are the words allowed for the line. main() checks the word before it looks here, since
// an unknown one would give a null pointer. What the function returns becomes the program's exit
// code.
const QHash<QString, int (*)(Performance &)> Stages = {
    {u"stdio"_s, playOnStandardStreams},
    {u"direct"_s, playOnDirectLine},
    {u"modem"_s, playBehindModem},
    {u"telnet"_s, playAsTelnetServer},
    {u"rlogin"_s, playAsRloginServer},
    {u"ssh"_s, playAsSshServer},
};

// mishapOf(), performanceOf() and main() ask for the options by the same names, so a renamed one
// must change there as well.
void describe(QCommandLineParser &parser)
{
    parser.setApplicationDescription(uR"(Plays a switch from its data, until Ctrl+C.

It first prints the log-ins and where to reach it, then each command that it hears.
  telnet, ssh    Connect to 127.0.0.1 and the port that it prints.
  rlogin         Put rloginport=PORT under [properties] in ~/.local/share/Zarvello/Zarvello.ini.
  direct, modem  Put device1=DEVICE there and choose COM1.

To be asked for the password, leave out --start, and choose Call, System Login in the terminal.

Example: zvswitch small-older telnet --port 2323)"_s);
    parser.addHelpOption();
    parser.addPositionalArgument(
        u"switch"_s, u"small-older, large-older, small-later, large-later, or a file NAME.switch.json."_s);
    parser.addPositionalArgument(
        u"line"_s, u"telnet, rlogin, ssh, direct, modem, or stdio (the default)."_s, u"[line]"_s);
    // An option with a value name in third place takes a value; the others, such as "wake", are
    // only set or not. A fourth text is the default.
    parser.addOptions({
        {u"port"_s, u"Port to listen on; without it, a free one."_s, u"number"_s},
        {u"start"_s,
            u"State in which a caller finds the switch: idle (logged on), server, shell. Without it, the caller is "
            u"logged "
            "off: the switch asks for the user ID and password of its line \"system-login\"."_s,
            u"state"_s},
        {u"pace"_s, u"Bytes a second; 960 is a line of 9600 bauds."_s, u"bytes"_s},
        {u"hang-at"_s, u"Falls silent within the answer to this command."_s, u"command"_s},
        {u"wake"_s, u"A carriage return ends that silence."_s},
        {u"lose-at"_s, u"Loses the second half of the answer to this command, and its prompt."_s, u"command"_s},
        {u"repeat-at"_s,
            u"Gives its prompt once more behind the answer to this command, as for a carriage return too many. It "
            u"comes "
            "in front of the next echo."_s,
            u"command"_s},
        {u"drop-at"_s, u"Drops the line within the answer to this command."_s, u"command"_s},
        {u"reset"_s, u"Drops a network line with a reset."_s},
        {u"conflict-at"_s, u"Refuses this command once, an \"LD 48\", because another user has the overlay."_s,
            u"command"_s},
        {u"deny"_s, u"Refuses this command each time, because the user has no access to the overlay."_s, u"command"_s},
        {u"occurrence"_s, u"Any of these happens when the command comes for this time."_s, u"number"_s, u"1"_s},
        {u"dial-result"_s, u"What the modem answers to a number."_s, u"text"_s, u"CONNECT 9600"_s},
        {u"host-key"_s, u"Keeps the SSH host key in this file; without it, each start has a new key."_s, u"file"_s},
        {u"old-ssh"_s, u"Speaks SSH only as servers did before 2010."_s},
        {u"ask"_s,
            u"Takes the SSH password only as the answer to this question. Named again, it asks the next ones, too, and "
            "takes any answer."_s,
            u"question"_s},
        {u"report"_s, u"Writes what happens to this file, not to standard output."_s, u"file"_s},
    });
}

// "small-older" becomes small-older.switch.json in the samples folder, while a name that ends in
// .json is taken as a path. A file that cannot be opened or parsed gives an empty object, which
// main() recognises by its lack of states.
QJsonObject dataOf(const QString &name)
{
    QFile file(name.endsWith(u".json") ? name : QString::fromUtf8(SAMPLES_FOLDER) + name + u".switch.json"_s);
    return file.open(QIODevice::ReadOnly) ? QJsonDocument::fromJson(file.readAll()).object() : QJsonObject();
}

// A run has one mishap at most. If several are named, the order of the table decides, not that of
// the command line: --deny with --hang-at only hangs.
Mishap mishapOf(const QCommandLineParser &parser)
{
    // A text that is no number becomes 0, which strikes at the first match, just as 1 does.
    const int occurrence = parser.value(u"occurrence"_s).toInt();
    // "wake" only changes what "hang-at" does; alone it has no effect.
    const std::pair<QString, Mishap::Kind> options[] = {
        {u"hang-at"_s, parser.isSet(u"wake"_s) ? Mishap::HangUntilCr : Mishap::Hang},
        {u"lose-at"_s, Mishap::Loss},
        {u"repeat-at"_s, Mishap::Repeat},
        {u"drop-at"_s, Mishap::Drop},
        {u"conflict-at"_s, Mishap::Conflict},
        {u"deny"_s, Mishap::Denial},
    };
    // The command is turned into Latin-1 because Player compares it with the bytes that were
    // typed.
    for (const auto &[option, kind] : options)
        if (parser.isSet(option))
            return {kind, parser.value(option).toLatin1(), occurrence};
    // The kind None, with which Player answers every command as the data says.
    return {};
}

Performance performanceOf(const QCommandLineParser &parser, const QString &name, const QString &line)
{
    const QJsonObject data = dataOf(name);
    // The order of the command line is kept, because the first question is the one for the
    // password.
    QByteArrayList questions;
    for (const QString &question : parser.values(u"ask"_s))
        questions += question.toUtf8();
    const bool hasShell = data[u"states"].toObject().contains(u"shell");
    // An SSH caller has already logged in through SSH, so it lands in the shell if the data has
    // one. On the other lines, the data names the start. An explicit --start goes before both.
    const QString usualStart = line == u"ssh" && hasShell ? u"shell"_s : data[u"start"].toString();
    // Without --port or --pace the value is an empty text, which toInt() turns into 0. The fields
    // must stand in the order in which Performance declares them.
    return {
        .data = data,
        .start = parser.isSet(u"start"_s) ? parser.value(u"start"_s) : usualStart,
        .bytesPerSecond = parser.value(u"pace"_s).toInt(),
        .mishap = mishapOf(parser),
        .resets = parser.isSet(u"reset"_s),
        .dialResult = parser.value(u"dial-result"_s).toLatin1(),
        .hostKeyFile = parser.value(u"host-key"_s),
        .speaksOldSsh = parser.isSet(u"old-ssh"_s),
        .sshQuestions = questions,
        .port = parser.value(u"port"_s).toInt(),
    };
}

// To standard error, since standard output may carry the session or the report. The code 2 is the
// same as for a wrong command line.
int refuse(const QString &reason)
{
    fprintf(stderr, "%s\n", qPrintable(reason));
    return 2;
}

}

// Checks everything that can be wrong with the call before it reports or plays anything, so a
// refused call leaves no half-played session. The report opens next, then come the log-ins and the
// start state, and the chosen stage takes over.
int main(int argc, char *argv[])
{
    const QCoreApplication application(argc, argv);
    QCommandLineParser parser;
    describe(parser);
    // Ends the program itself for --help and for unknown options.
    parser.process(application);
    const QStringList words = parser.positionalArguments();
    const QString line = words.value(1, u"stdio"_s);
    // showHelp() does not return, so words[0] exists from here on.
    if (words.isEmpty() || words.size() > 2 || !Stages.contains(line))
        parser.showHelp(2);

    Performance performance = performanceOf(parser, words[0], line);
    const QJsonObject states = performance.data.value(u"states").toObject();
    if (states.isEmpty())
        return refuse(u"Cannot read the switch "_s + words[0]);
    // Also catches data that names no start at all: the empty name is not among the states.
    if (!states.contains(performance.start))
        return refuse(u"The switch has no state "_s + performance.start);

    const QString reportFile = parser.isSet(u"report"_s) ? parser.value(u"report"_s) : u"-"_s;
    // On stdio the session has standard output to itself, so nothing is reported there unless
    // --report names a file. report() does nothing while no file is open.
    if ((line != u"stdio" || reportFile != u"-") && !reportTo(reportFile))
        return refuse(u"Cannot write "_s + reportFile);
    // A key that the data lacks gives an empty text, so the line is still reported, with a blank
    // in that place.
    const auto text = [&](QStringView key) { return performance.data.value(key).toString().toLatin1(); };
    report("system-login", text(u"user") + ' ' + text(u"password"));
    report("server-login", text(u"serverUser") + ' ' + text(u"serverPassword"));
    report("start", performance.start.toLatin1());

    // Writing to a connection that the other side has closed would otherwise kill the process; now
    // the write fails with an error instead.
    signal(SIGPIPE, SIG_IGN);
    return Stages[line](performance);
}
