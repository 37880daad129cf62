#pragma once

#include "platform/boxes/boxes.h"
#include "platform/windows/windows.h"
#include "ui_frmclassquantity.h"

/// Asks for a number up to a maximum.
class frmCLASSquantity : public FormWindow, private Ui::frmCLASSquantity {
public:
    frmCLASSquantity(const Choice &choice, QWidget *owner);

    QStringList answer() const { return {txtClass->text()}; }

private:
    void showHint();
    void accept();

    int m_maximum;
};
