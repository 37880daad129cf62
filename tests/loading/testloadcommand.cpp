/*
 * Runs the whole load of a LOG file without windows and checks the boxes shown and the site that
 * results. A test takes a recorded sample, often with some bytes changed, writes it to a fixture
 * file and passes that to WindowlessProgram::load(). Questions of the load go to the Dialogs
 * object that setDialogs() installed beforehand: Answers follows a simple rule, PreparedAnswers is
 * filled from CaptureFacts. Small subclasses of WindowlessProgram record what the wait panel is
 * told or play the user in the file dialog.
 */
#include "app/common/referencedata.h"
#include "platform/files/files.h"
#include "tests/loading/loadoutcome.h"
#include "tests/loading/windowless.h"
#include "tests/support/facts.h"
#include "tests/support/fixturefile.h"
#include "tests/support/fulldisk.h"
#include "tests/support/preparedanswers.h"

#include <QRegularExpression>
#include <QTest>

using namespace Qt::StringLiterals;

class TestLoadCommand : public QObject {
    Q_OBJECT
private Q_SLOTS:
    // Qt Test calls this after each test function and each data row. The dialogs are locals of the
    // test, so the pointer must not stay installed once they are gone.
    void cleanup() { setDialogs(nullptr); }
    void messages_data();
    void messages();
    void gapsInReferenceData_data();
    void gapsInReferenceData();
    void fullDisk_data();
    void fullDisk();
    void prints_data();
    void prints();
    void refusedWarnings();
    void stopped_data();
    void stopped();
    void escape_data();
    void escape();
    void filePath_data();
    void filePath();
    void fileInWorkFolder();
    void cancelled();
    void laterDsnSystem();
    void repeatedLoads_data();
    void repeatedLoads();
    void typedNames_data();
    void typedNames();
    void severalExtractions();
    void incompleteInventory();
    void oddNames();
};

namespace {

/// What to put in the place of what, everywhere in a sample.
using Changes = QList<std::pair<QByteArray, QByteArray>>;

// Changes are made one after the other, each at every place where its text occurs, so a later one
// also sees what an earlier one has put in.
QByteArray sample(const QString &name, const Changes &changes = {})
{
    QFile file(testData(u"logs/%1.log"_s.arg(name)));
    if (!file.open(QIODevice::ReadOnly))
        qFatal("There is no such sample");
    QByteArray capture = file.readAll();
    for (const auto &[before, after] : changes) {
        // A change that hits nothing would leave the sample as it was and the test would check the
        // wrong thing, so it ends the run.
        if (!capture.contains(before))
            qFatal("The sample has no %s", before.constData());
        capture.replace(before, after);
    }
    return capture;
}

/// Says yes to all but one question.
class Answers : public Dialogs {
public:
    // The default turns down the upgrade, so a test that needs the upgrade passes another text,
    // even one that fits no question.
    explicit Answers(const QString &refused = u"Upgrade the system to QN 6000 Rls"_s)
        : m_refused(refused)
    {
    }

    Answer ask(const Box &box) override
    {
        // Must come before the append, or the box would find itself in the list. The text is
        // refused once: if the same question comes again, the answer is Yes.
        const bool refused = box.text.contains(m_refused) && !hasShown(m_refused);
        shown.append(box.text);
        // A box with nothing but an OK button gets Ok even when its text is the refused one, as No
        // is no possible answer there.
        return box.buttons == Buttons::Ok ? Answer::Ok : refused ? Answer::No : Answer::Yes;
    }
    QString input(const Input &) override { return u"1"_s; }
    std::optional<QStringList> choose(const Choice &choice) override
    {
        // Picks the last line on offer. With no lines the index is -1, which value() answers with
        // the fallback 1.
        return QStringList(choice.lines.value(choice.lines.size() - 1, u"1"_s));
    }

    bool hasShown(const QString &text) const { return !shown.filter(text).isEmpty(); }

    QStringList shown;

private:
    QString m_refused;
};

}

