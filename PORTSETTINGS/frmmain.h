#pragma once

#include "platform/windows/windows.h"
#include "ui_frmmain.h"

class QButtonGroup;

/// The port settings window: its lists hold each entry's code as data, its options have theirs as id.
class frmMain : public FormWindow, public Ui::frmMain {
public:
    explicit frmMain(QWidget *owner);

    QButtonGroup *optFlow;
    QButtonGroup *optEcho;
};
