#pragma once

#include "platform/boxes/boxes.h"
#include "platform/windows/windows.h"
#include "ui_frmipcardusage.h"

/// Lets the user tick lines of a list, some of which are ticked for good.
class frmIpCardUsage : public FormWindow, private Ui::frmIpCardUsage {
public:
    frmIpCardUsage(const Choice &choice, QWidget *owner);

    /// The lines that the user ticked.
    QStringList answer() const;

protected:
    /// Closing would drop the ticks: only OK ends the question.
    bool queryUnload(CloseReason reason) override { return reason != CloseReason::User; }
};
