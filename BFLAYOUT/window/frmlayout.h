#pragma once

#include "BFLAYOUT/survey/rows.h"
#include "platform/windows/windows.h"

#include <optional>

class ModulePage;

namespace Ui {
class frmLayout;
}

/// The bay-face window: a page of the open survey, the commands on its file, and the wired-for counters. It decides
/// nothing about them.
class frmLayout : public FormWindow {
    Q_OBJECT
public:
    frmLayout();
    ~frmLayout() override;

    /// In place of the page of another survey. The window takes the size that the fullest module needs.
    void setPage(std::unique_ptr<ModulePage> page);
    ModulePage &page() const { return *m_page; }

    /// Which commands are open: Undo Last and Save, or else Save as, Open and Own survey.
    void setChanged(bool changed);
    /// Without edits as well: the user's file may lack what the host has changed.
    void offerSave(bool needed);
    void offerOwnSurvey(bool needed);
    bool isChanged() const;

    void setStatus(const QString &text);

    struct WiredFor {
        WiredForCounts toFit;
        WiredForCounts set;
    };
    /// No value: no counters.
    void showWiredFor(const std::optional<WiredFor> &counts);

Q_SIGNALS:
    void Rollback();
    void SaveAll();
    /// Also in place of closing by the user: the window stays until it is unloaded.
    void ExitForm();
    void SaveNewSiteSurvey();
    void OpenNewSiteSurvey();
    void OpenOwnSiteSurvey();

protected:
    void closeEvent(QCloseEvent *event) override;

private:
    std::unique_ptr<Ui::frmLayout> ui;
    std::unique_ptr<ModulePage> m_page;
};
