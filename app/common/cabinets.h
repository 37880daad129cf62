#pragma once

#include <QString>

// How the user is told of cabinets and slots of a small system: as its switch, and the report, number them. Cabinet c
// owns the card slots 10c+1 to 10c+10, slot 0 is in the main cabinet.

int cabinetOf(int slot);

/// "the main Cabinet" for 0, "Cabinet #3".
QString cabinetName(int cabinet);

/// "slot 10 of the main Cabinet" for 10, "slot 1 of Cabinet #1" for 11.
QString cabinetPlace(int slot);
