/*
 * Runs the database layer against real files in a temporary folder. For each test, init builds a
 * new folder and a password-protected survey.mdb with two cards, in slots 9 and 10, and the tests
 * compare against these rows. Database reads and writes the file directly, Transaction groups such
 * writes, and WorkingCopy holds edits apart from the file until commit. Failures are compared by
 * number through errorOf.
 */
#include "platform/database/database.h"
#include "tests/platform/errorof.h"

#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

class TestDatabase : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void init();
    void readsRows();
    void findsRows_data();
    void findsRows();
    void refusesUnsafeStatements_data();
    void refusesUnsafeStatements();
    void refusesUnusableFiles_data();
    void refusesUnusableFiles();
    void noticesReplacedFile();
    void createsInPlaceOfOpenFile();
    void keepsTransactionsTogether();
    void workingCopySeesHostWrites();
    void workingCopyCommitsAllOrNothing();
    void workingCopyTakesBackHalfAnEdit();
    void runsNoTriggers();
    void workingCopyTakesPlainTablesOnly_data();
    void workingCopyTakesPlainTablesOnly();

private:
    QString path(const QString &name) const { return m_folder->filePath(name); }
    static QStringList cards(QList<Row> rows);

    std::unique_ptr<QTemporaryDir> m_folder;
    QString m_file;
    const QString m_password = u"pass'word"_s;
    const QString m_allCards = u"SELECT CardID FROM AllUEM ORDER BY rowid"_s;
};

// Reduces rows to their CardID texts in the order of the query. Together with m_allCards, which
// sorts by rowid, first() is the card with the lowest slot and last() the one with the highest.
QStringList TestDatabase::cards(QList<Row> rows)
{
    QStringList found;
    for (const Row &row : rows)
        found.append(row.text(u"CardID"_s));
    return found;
}

void TestDatabase::init()
{
    // Assigning the new folder destroys the one of the previous test together with its files, so
    // every test and every data row begins from the same content.
    m_folder = std::make_unique<QTemporaryDir>();
    m_file = path(u"survey.mdb"_s);
    Database::create(m_file, m_password);
    Database database(m_file, m_password);
    database.runScript(
        u"CREATE TABLE AllUEM (SlotID INTEGER NOT NULL PRIMARY KEY, CardID TEXT COLLATE NOCASE, SUPL TEXT);"
        "CREATE TABLE AllSLoops (SUPL_NO TEXT, Blocking INTEGER)"_s);
    // The blank behind TMDI and the Null in SUPL are deliberate: later tests check that neither
    // gets trimmed or turned into something else.
    database.execute(u"INSERT INTO AllUEM VALUES (9, 'TMDI ', '004'), (10, 'SUPL', NULL)"_s);
}

void TestDatabase::readsRows()
{
    Database database(m_file, m_password);
    const QList<Row> rows = database.query(u"SELECT *, SlotID / 4.0 AS Part FROM AllUEM ORDER BY rowid"_s);
    QCOMPARE(rows.size(), 2);
    QCOMPARE(rows[0].value(u"slotid"_s).toInt(), 9);
    QCOMPARE(rows[0].value(1).toString(), u"TMDI "_s);
    // Slot 9 divided by 4.0 gives 2.25. The computed column is found by its alias, whatever the
    // letter case.
    QCOMPARE(rows[0].text(u"PART"_s), u"2.25"_s);
    QVERIFY(rows[1].isNull(u"SUPL"_s));
    QCOMPARE(rows[1].text(u"SUPL"_s), QString());
    QCOMPARE(errorOf([&] { rows[0].value(u"Slot"_s); }), Error::NoSuchItem);
    // The query yields four columns, numbered 0 to 3, so 4 is the first index outside.
    QCOMPARE(errorOf([&] { rows[0].value(4); }), Error::NoSuchItem);
    QCOMPARE(database.columns(u"alluem"_s), QStringList({u"SlotID"_s, u"CardID"_s, u"SUPL"_s}));
    // The apostrophe must not break the lookup; an unknown table gives an empty list and no error.
    QVERIFY(database.columns(u"it's missing"_s).isEmpty());
}

