// Each of the user's files is replaced by a child process that meets a full disk, or is killed. Afterwards the old file
// or the new one must be there, whole.

#include "app/connections/bookmarkfile.h"
#include "app/orderfile/generateupload.h"
#include "app/refdata/releasemaintenance.h"
#include "app/reports/output/reportcommands.h"
#include "app/shell/datafolder.h"
#include "app/terminal/connectionsettings.h"
#include "app/terminal/script/capture.h"
#include "BFLAYOUT/survey/opensurvey.h"
#include "platform/boxes/boxes.h"
#include "platform/settings/settings.h"
#include "platform/workbook/archive.h"
#include "platform/workbook/workbook.h"
#include "tests/orderfile/outputsample.h"
#include "tests/support/fulldisk.h"
#include "tests/support/survey.h"

#include <QDirIterator>
#include <QRandomGenerator>
#include <QTest>
#include <sys/time.h>
#include <sys/wait.h>

using namespace Qt::StringLiterals;

namespace {

// The values serve as numbers too. They index m_editions and the sources of surveySavedAs, add a
// row to the workbook (300 or 301) and drop the first release file in releasesImported.
enum Edition { Old, New };

// One file under test. Writing the same edition again must make read() give the same text, because
// restore() and isWhole() compare it with what init() noted before any child ran.
struct UserFile {
    std::function<void(Edition)> write; ///< throws when the user would hear of a failure
    std::function<QString()> read; ///< enough of it to tell the editions, and anything else, apart
};

/// Saves everything under one name, agrees to replace it, and takes any message for a failure.
class Saver : public Dialogs {
public:
    // A box with nothing but an OK button is a message, so it becomes an Error, which inChild()
    // reports as Failed. Without the throw, a save that merely tells the user of its failure would
    // count as Saved.
    Answer ask(const Box &box) override
    {
        if (box.buttons == Buttons::Ok)
            throw Error(Error::PermissionDenied, box.text);
        return box.buttons == Buttons::YesNo ? Answer::Yes : Answer::Ok;
    }
    QString saveFile(const FileChoice &) override { return path; }

