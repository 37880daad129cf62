#pragma once

#include "app/manualorder/blanklayout.h"
#include "BFLAYOUT/clslayout.h"
#include "CUSTOMIZELAYOUT/clscustomizelayout.h"
#include "platform/windows/windows.h"
#include "ui_frmbuildzvi.h"

/// A system that is typed in by hand, and the blank site survey that is made for it.
class frmBuildZVI : public FormWindow, private Ui::frmBuildZVI {
    Q_OBJECT
public:
    explicit frmBuildZVI(Program &program);

    void opened() override;

protected:
    bool queryUnload(CloseReason reason) override;

private:
    void offerSystemTypes();
    void selectModules();
    void mCustomLayout_KillCustomLayout(bool bCancel);
    void describeSite();
    void createLayout();
    void showLayout(const ModuleCounts &counts);
    void mLayout_KillLayout();

    Program &m_program;
    QList<std::pair<QString, QStringList>> m_systems;
    ComponentPtr<clsCustomizeLayout> mCustomLayout;
    ComponentPtr<clsLayout> mLayout;
};
