#include "app/logread/qn6000/gatewaycards.h"

#include "app/common/questions.h"
#include "app/common/state/codes.h"
#include "app/common/state/slottexts.h"
#include "app/common/words.h"
#include "app/logread/cards/ipecards.h"
#include "app/logread/qn6000/gateways.h"
#include "app/refdata/predicates.h"
#include "platform/text/text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

/// What gateways write in front of a part code. Behind any other word they have no code.
const QStringList &cardKinds()
{
    static const QStringList kinds = {
        u"LC"_s, u"XDLC"_s, u"XMLC"_s, u"XLMC"_s, u"XFALC"_s, u"XDSG"_s, u"XDTR"_s, u"MWLC"_s, u"MVLC"_s, u"XUT "_s};
    return kinds;
}

/// A controller has its daughterboards on these ports.
int controllerPort(const LogFile &log, const QString &word)
{
    static const QStringList ports = {u"0"_s, u"11"_s, u"12"_s, u"13"_s};
    if (!ports.contains(word))
        log.fail(u"LD 32 (x4): Invalid MGC port queried for Daughterboards identification");
    return word.toInt();
}

/// For boxes: their texts name "Cabinet #1" for every gateway.
QString boxTitle(const tGatewayShelf &gateway)
{
    return u"Media Gateway %1 %2"_s.arg(gateway.sSuperloop, gateway.sShelf);
}

bool isVocalane(const tGatewayShelf &gateway, int slot, LoadedSite &site)
{
    if (slot == 0 || !MayHostMessagingCard(site, gateway, slot))
        return false;
    if (slot % 10 != 0)
        return askVocalaneInTwoSlots(slot, site.glbQuestionLog, boxTitle(gateway));
    return askAndLog(u"Is there a Vocalane configured in slot 10 of Cabinet #%1 ?"_s.arg(slot / 10),
        site.glbQuestionLog, {.title = boxTitle(gateway)});
}

void readCard(const CardAnswer &found, const CardTn &tn, tGatewayShelf &gateway, IpeCardFinder &cards, LoadedSite &site)
{
    const int number = toInt32(leadingNumber(tn.card));
    tGatewaySlot &slot = checkedItem(gateway.aSlots, number);
    const bool isSscSlot = (number == 5 || number == 6) && slot.sCard == SlotText::NoSlot;
    if (isSscSlot && gateway.lgGatewayType != eGatewayType::MGX && found.answer.contains("=>"_L1))
        makeSsc(gateway);

    QString text = cardTextOf(found.answer);
    if (text.isEmpty())
        text = isVocalane(gateway, number, site) ? SlotText::Vocalane : SlotText::Blank;
    const IpeCard card = cards.find(text, {cabinetPlace(number), boxTitle(gateway)}, cardKinds());
    slot.sCard = card.code;
    slot.iSlotsUsed = card.slotsUsed;
    if (card.isListed)
        slot.sDescription = card.name;
    if (card.portCapacity) {
        slot.sUnusedPorts = u"0"_s;
        slot.iPortCapacity = *card.portCapacity;
    }
}

/// Lets a wide card take the slot behind it.
void coverNextSlot(int number, tGatewayShelf &gateway, QStringList &errors)
{
    const tGatewaySlot &card = gateway.aSlots[number];
    tGatewaySlot *next = number + 1 < int(gateway.aSlots.size()) ? &gateway.aSlots[number + 1] : nullptr;
    const auto isRoom = [&] {
        const bool isFree = next->sCard == SlotText::Free && (next->iSlotsUsed == 0 || number + 1 == 10);
        return isFree || (next->sCard == card.sCard && next->iSlotsUsed == 2);
    };
    if (next && isRoom()) {
        next->iSlotsUsed = 0;
        next->sCard = SlotText::Covered;
        return;
    }
    errors.append(u"ERROR: Unrecognized configuration: Dual Width card on slot %1 (Media Gateway %2%3) must be "
                  "followed by 1 FREE slot"_s.arg(number)
                      .arg(number > 4 ? u"Expansion "_s : QString(), gateway.sModuleNo));
}

}

void ReadGatewayDaughterboards(const QString &logFile, const PartCodes &codes, QList<tGatewayShelf> &gateways)
{
    readLog(logFile, 536, [&](LogFile &log) {
        log.seekSection(u"IDCMGC", u"identify MGC Cards and Daoughterboards");
        int boards = 0; // since the last controller, which is named first
        for (auto found = nextCardAnswer(log); found && !found->slot.isEmpty(); found = nextCardAnswer(log)) {
            const CardTn tn(found->slot);
            tGatewayShelf *gateway = findGateway(gateways, tn);
            if (!gateway)
                continue;
            const QString text = partCodeBehind(cardKinds(), cardTextOf(found->answer), codes);
            const QString card = nameTokensOnly(text.left(8).leftJustified(8));
            if (tn.card.isEmpty()) {
                gateway->aSlots[0].sCard = card;
                gateway->aSlots[0].iSlotsUsed = 1;
                boards = 0;
            } else if (const int port = controllerPort(log, tn.card); card != SlotText::NoCode) {
                if (boards == std::ssize(gateway->aDaughterboards))
                    log.fail(u"LD 32 (x4): More than two Daughterboards found on Media Gateway "_s + tn.gateway());
                gateway->aDaughterboards[boards++] = {.sCard = card, .iPort = port};
            }
        }
    });
}

void ReadGatewayIpeCards(const QString &logFile, const DataPaths &paths, const PartCodes &codes, LoadedSite &site)
{
    readLog(logFile, 509, [&](LogFile &log) {
        IpeCardFinder cards(paths, codes, site.glbQuestionLog);
        log.seekSection(u"IDC2", u"identify IPE Cards");
        while (const auto found = nextCardAnswer(log)) {
            if (found->slot.isEmpty() && found->answer.contains("NPR002"_L1))
                break;
            const CardTn tn(found->slot);
            tGatewayShelf *gateway = findGateway(site.glbGatewayShelves, tn);
            if (gateway && !found->slot.isEmpty())
                readCard(*found, tn, *gateway, cards, site);
        }
    });
    for (tGatewayShelf &gateway : site.glbGatewayShelves)
        for (int slot = 0; isUp(gateway) && slot < int(gateway.aSlots.size()); ++slot)
            if (gateway.aSlots[slot].iSlotsUsed == 2 && slot % 10 != 0)
                coverNextSlot(slot, gateway, site.glbErrors);
}

bool MayHostMessagingCard(const LoadedSite &site, const tGatewayShelf &gateway, int slot)
{
    // The server takes two slots. Behind the last slot of a cabinet nothing is listed.
    const bool hasRoom =
        slot % 10 == 0 || (slot + 1 < int(gateway.aSlots.size()) && gateway.aSlots[slot + 1].sCard == SlotText::Free);
    const auto isAmlInSlot10 = [](const tIoDevice &device) {
        return device.sDevice == u"AML" && leadingNumber(device.sCard) == 10;
    };
    return hasRoom && HasElanForRelease24(site.glbRelease, site.glbIoDevices, false)
        && (slot == 10 || std::ranges::none_of(site.glbIoDevices, isAmlInSlot10));
}
