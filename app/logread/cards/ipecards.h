#pragma once

#include "app/common/logfile.h"
#include "app/common/state/datapaths.h"
#include "app/common/state/loadedsite.h"
#include "app/common/state/partcodes.h"
#include "platform/database/database.h"

#include <functional>
#include <optional>
#include <QHash>
#include <QStringList>
#include <span>

// What cabinets, shelves and media gateways have in common: how the switch names the card in a slot, and what the
// reference data and the user know of it.

/// What the switch answered to a card command.
struct CardAnswer {
    QString slot; // as the command names it: "004 0 03" for ".IDC 004 0 03"
    QString answer; // the line below it: "=> XDLC QBDL01AA 000201"
};

/// The next card command of a section, none at its end.
std::optional<CardAnswer> nextCardAnswer(LogFile &log);

/// What an answer says behind its "=>": "XDLC QBDL01AA 000201". Empty for a slot that shows no card, "NPR CODE" when
/// the switch answered with an error code.
QString cardTextOf(const QString &answer);

/// The part code in a card text: "QBDL16AA 000201" in "XDLC QBDL16AA 000201". Only one of these words may stand before
/// it; an empty one stands for any.
QString partCodeBehind(const QStringList &words, QString cardText, const PartCodes &codes);

/// Those in use are part of the calculations, or up.
enum class Modules { All, InUse };

/// What stands in the card slots of the site.
QStringList cardsIn(Modules modules, const LoadedSite &site);

/// Asks whether the unidentified card in this slot of a cabinet is a Vocalane server, which takes the next one as well.
bool askVocalaneInTwoSlots(int slot, const QString &cabinet, QStringList &questionLog, const QString &boxTitle = {});

/// What the slots of cabinets, shelves and media gateways have in common, each under names of its own.
struct SlotWidth {
    QString &card;
    int &width; // how many slots the card takes
    bool isFree;
};

/// Lets wide cards take the slots behind them, as far as there are any. Those become SlotText::Covered, of width 0.
/// Reports a card without the room it needs; the place names it: "slot 4 of Cabinet #1".
void coverSlots(std::span<const SlotWidth> slots, const std::function<QString(int index)> &place, QStringList &errors);

/// A card with ports, for telephones or for trunks.
struct PortCard {
    QString type; // "DIGITAL", "ANALOG", "CT2", "DECT", "MGATE" or "VQTTRUNK"
    int capacity = 0;
};

/// All cards with ports, by the first six characters of their codes, in capitals.
using PortCards = QHash<QString, PortCard>;

PortCards readPortCards(const DataPaths &paths);
std::optional<PortCard> findPortCard(const PortCards &cards, const QString &code);

/// What a card is, by the first eight characters of its code. No value: there is no such card.
std::optional<QString> findCardDescription(Database &engCodes, const QString &code);

/// Warns of the peripheral cards that the reference data holds in no version: nobody knows their ports and widths.
/// Comes right behind the readers of these cards, before others stand among them.
void warnOfUnlistedCards(const DataPaths &paths, const PartCodes &codes, LoadedSite &site);

/// Where a card is.
struct CardPlace {
    QString text; // for the user: "slot 4 of Shelf#3"
    QString boxTitle = {}; // empty: the usual ones
    bool isOnShelf = false; // of a large Dravona, where the 48-port card is one like all others
};

/// The card in an IPE slot.
struct IpeCard {
    QString code; // eight characters, or a text of SlotText
    std::optional<int> portCapacity; // of cards for telephones
    bool isListed = false; // among the IPE cards, which have a width and a name
    int slotsUsed = 1;
    QString name;
};

/// Gives a card slot the ports of a line card. How many are unused is settled later.
template <class Slot> void setPorts(int capacity, Slot &slot)
{
    slot.iPortCapacity = capacity;
    slot.sUnusedPorts = QStringLiteral("0");
    slot.sUnconfiguredUnits = QStringLiteral("0");
}

/// Identifies cards by the reference data. Tells the user of one that switches report under a wrong code, and asks what
/// one with two uses is there for.
class IpeCardFinder {
public:
    IpeCardFinder(const DataPaths &paths, const PartCodes &codes, QStringList &questionLog);

    /// For the words see partCodeBehind().
    IpeCard find(const QString &cardText, const CardPlace &place, const QStringList &words = {QString()});

private:
    QString settleCode(const QString &code, const CardPlace &place);
    void describe(IpeCard &card, bool isOnShelf);

    const PortCards m_portCards;
    const QHash<QString, IpeCard> m_listedCards; // like these by their codes
    const PartCodes &m_codes;
    QStringList &m_questionLog;
};
