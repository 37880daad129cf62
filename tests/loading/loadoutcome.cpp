/*
 * Runs one capture through a fresh program with prepared answers and compares the outcome with
 * what is expected. loadCapture works on a temporary copy and gathers problems, warnings and facts
 * into a LoadOutcome, even when the load fails. differencesFrom then turns that outcome into lines
 * of text, where an empty list means that all is as expected.
 */
#include "tests/loading/loadoutcome.h"

#include "app/refdata/licencecalculation.h"
#include "platform/error/error.h"
#include "tests/loading/windowless.h"
#include "tests/support/preparedanswers.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

/// The warnings that the summaries of a load have put down, without their headings.
QStringList readErrorsFile(const QString &path)
{
    // Matches a line such as "01/02/2003 04:05", a tab and "*** text ***".
    static const QRegularExpression heading(u"^\\d\\d/\\d\\d/\\d{4} \\d\\d:\\d\\d\\t\\*{3} .*\\*{3}$"_s);
    QStringList lines;
    if (QFile::exists(path))
        lines = QString::fromUtf8(readWholeFile(path)).split(u"\r\n"_s, Qt::SkipEmptyParts);
    lines.removeIf([](const QString &line) { return heading.match(line).hasMatch(); });
    return lines;
}

/// A warning of several lines has as many in the errors file.
QStringList linesOf(const QStringList &warnings)
{
    // The warnings "a\rb" and "c" become the three lines a, b and c. An empty list is returned as
    // it is, because splitting an empty string would give one empty line.
    return warnings.isEmpty() ? warnings : warnings.join(u'\r').split(u'\r');
}

QStringList differentWarnings(const QStringList &lines, const QStringList &found)
{
    QStringList differences;
    // Runs to the end of the longer list. value() gives an empty string past the end, so a missing
    // or an extra warning shows up as a difference.
    for (int i = 0; i < std::max(lines.size(), found.size()); ++i)
        if (lines.value(i) != found.value(i))
            differences.append(
                u"warning %1: found \"%2\", expected \"%3\""_s.arg(QString::number(i), found.value(i), lines.value(i)));
    return differences;
}

}

LoadOutcome loadCapture(const QString &log, const CaptureFacts &expected)
{
    LoadOutcome outcome;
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
    // The answers are local to this function, so the pointer to them must be withdrawn on both
    // paths before they go.
    setDialogs(nullptr);

    outcome.problems += answers.failures();
    // Warnings are compared by position, so those from the file must stay ahead of those in
    // glbErrors.
    outcome.warnings = readErrorsFile(folder.filePath(u"capture.err"_s)) + program.site.glbErrors;
    outcome.facts = LoadResult{program.site, program.load, program.settings}.facts();
    return outcome;
}

QStringList LoadOutcome::differencesFrom(const CaptureFacts &expected) const
{
    return problems + differentWarnings(linesOf(expected.warnings), linesOf(warnings))
        + differences(expected.facts, facts);
}
