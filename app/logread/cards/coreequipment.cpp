#include "app/logread/cards/coreequipment.h"

#include "app/common/logfile.h"
#include "app/common/state/codes.h"
#include "app/common/words.h"
#include "app/logread/cards/ipecards.h"
#include "platform/boxes/boxes.h"
#include "platform/text/text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr int diskUnitPosition = 18;
constexpr int codeLength = 8;

class CoreEquipment {
public:
    CoreEquipment(const LogFile &log, const DataPaths &paths, const PartCodes &codes, LoadedSite &site)
        : m_log(log)
        , m_paths(paths)
        , m_codes(codes)
        , m_site(site)
    {
    }

    void readLine(const QString &line)
    {
        if (line.contains("NOT STORED IN S/W"_L1, Qt::CaseInsensitive))
            return;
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
        const bool isCallServer = !isNumeric(position);
        const QString code = engineeringCode(isCallServer ? position : takeWord(text));
        if (!code.startsWith(m_codes.PartCodePrefix))
            warnAbout(m_site.glbErrors, u"Invalid Core/CoreNet equipment Engineering code found");
        if (isCallServer)
            placeCallServer(code, {takeWord(text), takeWord(text), takeWord(text)});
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

    /// " 0 09 CLOCK CONTROLLER" is all that is known of some cards. Other lines are headings.
    void readDescription(QString text)
    {
        if (text.size() <= 8)
            return;
        const QString group = takeWord(text);
        if (isGroup(group))
            cardAt(groupNumber(group), takeWord(text)).sText = text;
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
        card.sText = findCardDescription(m_paths, code).value_or(card.sText);
    }

    /// The place is superloop, shelf and slot.
    void placeCallServer(const QString &code, const QStringList &place)
    {
        const auto isAtPlace = [&place](const tGatewayShelf &gateway) {
            return gateway.lgStatus == 1 && leadingNumber(gateway.sSuperloop) == leadingNumber(place[0])
                && leadingNumber(gateway.sShelf) == leadingNumber(place[1]);
        };
        const auto gateway = std::ranges::find_if(m_site.glbGatewayShelves, isAtPlace);
        if (gateway == m_site.glbGatewayShelves.end()) {
            refuseCallServer(place,
                u"WARNING: Unable to locate Media Gateway for TOLK-CS.\r"
                "TOLK-CS will not be presented in site survey.\r"
                "Please ensure that the location parameters for\r"
                "the TOLK have been provisioned correctly."_s);
            return;
        }
        tGatewaySlot &slot = checkedItem(gateway->aSlots, toInt32(leadingNumber(place[2])));
        if (slot.iSlotsUsed > 0) {
            refuseCallServer(place,
                u"WARNING: the location for a TOLK-CS card may be \r"
                "invalid on this system since it has the same location as another card (%1).\r"
                "TOLK-CS will not be presented in site survey."_s.arg(slot.sCard));
            return;
        }
        slot.sCard = code + u"-CS"_s;
        slot.iSlotsUsed = 1;
        slot.sDescription = findCardDescription(m_paths, code).value_or(slot.sDescription);
    }

    void refuseCallServer(const QStringList &place, const QString &cause)
    {
        const QString location = place.join(u' ');
        dialogs().ask({
            .text = cause
                + u"\r\rIncorrect location found: %1\r\r"
                  "Use the Overlay 117, CHG LCL (local Core) or CHG RLC \r"
                  "(Remote Core) commands to update TOLK-CS information."_s.arg(location),
            .icon = Icon::Exclamation,
            .title = u"TOLK-CS location"_s,
        });
        warnAbout(m_site.glbErrors, u"TOLK-CS (%1) can not be presented in Site Survey"_s.arg(location));
    }

    const LogFile &m_log;
    const DataPaths &m_paths;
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
