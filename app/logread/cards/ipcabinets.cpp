/*
 * Finds the expansion cabinets that answer the main cabinet and opens their slots.
 * connectedCabinets reads the print through a function that gives the next line, so the same rules
 * serve a section of a LOG file and a raw capture, which end in different ways. readCabinets wraps
 * both readers and gives their failures one number and one ending. Only the LOG file reader also
 * marks the cabinets as present and compares them with the licences.
 */
#include "app/logread/cards/ipcabinets.h"

#include "app/common/logfile.h"
#include "app/common/state/codes.h"
#include "app/common/words.h"
#include "app/logread/cards/cabinettable.h"
#include "platform/text/text.h"

#include <functional>
#include <optional>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

// Limits the numbers in the print and the search for open cabinets in compareWithLicences.
constexpr int lastCabinet = 4;

/// Raises the failures of these readers with a common ending.
template <class Read> void readCabinets(const QString &path, int errorNumber, Read read)
{
    try {
        readLog(path, errorNumber, [&](LogFile &log) {
            if (log.atEnd())
                log.fail(u"Extracted file is empty");
            read(log);
        });
    } catch (const Error &failure) {
        // Any Error, whatever its number, leaves as one of the reader's own, with its description
        // kept in front of the common ending.
        throw Error::own(errorNumber, failure.description + u": Unable to identify IP Cabinets"_s);
    }
}

/// "IP EXP CAB 1" names a cabinet. It is in communication when the line below ends with a number, the delay of its
/// link.
QList<int> connectedCabinets(const LogFile &log, const std::function<std::optional<QString>()> &nextLine)
{
    static const QRegularExpression lastNumber(u"[0-9]+$"_s);
    QList<int> cabinets;
    while (const auto line = nextLine()) {
        if (!line->contains("EXP"_L1, Qt::CaseInsensitive) || !line->contains("CAB"_L1, Qt::CaseInsensitive))
            continue;
        const QString number = lastNumber.match(trimBlanks(*line)).captured();
        // Only the last word of the line below counts: with "12" the cabinet is in communication,
        // with a word it isn't. At the end of the print there is no state, and the cabinet is left
        // out.
        const QString state = trimBlanks(nextLine().value_or(QString())).section(u' ', -1);
        if (!isNumeric(state))
            continue;
        // Checked only now, so an unreadable number matters only for a cabinet that is in
        // communication.
        if (number.isEmpty())
            log.fail(u"IP Cabinet number can not be read from the ISS command - unable to identify IP Cabinets");
        if (leadingNumber(number) > lastCabinet)
            log.fail(u"IP cabinet number incorrect - unable to identify IP Cabinets");
        cabinets.append(number.toInt());
    }
    return cabinets;
}

void openIpCabinet(int cabinet, int model, QList<tCabinetSlot> &cabinetSlots)
{
    openCabinet(cabinet, model, cabinetSlots);
    // Cabinet 2 has the items 21 to 29. compareWithLicences relies on this mark in the first slot
    // of a cabinet.
    for (int position = 1; position < 10; ++position)
        checkedItem(cabinetSlots, 10 * cabinet + position).bExpansionSlot = true;
}

/// Each cabinet in use takes a survivability licence.
void compareWithLicences(LoadedSite &site)
{
    const QString used = trimBlanks(checkedItem(site.glbISMs, Licence::Survivability)->sUsed);
    int found = -1; // the main cabinet is not among them
    // Looks at the items 1, 11, 21, 31 and 41. With the main cabinet and two others open, found is
    // 2: two licences in use are fine, three bring the warning.
    for (int cabinet = 0; cabinet <= lastCabinet; ++cabinet)
        found += checkedItem(site.glbCabinetSlots, 10 * cabinet + 1).bExpansionSlot;
    if (!isNumeric(used) || toNumber(used) <= found)
        return;
    warnAbout(site.glbErrors,
        u"Zarvello has detected %1 in communication with the main Cabinet - "
        "All IP connectivity must be operational before extracting the LOG file"_s.arg(
            found == 0 ? u"no IP cabinet"_s : u"only %1 IP cabinet(s)"_s.arg(found)));
}

}

void ReadIpCabinets(const QString &logFile, LoadedSite &site)
{
    readCabinets(logFile, 279, [&](LogFile &log) {
        if (!log.findSection(u"ISS"))
            log.fail(u"LD 22 not found - unable to identify IP Cabinets");
        // The print is read to its end before the first cabinet is opened, so a bad number fails
        // with the slots unchanged.
        for (const int cabinet : connectedCabinets(log, [&log] { return log.nextInSection(); })) {
            openIpCabinet(cabinet, site.glbSysModel, site.glbCabinetSlots);
            site.glbCabinets.at(cabinet).lgPresent = true;
        }
        // Has to follow the loop, because it counts the slots opened there.
        if (site.glbSysModel == Z1)
            compareWithLicences(site);
    });
}

void ReadIpCabinetsLd22(const QString &captureFile, QList<tCabinetSlot> &cabinetSlots)
{
    readCabinets(captureFile, 278, [&](LogFile &log) {
        if (!log.SeekLogMarkers({u"LD|22"_s}))
            log.fail(u"LD 22 not found - unable to identify IP Cabinets");
        // Sought from where LD 22 was found, so the order of the two searches matters.
        if (!log.SeekLogMarkers({u"REQ|ISS"_s}))
            log.fail(u"REQ ISS (LD 22) not found - unable to identify IP Cabinets");
        const auto nextLine = [&log] {
            const auto line = log.next();
            if (!line || !line->contains("REQ"_L1))
                return line;
            // connectedCabinets may ask again after the end, once for a state and once for the
            // next cabinet. With the prompt put back, it meets the same end each time.
            log.putBack();
            return std::optional<QString>();
        };
        for (const int cabinet : connectedCabinets(log, nextLine))
            openIpCabinet(cabinet, Z1, cabinetSlots); // the switch is asked for every slot
    });
}
