/*
 * Tests what Save, Undo Last, Exit, Open and Save as do to three things kept apart: the host's
 * survey file, the unsaved edits in the window, and a file of the user's own choice. Each test
 * opens its own sample, queues the answers before the click that brings up the box, and then looks
 * at the commands on offer and at the rows in the files. The program has a second role as well:
 * started with a special argument it saves without a pause, until the last test kills it.
 */
#include "BFLAYOUT/survey/opensurvey.h"
#include "platform/settings/settings.h"
#include "tests/layout/layoutwindow.h"
#include "tests/support/failureof.h"
#include "tests/support/survey.h"

#include <cstdio>
#include <QDir>
#include <QProcess>
#include <QSignalSpy>

using namespace Qt::StringLiterals;

namespace {

// SlotID 2 is slot 0 in the grid on page 1 of the large older sample, and holds QBDL01AA until a
// test changes it.
constexpr auto FirstCard = "SELECT CardID FROM AllUEM WHERE SlotID = 2";
// As first argument it turns the program into the one that gets killed. The path of the survey
// follows it.
constexpr auto KeepSaving = "--keep-saving"_L1;
const QString LoadFailure = u"A problem occured when loading the Site Survey database file.\rEnsure you select"_s;
const QString ExitQuestion = u"Do you wish to save last changes"_s;

using Damage = std::function<void(const QString &file)>;

// Notes what the window proposes for a file to save, and leaves the answer to the base class.
class WatchedFileBoxes : public Answers {
public:
    QString saveFile(const FileChoice &choice) override
    {
        proposed = choice.folder + u'|' + choice.name;
        return Answers::saveFile(choice);
    }

    // Folder and name of the latest box, joined by "|". The folder is empty as long as the user
    // has no file of their own.
    QString proposed;
};

/// The program that gets killed. Each save gives all slots the same new card, one by one.
void keepSaving(const QString &file, const QString &password)
{
    OpenSurvey survey(file, password);
    const QList<Row> slots = survey.query(u"SELECT SlotID FROM AllUEM"_s);
    // Ends the process after 300 seconds if nobody kills it.
    const QDeadlineTimer forgotten(300'000);
    // In round 3 each slot gets the card "3". A complete save therefore leaves one distinct card
    // in the table, and a save that was written in part would leave two.
    for (int round = 0; !forgotten.hasExpired(); ++round) {
        for (const Row &slot : slots)
            survey.updateSlot(slot.value(0).toInt(), {{"CardID", QString::number(round)}});
        survey.save();
        std::puts("saved");
        // Output to a pipe is held back in a buffer, so without this the waiting test would not
        // hear of the first save.
        std::fflush(stdout);
    }
}

}

/// Save, Undo Last, Exit, Open and Save as.
class TestFiles : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void savesAndUndoes();
    void exitAsksAboutEdits();
    void refusedSaveCancelsExit();
    void hostMayLetGoOnExit();
    void showTellsOfFailure();
    void openIsAnEdit();
    void ownSurveyComesBack();
    void refusesOtherKindOfSystem();
    void refusesBadFile_data();
    void refusesBadFile();
    void savesUnderAnotherName();
    void onlySaveChangesUserFile();
    void userFileCannotBeWritten();
    void failedSaveKeepsEditsAndFile();
    void killedSaveLeavesWholeSurvey();
};

void TestFiles::savesAndUndoes()
{
    SampleLayout sample("large-older");
    // Counts to 1 at the end: the save reports a change, the two undos and the opening of the
    // window don't.
    QSignalSpy reports(sample.layout.get(), &clsLayout::RefreshLayoutReport);
    sample.show();
    sample.turnTo(5);
    sample.enterCard("grdSlots", "0", "LOST");
    sample.click("cmdRollBack");
    // Midnight stands for no save so far.
    QCOMPARE(sample.status(), u"Rollback to last save (00:00:00)"_s);

    sample.enterCard("grdSlots", "1", "SAVED");
    sample.click("cmdSaveAll");
    const QString time = sample.layout->SaveTime.toString(u"HH:mm:ss"_s);
    QCOMPARE(sample.status(), u"Last save at "_s + time);
    QVERIFY(qAbs(sample.layout->SaveTime.secsTo(QDateTime::currentDateTime())) < 300);

    sample.enterCard("grdSlots", "2", "LOST");
    sample.click("cmdRollBack");
    QCOMPARE(sample.status(), u"Rollback to last save (%1)"_s.arg(time));
    QCOMPARE(sample.text("lbPage"), u"5/16"_s);
    QCOMPARE(sample.editor(), nullptr); // it would still show the card
    // CardIDInit keeps the card a slot began with, so this finds the changed slots. One card in
    // the result means that both undone edits stayed out of the file.
    QCOMPARE(sample.saved("SELECT CardID FROM AllUEM WHERE CardID <> CardIDInit"), u"SAVED"_s);
    QCOMPARE(reports.size(), 1);
}

