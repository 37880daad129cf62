#include "app/logread/cards/unusedunits.h"

#include "app/common/outoforder.h"
#include "app/common/state/codes.h"
#include "app/common/state/slottexts.h"
#include "app/common/words.h"
#include "app/logread/cards/ipecards.h"
#include "app/logread/cards/shelfcards.h"
#include "app/logread/loops/superloops.h"
#include "app/refdata/predicates.h"
#include "platform/text/text.h"

#include <algorithm>
#include <QHash>
#include <QRegularExpression>
#include <QSet>

using namespace Qt::StringLiterals;

namespace {

/// The words of a line that names a unit: "TYPE 500 TN 004 0 03 05 UNEQ". None for other lines, and for units on
/// virtual or phantom loops.
QStringList unitWords(const QString &line)
{
    const bool namesUnit = line.contains("TYPE"_L1) && !line.contains("VIRTUAL"_L1) && !line.contains("PHANTOM"_L1);
    return namesUnit ? line.split(u' ', Qt::SkipEmptyParts) : QStringList();
}

/// The card of a unit: "004 0 03", on small systems "004".
QString cardOf(const QStringList &words, int systemSize)
{
    return words.mid(3, systemSize == Small ? 1 : 3).join(u' ');
}

/// Goes to the first line with a word, beginning with the present one. Something must follow it.
void seekWord(LogFile &log, QStringView word, QStringView failure)
{
    log.putBack();
    if (!log.find(word, Qt::CaseSensitive) || log.atEnd())
        log.fail(failure);
}

void seekUnitRequest(LogFile &log)
{
    auto line = log.find(u"REQ", Qt::CaseSensitive);
    while (line && !line->contains("LUU"_L1) && !line->contains("LUVU"_L1))
        line = log.find(u"REQ", Qt::CaseSensitive);
    if (!line || log.atEnd())
        log.fail(u"Error reading unused units: REQ LUU/LUVU not found");
}

/// The cards that the lines up to the next request name, each once. The last line of a capture may be cut short and
/// does not count.
void readCards(LogFile &log, const QString &unitType, int systemSize, QList<tUnconfiguredUnit> &units)
{
    QSet<QString> cards;
    for (auto line = log.next(); line && !log.atEnd() && !line->contains("REQ"_L1); line = log.next()) {
        const QString card = cardOf(unitWords(*line), systemSize);
        if (card.isEmpty() || cards.contains(card))
            continue;
        cards.insert(card);
        units.append({unitType, card});
    }
}

std::shared_ptr<clsLCunusedPorts> cardWithUnits(const tUnconfiguredUnit &unit)
{
    auto card = std::make_shared<clsLCunusedPorts>();
    card->LUVUSection = unit.sPart;
    card->CardType = unit.sPart == u"2000" ? u"DIGITAL"_s : u"OTHER"_s;
    card->SlotNumber = unit.sCard;
    return card;
}

using CardList = QList<std::shared_ptr<clsLCunusedPorts>>;

/// Of two cards in one place the first counts.
QHash<QString, clsLCunusedPorts *> cardsByPlace(const CardList &cards)
{
    QHash<QString, clsLCunusedPorts *> places;
    for (auto card = cards.rbegin(); card != cards.rend(); ++card)
        places.insert((*card)->SlotNumber, card->get());
    return places;
}

void setType(clsLCunusedPorts &card, const QString &cardText, const PortCards &portCards, const PartCodes &codes)
{
    card.QBCode = nameTokensOnly(ExtractPartCode(cardText, {}, codes)).left(6).leftJustified(6);
    const auto ports = findPortCard(portCards, card.QBCode);
    card.CardType = ports ? ports->type : u"OTHER"_s;
    if (ports)
        card.Capacity = ports->capacity;
}

/// "4 0 3" or "25". One print writes "025" where the other has "25".
QString plainSlot(QString slot)
{
    static const QRegularExpression zeros(u"\\b0+(?=[0-9])"_s);
    return slot.remove(zeros);
}

/// Makes of a card what the switch says of it.
using Identify = std::function<void(clsLCunusedPorts &card, const QString &cardText)>;

/// Gives back the cards that are silent.
QList<clsLCunusedPorts *> identifyCards(LogFile &log, const CardList &cards, const Identify &identify)
{
    const auto places = cardsByPlace(cards);
    QList<clsLCunusedPorts *> silent;
    while (const auto found = nextCardAnswer(log)) {
        if (found->slot.isEmpty())
            continue;
        clsLCunusedPorts *card = places.value(found->slot);
        if (!card)
            log.fail(u"Error in IDC1 section: %1 does not have unused 500 units"_s.arg(found->slot));
        const QString text = cardTextOf(found->answer);
        identify(*card, text);
        silent.removeOne(card);
        if (text == SlotText::NoCode)
            silent.append(card);
    }
    return silent;
}

/// What the second print says of a card. Nothing if it does not name it.
using CardText = std::function<QString(const QString &card)>;

CardText textsOfCabinets(LogFile &log)
{
    QHash<QString, QString> texts;
    while (const auto found = nextCardAnswer(log))
        texts.insert(plainSlot(found->slot), cardTextOf(found->answer));
    return [texts](const QString &card) { return texts.value(plainSlot(card)); };
}

CardText textsOfModules(LogFile &log, const QString &logFile)
{
    QList<tSuperloop> superloops;
    ReadSuperloops(logFile, superloops);
    return [superloops, modules = readModuleCards(log)](const QString &card) {
        const auto slot = findModuleSlot(card, superloops);
        return slot ? modules.value(slot->first).value(slot->second) : QString();
    };
}

/// Most switches are asked for the IPE cards once more. No value: this one was not.
std::optional<CardText> secondPrint(LogFile &log, const QString &logFile, const LoadedSite &site)
{
    if (site.isLarge(Z1) && !site.glbSupOrXpeMissing && log.findSection(u"IDCS"))
        return textsOfModules(log, logFile);
    return log.findSection(u"IDC2") ? std::optional(textsOfCabinets(log)) : std::nullopt;
}

/// One of the two prints of unused units.
struct UnitList {
    QString type;
    QStringView purpose; // for its failure
};

void seekUnits(LogFile &log, const UnitList &list)
{
    const QString section = u"LUVU"_s + list.type;
    log.seekSection(section, list.purpose);
    while (const auto line = log.nextInSection())
        if (line->contains("TN"_L1, Qt::CaseInsensitive))
            return;
    log.fail(sectionMarker(section) + u" + 'TN' not found - unable to identify List of unused Voice units"_s);
}

/// Sums up the units of all cards.
void addUnits(LoadedSite &site)
{
    const auto isMessageGateway = [](const auto &card) { return card->CardType == u"MGATE"; };
    // Those of a mail card of a small system are no telephones that could be added.
    const bool mailInSlot10 = site.glbSysSize == Small && site.glbMailAgents <= 12
        && std::ranges::none_of(site.glbUnusedPortCards, isMessageGateway);

    for (const auto &card : std::as_const(site.glbUnusedPortCards)) {
        const int units = toInt16(leadingNumber(card->UnusedPorts));
        if (card->LUVUSection == u"500") {
            const bool wireless = card->CardType == u"CT2" || card->CardType == u"DECT";
            (wireless ? site.glbUnconfigWireless : site.glbUnconfigUnits500) += units;
            continue;
        }
        const bool inSlot10 = leadingNumber(card->SlotNumber) == 10;
        if (inSlot10)
            site.glbUnusedUnits2000Exp += units;
        if (inSlot10 ? !mailInSlot10 : !isMessageGateway(card))
            site.glbUnconfigUnits2000 += units;
    }
}

}

