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
    QString missingAnswer; // what the step fails with that gets none
    QString missingAnswerFewPlaces;
};

/// How many of the IPE applications among the I/O devices are installed on cards of their own. Notes question and
/// answer.
int askIpeApplications(
    const ApplicationQuestion &question, int places, const SiteCards &cards, QStringList &questionLog);
