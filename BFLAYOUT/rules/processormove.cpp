/*
 * Swaps the processor between two network groups and then finds a slot for each card that this
 * concerns. exchangeGroups() comes first, as its result tells which groups take part. MovedCards
 * then copies the cards out of the old slots, and after the host has rewritten these, putBack()
 * lets a NewSlots object place them. NewSlots chooses from a list of slots in memory and writes a
 * slot to the survey when it fills or clears one. Each placement can depend on those before it,
 * since they may have used up a slot.
 */
#include "BFLAYOUT/rules/processormove.h"

#include "app/common/state/codes.h"
#include "app/common/state/slottexts.h"
#include "BFLAYOUT/survey/codes.h"
#include "platform/boxes/boxes.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

/// What a card belongs to. In this order they choose their slots.
enum class Owner { Loops, Processor, User, Group };

bool isCard(const QString &text)
{
    return !text.isEmpty() && !isUnequipped(text) && text.compare(SlotText::Reserved, Qt::CaseInsensitive) != 0;
}

/// Whether the program has put a card there. One that the user has removed moves, too: it must not come back.
bool isKnown(const GroupSlot &slot)
{
    return isCard(slot.CardIDInit);
}

/// The switch tells only the group of an MSDL card.
bool isGuess(const GroupSlot &slot)
{
    return isKnown(slot) && slot.ActionToRun == eActionSlot::MSDLPlaceHolder;
}

/// By the processor, in a module that no longer has it.
bool isLeftBehind(const GroupSlot &slot)
{
    return isKnown(slot) && slot.ActionToRun == eActionSlot::Reserved;
}

bool hasModule(const NetworkGroup &group, int side)
{
    return (side == 0 ? group.ModuleID0 : group.ModuleID1) != Survey::NoModule;
}

/// Loops and processor are known to the host as well, so that the same card may be there already.
bool isFree(const GroupSlot &slot, Owner owner)
{
    if (owner == Owner::Loops || owner == Owner::Processor)
        return !slot.isTaken;
    // For a card of the user only CardID counts, so it may go where a known card was removed. A
    // card of the group must not, or the record of that removal would be lost.
    return !isCard(slot.CardID) && (owner == Owner::User || !isKnown(slot));
}

// Side is a comparison made in SQL: 1 for the group's second module, otherwise 0. The sort order
// decides which free slot choicesInGroup() offers first.
QList<GroupSlot> slotsOfGroups(OpenSurvey &survey)
{
    const QList<Row> rows = survey.query(u"SELECT AllUEM.*, Module_No, GroupID, ModuleID = ModuleID1 AS Side "
                                         "FROM AllGroups JOIN AllModules USING (GroupID) JOIN AllUEM "
                                         "ON Module_ID = ModuleID WHERE Type1 = ? ORDER BY ModuleID, Slot_No"_s,
        {eModuleKind::Network});
    QList<GroupSlot> slots;
    for (const Row &row : rows)
        slots.append({.SlotID = row.value(u"SlotID"_s).toInt(),
            .GroupID = row.value(u"GroupID"_s).toInt(),
            .side = row.value(u"Side"_s).toInt(),
            .Module_No = row.value(u"Module_No"_s).toInt(),
            .Slot_No = row.value(u"Slot_No"_s).toInt(),
            .CardID = row.text(u"CardID"_s),
            .CardIDInit = row.text(u"CardIDInit"_s),
            .ActionToRun = row.value(u"ActionToRun"_s).toInt(),
            .DaughterBoard = row.text(u"DaughterBoard"_s)});
    return slots;
}

/// The slots as the host has left them, for the cards to choose from.
class NewSlots {
public:
    NewSlots(OpenSurvey &survey, const GroupExchange &move);

    void take(const QList<GroupSlot> &cards);

