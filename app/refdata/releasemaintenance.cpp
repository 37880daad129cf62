#include "app/refdata/releasemaintenance.h"

#include "app/refdata/releases.h"
#include "platform/database/database.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

#include <algorithm>
#include <QDir>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

Database openReleases(const DataPaths &paths)
{
    return Database(paths.glbReleaseDbPath, {});
}

QStringList ListFolderFiles(const QString &folder)
{
    return QDir(folder).entryList(QDir::Files, QDir::Name);
}

QString columnOfFile(const QString &file)
{
    return u"RLS"_s + file.chopped(4);
}

/// The lines of a package list, whatever ends them, with "END" behind the last. Package numbers count the lines, so a
/// blank one keeps its place.
QStringList readPackageList(const QString &path)
{
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        throw Error::ofFile(Error::FileNotFound, path, file.errorString());
    QStringList packages = withLineBreaks(fromAnsi(file.readAll())).split(u'\n');
    if (packages.last().isEmpty()) // behind the last line break
        packages.removeLast();
    for (QString &package : packages) {
        package = trimBlanks(package);
        if (package.isEmpty())
            package = u" "_s;
    }
    if (!packages.endsWith(u"END"_s))
        packages.append(u"END"_s);
    return packages;
}

}

bool isReleaseNumber(const QString &release)
{
    static const QRegularExpression form(QRegularExpression::anchoredPattern(u"[0-9]+\\.[0-9]+"));
    return form.match(release).hasMatch();
}

bool isReleaseKnown(const DataPaths &paths, const QString &release)
{
    Database database = openReleases(paths);
    return FieldExists(database, u"ALL_RELEASES"_s, releaseColumn(release));
}

bool CreateRelease(const DataPaths &paths, const QString &newRelease, const QString &fromRelease)
{
    // Column names cannot be bound like values: one is checked here, the other is in the table.
    if (!isReleaseNumber(newRelease) || !isReleaseKnown(paths, fromRelease))
        throw Error(Error::InvalidArgument);

    Database database = openReleases(paths);
    Transaction transaction(database);
    database.execute(u"ALTER TABLE ALL_RELEASES ADD COLUMN [%1] TEXT DEFAULT ''"_s.arg(releaseColumn(newRelease)));
    const int packages = database.execute(
        u"UPDATE ALL_RELEASES SET [%1] = [%2]"_s.arg(releaseColumn(newRelease), releaseColumn(fromRelease)));
    if (packages == 0)
        return false;
    transaction.commit();
    return true;
}

QStringList addedReleases(const DataPaths &paths, const QStringList &files)
{
    Database database = openReleases(paths);
    QStringList others = database.columns(u"ALL_RELEASES_BK"_s);
    for (const QString &file : files)
        others.append(columnOfFile(file));

    QStringList added;
    for (const QString &column : database.columns(u"ALL_RELEASES"_s))
        if (!others.contains(column, Qt::CaseInsensitive))
            added.append(column.mid(3).replace(u'_', u'.'));
    return added;
}

void BackUpReleases(const DataPaths &paths)
{
    Database database = openReleases(paths);
    if (!TableExists(database, u"ALL_RELEASES"_s))
        throw Error::own(400, u"Operation impossible"_s);
    if (!TableExists(database, u"ALL_RELEASES_BK"_s))
        throw Error::own(400, u"Operation impossible: BackUp missing"_s);

    Transaction transaction(database);
    database.execute(u"DROP TABLE ALL_RELEASES"_s);
    database.execute(u"CREATE TABLE ALL_RELEASES AS SELECT * FROM ALL_RELEASES_BK ORDER BY rowid"_s);
    transaction.commit();
}

QStringList releaseFiles(const QString &folder)
{
    // The name becomes a column name.
    static const QRegularExpression form(QRegularExpression::anchoredPattern(u"[0-9]+_[0-9]{2}[A-Z0-9_]*\\.txt"),
        QRegularExpression::CaseInsensitiveOption);
    return ListFolderFiles(folder).filter(form);
}

void ImportReleaseFiles(const DataPaths &paths, const QString &folder, const QStringList &files, LoadProgress &progress)
{
    QStringList columns;
    QList<QStringList> packageLists;
    qsizetype rowCount = 0;
    for (const QString &file : files) {
        progress.bar(int(columns.size()) + 1, int(files.size()) + 1);
        columns.append(u'[' + columnOfFile(file) + u']');
        packageLists.append(readPackageList(QDir(folder).filePath(file)));
        rowCount = std::max(rowCount, packageLists.last().size());
    }

    Database database = openReleases(paths);
    Transaction transaction(database);
    database.execute(u"DROP TABLE IF EXISTS ALL_RELEASES"_s);
    database.execute(u"CREATE TABLE ALL_RELEASES (%1 TEXT)"_s.arg(columns.join(u" TEXT, ")));
    const QString insert =
        u"INSERT INTO ALL_RELEASES VALUES (%1)"_s.arg(QStringList(columns.size(), u"?"_s).join(u", "));
    for (qsizetype row = 0; row < rowCount; ++row) {
        QVariantList values;
        for (const QStringList &packages : packageLists)
            values.append(row < packages.size() ? QVariant(packages[row]) : QVariant());
        database.execute(insert, values);
    }
    transaction.commit();
}
