/*
 * Tells the user about failures and about the lines that a load has gathered, and keeps those
 * lines in an errors file. ShowProcessError shows one failure at once and appends a line for it;
 * ReportLogValidationErrors and WriteErrorsFile later write out what has been gathered. Both go
 * through appendToErrorsFile, which leaves the name of the file in the shared SiteMessages. The
 * two flags there outlast a summary and tell the next one that it is not the first.
 */
#include "app/common/errors.h"

#include "app/common/files.h"
#include "app/common/loadprogress.h"
#include "platform/files/files.h"
#include "platform/text/text.h"

#include <algorithm>
#include <QDateTime>

using namespace Qt::StringLiterals;

namespace {

constexpr int TelephoneList = 223;
constexpr int TelephoneListHelp = 36;
constexpr int ErrorsSummaryHelp = 100;

/// Failures of whole steps, whose own message would tell the user nothing; empty: show the message.
QString fixedText(int number)
{
    if ((number >= 270 && number <= 275) || number == 300)
        return u"Process stoped - Please, ensure the shape of the LOG file is correct"_s;
    return number == 276 ? u"Unable to access the database."_s : QString();
}

Box processBox(const Error &failure)
{
    const int number = failure.ownNumber();
    Box box{.text = fixedText(number), .icon = Icon::Exclamation};
    // A failure without a fixed text is shown with its number and its description, or with a
    // general sentence if it has none.
    if (box.text.isEmpty())
        box.text = u"Error #%1\r"_s.arg(number)
            + (failure.description.isEmpty() ? u"Fatal Error - Process will stop"_s : failure.description);
    // Number and help context must both match; the number alone brings no help button.
    if (number == TelephoneList && failure.helpContext == TelephoneListHelp) {
        box.help = failure.helpContext;
        box.helpButton = true;
    }
    return box;
}

bool anyContains(const QStringList &lines, const QString &text)
{
    return std::any_of(lines.begin(), lines.end(), [&](const QString &line) { return line.contains(text); });
}

/// The chosen file's name with another extension, and never that file itself.
QString errorsFileOf(const QString &chosen)
{
    const QString extension = u".err"_s;
    // "Site.log" gives "Site.err". A chosen "Site.err" keeps its extension and gives
    // "Site.err.err", so the lines are not appended to the file being loaded.
    return GetParentFolder(chosen) + GetFileBaseName(chosen, chosen.endsWith(extension, Qt::CaseInsensitive))
        + extension;
}

/// What one summary of a load adds to the errors file.
QByteArray blockOf(const SiteMessages &messages, const LoadState &load, bool withHeader)
{
    // A copy, so the header goes to the file but does not show up in the box or in the gathered
    // lines.
    QStringList lines = messages.glbErrors;
    if (withHeader)
        lines.prepend(QDateTime::currentDateTime().toString(u"dd/MM/yyyy hh:mm"_s) + u"\t*** "_s
            + load.glbOperationDescription + u" ***"_s);
    // The last line gets a break too, so that the next block appended to the file starts on a line
    // of its own.
    return withLineBreaks(lines.join(u'\n') + u'\n').replace(u'\n', u"\r\n"_s).toUtf8();
}

/// Adds the lines to the errors file. The first of a load names it. Gives what there is to tell when that fails: the
/// user may only read the folder of a colleague's captures. Empty: all is well.
QString appendToErrorsFile(SiteMessages &messages, const LoadState &load, bool withHeader)
{
    // Once set, the name is used again, so later blocks of the load go to the same file.
    if (messages.glbErrFileName.isEmpty())
        messages.glbErrFileName = errorsFileOf(load.glbLoad.sFileName);

    // A failure becomes text instead of an exception, because the caller still has to show the
    // lines to the user.
    try {
        QFile file(messages.glbErrFileName);
        // Append creates a file that is not there yet and keeps the blocks already written.
        if (!file.open(QIODevice::Append))
            throw Error::ofFile(Error::PermissionDenied, file.fileName(), file.errorString());
        writeAll(file, blockOf(messages, load, withHeader));
        return {};
    } catch (const Error &failure) {
        return u"\rThe Errors file could not be written - %1\r"_s.arg(failure.description);
    }
}

/// The lines as a box shows them.
QString listOf(const QStringList &lines)
{
    QString list;
    for (const QString &line : lines)
        list += u"- "_s + line + u'\r';
    return list;
}

/// The first line that holds "ERROR" decides; warnings behind it don't count any more.
void setFlags(SiteMessages &messages)
{
    // A warning in front of the first error has set its own flag by then, so both flags can be
    // true. Nothing is lowered here: flags from an earlier summary stay up.
    for (const QString &line : messages.glbErrors) {
        if (line.contains(u"ERROR", Qt::CaseInsensitive)) {
            messages.glbLoadErrorsState = true;
            return;
        }
        if (line.contains(u"WARNING", Qt::CaseInsensitive))
            messages.glbLoadWarnings = true;
    }
}

Answer showSummary(const SiteMessages &messages, const QString &fileFault, const ProgramState &program)
{
    const QString list = listOf(messages.glbErrors);
    const QString title = program.glbMsgDialogTitle + u" - Errors Summary"_s;

    // The flag may come from an earlier summary of the load; the answer is then Cancel even if the
    // new lines hold warnings only.
    if (messages.glbLoadErrorsState) {
        dialogs().ask({.text = list + u"\rA critical Error has been detected\rZarvello "_s + program.glbVersion
                + u" can not load the .log File\r"_s
                + (fileFault.isEmpty() ? u"Please, refer to the Errors file\r"_s : fileFault),
            .icon = Icon::Critical,
            .title = title,
            .help = ErrorsSummaryHelp});
        // The box offers no choice, so its own answer is not used.
        return Answer::Cancel;
    }
    return dialogs().ask(
        {.text = list + fileFault + u"\rErrors have been detected during LOG file validation\rDo you want to proceed"_s,
            .icon = Icon::Question,
            .buttons = Buttons::YesNo,
            .title = title,
            .preset = Answer::No,
            .help = ErrorsSummaryHelp,
            .helpButton = true});
}

}