    /// Why the user may not want this. Empty: all cards have moved.
    QStringList objections() const;

private:
    Owner ownerOf(const GroupSlot &card) const;
    bool staysBehind(const GroupSlot &processorCard) const { return !hasModule(m_move.taking, processorCard.side); }
    void place(GroupSlot card, Owner owner);
    QList<GroupSlot *> choices(const GroupSlot &card, Owner owner);
    QList<GroupSlot *> choicesInGroup(const GroupSlot &card);
    GroupSlot *find(int group, int side, int number);
    GroupSlot *slotOfLoops(const GroupSlot &card);
    LoopSlots loopSlots(bool withProcessor) const;
    int firstSlot(int group) const { return loopSlots(group == m_move.taking.GroupID).first; }
    int addedByUser(const GroupSlot &like) const;
    void fill(GroupSlot &slot, const GroupSlot &card);
    void clear(GroupSlot &slot);
    void write(const GroupSlot &slot);

    OpenSurvey &m_survey;
    const GroupExchange &m_move;
    QList<GroupSlot> m_slots;
    QList<GroupSlot> m_guesses; ///< of the host
    QStringList m_leftBehind;
    QStringList m_lost;
};

// Lifts the host's guesses out of both groups, so that other cards can have their slots. This
// happens in memory only. The rows follow in take(): each guessed slot is the first choice for a
// card of its kind, unless another card has been written there by then.
NewSlots::NewSlots(OpenSurvey &survey, const GroupExchange &move)
    : m_survey(survey)
    , m_move(move)
    , m_slots(slotsOfGroups(survey))
{
    for (GroupSlot &slot : m_slots) {
        if (m_move.concerns(slot.GroupID) && isGuess(slot)) {
            m_guesses.append(slot);
            slot.CardID = slot.CardIDInit = SlotText::Unequipped;
        }
    }
}

void NewSlots::take(const QList<GroupSlot> &cards)
{
    for (const Owner owner : {Owner::Loops, Owner::Processor, Owner::User, Owner::Group})
        for (const GroupSlot &card : cards)
            if (ownerOf(card) == owner)
                place(card, owner);

    // Those that had found no slot so far. The user may have put them in by hand.
    while (!m_guesses.isEmpty()) {
        GroupSlot card = m_guesses.constFirst();
        // Example: the user has added one such card and the host guesses two. The count is 1, so
        // the first guess is stored in CardIDInit only, like a card that was removed. That brings
        // the count to 0, and the second guess goes in as a real card.
        if (addedByUser(card) > 0)
            card.CardID = SlotText::Unequipped;
        place(card, Owner::Group);
    }
}

QStringList NewSlots::objections() const
{
    QStringList reasons;
    if (!m_leftBehind.isEmpty())
        reasons.append(u"Group #%1 has only one module. These cards of the other side stay where they are:\r\r"_s.arg(
                           m_move.taking.GroupID)
            + m_leftBehind.join(u'\r'));
    if (!m_lost.isEmpty())
        reasons.append(u"These cards lose their slots to others:\r\r"_s + m_lost.join(u'\r'));
    return reasons;
}

// Judges by the place before the move. In the giving group LoopSlots(true) has the loops in slots
// 0 to 7 and the fibre ring in 8, so a known card in slot 9 goes with the processor, but one in
// slot 8 with the loops.
Owner NewSlots::ownerOf(const GroupSlot &card) const
{
    if (!isKnown(card))
        return Owner::User;
    if (isGuess(card))
        return Owner::Group;
    const bool isBehindLoops = card.GroupID == m_move.giving.GroupID && card.Slot_No > LoopSlots(true).fibreRing;
    return isBehindLoops || isLeftBehind(card) ? Owner::Processor : Owner::Loops;
}

