/*
 * Converts card slot numbers to the cabinet and slot wording for the user.
 */
#include "app/common/cabinets.h"

#include <algorithm>

using namespace Qt::StringLiterals;

int cabinetOf(int slot)
{
    // Slot 10 gives 9 / 10 = 0, slot 11 gives 10 / 10 = 1.
    return std::max(slot - 1, 0) / 10;
}

QString cabinetName(int cabinet)
{
    return cabinet == 0 ? u"the main Cabinet"_s : u"Cabinet #%1"_s.arg(cabinet);
}

QString cabinetPlace(int slot)
{
    const int cabinet = cabinetOf(slot);
    return u"slot %1 of %2"_s.arg(slot - 10 * cabinet).arg(cabinetName(cabinet));
}
