#pragma once

#include "app/common/state/datapaths.h"
#include "platform/database/database.h"

#include <QList>
#include <QStringList>

// Systems, releases and sites that the reference databases know.

/// A row of the version table: which type of system a generic runs on.
struct SystemVersion {
    QString version;
    QString system;
    QString option;
    QString cpu;
};

/// All systems in table order. Shows what is wrong with the table, and then gives none.
QList<SystemVersion> LoadVersionTable(const DataPaths &paths);

/// The items of a release list: an empty one, then the releases that have a package list ("25.40"), in table order.
/// Fails with the failure of the database.
QStringList FillReleaseList(const DataPaths &paths);

/// The column that holds the package list of a release: "RLS25_40" for "25.40".
QString releaseColumn(const QString &release);

/// The region of a site; empty for an unknown one. The packaging reference becomes 0 to 3 by the release from which the
/// site uses feature packages, and stays when that cannot be told.
QString GetSiteFbpReference(const DataPaths &paths, const QString &site, int &fbpReference);

bool TableExists(Database &database, const QString &table);

/// Fails when there is no such table.
bool FieldExists(Database &database, const QString &table, const QString &field);
