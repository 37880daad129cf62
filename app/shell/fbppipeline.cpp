/*
 * Drives the load of a log file through tables of steps, where a step pairs a condition on the
 * site with a call, a status text and a choice whether it moves the bar. LoadFbpRelease resets the
 * data, runs the preparation, asks about the warnings, then runs the common steps, the table for
 * the system and the last steps, and asks again. The steps share one Load and hand results on
 * through the loaded site, so their order in the tables is part of the logic.
 */
#include "app/shell/fbppipeline.h"

#include "app/common/errors.h"
#include "app/common/state/codes.h"
#include "app/common/state/resetloaderdata.h"
#include "app/logprep/commentlogfile.h"
#include "app/logprep/validatelogchecksums.h"
#include "app/logprep/validatelogfile.h"
#include "app/logread/cards/cabinetapplications.h"
#include "app/logread/cards/cabinetcards.h"
#include "app/logread/cards/cabinettable.h"
#include "app/logread/cards/coreequipment.h"
#include "app/logread/cards/gatewaylinks.h"
#include "app/logread/cards/iodevices.h"
#include "app/logread/cards/ipcabinets.h"
#include "app/logread/cards/ipecards.h"
#include "app/logread/cards/msdlcards.h"
#include "app/logread/cards/portfigures.h"
#include "app/logread/cards/sdiports.h"
#include "app/logread/cards/shelfcards.h"
#include "app/logread/cards/trunkgatewaycards.h"
#include "app/logread/cards/unusedslots.h"
#include "app/logread/cards/unusedunits.h"
#include "app/logread/loops/commonequipment.h"
#include "app/logread/loops/loopcards.h"
#include "app/logread/loops/loopmap.h"
#include "app/logread/loops/remoteshelves.h"
#include "app/logread/loops/serialports.h"
#include "app/logread/loops/superloops.h"
#include "app/logread/qn6000/cardinventory.h"
#include "app/logread/qn6000/cardplacement.h"
#include "app/logread/qn6000/gatewaycards.h"
#include "app/logread/qn6000/gatewayslots.h"
#include "app/logread/qn6000/gatewaytable.h"
#include "app/logread/qn6000/gatewaytypes.h"
#include "app/logread/qn6000/ipcomponents.h"
#include "app/logread/qn6000/mispcards.h"
#include "app/logread/qn6000/portcounts.h"
#include "app/logread/qn6000/survivability.h"
#include "app/logread/system/classsets.h"
#include "app/logread/system/identity.h"
#include "app/logread/system/licencechecks.h"
#include "app/logread/system/licencelist.h"
#include "app/logread/system/packages.h"
#include "app/logread/system/processor.h"
#include "app/logread/system/release.h"
#include "app/logread/system/systemdefinition.h"
#include "app/logread/system/systemtype.h"
#include "app/logread/system/telephones.h"
#include "app/refdata/cardlists.h"
#include "app/refdata/features.h"
#include "app/refdata/predicates.h"
#include "app/shell/loadsteps.h"
#include "platform/text/text.h"

#include <span>

using namespace Qt::StringLiterals;

namespace {

// With no step left out, a large QN load moves the bar 72 times: 3 in the preparation, 32 common,
// 29 of its own and 8 last. Large Z1 comes to 70 and a small system to 66. Whoever adds moving
// steps must keep the largest sum within this length.
constexpr int BarLength = 75; // no system has more steps that move the bar

/// A load on its way through the steps.
struct Load {
    Load(Program &all, const SiteIdentity &asCleaned, LoadWindows &shown)
        : program(all)
        , system(asCleaned)
        , windows(shown)
    {
    }

    // Must stay the first member: the initialisers below read it, and members are initialised in
    // the order of their declaration.
    Program &program;
    const SiteIdentity &system; // before the loaded site knows it
    LoadWindows &windows;

