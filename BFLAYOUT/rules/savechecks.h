#pragma once

#include "BFLAYOUT/survey/opensurvey.h"

// What a save checks first, unsaved edits included. Each tells the user why it gives false.

/// No two modules may share a place; gaps in a stack need the user's consent.
BFLAYOUT_EXPORT bool CheckCoordinatesZ1(OpenSurvey &survey);
BFLAYOUT_EXPORT bool CheckCoordinatesQN(OpenSurvey &survey);

/// Placeholder cards may move, but there must be as many as are allocated, or as the survey had when it was loaded.
bool ConfirmWiredForChange(OpenSurvey &survey, const WiredForCounts &allocated);

/// The gateways of a large system must hold as many music connections as the system uses, or as the survey had when it
/// was loaded.
bool ConfirmMusconChange(OpenSurvey &survey, int MUSCON_used);