    QString path;
};

/// For files that hold the time of day.
QString sizeOf(const QString &path)
{
    return QString::number(readWholeFile(path).size());
}

QString digestOf(const QString &path)
{
    // Compares every byte through its hash, so it suits files whose contents repeat exactly from
    // one write of an edition to the next.
    return QString::number(qHash(readWholeFile(path)));
}

/// Every row of every table, and what the database says about itself.
QString tablesOf(const QString &path, const QString &password)
{
    // A killed writer may leave a journal behind. SQLite rolls it back when the database is next
    // read, so what is compared here is the state after that recovery.
    Database database(path, password);
    QStringList cells;
    for (const Row &table : database.query(u"SELECT name FROM sqlite_master WHERE type = 'table'"_s))
        for (const Row &row : database.query(u"SELECT * FROM [%1]"_s.arg(table.text(u"name"_s))))
            cells += QVariant(row.values()).toStringList();
    // The verdict of the integrity check stands before the hash, so a damaged database differs
    // from both editions even if its rows can still be read.
    return database.query(u"PRAGMA integrity_check"_s).first().value(0).toString() + QString::number(qHash(cells));
}

// The files. Each gets the open sample and a path of its own.

UserFile orderFile(OutputSample &sample, const QString &path)
{
    return {[&](Edition edition) {
                // Only the size is compared, so the two names must differ in length: three letters
                // against seven.
                sample.program.settings.glbUser.sName = edition == Old ? u"Ann"_s : u"Beatrix"_s;
                save_QuorvaneReport(sample.program, sample.repackaging.choices, sample);
            },
        [=] { return sizeOf(path); }};
}

/// The one report is saved over the other.
UserFile report(OutputSample &sample, const QString &path)
{
    return {[&](Edition edition) {
                save_Report(edition == Old ? Report::Summary : Report::Detailed, sample.source, sample);
            },
        [=] { return sizeOf(path); }};
}

UserFile workbook(OutputSample &, const QString &path)
{
    // So many rows that the sheet is far larger than the file that it is packed into.
    return {[=](Edition edition) {
                // The editions have 300 and 301 rows, which shows in the unpacked size of the
                // sheet.
                writeWorkbook(path, QList<QVariantList>(300 + edition, {u"QBPC04AA"_s, 12}));
            },
        [=] {
            QStringList sizes;
            // The sizes are those of the unpacked members, so a cut or missing member alters the
            // text.
            for (const QByteArray &member : archiveMembers(readWholeFile(path)))
                sizes.append(QString::number(member.size()));
            return sizes.join(u' ');
        }};
}

UserFile surveySaved(OutputSample &, const QString &path)
{
    const QString password = secret(u"SurveyPassword"_s);
    makeSurvey(path, sampleSurvey(u"large-older"_s));
    // The survey is opened once, in the parent, and the closure keeps it alive. A child edits and
    // saves its own copy of this object, so after a child's death the parent still holds the state
    // of its own last write.
    const auto survey = std::make_shared<OpenSurvey>(path, password);
    return {[=](Edition edition) {
                // With no WHERE clause, both statements change every row, so a mixture of old and
                // new rows would match neither edition.
                survey->edit(u"UPDATE AllUEM SET CardID = ?"_s, {edition == Old ? u"A"_s : u"a longer name"_s});
                survey->edit(u"UPDATE AllUEM SET UnusedPort = ?"_s, {int(edition)});
                survey->save();
            },
        [=] { return tablesOf(path, password); }};
}

UserFile surveySavedAs(OutputSample &, const QString &path)
{
    // The order must follow Edition, which is the index. Both sources are made before the first
    // write, so filesBelow() finds them before and after each attempt.
    const QStringList sources = {path + u".old"_s, path + u".new"_s};
    makeSurvey(sources[Old], sampleSurvey(u"small-later"_s));
    makeSurvey(sources[New], sampleSurvey(u"large-older"_s));
    return {[=](Edition edition) { OpenSurvey(sources[edition], secret(u"SurveyPassword"_s)).copyTo(path); },
        [=] { return digestOf(path); }};
}

UserFile addressBook(OutputSample &, const QString &path)
{
    const auto entry = [](const QString &name, const QString &host) {
        return tBookmark{.sName = name, .connection = {.sPhoneOrHost = host, .lgConnType = ConnType::Telnet}};
    };
    resetBookmarkFile(path, {});
    // Twenty other entries give the file a body that a broken replacement would lose. The editions
    // themselves differ just in the host of Depot.
    for (int number = 0; number < 20; ++number)
        AppendBookmarkEntry(path, entry(QString::number(number), u"pbx"_s));
    return {[=](Edition edition) {
                AppendBookmarkEntry(path, entry(u"Depot"_s, edition == Old ? u"old"_s : u"new"_s), {u"Depot"_s});
            },
        [=] { return digestOf(path); }};
}

/// As it has come from the line, and as it is rewritten when it is closed.
UserFile capture(OutputSample &sample, const QString &path)
{
    return {[=, &sample](Edition edition) {
                // The raw capture is 19 bytes repeated 2000 times, 38,000 in all, so that the
                // rewriting has something substantial to lose.
                if (edition == Old)
                    return writeWholeFile(path, "\33[2JTN 004 0 00 01\r"_ba.repeated(2000));
                // The new edition is made out of the old one already on disk: the log is opened
                // for appending and then closed through Capture. So Old has to be written before
                // New, an order that init(), restore() and killedAtRandom() keep.
                ConnectionState line;
                line.glbLogFileNo.setFileName(path);
                line.glbLogFileNo.open(QIODevice::Append);
                Capture(line, sample.program.settings).CloseCaptureLog();
            },
        [=] { return digestOf(path); }};
}

UserFile settings(OutputSample &, const QString &)
{
    const QString application = u"Other"_s;
    for (int number = 0; number < 20; ++number)
        Settings(application).setText(u"Environment"_s, u"Path%1"_s.arg(number), u"/home/ann/orders"_s);
    // The path from init() is not used here. The file is the .ini of this application name in the
    // work folder, and one font name tells the editions apart.
    return {[=](Edition edition) {
                Settings(application).setText(u"Printer"_s, u"FontName"_s, edition == Old ? u"Sans"_s : u"Courier"_s);
            },
        [=] { return digestOf(workFile(application + u".ini"_s)); }};
}

UserFile releasesImported(OutputSample &sample, const QString &path)
{
    writeWholeFile(path, readWholeFile(sample.program.paths.glbReleaseDbPath));
    return {[=](Edition edition) {
                const QString folder = installedFile(u"Config/Releases"_s);
                LoadProgress progress;
                // mid(0) passes all release files and mid(1) all but the first, so the two imports
                // fill the tables differently.
                ImportReleaseFiles({.glbReleaseDbPath = path}, folder, releaseFiles(folder).mid(edition), progress);
            },
        [=] { return tablesOf(path, {}); }};
}

/// The first start makes the user's copy, and no later one renews it.
UserFile releasesCopied(OutputSample &, const QString &)
{
    const QString path = prepareDataFolder().glbReleaseDbPath;
    // Here the old edition is the absence of the file, which read() reports as "none". A partial
    // copy gives a digest that matches neither edition.
    return {[=](Edition edition) {
                if (edition == Old)
                    QFile::remove(path);
                else
                    readWholeFile(prepareDataFolder().glbReleaseDbPath); // the start goes on without it
            },
        [=] { return QFile::exists(path) ? digestOf(path) : u"none"_s; }};
}

using MakeFile = UserFile (*)(OutputSample &, const QString &);

// Saved and Failed double as exit codes of the child. Starting at 10 keeps them apart from the
// common codes 0 and 1, so a child that ends in some other way is taken for Crashed.
enum Ending { Saved = 10, Failed, Killed, Crashed };

// Runs the work in a forked copy of this process and tells how it ended. Changes to memory,
// limits, timers and signal handlers die with the child; only what it did to files reaches the
// parent.
Ending inChild(const std::function<void()> &work)
{
    const pid_t child = fork();
    if (child == 0) {
        try {
            work();
        } catch (const Error &) {
            // _exit skips static destructors and the flushing of stdio buffers. Both were
            // inherited from the parent, and running them here could print test output twice or
            // tidy up things the parent still uses.
            _exit(Failed);
        }
        _exit(Saved);
    }
    int status = 0;
    // The test for a failed fork comes first: waitpid(-1) would wait for any child at all.
    if (child < 0 || waitpid(child, &status, 0) != child)
        return Crashed;
    // Only SIGKILL is the death that was arranged. Any other signal, such as a segmentation fault,
    // is a crash of the code under test.
    if (WIFSIGNALED(status))
        return WTERMSIG(status) == SIGKILL ? Killed : Crashed;
    return WEXITSTATUS(status) == Saved ? Saved : WEXITSTATUS(status) == Failed ? Failed : Crashed;
}

void killOn(int signal)
{
    // SIGKILL cannot be caught, so no destructor and no cleanup runs after it, much as in a sudden
    // loss of the process. To be called in a child, since the handler stays in force.
    std::signal(signal, [](int) { raise(SIGKILL); });
}

void killAfter(qint64 microseconds)
{
    killOn(SIGALRM);
    // The microseconds part must stay below a million, so 2,500,000 is split into 2 seconds and
    // 500,000 microseconds. The interval is left at zero, so the timer fires once. A time of zero
    // would disarm it, hence the caller's minimum of 1.
    const itimerval timer = {.it_value = {microseconds / 1'000'000, microseconds % 1'000'000}};
    setitimer(ITIMER_REAL, &timer, nullptr);
}

/// A journal belongs to its database.
QSet<QString> filesBelow(const QString &folder)
{
    QSet<QString> files;
    // Hidden files are included so that a leftover with a leading dot is noticed too. Cutting off
    // "-journal" makes a journal fall together with its database in the set.
    for (QDirIterator each(folder, QDir::Files | QDir::Hidden, QDirIterator::Subdirectories); each.hasNext();)
        files.insert(each.next().remove(u"-journal"_s));
    return files;
}

}

