/*
 * Settles what a load needs to know about licences beyond the printed list: default quantities,
 * doubtful set configurations, the number of messaging ports, and whether wired-for licences are
 * shown. The functions do not call each other but share the site's record, which must already hold
 * the licences, set counts and features they look at. Their findings go back into it as defaults,
 * warnings, logged answers and counts. The port question is bounded by a trial calculation, which
 * raises the number of ports until a licence is used up.
 */
#include "app/logread/system/licencechecks.h"

#include "app/common/questions.h"
#include "app/common/referencedata.h"
#include "app/common/state/regions.h"
#include "app/common/words.h"
#include "app/logread/cards/ipecards.h"
#include "app/logread/cards/unusedunits.h"
#include "app/logread/system/packages.h"
#include "app/logread/system/telephones.h"
#include "app/refdata/licencescripts.h"
#include "app/refdata/predicates.h"
#include "platform/boxes/boxes.h"
#include "platform/text/text.h"
#include "scripting/calculism.h"

using namespace Qt::StringLiterals;

namespace {

// A card that the list of port cards does not know counts as not wireless.
bool hasWirelessCards(const DataPaths &paths, const LoadedSite &site)
{
    const PortCards portCards = readPortCards(paths);
    return std::ranges::any_of(cardsIn(Modules::InUse, site), [&](const QString &card) {
        const auto ports = findPortCard(portCards, trimBlanks(nameTokensOnly(card)));
        return ports && (ports->type == u"DECT" || ports->type == u"CT2");
    });
}

/// The most messaging ports with which a licence that they lower still has a quantity.
template <class Calculate> int portsUntilNone(clsCalculISM &calculation, Calculate quantity)
{
    // The counter is a reference into the data that the calculation reads, so each step changes
    // the next quantity. If that is 5 without ports and falls by one for each, the loop ends at 5.
    // The limit ends it when the quantity never reaches zero.
    constexpr int limit = 193;
    qint16 &ports = calculation.SharedData.i_pilot_agent;
    for (ports = 0; ports < limit && quantity() > 0;)
        ++ports;
    return ports;
}

int largestPortCount(const LoadState &load, const LoadedSite &site)
{
    clsCalculISM calculation;
    clsSharedData &data = calculation.SharedData;
    shareSite(site, load, data);
    // Filled in after shareSite, so that these figures stand whatever it has written.
    data.i_digital_voice_set = site.glbDigitalVoiceSets;
    data.i_acd_digital_set = site.glbAcdDigitalSets;
    data.i_acd_analogue_set = site.glbAcdAnalogueSets;
    data.i_digital_phantom_port = site.glbDigitalPhantomPorts;
    data.i_unconfig_units2000 = site.glbUnconfigUnits2000;
    data.i_mail_agent = site.glbMailAgents;
    data.i_acd_IP_set = site.glbAcdIpSets;

    // Both trials use the same calculation, which works because each starts again from 0 ports.
    // With 40 for the digital sets and 25 for the agents, the user may enter up to 25.
    const int digital = portsUntilNone(calculation, [&] { return calculation.calculateDigital(); });
    const int agents = portsUntilNone(calculation, [&] { return leadingNumber(calculation.calculateACD_Agent()); });
    return std::min(digital, agents);
}

}

void ReadLicenseDefaults(const DataPaths &paths, const LoadState &load, LoadedSite &site)
{
    underNumber(292, [&] {
        const Database database = referenceDatabase(paths.glbScriptsDbPath);
        const QString column = u"DFLT_VALUE"_s;
        // The constant view keeps the loop from detaching the shared list. The licences can still
        // be changed, as they are reached through pointers.
        for (const auto &licence : std::as_const(site.glbISMs)) {
            const TableRows rows{u"ISM_DEFAULT"_s,
                {{u"TARGET_RELEASE"_s, load.glbTargetRelease}, {u"TARGET_SYSTEM_TYPE"_s, licenceSystemType(site)},
                    {u"ISM_NAME"_s, licence->sName}}};
            licence->lgDefault = toInt32(toNumber(requiredRows(database, column, rows).first().text(column)));
        }
    });
}

void CheckMultipleCustomers(const LoadedSite &site)
{
    // Release 25.3 is checked, 25.4 no longer.
    const double release = site.releaseNumber();
    if (release < 25 || release >= 25.4 || site.glbCntFormat <= 1)
        return;

    double dcsSets = 0;
    // Adds up the rows in front of Uext, so the order of SetRow decides which sets count here.
    for (int row = 0; row < SetRow::Uext; ++row)
        dcsSets += leadingNumber(site.glbSetCounts[row].sCount8);
    if (dcsSets > 0)
        throw Error::own(290,
            u"ERROR: Multiple customers configuration identified. Zarvello cannot calculate the Wireless and Wireless "
            "Visitors License from this LOG file. \rPlease, contact your Regional Velto Order Tools Support contact"_s);
}

void CheckWirelessSets(const DataPaths &paths, const LoadState &load, LoadedSite &site)
{
    // The region is tested first, which spares other regions the reading of the card list.
    if (!isAmericanRegion(load.glbLoadRegion) || !hasWirelessCards(paths, site))
        return;

    const QString text = u"Any Talvenor wireless sets configured as standard analogue sets\r"
                         "(prompt WRLS = NO in LD 10), will be counted as Analogue Telephone Set Licenses"_s;
    // Package 240 suppresses only the dialog; the warning is noted in either case. The list of
    // features must have been read by now.
    if (!site.glbSystemFeatures.contains(240))
        dialogs().ask({.text = text, .icon = Icon::Exclamation, .title = u"Invalid Wireless Sets Configuration"_s});
    warnAbout(site.glbErrors, text);
}

void AskMessagingPorts(const QString &logFile, const LoadState &load, LoadedSite &site)
{
    underNumber(304, [&] {
        // Stands before the return because the units are also wanted for sites that get no
        // question.
        ReadUnusedVoiceUnits(logFile, site);
        if (!load.isUpgrade() || !IsPackageInLog(logFile, Package::NMCE))
            return;

        // Stays "0" when the calculation leaves no room for a port. The user is then not asked,
        // and nothing enters the question log.
        QString ports = u"0"_s;
        if (const int largest = largestPortCount(load, site); largest > 0) {
            ports = trimBlanks(askNumber(
                {
                    .prompt = u"Please enter the total number of Vocalane ports configured on the system."_s,
                    .title = u"Total Pilot Agents on the system"_s,
                },
                largest));
            site.glbQuestionLog += {u"Total number of Pilot Agents on the system ?"_s, u"=> "_s + ports};
        }
        // Written even when the number is 0, which replaces an earlier count. The sets are counted
        // afterwards, so that the new figure is included.
        site.glbSetCounts[SetRow::Mma].sCount10 = numberText(leadingNumber(ports));
        countSets(site);
    });
}

bool IsWiredForLicenseShown(const SiteIdentity &site, const LoadState &load)
{
    // Release 24.2 itself already counts as fixed. An older release, or a load that does not
    // report the switch's licences, leaves the decision to the other two conditions.
    const bool fixed = load.reportsSwitchLicences() && site.releaseNumber() >= 24.2;
    return load.glbGotoFbp && !fixed && !IsRegionException(site, load);
}
