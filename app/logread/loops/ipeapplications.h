#pragma once

#include "app/common/state/sitecards.h"

#include <QStringList>

/// How a system asks for its IPE applications. "%1" is the number of places where one still fits.
struct ApplicationQuestion {
    QString title;
    QString both; // "%1 MAX and %2 LINK/CCR applications exist "
    QString place; // "on this system which may be installed in working IPE shelves."
    QString fewPlaces; // the same with fewer places than applications
    QString request;
};

/// How many cards of a width still fit into a row of slots; for each slot whether it can be used.
int countPlaces(int width, const QList<bool> &slotsOpen);

/// How many of the IPE applications among the I/O devices are installed on cards of their own. Notes question and
/// answer. Where there are none or no place for them, nobody is asked.
int askIpeApplications(
    const ApplicationQuestion &question, int places, const SiteCards &cards, QStringList &questionLog);
