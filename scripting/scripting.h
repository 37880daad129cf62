#pragma once

#include "scripting/export.h"

/// Makes the classes of this library known under their identifiers, "ZVScripting80.clsRoute" and the like.
SCRIPTING_EXPORT void registerScriptingLibrary();
