#pragma once

#include "app/common/state/connectionstate.h"
#include "app/common/state/loadedsite.h"
#include "app/common/state/prefbpstate.h"
#include "app/common/state/programstate.h"

/// The state that every load starts from. The load request and the answers given before it stay.
void resetLoaderData(LoadedSite &site, ProgramState &program, ConnectionState &line, PreFbpState &preFbp);
