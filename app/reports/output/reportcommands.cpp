#include "app/reports/output/reportcommands.h"

#include "app/common/files.h"
#include "app/common/printing.h"
#include "app/reports/output/outputchecks.h"
#include "app/reports/reportfile.h"
#include "platform/files/files.h"
#include "platform/windows/windows.h"

#include <QPrinter>

using namespace Qt::StringLiterals;

namespace {

Report reportOf(int Index)
{
    return Index == 0 ? Report::Summary : Report::Detailed;
}

FileChoice proposal(Report report, const OutputSource &source)
{
    const bool isSummary = report == Report::Summary;
    return {.title = (isSummary ? source.load.glbOperationDescription : u"Details"_s) + u" Report"_s,
        .filter = u"Rich Text Files ( *.rtf)|*.rtf|All files (*.*)|*.*|Text Files (*.txt)|*.txt"_s,
        .folder =
            source.settings.glbDefaultPaths[isSummary ? DefaultPath::SummaryReports : DefaultPath::DetailedReports],
        .name = (isSummary ? u"repsum_"_s : u"repdet_"_s) + GetFileBaseName(source.load.glbLoad.sFileName)};
}

}

void save_Report(int Index, const OutputSource &source, OutputWindow &window)
{
    withOutcome(Outcome::SavingFailed, [&] {
        checkWiredFor(window);
        checkIdentity(source, window);
        checkLicenceLimits(source, window);
        checkOptionalFeatures(window);
        checkLostFeatures(window);

        QString &path = source.site.glbReportFilePath;
        path.clear();
        path = askWhereToSave(proposal(reportOf(Index), source));
        checkReplacing(path);

        const Pointer hourglass;
        if (!window.writeReport(Index, path))
            throw Error::own(Outcome::NotWritten);
        writeWholeFile(workingFile(reportOf(Index)), readWholeFile(path));
        window.loadReport(Index);
    });
}

void print_report(int Index, const OutputSource &source, OutputWindow &window)
{
    constexpr int Margin = 1000;

    withOutcome(Outcome::PrintingFailed, [&] {
        checkWiredFor(window);
        checkIdentity(source, window);
        checkOptionalFeatures(window);
        checkLostFeatures(window);

        QPrinter printer(QPrinter::HighResolution);
        printer.setDocName(proposal(reportOf(Index), source).name);
        if (!dialogs().printer(printer))
            throw Error::own(Outcome::NoPrinterChosen);
        PrintRichText(window.shownReport(Index), printer, Margin, source.settings.glbPrinterFont);
    });
}
