#pragma once

#include <QStringView>

/// The two regions of America, which have rules of their own.
inline bool isAmericanRegion(QStringView region)
{
    return region == u"NA" || region == u"CALA";
}

/// The two regions of Europe. Their sites may still use releases from before the service levels.
inline bool isEuropeanRegion(QStringView region)
{
    return region == u"EUROPE" || region == u"U.K. - JW";
}

inline bool isLateCala(QStringView region, double release)
{
    return region == u"CALA" && release > 25.3;
}

/// Where the licences follow the TNs: units without a configured telephone need none, and the user allocates spare TNs.
inline bool isLicensedByTns(QStringView region, QStringView location, bool isSmall, double release)
{
    return location == u"US" || isLateCala(region, release) || (location == u"Canada" && isSmall && release >= 25.3);
}
