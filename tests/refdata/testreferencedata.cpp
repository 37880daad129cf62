/*
 * Runs the program that builds the reference data as a separate process and checks its words, its
 * exit code and the files it leaves. The examples are copied once for all tests, while init()
 * gives each test a new folder for the owner's files and the output. A test lays files there with
 * write() or change(), runs the build through make() and then looks at the result, often through
 * port(). Files and output stay between the runs of one test, so the order of its steps matters.
 * Faults are mostly gathered in a list of Change, laid all together and looked for in the output
 * of a single run.
 */
#include "platform/database/database.h"
#include "platform/files/files.h"
#include "platform/settings/settings.h"

#include <QDir>
#include <QDirIterator>
#include <QProcess>
#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

namespace {

// One edit of a table and, where the build must refuse it, a piece of what it has to say. Where
// the edit must be accepted, the message stays empty and is not looked at.
struct Change {
    // Path below the folder of the examples, such as ZVMain80/GENERIC.tsv; the same path is used
    // below "own".
    QString table;
    // Must occur in the table. A TAB or a line feed in front ties it to the beginning of a cell or
    // a row: "\nCanada" cannot match in the middle of a row.
    QString from;
    QString to; ///< in place of the first place
    QString message; ///< what the build says about it
};

}

/// An owner's tables, saved from a spreadsheet or typed, on their way into the program.
class TestReferenceData : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void initTestCase();
    void init();
    void ownFilesTakeTheirPlace();
    void otherWaysToWrite();
    void formsOfSpreadsheets_data();
    void formsOfSpreadsheets();
    void ownerIsAskedOnce();
    void unknownFiles();
    void unreadableCells();
    void wrongCells();
    void wrongRules();
    void missingRows();
    void wrongTexts();
    void wrongConstants();

private:
    // Reads the copy that initTestCase() made, with its shortened table of packages, and not the
    // folder EXAMPLES.
    QByteArray example(const QString &name) const { return readWholeFile(m_examples.filePath(u"data/"_s + name)); }
    void write(const QString &name, const QByteArray &content) const;
    void change(const QList<Change> &changes) const;
    // Keeps the exit code in m_exitCode for the caller, who compares it after the call.
    QString make(const QByteArray &answer = {});
    void refuses(const QStringList &messages);
    void refusesAll(const QList<Change> &changes);
    QString port(const QString &card) const;

    // Lives as long as the test object, and the tests do not write to it: an owner's version
    // always goes to m_folder.
    QTemporaryDir m_examples;
    // Replaced by init(). Letting go of the old QTemporaryDir also deletes its folder with all
    // that a test left there.
    std::unique_ptr<QTemporaryDir> m_folder;
    // Belongs to the latest make(), so it must be looked at before the next one.
    int m_exitCode = 0;
};

/// The examples, with all packages of one kind of system only: two of each other kind do, and are made much faster.
void TestReferenceData::initTestCase()
{
    const QDir examples(QStringLiteral(EXAMPLES));
    QDirIterator files(
        examples.path(), {u"*.tsv"_s, u"*.sql"_s, u"*.ini"_s, u"*.TXT"_s}, QDir::Files, QDirIterator::Subdirectories);
    while (files.hasNext()) {
        const QString path = files.next();
        QByteArrayList lines = readWholeFile(path).split('\n');
        if (path.endsWith(u"/FEATURES_SETS.tsv"))
            lines.removeIf([](const QByteArray &line) {
                // The fourth cell decides: a row with 3 there is dropped unless it begins with
                // 30.00, LARGE and NA, a row with 0 or 1 stays. The heading stays too, because
                // toInt() gives 0 for a text that is no number, and so does the empty piece behind
                // the last line feed, which keeps the line end of the file.
                const QByteArrayList cells = line.split('\t');
                return cells.value(3).toInt() > 1 && !line.startsWith("30.00\tLARGE\tNA\t");
            });
        // The path relative to the examples is kept, because the build finds an owner's file by
        // the same folder and name.
        const QString copy = m_examples.filePath(u"data/"_s + examples.relativeFilePath(path));
        QDir().mkpath(QFileInfo(copy).path());
        writeWholeFile(copy, lines.join('\n'));
    }
}

void TestReferenceData::init()
{
    // Qt Test calls init() before each test function and each of its data rows. missingRows() also
    // calls it in its middle to begin again without its first changes.
    m_folder = std::make_unique<QTemporaryDir>();
    QDir(m_folder->path()).mkpath(u"own"_s);
}

void TestReferenceData::write(const QString &name, const QByteArray &content) const
{
    const QString path = m_folder->filePath(u"own/"_s + name);
    // The folders that a name such as ZVMain80/GENERIC.tsv needs may not be there yet, as init()
    // makes "own" alone.
    QDir().mkpath(QFileInfo(path).path());
    writeWholeFile(path, content);
}

void TestReferenceData::change(const QList<Change> &changes) const
{
    for (const Change &change : changes) {
        const QString path = m_folder->filePath(u"own/"_s + change.table);
        // An owner's file that is already there is changed further, so several changes to one
        // table add up, in one list and over several calls. The first change to a table begins
        // with the example.
        QByteArray text = QFile::exists(path) ? readWholeFile(path) : example(change.table);
        const qsizetype place = text.indexOf(change.from.toUtf8());
        // An example that no longer holds the text fails here and shows it; otherwise a test could
        // go on with a table that was never changed.
        QVERIFY2(place >= 0, qPrintable(change.from));
        // Place and length both count bytes of UTF-8, and later places with the same text stay.
        // "\tQB" in GENERIC.tsv thus changes the first part number alone.
        write(change.table, text.replace(place, change.from.toUtf8().size(), change.to.toUtf8()));
    }
}

