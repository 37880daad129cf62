#pragma once

#include "app/common/state/outputsource.h"

#include <initializer_list>

// What reports and order file conclude from the loaded site in the same way.

/// Whether there are cabinets and cards to list. Fails when the generic is no number.
bool hasHardwareConfiguration(const OutputSource &source);

/// Fails when the user has opened the survey of another family or size of system, in which none of the site's modules
/// would be found.
void requireSurveyOfSiteKind(const OutputSource &source);

/// Vela 8 and Z1 - 8C, whose network groups are joined by a fibre ring (FNF) or an inter-group switch (IGS).
bool isLargestModel(const OutputSource &source);

/// The system type; of the largest model with "FNF" or "IGS" behind the joint.
QString systemTypeText(const OutputSource &source, const QString &joint);

/// "Commercial", "DSN North American" or "DSN International"
QString softwareType(const OutputSource &source);

/// Optional features that a site in China gets as one, under the name "CHINA".
bool isChinaFeature(const LoadState &load, int number);

/// The IPE modules that stand away from the switch.
QList<tShelf> remoteShelves(const SiteLoops &site);

/// Whether the LOG file tells of redundancy and virtual office sets. Only those of large QN 6000 systems can.
bool hasRedundancyPrint(const LoadedSite &site);

bool hasHighAvailability(const LoadState &load);

/// Both fail when a count of the CNT print is no number.
double k561xVirtualOfficeSets(const LoadedSite &site);
double e740xVirtualOfficeSets(const LoadedSite &site);

/// The reported quantities of these licences together.
double reportedSum(const SiteLicences &site, std::initializer_list<Licence::Position> licences);

/// When the dongle was made, as "15-03-2004 14:07:00"; the given text when the switch did not tell.
QString dongleDate(const tDongle &dongle, const QString &unknown);
