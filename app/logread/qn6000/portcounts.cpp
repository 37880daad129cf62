/*
 * Goes through the port prints of the log and books what it finds on gateways and their slots. For
 * RAN CON, MUS CON and DSP, readPorts looks for a terminal number that names a gateway,
 * readGatewayPorts takes the ports up to the end of that gateway's print, and a callback does the
 * booking. DtrCounter reads the DTR print by itself, because a unit there is spread over several
 * lines. Music connections take a second step, in which spreadLicences turns the counted ports
 * into licences. WarnOfUncountedPorts compares the gateway totals with the used licences, so it
 * has to run after the counts.
 */
#include "app/logread/qn6000/portcounts.h"

#include "app/common/logfile.h"
#include "app/common/outoforder.h"
#include "app/common/state/codes.h"
#include "app/common/words.h"
#include "app/logread/qn6000/gateways.h"
#include "platform/text/text.h"

#include <algorithm>
#include <functional>
#include <limits>
#include <QHash>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

/// A print that lists ports by the line of their terminal number, "TN   004 0 05 00", and lines of what they are.
struct PortPrint {
    int errorNumber;
    QStringView section;
    QLatin1StringView type; // that the print was asked for
    QLatin1StringView ports; // what failures call them
    QLatin1StringView invalidCard = "Invalid Card information for for"_L1;
};

// What a TakePort callback gets. The card has been read by then, even for a gateway that is down,
// so callbacks must test the gateway before they book anything.
struct Port {
    tGatewayShelf *gateway; // null: it is down
    QString place; // of the gateway, for failures
    int card;
    QString line; // the one that shows what it is
};

/// The card of a port, whose terminal number must have been read.
int cardOf(const LogFile &log, const PortPrint &print, const QString &tnLine, const QString &gateway)
{
    // Does not return: the lines below rely on a terminal number that is there and a card that is
    // numeric.
    const auto fail = [&](QLatin1StringView cause) {
        log.fail(u"%1 %2 port on Mediagateway %3"_s.arg(cause, print.ports, gateway));
    };
    if (tnLine.isEmpty())
        fail("No Card information identified for"_L1);
    // Counted from one, the card of "TN   004 0 05 00" starts at the twelfth character, which
    // gives "05" and so 5. This holds only for a trimmed line, since leading blanks would shift
    // the columns.
    const QString card = columns(tnLine, 12, 2);
    if (!isNumeric(card))
        fail(print.invalidCard);
    return toInt32(toNumber(card));
}

// Tested after the port itself, so a line that is a port and also has one of these marks is still
// handed out.
bool endsPrint(const QString &line)
{
    return line.contains("REQ"_L1) || line.contains("END"_L1) || line.contains("**"_L1) || line.contains("PRT"_L1);
}

using IsPort = std::function<bool(const QString &line)>;
using TakePort = std::function<void(const Port &port)>;

// The caller has already consumed the line that named the gateway. A port therefore needs a
// terminal number line of its own behind it, or cardOf fails.
void readGatewayPorts(LogFile &log, const PortPrint &print, const CardTn &tn, tGatewayShelf *gateway,
    const IsPort &isPort, const TakePort &takePort)
{
    const QString tnBegin = u"TN   "_s + tn.gateway();
    QString tnLine;
    while (const auto line = log.nextInSection()) {
        if (line->contains(tnBegin))
            tnLine = trimBlanks(*line);
        if (isPort(*line)) {
            takePort({gateway, tn.gateway(), cardOf(log, print, tnLine, tn.gateway()), trimBlanks(*line)});
            // Each terminal number serves one port. Without this, a port whose own number is
            // missing would be booked on the card of the port before it.
            tnLine.clear();
        }
        if (endsPrint(*line))
            return;
    }
}

/// Hands out the ports of all gateways. The switch was asked about one after another.
void readPorts(const QString &logFile, const PortPrint &print, QList<tGatewayShelf> &gateways, const IsPort &isPort,
    const TakePort &takePort)
{
    readLog(logFile, print.errorNumber, [&](LogFile &log) {
        const QString purpose = u"count %1 per Media Gateway"_s.arg(print.ports);
        log.seekSection(print.section, purpose);
        if (!log.SeekLogMarkers({u"TYPE:|"_s + print.type}))
            log.fail(u"LD 20 - TYPE %1 command not found - unable to %2"_s.arg(print.type, purpose));
        while (const auto line = log.nextInSection()) {
            const CardTn tn = CardTn::in(*line);
            if (tn.superloop.isEmpty())
                continue;
            // Two lookups with different meanings: a gateway that is not in the table fails, while
            // one that is down yields null below. Its print is still read to the end, so that its
            // lines are not taken for those of the next gateway.
            if (!findGateway(gateways, tn))
                log.fail(u"LD 20 - %1 calculation: Unrecognized TN configuration detected: %2"_s.arg(
                    print.type, tn.gateway()));
            readGatewayPorts(log, print, tn, findGatewayInUse(gateways, tn), isPort, takePort);
        }
    });
}

