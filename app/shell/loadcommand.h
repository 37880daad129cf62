#pragma once

#include "app/shell/program.h"

/// The Load LOG command, from the load request to the loaded site. A file of the command line (glbCmdLineFile) is
/// loaded without asking for one. Tells the user of every failure.
void loadLog(Program &program, LoadWindows &windows);

/// Requests the load of a LOG file, and keeps it as the last one for the Load File dialog.
void requestLogFile(const QString &file, tLoadRequest &request);
