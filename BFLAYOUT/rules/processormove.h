#pragma once

#include "BFLAYOUT/survey/opensurvey.h"

/// The two groups as they were before the move.
struct GroupExchange {
    NetworkGroup giving;
    NetworkGroup taking;

    bool concerns(int groupId) const { return groupId == giving.GroupID || groupId == taking.GroupID; }
};

/// Brings the processor into a group, or out of it into the first group that has none. The two exchange their kind and
/// engineering code; their slots are the host's business. No value: there is no such pair, and nothing has changed.
std::optional<GroupExchange> exchangeGroups(OpenSurvey &survey, int groupId, bool intoGroup);

/// A slot in a module of a network group.
struct GroupSlot {
    int SlotID;
    int GroupID;
    int side; ///< of the group: 0 or 1
    int Module_No;
    int Slot_No;
    QString CardID;
    QString CardIDInit;
    int ActionToRun;
    QString DaughterBoard;
    bool isTaken = false; ///< by a card from before the move
};

/// The cards around a move, from before the host rewrites the slots of both groups. It puts in what it knows of the
/// loaded site, or nothing at all. Then each card of the survey finds its new slot:
/// - The cards of the processor go with it, side by side. Those of a side that its new group has no module for stay
///   behind, until it moves on.
/// - Loop and fibre ring cards go where their loops are now.
/// - A card that the user has added stays, or goes as its loops do if another one has its slot now.
/// - An MSDL card goes where the host guesses it, or into any free slot of its group.
class MovedCards {
public:
    MovedCards(OpenSurvey &survey, const GroupExchange &move);

    /// Asks the user if a card stays behind or finds no slot. False: the processor shall not move.
    bool putBack(OpenSurvey &survey) const;

private:
    GroupExchange m_move;
    QList<GroupSlot> m_cards;
};