/// A test for lines like "TYPE VGW".
IsPort isOfType(QLatin1StringView type)
{
    // The view is captured, not its text, and the function outlives this call. Pass literals or
    // other text that lasts as long.
    return [type](const QString &line) { return line.contains("TYPE"_L1) && line.contains(type); };
}

/// Gives every port its share of the licences, and what is left to the first ones.
void spreadLicences(int licences, int ports, QList<tGatewayShelf> &gateways)
{
    // The caller must rule out zero ports. With 10 licences on 4 ports the share is 2 and the rest
    // 2: a first slot with 3 ports gets 3 * 2 + 2 = 8, a second with 1 port gets 2.
    const int share = licences / ports;
    int rest = licences % ports;
    for (tGatewayShelf &gateway : gateways) {
        if (!isUp(gateway))
            continue;
        gateway.iMusCon = 0;
        for (tGatewaySlot &slot : gateway.aSlots) {
            // At most one extra licence for each port of the slot. The rest is smaller than the
            // number of ports, so one round is enough.
            const int extra = std::min(rest, slot.iMusConPorts);
            slot.iMusConPorts = slot.iMusConPorts * share + extra;
            rest -= extra;
            gateway.iMusCon += slot.iMusConPorts;
        }
    }
}

// A unit on card 12 counts in slot 0 and on each board whose port is 11 to 13. A unit on card 5
// counts in slot 5 and on a board at port 5, provided that board has a card name.
void addDspUnit(int card, tGatewayShelf &gateway)
{
    // Units on the daughterboards' ports belong to the controller. Both boards show all of them.
    const auto isBoardPort = [](int port) { return port >= 11 && port <= 13; };
    ++gateway.iDspAvailable;
    ++checkedItem(gateway.aSlots, isBoardPort(card) ? 0 : card).iDspPorts;
    for (tGatewayDaughterboard &board : gateway.aDaughterboards)
        if (isBoardPort(card) ? isBoardPort(board.iPort) : board.iPort == card && !board.sCard.isEmpty())
            ++board.iDspCount;
}

// Counts the DTR units page by page. It keeps references, so the log and the site must outlive it,
// and the log must already stand behind the DTR command, where seekDtrCommand leaves it.
class DtrCounter {
public:
    DtrCounter(LogFile &log, LoadedSite &site)
        : m_log(log)
        , m_site(site)
    {
    }

    void read()
    {
        while (!m_log.atEnd() && findPage())
            readPage();
    }

private:
    static constexpr PortPrint print = {524, u"DTR", "DTR"_L1, "DTR"_L1};

    bool findPage()
    {
        while (const auto line = m_log.nextInSection())
            if (trimBlanks(*line) == u"PAGE")
                return true;
        // Reaching the end of the file in search of a page is a failure. Reaching the end of the
        // section just ends the count.
        if (m_log.atEnd())
            m_log.fail(u"LD 20 - TYPE DTR command : PAGE not found - unable to count DTR per Media Gateway");
        return false;
    }

    /// A unit has three lines: its terminal number, "TYPE DTR" and "CDEN 8D", the density of its card.
    void readPage()
    {
        QString tnLine;
        // Marks that no DTR unit is open. A card read from two digits cannot have this value.
        constexpr int unknown = std::numeric_limits<int>::min();
        int card = unknown;
        while (const auto line = m_log.nextInSection()) {
            const QString text = trimBlanks(*line);
            // Ends this page only; read() then looks for the next one.
            if (text.startsWith("SCH"_L1) || text == u"NACT") // a message of the switch, or its last line
                return;
            // A line with nothing but "TN" carries no number and leaves the former unit in place.
            if (line->contains("TN "_L1) && text.size() > 2) {
                tnLine = text;
                m_tn = CardTn::in(text);
                // A unit without a CDEN line must not pass its card on to the next one, which may
                // be of another type.
                card = unknown;
            } else if (line->contains("TYPE"_L1) && line->contains("DTR"_L1)) {
                card = cardOf(m_log, print, tnLine, m_tn.gateway());
            } else if (line->contains("CDEN"_L1) && card != unknown) {
                // The density is checked for every DTR unit, also where countUnit makes no use of
                // it afterwards.
                countUnit(m_tn, card, densityOf(m_tn, text));
                tnLine.clear();
                card = unknown;
            }
        }
    }

