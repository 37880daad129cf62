/*
 * Creates a database, runs its table definitions and fills each table from the .tsv file of the
 * same name, all in one transaction. Which columns hold numbers or may be null is read back from
 * the new tables, so the schema alone decides it. TableFiller checks the rows and inserts them one
 * by one. Wrong cells, headers and double rows are collected as texts and returned, while other
 * failures are thrown.
 */
#include "data/makedatabase/databases.h"

#include "platform/database/database.h"
#include "platform/error/error.h"
#include "platform/files/files.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

struct Column {
    QString name;
    bool isNumber;
    bool mayBeNull;
};

const QString Null = u"\\N"_s;

QList<Column> columnsOf(Database &database, const QString &table)
{
    QList<Column> columns;
    // table_info gives the columns in the order of the table. The INSERT names no columns and
    // relies on this order.
    for (const Row &column : database.query(u"PRAGMA table_info([%1])"_s.arg(table)))
        columns.append(
            {column.text(u"name"_s), column.text(u"type"_s) == u"INTEGER", !column.value(u"notnull"_s).toBool()});
    return columns;
}

/// Spreadsheets add empty cells to a row, and cut those at its end.
void fitTo(const QList<Column> &columns, QStringList &cells)
{
    while (cells.size() > columns.size() && cells.last().isEmpty())
        cells.removeLast();
    // A missing text that may be null becomes an empty text, not a null. A missing number or
    // needed text ends the loop, so the row stays too short and insert() reports its count.
    while (cells.size() < columns.size() && columns[cells.size()].mayBeNull && !columns[cells.size()].isNumber)
        cells.append(u""_s);
}

/// What is wrong with a cell; empty: nothing.
QString faultOf(const Column &column, const QString &cell)
{
    if (cell == Null)
        return column.mayBeNull ? u""_s : u"a value is needed here"_s;
    // Stays true for a text column. toInt() clears it for an empty cell, for 1.5 and for a number
    // beyond the range of int.
    bool isWhole = true;
    if (column.isNumber)
        cell.toInt(&isWhole);
    if (isWhole)
        return {};
    return column.mayBeNull ? u"this is neither a whole number nor \\N"_s : u"this is no whole number"_s;
}

QVariant valueOf(const Column &column, const QString &cell)
{
    if (cell == Null)
        return {};
    return column.isNumber ? QVariant(cell.toInt()) : cell;
}

/// Two rows for one thing: "UNIQUE constraint failed: IPE_CARDS.CARD_ID". Empty for any other failure.
QString doubleRow(const QString &failure, const QList<Column> &columns, const QStringList &cells)
{
    QStringList key;
    // A name counts after a dot and up to the end of the word: "T.A, T.B" names both A and B, but
    // a column CARD isn't found in "T.CARD_ID", as the underscore belongs to the word.
    for (qsizetype i = 0; i < columns.size(); ++i)
        if (failure.contains(QRegularExpression(u"\\.%1\\b"_s.arg(columns[i].name))))
            key.append(u"%1 \"%2\""_s.arg(columns[i].name, cells[i]));
    return key.isEmpty() ? u""_s : u"there is another row with "_s + key.join(u", "_s);
}

class TableFiller {
public:
    // m_columns is declared before m_sql and so is ready when the statement counts its question
    // marks: three columns give VALUES (?,?,?).
    TableFiller(Database &database, const QString &table, const SourceFile &file)
        : m_database(database)
        , m_columns(columnsOf(database, table))
        , m_file(file)
        , m_sql(u"INSERT INTO [%1] VALUES (%2)"_s.arg(table, QStringList(m_columns.size(), u"?"_s).join(u',')))
    {
    }

    /// Gives back what is wrong.
    QStringList fill(const TableFile &table)
    {
        QStringList names;
        for (const Column &column : m_columns)
            names.append(column.name);
        // Cells are bound by position, so the header must hold the same names in the same order.
        // Otherwise no row is tried.
        if (table.columns != names)
            return {u"%1:1: the columns must be %2"_s.arg(m_file.shown, names.join(u", "_s))};

        for (qsizetype i = 0; i < table.rows.size(); ++i)
            insert(table.rows[i], i + 2);
        return m_faults;
    }

private:
    void insert(QStringList cells, qsizetype line)
    {
        fitTo(m_columns, cells);
        const QString place = m_file.shown + u':' + QString::number(line) + u": "_s;
        if (cells.size() != m_columns.size()) {
            m_faults.append(u"%1%2 cells instead of %3"_s.arg(
                place, QString::number(cells.size()), QString::number(m_columns.size())));
            return;
        }
        QVariantList values;
        for (qsizetype i = 0; i < cells.size(); ++i) {
            values.append(valueOf(m_columns[i], cells[i]));
            if (const QString fault = faultOf(m_columns[i], cells[i]); !fault.isEmpty())
                m_faults.append(cellFault(m_file, line, m_columns[i].name, cells[i], fault));
        }
        // After the first fault in a table nothing more is inserted, but the cells of later rows
        // are still checked, so one run tells of them too.
        if (!m_faults.isEmpty())
            return;
        try {
            m_database.execute(m_sql, values);
        } catch (const Error &error) {
            const QString fault = doubleRow(error.description, m_columns, cells);
            if (fault.isEmpty())
                throw; // a full disk
            m_faults.append(place + fault);
        }
    }

    Database &m_database;
    QList<Column> m_columns;
    SourceFile m_file;
    QString m_sql;
    QStringList m_faults;
};

/// "RLS25_40", "RLS26_00": the columns of a release list.
QStringList releasesOf(const SourceFile &file)
{
    static const QRegularExpression form(u"^RLS\\d\\d_\\d\\d$"_s);
    const QStringList columns = readTable(file).columns;
    for (const QString &column : columns)
        if (!form.match(column).hasMatch())
            throw Error(Error::InvalidArgument, u"%1:1: \"%2\" is no release like RLS25_40"_s.arg(file.shown, column));
    return columns;
}

/// The release lists name their columns themselves. All are texts.
QString schemaOf(const Sources &sources, const QString &folder)
{
    if (const auto schema = sources.constFind(folder + u"/schema.sql"_s); schema != sources.end())
        return QString::fromUtf8(readWholeFile(schema->path));
    QString schema;
    // The keys are sorted, so the files of a folder stand together. The columns RLS25_40 and
    // RLS26_00 in x.tsv give CREATE TABLE [x] ([RLS25_40] TEXT, [RLS26_00] TEXT).
    for (auto file = sources.lowerBound(folder + u'/'); file != sources.end() && file.key().startsWith(folder); ++file)
        schema += u"CREATE TABLE [%1] ([%2] TEXT);\n"_s.arg(
            QFileInfo(file.key()).baseName(), releasesOf(*file).join(u"] TEXT, ["_s));
    return schema;
}

}

QStringList makeDatabase(const Sources &sources, const DatabaseSource &source, const QString &path)
{
    Database::create(path, source.password);
    Database database(path, source.password);
    Transaction transaction(database);
    database.runScript(schemaOf(sources, source.name));
    QStringList faults;
    for (const Row &row : database.query(u"SELECT name FROM sqlite_master WHERE type = 'table'"_s)) {
        const QString table = row.text(u"name"_s);
        const SourceFile file = sources.value(u"%1/%2.tsv"_s.arg(source.name, table));
        addFaults(faults, TableFiller(database, table, file).fill(readTable(file)));
    }
    // Reached with faults as well: the caller gets them and decides.
    transaction.commit();
    return faults;
}
