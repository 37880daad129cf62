/*
 * Finds the SDI ports that LD 42 prints in the CDR section and stores the kind, number and state
 * of each. seekPortStatus() must first bring the log behind the STAT command; nextPortLine() then
 * hands out lines until the print ends, and readPort() takes one apart. A refused overlay gives a
 * warning and an empty list, while a malformed port makes the reading fail.
 */
#include "app/logread/cards/sdiports.h"

#include "app/common/words.h"
#include "platform/text/text.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

bool seekPortStatus(LogFile &log, QStringView overlay)
{
    // The number must end the line, and blanks before it are optional: "LD42" counts as "LD 42".
    static const QRegularExpression load(uR"(\bLD *(\d+) *$)"_s, QRegularExpression::CaseInsensitiveOption);
    bool isInSection = true;
    while (const auto line = log.next()) {
        if (const auto loaded = load.match(*line); loaded.hasMatch() && overlay != u"LD "_s + loaded.captured(1))
            return false;
        if (line->startsWith(u'>') && line->contains("STAT"_L1)) // sent though another user had the overlay
            return false;
        // Behind a section mark a STAT command no longer counts, but the search goes on: a load of
        // another overlay still gives false instead of the failure below.
        isInSection &= !line->contains(SectionMark);
        if (isInSection && line->contains("STAT"_L1, Qt::CaseInsensitive))
            return true;
    }
    log.fail(u"%1 / STAT command not found - unable to read SDI Ports"_s.arg(overlay));
}

void warnOfMissingPorts(QStringList &warnings, QStringView overlay)
{
    warnAbout(warnings, u"%1 / STAT is not available - SDI ports are not counted"_s.arg(overlay));
}

bool endsPortPrint(const QString &line)
{
    return line.contains(u'.') && (line.contains(u'*') || line.contains("END"_L1));
}

std::optional<QString> nextPortLine(LogFile &log)
{
    for (auto line = log.nextInSection(); line && !endsPortPrint(*line); line = log.nextInSection())
        if (line->split(u' ', Qt::SkipEmptyParts).size() > 2)
            return trimBlanks(*line);
    return {};
}

tSdiCard readPort(const LogFile &log, QStringView overlay, const QString &kind, QString text)
{
    // Of "0 PORT ENBL" this takes the number, drops the second word unread and then takes the
    // state. Each takeWord() shortens the text.
    const QString number = takeWord(text);
    if (!isNumeric(number))
        log.fail(u"%1 / CDR port number invalid for port type = %2"_s.arg(overlay, kind));
    tSdiCard port{.sText = kind, .iPortNumber = toInt16(toNumber(number))};

    takeWord(text);
    const QString state = takeWord(text);
    if (state != u"ENBL" && state != u"DSBL")
        log.fail(u"%1 / CDR port status invalid for port = %2 %3"_s.arg(overlay, kind).arg(port.iPortNumber));
    port.bEnabled = state == u"ENBL";
    return port;
}

void ReadSdiPorts(const QString &logFile, LoadedSite &site)
{
    QList<tSdiCard> &ports = site.glbSdiCards;
    ports.clear();
    readLog(logFile, 526, [&](LogFile &log) {
        log.seekSection(u"CDR", u"read SDI Ports");
        if (!seekPortStatus(log, u"LD 42"))
            return warnOfMissingPorts(site.glbErrors, u"LD 42");
        while (const auto line = nextPortLine(log)) {
            // Without "DES:" indexOf() gives -1, and left(-1) keeps the whole line. The cut comes
            // before the search for a state, so "ENBL" in a description makes no port.
            QString text = line->left(line->indexOf("DES:"_L1)); // a description may hold anything
            if (!text.contains("ENBL"_L1) && !text.contains("DSBL"_L1))
                continue;
            const bool isEsdi = text.startsWith("ESDI"_L1); // its number follows at once: "ESDI4 PORT ENBL"
            const QString kind = isEsdi ? u"ESDI"_s : takeWord(text);
            ports.append(readPort(log, u"LD 42", kind, isEsdi ? text.mid(4) : text));
        }
        // Terminals on MSDL cards are no SDI ports.
        const auto isOnSdiPort = [](const tIoDevice &device) {
            return device.sDevice == u"TTY" && device.sType != u"MSDL";
        };
        // An empty list is accepted in silence unless the I/O devices show a terminal that needs
        // such a port.
        if (ports.isEmpty() && std::ranges::any_of(site.glbIoDevices, isOnSdiPort))
            warnOfMissingPorts(site.glbErrors, u"LD 42");
    });
}
