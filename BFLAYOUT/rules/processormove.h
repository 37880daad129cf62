#pragma once

#include "BFLAYOUT/survey/opensurvey.h"

/// The two groups as they were before the move.
struct GroupExchange {
    NetworkGroup giving;
    NetworkGroup taking;
};

/// Brings the processor into a group, or out of it into the first group that has none. The two exchange their kind and
/// engineering code; their slots are the host's business. No value: there is no such pair, and nothing has changed.
std::optional<GroupExchange> exchangeGroups(OpenSurvey &survey, int groupId, bool intoGroup);

/// The cards in the modules of both groups before the host rewrites all their slots. It puts in what it knows, and no
/// more: not what the user has typed, and nothing at all where the survey is of no loaded system.
class MovedCards {
public:
    MovedCards(OpenSurvey &survey, const GroupExchange &move);

    /// What the user has made of a card holds at the card's new place. A card that the host has not put anywhere stays
    /// where it was. If another one has its slot now, or it belongs to a side of the processor that the group has no
    /// module for, the user is asked. False: the processor shall not move.
    bool putBack(OpenSurvey &survey) const;

private:
    struct Card {
        int SlotID;
        int Module_ID;
        int Module_No;
        int Slot_No;
        QString CardID;
        QString CardIDInit;
        int ActionToRun;
        QString DaughterBoard;
        bool isSuccessor = false; ///< of one from before the move

        QString line() const;
    };

    static QList<Card> cardsOf(OpenSurvey &survey, const GroupExchange &move);
    static QList<Card> cardsWhere(OpenSurvey &survey, const QString &condition, const QVariantList &values);
    void fetchLeftBehind(OpenSurvey &survey, QList<Card> &placed) const;

    GroupExchange m_move;
    QList<Card> m_cards;
};
