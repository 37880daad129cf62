#pragma once

#include "platform/windows/windows.h"
#include "ui_panelwaitback.h"

/// Shows how far a load has come. While it is open the other windows take no input; Esc stops the load.
class panelWaitBack : public FormWindow, public Ui::panelWaitBack {
public:
    explicit panelWaitBack(QWidget *owner);

    /// Covers this part of the window below.
    void showOver(const QWidget &area);

protected:
    bool queryUnload(CloseReason reason) override;
};
