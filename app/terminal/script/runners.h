#pragma once

#include "app/terminal/script/dialogue.h"

class clsDynaScript;

// The commands of the Call menu. What they ask the user for stays in the connection record.

void RunSystemLogin(const Dialogue &dialogue);
void RunDialScript(const Dialogue &dialogue);
void RunServerLogin(const Dialogue &dialogue);
void RunLogout(const Dialogue &dialogue);

/// `item`: of the menu of custom scripts, from 1.
void RunCustomScript(const Dialogue &dialogue, clsDynaScript &scripts, int item);
