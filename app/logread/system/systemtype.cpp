/*
 * Determines model, type name and processor of the system, step by step in LoadedSite.
 * AskGatewayModuleType and DetectGatewaySystemFromIsm set the gateway flags and may change the
 * model; ReadSystemTypeDisplay uses these as keys to look up the name, or asks the user.
 * ResolveSmallCpuType needs the model and the flags, too, and appends the housing to the name. It
 * therefore has to run after ReadSystemTypeDisplay, which clears the name.
 */
#include "app/logread/system/systemtype.h"

#include "app/common/logfile.h"
#include "app/common/referencedata.h"
#include "app/common/state/codes.h"
#include "app/common/state/generics.h"
#include "app/logread/cards/slotmarks.h"
#include "app/logread/system/packages.h"
#include "platform/boxes/boxes.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

namespace {

constexpr int displayError = 301;

/// Generics that two systems share.
struct SharedGeneric {
    int generic;
    const char *systems[2];
    const char *refusal = "Zarvello can not save this file unless \ra System Type is selected"; // without a choice
};

// The texts are both the choices shown and the stored type. ReadSystemTypeDisplay compares the
// answer with "RX-4 LV/LVE", so a change here must be made there as well.
constexpr SharedGeneric sharedGenerics[] = {
    {10, {"Z1 - 3/3A", "RX-4 LV/LVE"}},
    {11, {"Z1 - 6", "RX-4 GV"}},
    {12, {"Z1 - 7", "RX-4 PV"}, "The current system type must be selected before the file can be saved"},
    {13, {"Z1 - 5", "RX-4 MV"}},
};

/// The name under which the release knows the system.
QString displayName(const DataPaths &paths, const LoadedSite &site, double release)
{
    // The table has a name column for each range of releases: 25 reads DISPLAY_SW0, 26 DISPLAY_SW3
    // and 27 DISPLAY_SW4.
    const QString column = release < 26 ? u"DISPLAY_SW0"_s : release == 26 ? u"DISPLAY_SW3"_s : u"DISPLAY_SW4"_s;
    const bool signallingServer = site.glbIpServersPresent.serverFound;
    // A column name can't be bound as a value, so it is put into the text; it is one of the three
    // above. Sorting by rowid makes the first of several matching rows a fixed choice.
    const auto rows = referenceDatabase(paths.glbMainDbPath)
                          .query(u"SELECT %1 FROM SYSTEM_DEF WHERE VERSION = ? AND MODEL = ? AND SIGN_SERVER = ? "
                                 "AND BO_FEAT = ? AND ServiceISMIsNull = ? ORDER BY rowid"_s.arg(column),
                              {site.glbSysGeneric, site.glbSysModel, int(signallingServer), int(site.glbGatewayModules),
                                  int(site.glbGatewaySystem == 1)});
    const QString name = rows.isEmpty() ? QString() : rows[0].text(column);
    // "N/A" in the table is treated like a missing row: the system has no name under this release.
    if (name.isEmpty() || name.contains("N/A"_L1))
        throw Error::ofTable(u"SYSTEM_DEF"_s,
            u"has no name for VERSION=%1 AND MODEL=%2 AND SIGN_SERVER=%3\r"
            "The current system type may not be supported by Zarvello\r"
            "or LOG file was created with an old version of Zarvello."_s.arg(site.glbSysGeneric)
                .arg(site.glbSysModel)
                .arg(int(signallingServer)));
    return name;
}

}

QString askSystemType(int generic)
{
    // The result of the search is used unchecked, so a generic outside the table must not get
    // here. ReadSystemTypeDisplay tests for that before it calls.
    const SharedGeneric &shared = *std::ranges::find(sharedGenerics, generic, &SharedGeneric::generic);
    const auto answer = dialogs().choose({
        .window = u"FrmUserChoice"_s,
        .question = u"Please, specify if the system is a ..."_s,
        .lines = {QLatin1StringView(shared.systems[0]), QLatin1StringView(shared.systems[1])},
        .title = u"System Type"_s,
    });
    // A closed dialog and an empty choice both end the load with the refusal text of the entry.
    if (!answer || answer->isEmpty())
        throw Error(Error::InvalidArgument, QLatin1StringView(shared.refusal));
    return answer->first();
}

