/*
 * Runs the data extractions of the terminal program against simulated switches and compares the
 * commands sent, the messages shown and the LOG file with recorded samples. The first tests call
 * single steps of the extraction without a terminal; the others log on with a Session and start
 * menu commands. Many of them disturb the switch at a chosen command, then load the LOG file to
 * prove that the capture is still complete. For that the Session stands in a block of its own,
 * which ends before the file is loaded.
 */
#include "app/connections/extractionsteps.h"
#include "app/connections/stamplines.h"
#include "platform/lines/vtdisplay.h"
#include "platform/settings/settings.h"
#include "tests/connections/switchsession.h"
#include "tests/dialogs/controls.h"
#include "tests/loading/loadoutcome.h"
#include "tests/support/fixturefile.h"
#include "tests/support/linecounters.h"
#include "tests/terminal/clocks.h"

#include <QPlainTextEdit>
#include <QTest>

using namespace Qt::StringLiterals;

class TestExtraction : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void stampLines();
    void shelves();
    void gates_data();
    void gates();
    void sections();
    void refusals_data();
    void refusals();
    void untidySwitch_data();
    void untidySwitch();
    void withoutLd23();
    void withoutLd42();
    void silentCabinet();
    void overlayConflict_data();
    void overlayConflict();
    void overlayGivenUp_data();
    void overlayGivenUp();
    void overlayGivenUpBefore();
    void returnTooMany_data();
    void returnTooMany();
    void lostPrint();
    void lostQuestion_data();
    void lostQuestion();
    void wrongCharacters();
    void cancelled_data();
    void cancelled();
    void dropped_data();
    void dropped();
    void callLost();
    void withoutTheLogFile_data();
    void withoutTheLogFile();
    void logFileQuestions();
    void review();
    void ld22Extraction();
    void testShortcut();
    void cancelledShortcut();

private:
    NoPauses m_clock;
};

namespace {

// Serves to start the extraction and, in isIdle(), to see whether its menu entry is enabled again.
const QString dataExtraction = u"mnuFBPRlsScript"_s;
// Expected wherever an extraction is cut short, be it by the user or by a lost line.
const QString interrupted = u"Extraction interrupted. Please make sure to come back to\r '>' prompt and try again"_s;

// The recorded commands are the standard for a whole run: "small-older" reads
// logs/small-older.commands.txt.
QStringList commandsOf(const QString &sample)
{
    return commandsIn(testData(u"logs/%1.commands.txt"_s.arg(sample)));
}

/// Files that outlive a session: a sample switch with a text of its file replaced, and the LOG file.
struct Files {
    // Returns a path that goes into the setup in place of a sample's name. The pattern is a
    // regular expression, each match is replaced, and the text is raw JSON, so a line feed in it
    // is a backslash and an n. The file name is fixed: a second call on the same object overwrites
    // the first result.
    QString changedSwitch(const QString &sample, const QString &pattern, const QString &replacement) const
    {
        const QString original = QString::fromUtf8(readWholeFile(testData(u"logs/%1.switch.json"_s.arg(sample))));
        const QString changed = QString(original).replace(QRegularExpression(pattern), replacement);
        // Stops the whole run, since a pattern that no longer matches would let a test pass with
        // an undisturbed switch.
        if (changed == original)
            qFatal("The sample has no %s", qPrintable(pattern));
        writeWholeFile(folder.filePath(u"changed.json"_s), changed.toUtf8());
        return folder.filePath(u"changed.json"_s);
    }

    // Loads the LOG file with the answers known for the sample and lists where the result departs
    // from its facts. Empty means that the capture is as good as the recorded one.
    QStringList loadDifferences(const QString &sample) const
    {
        const CaptureFacts expected = CaptureFacts::of(sample);
        return loadCapture(log, expected).differencesFrom(expected);
    }

    /// Of a load that warns of an overlay behind the questions about the upgrade route.
    QStringList problemsWithRefused(const QString &overlay, const QString &sample) const
    {
        CaptureFacts expected = CaptureFacts::of(sample);
        // The search runs backwards to find the last question about the route. base() of a reverse
        // iterator points one element further on, so the warning is inserted right behind it: from
        // A, Upgrade, B comes A, Upgrade, refused, B.
        const auto route = std::ranges::find_if(expected.answers.rbegin(), expected.answers.rend(),
            [](const auto &answer) { return answer.text.startsWith(u"Upgrade the system"); });
        expected.answers.insert(route.base(), {u"The system refused "_s + overlay, u"Yes"_s});
        return loadCapture(log, expected).problems;
    }

    // Must stay above log, whose initial value uses it. Files is declared before the Session in
    // the tests, so the folder is removed after the session has let go of the file.
    QTemporaryDir folder;
    QString log = folder.filePath(u"site.log"_s);
};

/// Logged on, with the LOG file open if one is given.
struct Session : SwitchSession {
    Session(const TestSwitch::Setup &setup, const QString &log, const QString &site = u"France"_s)
        : SwitchSession(setup, site)
    {
        start(log);
    }

    // Checks the messages for all tests with a Session, which therefore need no such line at their
    // end. The details are unloaded first, so that messages from the unloading count too.
    ~Session()
    {
        if (details())
            details()->unload();
        QCOMPARE(answers.failures(), QStringList());
    }

