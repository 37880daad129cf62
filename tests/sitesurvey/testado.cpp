/*
 * Tests clsADO, the access to databases, on a small file with three users that each test makes
 * anew where it needs one. Failures reach the caller in different ways: as a result other than 0,
 * as a special value such as -2 or 0, as a box, or as an error whose number errorOf() returns.
 * Several methods also change the strings passed to them, completing a name or a path, so the
 * tests use variables and look at them afterwards.
 */
#include "BFLAYOUT/clsado.h"
#include "tests/platform/errorof.h"
#include "tests/support/answers.h"
#include "tests/support/installeddata.h"

#include <QDir>

using namespace Qt::StringLiterals;

namespace {

/// An open database with the users 3, 7 and 41.
struct Users {
    // The members are initialised before this body runs, so the data folder is in place when the
    // database is created.
    Users()
    {
        clsADO::CreateDatabase(u"users.mdb"_s, clsADO::Access2000);
        clsADO::CreateTable(u"users.mdb"_s, u"User"_s,
            {u"ID|INTEGER"_s, u"Usr_UserName|TEXT(20)"_s, u"Usr_Password|TEXT"_s, u"ADM_Right|INTEGER"_s},
            u"PRIMARY KEY (ID)"_s);
        access.OpenDBADO(file);
        // The values are chosen to be awkward: a name that is also the name of a column, quotes of
        // both kinds, and a password that is NULL. Only the first user has the administrator's
        // right, stored as -1.
        access.ExecuteSQL(
            uR"(INSERT INTO User VALUES (3, "ID", 'a"b', -1), (7, "O'Neil ""2""", NULL, 0), (41, 'Ann', 'x', 0))"_s);
    }

    InstalledData data;
    Answers answers;
    // Declared after the data, whose folder has to be set up before the path is asked for.
    QString file = workFile(u"users.mdb"_s);
    clsADO access;
};

// A file that cannot be opened gives an empty result, which equals none of the contents expected
// here.
QByteArray contentOf(const QString &path)
{
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

}

class TestAdo : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void failedConnections();
    void defaultDatabase();
    void counts();
    void lockedTable();
    void users();
    void tables();
    void nextId();
    void neighbours_data();
    void neighbours();
    void csv();
    void statementFile();
    void replacedCharacters();
};

void TestAdo::failedConnections()
{
    Users users;
    clsADO access;
    // Closing a connection that was never opened does no harm, and a statement on it returns
    // something other than 0.
    access.CloseDBADO();
    QVERIFY(access.ExecuteSQL(u"SELECT 1"_s) != 0);

    for (const auto format : {clsADO::eODBC, clsADO::eFoxPro}) {
        users.answers.expect(u"Connection problem with SQL Server. The server may be down, check"_s);
        access.OpenDBADO(users.file, {}, format);
    }
    users.answers.expect(u"3051 - "_s);
    access.OpenDBADO(users.file, u"wrong"_s);
    QVERIFY(access.ExecuteSQL(u"SELECT 1"_s) != 0);

    // The failures of the other object leave this open connection usable until it is closed
    // itself.
    QCOMPARE(users.access.ExecuteSQL(u"SELECT 1"_s), 0);
    users.access.CloseDBADO();
    QVERIFY(users.access.ExecuteSQL(u"SELECT 1"_s) != 0);
}

void TestAdo::defaultDatabase()
{
    Users users;
    QString name;
    users.answers.expect(u"3051 - "_s);
    // An empty name means the default database. Without SetAppInfo() that comes to "/", which
    // cannot be opened, and the name is changed to it.
    users.access.OpenDBADO(name);
    QCOMPARE(name, u"/");

    users.access.SetAppInfo(u"first.mdb"_s);
    // The first call decides: the database opened below is first.mdb in the Data folder.
    users.access.SetAppInfo(u"second.mdb"_s);
    QVERIFY(QFile::copy(users.file, workFile(u"Data/first.mdb"_s)));
    // The name still holds "/" from the failed attempt, and only an empty one asks for the
    // default.
    name.clear();
    users.access.OpenDBADO(name);
    QCOMPARE(name, workFile(u"Data/first.mdb"_s));
    QCOMPARE(users.access.HowManyData(u"User"_s), 3);
}

void TestAdo::counts()
{
    Users users;
    QCOMPARE(users.access.HowManyData(u"User"_s, u"ID > 3"_s), 2);
    // The condition may come with or without its "where".
    QCOMPARE(users.access.HowManyData(u"User"_s, u"where ID > 7"_s), 1);
    QCOMPARE(users.access.HowManyData(u"User"_s, u"Usr_UserName = \"ID\""_s), 1); // the text, not the column
    QCOMPARE(users.access.HowManyData(u"User, User"_s), 0);
    QCOMPARE(users.access.HowManyDataSQL(u"SELECT * FROM Nobody"_s), 0);

    // -2 means that the query ran but found no row. A query that fails gives an invalid value
    // instead, as the last check shows.
    QCOMPARE(users.access.GetDataSQL(u"SELECT ID FROM User WHERE ID > 99"_s), -2);
    for (const bool isSqlServer : {false, true}) {
        // The name has quotes of both kinds, so each style of quoting has to deal with one that
        // occurs in the text.
        const QString name = clsADO::PutQuotes(u"O'Neil \"2\""_s, isSqlServer);
        QCOMPARE(users.access.GetDataSQL(u"SELECT ID FROM User WHERE Usr_UserName = "_s + name), 7);
    }
    users.answers.expect(u"Nobody"_s);
    QVERIFY(!users.access.GetDataSQL(u"SELECT * FROM Nobody"_s).isValid());
}

void TestAdo::lockedTable()
{
    Users users;
    QString link = workFile(u"link.mdb"_s); // under another name the file gets a connection of its own
    QVERIFY(QFile::link(users.file, link));
    clsADO other;
    other.OpenDBADO(link);
    QCOMPARE(other.ExecuteSQL(u"BEGIN EXCLUSIVE"_s), 0);

    users.answers.expect(u"Cannont access the table"_s);
    // 0 does not prove that a table is empty: a count that could not be made gives the same,
    // together with a box.
    QCOMPARE(users.access.HowManyData(u"User"_s), 0);
}

void TestAdo::users()
{
    Users users;
    clsADO &access = users.access;
    QVERIFY(access.isAdmin(u"ID"_s));
    QVERIFY(!access.isAdmin(u"Ann"_s));
    // The quotes in this name would end the text and add a condition that is true for each row. It
    // has to be compared as a plain name, which nobody has.
    QVERIFY(!access.isAdmin(u"\" OR \"\" = \""_s));

    QCOMPARE(access.GetUserPassword(u"ID"_s), u"a\"b");
    QCOMPARE(access.GetUserPassword(u"' OR '' = '"_s), u"-No password found-");
    // The arguments are the value, the column to search, the column wanted and the table, so this
    // looks up the name of user 41.
    QCOMPARE(access.GetUserPassword(u"41"_s, u"ID"_s, u"Usr_UserName"_s, u"User"_s), u"Ann");
    users.answers.expect(u"Not the name of a table or column"_s);
    // The name of a column cannot be passed as a quoted value, so one that does not look like a
    // name is refused with a box.
    QCOMPARE(access.GetUserPassword(u"41"_s, u"ID] OR [ID"_s, u"Usr_Password"_s, u"User"_s), u"");
}

void TestAdo::tables()
{
    Users users;
    // 3 is taken, and the primary key allows it once.
    QVERIFY(users.access.ExecuteSQL(u"INSERT INTO User (ID) VALUES (3)"_s) != 0);
    QVERIFY(errorOf([] { clsADO::CreateDatabase(u"users.mdb"_s, clsADO::Access2000); }) != 0);
    QVERIFY(errorOf([] { clsADO::CreateDatabase(u"old.mdb"_s, clsADO::Access97); }) != 0);
    // A column needs a type after the bar, as in "ID|INTEGER".
    QCOMPARE(errorOf([] { clsADO::CreateTable(u"users.mdb"_s, u"T"_s, {u"ID"_s}); }), Error::InvalidArgument);

    QVERIFY(clsADO::isTableExist(users.access, u"User"_s));
    users.access.DropTable(u"User"_s);
    // Dropping a table that is already gone changes nothing.
    users.access.DropTable(u"User"_s);
    QVERIFY(!clsADO::isTableExist(users.access, u"User"_s));
}

void TestAdo::nextId()
{
    Users users;
    clsADO &access = users.access;
    // The next number follows the highest one: 41 gives 42, and the gaps below it are not filled.
    // An empty table starts at 1.
    QCOMPARE(access.CreateNextID(u"User"_s, u"ID"_s, access), 42);
    QCOMPARE(access.CreateNextID(u"User"_s, u"Nothing"_s, access), 0);
    access.ExecuteSQL(u"DELETE FROM User"_s);
    QCOMPARE(access.CreateNextID(u"User"_s, u"ID"_s, access), 1);
    QCOMPARE(access.GetPreviousNextID(u"SELECT ID FROM User"_s, 3, clsADO::eNext), -2);

    users.answers.expect(u"Aucune connection n'a été établi!"_s);
    // The object's own connection is what counts: it has none, and the open one passed as an
    // argument does not help.
    QCOMPARE(clsADO().CreateNextID(u"User"_s, u"ID"_s, access), 0);
}

// At either end a row is its own neighbour. For an id that is not found, the search has passed
// every row: the previous one is then the last, 41, and the next is the id itself.
void TestAdo::neighbours_data()
{
    QTest::addColumn<int>("id");
    QTest::addColumn<int>("previous");
    QTest::addColumn<int>("next");
    QTest::newRow("first") << 3 << 3 << 7;
    QTest::newRow("middle") << 7 << 3 << 41;
    QTest::newRow("last") << 41 << 7 << 41;
    QTest::newRow("unknown") << 5 << 41 << 5;
}

void TestAdo::neighbours()
{
    QFETCH(int, id);
    Users users;
    QTEST(users.access.GetPreviousNextID(u"SELECT ID FROM User"_s, id, clsADO::ePrevious), "previous");
    QTEST(users.access.GetPreviousNextID(u"SELECT ID FROM User"_s, id, clsADO::eNext), "next");
}

void TestAdo::csv()
{
    Users users;
    QString folder = QFileInfo(users.file).path();
    QString name = u"list"_s;
    // Both strings are completed: the folder gets its separator and the name its extension. The
    // alias becomes the heading, a quote is doubled, and NULL gives an empty pair of quotes.
    users.access.ExportToCSV(folder, name, u"SELECT ID, Usr_Password AS Word FROM User WHERE ID < 41"_s);
    QCOMPARE(folder + name, workFile(u"list.csv"_s));
    QCOMPARE(contentOf(folder + name), "\"ID\",\"Word\"\r\n\"3\",\"a\"\"b\"\r\n\"7\",\"\"\r\n");

    // An extension that is there in another letter case is kept. A query without rows ends in
    // error 3021, but the file with the headings has been written by then.
    name = u"List.Csv"_s;
    QCOMPARE(errorOf([&] { users.access.ExportToCSV(folder, name, u"SELECT ID FROM User WHERE 0"_s); }), 3021);
    QCOMPARE(contentOf(workFile(u"List.Csv"_s)), "\"ID\"\r\n");
}

void TestAdo::statementFile()
{
    const InstalledData data;
    writeWholeFile(workFile(u"SQL/all.SQL"_s), "SELECT *\r\nFROM User \r\n");
    // The current folder belongs to the whole process, so it is put back even if a check fails.
    const auto back = qScopeGuard([before = QDir::currentPath()] { QDir::setCurrent(before); });
    QVERIFY(QDir::setCurrent(QFileInfo(workFile(u"SQL"_s)).path()));

    QString name = u"all"_s;
    // The name is looked up in the SQL folder below the current one. The line break becomes a
    // space and the end is trimmed, which leaves a single line.
    QCOMPARE(clsADO::GetSQL(name), u"SELECT * FROM User");
    QCOMPARE(errorOf([&] { clsADO::GetSQL(name); }), Error::FileNotFound); // the name has become the path
}

void TestAdo::replacedCharacters()
{
    QString text = u"a-b-c"_s;
    // Only a single character can be replaced, and not by nothing: both of these calls leave the
    // text as it is.
    QCOMPARE(clsADO::ReplaceCharBy(text, u"-b"_s, u"x"_s), u"a-b-c");
    QCOMPARE(clsADO::ReplaceCharBy(text, u"-"_s, {}), u"a-b-c");
    // Only the first character of the replacement is used: a-b-c becomes a'b'c, and doubling the
    // quotes gives a''b''c.
    clsADO::ReplaceCharBy(text, u"-"_s, u"'+"_s);
    QCOMPARE(clsADO::DoubleSingleQuote(text), u"a''b''c");
}

// No widgets are used here, so an application without a display is enough.
QTEST_GUILESS_MAIN(TestAdo)
#include "testado.moc"
