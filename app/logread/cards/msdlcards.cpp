/*
 * Loads two kinds of port cards from the LOG file into the site, both through readCardLog() and
 * readCardStatus() with a CardKind for each. TMDI cards are stored as they are read. MSDL cards
 * first get their group from the I/O devices where it is missing; then LoopJoiner follows their
 * D-channels to the loops and writes card codes into glbLoops and loop types into glbLoopMap. I/O
 * devices, loops and the loop map must therefore be in the site before ReadMsdlCards() runs.
 */
#include "app/logread/cards/msdlcards.h"

#include "app/common/state/codes.h"
#include "app/common/words.h"
#include "app/logread/cards/cardstatus.h"
#include "platform/text/text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// A device with this value in iDchl leads to no loop; join() passes over it.
constexpr int noLoop = 9999;

/// A place in a media gateway: "012 1 07".
QString findPlace(const QStringList &command)
{
    return isNumeric(command.value(0)) ? command.value(0) + u' ' + command.value(1) + u' ' + command.value(2)
                                       : QString();
}

/// A card number, "3 FULL", or a place.
QString findNumberOrPlace(const QStringList &command)
{
    // A first word is sure to exist here: value(1) is empty for a shorter command and does not
    // start with FULL.
    if (command.value(1).startsWith("FULL"_L1))
        return isNumeric(command[0]) ? command[0] : QString();
    return beginsWithDigit(command.value(1)) ? findPlace(command) : QString();
}

const CardKind &msdlKind()
{
    static const CardKind kind = {
        .name = u"MSDL"_s,
        .errorNumber = 312,
        .hasGroups = true,
        .portUses = {{u"DCH"_s, 1}, {u"SDI"_s, 2}, {u"AML"_s, 3}, {u"STA TTY"_s, 5}, {u"STA ADM"_s, 6},
            {u"STA SYS"_s, 7}, {u"STA"_s, 4}},
        .findCard = findNumberOrPlace,
    };
    return kind;
}

// These cards are named by their place alone, so findCard has no case for "3 FULL".
const CardKind &tmdiKind()
{
    static const CardKind kind = {
        .name = u"TMDI"_s,
        .errorNumber = 542,
        .hasGroups = false,
        .portUses = {{u"DCH"_s, 1}, {u"DITI"_s, 2}, {u"SRA"_s, 3}},
        .findCard = findPlace,
    };
    return kind;
}

/// Where a large Dravona does not print the group of a card, its devices have it. Small ones have one group only.
QString findGroup(const tMsdlCard &card, const LoadedSite &site)
{
    // A group that was read stands. On a small system "N/A" stays as well.
    if (card.sGroup != u"N/A" || !site.isLarge(Z1))
        return card.sGroup;
    // Only devices with a numeric group count, so one that shows "N/A" itself does not hide a
    // later one that knows the group.
    const auto device = std::ranges::find_if(site.glbIoDevices, [&card](const tIoDevice &candidate) {
        return candidate.iDnum == leadingNumber(card.sDnum) && candidate.sType == u"MSDL"
            && isNumeric(candidate.sGroup);
    });
    // Group 0 is the answer both when the loops do not exceed one group and when no device matches
    // the card.
    return site.glbMaxLoops > LoopsInGroup && device != site.glbIoDevices.end() ? device->sGroup : u"0"_s;
}

/// Loops whose card may have a D-channel daughterboard.
struct PriLoop {
    using Code = QString PartCodes::*;

    QLatin1StringView type;
    QLatin1StringView typeWithMsdl;
    Code cards[2]; // by the kind of daughterboard; none: stays as read
    Code cardsInGateways[2];
};

// For PRI2 with the first kind of daughterboard, setNetworkCard() leaves the card code as read,
// while setGatewayCard() sets Pri2LoopCardCodeA. PR30 has no codes at all, so in a gateway the
// text "PR30MSDL" becomes the card code.
constexpr PriLoop priLoops[] = {
    {"PRI"_L1, "PRIMSDL"_L1, {&PartCodes::PriLoopCardCodeA, &PartCodes::PriLoopCardCodeB},
        {&PartCodes::PriLoopCardCodeA, &PartCodes::PriLoopCardCodeB}},
    {"PRI2"_L1, "PRI2MSDL"_L1, {nullptr, &PartCodes::Pri2LoopCardCodeB},
        {&PartCodes::Pri2LoopCardCodeA, &PartCodes::Pri2LoopCardCodeB}},
    {"PR30"_L1, "PR30MSDL"_L1, {}, {}},
};

/// Joins MSDL cards to the loops that their D-channels serve. The switch names a card by its number, or by its place in
/// a media gateway.
class LoopJoiner {
public:
    LoopJoiner(const LogFile &log, const PartCodes &codes, SiteLoops &loops)
        : m_log(log)
        , m_codes(codes)
        , m_loops(loops)
    {
    }

    void join(tMsdlCard &card, const QList<tIoDevice> &devices)
    {
        // A card may serve several loops, so each D-channel that matches is joined in turn.
        for (const tIoDevice &device : devices)
            if (device.sDevice == u"DCH" && device.sType == u"MSDL" && device.iDchl != noLoop && isOn(card, device))
                joinLoop(card, device.iDchl);
    }

private:
    static bool hasPlace(const tMsdlCard &card) { return card.sDnum.contains(u' '); }