void TestDatabase::findsRows_data()
{
    QTest::addColumn<QString>("column");
    QTest::addColumn<QVariant>("stored");
    QTest::addColumn<QVariant>("asked");
    QTest::addColumn<bool>("found");
    QTest::newRow("letter case") << "CardID" << QVariant(u"Supl"_s) << QVariant(u"SUPL"_s) << true;
    // NOCASE ignores the case of ASCII letters but still counts trailing blanks.
    QTest::newRow("trailing blank") << "CardID" << QVariant(u"TMDI "_s) << QVariant(u"TMDI"_s) << false;
    QTest::newRow("quotes") << "CardID" << QVariant(u"a\"b'c"_s) << QVariant(u"a\"b'c"_s) << true;
    QTest::newRow("letters beyond ASCII") << "CardID" << QVariant(u"Zürich €"_s) << QVariant(u"Zürich €"_s) << true;
    // SQLite turns a bound real 14.0 into the text 14.0 in a TEXT column, so this row matches 14
    // only if the whole double is passed on without its fraction.
    QTest::newRow("whole double in a text column") << "CardID" << QVariant(14.0) << QVariant(u"14"_s) << true;
    // The INTEGER column makes SQLite convert the text 07 to the number 7 before it compares.
    QTest::newRow("text in a number column") << "SlotID" << QVariant(7) << QVariant(u"07"_s) << true;
    // A default QString is a null string in Qt. It has to arrive as empty text, because in SQL a
    // Null equals nothing, not even an empty text.
    QTest::newRow("empty is not Null") << "CardID" << QVariant(QString()) << QVariant(u""_s) << true;
}

void TestDatabase::findsRows()
{
    QFETCH(QString, column);
    QFETCH(QVariant, stored);
    QFETCH(QVariant, asked);
    QFETCH(bool, found);
    Database database(m_file, m_password);
    // A column name cannot be a bound value, so it is put into the text, while the values go
    // through placeholders. Slot 10 is overwritten because its card starts as SUPL and would
    // otherwise match the first case by itself.
    QCOMPARE(database.execute(u"UPDATE AllUEM SET %1 = ? WHERE SlotID = ?"_s.arg(column), {stored, 10}), 1);
    QCOMPARE(database.query(u"SELECT * FROM AllUEM WHERE %1 = ?"_s.arg(column), {asked}).size(), found ? 1 : 0);
}

void TestDatabase::refusesUnsafeStatements_data()
{
    QTest::addColumn<QString>("sql");
    // SQLite can read an unknown name in double quotes as a text, which would make a mistyped
    // column name pass unnoticed. The placeholder count fits the one value, so only the quotes can
    // be the reason for the refusal.
    QTest::newRow("text in double quotes") << "UPDATE AllUEM SET CardID = \"SUPL\" WHERE SlotID = ?";
    QTest::newRow("missing value") << "UPDATE AllUEM SET CardID = ? WHERE SlotID = ?";
    QTest::newRow("second statement") << "DELETE FROM AllUEM WHERE SlotID = ?; DELETE FROM AllUEM";
}

void TestDatabase::refusesUnsafeStatements()
{
    QFETCH(QString, sql);
    Database database(m_file, m_password);
    QCOMPARE(errorOf([&] { database.execute(sql, {9}); }), Error::InvalidArgument);
    // The card of slot 9 must still come first. This also shows that the first half of the double
    // statement did not run before the second was noticed.
    QCOMPARE(cards(database.query(m_allCards)).first(), u"TMDI "_s);
}

void TestDatabase::refusesUnusableFiles_data()
{
    QTest::addColumn<QString>("name");
    QTest::addColumn<QString>("password");
    QTest::addColumn<bool>("open");
    QTest::newRow("missing") << u"missing.mdb"_s << u""_s << false;
    QTest::newRow("foreign") << u"foreign.mdb"_s << u""_s << false;
    QTest::newRow("nothing in it") << u"nothing.mdb"_s << u""_s << false;
    QTest::newRow("wrong password") << u"survey.mdb"_s << u"password"_s << false;
    QTest::newRow("wrong password, already open") << u"survey.mdb"_s << u"password"_s << true;
    QTest::newRow("password left out") << u"survey.mdb"_s << u""_s << false;
    QTest::newRow("empty database, wrong password") << u"empty.mdb"_s << u"password"_s << false;
}

void TestDatabase::refusesUnusableFiles()
{
    QFETCH(QString, name);
    QFETCH(QString, password);
    QFETCH(bool, open);
    QFile foreign(path(u"foreign.mdb"_s));
    QVERIFY(foreign.open(QIODevice::WriteOnly) && foreign.write(QByteArray(4096, 'x')));
    // Opening for writing creates the file with no bytes in it; the temporary QFile closes it at
    // the end of the statement.
    QVERIFY(QFile(path(u"nothing.mdb"_s)).open(QIODevice::WriteOnly));
    foreign.close();
    Database::create(path(u"empty.mdb"_s), m_password);
    // Except in the case that asks for an open file, the path is released first, so the password
    // is tested both with and without an earlier successful opening.
    if (!open)
        Database::release(path(name));
    try {
        const Database database(path(name), password);
        QFAIL("The database opens");
    } catch (const Error &failure) {
        QCOMPARE(failure.number, Error::DatabaseNotUsable);
        // The description has to begin with the full path, so that a user can tell which file was
        // refused.
        QVERIFY2(failure.description.startsWith(path(name)), qPrintable(failure.description));
    }
    // A refusal must not spoil the good file: with the right password it still opens and answers,
    // and an exception here would fail the test.
    Database(m_file, m_password).query(m_allCards);
}