    // The log is chosen between filling in and logging on, as its box belongs to the details
    // window. Also called by a test that has to log on again after a dropped line.
    void start(const QString &log)
    {
        fillIn();
        if (!log.isEmpty())
            chooseLog(log);
        QVERIFY(logOn());
    }

    /// Nothing of an extraction is left.
    bool isIdle() const
    {
        // Covers what an extraction changes while it runs: its temporary files, the open temporary
        // file, the two flags and the disabled menu entry. The terminal may be gone after a
        // dropped line, and then there is no menu to look at.
        return QDir(workFile({})).entryList({u"PE*.tmp"_s}).isEmpty() && !program.line.glbTempFileNo.isOpen()
            && !program.extract.bPreExtractCapture && !program.line.glbExtractInterrupted
            && (!terminal() || control<QAction>(terminal(), dataExtraction)->isEnabled());
    }
};

}

void TestExtraction::stampLines()
{
    // A fixed time with one-digit day, month and hour parts, to show the padding: "5 Mar" has
    // none, while the reference 05032024140733 is day, month, year, hour, minute and second with
    // leading zeros.
    const QDateTime time({2024, 3, 5}, {14, 7, 33});
    QCOMPARE(headerStamps(u"8.0.12"_s, time, u"US"_s),
        u"\r~~~~~~~~~Zarvello v8.0.12.12~~~~~~~~~Tue 5 Mar 2024 at  14:07:33~~~~~Ref: 05032024140733\r"
        "\r~~~~~~~~~Site Location: US\r"_s);
    // 1409 seconds are 23 minutes, which make 1380, and 29 seconds, hence 00:23:29.
    QCOMPARE(trailerStamps(u"8.0.12"_s, time, 1409, 9600),
        u"\r~~~~~~~~~Zarvello v8.0.12.12~~~~~~~~~Tue 5 Mar 2024 at  14:07:33\r"
        "\r~~~~~~~~~Zarvello v8.0.12.12~~~~~~~~~Total extraction duration : 00:23:29\r"
        "\r~~~~~~~~~Zarvello v8.0.12.12~~~~~~~~~                            9600 bauds\r"_s);
}

void TestExtraction::shelves()
{
    SessionAnswers answers;
    // Shelf 02 is left out because its DISABLED column says YES. 03 counts although its row holds
    // nothing but the number, and 04 does not because it comes after the table has ended with REQ.
    const FixtureFile file("SUPL SUPT XPEC0\r004 01\rTYPE XPE\rXPEC S0  S1  S2  S3  TEXT    DISABLED\r"
                           "  01 004 004 004 004 ROOM 1  NO\r02 008 008 008 008 ROOM 2  YES\r03\rREQ ****\r04\r");
    QStringList list;
    ReadIpeShelvesForScript(file.path(), list);
    QCOMPARE(list, QStringList({u"01"_s, u"03"_s}));

    // The same list is passed again on purpose: the shelves found before must not survive. Without
    // a table the user gets a message and the list becomes an empty text and "0".
    file.write("LD 97\rOVL014\r>\r");
    answers.expect(u"Cannot identify list of IPE Shelves"_s);
    ReadIpeShelvesForScript(file.path(), list);
    QCOMPARE(list, QStringList({QString(), u"0"_s}));
    QCOMPARE(answers.failures(), QStringList());
}

void TestExtraction::gates_data()
{
    QTest::addColumn<QByteArray>("software");
    QTest::addColumn<QString>("refusal");
    // Without a third argument the refusal is empty, which stands for a switch that is accepted.
    const auto row = [](const char *version, const char *release, const QString &refusal = {}) {
        // The additions bind more strongly than <<, so each row streams two values: the joined
        // text, such as "VERSION 1411\rRELEASE 14.10", and the refusal.
        QTest::addRow("%s, release %s", version, release)
            << "VERSION " + QByteArray(version) + "\rRELEASE " + release << refusal;
    };
    row("1411", "14.10",
        u"Zarvello 8.0.0 doesn't support pre-Release 15 systems.\rZarvello has detected Release 14.10"_s);
    row("1408", "15.00");
    row("1411", "9");
    // The message takes the last two digits of the version: 2781 is reported as X81.
    row("2781", "25", u"Zarvello has detected Software X81 on this system."_s);
    // With the next row this marks the border for version 2121: release 2 is refused, release 3
    // passes.
    row("2121", "2", u"doesn't support QNE6000 Release 1 or 2 upgrades"_s);
    row("2121", "3");
    // Here the first two digits count: 9911 is Generic 99.
    row("9911", "25", u"unable to identify an extraction script for Generic = 99"_s);
    // A version that is not a plain number must end in a message of its own and not be taken for
    // some generic.
    row("1 OR 1=111", "25", u"Error #262\rGeneric Number not recognized"_s);
}

