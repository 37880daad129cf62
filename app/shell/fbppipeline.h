#pragma once

#include "app/shell/program.h"

/// Loads the working copy of a full extraction into the site. The system is what the cleaned file tells: its size,
/// model, generic with suffix, and major release. False: the user gave up at a summary of warnings, or one of them was
/// critical. Fails with 300, or with 1 when the user stops the load.
bool LoadFbpRelease(Program &program, const SiteIdentity &system, LoadWindows &windows);
