#pragma once

#include "data/makedatabase/sources.h"

/// What is wrong with the passwords and keys, which stand installed already. Their values are told to nobody.
QStringList brokenKeys(const SourceFile &file);

/// The lines of the terminal's script that the program could not read.
QStringList brokenScriptLines(const SourceFile &file);