Q_DECLARE_METATYPE(MakeFile)

class TestInterrupted : public QObject {
    Q_OBJECT

private Q_SLOTS:
    // These rows are global data: init() and each test function run once for every row, which
    // makes 20 runs for two functions and ten kinds of file.
    void initTestCase_data()
    {
        QTest::addColumn<MakeFile>("make");
        QTest::newRow("order file") << &orderFile;
        QTest::newRow("report") << &report;
        QTest::newRow("workbook") << &workbook;
        QTest::newRow("survey, Save") << &surveySaved;
        QTest::newRow("survey, Save as") << &surveySavedAs;
        QTest::newRow("address book") << &addressBook;
        QTest::newRow("capture") << &capture;
        QTest::newRow("settings") << &settings;
        QTest::newRow("releases, import") << &releasesImported;
        QTest::newRow("releases, first copy") << &releasesCopied;
    }

    void initTestCase()
    {
        m_sample = std::make_unique<OutputSample>(u"small-older"_s);
        useQuickSurveyPassword();
        makeSurvey(m_sample->program.paths.glbLayoutDbPath, sampleSurvey(u"small-older"_s));
        setDialogs(&m_user);
    }

    void cleanupTestCase()
    {
        setDialogs(nullptr);
        m_sample.reset();
    }

