/*
 * Drives the choice windows and the release maintenance window through their controls. The choice
 * windows are opened by chooseIn() with a function that acts as the user while the window is up;
 * its result is the list of chosen texts, or nothing after Cancel. The release window runs on a
 * small database of its own, with prepared answers for the boxes it shows. An answer has to be
 * prepared before the click that brings up its box.
 */
#include "app/refdata/releases.h"
#include "app/refdata/windows/choicewindows.h"
#include "app/refdata/windows/frmcreaterls.h"
#include "platform/database/database.h"
#include "tests/dialogs/controls.h"
#include "tests/support/preparedanswers.h"

#include <QListWidget>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

class TestWindows : public QObject {
    Q_OBJECT
private Q_SLOTS:
    // Qt Test runs this once before the first test, so the windows are registered before a test
    // asks for one by name.
    void initTestCase() { registerReferenceDataWindows(); }
    void quantity_data();
    void quantity();
    void cardUsage();
    void newRelease();
    void rebuiltReleases();
};

namespace {

/// The release maintenance on a table with release 23.00 and a default copy with 22.00.
struct ReleaseWindow {
    ReleaseWindow()
    {
        Database::create(paths.glbReleaseDbPath, {});
        Database(paths.glbReleaseDbPath, {})
            .runScript(u"CREATE TABLE ALL_RELEASES (RLS23_00 TEXT); INSERT INTO ALL_RELEASES VALUES ('END');"
                       "CREATE TABLE ALL_RELEASES_BK (RLS22_00 TEXT); INSERT INTO ALL_RELEASES_BK VALUES ('END');"_s);
        // Set before the window loads, so that a box shown during loading already meets the
        // prepared answers.
        setDialogs(&answers);
        slot.load(paths, false);
    }

    // Runs at the end of each test that has such a window, even after an early return, so failures
    // among the answers are reported there too. The database is let go before the temporary folder
    // is deleted.
    ~ReleaseWindow()
    {
        setDialogs(nullptr);
        Database::release(paths.glbReleaseDbPath);
        QCOMPARE(answers.failures(), QStringList());
    }

    template <class Control> Control *child(const QString &name) const { return control<Control>(slot.get(), name); }

    /// Chooses from the menu, and reads what the status line says then.
    QString choose(const QString &action) const
    {
        child<QAction>(action)->trigger();
        return child<QLabel>(u"status_line"_s)->text();
    }

    /// Those to choose from, which are those of the table.
    QString releases() const
    {
        // The first entry is empty, so the joined text starts with a space: " 23.00" stands for
        // the empty entry and one release.
        QStringList items;
        const auto *box = child<QComboBox>(u"cboFromRelease"_s);
        for (int item = 0; item < box->count(); ++item)
            items.append(box->itemText(item));
        return items.join(u' ');
    }

    // The order matters: paths is built from folder, and the window in slot, declared last, is
    // destroyed first, while the answers and the folder still exist.
    const QTemporaryDir folder;
    const DataPaths paths{.glbReleaseDbPath = folder.filePath(u"release.mdb"_s)};
    PreparedAnswers answers;
    FormSlot<frmCreateRls> slot;
};

}

void TestWindows::quantity_data()
{
    QTest::addColumn<QString>("entry");
    QTest::addColumn<bool>("accepted");
    QTest::newRow("maximum") << "30" << true;
    QTest::newRow("more") << "31" << false;
    // 1e999 is beyond the range of a double, so it must not pass as a number.
    QTest::newRow("beyond all numbers") << "1e999" << false;
    QTest::newRow("negative") << "-1" << false;
    QTest::newRow("half a set") << "2.5" << false;
    QTest::newRow("letters") << "ten" << false;
}

void TestWindows::quantity()
{
    QFETCH(QString, entry);
    QFETCH(bool, accepted);
    const auto answer = chooseIn({.window = u"frmCLASSquantity"_s, .maximum = 30}, [&](const QWidget *window) {
        auto *box = control<QLineEdit>(window, u"txtClass"_s);
        const QString hint = u"Your entry must be between 0 and 30"_s;
        // The hint stands selected in the box from the start, so that typing replaces it. A
        // refused entry brings it back in the same way.
        QCOMPARE(box->selectedText(), hint);
        box->setText(entry);
        press(window, u"cmdOK"_s);
        if (!accepted) {
            QCOMPARE(box->selectedText(), hint);
            // A refused entry leaves the window open, so Cancel has to end it, and the answer is
            // then empty. Only the entry 30 comes back as a list.
            press(window, u"cmdCancel"_s);
        }
    });
    QCOMPARE(answer, accepted ? std::optional(QStringList{entry}) : std::nullopt);
}

