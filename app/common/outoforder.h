#pragma once

#include <QString>
#include <QStringList>

// On a switch in use some component is always out of order. The site loads without it, and the load's warnings say so.

/// Whether a line is a message of the switch: "TIM120 10:45 15/3/2004 CPU 0", "NPR327".
bool isMessage(const QString &line);

/// Whether the switch answers with a refusal in place of what it was asked: "NPR327", "MSDL 4: MAN DSBL", "LOOP UNEQ",
/// "NOT RESPONDING".
bool isRefusal(const QString &line);

/// Warns of components that are out of order, and says what the report and the order lack without them. All that lack
/// the same share one warning of the load, whichever reader finds them. None: no warning.
void warnOutOfOrder(QStringList &warnings, const QStringList &components, QStringView missing);

/// The same for a print that is refused, and what nobody knows without it.
void warnOfUnknown(QStringList &warnings, const QString &component, QStringView unknown);

/// The same for a card that does not tell its code. It may be a wide one that takes the free slot behind it, too.
void warnOfSilentCard(QStringList &warnings, const QString &card, bool isFreeBehind = false);
