/*
 * Builds the survey of a large Z1 from the loaded site: system data first, then IPE shelves, core
 * modules, network groups and last the inter-group module. One LargeZ1Modules object goes through
 * all these steps and numbers what it writes, so the order of the calls decides the IDs and which
 * module a set of cards lands in. The loaded site changes on the way, as MSDL cards are marked
 * once they have a slot.
 */
#include "app/sitesurvey/commonrows.h"
#include "app/sitesurvey/largez1modules.h"
#include "app/sitesurvey/sitesurvey.h"
#include "app/sitesurvey/slotrows.h"
#include "app/sitesurvey/wiredfor.h"
#include "BFLAYOUT/survey/codes.h"
#include "platform/boxes/boxes.h"
#include "platform/text/text.h"

#include <QScopeGuard>

using namespace Qt::StringLiterals;

namespace {

void writeSuperloops(SurveyWriter &survey, const SiteLoops &site)
{
    for (const tSuperloop &superloop : site.glbSuperloops)
        writeSuperloop(survey, superloop.iSuperloop, superloop.iSegments > 2);
    writeSuperloop(survey, 0, false); // a segment may name superloop 0 without its being listed
}

// Shelves and their free slots are served in ascending order. A shelf outside the calculation gets
// no module and uses up none of the wired-for cards.
void addIpeModules(LargeZ1Modules &modules, const SiteLoops &site, WiredForCards wiredFor)
{
    for (int number = 1; number < site.glbShelves.size(); ++number) {
        // A copy, so that the placeholders put into free slots do not reach the loaded site.
        tShelf shelf = site.glbShelves[number];
        if (!shelf.bInCalculation)
            continue;
        for (tShelfSlot &slot : shelf.aSlots)
            if (slot.sCard == SlotText::Unequipped)
                slot.sCard = wiredFor.take();
        modules.addIpeModule(number, shelf);
    }
}

// addCoreModuleLoops puts a power supply in front of every list, so that one is passed over. A
// side with nothing else to lose gives no warning.
void warnOfMissingModule(SurveyWriter &survey, int group, int side, const QList<tUemSlotRow> &coreCards)
{
    QStringList codes;
    for (const tUemSlotRow &row : coreCards)
        if (row.sSlotNo.toInt() != Survey::PowerSupplySlot)
            codes.append(row.sCardID);
    if (!codes.isEmpty())
        survey.warn(
            u"Network group %1 holds the processor, but its module %2 is missing. The Site Survey and the order lack "
            "these core cards of that module: %3"_s.arg(group)
                .arg(side)
                .arg(codes.join(u", ")));
}

/// Only when the survey is built: later the user may have put them in.
void tellOfMsdlWithoutSlot(const LoadedSite &site, int group)
{
    // Counts on both sides having been filled before: placeMsdlCards has then set bPlaced on each
    // card that found a slot, and only the others still pass lacksSlotIn.
    for (const tMsdlCard &card : site.glbMsdlCards)
        if (lacksSlotIn(card, group))
            dialogs().ask({
                .text = u"MSDL card '%1' with DNUM#%2 in Group %3 can not be inserted into its module.\r\r"
                        "This could be caused by loops being configured without the corresponding hardware equipment.\r"
                        "You will need to manually adjust the Site Survey to insert this card."_s.arg(
                            trimBlanks(card.sCardId), card.sDnum, card.sGroup),
                .icon = Icon::Exclamation,
                .title = u"Site Survey"_s,
            });
}

void addNetworkGroup(SurveyWriter &survey, LargeZ1Modules &modules, int group, int hasCpu, Program &program)
{
    const bool bCoreNet = hasCpu == eHasCPU::Yes;
    // Group 1, for example, has the network modules 2 and 3.
    const std::array hasSide = {
        hasNetworkModule(program.site, 2 * group), hasNetworkModule(program.site, 2 * group + 1)};
    // Has to precede the modules, because addGroup works out their IDs in advance.
    if (hasSide[0] || hasSide[1])
        modules.addGroup(group, hasSide, hasCpu);
    for (const int side : {0, 1}) {
        if (!hasSide[side]) {
            if (bCoreNet)
                warnOfMissingModule(survey, group, side, addCoreModuleLoops(program.site, side));
            continue;
        }
        modules.addNetworkModule(group, bCoreNet);
        if (bCoreNet)
            modules.equip(addCoreModuleLoops(program.site, side));
        // Side 0 has the first choice of MSDL cards, and side 1 gets those still unplaced. For the
        // processor's group the MSDL cards also keep clear of the core cards' slots.
        modules.equip(addNetworkModuleLoops(program, 2 * group + side, bCoreNet));
    }
    tellOfMsdlWithoutSlot(program.site, group);
}

void addCommonEquipment(SurveyWriter &survey, LargeZ1Modules &modules, int iCpuGroup, Program &program)
{
    const LoadedSite &site = program.site;
    const bool hasCoreModules = site.glbModuleTypes.sCore != Survey::NoSuchModule;
    if (hasCoreModules) {
        for (const int side : {0, 1}) {
            modules.addCoreModule();
            modules.equip(addCoreModuleLoops(site, side));
        }
    }

    for (int group = 0; group * LoopsInGroup < site.glbLoopMap.size(); ++group) {
        // Counts only without core modules; with them each group is passed on as InCoreModules,
        // whatever iCpuGroup says.
        const int inGroup = group == iCpuGroup ? eHasCPU::Yes : eHasCPU::No;
        addNetworkGroup(survey, modules, group, hasCoreModules ? eHasCPU::InCoreModules : inGroup, program);
    }

    // With package 365 a fibre ring joins the groups.
    if (site.glbModuleTypes.sNetwork != Survey::NoSuchModule && !site.glbPkg365Present)
        modules.addInterGroupModule(program.codes.InterGroupModuleEngCode);
}

}

bool createLayoutDBLargeZ1(Program &program, int iCpuGroup, int iWiredForAnalog, int iWiredForDigital)
{
    return buildSurvey(program, Z1ModuleKinds, [&](SurveyWriter &survey) {
        LoadedSite &site = program.site;
        // Runs when the lambda is left, also by an exception, and after everything below has been
        // written.
        const auto position = qScopeGuard([&] { positionLargeModules(survey.layout(), program.paths); });

        writeSystemProfile(survey, program);
        writeSuperloops(survey, site);
        copyCardCrossReference(survey, program.paths);

        LargeZ1Modules modules(survey, site.glbModuleTypes);
        addIpeModules(modules, site, {iWiredForAnalog, iWiredForDigital});
        // bPlaced outlives a build, and a card that still had it would be neither placed nor
        // reported.
        site.forgetMsdlPlaces();
        if (isHardwareKnown(program)) {
            addCommonEquipment(survey, modules, iCpuGroup, program);
            writeNetworkEquipment(survey, site);
            writeLicences(survey, site);
        }
    });
}
