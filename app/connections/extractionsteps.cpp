#include "app/connections/extractionsteps.h"

#include "app/common/errors.h"
#include "app/common/logcopy.h"
#include "app/common/logfile.h"
#include "app/common/referencedata.h"
#include "app/common/state/codes.h"
#include "app/common/state/generics.h"
#include "app/logprep/cleanlogfile.h"
#include "app/logread/cards/cabinettable.h"
#include "app/logread/cards/devicelists.h"
#include "app/logread/cards/iodevices.h"
#include "app/logread/cards/ipcabinets.h"
#include "app/logread/cards/slotmarks.h"
#include "app/logread/cards/unusedslots.h"
#include "app/logread/cards/unusedunits.h"
#include "app/logread/loops/commonequipment.h"
#include "app/logread/loops/extractionlists.h"
#include "app/logread/loops/serialports.h"
#include "app/logread/qn6000/extractionitems.h"
#include "app/logread/qn6000/gatewayslots.h"
#include "app/logread/qn6000/gatewaytable.h"
#include "app/logread/qn6000/gatewaytypes.h"
#include "app/logread/qn6000/ipcomponents.h"
#include "app/logread/system/packages.h"
#include "app/logread/system/release.h"
#include "app/refdata/cardlists.h"
#include "platform/text/text.h"

#include <algorithm>
#include <span>

using namespace Qt::StringLiterals;

