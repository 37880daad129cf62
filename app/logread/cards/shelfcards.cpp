/*
 * Fills the slots of the IPE modules from the card lists in the LOG file. ReadShelfCards() sorts
 * the lines: an IDCS line closes one module and opens the next, and CARD lines fill its slots with
 * what IpeCardFinder makes of them. Behind the last line, silent modules are settled, wide cards
 * cover the slots behind them, and cards known only by their units are added. Shelves, superloops,
 * telephones, unused ports and I/O devices must be in the site before.
 */
#include "app/logread/cards/shelfcards.h"

#include "app/common/outoforder.h"
#include "app/common/questions.h"
#include "app/common/state/slottexts.h"
#include "app/common/words.h"
#include "app/logread/cards/ipecards.h"
#include "app/logread/cards/portfigures.h"
#include "app/logread/qn6000/gateways.h"
#include "app/refdata/predicates.h"
#include "platform/text/text.h"

#include <QRegularExpression>
#include <QSet>
#include <set>
#include <vector>

using namespace Qt::StringLiterals;

namespace {

/// The first number behind a word: "04" in "CARD 04 => XDLC QBDL01AA 000201" for "CARD".
QString numberBehind(const QString &line, QLatin1StringView word)
{
    static const QRegularExpression digits(u"[0-9]+"_s);
    // The search starts behind the word, so digits before it do not count. Callers check first
    // that the line contains the word. Without digits the result is empty.
    return digits.match(line, line.indexOf(word, 0, Qt::CaseInsensitive) + word.size()).captured();
}

/// The IPE cards with units. The switch still lists these when the card is out of order.
std::set<ModuleSlot> slotsWithUnits(const LoadedSite &site)
{
    QStringList cards;
    // Phantom and virtual telephones are on no card, so their TNs prove nothing about a slot.
    for (const tTelephone &telephone : site.glbTelephoneList)
        if (needCard(telephone))
            cards.append(telephone.sCardTn);
    for (const auto &card : site.glbUnusedPortCards)
        cards.append(card->SlotNumber);
    // A slot found in both lists is kept once, and TNs on an unknown superloop drop out.
    std::set<ModuleSlot> slots;
    for (const QString &card : std::as_const(cards))
        if (const auto slot = findModuleSlot(card, site.glbSuperloops))
            slots.insert(*slot);
    return slots;
}

QString moduleName(int number)
{
    return u"IPE Module #%1"_s.arg(number);
}

QString slotPlace(int module, int slot)
{
    return u"slot %1 of Shelf#%2"_s.arg(slot).arg(module);
}

// Keeps the state between lines. A module runs through beginShelf(), readCard() for its lines and
// endShelf(). warnOfOthers() and addSilentCards() come after the last module, because they need
// m_listed complete.
class ShelfReader {
public:
    ShelfReader(const DataPaths &paths, const PartCodes &codes, LoadedSite &site)
        : m_site(site)
        , m_finder(paths, codes, site.glbQuestionLog)
        , m_slotsWithUnits(slotsWithUnits(site))
    {
    }

    void beginShelf(int number);
    void readCard(const QString &line);
    void endShelf();

    /// Whether the line stands for the module's cards is known when none have followed it.
    void noteRefusal() { m_isRefused = true; }

    /// Takes a module without cards out of the calculations if it is out of order. Slots that nobody knows must not
    /// pass for free ones.
    void settleSilentShelf();

    /// Warns of modules in use that are out of order, and of those whose cards the extraction did not ask for.
    void warnOfOthers() const;

    /// Adds the cards with units that their modules do not list. Their slots are not free.
    void addSilentCards();

private:
    void askVocalane(QStringView preposition);

