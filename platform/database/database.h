#pragma once

#include "platform/export.h"

#include <functional>
#include <memory>
#include <QHash>
#include <QList>
#include <QString>
#include <QVariant>

/// One row of an answer. Columns are found in any letter case; a missing one throws NoSuchItem.
class PLATFORM_EXPORT Row {
public:
    using Columns = QHash<QString, int>;

    Row(std::shared_ptr<const Columns> columns, QVariantList values);

    /// Null is an invalid QVariant.
    QVariant value(const QString &column) const;
    /// By place, from 0.
    QVariant value(int column) const;
    /// "" for Null.
    QString text(const QString &column) const;
    bool isNull(const QString &column) const;
    /// In the order of the columns.
    const QVariantList &values() const { return m_values; }

private:
    std::shared_ptr<const Columns> m_columns;
    QVariantList m_values;
};

class Error;

/// Whether a statement was refused for what it says or for its values. The file is then as good as before.
PLATFORM_EXPORT bool isFaultOfStatement(const Error &failure);

/// Whether a statement has waited in vain for another program that writes to the file.
PLATFORM_EXPORT bool isLockedByAnother(const Error &failure);

class DatabaseConnection;

/// An open database file. All objects on one file share its connection, which stays open for the next one.
/// Statements hold no values: those are bound, in the order of their question marks.
class PLATFORM_EXPORT Database {
public:
    /// Throws DatabaseNotUsable for a missing or foreign file and for a wrong password.
    Database(const QString &file, const QString &password);

    /// All rows, read to the end.
    QList<Row> query(const QString &sql, const QVariantList &values = {});

    /// The number of rows changed.
    int execute(const QString &sql, const QVariantList &values = {});

    /// Several statements without values: CREATE TABLE and the like.
    void runScript(const QString &sql);

    /// The columns in the order of the table; empty when there is no such table.
    QStringList columns(const QString &table);

    /// The names of the columns that a query gives, which is not run.
    QStringList columnsOfQuery(const QString &sql, const QVariantList &values = {});

    /// Makes an empty database, in place of an old one. Throws PermissionDenied when that cannot be deleted.
    static void create(const QString &file, const QString &password);

    /// Lets go of a file before it is copied, replaced or deleted. Throws FileAlreadyOpen within a transaction.
    static void release(const QString &file);

private:
    friend class Transaction;
    friend class WorkingCopy;
    explicit Database(std::shared_ptr<DatabaseConnection> connection);

    std::shared_ptr<DatabaseConnection> m_connection;
};

/// Writes that hold together: rolled back unless committed. An inner one joins the outer one; when an inner one was
/// not committed, the outer commit() rolls back and fails.
class PLATFORM_EXPORT Transaction {
public:
    explicit Transaction(Database &database);
    ~Transaction();
    Transaction(const Transaction &) = delete;
    Transaction &operator=(const Transaction &) = delete;

    void commit();

private:
    std::shared_ptr<DatabaseConnection> m_connection;
    bool m_done = false;
};

/// A file's rows in memory, with the user's unsaved edits. The file itself stays free for other writers.
class PLATFORM_EXPORT WorkingCopy {
public:
    WorkingCopy(const QString &file, const QString &password);
    ~WorkingCopy();

    /// Sees the edits.
    QList<Row> query(const QString &sql, const QVariantList &values = {});

    /// Changes the rows in memory and remembers the change.
    void edit(const QString &sql, const QVariantList &values);
    bool hasEdits() const;

    /// Edits that hold together: when the function throws, those that it has made are taken back.
    void together(const std::function<void()> &edits);

    /// Writes all edits to the file, or none: then they stay.
    void commit();

    /// Forgets the edits and reads the file again.
    void rollback();

    /// Reads the file again and repeats the edits.
    void refresh();

private:
    struct Data;
    std::unique_ptr<Data> d;
};
