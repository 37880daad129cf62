/*
 * Declares the window that shows a system's packages and licence limits, works on the state of its
 * caller and can clear it or ask for another load.
 */
#pragma once

#include "app/common/state/loadedsite.h"
#include "app/common/state/loadstate.h"
#include "app/common/state/prefbpstate.h"
#include "app/common/state/programstate.h"
#include "app/common/state/usersettings.h"
#include "platform/windows/windows.h"
#include "ui_frmbuildld22.h"

/// Shows the packages and licences of a system on a release before the service levels.
class frmBuildLD22 : public FormWindow, private Ui::frmBuildLD22 {
public:
    frmBuildLD22(PreFbpState &preFbp, LoadedSite &site, ProgramState &program, const LoadState &load,
        const UserSettings &settings, QWidget *owner = nullptr);

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    void showState();
    void fitToScreen();
    void clear();
    void loadAnother();

    // References to the caller's state: clear() resets it for the whole program, not just for this
    // window.
    PreFbpState &m_preFbp;
    LoadedSite &m_site;
    ProgramState &m_program;
};