void TestLoadCommand::messages_data()
{
    QTest::addColumn<QByteArray>("capture");
    QTest::addColumn<QString>("message");
    QTest::addColumn<bool>("loaded");
    QTest::newRow("server product of release 2")
        << sample(u"small-later"_s, {{"RELEASE 5", "RELEASE 2"}})
        << u"doesn't support QNE6000.\rZarvello has detected Software X21 on Release 2.00.\r"_s << false;
    QTest::newRow("without free card slots")
        << sample(u"small-older"_s, {{">LD 20", ">LD 21"}})
        << u"\rError #252 - LD 20 not found - unable to identify unused card slots\r"_s << false;
    QTest::newRow("failing route script") << sample(u"small-older"_s, {{"REQ:  SLT", "REQ:  SLX"}})
                                          << u"Error while Runing the Upgrade Routes script:\rError "_s << false;
    QTest::newRow("DSN system on release 27")
        << sample(u"large-later"_s, {{"RELEASE 29", "RELEASE 27"}}) << u"Zarvello has detected a DSN system."_s << true;
    QTest::newRow("RX-4") << sample(u"large-older"_s, {{"VERSION 2711", "VERSION 1211"}})
                          << u"RX-4 hardware expansions/upgrades are not supported"_s << true;
}

void TestLoadCommand::messages()
{
    QFETCH(QByteArray, capture);
    QFETCH(QString, message);
    QFETCH(bool, loaded);
    Answers answers;
    setDialogs(&answers);
    const FixtureFile file(capture);
    WindowlessProgram windowless(u"Canada"_s);
    QCOMPARE(windowless.load(file.path()), loaded);
    QVERIFY(answers.hasShown(message));
}

void TestLoadCommand::gapsInReferenceData_data()
{
    QTest::addColumn<QString DataPaths::*>("database");
    QTest::addColumn<QString>("change");
    QTest::addColumn<QString>("gap");
    const auto rules = &DataPaths::glbScriptsDbPath;
    const auto tables = &DataPaths::glbMainDbPath;
    QTest::newRow("route to an unknown release")
        << rules << u"UPDATE UPG_ROUTES SET Target1 = '99.00' WHERE Target1 <> ''"_s
        << u"FEATURES_SETS has no row with RELEASE = 99.00, TYPE = LARGE, COUNTRY = EUROPE"_s;
    // Turns 25.00 into 25, for instance. The rows are still there, but a lookup that asks for the
    // long form finds none. The %1 stands for the target release, which the test fills in after
    // the load.
    QTest::newRow("release in another form")
        << tables << u"UPDATE PKG_OPTION_EXCEPTION SET RELEASE = replace(RELEASE, '.00', '')"_s
        << u"PKG_OPTION_EXCEPTION has no row with RELEASE = %1, TYPE = LARGE, SITE = France"_s;
    QTest::newRow("service levels") << tables << u"DELETE FROM FEAT_LEVEL"_s
                                    << u"FEAT_LEVEL has no row with RELEASE = %1"_s;
    QTest::newRow("licence defaults")
        << rules << u"DELETE FROM ISM_DEFAULT WHERE ISM_NAME = 'AST'"_s
        << u"ISM_DEFAULT has no row with TARGET_RELEASE = %1, TARGET_SYSTEM_TYPE = LARGE, ISM_NAME = AST"_s;
    QTest::newRow("generic") << tables << u"DELETE FROM GENERIC"_s << u"GENERIC has no row with VERSION = 27"_s;
}

/// The capture is as good as before. One box names the table and what it lacks.
void TestLoadCommand::gapsInReferenceData()
{
    QFETCH(QString DataPaths::*, database);
    QFETCH(QString, change);
    QFETCH(QString, gap);
    // With a text that is no question of the load, the upgrade is accepted too, and the load gets
    // as far as the tables for the target release.
    Answers answers(u"no such question"_s);
    setDialogs(&answers);
    WindowlessProgram windowless(u"France"_s);
    // A reference into the program, so that the assignment below makes the load open the copy and
    // the installed database keeps its rows.
    QString &path = windowless.program.paths.*database;
    const QString copy = workFile(u"copy.mdb"_s);
    writeWholeFile(copy, readWholeFile(path));
    path = copy;
    // A statement that touches no row would damage nothing, and the test would then prove nothing
    // about the gap.
    QVERIFY(referenceDatabase(copy).execute(change) > 0);

    const FixtureFile file(sample(u"large-older"_s));
    QVERIFY(!windowless.load(file.path()));
    // The target release is read after the load, because the load works it out. A gap without %1
    // passes through replace() unchanged.
    QCOMPARE(answers.shown.last(),
        u"Unable to LOAD the .LOG file\r\rThe reference data does not fit this system.\r\rTable "_s
            + gap.replace(u"%1"_s, windowless.program.load.glbTargetRelease) + u"\rSite: France"_s);
    QCOMPARE(answers.shown.filter(u"Error"_s), QStringList());
}