    int densityOf(const CardTn &tn, const QString &line) const
    {
        static const QHash<QString, int> densities = {{u"SD"_s, 1}, {u"DD"_s, 2}, {u"4D"_s, 4}, {u"8D"_s, 8}};
        // The last two characters, so the line must come trimmed: "CDEN 8D" gives "8D" and thus 8
        // units.
        const QString density = line.right(2);
        if (!densities.contains(density))
            m_log.fail(u"Invalid Density found for DTR Card %1 %2 : %3"_s.arg(tn.gateway(), tn.card, density));
        return densities[density];
    }

    void countUnit(const CardTn &tn, int card, int density)
    {
        if (m_site.glbSysModel == QN)
            countOnGateway(tn, card, density);
        else if (!m_site.glbShelves.isEmpty()) // unknown without the prints of the controllers
            countOnShelf(tn, card);
    }

    void countOnGateway(const CardTn &tn, int card, int density)
    {
        if (!findGateway(m_site.glbGatewayShelves, tn))
            m_log.fail(u"LD 20 - DTR count: Unrecognized TN configuration detected: "_s + tn.gateway());
        tGatewayShelf *gateway = findGatewayInUse(m_site.glbGatewayShelves, tn);
        if (!gateway)
            return;
        // Units on cards 14 and 15 are booked on slot 0 with a fixed capacity of 16, whatever
        // their density says.
        const bool isOnController = card == 14 || card == 15;
        tGatewaySlot &slot = checkedItem(gateway->aSlots, isOnController ? 0 : card);
        // Set, not added, because each unit of a card repeats the density. Three units on an 8D
        // card leave a capacity of 8 and 3 ports.
        slot.iDtrCapacity = isOnController ? 16 : density;
        ++slot.iDtrPorts;
    }

    /// The controller of a superloop's shelf tells the module. Other loops have up to four shelves, and no modules.
    void countOnShelf(const CardTn &tn, int card)
    {
        // For superloop 4 and shelf 1, sModule1 is looked up. If it says 2, the unit is counted in
        // that slot of shelf entry 2. A module that is not numeric does not match, so the
        // conversion below has a number to work on.
        const double number = leadingNumber(tn.superloop);
        const double shelf = leadingNumber(tn.shelf);
        const auto module = shelf == 0 ? &tSuperloop::sModule0 : &tSuperloop::sModule1;
        const auto superloop = std::ranges::find_if(m_site.glbSuperloops, [&](const tSuperloop &candidate) {
            return candidate.iSuperloop == number && shelf <= 1 && isNumeric(candidate.*module);
        });
        if (superloop != m_site.glbSuperloops.end()) {
            tShelf &cards = checkedItem(m_site.glbShelves, toInt32(toNumber((*superloop).*module)));
            ++checkedItem(cards.aSlots, card).iDtrPortCount;
            return;
        }
        const auto isThisLoop = [number](const tLoop &loop) {
            return loop.isForTelephones() && leadingNumber(loop.sLoopNumber) == number;
        };
        // Nothing is counted for such a loop. The place is merely checked: the shelf must be 0 to
        // 3 and the loop must be one for telephones.
        if (shelf > 3 || std::ranges::none_of(m_site.glbLoops, isThisLoop))
            failOnPlace(tn);
    }

    [[noreturn]] void failOnPlace(const CardTn &tn) const
    {
        m_log.fail(u"LD 20 - DTR count: Invalid TN configuration detected: "_s + tn.gateway());
    }

    LogFile &m_log;
    LoadedSite &m_site;
    CardTn m_tn; // read last; a failure on the next page still names it
};

/// Up to release 18 the command may stand there without its colon, on one of the first two lines.
void seekDtrCommand(LogFile &log, const QString &releaseMajor)
{
    log.seekSection(u"DTR", u"count DTR per Media Gateway");
    // The search for the marker moves the position, so the second attempt has to start from here
    // again.
    const qint64 section = log.position();
    if (log.SeekLogMarkers({u"TYPE:|DTR"_s}))
        return;
    log.seek(section);
    for (int line = 0; line < 2 && leadingNumber(releaseMajor) <= 18; ++line)
        if (const QString text = log.readLine(); text.contains("TYPE"_L1) && text.contains("DTR"_L1))
            return;
    log.fail(u"LD 20 - TYPE DTR command not found - unable to count DTR per Media Gateway");
}

// What the cards could still take: a capacity of 8 with 3 ports adds 5. Slot 0 is left out, and
// with it the units of cards 14 and 15.
int freeDtrPorts(const tGatewayShelf &gateway)
{
    int ports = 0;
    for (std::size_t slot = 1; slot < gateway.aSlots.size(); ++slot)
        ports += gateway.aSlots[slot].iDtrCapacity - gateway.aSlots[slot].iDtrPorts;
    return ports;
}

}

