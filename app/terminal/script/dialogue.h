#pragma once

#include "app/common/state/program.h"
#include "app/terminal/script/capture.h"
#include "app/terminal/script/console.h"
#include "app/terminal/script/sender.h"

/// All that a script works with.
struct Dialogue {
    Program &state;
    Sender &sender;
    Capture &capture;
    Console &console;
};
