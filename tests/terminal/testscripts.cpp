/*
 * Plays script sections against a simulated switch on a simulated clock, and checks what goes out,
 * when, which boxes come up and what reaches the LOG file. A typical test builds an Engine, gives
 * `line.answer` a function that turns each sent text into the reply, queues the expected boxes in
 * `answers`, and only then calls `run`. `run` takes script lines whose fields are parted by '|'; a
 * bare command waits for ">". Afterwards `heard()` gives the sent text, with a comma for each
 * carriage return, so a lone comma is an empty command or a wake-up. Replies may come later
 * through `line.say` and keys of the user through `clock.after`, both counted in milliseconds from
 * the moment of the call.
 */
#include "app/terminal/script/hangwatch.h"
#include "app/terminal/script/runners.h"
#include "app/terminal/script/section.h"
#include "platform/error/error.h"
#include "platform/settings/settings.h"
#include "tests/support/fixturefile.h"
#include "tests/terminal/scriptedswitch.h"

using namespace Qt::StringLiterals;

namespace {

// Box texts part their lines with "\r". The tests expect fragments, so a text here may be shorter
// than the box that it has to match.
const QString hanging = u"System seems to hang for more than 3 minutes.\rDo you wish to cancel the extraction"_s;
const QString completed = u"Extraction completed successfully\rYou must now Logout of the system"_s;

// As the answer function this gives a switch that does not even echo, which leaves the waiting
// times of the program as the only events.
QByteArray silence(const QByteArray &)
{
    return {};
}

// Inside the test class this has to be called as `::setProperty`, because QObject has a member of
// the same name that would hide it.
void setProperty(const QString &key, const QString &value)
{
    Settings(u"Zarvello"_s).setText(u"Properties"_s, key, value);
}

// For the tests that start a runner such as `RunSystemLogin` or `RunDialScript`, which reads its
// section from this file. The others hand their lines to `engine.run`. Fields are parted by tabs
// and lines end with CR.
void installScript(const QByteArray &text)
{
    writeWholeFile(workFile(u"Config/ZV_SCRIPT80.TXT"_s), text);
}

// One row for each kind of line on which a test must hold. The modem is left out, so tests about
// dialling or a lost carrier build their own Engine with `ConnType::Modem`.
void addKinds()
{
    QTest::addColumn<ConnType::Kind>("kind");
    QTest::newRow("serial") << ConnType::Direct;
    QTest::newRow("telnet") << ConnType::Telnet;
    QTest::newRow("ssh") << ConnType::Ssh;
}

/// When each text was sent, in whole seconds.
QList<qint64> secondsOf(const ScriptedLine &line)
{
    // The division cuts off, so 3999 ms counts as second 3. That keeps the short pauses before and
    // behind a command out of the comparison.
    QList<qint64> seconds;
    for (const qint64 time : line.sentAt)
        seconds.append(time / 1000);
    return seconds;
}

// Brings a section into a form that can be compared as text: the four fields joined with '|', one
// string for each script line.
QStringList linesOf(const QString &scriptFile, const QString &section, bool ignoreLineFeed = false)
{
    QStringList lines;
    for (const ScriptLine &line : readSection(scriptFile, section, ignoreLineFeed))
        lines.append(QStringList{line.sCommand, line.sPrompt, line.sCommandEnd, line.sComment}.join(u'|'));
    return lines;
}

/// A switch with two of most things.
void fillLists(ExtractionData &extract)
{
    // Two entries show that a loop goes on behind the first one. With one entry a macro that stops
    // too early would still pass.
    extract.glbXIpeShelves = {u"01"_s, u"03"_s};
    // The second unit is empty on purpose: IDCUNCONFIG must still send "IDC " for it, behind "IDC
    // 7" for the first.
    extract.glbXUnconfiguredUnits = {{u"500"_s, u"7"_s}, {}};
    extract.glbXIpeCabinets = {u"1"_s, u"2"_s, u"3"_s, u"4"_s};
    // Entry 0 is empty, so that cabinet 1 finds its slots at entry 1. Only cabinets 1 and 3 have
    // IPE, hence the "IDC 1,IDC 3," expected of IDCFORIPE, although four cabinets are listed.
    extract.glbXCabinetSlots = {{}, {u"IPE"_s}, {u"FREE"_s}, {u"IPE"_s}, {u"PRI"_s}};
    extract.glbXSuperloopCards = {u"4"_s, u"8"_s};
    extract.glbXMispCards = {u"16"_s, u"18"_s};
    extract.glbXDchNumbers = {u"10"_s, u"11"_s};
    extract.glbXMsdlDevices = {u"018"_s, u"5"_s};
    extract.glbXTmdiDevices = {u"6"_s};
    extract.glbXTnForMg = {u"4 0"_s, u"4 1"_s};
    extract.glbXTnForDect = {u"abord"_s};
    extract.glbXTnForVDect = {u"96 0"_s, u"96 1"_s};
    extract.glbXTnForDspDb = {u"4 0"_s, u"4 0 11"_s};
    // Only the first port is both an SDI and has its flag set. CDRNO may therefore name port 2 and
    // no other.
    extract.glbXSdiPorts = {{u"SDI"_s, 2, true}, {u"SDI"_s, 3, false}, {u"TTY"_s, 4, true}};
    extract.glbXAcdnList = {{0, 6000}, {1, 6100}};
    extract.glbXCntSets = {{0, 0}, {1, 12}};
}

}