void TestLoadCommand::fullDisk_data()
{
    QTest::addColumn<int>("room");
    QTest::newRow("at the working copy") << 10'000;
    // As many bytes as the raw sample has, so the failure comes once the load writes more than it
    // has read.
    QTest::newRow("at the marks") << int(sample(u"small-older"_s).size());
}

void TestLoadCommand::fullDisk()
{
    QFETCH(int, room);
    Answers answers;
    setDialogs(&answers);
    const FixtureFile file(sample(u"small-older"_s));
    WindowlessProgram windowless(u"France"_s);
    // Set up last, so that the fixture file and the program are complete before the room gets
    // short.
    const FullDisk disk(room);
    QVERIFY(!windowless.load(file.path()));
    // The box names the work folder, not the file that could not be written; cleanPath() drops a
    // slash at the end. "File too large" is the system's text for EFBIG.
    QCOMPARE(answers.shown.last(),
        u"Unable to LOAD the .LOG file\r\r%1: File too large"_s.arg(QDir::cleanPath(workFile({}))));
}

/// Which readers run depends on the prints that there are, on the kind of system and on the release.
void TestLoadCommand::prints_data()
{
    QTest::addColumn<QByteArray>("capture");
    QTest::addColumn<QString>("found");
    const std::pair<QByteArray, QByteArray> withoutMisp{">LD 27", ">LD 28"};
    const QString modules = u"34 loops, 10 superloops, 13 modules, 8 spare slots"_s;
    QTest::newRow("large, older") << sample(u"large-older"_s) << u"1 MISP, 3 SDI, 2 MSDL, 2 DCH, "_s + modules;
    QTest::newRow("large, older, without MISP ports")
        << sample(u"large-older"_s, {withoutMisp}) << u"2 MSDL, 2 DCH, "_s + modules;
    // With the type changed to SUPX no superloop is found. Modules and spare slots drop out
    // together with them, while the 34 loops stay.
    QTest::newRow("large, older, without superloops")
        << sample(u"large-older"_s, {{"TYPE: SUPL", "TYPE: SUPX"}}) << u"1 MISP, 3 SDI, 2 MSDL, 2 DCH, 34 loops"_s;
    QTest::newRow("large, older, without controllers") << sample(u"large-older"_s, {{"TYPE: XPE", "TYPE: XPX"}})
                                                       << u"1 MISP, 3 SDI, 2 MSDL, 2 DCH, 34 loops, 10 superloops"_s;
    QTest::newRow("small, without MISP ports")
        << sample(u"small-older"_s, {withoutMisp}) << u"7 loops, 3 spare slots"_s;
    QTest::newRow("small, without MISP ports and common equipment")
        << sample(u"small-older"_s, {withoutMisp, {"CEQU", "CEQX"}, {"MPED", "MPEX"}}) << QString();
    // Puts one TTY line under LD 37 in place of the LD 42 status. In the row for release 30 the
    // SDI count falls from 3 to 1, the one port given here.
    const std::pair<QByteArray, QByteArray> ttyPorts{">LD 42\r\n.STAT\r\n", ">LD 37\r\n.STAT\r\nTTY 5 PORT ENBL\r\n"};
    QTest::newRow("release 29") << sample(u"large-later"_s)
                                << u"1 MISP, 3 SDI, 2 MSDL, 2 DCH, 16 loops, 9 spare slots"_s;
    QTest::newRow("release 30") << sample(u"large-later"_s, {{"RELEASE 29", "RELEASE 30"}, ttyPorts})
                                << u"1 MISP, 1 SDI, 2 MSDL, 2 DCH, 16 loops, 9 spare slots"_s;
}

