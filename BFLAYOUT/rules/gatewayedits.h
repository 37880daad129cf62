#pragma once

#include "BFLAYOUT/survey/opensurvey.h"

// The later family. "Gateway" is the module that has the page, also a call server; "expander" the one below it.

std::optional<ModuleQN> expanderOf(OpenSurvey &survey, const ModuleQN &gateway);

/// As they stand in the chassis: the utility slots 21 to 23 come before slot 0.
QList<SurveySlot> gatewaySlots(OpenSurvey &survey, const ModuleQN &gateway);

/// A call server gets a second one with the same cards, a media gateway an expander with four free slots.
void insertExpander(OpenSurvey &survey, const ModuleQN &gateway, const QString &MGExpanderEngCode);

/// With its slots.
void deleteExpander(OpenSurvey &survey, const ModuleQN &expander);

void SwitchDedicatedMG(OpenSurvey &survey, const ModuleQN &gateway);

/// The whole number that a typed text begins with. No value: it is too large for a count.
std::optional<int> typedCount(const QString &text);

/// Spreads the music connections evenly over the cards of gateway and expander that carry any. Tells the user when
/// there is no such card.
void ChangeMUSCONValue(OpenSurvey &survey, const ModuleQN &gateway, int connections);
