#include "app/common/state/resetloaderdata.h"

void resetLoaderData(LoadedSite &site, ProgramState &program, ConnectionState &line, PreFbpState &preFbp)
{
    site = {};
    program.glbSaveState = {};
    line.glbLogFileName.clear();
    preFbp.glbLd22FileName.clear();
    preFbp.glbLd22SystemType.clear();
}
