#pragma once

#include "BFLAYOUT/survey/opensurvey.h"

/// The cards to choose from for a slot: its initial card, then the codes that are allowed in its place, and on top the
/// present card if it is none of these. Tells the user when the survey's list of codes is damaged.
QStringList LoadCardChoicesZ1(OpenSurvey &survey, const ModuleZ1 &module, const SurveySlot &slot);
QStringList LoadCardChoicesQN(OpenSurvey &survey, const SurveySlot &slot);

/// Of either family. Any text is taken; the slot keeps its action and its initial card. Throws when the slot is gone.
void SaveSlotChange(OpenSurvey &survey, int slotId, const QString &card);
