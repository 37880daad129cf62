/*
 * Lets edits run on a copy of a database file, which itself changes only at commit(). The copy is
 * built table by table, and an edit that takes effect there is also recorded as SQL with its
 * values. commit() replays the record on the file, rollback() drops it and reads the file anew,
 * and refresh() reads the file anew and replays the record on the copy. Copy and record have to
 * change together.
 */
#include "platform/database/connection.h"
#include "platform/database/database.h"
#include "platform/error/error.h"

#include <QRegularExpression>
#include <QScopeGuard>

using namespace Qt::StringLiterals;

namespace {

/// Rows keep their rowid: edits may name them by it.
void copyRows(Database &from, Database &to, const QString &table)
{
    const QStringList columns = QStringList(u"rowid"_s) + from.columns(table);
    const QString names = u'[' + columns.join(u"], ["_s) + u']';
    const QString marks = QStringList(columns.size(), u"?"_s).join(u", "_s);
    // For a table T with the columns a and b: INSERT INTO [T] ([rowid], [a], [b]) VALUES (?, ?,
    // ?).
    const QString insert = u"INSERT INTO [%1] (%2) VALUES (%3)"_s.arg(table, names, marks);
    for (const Row &row : from.query(u"SELECT %1 FROM [%2]"_s.arg(names, table)))
        to.execute(insert, row.values());
}

/// The name of a table that consists of columns, and no more. Whatever else a file declares, the database would run
/// with the rows: checks, defaults, indexes, views, modules.
QString nameOfPlainTable(const QString &declaration)
{
    // "CREATE TABLE Parts ([Id] INTEGER PRIMARY KEY, Name TEXT)" gives "Parts"; a DEFAULT behind a
    // column makes the match fail, and the result is empty. The table's name stays group 1, as its
    // bracket opens before those of the columns.
    static const QRegularExpression plainTable(uR"(\ACREATE TABLE (\w+) \(COLUMN(, COLUMN)*\)\z)"_s.replace(
        "COLUMN"_L1, R"((\w+|\[\w+\])( INTEGER| TEXT)?( COLLATE NOCASE)?( NOT NULL)?( PRIMARY KEY)?)"_L1));
    return plainTable.match(declaration).captured(1);
}

void copyTables(Database &from, Database &to)
{
    // Indexes that SQLite makes by itself have no sql and are passed over. Any other entry has to
    // be a plain table, or the whole copy fails.
    for (const Row &part : from.query(u"SELECT sql FROM sqlite_master WHERE sql IS NOT NULL ORDER BY rowid"_s)) {
        const QString declaration = part.text(u"sql"_s);
        const QString table = nameOfPlainTable(declaration);
        if (table.isEmpty())
            throw Error(Error::DatabaseNotUsable, u"Not a plain table: "_s + declaration.left(80));
        to.execute(declaration);
        copyRows(from, to, table);
    }
}

}

struct WorkingCopy::Data {
    struct Edit {
        QString sql;
        QVariantList values;
    };

    /// The file as it is now, with the edits in it.
    Database read(const QList<Edit> &repeated) const;

    QString file;
    QString password;
    // In the order they were made, which a replay has to keep: a later edit may build on an
    // earlier one.
    QList<Edit> edits;
    Database rows;
};

Database WorkingCopy::Data::read(const QList<Edit> &repeated) const
{
    Database source(file, password);
    Database copy(std::make_shared<DatabaseConnection>());
    copyTables(source, copy);
    for (const Edit &edit : repeated)
        copy.execute(edit.sql, edit.values);
    return copy;
}

// The rows have no connection until rollback() reads the file for the first time, so a file that
// cannot be copied makes the constructor throw.
WorkingCopy::WorkingCopy(const QString &file, const QString &password)
    : d(new Data{file, password, {}, Database(nullptr)})
{
    rollback();
}

WorkingCopy::~WorkingCopy() = default;

QList<Row> WorkingCopy::query(const QString &sql, const QVariantList &values)
{
    return d->rows.query(sql, values);
}

void WorkingCopy::edit(const QString &sql, const QVariantList &values)
{
    // Recorded only after it has run on the copy without a throw and returned more than zero;
    // otherwise hasEdits() does not change.
    if (d->rows.execute(sql, values) > 0)
        d->edits.append({sql, values});
}

bool WorkingCopy::hasEdits() const
{
    return !d->edits.isEmpty();
}

void WorkingCopy::together(const std::function<void()> &edits)
{
    // With 3 edits before and 2 added, a throw cuts the record back to 3. Should the work itself
    // have emptied the record, qMin keeps resize() from filling it up with blank edits.
    auto forget = qScopeGuard([this, before = d->edits.size()] { d->edits.resize(qMin(before, d->edits.size())); });
    Transaction transaction(d->rows);
    edits();
    transaction.commit();
    forget.dismiss();
}

void WorkingCopy::commit()
{
    Database file(d->file, d->password);
    Transaction transaction(file);
    for (const Data::Edit &edit : std::as_const(d->edits))
        file.execute(edit.sql, edit.values);
    transaction.commit();
    // Only now: if the replay or its commit throws, the record is still there for another try.
    d->edits.clear();
}

void WorkingCopy::rollback()
{
    // Read first, then forget: if reading throws, the old rows and their edits both remain.
    d->rows = d->read({});
    d->edits.clear();
}

void WorkingCopy::refresh()
{
    d->rows = d->read(d->edits);
}
