#pragma once

#include "app/common/state/partcodes.h"
#include "app/common/state/sitelicences.h"

/// The 37 licences in their fixed places, with no quantity read yet.
QList<std::shared_ptr<clsISM>> makeLicences(const PartCodes &codes);