void TestLoadCommand::prints()
{
    QFETCH(QByteArray, capture);
    QFETCH(QString, found);
    Answers answers;
    setDialogs(&answers);
    const FixtureFile file(capture);
    WindowlessProgram windowless(u"Canada"_s);
    QVERIFY(windowless.load(file.path()));
    const LoadedSite &site = windowless.program.site;
    const std::pair<qsizetype, QStringView> counts[] = {
        {site.glbMispCards.size(), u"MISP"},
        {site.glbSdiCards.size(), u"SDI"},
        {site.glbMsdlCards.size(), u"MSDL"},
        {site.glbDChannelCards.size(), u"DCH"},
        {site.glbLoops.size(), u"loops"},
        {site.glbSuperloops.size(), u"superloops"},
        {site.glbShelves.size(), u"modules"},
        {site.glbSpareIpeSlots, u"spare slots"},
    };
    // Counts of zero are left out, so a row's text also says which readers found nothing. Order
    // and names come from the table above: 1 MISP, 3 SDI and so on.
    QStringList counted;
    for (const auto &[count, name] : counts)
        if (count != 0)
            counted.append(u"%1 %2"_s.arg(count).arg(name));
    QCOMPARE(counted.join(u", "), found);
}

/// Whoever does not go on after the first warnings gets no reader, no further box and no site.
void TestLoadCommand::refusedWarnings()
{
    Answers answers(u"Do you want to proceed"_s);
    setDialogs(&answers);
    const FixtureFile file(sample(u"large-older"_s, {{"TYPE: SUPL", "TYPE: SUPX"}}));
    WindowlessProgram windowless(u"France"_s);
    QVERIFY(!windowless.load(file.path()));
    QCOMPARE(answers.shown.size(), 2); // one before it, about the upgrade
    QVERIFY(answers.shown.last().startsWith("- WARNING: ***LOGEXTRACT##SUP** section not found"_L1));
    QCOMPARE(windowless.program.site.glbSysGeneric, QString());
}

namespace {

/// Its user presses Esc when the wait panel says something.
class StoppedProgram : public WindowlessProgram {
public:
    explicit StoppedProgram(const QString &status)
        : WindowlessProgram(u"France"_s)
        , m_last(status)
    {
    }

    void status(const QString &text) override
    {
        // Or-ing keeps the flag once it is set: a later text must not take the stop back. The text
        // is recorded even then, which lets the test see whether the load said anything after the
        // stop.
        program.load.glbAbortLoad |= text == m_last;
        seen.append(text);
    }
    bool aborted() override { return program.load.glbAbortLoad; }
    void showWaitPanel(const QString &, const QString &) override { isWaiting = true; }
    void hideWaitPanel() override { isWaiting = false; }

    QStringList seen;
    bool isWaiting = false;

private:
    QString m_last;
};

}

void TestLoadCommand::stopped_data()
{
    QTest::addColumn<QString>("status");
    QTest::addColumn<int>("boxes");
    QTest::newRow("while cleaning") << u"Cleaning LOG file"_s << 0;
    QTest::newRow("between the readers") << u"Loading Features"_s << 2; // about the upgrade
}

void TestLoadCommand::stopped()
{
    QFETCH(QString, status);
    QFETCH(int, boxes);
    Answers answers;
    setDialogs(&answers);
    const FixtureFile file(sample(u"large-older"_s));
    StoppedProgram windowless(status);
    QVERIFY(!windowless.load(file.path()));
    // The load has to say nothing more after the stop, take the panel away and reset the flag, or
    // the next load would stop at once.
    QCOMPARE(windowless.seen.last(), status);
    QCOMPARE(answers.shown.size(), boxes);
    QVERIFY(!windowless.isWaiting);
    QVERIFY(!windowless.program.load.glbAbortLoad);
}

void TestLoadCommand::escape_data()
{
    QTest::addColumn<QString>("name");
    QTest::addColumn<int>("question");
    for (const QString &name : {u"large-later"_s, u"large-older"_s}) {
        const auto answers = CaptureFacts::of(name).answers;
        // One row for each recorded question with a real choice; boxes answered with OK are passed
        // over. The row keeps the index of the question, which escape() needs to shorten the list.
        for (int question = 0; question < answers.size(); ++question)
            if (answers[question].reply != u"OK")
                QTest::addRow("%s: %s", qPrintable(name), qPrintable(answers[question].text)) << name << question;
    }
}

