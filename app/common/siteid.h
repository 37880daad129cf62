#pragma once

#include "app/common/state/siteidentity.h"

/// Whether a site ID, or the serial number where it takes its place, has the form that its region gives to systems of
/// this size. QN 6000 systems have a form of their own everywhere, by the size that the site was loaded with.
bool IsValidSiteId(const QString &identifier, int systemSize, const QString &region, const SiteIdentity &site);