    // A copy, unlike the references around it, so the steps keep reading the same file even if the
    // request changes meanwhile.
    const QString logFile = program.load.glbLoad.sLOGFilename;
    const DataPaths &paths = program.paths;
    const PartCodes &codes = program.codes;
    LoadState &state = program.load;
    LoadedSite &site = program.site;
    // Another name for the list in the site, so a warning added through either one is seen by
    // isAccepted.
    QStringList &warnings = program.site.glbErrors;
    // ReadUnconfiguredUnits gets it first, then ReadNonIpeCards and, on a small system,
    // ResolveSmallCpuType. It is not part of the site and ends with the load.
    QList<tUnconfiguredUnit> units; // not configured as telephones
    // Runs on through the tables, since one Load serves them all. A step that is left out does not
    // count, so the bar may end short of its length.
    int stepsDone = 0;
};

// Stays is for a step that is not counted in BarLength. The step runs like the others, and the bar
// is still set again after it.
enum class Bar { Moves, Stays };

// Holds plain function pointers, so a lambda in the tables cannot capture anything. What a step
// needs has to reach it through Load.
struct Step {
    // Asked right before the step and not when the table is chosen, so an earlier step of the same
    // table can still change the answer.
    bool (*needed)(const LoadedSite &site);
    void (*run)(Load &load);
    // Must not be null, because run looks at its first character. The text is taken as Latin-1.
    const char *status = ""; // empty: as before
    Bar bar = Bar::Moves;
};

// When a step is needed

bool always(const LoadedSite &)
{
    // Stands in the tables where a step has no condition, so that run can call needed without
    // testing for null.
    return true;
}

// Serves both as a part of step conditions and in stepsOfSystem, where it picks the table. A
// change here moves both.
bool isLargeZ1(const LoadedSite &site)
{
    return site.isLarge(Z1);
}

// The flags of the site tell what is missing, so the conditions here turn them round: a step runs
// while its flag is false.
bool withCequ(const LoadedSite &site)
{
    return !site.glbCequMissing;
}

bool withSup(const LoadedSite &site)
{
    return !site.glbSupMissing;
}

// Reads a flag of its own and does not combine it from glbSupMissing, so whoever sets one of the
// two has to keep the other in line.
bool withSupAndXpe(const LoadedSite &site)
{
    return !site.glbSupOrXpeMissing;
}

bool withElnk(const LoadedSite &site)
{
    return !site.glbElnkMissing;
}

bool withGeoRed(const LoadedSite &site)
{
    return !site.glbGeoRedMissing;
}

bool withMispPorts(const LoadedSite &site)
{
    return !site.glbMispPortsMissing;
}

// Keeps AssignMispCardsToGateways away from large QN systems, which is why their last steps move
// the bar 8 times and not 9.
bool withMispPortsExceptLargeQN(const LoadedSite &site)
{
    return withMispPorts(site) && !site.isLarge(QN);
}

// A large Z1 system passes even when its MISP ports are missing, so its loop card codes, MSDL
// cards and DCH table are still dealt with.
bool withMispPortsOrLargeZ1(const LoadedSite &site)
{
    return withMispPorts(site) || isLargeZ1(site);
}

// Steps of more than one call

void warnOfDsnSystem(Load &load)
{
    // The release is compared as text, so it has to be written exactly as 27.00; a value of 27.0
    // would not match.
    if (load.state.glbTargetRelease != u"27.00" || !load.state.glbDsnSystem)
        return;
    // The answer is not used: the box informs, and the load goes on whatever button closes it.
    dialogs().ask({
        .text = u"WARNING: Zarvello has detected a DSN system.\r\r"
                "Please note that DSN systems can only be upgraded to QN 6000 Release 3.0\r"
                "until the DSN software is updated with QN 6000 Release 4.5 in mid 2005.\r"
                "The ZVI file that will be generated from Zarvello for QN 6000 Release 4.0\r"
                "will be accepted and modified by Velto.\r"
                "Please refer to %1\r\r"
                "for additional information in regards to using KQ and placing your upgrade order."_s.arg(
                    load.codes.DsnBulletinName),
        .icon = Icon::Information,
    });
    // The short form goes into the list as well, so the summary after the last steps comes up even
    // if nothing else was found.
    load.warnings.append(u"WARNING: DSN systems can only be upgraded to QN 6000 Release 3.0"_s);
}

/// The file's own package print knows nothing of the model, which the cleaned file has told.
void readSystem(Load &load)
{
    // The definition is read first and the model set after it, so whatever the call leaves in
    // glbSysModel gives way to the cleaned file. InitCabinetTable later takes the model from the
    // site. The DSN warning comes last because it looks at the state that was handed to the call.
    ReadSystemDefinition(load.logFile, LogState::Marked, load.paths, load.site, load.state);
    load.site.glbSysModel = load.system.glbSysModel;
    warnOfDsnSystem(load);
}

void readTargetPackages(Load &load)
{
    // The key is made from the site as it stands now, with the model already put in by readSystem,
    // and from the target release rather than the system's own.
    const auto key = FeatureSetKey::of(load.site, load.state.glbTargetRelease);
    LoadFeatureSets(key, load.paths, load.state, load.program.settings, load.site, load.site);
}

void warnOfMissingHardware(Load &load)
{
    const LoadedSite &site = load.site;
    // Either reason is enough: the log has no equipment sections, or the type and generic are a
    // combination that counts as having none. Nothing is added to the warnings, so this alone does
    // not bring up the summary.
    if (!HasEquipmentSections(site) || IsType21OnGeneric10_15_20(site.glbSysType, site.glbSysGeneric, load.codes))
        dialogs().ask({
            .text = u"Hardware configuration is not available.\rSite-Survey section will be empty"_s,
            .icon = Icon::Exclamation,
        });
}

void warnOfRx4(Load &load)
{
    // Looks for the mark anywhere in the type, in this case of letters. Like the hardware message
    // it is just shown and leaves no entry in the warnings.
    if (load.site.glbSysType.contains("RX-4"_L1))
        dialogs().ask({
            .text = u"RX-4 hardware expansions/upgrades are not supported with Zarvello/KQ.\r\r"
                    "Please refer to %1\r"
                    "and Moving the Software ISM's to Another System.\r"
                    "Zarvello may be used for software conversions of the donor system."_s.arg(
                        load.codes.DecommissionBulletinName),
            .icon = Icon::Information,
        });
}

// The list of licences is indexed by Licence::Position, so its order has to match that
// enumeration. The steps call this while they run, when the common steps have already dealt with
// the licences.
int usedLicences(const Load &load, Licence::Position licence)
{
    // The used quantity is kept as text, so it is turned into a number and then brought to the 16
    // bits that the callers pass on.
    return toInt16(leadingNumber(checkedItem(load.site.glbISMs, licence)->sUsed));
}

// The release comes from the cleaned file and not from the site. Release 30 already takes the LD
// 37 reader, 29 still the other one. The first reader gets just the card list and the warnings,
// the second the whole site.
void readSerialPorts(Load &load)
{
    if (leadingNumber(load.system.glbReleaseMajor) >= 30)
        ReadLd37SdiPorts(load.logFile, load.site.glbSdiCards, load.warnings);
    else
        ReadSdiPorts(load.logFile, load.site);
}

// The steps in their order. Each finds in the site what those before it have read.

const Step preparation[] = {
    {always, [](Load &l) { warnOfOtherExtractions(l.program); }, "", Bar::Stays},
    {always, [](Load &l) { CommentLogFile(l.logFile, l.system, l.site, l.warnings, l.windows); }, "Commenting LOG file",
        Bar::Stays},
    {always, [](Load &l) { ValidateLogFile(l.logFile, l.system, l.site, l.warnings); }, "Validating LOG file"},
    {always, [](Load &l) { CheckCntMatrix(l.logFile); }, "Repairing LOG file"},
    {always, [](Load &l) { ValidateLogChecksums(l.logFile, l.warnings); }},
};

// Run for every system, before its own table is chosen. Several steps lean on their forerunners:
// the target packages on readSystem, ReadNonIpeCards on the unconfigured units,
// ResolvePhantomLoops on the loops of ReadCommonEquipment, and CountIoDevices on ReadIoDevices. A
// status stays until another one replaces it, so "Loading data" is given again once the features
// are done.
const Step commonSteps[] = {
    {always, [](Load &l) { ReadSystemDate(l.logFile, l.site, l.warnings); }, "Loading data"},
    {always, [](Load &l) { ReadGenericNumber(l.logFile, l.site); }},
    {always, [](Load &l) { ReadSoftwareRelease(l.logFile, l.site); }},
    {always, readSystem},
    {always, [](Load &l) { ReadFeatureList(l.logFile, l.paths, l.state, l.site, l.windows); }, "Loading Features"},
    {always, [](Load &l) { ReadLicenseLimits(l.logFile, l.codes, l.state, l.site); }, "Loading data"},
    {always, readTargetPackages},
    {always, [](Load &l) { ReadSignallingServers(l.logFile, l.site); }},
    {always, [](Load &l) { AskGatewayModuleType(l.logFile, l.site); }},
    {always, [](Load &l) { DetectGatewaySystemFromIsm(l.site); }},
    {always, [](Load &l) { CheckPackages298And299(l.logFile, l.paths, l.site); }},
    {always,
        [](Load &l) {
            // Gets no log file: it works with the edit number and action that the site holds by
            // now, so it belongs after the steps that read the features and check the packages.
            UpdateFeatureList(l.site.glbFeatureEditNumber, l.site.glbFeatureEditAction, l.site.glbSystemFeatures);
        }},
    {always, [](Load &l) { ReadSystemTypeDisplay(l.paths, l.site); }},
    {always, [](Load &l) { ReadSiteId(l.logFile, l.site, l.warnings); }},
    {always, [](Load &l) { ReadSecurityId(l.logFile, l.site); }},
    {always, [](Load &l) { ReadUnconfiguredUnits(l.logFile, l.site.glbSysSize, l.units); }},
    {always, [](Load &l) { ReadNonIpeCards(l.logFile, l.units, l.paths, l.codes, l.site); }},
    {always, [](Load &l) { ReadCntUserCount(l.logFile, l.site); }},
    {always, [](Load &l) { ReadTelephoneCounts(l.logFile, l.site); }},
    {always, [](Load &l) { CheckMultipleCustomers(l.site); }},
    {always, [](Load &l) { WarnIpSetPatches(l.codes, l.state, l.site); }},
    {always, [](Load &l) { AskMessagingPorts(l.logFile, l.state, l.site); }},
    {always, [](Load &l) { ReadAttendantConsoles(l.logFile, l.site); }},
    {always, [](Load &l) { ReadConsolePowerData(l.logFile, l.site); }},
    {withCequ, [](Load &l) { ReadCommonEquipment(l.logFile, l.site.glbLoops); }},
    {withCequ, [](Load &l) { ResolvePhantomLoops(l.paths, l.site); }},
    {always, [](Load &l) { ReadIoDevices(l.logFile, l.site); }},
    {always, [](Load &l) { CountIoDevices(toInt16(leadingNumber(l.site.glbReleaseMajor)), l.site); }},
    {always, [](Load &l) { ReadAuxId(l.logFile, l.site, l.warnings); }},
    {always, [](Load &l) { PadCodeForRelease(l.site); }},
    {always,
        [](Load &l) {
            // The levels are those of the target release, not of the release that the log was
            // taken from.
            LoadFeatureLevels(l.paths, l.state.glbTargetRelease, l.site.glbLevelChildren, l.site.glbLevelNames);
        }},
    {withMispPortsOrLargeZ1, [](Load &l) { ReadLoopCardCodes(l.logFile, l.paths, l.codes, l.site); }},
};

// The loop map has to be built before its spare loops are counted, its slots marked and its
// capacity summarised, and the four share one condition so that none runs without the map. In the
// same way the superloops come before their controllers, the controllers before the shelf cards,
// and the Allocate steps after the cards.
const Step largeZ1Steps[] = {
    {always, [](Load &l) { ReadDongleDetails(l.logFile, l.codes, l.site); }},
    {always, [](Load &l) { ReadNetworkGroups(l.logFile, l.site); }},
    {always, [](Load &l) { ReadMaxLoops(l.paths, l.site, l.site.glbMaxLoops); }},
    {always, warnOfMissingHardware, "", Bar::Stays},
    {withCequ, [](Load &l) { BuildLoopMap(l.site); }},
    {withCequ, [](Load &l) { CountSpareLoops(l.site.glbLoopMap); }},
    {withCequ, [](Load &l) { MarkSpareSlots(l.site.glbLoopMap); }},
    {withCequ, [](Load &l) { SummariseSpareCapacity(l.codes, l.site); }},
    {always, [](Load &l) { ReadUnusedVoiceUnits(l.logFile, l.site); }},
    {always, [](Load &l) { ReadTelephoneList(l.logFile, l.site); }},
    {withSup, [](Load &l) { ReadSuperloops(l.logFile, l.site.glbSuperloops); }},
    {always, [](Load &l) { JoinSuperloopControllers(l.site); }},
    {always, [](Load &l) { ReadSuperloopXpecCodes(l.logFile, l.codes, l.site); }},
    {withSupAndXpe, [](Load &l) { ReadXpecControllers(l.logFile, l.site); }},
    {always, [](Load &l) { JoinShelfData(l.site); }},
    {withSupAndXpe, [](Load &l) { ReadShelfCards(l.logFile, l.paths, l.codes, l.site); }},
    {always, [](Load &l) { warnOfUnlistedCards(l.paths, l.codes, l.site); }, "", Bar::Stays},
    {withSupAndXpe, [](Load &l) { AllocateUnusedPorts(l.site); }},
    {withSupAndXpe, [](Load &l) { AllocateUnconfiguredUnits(l.site); }},
    {withSupAndXpe, [](Load &l) { AllocateConsoles(l.site); }},
    {withSupAndXpe, [](Load &l) { AllocateConsolePower(l.site); }},
    {withSupAndXpe, [](Load &l) { AskRemoteShelvesAndApplications(l.site); }},
    {always, [](Load &l) { ReadLargeSystemMemory(l.logFile, l.paths, l.site); }},
    {always, [](Load &l) { ReadTrunkGatewayCards(l.paths, l.codes, l.site); }},
    {always, [](Load &l) { CheckWirelessSets(l.paths, l.state, l.site); }},
    {always, [](Load &l) { ReadCoreEquipment(l.logFile, l.paths, l.codes, l.site); }},
    {always, [](Load &l) { ReadFibreRingCards(l.logFile, l.site); }},
    {withGeoRed, [](Load &l) { ReadGeoRedundancy(l.logFile, l.site); }},
};

// ReadSuperloopShelves comes first because the later steps work on glbGatewayShelves. Types, links
// and cards follow, then the port counts per gateway. AssignLoopCardsToGateways runs here with
// Waits and a second time in the last steps with GivesItsType, so a loop without a code is not
// settled in this table. CloseEmptyCabinets has to stay behind the steps that put cards into the
// shelves, or it would judge shelves that are still being filled.
const Step largeQNSteps[] = {
    {always, [](Load &l) { ReadSuperloopShelves(l.logFile, l.site.glbGatewayShelves); }},
    {always, [](Load &l) { ReadGatewayTypes(l.logFile, l.site.glbGatewayShelves); }},
    {withMispPorts, [](Load &l) { ReadGatewayLinks(l.logFile, l.site.glbGatewayShelves, l.warnings); }},
    {always, warnOfMissingHardware, "", Bar::Stays},
    {always, [](Load &l) { ReadTelephoneList(l.logFile, l.site); }},
    {always, [](Load &l) { ReadLargeSystemMemory(l.logFile, l.paths, l.site); }},
    {always, [](Load &l) { ReadUnusedCardSlotsLd20(l.logFile, l.site.glbSysSize, l.site.glbUnusedCardSlots); }},
    {always, [](Load &l) { CheckUnusedCardList(l.site.glbUnusedCardSlots, l.site.glbGatewayShelves); }},
    {withGeoRed, [](Load &l) { ReadVirtualOfficeSets(l.logFile, l.site); }},
    {withGeoRed, [](Load &l) { ReadGatewayDaughterboards(l.logFile, l.codes, l.site); }},
    {always, [](Load &l) { TakeTypesFromControllers(l.codes, l.site); }, "", Bar::Stays},
    {always, [](Load &l) { ReadGatewayIpeCards(l.logFile, l.paths, l.codes, l.site); }},
    {always, [](Load &l) { warnOfUnlistedCards(l.paths, l.codes, l.site); }, "", Bar::Stays},
    {always, [](Load &l) { ReadUnusedVoiceUnitsPerGateway(l.logFile, l.site.glbGatewayShelves); }},
    {always, [](Load &l) { SetDefaultGatewayController(l.site.glbSysGeneric, l.codes, l.site.glbGatewayShelves); }},
    {always, [](Load &l) { ReadTrunkGatewayCards(l.paths, l.codes, l.site); }},
    {always, [](Load &l) { CheckWirelessSets(l.paths, l.state, l.site); }},
    {always, [](Load &l) { ReadCoreEquipment(l.logFile, l.paths, l.codes, l.site); }},
    {withElnk, [](Load &l) { ReadCallServerIpAddress(l.logFile, l.site.glbElnkLines, l.warnings); }},
    {always, [](Load &l) { ReadInventoryCards(l.logFile, l.site.glbInventoryLines); }, "", Bar::Stays},
    {always, [](Load &l) { AssignGatewayProcessorCards(l.site); }, "", Bar::Stays},
    {withMispPorts, [](Load &l) { CountRanConPerGateway(l.logFile, l.site.glbGatewayShelves); }},
    {withMispPorts,
        [](Load &l) {
            // The used licences are looked up when the step runs, not when the table is set up, so
            // the list is already filled.
            CountMusConPerGateway(l.logFile, usedLicences(l, Licence::MusCon), l.site.glbGatewayShelves, l.warnings);
        }},
    {withMispPorts, [](Load &l) { CountDspPerGateway(l.logFile, l.codes, l.site); }},
    {withMispPorts, [](Load &l) { CountConferencePortsPerGateway(l.logFile, l.site.glbGatewayShelves); }},
    {withMispPorts, [](Load &l) { CountTdmPortsPerGateway(l.logFile, l.site.glbGatewayShelves); }},
    {withGeoRed,
        [](Load &l) {
            // Takes the licence for DECT users; the step below does the same for visitors with a
            // licence of its own. The two must not be swapped, for both numbers have the same type
            // and the compiler would not notice.
            CountDectUnitsPerGateway(l.logFile, usedLicences(l, Licence::DectUsers), l.site.glbGatewayShelves);
        }},
    {withGeoRed,
        [](Load &l) {
            // Has the same condition as the step for DECT users, so either both are counted or
            // neither is.
            CountDectVisitorsPerGateway(l.logFile, usedLicences(l, Licence::DectVisitorUser), l.site.glbGatewayShelves);
        }},
    {always, [](Load &l) { WarnOfUncountedPorts(l.site); }, "", Bar::Stays},
    {withGeoRed, [](Load &l) { ReadGeoRedundancy(l.logFile, l.site); }},
    {withGeoRed, [](Load &l) { ReadTmdiCards(l.logFile, l.site); }},
    {withGeoRed, [](Load &l) { JoinLoopsToGatewayShelves(l.site); }},
    {withGeoRed, [](Load &l) { CheckCoResidentServerLocation(l.site); }},
    {withGeoRed, [](Load &l) { AssignLoopCardsToGateways(l.site, LoopWithoutCode::Waits); }},
    {always, [](Load &l) { CloseEmptyCabinets(l.site.glbGatewayShelves); }, "", Bar::Stays},
    {withCequ, [](Load &l) { MarkMissingExpansionSlots(l.site); }},
    {always, [](Load &l) { CheckGatewayUtilitySlots(l.codes, l.site.glbGatewayShelves); }, "", Bar::Stays},
    {always, [](Load &l) { WarnOfUnknownTypes(l.site.glbGatewayShelves, l.warnings); }, "", Bar::Stays},
};

// Builds up one table of cabinet slots: InitCabinetTable sets it up, the following steps enter
// unused slots, loops, SDI and DCH, and the card steps then work on the result.
// ResolveSmallCpuType also needs the units that the common steps have gathered.
const Step smallSystemSteps[] = {
    {always, [](Load &l) { ReadMaxLoops(l.paths, l.site, l.site.glbMaxLoops); }},
    {always, warnOfMissingHardware, "", Bar::Stays},
    {always, [](Load &l) { ReadUnusedVoiceUnits(l.logFile, l.site); }},
    {always, [](Load &l) { ReadTelephoneList(l.logFile, l.site); }},
    {always, [](Load &l) { ReadSmallSystemMemory(l.logFile, l.paths, l.codes, l.site); }},
    {always, [](Load &l) { ResolveDaughterBoard(l.site); }},
    {always,
        [](Load &l) {
            // Has to precede the steps that enter something in glbCabinetSlots. It depends on the
            // model, which readSystem has set from the cleaned file.
            InitCabinetTable(l.site.glbSysModel, l.site.glbGatewaySystem, l.site.glbGatewayModules, l.site.glbCabinets,
                l.site.glbCabinetSlots);
        }},
    {always, [](Load &l) { ReadIpCabinets(l.logFile, l.site); }},
    {always, [](Load &l) { ReadCabinetCount(l.logFile, l.site); }},
    {always, [](Load &l) { ReadUnusedCardSlots(l.logFile, l.site.glbCabinetSlots); }},
    {withCequ, [](Load &l) { ReadCabinetLoops(l.site.glbLoops, l.site.glbCabinetSlots, l.warnings); }},
    {always, [](Load &l) { MarkSdiDchSlots(l.site.glbIoDevices, l.site.glbCabinetSlots); }},
    {always, [](Load &l) { ResolveSmallCpuType(l.logFile, l.codes, l.units, l.site); }},
    {always, [](Load &l) { ReadCabinetIpeCards(l.logFile, l.paths, l.codes, l.site); }},
    {always, [](Load &l) { warnOfUnlistedCards(l.paths, l.codes, l.site); }, "", Bar::Stays},
    {always, [](Load &l) { AllocateUnusedPorts(l.site); }},
    {always, [](Load &l) { AllocateUnconfiguredUnits(l.site); }},
    {always, [](Load &l) { AllocateConsoles(l.site); }},
    {always, [](Load &l) { AllocateConsolePower(l.site); }},
    {always,
        [](Load &l) {
            // Follows the card and Allocate steps, because it looks at the cabinet slots and the
            // unused units together.
            DetectMailProcessor(l.site.glbCabinetSlots, l.site.glbUnusedUnits2000Exp, l.site.glbQuestionLog);
        }},
    {withCequ, [](Load &l) { AskCabinetIpeApplications(l.site); }},
    {always, [](Load &l) { ReadTrunkGatewayCards(l.paths, l.codes, l.site); }},
    {always, [](Load &l) { CheckWirelessSets(l.paths, l.state, l.site); }},
    {withMispPorts, [](Load &l) { ReadSurvivableModules(l.logFile, l.site); }},
};

// Run after the table of the system, even if that was empty. Cards are read before they are
// assigned to gateways, and the DCH table is built after both. The second pass of
// AssignLoopCardsToGateways depends on GeoRed alone, so it is not confined to large QN systems,
// whereas the first pass is.
const Step lastSteps[] = {
    {withMispPorts, [](Load &l) { CountMispPortsPerGateway(l.logFile, l.site.glbLoops, l.site.glbMispCards); }},
    {withMispPortsExceptLargeQN, [](Load &l) { AssignMispCardsToGateways(l.site); }},
    {withMispPorts, [](Load &l) { CountDtrPerGateway(l.logFile, l.site); }},
    {withMispPorts, readSerialPorts},
    {withMispPortsOrLargeZ1, [](Load &l) { ReadMsdlCards(l.logFile, l.codes, l.site); }},
    {withMispPortsOrLargeZ1, [](Load &l) { AssignMsdlCardsToGateways(l.site); }},
    {withGeoRed, [](Load &l) { AssignLoopCardsToGateways(l.site, LoopWithoutCode::GivesItsType); }, "", Bar::Stays},
    {withMispPortsOrLargeZ1, [](Load &l) { BuildDchTable(l.site, l.codes, l.site); }},
    {always, [](Load &l) { ReadLicenseDefaults(l.paths, l.state, l.site); }},
    {always, [](Load &l) { CheckClassSetsRequired(l.logFile, l.state, l.site); }},
    {always, warnOfRx4, "", Bar::Stays},
};

// The spans point into the constant tables above, which live as long as the program, so they may
// be handed out freely.
std::span<const Step> stepsOfSystem(const LoadedSite &site)
{
    if (site.glbSysSize == Small)
        return smallSystemSteps;
    if (isLargeZ1(site))
        return largeZ1Steps;
    // A system that fits none of the tables gets an empty span: run then does nothing, and the
    // load goes on with the last steps.
    return site.isLarge(QN) ? std::span(largeQNSteps) : std::span<const Step>();
}

// The callers pass lambdas that hold their locals by reference, so the work has to be finished
// when this returns. The 300 is the failure number that the header promises.
void runOne(Load &load, const std::function<void()> &work)
{
    runStep(load.program, load.windows, 300, work);
}

void run(std::span<const Step> steps, Load &load)
{
    for (const Step &step : steps) {
        // A step that is left out changes neither the status nor the bar.
        if (!step.needed(load.site))
            continue;
        // Tests for an empty text by its first character.
        if (*step.status)
            load.windows.status(QLatin1StringView(step.status));
        runOne(load, [&] { step.run(load); });
        // Counted after the step, so a failure leaves the bar where it was. After the preparation
        // it stands at 3 of 75, and after the common steps at 35 if none was left out.
        if (step.bar == Bar::Moves)
            ++load.stepsDone;
        load.windows.bar(load.stepsDone, BarLength); // some steps use it for themselves
    }
}

/// Shows the warnings gathered so far. False: the load ends here.
bool isAccepted(Load &load)
{
    // Without warnings nothing is shown and the load goes on.
    if (load.warnings.isEmpty())
        return true;
    load.windows.status(u"Collecting Errors"_s);
    Answer answer{};
    // The summary goes through runOne like a step, so a failure in it is treated the same way, but
    // it does not move the bar.
    runOne(load, [&] { answer = ReportLogValidationErrors(load.site, load.state, load.program.state); });
    // Any answer other than Yes ends the load.
    return answer == Answer::Yes;
}

}

bool LoadFbpRelease(Program &program, const SiteIdentity &system, LoadWindows &windows)
{
    // Has to come before the first step: the steps add to the site, and remains of an earlier load
    // would mix with the new data.
    resetLoaderData(program.site, program.state, program.line, program.preFbp);

    Load load(program, system, windows);
    run(preparation, load);
    // Asked before the reading starts, so the user can give up on a faulty log without sitting
    // through the other steps.
    if (!isAccepted(load))
        return false;
    run(commonSteps, load);
    run(stepsOfSystem(program.site), load); // the common steps may have changed the model
    run(lastSteps, load);
    // On False the site keeps what the steps have put into it; nothing here takes it back.
    return isAccepted(load);
}
