/*
 * Reads serial ports from overlay status prints: it seeks the overlay, then its port status, and
 * turns the port lines into records. The LD 22 print only adds types, matched to the ports by
 * position alone, so the list must stay in the order of the LD 37 print.
 */
#include "app/logread/loops/serialports.h"

#include "app/common/words.h"
#include "app/logread/cards/sdiports.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

namespace {

bool seekStatus(LogFile &log, const QString &overlay)
{
    if (!log.SeekLogMarkers({overlay}))
        log.fail(overlay + " not found - unable to read SDI Ports"_L1);
    return seekPortStatus(log, overlay);
}

}

void ReadLd42SdiPorts(const QString &captureFile, QList<tSdiCard> &ports)
{
    ports.clear();
    readLog(captureFile, 521, [&](LogFile &log) {
        if (!seekStatus(log, u"LD 42"_s))
            return;
        while (auto line = nextPortLine(log)) {
            // Only a line that ends in one of these states describes a port. Its first word is the
            // kind, taken off before the rest is read.
            if (!line->endsWith("ENBL"_L1) && !line->endsWith("DSBL"_L1))
                continue;
            const QString kind = takeWord(*line);
            ports.append(readPort(log, u"LD 42", kind, *line));
        }
    });
}

void ReadLd37SdiPorts(const QString &logFile, QList<tSdiCard> &ports, QStringList &warnings)
{
    ports.clear();
    readLog(logFile, 521, [&](LogFile &log) {
        if (seekStatus(log, u"LD 37"_s))
            while (const auto line = nextPortLine(log))
                if (line->startsWith("TTY"_L1))
                    ports.append(readPort(log, u"LD 37", {}, line->mid(3)));
        if (ports.isEmpty()) // a switch has at least the one through which it was asked
            warnOfMissingPorts(warnings, u"LD 37");
    });
    // Comes after the read above, whose ports it fills in.
    ReadLd22TtyPorts(logFile, ports);
}

void ReadLd22TtyPorts(const QString &logFile, QList<tSdiCard> &ports)
{
    readLog(logFile, 521, [&](LogFile &log) {
        if (!log.SeekLogMarkers({u"LD 22"_s, u"ADAN"_s}))
            return;
        auto port = ports.begin();
        while (const auto line = log.next()) { // the list of loops may stand between, with a marker of its own
            // Also ends the search at once when there are no ports to type.
            if (port == ports.end() || endsPortPrint(*line))
                return;
            if (!line->contains("ADAN"_L1) || !line->contains("TTY"_L1))
                continue;
            // The type stands on the line after the port's own. At the end of the log this is an
            // empty text, which matches nothing.
            QString type = trimBlanks(log.next().value_or(QString()));
            if (type.startsWith("CTYP"_L1)) {
                type.remove(0, 4);
                (port++)->sText = takeWord(type);
            }
        }
    });
}
