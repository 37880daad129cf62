#pragma once

#include "app/connections/frmproperty.h"
#include "app/shell/frmsignon.h"
#include "app/shell/frmsystemdefaults.h"
#include "app/shell/loadforms.h"
#include "platform/windows/windows.h"
#include "ui_frmmain.h"

/// The main window. Opening it starts the program.
class frmMain : public FormWindow, private Ui::frmMain {
    Q_OBJECT
public:
    explicit frmMain(Program &program);

    void opened() override;

    /// Shows the loaded system.
    void ShowMainDetails(bool visible);
    void ClearMainDetails();

    /// Tells what was saved for the loaded system, and whether its order file is still missing.
    void showSaveInfo(const QString &text, bool orderFileMissing);

    /// Shows another window in this one's place until that is closed.
    void giveWayTo(FormWindow &other);

    /// Shows the system defaults until they are closed. False: the program is to end.
    bool askSystemDefaults();

protected:
    bool event(QEvent *event) override;
    bool queryUnload(CloseReason reason) override;

private:
    void actOnRequests();
    void showSite();
    void loadLogFile();
    void openConnectionDetails();
    void printListing();
    frmSystemDefaults *loadSystemDefaultsForm();
    void openSystemDefaults();
    void maintainReleases();
    void showAbout();
    void exitProgram();

    Program &m_program;
    LoadForms m_loadForms;
    bool m_loading = false;
    bool m_adminAccepted = false;
    FormSlot<frmSystemDefaults> m_defaults;
    FormSlot<frmSignOn> m_about;
    FormSlot<frmProperty> m_connection;
};
