#pragma once

#include "app/terminal/script/dialogue.h"

/// Runs the loaded script against the switch, and reports its failures and the end of an extraction.
/// glbExtractInterrupted then says whether it was cancelled, failed, or lost text on the way to the LOG file. A call
/// that does not get through only ends the run.
void process_Command(const Dialogue &dialogue, const QString &strScript);

/// Loads a section of the script file and runs it. False: glbExtractInterrupted is set; a section that cannot be loaded
/// counts as interrupted.
bool runScriptSection(const Dialogue &dialogue, const QString &name);