/// What the build says. With an answer it runs on a terminal.
QString TestReferenceData::make(const QByteArray &answer)
{
    QProcess maker;
    // "out" and "own" are passed as relative names, which is why the expected messages begin with
    // "own/" and not with the temporary folder.
    maker.setWorkingDirectory(m_folder->path());
    // Questions, errors and the list of tables may come on either channel; merged, one readAll()
    // holds them all.
    maker.setProcessChannelMode(QProcess::MergedChannels);
    // Keeping what was freed would take the sanitizer most of the time: a database key needs many small pieces.
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert(u"ASAN_OPTIONS"_s, u"quarantine_size_mb=1:max_malloc_fill_size=0:malloc_context_size=0"_s);
    maker.setProcessEnvironment(environment);
    const QStringList command{QStringLiteral(MAKER), m_examples.filePath(u"data"_s), u"out"_s, u"own"_s};
    // Without an answer the build has a pipe as its input and no terminal. With one, script runs
    // it on a pseudo-terminal: -e hands on the exit code of the build, which m_exitCode needs, -q
    // drops the lines of script itself, and the record goes to /dev/null.
    if (answer.isEmpty())
        maker.start(command.first(), command.sliced(1));
    else
        maker.start(u"script"_s, {u"-qec"_s, command.join(u' '), u"/dev/null"_s});
    maker.write(answer);
    // -1 waits without a limit, since the default of 30 seconds could end the wait in the middle
    // of a slow build.
    maker.waitForFinished(-1);
    m_exitCode = maker.exitCode();
    return QString::fromUtf8(maker.readAll());
}

/// The database that was there stays.
void TestReferenceData::refuses(const QStringList &messages)
{
    const QString old = m_folder->filePath(u"out/ZVFiles/ZVMain80.mdb"_s);
    QDir().mkpath(QFileInfo(old).path());
    writeWholeFile(old, "old");
    // Runs without an answer, so a mere doubt that the owner could confirm on a terminal counts as
    // a refusal here too.
    const QString said = make();
    QCOMPARE(m_exitCode, 1);
    QCOMPARE(readWholeFile(old), "old"_ba);
    // Pieces of the output are enough, in whatever order. What else the build says is not looked
    // at.
    for (const QString &message : messages)
        QVERIFY2(said.contains(message), qPrintable(message + u"\nis not in\n"_s + said));
}

void TestReferenceData::refusesAll(const QList<Change> &changes)
{
    // All changes are laid before the one run, so the build must go on after the first fault and
    // tell them all together.
    change(changes);
    QStringList messages;
    for (const Change &change : changes)
        messages += change.message;
    refuses(messages);
}

/// The capacity of a port card in the database that was made.
QString TestReferenceData::port(const QString &card) const
{
    // Must come before installedFile(). The folders stay set afterwards, and tests that call
    // installedFile() themselves rely on a port() before it.
    setFolders(m_folder->filePath(u"out"_s), m_folder->filePath(u"home"_s));
    Database main(installedFile(u"ZVFiles/ZVMain80.mdb"_s), secret(u"DatabasePassword"_s));
    const auto rows = main.query(u"SELECT PORT_CAPACITY FROM UNUSED_PORT_CARDS WHERE CARD_MNE = ?"_s, {card});
    // "none" tells a card without a row from one whose capacity is empty.
    return rows.isEmpty() ? u"none"_s : rows[0].value(0).toString();
}

/// Contents decide, not dates.
void TestReferenceData::ownFilesTakeTheirPlace()
{
    const QString table = u"ZVMain80/UNUSED_PORT_CARDS.tsv"_s;
    // The first run names what is still an example. The second finds nothing changed and says
    // nothing.
    QCOMPARE(make(), u"All tables, the script and the keys are examples.\n"_s);
    QCOMPARE(make(), u""_s);
    QCOMPARE(port(u"QBDL01"_s), u"16"_s);

    change({{table, u"QBDL01\t16"_s, u"QBDL01\t24"_s, {}}});
    write(u"Config/keys.ini"_s, example(u"Config/keys.ini"_s).replace("plivandrek", "another"));
    // Written with bare line feeds and none at the end. The build gives each line CR LF, the last
    // one too, as the comparison further down shows.
    write(u"Config/ZV_SCRIPT80.TXT"_s, "Dial\n{end}");
    write(u"ZVScripts80/ISM_OUTPUT.tsv"_s, // cells without a value are empty, and cut at the end
        example(u"ZVScripts80/ISM_OUTPUT.tsv"_s)
            + "PCA\t30\tfromPrjData.getSum(@TOTAL, 0) > 100\tPCA\tfromPrjData.overwrite(@HELD, @ACCEPTED)\tPCA\t"
              "fromPrjData.overwrite(@HELD, @ACCEPTED)\t\t\t1\n");
    // Neither this file nor the editor's copy in the next step may be refused as unknown or be
    // named among the owner's files.
    write(u".git/HEAD"_s, "the owner's own history");
    write(table + u'~', "what an editor has kept");
    // Sets the date of the owner's table to 1970, far older than the database from the runs above.
    // The capacity 24 must arrive all the same.
    QFile file(m_folder->filePath(u"own/"_s + table));
    QVERIFY(file.open(QIODevice::ReadWrite)
        && file.setFileTime(QDateTime::fromSecsSinceEpoch(0), QFile::FileModificationTime));
    const QString said = make();
    // The tables are named without folder and ending, the script and the keys with their ending.
    // The list must match exactly from its beginning to the first words about the examples.
    QVERIFY2(said.startsWith(u"Your own: ZV_SCRIPT80.TXT, keys.ini, UNUSED_PORT_CARDS, ISM_OUTPUT. Still examples: "),
        qPrintable(said));
    QVERIFY2(said.contains(u", IPE_CARDS, ") && said.endsWith(u", constants.\n"), qPrintable(said));
    // 24 stands in the owner's table alone and 16 in the example, so the number shows which of the
    // two was used.
    QCOMPARE(port(u"QBDL01"_s), u"24"_s);
    QCOMPARE(readWholeFile(installedFile(u"Config/ZV_SCRIPT80.TXT"_s)), "Dial\r\n{end}\r\n"_ba);

    // Without the owner's folder everything must return to the examples, including the capacity
    // 16, though nothing new was written.
    QVERIFY(QDir(m_folder->filePath(u"own"_s)).removeRecursively());
    QCOMPARE(make(), u"All tables, the script and the keys are examples.\n"_s);
    QCOMPARE(port(u"QBDL01"_s), u"16"_s);
    // The example must come out byte for byte, so it has to be stored with CR LF already.
    QCOMPARE(readWholeFile(installedFile(u"Config/ZV_SCRIPT80.TXT"_s)), example(u"Config/ZV_SCRIPT80.TXT"_s));
}