void NewSlots::place(GroupSlot card, Owner owner)
{
    // By the mark Reserved, isLeftBehind() finds the card again at a later move, when MovedCards
    // may take it along.
    if (owner == Owner::Processor)
        card.ActionToRun = staysBehind(card) ? eActionSlot::Reserved : eActionSlot::None;

    const QList<GroupSlot *> slots = choices(card, owner);
    const auto chosen =
        std::ranges::find_if(slots, [&](const GroupSlot *slot) { return slot && isFree(*slot, owner); });
    const bool isLost = chosen == slots.end();
    if (!isLost)
        fill(**chosen, card);
    // A card from a third group was left there by an earlier move. Its old slot is emptied here,
    // because the host rewrites only the two groups of this move.
    if (!m_move.concerns(card.GroupID))
        clear(*find(card.GroupID, card.side, card.Slot_No));

    const QString line = u"Module #%1, slot %2: %3"_s.arg(card.Module_No).arg(card.Slot_No).arg(card.CardID);
    if (isLost && isCard(card.CardID))
        m_lost.append(line);
    else if (owner == Owner::Processor && staysBehind(card) && isCard(card.CardID))
        m_leftBehind.append(line);
}

/// The best first.
QList<GroupSlot *> NewSlots::choices(const GroupSlot &card, Owner owner)
{
    switch (owner) {
    case Owner::Loops:
        return {slotOfLoops(card)};
    case Owner::Processor:
        return {find(staysBehind(card) ? card.GroupID : m_move.taking.GroupID, card.side, card.Slot_No)};
    case Owner::User:
        // Example: the loops of the giving group now begin at slot 5. A user's card from slot 3
        // has to follow them to slot 8; one from slot 6 stays if it can, and otherwise goes to 11.
        if (card.Slot_No < firstSlot(card.GroupID))
            return {slotOfLoops(card)};
        return {find(card.GroupID, card.side, card.Slot_No), slotOfLoops(card)};
    default:
        return choicesInGroup(card);
    }
}

QList<GroupSlot *> NewSlots::choicesInGroup(const GroupSlot &card)
{
    QList<GroupSlot *> slots;
    const auto guess = std::ranges::find_if(m_guesses,
        [&](const GroupSlot &each) { return each.GroupID == card.GroupID && each.CardIDInit == card.CardIDInit; });
    // A guess is used up by the first card that matches it. This keeps take() from placing it
    // twice, and it is also what ends the loop there.
    if (guess != m_guesses.end()) {
        slots.append(find(guess->GroupID, guess->side, guess->Slot_No));
        m_guesses.erase(guess);
    }
    for (GroupSlot &slot : m_slots)
        if (slot.GroupID == card.GroupID && slot.Slot_No >= firstSlot(card.GroupID))
            slots.append(&slot);
    return slots;
}

GroupSlot *NewSlots::find(int group, int side, int number)
{
    const auto slot = std::ranges::find_if(m_slots,
        [&](const GroupSlot &each) { return each.GroupID == group && each.side == side && each.Slot_No == number; });
    return slot == m_slots.end() ? nullptr : &*slot;
}

// Translates a slot from the old layout to the new one. In the taking group the loops go from 5 to
// 12 down to 0 to 7, so slot 7 becomes 2, and the fibre ring goes from 2 to 8. The giving group
// does the reverse. Other slots keep their number.
GroupSlot *NewSlots::slotOfLoops(const GroupSlot &card)
{
    const bool takes = card.GroupID == m_move.taking.GroupID;
    const LoopSlots before = loopSlots(!takes);
    const LoopSlots now = loopSlots(takes);
    if (card.Slot_No == before.fibreRing)
        return find(card.GroupID, card.side, now.fibreRing);
    const int shift = before.contains(card.Slot_No) ? now.first - before.first : 0;
    return find(card.GroupID, card.side, card.Slot_No + shift);
}

/// Some systems have only modules that could hold the processor.
LoopSlots NewSlots::loopSlots(bool withProcessor) const
{
    // With this code both layouts are the same, so slotOfLoops() shifts nothing. The code is the
    // one from before the exchange.
    return LoopSlots(withProcessor || m_move.taking.EngCode == Survey::NoSuchModule);
}

