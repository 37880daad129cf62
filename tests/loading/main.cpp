// Loads captures as the program does, and compares what it finds with their facts.

#include "tests/loading/loadoutcome.h"

#include <cstdio>
#include <QCommandLineParser>
#include <QCoreApplication>
#include <QDir>

using namespace Qt::StringLiterals;

namespace {

void say(std::FILE *stream, const QString &line)
{
    std::fputs(qUtf8Printable(line + u'\n'), stream);
}

/// Those that a sample capture of the same kind has.
QList<Fact> factsToPrint(const CaptureFacts &expected, const QList<Fact> &found)
{
    if (!expected.facts.isEmpty())
        return factsLike(expected.facts, found);
    // A fact that was not found counts as 0, as does one whose value is no number.
    const auto number = [&found](const QString &path) {
        const auto fact = std::ranges::find(found, path, &Fact::path);
        return fact == found.end() ? 0 : fact->value.toInt();
    };
    // A glbSysSize of 1 with a glbSysModel of 2 gives "small-later". Any other value, or none,
    // falls back to "large" or "-older", so a sample is chosen even after a load that found
    // nothing.
    const QString sample = (number(u"glbSysSize"_s) == 1 ? u"small"_s : u"large"_s)
        + (number(u"glbSysModel"_s) == 2 ? u"-later"_s : u"-older"_s);
    return factsLike(CaptureFacts::of(sample).facts, found);
}

/// Whether the load of a capture found what it should.
bool check(const QFileInfo &log, bool print)
{
    // Only the last suffix is dropped: "a.b.log" goes with "a.b.facts.json" in the same folder.
    const QString factsFile = log.path() + u'/' + log.completeBaseName() + u".facts.json"_s;
    const CaptureFacts expected = QFile::exists(factsFile) ? CaptureFacts::fromFile(factsFile) : CaptureFacts();
    const bool hasFacts = !expected.facts.isEmpty();

    const LoadOutcome outcome = loadCapture(log.filePath(), expected);
    // Without facts there is nothing to compare with, so only the problems of the load itself
    // count.
    QStringList problems = hasFacts ? outcome.differencesFrom(expected) : outcome.problems;
    // When printing, missing facts are no failure, so that the facts of a new capture can be
    // written out.
    if (!hasFacts && !print)
        problems.append(u"there are no facts in "_s + factsFile);

    // The verdict goes to stderr, which keeps it out of the facts on stdout when these are
    // redirected to a file.
    say(stderr, u"%1: %2"_s.arg(log.fileName(), problems.isEmpty() ? u"as expected"_s : u"different"_s));
    for (const QString &problem : std::as_const(problems))
        say(stderr, u"  "_s + problem);
    if (print)
        say(stdout, QString::fromUtf8(factsText(factsToPrint(expected, outcome.facts))));
    return problems.isEmpty();
}

}

int main(int count, char **arguments)
{
    const QCoreApplication application(count, arguments);
    QCommandLineParser options;
    options.setApplicationDescription(u"Loads each NAME.log of a folder and compares it with NAME.facts.json."_s);
    options.addHelpOption();
    options.addOption({u"print"_s, u"Writes the facts that were found."_s});
    options.addPositionalArgument(u"folder"_s, u"Default: the sample captures."_s, u"[folder]"_s);
    options.process(application);

    const QDir folder(options.positionalArguments().value(0, testData(u"logs"_s)));
    const QFileInfoList logs = folder.entryInfoList({u"*.log"_s}, QDir::Files, QDir::Name);
    if (logs.isEmpty())
        say(stderr, u"No capture in "_s + folder.path());
    // Each capture is checked even after one has failed, so a single run reports them all. A
    // folder without captures also ends with 1, so a wrong path cannot pass as a success.
    const auto failures =
        std::ranges::count_if(logs, [&](const QFileInfo &log) { return !check(log, options.isSet(u"print"_s)); });
    return logs.isEmpty() || failures ? 1 : 0;
}
