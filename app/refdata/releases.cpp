#include "app/refdata/releases.h"

#include "app/common/referencedata.h"
#include "app/common/showfailure.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

QList<SystemVersion> LoadVersionTable(const DataPaths &paths)
{
    QList<SystemVersion> systems;
    showFailure([&] {
        Database database = referenceDatabase(paths.glbMainDbPath);
        for (const Row &row : database.query(u"SELECT VERSION, SYSTEM, OPTION, CPU FROM VERSIONLD22 ORDER BY rowid"_s))
            systems.append({row.text(u"VERSION"_s), row.text(u"SYSTEM"_s), row.text(u"OPTION"_s), row.text(u"CPU"_s)});
        if (systems.isEmpty())
            throw Error(0, u"VERSION table is empty"_s);
    });
    return systems;
}

QStringList FillReleaseList(const DataPaths &paths)
{
    Database database(paths.glbReleaseDbPath, {});
    const QStringList columns = database.columns(u"ALL_RELEASES"_s);
    if (columns.isEmpty())
        throw Error(Error::NoSuchItem);

    QStringList releases{QString()};
    for (const QString &column : columns) {
        const qsizetype separator = column.indexOf(u'_');
        if (separator < 3)
            throw Error(Error::InvalidArgument);
        releases.append(column.mid(3, separator - 3) + u'.' + column.mid(separator + 1));
    }
    return releases;
}

QString releaseColumn(const QString &release)
{
    return u"RLS"_s + QString(release).replace(u'.', u'_');
}

QString GetSiteFbpReference(const DataPaths &paths, const QString &site, int &fbpReference)
{
    QString region;
    showFailure([&] {
        Database database = referenceDatabase(paths.glbMainDbPath);
        const auto rows =
            database.query(u"SELECT REGION, FBP_TYPE, FBP_TYPE_ISSUE FROM CTRY_SITE WHERE SITE = ?"_s, {site});
        if (rows.isEmpty())
            return;

        region = rows.first().text(u"REGION"_s);
        const QString release =
            trimBlanks(rows.first().text(u"FBP_TYPE"_s)) + trimBlanks(rows.first().text(u"FBP_TYPE_ISSUE"_s));
        const qsizetype reference = QStringList{u"2400"_s, u"2500"_s, u"2530"_s, u"2600"_s}.indexOf(release);
        if (reference < 0)
            throw Error(0, u"Can not identify FBP Release Reference"_s);
        fbpReference = int(reference);
    });
    return region;
}

bool TableExists(Database &database, const QString &table)
{
    return !database.columns(table).isEmpty();
}

bool FieldExists(Database &database, const QString &table, const QString &field)
{
    if (!TableExists(database, table))
        throw Error(Error::NoSuchItem);
    return database.columns(table).contains(field, Qt::CaseInsensitive);
}