void AskGatewayModuleType(const QString &logFile, LoadedSite &site)
{
    underNumber(511, [&] {
        site.glbGatewayModules = std::ranges::any_of(
            Package::GatewayModules, [&](const SoftwarePackage &package) { return IsPackageInLog(logFile, package); });
        // One package of the group is enough for the flag. The question follows only if the MISP
        // ports are missing as well.
        if (!site.glbGatewayModules || !site.glbMispPortsMissing)
            return;
        const Answer answer = dialogs().ask({
            .text = u"Zarvello has identify an BG3500B system but cannot\r"
                    "determine the type of modules with pre-Zarvello 6.6 LOG files.\r\r"
                    "Does the system have Media Gateway module(s)\r"
                    "(Click <No> if system has cabinet or chassis module(s))"_s,
            .icon = Icon::Question,
            .buttons = Buttons::YesNo,
        });
        // "No" leaves the model as it was, and glbGatewayModules stays set with either answer.
        if (answer == Answer::Yes)
            site.glbSysModel = QN;
    });
}

void DetectGatewaySystemFromIsm(LoadedSite &site)
{
    const auto isWithin = [&site](Licence::Position position, int most) {
        return leadingNumber(checkedItem(site.glbISMs, position)->sTotal) <= most; // "N/A" is 0
    };
    const auto hasOwnCards = [&] {
        constexpr Licence::Position ofCards[] = {Licence::AnalogueTelephones, Licence::DigitalTelephones,
            Licence::RanCon, Licence::MusCon, Licence::VqtIsdnTrunks, Licence::ClassTelephones, Licence::BasicIpUsers};
        // A single licence count above 0 among these is enough to speak of own cards.
        return !std::ranges::all_of(ofCards, [&](auto position) { return isWithin(position, 0); });
    };

    const bool gatewayProduct = site.glbSysSize == Small && isFirstServer(site.glbGenericSuffix);
    // The licences are read only for a small system of the first server product. Up to 3 Internet
    // telephones are allowed; with 4 it is no gateway system. The flag is written in either case,
    // the model only when it holds.
    site.glbGatewaySystem = gatewayProduct && !hasOwnCards() && isWithin(Licence::InternetTelephones, 3);
    if (site.glbGatewaySystem)
        site.glbSysModel = QN;
}

void ReadSystemTypeDisplay(const DataPaths &paths, LoadedSite &site)
{
    underNumber(displayError, [&] {
        const double generic = leadingNumber(site.glbSysGeneric);
        const double release = leadingNumber(site.glbReleaseMajor);
        // Cleared before the early return, so generic 11 leaves here with an empty type and not
        // with one from an earlier load.
        site.glbSysType.clear();
        if (generic == 11) // its network groups tell the type
            return;
        if (std::ranges::count(sharedGenerics, generic, &SharedGeneric::generic) > 0) {
            site.glbSysType = askSystemType(int(generic));
            // The choice names two types at once, and the release picks one: 17 gives LV, 18 gives
            // LVE.
            if (site.glbSysType == u"RX-4 LV/LVE")
                site.glbSysType = release < 18 ? u"RX-4 LV"_s : u"RX-4 LVE"_s;
            return;
        }

        site.glbSysType = displayName(paths, site, release);
        if (site.glbIsVela8C && !site.glbIpServersPresent.serverFound)
            site.glbSysType += u'C';
        // Release 18 leaves the name as it is, 19 adds the letter.
        if (isVela2(site.glbSysGeneric) && release >= 19)
            site.glbSysType += u'E';
    });
}

void ResolveSmallCpuType(
    const QString &logFile, const PartCodes &codes, const QList<tUnconfiguredUnit> &units, LoadedSite &site)
{
    tCpuConfig &cpu = site.glbCpuConfig;
    // A known processor skips all that follows, including the kind and the housing name at the
    // end.
    if (cpu.sCpu != u"N/A")
        return;
    underNumber(241, [&] {
        // This code alone proves a chassis. The other branches that go on have to look at the
        // cards, and must do so before glbChassisSystem is used below.
        if (cpu.sCpuCode == codes.MscCpuEngCode) {
            cpu.sCpu = u"MSC"_s;
            site.glbChassisSystem = true;
        } else if (cpu.sCpuCode == codes.SscCpuEngCode) {
            cpu.sCpu = u"SSC"_s;
            ReadChassisIpeCards(logFile, codes, units, site);
        } else if (site.glbCinvIncomplete) { // the processor stays unknown; the cards still tell a chassis
            ReadChassisIpeCards(logFile, codes, units, site);
        } else {
            throw Error::own(241, u"CPU Code detected is not recognized"_s);
        }

        // With gateway modules the system gets a kind: 3 for model QN, and for Z1 2 in a chassis
        // or else 1. Z1 without modules gets its housing added to the name instead; other
        // combinations change nothing.
        if (site.glbSysModel == QN && site.glbGatewayModules)
            site.glbSmallSystemKind = 3;
        else if (site.glbSysModel == Z1 && site.glbGatewayModules)
            site.glbSmallSystemKind = site.glbChassisSystem ? 2 : 1;
        else if (site.glbSysModel == Z1)
            site.glbSysType += site.glbChassisSystem ? u" Chassis"_s : u" Cabinet"_s;
    });
}