/// Whoever leaves a question of the load sees no further box.
void TestLoadCommand::escape()
{
    QFETCH(QString, name);
    QFETCH(int, question);
    CaptureFacts expected = CaptureFacts::of(name);
    // For question 2 the answers 0 to 2 remain and the last of them turns into Cancel. Later
    // answers are dropped, so a box that came after it would meet no prepared answer.
    expected.answers.resize(question + 1);
    expected.answers.last().reply = u"Cancel"_s;
    PreparedAnswers answers;
    expected.prepare(answers);
    setDialogs(&answers);
    const FixtureFile file(sample(name));
    WindowlessProgram windowless(expected.siteLocation());
    QVERIFY(!windowless.load(file.path()));
    QCOMPARE(answers.failures(), QStringList());
}

void TestLoadCommand::filePath_data()
{
    QTest::addColumn<int>("length");
    QTest::addColumn<QList<int>>("pieces");
    QTest::newRow("one line") << 40 << QList{40};
    QTest::newRow("three lines") << 100 << QList{40, 40, 20};
    // The last 120 characters are shown in three pieces of 40, and the points make the first piece
    // 3 longer: 43, 40, 40.
    QTest::newRow("too long") << 150 << QList{43, 40, 40}; // with three points in front
}

/// The label breaks its lines at blanks only.
void TestLoadCommand::filePath()
{
    QFETCH(int, length);
    QFETCH(QList<int>, pieces);
    struct PathProgram : WindowlessProgram {
        using WindowlessProgram::WindowlessProgram;
        void showWaitPanel(const QString &, const QString &file) override { shown = file; }
        QString shown;
    } windowless(u"France"_s);

    Answers answers;
    setDialogs(&answers);
    const QTemporaryDir folder;
    QString path = folder.filePath(u"capture"_s);
    // Fills up with x, or cuts, to exactly the wanted length, so the pieces do not depend on how
    // long the name of the temporary folder is. A blank in that name would count as a break below.
    path = path.leftJustified(length, u'x', true);
    QFile file(path);
    QVERIFY(file.open(QIODevice::WriteOnly));
    QVERIFY(!windowless.load(path)); // it is empty

    QList<int> found;
    for (const QString &piece : windowless.shown.split(u' '))
        found.append(int(piece.size()));
    QCOMPARE(found, pieces);
    // Without blanks and points the text must be the end of the path. This comes after the split
    // because remove() changes the string itself.
    QVERIFY(path.endsWith(windowless.shown.remove(u' ').remove(u"..."_s)));
}

/// The work folder is cleared for each load, but not of the chosen file.
void TestLoadCommand::fileInWorkFolder()
{
    Answers answers;
    setDialogs(&answers);
    WindowlessProgram windowless(u"Netherlands"_s);
    const QByteArray capture = sample(u"small-older"_s);
    for (const QString &name : {u"site.tmp"_s, u"earlier.tmp"_s}) {
        QFile file(workFile(name));
        QVERIFY(file.open(QIODevice::WriteOnly) && file.write(capture) == capture.size());
    }
    QVERIFY(windowless.load(workFile(u"site.tmp"_s)));
    QVERIFY(!QFile::exists(workFile(u"earlier.tmp"_s)));
    QFile chosen(workFile(u"site.tmp"_s));
    QVERIFY(chosen.open(QIODevice::ReadOnly));
    QCOMPARE(chosen.readAll(), capture);
}

/// The details of the loaded system stay when the Load File dialog is cancelled.
void TestLoadCommand::cancelled()
{
    struct DialogProgram : WindowlessProgram {
        using WindowlessProgram::WindowlessProgram;
        void chooseFile() override { program.load.glbLoad = {.lgLoadType = type}; }
        void clearDetails() override { ++cleared; }
        int type = LoadType::Cancelled;
        int cleared = 0;
    } windowless(u"France"_s);

    QVERIFY(!windowless.load(u"DfltFilename"_s)); // stands for no file
    QCOMPARE(windowless.cleared, 0);
    windowless.type = LoadType::DetailsCleared;
    // An empty name opens the dialog as well. Nothing is loaded, but this load type asks for the
    // details to be cleared, once.
    QVERIFY(!windowless.load({}));
    QCOMPARE(windowless.cleared, 1);
}