/// What the program reads as it is meant is no fault.
void TestReferenceData::otherWaysToWrite()
{
    const QString rules = u"ZVScripts80/ISM_OUTPUT.tsv"_s;
    const QString routes = u"ZVScripts80/UPG_ROUTES.tsv"_s;
    // Must be letter for letter what the examples hold, because change() looks for it behind the
    // name of a licence.
    const QString held = u"fromPrjData.overwrite(fromPrjData.getPrefered(@HELD, @NONE), @ACCEPTED)"_s;
    // All in one run that must succeed, so the changes must not disturb one another. Among them
    // are cards known to one table alone, versions AA and AB in place of QBVQ01, "Yes " for YES,
    // "Large" for LARGE and a blank behind 25. The new word @TOTALS begins with the whole of
    // @TOTAL, so replacing the shorter word first would leave a stray S.
    change({
        {u"ZVMain80/GENERIC.tsv"_s, u"\tQBCA21AA"_s, u"\t"_s, {}}, // the switch prints it
        {u"ZVMain80/IPE_CARDS.tsv"_s, u"\nQBDL01"_s,
            u"\nZZBOAR\tZZ\t2\tAnother maker's card\nQBOLD1\tOLD\t1\tA card without a description\nQBDL01"_s, {}},
        {u"ZVQBEngCode/IPE_CARD_DESCRIPTION.tsv"_s, u"\nQBDL01"_s,
            u"\nZZPRI1\tAnother maker's card\nQBDL01AAE6\tA version of it\nQBDL01"_s, {}},
        {u"ZVMain80/UNUSED_PORT_CARDS.tsv"_s, u"QBVQ01\t30\tVQTTRUNK"_s,
            u"QBVQ01AA\t30\tVQTTRUNK\nQBVQ01AB\t24\tVQTTRUNK"_s, {}},
        {u"ZVMain80/FEAT_DESCRIPTION.tsv"_s, u"\n18\t"_s,
            u"\n999\tGONE\tA package that is gone\n20\tOLD\tNo option any more\n18\t"_s, {}},
        {u"ZVScripts80/ISM_DEFAULT.tsv"_s, u"\n24.00\t"_s, u"\n24.00\tLARGE\tGONE\tN/A\t0\n24.00\t"_s, {}},
        {routes, u"Expansion on QN 6000 Rls 7.0"_s, u"Expansion on QN 6000 Rls 30.00"_s, {}},
        {routes, u"\tUpgrade to QN 6000 Rls 7.0"_s, u"\tQN 6000 Rls 6.0: Upgrade to QN 6000 Rls 7.0"_s, {}},
        {u"ZVMain80/FEATURES_SETS.tsv"_s, u"\tYES\t"_s, u"\tYes \t"_s, {}},
        {u"ZVMain80/FEATURES_SETS.tsv"_s, u"\t5\tPK005\t"_s, u"\t5\t\t"_s, {}}, // numbers that no package has
        {u"ZVMain80/FEATURES_SETS.tsv"_s, u"\t7\tPK007\t"_s, u"\t7\t\t"_s, {}},
        {u"ZVMain80/FEATURES_SETS.tsv"_s, u"\tPK047\tRETIRED"_s, u"\tRESERVED\tRETIRED"_s, {}},
        {u"ZVMain80/FEATURES_SETS.tsv"_s, u"\tPK083\tRETIRED"_s, u"\tRESERVED\tRETIRED"_s, {}},
        {u"ZVMain80/PKG_OPTION_EXCEPTION.tsv"_s, u"\tLARGE\t"_s, u"\tLarge\t"_s, {}},
        {u"ZVMain80/CTRY_SITE.tsv"_s, u"\t25\t30"_s, u"\t25 \t30"_s, {}},
        {u"ZVScripts80/ALIAS_OUTPUT_ISM.tsv"_s, u"\nCondition\t@TOTAL\t"_s,
            u"\nCondition\t@TOTALS\tfromPrjData.i_VMailTotal\nCondition\t@TOTAL\t"_s, {}},
        // "N/A" and a text in the summary, and nothing where none is written
        {rules, u"\tMUS Connections\t"_s + held + u"\t\\N\t\\N"_s,
            u"\tMUS Connections\tfromPrjData.overwrite(@TOTAL, @ACCEPTED)\tin use\t@USED & \" of \" & @TOTAL"_s, {}},
        {rules, u"\tBrand\t"_s + held, u"\t\\N\t\\N"_s, {}},
    });
    const QString accepted = make();
    // The output is the message of the check, so a failure shows which of the many changes was
    // refused.
    QVERIFY2(m_exitCode == 0, qPrintable(accepted));
}

