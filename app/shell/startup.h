#pragma once

#include "app/shell/program.h"

class frmMain;
class QLockFile;

/// Whether the user has the program open already, with the same home folder. Takes the lock if not, and tells them when
/// it is open on another computer.
bool runsAlready(QLockFile &instance);

/// Makes the program ready: data files, system defaults, command line. Insists on a site location and an e-mail
/// address. False: the program is to end.
bool startUp(Program &program, frmMain &window, const QStringList &arguments);
