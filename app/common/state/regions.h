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
