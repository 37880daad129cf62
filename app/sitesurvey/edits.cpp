#include "app/common/state/codes.h"
#include "app/sitesurvey/frame.h"
#include "app/sitesurvey/sitesurvey.h"
#include "app/sitesurvey/slotrows.h"
#include "app/sitesurvey/wiredfor.h"
#include "BFLAYOUT/survey/codes.h"
#include "platform/boxes/boxes.h"

using namespace Qt::StringLiterals;

void placeWiredForCards(clsLayout &objLayout, int iAnalogSlots, int iDigitalSlots)
{
    Database survey = surveyDatabase(objLayout);
    const auto freeSlots = survey.query(u"SELECT SlotID FROM AllModules JOIN AllUEM ON ModuleID = Module_ID "
                                        "WHERE Type1 = ? AND CardID IN (?, ?, ?) ORDER BY ModuleID, Slot_No"_s,
        {eModuleKind::Ipe, SlotText::Unequipped, SlotText::WiredForAnalogue, SlotText::WiredForDigital});

    WiredForCards cards{iAnalogSlots, iDigitalSlots};
    Transaction transaction(survey);
    for (const Row &slot : freeSlots)
        updateSlots(
            objLayout, cardItems(cards.take(), eActionSlot::ToUpdate), u"SlotID = %1"_s.arg(slot.value(0).toInt()));
    transaction.commit();
    objLayout.RefreshSlotsDisplay();

    if (!cards.isEmpty())
        dialogs().ask({.text = u"The Site Survey has too few unequipped IPE slots for the Wired For cards."_s,
            .icon = Icon::Exclamation,
            .title = u"Site Survey"_s});
}

void switchCpuSlots(int iModuleID, clsLayout &objLayout, bool bTarget)
{
    const QString ofModule = u"Module_ID = %1"_s.arg(iModuleID);
    const LoopSlots loopSlots(bTarget);
    const QStringList noDaughterboard = recordItems({{"DaughterBoard", QString()}}); // it moves with its card
    updateSlots(objLayout, cardItems(SlotText::Reserved, eActionSlot::Reserved) + noDaughterboard, ofModule);
    updateSlots(objLayout, cardItems(SlotText::Unequipped, eActionSlot::ToUpdate),
        ofModule + u" AND Slot_No BETWEEN %1 AND %2"_s.arg(loopSlots.first).arg(loopSlots.last));
}

void clearMovedModules(clsLayout &objLayout, const ProcessorMove &move)
{
    for (const int id : move.chosenModules)
        switchCpuSlots(id, objLayout, false);
    for (const int id : move.targetModules)
        switchCpuSlots(id, objLayout, true);
}

void moveProcessor(Program &program, clsLayout &objLayout, const ProcessorMove &move)
{
    const auto equipGroup = [&](std::array<int, 2> ids, std::array<int, 2> netModules, bool bCoreNet) {
        for (const int side : {0, 1}) {
            if (ids[side] == Survey::NoModule) // it would take the MSDL cards of the group with it
                continue;
            if (bCoreNet)
                addUEMRecord(addCoreModuleLoops(program.site, side), ids[side], objLayout);
            addUEMRecord(addNetworkModuleLoops(program, netModules[side], bCoreNet), ids[side], objLayout);
        }
    };
    clearMovedModules(objLayout, move);
    program.site.forgetMsdlPlaces();
    equipGroup(move.chosenModules, move.chosenNetModules, false);
    equipGroup(move.targetModules, move.targetNetModules, true);
}
