#pragma once

#include "app/shell/program.h"

/// The Load LOG command, from the load request to the loaded site. A file of the command line (glbCmdLineFile) is
/// loaded without asking for one. Tells the user of every failure.
void loadLog(Program &program, LoadWindows &windows);
