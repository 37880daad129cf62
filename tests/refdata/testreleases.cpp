/*
 * Tests how the table of releases is listed, extended, replaced by its default copy and filled
 * from text files. Before each test a new database gets the tables ALL_RELEASES and
 * ALL_RELEASES_BK, with one column per release and one package per row. The tests call the
 * maintenance functions on it and read the outcome back, either as the release list or as one
 * column joined to a string. The database and the files to import share one temporary folder,
 * which is emptied after each test.
 */
#include "app/refdata/releasemaintenance.h"
#include "app/refdata/releases.h"
#include "platform/database/database.h"
#include "tests/platform/errorof.h"
#include "tests/support/installeddata.h"

#include <QTest>

using namespace Qt::StringLiterals;

class TestReleases : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void init();
    void cleanup();
    void releaseList();
    void newRelease();
    void addedByTheUser();
    void defaultCopy();
    void importedFiles();
    void failedImport();

private:
    void write(const QString &name, const QByteArray &content) const;
    QString packages(const QString &column, const QString &table = u"ALL_RELEASES"_s);
    void import();

    QTemporaryDir m_folder;
    // Built from m_folder, so it must stay declared after it: members are initialised in the order
    // of their declaration.
    DataPaths m_paths{.glbReleaseDbPath = m_folder.filePath(u"release.mdb"_s)};
    LoadProgress m_progress;
};

void TestReleases::init()
{
    Database::create(m_paths.glbReleaseDbPath, {});
    Database(m_paths.glbReleaseDbPath, {}).runScript(uR"(
        CREATE TABLE ALL_RELEASES (RLS22_00 TEXT, RLS23_00 TEXT);
        INSERT INTO ALL_RELEASES VALUES ('BASIC', 'BASIC'), ('END', 'OPTF'), (NULL, 'END');
        CREATE TABLE ALL_RELEASES_BK (RLS24_00 TEXT, RLS25_40 TEXT);
        INSERT INTO ALL_RELEASES_BK VALUES ('BASIC', 'OPTF'), ('END', 'END');
    )"_s);
}

void TestReleases::cleanup()
{
    // The database is let go before its file is removed, so that the next init() can create it
    // anew under the same path.
    Database::release(m_paths.glbReleaseDbPath);
    for (const QFileInfo &file : QDir(m_folder.path()).entryInfoList(QDir::Files))
        QFile::remove(file.filePath());
}

void TestReleases::write(const QString &name, const QByteArray &content) const
{
    QFile file(m_folder.filePath(name));
    // A failed QVERIFY marks the test as failed but returns only from this helper; the calling
    // test goes on.
    QVERIFY(file.open(QIODevice::WriteOnly) && file.write(content) == content.size());
}

/// The column from top to bottom, Null as "-".
QString TestReleases::packages(const QString &column, const QString &table)
{
    QStringList names;
    for (const Row &row :
        Database(m_paths.glbReleaseDbPath, {}).query(u"SELECT %1 FROM %2 ORDER BY rowid"_s.arg(column, table)))
        names.append(row.isNull(column) ? u"-"_s : row.text(column));
    return names.join(u'|');
}

void TestReleases::import()
{
    ImportReleaseFiles(m_paths, m_folder.path(), releaseFiles(m_folder.path()), m_progress);
}

void TestReleases::releaseList()
{
    QCOMPARE(FillReleaseList(m_paths), (QStringList{u""_s, u"22.00"_s, u"23.00"_s}));
}