    void init()
    {
        QFETCH_GLOBAL(MakeFile, make);
        // The counter goes on through all rows and functions, so no run meets what an earlier one
        // left under its name. Saves that ask for a name and saves that are given a path end at
        // the same file.
        m_user.path = workFile(u"saved/%1"_s.arg(++m_files));
        m_file = make(*m_sample, m_user.path);
        // Notes what each whole edition looks like while nothing interferes. The file is left as
        // New, so the first restore() has to write.
        for (const Edition edition : {Old, New}) {
            m_file.write(edition);
            m_editions[edition] = m_file.read();
        }
        // If read() could not tell the editions apart, isWhole() would count two matches and the
        // tests would prove nothing.
        QCOMPARE_NE(m_editions[Old], m_editions[New]);
    }

    /// The room doubles until it is enough, and then closes in on what is just too little: the last bytes of a file are
    /// the ones most easily lost. Each time the write first fails, then ends the process.
    void diskIsFull()
    {
        // If 1000 bytes were just enough, the rooms would be 100, 200, 400, 800 and 1600, then
        // 1200, 1000, 900, 950, 975 and 987. There the gap of 13 is within a fiftieth of 1000,
        // which is 20, and the search ends.
        rlim_t tooLittle = 50;
        std::optional<rlim_t> enough;
        while (!enough || *enough - tooLittle > *enough / 50) {
            const rlim_t room = enough ? (tooLittle + *enough) / 2 : 2 * tooLittle;
            const QByteArray when = "with room for " + QByteArray::number(qint64(room));
            // Ends the doubling when a write fails for some reason other than room: after
            // 6,553,600 the next step is 13,107,200.
            QVERIFY2(room < 10'000'000, when);
            restore();
            // Listed anew in each round, because a child killed in the round before may have left
            // files that it had no chance to remove.
            const QSet<QString> files = filesBelow(workFile({}));
            const Ending ending = inChild([&] {
                const FullDisk disk(room);
                m_file.write(New);
            });
            QVERIFY2(ending != Crashed && isWhole(), when);
            // A write that reports no failure must really have put the new edition in place.
            QVERIFY2(ending == Failed || m_file.read() == m_editions[New], when);
            // A write that fails in an orderly way must clear up after itself: no temporary file
            // more, no file less.
            QVERIFY2(ending == Saved || filesBelow(workFile({})) == files, when);
            if (ending == Saved)
                enough = room;
            else
                tooLittle = room;

            // The first child may have saved the new edition, and the second must start from the
            // old one as well.
            restore();
            const Ending death = inChild([&] {
                const FullDisk disk(room);
                // The system sends SIGXFSZ when a write goes past the file size limit, so the
                // child dies at the very byte where room runs out. The handler is set after
                // FullDisk so that it is the one in force during the write.
                killOn(SIGXFSZ);
                m_file.write(New);
            });
            // Leftover files are accepted here, since a killed process cannot remove them. The
            // user's file itself must still be whole.
            QVERIFY2(death != Crashed && isWhole(), when + ", killed there");
        }
    }

    void killedAtRandom()
    {
        QElapsedTimer round;
        round.start();
        m_file.write(Old);
        m_file.write(New);
        const qint64 roundTime = round.nsecsElapsed() / 1000;

        for (int count = 0; count < 12; ++count) {
            // With a round of 4000 microseconds the moment lies between 1 and 8000, so death can
            // fall in either write of the first rounds. It is drawn in the parent before the fork;
            // children drawing for themselves would start from copies of the same generator state.
            const Ending ending = inChild([&, moment = 1 + QRandomGenerator::global()->bounded(2 * roundTime)] {
                killAfter(moment);
                // Endless on purpose: the timer ends it. A write that throws would end the child
                // as Failed instead and fail the comparison below.
                for (;;) {
                    m_file.write(Old);
                    m_file.write(New);
                }
            });
            QCOMPARE(ending, Killed);
            QVERIFY(isWhole());
        }
        // Nothing that the dead have left stands in the way.
        m_file.write(Old);
        m_file.write(New);
        QCOMPARE(m_file.read(), m_editions[New]);
    }

private:
    void restore()
    {
        if (m_file.read() != m_editions[Old])
            m_file.write(Old);
    }

    bool isWhole() const
    {
        try {
            // The editions differ, so the count is 1 for a whole file and 0 for anything else. A
            // file that cannot be read counts as broken too, instead of letting the Error escape
            // from the test.
            return std::ranges::count(m_editions, m_file.read()) == 1;
        } catch (const Error &failure) {
            qWarning("%s", failure.what());
            return false;
        }
    }

    std::unique_ptr<OutputSample> m_sample;
    Saver m_user;
    int m_files = 0;
    UserFile m_file;
    QString m_editions[2];
};

QTEST_MAIN(TestInterrupted)
#include "testinterrupted.moc"