    static bool isOn(const tMsdlCard &card, const tIoDevice &device)
    {
        // A place such as "012 1 07" must equal sCard as a whole; number and group do not count
        // then.
        if (hasPlace(card))
            return device.sCard == card.sDnum;
        // A device without a group fits a card of any group: card 3 in group 1 takes device number
        // 3 with group "1" or "N/A".
        return device.iDnum == leadingNumber(card.sDnum) && (device.sGroup == card.sGroup || device.sGroup == u"N/A");
    }

    void joinLoop(tMsdlCard &card, int number)
    {
        const int kind = daughterboardKind(card.sCardId);
        const auto loop = std::ranges::find_if(m_loops.glbLoops,
            [number](const tLoop &candidate) { return leadingNumber(candidate.sLoopNumber) == number; });
        // Only a card that is no daughterboard and goes by its number may point to a loop that
        // does not exist. For the others failAt() does not return, so the iterator is valid behind
        // the check of kind.
        if (loop == m_loops.glbLoops.end() && (kind >= 0 || hasPlace(card)))
            failAt(number, {});
        if (kind < 0)
            return;
        if (hasPlace(card))
            setGatewayCard(*loop, number, kind);
        else
            setNetworkCard(*loop, number, kind);
        loop->sMsdlCardId = card.sCardId;
        card.bOnPriLoop = true;
    }

    /// 0 or 1, or -1 for a card of its own.
    int daughterboardKind(const QString &cardId) const
    {
        if (cardId.startsWith(m_codes.MsdlDaughterboardCodeA))
            return 0;
        return cardId.startsWith(m_codes.MsdlDaughterboardCodeB) ? 1 : -1;
    }

    /// The loop and the other one of its pair are on the same card. Only a large Dravona has a map of them.
    void setNetworkCard(tLoop &loop, int number, int kind)
    {
        auto &map = m_loops.glbLoopMap;
        const PriLoop &pri = findPriLoop(map.isEmpty() ? loop.sLoopType : checkedItem(map, number), number);
        // number ^ 1 flips the lowest bit: 12 gives 13, and 13 gives 12. If the map said "PRI",
        // both entries become "PRIMSDL". pri refers to the table and not to the map, so it
        // outlives this change.
        if (!map.isEmpty())
            checkedItem(map, number) = checkedItem(map, number ^ 1) = pri.typeWithMsdl;
        if (const auto code = pri.cards[kind])
            loop.sCardCode = m_codes.*code;
    }

    void setGatewayCard(tLoop &loop, int number, int kind) const
    {
        const PriLoop &pri = findPriLoop(loop.sLoopType, number);
        const auto code = pri.cardsInGateways[kind];
        loop.sCardCode = code ? m_codes.*code : QString(pri.typeWithMsdl);
    }

    const PriLoop &findPriLoop(const QString &type, int number) const
    {
        // Both types must match, because a second D-channel on the same pair of loops already
        // finds "PRIMSDL" in the map.
        const auto pri = std::ranges::find_if(priLoops,
            [&type](const PriLoop &candidate) { return type == candidate.type || type == candidate.typeWithMsdl; });
        if (pri == std::end(priLoops))
            failAt(number, type);
        return *pri;
    }

    // The message shows the type from the map if the loop is in it, otherwise the type passed in,
    // which is empty for a missing loop.
    [[noreturn]] void failAt(int number, const QString &typeWithoutMap) const
    {
        m_log.fail(u"DCHL field for MSDL configuration maps to an inappropriate Loop type (%1)"_s.arg(
            m_loops.glbLoopMap.value(number, typeWithoutMap)));
    }

    const LogFile &m_log;
    const PartCodes &m_codes;
    SiteLoops &m_loops;
};

}

void ReadMsdlCards(const QString &logFile, const PartCodes &codes, LoadedSite &site)
{
    site.glbMsdlCards.clear();
    readCardLog(logFile, msdlKind(), [&](LogFile &log) {
        for (const CardStatus &status : readCardStatus(log, msdlKind(), site)) {
            tMsdlCard card{.sGroup = status.group,
                .sDnum = status.card,
                .sCardId = status.id,
                .aPorts = status.portsAs<tMsdlPort>()};
            // Must be settled before the cards are joined, because isOn() compares the group with
            // that of the device.
            card.sGroup = findGroup(card, site);
            site.glbMsdlCards.append(card);
        }
        LoopJoiner joiner(log, codes, site);
        for (tMsdlCard &card : site.glbMsdlCards)
            joiner.join(card, site.glbIoDevices);
    });
}

void ReadTmdiCards(const QString &logFile, LoadedSite &site)
{
    site.glbTmdiCards.clear();
    readCardLog(logFile, tmdiKind(), [&](LogFile &log) {
        for (const CardStatus &status : readCardStatus(log, tmdiKind(), site))
            site.glbTmdiCards.append({status.card, status.id, status.portsAs<tTmdiPort>()});
    });
}
