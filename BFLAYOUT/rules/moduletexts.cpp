#include "BFLAYOUT/rules/moduletexts.h"

#include "BFLAYOUT/survey/codes.h"
#include "platform/text/text.h"

#include <QMap>

using namespace Qt::StringLiterals;

namespace {

constexpr int SuperloopDigits = 3;

bool saysNoSuperloop(const QString &stored)
{
    return leadingNumber(stored) == Survey::NotApplicable;
}

/// Each segment keeps its place in the line, also one without a superloop.
std::optional<QString> superloopLine(const ModuleZ1 &module)
{
    if (std::ranges::all_of(module.SEG, &QString::isEmpty) || std::ranges::all_of(module.SEG, saysNoSuperloop))
        return {};
    QStringList pieces;
    for (const QString &stored : module.SEG)
        pieces.append(segmentText(stored).leftJustified(SuperloopDigits));
    return pieces.join(u' ');
}

void describeNetworkModule(PageTextsZ1 &page, OpenSurvey &survey, const ModuleZ1 &module)
{
    static const QMap<int, QString> types{{eNetType::CoreNet, u"CORENET"_s}, {eNetType::Network, u"NETWORK"_s}};
    const NetworkGroup group = survey.group(module.GroupID).value_or(NetworkGroup());
    const std::optional<int> side = sideInGroup(module, group);
    page.type = types.value(group.NetType);
    page.engCode = group.EngCode;
    page.group = QString::number(group.GroupNo);
    page.moduleNo = side ? QString::number(*side) : u"Error"_s;
    if (group.HasCPU != eHasCPU::InCoreModules) {
        page.containsCpu = group.HasCPU == eHasCPU::Yes;
        page.cpuCanMove = survey.rsAllGroups().size() > 1;
    }
}

void describePeripheralModule(PageTextsZ1 &page, OpenSurvey &survey, const ModuleZ1 &module)
{
    static const QMap<int, QString> types{{eModuleKind::Ipe, u"IPE"_s},
        {eModuleKindQN::Gateway, u"Media Gateway Extention"_s}, {eModuleKindQN::Expander, u"Media Gateway Expander"_s}};
    static const QMap<int, QString> connections{
        {eConnectedAs::Copper, u"Copper"_s}, {eConnectedAs::Carrier, u"Carrier"_s}, {eConnectedAs::Fiber, u"Fiber"_s}};
    page.type = types.value(module.Type1);
    page.connectedAs = connections.value(connectionOf(module));
    if (module.Type3 != eMounting::Standard)
        page.model = module.Type3 == eMounting::Floor ? u"Floor Mounted"_s : u"Wall Mounted"_s;
    page.location = module.FREENAME;
    page.hasSegments = true;
    for (int segment = 0; segment < SegmentCount; ++segment)
        page.blocking[segment] = survey.isBlocking(module.SEG[segment]);
}

}

QString moduleText(const ModuleZ1 &module)
{
    return u"#%1"_s.arg(module.Module_No);
}

QString moduleText(const ModuleQN &module)
{
    if (isCallServer(module))
        return u"#%1"_s.arg(module.ShelfNo);
    return module.hasNumber ? u"#%1"_s.arg(module.Module_No) : u"#%1 %2"_s.arg(module.SuperLoop).arg(module.ShelfNo);
}

QString superloopText(int superloop)
{
    return QString::number(superloop).rightJustified(SuperloopDigits, u'0');
}

QString segmentText(const QString &stored)
{
    if (!isNumeric(stored) || saysNoSuperloop(stored))
        return {};
    return numberText(leadingNumber(stored)).rightJustified(SuperloopDigits, u'0');
}

int connectionOf(const ModuleZ1 &module)
{
    const bool remote = module.Type2 == eConnectedAs::Carrier || module.Type2 == eConnectedAs::Fiber;
    return remote ? module.Type2 : eConnectedAs::Copper;
}

std::optional<int> sideInGroup(const ModuleZ1 &module, const NetworkGroup &group)
{
    if (module.ModuleID == group.ModuleID0)
        return 0;
    if (module.ModuleID == group.ModuleID1)
        return 1;
    return {};
}

PageTextsZ1 describeModule(OpenSurvey &survey, const ModuleZ1 &module)
{
    PageTextsZ1 page{.engCode = module.EngCode, .superloops = superloopLine(module)};
    switch (module.Type1) {
    case eModuleKind::Network:
        describeNetworkModule(page, survey, module);
        break;
    case eModuleKind::Core:
        page.type = u"CORE"_s;
        page.moduleNo = QString::number(module.Module_No % 2);
        page.containsCpu = true;
        break;
    case eModuleKind::InterGroup:
        page.type = u"IGS"_s;
        break;
    default:
        describePeripheralModule(page, survey, module);
    }
    return page;
}

bool isCallServer(const ModuleQN &module)
{
    return module.Type == eModuleKindQN::CallServer || module.Type == eModuleKindQN::SmallCore;
}

bool isXpec(const ModuleQN &module, const QString &MGXpecEngCode)
{
    // Some gateways have no code at all.
    return module.Type == eModuleKindQN::Gateway && !MGXpecEngCode.isEmpty() && module.EngCode == MGXpecEngCode;
}

QString typeText(const ModuleQN &module, const QString &MGXpecEngCode)
{
    static const QMap<int, QString> types{{eModuleKindQN::CallServer, u"Call Server"_s},
        {eModuleKindQN::SmallCore, u"Call Server"_s}, {eModuleKindQN::Gateway, u"Media Gateway"_s},
        {eModuleKindQN::Expander, u"MG Expander"_s}, {eModuleKindQN::Cabinet, u"MG Cabinet"_s}};
    return isXpec(module, MGXpecEngCode) ? u"MG XPEC"_s : types.value(module.Type);
}
