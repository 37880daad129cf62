/*
 * Matches the link lines of the LINKS section with the known media gateways and sets their states.
 * The lines are all parsed before a gateway is touched, so a malformed line fails while the old
 * states still stand. Then the gateways are set to down, the links raise those that are up, and a
 * last pass looks for gateways that no line named.
 */
#include "app/logread/cards/gatewaylinks.h"

#include "app/common/logfile.h"
#include "app/common/outoforder.h"
#include "app/common/state/codes.h"
#include "app/common/words.h"
#include "app/logread/qn6000/gateways.h"
#include "platform/text/text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

/// "IPMG 004 0: LINK UP" names a gateway by superloop and shelf, "IPMG 3 : LINK UP" by its own number.
struct LinkLine {
    QString number;
    QString shelf; // empty: the number is the gateway's own
    QString state;

    QString gateway() const { return shelf.isEmpty() ? number : number + u' ' + shelf; }

    bool names(const tGatewayShelf &candidate) const
    {
        // Compared as numbers, so "004" in the print fits a superloop stored as "4".
        const auto isSame = [](const QString &a, const QString &b) { return leadingNumber(a) == leadingNumber(b); };
        return shelf.isEmpty() ? isSame(number, candidate.sModuleNo)
                               : isSame(number, candidate.sSuperloop) && isSame(shelf, candidate.sShelf);
    }
};

LinkLine parseLink(const LogFile &log, const QString &line)
{
    QString text = line.mid(line.indexOf("IPMG"_L1) + 4);
    LinkLine link;
    link.number = takeWord(text);
    if (!isNumeric(link.number))
        log.fail(u"LD 135 - STAT IPL: Media Gateway number not found");
    link.shelf = leadingDigits(text);
    // After "IPMG 3 " a colon must follow. Anything else that is not a digit means that the line
    // has neither of the two forms.
    if (link.shelf.isEmpty() && !text.startsWith(u':'))
        log.fail(u"LD 135 - STAT IPL: Media Gateway identifier not found");
    const auto isSeparator = [](QChar character) { return character == u':' || character == u' '; };
    // Skips the shelf and the separators behind it: "0: LINK UP" leaves "LINK UP", which the
    // caller compares from the start.
    link.state = text.mid(std::find_if_not(text.begin() + link.shelf.size(), text.end(), isSeparator) - text.begin());
    return link;
}

}

void ReadGatewayLinks(const QString &logFile, QList<tGatewayShelf> &gateways, QStringList &warnings)
{
    readLog(logFile, 529, [&](LogFile &log) {
        log.seekSection(u"LINKS", u"read the states of the Media Gateway links");
        QList<LinkLine> links;
        while (const auto line = log.nextInSection())
            if (line->contains("IPMG"_L1))
                links.append(parseLink(log, *line));
        if (links.isEmpty()) // their addresses have told which gateways are there
            return warnOfUnknown(warnings, u"LD 135 / STAT IPL"_s, u"which Media Gateways are down");

        // Down is the starting point, so a gateway that no link line names ends up down as well.
        for (tGatewayShelf &gateway : gateways)
            gateway.lgStatus = eGatewayStatus::Down;
        for (const LinkLine &link : std::as_const(links)) {
            const auto gateway = std::ranges::find_if(
                gateways, [&link](const tGatewayShelf &candidate) { return link.names(candidate); });
            if (gateway == gateways.end()) {
                // A link on the alternate may name a gateway that isn't in the list, and is passed
                // over. Other unknown numbers end the reading.
                if (!link.state.contains("ON ALTERNATE"_L1))
                    log.fail(u"LD 135 - STAT IPL: Unknown Media Gateway number: IPMG#"_s + link.gateway());
                continue;
            }
            gateway->lgStatus = link.state.startsWith("LINK UP"_L1) ? eGatewayStatus::Up : eGatewayStatus::Down;
            if (!isUp(*gateway))
                warnAbout(warnings,
                    u"Media Gateway #%1 link is down (TN = %2 %3)\r"
                    "    This module configuration will be excluded from the system report"_s.arg(
                        link.gateway(), gateway->sSuperloop, gateway->sShelf));
        }
        // Gateways with a link line were dealt with above, so only those without one can get this
        // warning.
        for (const tGatewayShelf &gateway : std::as_const(gateways))
            if (isOutOfReach(gateway)
                && std::ranges::none_of(links, [&gateway](const LinkLine &link) { return link.names(gateway); }))
                warnOutOfOrder(warnings, {u"Media Gateway %1 %2"_s.arg(gateway.sSuperloop, gateway.sShelf)},
                    u"all cards there - Check the quantities of their ports");
    });
}
