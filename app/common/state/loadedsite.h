#pragma once

#include "app/common/state/sitecards.h"
#include "app/common/state/sitefeatures.h"
#include "app/common/state/sitegateways.h"
#include "app/common/state/siteidentity.h"
#include "app/common/state/sitelicences.h"
#include "app/common/state/siteloops.h"
#include "app/common/state/sitemessages.h"
#include "app/common/state/siteoutputs.h"
#include "app/common/state/sitesections.h"

/// Everything that the load of a LOG file finds out. A copy shares the licences, components and port cards.
struct LoadedSite : SiteMessages,
                    SiteSections,
                    SiteIdentity,
                    SiteLicences,
                    SiteFeatures,
                    SiteCards,
                    SiteLoops,
                    SiteGateways,
                    SiteOutputs { };
