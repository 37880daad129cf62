/*
 * Composes the detailed report as a callback for writeReport, which puts the common head in front,
 * adds the end line and saves the file. The callback writes the identity for every site, then the
 * equipment and closing notes where a hardware configuration exists. Equipment branches on system
 * size and model, and the order of the calls is the order on the page. Nothing is kept between
 * calls: all parts read the same OutputSource and append to the same RtfWriter.
 */
#include "app/reports/detailedreport.h"

#include "app/refdata/predicates.h"
#include "app/reports/changinglines.h"
#include "app/reports/detailed/equipment.h"
#include "app/reports/detailed/sections.h"
#include "app/reports/sitefacts.h"
#include "BFLAYOUT/survey/codes.h"

using namespace Qt::StringLiterals;

namespace {

void writeDetailedIdentity(RtfWriter &rtf, const OutputSource &source)
{
    const LoadedSite &site = source.site;
    rtf.format(RtfWriter::SubHeading, {1704, 1904, 5080, 6400, 6600});
    rtf.row({Rtf::labelled(u"Report Date    ", reportDate(QDate::currentDate())),
        Rtf::labelled(u"System Type", systemTypeText(source, u"-"_s))});
    rtf.row({Rtf::labelled(u"Extraction Date", reportDate(site.glbExtractDate.date())),
        Rtf::labelled(u"Release", site.glbReleaseDisplay)});
    rtf.line(siteLine(source).text());
    if (site.isLarge(Z1)) {
        const auto inSecondColumn = [&](const Rtf &label, const Rtf &value) {
            rtf.row({{}, {}, {}, Rtf::labelled(label, value), {}});
        };
        inSecondColumn(u"Dongle ID1", site.glbDongle.sDongleId1);
        inSecondColumn(u"Dongle ID2", site.glbDongle.sDongleId2);
        inSecondColumn(u"Dongle Date", dongleDate(site.glbDongle, u"Not Available"_s));
    }
    rtf.labelled(u"LOG File Name  ", source.load.glbLoad.sFileName);
    rtf.rule();
}

QString applicationNames(const QString &flags)
{
    QStringList names;
    // Each application has a fixed, zero-based place in the flags. With places 0, 1 and 2, "NYY"
    // gives the second and third names. A string that is too short is no error: mid() gives an
    // empty string beyond the end, which does not equal "Y".
    for (const auto &[place, name] : Survey::Applications)
        if (flags.mid(place, 1) == u"Y")
            names += name;
    return names.join(u", ");
}

void writeSignallingServers(RtfWriter &rtf, const DataPaths &paths)
{
    const QList<Row> servers =
        querySurvey(paths, u"SELECT * FROM NtwkEquipment WHERE TYPE = 1 AND StatusUP = 1 ORDER BY rowid"_s);
    // Leaves before the heading is written, so a site without such servers gets no empty table.
    if (servers.isEmpty())
        return;

    rtf.format(RtfWriter::Heading);
    rtf.line(Rtf(u"Installed Signaling Servers").paragraph());
    rtf.tableHead({1450, 2800, 4000, 5950, 7550},
        {{u"Type", u"Location", u"Memo/Disk", u"IP Address", u"Name", u"APPS"}, {{}, {}, u"Size"}});
    for (const Row &server : servers) {
        const QString location = u"%1 %2 %3"_s.arg(zeroFilled(server.text(u"Row"_s), 3),
            zeroFilled(server.text(u"Col"_s), 2), zeroFilled(server.text(u"Tier"_s), 3));
        rtf.row({server.text(u"Model"_s).replace(u"Halvex "_s, u"Hlvx "_s), location,
            server.text(u"Memory"_s) + u'/' + server.text(u"Disk"_s), server.text(u"IPAddress"_s),
            server.text(u"Hostname"_s), applicationNames(server.text(u"APPS"_s))});
    }
    rtf.line();
}

void writeEquipment(RtfWriter &rtf, const OutputSource &source)
{
    const LoadedSite &site = source.site;
    // A small Z1 is done after its cabinets. It neither passes the survey check below nor gets a
    // list of signalling servers.
    if (site.glbSysSize == Small && site.glbSysModel == Z1) {
        writeCabinets(rtf, source);
        return;
    }

    // Stands in front of the first query of the survey, which writeSignallingServers makes.
    requireSurveyOfSiteKind(source);
    writeSignallingServers(rtf, source.paths);
    // The branches exclude each other. A site that fits none of them ends with the signalling
    // servers, without a message.
    if (site.glbSysSize == Small && site.glbSysModel == QN) {
        writeSmallGateways(rtf, source);
    } else if (site.isLarge(QN)) {
        writeCallServers(rtf, source);
        writeMediaGateways(rtf, source);
        writeMemoryAllocation(rtf, site.glbCpuConfig);
    } else if (site.isLarge(Z1)) {
        writeIpeModules(rtf, source);
        writeCoreAndNetworkModules(rtf, source);
        writeMemoryAllocation(rtf, site.glbCpuConfig);
        writeNetworks(rtf, site);
        writeBayface(rtf, source.paths);
    }
}

void writeClosingNotes(RtfWriter &rtf, const OutputSource &source)
{
    if (source.site.glbSysModel != Z1)
        return;
    // Both notes are for Z1 systems of either size, but the first one only where the serial number
    // identifies the site.
    if (isKnownBySerialNo(source.load))
        rtf.line(u"- Mini Carrier Remotes and Multi-IPR Fibre Remotes content are shown as installed on the Main "
                 "Switch.");
    rtf.line(u"- Unused ports may include ports, which are reserved for future Console use.");
}

}

ReportResult createDetailedReport(const QString &path, const OutputSource &source)
{
    // The sections run before anything is saved. An Error thrown in one of them therefore ends in
    // a failure message and leaves the file at path alone.
    ReportResult result = writeReport(Report::Detailed, path, source, [&](RtfWriter &rtf) {
        writeDetailedIdentity(rtf, source);
        if (hasHardwareConfiguration(source)) {
            writeEquipment(rtf, source);
            writeClosingNotes(rtf, source);
        } else {
            rtf.format(RtfWriter::Body);
        }
        rtf.line();
    });
    // writeReport gives true for each report it has written. Without hardware the value is taken
    // out rather than set to false, and a failed report keeps the result that it came with.
    if (result.written && !hasHardwareConfiguration(source))
        result.commandsEnabled.reset();
    return result;
}
