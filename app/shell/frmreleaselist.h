#pragma once

#include "app/common/state/datapaths.h"
#include "app/common/state/programstate.h"
#include "app/common/state/siteidentity.h"
#include "platform/windows/windows.h"
#include "ui_frmreleaselist.h"

/// Replaces the release of the loaded system, which has no package list, by one that the user chooses. There is no
/// other way out.
class frmReleaseList : public FormWindow, private Ui::frmReleaseList {
public:
    frmReleaseList(const DataPaths &paths, const ProgramState &program, SiteIdentity &site, QWidget *owner = nullptr);

protected:
    bool queryUnload(CloseReason reason) override { return reason == CloseReason::Code; }

private:
    void selectReleaseBefore(const QString &release);
    void accept();

    SiteIdentity &m_site;
};
