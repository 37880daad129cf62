#pragma once

#include "app/common/state/programstate.h"

#include <QStringList>

// The program may be started on a LOG file or straight into a data extraction:
//
//     Zarvello /l FILE
//     Zarvello /x COMPORT [RATE] [DATABIT PARITY STOPBIT]

/// Switches and their arguments from what the system hands over, without the program's own name. Blanks in the file of
/// "/l" need no quotation marks; the file may begin with "/".
QStringList SplitCommandLine(const QStringList &given);

/// Tells the user what is wrong, if anything is. Writes the parity in small letters.
bool ValidateCommandLine(QStringList &items);

/// Notes what start-up is to do and stores the serial settings. The last switch decides.
void ApplyCommandLine(const QStringList &items, ProgramState &program);