// Counterpart to the release 27 row in messages_data(): at 28 the system still counts as DSN, but
// the user is not told.
void TestLoadCommand::laterDsnSystem()
{
    Answers answers;
    setDialogs(&answers);
    const FixtureFile file(sample(u"large-later"_s, {{"RELEASE 29", "RELEASE 28"}}));
    WindowlessProgram windowless(u"Canada"_s);
    QVERIFY(windowless.load(file.path()));
    QVERIFY(windowless.program.load.glbDsnSystem);
    QVERIFY(!answers.hasShown(u"Zarvello has detected a DSN system."_s));
}

void TestLoadCommand::repeatedLoads_data()
{
    QTest::addColumn<QString>("name");
    for (const char *name : {"small-older", "small-later", "large-older", "large-later"})
        QTest::newRow(name) << QString::fromLatin1(name);
}

/// Each overlay whose loads are counted is refused twice before it loads.
void TestLoadCommand::repeatedLoads()
{
    QFETCH(QString, name);
    QByteArray capture = sample(name);
    // One load becomes three: refused with OVL429, refused with OVL309 behind a blank line, then
    // the original, whose print follows. replace() does not search its own output, so the inserted
    // loads are not expanded again.
    for (const QByteArray &load : {">LD 20\r\n"_ba, ">LD 32\r\n"_ba, ">LD 48\r\n"_ba})
        capture.replace(load, load + "OVL429 OVERLAY CONFLICT\r\n" + load + "\r\nOVL309\r\n>\r\n" + load);

    const CaptureFacts expected = CaptureFacts::of(name);
    PreparedAnswers answers;
    expected.prepare(answers);
    setDialogs(&answers);
    const FixtureFile file(capture);
    WindowlessProgram windowless(expected.siteLocation());
    QVERIFY(windowless.load(file.path()));
    const QStringList hardware = {u"glbCabinetSlots"_s, u"glbShelves"_s, u"glbGatewayShelves"_s, u"glbLoops"_s,
        u"glbMsdlCards"_s, u"glbTmdiCards"_s};
    QCOMPARE(differences(expected.facts, LoadResult{windowless.program.site}.facts(), hardware), QStringList());
    QCOMPARE(answers.failures(), QStringList());
}

void TestLoadCommand::typedNames_data()
{
    QTest::addColumn<QString>("switchName");
    QTest::addColumn<QString>("name");
    for (const char *name : {"WEEKEND", "VENDOR", "TN1", "CARD 2"})
        QTest::addRow("large-later, %s", name) << u"large-later"_s << QString::fromLatin1(name);
    for (const char *name : {"FREQ 2", "MADANI", "*NO.2*"})
        QTest::addRow("large-older, %s", name) << u"large-older"_s << QString::fromLatin1(name);
    for (const char *name : {"TIM101", "BUG123"})
        QTest::addRow("small-older, %s", name) << u"small-older"_s << QString::fromLatin1(name);
}

