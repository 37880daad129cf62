/*
 * Turns the switch's answers about its IPE cards into card codes, widths and port counts in the
 * site's cabinet slots. CabinetReader takes the answers one by one, then judges slots 4 to 6
 * together, since one 48-port card may have answered for all three. After the log is read,
 * cabinets that stayed silent though units are listed on them are reported, wide cards take the
 * slots behind them, and cards without a usable code are warned of. The slot table must already be
 * laid out, with its cabinets opened and loops placed.
 */
#include "app/logread/cards/cabinetcards.h"

#include "app/common/cabinets.h"
#include "app/common/outoforder.h"
#include "app/common/questions.h"
#include "app/common/referencedata.h"
#include "app/common/state/slottexts.h"
#include "app/logread/cards/cabinettable.h"
#include "app/logread/cards/ipecards.h"
#include "app/logread/cards/portfigures.h"
#include "app/refdata/predicates.h"
#include "platform/text/text.h"

#include <algorithm>
#include <array>
#include <optional>
#include <span>
#include <vector>

using namespace Qt::StringLiterals;

namespace {

// One reader serves the whole section, because m_vocalaneFound and m_answers carry what earlier
// slots answered over to later ones.
class CabinetReader {
public:
    CabinetReader(const DataPaths &paths, const PartCodes &codes, LoadedSite &site)
        : m_engCodes(referenceDatabase(paths.glbEngCodeDbPath))
        , m_codes(codes)
        , m_site(site)
        , m_finder(paths, codes, site.glbQuestionLog)
    {
    }

    void readCard(const CardAnswer &found);
    void settleTripleCard();

private:
    QString cardInEmptySlot(int slot);
    bool isVocalane(int slot);
    void store(const IpeCard &card, tCabinetSlot &slot);

    Database m_engCodes;
    const PartCodes &m_codes;
    LoadedSite &m_site;
    IpeCardFinder m_finder;
    bool m_vocalaneFound = false;

