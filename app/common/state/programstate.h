#pragma once

#include <QString>

struct ProgramState {
    QString glbVersion; // "major.minor.revision"
    QString glbMsgDialogTitle; // title of nearly every box
    bool glbStartingUp = false;
    int glbCmdLineAction = 0; // 0 none, 1 load a file, 2 open the data extraction
    QString glbCmdLineFile;
    bool glbReloadRequested = false; // by the package grid
    int glbSaveState = 0; // the report that could not be saved last: 1 detailed, 2 summary
};
