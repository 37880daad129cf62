#include "app/refdata/licencescripts.h"

#include "platform/error/error.h"
#include "platform/script/script.h"
#include "platform/settings/settings.h"
#include "platform/text/text.h"
#include "scripting/ismoutputdetails.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr std::pair<qint16 clsSharedData::*, int SiteLicences::*> countedSets[] = {
    {&clsSharedData::i_digital_voice_set, &SiteLicences::glbDigitalVoiceSets},
    {&clsSharedData::i_analogue_set, &SiteLicences::glbAnalogueSets},
    {&clsSharedData::i_acd_digital_set, &SiteLicences::glbAcdDigitalSets},
    {&clsSharedData::i_acd_analogue_set, &SiteLicences::glbAcdAnalogueSets},
    {&clsSharedData::i_analogue_wireless_sets, &SiteLicences::glbAnalogueWirelessSets},
    {&clsSharedData::i_digital_phantom_port, &SiteLicences::glbDigitalPhantomPorts},
    {&clsSharedData::i_unconfig_units500, &SiteLicences::glbUnconfigUnits500},
    {&clsSharedData::i_unconfig_units2000, &SiteLicences::glbUnconfigUnits2000},
    {&clsSharedData::i_unconfig_Wrls, &SiteLicences::glbUnconfigWireless},
    {&clsSharedData::i_analog_phantom_port, &SiteLicences::glbAnalogPhantomPorts},
    {&clsSharedData::i_mail_agent, &SiteLicences::glbMailAgents},
    {&clsSharedData::i_pilot_agent, &SiteLicences::glbPilotAgents},
    {&clsSharedData::i_acd_IP_set, &SiteLicences::glbAcdIpSets},
    {&clsSharedData::i_DCS_wireless_set, &SiteLicences::glbDcsWirelessSets},
    {&clsSharedData::i_class_sets, &SiteLicences::glbClassSets},
    {&clsSharedData::i_wireless_visitors, &SiteLicences::glbWirelessVisitors},
    {&clsSharedData::i_IP_set, &SiteLicences::glbIpSets},
};

}

void shareSite(const SiteIdentity &site, const LoadState &load, clsSharedData &data)
{
    data.sSiteLocation = load.glbLoadSite;
    data.sRegion = load.glbLoadRegion;
    data.Sys_Release = site.releaseNumber();
    data.Sys_Size = static_cast<qint16>(site.glbSysSize);
    data.Sys_Model = static_cast<qint16>(site.glbSysModel);
}

void shareSets(const LoadedSite &site, const LoadState &load, clsSharedData &data)
{
    shareSite(site, load, data);
    for (const auto &[to, from] : countedSets)
        data.*to = static_cast<qint16>(toInt16(site.*from));
}

void shareLicences(const LoadedSite &site, const LoadState &load, const DataPaths &paths, const RepackChoices &choices,
    clsSharedData &data)
{
    data.sDatabaseName = paths.glbScriptsDbPath;
    data.sDatabasePass = secret(u"DatabasePassword"_s);
    data.colSystemISMs.clear();
    for (const auto &licence : site.glbISMs)
        data.colSystemISMs.append(licence.get());

    shareSite(site, load, data);
    data.s_operationDescription = load.glbOperationDescription;
    data.sTNalloc_Analog = data.sSLOTalloc_Analog =
        data.getSum(choices.plAnalogueAllocatedTotal, choices.txtSplitForAnalog);
    data.sTNalloc_Digital = data.sSLOTalloc_Digital = choices.plDigitalAllocatedTotal;
    data.sTNalloc_CLASS = data.sSLOTalloc_CLASS = data.getSum(choices.plCLASSAllocatedTotal, choices.txtSplitForCLASS);
    data.sISMalloc_ACDAGENT = numberText(leadingNumber(choices.txtAcdAgentAllocated));
    data.sISMalloc_AST = numberText(leadingNumber(choices.txtASTAllocated));
    data.i_VMailTotal = static_cast<qint16>(toInt16(toNumber(site.glbSetCounts[SetRow::Vma].sCount10)));
}

void shareOrderFormat(clsSharedData &data)
{
    data.sCurrentReport = u"zvi"_s;
    data.sNotAvailableValue = u"0"_s;
    data.rtfEOL = u"\r"_s;
    data.rtfTabChar = u"\t"_s;
}

QList<int> licencesInSummaryOrder(const QList<std::shared_ptr<clsISM>> &licences)
{
    QList<int> places;
    for (int place = 0; place < licences.size(); ++place)
        if (licences[place]->iIndexInSummary > 0 && licences[place]->iIndexInSummary < licences.size())
            places.append(place);
    std::ranges::stable_sort(places, {}, [&](int place) { return licences[place]->iIndexInSummary; });
    return places;
}

void runLicenceScript(
    const QString &script, const QString &prefix, const clsISM &licence, clsSharedData &data, QObject *stream)
{
    ScriptHost host;
    host.addObject(u"fromPrjData"_s, &data);
    if (stream)
        host.addObject(u"fromPrjTs"_s, stream);
    try {
        host.addCode(script);
        host.run(licenceProcedure(prefix, licence.sName));
    } catch (const Error &failure) {
        if (failure.cause != Error::Cause::Input) // the order's file cannot be written
            throw;
        throw Error::ofTable(u"ISM_OUTPUT"_s,
            u"has a rule for %1 that cannot be worked out: %2"_s.arg(trimBlanks(licence.sName), failure.description));
    }
}