void TestReleases::newRelease()
{
    QVERIFY(CreateRelease(m_paths, u"23.10"_s, u"23.00"_s));
    QVERIFY(isReleaseKnown(m_paths, u"23.10"_s));
    QCOMPARE(packages(u"RLS23_10"_s), u"BASIC|OPTF|END"_s);

    // A release becomes part of a column name, as 23.10 becomes RLS23_10, so text that would end
    // the name and add a statement has to be refused.
    const QString unsafe = u"1.0] TEXT; DROP TABLE ALL_RELEASES_BK; --"_s;
    QVERIFY(errorOf([&] { CreateRelease(m_paths, unsafe, u"23.00"_s); }) != 0);
    QVERIFY(errorOf([&] { CreateRelease(m_paths, u"23.20"_s, u"21.00"_s); }) != 0);
    QVERIFY(errorOf([&] { CreateRelease(m_paths, u"23.10"_s, u"23.00"_s); }) != 0); // exists

    // A base release without rows has no packaging to take over: the call returns false instead of
    // raising an error, and 23.30 stays out of the list.
    Database(m_paths.glbReleaseDbPath, {}).execute(u"DELETE FROM ALL_RELEASES"_s);
    QVERIFY(!CreateRelease(m_paths, u"23.30"_s, u"23.00"_s));
    QCOMPARE(FillReleaseList(m_paths).last(), u"23.10"_s);
}

void TestReleases::addedByTheUser()
{
    Database(m_paths.glbReleaseDbPath, {}).execute(u"ALTER TABLE ALL_RELEASES ADD COLUMN RLS25_40 TEXT"_s);
    // The table has 22.00, 23.00 and 25.40, the default copy 24.00 and 25.40, so 22.00 and 23.00
    // exist in the table alone. A file 23_00.txt would bring 23.00 back, which leaves 22.00.
    QCOMPARE(addedReleases(m_paths, {}), (QStringList{u"22.00"_s, u"23.00"_s}));
    QCOMPARE(addedReleases(m_paths, {u"23_00.txt"_s, u"24_00.txt"_s}), QStringList{u"22.00"_s});
}

void TestReleases::defaultCopy()
{
    BackUpReleases(m_paths);
    QCOMPARE(FillReleaseList(m_paths), (QStringList{u""_s, u"24.00"_s, u"25.40"_s}));
    QCOMPARE(packages(u"RLS25_40"_s), u"OPTF|END"_s);

    Database(m_paths.glbReleaseDbPath, {}).execute(u"DROP TABLE ALL_RELEASES_BK"_s);
    // Without a default copy the call must fail before it touches the table, which still has the
    // content of the first call.
    QCOMPARE(errorOf([&] { BackUpReleases(m_paths); }), -2147221104);
    QCOMPARE(packages(u"RLS25_40"_s), u"OPTF|END"_s);
}

void TestReleases::importedFiles()
{
    // Covers the upper-case extension, an empty line, which is stored as one space, and the spaces
    // around PK002, which are trimmed.
    write(u"25_40.TXT"_s, "BASIC\r\n\r\n PK002 \r\nEND\r\n");
    write(u"5_40.txt"_s, "BASIC\nOPTF");
    write(u"readme.txt"_s, "not a release");
    write(u"25_4.txt"_s, "one digit");
    write(u"25_40];--.txt"_s, "unsafe");
    QCOMPARE(releaseFiles(m_folder.path()), (QStringList{u"25_40.TXT"_s, u"5_40.txt"_s}));
    import();
    QCOMPARE(FillReleaseList(m_paths), (QStringList{u""_s, u"25.40"_s, u"5.40"_s}));
    QCOMPARE(packages(u"RLS25_40"_s), u"BASIC| |PK002|END"_s);
    QCOMPARE(packages(u"RLS5_40"_s), u"BASIC|OPTF|END|-"_s); // its last package stays
}

void TestReleases::failedImport()
{
    write(u"25_40.TXT"_s, "BASIC\r\n");
    // Needs a file system that tells upper from lower case; otherwise the second write replaces
    // the first file and no column is doubled.
    write(u"25_40.txt"_s, "BASIC\r\n"); // the same column
    QVERIFY(errorOf([&] { import(); }) != 0);
    QCOMPARE(packages(u"RLS23_00"_s), u"BASIC|OPTF|END"_s);
}

QTEST_MAIN(TestReleases)
#include "testreleases.moc"