    LoadedSite &m_site;
    IpeCardFinder m_finder;
    const std::set<ModuleSlot> m_slotsWithUnits;
    // Set by the first yes and kept for the modules after it.
    bool m_vocalaneFound = false;
    QSet<int> m_listed; // modules
    bool m_hasCards = false;
    bool m_isRefused = false;
    int m_number = 0;
    tShelf *m_shelf = nullptr; // null: its cards do not count
    int m_emptySlot = 0; // on the line before; slot 0 is never in question
};

void ShelfReader::beginShelf(int number)
{
    m_number = number;
    m_listed.insert(number);
    m_hasCards = false;
    m_isRefused = false;
    m_shelf = nullptr;
    if (number == 0 && m_site.glbShelves.isEmpty()) // a switch without any module
        return;
    tShelf &shelf = checkedItem(m_site.glbShelves, number);
    // For a module outside the calculations m_shelf stays null, and readCard() leaves its slots
    // alone.
    if (shelf.bInCalculation)
        m_shelf = &shelf;
}

/// The switch does not list the second slot of a Vocalane server, and shows no card in the first.
void ShelfReader::askVocalane(QStringView preposition)
{
    // m_emptySlot is above 0 only when readCard() has filled a slot of a module that counts, so
    // m_shelf is not null further down.
    if (m_emptySlot == 0 || !HasElanForRelease24(m_site.glbRelease, m_site.glbIoDevices, m_vocalaneFound))
        return;
    const QString question = u"Is there a Vocalane configured %1 slot %2 and %3 of Shelf #%4?"_s.arg(preposition)
                                 .arg(m_emptySlot)
                                 .arg(m_emptySlot + 1)
                                 .arg(m_number);
    if (!askAndLog(question, m_site.glbQuestionLog))
        return;
    m_vocalaneFound = true;
    tShelfSlot &slot = m_shelf->aSlots.at(m_emptySlot);
    // With width 2, coverSlots() later takes the next slot too.
    slot.iSlotState = 2;
    slot.sCard = SlotText::Vocalane;
    slot.sCardName = SlotText::Vocalane;
}

void ShelfReader::readCard(const QString &line)
{
    m_hasCards = true;
    if (!m_shelf)
        return;
    const int number = toInt32(toNumber(numberBehind(line, "CARD"_L1)));
    tShelfSlot &slot = checkedItem(m_shelf->aSlots, number);

    constexpr int lastOfFirstHalf = 7;
    // A gap in the numbers behind an empty slot is suspicious: if slot 4 is empty and the next
    // line is for slot 6, then 6 > 5, and the question names slots 4 and 5. A gap behind slot 7
    // raises no question here. This must run before m_emptySlot changes to suit the new line.
    if (number > m_emptySlot + 1 && m_emptySlot != lastOfFirstHalf)
        askVocalane(u"in");

    const QString text = cardTextOf(line);
    m_emptySlot = text.isEmpty() ? number : 0;
    // A slot without a card text is looked up as Blank. Where that text stays in the slot,
    // setCardKind() can later replace it with the kind of card.
    const IpeCard card = m_finder.find(
        text.isEmpty() ? SlotText::Blank : text, {.text = slotPlace(m_number, number), .isOnShelf = true});
    slot.iSlotState = card.slotsUsed;
    slot.sCard = trimBlanks(card.code);
    slot.sCardName = card.isListed ? card.name : u"Not Available"_s;
    // This sets unused ports and units to "0", so AllocateUnusedPorts() and the steps behind it
    // must run after the shelves are read.
    if (card.portCapacity)
        setPorts(*card.portCapacity, slot);
}

// This may run before the first module, and twice for one that ends with "****". Clearing
// m_emptySlot keeps it from asking again about the same slot or carrying it into the next module.
void ShelfReader::endShelf()
{
    settleSilentShelf();
    constexpr int lastSlot = 15;
    // If slot 14 was empty and the last one listed, the question names 14 and 15. Slot 15 has no
    // slot behind it.
    if (m_emptySlot < lastSlot)
        askVocalane(u"on");
    m_emptySlot = 0;
}

void ShelfReader::settleSilentShelf()
{
    const auto isHere = [this](const ModuleSlot &place) { return place.first == m_number; };
    // Silence alone does not count against a module: without a refusal and without units on it, it
    // passes as empty and its slots stay free.
    const bool isEmpty = !m_isRefused && std::ranges::none_of(m_slotsWithUnits, isHere); // then it is silent, too
    if (!m_shelf || m_hasCards || isEmpty)
        return;
    m_shelf->bInCalculation = false;
    // Later calls then find no module and do not warn again.
    m_shelf = nullptr;
    warnOutOfOrder(m_site.glbErrors, {moduleName(m_number)}, u"cards and free slots");
}

void ShelfReader::warnOfOthers() const
{
    QStringList modules;
    for (int number = 0; number < m_site.glbShelves.size(); ++number) {
        // Modules that settleSilentShelf() took out of the calculations are skipped, so they are
        // not reported twice.
        if (!m_site.glbShelves[number].bInCalculation)
            continue;
        if (m_site.glbSilentControllers.contains(number))
            warnOutOfOrder(m_site.glbErrors, {u"Controller of "_s + moduleName(number)}, u"card codes");
        if (!m_listed.contains(number))
            modules.append(u'#' + QString::number(number));
    }
    // The extraction learns from LD 97 which modules there are. Where that is refused, it asks for none.
    if (!modules.isEmpty())
        warnAbout(m_site.glbErrors,
            u"The LOG file lacks the cards of IPE Module %1 - All slots count as free\r"
            "    Please, extract the file again"_s.arg(modules.join(u", ")));
}

void ShelfReader::addSilentCards()
{
    for (const auto &[module, number] : m_slotsWithUnits) {
        // A module in use that was not listed has been reported as a whole by warnOfOthers(); its
        // slots stay as they are.
        if (!m_listed.contains(module) || !m_site.glbShelves.value(module).bInCalculation)
            continue;
        auto &slots = m_site.glbShelves[module].aSlots;
        // Only a slot that is still Unequipped is filled. One that a wide card covers keeps its
        // text.
        if (number >= int(slots.size()) || slots[number].sCard != SlotText::Unequipped)
            continue;
        tShelfSlot &slot = slots[number];
        slot.iSlotState = 1;
        slot.sCard = SlotText::NoCode;
        slot.sCardName = u"Not Available"_s;
    }
}

void warnOfSilentCards(const QList<tShelf> &shelves, QStringList &warnings)
{
    for (int module = 0; module < shelves.size(); ++module) {
        const auto &slots = shelves[module].aSlots;
        // The last argument tells whether the slot behind is Unequipped. It is false for the last
        // slot, which has none behind it.
        for (int slot = 0; slot < int(slots.size()); ++slot)
            if (slots[slot].sCard == SlotText::NoCode)
                warnOfSilentCard(warnings, slotPlace(module, slot),
                    slot + 1 < int(slots.size()) && slots[slot + 1].sCard == SlotText::Unequipped);
    }
}

void coverShelfSlots(int number, tShelf &shelf, QStringList &errors)
{
    std::vector<SlotWidth> cards;
    // The entries refer to card and width in the shelf itself, so coverSlots() changes the slots
    // directly. isFree is a copy made before that.
    for (tShelfSlot &slot : shelf.aSlots)
        cards.push_back({slot.sCard, slot.iSlotState, slot.sCard == SlotText::Unequipped});
    coverSlots(
        cards, [number](int slot) { return u"slot %1 (Shelf # %2)"_s.arg(slot).arg(number); }, errors);
    for (tShelfSlot &slot : shelf.aSlots)
        if (slot.sCard == SlotText::Covered)
            slot.sCardName = SlotText::Unequipped;
}

}

