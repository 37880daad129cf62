/*
 * Counts DECT telephones, DECT visitors and virtual office sets from a marked LOG file.
 * readTelephones turns the prints of one type into records, and countUnits and countVisitors raise
 * from these the counters of a gateway and of its slot. The sums are then held against the
 * licences in use; too few telephones pass only where a gateway is out of reach. Counters are
 * raised but not reset here, so the gateway table must be filled and its counts zero beforehand.
 */
#include "app/common/logfile.h"
#include "app/logread/qn6000/gateways.h"
#include "app/logread/qn6000/portcounts.h"
#include "platform/text/text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

struct Telephone {
    CardTn tn;
    bool isOnPhantomLoop;
    bool isDect = false;
    bool isForVisitors = false;
    CardTn wirelessCard = {}; // of a telephone on a phantom loop
};

/// Reads the telephones of a type in a section. Only those on phantom and virtual loops can be wireless.
QList<Telephone> readTelephones(LogFile &log, const QString &type)
{
    QList<Telephone> telephones;
    // A type that is not found before the next section mark gives an empty list, not a failure.
    if (!log.SeekLogMarkersUntil(SectionMark.toString(), {u"TYPE|"_s + type}))
        return telephones;
    while (const auto line = log.nextInSection()) {
        const auto has = [text = line->toUpper()](QLatin1StringView word) { return text.contains(word); };
        // Such a TN line opens a new record, and the lines below it fill in the last one. Lines
        // ahead of the first record belong to no telephone and are skipped.
        if (has("TN "_L1) && (has(" PHANTOM"_L1) || has(" VIRTUAL"_L1)))
            telephones.append({.tn = CardTn::in(*line), .isOnPhantomLoop = has(" PHANTOM"_L1)});
        else if (telephones.isEmpty())
            continue;
        else if (has("WTYP"_L1) && has("DECT"_L1))
            telephones.last().isDect = true;
        else if (has("VSIT"_L1) && has("YES"_L1))
            telephones.last().isForVisitors = true;
        else if (line->startsWith("DMC"_L1))
            telephones.last().wirelessCard = CardTn(line->mid(3));
    }
    return telephones;
}

bool isComplete(const CardTn &tn)
{
    return isNumeric(tn.superloop) && isNumeric(tn.shelf) && isNumeric(tn.card);
}

[[noreturn]] void failOnTn(const LogFile &log, const CardTn &tn, QStringView kind)
{
    log.fail(
        u"DECT Visitors calculation (LD 20 - DCS): Unrecognized TN configuration detected: \r%1 is not a valid %2"_s
            .arg(tn.gateway(), kind));
}

tGatewayShelf &gatewayOf(const LogFile &log, const CardTn &tn, QList<tGatewayShelf> &gateways)
{
    // An incomplete TN and one outside the table end in the same failure, so the caller gets a
    // valid reference. It points into the list, which must not grow while it is in use.
    tGatewayShelf *gateway = isComplete(tn) ? findGateway(gateways, tn) : nullptr;
    if (!gateway)
        failOnTn(log, tn, u"TN");
    return *gateway;
}

void countUnits(LogFile &log, const QString &type, QList<tGatewayShelf> &gateways)
{
    for (const Telephone &telephone : readTelephones(log, type)) {
        // Looked up ahead of the DECT test, so that a wrong TN stops the count even if the
        // telephone is not DECT.
        tGatewayShelf &gateway = gatewayOf(log, telephone.tn, gateways);
        if (!telephone.isDect)
            continue;
        ++gateway.iDectUnits;
        // The card number is itself the index: a telephone on card 5 counts in aSlots[5].
        ++checkedItem(gateway.aSlots, toInt32(toNumber(telephone.tn.card))).iDectUnits;
    }
}

