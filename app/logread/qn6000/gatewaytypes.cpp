/*
 * Finds out whether a site has media gateways and of which type each one is. Presence comes from
 * the list of links or, if the switch gives none, from the LD 22 print. Types come from the table
 * in that print, whose rows must match gateways already in the list. TakeTypesFromControllers then
 * fills in what is still NotSet from the card in slot 0, so it has to run after the table is read,
 * and WarnOfUnknownTypes reports what remains after that.
 */
#include "app/logread/qn6000/gatewaytypes.h"

#include "app/common/logfile.h"
#include "app/common/outoforder.h"
#include "app/common/state/codes.h"
#include "app/common/state/generics.h"
#include "app/common/words.h"
#include "app/logread/qn6000/gateways.h"
#include "app/logread/qn6000/gatewayslots.h"
#include "platform/text/text.h"

#include <algorithm>
#include <optional>
#include <QHash>

using namespace Qt::StringLiterals;

namespace {

/// A line of the link list that stands for a gateway. On a small system the link must be up.
bool isGatewayLink(const QString &line, int systemSize)
{
    // On a large system the state of the link does not matter: a line with any text behind "LINK "
    // stands for a gateway.
    if (systemSize == Large)
        return line.size() > 8 && line.startsWith("IPMG"_L1) && line.contains("LINK "_L1);
    constexpr QLatin1StringView gateway("MEDIA GATEWAY/EXPANSION CABINET");
    // The length picks the name to compare: a line of 31 characters or fewer cannot hold the long
    // title and a state, so it is tested for "IP EXP." instead.
    const QLatin1StringView name = line.size() > gateway.size() ? gateway : "IP EXP."_L1;
    return systemSize == Small && line.startsWith(name) && line.endsWith("LINK UP"_L1);
}

/// No value: the switch does not list its links.
std::optional<bool> isGatewayLinked(LogFile &log, int systemSize)
{
    const auto answer = log.next();
    if (answer && (isRefusal(*answer) || answer->startsWith(u'.'))) // the next command
        return {};
    // The line just read may already be a row of the list, so it has to be read again by the loop.
    log.putBack();
    while (const auto line = log.next()) {
        if (isGatewayLink(trimBlanks(*line).toUpper(), systemSize))
            return true;
        if (line->contains(u'>'))
            break;
    }
    return false;
}

bool isTypeTable(const QString &line)
{
    const QString titles = line.toUpper();
    return titles.contains("IPMG"_L1) && titles.contains("TYPE"_L1) && titles.contains("CSP/SW"_L1);
}

/// Switches without a list of links name their gateways beside the software version.
bool isGatewayListed(LogFile &log, int systemSize)
{
    // The search for the link list has moved the position, and LD 22 may stand ahead of it.
    log.rewind();
    if (!log.SeekLogMarkers({u"LD|22"_s}))
        log.fail(u"LD 22 not found - unable to determine CallServer/Media Gateway existence");
    if (!log.SeekLogMarkers({u"REQ|ISS"_s}))
        log.fail(u"LD 22 - ISS not found - unable to determine CallServer/Media Gateway existence");

    const QStringView end = systemSize == Small ? SectionMark : QStringView(u"REQ");
    // A small system is searched up to the next section mark, others up to the next REQ. A hit
    // counts only if the log goes on behind it.
    for (auto line = log.next(); line && !line->contains(end); line = log.next())
        if (line->contains("MEDIA GATEWAY"_L1, Qt::CaseInsensitive) || isTypeTable(*line)
            || (systemSize == Small && line->contains("CALL SERVER/MAIN CAB"_L1, Qt::CaseInsensitive)))
            return !log.atEnd();
    return false;
}

bool isMainCabinetUnused(const QStringList &unusedCardSlots)
{
    const auto isUnused = [&](int slot) {
        return std::ranges::any_of(
            unusedCardSlots, [slot](const QString &unused) { return leadingNumber(unused) == slot; });
    };
    // Each of the slots 1 to 10 must be in the list; if slot 7 alone is missing, the cabinet
    // counts as used. Entries are compared by their leading number.
    for (int slot = 1; slot <= 10; ++slot)
        if (!isUnused(slot))
            return false;
    return true;
}

/// Reads a row like "004 0  MGC   GC07".
void readType(const LogFile &log, const QString &row, QList<tGatewayShelf> &gateways)
{
    static const QHash<QString, int> types = {{u"SSC"_s, eGatewayType::SSC}, {u"MGC"_s, eGatewayType::MGC},
        {u"MGX"_s, eGatewayType::MGX}, {u"MGS"_s, eGatewayType::MGS}};

    // In the row "004 0  MGC   GC07" the superloop is 004, the shelf 0, and the type lands where a
    // TN has its card.
    const CardTn tn(row);
    if (!isNumeric(tn.superloop) || !isNumeric(tn.shelf))
        log.fail(u"Error reading LD 22/ISS section: Invalid TN found");
    const QString &type = tn.card; // the word behind the shelf
    if (!types.contains(type))
        log.fail(u"Error reading LD 22/ISS section: Invalid MG Type");
    tGatewayShelf *gateway = findGateway(gateways, tn);
    if (!gateway)
        log.fail(u"Error reading LD 22/ISS section: Invalid TN number found");
    // An SSC is set up by makeSsc, while the other types only need the field.
    if (types[type] == eGatewayType::SSC)
        makeSsc(*gateway);
    else
        gateway->lgGatewayType = types[type];
}

/// Only gateways with an MGC or an MGX are asked for their controllers. The others of older systems have an SSC.
int typeWithController(const QString &card, const QString &generic, const PartCodes &codes)
{
    if (card.isEmpty())
        return listsGatewayControllers(generic) ? eGatewayType::NotSet : eGatewayType::SSC;
    if (!card.startsWith(codes.PartCodePrefix)) // it has not answered
        return eGatewayType::NotSet;
    if (card.startsWith(codes.SscCpuEngCode))
        return eGatewayType::SSC;
    // The last case takes in the rest: a card with the part code prefix that is neither SSC nor
    // MGX counts as an MGC.
    return card.startsWith(codes.MGXpecEngCode) ? eGatewayType::MGX : eGatewayType::MGC;
}

}

