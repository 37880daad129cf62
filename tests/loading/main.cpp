// Loads captures as the program does, and compares what it finds with their facts.

#include "app/refdata/licencecalculation.h"
#include "platform/boxes/boxes.h"
#include "platform/error/error.h"
#include "tests/loading/windowless.h"
#include "tests/support/facts.h"

#include <cstdio>
#include <QCommandLineParser>
#include <QDir>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

struct Outcome {
    QStringList problems;
    QStringList warnings;
    QList<Fact> facts;
};

void say(std::FILE *stream, const QString &line)
{
    std::fputs(qUtf8Printable(line + u'\n'), stream);
}

/// The warnings that the summaries of a load have put down, without their headings.
QStringList readErrorsFile(const QString &path)
{
    static const QRegularExpression heading(u"^\\d\\d/\\d\\d/\\d{4} \\d\\d:\\d\\d\\t\\*{3} .*\\*{3}$"_s);
    QStringList lines;
    if (QFile::exists(path))
        for (LineReader file(path); !file.atEnd();)
            lines.append(file.readLine());
    lines.removeIf([](const QString &line) { return heading.match(line).hasMatch(); });
    return lines;
}

/// Loads a copy, so that the folder of the capture stays as it is.
Outcome load(const QString &log, const CaptureFacts &expected)
{
    Outcome outcome;
    const QTemporaryDir folder;
    const QString copy = folder.filePath(u"capture.log"_s);
    if (!QFile::copy(log, copy))
        return {{u"the file cannot be copied"_s}, {}, {}};

    WindowlessProgram windowless(expected.siteLocation());
    Program &program = windowless.program;
    PreparedAnswers answers;
    expected.prepare(answers);
    setDialogs(&answers);
    try {
        if (windowless.load(copy))
            CalculateLicences(program.load, program.site);
        else
            outcome.problems.append(u"the load did not end in a loaded site"_s);
    } catch (const Error &failure) {
        outcome.problems.append(u"the load was broken off: "_s + failure.description);
    }
    setDialogs(nullptr);

    outcome.problems += answers.failures();
    outcome.warnings = readErrorsFile(folder.filePath(u"capture.err"_s)) + program.site.glbErrors;
    outcome.facts = LoadResult{program.site, program.load, program.settings}.facts();
    return outcome;
}

/// A warning of several lines has as many in the errors file.
QStringList differentWarnings(const QStringList &expected, const QStringList &found)
{
    const QStringList lines = expected.isEmpty() ? expected : expected.join(u'\r').split(u'\r');
    QStringList differences;
    for (int i = 0; i < std::max(lines.size(), found.size()); ++i)
        if (lines.value(i) != found.value(i))
            differences.append(
                u"warning %1: found \"%2\", expected \"%3\""_s.arg(QString::number(i), found.value(i), lines.value(i)));
    return differences;
}

/// Those that a sample capture of the same kind has.
QList<Fact> factsToPrint(const CaptureFacts &expected, const QList<Fact> &found)
{
    if (!expected.facts.isEmpty())
        return factsLike(expected.facts, found);
    const auto number = [&found](const QString &path) {
        const auto fact = std::ranges::find(found, path, &Fact::path);
        return fact == found.end() ? 0 : fact->value.toInt();
    };
    const QString sample = (number(u"glbSysSize"_s) == 1 ? u"small"_s : u"large"_s)
        + (number(u"glbSysModel"_s) == 2 ? u"-later"_s : u"-older"_s);
    return factsLike(CaptureFacts::of(sample).facts, found);
}

/// Whether the load of a capture found what it should.
bool check(const QFileInfo &log, bool print)
{
    const QString factsFile = log.path() + u'/' + log.completeBaseName() + u".facts.json"_s;
    const bool hasFacts = QFile::exists(factsFile);
    const CaptureFacts expected = hasFacts ? CaptureFacts::fromFile(factsFile) : CaptureFacts();

    const Outcome outcome = load(log.filePath(), expected);
    QStringList problems = outcome.problems;
    if (hasFacts)
        problems += differentWarnings(expected.warnings, outcome.warnings) + differences(expected.facts, outcome.facts);
    else if (!print)
        problems.append(u"there is no "_s + factsFile);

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
    const auto failures =
        std::ranges::count_if(logs, [&](const QFileInfo &log) { return !check(log, options.isSet(u"print"_s)); });
    return logs.isEmpty() || failures ? 1 : 0;
}