// One port line may stand for several connections: "CONN 004" adds 4 to the gateway and to the
// slot. The counts are added to what is there, so a second run would double them.
void CountRanConPerGateway(const QString &logFile, QList<tGatewayShelf> &gateways)
{
    const PortPrint print = {514, u"RANCON", "RAN"_L1, "RAN CON"_L1, "Invalid Card information for"_L1};
    const auto isPort = [](const QString &line) { return trimBlanks(line).startsWith("CONN"_L1); };
    readPorts(logFile, print, gateways, isPort, [](const Port &port) {
        static const QRegularExpression numberAtEnd(u"[0-9]+$"_s); // of "CONN 004"
        const QString connections = numberAtEnd.match(port.line).captured();
        // Comes before the test for the gateway, so a malformed line fails even where the gateway
        // is down.
        if (connections.isEmpty())
            throw Error::own(514, u"Invalid number of connection for RAN CON port on Mediagateway "_s + port.place);
        if (!port.gateway)
            return;
        const int count = toInt32(toNumber(connections));
        port.gateway->iRanCon += count;
        checkedItem(port.gateway->aSlots, port.card).iRanConPorts += count;
    });
}

// The slots' iMusConPorts has two meanings in turn: ports while the print is read, licences after
// spreadLicences.
void CountMusConPerGateway(
    const QString &logFile, int usedLicences, QList<tGatewayShelf> &gateways, QStringList &warnings)
{
    int ports = 0;
    readPorts(logFile, {515, u"MUSCON", "MUS"_L1, "MUS CON"_L1}, gateways, isOfType("MUS"_L1), [&](const Port &port) {
        // Ports of gateways that are down count as well. They take up their share of the licences,
        // which then appears on no gateway and can be reported by WarnOfUncountedPorts.
        ++ports;
        if (port.gateway)
            ++checkedItem(port.gateway->aSlots, port.card).iMusConPorts;
    });
    // Also keeps spreadLicences from dividing by zero.
    if (ports == 0)
        return;
    if (usedLicences > 0)
        warnAbout(warnings,
            u"MUS CON are calculated by splitting consumed licenses\r    across the configured ports on the system");
    spreadLicences(usedLicences, ports, gateways);
}

void CountDspPerGateway(const QString &logFile, const PartCodes &codes, LoadedSite &site)
{
    readPorts(
        logFile, {516, u"DSP", "VGW"_L1, "DSP"_L1}, site.glbGatewayShelves, isOfType("VGW"_L1), [&](const Port &port) {
            // The excluded text may stand anywhere in the card's name, not just at its start.
            if (!port.gateway
                || checkedItem(port.gateway->aSlots, port.card).sCard.contains(codes.DspExcludedCardPrefix))
                return;
            addDspUnit(port.card, *port.gateway);
            if (port.gateway->aSilentPorts.contains(port.card)) // then there is a daughterboard
                warnOfSilentCard(site.glbErrors, u"Daughterboard "_s + slotPosition(*port.gateway, port.card));
        });
}

void WarnOfUncountedPorts(LoadedSite &site)
{
    // Old extractions don't ask for the ports.
    if (!site.glbGeoRedMissing && std::ranges::none_of(site.glbGatewayShelves, isOutOfReach))
        return;
    QStringList missing;
    const auto compare = [&](Licence::Position licence, int tGatewayShelf::*ports, const QString &name) {
        // Starts from the used licences and takes off what each gateway within reach has. With 40
        // used and gateways of 24 and 10, 6 are reported; zero or less is passed over.
        double count = leadingNumber(checkedItem(site.glbISMs, licence)->sUsed);
        for (const tGatewayShelf &gateway : std::as_const(site.glbGatewayShelves))
            if (!isOutOfReach(gateway))
                count -= gateway.*ports;
        if (count > 0)
            missing.append(numberText(count) + u' ' + name);
    };
    compare(Licence::MusCon, &tGatewayShelf::iMusCon, u"music connections"_s);
    compare(Licence::DectUsers, &tGatewayShelf::iDectUnits, u"DECT units"_s);
    compare(Licence::DectVisitorUser, &tGatewayShelf::iDectVisitors, u"DECT visitors"_s);
    if (!missing.isEmpty())
        warnAbout(site.glbErrors,
            u"The Site Survey lacks %1\r    Their Media Gateways are down, or the LOG file does not name them"_s.arg(
                missing.join(u", ")));
}

void CountDtrPerGateway(const QString &logFile, LoadedSite &site)
{
    readLog(logFile, 524, [&](LogFile &log) {
        seekDtrCommand(log, site.glbReleaseMajor);
        // The command has been sought by now, so a log without it fails on small systems, too.
        if (site.glbSysSize != Large) // small systems have them on the processor
            return;
        DtrCounter(log, site).read();
        // Needs the finished counts of all pages, since each further unit lowers what is free.
        for (tGatewayShelf &gateway : site.glbGatewayShelves)
            if (isUp(gateway))
                gateway.iDtrAvailable = freeDtrPorts(gateway);
    });
}
