#pragma once

#include <QString>

/// The report that could not be saved or printed last.
enum class SaveState { NoneFailed, DetailsFailed, SummaryFailed };

struct ProgramState {
    QString glbVersion; // "major.minor.revision"
    QString glbMsgDialogTitle; // title of nearly every box
    bool glbStartingUp = false;
    int glbCmdLineAction = 0; // 0 none, 1 load a file, 2 open the data extraction
    QString glbCmdLineFile;
    bool glbReloadRequested = false; // by the package grid
    SaveState glbSaveState = SaveState::NoneFailed;
};
