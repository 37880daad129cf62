/*
 * Turns the core inventory in the CINV section into cards of the site. ReadCoreEquipment hands the
 * lines to readLine, which sorts them into cards, disk units and bare descriptions. Cards and disk
 * units end in setCard, while call servers go to a slot of a media gateway. The site is filled
 * line by line, so a failure leaves the cards before it in place. addUnlistedCards has to come
 * last, because it looks at what the lines have filled.
 */
#include "app/logread/cards/coreequipment.h"

#include "app/common/logfile.h"
#include "app/common/referencedata.h"
#include "app/common/state/codes.h"
#include "app/common/words.h"
#include "app/logread/cards/ipecards.h"
#include "app/logread/qn6000/cardplacement.h"
#include "platform/text/text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// Disk units share the list of cards of their group and take the item with this index. It is also
// the highest position that cardAt accepts.
constexpr int diskUnitPosition = 18;
constexpr int codeLength = 8;

class CoreEquipment {
public:
    CoreEquipment(const LogFile &log, const DataPaths &paths, const PartCodes &codes, LoadedSite &site)
        : m_log(log)
        , m_engCodes(referenceDatabase(paths.glbEngCodeDbPath))
        , m_codes(codes)
        , m_site(site)
    {
    }

    void readLine(const QString &line)
    {
        // Has to come before the other tests, which would take such a line for a card or a
        // description.
        if (line.contains("NOT STORED IN S/W"_L1, Qt::CaseInsensitive))
            return;
        // With the blank in front, the prefix counts only where a word begins with it, not inside
        // a longer word.
        if (!line.contains(u' ' + m_codes.PartCodePrefix))
            readDescription(line);
        else if (line.contains("CMDU"_L1))
            readDiskUnit(line);
        else
            readCard(line);
    }

    /// Systems before generic 34 have a card that the switch does not list.
    void addUnlistedCards()
    {
        if (m_site.glbSysSize != Large || m_site.glbSysModel != QN || leadingNumber(m_site.glbSysGeneric.left(2)) >= 34)
            return;
        // A group with a single code, say at position 15, gets the card in slot 17. A group that
        // has only descriptions, or nothing, stays without it.
        for (auto &group : m_site.glbCoreCards)
            if (std::ranges::any_of(group, [](const tCodeText &card) { return !card.sCode.isEmpty(); }))
                setCard(group[17], m_codes.CoreSlot17EngCode);
    }

private:
    /// " 0 15 QBCO01AA  CP CARD" is a card in group 0, " 0 QBCS01AA 004 0 02" a call server in a media gateway.
    void readCard(QString text)
    {
        const int group = groupNumber(takeWord(text));
        const QString position = takeWord(text);
        // In the second form the code stands where the position is expected, so a word that is no
        // number tells a call server.
        const bool isCallServer = !isNumeric(position);
        const QString code = engineeringCode(isCallServer ? position : takeWord(text));
        // Only a warning: the card is still entered under this code. The same finding ends the
        // reading in readDiskUnit.
        if (!code.startsWith(m_codes.PartCodePrefix))
            warnAbout(m_site.glbErrors, u"Invalid Core/CoreNet equipment Engineering code found");
        if (isCallServer)
            placeCallServer(code, CardTn(text));
        else
            setCard(cardAt(group, position), code);
    }

    /// " CMDU 0 QBCD01AA"
    void readDiskUnit(QString text)
    {
        takeWord(text);
        const int group = groupNumber(takeWord(text));
        const QString code = engineeringCode(takeWord(text));
        if (!code.startsWith(m_codes.PartCodePrefix))
            m_log.fail(u"Incorrect Core/CoreNet equipment Engineering code found");
        setCard(checkedItem(m_site.glbCoreCards, group)[diskUnitPosition], code);
    }

    /// " 0 09 CLOCK CONTROLLER" is all that is known of some cards, blanks at the end included. Other lines are
    /// headings.
    void readDescription(const QString &line)
    {
        if (line.size() <= 8)
            return;
        QString text = line;
        const QString group = takeWord(text);
        // Tested here so that headings are passed over instead of failing in groupNumber. A line
        // that begins with 0 or 1 but has no valid position behind it still fails.
        if (!isGroup(group))
            return;
        tCodeText &card = cardAt(groupNumber(group), takeWord(text));
        // Cut from the untouched line, which runs to its very end. The last occurrence is taken
        // because a short text could also match further ahead.
        card.sText = line.sliced(line.lastIndexOf(text));
    }

    static bool isGroup(const QString &text) { return isNumeric(text) && toNumber(text) <= 1; }

    int groupNumber(const QString &text) const
    {
        if (!isGroup(text))
            m_log.fail(u"Invalid group number found");
        return toInt32(toNumber(text));
    }

    tCodeText &cardAt(int group, const QString &position)
    {
        if (!isNumeric(position) || toNumber(position) > diskUnitPosition)
            m_log.fail(u"Invalid card position found");
        return checkedItem(checkedItem(m_site.glbCoreCards, group), toInt32(toNumber(position)));
    }

    static QString engineeringCode(const QString &word) { return nameTokensOnly(word.left(codeLength)); }

    void setCard(tCodeText &card, const QString &code)
    {
        card.sCode = code;
        // Where the reference data lacks the code, the card keeps the text it had.
        card.sText = findCardDescription(m_engCodes, code).value_or(card.sText);
    }

    void placeCallServer(const QString &code, const CardTn &location)
    {
        static const ServerKind callServer = {
            .name = u"TOLK-CS"_s,
            .otherCard = u"another card"_s,
            .advice = u"Use the Overlay 117, CHG LCL (local Core) or CHG RLC \r"
                      "(Remote Core) commands to update TOLK-CS information."_s,
        };
        // Without a slot there is nothing to describe. With one, its old description stays unless
        // the reference data has a better one.
        if (tGatewaySlot *slot = placeServer(callServer, code + u"-CS"_s, location, m_site))
            slot->sDescription = findCardDescription(m_engCodes, code).value_or(slot->sDescription);
    }

    const LogFile &m_log;
    Database m_engCodes;
    const PartCodes &m_codes;
    LoadedSite &m_site;
};

}

void ReadCoreEquipment(const QString &logFile, const DataPaths &paths, const PartCodes &codes, LoadedSite &site)
{
    readLog(logFile, 310, [&](LogFile &log) {
        log.seekSection(u"CINV", u"read Core / CoreNet equipment");
        CoreEquipment equipment(log, paths, codes, site);
        while (const auto line = log.nextInSection())
            equipment.readLine(*line);
        equipment.addUnlistedCards();
    });
}