void TestDatabase::noticesReplacedFile()
{
    const QString other = path(u"other.mdb"_s);
    Database::create(other, u"new"_s);
    Database(other, u"new"_s).runScript(u"CREATE TABLE Other (Name TEXT)"_s);
    Database::release(other);
    // The path stays the same while another database with another password takes its place.
    // Anything remembered for the path has to give way to the new file.
    QVERIFY(QFile::remove(m_file) && QFile::rename(other, m_file));

    QCOMPARE(Database(m_file, u"new"_s).columns(u"Other"_s), QStringList(u"Name"_s));
    QCOMPARE(errorOf([&] { Database(m_file, m_password); }), Error::DatabaseNotUsable);
}

void TestDatabase::createsInPlaceOfOpenFile()
{
    Database before(m_file, m_password);
    Database::create(m_file, m_password);
    // The object opened before the replacement must see the new, empty database and not the tables
    // of the old one.
    QVERIFY(before.columns(u"AllUEM"_s).isEmpty());
}

void TestDatabase::keepsTransactionsTogether()
{
    Database database(m_file, m_password);
    const auto insertCard = [&](int slot) { database.execute(u"INSERT INTO AllUEM VALUES (?, 'new', '')"_s, {slot}); };
    const auto count = [&] { return cards(Database(m_file, m_password).query(m_allCards)).size(); };
    {
        Transaction transaction(database);
        insertCard(1);
        // Slot 1 is the primary key, so the second insert fails with 3019. The block then ends
        // without commit, which takes back the first insert too and leaves the two cards from
        // init.
        QCOMPARE(errorOf([&] { insertCard(1); }), 3019);
    }
    QCOMPARE(count(), 2);
    {
        Transaction outer(database);
        insertCard(1);
        {
            Transaction inner(database);
            insertCard(2);
            inner.commit();
        }
        // A file cannot be released while a transaction is open on it. The inner commit does not
        // end the outer one.
        QCOMPARE(errorOf([&] { Database::release(m_file); }), Error::FileAlreadyOpen);
        outer.commit();
    }
    // Both blocks committed: 2 cards from init plus slots 1 and 2.
    QCOMPARE(count(), 4);
    {
        Transaction outer(database);
        insertCard(3);
        {
            Transaction inner(database);
            insertCard(4);
        }
        // The inner transaction ended without commit, so the outer one may no longer commit.
        // Otherwise slot 3 would be saved without slot 4, half of what belonged together.
        QVERIFY(errorOf([&] { outer.commit(); }) != 0);
    }
    QCOMPARE(count(), 4);
    // The failed commit must leave nothing open: a new transaction starts, slot 3 is free again
    // and the count goes from 4 to 5.
    Transaction next(database);
    insertCard(3);
    next.commit();
    QCOMPARE(count(), 5);
}

void TestDatabase::workingCopySeesHostWrites()
{
    Database host(m_file, m_password);
    // This table has no key of its own, so its rows are addressed by rowid. The gap between 7 and
    // 9 shows whether the copy keeps these numbers: renumbered to 1 and 2, the edit of row 9 would
    // hit nothing.
    host.execute(u"INSERT INTO AllSLoops (rowid, SUPL_NO, Blocking) VALUES (7, '004', 0), (9, '004', 0)"_s);
    WorkingCopy copy(m_file, m_password);
    QVERIFY(!copy.hasEdits());
    copy.edit(u"UPDATE AllSLoops SET Blocking = ? WHERE rowid = ?"_s, {1, 9});
    QVERIFY(copy.hasEdits());
    host.execute(u"UPDATE AllUEM SET CardID = 'host' WHERE SlotID = 9"_s);
    // The copy keeps showing the state it was taken from until refresh is called.
    QCOMPARE(cards(copy.query(m_allCards)).first(), u"TMDI "_s);

    const QString blocked = u"SELECT rowid FROM AllSLoops WHERE Blocking = 1"_s;
    // Refresh brings in the host's card and keeps the uncommitted edit on top of it, while the
    // host still sees no blocked row.
    copy.refresh();
    QCOMPARE(cards(copy.query(m_allCards)).first(), u"host"_s);
    QCOMPARE(copy.query(blocked).size(), 1);
    QVERIFY(host.query(blocked).isEmpty());

    copy.rollback();
    QVERIFY(copy.query(blocked).isEmpty());
    QVERIFY(!copy.hasEdits());
}