void TestFiles::exitAsksAboutEdits()
{
    SampleLayout sample("large-older");
    sample.show();
    // Without edits there is no question, so no answer is queued.
    sample.click("cmdExit");
    QCOMPARE(sample.layout->UserInterfacehWnd(), nullptr);

    sample.show();
    sample.enterCard("grdSlots", "0", "NEW");
    sample.answers.expect(ExitQuestion, Answer::Cancel);
    // Cancel leaves the window open with its edits, which the second attempt then drops with No.
    closeByUser(sample.layout->UserInterfacehWnd());
    QCOMPARE(sample.commands(), EditCommands);
    sample.answers.expect(ExitQuestion, Answer::No);
    closeByUser(sample.layout->UserInterfacehWnd());
    QCOMPARE(sample.layout->UserInterfacehWnd(), nullptr);
    QCOMPARE(sample.saved(FirstCard), u"QBDL01AA"_s);
}

void TestFiles::refusedSaveCancelsExit()
{
    SampleLayout sample("large-older");
    sample.show();
    // Tier 0 gives the module the place of another one. The save that Exit starts is refused for
    // that, and the refusal has to stop the exit as well, or the edit would be lost.
    sample.choose("cboTier", "0");
    sample.answers.expect(ExitQuestion, Answer::Yes);
    sample.answers.expect(u"Coordinates can not be duplicated"_s);
    sample.key(Qt::Key_Escape);
    QVERIFY(sample.layout->UserInterfacehWnd());
    QCOMPARE(sample.text("cboTier"), u"0"_s);
    QCOMPARE(sample.commands(), EditCommands);
}

void TestFiles::hostMayLetGoOnExit()
{
    SampleLayout sample("large-older");
    // Read now, because the layout object is gone when the file is checked.
    const QString file = sample.layout->DBFileName();
    // Takes away the sample's host, which would hide the window, so that the host below can
    // release the layout object in the middle of the exit.
    sample.layout->disconnect();
    connect(sample.layout.get(), &clsLayout::KillLayout, this, [&] { sample.layout.reset(); });
    sample.show();
    const QPointer<QWidget> window = sample.layout->UserInterfacehWnd();
    sample.clickSlot("grdSlots", "0");
    // Typed but not confirmed with a key: the text is still in the editor when the window closes,
    // and has to be saved all the same.
    sample.type("NEW");
    sample.answers.expect(ExitQuestion, Answer::Yes);
    closeByUser(window);
    // Carries out the deletions that were put off. The QPointer becomes null once the window is
    // really gone.
    deletePending();
    QVERIFY(!window);
    QCOMPARE(surveyRows(file, QString::fromLatin1(FirstCard)), {u"NEW"_s});
}

void TestFiles::showTellsOfFailure()
{
    SampleLayout sample("small-older"); // has no module, under the default name
    // The failure is told twice: to the user in a box and to the caller of Show, with the exact
    // reason.
    sample.answers.expect(LoadFailure);
    QCOMPARE(failureOf([&] { sample.layout->Show(); }), u"0 The survey has no module"_s);
    sample.layout->setDBFileName({});
    sample.answers.expect(LoadFailure);
    QCOMPARE(failureOf([&] { sample.layout->Show(); }), u"0 Database Filename is not set"_s);
    QCOMPARE(sample.layout->UserInterfacehWnd(), nullptr);
}