bool DetectGatewayPresence(const QString &captureFile, int systemSize, const QStringList &unusedCardSlots)
{
    return readLog(captureFile, 506, [&](LogFile &log) {
        std::optional<bool> isLinked;
        if (log.SeekLogMarkers({u"LD|135"_s, u"STAT|IPL"_s}))
            isLinked = isGatewayLinked(log, systemSize);
        // isLinked has no value if the command is not in the capture or was refused. A list
        // without a gateway is an answer, and LD 22 is then not consulted.
        const bool isPresent = isLinked ? *isLinked : isGatewayListed(log, systemSize);
        return isPresent && (systemSize != Small || isMainCabinetUnused(unusedCardSlots));
    });
}

void ReadGatewayTypesLd22(const QString &captureFile, QList<tGatewayShelf> &gateways)
{
    readLog(captureFile, 531, [&](LogFile &log) {
        if (!log.find(u"VERSION ", Qt::CaseSensitive))
            log.fail(u"Error reading LD 22/ISS section");
        auto line = log.next();
        while (line && !isTypeTable(*line))
            line = log.next();
        // If the table was not found, line is empty here and the types stay as they are. Otherwise
        // each line up to REQ must be a valid row, or the read fails.
        while (line && (line = log.next()) && !trimBlanks(*line).startsWith("REQ"_L1))
            readType(log, *line, gateways);
    });
}

void ReadGatewayTypes(const QString &logFile, QList<tGatewayShelf> &gateways)
{
    readLog(logFile, 532, [&](LogFile &log) {
        log.seekSection(u"ISS", u"get S\\W Release");
        std::optional<QString> line;
        do {
            line = log.nextInSection();
            // The end of the section without a table is accepted and leaves the types unset; only
            // the end of the whole log is a failure.
            if (!line && log.atEnd())
                log.fail(u"Error reading LD 22/ISS section for MG Type");
        } while (line && !isTypeTable(*line));
        while (line && (line = log.nextInSection()))
            readType(log, *line, gateways);
    });
}

void TakeTypesFromControllers(const PartCodes &codes, LoadedSite &site)
{
    QStringList freeSlots; // that only an SSC has
    for (tGatewayShelf &gateway : site.glbGatewayShelves) {
        // A type that the switch has told takes precedence over the controller.
        if (!isUp(gateway) || gateway.lgGatewayType != eGatewayType::NotSet)
            continue;
        const QString &controller = gateway.aSlots[0].sCard;
        gateway.lgGatewayType = typeWithController(controller, site.glbSysGeneric, codes);
        // An SSC concluded from an empty controller slot ends here. Only one whose card shows the
        // code is set up by makeSsc and has its slots 5 and 6 looked up among the unused cards.
        if (!controller.startsWith(codes.SscCpuEngCode))
            continue;
        makeSsc(gateway);
        for (const int slot : {5, 6})
            if (const QString place = slotPosition(gateway, slot); site.glbUnusedCardSlots.contains(place))
                freeSlots.append(place);
    }
    CheckUnusedCardList(freeSlots, site.glbGatewayShelves);
}

void WarnOfUnknownTypes(const QList<tGatewayShelf> &gateways, QStringList &warnings)
{
    QStringList places;
    // Gateways that are down are left out. The others share a single warning, in which superloop
    // 004 with shelf 0 reads "004 0".
    for (const tGatewayShelf &gateway : gateways)
        if (isUp(gateway) && gateway.lgGatewayType == eGatewayType::NotSet)
            places.append(gateway.sSuperloop + u' ' + gateway.sShelf);
    if (!places.isEmpty())
        warnAbout(warnings,
            u"The LOG file does not tell the type of these Media Gateways: %1\r"
            "    The Site Survey and the order lack the codes of their modules"_s.arg(places.join(u", ")));
}