// Calls the identification directly on a small capture file, with a program that has no windows.
// The message and the returned value must agree: true exactly where no refusal is announced.
void TestExtraction::gates()
{
    QFETCH(QByteArray, software);
    QFETCH(QString, refusal);
    WindowlessProgram windowless(u"France"_s);
    Program &program = windowless.program;
    SessionAnswers answers;
    if (!refusal.isEmpty())
        answers.expect(refusal);
    const FixtureFile file(software + "\rFEAT CUST\rSETS 0 CNT 120 OK\r");
    SwitchUnderExtraction pbx{program.paths, u"8.0.0"_s, program.extract, program.site.glbErrors, file.path()};
    QCOMPARE(identifySwitch(pbx), refusal.isEmpty());
    QCOMPARE(answers.failures(), QStringList());
}

void TestExtraction::sections()
{
    // Joins the names of both sections. Each name brings its own leading space, so an empty
    // services section leaves no trace in the result.
    const auto of = [](int kind, const QString &release) {
        const ExtractionData extract{.glbXSystemKind = kind, .mRelease = release};
        return servicesSection(extract) + mainSection(extract);
    };
    // Kinds 2 and 3 have just a main section here. Kind 4 has both, and for it release 30 selects
    // the scripts ending in New where 29 does not.
    QCOMPARE(of(2, u"30"_s), u" RunFBPRlsExtractionLargeNew"_s);
    QCOMPARE(of(3, u"30"_s), u" RunFBPRlsExtractionQNSmall"_s);
    QCOMPARE(of(4, u"29"_s), u" RunSubSysExtractQNLarge RunFBPRlsExtractionQNLarge"_s);
    QCOMPARE(of(4, u"30"_s), u" RunSubSysExtractQNLargeNew RunFBPRlsExtractionQNLargeNew"_s);

    SessionAnswers answers;
    answers.expect(u"unable to identify action to run"_s);
    answers.expect(u"cannot extract any datafrom this System Type: 3"_s);
    QStringList errors;
    // runExtractionStep() turns an error into an outcome. The two unsupported systems give a
    // message and false, which stops the extraction; a file that is not found gives no message and
    // true, so the run may go on.
    QVERIFY(!runExtractionStep([&] { of(5, u"30"_s); }, errors));
    QVERIFY(!runExtractionStep([] { equipmentSection(3); }, errors));
    QVERIFY(runExtractionStep([] { throw Error(Error::FileNotFound); }, errors));
    QCOMPARE(answers.failures(), QStringList());
}

// The second and third columns change the sample before the session starts. "printed" is a regular
// expression, so the bar in the row about servers without gateways replaces either of two names.
void TestExtraction::refusals_data()
{
    QTest::addColumn<QString>("sample");
    QTest::addColumn<QString>("printed");
    QTest::addColumn<QString>("instead");
    QTest::addColumn<QString>("message");
    QTest::newRow("unknown generic") << u"small-older"_s << u"VERSION 2111"_s << u"VERSION 9911"_s
                                     << u"extraction script for Generic = 99"_s;
    QTest::newRow("secondary call server") << u"large-older"_s << u"PACKAGE 405 IS RESTRICTED"_s << u"GRSEC   405"_s
                                           << u"log on to the Primary Call Server"_s;
    QTest::newRow("servers without gateways")
        << u"small-later"_s << u"CALL SERVER/MAIN CAB|MEDIA GATEWAY"_s << u"-"_s << u"for Generic = 43 and Model = 1"_s;
    QTest::newRow("damaged print") << u"small-older"_s << u"IP EXP CAB 2"_s << u"IP EXP CAB 7"_s << u"Error #278"_s;
}

void TestExtraction::refusals()
{
    QFETCH(QString, sample);
    QFETCH(QString, printed);
    QFETCH(QString, instead);
    QFETCH(QString, message);
    const Files files;
    Session user({.name = files.changedSwitch(sample, printed, instead)}, files.log);
    user.answers.expect(message);
    // The refusal has to come before the switch is asked for this list, not merely before the end.
    QVERIFY(!user.run(dataExtraction).contains(u"STAT ELNK"_s));
    QVERIFY(user.isIdle());
    // Closes the log so that everything written is in the file when it is read. A refused
    // extraction must leave neither its stamps nor the captured text there.
    user.run(u"mnuCloseFile"_s);
    QVERIFY(!readWholeFile(files.log).contains("~~~"));
    QVERIFY(!readWholeFile(files.log).contains("VERSION"));
}

// The marks \1 and \2 put back what the pattern matched, so the message is added and nothing is
// lost. In the first row "VERSION 2111" is cut after 21: the message gets a line of its own and
// the remaining 11 stands on the line after it.
void TestExtraction::untidySwitch_data()
{
    QTest::addColumn<QString>("printed");
    QTest::addColumn<QString>("instead");
    // Line feeds as the file of a switch writes them.
    QTest::newRow("message within a line")
        << u"(VERSION 21|RELEASE 2|TYPE 500 TN 02)"_s << u"\\1\\nTIM120 10 45 15 3\\n"_s;
    // Four backslashes in the source make the expression look for a written backslash and n, the
    // line break in the JSON file. The message falls between the 0 and the rest of a card's
    // number.
    QTest::newRow("hourly message within the lists of cards")
        << u"(\\\\n(?:TYPE 500 TN )?0)(16|33 0 00 04)"_s << u"\\1\\nTIM000 10:00 15/3/2004 CPU 0\\n\\2"_s;
    // One line gets a page header above it and a notice below it, while the line itself stays
    // whole.
    QTest::newRow("patch notice and page header")
        << u"(TYPE 500 TN 033 0 00 04 UNEQ)"_s << u"PAGE 002\\n\\1\\nPAT 0001 INSERTED"_s;
}

