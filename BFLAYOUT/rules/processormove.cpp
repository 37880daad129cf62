#include "BFLAYOUT/rules/processormove.h"

#include "app/common/state/codes.h"
#include "app/common/state/slottexts.h"
#include "BFLAYOUT/survey/codes.h"
#include "platform/boxes/boxes.h"

using namespace Qt::StringLiterals;

namespace {

bool isWithoutCard(const QString &text)
{
    return text.isEmpty() || isUnequipped(text) || text.compare(SlotText::Reserved, Qt::CaseInsensitive) == 0;
}

bool askToMove(const QStringList &lost, const QStringList &leftBehind, int groupId)
{
    QStringList reasons;
    if (!leftBehind.isEmpty())
        reasons.append(
            u"Group #%1 has only one module. These cards of the other side stay where they are:\r\r"_s.arg(groupId)
            + leftBehind.join(u'\r'));
    if (!lost.isEmpty())
        reasons.append(u"These cards lose their slots to others:\r\r"_s + lost.join(u'\r'));
    const Box question{.text = reasons.join(u"\r\r"_s) + u"\r\rDo you want to move the CPU?"_s,
        .icon = Icon::Exclamation,
        .buttons = Buttons::OkCancel,
        .title = u"Contains CPU"_s};
    return reasons.isEmpty() || dialogs().ask(question) == Answer::Ok;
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
    becomeLike(*shown, *other);
    becomeLike(*other, *shown);
    return intoGroup ? GroupExchange{.giving = *other, .taking = *shown}
                     : GroupExchange{.giving = *shown, .taking = *other};
}

QString MovedCards::Card::line() const
{
    return u"Module #%1, slot %2: %3"_s.arg(Module_No).arg(Slot_No).arg(CardID);
}

MovedCards::MovedCards(OpenSurvey &survey, const GroupExchange &move)
    : m_move(move)
    , m_cards(cardsOf(survey, move))
{
}

QList<MovedCards::Card> MovedCards::cardsOf(OpenSurvey &survey, const GroupExchange &move)
{
    const auto &[giving, taking] = move;
    return cardsWhere(survey, u"Module_ID IN (?, ?, ?, ?)"_s,
        {giving.ModuleID0, giving.ModuleID1, taking.ModuleID0, taking.ModuleID1});
}

QList<MovedCards::Card> MovedCards::cardsWhere(OpenSurvey &survey, const QString &condition, const QVariantList &values)
{
    QList<Card> cards;
    for (const Row &row : survey.query(u"SELECT * FROM AllUEM JOIN AllModules ON ModuleID = Module_ID "
                                       "WHERE %1 ORDER BY Module_ID, Slot_No"_s.arg(condition),
             values))
        cards.append({.SlotID = row.value(u"SlotID"_s).toInt(),
            .Module_ID = row.value(u"Module_ID"_s).toInt(),
            .Module_No = row.value(u"Module_No"_s).toInt(),
            .Slot_No = row.value(u"Slot_No"_s).toInt(),
            .CardID = row.text(u"CardID"_s),
            .CardIDInit = row.text(u"CardIDInit"_s),
            .ActionToRun = row.value(u"ActionToRun"_s).toInt(),
            .DaughterBoard = row.text(u"DaughterBoard"_s)});
    return cards;
}

/// Takes along the core cards that an earlier move into a group with one module has left in a third group. Else the
/// order would have them twice.
void MovedCards::fetchLeftBehind(OpenSurvey &survey, QList<Card> &placed) const
{
    constexpr int FirstCoreSlot = 9; // in a module with the processor
    constexpr int LastLoopSlot = 12; // in one without

    const auto &[giving, taking] = m_move;
    const QList<Card> elsewhere = cardsWhere(survey, u"Type1 = ? AND GroupID NOT IN (?, ?) AND Slot_No >= ?"_s,
        {eModuleKind::Network, giving.GroupID, taking.GroupID, FirstCoreSlot});
    for (const Card &card : elsewhere) {
        const auto place = std::ranges::find_if(placed, [&](const Card &other) {
            return !other.isSuccessor && !isWithoutCard(other.CardID) && other.Slot_No == card.Slot_No
                && other.CardID == card.CardIDInit
                && (other.Module_ID == taking.ModuleID0 || other.Module_ID == taking.ModuleID1);
        });
        if (place == placed.end())
            continue;
        place->isSuccessor = true;
        survey.updateSlot(place->SlotID, {{"CardID", card.CardID}});
        const bool takesLoops = card.Slot_No <= LastLoopSlot;
        const QString free = takesLoops ? SlotText::Unequipped : SlotText::Reserved;
        survey.updateSlot(card.SlotID,
            {{"CardID", free}, {"CardIDInit", free},
                {"ActionToRun", takesLoops ? +eActionSlot::ToUpdate : +eActionSlot::Reserved},
                {"DaughterBoard", QString()}});
    }
}

bool MovedCards::putBack(OpenSurvey &survey) const
{
    QList<Card> placed = cardsOf(survey, m_move);

    // Loops keep their order when they change their slots, so of several equal cards the first is the first again.
    const auto newPlaceOf = [&](const Card &card) {
        const auto isSame = [&](const Card &other) { return !other.isSuccessor && other.CardID == card.CardIDInit; };
        const auto inModule = std::ranges::find_if(
            placed, [&](const Card &other) { return other.Module_ID == card.Module_ID && isSame(other); });
        return inModule != placed.end() ? inModule : std::ranges::find_if(placed, isSame);
    };
    QList<Card> notPlaced;
    for (const Card &card : m_cards) {
        const auto place = isWithoutCard(card.CardIDInit) ? placed.end() : newPlaceOf(card);
        if (place != placed.end()) {
            place->isSuccessor = true;
            if (card.CardID != card.CardIDInit)
                survey.updateSlot(place->SlotID, {{"CardID", card.CardID}});
        } else if (!isWithoutCard(card.CardID) || !isWithoutCard(card.CardIDInit)) {
            notPlaced.append(card); // a card that the user has removed must not come back with a later move
        }
    }
    fetchLeftBehind(survey, placed);

    const auto &[giving, taking] = m_move;
    const auto isLeftBehind = [&](const Card &card) {
        return card.Slot_No >= 0
            && ((taking.ModuleID0 == Survey::NoModule && card.Module_ID == giving.ModuleID0)
                || (taking.ModuleID1 == Survey::NoModule && card.Module_ID == giving.ModuleID1));
    };
    QStringList lost;
    QStringList leftBehind;
    for (const Card &card : std::as_const(notPlaced)) {
        const auto now = std::ranges::find(placed, card.SlotID, &Card::SlotID);
        if (now->CardID == card.CardID && !std::exchange(now->isSuccessor, true))
            continue;
        const bool isRemoved = isWithoutCard(card.CardID);
        if (!isWithoutCard(now->CardID)) {
            if (!isRemoved)
                lost.append(card.line());
            continue;
        }
        survey.updateSlot(card.SlotID,
            {{"CardID", card.CardID}, {"CardIDInit", card.CardIDInit}, {"ActionToRun", card.ActionToRun},
                {"DaughterBoard", card.DaughterBoard}});
        if (!isRemoved && isLeftBehind(card))
            leftBehind.append(card.line());
    }
    return askToMove(lost, leftBehind, taking.GroupID);
}
