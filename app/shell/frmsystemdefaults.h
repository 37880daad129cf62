#pragma once

#include "app/shell/systemdefaults.h"
#include "platform/components/components.h"
#include "platform/windows/windows.h"
#include "ui_frmsystemdefaults.h"

class clsPort;

/// Shows the folders of the user's files, one row for each kind of file.
void loadPathGridfromArray(QTableWidget &grid, const std::array<QString, DefaultPath::Count> &folders);

/// Edits the system defaults. They are read anew whenever the window opens. Folders and font are in force at once,
/// everything else with OK, which stores all of them.
class frmSystemDefaults : public FormWindow, private Ui::frmSystemDefaults {
    Q_OBJECT
public:
    /// The administrator's password is asked for until it has been accepted once.
    frmSystemDefaults(Program &program, bool &adminAccepted, QWidget *owner = nullptr);
    ~frmSystemDefaults() override;

    void opened() override;

Q_SIGNALS:
    void stored();
    /// The user gives no valid e-mail address, without which the program does not run.
    void programEnds();

private:
    void showDefaults();
    void showUser();
    void showPreferredSerial();
    void selectSite(const QString &site);

    void changeUser();
    void changeFolder();
    QString askFolder(int row);
    QString askAddressBookFolder();
    void changeFont();
    void resetFont();
    void makePort();
    void changePort();

    void guardMaxBuffer();
    bool checkMaxBuffer();
    void finishEditing(const QWidget *control);
    bool mayChooseSite();
    void accept();

    Program &m_program;
    bool &m_adminAccepted;
    SystemDefaults m_defaults;
    clsUser m_user;
    ComponentPtr<clsPort> m_port;
};
