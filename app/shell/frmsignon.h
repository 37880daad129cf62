#pragma once

#include "platform/windows/windows.h"
#include "ui_frmsignon.h"

/// The splash window of the start, and the about box.
class frmSignOn : public FormWindow, private Ui::frmSignOn {
public:
    enum Use { Splash, About };
    frmSignOn(const QString &version, Use use, QWidget *owner = nullptr);
};
