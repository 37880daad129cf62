#include "app/common/state/slottexts.h"
#include "app/sitesurvey/commonrows.h"
#include "app/sitesurvey/qnmodules.h"
#include "app/sitesurvey/sitesurvey.h"
#include "BFLAYOUT/survey/codes.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

namespace {

constexpr int SlotsInCabinet = 10;

void addCore(QnModules &modules, const LoadedSite &site)
{
    modules.addModule(
        {.number = Survey::NotApplicable, .engCode = site.glbModuleTypes.sCore, .type = eModuleKindQN::SmallCore});
    modules.addSlot({.number = u"0"_s, .card = site.glbCpuConfig.sCpuCode.left(CardTextWidth)});
}

QnModule cabinetModule(int cabinet, bool isExpander, const tModuleTypeCodes &types)
{
    return {.col = cabinet,
        .tier = isExpander,
        .number = double(cabinet),
        .engCode = isExpander ? types.sMgExpder : types.sMgExpsion,
        .type = isExpander ? eModuleKindQN::Expander : eModuleKindQN::Gateway,
        .shelf = double(isExpander),
        .ipAddress = QString::number(cabinet)};
}

QnSlot cabinetSlot(const tCabinetSlot &slot)
{
    QnSlot row{.number = slot.sSlotNumber,
        .unusedPorts = numberText(leadingNumber(slot.sUnusedPorts)),
        .daughterboard = slot.sDaughterboardCode};
    if (slot.sSlotKind == SlotText::Ipe || slot.sSlotKind == u"MISP") {
        row.card = slot.sCardCode;
    } else if (slot.sSlotKind == SlotText::Free) {
        row.card = slot.sCardName;
    } else { // only its use is known: the user chooses the card
        row.card = slot.sSlotKind;
        row.action = eActionSlot::ToUpdate;
    }
    return row;
}

void addCabinet(QnModules &modules, int cabinet, const Program &program)
{
    const LoadedSite &site = program.site;
    const auto slotAt = [&](int number) -> const tCabinetSlot & {
        return checkedItem(site.glbCabinetSlots, cabinet * SlotsInCabinet + number);
    };
    if (slotAt(1).sSlotKind == SlotText::NoCabinet)
        return;

    modules.addModule(cabinetModule(cabinet, false, site.glbModuleTypes));
    bool hasProcessor = false;
    bool hasExpander = false;
    for (int number = 1; number <= SlotsInCabinet; ++number) {
        const tCabinetSlot &slot = slotAt(number);
        if (slot.sSlotKind == SlotText::NoCabinet)
            continue;
        if (number >= FirstExpanderSlot && !std::exchange(hasExpander, true))
            modules.addModule(cabinetModule(cabinet, true, site.glbModuleTypes));
        if (slot.sSlotKind == SlotText::NoSlot)
            continue;
        if (!std::exchange(hasProcessor, true))
            modules.addSlot({.number = u"0"_s, .card = program.codes.SscCpuEngCode});
        modules.addSlot(cabinetSlot(slot));
    }
}

}

bool createLayoutDBSmallQN(Program &program)
{
    const ModuleKinds kinds = {&tModuleTypeCodes::sCore, &tModuleTypeCodes::sMgExpsion, &tModuleTypeCodes::sMgExpder};
    return buildSurvey(program, kinds, [&program](SurveyWriter &survey) {
        const LoadedSite &site = program.site;
        writeSystemProfile(survey, program);
        copyCardCrossReference(survey, program.paths);

        QnModules modules(survey, program);
        if (site.glbModuleTypes.sCore != Survey::NoSuchModule)
            addCore(modules, site);
        for (int cabinet = 0; cabinet < std::ssize(site.glbCabinets); ++cabinet)
            addCabinet(modules, cabinet, program);

        writeNetworkEquipment(survey, site);
        writeLicences(survey, site);
    });
}
