/*
 * Runs one SQL statement on an SQLite connection. The constructor prepares it and binds its
 * values, next() steps from row to row, and row() and columns() turn the current row and the
 * column names into Qt values. A failing SQLite call becomes an Error through databaseError, which
 * reads the connection's last error and so has to run before anything else uses the handle. The
 * two predicates sort such errors later by their number alone.
 */
#include "platform/database/statement.h"

#include <cmath>
#include <sqlite3.h>

using namespace Qt::StringLiterals;

Error databaseError(sqlite3 *handle)
{
    // The low byte is the primary code: the extended code 2067 for a unique constraint gives 19,
    // and so error 3019.
    const int code = sqlite3_errcode(handle) & 0xff;
    const QString file = QString::fromUtf8(sqlite3_db_filename(handle, "main"));
    const QString text = QString::fromUtf8(sqlite3_errmsg(handle));
    switch (code) {
    case SQLITE_ERROR:
    case SQLITE_CONSTRAINT: // a fault of the statement, not of the file
        return Error(3000 + code, text);
    case SQLITE_CANTOPEN:
    case SQLITE_NOTADB:
    case SQLITE_PERM:
    case SQLITE_READONLY:
        return Error::ofFile(Error::DatabaseNotUsable, file, text);
    default:
        return Error::ofFile(3000 + code, file, text);
    }
}

// InvalidArgument comes from the constructor's own checks, the other numbers from databaseError.
bool isFaultOfStatement(const Error &failure)
{
    return failure.number == Error::InvalidArgument || failure.number == 3000 + SQLITE_ERROR
        || failure.number == 3000 + SQLITE_CONSTRAINT || failure.number == 3000 + SQLITE_MISMATCH;
}

bool isLockedByAnother(const Error &failure)
{
    return failure.number == 3000 + SQLITE_BUSY;
}

void Statement::Finalize::operator()(sqlite3_stmt *statement) const
{
    sqlite3_finalize(statement);
}

Statement::Statement(sqlite3 *handle, const QString &sql, const QVariantList &values)
    : m_handle(handle)
{
    const QByteArray text = sql.toUtf8();
    sqlite3_stmt *prepared = nullptr;
    // Will point into text, which therefore has to live until the check below.
    const char *rest = nullptr;
    if (sqlite3_prepare_v2(handle, text.constData(), -1, &prepared, &rest) != SQLITE_OK)
        throw databaseError(handle);
    // Owned before the checks: if one of them throws, the destructor of Statement does not run,
    // but that of this member does.
    m_statement.reset(prepared);

    // Empty text prepares to null without an error. After "SELECT 1; SELECT 2" the rest is "
    // SELECT 2", which is refused; mere white space behind the statement is not.
    if (!prepared || !QByteArrayView(rest).trimmed().isEmpty())
        throw Error(Error::InvalidArgument, u"Not a single statement: "_s + sql);
    if (sqlite3_bind_parameter_count(prepared) != values.size())
        throw Error(Error::InvalidArgument, u"One value for each question mark is needed: "_s + sql);
    // SQLite counts its parameters from 1, the list from 0.
    for (int i = 0; i < values.size(); ++i)
        bind(i + 1, values[i]);
}

/// A whole double goes in as an integer: a text column would keep "14.0".
void Statement::bind(int place, const QVariant &value)
{
    int result = SQLITE_OK;
    switch (value.typeId()) {
    case QMetaType::UnknownType:
        result = sqlite3_bind_null(m_statement.get(), place);
        break;
    case QMetaType::Bool:
    case QMetaType::Short:
    case QMetaType::UShort:
    case QMetaType::Int:
    case QMetaType::UInt:
    case QMetaType::Long:
    case QMetaType::ULong:
    case QMetaType::LongLong:
    case QMetaType::ULongLong:
        result = sqlite3_bind_int64(m_statement.get(), place, value.toLongLong());
        break;
    case QMetaType::Float:
    case QMetaType::Double: {
        const double number = value.toDouble();
        // 14.0 becomes 14, while 14.5 stays a double. NaN fails the first test and infinity the
        // second, and the limit keeps the cast within 64 bits.
        if (std::trunc(number) == number && std::abs(number) < 1e15)
            result = sqlite3_bind_int64(m_statement.get(), place, static_cast<qint64>(number));
        else
            result = sqlite3_bind_double(m_statement.get(), place, number);
        break;
    }
    default: {
        const QByteArray text = value.toString().toUtf8();
        // SQLITE_TRANSIENT makes SQLite copy the bytes, since text is gone before the statement is
        // stepped.
        result = sqlite3_bind_text(m_statement.get(), place, text.constData(), int(text.size()), SQLITE_TRANSIENT);
    }
    }
    if (result != SQLITE_OK)
        throw databaseError(m_handle);
}

// Has to return true once before row() has anything to read.
bool Statement::next()
{
    const int result = sqlite3_step(m_statement.get());
    if (result != SQLITE_ROW && result != SQLITE_DONE)
        throw databaseError(m_handle);
    return result == SQLITE_ROW;
}

QStringList Statement::columnNames() const
{
    QStringList names;
    for (int i = 0; i < sqlite3_column_count(m_statement.get()); ++i)
        names.append(QString::fromUtf8(sqlite3_column_name(m_statement.get(), i)));
    return names;
}

Row::Columns Statement::columns() const
{
    const QStringList names = columnNames();
    Row::Columns columns;
    // Backwards, so that the first of several columns with one name is inserted last and wins:
    // with "Id" at 0 and 2, both "Id" and "id" lead to 0.
    for (int i = int(names.size()) - 1; i >= 0; --i) {
        columns.insert(names[i].toLower(), i);
        columns.insert(names[i], i); // mostly the one that is asked for
    }
    return columns;
}

QVariantList Statement::row() const
{
    QVariantList values;
    const int count = sqlite3_column_count(m_statement.get());
    values.reserve(count);
    for (int i = 0; i < count; ++i)
        values.append(value(i));
    return values;
}

QVariant Statement::value(int column) const
{
    switch (sqlite3_column_type(m_statement.get(), column)) {
    case SQLITE_NULL:
        return {};
    case SQLITE_INTEGER:
        return qlonglong(sqlite3_column_int64(m_statement.get(), column));
    case SQLITE_FLOAT:
        return sqlite3_column_double(m_statement.get(), column);
    default: {
        // The text comes before its length: fetching it may convert the value to UTF-8, and the
        // length must be that of the result. Blobs take this way, too.
        const auto *text = reinterpret_cast<const char *>(sqlite3_column_text(m_statement.get(), column));
        return QString::fromUtf8(text, sqlite3_column_bytes(m_statement.get(), column));
    }
    }
}
