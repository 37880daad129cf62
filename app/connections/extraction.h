#pragma once

#include "app/terminal/frmterminal.h"

// The commands of the terminal that have a switch print its data into the LOG file. They report their failures
// themselves, and leave the terminal ready for the next command.

/// Identifies the switch from up to three short captures, then runs the main section for its kind between stamp lines.
void runDataExtraction(Program &program, frmTerminal &terminal);

/// The package listing alone.
void runLd22Extraction(Program &program, frmTerminal &terminal);

/// For maintenance: the second capture and a main section, whatever the switch is. Closes the LOG file as it stands.
void runTestShortcut(Program &program, frmTerminal &terminal, frmTerminal::Shortcut shortcut);