void TestReferenceData::formsOfSpreadsheets_data()
{
    // 24 in place of 16 lets port() prove that this file was read and not the example.
    const QByteArray cards = example(u"ZVMain80/UNUSED_PORT_CARDS.tsv"_s).replace("QBDL01\t16", "QBDL01\t24");
    const QByteArray rules = example(u"ZVScripts80/ISM_OUTPUT.tsv"_s);
    QByteArray quoted;
    // The last line feed is cut off first, or split() would give one more, empty row.
    for (const QByteArray &line : rules.chopped(1).split('\n')) {
        // A cell with a quotation mark or a comma is put in quotation marks and those inside are
        // doubled: @REGION = "NA" becomes "@REGION = ""NA""". Other cells stay as they are.
        QByteArrayList cells = line.split('\t');
        for (QByteArray &cell : cells)
            if (cell.contains('"') || cell.contains(','))
                cell = '"' + cell.replace("\"", "\"\"") + '"';
        quoted += cells.join('\t') + "\r\n";
    }
    // Line ends are changed before the text is turned into bytes, as each character takes two of
    // them in the second row.
    const QString text = QString::fromUtf8(cards).replace(u'\n', u"\r\n"_s);

    QTest::addColumn<QByteArray>("cards");
    QTest::addColumn<QByteArray>("rules");
    // EF BB BF is the byte order mark of UTF-8. Two more TABs before each line end make empty
    // cells, and a row of nothing but TABs follows at the end.
    QTest::newRow("CR LF, mark, empty cells and rows, quotation marks") << "\xEF\xBB\xBF"
            + QByteArray(cards).replace("\n", "\t\t\r\n") + "\t\t\t\r\n" << quoted;
    // FF FE marks UTF-16 with the low byte first. utf16() gives the byte order of the machine,
    // which fits that mark on a little-endian one; size() counts units of two bytes.
    QTest::newRow("\"Unicode text\"") << QByteArray("\xFF\xFE")
            + QByteArray(reinterpret_cast<const char *>(text.utf16()), text.size() * 2)
                                      << rules;
}

void TestReferenceData::formsOfSpreadsheets()
{
    QFETCH(QByteArray, cards);
    QFETCH(QByteArray, rules);
    write(u"ZVMain80/UNUSED_PORT_CARDS.tsv"_s, cards);
    write(u"ZVScripts80/ISM_OUTPUT.tsv"_s, rules);
    const QString said = make();
    QVERIFY2(m_exitCode == 0, qPrintable(said));
    // Also sets the folders in which installedFile() looks below, so it has to stay before it.
    QCOMPARE(port(u"QBDL01"_s), u"24"_s);

    Database made(installedFile(u"ZVFiles/ZVScripts80.mdb"_s), secret(u"DatabasePassword"_s));
    QString text;
    // Writes the table of the database back in the form of the file, with \N for a value that is
    // null. An empty text and a null thus stay apart in the comparison.
    for (const Row &row : made.query(u"SELECT * FROM ISM_OUTPUT"_s)) {
        QStringList cells;
        for (const QVariant &value : row.values())
            cells.append(value.isValid() ? value.toString() : u"\\N"_s);
        text += cells.join(u'\t') + u'\n';
    }
    const QString written = QString::fromUtf8(example(u"ZVScripts80/ISM_OUTPUT.tsv"_s));
    // The query gives no heading, so the example is compared from behind its first line feed.
    // Quotation marks that were left in or taken away wrongly would show here.
    QCOMPARE(text, written.mid(written.indexOf(u'\n') + 1));
}

/// Real tables hold rows that look wrong and that no order needs.
void TestReferenceData::ownerIsAskedOnce()
{
    const QString ports = u"ZVMain80/UNUSED_PORT_CARDS.tsv"_s;
    const QString doubt = u"CARD_MNE is \"QBOLD1\": IPE_CARDS has no such card"_s;
    // Makes two doubts at once: a port card that IPE_CARDS does not hold, and VOCALA without its
    // row.
    change({{ports, u"\nQBDL01"_s, u"\nQBOLD1\t8\tDIGITAL\nQBDL01"_s, {}},
        {u"ZVMain80/IPE_CARDS.tsv"_s, u"VOCALA\tVOCALANE\t2\tVOCALANE\n"_s, u""_s, {}}});
    // With no terminal nobody can be asked, and the doubt refuses the build.
    refuses({doubt});
    // An empty line is no consent: the build asks, ends with 1 and must not remember the doubt as
    // settled.
    const QString question = make("\n");
    QVERIFY2(question.contains(doubt) && question.contains(u"Type y to start"), qPrintable(question));
    QCOMPARE(m_exitCode, 1);

    // Both "y" and "yes" are ready on the terminal. Exit code 0 shows that no doubt was left open.
    const QString questions = make("y\nyes\n");
    QVERIFY2(questions.contains(u"there is no row for \"VOCALA\""), qPrintable(questions));
    QCOMPARE(m_exitCode, 0);
    QCOMPARE(port(u"QBOLD1"_s), u"8"_s);

    // The table changes in another row while QBOLD1 stays. This run has no terminal, so 24 can
    // arrive only if the earlier consent still holds.
    change({{ports, u"QBDL01\t16"_s, u"QBDL01\t24"_s, {}}});
    make();
    QCOMPARE(port(u"QBDL01"_s), u"24"_s);
    // The letter O stands in place of the zero. A new doubt refuses the build again, although the
    // older ones were accepted.
    change({{ports, u"QBAL01\t16"_s, u"QBALO1\t16"_s, {}}});
    refuses({u"CARD_MNE is \"QBALO1\""_s});
    // The accepted doubt must stay silent even while another one is being reported.
    QVERIFY(!make().contains(doubt));
}