std::optional<ModuleSlot> findModuleSlot(const QString &cardTn, const QList<tSuperloop> &superloops)
{
    // If superloop 12 has module 3 as its sModule1, "012 1 07" gives module 3, slot 7. An unknown
    // superloop gives no value.
    const CardTn tn(cardTn);
    const auto superloop = std::ranges::find(superloops, leadingNumber(tn.superloop), &tSuperloop::iSuperloop);
    if (superloop == superloops.end())
        return {};
    const QString &module = tn.shelf == u"0" ? superloop->sModule0 : superloop->sModule1;
    return ModuleSlot(toInt32(leadingNumber(module)), toInt32(leadingNumber(tn.card)));
}

QHash<int, QHash<int, QString>> readModuleCards(LogFile &log)
{
    QHash<int, QHash<int, QString>> modules;
    // CARD lines before the first IDCS line fall under module 0.
    int module = 0;
    while (const auto line = log.nextInSection()) {
        if (line->contains("CARD"_L1, Qt::CaseInsensitive)) {
            modules[module].insert(toInt32(leadingNumber(numberBehind(*line, "CARD"_L1))), cardTextOf(*line));
        } else if (line->contains("IDCS"_L1, Qt::CaseInsensitive)) {
            module = toInt32(leadingNumber(numberBehind(*line, "IDCS"_L1)));
            // Entered at once, so that a module without cards appears as well. If a module is
            // listed twice, the later list replaces the earlier one.
            modules.insert(module, {});
        }
    }
    return modules;
}

void ReadShelfCards(const QString &logFile, const DataPaths &paths, const PartCodes &codes, LoadedSite &site)
{
    readLog(logFile, 233, [&](LogFile &log) {
        ShelfReader shelves(paths, codes, site);
        log.seekSection(u"IDCS", u"identify List of Card ID per controller");
        while (const auto line = log.nextInSection()) {
            if (line->contains("CARD"_L1, Qt::CaseInsensitive)) {
                shelves.readCard(*line);
            } else if (line->contains("IDCS"_L1, Qt::CaseInsensitive)) {
                shelves.endShelf();
                // A switch without a module in use is asked for "IDCS" alone.
                shelves.beginShelf(toInt32(leadingNumber(numberBehind(*line, "IDCS"_L1))));
            } else if (line->contains("****"_L1)) {
                shelves.endShelf();
            } else if (isRefusal(*line)) {
                shelves.noteRefusal();
            }
        }
        // Settles the last module if the section ended without "****".
        shelves.settleSilentShelf();
        shelves.warnOfOthers();
        // Slots must be covered before addSilentCards(). The slot behind a card of width 2 is then
        // no longer Unequipped and gets no card of its own, and a card added for its units cannot
        // take the room that a wide card needs.
        for (int shelf = 0; shelf < site.glbShelves.size(); ++shelf)
            coverShelfSlots(shelf, site.glbShelves[shelf], site.glbErrors);
        shelves.addSilentCards();
        warnOfSilentCards(site.glbShelves, site.glbErrors);
    });
}
