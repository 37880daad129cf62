#include "app/common/referencedata.h"
#include "app/common/state/regions.h"
#include "app/orderfile/lines.h"
#include "app/orderfile/sections.h"
#include "app/orderfile/survey.h"
#include "app/refdata/licencescripts.h"
#include "app/refdata/predicates.h"
#include "app/reports/portusage.h"
#include "app/reports/sitefacts.h"
#include "app/reports/summarylicences.h"
#include "platform/files/files.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {

const QString NotAvailable = u"N/A"_s;

QString yesOrNo(bool yes)
{
    return yes ? u"YES"_s : u"NO"_s;
}

void writeContact(TextWriter &stream, const OutputSource &source)
{
    const auto detail = [](const QString &text) { return trimBlanks(text).isEmpty() ? u" "_s : trimBlanks(text); };
    const clsUser &user = source.settings.glbUser;
    writeKey(stream, u"Site Location", trimBlanks(source.load.glbLoadSite));
    writeKey(stream, u"UserName", detail(user.sName));
    writeKey(stream, u"Company", detail(user.sCompanyName));
    writeKey(stream, u"EMail", detail(user.sEmailAddress));
}

/// The order system has names of its own for the system types, which changed with releases 26 and 27.
QString orderedSystemType(const OutputSource &source)
{
    const double release = leadingNumber(source.site.glbReleaseMajor);
    const int generation = release > 26 ? 4 : release == 26 ? 3 : 0;
    const QList<Row> rows =
        referenceDatabase(source.paths.glbMainDbPath)
            .query(u"SELECT ZVI_SYS_NAME_SW%1 AS Name FROM SYSTEM_DEF WHERE DISPLAY_SW%1 = ? ORDER BY rowid"_s.arg(
                       generation),
                {source.site.glbSysType});
    const QString name = rows.isEmpty() ? NotAvailable : required(rows.first(), u"Name"_s);
    if (name.contains(NotAvailable))
        throw Error::ofTable(u"SYSTEM_DEF"_s, u"has no name for the order system for "_s + source.site.glbSysType);
    return name;
}

void writeSystem(TextWriter &stream, const OutputSource &source)
{
    const LoadedSite &site = source.site;
    writeKey(stream, u"Time and Date", site.glbExtractDate.toString(u"ddMMyyyy_HHmm"));
    writeKey(stream, u"Software Type", softwareType(source));
    writeKey(stream, u"System Generic", trimBlanks(site.glbSysGeneric) + trimBlanks(site.glbGenericSuffix));
    writeKey(stream, u"System Type", orderedSystemType(source));
    writeKey(stream, u"Branch Office SubType", site.glbSmallSystemKind);
    if (source.load.isUpgrade())
        writeKey(stream, u"FNF", yesOrNo(site.glbPkg365Present));
}

void writeIdentifiers(TextWriter &stream, const LoadedSite &site)
{
    const auto dongleId = [](const QString &id) { return id.isEmpty() || id == u"Not Available" ? NotAvailable : id; };
    writeKey(stream, u"Serial No", site.glbOriginalSerialNo);
    writeKey(stream, u"System ID", site.glbOriginalSiteId);
    writeKey(stream, u"System Aux ID", site.glbAuxId.isEmpty() ? NotAvailable : site.glbAuxId);
    writeKey(stream, u"System Dongle ID1", dongleId(site.glbDongle.sDongleId1));
    writeKey(stream, u"System Dongle ID2", dongleId(site.glbDongle.sDongleId2));
    writeKey(stream, u"System Dongle ID Date", dongleDate(site.glbDongle, NotAvailable));
}

void writeProcessor(TextWriter &stream, const OutputSource &source)
{
    const LoadedSite &site = source.site;
    const tCpuConfig &cpu = site.glbCpuConfig;
    const auto memory = [&](int size) { return cpu.bCpuKnown ? QString::number(size) : NotAvailable; };
    writeKey(stream, u"System Release", trimBlanks(site.glbReleaseDisplay).left(5));
    writeKey(stream, u"Georedundant CP", hasRedundancyPrint(site) ? yesOrNo(site.glbGeoRedundancy != 0) : NotAvailable);
    writeKey(stream, u"High Availability", yesOrNo(hasHighAvailability(source.load)));
    writeKey(stream, u"CPU Processor", cpu.sCpu);
    writeKey(stream, u"Processor Code", cpu.sCpuCode + cpu.sFlashBoot);
    writeKey(stream, u"Processor Memory DRAM", memory(cpu.iDram));
    writeKey(stream, u"Processor Memory Flash",
        memory(cpu.iPrimaryFlash + (site.glbSysSize == Small ? cpu.iProgramStore : 0)));
}

