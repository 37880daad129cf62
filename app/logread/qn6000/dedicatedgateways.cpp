#include "app/logread/qn6000/dedicatedgateways.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

bool hasDedicatedPorts(const tGatewayShelf &gateway)
{
    return gateway.iConferencePorts > 0 || gateway.iMusCon > 0 || gateway.iRanCon > 0 || gateway.iTdmConfigured > 0;
}

bool hasDedicatedCard(const PartCodes &codes, const tGatewayShelf &gateway)
{
    static const QStringList cards = {u"VOCALANE"_s, u"BCU ID"_s, u"PRI"_s, u"DTI"_s, u"SDI/DCH"_s, u"PR30"_s};
    return GatewayHasAnyCard(gateway, cards) || GatewayHasAnyCard(gateway, codes.DedicatedGatewayCardCodes);
}

/// IP-line cards serve telephones or, as voice gateways, trunks.
bool hasIpLineCard(const PartCodes &codes, const tGatewayShelf &gateway, bool isVoiceGateway)
{
    return std::ranges::any_of(gateway.aSlots, [&](const tGatewaySlot &slot) {
        return slot.sCard.contains(codes.IpLineCardFamilyCode()) && (slot.iDspPorts > 0) == isVoiceGateway;
    });
}

}

bool IsGatewayDedicated(const PartCodes &codes, const tGatewayShelf &gateway)
{
    return hasDedicatedPorts(gateway) || hasDedicatedCard(codes, gateway) || hasIpLineCard(codes, gateway, false);
}

bool IsGatewayDedicatedUpdatable(const PartCodes &codes, const tGatewayShelf &gateway)
{
    return !hasDedicatedPorts(gateway) && !hasDedicatedCard(codes, gateway) && !hasIpLineCard(codes, gateway, true);
}

bool GatewayHasAnyCard(const tGatewayShelf &gateway, const QStringList &cards)
{
    return std::ranges::any_of(gateway.aSlots, [&cards](const tGatewaySlot &slot) {
        return std::ranges::any_of(cards, [&slot](const QString &card) { return slot.sCard.contains(card); });
    });
}
