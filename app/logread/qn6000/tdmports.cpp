#include "app/common/logfile.h"
#include "app/common/words.h"
#include "app/logread/qn6000/gateways.h"
#include "app/logread/qn6000/portcounts.h"
#include "platform/text/text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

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
        return;
    }
    failOnConferences(log, u"CONF Information not found");
}

/// Reads "  030  004 0 32", the loop, its gateway and ports. False: the list has ended.
bool readConference(const LogFile &log, const QString &line, QList<tGatewayShelf> &gateways)
{
    QString text = line;
    text.replace(u'*', u' ');
    if (!isNumeric(takeWord(text))) {
        if (trimBlanks(line.left(5)).isEmpty())
            failOnConferences(log, u"Invalid Loop number found in CONF Information");
        return false;
    }
    if (text.isEmpty())
        return true;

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
    gateway->iConferencePorts = toInt16(toNumber(ports));
    return true;
}

}

void CountTdmPortsPerGateway(const QString &logFile, QList<tGatewayShelf> &gateways)
{
    readLog(logFile, 517, [&](LogFile &log) {
        log.seekSection(u"ACDN", u"count TDMs per Media Gateway");
        while (log.SeekLogMarkersUntil(SectionMark.toString(), {u"TYPE|ACDN"_s})) {
            for (auto line = log.nextInSection(); line && !line->contains("NACT"_L1, Qt::CaseInsensitive);
                 line = log.nextInSection()) {
                if (!line->contains("TN "_L1, Qt::CaseInsensitive) || line->contains("SUPY"_L1, Qt::CaseInsensitive))
                    continue;
                const CardTn tn = CardTn::in(*line);
                tGatewayShelf *gateway = findGateway(gateways, tn);
                if (!gateway)
                    log.fail(
                        u"TDM port count (LD 20 - DNB): Unrecognized TN configuration detected: "_s + tn.gateway());
                ++gateway->iTdmConfigured;
                ++checkedItem(gateway->aSlots, toInt32(toNumber(tn.card))).iTdmPorts;
            }
        }
    });
}

void CountConferencePortsPerGateway(const QString &logFile, QList<tGatewayShelf> &gateways)
{
    readLog(logFile, 522, [&](LogFile &log) {
        constexpr int portsOfUnit = 16;
        log.seekSection(u"SUP", u"read Conference Ports Information");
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

void ReadVirtualOfficeSets(const QString &logFile, SiteGateways &site)
{
    readLog(logFile, 537, [&](LogFile &log) {
        log.seekSection(u"K561X", u"read K5611 and K5612 type sets");
        QString request; // the line that names the type asked for; empty between two prints
        while (const auto line = log.nextInSection()) {
            const auto names = [&line](QLatin1StringView type) {
                return line->contains("TYPE"_L1) && line->contains(type);
            };
            if (request.isEmpty()) {
                if (names("5611"_L1) || names("5612"_L1))
                    request = *line;
                continue;
            }
            if (names("5611"_L1) && request.contains("5611"_L1))
                ++site.glbSets5611;
            if (names("5612"_L1) && request.contains("5612"_L1))
                ++site.glbSets5612;
            if (line->contains("REQ"_L1) && (line->contains("LTN"_L1) || line->contains(u'*')))
                request.clear();
        }
    });
}
