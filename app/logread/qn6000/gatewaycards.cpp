#include "app/logread/qn6000/gatewaycards.h"

#include "app/common/cabinets.h"
#include "app/common/outoforder.h"
#include "app/common/questions.h"
#include "app/common/state/codes.h"
#include "app/common/state/slottexts.h"
#include "app/common/words.h"
#include "app/logread/cards/ipecards.h"
#include "app/logread/qn6000/gateways.h"
#include "app/refdata/predicates.h"
#include "platform/text/text.h"

#include <algorithm>
#include <vector>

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

/// For boxes: their texts name "Cabinet #1" for every gateway, and "Cabinet #2" for its expansion.
QString boxTitle(const tGatewayShelf &gateway)
{
    return u"Media Gateway %1 %2"_s.arg(gateway.sSuperloop, gateway.sShelf);
}

QString gatewayPlace(int slot)
{
    const int cabinet = cabinetOf(slot);
    return u"slot %1 of Cabinet#%2"_s.arg(slot - 10 * cabinet).arg(cabinet + 1);
}

bool isVocalane(const tGatewayShelf &gateway, int slot, LoadedSite &site)
{
    if (slot == 0 || !MayHostMessagingCard(site, gateway, slot))
        return false;
    const QString cabinet = u"Cabinet #%1"_s.arg(cabinetOf(slot) + 1);
    if (slot % 10 != 0)
        return askVocalaneInTwoSlots(slot % 10, cabinet, site.glbQuestionLog, boxTitle(gateway));
    return askAndLog(u"Is there a Vocalane configured in slot 10 of %1 ?"_s.arg(cabinet), site.glbQuestionLog,
        {.title = boxTitle(gateway)});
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
    const IpeCard card = cards.find(text, {gatewayPlace(number), boxTitle(gateway)}, cardKinds());
    slot.sCard = card.code;
    slot.iSlotsUsed = card.slotsUsed;
    if (card.isListed)
        slot.sDescription = card.name;
    if (card.portCapacity) {
        slot.sUnusedPorts = u"0"_s;
        slot.iPortCapacity = *card.portCapacity;
    }
}

/// As in the cabinets of a small system, ten slots from the given one on belong together.
void coverGatewaySlots(int first, tGatewayShelf &gateway, QStringList &errors)
{
    constexpr int lastOfCabinet = 10;
    std::vector<SlotWidth> cards;
    for (int number = first; number < std::min(first + 10, int(gateway.aSlots.size())); ++number) {
        tGatewaySlot &slot = gateway.aSlots[number];
        const bool isFree = slot.sCard == SlotText::Free && (slot.iSlotsUsed == 0 || number == lastOfCabinet);
        cards.push_back({slot.sCard, slot.iSlotsUsed, isFree});
    }
    const auto place = [&](int index) {
        const int number = first + index;
        const QString part = number > 4 ? u"Expansion "_s : QString();
        return u"slot %1 (Media Gateway %2%3)"_s.arg(number).arg(part, gateway.sModuleNo);
    };
    coverSlots(cards, place, errors);
}

}

void ReadGatewayDaughterboards(const QString &logFile, const PartCodes &codes, LoadedSite &site)
{
    readLog(logFile, 536, [&](LogFile &log) {
        log.seekSection(u"IDCMGC", u"identify MGC Cards and Daoughterboards");
        int boards = 0; // since the last controller, which is named first
        for (auto found = nextCardAnswer(log); found && !found->slot.isEmpty(); found = nextCardAnswer(log)) {
            const CardTn tn(found->slot);
            tGatewayShelf *gateway = findGateway(site.glbGatewayShelves, tn);
            if (!gateway)
                continue;
            const QString text = partCodeBehind(cardKinds(), cardTextOf(found->answer), codes);
            const QString card = nameTokensOnly(text.left(8).leftJustified(8));
            const bool isSilent = card == SlotText::NoCode;
            if (tn.card.isEmpty()) {
                gateway->aSlots[0].sCard = card;
                gateway->aSlots[0].iSlotsUsed = 1;
                boards = 0;
                if (isSilent && isUp(*gateway))
                    warnOfSilentCard(site.glbErrors, u"Controller of Media Gateway "_s + tn.gateway());
            } else if (const int port = controllerPort(log, tn.card); isSilent) {
                gateway->aSilentPorts.append(port);
            } else {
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
    for (tGatewayShelf &gateway : site.glbGatewayShelves) {
        if (!isUp(gateway))
            continue;
        for (const int first : {1, 11, 21})
            coverGatewaySlots(first, gateway, site.glbErrors);
        const auto &slots = gateway.aSlots;
        for (int slot = 1; slot < int(slots.size()); ++slot)
            if (slots[slot].sCard == SlotText::NoCode)
                warnOfSilentCard(site.glbErrors, u"Card "_s + slotPosition(gateway, slot),
                    slot % 10 != 0 && slot + 1 < int(slots.size()) && slots[slot + 1].sCard == SlotText::Free);
    }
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
