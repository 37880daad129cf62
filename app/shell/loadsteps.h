#pragma once

#include "app/shell/program.h"
#include "platform/boxes/boxes.h"

#include <functional>

/// Esc at a question of the load stops the load while this lives. The other answer would lead to another order.
EscapeStops stopLoadOnEscape(LoadState &load);

/// Runs one step of a load, unless the user has asked to stop. Shows its failure. Where the load cannot do without the
/// step, it ends with the number given here and the failure's own message, or silently when the user stopped it.
void runStep(Program &program, LoadWindows &windows, int stopNumber, const std::function<void()> &step);

/// Shows the wait panel with what the program is doing to the chosen file.
void showWaitPanel(const Program &program, LoadWindows &windows, const QString &work);

/// Tells which of several extractions in the file is loaded.
void warnOfOtherExtractions(Program &program);
