#pragma once

#include "platform/export.h"

#include <QString>

/// What the user has typed or pasted, as one line: runs of control characters become a blank, those at the ends go.
PLATFORM_EXPORT QString withoutControls(const QString &text);
