#pragma once

#include "app/common/state/connectionstate.h"
#include "app/common/state/datapaths.h"
#include "app/common/state/extractiondata.h"
#include "app/common/state/loadedsite.h"
#include "app/common/state/loadstate.h"
#include "app/common/state/partcodes.h"
#include "app/common/state/prefbpstate.h"
#include "app/common/state/programstate.h"
#include "app/common/state/usersettings.h"

/// All that the program knows. There is one, made when it starts.
struct Program {
    PartCodes codes;
    DataPaths paths;
    ProgramState state;
    UserSettings settings;
    LoadState load;
    LoadedSite site;
    PreFbpState preFbp;
    ConnectionState line;
    ExtractionData extract;
};