namespace {

using Pbx = SwitchUnderExtraction;
using Step = void (*)(Pbx &pbx, ExtractionData &x);

bool run(std::span<const Step> steps, Pbx &pbx)
{
    return std::ranges::all_of(
        steps, [&](Step step) { return runExtractionStep([&] { step(pbx, pbx.extract); }, pbx.glbErrors); });
}

[[noreturn]] void refuse(const QString &text, Icon icon)
{
    throw Refusal{{.text = text, .icon = icon}};
}

bool isRelease30OrLater(const ExtractionData &x)
{
    return leadingNumber(x.mRelease) >= 30;
}

QString genericAndModel(const ExtractionData &x)
{
    return u"Generic = %1 and Model = %2"_s.arg(x.mGeneric, QString::number(x.mModel));
}

/// As a LOG file is cleaned before a load: the readers are the same, and want whole prints.
void clean(Pbx &pbx, ExtractionData &)
{
    LoadProgress unseen;
    CleanLogFile(pbx.capture, unseen);
}

void readSoftware(Pbx &pbx, ExtractionData &x)
{
    SiteIdentity software;
    GetGenericFromFile(pbx.capture, software);
    x.mGeneric = software.glbSysGeneric;
    x.mSoftwareX = software.glbGenericSuffix;
    GetReleaseFromFile(pbx.capture, LogKind::PackageList, software);
    x.mRelease = software.glbRelease;
}

/// The number in the first row of a question about the system.
int lookUp(const DataPaths &paths, const QString &sql, const QVariantList &values, const QString &system)
{
    const QList<Row> rows = referenceDatabase(paths.glbMainDbPath).query(sql, values);
    if (rows.isEmpty())
        refuse(u"Zarvello was unable to identify an extraction script for "_s + system, Icon::Critical);
    return rows.first().value(0).toInt();
}

void findSize(Pbx &pbx, ExtractionData &x)
{
    pbx.size = lookUp(pbx.paths, u"SELECT SYSTEM_SIZE FROM SYSTEM_DEF WHERE VERSION = ? ORDER BY rowid"_s,
        {toNumber(x.mGeneric)}, u"Generic = "_s + x.mGeneric);
}

void refuseUnsupportedSoftware(Pbx &pbx, ExtractionData &x)
{
    const QString program = u"Zarvello "_s + pbx.programVersion;
    const QString abort = u"\r\rZarvello will abort this extraction"_s;
    if (x.mRelease.size() >= 2 && leadingNumber(x.mRelease.left(2)) <= 14)
        refuse(program + u" doesn't support pre-Release 15 systems.\rZarvello has detected Release "_s + x.mRelease
                + u" on this system."_s + abort,
            Icon::Exclamation);
    if (x.mSoftwareX.size() < 2)
        return;
    const double stream = leadingNumber(x.mSoftwareX);
    if (stream != 11 && stream != 8 && stream != 21)
        refuse(u"Zarvello has detected Software X"_s + x.mSoftwareX + u" on this system.\r"_s + program
                + u" doesn't support this software."_s + abort,
            Icon::Exclamation);
    if (isFirstServer(x.mSoftwareX) && leadingNumber(x.mRelease) < 26)
        throw Refusal{{.text = program
                + u" doesn't support QNE6000 Release 1 or 2 upgrades to QN 6000 Rls 3.0 or later.\r\r"
                  "Zarvello will now stop the extraction process"_s,
            .icon = Icon::Exclamation,
            .buttons = Buttons::OkCancel,
            .preset = Answer::Cancel}};
}

void refuseSecondaryCallServer(Pbx &pbx, ExtractionData &)
{
    if (pbx.size == Large && IsPackageUnrestricted(pbx.capture, Package::GRSEC))
        refuse(u"Please disconnect and log on to the Primary Call Server to collect the data on this system\r"
               "You are currently connected to the Secondary Call Server"_s,
            Icon::Exclamation);
}

/// The list ends with an empty item: a load takes the bare "IDC " for the end of these prints.
void listUnconfiguredUnits(Pbx &pbx, ExtractionData &x)
{
    x.glbXUnconfiguredUnits.clear();
    ReadUnconfiguredUnits(pbx.capture, pbx.size, x.glbXUnconfiguredUnits);
    x.glbXUnconfiguredUnits.emplaceBack();
}

/// Loops for sets that no card holds: phantom and virtual ones.
bool isSetLoop(const tLoop &loop)
{
    static const QStringList types = {u"TERM"_s, u"TERD"_s, u"TERQ"_s, u"SUPL"_s};
    static const QStringList marks = {u"C"_s, u"N"_s, u"P"_s, u"V"_s};
    return types.contains(loop.sLoopType) && marks.contains(loop.sPart2);
}

void findKind(Pbx &pbx, ExtractionData &x)
{
    x.mModel = pbx.hasServers && pbx.hasGateways ? QN : Z1;
    x.glbXSystemKind =
        lookUp(pbx.paths, u"SELECT SUB_TYPE FROM SYSTEM_DEF WHERE VERSION = ? AND MODEL = ? ORDER BY rowid"_s,
            {toNumber(x.mGeneric), x.mModel}, genericAndModel(x));
}

constexpr Step identitySteps[] = {
    clean,
    readSoftware,
    [](Pbx &pbx, ExtractionData &x) { ReadCntSetsForScript(pbx.capture, x.glbXCntSets); },
    findSize,
    refuseUnsupportedSoftware,
};

constexpr Step packageSteps[] = {
    clean,
    [](Pbx &pbx, ExtractionData &x) { x.glbXMsmnUnrestricted = IsPackageUnrestricted(pbx.capture, Package::MSMN); },
    refuseSecondaryCallServer,
};

constexpr Step commonEquipmentSteps[] = {
    listUnconfiguredUnits,
    [](Pbx &pbx, ExtractionData &x) { ReadCommonEquipmentLd22(pbx.capture, x.glbXLoops); },
    [](Pbx &pbx, ExtractionData &x) { ReadUnusedCardSlotsLd20(pbx.capture, pbx.size, x.glbXUnusedCardSlots); },
    [](Pbx &pbx, ExtractionData &x) {
        pbx.hasGateways = DetectGatewayPresence(pbx.capture, pbx.size, x.glbXUnusedCardSlots);
    },
    [](Pbx &pbx, ExtractionData &x) {
        pbx.hasServers = ReadSignallingServersLd117(pbx.capture, pbx.hasGateways, x.glbXIpComponents);
    },
};

constexpr Step deviceSteps[] = {
    [](Pbx &, ExtractionData &x) { x.mSetLoopsFound = std::ranges::any_of(x.glbXLoops, isSetLoop); },
    findKind,
    [](Pbx &, ExtractionData &x) { x.glbXMispCards = CollectMispCards(x.glbXLoops); },
    [](Pbx &pbx, ExtractionData &x) { ReadIoDevicesForScript(pbx.capture, x.glbXIoDevices, pbx.glbErrors); },
    [](Pbx &, ExtractionData &x) { x.glbXDchNumbers = CollectDchNumbers(x.glbXIoDevices); },
    [](Pbx &, ExtractionData &x) { x.glbXMsdlDevices = ListMsdlDevices(x.glbXSystemKind, x.glbXIoDevices); },
    [](Pbx &, ExtractionData &x) { x.glbXTmdiDevices = ListTmdiDevices(x.glbXSystemKind, x.glbXIoDevices); },
    [](Pbx &pbx, ExtractionData &x) { x.glbXSuperloopCards = CollectCardSlots(x.glbXLoops, x.mModel, pbx.size); },
};

constexpr Step cabinetSteps[] = {
    [](Pbx &, ExtractionData &x) { InitCabinetTable(x.mModel, 0, false, x.glbXCabinets, x.glbXCabinetSlots); },
    [](Pbx &pbx, ExtractionData &x) { ReadIpCabinetsLd22(pbx.capture, x.glbXCabinetSlots); },
    [](Pbx &pbx, ExtractionData &x) { CountCabinetsLd32(pbx.capture, x.glbXCabinetSlots, x.glbXCabinetCount); },
    [](Pbx &, ExtractionData &x) { MarkFreeSlots(x.glbXUnusedCardSlots, x.glbXCabinetSlots); },
    [](Pbx &pbx, ExtractionData &x) { ReadCabinetLoops(x.glbXLoops, x.glbXCabinetSlots, pbx.glbErrors); },
    [](Pbx &, ExtractionData &x) { x.glbXIpeCabinets = ListIpeCabinets(x.glbXCabinetSlots); },
};

constexpr Step shelfSteps[] = {
    [](Pbx &pbx, ExtractionData &x) { ReadIpeShelvesForScript(pbx.capture, x.glbXIpeShelves); },
};

constexpr Step gatewaySteps[] = {
    [](Pbx &pbx, ExtractionData &x) { ReadSuperloopsLd97(pbx.capture, x.glbXGatewayShelves); },
    [](Pbx &pbx, ExtractionData &x) { ReadGatewayTypesLd22(pbx.capture, x.glbXGatewayShelves); },
    [](Pbx &, ExtractionData &x) { CheckUnusedCardList(x.glbXUnusedCardSlots, x.glbXGatewayShelves); },
    [](Pbx &, ExtractionData &x) {
        x.glbXIdcForIpe =
            BuildIdcForIpeList(x.glbXGatewayShelves, x.glbXMsdlDevices, x.glbXTmdiDevices, x.glbXMispCards);
    },
    [](Pbx &, ExtractionData &x) { x.glbXTnForMg = BuildTnForMgList(x.glbXGatewayShelves); },
    [](Pbx &pbx, ExtractionData &) { pbx.hasWirelessSets = ReadCntWirelessForScript(pbx.capture); },
    [](Pbx &pbx, ExtractionData &x) {
        x.glbXTnForDect = BuildTnForDectList(x.glbXGatewayShelves, pbx.hasWirelessSets);
    },
    [](Pbx &pbx, ExtractionData &x) {
        x.glbXTnForVDect = BuildTnForVDectList(x.glbXGatewayShelves, pbx.hasWirelessSets);
    },
    [](Pbx &, ExtractionData &x) { x.glbXTnForDspDb = BuildTnForDspDbList(x.glbXGatewayShelves); },
};

constexpr Step serviceSteps[] = {
    clean,
    [](Pbx &pbx, ExtractionData &x) { ReadAcdnListForScript(pbx.capture, x.glbXAcdnList); },
    [](Pbx &pbx, ExtractionData &x) {
        if (!isRelease30OrLater(x))
            ReadLd42SdiPorts(pbx.capture, x.glbXSdiPorts);
    },
    [](Pbx &pbx, ExtractionData &x) {
        ReadInventoryRequirement(pbx.capture, x.mRelease); // fails when the capture lacks its print
        x.glbXInventoryNeeded = IsReleaseAbove28(x.mRelease);
    },
};

struct KindOfSystem {
    SystemKind kind;
    std::span<const Step> lists;
    QStringView servicesSection;
    QStringView mainSection;
    bool hasNewSections; ///< from release 30
};

constexpr KindOfSystem kinds[] = {
    {SmallOlder, cabinetSteps, {}, u" RunFBPRlsExtractionVEL2", false},
    {LargeOlder, shelfSteps, {}, u" RunFBPRlsExtractionLarge", true},
    {SmallLater, cabinetSteps, {}, u" RunFBPRlsExtractionQNSmall", false},
    {LargeLater, gatewaySteps, u" RunSubSysExtractQNLarge", u" RunFBPRlsExtractionQNLarge", true},
};

const KindOfSystem &kindOf(const ExtractionData &x)
{
    const auto *found = std::ranges::find(kinds, x.glbXSystemKind, &KindOfSystem::kind);
    if (found == std::end(kinds))
        refuse(u"Zarvello was unable to identify action to run for "_s + genericAndModel(x), Icon::Critical);
    return *found;
}

QString sectionForRelease(QStringView KindOfSystem::*section, const ExtractionData &x)
{
    const KindOfSystem &kind = kindOf(x);
    const QString name = (kind.*section).toString();
    return !name.isEmpty() && kind.hasNewSections && isRelease30OrLater(x) ? name + u"New"_s : name;
}

/// XPEC S0  S1  S2  S3  TEXT    DISABLED
/// 01 004 004 004 004 ROOM 1  NO
QStringList enabledShelves(LogFile &log)
{
    constexpr int DisabledColumn = 27; // from the shelf number on
    std::optional<QString> line;
    do
        line = log.find(u"XPE");
    while (line && line->contains(u"XPEC", Qt::CaseInsensitive));
    if (!line || !log.find(u"XPEC"))
        throw Error(Error::ReadPastEnd);

    QStringList shelves;
    while (!log.line().contains(u"REQ") && !log.atEnd()) {
        const QString row = trimBlanks(log.readLine());
        if (isNumeric(row.left(2)) && row.mid(DisabledColumn, 3) != u"YES")
            shelves.append(row.left(2));
    }
    return shelves;
}

}

