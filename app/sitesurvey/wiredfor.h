#pragma once

#include "app/common/state/slottexts.h"

/// Placeholders for cards that a site is to be wired for. They go to its free slots one by one, the analogue ones
/// first.
struct WiredForCards {
    int analogue = 0;
    int digital = 0;

    /// What the next free slot gets.
    QLatin1StringView take()
    {
        if (analogue > 0) {
            --analogue;
            return SlotText::WiredForAnalogue;
        }
        if (digital > 0) {
            --digital;
            return SlotText::WiredForDigital;
        }
        return SlotText::Unequipped;
    }

    bool isEmpty() const { return analogue <= 0 && digital <= 0; }

    bool operator==(const WiredForCards &) const = default;
};
