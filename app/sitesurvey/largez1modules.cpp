/*
 * Turns modules, groups and slots into rows of AllModules, AllGroups and AllUEM and hands out
 * their IDs. Each new module raises m_moduleId, and slots and cards written afterwards belong to
 * that module until the next one is added. Core and network modules first get a row for each of
 * their slots, which equip then changes by slot number instead of adding rows.
 */
#include "app/sitesurvey/largez1modules.h"

#include "app/common/state/codes.h"
#include "app/common/state/slottexts.h"
#include "app/sitesurvey/slotrows.h"
#include "BFLAYOUT/survey/codes.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

namespace {

/// Of a core or network module.
constexpr int commonEquipmentSlots[] = {
    Survey::PowerSupplySlot, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18};

struct IpeBuild {
    QString engCode;
    int connectedAs;
    int mounting;
};

// A kind other than CARR, FIB or FIBR counts as copper, which has one code for both mountings.
// FIBR with mounting F, for example, gives sFibFm, Fiber and Floor.
IpeBuild buildOf(const tShelf &shelf, const tModuleTypeCodes &types)
{
    // Any other text, an empty one too, means the wall.
    const bool isOnFloor = shelf.sMounting == u"F";
    const int mounting = isOnFloor ? eMounting::Floor : eMounting::Wall;
    if (shelf.sShelfKind == u"CARR")
        return {isOnFloor ? types.sCarFm : types.sCarWm, eConnectedAs::Carrier, mounting};
    if (shelf.sShelfKind == u"FIB" || shelf.sShelfKind == u"FIBR")
        return {isOnFloor ? types.sFibFm : types.sFibWm, eConnectedAs::Fiber, mounting};
    return {types.sIpeCop, eConnectedAs::Copper, eMounting::Standard};
}

}

// The values of one AllModules row. The defaults serve the kinds of module that have no such
// value.
struct LargeZ1Modules::Module {
    int number;
    QString engCode;
    int kind;
    int connectedAs = 0;
    int mounting = 0;
    // Only network modules name a group; the positioning finds them by joining AllGroups on this
    // field.
    int group = Survey::NotApplicable;
    std::array<QString, 4> superloops;
    QString name;
};

// Both references are kept, so the writer and the module types must outlive this object.
LargeZ1Modules::LargeZ1Modules(SurveyWriter &survey, const tModuleTypeCodes &types)
    : m_survey(survey)
    , m_types(types)
{
}

void LargeZ1Modules::addIpeModule(int number, const tShelf &shelf)
{
    const IpeBuild build = buildOf(shelf, m_types);
    addModule({.number = number,
        .engCode = build.engCode,
        .kind = eModuleKind::Ipe,
        .connectedAs = build.connectedAs,
        .mounting = build.mounting,
        .superloops = {shelf.sSegSuperloop0, shelf.sSegSuperloop1, shelf.sSegSuperloop2, shelf.sSegSuperloop3},
        .name = shelf.sModuleText});

    addSlot(Survey::PowerSupplySlot, Survey::PowerSupply, eActionSlot::None);
    addSlot(Survey::ControllerSlot, shelf.sXpecCode, eActionSlot::None);
    // A NoSlot entry gets no row but still counts: if index 4 is one, the next card keeps slot
    // number 5.
    for (int index = 0; index < std::ssize(shelf.aSlots); ++index)
        if (const tShelfSlot &slot = shelf.aSlots[index]; slot.sCard != SlotText::NoSlot)
            addSlot(index, slot.sCard, eActionSlot::None, trimBlanks(slot.sUnusedPorts));
}

void LargeZ1Modules::addCoreModule()
{
    addCommonEquipment(eModuleKind::Core, m_types.sCore, Survey::NotApplicable);
    for (const int slot : commonEquipmentSlots)
        addSlot(slot, SlotText::Reserved, eActionSlot::Reserved);
}

