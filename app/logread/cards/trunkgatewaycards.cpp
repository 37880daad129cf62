#include "app/logread/cards/trunkgatewaycards.h"

#include "app/common/state/codes.h"
#include "app/common/state/slottexts.h"
#include "app/refdata/ipcardusage.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

namespace {

/// Codes of the cards in all slots that the kind of system has.
QStringList siteCards(const LoadedSite &site)
{
    QStringList cards;
    if (site.glbSysSize == Small) {
        for (const tCabinetSlot &slot : site.glbCabinetSlots)
            if (slot.sSlotKind != SlotText::NoCabinet)
                cards.append(slot.sCardCode);
    } else if (site.glbSysModel == QN) {
        for (const tGatewayShelf &gateway : site.glbGatewayShelves)
            for (const tGatewaySlot &slot : gateway.aSlots)
                cards.append(slot.sCard);
    } else {
        for (const tShelf &shelf : site.glbShelves.mid(1)) // there is no module 0
            for (const tShelfSlot &slot : shelf.aSlots)
                cards.append(slot.sCard);
    }
    return cards;
}

}

void ReadTrunkGatewayCards(const DataPaths &paths, const PartCodes &codes, LoadedSite &site)
{
    if (site.glbSysModel != QN && !site.glbIpServersPresent.serverFound)
        AskIpCardUsage(paths, codes, site);

    site.glbVqtTrunkPorts = 0;
    underNumber(293, [&] {
        const QList<TrunkCardType> types = readTrunkCardTypes(paths);
        if (types.isEmpty())
            site.glbErrors.append(u"No VQT Trunk Card found in the database "_s);
        for (const QString &card : siteCards(site))
            for (const TrunkCardType &type : types)
                if (type.matches(card))
                    site.glbVqtTrunkPorts = toInt16(site.glbVqtTrunkPorts + type.portCapacity);
    });
}