    // A 48-port card fills the slots 4 to 6 of the main cabinet, where each may answer for it.
    std::array<std::optional<QString>, 3> m_answers; // none: not asked
};

bool isInTripleSlot(int slot)
{
    return slot >= 4 && slot <= 6;
}

void CabinetReader::readCard(const CardAnswer &found)
{
    const int number = toInt32(leadingNumber(found.slot));
    // An answer without a leading slot number belongs to no slot and is passed over.
    if (number == 0)
        return;
    tCabinetSlot &slot = checkedItem(m_site.glbCabinetSlots, number);
    if (slot.sSlotKind == SlotText::NoCabinet) {
        warnOfSilentCabinet(cabinetOf(number), m_site.glbErrors);
        return;
    }
    // A silent cabinet gets only a warning, but a card answering from a slot held by a loop or
    // otherwise not IPE contradicts the table and ends the reading with 247.
    if (slot.sSlotKind != u"DMAIL" && slot.sSlotKind != SlotText::Ipe)
        throw Error::own(
            247, u"Configuration not recognized : IPE card slot #%1 stored as non-IPE Card slot"_s.arg(found.slot));

    QString text = cardTextOf(found.answer);
    // Holds for the ninth slot of each cabinet: 9, 19, 29 and so on.
    if (number % 10 == 9)
        text = replaceAll(text, m_codes.SlotNineCardCode, m_codes.SlotNineVariantCode);
    // Slot 4 goes to index 0. An empty text is kept as well: it means the slot was asked and named
    // no card, unlike nullopt, which means it was not asked.
    if (isInTripleSlot(number))
        m_answers[number - 4] = text;
    if (text.isEmpty())
        text = cardInEmptySlot(number);
    store(m_finder.find(text, {cabinetPlace(number)}), slot);
}

/// What an empty answer stands for.
QString CabinetReader::cardInEmptySlot(int slot)
{
    // On a chassis an empty answer follows slot 4. If slot 4 itself was empty, readCard has just
    // stored the empty text at index 0, so the 48-port code replaces it; empty answers from 5 and
    // 6 then copy that code. This relies on slot 4 being read before them.
    if (isInTripleSlot(slot) && m_site.glbChassisSystem && m_answers[0]) {
        const QString card = m_answers[0]->isEmpty() ? m_codes.DigitalLine48CardCode : *m_answers[0];
        m_answers[slot - 4] = card;
        return card;
    }
    if (isVocalane(slot))
        return SlotText::Vocalane;
    return slot == 10 && m_site.glbMailAgents > 0 ? SlotText::DravonaMail : SlotText::Blank;
}

bool CabinetReader::isVocalane(int slot)
{
    if (!CheckElanAml(m_site.glbRelease, m_site.glbCabinetSlots, m_site.glbIoDevices, m_vocalaneFound, slot))
        return false;
    // The tenth slot of a cabinet has none behind it there, so the question names that slot alone.
    if (slot % 10 != 0)
        return askVocalaneInTwoSlots(slot % 10, cabinetName(cabinetOf(slot)), m_site.glbQuestionLog);
    return askAndLog(u"Is there a Vocalane configured in %1 ?"_s.arg(cabinetPlace(slot)), m_site.glbQuestionLog);
}

void CabinetReader::store(const IpeCard &card, tCabinetSlot &slot)
{
    slot.sCardCode = card.code;
    slot.iNotFree = card.slotsUsed;
    // Without a known capacity the slot keeps the port figures it has.
    if (card.portCapacity)
        setPorts(*card.portCapacity, slot);
    // From here on CheckElanAml is told that a Vocalane has been found, which bears on the
    // question for later empty slots.
    if (card.isListed && card.code == SlotText::Vocalane)
        m_vocalaneFound = true;
    if (!card.isListed && card.code == SlotText::DravonaMail) {
        slot.sSlotKind = u"DMAIL"_s;
        slot.sCardName = u"DravonaMail"_s;
    }
}

/// Gives the slots 4 to 6 to the 48-port card, unless the card there has another part code.
void MarkTripleSlotCard(const PartCodes &codes, QList<tCabinetSlot> &slots)
{
    // A code of six characters or fewer also leaves the three slots unmarked.
    const QString code = slots[4].sCardCode;
    const bool isOtherCard = code.startsWith(codes.PartCodePrefix) && !code.startsWith(codes.DigitalLineCard48Code());
    if (code.size() <= 6 || isOtherCard)
        return;
    for (int slot = 4; slot <= 6; ++slot) {
        // Slot 4 stands for the whole card and the other two are covered by it; 16 ports on each
        // make up the 48.
        slots[slot].sCardCode = slot == 4 ? codes.DigitalLine48CardCode : SlotText::Covered;
        setPorts(16, slots[slot]);
    }
}

/// Recognises the 48-port card by what the slots 4 to 6 answered.
void CabinetReader::settleTripleCard()
{
    QList<tCabinetSlot> &slots = m_site.glbCabinetSlots;
    const auto isCard48 = [this](const std::optional<QString> &answer) {
        return answer && answer->contains(m_codes.DigitalLineCard48Code());
    };
    // A slot that is out of order can only belong to the card, if there is one.
    const auto known = std::ranges::find_if(m_answers, isCard48);
    // If slot 4 named the 48-port card and slot 5 answered NoCode, slot 5 now holds the same text
    // as slot 4. If no slot named that card, NoCode becomes nullopt, as if the slot had not been
    // asked.
    std::ranges::replace(m_answers, SlotText::NoCode, known == m_answers.end() ? std::nullopt : *known);
    auto &[first, second, third] = m_answers;

    const auto isFree = [](const tCabinetSlot &slot) { return slot.sSlotKind == SlotText::Free; };
    // Only slot 4 can pass its answer on. A slot behind it that holds some other card keeps its
    // own, so the three will differ below.
    for (const int slot : {5, 6}) // behind it they may show no card
        if (isCard48(first) && (isFree(slots[slot]) || slots[slot].sCardCode == SlotText::Blank))
            m_answers[slot - 4] = first;
    // Three equal answers mean one card if they contain the 48-port code, or if the reference data
    // has no description for them. Three equal cards that are described there stay separate.
    if (first && first == second && first == third && (isCard48(first) || !findCardDescription(m_engCodes, *first))) {
        // The width of 3 is what coverCabinetSlots later hands to coverSlots for the card in slot
        // 4.
        if (isFree(slots[5]) || isFree(slots[6]))
            slots[4].iNotFree = 3;
        MarkTripleSlotCard(m_codes, slots);
    }

    const bool isMarked = slots[4].sCardCode == m_codes.DigitalLine48CardCode && slots[5].sCardCode == SlotText::Covered
        && slots[6].sCardCode == SlotText::Covered;
    // Reached, for example, when slot 5 alone names the 48-port card: the slots stay unmarked, yet
    // an answer speaks of it.
    if (!isMarked && std::ranges::any_of(m_answers, isCard48))
        m_site.glbErrors.append(
            u"ERROR: Unrecognized configuration: Slot 4, 5 and 6 should report a 48 ports digital Line-Card"_s);
}

/// The units on the cards of a cabinet are still listed when it does not answer.
void warnOfCabinetsWithUnits(LoadedSite &site)
{
    QStringList cards;
    for (const tTelephone &telephone : std::as_const(site.glbTelephoneList))
        if (needCard(telephone))
            cards.append(telephone.sCardTn.left(3));
    for (const auto &card : std::as_const(site.glbUnusedPortCards))
        cards.append(card->SlotNumber);

    const auto &slots = site.glbCabinetSlots;
    for (const QString &card : std::as_const(cards)) {
        const double slot = leadingNumber(card); // those above 50 are virtual
        // The range is tested before indexing, so virtual card numbers are skipped instead of
        // failing.
        if (slot > 0 && slot < double(slots.size()) && slots[int(slot)].sSlotKind == SlotText::NoCabinet)
            warnOfSilentCabinet(cabinetOf(int(slot)), site.glbErrors);
    }
}

/// Lets the wide cards of a cabinet take the slots behind them.
void coverCabinetSlots(int cabinet, LoadedSite &site)
{
    // Cabinet 1 starts at slot 11, and its span runs to slot 20. The span refers to the site's own
    // list, so changes to its slots last.
    const int first = 10 * cabinet + 1;
    const auto slots = std::span(site.glbCabinetSlots).subspan(first, 10);
    std::vector<SlotWidth> cards;
    for (tCabinetSlot &slot : slots) {
        const bool isLast = &slot == &slots.back(); // where a serial link may be noted, too
        cards.push_back(
            {slot.sCardCode, slot.iNotFree, slot.sSlotKind == SlotText::Free && (slot.iNotFree == 0 || isLast)});
    }
    coverSlots(
        cards, [first](int index) { return cabinetPlace(first + index); }, site.glbErrors);
    // The slot may have been Free before; as Ipe it no longer counts as free room.
    for (tCabinetSlot &slot : slots)
        if (slot.sCardCode == SlotText::Covered)
            slot.sSlotKind = SlotText::Ipe;
}

}

void ReadCabinetIpeCards(const QString &logFile, const DataPaths &paths, const PartCodes &codes, LoadedSite &site)
{
    readLog(logFile, 247, [&](LogFile &log) {
        CabinetReader cabinets(paths, codes, site);
        log.seekSection(u"IDC2", u"identify IPE Cards");
        while (const auto found = nextCardAnswer(log))
            cabinets.readCard(*found);
        // Needs the answers of all three slots, so it waits until the section has been read.
        cabinets.settleTripleCard();
    });
    warnOfCabinetsWithUnits(site);
    for (int cabinet = 0; cabinet < int(site.glbCabinets.size()); ++cabinet)
        coverCabinetSlots(cabinet, site);
    const auto &slots = site.glbCabinetSlots;
    // Runs after the covering, when slots given to wide cards no longer read as Free. The tenth
    // slot of a cabinet must not look into the next one, and value() yields a default slot past
    // the end of the list.
    for (int slot = 1; slot < slots.size(); ++slot)
        if (slots[slot].sCardCode == SlotText::NoCode)
            warnOfSilentCard(site.glbErrors, cabinetPlace(slot),
                slot % 10 != 0 && slots.value(slot + 1).sSlotKind == SlotText::Free);
}
