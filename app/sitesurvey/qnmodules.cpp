/*
 * Writes the modules of a QN 6000 to AllModulesQN and their slots to AllUEMQN. A slot takes the ID
 * of the module written last, so addModule has to come before the slots that belong to it. Both
 * kinds of ID are raised before use and therefore start at 1.
 */
#include "app/sitesurvey/qnmodules.h"

#include "app/logread/qn6000/dedicatedgateways.h"
#include "BFLAYOUT/survey/codes.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

QnModules::QnModules(SurveyWriter &survey, const Program &program)
    : m_survey(survey)
    , m_program(program)
{
}

void QnModules::addModule(const QnModule &module)
{
    // Stands in for a missing gateway, so that the fields below can be read without asking for
    // null each time.
    static const tGatewayShelf none;
    const bool isGateway = module.gateway != nullptr;
    const tGatewayShelf &gateway = isGateway ? *module.gateway : none;

    // Status and superloop get NotApplicable without a gateway, since a 0 there could pass for a
    // real value. The two tests for dedicated gateways run only where there is one.
    QStringList items = recordItems({
        {"ModuleID", ++m_moduleId},
        {"Row", 0},
        {"Col", module.col},
        {"Tier", module.tier},
        {"Module_No", module.number},
        {"EngCode", module.engCode},
        {"Type", module.type},
        {"ShelfNo", module.shelf},
        {"StatusUP", isGateway ? gateway.lgStatus : Survey::NotApplicable},
        {"SuperLoop", isGateway ? leadingNumber(gateway.sSuperloop) : Survey::NotApplicable},
        {"IPAddress", module.ipAddress},
        {"VXCT_01", gateway.sVxct01},
        {"VXCT_No", gateway.sVxctNo},
        {"Zone_01", gateway.sZone01},
        {"Zone_No", gateway.sZoneNo},
        {"IsDedicated", int(isGateway && IsGatewayDedicated(m_program.codes, gateway))},
        {"MUSCON", gateway.iMusCon},
        {"RANCON", gateway.iRanCon},
        {"ConferencePorts", gateway.iConferencePorts},
        {"DSPAvailable", gateway.iDspAvailable},
        {"TDMConfigured", gateway.iTdmConfigured},
        {"IsSurvivable", 0},
        {"CoordinatesStatus", 0},
        {"DedicatedUpdatable", int(isGateway && IsGatewayDedicatedUpdatable(m_program.codes, gateway))},
        {"Description", QString()},
    });
    // For other sizes the row does not name these fields at all.
    if (m_program.site.glbSysSize == Large)
        items += recordItems({
            {"DECT", gateway.iDectUnits},
            {"DECTVisitors", gateway.iDectVisitors},
            {"DSPDB_1", gateway.aDaughterboards[0].iDspCount},
            {"DSPDB_2", gateway.aDaughterboards[1].iDspCount},
        });
    m_survey.insert(u"AllModulesQN"_s, items);
}

void QnModules::addSlot(const QnSlot &slot)
{
    static const tGatewaySlot none;
    const tGatewaySlot &figures = slot.ofGateway ? *slot.ofGateway : none;

    // CardIDInit and MUSCONPortInit repeat the values that CardID and MUSCONPort start with.
    QStringList items = recordItems({
        {"SlotID", ++m_slotId},
        {"Module_ID", m_moduleId},
        {"Slot_No", slot.number},
        {"CardID", slot.card},
        {"ActionToRun", slot.action},
        {"UnusedPort", slot.unusedPorts},
        {"SUPL", QString()},
        {"CardIDInit", slot.card},
        {"RANCONPort", figures.iRanConPorts},
        {"MUSCONPort", figures.iMusConPorts},
        {"DSPPort", figures.iDspPorts},
        {"TDMPort", figures.iTdmPorts},
        {"DECT", figures.iDectUnits},
        {"DECTVisitors", figures.iDectVisitors},
        {"DaughterBoard", slot.daughterboard},
        {"MUSCONPortInit", figures.iMusConPorts},
    });
    // Without a gateway slot the power supply fields are left out, not written empty.
    if (slot.ofGateway)
        items += recordItems({{"MGUPowerSupply1", figures.sPowerSupply1}, {"MGUPowerSupply2", figures.sPowerSupply2}});
    m_survey.insert(u"AllUEMQN"_s, items);
}
