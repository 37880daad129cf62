/*
 * Offers rows, statements and transactions on top of DatabaseConnection, which does the work in
 * SQLite. Objects on one file share a connection, so a Transaction covers the statements of all of
 * them while it lasts.
 */
#include "platform/database/database.h"

#include "platform/database/connection.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

#include <QFile>

using namespace Qt::StringLiterals;

Row::Row(std::shared_ptr<const Columns> columns, QVariantList values)
    : m_columns(std::move(columns))
    , m_values(std::move(values))
{
}

QVariant Row::value(const QString &column) const
{
    auto place = m_columns->constFind(column);
    // "Name" is also looked up as "name", but not the other way round, so finding any letter case
    // depends on lower-case keys in the map.
    if (place == m_columns->constEnd())
        place = m_columns->constFind(column.toLower());
    if (place == m_columns->constEnd())
        throw Error(Error::NoSuchItem, u"No column "_s + column);
    return m_values[*place];
}

QVariant Row::value(int column) const
{
    return checkedItem(m_values, column);
}

QString Row::text(const QString &column) const
{
    const QVariant found = value(column);
    return found.typeId() == QMetaType::Double ? numberText(found.toDouble()) : found.toString();
}

bool Row::isNull(const QString &column) const
{
    return !value(column).isValid();
}

Database::Database(const QString &file, const QString &password)
    : m_connection(DatabaseConnection::toFile(file))
{
    // The shared connection may be open already. It is then kept, unless it is outdated or the
    // password differs.
    m_connection->open(password);
}

Database::Database(std::shared_ptr<DatabaseConnection> connection)
    : m_connection(std::move(connection))
{
}

QList<Row> Database::query(const QString &sql, const QVariantList &values)
{
    return m_connection->query(sql, values);
}

int Database::execute(const QString &sql, const QVariantList &values)
{
    return m_connection->execute(sql, values);
}

void Database::runScript(const QString &sql)
{
    m_connection->runScript(sql);
}

QStringList Database::columns(const QString &table)
{
    QStringList names;
    for (const Row &column : query(u"PRAGMA table_info('%1')"_s.arg(replaceAll(table, u"'"_s, u"''"_s))))
        names.append(column.text(u"name"_s));
    return names;
}

QStringList Database::columnsOfQuery(const QString &sql, const QVariantList &values)
{
    return m_connection->columnsOfQuery(sql, values);
}

void Database::create(const QString &file, const QString &password)
{
    // Must come first: within a transaction it throws before any file is deleted. It also drops
    // the old handle, so that open() below really makes a new file.
    release(file);
    // A journal that a crash has left behind would be played back into the new file.
    for (const QString &old : {file, file + u"-journal"_s})
        if (QFile::exists(old) && !QFile::remove(old))
            throw Error::ofFile(Error::PermissionDenied, old);
    DatabaseConnection::toFile(file)->open(password, DatabaseConnection::New);
}

void Database::release(const QString &file)
{
    DatabaseConnection::toFile(file)->close();
}

Transaction::Transaction(Database &database)
    : m_connection(database.m_connection)
{
    // If this throws, the transaction has not been counted yet, and the destructor does not run.
    m_connection->beginTransaction();
}

Transaction::~Transaction()
{
    // With false, endTransaction() does not throw, as a destructor requires.
    if (!m_done)
        m_connection->endTransaction(false);
}

void Transaction::commit()
{
    // Set first, because endTransaction() lowers the count even when it throws. The destructor
    // would otherwise lower it a second time.
    m_done = true;
    m_connection->endTransaction(true);
}
