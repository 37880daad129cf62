#include "app/common/state/slottexts.h"
#include "app/sitesurvey/commonrows.h"
#include "app/sitesurvey/qnmodules.h"
#include "app/sitesurvey/sitesurvey.h"
#include "BFLAYOUT/survey/codes.h"
#include "platform/text/text.h"

#include <algorithm>
#include <span>

namespace {

void addCallServer(QnModules &modules, int side, const LoadedSite &site)
{
    const auto cards = std::span(site.glbCoreCards.at(side)).subspan(15, 3);
    if (std::ranges::all_of(cards, &QString::isEmpty, &tCodeText::sCode))
        return;

    modules.addModule({.tier = side,
        .number = Survey::NotApplicable,
        .engCode = site.glbModuleTypes.sCore,
        .type = eModuleKindQN::CallServer,
        .shelf = double(side),
        .ipAddress = site.glbElnkLines.at(side).sIpAddress});
    int number = 0;
    for (const tCodeText &card : cards)
        modules.addSlot({.number = QString::number(number++),
            .card = card.sCode.isEmpty() ? SlotText::Unequipped : card.sCode.left(CardTextWidth)});
}

QString gatewayCode(int gatewayType, bool isExpander, const Program &program)
{
    const tModuleTypeCodes &types = program.site.glbModuleTypes;
    switch (gatewayType) {
    case eGatewayType::SSC:
        return types.sMgCabinet;
    case eGatewayType::MGC:
        return isExpander ? types.sMgExpder : types.sMgExpsion;
    case eGatewayType::MGX:
        return program.codes.MGXpecEngCode;
    case eGatewayType::BG3510:
        return program.codes.BG3510ChassisEngCode;
    default:
        return {};
    }
}

int moduleKind(int gatewayType, bool isExpander)
{
    if (gatewayType == eGatewayType::SSC || gatewayType == eGatewayType::BG3510)
        return eModuleKindQN::Cabinet;
    return isExpander ? eModuleKindQN::Expander : eModuleKindQN::Gateway;
}

QnModule gatewayModule(const tGatewayShelf &gateway, int col, bool isExpander, const Program &program)
{
    return {.col = col,
        .tier = isExpander,
        .number = leadingNumber(gateway.sModuleNo),
        .engCode = gatewayCode(gateway.lgGatewayType, isExpander, program),
        .type = moduleKind(gateway.lgGatewayType, isExpander),
        .shelf = leadingNumber(gateway.sShelf),
        .ipAddress = gateway.sIpAddress,
        .gateway = &gateway};
}

QnSlot gatewaySlot(const tGatewaySlot &slot)
{
    return {.number = slot.sSlotNo,
        .card = slot.sCard == SlotText::Free ? SlotText::Unequipped : slot.sCard.left(CardTextWidth),
        .unusedPorts = numberText(leadingNumber(slot.sUnusedPorts)),
        .daughterboard = trimBlanks(slot.sDaughterboard),
        .ofGateway = &slot};
}

void addGateway(QnModules &modules, const tGatewayShelf &gateway, int col, const Program &program)
{
    const bool hasExpander = gateway.bHasExpansion && gateway.lgGatewayType != eGatewayType::SSC;
    modules.addModule(gatewayModule(gateway, col, false, program));
    for (int index = 0; const tGatewaySlot &slot : gateway.aSlots) {
        if (index++ == FirstExpanderSlot && hasExpander)
            modules.addModule(gatewayModule(gateway, col, true, program));
        if (slot.sCard != SlotText::NoSlot && slot.sCard != SlotText::NoCabinet)
            modules.addSlot(gatewaySlot(slot));
    }
}

}

bool createLayoutDBLargeQN(Program &program)
{
    const ModuleKinds kinds = {&tModuleTypeCodes::sCore, &tModuleTypeCodes::sMgExpsion, &tModuleTypeCodes::sMgExpder,
        &tModuleTypeCodes::sMgCabinet};
    return buildSurvey(program, kinds, [&program](SurveyWriter &survey) {
        const LoadedSite &site = program.site;
        copyCardCrossReference(survey, program.paths);
        writeSystemProfile(survey, program);

        QnModules modules(survey, program);
        for (const int side : {0, 1})
            addCallServer(modules, side, site);
        // Column 0 is the call server's, and a gateway that is down leaves its own empty.
        for (int index = 0; index < site.glbGatewayShelves.size(); ++index)
            if (const tGatewayShelf &gateway = site.glbGatewayShelves[index]; gateway.lgStatus == eGatewayStatus::Up)
                addGateway(modules, gateway, index + 1, program);

        writeNetworkEquipment(survey, site);
        writeLicences(survey, site);
    });
}
