#pragma once

#include "app/shell/program.h"
#include "platform/windows/windows.h"
#include "ui_frmloadoptions.h"

/// Asks what to load: a LOG file, a new system of a release before the service levels, or an order file made by hand.
/// Fills glbLoad.
class frmLoadOptions : public FormWindow, private Ui::frmLoadOptions {
public:
    /// The folder stays for the run: the next opening goes on where the user looked last.
    frmLoadOptions(Program &program, QString &sCurrentFolder, QWidget *owner = nullptr);

    void opened() override;

protected:
    void keyPressEvent(QKeyEvent *event) override;
    bool queryUnload(CloseReason reason) override;

private:
    enum Tab { NewLd22, NewZvi, Existing };

    void offerTabs();
    void offerPrevious();
    void offerSystemTypes(const QString &release);
    void offerOk();

    void openDrive(int entry);
    void openFolder(const QString &folder);
    void openDefaultFolder();
    void showFolders();
    void showDrive();
    void showFiles();

    QString missing() const;
    void accept();
    void takePrevious();
    void cancel();

    Program &m_program;
    tLoadRequest &m_request;
    QString &sCurrentFolder;
};
