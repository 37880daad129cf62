#pragma once

#include "app/sitesurvey/frame.h"

// Rows that do not depend on how a system is built.

void writeSystemProfile(SurveyWriter &survey, const Program &program);

void writeSuperloop(SurveyWriter &survey, int number, bool isBlocking);

/// The cards that the layout window offers for a slot. Throws when the reference database has none.
void copyCardCrossReference(SurveyWriter &survey, const DataPaths &paths);

/// Signalling servers and the like, as the site's family and size have them described.
void writeNetworkEquipment(SurveyWriter &survey, const LoadedSite &site);

void writeLicences(SurveyWriter &survey, const SiteLicences &site);

/// Whether enough is known of a Dravona's hardware for more than its IPE modules.
bool isHardwareKnown(const Program &program);
