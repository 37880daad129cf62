/*
 * Records which ports of the MISP cards are in use and which card code each has.
 * CountMispPortsPerGateway reads the LD 27 print, where a LOOP line names the card that the CARD
 * lines below belong to, and creates the records by loop number. AssignMispCardsToGateways then
 * looks up these records for each loop, so it has to run second.
 */
#include "app/logread/qn6000/mispcards.h"

#include "app/common/logfile.h"
#include "app/common/state/codes.h"
#include "app/common/words.h"
#include "platform/text/text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

bool isMisp(const tLoop &loop)
{
    return loop.sLoopType == u"MISP";
}

/// Goes to the answer of the switch; false: it has no such cards after all.
bool seekMispPorts(LogFile &log)
{
    const qint64 section = log.position();
    if (log.SeekLogMarkers({u"TYPE|MISP"_s}))
        return true;
    // The failed search has moved the position. The message that takes the place of the ports is
    // looked for from the same start.
    log.seek(section);
    if (!log.SeekLogMarkers({u"SCH5439"_s}))
        log.fail(u"LD 27 - TYPE MISP command not found - unable to count MISP ports per Media Gateway");
    return false;
}

/// The loop number of a line like "LOOP 072".
QString mispLoop(const LogFile &log, QString line, const QList<tLoop> &loops)
{
    takeWord(line);
    const QString number = takeWord(line);
    if (number.isEmpty())
        log.fail(u"LD 27 - MISP Loop number missing from LOG file - unable to count MISP ports per Media Gateway");
    // Numbers are compared, not texts, so "072" in the print matches a loop stored as "72".
    const auto isThisLoop = [&number](const tLoop &loop) {
        return isMisp(loop) && leadingNumber(loop.sLoopNumber) == leadingNumber(number);
    };
    if (std::ranges::none_of(loops, isThisLoop))
        log.fail(u"LD 27 - Invalid MISP Loop number found (%1) - unable to count MISP ports per Media Gateway"_s.arg(
            number));
    return number;
}

tMispCard &cardOf(const QString &loop, QList<tMispCard> &cards)
{
    const int number = toInt16(leadingNumber(loop));
    const auto card = std::ranges::find(cards, number, &tMispCard::iLoopNo);
    // The first port of a loop creates its card. The reference is good only until another card is
    // added.
    return card == cards.end() ? cards.emplaceBack(tMispCard{.iLoopNo = number}) : *card;
}

/// Reads "CARD1 DCH 11" or, for a free port, "CARD2".
void readPort(const LogFile &log, const QString &line, const QString &loop, QList<tMispCard> &cards)
{
    const QString port = columns(line, 5, 1);
    if (!isNumeric(port))
        log.fail(u"LD 27 - Invalid Port number found for MISP loop #%1 - "
                 "unable to count MISP ports per Media Gateway"_s.arg(loop));
    // "CARD1 DCH 11" has its port number in column 5 and text behind it, so index 0 is in use.
    // "CARD2" has nothing behind it, so index 1 is free.
    checkedItem(cardOf(loop, cards).aPortInUse, port.toInt() - 1) = !trimBlanks(line.mid(5)).isEmpty();
}

}

void CountMispPortsPerGateway(const QString &logFile, const QList<tLoop> &loops, QList<tMispCard> &mispCards)
{
    readLog(logFile, 525, [&](LogFile &log) {
        log.seekSection(u"MISPPORTS", u"count MISP ports per Media Gateway");
        if (std::ranges::none_of(loops, isMisp) || !seekMispPorts(log))
            return;
        // Empty until the first LOOP line; CARD lines ahead of that have no card to go to and are
        // skipped.
        QString loop;
        while (const auto printed = log.nextInSection()) {
            const QString line = trimBlanks(*printed);
            if (line.startsWith("LOOP"_L1, Qt::CaseInsensitive))
                loop = mispLoop(log, line, loops);
            else if (line.startsWith("CARD"_L1, Qt::CaseInsensitive) && !loop.isEmpty())
                readPort(log, line, loop, mispCards);
        }
    });
}

void AssignMispCardsToGateways(LoadedSite &site)
{
    for (const tLoop &loop : std::as_const(site.glbLoops)) {
        if (site.glbSysSize == Small && !isMisp(loop))
            continue;
        const int number = toInt32(leadingNumber(loop.sLoopNumber));
        // On a small system the loop number is also the index of the cabinet slot, which takes the
        // same card code.
        if (site.glbSysSize == Small)
            checkedItem(site.glbCabinetSlots, number).sCardCode = loop.sCardCode;
        const auto card = std::ranges::find(site.glbMispCards, number, &tMispCard::iLoopNo);
        // Loops without a record from the port count are passed over.
        if (card != site.glbMispCards.end())
            card->sCard = loop.sCardCode;
    }
}
