#include "app/common/siteid.h"

#include "app/common/state/codes.h"
#include "app/common/state/generics.h"
#include "app/common/state/regions.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

namespace {

/// Blanks at the ends count as characters, but do not keep a text from being a number.
struct Form {
    int shortest;
    int longest;
    bool numeric = false;
    QString beginning = {};

    bool fits(const QString &identifier) const
    {
        return identifier.size() >= shortest && identifier.size() <= longest && identifier.startsWith(beginning)
            && (!numeric || isNumeric(identifier));
    }
};

Form formInRegion(const QString &region, bool isSmall, const QString &generic)
{
    if (isEuropeanRegion(region)) {
        if (!isSmall)
            return {6, 9};
        const int length = isVela2C(generic) ? 8 : 6;
        return {length, length, true};
    }
    if (region == u"JAPAN" || region == u"ASIA-PAC.")
        return {6, 8};
    if (isAmericanRegion(region))
        return {6, isSmall ? 8 : 6};
    return {3, 8};
}

}

bool IsValidSiteId(const QString &identifier, int systemSize, const QString &region, const SiteIdentity &site)
{
    if (site.glbSysModel == QN && site.glbSysSize == Small)
        return Form{8, 8, true}.fits(identifier);
    if (site.isLarge(QN))
        return Form{9, 9, true, u"3"_s}.fits(identifier);
    return formInRegion(region, systemSize == Small, site.glbSysGeneric).fits(identifier);
}
