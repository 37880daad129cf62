#pragma once

#include "platform/boxes/boxes.h"

/// Asks for a whole number from 0 to the largest allowed until the user gives one, as typed. Empty: cancelled.
QString askNumber(Input question, int largest);
