/*
 * Reads the status printout of one kind of card into a list of CardStatus. The section is a series
 * of commands, each followed by its answer: the command line names the card, and the lines below
 * give its ports, group and ID. StatusPrint gathers these in m_card and adds a copy to the list
 * when the ID arrives. Cards that give no ID are warned of, while malformed lines end the reading
 * with an error.
 */
#include "app/logread/cards/cardstatus.h"

#include "app/common/outoforder.h"
#include "app/common/words.h"
#include "app/logread/qn6000/gateways.h"
#include "platform/boxes/boxes.h"
#include "platform/text/text.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

class StatusPrint {
public:
    StatusPrint(LogFile &log, const CardKind &kind, LoadedSite &site)
        : m_log(log)
        , m_kind(kind)
        , m_command(u"STAT "_s + kind.name)
        , m_site(site)
    {
    }

    QList<CardStatus> read()
    {
        while (const auto line = m_log.nextInSection()) {
            if (line->contains(m_command + u"  FULL"_s))
                break; // there was no card to ask for
            if (isCommand(*line)) {
                // isCommand ignores case, but readCommand searches for the command with case, so
                // the line is put in capitals first.
                readCommand(line->toUpper());
                readAnswer();
            }
        }
        return m_cards;
    }

private:
    bool isCommand(const QString &line) const { return line.contains(m_command, Qt::CaseInsensitive); }

    void readCommand(const QString &line)
    {
        const QString words = line.mid(line.indexOf(m_command) + m_command.size());
        // Starting a new record drops the ports and ID of the card before.
        m_card = {.card = m_kind.findCard(words.split(u' ', Qt::SkipEmptyParts)), .group = u"N/A"_s};
        if (m_card.card.isEmpty())
            m_log.fail(u"Unable to identify %1 Cards number from command line"_s.arg(m_kind.name));
    }

    void readAnswer()
    {
        // Compared at the end to tell whether this command brought any card.
        const auto known = m_cards.size();
        while (const auto line = m_log.nextInSection()) {
            if (isCommand(*line)) {
                // The next command belongs to read(), which must get the line again.
                m_log.putBack();
                break;
            }
            const QString text = trimBlanks(line->toUpper());
            readPort(text);
            if (text.contains(m_kind.name) && text.contains("GROUP"_L1)) {
                beginCard(text);
                continue;
            }
            if (text.startsWith(m_kind.name))
                m_card.group = u"N/A"_s;
            if (text.contains("CARDID"_L1)) {
                addCard(text);
            } else if (text.contains(m_kind.name + u"022"_s)) {
                // The rest of this answer is not evaluated; read() passes over lines until the
                // next command.
                reportSilentCard();
                break;
            }
        }
        if (m_cards.size() == known && !isInLostGateway())
            warnOfSilentCard(m_site.glbErrors, u"%1 Card %2"_s.arg(m_kind.name, m_card.card));
    }

    /// The warning of the gateway speaks for all its cards.
    bool isInLostGateway() const
    {
        // Without a gateway for this card there is no other warning to rely on, so the card gets
        // its own.
        const tGatewayShelf *gateway = findGateway(m_site.glbGatewayShelves, CardTn(m_card.card));
        return gateway && !isUp(*gateway);
    }

    void readPort(const QString &text)
    {
        // The line is a use, a number and a state, then the port. A use followed by "5 OPER PORT
        // 2" sets entry 2 to that use, number 5 and true; a state other than "OPER" gives false.
        static const QRegularExpression portLine(u"^(.+) PORT ([0-3])$"_s);
        const auto match = portLine.match(text);
        if (!match.hasMatch())
            return;
        QString words = match.captured(1).simplified() + u' ';
        // The added blanks make whole words match. If one use begins with the words of another,
        // the one listed first wins, so the longer one has to stand before the shorter.
        const auto use = std::ranges::find_if(m_kind.portUses,
            [&words](const CardKind::PortUse &candidate) { return words.startsWith(candidate.words + u' '); });
        if (use == m_kind.portUses.end())
            fail(u"Invalid Port Type found for");
        words.remove(0, use->words.size());
        const QString number = takeWord(words);
        if (!isNumeric(number))
            fail(u"Invalid Port number found for");
        m_card.ports[match.captured(2).toInt()] = {use->use, toInt16(toNumber(number)), takeWord(words) == u"OPER"};
    }

    void beginCard(const QString &text)
    {
        // Keeps just the card number from the command: port lines read before a group heading
        // don't count for that group.
        m_card = {.card = m_card.card, .group = u"N/A"_s};
        if (!m_kind.hasGroups)
            return;
        QString words = text.mid(text.indexOf("GROUP"_L1) + 5);
        m_card.group = takeWord(words);
        if (!beginsWithDigit(m_card.group) || !isNumeric(m_card.group))
            fail(u"Unable to identify Group for");
    }

    void addCard(const QString &text)
    {
        // Takes the first eight characters after the colon. readAnswer looks for "CARDID" without
        // it, so a line lacking the colon gives an empty ID and fails here.
        m_card.id = trimBlanks(text.section(u"CARDID:"_s, 1)).left(8);
        if (m_card.id.size() < 8)
            fail(u"Unable to identify CARD ID for", m_kind.hasGroups ? u" in Group "_s + m_card.group : QString());
        // The list gets a copy. m_card keeps its ports until a group heading or a command starts
        // it anew.
        m_cards.append(m_card);
    }

    void reportSilentCard() const
    {
        dialogs().ask({
            .text = u"WARNING: Unable to identify CARD ID for "_s + cardName(),
            .icon = Icon::Information,
            .title = m_kind.name + u" Card"_s,
        });
    }

    QString cardName() const { return u"%1 Cards DNUM #%2"_s.arg(m_kind.name, m_card.card); }

    [[noreturn]] void fail(QStringView cause, const QString &place = {}) const
    {
        m_log.fail(cause.toString() + u' ' + cardName() + place);
    }

    LogFile &m_log;
    const CardKind &m_kind;
    const QString m_command;
    LoadedSite &m_site;
    // The card being read; it isn't part of the result until addCard has its ID.
    CardStatus m_card;
    QList<CardStatus> m_cards;
};

}

QList<CardStatus> readCardStatus(LogFile &log, const CardKind &kind, LoadedSite &site)
{
    log.seekSection(kind.name, u"identify %1 Cards"_s.arg(kind.name));
    return StatusPrint(log, kind, site).read();
}
