/*
 * Totals the VQT trunk ports of a site by matching its cards with the trunk card types of the
 * reference data, after the question about IP cards where that applies.
 */
#include "app/logread/cards/trunkgatewaycards.h"

#include "app/common/state/codes.h"
#include "app/logread/cards/ipecards.h"
#include "app/refdata/ipcardusage.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

void ReadTrunkGatewayCards(const DataPaths &paths, const PartCodes &codes, LoadedSite &site)
{
    if (site.glbSysModel != QN && !site.glbIpServersPresent.serverFound)
        AskIpCardUsage(paths, codes, site);

    site.glbVqtTrunkPorts = 0;
    underNumber(293, [&] {
        const QList<TrunkCardType> types = readTrunkCardTypes(paths);
        if (types.isEmpty())
            site.glbErrors.append(u"No VQT Trunk Card found in the database "_s);
        // A card adds the capacity of each type that it matches. Without types the total stays 0.
        for (const QString &card : cardsIn(Modules::All, site))
            for (const TrunkCardType &type : types)
                if (type.matches(card))
                    site.glbVqtTrunkPorts = toInt16(site.glbVqtTrunkPorts + type.portCapacity);
    });
}