void TestExtraction::untidySwitch()
{
    QFETCH(QString, printed);
    QFETCH(QString, instead);
    const Files files;
    const QString sample = u"small-older"_s;
    {
        Session user({.name = files.changedSwitch(sample, printed, instead)}, files.log);
        user.expectCompletion();
        // The messages must not make the extraction ask anything more or less than on a tidy
        // switch.
        QCOMPARE(user.run(dataExtraction), commandsOf(sample));
    }
    QCOMPARE(files.loadDifferences(sample), QStringList());
}

void TestExtraction::withoutLd23()
{
    const Files files;
    // Renames the recorded command, so that the switch no longer knows LD 23. The quotes keep
    // longer commands that begin alike out of the match.
    Session user({.name = files.changedSwitch(u"large-later"_s, u"\"LD 23\""_s, u"\"LD 999\""_s)}, files.log);
    user.expectCompletion();
    // Joined with bars so that one search can prove that commands follow each other directly.
    const QString commands = user.run(dataExtraction).join(u'|');
    // With LD 42 straight after LD 23, none of the questions of the missing overlay were sent.
    QVERIFY(commands.contains(u"|LD 23|LD 42|"));
    QVERIFY(commands.contains(u"|PRT|DNB|0|0|END|"));
    QVERIFY(user.isIdle());
}

void TestExtraction::withoutLd42()
{
    const Files files;
    const QString sample = u"large-later"_s;
    {
        Session user({.name = files.changedSwitch(sample, u"\"LD 42\""_s, u"\"LD 999\""_s)}, files.log);
        user.expectCompletion();
        // LD 117 follows at once, so nothing was asked within the missing overlay.
        QVERIFY(user.run(dataExtraction).join(u'|').contains(u"|LD 42|LD 117|"));
    }
    const LoadOutcome load = loadCapture(files.log, CaptureFacts::of(sample));
    QCOMPARE(load.problems, QStringList());
    // The load succeeds without the overlay, but the user must learn that the ports are not
    // counted.
    QCOMPARE(load.warnings.last(), u"WARNING: LD 42 / STAT is not available - SDI ports are not counted"_s);
}

/// With a trunk card in it.
void TestExtraction::silentCabinet()
{
    const Files files;
    const QString sample = u"small-older"_s;
    const QString loop = u"PRI  007"_s;
    {
        // Adds a line for a card at 047 in front of the existing one, which is put back behind it.
        const QString another = u"PRI  047 24 ESF NO B8S DG2 00\\n  "_s;
        Session user({.name = files.changedSwitch(sample, loop, another + loop)}, files.log);
        user.expectCompletion();
        // The added card leads to no further question during the extraction. It is the load that
        // notices it, asks whether to proceed and warns of the cabinet.
        QCOMPARE(user.run(dataExtraction), commandsOf(sample));
    }
    CaptureFacts expected = CaptureFacts::of(sample);
    expected.answers.append({u"Do you want to proceed"_s, u"Yes"_s});
    const LoadOutcome load = loadCapture(files.log, expected);
    QCOMPARE(load.problems, QStringList());
    QCOMPARE(load.warnings.join(u'|'),
        u"WARNING: Out of order: Cabinet #4|"
        "    Missing from report and order: all cards there - Check the quantities of their ports"_s);
}

// Pairs each carrier with another overlay, so that five runs cover five of both.
void TestExtraction::overlayConflict_data()
{
    QTest::addColumn<int>("carrier");
    QTest::addColumn<QString>("command");
    QTest::newRow("modem") << int{TestSwitch::Modem} << u"LD 117"_s;
    QTest::newRow("direct") << int{TestSwitch::Direct} << u"LD 22"_s;
    QTest::newRow("telnet") << int{TestSwitch::Telnet} << u"LD 48"_s;
    QTest::newRow("rlogin") << int{TestSwitch::Rlogin} << u"LD 32"_s;
    QTest::newRow("ssh") << int{TestSwitch::Ssh} << u"LD 97"_s;
}

/// Another user holds an overlay the first time that it is wanted.
void TestExtraction::overlayConflict()
{
    QFETCH(int, carrier);
    QFETCH(QString, command);
    const Files files;
    const QString sample = u"small-older"_s;
    {
        Session user(
            {.name = sample, .carrier = static_cast<TestSwitch::Carrier>(carrier), .conflictAt = command}, files.log);
        user.answers.expect(u"conflict while accessing this overlay"_s, Answer::Retry);
        user.expectCompletion();
        // Retry sends the same command once more. indexOf() finds its first use, the one that
        // meets the conflict, and the insertion there doubles it: LD 22 becomes LD 22, LD 22.
        QStringList expected = commandsOf(sample);
        expected.insert(expected.indexOf(command), command);
        QCOMPARE(user.run(dataExtraction), expected);
    }
    QCOMPARE(files.loadDifferences(sample), QStringList());
}

void TestExtraction::overlayGivenUp_data()
{
    QTest::addColumn<QString>("sample");
    QTest::addColumn<QString>("command");
    QTest::newRow("needed") << u"large-older"_s << u"LD 32"_s;
    QTest::newRow("optional") << u"large-later"_s << u"LD 48"_s;
}

