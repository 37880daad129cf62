#include "platform/database/database.h"
#include "platform/error/error.h"
#include "platform/files/files.h"
#include "platform/settings/settings.h"

#include <cstdio>
#include <QCoreApplication>
#include <QDir>
#include <QStringDecoder>

using namespace Qt::StringLiterals;

namespace {

QString readText(const QString &path)
{
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly | QIODevice::Text))
        throw Error(Error::FileNotFound, u"%1 cannot be read"_s.arg(path));
    QStringDecoder decoder(QStringDecoder::Utf8);
    const QString text = decoder(file.readAll());
    if (decoder.hasError())
        throw Error(Error::InvalidArgument, path + u" is not UTF-8"_s);
    return text;
}

/// One tab between cells, \N for Null.
void insertRow(Database &database, const QString &table, const QString &line)
{
    QStringList marks;
    QVariantList values;
    for (const QString &cell : line.split(u'\t')) {
        marks.append(u"?"_s);
        values.append(cell == u"\\N" ? QVariant() : cell);
    }
    database.execute(u"INSERT INTO [%1] VALUES (%2)"_s.arg(table, marks.join(u',')), values);
}

/// The first line names the columns, each further line is a row.
void insertRows(Database &database, const QString &table, const QString &path)
{
    QStringList lines = readText(path).split(u'\n');
    if (lines.last().isEmpty())
        lines.removeLast();
    if (lines.value(0) != database.columns(table).join(u'\t'))
        throw Error(Error::InvalidArgument, path + u":1: these are not the columns of schema.sql"_s);

    QList<bool> isNumber;
    for (const Row &column : database.query(u"PRAGMA table_info([%1])"_s.arg(table)))
        isNumber.append(column.text(u"type"_s) == u"INTEGER");

    for (qsizetype i = 1; i < lines.size(); ++i) {
        try {
            const QStringList cells = lines[i].split(u'\t');
            for (qsizetype c = 0; c < cells.size(); ++c) {
                bool valid = !isNumber.value(c) || cells[c] == u"\\N";
                if (!valid)
                    cells[c].toInt(&valid);
                if (!valid)
                    throw Error(Error::InvalidArgument,
                        u"%1 is \"%2\", not a whole number"_s.arg(database.columns(table).value(c), cells[c]));
            }
            insertRow(database, table, lines[i]);
        } catch (const Error &error) {
            throw Error(error.number, u"%1:%2: %3"_s.arg(path).arg(i + 1).arg(error.description));
        }
    }
}

void fill(Database &database, const QDir &sources)
{
    Transaction transaction(database);
    database.runScript(readText(sources.filePath(u"schema.sql"_s)));
    for (const Row &table : database.query(u"SELECT name FROM sqlite_master WHERE type = 'table'"_s)) {
        const QString name = table.text(u"name"_s);
        insertRows(database, name, sources.filePath(name + u".tsv"_s));
    }
    transaction.commit();
}

/// The target is the old database or the complete new one.
void makeDatabase(const QDir &sources, const QString &target, const QString &password)
{
    const QString unfinished = target + u".new"_s;
    Database::create(unfinished, password);
    Database database(unfinished, password);
    fill(database, sources);
    Database::release(unfinished);
    replaceFile(target, unfinished);
}

}

/// makedatabase SOURCES TARGET [SECRET]: makes a reference database from the tables in a folder. It is encrypted with
/// the secret of that name from Config/keys.ini beside the folder.
int main(int argc, char **argv)
{
    const QCoreApplication application(argc, argv);
    const QStringList arguments = application.arguments();
    if (arguments.size() < 3) {
        std::fputs("makedatabase SOURCES TARGET [SECRET]\n", stderr);
        return 2;
    }
    try {
        const QDir sources(arguments[1]);
        const QString name = arguments.value(3);
        // No user's own keys: the program is delivered with the installed ones.
        setFolders(sources.filePath(u".."_s), QFileInfo(arguments[2]).path());
        const QString password = name.isEmpty() ? QString() : secret(name);
        if (password.isEmpty() != name.isEmpty())
            throw Error(Error::InvalidArgument, u"Config/keys.ini has no %1"_s.arg(name));
        makeDatabase(sources, arguments[2], password);
    } catch (const Error &error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}
