/*
 * Lays a frameless, application-modal panel over a given area of another window, and turns an
 * attempt to close it into a click on its cancel button, so that only code can close it.
 */
#include "app/shell/panelwaitback.h"

panelWaitBack::panelWaitBack(QWidget *owner)
    : FormWindow(owner, Qt::Dialog | Qt::FramelessWindowHint)
{
    setupUi(this);
    setWindowModality(Qt::ApplicationModal);
    setCancelButton(cmdESC);
}

void panelWaitBack::showOver(const QWidget &area)
{
    setFixedWidth(area.width());
    setMinimumHeight(area.height());
    move(area.mapToGlobal(QPoint(0, 0)));
    show();
}

/// Whoever closes the panel wants the load to stop.
bool panelWaitBack::queryUnload(CloseReason reason)
{
    if (reason != CloseReason::Code)
        cmdESC->click();
    return reason == CloseReason::Code;
}
