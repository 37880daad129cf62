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
    for (const int Index : {0, 1}) {
        if (!writeReport(Index, workingFile(Report(Index))))
            qFatal("No report of %s", qPrintable(capture));
        loadReport(Index);
    }
}

void OutputSample::plSystemIDTextChange()
{
    updateSystemId(source);
    loadReport(0);
    loadReport(1);
}

bool OutputSample::writeReport(int Index, const QString &path)
{
    return (Index == 0 ? createSummaryReport(path, source) : createDetailedReport(path, source)).written;
}

void OutputSample::loadReport(int Index)
{
    readRtf(readWholeFile(workingFile(Report(Index))), m_reports[Index]);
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
    stream.close();
    return fromAnsi(readWholeFile(path)).split(u"\r\n"_s, Qt::SkipEmptyParts);
}

int outcomeOf(const std::function<void()> &call)
{
    return failureOf(call).section(u' ', 0, 0).toInt();
}
