#pragma once

#include "app/shell/program.h"

#include <functional>

/// Runs one step of a load, unless the user has asked to stop. Shows its failure. Where the load cannot do without the
/// step, it ends with the number given here and the failure's own message, or silently when the user stopped it.
void runStep(Program &program, LoadWindows &windows, int stopNumber, const std::function<void()> &step);

/// Shows the wait panel with what the program is doing to the chosen file.
void showWaitPanel(const Program &program, LoadWindows &windows, const QString &work);
