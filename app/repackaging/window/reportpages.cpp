/*
 * Writes the two reports to their working files and shows those files in the window's text boxes,
 * so a box shows its file as it was at the last load. Rebuilding writes and then loads; the
 * summary can also be changed by an update to its file and loaded again. The set of failed reports
 * links the attempts: a report is entered before it is rebuilt and leaves once both steps have
 * gone through, so a later call can tell whether to try again.
 */
#include "app/repackaging/window/reportpages.h"

#include "app/common/reportfont.h"
#include "app/common/showfailure.h"
#include "app/reports/detailedreport.h"
#include "app/reports/summaryreport.h"
#include "platform/windows/windows.h"
#include "ui_frmrlsfbp.h"

#include <QFile>
#include <QScopeGuard>
#include <QScrollBar>

using namespace Qt::StringLiterals;

ReportPages::ReportPages(const Ui::frmRlsFBP &controls, const OutputSource &source)
    : m_ui(controls)
    , m_source(source)
{
}

RichTextBox *ReportPages::box(Report report) const
{
    return report == Report::Summary ? m_ui.rchReport_0 : m_ui.rchReport_1;
}

void ReportPages::clear()
{
    constexpr int PageMargin = 16;
    for (const Report report : {Report::Summary, Report::Detailed}) {
        QFile::remove(workingFile(report));
        box(report)->document()->setDocumentMargin(PageMargin);
        box(report)->setFont(fontOf(m_source.settings.glbPrinterFont));
    }
}

bool ReportPages::write(Report report, const QString &path)
{
    const bool isSummary = report == Report::Summary;
    const Pointer hourglass;
    showStatus(isSummary ? u"Building Summary Report..."_s : u"Building Detailed Report..."_s);
    // The status line is emptied on every way out, also when a report writer throws.
    const auto atEnd = qScopeGuard([this] { showStatus({}); });

    const ReportResult result = isSummary ? createSummaryReport(path, m_source) : createDetailedReport(path, m_source);
    // Without a value here, the buttons and menu items keep the state they have.
    if (result.commandsEnabled)
        enableCommands(report, *result.commandsEnabled);
    return result.written;
}

/// The user goes on reading at the same place.
void ReportPages::load(Report report)
{
    QScrollBar *scrollBar = box(report)->verticalScrollBar();
    // Read before loading, which replaces the text. If the new report is shorter, the scroll bar
    // limits the old place to its new range.
    const int place = scrollBar->value();
    box(report)->loadFile(workingFile(report));
    scrollBar->setValue(place);
}

void ReportPages::rebuild(Report report)
{
    // Marked first, so that both the early return and an error while loading leave it marked.
    m_failed.insert(report);
    if (!write(report, workingFile(report)))
        return;
    showFailure([&] {
        load(report);
        m_failed.remove(report);
    });
}

bool ReportPages::rebuildFailed(Report report)
{
    if (m_failed.contains(report))
        rebuild(report);
    return !m_failed.contains(report);
}

void ReportPages::updateSummary(bool (*update)(const OutputSource &))
{
    showFailure([&] {
        if (update(m_source))
            load(Report::Summary);
    });
}

void ReportPages::enableCommands(Report report, bool enabled)
{
    const bool isSummary = report == Report::Summary;
    (isSummary ? m_ui.cmdSave_0 : m_ui.cmdSave_1)->setEnabled(enabled);
    (isSummary ? m_ui.cmdPrint_0 : m_ui.cmdPrint_1)->setEnabled(enabled);
    (isSummary ? m_ui.mnuSave : m_ui.mnuSaveDetails)->setEnabled(enabled);
    (isSummary ? m_ui.mnuPrint : m_ui.mnuPrintDetails)->setEnabled(enabled);
}

void ReportPages::showStatus(const QString &text)
{
    m_ui.lbstatus->setText(text);
    m_ui.lbstatus->repaint(); // no events run while a report is written
}