/// The commands are sent all the same, and later loads of the overlay keep their numbers. The load tells of it.
void TestExtraction::overlayGivenUp()
{
    QFETCH(QString, sample);
    QFETCH(QString, command);
    const Files files;
    {
        Session user({.name = sample, .conflictAt = command}, files.log);
        // Ignore sends nothing twice, so the commands are those of the undisturbed sample.
        user.answers.expect(u"conflict while accessing this overlay"_s, Answer::Ignore);
        user.expectCompletion();
        QCOMPARE(user.run(dataExtraction), commandsOf(sample));
    }
    QCOMPARE(files.problemsWithRefused(command, sample), QStringList());
}

/// What the main section asks for depends on the lists that come before it.
void TestExtraction::overlayGivenUpBefore()
{
    const Files files;
    const QString sample = u"small-older"_s;
    {
        Session user({.name = sample, .conflictAt = u"LD 32"_s}, files.log);
        user.answers.expect(u"conflict while accessing this overlay"_s, Answer::Ignore);
        user.expectCompletion();
        // The commands are not compared, since without the refused list they may differ from the
        // sample. The load alone decides, with the warning about LD 32 as the one addition.
        user.run(dataExtraction);
    }
    QCOMPARE(files.problemsWithRefused(u"LD 32"_s, sample), QStringList());
}

void TestExtraction::returnTooMany_data()
{
    QTest::addColumn<QString>("sample");
    QTest::addColumn<int>("carrier");
    QTest::addColumn<QString>("overlay");
    QTest::newRow("direct") << u"small-older"_s << int{TestSwitch::Direct} << u"LD 96"_s;
    QTest::newRow("telnet") << u"small-older"_s << int{TestSwitch::Telnet} << u"LD 96"_s;
    QTest::newRow("rlogin") << u"large-later"_s << int{TestSwitch::Rlogin} << u"LD 48"_s;
    QTest::newRow("ssh") << u"small-older"_s << int{TestSwitch::Ssh} << u"LD 42"_s;
}

/// The second ">" is no answer to the overlay that follows.
void TestExtraction::returnTooMany()
{
    QFETCH(QString, sample);
    QFETCH(int, carrier);
    QFETCH(QString, overlay);
    const Files files;
    const QStringList commands = commandsOf(sample);
    // Counts the ends of overlays before the last use of the chosen one, which gives the number of
    // the "****" to be answered twice. In LD 22, ****, LD 96, ****, LD 96 the last LD 96 has two
    // before it, so the second is repeated. The overlay must occur in the sample, otherwise there
    // is no valid part to count in.
    const auto ends = static_cast<int>(commands.first(commands.lastIndexOf(overlay)).count(u"****"_s));
    {
        Session user({.name = sample,
                         .carrier = static_cast<TestSwitch::Carrier>(carrier),
                         .repeatAt = u"****"_s,
                         .occurrence = ends},
            files.log);
        user.expectCompletion();
        QCOMPARE(user.run(dataExtraction), commands);
    }
    QCOMPARE(files.loadDifferences(sample), QStringList());
}

/// The user wakes the switch, which then gives no more than its prompt. The overlay is asked again.
void TestExtraction::lostPrint()
{
    const Files files;
    const QString sample = u"large-later"_s;
    const QStringList commands = commandsOf(sample);
    // The total count is also the number of the last ISS, so it is the last one that loses its
    // print.
    const auto occurrences = static_cast<int>(commands.count(u"ISS"_s));
    {
        Session user(
            {.name = sample, .carrier = TestSwitch::Direct, .loseAt = u"ISS"_s, .occurrence = occurrences}, files.log);
        const auto *display = control<VtDisplay>(user.terminal(), u"vtterm"_s);
        // Waits until a version stands at the start of a line on the screen, then sends the return
        // as the user would. It must be set up before run(), which does not come back until the
        // extraction is over.
        const When silent(
            [&] { return display->text().contains(u"\nVERSION "); }, [&] { press(user.terminal(), u"cmdSendCR"_s); });
        user.expectCompletion();
        // Exactly one more than recorded: the lost print was asked for again, and just once.
        QCOMPARE(user.run(dataExtraction).count(u"ISS"_s), occurrences + 1);
    }
    QCOMPARE(files.loadDifferences(sample), QStringList());
}

void TestExtraction::lostQuestion_data()
{
    QTest::addColumn<QString>("sample");
    QTest::addColumn<int>("carrier");
    QTest::newRow("telnet") << u"small-older"_s << int{TestSwitch::Telnet};
    QTest::newRow("rlogin") << u"small-later"_s << int{TestSwitch::Rlogin};
}

