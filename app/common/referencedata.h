#pragma once

#include "platform/database/database.h"

/// Opens one of the reference databases, which share a password.
Database referenceDatabase(const QString &path);

/// Opens a site survey as it was last saved.
Database savedSurvey(const QString &path);

/// The rows of a table that have these values.
struct TableRows {
    QString table;
    QList<std::pair<QString, QVariant>> key; ///< by column

    /// "RELEASE = ? AND TYPE = ?", for a statement that binds the values.
    QString condition() const;
    QVariantList values() const;
};

/// The failure of work that cannot do without these rows, where there are none.
Error missingRows(const TableRows &rows);

/// Reads such rows.
QList<Row> requiredRows(
    Database database, const QString &columns, const TableRows &rows, const QString &order = QStringLiteral("rowid"));
