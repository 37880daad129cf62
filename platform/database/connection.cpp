#include "platform/database/connection.h"

#include "platform/database/statement.h"
#include "platform/error/error.h"

#include <QDir>
#include <QFileInfo>
#include <QScopeGuard>
#include <sqlite3.h>

using namespace Qt::StringLiterals;

namespace {

/// How long a statement waits for another program that writes to the file.
constexpr int LockTimeout = 3000;

void runAll(sqlite3 *handle, const char *sql)
{
    if (sqlite3_exec(handle, sql, nullptr, nullptr, nullptr) != SQLITE_OK)
        throw databaseError(handle);
}

Error rolledBack()
{
    return Error(3000 + SQLITE_ABORT, u"The transaction was rolled back"_s);
}

/// SQLite takes "text" for a column when there is one of that name, and for a value when there is none.
void refuseDoubleQuotes(const QString &sql)
{
    if (sql.contains(u'"'))
        throw Error(Error::InvalidArgument, u"Values are bound and names stand in brackets: "_s + sql);
}

}

void DatabaseConnection::Close::operator()(sqlite3 *handle) const
{
    sqlite3_close(handle);
}

DatabaseConnection::DatabaseConnection()
    : m_handle(openFile(u":memory:"_s, {}, New))
{
}

DatabaseConnection::DatabaseConnection(const QString &file)
    : m_file(file)
{
}

std::shared_ptr<DatabaseConnection> DatabaseConnection::toFile(const QString &file)
{
    static QHash<QString, std::shared_ptr<DatabaseConnection>> connections;
    const QString path = QDir::cleanPath(QFileInfo(file).absoluteFilePath());
    auto &connection = connections[path];
    if (!connection)
        connection = std::make_shared<DatabaseConnection>(path);
    return connection;
}

DatabaseConnection::Handle DatabaseConnection::openFile(const QString &file, const QString &password, Mode mode)
{
    // SQLite would take an empty file for a new database.
    if (mode == Existing && QFileInfo(file).size() == 0)
        throw Error::ofFile(Error::DatabaseNotUsable, file);

    sqlite3 *opened = nullptr;
    const int flags = SQLITE_OPEN_READWRITE | (mode == New ? SQLITE_OPEN_CREATE : 0);
    const int result = sqlite3_open_v2(file.toUtf8().constData(), &opened, flags, nullptr);
    Handle handle(opened);
    if (result != SQLITE_OK)
        throw Error::ofFile(Error::DatabaseNotUsable, file, QString::fromUtf8(sqlite3_errmsg(opened)));

    sqlite3_busy_timeout(opened, LockTimeout);
    sqlite3_db_config(opened, SQLITE_DBCONFIG_ENABLE_TRIGGER, 0, nullptr); // a file from anywhere may bring some
    if (const QByteArray key = password.toUtf8(); !key.isEmpty())
        sqlite3_key(opened, key.constData(), int(key.size()));
    // A wrong password shows at the first read, and a new file takes its own with the first write.
    runAll(opened, mode == New ? "PRAGMA user_version = 1" : "SELECT count(*) FROM sqlite_master");
    return handle;
}

/// Another file under the same name, or one that was protected when it was opened and no longer is.
bool DatabaseConnection::isOutdated() const
{
    int moved = 0;
    sqlite3_file_control(m_handle.get(), "main", SQLITE_FCNTL_HAS_MOVED, &moved);
    return moved || (sqlite3_db_readonly(m_handle.get(), "main") == 1 && QFileInfo(m_file).isWritable());
}

void DatabaseConnection::open(const QString &password, Mode mode)
{
    if (m_handle && m_openTransactions == 0 && isOutdated())
        m_handle.reset();
    if (m_handle && m_password == password)
        return;
    m_handle = openFile(m_file, password, mode);
    m_password = password;
}

void DatabaseConnection::close()
{
    if (m_openTransactions > 0)
        throw Error(Error::FileAlreadyOpen);
    m_handle.reset();
}

sqlite3 *DatabaseConnection::handle()
{
    if (!m_handle)
        open(m_password);
    // After some failures SQLite rolls back by itself; what follows must not be kept without what went before.
    if (m_openTransactions > 0 && sqlite3_get_autocommit(m_handle.get()))
        throw rolledBack();
    return m_handle.get();
}

QList<Row> DatabaseConnection::query(const QString &sql, const QVariantList &values)
{
    refuseDoubleQuotes(sql);
    Statement statement(handle(), sql, values);
    const auto columns = std::make_shared<const Row::Columns>(statement.columns());
    QList<Row> rows;
    while (statement.next())
        rows.append(Row(columns, statement.row()));
    return rows;
}

int DatabaseConnection::execute(const QString &sql, const QVariantList &values)
{
    refuseDoubleQuotes(sql);
    Statement statement(handle(), sql, values);
    const int before = sqlite3_total_changes(m_handle.get());
    while (statement.next()) { }
    return sqlite3_total_changes(m_handle.get()) - before;
}

void DatabaseConnection::runScript(const QString &sql)
{
    runAll(handle(), sql.toUtf8().constData());
}

QStringList DatabaseConnection::columnsOfQuery(const QString &sql, const QVariantList &values)
{
    return Statement(handle(), sql, values).columnNames();
}

void DatabaseConnection::beginTransaction()
{
    if (m_openTransactions == 0)
        runAll(handle(), "BEGIN IMMEDIATE");
    ++m_openTransactions;
}

void DatabaseConnection::endTransaction(bool commit)
{
    const bool keep = commit && !m_rollBack;
    m_rollBack = !keep;
    if (--m_openTransactions == 0) {
        m_rollBack = false;
        const auto rollBack = qScopeGuard([this] {
            if (!sqlite3_get_autocommit(m_handle.get()))
                sqlite3_exec(m_handle.get(), "ROLLBACK", nullptr, nullptr, nullptr);
        });
        if (keep)
            runAll(m_handle.get(), "COMMIT");
    }
    if (commit && !keep)
        throw rolledBack();
}
