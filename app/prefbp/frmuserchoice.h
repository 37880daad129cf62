#pragma once

#include "platform/boxes/boxes.h"
#include "platform/windows/windows.h"
#include "ui_frmuserchoice.h"

/// Lets the user choose one line of a few.
class FrmUserChoice : public FormWindow, private Ui::FrmUserChoice {
public:
    FrmUserChoice(const Choice &choice, QWidget *owner);

    QStringList answer() const { return {lstChoices->currentItem()->text()}; }

private:
    void accept();
};

/// Lets the window answer its questions.
void registerUserChoice();
