#include "app/logread/qn6000/gatewayslots.h"

#include "app/common/state/codes.h"
#include "app/common/state/generics.h"
#include "app/common/state/slottexts.h"
#include "app/common/words.h"
#include "app/logread/cards/unusedunits.h"
#include "app/logread/qn6000/gateways.h"
#include "platform/boxes/boxes.h"
#include "platform/text/text.h"

#include <algorithm>
#include <QCoreApplication>
#include <span>

using namespace Qt::StringLiterals;

namespace {

/// The cabinet of a gateway holds slots 1 to 4, its expansion slots 7 to 10.
std::span<tGatewaySlot, 4> slotsFrom(int first, tGatewayShelf &gateway)
{
    return std::span(gateway.aSlots).subspan(first).first<4>();
}

tGatewaySlot &unusedSlot(const QString &place, QList<tGatewayShelf> &gateways)
{
    const QString superloop = columns(place, 1, 3);
    const QString shelf = columns(place, 5, 1);
    const QString slot = columns(place, 7, 2);
    const bool hasBlanks = columns(place, 4, 1) == u" " && columns(place, 6, 1) == u" ";
    if (!hasBlanks || !isNumeric(superloop) || !isNumeric(shelf) || !isNumeric(slot))
        throw Error::own(503, u"Invalid list of unused card (LD 20 - LUC print)"_s);

    const auto gateway = std::ranges::find_if(gateways, [&](const tGatewayShelf &candidate) {
        return candidate.sSuperloop == superloop
            && (candidate.sSuperloopColumn2 == u"----" || leadingNumber(candidate.sShelf) == toNumber(shelf));
    });
    if (gateway == gateways.end())
        throw Error::own(503, u"Unused card '%1' is associated to an invalid Loop No"_s.arg(place));
    return checkedItem(gateway->aSlots, toInt32(toNumber(slot)));
}

/// Four slots that can't hold a card have no cabinet.
void closeUnusable(std::span<tGatewaySlot, 4> slots, QLatin1StringView unused)
{
    const auto isUnusable = [unused](const tGatewaySlot &slot) {
        return slot.sCard == unused || slot.sCard == SlotText::NoSlot;
    };
    if (!std::ranges::all_of(slots, isUnusable))
        return;
    for (tGatewaySlot &slot : slots) {
        slot.sCard = SlotText::NoCabinet;
        slot.sDescription.clear();
        slot.iSlotsUsed = 0;
    }
}

void warn(const QString &text)
{
    dialogs().ask({.text = text, .icon = Icon::Exclamation, .title = QCoreApplication::applicationName()});
}

}

void CheckUnusedCardList(const QStringList &unusedCardSlots, QList<tGatewayShelf> &gateways)
{
    underNumber(503, [&] {
        for (const QString &place : unusedCardSlots) {
            tGatewaySlot &slot = unusedSlot(place, gateways);
            if (slot.sCard == SlotText::NoSlot)
                continue;
            slot.sCard = SlotText::Free;
            slot.sDescription = SlotText::Unequipped;
            slot.iSlotsUsed = 0;
        }
    });
}

void CloseEmptyCabinets(QList<tGatewayShelf> &gateways)
{
    for (tGatewayShelf &gateway : gateways) {
        closeUnusable(slotsFrom(1, gateway), SlotText::Free);
        closeUnusable(slotsFrom(7, gateway), SlotText::Unequipped);
    }
}

void ReadUnusedVoiceUnitsPerGateway(const QString &logFile, QList<tGatewayShelf> &gateways)
{
    for (tGatewayShelf &gateway : gateways)
        for (tGatewaySlot &slot : gateway.aSlots)
            slot.sUnusedPorts.clear();

    readLog(logFile, 527, [&](LogFile &log) {
        readUnusedUnits(log, [&](const QString &type, const QStringList &words) {
            const auto fail = [&](QStringView cause) {
                log.fail(u"Problem reading the LD20 - LUVU %1 section: %2"_s.arg(type, cause));
            };
            const CardTn tn(words.mid(3, 3).join(u' '));
            if (!isNumeric(tn.superloop) || (tn.shelf != u"0" && tn.shelf != u"1"))
                fail(u"invalid Superloop/ShelfNo");
            tGatewayShelf *gateway = findGateway(gateways, tn);
            if (!gateway)
                fail(u"Superloop/ShelfNo doesn't match an valid MediaGatway");
            if (!isNumeric(tn.card))
                fail(u"invalid Card number");
            QString &units = checkedItem(gateway->aSlots, toInt32(toNumber(tn.card))).sUnusedPorts;
            units = numberText(leadingNumber(units) + 1);
        });
    });
}

