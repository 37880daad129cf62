/*
 * Gives both reports their common frame and handles their files. writeReport collects the head,
 * the caller's sections and the end line in memory and saves them in one go; an Error on the way
 * becomes a message and a ReportResult. changeReport edits a finished working file line by line.
 * Both save through saveLines, so line ends and encoding are the same.
 */
#include "app/reports/reportfile.h"

#include "app/common/errors.h"
#include "app/reports/sitefacts.h"
#include "platform/boxes/boxes.h"
#include "platform/error/error.h"
#include "platform/files/files.h"
#include "platform/text/text.h"

#include <QFile>

using namespace Qt::StringLiterals;

namespace {

void writeHead(RtfWriter &rtf, Report report, const OutputSource &source)
{
    rtf.begin(source.settings.glbPrinterFont.sFontName, report == Report::Detailed);
    rtf.format(RtfWriter::Notice);
    if (source.site.glbLoadWarnings)
        rtf.line(u"!! Zarvello has detected error(s)/Warning(s) when loading file !!");
    if (!hasHardwareConfiguration(source))
        rtf.line(u"!! Hardware configuration not available !!");
    rtf.picture();

    rtf.format(RtfWriter::Product);
    rtf.line(u"Zarvello "_s + source.program.glbVersion);
    rtf.format(RtfWriter::Title);
    rtf.line((report == Report::Summary ? source.load.glbOperationDescription : u"Detailed"_s) + u" Report"_s);
    rtf.rule();
}

void saveLines(const QString &path, const QStringList &lines)
{
    // Lines are parted by CR LF, and the last one ends with it too.
    writeWholeFile(path, toAnsi(lines.join(u"\r\n") + u"\r\n"_s));
}

ReportResult showFailure(Report report, const Error &failure, const LoadState &load)
{
    // Here the file could not be written, which says nothing about the site. The result therefore
    // leaves commandsEnabled unset, while the failures below set it to false.
    if (failure.number == Error::PermissionDenied || failure.number == Error::DiskFull) {
        const bool mayBeOpen = failure.number == Error::PermissionDenied;
        dialogs().ask({.text = u"An error has occured: "_s + failure.description
                + (mayBeOpen ? u"\rPlease ensure the report file in not already opened"_s : QString()),
            .icon = Icon::Critical});
        return {};
    }
    dialogs().ask({.text = u"Zarvello is unable to generate a %1 Report for this System.\r"_s.arg(
                               report == Report::Summary ? u"Summary"_s : u"Details"_s)
            + reasonOrAdvice(failure, load),
        .icon = Icon::Exclamation});
    return {.commandsEnabled = false};
}

}

QString workingFile(Report report)
{
    // One fixed name for each report: a new one takes the place of the last, and all who load,
    // copy or change it meet at this path.
    return workFile(report == Report::Summary ? u"zvtmpsummary.rtf"_s : u"zvtmpdetailed.rtf"_s);
}

ReportResult writeReport(
    Report report, const QString &path, const OutputSource &source, const std::function<void(RtfWriter &)> &sections)
{
    try {
        RtfWriter rtf;
        writeHead(rtf, report, source);
        sections(rtf);
        rtf.WriteLine(RtfWriter::EndLine.toString());
        // Comes last, so an exception from the head or the sections leaves an earlier file as it
        // was.
        saveLines(path, rtf.lines());
        return {.written = true, .commandsEnabled = true};
    } catch (const Error &failure) {
        return showFailure(report, failure, source.load);
    }
}

bool changeReport(Report report, const std::function<void(QStringList &)> &change)
{
    const QString path = workingFile(report);
    if (!QFile::exists(path))
        return false;

    QStringList lines;
    // The reader lives no longer than the loop, so it is gone before the same file is written
    // again.
    for (LineReader reader(path); !reader.atEnd();)
        lines.append(reader.readLine());
    // An exception from the change goes on to the caller, and the file keeps its old content.
    change(lines);
    saveLines(path, lines);
    return true;
}

QString reportDate(QDate day)
{
    // Day and month have two digits, as in 05-03 for the fifth of March. An invalid date gives an
    // empty string.
    return day.toString(u"dd-MM-yyyy");
}
