#include "app/logread/cards/slotmarks.h"

#include "app/common/state/slottexts.h"
#include "app/logread/cards/ipecards.h"
#include "platform/text/text.h"

#include <algorithm>
#include <array>
#include <optional>

using namespace Qt::StringLiterals;

namespace {

constexpr int firstSlot = 4; // of the three that a 48-port card takes

/// What the switch answers for these slots; no value for one that it was not asked for, or that is out of order.
using Answers = std::array<std::optional<QString>, 3>;

Answers readAnswers(LogFile &log)
{
    Answers answers;
    while (const auto card = nextCardAnswer(log)) {
        for (int i = 0; i < 3; ++i)
            if (card->slot == QString::number(firstSlot + i) && card->answer.contains("=>"_L1))
                answers[i] = trimBlanks(card->answer);
    }
    return answers;
}

/// Three slots with the same answer and without a part code are one card as well.
bool isTripleCard(const Answers &answers, const PartCodes &codes, const QList<tCabinetSlot> &cabinetSlots)
{
    const auto has = [](const QString &code) {
        return [code](const std::optional<QString> &answer) { return answer && answer->contains(code); };
    };
    if (std::ranges::any_of(answers, has(codes.DigitalLineCard48Code())))
        return true;
    const auto mayHoldCard = [](const tCabinetSlot &slot) {
        return slot.sSlotKind == SlotText::Free || slot.sSlotKind == SlotText::Ipe;
    };
    return answers[0] && answers[0] == answers[1] && answers[0] == answers[2]
        && !has(u' ' + codes.PartCodePrefix)(answers[0])
        && std::ranges::all_of(cabinetSlots.mid(firstSlot, 3), mayHoldCard);
}

/// The 48-port card is a digital one.
bool hasAnalogueUnits(const QList<tUnconfiguredUnit> &units)
{
    return std::ranges::any_of(units, [](const tUnconfiguredUnit &unit) {
        const double slot = leadingNumber(unit.sCard);
        return unit.sPart == u"500" && (slot == 4 || slot == 5 || slot == 6);
    });
}

}

void MarkFreeSlots(const QStringList &unusedSlots, QList<tCabinetSlot> &cabinetSlots)
{
    for (const QString &text : unusedSlots) {
        const double number = leadingNumber(text);
        if (number < 0 || number > static_cast<double>(cabinetSlots.size() - 1))
            continue;
        tCabinetSlot &slot = cabinetSlots[toInt16(number)];
        if (slot.sSlotKind == SlotText::NoSlot || slot.sSlotKind == SlotText::NoCabinet)
            continue;
        slot.sSlotKind = SlotText::Free;
        slot.iNotFree = 0;
        slot.sCardName = SlotText::Unequipped;
    }
}

void ReadChassisIpeCards(
    const QString &logFile, const PartCodes &codes, const QList<tUnconfiguredUnit> &units, LoadedSite &site)
{
    if (site.glbChassisSystem)
        return;
    readLog(logFile, 247, [&](LogFile &log) {
        log.seekSection(u"IDC2", u"identify IPE Cards");
        const Answers answers = readAnswers(log);
        site.glbChassisSystem = isTripleCard(answers, codes, site.glbCabinetSlots) && !hasAnalogueUnits(units);
    });
}