void TestReferenceData::unknownFiles()
{
    // The files are empty, as the name alone must refuse them. Another letter case, and another
    // ending in the wrong folder, still lead to a suggestion of the table that is meant.
    write(u"ZVMain80/Unused_Port_Cards.tsv"_s, "");
    write(u"ZVMain80/schema.sql"_s, "");
    write(u"GENERIC.txt"_s, "");
    refuses({u"own/ZVMain80/Unused_Port_Cards.tsv: there is no example of this name in data; "
             "is ZVMain80/UNUSED_PORT_CARDS.tsv meant?"_s,
        u"own/GENERIC.txt: there is no example of this name in data; is ZVMain80/GENERIC.tsv meant?"_s,
        u"own/ZVMain80/schema.sql: there is no example"_s});
}

void TestReferenceData::unreadableCells()
{
    write(u"ZVMain80/FEAT_DESCRIPTION.tsv"_s, "FEAT_NUM\tMNE\tDESCRIPTION\n18\tPK018\tcaf\xE9\n");
    refuses({u"own/ZVMain80/FEAT_DESCRIPTION.tsv:2: this is not UTF-8"_s});
    // The next run is to be about the changed tables alone.
    QFile::remove(m_folder->filePath(u"own/ZVMain80/FEAT_DESCRIPTION.tsv"_s));

    // "qbdl01" collides with QBDL01, so letter case does not make two keys different. Taking out
    // "\tCALA" removes the TAB as well and leaves 4 cells of 5.
    const QList<Change> changes{
        {u"ZVMain80/UNUSED_PORT_CARDS.tsv"_s, u"QBDL01\t16"_s, u"QBDL01\t16,0"_s,
            u"CARDS.tsv:2: PORT_CAPACITY is \"16,0\": this is no whole number"_s},
        {u"ZVMain80/UNUSED_PORT_CARDS.tsv"_s, u"QBDL16\t16"_s, u"QBDL16\t"_s,
            u"CARDS.tsv:3: PORT_CAPACITY is \"\": this is no whole number"_s},
        {u"ZVMain80/IPE_CARDS.tsv"_s, u"QBAL01\t"_s, u"qbdl01\t"_s,
            u"IPE_CARDS.tsv:5: there is another row with CARD_ID \"qbdl01\""_s},
        {u"ZVMain80/GENERIC.tsv"_s, u"\tCPU"_s, u"\tProcessor"_s,
            u"GENERIC.tsv:1: the columns must be VERSION, CPU, PART_NUM, MAXLOOPS"_s},
        {u"ZVMain80/CTRY_SITE.tsv"_s, u"\tCALA"_s, u""_s, u"CTRY_SITE.tsv:2: 4 cells instead of 5"_s},
    };
    refusesAll(changes);
}

