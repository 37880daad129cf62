#pragma once

#include <QDateTime>
#include <QString>

// The lines around the prints of an extraction. A load takes the program's version and the date from the first. Each
// stands between two carriage returns.

QString headerStamps(const QString &programVersion, const QDateTime &now, const QString &siteLocation);

QString trailerStamps(const QString &programVersion, const QDateTime &now, int seconds, int bauds);
