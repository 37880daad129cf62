#pragma once

#include "platform/database/database.h"
#include "platform/error/error.h"

struct sqlite3;
struct sqlite3_stmt;

/// What went wrong last on a connection.
Error databaseError(sqlite3 *handle);

/// One statement with its values, ready to run.
class Statement {
public:
    Statement(sqlite3 *handle, const QString &sql, const QVariantList &values);

    /// Goes to the next row; false behind the last one.
    bool next();

    QStringList columnNames() const;
    Row::Columns columns() const;
    QVariantList row() const;

private:
    struct Finalize {
        void operator()(sqlite3_stmt *statement) const;
    };

    void bind(int place, const QVariant &value);
    QVariant value(int column) const;

    sqlite3 *m_handle;
    std::unique_ptr<sqlite3_stmt, Finalize> m_statement;
};
