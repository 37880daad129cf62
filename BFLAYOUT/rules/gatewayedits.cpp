#include "BFLAYOUT/rules/gatewayedits.h"

#include "app/common/state/codes.h"
#include "app/common/state/slottexts.h"
#include "BFLAYOUT/rules/moduletexts.h"
#include "BFLAYOUT/survey/codes.h"
#include "platform/boxes/boxes.h"
#include "platform/text/text.h"
#include "platform/text/typed.h"

#include <cmath>
#include <limits>

using namespace Qt::StringLiterals;

namespace {

constexpr int LastCardSlot = 20;
constexpr int FirstExpanderSlot = 7;
constexpr int LastExpanderSlot = 10;

/// A new slot has no ports. The order file takes no Null there.
const QString InsertSlot = u"INSERT INTO AllUEMQN (RANCONPort, MUSCONPort, DSPPort, TDMPort, DECT, DECTVisitors, "
                           "MUSCONPortInit, SlotID, Module_ID, Slot_No, CardID, ActionToRun, UnusedPort, SUPL, "
                           "CardIDInit) SELECT 0, 0, 0, 0, 0, 0, 0, ?, ?, "_s;

double slotOrder(const SurveySlot &slot)
{
    if (slot.Slot_No > LastCardSlot)
        return slot.Slot_No / 100.0;
    return slot.Slot_No == 0 ? 0.5 : slot.Slot_No;
}

/// 1 in an empty table.
int nextId(OpenSurvey &survey, const QString &table, const QString &key)
{
    return survey.query(u"SELECT max(%1) FROM %2"_s.arg(key, table)).first().value(0).toInt() + 1;
}

void insertModuleAbove(OpenSurvey &survey, const ModuleQN &gateway, const ModuleQN &added)
{
    survey.edit(u"INSERT INTO AllModulesQN (ModuleID, EngCode, Type, ShelfNo, Tier, IPAddress, Description, "
                "Row, Col, Module_No, StatusUP, SuperLoop, VXCT_01, VXCT_No, Zone_01, Zone_No, IsDedicated, "
                "DedicatedUpdatable, MUSCON, RANCON, ConferencePorts, DSPAvailable, TDMConfigured, IsSurvivable, "
                "CoordinatesStatus, DECT, DECTVisitors, DSPDB_1, DSPDB_2) "
                "SELECT ?, ?, ?, ?, 1, '', '', "
                "Row, Col, Module_No, StatusUP, SuperLoop, VXCT_01, VXCT_No, Zone_01, Zone_No, IsDedicated, "
                "DedicatedUpdatable, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0 FROM AllModulesQN WHERE ModuleID = ?"_s,
        {added.ModuleID, added.EngCode, added.Type, added.ShelfNo, gateway.ModuleID});
}

void copySlots(OpenSurvey &survey, int fromModule, int toModule, int slotId)
{
    QList<SurveySlot> originals = survey.slotsOf(fromModule);
    std::ranges::stable_sort(originals, {}, &SurveySlot::Slot_No);
    for (const SurveySlot &original : std::as_const(originals)) {
        survey.edit(
            InsertSlot + u"Slot_No, CardID, ActionToRun, UnusedPort, SUPL, CardIDInit FROM AllUEMQN WHERE SlotID = ?"_s,
            {slotId++, toModule, original.SlotID});
    }
}

void addFreeSlots(OpenSurvey &survey, int module, int slotId)
{
    const QString card = SlotText::Unequipped;
    for (int slotNo = FirstExpanderSlot; slotNo <= LastExpanderSlot; ++slotNo)
        survey.edit(InsertSlot + u"?, ?, ?, '0', '', ?"_s, {slotId++, module, slotNo, card, +eActionSlot::None, card});
}

}

std::optional<ModuleQN> expanderOf(OpenSurvey &survey, const ModuleQN &gateway)
{
    const auto belongs = [&](const ModuleQN &expander) {
        if (isCallServer(expander) != isCallServer(gateway))
            return false;
        if (survey.iSystemSize() != Large)
            return expander.Module_No == gateway.Module_No;
        return expander.SuperLoop == gateway.SuperLoop
            && (isCallServer(gateway) || expander.ShelfNo == gateway.ShelfNo);
    };
    const QList<ModuleQN> expanders = survey.rsExpandersQN();
    const auto found = std::ranges::find_if(expanders, belongs);
    return found == expanders.end() ? std::nullopt : std::optional(*found);
}

QList<SurveySlot> gatewaySlots(OpenSurvey &survey, const ModuleQN &gateway)
{
    QList<SurveySlot> slots = survey.slotsOf(gateway.ModuleID);
    std::ranges::stable_sort(slots, {}, slotOrder);
    return slots;
}

void insertExpander(OpenSurvey &survey, const ModuleQN &gateway, const QString &MGExpanderEngCode)
{
    ModuleQN added = gateway;
    added.ModuleID = nextId(survey, u"AllModulesQN"_s, u"ModuleID"_s);
    if (isCallServer(gateway) || survey.iSystemSize() != Large)
        added.ShelfNo = 1;
    if (!isCallServer(gateway)) {
        added.Type = eModuleKindQN::Expander;
        added.EngCode = MGExpanderEngCode;
    }
    insertModuleAbove(survey, gateway, added);

    const int firstSlotId = nextId(survey, u"AllUEMQN"_s, u"SlotID"_s);
    if (isCallServer(gateway))
        copySlots(survey, gateway.ModuleID, added.ModuleID, firstSlotId);
    else
        addFreeSlots(survey, added.ModuleID, firstSlotId);
}

void deleteExpander(OpenSurvey &survey, const ModuleQN &expander)
{
    survey.edit(u"DELETE FROM AllUEMQN WHERE Module_ID = ?"_s, {expander.ModuleID});
    survey.edit(u"DELETE FROM AllModulesQN WHERE ModuleID = ?"_s, {expander.ModuleID});
}

void SwitchDedicatedMG(OpenSurvey &survey, const ModuleQN &gateway)
{
    survey.updateModule(gateway.ModuleID, {{"IsDedicated", gateway.IsDedicated == 0}});
}

std::optional<int> typedCount(const QString &text)
{
    const double number = typedNumber(text);
    if (std::abs(number) > std::numeric_limits<qint16>::max())
        return {};
    return toInt16(number);
}

void ChangeMUSCONValue(OpenSurvey &survey, const ModuleQN &gateway, int connections)
{
    survey.updateModule(gateway.ModuleID, {{"MUSCON", connections}});
    QList<SurveySlot> cards = gatewaySlots(survey, gateway);
    if (const std::optional<ModuleQN> expander = expanderOf(survey, gateway)) {
        survey.updateModule(expander->ModuleID, {{"MUSCON", connections}});
        cards += survey.slotsOf(expander->ModuleID);
    }

    cards.removeIf([](const SurveySlot &card) { return card.MUSCONPortInit <= 0; });
    if (cards.isEmpty()) {
        dialogs().ask({.text = u"None of the remaining cards in the Media Gateway supports MUS CON ports\r"
                               "You may have incorrectly remove the expander module"_s,
            .icon = Icon::Exclamation,
            .title = u"MUS CON ports"_s});
        return;
    }

    const int count = int(cards.size());
    for (int i = 0; i < count; ++i)
        survey.updateSlot(cards[i].SlotID, {{"MUSCONPort", connections / count + (i < connections % count ? 1 : 0)}});
}