void SetDefaultGatewayController(const QString &generic, const PartCodes &codes, QList<tGatewayShelf> &gateways)
{
    if (listsGatewayControllers(generic))
        return;
    for (tGatewayShelf &gateway : gateways) {
        if (!isUp(gateway) || gateway.lgGatewayType > eGatewayType::SSC)
            continue;
        gateway.aSlots[0].sCard = codes.SscCpuEngCode;
        gateway.aSlots[0].sDescription = u"Media Gateway Controller"_s;
        gateway.aSlots[0].iSlotsUsed = 1;
    }
}

void MarkMissingExpansionSlots(LoadedSite &site)
{
    for (tGatewayShelf &gateway : site.glbGatewayShelves) {
        if (!isUp(gateway))
            continue;
        const auto expansion = slotsFrom(7, gateway);
        if (std::ranges::all_of(expansion, [](const tGatewaySlot &slot) { return slot.sCard == SlotText::Free; })) {
            gateway.bHasExpansion = false;
            for (tGatewaySlot &slot : expansion) {
                slot.sCard = SlotText::NoCabinet;
                slot.sDescription = u"Not Available"_s;
                slot.iSlotsUsed = 1;
            }
        }
        site.glbSpareIpeSlots += int(std::ranges::count(gateway.aSlots, SlotText::Free, &tGatewaySlot::sCard));
    }
    site.glbIpeAppsDetected = site.glbMaxAppCount + site.glbLinkCcrAppCount;
}

void CheckGatewayUtilitySlots(const PartCodes &codes, QList<tGatewayShelf> &gateways)
{
    for (tGatewayShelf &gateway : gateways) {
        const auto utilitySlots = std::span(gateway.aSlots).subspan<21>();
        if (std::ranges::any_of(utilitySlots, [](const tGatewaySlot &slot) { return !slot.sCard.isEmpty(); })) {
            gateway.lgGatewayType = eGatewayType::BG3510;
            gateway.bHasExpansion = false;
            WarnGatewaySlotConflict(codes, gateway);
            continue;
        }
        for (tGatewaySlot &slot : utilitySlots) {
            slot.sCard = SlotText::NoSlot;
            slot.sDescription.clear();
        }
    }
}

void WarnGatewaySlotConflict(const PartCodes &codes, const tGatewayShelf &gateway)
{
    const QString place = u"superloop %1, shelf %2"_s.arg(gateway.sSuperloop, gateway.sShelf);
    const bool hasCard22 = !gateway.aSlots[22].sCard.isEmpty();
    const bool hasCard23 = !gateway.aSlots[23].sCard.isEmpty();
    if (gateway.aSlots[21].sCard.isEmpty() && (hasCard22 || hasCard23)) {
        const QString used = !hasCard23 ? u" slot 22 "_s : hasCard22 ? u" slot 22 and  slot 23 "_s : u" slot 23 "_s;
        warn(u"WARNING: It has been detected that the media gateway on %1 has a card in%2but no utility card in slot "
             "21, this is invalid. Note this media gateway may be flagged incorrectly as a BG3510 as a result."_s.arg(
                 place, used));
    }
    const QString &controller = gateway.aSlots[0].sCard;
    if (gateway.lgGatewayType == eGatewayType::BG3510 && controller.startsWith(codes.Bg3510InvalidMgcPrefix))
        warn(u"WARNING: It has been detected that the BG3510 on %1 has an invalid MGC for BG3510s (%2)."_s.arg(
            place, controller));
}
