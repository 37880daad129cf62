#pragma once

#include <QStringView>

/// The two regions of America, which have rules of their own.
inline bool isAmericanRegion(QStringView region)
{
    return region == u"NA" || region == u"CALA";
}
