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
///
/// Like every record here it lists its fields once more in members(), so that tests read and print them by path:
/// "glbLoops[3].sLoopType".
struct LoadedSite : SiteMessages,
                    SiteSections,
                    SiteIdentity,
                    SiteLicences,
                    SiteFeatures,
                    SiteCards,
                    SiteLoops,
                    SiteGateways,
                    SiteOutputs {
    static void members(auto &self, auto &&visit)
    {
        SiteMessages::members(self, visit);
        SiteSections::members(self, visit);
        SiteIdentity::members(self, visit);
        SiteLicences::members(self, visit);
        SiteFeatures::members(self, visit);
        SiteCards::members(self, visit);
        SiteLoops::members(self, visit);
        SiteGateways::members(self, visit);
        SiteOutputs::members(self, visit);
    }
};
