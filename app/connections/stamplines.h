#pragma once

#include <QDateTime>
#include <QString>

// The lines around the prints of an extraction. A load takes the program's version and the date from the first. Each
// stands between two carriage returns.

QString headerStamps(const QString &programVersion, const QDateTime &now, const QString &siteLocation);

/// Behind the header, for overlays that the switch refused before the main section. What that asks for depends on them,
/// so a load warns of each.
QString refusalStamps(const QStringList &overlays);

QString trailerStamps(const QString &programVersion, const QDateTime &now, int seconds, int bauds);