void TestDatabase::workingCopyCommitsAllOrNothing()
{
    Database host(m_file, m_password);
    WorkingCopy copy(m_file, m_password);
    copy.edit(u"UPDATE AllUEM SET CardID = ? WHERE SlotID = ?"_s, {u"edited"_s, 9});
    copy.edit(u"INSERT INTO AllUEM VALUES (?, 'mine', '')"_s, {11});
    // The host takes slot 11 before the copy commits, so the copy's insert collides. Its update of
    // slot 9 would succeed alone, but has to be undone with it.
    host.execute(u"INSERT INTO AllUEM VALUES (11, 'host', '')"_s);
    QCOMPARE(errorOf([&] { copy.commit(); }), 3019);
    // The edits survive the failed commit, so the same commit can be repeated once the host has
    // removed its row.
    QVERIFY(copy.hasEdits());
    QCOMPARE(cards(host.query(m_allCards)).first(), u"TMDI "_s);

    host.execute(u"DELETE FROM AllUEM WHERE SlotID = 11"_s);
    copy.commit();
    QVERIFY(!copy.hasEdits());
    QCOMPARE(cards(host.query(m_allCards)).first(), u"edited"_s);
    QCOMPARE(cards(host.query(m_allCards)).last(), u"mine"_s);
}

void TestDatabase::workingCopyTakesBackHalfAnEdit()
{
    WorkingCopy copy(m_file, m_password);
    copy.edit(u"UPDATE AllUEM SET CardID = ? WHERE SlotID = ?"_s, {u"kept"_s, 9});
    const QStringList before = cards(copy.query(m_allCards));
    const auto failHalfWay = [&] {
        // Without a WHERE clause this overwrites each card, including the one edited before. The
        // exception must take back only what was done inside together, and still reach the caller.
        copy.edit(u"UPDATE AllUEM SET CardID = ?"_s, {u"lost"_s});
        throw Error(Error::Overflow);
    };
    QCOMPARE(errorOf([&] { copy.together(failHalfWay); }), int(Error::Overflow));
    QCOMPARE(cards(copy.query(m_allCards)), before);
    // Committing proves that the withdrawn edit is gone from what gets written to the file, not
    // just from what the copy shows.
    copy.commit();
    QCOMPARE(cards(Database(m_file, m_password).query(m_allCards)), before);
}

void TestDatabase::runsNoTriggers()
{
    Database file(m_file, m_password);
    file.runScript(u"CREATE TRIGGER planted AFTER UPDATE ON AllUEM BEGIN DELETE FROM AllUEM; END"_s);
    file.execute(u"UPDATE AllUEM SET SUPL = ''"_s);
    // Had the trigger fired, the update would have emptied the table.
    QCOMPARE(file.query(m_allCards).size(), 2);
}

void TestDatabase::workingCopyTakesPlainTablesOnly_data()
{
    QTest::addColumn<QString>("script");
    const auto row = [](const char *name, const char *script) { QTest::newRow(name) << QString::fromLatin1(script); };
    row("trigger", "CREATE TRIGGER planted AFTER UPDATE ON AllUEM BEGIN DELETE FROM AllUEM; END");
    row("view", "CREATE VIEW planted AS SELECT * FROM AllUEM");
    row("module", "CREATE VIRTUAL TABLE planted USING fts4(CardID)");
    row("check", "CREATE TABLE planted (CardID TEXT CHECK (length(CardID) < 9))");
    row("default", "CREATE TABLE planted (CardID TEXT DEFAULT (randomblob(9)))");
    row("conflict", "CREATE TABLE planted (CardID TEXT UNIQUE ON CONFLICT REPLACE)");
    row("other order", "CREATE TABLE planted (CardID TEXT COLLATE RTRIM)");
    row("index", "CREATE INDEX planted ON AllUEM (hex(CardID))");
    // The script changes the stored definition of AllSLoops itself, so that running that text
    // again would also delete the cards. The table's name and type look ordinary; only its SQL
    // gives it away.
    row("second statement",
        "PRAGMA writable_schema = ON;"
        "UPDATE sqlite_master SET sql = sql || '; DELETE FROM AllUEM' WHERE name = 'AllSLoops'");
}

void TestDatabase::workingCopyTakesPlainTablesOnly()
{
    QFETCH(QString, script);
    // The unchanged file must be accepted first, so that the later refusal can only come from the
    // script.
    WorkingCopy(m_file, m_password);
    Database(m_file, m_password).runScript(script);
    Database::release(m_file);
    QCOMPARE(errorOf([&] { WorkingCopy(m_file, m_password); }), Error::DatabaseNotUsable);
}

QTEST_GUILESS_MAIN(TestDatabase)
#include "testdatabase.moc"
