#include "app/shell/panelwaitback.h"

panelWaitBack::panelWaitBack(QWidget *owner)
    : FormWindow(owner, Qt::Dialog | Qt::FramelessWindowHint)
{
    setupUi(this);
    setWindowModality(Qt::ApplicationModal);
    setCancelButton(cmdESC);
}
