#pragma once

#include "platform/export.h"

#include <QString>

/// What the user has typed or pasted, as one line: runs of control characters become a blank, those at the ends go.
PLATFORM_EXPORT QString withoutControls(const QString &text);

/// The number that a typed text begins with. One beyond all numbers is infinite, and so above every limit.
PLATFORM_EXPORT double typedNumber(const QString &text);

/// What to tell the user about typed letters that the order file, a Windows-1252 text, cannot hold; empty: nothing.
PLATFORM_EXPORT QString faultInOrder(const QString &typed);