void countVisitors(LogFile &log, QList<tGatewayShelf> &gateways)
{
    for (const Telephone &telephone : readTelephones(log, u"DCS"_s)) {
        if (!telephone.isOnPhantomLoop)
            continue;
        const tGatewayShelf *phantom = findGateway(gateways, telephone.tn);
        const CardTn &card = telephone.wirelessCard;
        const bool hasCard = !card.superloop.isEmpty();
        // The telephone's own TN must be on a phantom gateway, while its DMC line names the real
        // card. Without a DMC line the telephone is left uncounted; a card with a superloop but no
        // numeric shelf or card number fails.
        if (!phantom || !phantom->bPhantom || (hasCard && !isComplete(card)))
            failOnTn(log, telephone.tn, u"Phantom TN");
        if (!hasCard)
            continue;
        tGatewayShelf &gateway = gatewayOf(log, card, gateways);
        if (!telephone.isDect || !telephone.isForVisitors)
            continue;
        ++gateway.iDectVisitors;
        ++checkedItem(gateway.aSlots, toInt32(toNumber(card.card))).iDectVisitors;
    }
}

/// Over all gateways: what is on one that is down has its licences, too.
int sumOf(const QList<tGatewayShelf> &gateways, int tGatewayShelf::*count)
{
    int sum = 0;
    for (const tGatewayShelf &gateway : gateways)
        sum += gateway.*count;
    return sum;
}

/// The extraction doesn't ask a gateway that is down, so some of the licensed telephones may be missing.
bool agrees(int licences, const QList<tGatewayShelf> &gateways, int tGatewayShelf::*count)
{
    const int sum = sumOf(gateways, count);
    // With 12 licences a sum of 12 passes, 10 passes only if a gateway is out of reach, and 13
    // fails either way.
    return sum == licences || (sum < licences && std::ranges::any_of(gateways, isOutOfReach));
}

/// No more than two gateways may have wireless telephones.
bool isOnTooMany(const QList<tGatewayShelf> &gateways, int tGatewayShelf::*count)
{
    return std::ranges::count_if(gateways, [count](const tGatewayShelf &gateway) {
        return isUp(gateway) && gateway.*count > 0;
    }) > 2;
}

}

void CountDectUnitsPerGateway(const QString &logFile, int usedLicences, QList<tGatewayShelf> &gateways)
{
    readLog(logFile, 538, [&](LogFile &log) {
        log.seekSection(u"DECT", u"count DECT sets per Media Gateway");
        countUnits(log, u"500"_s, gateways);
        // The DCS prints are added to the counts just made, so this has to follow countUnits.
        if (sumOf(gateways, &tGatewayShelf::iDectUnits) != usedLicences)
            CountDectUnitsFromDcsPrints(logFile, usedLicences, gateways);
        if (isOnTooMany(gateways, &tGatewayShelf::iDectUnits))
            log.fail(u"DECT units should not be configured on more than 2 Media Gateway");
    });
}

void CountDectUnitsFromDcsPrints(const QString &logFile, int usedLicences, QList<tGatewayShelf> &gateways)
{
    readLog(logFile, 538, [&](LogFile &log) {
        if (!log.findSection(u"VDECT"))
            log.fail(u"***LOGEXTRACT##DECT*** not found - unable to count DECT sets per Media Gateway");
        // The copy starts with the counts made so far. With 3 units in it and 5 more from DCS, 8
        // licences make the copy the result. With 9 licences it is dropped, and the 3 stand only
        // if a gateway is out of reach.
        QList<tGatewayShelf> withThese = gateways;
        countUnits(log, u"DCS"_s, withThese);
        if (sumOf(withThese, &tGatewayShelf::iDectUnits) == usedLicences)
            gateways = withThese;
        else if (!agrees(usedLicences, gateways, &tGatewayShelf::iDectUnits))
            log.fail(u"Invalid count of DECT units per Media Gateway");
    });
}

void CountDectVisitorsPerGateway(const QString &logFile, int usedLicences, QList<tGatewayShelf> &gateways)
{
    readLog(logFile, 539, [&](LogFile &log) {
        log.seekSection(u"VDECT", u"count DECT Visitors per Media Gateway");
        countVisitors(log, gateways);
        if (!agrees(usedLicences, gateways, &tGatewayShelf::iDectVisitors))
            log.fail(u"Invalid count of DECT Visitors per Media Gateway");
        if (isOnTooMany(gateways, &tGatewayShelf::iDectVisitors))
            log.fail(u"DECT Visitors should not be configured on more than 2 Media Gateways");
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
            // The line that opens a request is not counted itself. Later TYPE lines with the same
            // number are, until a REQ line with LTN or an asterisk closes the request.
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
