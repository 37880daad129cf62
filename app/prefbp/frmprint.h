#pragma once

#include "app/common/state/usersettings.h"
#include "platform/windows/windows.h"
#include "ui_frmprint.h"

/// Prints a listing of packages that the user chooses.
class frmPrint : public FormWindow, private Ui::frmPrint {
public:
    explicit frmPrint(const UserSettings &settings, QWidget *owner = nullptr);

private:
    void chooseFile();
    void printListing();

    const UserSettings &m_settings;
};