bool runExtractionStep(const std::function<void()> &step, QStringList &glbErrors)
{
    try {
        step();
        return true;
    } catch (const Refusal &refusal) {
        dialogs().ask(refusal.box);
        return false;
    } catch (const Error &failure) {
        return failure.number == Error::FileNotFound || ShowProcessError(failure, glbErrors);
    }
}

bool identifySwitch(SwitchUnderExtraction &pbx)
{
    return run(identitySteps, pbx);
}

bool listEquipment(SwitchUnderExtraction &pbx)
{
    std::span<const Step> listsOfKind;
    return run(packageSteps, pbx) && run(commonEquipmentSteps, pbx) && run(deviceSteps, pbx)
        && runExtractionStep([&] { listsOfKind = kindOf(pbx.extract).lists; }, pbx.glbErrors) && run(listsOfKind, pbx);
}

bool listCommonEquipment(SwitchUnderExtraction &pbx)
{
    return run(std::array{Step{clean}}, pbx) && run(commonEquipmentSteps, pbx);
}

bool listServices(SwitchUnderExtraction &pbx)
{
    return run(serviceSteps, pbx);
}

QString equipmentSection(int size)
{
    if (size != Small && size != Large)
        refuse(u"Sorry, Zarvello cannot extract any data"
               "from this System Type: "_s
                + QString::number(size),
            Icon::Exclamation);
    return size == Small ? u" RunSysExtractVEL2"_s : u" RunSysExtractLarge"_s;
}

QString servicesSection(const ExtractionData &extract)
{
    return sectionForRelease(&KindOfSystem::servicesSection, extract);
}

QString mainSection(const ExtractionData &extract)
{
    return sectionForRelease(&KindOfSystem::mainSection, extract);
}

void ReadIpeShelvesForScript(const QString &captureFile, QStringList &shelves)
{
    try {
        LogFile log(captureFile);
        shelves = enabledShelves(log);
    } catch (const Error &) {
        dialogs().ask({.text = u"Cannot identify list of IPE Shelves"_s, .icon = Icon::Critical});
        shelves = {QString(), u"0"_s};
    }
}