/// The return that wakes the switch answers it, so that another prompt comes than the awaited one.
void TestExtraction::lostQuestion()
{
    QFETCH(QString, sample);
    QFETCH(int, carrier);
    const Files files;
    const QString command = u"LUVU"_s;
    // As the count equals the number of the last LUVU, the last of these questions is the one that
    // gets lost.
    const auto occurrences = static_cast<int>(commandsOf(sample).count(command));
    {
        Session user({.name = sample,
                         .carrier = static_cast<TestSwitch::Carrier>(carrier),
                         .loseAt = command,
                         .occurrence = occurrences},
            files.log);
        // Watches what the switch has heard, not the screen, because the lost question leaves
        // nothing new there.
        const When asking([&] { return user.pbx.heard().count(command) == occurrences; },
            [&] { press(user.terminal(), u"cmdSendCR"_s); });
        user.expectCompletion();
        // The commands may depart from the recorded ones after the wrong prompt, so the proof is
        // left to the load.
        user.run(dataExtraction);
    }
    QCOMPARE(files.loadDifferences(sample), QStringList());
}

void TestExtraction::wrongCharacters()
{
    const Files files;
    Session user({.carrier = TestSwitch::Direct}, files.log);
    // The counters are global and go on counting between extractions. Errors from before the start
    // must not be reported, so the message names the 3 parity errors and no frame errors.
    lineCounters.frame += 2; // before the extraction
    const When printing([&] { return user.pbx.heard().contains(u"CFN"_s); }, [] { lineCounters.parity += 3; });
    user.answers.expect(u"\rReceive Parity error: 3\r\r"_s);
    QCOMPARE(user.run(dataExtraction), commandsOf(u"small-older"_s));

    // The second extraction starts from the new state of the counters and must not report the same
    // 3 errors again.
    user.expectCompletion();
    user.run(u"mnuLD22Extract"_s);
}

// The rows stop the extraction at different stages, three in captures before the main section and
// one within it. The check of the first log depends on that difference.
void TestExtraction::cancelled_data()
{
    QTest::addColumn<QString>("sample");
    QTest::addColumn<int>("carrier");
    QTest::addColumn<QString>("command");
    const QString small = u"small-older"_s;
    QTest::newRow("first capture") << small << int{TestSwitch::Direct} << u"ISS"_s;
    QTest::newRow("second capture") << small << int{TestSwitch::Ssh} << u"CFN"_s;
    QTest::newRow("third capture") << u"large-later"_s << int{TestSwitch::Rlogin} << u"INV MIDNIGHT STATUS"_s;
    QTest::newRow("main section") << small << int{TestSwitch::Telnet} << u"SLT"_s;
}