void TestReferenceData::wrongCells()
{
    const QString rules = u"ZVScripts80/ISM_OUTPUT.tsv"_s;
    const QString routes = u"ZVScripts80/UPG_ROUTES.tsv"_s;
    // Changes to one table add up, so each text looked for must still be there after the entries
    // before it. No entry adds or removes a row, which keeps the line numbers in the messages
    // valid. Many are slips of typing: without one semicolon "4;5;" becomes 45, a level that no
    // release has. A fault may be told at another table than the changed one: QBWLO1 in IPE_CARDS
    // leaves the QBWL01 of a different table without its card.
    const QList<Change> changes{
        {u"ZVMain80/FEATURES_SETS.tsv"_s, u"\n24.00\tVEL2\tNA\t0\t"_s, u"\n24\tVEL2\tNA\t0\t"_s,
            u"RELEASE is \"24\": a release has the form 30.00"_s},
        {u"ZVMain80/FEATURES_SETS.tsv"_s, u"\t5\tPK005"_s, u"\t5\tPK 05"_s, u"a package listing would be misread"_s},
        {u"ZVMain80/FEATURES_SETS.tsv"_s, u"\tYES"_s, u"\tJA"_s, u"LEVEL1 is \"JA\""_s},
        {u"ZVMain80/FEATURES_SETS.tsv"_s, u"\tPK126\t"_s, u"\tPK018\t"_s, u"MNE is \"PK018\": another package"_s},
        {u"ZVMain80/FEATURES_SETS.tsv"_s, u"\tRETIRED\t"_s, u"\tRETIRD\t"_s, u"STATUS is \"RETIRD\""_s},
        {u"ZVMain80/FEAT_LEVEL.tsv"_s, u"24.00\t7\t"_s, u"24.00\t8\t"_s, u"SERVICE is \"8\": the levels"_s},
        {u"ZVMain80/FEAT_LEVEL.tsv"_s, u"27.00\t1\tBasic\t1;2;3;4;5;"_s, u"27.00\t1\tBasic\t2;3;4;5;6;"_s,
            u":28: CHILDREN is \"2;3;4;5;6;\": the level itself stands first"_s},
        {u"ZVMain80/FEAT_LEVEL.tsv"_s, u"27.00\t2\tStandard\t2;3;4;5;"_s, u"27.00\t2\tStandard\t2;3;45;"_s,
            u":29: CHILDREN is \"45\": the release has no such level"_s},
        {u"ZVMain80/FEAT_LEVEL.tsv"_s, u"27.00\t2\tStandard"_s, u"27.00\t2\tBasic"_s,
            u":29: SERVICE_NAME is \"Basic\": each level"_s},
        {u"ZVMain80/PKG_OPTION_EXCEPTION.tsv"_s, u"18;126;248"_s, u"18,126,248"_s,
            u"OPTION_PKG is \"18,126,248\": numbers stand here"_s},
        {u"ZVMain80/PKG_OPTION_EXCEPTION.tsv"_s, u"\tCanada\t"_s, u"\tCANADA\t"_s,
            u":5: SITE is \"CANADA\": letter case counts"_s},
        {u"ZVMain80/SYSTEM_FEATURES.tsv"_s, u"298;299;"_s, u"298299;"_s,
            u"FEATURES is \"298299\": there is no such package"_s},
        {u"ZVMain80/GENERIC.tsv"_s, u"\tX\n"_s, u"\tx\n"_s, u":3: MAXLOOPS is \"x\""_s},
        {u"ZVMain80/GENERIC.tsv"_s, u"\tQB"_s, u"\tXY"_s, u":2: PART_NUM is \"XYCA10AA\": a part code begins with"_s},
        {u"ZVMain80/GENERIC.tsv"_s, u"TOLKI\t"_s, u"TOLKI \t"_s, u":11: CPU is \"TOLKI \""_s},
        {u"ZVMain80/GENERIC.tsv"_s, u"42\tN/A"_s, u"42\t68030"_s, u":16: CPU is \"68030\""_s},
        {u"ZVMain80/PABX_STRUCTURE.tsv"_s, u"\tQBCNT200\t"_s, u"\t\t"_s, u":2: CORENET is \"\": a module code has"_s},
        {u"ZVMain80/PABX_STRUCTURE.tsv"_s, u"\tQBIPE100\t"_s, u"\tQBIPE1000\t"_s, u":2: IPECOP is \"QBIPE1000\""_s},
        {u"ZVMain80/PABX_STRUCTURE.tsv"_s, u"\tQBFBW100\t"_s, u"\tXYFBW100\t"_s,
            u":2: FIB_WM is \"XYFBW100\": a module code begins with"_s},
        {u"ZVMain80/PABX_STRUCTURE.tsv"_s, u"\tX\n"_s, u"\tx\n"_s, u":2: MG_CABINET is \"x\": letter case counts"_s},
        {u"ZVMain80/SYSTEM_DEF.tsv"_s, u"\tKQ-Z3\t"_s, u"\t\t"_s, u":2: ZVI_SYS_NAME_SW0 is \"\": the order would"_s},
        {u"ZVMain80/SYSTEM_DEF.tsv"_s, u"RX-4 LV\tN/A"_s, u"RX-4 LV\tn/a"_s,
            u":3: DISPLAY_SW3 is \"n/a\": letter case"_s},
        {u"ZVMain80/SYSTEM_DEF.tsv"_s, u"\tKQ-QNE\n35"_s, u"\tKQ-QNX\n35"_s,
            u"ZVI_SYS_NAME_SW4 is \"KQ-QNX\": a type has one name"_s},
        {u"ZVMain80/MSDL_SLOTS.tsv"_s, u"5;6;7;"_s, u"56;7;"_s, u":2: MSDLSlots is \"56\": the slots"_s},
        {u"ZVMain80/UNUSED_PORT_CARDS.tsv"_s, u"\tDECT"_s, u"\tDect"_s, u":6: CARD_TYPE is \"Dect\""_s},
        {u"ZVMain80/UNUSED_PORT_CARDS.tsv"_s, u"QBVQ01"_s, u"QBVq01"_s, u":9: CARD_MNE is \"QBVq01\": letter case"_s},
        {u"ZVMain80/UNUSED_PORT_CARDS.tsv"_s, u"QBMG01\t"_s, u"QBMG01AA\t"_s,
            u":10: CARD_MNE is \"QBMG01AA\": other versions"_s},
        {u"ZVMain80/SYSTEM_DEF.tsv"_s, u"10\t1\t2\t2"_s, u"10\t1\t1\t2"_s, u"the same in all rows of a generic"_s},
        {u"ZVMain80/IPE_CARDS.tsv"_s, u"\t1\t"_s, u"\t0\t"_s, u"a card takes a slot at least"_s},
        {u"ZVMain80/IPE_CARDS.tsv"_s, u"QBWL01\t"_s, u"QBWLO1\t"_s,
            u"CARD_MNE is \"QBWL01\": IPE_CARDS has no such card"_s},
        {u"ZVMain80/IPE_CARDS.tsv"_s, u"QBXW02\t"_s, u"QBXWO2\t"_s,
            u"CARD_ID is \"QBXWO2\": IPE_CARD_DESCRIPTION has no such card"_s},
        {u"ZVMain80/IPE_CARDS.tsv"_s, u"VOCALANE\t2"_s, u"VOCALANE\t1"_s,
            u":2: SLOT_USED is \"1\": VOCALA takes two"_s},
        {u"ZVMain80/CTRY_SITE.tsv"_s, u"EUROPE"_s, u"EUROP"_s, u"FEATURES_SETS has no such region"_s},
        {u"ZVMain80/CTRY_SITE.tsv"_s, u"\nCanada"_s, u"\nCANADA"_s, u":5: SITE is \"CANADA\": letter case counts"_s},
        {u"ZVMain80/CTRY_SITE.tsv"_s, u"\tNA"_s, u"\tNa"_s, u":5: REGION is \"Na\": letter case counts"_s},
        {u"ZVMain80/CTRY_SITE.tsv"_s, u"25\t30"_s, u"25\t3"_s, u"CTRY_SITE.tsv:2: FBP_TYPE_ISSUE is \"3\""_s},
        {u"ZVMain80/NET_GRP_POS.tsv"_s, u"1\t1\t0\t1\t1"_s, u"1\t1\t0\t1\t0"_s, u"with 2 groups and HasCORE 1"_s},
        {u"constants.tsv"_s, u"QBVQ01AA"_s, u"QBAL01AA"_s,
            u"constants.tsv:13: value is \"QBAL01AA\": UNUSED_PORT_CARDS"_s},
        {u"constants.tsv"_s, u"QBMG01AA"_s, u"QBMg01AA"_s, u":7: value is \"QBMg01AA\": IPE_CARD_DESCRIPTION"_s},
        {u"ZVScripts80/ISM_DEFAULT.tsv"_s, u"\t20000\t"_s, u"\t20,000\t"_s, u"MAX_LIMIT is \"20,000\""_s},
        {u"ZVScripts80/ISM_DEFAULT.tsv"_s, u"\tN/A\t"_s, u"\tn/a\t"_s, u"MAX_LIMIT is \"n/a\""_s},
        {rules, u"@REGION = \"NA\""_s, u"@REGION = NA"_s,
            u":20: Condition is \"@REGION = NA And @RLS < 24.22\": There is no name 'NA'"_s},
        {rules, u"@REGION = \"CALA\""_s, u"@REGION = \"Cala\""_s, u"there is no region \"Cala\""_s},
        {rules, u"@CALC"_s, u"CALC"_s, u"There is no name 'CALC'"_s},
        {rules, u"getPrefered(@HELD"_s, u"getPreferred(@HELD"_s, u"'getPreferred'"_s},
        {rules, u"\tDIGITAL TELEPHONES\t"_s, u"\t\t"_s, u"in the order without its name"_s},
        {rules, u"@PRINTED And"_s, u"@PRINTD And"_s, u"there is no word @PRINTD"_s},
        {rules, u"(@REGION = \"CALA\""_s, u"((@REGION = \"CALA\""_s, u"Syntax error: ) expected"_s},
        {rules, u"PCA\t20\t@PRINTED"_s, u"BRAND\t20\t@PRINTED"_s,
            u"ISM is \"PCA\": the licence is ordered and never shown"_s},
        {rules, u"SURVIVABILITY\t10\tTrue"_s, u"SURVIVABILITY\t10\t@PRINTED"_s, u"the last rule of a licence"_s},
        {u"ZVScripts80/ALIAS_OUTPUT_ISM.tsv"_s, u".sOverWrite"_s, u".lgDefault"_s,
            u"a limit that the user accepts would not be ordered"_s},
        {routes, u"\t30.00\t"_s, u"\t99.99\t"_s, u" is \"99.99\": FEAT_LEVEL has no such release"_s},
        {routes, u"fromPrj.ASTDefaulted"_s, u"fromPrj.ASTDefault"_s, u"'ASTDefault'"_s},
        {routes, u"from release @RLS"_s, u"from \"release\" @RLS"_s,
            u"Question is \"Upgrade the system from \"release\""_s},
        {u"ZVScripts80/ALIAS_UPGRADE_ROUTES.tsv"_s, u"\" & fromPrj.sSiteLocation & \""_s,
            u" & fromPrj.sSiteLocation & "_s, u"NEW_WORD is \" & fromPrj.sSiteLocation & \""_s},
        {routes, u"Expansion on QN 6000 Rls 7.0"_s, u"Expansion on QN 6000 Rls 8.0"_s,
            u":2: Operation1 is \"Expansion on QN 6000 Rls 8.0\": Target1 is another release"_s},
        {routes, u"Expansion on release 25.00"_s, u"Expansion on release 25.40"_s, u"Target2 is another release"_s},
        {routes, u"\tUpgrade to"_s, u"\tUpgrade of"_s, u"the program looks for \"Upgrade to\""_s},
        {routes, u"subcondition A"_s, u"subcondition X"_s, u"there is no row with this second question"_s},
    };
    refusesAll(changes);
}