/// Nobody else knows of the opened file before it is saved, and it is not needed again.
void TestFiles::openIsAnEdit()
{
    SampleLayout sample("large-later");
    // Set in the two tests that open the survey of a different system with success.
    // refusesOtherKindOfSystem leaves it alone and expects a refusal.
    sample.layout->bEditAll = true;
    const QString file = sample.layout->DBFileName();
    const QString other = SampleLayout::makeFile(u"other.mdb"_s, "large-older");
    QSignalSpy names(sample.layout.get(), &clsLayout::SiteSurveyDBNameChange);
    QSignalSpy reports(sample.layout.get(), &clsLayout::RefreshLayoutReport);
    sample.show();
    const QStringList first = sample.everything();
    const auto open = [&](const QString &chosen) {
        sample.answers.expect(u"Open Site-Survey File"_s, chosen);
        sample.click("cmdLoadNew");
    };
    // An empty name is the cancelled box, which must not count as an edit.
    open({});
    QCOMPARE(sample.commands(), FileCommands);

    open(other);
    // Moving the file away shows that it was read completely and let go. The undo further down
    // works without it too.
    QVERIFY(!isHeldOpen(other) && QFile::rename(other, other + u".away"_s));
    QCOMPARE(sample.layout->UserInterfacehWnd()->windowTitle(), u"BayFace Layout - other.mdb loaded"_s);
    QCOMPARE(sample.texts({"lbPage", "cboTier", "lbWFDigital"}), u"1/16, 3, 3 already set"_s);
    QCOMPARE(sample.status(), QString());
    QVERIFY(sample.layout->HasUnsavedEdits());
    // The host's file still has the first survey, although the window shows the other.
    QCOMPARE(surveyDifferences(file, sampleSurvey(u"large-later"_s)), QStringList());
    sample.click("cmdRollBack");
    QCOMPARE(sample.everything(), first);
    QCOMPARE(sample.layout->UserInterfacehWnd()->windowTitle(), u"BayFace Layout"_s);
    QVERIFY(reports.isEmpty());

    QVERIFY(QFile::rename(other + u".away"_s, other));
    open(other);
    // The save has to do with what was loaded, as the opened file no longer exists.
    QVERIFY(QFile::remove(other));
    sample.click("cmdSaveAll");
    QCOMPARE(surveyDifferences(file, sampleSurvey(u"large-older"_s)), QStringList());
    QVERIFY(!QFile::exists(other)); // it lacks nothing
    QCOMPARE(reports.size(), 1);
    // The host's file keeps its name and just gets other contents.
    QVERIFY(names.isEmpty());

    sample.layout.reset();
    deletePending();
    QVERIFY(!isHeldOpen(file));
}

void TestFiles::ownSurveyComesBack()
{
    SampleLayout sample("large-later");
    sample.layout->bEditAll = true;
    const QString file = sample.layout->DBFileName();
    sample.show();
    const auto *own = sample.find("cmdOwnSurvey");
    QVERIFY(own->isHidden());
    // Two other surveys are saved one after the other. The button must then bring back
    // large-later, the one from the beginning, and not large-older, which the second save
    // replaced.
    for (const char *capture : {"large-older", "small-later"}) {
        sample.answers.expect(
            u"Open Site-Survey File"_s, SampleLayout::makeFile(QString::fromLatin1(capture), capture));
        sample.click("cmdLoadNew");
        sample.click("cmdSaveAll");
    }
    QVERIFY(own->isVisible());
    sample.click("cmdOwnSurvey");
    // Bringing it back is an edit like Open: the file keeps small-later until the save, after
    // which the button has no more use and hides.
    QCOMPARE(sample.commands(), EditCommands);
    QCOMPARE(surveyDifferences(file, sampleSurvey(u"small-later"_s)), QStringList());
    sample.click("cmdSaveAll");
    QCOMPARE(surveyDifferences(file, sampleSurvey(u"large-later"_s)), QStringList());
    QVERIFY(own->isHidden());
}

/// Neither report nor order could be made with it.
void TestFiles::refusesOtherKindOfSystem()
{
    SampleLayout sample("small-later");
    sample.show();
    const QStringList shown = sample.everything();
    sample.answers.expect(u"Open Site-Survey File"_s, SampleLayout::makeFile(u"other.mdb"_s, "large-older"));
    // The user picks a file first and then gets the refusal, so two answers are queued for one
    // click.
    sample.answers.expect(u"This is the Site Survey of a large Dravona.\rThe loaded system is a small QN 6000."_s);
    sample.click("cmdLoadNew");
    QCOMPARE(sample.everything(), shown);
    QCOMPARE(sample.commands(), FileCommands);
}