void TestExtraction::cancelled()
{
    QFETCH(QString, sample);
    QFETCH(int, carrier);
    QFETCH(QString, command);
    const Files files;
    const QString firstLog = files.folder.filePath(u"first.log"_s);
    {
        // The first attempt gets a log of its own, so that the load at the end sees nothing but
        // the second attempt.
        Session user(
            {.name = sample, .carrier = static_cast<TestSwitch::Carrier>(carrier), .hangAt = command, .wakes = true},
            firstLog);
        const When hanging(
            [&] { return user.pbx.heard().contains(command); }, [&] { press(user.terminal(), u"Command1"_s); });
        user.answers.expect(interrupted);
        // After the command that hung, nothing more may go to the switch.
        QCOMPARE(user.run(dataExtraction).last(), command);
        QVERIFY(user.isIdle());

        // The user comes back to the prompt, and tries again with a new file.
        auto *display = control<VtDisplay>(user.terminal(), u"vtterm"_s);
        // The overlay may still be active, so the user ends it by hand. The wait is for the prompt
        // behind the "****", since the next extraction has to start from there.
        Q_EMIT display->typed("\r****\r");
        QTRY_VERIFY_WITH_TIMEOUT(display->text().trimmed().endsWith(u"****\n>"), 60'000);
        // With the file closed, the next extraction asks for a new one.
        user.run(u"mnuCloseFile"_s);
        // The closing stamps are written if the main section had begun, which is the case for SLT
        // alone. The text is cut after "00:0" to match any duration below ten minutes.
        QCOMPARE(readWholeFile(firstLog).contains("Total extraction duration : 00:0"), command == u"SLT");
        user.answers.expect(u"Do you want to save data in a file"_s, Answer::Yes);
        user.answers.expect(u"Open Communications Log File"_s, files.log);
        user.expectCompletion();
        QCOMPARE(user.run(dataExtraction), commandsOf(sample));
    }
    QCOMPARE(files.loadDifferences(sample), QStringList());
}

void TestExtraction::dropped_data()
{
    QTest::addColumn<int>("carrier");
    QTest::addColumn<QString>("command");
    QTest::newRow("first capture") << int{TestSwitch::Telnet} << u"ISS"_s;
    QTest::newRow("second capture") << int{TestSwitch::Ssh} << u"CFN"_s;
    QTest::newRow("main section") << int{TestSwitch::Rlogin} << u"SLT"_s;
}

void TestExtraction::dropped()
{
    QFETCH(int, carrier);
    QFETCH(QString, command);
    const Files files;
    const QString sample = u"small-older"_s;
    {
        Session user({.name = sample, .carrier = static_cast<TestSwitch::Carrier>(carrier), .dropAt = command},
            files.folder.filePath(u"first.log"_s));
        // SSH reports the drop itself before the common message about the closed connection, so
        // one more message is due.
        if (carrier == TestSwitch::Ssh)
            user.answers.expect(u"Connection has dropped"_s);
        user.answers.expect(u"Connection Closed"_s);
        user.answers.expect(interrupted);
        QCOMPARE(user.run(dataExtraction).last(), command);
        // The details window goes away with the dropped line. A new one can be opened once it is
        // gone.
        QTRY_VERIFY_WITH_TIMEOUT(!user.details(), 60'000);
        QVERIFY(user.isIdle());

        // The second attempt is a complete new logon in the same session, writing to a log of its
        // own.
        user.openDetails();
        user.start(files.log);
        user.expectCompletion();
        QCOMPARE(user.run(dataExtraction), commandsOf(sample));
    }
    QCOMPARE(files.loadDifferences(sample), QStringList());
}

/// The terminal stays, and the user dials again.
void TestExtraction::callLost()
{
    const Files files;
    const QString sample = u"large-later"_s;
    {
        // Both attempts write to the same log here. The load must therefore get the full facts
        // from a file that begins with a broken extraction.
        Session user({.name = sample, .carrier = TestSwitch::Modem, .dropAt = u"ACD"_s}, files.log);
        user.answers.expect(u"Connection has dropped"_s);
        user.answers.expect(interrupted);
        QCOMPARE(user.run(dataExtraction).last(), u"ACD"_s);
        QVERIFY(user.isIdle());

        // Over a modem the terminal outlives the call, so dialling from its menu is enough and no
        // new logon through the details is needed.
        user.run(u"mnuDialtomodem"_s);
        user.run(u"mnuDial"_s);
        user.expectCompletion();
        QCOMPARE(user.run(dataExtraction), commandsOf(sample));
    }
    QCOMPARE(files.loadDifferences(sample), QStringList());
}

void TestExtraction::withoutTheLogFile_data()
{
    QTest::addColumn<QString>("command");
    QTest::newRow("data extraction") << dataExtraction;
    QTest::newRow("listing") << u"mnuLD22Extract"_s;
    QTest::newRow("test menu") << u"mnuVEL2"_s;
}

/// The user wants one, but gives up the choice or cannot write there.
void TestExtraction::withoutTheLogFile()
{
    QFETCH(QString, command);
    const Files files;
    // No log is given, so the commands have to ask for one.
    Session user({}, {});
    // An empty path stands for a file choice that was given up. The other path lies in a folder
    // that does not exist, so opening it fails and brings one more message.
    for (const QString &path : {QString(), files.folder.filePath(u"missing/site.log"_s)}) {
        user.answers.expect(u"Do you want to save data in a file"_s, Answer::Yes);
        user.answers.expect(u"Open Communications Log File"_s, path);
        if (!path.isEmpty())
            user.answers.expect(u"Error opening the file"_s);
        // The user wanted a file and got none, so not a single command may go to the switch.
        QCOMPARE(user.run(command), QStringList());
        QVERIFY(user.isIdle());
    }
}

void TestExtraction::logFileQuestions()
{
    const Files files;
    // For this site the tests below expect the question about closing the LOG file, where others
    // call expectCompletion().
    Session user({}, {}, u"U.K. - JW"_s);
    // Declining the file does not stop the extraction: all the commands are still sent.
    user.answers.expect(u"Do you want to save data in a file"_s, Answer::No);
    user.answers.expect(u"Do you want to close the LOG file first"_s, Answer::Yes);
    QCOMPARE(user.run(dataExtraction), commandsOf(u"small-older"_s));

    user.answers.expect(u"Do you want to save data in a file"_s, Answer::Yes);
    user.answers.expect(u"Open Communications Log File"_s, files.log);
    user.answers.expect(u"Do you want to close the LOG file first"_s, Answer::Yes);
    user.run(dataExtraction);
    QVERIFY(!user.program.line.glbLogFileNo.isOpen());
    const QByteArray log = readWholeFile(files.log);
    // The stamps begin and end the file. stampLines() shows them with a bare \r, whereas in the
    // file each line ends in \r\n.
    QVERIFY(log.startsWith("\r\n~~~~~~~~~Zarvello v8.0.0.0~~~~~~~~~"));
    QVERIFY(log.contains("\r\n~~~~~~~~~Site Location: U.K. - JW\r\n"));
    QVERIFY(log.endsWith(" 9600 bauds\r\n"));

    user.answers.expect(u"Do you want to save data in a file"_s, Answer::Yes);
    user.answers.expect(u"Open Communications Log File"_s, files.folder.filePath(u"listing.log"_s));
    user.answers.expect(u"Do you want to close the LOG file first"_s, Answer::Yes);
    user.run(u"mnuLD22Extract"_s);
    QVERIFY(!user.program.line.glbLogFileNo.isOpen());
}

/// What is read is the edited file.
void TestExtraction::review()
{
    const Files files;
    Session user({}, files.log);
    // This setting turns on the questions about editing each capture before it is read.
    Settings(u"Zarvello"_s).setText(u"Environment"_s, u"ViewPreExtraction"_s, u"1"_s);
    // The editor is modal and holds up run(), so the edit has to be made from this watcher, set up
    // beforehand.
    const When editorOpens([] { return QApplication::activeModalWidget() != nullptr; },
        [] {
            auto *text = control<QPlainTextEdit>(QApplication::activeModalWidget(), u"txtCapture"_s);
            // find() selects the match, and the insertion replaces the selection: VERSION 2111
            // becomes VERSION 9811. The message about Generic 98 then proves that the edited text
            // was read.
            text->find(u"VERSION 21"_s);
            text->insertPlainText(u"VERSION 98"_s);
            press(text->window(), u"cmdSave"_s);
        });
    user.answers.expect(u"Do you wish to edit Pre-extraction 1 ?"_s, Answer::Yes);
    user.answers.expect(u"Generic = 98"_s);
    user.run(dataExtraction);

    // The blank in the name checks that the path is used whole and not split into a command and an
    // argument.
    const QString editor = files.folder.filePath(u"my editor"_s);
    // A script stands in for an editor of the user's choice. It receives the capture as its
    // argument and changes the file in place, then ends by itself.
    writeWholeFile(editor, "#!/bin/sh\nsed -i 's/IP EXP CAB 2/IP EXP CAB 7/' \"$1\"\n");
    // Without the right to execute it, the script could not be started.
    QFile::setPermissions(editor, QFile::ReadOwner | QFile::ExeOwner);
    Settings(u"Zarvello"_s).setText(u"Environment"_s, u"Editor"_s, editor);
    // This time the first capture is left alone and the second is edited, so the error must come
    // from the cabinet number 7.
    user.answers.expect(u"Do you wish to edit Pre-extraction 1 ?"_s, Answer::No);
    user.answers.expect(u"Do you wish to edit Pre-extraction 2 ?"_s, Answer::Yes);
    user.answers.expect(u"IP cabinet number incorrect"_s);
    user.run(dataExtraction);
    QVERIFY(user.isIdle());
}

void TestExtraction::ld22Extraction()
{
    const Files files;
    {
        Session user({.name = files.changedSwitch(u"small-older"_s, u"RELEASE 25"_s, u"RELEASE 23"_s)}, files.log);
        user.expectCompletion();
        user.run(u"mnuLD22Extract"_s);
        QVERIFY(user.isIdle() && user.program.line.glbLogFileNo.isOpen());
    }
    // This extraction writes no stamps into the log, in contrast to the data extraction.
    QVERIFY(!readWholeFile(files.log).contains("~~~"));

    // Stands in for the windows of a load: it answers the choice of the release with 23.00 and
    // notes the number of packages at the point where the grid would appear.
    struct : WindowlessProgram {
        using WindowlessProgram::WindowlessProgram;
        void chooseRelease() override { program.site.glbRelease = u"23.00"_s; }
        void showPackageGrid() override { packages = program.preFbp.packagesInGrid.size(); }
        qsizetype packages = 0;
    } loader(u"France"_s);
    SessionAnswers answers;
    answers.expect(u"Some software features were not recognized"_s); // the packages are those of release 25
    loader.load(files.log);
    QCOMPARE(answers.failures(), QStringList());
    QVERIFY(loader.packages > 10);
}

/// The release and most lists are those of the last data extraction.
void TestExtraction::testShortcut()
{
    const Files files;
    Session user({.name = u"large-older"_s}, {});
    const QString save = u"Do you want to save data in a file"_s;
    const QString edit = u"Do you wish to edit Pre-extraction 2 ?"_s;
    // Without an earlier data extraction in this session the lists are missing, so the shortcut
    // stops with an error.
    user.answers.expect(save, Answer::No);
    user.answers.expect(edit, Answer::No);
    user.answers.expect(u"Error #250\rCEQU not found"_s);
    user.run(u"mnuLarge"_s);
    QVERIFY(user.isIdle());

    user.answers.expect(save, Answer::No);
    user.expectCompletion();
    // Gives the shortcut the release and lists it needs, and its commands are kept as the standard
    // for the next comparison.
    const QStringList all = user.run(dataExtraction);

    user.answers.expect(save, Answer::Yes);
    user.answers.expect(u"Open Communications Log File"_s, files.log);
    user.answers.expect(edit, Answer::No);
    user.expectCompletion();
    // The shortcut sends the end of the full extraction, from its first LD 97 on, and nothing of
    // what comes before.
    QCOMPARE(user.run(u"mnuLarge"_s), all.mid(all.indexOf(u"LD 97"_s)));
    // The shortcut closes its log by itself and puts the window title back. The log holds the data
    // but no stamps.
    QVERIFY(!user.program.line.glbLogFileNo.isOpen());
    QCOMPARE(user.terminal()->windowTitle(), u"PBX Terminal"_s);
    QVERIFY(readWholeFile(files.log).contains("IDC FIJI") && !readWholeFile(files.log).contains("~~~"));
}

void TestExtraction::cancelledShortcut()
{
    const Files files;
    // No name is given, so the default switch is used, and it stops answering at CFN.
    Session user({.hangAt = u"CFN"_s}, files.log);
    const When hanging(
        [&] { return user.pbx.heard().contains(u"CFN"_s); }, [&] { press(user.terminal(), u"Command1"_s); });
    user.answers.expect(interrupted);
    QCOMPARE(user.run(u"mnuVEL2"_s).last(), u"CFN"_s);
    // The log is closed although the shortcut was cut short. After a cancelled data extraction,
    // cancelled() still has to close it from the menu.
    QVERIFY(user.isIdle() && !user.program.line.glbLogFileNo.isOpen());
}

QTEST_MAIN(TestExtraction)
#include "testextraction.moc"