/// Less those like it that he has removed.
int NewSlots::addedByUser(const GroupSlot &like) const
{
    // A known card still in its slot counts 1 - 1 = 0, one added by hand 1, and one removed -1.
    int count = 0;
    for (const GroupSlot &slot : m_slots)
        if (slot.GroupID == like.GroupID)
            count += int(slot.CardID == like.CardID) - int(slot.CardIDInit == like.CardID);
    return count;
}

void NewSlots::fill(GroupSlot &slot, const GroupSlot &card)
{
    // Loop and processor cards look at this flag alone; without it, two of them could get the same
    // slot.
    slot.isTaken = true;
    slot.CardID = card.CardID;
    slot.DaughterBoard = card.DaughterBoard;
    if (isKnown(card) || !isKnown(slot)) { // else it is as if the user had typed it over the known card
        slot.CardIDInit = card.CardIDInit;
        slot.ActionToRun = card.ActionToRun;
    }
    write(slot);
}

void NewSlots::clear(GroupSlot &slot)
{
    const bool takesLoops = loopSlots(false).contains(slot.Slot_No);
    slot.CardID = slot.CardIDInit = takesLoops ? SlotText::Unequipped : SlotText::Reserved;
    slot.ActionToRun = takesLoops ? eActionSlot::ToUpdate : eActionSlot::Reserved;
    slot.DaughterBoard.clear();
    write(slot);
}

void NewSlots::write(const GroupSlot &slot)
{
    m_survey.updateSlot(slot.SlotID,
        {{"CardID", slot.CardID}, {"CardIDInit", slot.CardIDInit}, {"ActionToRun", slot.ActionToRun},
            {"DaughterBoard", slot.DaughterBoard}});
}

}

std::optional<GroupExchange> exchangeGroups(OpenSurvey &survey, int groupId, bool intoGroup)
{
    const QList<NetworkGroup> groups = survey.rsAllGroups();
    const auto shown = std::ranges::find(groups, groupId, &NetworkGroup::GroupID);
    const auto other = std::ranges::find(groups, intoGroup ? +eHasCPU::Yes : +eHasCPU::No, &NetworkGroup::HasCPU);
    if (shown == groups.end() || other == groups.end() || shown->HasCPU == other->HasCPU)
        return {};

    const auto becomeLike = [&](const NetworkGroup &group, const NetworkGroup &model) {
        survey.updateGroup(
            group.GroupID, {{"NetType", model.NetType}, {"EngCode", model.EngCode}, {"HasCPU", model.HasCPU}});
    };
    // Both calls read the list fetched above, not the survey, so the second still finds the old
    // values of the shown group.
    becomeLike(*shown, *other);
    becomeLike(*other, *shown);
    return intoGroup ? GroupExchange{.giving = *other, .taking = *shown}
                     : GroupExchange{.giving = *shown, .taking = *other};
}

MovedCards::MovedCards(OpenSurvey &survey, const GroupExchange &move)
    : m_move(move)
    , m_cards(slotsOfGroups(survey))
{
    // A known card that the user has removed is kept too, so that its removal moves along. Other
    // groups contribute only cards left behind, and only where the taking group has a module on
    // their side.
    m_cards.removeIf([&](const GroupSlot &slot) {
        const bool comesAlong =
            move.concerns(slot.GroupID) || (isLeftBehind(slot) && hasModule(move.taking, slot.side));
        return !comesAlong || !(isKnown(slot) || isCard(slot.CardID));
    });
}

// The new slots are written before the question is asked. After Cancel these edits are still in
// the working copy, and it is up to the caller to undo them.
bool MovedCards::putBack(OpenSurvey &survey) const
{
    NewSlots slots(survey, m_move);
    slots.take(m_cards);
    const QStringList objections = slots.objections();
    const Box question{.text = objections.join(u"\r\r"_s) + u"\r\rDo you want to move the CPU?"_s,
        .icon = Icon::Exclamation,
        .buttons = Buttons::OkCancel,
        .title = u"Contains CPU"_s};
    return objections.isEmpty() || dialogs().ask(question) == Answer::Ok;
}