qsizetype linkedSignallingServers(const SiteGateways &site)
{
    if (!site.glbIpServersPresent.serverFound)
        return 0;
    return std::ranges::count_if(site.glbIpComponents, [](const auto &component) {
        return (component->SVR == u"HRB2700" || component->SVR == u"SS") && component->PBXLINK_STATEUP;
    });
}

/// Whether the survey is this site's, and the user has confirmed the position of each of its modules.
bool isSurveyComplete(const OutputSource &source)
{
    if (!QFileInfo::exists(source.paths.glbLayoutDbPath))
        return false;
    Database survey = savedSurvey(source.paths.glbLayoutDbPath);
    const QList<Row> profile = survey.query(u"SELECT SystemID FROM SystemProfile ORDER BY rowid"_s);
    const QStringList identifiers = {source.site.glbSiteId, source.site.glbSerialNo};
    if (profile.isEmpty() || !identifiers.contains(profile.first().text(u"SystemID"_s)))
        return false;
    const QList<Row> states = survey.query(u"SELECT DISTINCT CoordinatesStatus FROM AllModules"_s);
    return states.size() == 1 && states.first().value(0).toInt() != 0;
}

void writeInstallation(TextWriter &stream, const OutputSource &source)
{
    writeKey(stream, u"Installed HRB2700 Signaling Server", QString::number(linkedSignallingServers(source.site)));
    writeKey(stream, u"Media Type", GetInstallMediaKind(source.site, source.paths, source.codes));
    writeKey(stream, u"Sw History Validation", source.choices.ResultType);
    writeKey(stream, u"Site Survey completion", isSurveyComplete(source) ? 1 : 0);
}

void writePorts(TextWriter &stream, const OutputSource &source)
{
    constexpr PortsForm Form = PortsForm::Header;
    const LoadedSite &site = source.site;
    const bool isSmall = site.glbSysSize == Small;
    const QString none = u"0"_s;
    writeKey(stream, u"Number of available ports on MSDL card",
        isSmall ? none : GetMsdlAvailablePortsText(site, source.codes, Form));
    writeKey(stream, u"Number of available ports on DTR card", isSmall ? none : GetDtrAvailablePortsText(site, Form));
    writeKey(stream, u"Number of available ports on MISP card", isSmall ? none : GetMispAvailablePortsText(site, Form));
    writeKey(stream, u"Number of configured ports on SDI card", isSmall ? none : GetSdiConfiguredPortsText(site, Form));
    writeKey(
        stream, u"Number of configured ports on DCHI card", isSmall ? none : GetDchiConfiguredPortsText(site, Form));
}

void writeLicences(TextWriter &stream, const OutputSource &source)
{
    const auto &licences = source.site.glbISMs;
    clsISMOutput rules;
    shareLicences(source.site, source.load, source.paths, source.choices, rules.SharedData);
    shareOrderFormat(rules.SharedData);
    ScriptLines lines(stream);

    QStringList reported;
    for (const auto &licence : licences)
        reported.append(licence->bAlwaysCalculate ? std::exchange(licence->sReported, {}) : licence->sReported);
    try {
        for (const int place : licencesInSummaryOrder(licences))
            runLicenceRules(rules, place, LicenceScript::Order, &lines);
    } catch (const Error &) {
        // A licence without its quantity would pass the next check of the limits.
        for (const auto &licence : licences)
            licence->sReported = reported.takeFirst();
        throw;
    }
}

void writeTerminals(TextWriter &stream, const LoadedSite &site)
{
    const clsISM &terminals = *checkedItem(site.glbISMs, Licence::Tns);
    const bool hasPrint = hasRedundancyPrint(site);
    writeKey(stream, u"TN used", leadingNumber(terminals.sUsed));
    writeKey(stream, u"TN unused", leadingNumber(terminals.sLeft));
    writeKey(stream, u"Total number of K561x virtual office sets",
        hasPrint ? numberText(k561xVirtualOfficeSets(site)) : NotAvailable);
    writeKey(stream, u"Total number of e740x virtual office sets",
        hasPrint ? numberText(e740xVirtualOfficeSets(site)) : NotAvailable);
}

