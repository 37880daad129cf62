/*
 * Puts cards into the slots of media gateways, found by the location that each loop, card or
 * server carries. All steps write to the same slots but treat a taken one differently: a loop
 * fills only a slot without a card, a server only one with nothing used, while TMDI and MSDL cards
 * replace what is there. The order of the calls thus decides what a slot shows in the end.
 */
#include "app/logread/qn6000/cardplacement.h"

#include "app/common/state/codes.h"
#include "app/common/words.h"
#include "app/logread/qn6000/gateways.h"
#include "platform/boxes/boxes.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

namespace {

void warnOfServer(const ServerKind &kind, const QString &text)
{
    dialogs().ask({
        .text = text + u"\r\r"_s + kind.advice,
        .icon = Icon::Exclamation,
        .title = kind.name + u" location"_s,
    });
}

QString noGateway(const ServerKind &kind)
{
    return u"WARNING: Unable to locate Media Gateway for %1.\r"
           "%1 will not be presented in site survey.\r"
           "Please ensure that the location parameters for\r"
           "the TOLK have been provisioned correctly."_s.arg(kind.name);
}

/// Null: the gateway is missing or down, or has no such slot.
tGatewaySlot *slotAt(const CardTn &location, QList<tGatewayShelf> &gateways)
{
    tGatewayShelf *gateway = findGatewayInUse(gateways, location);
    const double slot = leadingNumber(location.card);
    // The range is tested on the number as read, before it becomes an index, so a negative or too
    // large one gives null.
    return gateway && slot >= 0 && slot < double(gateway->aSlots.size()) ? &gateway->aSlots[int(slot)] : nullptr;
}

const ServerKind signallingServer = {
    .name = u"TOLK-SS"_s,
    .otherCard = u"\ranother card slot"_s,
    .advice = u"Use \"tolkLoopChange ll\" + \"tolkShelfChange ss\" (oam)\rcommands to update TOLK-SS information."_s,
};

}

// Takes the slot only when nothing is used in it, and returns it so that the caller can add to it.
// Otherwise it warns the user, logs the error and returns null. Of two servers at one location,
// the first gets the slot and the second the warning.
tGatewaySlot *placeServer(const ServerKind &kind, const QString &card, const CardTn &location, LoadedSite &site)
{
    tGatewaySlot *slot = slotAt(location, site.glbGatewayShelves);
    if (slot && slot->iSlotsUsed == 0) {
        slot->sCard = card;
        slot->iSlotsUsed = 1;
        return slot;
    }
    const QString place = location.gateway() + u' ' + location.card;
    // A slot that was found must be taken, so the text names the card in it. Null means that the
    // gateway or the slot is missing.
    const QString cause = slot
        ? u"WARNING: the location for a TOLK-CS card may be \r"
          "invalid on this system since it has the same location as %1 (%2).\r"
          "%3 will not be presented in site survey."_s.arg(kind.otherCard, slot->sCard, kind.name)
        : noGateway(kind);
    warnOfServer(kind, cause + u"\r\rIncorrect location found: "_s + place);
    warnAbout(site.glbErrors, u"%1 (%2) can not be presented in Site Survey"_s.arg(kind.name, place));
    return nullptr;
}

void AssignLoopCardsToGateways(LoadedSite &site, LoopWithoutCode withoutCode)
{
    for (const tLoop &loop : std::as_const(site.glbLoops)) {
        tGatewaySlot *slot = findSlot(site.glbGatewayShelves, loop.sMgLocation);
        const bool hasCode = !loop.sCardCode.isEmpty();
        // A card that is already there stays. This also holds for a type entered below: once it is
        // in, a later call no longer replaces it by a code, so loops whose code may still come
        // have to wait.
        if (!slot || !slot->sCard.isEmpty() || (!hasCode && withoutCode == LoopWithoutCode::Waits))
            continue;
        // Without a code the loop shows its type, with TRK written as DTI.
        slot->sCard = hasCode ? loop.sCardCode : loop.sLoopType == u"TRK" ? u"DTI"_s : loop.sLoopType;
        slot->iSlotsUsed = 1;
    }
}

void CheckCoResidentServerLocation(LoadedSite &site)
{
    // Without the table there are no locations to go by, so one general warning replaces those for
    // single servers.
    if (!site.glbIpServersPresent.tablePresent) {
        warnOfServer(signallingServer, noGateway(signallingServer));
        warnAbout(site.glbErrors, u"TOLK-SS can not be presented in Site Survey");
        return;
    }
    // A component with an empty location or "0 0 0" is skipped without a warning.
    for (const auto &component : std::as_const(site.glbIpComponents))
        if (!component->HW_Location.isEmpty() && component->HW_Location != u"0 0 0")
            placeServer(signallingServer, component->HW_EngCode, CardTn(component->HW_Location), site);
}

void JoinLoopsToGatewayShelves(LoadedSite &site)
{
    for (const tTmdiCard &card : std::as_const(site.glbTmdiCards)) {
        if (tGatewaySlot *slot = findSlot(site.glbGatewayShelves, card.sCardTn)) {
            // Replaces whatever a loop may have put here. A card whose slot isn't found is left
            // out in silence.
            slot->sCard = card.sCardId;
            slot->iSlotsUsed = 1;
        }
    }
}

void AssignMsdlCardsToGateways(LoadedSite &site)
{
    for (const tMsdlCard &card : std::as_const(site.glbMsdlCards)) {
        // In a small system the number names a cabinet slot and the card is its daughterboard.
        // Elsewhere it is a gateway location.
        if (site.glbSysSize == Small) {
            const int slot = toInt32(leadingNumber(card.sDnum));
            checkedItem(site.glbCabinetSlots, slot).sDaughterboardCode = card.sCardId;
        } else if (tGatewaySlot *slot = findSlot(site.glbGatewayShelves, card.sDnum)) {
            (card.bOnPriLoop ? slot->sDaughterboard : slot->sCard) = card.sCardId;
        }
    }
}
