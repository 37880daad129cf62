#pragma once

#include "app/common/state/repackchoices.h"
#include "platform/windows/windows.h"
#include "ui_frmoptionalchoices.h"

/// The optional features, one row each, ticked when they are to stay.
class frmOptionalChoices : public FormWindow, public Ui::frmOptionalChoices {
public:
    frmOptionalChoices(QWidget *owner, const QList<clsSwFeature> &features);

private:
    static void toggle(QTreeWidgetItem *row);
};
