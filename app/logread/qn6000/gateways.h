#pragma once

#include "app/common/state/sitegateways.h"

// How prints and lists name a media gateway and its cards.

/// The place of a card, as far as a text gives it: "004 0 05 00" is card 05 of superloop 004, shelf 0.
struct CardTn {
    CardTn() = default;
    explicit CardTn(QString text);

    /// Behind the word TN of a line: "TN   004 0 05 00". Empty on other lines.
    static CardTn in(const QString &line);

    QString gateway() const { return superloop + u' ' + shelf; }

    QString superloop;
    QString shelf;
    QString card;
};

bool isUp(const tGatewayShelf &gateway);

/// Whether a gateway is there but down. Other rows of the table stand for shelves without a gateway.
bool isOutOfReach(const tGatewayShelf &gateway);

/// The first gateway with these numbers, however many digits they have; null: there is none.
tGatewayShelf *findGateway(QList<tGatewayShelf> &gateways, const CardTn &tn);

/// The same among the gateways that are up.
tGatewayShelf *findGatewayInUse(QList<tGatewayShelf> &gateways, const CardTn &tn);

/// "004 0 07" for slot 7. Other lists name the cards of a gateway in exactly these digits.
QString slotPosition(const tGatewayShelf &gateway, int slot);

/// The slot at such a position; null: there is none.
tGatewaySlot *findSlot(QList<tGatewayShelf> &gateways, const QString &position);

/// An SSC has cards in slots 5 and 6, which other gateways lack.
void makeSsc(tGatewayShelf &gateway);
