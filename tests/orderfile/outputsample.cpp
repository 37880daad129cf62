/*
 * Builds a test sample from a capture: the survey is made first, the session is then played
 * without a window, and both reports are written from the source it leaves and loaded for display.
 * The free functions turn a section builder or a failing call into values that a test can compare.
 */
#include "tests/orderfile/outputsample.h"

#include "app/reports/detailedreport.h"
#include "app/reports/reportupdates.h"
#include "app/reports/summaryreport.h"
#include "platform/boxes/boxes.h"
#include "platform/richtext/richtext.h"
#include "tests/support/failureof.h"
#include "tests/support/survey.h"

using namespace Qt::StringLiterals;

OutputSample::OutputSample(const QString &capture)
    : OpenedSample(capture)
{
    makeSurvey(program.paths.glbLayoutDbPath, sampleSurvey(capture));
    session.playWithoutWindow(repackaging);
    for (const Report report : {Report::Summary, Report::Detailed}) {
        if (!writeReport(report, workingFile(report)))
            qFatal("No report of %s", qPrintable(capture));
        loadReport(report);
    }
}

void OutputSample::plSystemIDTextChange()
{
    // Loading just reads the working files, so the new id has to be in them first.
    updateSystemId(source);
    loadReport(Report::Summary);
    loadReport(Report::Detailed);
}

bool OutputSample::writeReport(Report report, const QString &path)
{
    return (report == Report::Summary ? createSummaryReport(path, source) : createDetailedReport(path, source)).written;
}

void OutputSample::loadReport(Report report)
{
    readRtf(readWholeFile(workingFile(report)), m_reports[int(report)]);
}

QString OutputSample::browseFolder(const QString &title, const QString &startPath)
{
    return dialogs().folder({.title = title, .folder = startPath});
}

QStringList linesOf(void (*builder)(TextWriter &, const OutputSource &), const OutputSource &source)
{
    const QString path = workFile(u"section.tmp"_s);
    TextWriter stream(path);
    builder(stream, source);
    // Closed before the file is read back, so that no text is still held by the stream.
    stream.close();
    return fromAnsi(readWholeFile(path)).split(u"\r\n"_s, Qt::SkipEmptyParts);
}

int outcomeOf(const std::function<void()> &call)
{
    // An error text starts with its number, so "2008 482: Printer error" gives 2008, and an empty
    // text gives 0.
    return failureOf(call).section(u' ', 0, 0).toInt();
}