void LargeZ1Modules::addNetworkModule(int group, bool bCoreNet)
{
    addCommonEquipment(eModuleKind::Network, {}, group); // the code is its group's
    for (const int slot : commonEquipmentSlots) {
        // Which slots are for loops depends on bCoreNet. They start out unequipped and open to
        // updating, the rest reserved.
        if (LoopSlots(bCoreNet).contains(slot))
            addSlot(slot, SlotText::Unequipped, eActionSlot::ToUpdate);
        else
            addSlot(slot, SlotText::Reserved, eActionSlot::Reserved);
    }
}

void LargeZ1Modules::equip(const QList<tUemSlotRow> &cards)
{
    addUEMRecord(cards, m_moduleId, m_survey.layout());
    // If the first module has 20 placeholders with the IDs 0 to 19 and gets 3 cards, the next new
    // slot has ID 23.
    m_nextSlotId += int(cards.size()); // each row that is written uses up an ID, also one that replaces another
}

// The IDs are foretold from the last one written, so no other module may come between. After ID 7
// two sides get 8 and 9; with side 1 alone, hasSide[0] adds 0 and it gets 8.
void LargeZ1Modules::addGroup(int group, std::array<bool, 2> hasSide, int hasCpu)
{
    // A group whose processor is in core modules is written as a plain network group.
    const bool bCoreNet = hasCpu == eHasCPU::Yes;
    m_survey.insert(u"AllGroups"_s,
        recordItems({
            {"GroupID", group},
            {"GroupNo", group},
            {"ModuleID0", hasSide[0] ? m_moduleId + 1 : Survey::NoModule},
            {"ModuleID1", hasSide[1] ? m_moduleId + 1 + hasSide[0] : Survey::NoModule},
            {"NetType", bCoreNet ? eNetType::CoreNet : eNetType::Network},
            {"EngCode", bCoreNet ? m_types.sCoreNet : m_types.sNetwork},
            {"HasCPU", hasCpu},
        }));
}

void LargeZ1Modules::addInterGroupModule(const QString &engCode)
{
    // The positioning takes this module's ID plus 1 as the count of modules, which holds only
    // while none follows it.
    addModule({.number = m_nextNumber++, .engCode = engCode, .kind = eModuleKind::InterGroup, .name = u"InterGroup"_s});
    addSlot(Survey::PowerSupplySlot, Survey::PowerSupply, eActionSlot::None);
}

void LargeZ1Modules::addModule(const Module &module)
{
    // The first ID is 0. With four tiers to a column, ID 6 starts in column 1, tier 2.
    const int id = ++m_moduleId;
    m_survey.insert(u"AllModules"_s,
        recordItems({
            {"ModuleID", id},
            {"Row", 0},
            {"Col", id / Survey::TiersInColumn},
            {"Tier", id % Survey::TiersInColumn},
            {"Module_No", module.number},
            {"EngCode", module.engCode},
            {"Type1", module.kind},
            {"Type2", module.connectedAs},
            {"Type3", module.mounting},
            {"GroupID", module.group},
            {"SEG0", module.superloops[0]},
            {"SEG1", module.superloops[1]},
            {"SEG2", module.superloops[2]},
            {"SEG3", module.superloops[3]},
            {"FREENAME", module.name},
            {"CoordinatesStatus", 0},
        }));
}

void LargeZ1Modules::addCommonEquipment(int kind, const QString &engCode, int group)
{
    // Core, network and inter-group modules share this counter, while IPE modules bring their
    // shelf number.
    Module module{.number = m_nextNumber++, .engCode = engCode, .kind = kind, .group = group};
    module.superloops.fill(u"099"_s);
    addModule(module);
}

void LargeZ1Modules::addSlot(int number, const QString &card, int action, const QString &unusedPorts)
{
    const QStringList items = recordItems({
        {"SlotID", m_nextSlotId++},
        {"Module_ID", m_moduleId},
        {"Slot_No", number},
        {"UnusedPort", unusedPorts},
        {"SUPL", QString()},
        {"DaughterBoard", QString()},
    });
    // cardItems writes the card as both CardID and CardIDInit, so the two start out equal.
    m_survey.insert(u"AllUEM"_s, items + cardItems(card, action));
}
