/*
 * Writes the summary report section by section into the RtfWriter that writeReport hands over.
 * From the system section on, each section starts with a heading, then sets the format and tab
 * stops for its own rows, because those of the heading would otherwise stay in force. Lines that
 * the user can change later come from changinglines.h, so that the updates of the working file
 * find them by the same label. Values that depend on a print absent from the LOG file appear as
 * N/A instead of a misleading number. The switch data comes last, since its update replaces
 * whatever stands between its heading and the end line.
 */
#include "app/reports/summaryreport.h"

#include "app/common/state/generics.h"
#include "app/common/state/regions.h"
#include "app/logread/system/licencechecks.h"
#include "app/refdata/licencecalculation.h"
#include "app/refdata/predicates.h"
#include "app/reports/changinglines.h"
#include "app/reports/logextracts.h"
#include "app/reports/portusage.h"
#include "app/reports/sitefacts.h"
#include "app/reports/summarylicences.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

// Tab stops leave room for the longest label of their section in Courier, 120 twips a letter.

namespace {

/// The numbers that these texts begin with, together.
double sumOf(std::initializer_list<QString> texts)
{
    double sum = 0;
    for (const QString &text : texts)
        sum += leadingNumber(text);
    return sum;
}

Rtf countIf(bool known, int count)
{
    // A count that is known to be 0 shows as 0, which is not the same as N/A.
    return known ? Rtf(count) : Rtf(u"N/A");
}

Rtf yesOrNo(bool yes)
{
    return yes ? u"YES" : u"NO";
}

void writeIdentity(RtfWriter &rtf, const OutputSource &source)
{
    rtf.format(RtfWriter::SubHeading, {1704, 1804});
    rtf.labelled(u"Report Date    ", reportDate(QDate::currentDate()));
    rtf.labelled(u"Extraction Date", reportDate(source.site.glbExtractDate.date()));
    rtf.labelled(u"Site Location  ", source.load.glbLoadSite);
    rtf.line(emailAddressLine(source).text());
    rtf.labelled(u"LOG File Name  ", source.load.glbLoad.sFileName);
    rtf.line(orderFileLine(source).text());
    // The rule's centred format stays in force; the heading of the next section replaces it.
    rtf.rule();
}

/// The Vela 2 has none.
bool hasFlashDaughterboard(const SiteIdentity &site)
{
    return site.glbSysGeneric != u"14";
}

void writeMemory(RtfWriter &rtf, const SiteIdentity &site)
{
    const tCpuConfig &cpu = site.glbCpuConfig;
    // An unknown CPU gives "indeterminate" for whatever size is asked, and the remark is left out
    // too.
    const auto memory = [&](int size, const QString &remark = {}) {
        return cpu.bCpuKnown ? QString::number(size) + u' ' + cpu.sMemoryUnit + remark : u"indeterminate"_s;
    };

    if (site.glbSysSize == Large) {
        // With 128 of DRAM and 32 of flash the line shows 160, the unit and then (DRAM:128
        // Flash:32).
        const QString parts = u" (DRAM:%1 Flash:%2)"_s.arg(cpu.iDram).arg(cpu.iPrimaryFlash);
        rtf.labelled(u"CPU Memory", memory(cpu.iDram + cpu.iPrimaryFlash, parts));
    } else if (site.glbSysSize == Small) {
        rtf.labelled(u"DRAM", memory(cpu.iDram));
        // Without the board the DRAM line is the last one about memory.
        if (!hasFlashDaughterboard(site))
            return;
        // The total comes first and its two parts below: 32 and 64 show as 96, then 32 and 64. The
        // parts are indented with blanks, as they have no colon column.
        rtf.labelled(u"Flash daughterboard memory", memory(cpu.iPrimaryFlash + cpu.iProgramStore));
        rtf.line(u"Flash daughterboard comprises:");
        rtf.line(u"      Primary Flash = "_s + memory(cpu.iPrimaryFlash));
        rtf.line(u"      Program Store = "_s + memory(cpu.iProgramStore));
    }
}

QString upgradeQuantity(const OutputSource &source)
{
    using namespace Licence;
    if (!source.load.isUpgrade())
        return u"Not applicable"_s;
    // The licence output has to be built before the sum, which reads the reported quantities of
    // the licences.
    BuildLicenceOutput(source.load, source.paths, source.choices, source.site);
    return numberText(reportedSum(source.site,
        {AnalogueTelephonesTotal, DigitalTelephonesTotal, ClassTelephonesTotal, InternetTelephones,
            WirelessTelephones}));
}

void writeSystem(RtfWriter &rtf, const OutputSource &source)
{
    const LoadedSite &site = source.site;
    // The ID is shown for small systems in an American region, and then just if there is one:
    // "N/A" stands for none.
    const bool showsSecurityId =
        site.glbSecurityId != u"N/A" && isAmericanRegion(source.settings.glbSiteRegion) && site.glbSysSize == Small;

    rtf.heading(u"System");
    rtf.format(RtfWriter::Body, {3260, 3460, 4650});
    rtf.labelled(u"System Type", systemTypeText(source, u" with "_s));
    // Must come from systemIdLine, as updateSystemId looks for the label of that function.
    rtf.line(systemIdLine(source).text());
    rtf.labelled(u"Aux ID", site.glbAuxId.isEmpty() ? u"N/A"_s : site.glbAuxId);
    if (showsSecurityId)
        rtf.labelled(u"Dongle/Security ID", site.glbSecurityId);
    // Both parts are trimmed and joined without a gap: "25" and " B " give 25B.
    rtf.labelled(u"Generic", trimBlanks(site.glbSysGeneric) + trimBlanks(site.glbGenericSuffix));
    rtf.labelled(u"Release", site.glbReleaseDisplay);
    writeMemory(rtf, site);
    // The value is itself two cells, so the row has four: the colon goes to 3260, the processor to
    // 3460 and its code to 4650.
    rtf.labelled(u"CPU Processor", Rtf::cells({site.glbCpuConfig.sCpu, site.glbCpuConfig.sCpuCode}));
    rtf.labelled(u"Media Type", GetInstallMediaKind(site, source.paths, source.codes));
    rtf.labelled(u"Software Type", softwareType(source));
    // For other systems the two lines are left out altogether, not shown as N/A.
    if (hasRedundancyPrint(site)) {
        rtf.labelled(u"Georedundant CP", yesOrNo(site.glbGeoRedundancy != 0));
        rtf.labelled(u"High Availability", yesOrNo(hasHighAvailability(source.load)));
    }
    // On a system known by its serial number the line is there even without an upgrade, and then
    // says "Not applicable".
    if (isKnownBySerialNo(source.load))
        rtf.labelled(u"Total Upgrade Quantity", upgradeQuantity(source));
    rtf.line();
}

void writeWiredForLicences(RtfWriter &rtf, const RepackChoices &choices)
{
    // Adds up the quantities, which are texts from the repackaging choices, and writes them as one
    // labelled line.
    const auto wiredFor = [&](const QString &users, std::initializer_list<QString> quantities) {
        rtf.labelled(u"Wired for %1 License"_s.arg(users), numberText(sumOf(quantities)));
    };
    rtf.heading(u"Wired for Licenses");
    rtf.format(RtfWriter::Body, {3980, 4120});
    wiredFor(u"digital user"_s, {choices.plDigitalAllocatedTotal});
    // The split counts towards the analogue users: 120 allocated and a split of 16 give 136. Class
    // users are reckoned in the same way.
    wiredFor(u"analogue user"_s, {choices.plAnalogueAllocatedTotal, choices.txtSplitForAnalog});
    // This and the next two licences are listed just when the window shows their boxes.
    if (choices.bCLASSBoxVisible)
        wiredFor(u"class user"_s, {choices.plCLASSAllocatedTotal, choices.txtSplitForCLASS});
    if (choices.mb_IsWiredForACDAgentVisible)
        wiredFor(u"ACD Agents"_s, {choices.txtAcdAgentAllocated});
    if (choices.mb_IsWiredForASTVisible)
        wiredFor(u"AST user"_s, {choices.txtASTAllocated});
    rtf.line();
}

void writeLicences(RtfWriter &rtf, const OutputSource &source)
{
    const LoadedSite &site = source.site;
    rtf.heading(u"Licenses");
    writeSummaryLicences(rtf, u"Service"_s, source);
    writeSummaryLicences(rtf, u"System"_s, source);
    if (source.load.isUpgrade()) {
        // The parenthesis opens in the first cell and closes behind the number in the second. The
        // tab stops are still those that writeSummaryLicences has set.
        rtf.row({u"(Analog phantom ports count", u":%1)"_s.arg(site.glbAnalogPhantomPorts)});
        rtf.row({u"(Digital phantom ports count", u":%1)"_s.arg(site.glbDigitalPhantomPorts)});
        rtf.line();
    }
    if (IsWiredForLicenseShown(site, source.load))
        writeWiredForLicences(rtf, source.choices);
    // Set anew in either case: the labels below are much longer, and the section before may have
    // been left out.
    rtf.format(RtfWriter::Body, {6360, 6560});
    rtf.labelled(u"Number of sets with MWA Class of service set to Yes",
        numberText(leadingNumber(site.glbSetCounts[SetRow::Mwa].sCount10)));
    // The question has to come first, as both counts fail when the CNT print holds no number for
    // them.
    if (hasRedundancyPrint(site)) {
        rtf.labelled(u"Total number of K561x virtual office sets", numberText(k561xVirtualOfficeSets(site)));
        rtf.labelled(u"Total number of e740x virtual office sets", numberText(e740xVirtualOfficeSets(site)));
    }
    rtf.line();
}

void writeFeatures(RtfWriter &rtf, const OutputSource &source)
{
    const SiteFeatures &site = source.site;
    rtf.heading(u"Software Features");
    rtf.format(RtfWriter::Body, {3260, 3460, 4650, 4850});
    rtf.labelled(u"Detected Service Level", source.choices.lbEquivFound);
    rtf.line(desiredLevelLine(source).text());
    rtf.line(optionalFeaturesLine(source).text());
    // Below release 26 the lines for removed and added features are not written, so
    // updateSummaryServiceLevel then finds just the desired level to replace.
    if (leadingNumber(source.load.glbTargetRelease) >= 26) {
        rtf.labelled(u"System Specific features", featureListText(site.glbSystemSpecificFeatures));
        rtf.labelled(u"Retired features", featureListText(site.glbRetiredSystemFeatures));
        rtf.labelled(u"Features not Supported in your Region", featureListText(site.glbUnsupportedFeatures));
        rtf.line(removedFeaturesLine(source).text());
        rtf.line(addedFeaturesLine(source).text());
    }
    rtf.line();
}

QString spareIpeSlots(const OutputSource &source)
{
    const LoadedSite &site = source.site;
    // A large system needs both the SUP and the XPE data for this count, a small one the CEQU
    // data.
    if ((site.glbSysSize == Large && (site.glbSupMissing || site.glbXpeMissing))
        || (site.glbSysSize == Small && site.glbCequMissing))
        return u"N/A"_s;
    const RepackChoices &choices = source.choices;
    const double allocated =
        sumOf({choices.txtAnalogueAllocated, choices.txtDigitalAllocated, choices.txtCLASSAllocated});
    // With 40 spare slots and allocations of 10, 5 and 1 the result is 24; where allocatesTns
    // holds, nothing is taken off and it stays 40.
    return numberText(site.glbSpareIpeSlots - (allocatesTns(site, source.load, source.codes) ? 0 : allocated));
}

void writeSpareCapacity(RtfWriter &rtf, const OutputSource &source)
{
    const LoadedSite &site = source.site;
    const bool isSmall = site.glbSysSize == Small;
    const bool knowsLoops = !site.glbCequMissing && !site.glbSupMissing;
    // Loop figures exist for large systems, and both prints must be there. The modules further
    // down need the XPE data as well.
    const bool hasLoops = site.glbSysSize == Large && knowsLoops;
    // These slots are counted for small systems with one certain CPU, recognised by its code.
    const bool hasCeMuxSlots =
        isSmall && site.glbCpuConfig.sCpuCode == source.codes.MscCpuEngCode && !site.glbCequMissing;

    rtf.heading(u"Existing Switch Spare Capacity");
    rtf.format(RtfWriter::Body, {8250, 8550});
    rtf.labelled(u"Existing Number of Spare IPE Slots on Main Switch", spareIpeSlots(source));
    // The cabinet count is known for small systems; large ones get N/A under the second label.
    rtf.labelled(isSmall && isVela2C(site.glbSysGeneric) ? u"Existing Number of Cabinets including remotes"
                                                         : u"Existing Number of Cabinets",
        countIf(isSmall, site.glbCabinetCount));
    rtf.labelled(u"Existing Number of CE MUX Slots Not Occupied by CE MUX Cards",
        countIf(hasCeMuxSlots, site.glbFreeCeMuxSlots));
    rtf.labelled(u"Existing Number of Spare Network Loops", countIf(hasLoops, site.glbSpareNetworkLoops));
    if (site.glbXctShortage) {
        // Two paragraphs, shown between the loops and the slots because they qualify the number of
        // loops above.
        rtf.line(u"Please note that the number of XCT cards in the system does not meet recommended guidelines.");
        rtf.line(u"The number of spare loops specified will decrease by 2 for each additional XCT card fitted.");
    }
    rtf.labelled(
        u"Existing Number of Spare Slots on Non-Blocking S'loops", countIf(hasLoops, site.glbSpareNonBlockingSlots));
    rtf.labelled(u"Existing Number of Equipable IPE Modules",
        countIf(hasLoops && !site.glbXpeMissing, site.glbEquipableIpeModules));
    // Asks for the largest model instead of hasLoops, since network groups can be added to that
    // model alone.
    rtf.labelled(u"Number of additional Network Groups which can be added to the switch",
        countIf(isLargestModel(source) && knowsLoops, site.glbAddableNetworkGroups));
    if (IsRegionException(site, source.load))
        rtf.labelled(u"Unused TNs License", checkedItem(site.glbISMs, Licence::Tns)->sLeft);
    rtf.line();
}

void writeRemoteSites(RtfWriter &rtf, const LoadedSite &site)
{
    // Without the XPE data the list is left empty, so the number below shows as 0 and the table
    // gets its N/A row.
    const QList<tShelf> remotes = site.glbXpeMissing ? QList<tShelf>() : remoteShelves(site);
    rtf.heading(u"Remote Site Information");
    rtf.format(RtfWriter::Body, {3404, 3604});
    rtf.labelled(u"Existing Number of Remote sites", QString::number(remotes.size()));
    rtf.line();
    // The titles take two rows; the empty first cell of the second keeps the other two in their
    // columns. The stops hold for the body rows too.
    rtf.tableHead(
        {1701, 3961}, {{u"Site Text", u"Existing Number", u"Fiber/Carrier"}, {{}, u"of Spare Slots", u"Remotes"}});
    for (const tShelf &shelf : remotes)
        rtf.row({shelf.sModuleText, shelf.iFreeSlots, shelf.sShelfKind});
    if (remotes.isEmpty()) {
        // Tells "not known" from "none": -N/A- when the data is absent, dashes when the site has
        // no remote shelves.
        const Rtf none = site.glbXpeMissing ? u"-N/A-" : u"-----";
        rtf.row({none, u"0", none});
    }
    rtf.line();
}

void writePortUsage(RtfWriter &rtf, const OutputSource &source)
{
    constexpr PortsForm form = PortsForm::Report;
    const LoadedSite &site = source.site;
    rtf.heading(u"Port usage on Network Equipment");
    // No stops are given, so the colon and the value go to the default tabs, which begin sets at
    // 720 twips.
    rtf.format(RtfWriter::Body);
    rtf.labelled(u"Number of available ports on MSDL cards", GetMsdlAvailablePortsText(site, source.codes, form));
    rtf.labelled(u"Number of available ports on DTR cards", GetDtrAvailablePortsText(site, form));
    rtf.labelled(u"Number of available ports on MISP cards", GetMispAvailablePortsText(site, form));
    rtf.labelled(u"Number of configured ports on SDI cards", GetSdiConfiguredPortsText(site, form));
    rtf.labelled(u"Number of configured ports on DCHI cards", GetDchiConfiguredPortsText(site, form));
    rtf.line();
}

void writeManualEntries(RtfWriter &rtf, const QStringList &questionLog)
{
    rtf.heading(u"Manual Entries");
    rtf.format(RtfWriter::Body);
    // Each entry passes through Rtf as plain text: its line breaks become blanks, so it stays one
    // line of the file, and its backslashes are escaped, so it cannot pass for a labelled line in
    // a later update.
    for (const QString &entry : questionLog)
        rtf.line(entry);
    if (questionLog.isEmpty())
        rtf.line(u"None");
    rtf.line();
}

}

// The sections run inside writeReport, so an error thrown in one of them, such as a licence
// without rules, ends the report there and leaves the old file in place.
ReportResult createSummaryReport(const QString &path, const OutputSource &source)
{
    return writeReport(Report::Summary, path, source, [&](RtfWriter &rtf) {
        writeIdentity(rtf, source);
        writeSystem(rtf, source);
        writeLicences(rtf, source);
        writeFeatures(rtf, source);
        writeSpareCapacity(rtf, source);
        writeRemoteSites(rtf, source.site);
        // Small systems have no such section, not even its heading.
        if (source.site.glbSysSize == Large)
            writePortUsage(rtf, source);
        writeManualEntries(rtf, source.site.glbQuestionLog);
        if (source.choices.chkViewRawData)
            writeSwitchData(rtf, source.load.glbLoad.sLOGFilename);
        // Returns to the user's font at 10 points after whatever format came last. When the switch
        // data is later replaced, this line goes with it, which does no harm as the end line sets
        // its own format.
        rtf.WriteLine(uR"(\pard\plain\ql\plain\f0\fs20)"_s);
    });
}
