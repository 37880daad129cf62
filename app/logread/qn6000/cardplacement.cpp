#include "app/logread/qn6000/cardplacement.h"

#include "app/common/state/codes.h"
#include "app/common/words.h"
#include "app/logread/qn6000/gateways.h"
#include "platform/boxes/boxes.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

namespace {

bool hasGateways(const LoadedSite &site)
{
    return site.glbSysSize == Large && site.glbSysModel == QN;
}

void warnOfServer(const QString &cause, const QString &incorrectLocation)
{
    dialogs().ask({
        .text = cause + incorrectLocation
            + u"\r\rUse \"tolkLoopChange ll\" + \"tolkShelfChange ss\" (oam)\r"
              "commands to update TOLK-SS information."_s,
        .icon = Icon::Exclamation,
        .title = u"TOLK-SS location"_s,
    });
}

const QString noGateway = u"WARNING: Unable to locate Media Gateway for TOLK-SS.\r"
                          "TOLK-SS will not be presented in site survey.\r"
                          "Please ensure that the location parameters for\r"
                          "the TOLK have been provisioned correctly."_s;

/// The slot of a server; null: the gateway is missing or down, or has no such slot.
tGatewaySlot *serverSlot(const CardTn &location, QList<tGatewayShelf> &gateways)
{
    tGatewayShelf *gateway = findGatewayInUse(gateways, location);
    const double slot = leadingNumber(location.card);
    return gateway && slot >= 0 && slot < double(gateway->aSlots.size()) ? &gateway->aSlots[int(slot)] : nullptr;
}

void placeServer(const clsIPNetworkComponent &server, LoadedSite &site)
{
    const CardTn location(server.HW_Location);
    tGatewaySlot *slot = serverSlot(location, site.glbGatewayShelves);
    if (slot && slot->iSlotsUsed == 0) {
        slot->sCard = server.HW_EngCode;
        slot->iSlotsUsed = 1;
        return;
    }
    const QString place = location.gateway() + u' ' + location.card;
    const QString cause = slot ? u"WARNING: the location for a TOLK-CS card may be \r"
                                 "invalid on this system since it has the same location as \r"
                                 "another card slot (%1).\r"
                                 "TOLK-SS will not be presented in site survey."_s.arg(slot->sCard)
                               : noGateway;
    warnOfServer(cause, u"\r\rIncorrect location found: "_s + place);
    warnAbout(site.glbErrors, u"TOLK-SS (%1) can not be presented in Site Survey"_s.arg(place));
}

}

void AssignLoopCardsToGateways(LoadedSite &site)
{
    if (!hasGateways(site))
        return;
    for (const tLoop &loop : std::as_const(site.glbLoops)) {
        tGatewaySlot *slot = findSlot(site.glbGatewayShelves, loop.sMgLocation);
        if (slot && slot->sCard.isEmpty())
            slot->sCard = loop.sCardCode;
    }
}

void CheckCoResidentServerLocation(LoadedSite &site)
{
    if (!hasGateways(site))
        return;
    if (!site.glbIpServersPresent.tablePresent) {
        warnOfServer(noGateway, {});
        warnAbout(site.glbErrors, u"TOLK-SS can not be presented in Site Survey");
        return;
    }
    for (const auto &component : std::as_const(site.glbIpComponents))
        if (!component->HW_Location.isEmpty() && component->HW_Location != u"0 0 0")
            placeServer(*component, site);
}

void JoinLoopsToGatewayShelves(LoadedSite &site)
{
    if (!hasGateways(site))
        return;
    for (const tTmdiCard &card : std::as_const(site.glbTmdiCards)) {
        if (tGatewaySlot *slot = findSlot(site.glbGatewayShelves, card.sCardTn)) {
            slot->sCard = card.sCardId;
            slot->iSlotsUsed = 1;
        }
    }
}

void AssignMsdlCardsToGateways(LoadedSite &site)
{
    for (const tMsdlCard &card : std::as_const(site.glbMsdlCards)) {
        if (site.glbSysSize == Small) {
            const int slot = toInt32(leadingNumber(card.sDnum));
            checkedItem(site.glbCabinetSlots, slot).sDaughterboardCode = card.sCardId;
        } else if (hasGateways(site)) {
            if (tGatewaySlot *slot = findSlot(site.glbGatewayShelves, card.sDnum))
                (card.bOnPriLoop ? slot->sDaughterboard : slot->sCard) = card.sCardId;
        }
    }
}
