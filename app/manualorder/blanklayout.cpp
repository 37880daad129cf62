#include "app/manualorder/blanklayout.h"

#include "app/common/referencedata.h"
#include "app/common/state/codes.h"
#include "app/common/state/slottexts.h"
#include "app/refdata/releases.h"
#include "app/sitesurvey/commonrows.h"
#include "app/sitesurvey/largez1modules.h"
#include "BFLAYOUT/survey/codes.h"
#include "platform/text/text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr int MostGroups = 8;
constexpr int MostIpeModules = 99; // the other modules are numbered from 100

/// Its segments are on superloop 0 until the user gives them theirs.
tShelf emptyShelf(bool isOnWall)
{
    tShelf shelf;
    shelf.aSlots.fill({.sCard = SlotText::Unequipped});
    for (int segment = 0; segment < 4; ++segment)
        shelf.segSuperloop(segment) = u"000"_s;
    shelf.sModuleText = u"UNKNOWN"_s;
    shelf.sShelfKind = isOnWall ? u"CARR"_s : u"STD"_s;
    shelf.sMounting = isOnWall ? u"W"_s : u"F"_s;
    return shelf;
}

void addIpeModules(LargeZ1Modules &modules, const ModuleCounts &counts)
{
    for (int number = 1; number <= counts.ipe + counts.wallMounted; ++number)
        modules.addIpeModule(number, emptyShelf(number > counts.ipe));
}

void addPowerSupply(LargeZ1Modules &modules)
{
    modules.equip({{.sSlotNo = QString::number(Survey::PowerSupplySlot),
        .sCardID = Survey::PowerSupply,
        .lgActionToRun = eActionSlot::None}});
}

void addGroup(LargeZ1Modules &modules, int group, int moduleCount, int hasCpu)
{
    modules.addGroup(group, {true, moduleCount > 1}, hasCpu);
    for (int side = 0; side < std::min(moduleCount, 2); ++side) {
        modules.addNetworkModule(group, hasCpu == eHasCPU::Yes);
        addPowerSupply(modules);
    }
}

void addCommonEquipment(LargeZ1Modules &modules, const ModuleCounts &counts, const PartCodes &codes)
{
    for (int core = 0; core < counts.core; ++core) {
        modules.addCoreModule();
        addPowerSupply(modules);
    }
    int group = 0;
    if (counts.coreNet > 0)
        addGroup(modules, group++, counts.coreNet, eHasCPU::Yes);
    for (int left = counts.network; left > 0; left -= 2)
        addGroup(modules, group++, left, counts.core > 0 ? eHasCPU::InCoreModules : eHasCPU::No);
    if (counts.interGroup > 0)
        modules.addInterGroupModule(codes.InterGroupModuleEngCode);
}

}

QList<std::pair<QString, QStringList>> largeZ1Systems(const DataPaths &paths)
{
    const QString sql =
        u"SELECT VERSION, SYSTEM FROM PABX_STRUCTURE WHERE IPECOP <> 'X' AND VERSION IN "
        "(SELECT VERSION FROM SYSTEM_DEF WHERE MODEL = ? AND SYSTEM_SIZE = ?) ORDER BY VERSION, rowid"_s;
    QList<std::pair<QString, QStringList>> systems;
    for (const Row &row : referenceDatabase(paths.glbMainDbPath).query(sql, {int(Z1), int(Large)})) {
        const QString generic = row.text(u"VERSION"_s);
        if (systems.isEmpty() || systems.last().first != generic)
            systems.append({generic, {}});
        systems.last().second.append(row.text(u"SYSTEM"_s));
    }
    return systems;
}

QStringList knownReleases(const DataPaths &paths)
{
    QStringList releases = FillReleaseList(paths).sliced(1); // the first one is empty
    for (const Row &row : referenceDatabase(paths.glbMainDbPath).query(u"SELECT DISTINCT RELEASE FROM FEAT_LEVEL"_s))
        releases.append(row.text(u"RELEASE"_s));
    releases.removeDuplicates();
    std::ranges::sort(releases, {}, leadingNumber);
    return releases;
}

QString ModuleCounts::fault() const
{
    if (std::min({network, ipe, wallMounted}) < 0)
        return u"The number of modules can not be negative"_s;
    if ((coreNet > 0) + (network + 1) / 2 > MostGroups)
        return u"A system can not have more than %1 network groups"_s.arg(MostGroups);
    if (ipe + wallMounted > MostIpeModules)
        return u"A system can not have more than %1 IPE modules"_s.arg(MostIpeModules);
    return {};
}

bool createLayoutDBLargeZ1Blank(Program &program, const ModuleCounts &counts)
{
    return buildSurvey(program, Z1ModuleKinds, [&](SurveyWriter &survey) {
        writeSystemProfile(survey, program);
        writeSuperloop(survey, 0, false);
        copyCardCrossReference(survey, program.paths);
        LargeZ1Modules modules(survey, program.site.glbModuleTypes);
        addIpeModules(modules, counts);
        addCommonEquipment(modules, counts, program.codes);
    });
}
