#pragma once

#include "data/makedatabase/sources.h"

struct DatabaseSource {
    QString name; ///< of its folder, and of the file that is made
    QString password;
};

/// Makes a database from the tables in its folder, and gives back what is wrong with their cells.
/// Row n of a table stands in line n + 1 of its file.
QStringList makeDatabase(const Sources &sources, const DatabaseSource &source, const QString &path);