// The statements run on a whole survey while it is made. The damage comes after that and works on
// the bytes of the finished file. Each row has to end in the same message.
void TestFiles::refusesBadFile_data()
{
    QTest::addColumn<QByteArray>("statements");
    QTest::addColumn<Damage>("damage");
    const auto row = [](const char *name, const char *statements, const Damage &damage = {}) {
        QTest::newRow(name) << QByteArray(statements) << damage;
    };
    row("missing", "", [](const QString &file) { QFile::remove(file); });
    row("no survey", "", [](const QString &file) { writeWholeFile(file, "LD 22"); });
    row("empty", "", [](const QString &file) { QFile::resize(file, 0); });
    row("cut short", "", [](const QString &file) { QFile::resize(file, QFile(file).size() / 2); });
    row("last bytes missing", "", [](const QString &file) { QFile::resize(file, QFile(file).size() - 100); });
    row("other password", "PRAGMA rekey = 'other'");
    row("table missing", "DROP TABLE Licenses");
    // A trigger would run along with the program's own updates; this one empties the table when a
    // card changes.
    row("more than tables", "CREATE TRIGGER t AFTER UPDATE ON AllUEM BEGIN DELETE FROM AllUEM; END");
    row("column missing", "DROP TABLE AllSLoops; CREATE TABLE AllSLoops (SUPL_NO)");
    row("no profile", "DELETE FROM SystemProfile");
    row("unknown family", "UPDATE SystemProfile SET SystemModel = 3");
    row("group missing", "DELETE FROM AllGroups WHERE GroupID = 2");
    row("negative place", "UPDATE AllModules SET Col = -1 WHERE ModuleID = 7");
    row("no place", "UPDATE AllModules SET Tier = NULL WHERE ModuleID = 7");
    // 9000000000 is beyond the 2147483647 that a 32-bit number can hold.
    row("huge number", "UPDATE AllUEM SET Slot_No = 9000000000 WHERE SlotID = 70");
    // SQLite can keep text in a column meant for numbers. Put into a later statement as it is,
    // this text would change its condition.
    row("quotes for a number", R"(UPDATE AllModules SET GroupID = '1" OR ''1' WHERE ModuleID = 7)");
}

void TestFiles::refusesBadFile()
{
    QFETCH(QByteArray, statements);
    QFETCH(Damage, damage);
    SampleLayout sample("small-later");
    const QString good = sample.layout->DBFileName();
    // The survey is also one of another system than the loaded one. As LoadFailure is expected
    // here, an unreadable file has to be found out before the systems are compared.
    const QString bad = SampleLayout::makeFile(u"bad/zvlayout80.MDB"_s, "large-older", statements.constData());
    if (damage)
        damage(bad);
    sample.show();
    sample.answers.expect(u"Open Site-Survey File"_s, bad);
    sample.answers.expect(LoadFailure);
    sample.click("cmdLoadNew");

    QCOMPARE(sample.layout->DBFileName(), good);
    QCOMPARE(sample.commands(), FileCommands);
    // The refused file must leave the loaded survey fully usable, so an edit is made and saved.
    sample.enterCard("grdSlotsQNExpsion", "0", "NEW");
    sample.click("cmdSaveAll");
    QCOMPARE(sample.saved("SELECT CardID FROM AllUEMQN WHERE SlotID = 1"), u"NEW"_s);
}

void TestFiles::savesUnderAnotherName()
{
    SampleLayout sample("large-older");
    WatchedFileBoxes boxes;
    const QString own = sample.layout->DBFileName();
    // Exists already with a different survey, so that saving has something to replace.
    const QString copy = SampleLayout::makeFile(u"mine/copy"_s, "small-later"); // to be replaced
    // A file of the user's next to the copy, whose name looks like a temporary one. Saving must
    // leave it as it is.
    const QString neighbour = workFile(u"mine/SiteSurveydb.tmp"_s);
    writeWholeFile(neighbour, "not ours");
    sample.show();
    const auto saveAs = [&](const QString &file) {
        // A path below "none" runs through a plain file as if it were a folder, so writing there
        // fails, and that box needs an answer too.
        boxes.expect(u"Save Site-Survey File"_s, file);
        if (file.contains(u"/none/"))
            boxes.expect(u"Error Saving the file: 70\r"_s);
        sample.click("cmdSaveAs");
    };
    // The cancelled box, the host's own file and the path that can't be written: after each the
    // title has to stay without a file name.
    for (const QString &file : {QString(), own, neighbour + u"/none/x.mdb"_s})
        saveAs(file);
    QCOMPARE(boxes.proposed, u"|ZVSiteSurvey_12345678"_s);
    QCOMPARE(sample.layout->UserInterfacehWnd()->windowTitle(), u"BayFace Layout"_s);

    saveAs(copy);
    QCOMPARE(sample.layout->UserInterfacehWnd()->windowTitle(), u"BayFace Layout - copy loaded"_s);
    QVERIFY(!isHeldOpen(copy));
    QCOMPARE(surveyDifferences(copy, sampleSurvey(u"large-older"_s)), QStringList());
    QCOMPARE(readWholeFile(neighbour), "not ours");
    saveAs({});
    // From now on the box proposes the folder and name of the user's copy.
    QCOMPARE(boxes.proposed, QFileInfo(copy).path() + u"|copy"_s);

    sample.enterCard("grdSlots", "0", "NEW");
    // With a copy in use, one Save writes both the host's file and the copy.
    sample.click("cmdSaveAll");
    QCOMPARE(sample.saved(FirstCard), u"NEW"_s);
    QCOMPARE(surveyRows(copy, QString::fromLatin1(FirstCard)), {u"NEW"_s});
}

/// Not the host, which writes cards at any time, and not an exit without a save.
void TestFiles::onlySaveChangesUserFile()
{
    SampleLayout sample("large-older");
    const QString kept = workFile(u"kept.mdb"_s);
    sample.show();
    sample.answers.expect(u"Save Site-Survey File"_s, kept);
    sample.click("cmdSaveAs");
    const QByteArray bytes = readWholeFile(kept);
    // Writes into the host's file directly, past the edits of the window, and then has the window
    // show it.
    const auto placeCard = [&](const QString &card) {
        sample.layout->UpdateRecord(
            sample.layout->DBFileName(), u"AllUEM"_s, recordItems({{"CardID", card}}), u"SlotID = 2"_s);
        sample.layout->RefreshSlotsDisplay();
    };

    sample.click("cmdExit");
    placeCard(u"HOST"_s);
    sample.show();
    // Save without Undo Last: there is no edit to take back, but the user's file lacks the host's
    // card.
    QCOMPARE(sample.commands(), u"Save|Save as ...|Open ..."_s);
    sample.enterCard("grdSlots", "1", "LOST");
    sample.answers.expect(ExitQuestion, Answer::No);
    sample.click("cmdExit");
    sample.show();
    QCOMPARE(sample.commands(), FileCommands);
    // Neither the host's card nor the lost edit has reached the file, as there was no save since.
    QVERIFY(readWholeFile(kept) == bytes);

    placeCard(u"LATER"_s);
    sample.click("cmdSaveAll");
    QCOMPARE(sample.commands(), FileCommands);
    QCOMPARE(surveyRows(kept, u"SELECT CardID FROM AllUEM WHERE CardID <> CardIDInit"_s), {u"LATER"_s});
}

/// A stick that was removed. What was saved is in the host's file, and can go to another place.
void TestFiles::userFileCannotBeWritten()
{
    SampleLayout sample("large-older");
    const QString stick = workFile(u"stick"_s);
    const QString file = SampleLayout::makeFile(u"stick/kept.mdb"_s, "large-older");
    const QByteArray bytes = readWholeFile(file);
    sample.show();
    sample.answers.expect(u"Open Site-Survey File"_s, file);
    sample.click("cmdLoadNew");
    sample.enterCard("grdSlots", "0", "NEW");
    // Moves the whole folder away, so the path of the user's file leads nowhere.
    QVERIFY(QFile::rename(stick, stick + u".away"_s));
    sample.answers.expect(u"Error Saving the file: "_s);
    sample.click("cmdSaveAll");
    QCOMPARE(sample.saved(FirstCard), u"NEW"_s);
    // The edit is in the host's file, so there is nothing to undo, but Save stays on offer for the
    // user's file.
    QCOMPARE(sample.commands(), u"Save|Save as ...|Open ..."_s);
    sample.answers.expect(ExitQuestion, Answer::Yes);
    sample.answers.expect(u"Error Saving the file: "_s);
    // The exit tries that save again. It fails again, and the window stays open, as the next click
    // needs it.
    sample.click("cmdExit");

    const QString other = workFile(u"other.mdb"_s);
    sample.answers.expect(u"Save Site-Survey File"_s, other);
    sample.click("cmdSaveAs");
    QCOMPARE(sample.commands(), FileCommands);
    QCOMPARE(surveyRows(other, QString::fromLatin1(FirstCard)), {u"NEW"_s});
    QVERIFY(readWholeFile(stick + u".away/kept.mdb"_s) == bytes);
}

void TestFiles::failedSaveKeepsEditsAndFile()
{
    SampleLayout sample("large-older");
    const QString file = sample.layout->DBFileName();
    QSignalSpy reports(sample.layout.get(), &clsLayout::RefreshLayoutReport);
    sample.show();
    // Lets one slot have the card TWICE, but not two. The save thus fails at its second slot,
    // after the first was written, and FirstCard shows whether that one was taken back.
    Database(file, sample.layout->DBPassword)
        .runScript(u"CREATE UNIQUE INDEX once ON AllUEM (CardID) WHERE CardID = 'TWICE'"_s);
    sample.enterCard("grdSlots", "0", "TWICE");
    sample.enterCard("grdSlots", "1", "TWICE");
    sample.answers.expect(u"UNIQUE constraint failed"_s);
    sample.click("cmdSaveAll");
    QCOMPARE(sample.commands(), EditCommands);
    QCOMPARE(sample.saved(FirstCard), u"QBDL01AA"_s);
    QVERIFY(reports.isEmpty());

    // Without its file there is nothing to go back to either.
    QVERIFY(QFile::rename(file, file + u".away"_s));
    // An undo that fails must not throw the edits away first.
    sample.answers.expect(u"Error opening the file: "_s);
    sample.click("cmdRollBack");
    QCOMPARE(sample.commands(), EditCommands);

    QVERIFY(QFile::rename(file + u".away"_s, file));
    Database(file, sample.layout->DBPassword).execute(u"DROP INDEX once"_s);
    // Saves the edits from before without typing them again, which shows that both failures kept
    // them.
    sample.click("cmdSaveAll");
    QCOMPARE(sample.saved("SELECT CardID FROM AllUEM WHERE CardID <> CardIDInit"), u"TWICE; TWICE"_s);
}

void TestFiles::killedSaveLeavesWholeSurvey()
{
    SampleLayout sample("large-older");
    const QString file = sample.layout->DBFileName();
    // The kill hits the save at a chance moment, so it is tried several times on the same file.
    for (int attempt = 0; attempt < 5; ++attempt) {
        QProcess saver;
        saver.start(QCoreApplication::applicationFilePath(), {KeepSaving, file});
        // Waits for the word that one round is complete. Before that the slots still have their
        // different cards, and the count below could not be 1.
        QVERIFY(saver.waitForReadyRead(60'000));

        // The journal is there while a save writes.
        const QDeadlineTimer patience(20'000);
        // Looks without a pause, because the journal exists just for the short time of a save. The
        // time limit keeps the test from hanging.
        while (!QFile::exists(file + u"-journal"_s) && !patience.hasExpired()) { }
        saver.kill();
        QVERIFY(saver.waitForFinished(60'000));

        // SQLite takes an unfinished save back from the journal that was left, when the file is
        // next read.
        sample.show();
        QCOMPARE(sample.saved("SELECT count(DISTINCT CardID) FROM AllUEM"), u"1"_s);
        QCOMPARE(sample.saved("PRAGMA integrity_check"), u"ok"_s);
    }
}

// Stands in place of QTEST_MAIN, because the argument has to be looked at before any test runs.
int main(int argc, char **argv)
{
    const QApplication application(argc, argv);
    if (const QStringList arguments = QApplication::arguments(); arguments.value(1) == KeepSaving) {
        const QString file = arguments.value(2);
        // This process makes no sample that would set the folders, so it derives them from its own
        // place and from that of the survey.
        setFolders(QApplication::applicationDirPath() + u"/../bin"_s, QFileInfo(file).path());
        keepSaving(file, secret(u"SurveyPassword"_s));
        // Reached when nobody killed the process within its time, which is not how it should end.
        return EXIT_FAILURE;
    }
    TestFiles test;
    return QTest::qExec(&test, argc, argv);
}

#include "testfiles.moc"
