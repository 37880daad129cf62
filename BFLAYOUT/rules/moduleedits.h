#pragma once

#include "BFLAYOUT/survey/opensurvey.h"

// Edits of a module's own fields. Those that ask the user give false when the question is cancelled.

/// A multiple of 4 from 0 to 256.
BFLAYOUT_EXPORT bool IsValidSuperloop(const QString &text);

/// Four parts of one to three digits, whatever their values.
BFLAYOUT_EXPORT bool IsValidIPAddress(const QString &text);

bool ChangeConnectedAs(OpenSurvey &survey, const ModuleZ1 &module);
bool ChangeLocation(OpenSurvey &survey, const ModuleZ1 &module);
bool ChangeSuperloops(OpenSurvey &survey, const ModuleZ1 &module);
bool ChangeIPAddress(OpenSurvey &survey, const ModuleQN &module);

/// Holds for every segment on that superloop.
void SwitchBlockingSupl(OpenSurvey &survey, const QString &superloop, bool blocking);

/// Of either family. The place then counts as set by the user.
void ChangeCoordinates(OpenSurvey &survey, int moduleId, const Place &place);
