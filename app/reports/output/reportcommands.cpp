/*
 * Carries out the Save and Print commands for either report. Both run the checks first, in a fixed
 * order and inside withOutcome, and go on only if none of them throws. Saving writes a new report
 * and copies it to the working file, whereas printing takes the document that the window already
 * shows.
 */
#include "app/reports/output/reportcommands.h"

#include "app/common/files.h"
#include "app/common/printing.h"
#include "app/reports/output/outputchecks.h"
#include "platform/files/files.h"
#include "platform/windows/windows.h"

#include <QPrinter>

using namespace Qt::StringLiterals;

namespace {

FileChoice proposal(Report report, const OutputSource &source)
{
    // The kind of report decides title, folder and file name together. Printing uses the name as
    // well, as that of the print job.
    const bool isSummary = report == Report::Summary;
    return {.title = (isSummary ? source.load.glbOperationDescription : u"Details"_s) + u" Report"_s,
        .filter = u"Rich Text Files ( *.rtf)|*.rtf|All files (*.*)|*.*|Text Files (*.txt)|*.txt"_s,
        .folder =
            source.settings.glbDefaultPaths[isSummary ? DefaultPath::SummaryReports : DefaultPath::DetailedReports],
        .name = (isSummary ? u"repsum_"_s : u"repdet_"_s) + GetFileBaseName(source.load.glbLoad.sFileName)};
}

}

void save_Report(Report report, const OutputSource &source, OutputWindow &window)
{
    withOutcome(Outcome::SavingFailed, [&] {
        checkWiredFor(window);
        checkIdentity(source, window);
        checkLicenceLimits(source, window);
        checkOptionalFeatures(window);
        checkLostFeatures(window);

        QString &path = source.site.glbReportFilePath;
        // The old path is cleared first, so it does not remain as the current report file when the
        // save box throws.
        path.clear();
        path = askWhereToSave(proposal(report, source));
        checkReplacing(path);

        const Pointer hourglass;
        if (!window.writeReport(report, path))
            throw Error::own(Outcome::NotWritten);
        // The working file becomes a copy of the saved one, so the window loads the very same
        // content.
        writeWholeFile(workingFile(report), readWholeFile(path));
        window.loadReport(report);
    });
}

void print_report(Report report, const OutputSource &source, OutputWindow &window)
{
    constexpr int Margin = 1000;

    withOutcome(Outcome::PrintingFailed, [&] {
        checkWiredFor(window);
        checkIdentity(source, window);
        checkOptionalFeatures(window);
        checkLostFeatures(window);

        QPrinter printer(QPrinter::HighResolution);
        printer.setDocName(proposal(report, source).name);
        if (!dialogs().printer(printer))
            throw Error::own(Outcome::NoPrinterChosen);
        PrintRichText(window.shownReport(report), printer, Margin, source.settings.glbPrinterFont);
    });
}