/// Each rule is tried as the program runs it, on all kinds of switches.
void TestReferenceData::wrongRules()
{
    const QString rules = u"ZVScripts80/ISM_OUTPUT.tsv"_s;
    // Gives the cell of an order with the TAB before it: for @HELD that is
    // "\tfromPrjData.overwrite(@HELD, @ACCEPTED)". The name of a licence in front then finds its
    // rule.
    const auto ordered = [](const QString &value) { return u"\tfromPrjData.overwrite(%1, @ACCEPTED)"_s.arg(value); };
    const QString held = ordered(u"fromPrjData.getPrefered(@HELD, @NONE)"_s);
    // The words stand for texts here, so + and & both join: " 100 " and " 20 " give " 100  20 ",
    // which is no number. Quotation marks around @HELD order the text of the expression and not
    // its value. The brackets name the switch on which a rule failed; with the condition @SITE =
    // "Italy" it is Italy, as the rule does not apply to Argentina.
    refusesAll({
        {rules, u"\tRAN CON"_s + held, u"\tRAN CON"_s + ordered(u"@USED + @LEFT"_s),
            u":30: ZVIOutput_ref is \"fromPrjData.overwrite(@USED + @LEFT, @ACCEPTED)\": \" 100 \" + \" 20 \" joins"_s},
        {rules, u"\tMUS CON"_s + held, u"\tMUS CON"_s + ordered(u"@USED & @LEFT"_s),
            u"it gives \" 100  20 \", which is no number"_s},
        {rules, u"\tMUS Connections"_s + held, u"\tMUS Connections"_s + ordered(u"\"@HELD\""_s),
            u":31: SummaryOutput_ref1 is \"fromPrjData.overwrite(\"@HELD\", @ACCEPTED)\": it gives \"fromPrj"_s},
        {rules, u"\tTMDI"_s + held, u"\tTMDI"_s + ordered(u"@HELD"_s),
            u"it gives \"N/A\", which is no number (site Argentina, release 18, licence not printed)"_s},
        {rules, u"PCA\t20\t@PRINTED\tPCA"_s + held, u"PCA\t20\t@SITE = \"Italy\"\tPCA"_s + ordered(u"@HELD"_s),
            u"it gives \"N/A\", which is no number (site Italy, release 18, licence not printed)"_s},
        {rules, u"SIP ACCESS PORTS\t20\t@PRINTED"_s, u"SIP ACCESS PORTS\t20\t@TOTAL > 10"_s,
            u"Condition is \"@TOTAL > 10\": Type mismatch (site Argentina, release 18, licence not printed)"_s},
        {rules, u"@REGION = \"NA\"\t"_s, u"@REGION = \"EUROPE\" Or \"CALA\"\t"_s, u"Or \"CALA\"\": Type mismatch"_s},
        {u"ZVScripts80/ALIAS_OUTPUT_ISM.tsv"_s, u"\"U.K. - JW\""_s, u"\"U.K. JW\""_s,
            u"there is no region \"U.K. JW\""_s},
    });
}

