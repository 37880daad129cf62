#pragma once

#include "app/shell/program.h"

class frmMain;

/// Makes the program ready: data files, system defaults, command line. Insists on a site location and an e-mail
/// address. False: the program is to end.
bool startUp(Program &program, frmMain &window, const QStringList &arguments);
