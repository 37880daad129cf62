#pragma once

#include "platform/boxes/boxes.h"

/// Asks for one line that goes into the order file, until it holds no letter that the file cannot. Empty: cancelled.
PLATFORM_EXPORT QString askOrderLine(Input question);
