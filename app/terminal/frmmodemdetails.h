#pragma once

#include "app/common/state/connectionstate.h"

class QWidget;

/// Lets the user choose the modem profile and edit the custom one; returns when the window has closed.
void showModemCommands(tModemProfile &glbModem, QWidget *owner);