// Qt Test runs each private slot as a test, once for each row of the slot of the same name with
// `_data` behind it. A row must stream its values in the order and with the exact types of its
// columns.
class TestScripts : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void sectionsAreRead_data()
    {
        QTest::addColumn<QByteArray>("file");
        QTest::addColumn<bool>("ignoreLineFeed");
        QTest::addColumn<QString>("lines");
        const auto row = [](const char *name, const QByteArray &file, const QString &lines, bool ignore = false) {
            QTest::newRow(name) << file << ignore << lines;
        };
        // The heading "  dialling up" answers to " Dial" in spite of its extra blank, its small
        // letter and the text behind. The first match wins, so the exact heading further down,
        // with command Z, is not reached.
        row("first heading that begins so", "x\r  dialling up\rA\tB\tvbcr\tC\r{end}\r Dial\rZ\t\t\t\r{end}",
            u"A|B|vbcr|C"_s);
        // An apostrophe makes a comment only in the first column: "  'A" is a command. Empty lines
        // and lines of blanks are skipped, but three tabs are a line with four empty fields.
        row("comments and blanks", " Dial\r\n' no\r\n\r\n  \r\n  'A\t\t\t\r\n\t\t\t\r\n{end}\r\n", u"  'A|||;|||"_s);
        // Prompt and command end lose their blanks, the command keeps them. The comment keeps them
        // as the last field, but loses them when a fifth field follows, which is itself dropped.
        row("trimming", " Dial\r A \t B \t vbcr \t C \rA\t\t\t C \tD\r{end}", u" A |B|vbcr| C ;A|||C"_s);
        // In the prompt only a leading "vblf" becomes a line feed. The one at its end stays as
        // letters, as does the one in the command.
        row("line feeds", " Dial\rAvblf\tvblfBvblf\t\t\r{end}", u"Avblf|\nBvblf||"_s);
        // With `ignoreLineFeed` the word disappears from command and prompt alike, at the front
        // and at the end.
        row("line feeds ignored", " Dial\rAvblf\tvblfBvblf\t\t\r{end}", u"A|B||"_s, true);
        // The end mark counts in any field and in capitals. Its line still belongs to the section,
        // but B behind it does not.
        row("end in a comment", " Dial\rA\t\t\t{END}\rB\t\t\t{end}\rC\t\t\t\r{end}", u"A|||{END}"_s);
        // Without an end mark the last line of the file is not returned: B is missing here.
        row("no end", " Dial\rA\t\t\t\rB\t\t\t\r", u"A|||"_s);
    }

    void sectionsAreRead()
    {
        // The temporary FixtureFile lives until the end of the whole statement, and so beyond the
        // reading of its path.
        QFETCH(QByteArray, file);
        QFETCH(bool, ignoreLineFeed);
        QTEST(linesOf(FixtureFile(file).path(), u" Dial"_s, ignoreLineFeed).join(u';'), "lines");
    }

    /// No sample has that release. A print that is missing there would be noticed by nobody.
    void sectionsForRelease30AskForTheSame()
    {
        const QString file = QString::fromUtf8(SCRIPT_FILE);
        for (const QString &section : {u" RunFBPRlsExtractionLarge"_s, u" RunFBPRlsExtractionQNLarge"_s}) {
            QStringList lines = linesOf(file, section);
            // Must come before the comparison, which changes `lines` in place. Without exactly one
            // "LD 42" there would be nothing to replace, and equal sections would pass. It also
            // notices when the "New" section stands first in the file: its heading begins with the
            // shorter name, so it would be found instead.
            QCOMPARE(lines.filter(u"LD 42|"_s).size(), 1);
            QCOMPARE(linesOf(file, section + u"New"_s), lines.replaceInStrings(u"LD 42|"_s, u"LD 37|"_s));
        }
    }

    void damagedScriptFileRunsNothing_data()
    {
        // Each row must be refused before anything is sent. Only the beginning of the message
        // differs: "Error reading commands" for a file that cannot be used, "Error sending
        // commands" for an empty one.
        QTest::addColumn<QByteArray>("file");
        QTest::addColumn<QString>("message");
        const QString reading = u"Error reading commands\r"_s;
        QTest::newRow("missing") << QByteArray() << reading;
        QTest::newRow("empty") << ""_ba << u"Error sending commands"_s;
        QTest::newRow("no such section") << " Dial\rA\t\t\t\r{end}\r"_ba
                                         << reading + u"The script file has no section LD22Extraction"_s;
        QTest::newRow("too few fields") << "' 1\r LD22Extraction\rA\t>\tvbcr\t\rB\t>\r{end}\r"_ba
                                        << reading + u"Section LD22Extraction, line 4 of the script file has fewer"_s;
        QTest::newRow("line feeds only") << "' 1\n LD22Extraction\nA\t>\tvbcr\t\n{end}\n"_ba
                                         << reading + u"The lines of the script file must end with CR LF"_s;
        // One wrong line end among right ones is reported with its line, whereas a file with line
        // feeds alone gets a message about the whole file.
        QTest::newRow("one line feed") << " LD22Extraction\r\nA\t>\tvbcr\t\nB\t>\tvbcr\t\r\n{end}\r\n"_ba
                                       << reading + u"Section LD22Extraction, line 2 of the script file ends with LF"_s;
        // A section that is found but holds no command is an error too, and not a run that has
        // completed.
        QTest::newRow("no line") << " LD22Extraction\r{end}\r\r"_ba << reading;
    }

    void damagedScriptFileRunsNothing()
    {
        QFETCH(QByteArray, file);
        QFETCH(QString, message);
        Engine engine;
        // "missing" has to be told by its tag, for an empty QByteArray would install an empty
        // file, which is the next row. The `_ba` makes this a comparison of text; two plain
        // pointers would compare addresses.
        if (QTest::currentDataTag() != "missing"_ba)
            installScript(file);
        // Switched off beforehand, since only then does the check below prove that a refused run
        // switches the menus on again.
        engine.menusEnabled = false;
        engine.answers.expect(message);
        QVERIFY(!runScriptSection(engine.dialogue, u" LD22Extraction"_s));
        QVERIFY(engine.wasInterrupted() && engine.menusEnabled);
        QCOMPARE(engine.heard(), "");
    }

    void macrosAndLoops_data()
    {
        QTest::addColumn<QByteArray>("script");
        QTest::addColumn<QByteArray>("withLists");
        QTest::addColumn<QByteArray>("withoutLists");
        // The script serves as the name of its row. A row without a third value expects the same
        // text with and without lists.
        const auto row = [](const QByteArray &script, const QByteArray &with, const QByteArray &without = {}) {
            QTest::newRow(script) << script << with << (without.isEmpty() ? with : without);
        };
        // Macro names may be in small letters, but a leading blank makes " DIALPREF" plain text.
        // HANGUPPRE sends "+++" without a carriage return, which is why no comma stands before
        // "ATH".
        row("INITMODEM,dialpref, DIALPREF,HANGUPPRE,HANGUPSUF", "ATZ,ATDT555, DIALPREF,+++ATH,");
        // LOGI gets the user name behind it, and whatever command follows is replaced by the
        // password without its outer blanks. PABXPWD sends the password with its blanks. In both,
        // "CTRL+C" goes out as letters.
        row("logi,anything,PABXUSER,PABXPWD", "logi vendor1,endor CTRL+C,vendor1, endor CTRL+C ,");
        row("SERVERUSER,SERVERPWD", "srv,secret,");
        // A control character is the code of the key less 64, and the case of the key counts: 'C'
        // is 67 and gives 3, '[' is 91 and gives 27, but 'c' is 99 and gives 35, which is '#'.
        row("ctrl+C CTRL+[ CTRL+c,END or,+", "\x03 \x1b #,END or,+,");
        row("idcs,IDCUNCONFIG,IDCLOOPS", "idcs 01,idcs 03,IDC 7,IDC ,IDC 4,IDC 8,", "idcs ,IDC ,IDC ,");
        // IDCFORIPE closes its loop with an empty command, hence the double comma. Without
        // cabinets that empty command is all it sends.
        row("IDCFORIPE,TNFORDSPDB", "IDC 1,IDC 3,,IDC 4 0,IDC 4 0 11,", ",IDC ,");
        row("STATDCHI,MAPDCHI", "STAT DCH 10,STAT DCH 11,MAP DCH 10,MAP DCH 11,", "STAT DCH ,MAP DCH ,");
        row("MSDLCARDS,TMDICARDS", "STAT MSDL 018 FULL,STAT MSDL 5 FULL,STAT TMDI 6 FULL,",
            "STAT MSDL  FULL,STAT TMDI  FULL,");
        // MISPNO repeats the two commands before it for every further card: A, B, 16, then A, B,
        // 18. LD stands three places before and is sent once. With an empty list the lines run
        // once, with an empty value.
        row("LD,A,B,MISPNO,X", "LD,A,B,16,A,B,18,X,", "LD,A,B,,X,");
        row("CDRNO,CUSTOR0", "STAT RX4 2,1,", ",0,");
        // A "****" directly behind TNFORMG belongs to the loop and is sent after each value, while
        // END goes out once behind the last. The second TNFORMG starts again at "4 0", so the
        // first has not used up the list.
        row("A,B,TNFORMG,****,END,C,D,TNFORMG,END", "A,B,4 0,****,A,B,4 1,****,END,C,D,4 0,C,D,4 1,END,",
            "A,B,,****,END,C,D,,END,");
        row("A,B,TNFORDECT,END,C,D,TNFORVDECT,END", "A,B,abord,END,C,D,96 0,C,D,96 1,END,", "A,B,,END,C,D,,END,");
        row("A,B,ACDN_CUST,ACDN_DN,END", "A,B,0,6000,A,B,1,6100,END,", "A,B,0,0,END,");
        row("A,B,CUSTNO,*", "A,B,0,A,B,1,*,", "A,B,0,*,");
    }

    void macrosAndLoops()
    {
        QFETCH(QByteArray, script);
        // Both passes use a new Engine, because the loops keep their place in the lists of the one
        // they ran on.
        for (const bool hasLists : {true, false}) {
            Engine engine(ConnType::Telnet);
            engine.line.answer = [](const QByteArray &) { return ">"_ba; };
            // The blanks around most values must be gone from the sent text, except in the
            // password that PABXPWD sends.
            engine.state.line.glbConnection = {
                u" srv "_s, u" secret "_s, u"vendor1"_s, u" endor CTRL+C "_s, u" 555 "_s};
            engine.state.line.glbModem = {u"ATDT "_s, u";"_s, u"+++"_s, u"ATH"_s, u" ATZ"_s};
            if (hasLists)
                fillLists(engine.state.extract);
            engine.run(script.split(','));
            QTEST(engine.heard(), hasLists ? "withLists" : "withoutLists");
        }
    }

    void onlyEnabledSdiPortsAreAsked()
    {
        Engine engine;
        fillLists(engine.state.extract);
        // The first CDRNO sends port 2. The other two find no port that may be asked and send an
        // empty command, which keeps the number of lines the same.
        engine.run({"CDRNO", "CDRNO", "CDRNO"});
        QCOMPARE(engine.heard(), "STAT RX4 2,,,");
    }

    void macrosFollowTheSystem_data()
    {
        QTest::addColumn<QString>("system"); // release, generic, stream
        QTest::addColumn<QByteArray>("heard");
        // BUSY counts up with each use. Five of them on a system with two cabinets give "LBSY 1",
        // "LBSY 2" and three empty commands; the row with four cabinets leaves one empty command.
        const QByteArray two = "LIDL 1,LDIS 1,LBSY 1,LBSY 2,";
        QTest::newRow("old") << u"18.30 14 11"_s << "LUU,CFN,END," + two + ",,,";
        QTest::newRow("19") << u"19 21 11"_s << "LUVU,CEQU,LST," + two + ",,,";
        QTest::newRow("four cabinets") << u"24 21 11"_s << "LUVU,CEQU,LST," + two + "LBSY 3,LBSY 4,,";
        QTest::newRow("later family") << u"28 41 21"_s << "LUVU,CEQU,END," + two + ",,,";
    }

    void macrosFollowTheSystem()
    {
        QFETCH(QString, system);
        Engine engine(ConnType::Telnet);
        ExtractionData &extract = engine.state.extract;
        extract.mRelease = system.section(u' ', 0, 0);
        extract.mGeneric = system.section(u' ', 1, 1);
        extract.mSoftwareX = system.section(u' ', 2, 2);
        extract.mSetLoopsFound = true;
        engine.run("UNCONFIG,EQUIPMENT,LISTSET,IDLE,DISABLED,BUSY,BUSY,BUSY,BUSY,BUSY"_ba.split(','));
        QTEST(engine.heard(), "heard");
    }

    void largeLaterSystemHasItsOwnLists()
    {
        Engine engine;
        ExtractionData &extract = engine.state.extract;
        fillLists(extract);
        extract.glbXSystemKind = LargeLater;
        // With this kind of system IDCFORIPE takes its values from here. The cabinets from
        // `fillLists` must not show up, nor the empty command that ends the loop over them.
        extract.glbXIdcForIpe = {u"4 0 01"_s, u"4 0 02"_s};
        extract.glbXCntSets = {{0, 0}, {1, 0}};
        engine.run({"IDCFORIPE", "VISITORS", "CUSTOR0"});
        // Turns the blank that VISITORS sent in the first run into "VSIT". CUSTOR0 sends an empty
        // command both times, with no sets at either customer and with sets at both.
        extract.glbXMsmnUnrestricted = true;
        extract.glbXCntSets = {{0, 3}, {1, 4}};
        engine.run({"VISITORS", "CUSTOR0"});
        QCOMPARE(engine.heard(), "IDC 4 0 01,IDC 4 0 02, ,,VSIT,,");
    }

    void noBoxShowsAPassword()
    {
        // Stands for a user who presses OK on every box: it notes how the text was shown and gives
        // it back unchanged. It is declared before the Engine and so is destroyed after it.
        struct Keeping : Dialogs {
            QString input(const Input &box) override
            {
                boxes.append(u"%1 %2"_s.arg(box.masked ? u"masked"_s : u"plain"_s, box.text));
                return box.text;
            }
            QStringList boxes;
        } user;
        Engine engine;
        setDialogs(&user);
        // The two passwords have different sources: this one comes from the settings, the other
        // from the connection.
        Settings(u"Zarvello"_s).setText(u"Keys"_s, u"PdtPassword"_s, u"pdt"_s);
        engine.state.line.glbConnection.sPassword = u"pw"_s;
        // The empty command behind LOGI stands for the password. Its box must be masked, although
        // the script line itself does not name a password; the box for LOGI with the user name
        // stays plain.
        engine.run({"PABX_PASSWORD2", "PABX_PASSWORD2_2NDATTEMPT", "PDT_PASSWORD", "PDT_PASSWORD_2NDATTEMPT",
            "LOGI|>|ToBeConfirmed", "|>|ToBeConfirmed"});
        QCOMPARE(engine.heard(), "pw,pw,pdt,pdt,LOGI ,pw,");
        QCOMPARE(user.boxes.join(u','), u"masked pw,masked pw,masked pdt,masked pdt,plain LOGI ,masked pw"_s);
    }

    void userConfirms()
    {
        Engine engine;
        // The '+' in the comment field becomes a line break in the box. No skips everything up to
        // the end of the confirmation, so A is not sent and X is the first command.
        engine.answers.expect(u"First\rsecond"_s, Answer::No);
        engine.answers.expect(u"Again"_s, Answer::Yes);
        // What the user types replaces B and still passes through the conversion of control keys:
        // CTRL+D goes out as 4. The empty answer in the next box means that D is not sent at all.
        engine.answers.expect(u"Please confirm the command"_s, u"C CTRL+D"_s);
        engine.answers.expect(u"Please confirm the command"_s, QString());
        engine.answers.expect(u"PDT password you entered is not valid"_s);
        // '@' has the code 64 and would give 0. The user is told, the key is left out and the rest
        // goes out as "EF"; the run goes on.
        engine.answers.expect(u"Can not convert CTRL + @"_s);
        engine.run({"RAISECONFIRMATION||First+second", "A", "endconfirmation", "X", "RAISECONFIRMATION||Again",
            "B|>|ToBeConfirmed", "ENDCONFIRMATION", "D||ToBeConfirmed", "ERROR_PDT_PASSWORD", "ECTRL+@F"});
        QCOMPARE(engine.heard(), "X,C \x04,EF,");
        QVERIFY(!engine.wasInterrupted());
    }

    void inventoryDependsOnRelease()
    {
        const QByteArrayList script = {"INV MIDNIGHT STATUS", "INV GENERATE CARDS", "INV PRT CARDS"};
        Engine engine;
        engine.state.extract.mRelease = u"28"_s;
        // Below release 29 each of these commands is skipped, yet the section counts as completed.
        engine.answers.expect(completed);
        engine.run(script, u" LD22Extraction"_s);
        QCOMPARE(engine.heard(), "");

        engine.state.extract.mRelease = u"29"_s;
        // With this set, "INV GENERATE CARDS" is left out even on release 29, while the commands
        // around it are sent.
        engine.state.extract.glbXInventoryNeeded = true;
        engine.run(script);
        QCOMPARE(engine.heard(), "INV MIDNIGHT STATUS,INV PRT CARDS,");
    }

    void malformedSectionIsNeverCompleted_data()
    {
        QTest::addColumn<QByteArrayList>("script");
        QTest::addColumn<QString>("error");
        // The answer No makes the run look for an ENDCONFIRMATION that does not exist. Running off
        // the end of the script must be an error and must not look like the normal end.
        QTest::newRow("confirmation without end") << QByteArrayList{"RAISECONFIRMATION||Go", "A"} << u"9: "_s;
        QTest::newRow("group without end") << QByteArrayList{"A", "or1...|X", "end or2"} << u"9: "_s;
        // The list is empty here. The first STATDCHI still sends one command, and only the second
        // finds the list used up.
        QTest::newRow("list used up") << QByteArrayList{"STATDCHI", "STATDCHI"} << u"9: "_s;
        // The release is empty in a new Engine, and an empty text cannot be compared as a number.
        QTest::newRow("no release") << QByteArrayList{"INV MIDNIGHT STATUS"} << u"13: "_s;
        QTest::newRow("no key") << QByteArrayList{"CTRL+"} << u"5: "_s;
    }

    void malformedSectionIsNeverCompleted()
    {
        QFETCH(QByteArrayList, script);
        QFETCH(QString, error);
        Engine engine;
        engine.menusEnabled = false;
        // This row asks its question before it fails, so its box has to be queued ahead of the
        // error.
        if (script.first().startsWith("RAISE"))
            engine.answers.expect(u"Go"_s, Answer::No);
        engine.answers.expect(u"Error sending commands\r"_s + error);
        engine.run(script, u" LD22Extraction"_s);
        // A failed run must also leave its state as after a normal end: menus on, no script
        // running, progress closed.
        QVERIFY(engine.wasInterrupted() && engine.menusEnabled && !engine.state.extract.bScriptRunning);
        QCOMPARE(engine.progress.last(), u"end"_s);
    }

    void promptsDecideAlsoInPieces_data() { addKinds(); }

    void promptsDecideAlsoInPieces()
    {
        QFETCH(ConnType::Kind, kind);
        Engine engine(kind);
        engine.openLog();
        const QByteArray print(3000, 'x'); // more than is held back
        engine.line.answer = [&](const QByteArray &command) {
            // The prompt "\nREQ" arrives in three pieces: "\r" ends the long print, "\nR" follows
            // at 2 s and the rest at 4 s. After "\nR" it is still open whether "REQ" or "RESET"
            // comes, so nothing may be decided before 4 s.
            engine.line.say(600, command + "\n" + print + "\r");
            engine.line.say(2000, "\nR");
            engine.line.say(4000, command == "LD 1\r" ? "EQ " : "ESET\r\n>");
            return QByteArray();
        };
        engine.answers.expect(completed);
        // Behind a command, "or1..." names another prompt that may come instead, and the lines up
        // to "end or1" are sent only if it does. LD 1 ends with "REQ", so A is sent; LD 2 ends
        // with "RESET" and ">", so B is skipped.
        engine.run({"LD 1|\n>", "or1...|\nREQ", "A|\n>", "end or1", "LD 2|\n>", "or2...|\nREQ", "B", "end or2"},
            u" LD22Extraction"_s);
        QCOMPARE(engine.heard(), "LD 1,A,LD 2,");
        QCOMPARE(secondsOf(engine.line), (QList<qint64>{0, 4, 8}));
        QCOMPARE(engine.display,
            "LD 1\r\n" + print + "\r\nREQ A\r\n" + print + "\r\nRESET\r\n>LD 2\r\n" + print + "\r\nRESET\r\n>");
        // Text that is held back while a prompt may be incomplete must reach the LOG file in full
        // and in order, just as on the screen.
        QCOMPARE(engine.content(), engine.display);
    }

    void promptIsSeenBehindPaddingAndParity_data() { addKinds(); }

    /// Whether its text goes to the LOG file, to a pre-extraction or nowhere.
    void promptIsSeenBehindPaddingAndParity()
    {
        QFETCH(ConnType::Kind, kind);
        Engine engine(kind);
        engine.line.answer = [&](const QByteArray &command) {
            // The zero bytes stand within both prompts. The `_ba` literal keeps them, whereas a
            // plain C string would end at the first one.
            QByteArray print = command.chopped(1) + "\r\n\0RE|Q\r\n\0|\0>"_ba;
            for (char &byte : print)
                if (engine.state.line.glbForce7Bits && byte != '|') // where the answer is parted
                    byte = static_cast<char>(byte | 0x80);
            return print;
        };
        engine.run({"A|\n>"});
        // Stays set from here on, so B, C and D all arrive with the top bit. A and B come before
        // `openLog`, which is why the LOG file holds C alone.
        engine.state.line.glbForce7Bits = true;
        engine.run({"B|\n>"});
        engine.openLog();
        engine.run({"C|\n>"});
        QCOMPARE(engine.content(), "C\r\nREQ\r\n>");

        QFile &file = engine.state.line.glbTempFileNo;
        file.setFileName(engine.path("PE1.tmp"));
        QVERIFY(file.open(QIODevice::WriteOnly));
        // While this is set, the text goes to the temporary file and no longer to the LOG file.
        engine.state.extract.bPreExtractCapture = true;
        engine.run({"D|\n>"});
        QCOMPARE(engine.content("PE1.tmp"), "D\r\nREQ\r\n>");
        // Had a prompt been overlooked, the program would have waited, and the clock would be far
        // beyond 10 s.
        QVERIFY(!engine.wasInterrupted() && engine.clock.now() < 10'000);
    }

    void onlySshIgnoresLetterCase_data() { addKinds(); }

    void onlySshIgnoresLetterCase()
    {
        QFETCH(ConnType::Kind, kind);
        Engine engine(kind);
        engine.line.answer = [](const QByteArray &) { return "REQ"_ba; };
        // On the other lines "REQ" is not the prompt "req", so the run waits until the user
        // cancels it.
        if (kind != ConnType::Ssh)
            engine.answers.expect(hanging, Answer::Yes);
        engine.run({"A|req"});
        QCOMPARE(engine.wasInterrupted(), kind != ConnType::Ssh);
    }

    void serialPromptInTheEchoDoesNotCount()
    {
        Engine engine;
        engine.line.answer = [&](const QByteArray &command) {
            // The echo "REQ 1" holds the prompt itself. B may go out only at second 3, when the
            // real one has come; second 0 would mean that the echo was taken for the answer.
            engine.line.say(3000, "\r\nREQ");
            return command;
        };
        engine.run({"REQ 1|REQ", "B|REQ"});
        QCOMPARE(secondsOf(engine.line), (QList<qint64>{0, 3}));
    }

    void promptBeforeTheEchoIsOfAnEarlierCommand_data() { addKinds(); }

    /// A carriage return too many has brought it. The switch is slow to take the next command.
    void promptBeforeTheEchoIsOfAnEarlierCommand()
    {
        QFETCH(ConnType::Kind, kind);
        Engine engine(kind);
        engine.line.answer = [&](const QByteArray &command) {
            if (command != "LD 96\r")
                return command + (command == "STATDCHI\r" ? "\n." : "\n>");
            // The ">" returned at once belongs to the command before; the echo of LD 96 and its
            // "." follow 4 s later. If the early ">" counted, the group "or1..." would be skipped
            // and STAT would be missing.
            engine.line.say(4000, "LD 96\r\n.");
            return "\r\n>"_ba;
        };
        engine.answers.expect(completed);
        engine.run({"****|\n>", "LD 96|\n>", "or1...|\n.", "STAT|\n>", "end or1", "LD 42|\n>"}, u" LD22Extraction"_s);
        QCOMPARE(engine.heard(), "****,LD 96,STAT,LD 42,");
    }

    void echoMayBeInCapitals_data() { addKinds(); }

    void echoMayBeInCapitals()
    {
        QFETCH(ConnType::Kind, kind);
        Engine engine(kind);
        // An echo that differs only in its letter case must still be known as the echo, or the
        // prompt behind it would seem to come before it and be dropped.
        engine.line.answer = [](const QByteArray &command) { return command.toUpper() + "\n>"; };
        engine.answers.expect(completed);
        engine.run({"LD 22", "prt"}, u" LD22Extraction"_s);
        QCOMPARE(engine.heard(), "LD 22,prt,");
    }

    void disturbedOverlayIsAskedAgain_data()
    {
        QTest::addColumn<QByteArray>("command");
        QTest::addColumn<QByteArray>("typed"); // while its answer comes
        QTest::addColumn<QByteArray>("rest"); // of the answer, behind the echo
        QTest::addColumn<QByteArray>("heard");
        QTest::addColumn<int>("times");
        const auto row = [](const char *name, const QByteArray &command, const QByteArray &typed,
                             const QByteArray &rest, const QByteArray &heard,
                             int times = 1) { QTest::newRow(name) << command << typed << rest << heard << times; };
        const QByteArray print = "\r\nRELEASE 25\r\nREQ";
        // The whole overlay once more: left with "****", then loaded and asked from its first
        // command, for a switch that has lost its place would take the next commands as answers to
        // the wrong questions.
        const QByteArray again = "****,LD 22,ISS,PRT,PKG,";
        // The lone comma is the carriage return that wakes the switch. Here the program sends it;
        // in the rows with "\r" the user does, and the outcome must be the same.
        row("rest lost", "ISS", "", "", "LD 22,ISS,," + again);
        row("rest lost behind a line", "ISS", "", "\r\nRELEASE 25\r", "LD 22,ISS,," + again);
        row("rest lost, and the user wakes the switch", "ISS", "\r", "", "LD 22,ISS,," + again);
        row("end lost behind an Enter", "ISS", "\r", "\r\nRELEASE 25\r\nISSUE 40\r\nPATCH", "LD 22,ISS,," + again);
        // The print is complete in spite of the key, so the script simply goes on. At a question
        // the same key is an answer, and the overlay has to be repeated.
        row("Enter", "ISS", "\r", print, "LD 22,ISS,,PRT,PKG,");
        row("Enter at a question", "PRT", "\r", "\r\nTYPE", "LD 22,ISS,PRT,," + again);
        row("Enter at a question, also the second time", "PRT", "\r", "\r\nTYPE",
            "LD 22,ISS,PRT,,****,LD 22,ISS,PRT,," + again, 2);
        row("question lost", "PRT", "", "", "LD 22,ISS,PRT,," + again);
        row("question lost, and the user wakes the switch", "PRT", "\r", "", "LD 22,ISS,PRT,," + again);
        // The letter is still in the input line of the switch, so ")" goes out in front of the
        // "****".
        row("letter", "ISS", "x", print, "LD 22,ISS,x)****," + again);
        // Two characters and two erasing keys cancel out, so no ")" is needed. In the next row one
        // erasing key does not take back a Tab.
        row("letters, and erased", "ISS", "x\xE9\x7f\b", print, "LD 22,ISS,x\xE9\x7f\b," + again);
        row("Tab, and one letter erased", "ISS", "\t\x7f", print, "LD 22,ISS,\t\x7f)****," + again);
        row("letter at a question", "PRT", "x", "\r\nTYPE", "LD 22,ISS,PRT,x)****," + again);
    }

    /// And the LOG file has its prints once.
    void disturbedOverlayIsAskedAgain()
    {
        QFETCH(QByteArray, command);
        QFETCH(QByteArray, typed);
        QFETCH(QByteArray, rest);
        QFETCH(int, times);
        for (const ConnType::Kind kind : {ConnType::Direct, ConnType::Telnet, ConnType::Ssh}) {
            if (kind == ConnType::Ssh && typed.isEmpty())
                continue; // there the program wakes no switch
            Engine engine(kind);
            engine.openLog();
            // The counter lives in the lambda, which is why it is mutable. After `times` disturbed
            // answers the same command is answered in full.
            engine.line.answer = [&, timesLeft = times](const QByteArray &sent) mutable {
                if (sent == command + '\r' && timesLeft-- > 0) {
                    // At 700 ms the key falls between the echo at 600 and the rest of the answer
                    // at 800.
                    if (!typed.isEmpty())
                        engine.clock.after(700, [&] { engine.sender.sendKeys(typed); });
                    engine.line.say(600, command);
                    engine.line.say(800, rest);
                } else {
                    const QByteArray answer = sent == "****\r" ? "\r\n>"
                        : sent == "PRT\r"                      ? "\r\nTYPE"
                        : sent == "\r"                         ? "\r\nTIM120 10 45 15/3/2004\r\nREQ" // with a message
                        : sent == "ISS\r"                      ? "\r\nRELEASE 25\r\nREQ"
                                                               : "\r\nREQ";
                    engine.line.say(600, QByteArray(sent).replace('\r', answer));
                }
                return QByteArray();
            };
            engine.answers.expect(completed);
            engine.run({"LD 22|\nREQ", "ISS|\nREQ", "PRT|\nTYPE", "PKG|\nREQ"}, u" LD22Extraction"_s);
            QTEST(engine.heard(), "heard");
            // The part that came before the disturbance must be taken out of the LOG file again,
            // or the repeated overlay would leave "RELEASE 25" in it twice.
            QCOMPARE(engine.content().count("RELEASE 25"), 1);
            QCOMPARE(engine.content().count("PKG"), 1);
        }
    }

    /// The user presses Enter in the pause that belongs to the command, and the end of its print is lost.
    void enterBeforeTheWaitCounts()
    {
        Engine engine;
        engine.line.answer = [&, isLost = true](const QByteArray &sent) mutable {
            // Only the first LD 39 loses its end. `std::exchange` reads the flag and clears it in
            // one step, so the repeated command gets its prompt.
            if (sent != "LD 39\r" || !std::exchange(isLost, false))
                return QByteArray(sent).replace('\r', sent == "****\r" ? "\r\n>" : "\r\nREQ");
            engine.clock.after(1000, [&] { engine.sender.sendKeys("\r"); });
            return "LD 39\r\nhalf"_ba;
        };
        engine.answers.expect(completed);
        engine.run({"LD 39|\nREQ", "PRT|\nREQ"}, u" LD22Extraction"_s);
        // The "REQ" that answers the Enter must not pass for the end of the print that broke off
        // at "half". The overlay is therefore asked again.
        QCOMPARE(engine.heard(), "LD 39,,****,LD 39,PRT,");
    }

    /// It has stopped within a print, and the return that wakes it brings no prompt of its own.
    void wokenSwitchGoesOnWithItsPrint()
    {
        Engine engine;
        engine.line.answer = [](const QByteArray &sent) {
            // The return brings another line of the same print and then its prompt. The print is
            // complete, so nothing is repeated, unlike after the message in
            // `disturbedOverlayIsAskedAgain`.
            if (sent == "\r")
                return "\r\nMSDL 03: ENBL\r\nREQ"_ba;
            return sent == "STAT\r" ? "STAT\r\nMSDL 02: ENBL"_ba : QByteArray(sent).replace('\r', "\r\nREQ");
        };
        engine.answers.expect(completed);
        engine.run({"LD 48|\nREQ", "STAT|\nREQ", "****|\nREQ"}, u" LD22Extraction"_s);
        QCOMPARE(engine.heard(), "LD 48,STAT,,****,");
    }

    /// The overlay is left behind a command that the switch has yet to answer.
    void lateAnswersOfDisturbedOverlayAreDropped()
    {
        Engine engine(ConnType::Telnet);
        engine.openLog();
        engine.line.answer = [&, answered = qint64{0}](const QByteArray &sent) mutable {
            // Keeps the time at which the last answer is due. A command sent at 650 ms while an
            // answer is due at 800 gets its own at 1000, so answers can still arrive after the
            // overlay was left.
            answered = qMax(answered, engine.clock.now()) + 200; // one command after the other
            engine.line.say(answered - engine.clock.now(), QByteArray(sent).replace('\r', "\r\n>"));
            return QByteArray();
        };
        engine.clock.after(650, [&] { engine.sender.sendKeys("x"); }); // just before "****" goes out
        engine.answers.expect(completed);
        engine.run({"LD 22|\n>", "ISS|\n>", "****|\n>", "LD 42|\n>"}, u" LD22Extraction"_s);
        QCOMPARE(engine.heard(), "LD 22,ISS,x)****,****,****,LD 22,ISS,****,LD 42,");
        // Answers to the abandoned commands arrive during the second attempt. The LOG file must
        // show one undisturbed pass, as if the key had not been pressed.
        QCOMPARE(engine.content(), "LD 22\r\n>ISS\r\n>****\r\n>LD 42\r\n>");
    }

    void questionsAreLost_data()
    {
        QTest::addColumn<QByteArrayList>("lost"); // commands whose question does not come
        QTest::addColumn<QByteArray>("heard");
        QTest::newRow("one after the other")
            << QByteArrayList{"PRT", "TID"} << "LD 22,PRT,,****,LD 22,PRT,TID,,****,LD 22,PRT,TID,"_ba;
        // An overlay is repeated once for the same lost question. The second loss leads to the
        // box, while in the row above PRT and then TID each get their own repetition.
        QTest::newRow("always the same") << QByteArrayList{"PRT", "PRT"} << "LD 22,PRT,,****,LD 22,PRT,,"_ba;
    }

    /// The return that wakes the switch answers them. One that never comes is left to the user.
    void questionsAreLost()
    {
        QFETCH(QByteArrayList, lost);
        Engine engine(ConnType::Telnet);
        engine.line.answer = [&](const QByteArray &sent) {
            // Takes one entry from the list, so a command that is listed twice loses its question
            // twice. The answer is then the bare echo without its carriage return.
            if (lost.removeOne(sent.chopped(1)))
                return sent.chopped(1);
            return sent + (sent == "****\r" ? "\n>" : sent == "PRT\r" || sent == "TID\r" ? "\nTYPE" : "\nREQ");
        };
        // Has to be decided before the run, because the answer function removes entries from
        // `lost`.
        if (lost[0] == lost[1])
            engine.answers.expect(hanging, Answer::Yes);
        else
            engine.answers.expect(completed);
        engine.run({"LD 22|\nREQ", "PRT|\nTYPE", "TID|\nTYPE"}, u" LD22Extraction"_s);
        QTEST(engine.heard(), "heard");
    }

    /// It may load the second time, and is no longer one that the user goes on without.
    void refusedOverlayIsAskedAgain()
    {
        Engine engine;
        engine.state.extract.bPreExtractCapture = true;
        engine.state.line.glbTempFileNo.setFileName(engine.path("PE1.tmp"));
        QVERIFY(engine.state.line.glbTempFileNo.open(QIODevice::WriteOnly));
        engine.line.answer = [&, isInUse = true](const QByteArray &sent) mutable {
            if (sent == "LD 22\r" && std::exchange(isInUse, false)) {
                // The refusal comes at once and "****" follows it, but its answer takes 1000 ms.
                // The key at 700 ms thus disturbs an overlay that the user has already chosen to
                // go on without.
                engine.clock.after(700, [&] { engine.sender.sendKeys("x"); });
                return "LD 22\r\nOVERLAY CONFLICT\r\n>"_ba;
            }
            engine.line.say(1000, sent + (sent == "LD 22\r" ? "\nREQ" : "\n>"));
            return QByteArray();
        };
        engine.answers.expect(u"conflict while accessing this overlay"_s, Answer::Ignore);
        engine.answers.expect(completed);
        engine.run({"LD 22|\nREQ", "****|\n>"}, u" LD22Extraction"_s);
        QCOMPARE(engine.heard(), "LD 22,****,x)****,****,LD 22,****,");
        // The second LD 22 is accepted, so the refusal noted before must be taken back. Otherwise
        // the overlay would count as missing although its prints are there.
        QCOMPARE(engine.state.extract.refusedOverlays, QStringList());
    }

    /// The box at the end names the reasons.
    void doubtfulExtractionIsToldSo()
    {
        Engine engine;
        engine.line.answer = [](const QByteArray &sent) {
            // The echo of ISS arrives as a single "I", both times. The overlay is repeated once;
            // after that the run goes on to TID, and the box at the end names LD 22.
            return sent == "ISS\r" ? "I\r\nSCH0600\r\nREQ"_ba : sent + (sent == "****\r" ? "\n>" : "\nREQ");
        };
        engine.errors = {u"Receive Parity error: 3"_s};
        engine.answers.expect(u"\rReceive Parity error: 3\rLD 22: "_s);
        engine.run({"LD 22|\nREQ", "ISS|\nREQ", "TID|\nREQ"}, u" LD22Extraction"_s);
        QCOMPARE(engine.heard(), "LD 22,ISS,****,LD 22,ISS,TID,");
        // Each ISS costs 5 s of waiting for the rest of the echo before the program acts.
        QCOMPARE(secondsOf(engine.line), (QList<qint64>{0, 0, 5, 5, 5, 10}));
    }

    void silentSwitchIsNudgedThenReported_data()
    {
        QTest::addColumn<ConnType::Kind>("kind");
        QTest::addColumn<QByteArrayList>("script");
        QTest::addColumn<QList<qint64>>("sentAt");
        QTest::addColumn<qint64>("endsAt");
        using Seconds = QList<qint64>;
        // A at 0 s is followed by carriage returns at 90 and 210 s; B is not sent. The LL is
        // needed because the column is a qint64 and Qt Test insists on the exact type.
        QTest::newRow("serial") << ConnType::Direct << QByteArrayList{"A", "B"} << Seconds{0, 90, 210} << 240LL;
        QTest::newRow("telnet") << ConnType::Telnet << QByteArrayList{"A", "B"} << Seconds{0, 90, 210} << 240LL;
        QTest::newRow("quick command") << ConnType::Telnet << QByteArrayList{"exit"} << Seconds{0, 10, 50} << 80LL;
        // A star that is not answered gets an additional return after 5 s, but not when another
        // star follows it.
        QTest::newRow("star") << ConnType::Direct << QByteArrayList{"*"} << Seconds{0, 5, 90, 210} << 240LL;
        QTest::newRow("two stars") << ConnType::Direct << QByteArrayList{"*", "*"} << Seconds{0, 90, 210} << 240LL;
        // SSH gets no wake-up at all, only the boxes. Behind a star the next command goes out
        // without waiting, and an inventory command may take four times as long: 1440 s in place
        // of 360.
        QTest::newRow("ssh") << ConnType::Ssh << QByteArrayList{"A", "B"} << Seconds{0} << 361LL;
        QTest::newRow("ssh star") << ConnType::Ssh << QByteArrayList{"*", "B"} << Seconds{0, 0} << 361LL;
        QTest::newRow("ssh inventory") << ConnType::Ssh << QByteArrayList{"INV GENERATE CARDS", "A"} << Seconds{0}
                                       << 1441LL;
    }

    void silentSwitchIsNudgedThenReported()
    {
        QFETCH(ConnType::Kind, kind);
        QFETCH(QByteArrayList, script);
        Engine engine(kind);
        engine.line.answer = silence;
        // No lets the wait go on, and the question comes back. Yes ends the run.
        engine.answers.expect(hanging, Answer::No);
        engine.answers.expect(hanging, Answer::Yes);
        engine.run(script, u" LD22Extraction"_s);
        QTEST(secondsOf(engine.line), "sentAt");
        QTEST(engine.clock.now() / 1000, "endsAt");
        QVERIFY(engine.wasInterrupted());
        QCOMPARE(engine.panelTexts.contains(u"Attempt to unlock extraction"_s), kind != ConnType::Ssh);
    }

    void slowPrintIsNoHang_data() { addKinds(); }

    void slowPrintIsNoHang()
    {
        QFETCH(ConnType::Kind, kind);
        Engine engine(kind);
        engine.line.answer = silence;
        // One line every 5 s up to second 996, and the prompt at 1000. The whole takes far longer
        // than any limit for a hang, but the silence in between does not, so no return may be
        // sent.
        for (int second = 1; second < 1000; second += 5)
            engine.line.say(second * 1000, "12345678\r\n");
        engine.line.say(1000'000, ">");
        engine.run({"A"});
        QCOMPARE(engine.heard(), "A,");
        QVERIFY(!engine.wasInterrupted());
    }

    void cancelKeepsWhatHasCome_data() { addKinds(); }

    void cancelKeepsWhatHasCome()
    {
        QFETCH(ConnType::Kind, kind);
        Engine engine(kind);
        engine.openLog();
        engine.line.answer = [&](const QByteArray &command) {
            if (command == "A\r")
                return "A>"_ba;
            // The cancel arrives 2 ms behind the start of the print. "half" has come by then and
            // must be in the LOG file, although its prompt is missing.
            engine.clock.after(2, [&] { engine.state.line.glbCancelSend = true; });
            return "half"_ba;
        };
        engine.run({"A", "B", "C"}, u" LD22Extraction"_s);
        QCOMPARE(engine.heard(), "A,B,");
        QCOMPARE(engine.content(), "A>half");
        QCOMPARE(engine.progress.join(u'|'), u"Waiting for Extraction completed ...|2|3|end"_s);
        QVERIFY(engine.wasInterrupted() && engine.clock.now() < 1000);

        engine.run({"A"});
        // `glbCancelSend` is set after a run that went well too. Whether a run was cancelled is
        // told by `wasInterrupted` alone.
        QVERIFY(!engine.wasInterrupted() && engine.state.line.glbCancelSend);
    }

    void britishSiteMayCloseTheLog()
    {
        Engine engine;
        engine.state.load.glbLoadRegion = u"U.K. - JW"_s;
        engine.run({"A"}, u" RunSysExtractLarge"_s);
        // The question is added to the final box only for this section. The run of "
        // RunSysExtractLarge" before it ends without a box, though the region is the same.
        engine.answers.expect(completed + u"\r\rDo you want to close the LOG file first"_s, Answer::Yes);
        engine.run({"A"}, u" RunFBPRlsExtractionLarge"_s);
        QVERIFY(engine.state.extract.bCloseLogRequested);
        QCOMPARE(engine.panelTexts.last(), u"Status: Extraction Completed"_s);
    }

    void failedCallEndsTheRun()
    {
        Engine engine(ConnType::Modem);
        // The message arrives in two pieces and must still be known. The call has failed, so A is
        // not sent, but that is no interruption by the user.
        engine.line.answer = [](const QByteArray &) { return "\r\nNO CAR|RIER\r\n"_ba; };
        engine.run({"DIALPREF|CONNECT", "A"});
        QCOMPARE(engine.heard(), ",");
        QVERIFY(!engine.wasInterrupted() && !engine.state.line.glbSerialWaitBroken);

        // Seven times "RING BACK" still lets the call succeed, the eighth gives it up, even though
        // "CONNECT" follows in the same answer.
        for (const int rings : {7, 8}) {
            engine.line.sent.clear();
            engine.line.answer = [&](const QByteArray &) { return "RING |BACK\r\n|"_ba.repeated(rings) + "CONNECT"; };
            engine.run({"DIALPREF|CONNECT", "A|"});
            QCOMPARE(engine.heard(), rings == 7 ? ",A," : ",");
            // Lets the rest of the answer arrive and takes it from the line, so that it does not
            // reach the next round of the loop.
            engine.clock.wait(1000, [] { return false; });
            engine.line.receive();
        }
    }

    void printIsNoDialTone()
    {
        Engine engine;
        // The same words, eight times, would end a call in `failedCallEndsTheRun`. In the print of
        // an extraction they are data, and B must follow.
        engine.line.answer = [](const QByteArray &) { return "DES RING BACK\r\n"_ba.repeated(8) + ">"; };
        engine.answers.expect(completed);
        engine.run({"A", "B"}, u" RunFBPRlsExtractionVEL2"_s);
        QCOMPARE(engine.heard(), "A,B,");
    }

    void lostCarrierEndsOnlyAnExtraction()
    {
        Engine engine(ConnType::Modem);
        engine.line.answer = [&](const QByteArray &) {
            // Outside an extraction the run waits on for this ">" and ends normally. In "
            // RunPreSysExtract" the same answer ends the run before C.
            engine.line.say(30'000, "RING>");
            return "\r\nNO CAR|RIER\r\n"_ba;
        };
        engine.run({"A"}, u"Call me back"_s);
        QVERIFY(!engine.wasInterrupted());
        engine.answers.expect(u"Connection has dropped"_s);
        engine.run({"B", "C"}, u" RunPreSysExtract"_s);
        QVERIFY(engine.wasInterrupted());
        QCOMPARE(engine.heard(), "A,B,");
    }

    void lostCarrierIsSeenAtOnce_data()
    {
        QTest::addColumn<QByteArray>("answer");
        QTest::addColumn<bool>("isLost");
        // The message may cut the echo in two: "ID" stands before it and "C 4" behind. It must be
        // known there, before the echo is complete.
        QTest::newRow("rest of the command is echoed") << "ID\r\nNO CARRIER\r\nC 4\r"_ba << true;
        QTest::newRow("all of the command is echoed") << "\r\nNO CARRIER\r\nIDC 4\r"_ba << true;
        QTest::newRow("behind the prompt") << "IDC 4\r\n>\r\nNO CARRIER\r\n"_ba << true;
        // Here more print follows directly behind the words, so they are part of the print and the
        // connection is still there.
        QTest::newRow("words of a print") << "IDC 4\r\nNO CARRIER\r\nDCH 4"_ba << false;
    }

    void lostCarrierIsSeenAtOnce()
    {
        QFETCH(QByteArray, answer);
        QFETCH(bool, isLost);
        Engine engine(ConnType::Modem);
        engine.openLog(); // where each carriage return gets a line feed
        fillLists(engine.state.extract);
        engine.line.answer = [&](const QByteArray &) {
            // The late prompt keeps a run that has not lost its carrier waiting for 30 s. The
            // limit of 5 s on the clock at the end can thus tell the two outcomes apart.
            if (!isLost)
                engine.line.say(30'000, "\r\n>");
            return std::exchange(answer, "\r\n>");
        };
        if (isLost)
            engine.answers.expect(u"Connection has dropped"_s);
        engine.run({"IDCLOOPS"}, u" RunPreSysExtract"_s);
        QCOMPARE(engine.wasInterrupted(), isLost);
        QCOMPARE(engine.clock.now() < 5'000, isLost);
    }

    void overlayTroubleIsReported_data() { addKinds(); }

    void overlayTroubleIsReported()
    {
        QFETCH(ConnType::Kind, kind);
        Engine engine(kind);
        fillLists(engine.state.extract);
        // One entry for each command in the order of sending, repetitions included, since
        // `takeFirst` needs an entry for every one. "OVL309" behind AHST and B brings up no box,
        // so three boxes are expected for five troubled answers.
        QByteArrayList prints = {"OVL309", "", "OVL309", "", "OVERLAY CONFLICT", "OVL309", "OVERLAY CONFLICT"};
        engine.line.answer = [&](const QByteArray &command) { return command + prints.takeFirst() + ">"; };
        // Retry sends "IDC 4" a second time, Ignore goes on behind "IDC 8", and Abort after "LD 1"
        // ends the run, so C is missing.
        engine.answers.expect(u"you do not have access to this overlay"_s, Answer::Retry);
        engine.answers.expect(u"a conflict while accessing this overlay"_s, Answer::Ignore);
        engine.answers.expect(u"a conflict while accessing this overlay"_s, Answer::Abort);
        engine.run({"AHST", "A", "IDCLOOPS", "B", "LD 1", "C"});
        QCOMPARE(engine.heard(), "AHST,A,IDC 4,IDC 4,IDC 8,B,LD 1,");
        QCOMPARE(engine.answers.shown.first().title, u"Insufficient Overlay Access Privileges"_s);
        QVERIFY(engine.wasInterrupted());
    }

    void refusedOverlayLeadsBackToThePrompt_data() { addKinds(); }

    /// The prompts of the overlay never come. A part of the refusal may look like one.
    void refusedOverlayLeadsBackToThePrompt()
    {
        QFETCH(ConnType::Kind, kind);
        Engine engine(kind);
        // "\r\nREQ " at the end of a piece looks just like the prompt of LD 20. Only "DENIED" in
        // the next piece shows that it belongs to the refusal, and the real end is the ">".
        const QByteArray refusal = "\r\nOVERLAY CON|FLICT\r\nREQ |DENIED\r\n|>";
        const QByteArray unknown = "\r\nOVL014\r\n>";
        QByteArrayList prints = {
            refusal, refusal, unknown, unknown, unknown, refusal, unknown, "\r\nOVL309\r\n>", "\r\nREQ ", "\r\nREQ "};
        engine.line.answer = [&](const QByteArray &command) { return command.chopped(1) + prints.takeFirst(); };
        engine.answers.expect(u"a conflict while accessing this overlay"_s, Answer::Retry);
        // After Ignore the commands of the overlay are still sent, and each must accept ">" in
        // place of its own prompt. LD 22 is a new overlay, and from there "REQ" counts again.
        engine.answers.expect(u"a conflict while accessing this overlay"_s, Answer::Ignore);
        engine.answers.expect(u"a conflict while accessing this overlay"_s, Answer::Ignore);
        engine.answers.expect(u"you do not have access to this overlay"_s, Answer::Ignore);
        engine.run({"LD 20|\nREQ", "LUC|\nREQ", "PRT|\nTYPE", "****|\n>", "LD 48|\n>", "or1...|\n.", "STAT|\n.",
            "end or1", "LD 97|\n>", "or1...|\nREQ", "A", "end or1", "LD 22|\nREQ", "ISS|\nREQ"});
        QCOMPARE(engine.heard(), "LD 20,LD 20,LUC,PRT,****,LD 48,STAT,LD 97,LD 22,ISS,");
        QVERIFY(!engine.wasInterrupted() && engine.clock.now() < 10'000);
    }

    void pausesAreKept_data()
    {
        QTest::addColumn<ConnType::Kind>("kind");
        QTest::addColumn<QByteArrayList>("script");
        QTest::addColumn<QString>("asciiDelay");
        QTest::addColumn<QList<qint64>>("sentAt");
        const auto row = [](const char *name, ConnType::Kind kind, const QByteArrayList &script,
                             const QList<qint64> &sentAt,
                             const QString &delay = {}) { QTest::newRow(name) << kind << script << delay << sentAt; };
        row("serial: none", ConnType::Direct, {"A", "ld 39", "C"}, {0, 1, 2});
        row("telnet: before", ConnType::Telnet, {"A", "B"}, {100, 201});
        // Times are in milliseconds. Telnet waits 100 before each command, SSH 500 behind it, and
        // serial not at all; the odd 1 is the time until the answer is there.
        row("ssh: behind", ConnType::Ssh, {"A", "B"}, {0, 500});
        // The "+" behind LD 39 goes out after 3000 ms. In the first row "ld 39" in small letters
        // brings no such pause.
        row("fibre ring", ConnType::Direct, {"LD 39", "+", "B"}, {0, 3000, 3101});
        row("guard time", ConnType::Modem, {"HANGUPPRE", "B"}, {700, 1400});
        // Sent one character at a time: eight characters and the carriage return make nine
        // entries, 100 ms apart.
        row("slow overlay", ConnType::Direct, {"STAT PER"}, {0, 100, 200, 300, 400, 500, 600, 700, 800});
        // The setting is divided by 10 and a half is rounded to the even number: 25 gives 2.5 and
        // so 2 ms. In the next row 4 gives 0.4, rounded to 0, which stands for 100 ms.
        row("half to even", ConnType::Telnet, {"AB"}, {0, 2, 4}, u"25"_s);
        row("zero is 100", ConnType::Ssh, {"AB"}, {0, 100, 200}, u"4"_s);
        // A delay that is not a number sends nothing at all.
        row("no number", ConnType::Direct, {"AB|"}, {}, u"slow"_s);
    }

    void pausesAreKept()
    {
        QFETCH(ConnType::Kind, kind);
        QFETCH(QByteArrayList, script);
        QFETCH(QString, asciiDelay);
        Engine engine(kind);
        engine.state.line.glbModem.lgGuardTime = 700;
        // The setting is written for every row, also when it is empty, so that no row works with
        // the delay of the one before.
        engine.asciiDelay = !asciiDelay.isEmpty();
        ::setProperty(u"AsciiDelay"_s, asciiDelay);
        engine.run(script);
        QTEST(engine.line.sentAt, "sentAt");
    }

    void pausesEndEarly()
    {
        Engine engine(ConnType::Telnet);
        engine.state.line.glbCancelSend = true; // as after every run
        // Runs its full 250 ms, because a cancel counts only while a script is running. Incoming
        // text ends the Telnet pause after another 50 ms, and the SSH pause does nothing on this
        // line: 300 in all.
        engine.sender.Pause(250);
        engine.line.say(50, "x");
        engine.sender.PauseTelnet(5000);
        engine.sender.PauseSSH(100);
        QCOMPARE(engine.clock.now(), 300);
        engine.state.extract.bScriptRunning = true;
        engine.sender.Pause(250);
        QCOMPARE(engine.clock.now(), 300);
    }

    void stackGivesTheNewestFirst()
    {
        clsStackFiFo stack;
        stack.Push(5);
        stack.Push(7);
        // The second place from the top is 5. Place 0 gives -1, while a place beyond the stack is
        // an error.
        QCOMPARE((QList{stack.Peek(), stack.SeekAt(2), stack.SeekAt(0)}), (QList<qint64>{7, 5, -1}));
        QVERIFY_THROWS_EXCEPTION(Error, stack.SeekAt(3));
        // The third Pop meets an empty stack and gives -1, but Peek on an empty stack gives 0.
        QCOMPARE((QList{stack.Pop(), stack.Pop(), stack.Pop(), stack.Peek()}), (QList<qint64>{7, 5, -1, 0}));
    }

    void loginAsksForWhatIsMissing()
    {
        Engine engine;
        installScript(" LogonPWD\rLOGI\t>\tvbcr\t\r\t>\tvbcr\t\r{end}\r");
        engine.line.close();
        // The hint left in the box counts as no name at all. With the password empty too, nothing
        // may be sent and no timing may start.
        engine.answers.expect(u"Enter Username:"_s, u"Please, Enter a User here (blank if none)"_s);
        engine.answers.expect(u"Enter Password:"_s, QString());
        RunSystemLogin(engine.dialogue);
        QVERIFY(engine.line.sent.isEmpty() && !engine.isTiming);

        engine.answers.expect(u"Enter Username:"_s, u" admin "_s);
        engine.answers.expect(u"Enter Password:"_s, u" pw "_s);
        RunSystemLogin(engine.dialogue);
        // Queues no box of its own: the name and password given for the login before are kept,
        // without their blanks.
        RunSystemLogin(engine.dialogue);
        QCOMPARE(engine.heard(), "LOGI admin,pw,LOGI admin,pw,");
        QCOMPARE(engine.line.sentAt.first(), 2000);
        QCOMPARE(engine.progress.first(), u"Waiting for system log in to complete ..."_s);
        QVERIFY(engine.isTiming);
    }

    void hintIsNotDialled()
    {
        Engine engine(ConnType::Modem);
        installScript(" Dial\rDIALPREF\t>\tvbcr\t\r{end}\r");
        // The hint comes back as the answer when the user changes nothing. It must not be dialled
        // as if it were a number.
        engine.answers.expect(u"Phone Number:"_s, u"Please, Enter the Switch No here"_s);
        RunDialScript(engine.dialogue);
        QVERIFY(engine.line.sent.isEmpty() && engine.menusEnabled);

        engine.answers.expect(u"Phone Number:"_s, u" 555 "_s);
        RunDialScript(engine.dialogue);
        QCOMPARE(engine.heard(), "555,");
        QCOMPARE(engine.state.line.glbConnection.sPhoneOrHost, u"555"_s);
    }

    void interruptedLogoutGivesAdvice()
    {
        Engine engine(ConnType::Telnet);
        installScript(" LogoutDirect\rLOGO\t>\tvbcr\t\r{end}\r");
        engine.line.answer = silence;
        engine.answers.expect(hanging, Answer::Yes);
        engine.answers.expect(u"Please, close the Modem connection manually"_s);
        RunLogout(engine.dialogue);
        // The interruption belongs to the logout alone and is cleared afterwards, so that it does
        // not count against what the user does next.
        QVERIFY(engine.menusEnabled && !engine.wasInterrupted());
        QCOMPARE(engine.panelTexts.last(), u"To exit, press '+++' then ATH"_s);
    }
};

// Supplies `main`. The include below it is needed because a class with Q_OBJECT in a .cpp file has
// its generated code compiled nowhere else.
QTEST_MAIN(TestScripts)
#include "testscripts.moc"
