#pragma once

#include "platform/windows/windows.h"
#include "ui_frmmain.h"

/// The message window. It blocks the program's other windows, and only its OK button closes it.
class frmMain : public FormWindow, public Ui::frmMain {
public:
    explicit frmMain(QWidget *owner);

    void showMessage(const QString &text, const QColor &colour, int iconNumber);

protected:
    bool queryUnload(CloseReason reason) override { return reason != CloseReason::User; }
};