/// The examples are nobody's to correct: an owner's table gets the rows, also one that he doesn't have yet.
void TestReferenceData::missingRows()
{
    // One new name has several effects: with US written as USA, CTRY_SITE lacks US, while
    // PKG_OPTION_EXCEPTION lacks USA and still names the unknown US. That table is not among the
    // owner's files yet, so he is told which example to copy. "TMDI " is sought with its blank,
    // and a row without it does not count.
    change({{u"ZVMain80/CTRY_SITE.tsv"_s, u"\nUS\t"_s, u"\nUSA\t"_s, {}},
        {u"ZVMain80/IPE_CARDS.tsv"_s, u"VOCALA\tVOCALANE\t2\tVOCALANE\n"_s, u""_s, {}},
        {u"ZVScripts80/ISM_DEFAULT.tsv"_s, u"\tTMDI \t"_s, u"\tTMDI\t"_s, {}}});
    refuses({u"own/ZVMain80/CTRY_SITE.tsv: there is no row for \"US\""_s,
        u"own/ZVMain80/PKG_OPTION_EXCEPTION.tsv: there is no row for \"24.00\", \"LARGE\", \"USA\""_s,
        u"own/ZVMain80/PKG_OPTION_EXCEPTION.tsv:19: SITE is \"US\": CTRY_SITE has no such site"_s,
        u"own/ZVMain80/PKG_OPTION_EXCEPTION.tsv is not there yet: begin with a copy of "_s
            + m_examples.filePath(u"data/ZVMain80/PKG_OPTION_EXCEPTION.tsv"_s),
        u"own/ZVMain80/IPE_CARDS.tsv: there is no row for \"VOCALA\""_s,
        u"own/ZVScripts80/ISM_DEFAULT.tsv: there is no row for \"24.00\", \"LARGE\", \"TMDI \""_s});

    // A new folder drops the three changes above, so the next refusal has one cause.
    init();
    // The constant QBVQ01AA needs a row for QBVQ01. The constant stands in an example, so the
    // message blames the owner's table and gives the example as the place that asks for it.
    change({{u"ZVMain80/UNUSED_PORT_CARDS.tsv"_s, u"QBVQ01\t30\tVQTTRUNK\n"_s, u""_s, {}}});
    refuses(
        {u"own/ZVMain80/UNUSED_PORT_CARDS.tsv: in %1:13: value is \"QBVQ01AA\": UNUSED_PORT_CARDS must hold it"_s.arg(
            m_examples.filePath(u"data/constants.tsv"_s))});
}

void TestReferenceData::wrongTexts()
{
    // 256 is the first number above the range, and siteshift is left out to show that missing keys
    // are told together with wrong ones.
    write(u"Config/keys.ini"_s, "[keys]\ndatabasepassword=another\norderfilekey=256\n");
    write(u"Config/ZV_SCRIPT80.TXT"_s, "' dials\n Dial\nATDT\tCONNECT\tvbcr\t-\nLOGI\tPASS?\tvbcr\n{end}\n");
    refuses({u"own/Config/keys.ini: orderfilekey must be a number from 1 to 255"_s,
        u"own/Config/keys.ini: siteshift is missing"_s,
        u"own/Config/ZV_SCRIPT80.TXT:4: the line has fewer than three TABs"_s});
}

/// Another maker's codes may begin with other letters, in all tables.
void TestReferenceData::wrongConstants()
{
    // Without AA the value has 6 characters, where the message asks for a form that begins with 8.
    change({{u"constants.tsv"_s, u"\tQBMG01AA\t"_s, u"\tQBMG01\t"_s, {}}});
    refuses({u"own/constants.tsv:7: value is \"QBMG01\": GatewayCardCode needs the form 8;"_s});
    // Comes on top of the change before, as the owner's constants.tsv is still there. The check
    // asks for the new message alone.
    change({{u"constants.tsv"_s, u"\tQBGC9\t"_s, u"\tXYGC9\t"_s, {}}});
    refuses({u"own/constants.tsv:30: value is \"XYGC9\": a part code begins with \"QB\" (PartCodePrefix)"_s});

    // The prefix itself stands in constants.tsv, so the tables with part codes must change
    // together with it. Each is written anew from its example, which also removes the two faults
    // from above.
    for (const QString &name : {u"constants.tsv"_s, u"ZVQBEngCode/IPE_CARD_DESCRIPTION.tsv"_s,
             u"ZVMain80/UNUSED_PORT_CARDS.tsv"_s, u"ZVMain80/IPE_CARDS.tsv"_s, u"ZVMain80/CROSSREF_MNE_ENGCODE.tsv"_s,
             u"ZVMain80/PABX_STRUCTURE.tsv"_s, u"ZVMain80/MSDL_SLOTS.tsv"_s, u"ZVMain80/GENERIC.tsv"_s})
        write(name, example(name).replace("QB", "XY"));
    const QString accepted = make();
    QVERIFY2(m_exitCode == 0, qPrintable(accepted));
}

// Runs with a QCoreApplication, so no display is needed. The moc file below holds the code for
// Q_OBJECT and must be included after the class.
QTEST_GUILESS_MAIN(TestReferenceData)
#include "testreferencedata.moc"
