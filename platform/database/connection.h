#pragma once

#include "platform/database/database.h"

struct sqlite3;

/// The one connection to a database file, behind all Database objects on it. It can let go of the file at any time
/// outside a transaction: the next statement opens it again.
class DatabaseConnection {
public:
    /// A database in memory.
    DatabaseConnection();

    /// Opens nothing yet.
    explicit DatabaseConnection(const QString &file);

    /// The connection that everyone shares.
    static std::shared_ptr<DatabaseConnection> toFile(const QString &file);

    enum Mode { Existing, New };

    /// Makes sure that the file is open, is still the one under this name, and takes this password.
    void open(const QString &password, Mode mode = Existing);
    void close();

    QList<Row> query(const QString &sql, const QVariantList &values);
    int execute(const QString &sql, const QVariantList &values);
    void runScript(const QString &sql);
    QStringList columnsOfQuery(const QString &sql, const QVariantList &values);

    void beginTransaction();
    void endTransaction(bool commit);

private:
    struct Close {
        void operator()(sqlite3 *handle) const;
    };
    using Handle = std::unique_ptr<sqlite3, Close>;

    static Handle openFile(const QString &file, const QString &password, Mode mode);
    bool isOutdated() const;
    sqlite3 *handle();

    QString m_file;
    QString m_password;
    Handle m_handle;
    int m_openTransactions = 0;
    bool m_rollBack = false;
};