/// A customer has given all telephones, ports, modules and servers a name that the readers look for.
void TestLoadCommand::typedNames()
{
    QFETCH(QString, switchName);
    QFETCH(QString, name);
    // Latin-1 maps each byte to one character, so toLatin1() below gives back the bytes that were
    // not replaced.
    QString capture = QString::fromLatin1(sample(switchName));
    // No name is longer than 7 characters, so each one fills the same width, as SIGSRV1 does, and
    // the columns behind it stay in line.
    const QString inTable = name.leftJustified(7);
    // The look-behind spares the telephone rows that begin with NO DES. The colon is optional, so
    // units and ports are both reached.
    capture.replace(QRegularExpression(u"(?<!NO )(DES:? +)\\w+"_s), u"\\1"_s + name);
    // The first word of a telephone row, known by the date or NO DATE and the 0 behind it. The
    // look-ahead leaves these in place.
    capture.replace(
        QRegularExpression(u"^\\w+ +(?=(\\d\\d [A-Z]{3} \\d{4}|NO DATE +) 0 )"_s, QRegularExpression::MultilineOption),
        inTable + u' ');
    capture.replace(QRegularExpression(u"ROOM \\d+ +(?=YES|NO)"_s), inTable + u' ');
    capture.replace(u"SIGSRV1"_s, inTable);
    // Matches the empty place in front of a TN line with four numbers, so a DES line is inserted
    // and the TN line stays.
    capture.replace(QRegularExpression(u"^(?=TN +\\d+ \\d+ \\d+ \\d+\r)"_s, QRegularExpression::MultilineOption),
        u"DES  "_s + name + u"\r\n"_s);

    CaptureFacts expected = CaptureFacts::of(switchName);
    // These two hold the typed names themselves and must differ from the recording.
    expected.facts.removeIf(
        [](const Fact &fact) { return fact.path.endsWith("sModuleText"_L1) || fact.path.endsWith("HOSTNAME"_L1); });
    const FixtureFile file(capture.toLatin1());
    QCOMPARE(loadCapture(file.path(), expected).differencesFrom(expected), QStringList());
}

/// One switch behind another, and an extraction that was cancelled behind both.
void TestLoadCommand::severalExtractions()
{
    const QByteArray other = sample(u"large-older"_s);
    // The half at the end never reaches its last command, and the whole one in front comes earlier
    // in the file, so the small-older part in the middle is the one to load.
    const FixtureFile file(other + sample(u"small-older"_s) + other.first(other.size() / 2));
    CaptureFacts expected = CaptureFacts::of(u"small-older"_s);
    // The warning is expected as the third box, index 2, behind two that the single capture shows
    // as well.
    expected.answers.insert(2,
        {u"- WARNING: The LOG file holds several extractions - The one of Mon 15 Mar 2004 at 10:22:33 is loaded\r\r"_s,
            u"Yes"_s});
    PreparedAnswers answers;
    expected.prepare(answers);
    setDialogs(&answers);
    WindowlessProgram windowless(expected.siteLocation());
    QVERIFY(windowless.load(file.path()));
    QCOMPARE(answers.failures(), QStringList());
    const QStringList members = {u"glbCabinetSlots"_s, u"glbLoops"_s, u"glbSetCounts"_s, u"glbExtractDate"_s};
    QCOMPARE(differences(expected.facts, LoadResult{windowless.program.site}.facts(), members), QStringList());
}

void TestLoadCommand::incompleteInventory()
{
    Answers answers;
    setDialogs(&answers);
    QByteArray capture = sample(u"small-older"_s);
    // Blanks out the first CPU behind CINV by position, as a Changes pair would hit each CPU in
    // the capture. Three blanks for three letters keep the columns in place.
    capture.replace(capture.indexOf("CPU", capture.indexOf("CINV")), 3, "   ");
    const FixtureFile file(capture);
    WindowlessProgram windowless(u"Netherlands"_s);
    QVERIFY(windowless.load(file.path()));
    QVERIFY(answers.hasShown(u"WARNING: Memory Configuration is not available"_s));
    QCOMPARE(windowless.program.site.glbCpuConfig.sCpu, u"N/A"_s);
}

/// The working copy of the first is hidden; the second has the name of its own errors file.
void TestLoadCommand::oddNames()
{
    Answers answers;
    setDialogs(&answers);
    WindowlessProgram windowless(u"France"_s);
    const QByteArray capture = sample(u"large-older"_s, {{"TYPE: SUPL", "TYPE: SUPX"}});
    const QTemporaryDir folder;
    for (const QString &file : {folder.filePath(u".site.log"_s), folder.filePath(u"x.err"_s)}) {
        writeWholeFile(file, capture);
        QVERIFY(windowless.load(file) && windowless.load(file));
        QCOMPARE(readWholeFile(file), capture);
    }
    // The ending is added, not replaced, so the errors found in x.err do not land in the capture
    // itself.
    QVERIFY(readWholeFile(folder.filePath(u"x.err.err"_s)).contains("section not found"));
}

QTEST_GUILESS_MAIN(TestLoadCommand)
#include "testloadcommand.moc"
