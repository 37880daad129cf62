#pragma once

#include "app/repackaging/messages.h"
#include "app/repackaging/repackaging.h"
#include "app/repackaging/window/reportpages.h"
#include "app/repackaging/window/surveyhost.h"
#include "app/reports/output/outputwindow.h"
#include "CHOICEDESK/clsoptionalchoices.h"
#include "platform/windows/windows.h"
#include "ui_frmrlsfbp.h"

/// The window that follows a load on the feature-based path: from the loaded site to its reports and its order file.
class frmRlsFBP : public FormWindow, private Ui::frmRlsFBP, private OutputWindow {
    Q_OBJECT
public:
    explicit frmRlsFBP(Program &program);

    /// Unloads the window when the licences cannot be calculated.
    void opened() override;

Q_SIGNALS:
    /// For the main window: what was saved, or could not be. Empty: neither.
    void saveInfo(const QString &text, bool orderFileMissing);

protected:
    bool queryUnload(CloseReason reason) override;
    void changeEvent(QEvent *event) override;

private:
    void connectChoices();
    void connectCommands();
    void orderTabStops();

    void showDetails();
    void showServiceLevels();
    void offerOptionalFeatures();
    void buildSurvey();

    void levelSelected();
    void showLostFeatures();
    void optionalFeaturesClosed(CloseReason reason);

    void allocationEdited(Wired::Box box, const QString &text);
    void focusLeft(const QWidget *control);
    bool placesCards(Wired::Box box) const;
    bool isMissedBySurvey(Wired::Box box) const;
    void leaveBox(Wired::Box box);
    void followAllocation(Wired::Box box);
    void applyPendingBoxes(const QWidget *left = nullptr);
    void focusFirstEmptyBox();

    void acknowledge(const Notice &notice);
    void run(Command command);
    QString work(Command command);
    void tellOutcome(Command command, const Error &outcome);
    void tellMainWindow();
    void exportBom();
    void openSiteSurvey();
    bool confirmsSurvey(const QString &work) const;
    void requireSurvey(const QString &work);

    void fitToControls();
    void toggleReports();
    void arrangeReports();
    void showCommandsOf(int page);
    void bringReportUpToDate();

    bool wiredForBoxIsEmpty() const override;
    void plSystemIDTextChange() override;
    clsOptionalChoices *optionalChoices() override;
    QString lostFeatures() const override;
    bool writeReport(Report report, const QString &path) override;
    void loadReport(Report report) override;
    const QTextDocument &shownReport(Report report) const override;
    void showStatus(const QString &text) override;
    QString browseFolder(const QString &title, const QString &startPath) override;

    Program &m_program;
    Repackaging m_repackaging;
    ReportPages m_reports;
    SurveyHost m_survey;
    ComponentPtr<clsOptionalChoices> mOptionalChoices;
    bool mb_Rebuilding = false; ///< the reports follow a box; commands wait
    std::optional<Wired::Box> m_typedSlots; ///< the box that the user has typed a number of slots into
    QMap<Command, QString> m_failures; ///< what the main window says of them, until the command succeeds
    bool m_reportsWanted = false; ///< while the window is not maximised
    int m_smallHeight = 0; ///< before the reports were shown
};
