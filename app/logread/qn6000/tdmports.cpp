/*
 * Counts TDM ports and conference ports by gateway, writing into the caller's table. A TDM port is
 * one line of a print, which nextTdmPort finds and addTdmPort books on the gateway and its slot.
 * Conference ports come from two sources, and the later one replaces the earlier where it names a
 * gateway. Naming a gateway that is not in the table fails either reader.
 */
#include "app/common/logfile.h"
#include "app/common/words.h"
#include "app/logread/qn6000/gateways.h"
#include "app/logread/qn6000/portcounts.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

namespace {

/// None at the end of a print.
std::optional<CardTn> nextTdmPort(LogFile &log)
{
    while (const auto line = log.nextInSection()) {
        // This line closes the print of one command. The caller then looks for the next command in
        // the section.
        if (line->contains("NACT"_L1, Qt::CaseInsensitive))
            break;
        const CardTn tn = CardTn::in(*line);
        // Any line with a terminal number is a port, except those marked SUPY.
        if (!tn.superloop.isEmpty() && !line->contains("SUPY"_L1, Qt::CaseInsensitive))
            return tn;
    }
    return {};
}

void addTdmPort(const LogFile &log, const CardTn &tn, QList<tGatewayShelf> &gateways)
{
    // Unlike the counts in the port prints, this takes a gateway whether it is up or down.
    tGatewayShelf *gateway = findGateway(gateways, tn);
    if (!gateway)
        log.fail(u"TDM port count (LD 20 - DNB): Unrecognized TN configuration detected: "_s + tn.gateway());
    ++gateway->iTdmConfigured;
    ++checkedItem(gateway->aSlots, toInt32(leadingNumber(tn.card))).iTdmPorts;
}

[[noreturn]] void failOnConferences(const LogFile &log, QStringView cause)
{
    log.fail(u"%1 - unable to read Conference Ports Information in CEQU print"_s.arg(cause));
}

/// Goes to the list of conference loops: its title is "MGCONF IPMG  PORTS".
void seekConferences(LogFile &log)
{
    log.seekSection(u"CEQU", u"read Conference Ports Information");
    while (const auto line = log.nextInSection()) {
        if (!trimBlanks(*line).startsWith("MGCONF"_L1))
            continue;
        if (!line->contains("PORTS"_L1) || !line->contains("IPMG"_L1))
            failOnConferences(log, u"Unexpected format for CONF Information");
        // The title has been consumed, so the next line read is the first row of the list.
        return;
    }
    failOnConferences(log, u"CONF Information not found");
}

/// Reads "  030  004 0 32", the loop, its gateway and ports. False: the list has ended.
bool readConference(const LogFile &log, const QString &line, QList<tGatewayShelf> &gateways)
{
    QString text = line;
    // A star beside a number would keep it from being read as one.
    text.replace(u'*', u' ');
    if (!isNumeric(takeWord(text))) {
        // Text at the start of the line that is no number belongs to whatever follows the list. If
        // the first five columns are blank, the row has lost its loop number, and that fails.
        if (trimBlanks(line.left(5)).isEmpty())
            failOnConferences(log, u"Invalid Loop number found in CONF Information");
        return false;
    }
    // A loop that names no gateway has nothing to set, but the list goes on.
    if (text.isEmpty())
        return true;

    // What remains, "004 0 32", has the shape of a terminal number: 004 is the superloop, 0 the
    // shelf, and 32 lands where the card would be.
    const CardTn tn(text);
    const QString &ports = tn.card; // the word behind the shelf
    if (!isNumeric(tn.superloop))
        failOnConferences(log, u"Invalid Superloop number found in CONF Information");
    if (!isNumeric(tn.shelf))
        failOnConferences(log, u"Invalid Shelf number found in CONF Information");
    if (!isNumeric(ports))
        failOnConferences(log, u"Invalid number of Ports found in CONF Information");
    tGatewayShelf *gateway = findGateway(gateways, tn);
    if (!gateway)
        log.fail(u"Unable to read Conference Ports Information in CEQU print - "
                 "Unrecognized TN configuration detected: "_s
            + tn.gateway());
    // Replaces the value from the units. If several rows name the same gateway, the last one
    // stands.
    gateway->iConferencePorts = toInt16(toNumber(ports));
    return true;
}

}

void CountTdmPortsPerGateway(const QString &logFile, QList<tGatewayShelf> &gateways)
{
    readLog(logFile, 517, [&](LogFile &log) {
        log.seekSection(u"ACDN", u"count TDMs per Media Gateway");
        // The section may hold several prints. The outer loop goes from command to command and
        // stops at the next section mark.
        while (log.SeekLogMarkersUntil(SectionMark.toString(), {u"TYPE|ACDN"_s}))
            while (const auto tn = nextTdmPort(log))
                addTdmPort(log, *tn, gateways);
    });
}

void CountConferencePortsPerGateway(const QString &logFile, QList<tGatewayShelf> &gateways)
{
    readLog(logFile, 522, [&](LogFile &log) {
        constexpr int portsOfUnit = 16;
        log.seekSection(u"SUP", u"read Conference Ports Information");
        // The marker decides whether the units count at all; their number must already be in
        // sVxct01. A gateway with 2 units gets 2 * 16 = 32 ports.
        if (log.SeekLogMarkers({u"VXCT0/1"_s}))
            for (tGatewayShelf &gateway : gateways)
                gateway.iConferencePorts = toInt16(leadingNumber(gateway.sVxct01) * portsOfUnit);

        // The list of common equipment knows better, where it names a gateway.
        seekConferences(log);
        auto line = log.nextInSection();
        while (line && readConference(log, *line, gateways))
            line = log.nextInSection();
    });
}
