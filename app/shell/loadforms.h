/*
 * Puts real forms behind the LoadWindows interface. The program and the main window are held by
 * reference and must outlive the object; forms that stay open after a call has returned are kept
 * in slots here.
 */
#pragma once

#include "app/shell/panelwaitback.h"
#include "app/shell/program.h"

#include <optional>
#include <QElapsedTimer>

class frmBuildZVI;
class frmMain;
class frmRlsFBP;

/// The windows that a load shows.
class LoadForms : public LoadWindows {
public:
    LoadForms(Program &program, frmMain &window);
    ~LoadForms() override;

    void status(const QString &text) override;
    void bar(int value, int maximum) override;
    bool aborted() override;

    void chooseFile() override;
    void chooseRelease() override;
    void clearDetails() override;
    void showWaitPanel(const QString &program, const QString &file) override;
    void hideWaitPanel() override;
    void showPackageGrid() override;
    void showRepackaging() override;
    void showOrderFileBuilder() override;

private:
    Program &m_program;
    frmMain &m_window;
    QString m_currentFolder; // of the Load File dialog
    FormSlot<panelWaitBack> m_panel;
    FormSlot<frmRlsFBP> m_repackaging;
    FormSlot<frmBuildZVI> m_builder;
    // Holds a value only while the wait panel is up.
    std::optional<Pointer> m_hourglass;
    // Invalid until aborted() has run events once.
    QElapsedTimer m_sinceEvents;
};
