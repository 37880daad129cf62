#pragma once

#include "app/reports/reportfile.h"

class RichTextBox;
namespace Ui {
class frmRlsFBP;
}

/// The two reports in the repackaging window: their boxes, their commands, and the status line while they are written.
class ReportPages {
public:
    ReportPages(const Ui::frmRlsFBP &controls, const OutputSource &source);

    /// False: it failed, and the user has been told.
    bool write(Report report, const QString &path);

    /// Shows the working file of a report anew.
    void load(Report report);

    /// Both steps, for the working file.
    void rebuild(Report report);

    /// The same if that has failed last time, as on a full disk. False: it fails again.
    bool rebuildFailed(Report report);

    /// Lets one of the updates change its lines, and shows the summary with them.
    void updateSummary(bool (*update)(const OutputSource &));

    /// Forgets the reports of the site before, and takes the user's font.
    void clear();

    void enableCommands(Report report, bool enabled);
    void showStatus(const QString &text);
    RichTextBox *box(Report report) const;

private:
    const Ui::frmRlsFBP &m_ui;
    const OutputSource &m_source;
    QSet<Report> m_failed; ///< those that show an earlier state
};
