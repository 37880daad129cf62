#include "app/logread/qn6000/extractionitems.h"

#include "app/common/state/codes.h"
#include "app/common/state/slottexts.h"
#include "app/logread/qn6000/gateways.h"

#include <functional>

using namespace Qt::StringLiterals;

namespace {

bool isListed(const tGatewayShelf &gateway)
{
    return isUp(gateway) && gateway.sSuperloopColumn2 != u"----";
}

QString itemOf(const tGatewayShelf &gateway)
{
    return gateway.sSuperloop + u' ' + gateway.sShelf;
}

template <class Test> QStringList itemsOf(const QList<tGatewayShelf> &gateways, Test test)
{
    QStringList items;
    for (const tGatewayShelf &gateway : gateways)
        if (test(gateway))
            items.append(itemOf(gateway));
    return items;
}

/// The script leaves a print out at this item.
QStringList notWanted()
{
    return {u"abord"_s};
}

}

QStringList BuildIdcForIpeList(const QList<tGatewayShelf> &gateways, const QStringList &msdlDevices,
    const QStringList &tmdiDevices, const QStringList &mispCards)
{
    const QStringList known = msdlDevices + tmdiDevices + mispCards;
    QStringList items;
    for (const tGatewayShelf &gateway : gateways) {
        for (int number = 1; isListed(gateway) && number <= 20; ++number) {
            const tGatewaySlot &slot = gateway.aSlots[number];
            const QString item = slotPosition(gateway, number);
            if (slot.iSlotsUsed == 0 && slot.sCard != SlotText::Free && slot.sCard != SlotText::NoSlot
                && slot.sCard != SlotText::NoCabinet && !known.contains(item))
                items.append(item);
        }
    }
    return items;
}

QStringList BuildTnForMgList(const QList<tGatewayShelf> &gateways)
{
    return itemsOf(gateways, isListed);
}

QStringList BuildTnForDectList(const QList<tGatewayShelf> &gateways, bool hasWirelessSets)
{
    return hasWirelessSets ? itemsOf(gateways, isListed) : notWanted();
}

QStringList BuildTnForVDectList(const QList<tGatewayShelf> &gateways, bool hasWirelessSets)
{
    return hasWirelessSets ? itemsOf(gateways, std::mem_fn(&tGatewayShelf::bPhantom)) : notWanted();
}

QStringList BuildTnForDspDbList(const QList<tGatewayShelf> &gateways)
{
    QStringList items;
    for (const tGatewayShelf &gateway : gateways) {
        const bool takesBoards =
            gateway.lgGatewayType == eGatewayType::MGC || gateway.lgGatewayType == eGatewayType::MGX;
        if (!takesBoards || !isListed(gateway))
            continue;
        for (const QLatin1StringView port : {""_L1, " 0"_L1, " 11"_L1, " 12"_L1, " 13"_L1})
            items.append(itemOf(gateway) + port);
    }
    return items;
}