void TestWindows::cardUsage()
{
    const Choice choice{
        .window = u"frmIpCardUsage"_s, .lines = {u"a"_s, u"b"_s, u"c"_s}, .several = true, .locked = {0}};
    const auto answer = chooseIn(choice, [](QWidget *window) {
        const auto *list = window->findChild<QListWidget *>();
        QCOMPARE(list->item(0)->checkState(), Qt::Checked);
        list->item(2)->setCheckState(Qt::Checked);
        closeByUser(window); // refused: only OK ends the question
        press(window, u"cmdOK"_s);
    });
    QCOMPARE(answer, std::optional(QStringList{u"c"_s}));
}

void TestWindows::newRelease()
{
    ReleaseWindow window;
    const auto create = [&](const QString &release) {
        window.child<QLineEdit>(u"new_rel_txt"_s)->setText(release);
        window.child<QPushButton>(u"cmd_add_rel"_s)->click();
    };

    // The checks come in this order: 27.00 is refused while no base release is chosen yet, then
    // the missing base is reported, and only with a base does the form of the entry count, where
    // 2240 lacks the dot.
    window.answers.expect(u"> 23\r27.00 is not created"_s);
    create(u"27.00"_s);
    window.answers.expect(u"You must select the Release"_s);
    create(u"23.10"_s);
    window.child<QComboBox>(u"cboFromRelease"_s)->setCurrentText(u"23.00"_s);
    window.answers.expect(u"You must enter a valid Release"_s);
    create(u"2240"_s);
    window.answers.expect(u"Are you sure"_s, Answer::Yes);
    window.answers.expect(u"Release 23.10 created successfully based on 23.00 packaging"_s);
    create(u"23.10"_s);
    QCOMPARE(window.releases(), u" 23.00 23.10"_s);
}

void TestWindows::rebuiltReleases()
{
    ReleaseWindow window;
    // Prepares the folder choice and, where one is due, the error box after it, then starts the
    // import and returns the status line.
    const auto import = [&](const QString &error = {}) {
        window.answers.expect(u"Select the directory containing your TXT files"_s, window.folder.path());
        if (!error.isEmpty())
            window.answers.expect(error);
        return window.choose(u"mnuImport"_s);
    };
    // The files stay empty, as only their names matter here: 21_00.txt becomes release 21.00.
    const auto write = [&](const QString &name) {
        QFile file(window.folder.filePath(name));
        QVERIFY(file.open(QIODevice::WriteOnly));
    };

    // The default copy has only 22.00, so restoring it would drop 23.00. After No, both the table
    // and the status line stay as they were.
    const QString lost = u"will be lost:\r23.00\r"_s;
    window.answers.expect(lost, Answer::No);
    QCOMPARE(window.choose(u"mnuBackUp"_s), QString());
    QCOMPARE(window.releases(), u" 23.00"_s);
    window.answers.expect(lost, Answer::Yes);
    QCOMPARE(window.choose(u"mnuBackUp"_s), u"Back-up completed successfully"_s);
    QCOMPARE(window.releases(), u" 22.00"_s);

    write(u"21_00.txt"_s);
    QCOMPARE(import(), u"Done"_s); // loses 22.00, which the default copy has
    QCOMPARE(window.releases(), u" 21.00"_s);

    // Now 21.00 is neither in the default copy nor among the files, so the import has to ask
    // before dropping it.
    QFile::rename(window.folder.filePath(u"21_00.txt"_s), window.folder.filePath(u"20_00.txt"_s));
    window.answers.expect(u"Select the directory"_s, window.folder.path());
    window.answers.expect(u"will be lost:\r21.00\r"_s, Answer::No);
    window.choose(u"mnuImport"_s);
    QCOMPARE(window.releases(), u" 21.00"_s);

    // With its file back, 21.00 is no longer at risk and no question comes. The two spellings give
    // the same column twice, and the failed import leaves the table unchanged.
    write(u"21_00.txt"_s);
    write(u"21_00.TXT"_s); // the same release once more
    QCOMPARE(import(u"ERROR 3001\rduplicate column name"_s), QString());
    QCOMPARE(window.releases(), u" 21.00"_s);
}

QTEST_MAIN(TestWindows)
#include "testwindows.moc"