void ReadUnconfiguredUnits(const QString &logFile, int systemSize, QList<tUnconfiguredUnit> &units)
{
    units.clear();
    readLog(logFile, 264, [&](LogFile &log) {
        seekUnitRequest(log);
        seekWord(log, u"500", {});
        seekWord(log, u"TN", u"LD 83 - Unable to identify any unconfigured units");
        log.putBack(); // it may name a unit itself
        readCards(log, u"500"_s, systemSize, units);
        seekWord(log, u"TN", u"LD 20 LUVU 2000 - Unable to identify any unconfigured unit");
        readCards(log, u"2000"_s, systemSize, units);
    });
}

void ReadNonIpeCards(const QString &logFile, const QList<tUnconfiguredUnit> &units, const DataPaths &paths,
    const PartCodes &codes, LoadedSite &site)
{
    CardList &cards = site.glbUnusedPortCards;
    cards.clear();
    for (const tUnconfiguredUnit &unit : units)
        cards.append(cardWithUnits(unit));

    readLog(logFile, 215, [&](LogFile &log) {
        const PortCards portCards = readPortCards(paths);
        const Identify identify = [&](clsLCunusedPorts &card, const QString &text) {
            setType(card, text, portCards, codes);
        };
        log.seekSection(u"IDC1", u"identify Non-IPE Cards");
        const auto silent = identifyCards(log, cards, identify);
        if (silent.isEmpty())
            return;
        // A card that is silent in one print may answer in the other. If not, it keeps its ports.
        const auto textOf = secondPrint(log, logFile, site);
        for (clsLCunusedPorts *card : silent) {
            if (!textOf) // otherwise that print's reader warns
                warnOfUnknown(site.glbErrors, u"Card "_s + card->SlotNumber, u"the kind and number of spare ports");
            else if (const QString text = (*textOf)(card->SlotNumber); !text.isEmpty())
                identify(*card, text);
        }
    });
}

void ReadUnusedVoiceUnits(const QString &logFile, LoadedSite &site)
{
    site.glbUnconfigUnits500 = 0;
    site.glbUnconfigUnits2000 = 0;
    site.glbUnconfigWireless = 0;
    site.glbUnusedUnits2000Exp = 0;
    for (const auto &card : std::as_const(site.glbUnusedPortCards))
        card->UnusedPorts = u"0"_s;

    readLog(logFile, 219, [&](LogFile &log) {
        const auto places = cardsByPlace(site.glbUnusedPortCards);
        readUnusedUnits(log, [&](const QString &type, const QStringList &words) {
            clsLCunusedPorts *card = places.value(cardOf(words, site.glbSysSize));
            if (!card || toInt16(toNumber(words[6].left(2))) >= card->Capacity)
                return;
            card->UnusedPorts = numberText(leadingNumber(card->UnusedPorts) + 1);
            card->LUVUSection = type;
        });
        addUnits(site);
    });
}

void readUnusedUnits(LogFile &log, const std::function<void(const QString &type, const QStringList &words)> &takeUnit)
{
    const UnitList lists[] = {
        {u"500"_s, u"identify List of unused Voice units"},
        {u"2000"_s, u"identify List of unused voice units"},
    };
    for (const UnitList &list : lists) {
        seekUnits(log, list);
        while (const auto line = log.nextInSection()) {
            const QStringList words = unitWords(*line);
            if (words.isEmpty())
                continue;
            if (words.size() < 8)
                log.fail(u"Problem reading the LD20 - LUVU %1 section"_s.arg(list.type));
            takeUnit(list.type, words);
        }
    }
}