QString obstacleOf(const Error &failure, const LoadState &load)
{
    // For a table failure the description holds just the name of the table, so the sentence is
    // built around it; for a file failure it is already the whole message.
    if (failure.cause == Error::Cause::Table)
        return u"The reference data does not fit this system.\r\rTable %1\rSite: %2"_s.arg(
            failure.description, load.glbLoadSite);
    return failure.cause == Error::Cause::File ? failure.description : QString();
}

QString reasonOrAdvice(const Error &failure, const LoadState &load)
{
    const QString obstacle = obstacleOf(failure, load);
    return obstacle.isEmpty() ? u"Please, contact your Zarvello support desk for assistance"_s : u'\r' + obstacle;
}

bool ShowProcessError(const Error &failure, QStringList &glbErrors)
{
    const int number = failure.ownNumber();
    // Leaves before the box and the line, so stopped work adds nothing to the errors, yet the
    // caller is told not to go on.
    if (number == UserAbort)
        return false;
    dialogs().ask(processBox(failure));
    // Keeps the real description even where the box showed a fixed text. The prefix makes setFlags
    // count the line as an error, so a later summary of these lines ends in Cancel.
    glbErrors.append(u"ERROR: "_s + failure.description);
    return number == 261 || number == 265 || number == 266;
}

Answer ReportLogValidationErrors(SiteMessages &messages, const LoadState &load, const ProgramState &program)
{
    // With nothing to report the flags are lowered as well, and the next block that is written
    // gets a header again.
    if (messages.glbErrors.isEmpty()) {
        messages.glbLoadWarnings = false;
        messages.glbLoadErrorsState = false;
        return Answer::Yes;
    }
    // Has to run before setFlags: the header is written only while both flags are still down.
    // Lines with neither "ERROR" nor "WARNING" leave them down, so the block after those has a
    // header too.
    const QString fileFault =
        appendToErrorsFile(messages, load, !messages.glbLoadWarnings && !messages.glbLoadErrorsState);
    setFlags(messages);
    const Answer answer = showSummary(messages, fileFault, program);
    // Prevents the same lines from being written again by the next summary; flags and file name
    // stay.
    messages.glbErrors.clear();
    return answer;
}

void WriteErrorsFile(SiteMessages &messages, const LoadState &load)
{
    if (messages.glbErrors.isEmpty())
        return;
    // Without the file the user could not look the lines up, so the box lists them in full.
    if (const QString fault = appendToErrorsFile(messages, load, true); !fault.isEmpty()) {
        dialogs().ask({.text = listOf(messages.glbErrors) + fault, .icon = Icon::Exclamation});
        return;
    }
    const QString details = u"\rPlease, check the Errors file for details"_s;
    // The two checks are independent: both boxes may appear, and other lines are written without
    // any box.
    if (anyContains(messages.glbErrors, u"Feature not recognized "_s))
        dialogs().ask({.text = u"Some software features were not recognized -"_s + details, .icon = Icon::Exclamation});
    if (anyContains(messages.glbErrors, u"License Limits error"_s))
        dialogs().ask({.text = u"License information is missing -"_s + details, .icon = Icon::Exclamation});
}
