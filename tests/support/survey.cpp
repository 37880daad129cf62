/*
 * Turns folders of tab-separated text into survey files, and survey files back into the same text
 * for comparison. makeSurvey() lets clsLayout create the tables and then fills them in one
 * transaction; surveyDifferences() reads them out again. Both go by the tables that the database
 * has, so each needs its .tsv file when a survey is made. Every opening calls password() anew, so
 * useQuickSurveyPassword() belongs before the first survey.
 */
#include "tests/support/survey.h"

#include "BFLAYOUT/clslayout.h"
#include "platform/database/database.h"
#include "platform/settings/settings.h"
#include "tests/support/expectedlines.h"
#include "tests/support/facts.h"

#include <QDir>
#include <QFile>

using namespace Qt::StringLiterals;

namespace {

constexpr auto Null = "\\N"_L1;

QString password()
{
    return secret(u"SurveyPassword"_s);
}

QStringList tablesOf(const QString &file)
{
    return surveyRows(file, u"SELECT name FROM sqlite_master WHERE type = 'table'"_s);
}

QStringList linesOf(const QString &folder, const QString &table)
{
    QFile file(u"%1/%2.tsv"_s.arg(folder, table));
    if (!file.open(QIODevice::ReadOnly))
        throw Error::ofFile(Error::FileNotFound, file.fileName());
    // Drops the empty piece behind the last line break, but also any blank line: a lone empty cell
    // cannot be written as a row.
    return QString::fromUtf8(file.readAll()).split(u'\n', Qt::SkipEmptyParts);
}

void fillTable(Database &database, const QString &table, QStringList lines)
{
    // The line of names must be there, even for a table without rows. Columns A and B give "(A,B)
    // VALUES (?,?)".
    const QStringList columns = lines.takeFirst().split(u'\t');
    const QString insert = u"INSERT INTO %1 (%2) VALUES (%3)"_s.arg(
        table, columns.join(u','), QStringList(columns.size(), u"?"_s).join(u','));
    for (const QString &line : std::as_const(lines)) {
        QVariantList values;
        // An empty cell stays an empty text; only \N becomes Null. surveyRows() writes both back
        // the same way.
        for (const QString &cell : line.split(u'\t'))
            values.append(cell == Null ? QVariant() : cell);
        database.execute(insert, values);
    }
}

}

QString sampleSurvey(const QString &capture)
{
    return testData(u"logs/%1.outputs/survey"_s.arg(capture));
}

bool isHeldOpen(const QString &file)
{
    // The entries are links to what is open, with sockets and pipes among them, hence System. The
    // targets are absolute, so the file must be named by its absolute path.
    const QFileInfoList held = QDir(u"/proc/self/fd"_s).entryInfoList(QDir::Files | QDir::System);
    return std::ranges::any_of(held, [&](const QFileInfo &link) { return link.symLinkTarget() == file; });
}

void useQuickSurveyPassword()
{
    Settings(u"Zarvello"_s).setText(u"Keys"_s, u"SurveyPassword"_s, u"x'%1'"_s.arg(QString(64, u'7')));
}

void makeSurvey(const QString &file, const QString &folder)
{
    clsLayout layout;
    layout.setDBFileName(file);
    layout.DBPassword = password();
    layout.CreateDB();

    Database database(file, password());
    Transaction transaction(database);
    // The tables must exist by now, since their names come from the file itself. A missing .tsv
    // throws before the commit.
    for (const QString &table : tablesOf(file))
        fillTable(database, table, linesOf(folder, table));
    transaction.commit();
}

QStringList surveyDifferences(const QString &file, const QString &folder)
{
    QStringList lines;
    const QStringList tables = tablesOf(file);
    // The loop below goes over tables, so it would miss a .tsv file that has no table.
    if (tables.size() != QDir(folder).entryList({u"*.tsv"_s}).size())
        lines.append(u"Tables found: "_s + tables.join(u' '));
    for (const QString &table : tables) {
        const QStringList found = QStringList(Database(file, password()).columns(table).join(u'\t'))
            + surveyRows(file, u"SELECT * FROM %1 ORDER BY rowid"_s.arg(table), u'\t');
        lines += lineDifferences(u"%1/%2.tsv"_s.arg(folder, table), found);
    }
    return lines;
}

QStringList surveyRows(const QString &file, const QString &sql, QChar separator)
{
    QStringList lines;
    for (const Row &row : Database(file, password()).query(sql)) {
        QStringList cells;
        for (const QVariant &value : row.values())
            cells.append(value.isValid() ? value.toString() : Null);
        lines.append(cells.join(separator));
    }
    return lines;
}