void writeRemoteSites(TextWriter &stream, const LoadedSite &site)
{
    const QList<tShelf> remotes = remoteShelves(site);
    writeKey(stream, u"Number of Remote sites", QString::number(remotes.size()));
    for (int number = 0; const tShelf &shelf : remotes) {
        ++number;
        writeKey(stream, u"Remote site location %1"_s.arg(number), shelf.sModuleText);
        writeKey(stream, u"Existing number of spare slots %1"_s.arg(number), shelf.iFreeSlots);
        writeKey(stream, u"Carrier %1"_s.arg(number), shelf.sShelfKind);
    }
}

void writeWiredFor(TextWriter &stream, const RepackChoices &choices)
{
    writeKey(stream, u"Wired for Analogue",
        leadingNumber(choices.plAnalogueAllocatedTotal) + leadingNumber(choices.txtSplitForAnalog));
    writeKey(stream, u"Wired for Digital", leadingNumber(choices.plDigitalAllocatedTotal));
    writeKey(stream, u"Wired for CLASS",
        leadingNumber(choices.plCLASSAllocatedTotal) + leadingNumber(choices.txtSplitForCLASS));
    writeKey(stream, u"Wired for ACD Agent", leadingNumber(choices.txtAcdAgentAllocated));
    writeKey(stream, u"Wired for AST", leadingNumber(choices.txtASTAllocated));
}

/// The telephones that an upgrade is priced by. It goes by the user's own region, not by that of the load.
double upgradeQuantity(const OutputSource &source)
{
    using namespace Licence;
    if (!source.load.isUpgrade())
        return 0;
    if (isAmericanRegion(source.settings.glbSiteRegion))
        return reportedSum(source.site,
            {AnalogueTelephonesTotal, DigitalTelephonesTotal, WirelessTelephones, InternetTelephones,
                ClassTelephonesTotal});
    return reportedSum(
        source.site, {AnalogueTelephones, DigitalTelephones, WirelessTelephones, InternetTelephones, ClassTelephones});
}

QString installedServiceLevel(const OutputSource &source)
{
    if (!needsLevelOf2540(source.site, source.load))
        return u"Not Available"_s;
    return checkedItem(source.site.glbLevelNames2540, source.site.glbEquivLevel2540);
}

void writeServiceLevels(TextWriter &stream, const OutputSource &source)
{
    writeKey(stream, u"Upgrade Quantity", upgradeQuantity(source));
    writeKey(stream, u"Detected Service Level", source.choices.lbEquivFound);
    writeKey(stream, u"Desired Service Level", source.choices.lstService);
    writeKey(stream, u"Installed Service Level", installedServiceLevel(source));
}

void writeFeatures(TextWriter &stream, const OutputSource &source)
{
    bool anySelected = false;
    bool anyOfChina = false;
    for (const clsSwFeature &feature : source.choices.colOptionalDetected) {
        if (isChinaFeature(source.load, feature.Number)) {
            anyOfChina = true;
        } else if (feature.Desired) {
            anySelected = true;
            writeKey(stream, u"Optional Feature", feature.Number);
        } else {
            writeKey(stream, u"Optional Feature Deselected", feature.Number);
        }
    }
    if (!anySelected)
        writeKey(stream, u"Optional Feature", 0);
    if (anyOfChina)
        writeKey(stream, u"Optional Feature", u"CHINA"_s);

    const QList<int> &specific = source.site.glbSystemSpecificFeatures;
    for (const int feature : specific.isEmpty() ? QList{0} : specific)
        writeKey(stream, u"System Specific Feature", feature);
}

}

void build_ZVI_HEADER(TextWriter &stream, const OutputSource &source)
{
    writeSection(stream, u"HEADER"_s, [&] {
        writeContact(stream, source);
        writeSystem(stream, source);
        writeIdentifiers(stream, source.site);
        writeProcessor(stream, source);
        writeInstallation(stream, source);
        writePorts(stream, source);
        writeLicences(stream, source);
        writeTerminals(stream, source.site);
        writeRemoteSites(stream, source.site);
        writeWiredFor(stream, source.choices);
        writeServiceLevels(stream, source);
        writeFeatures(stream, source);
    });
}
