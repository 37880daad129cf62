#pragma once

#include "app/common/state/program.h"
#include "app/common/state/repackchoices.h"

/// What site survey, reports and order file are written from.
struct OutputSource {
    OutputSource(Program &all, const RepackChoices &chosen)
        : codes(all.codes)
        , paths(all.paths)
        , program(all.state)
        , settings(all.settings)
        , load(all.load)
        , site(all.site)
        , choices(chosen)
    {
    }

    const PartCodes &codes;
    const DataPaths &paths;
    const ProgramState &program;
    const UserSettings &settings;
    const LoadState &load;
    LoadedSite &site; // the licence scripts and the survey builders leave their results in it
    const RepackChoices &choices;
};
