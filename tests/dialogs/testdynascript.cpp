/*
 * Checks the table of scripts, the menu built from it and the window in which it is edited. A test
 * writes the table as JSON text into the settings, lets the component load it or open its editor,
 * and then reads the settings back through a second component, so that the result shows what was
 * really saved. Each test gets its own temporary folder and a new component, which must be created
 * after the folders are set. Answers to message boxes are queued before the button that raises
 * them is pressed, in the order in which the boxes appear.
 */
#include "DYNASCRIPT/clsdynascript.h"
#include "platform/files/files.h"
#include "platform/settings/settings.h"
#include "tests/dialogs/controls.h"
#include "tests/support/answers.h"

#include <QDir>
#include <QLineEdit>
#include <QListWidget>
#include <QMenu>
#include <QSignalSpy>
#include <QTableWidget>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {

// Replaces the whole table. A row is a JSON list with the script's name first and its lines after
// it. A component that has already loaded its table needs loadDynaArray to see the new one.
void store(const QString &table)
{
    Settings(u"Zarvello"_s).setText(u"DynaScript"_s, u"Scripts"_s, table);
}

/// As another run of the program finds it: a text for each row, "|" between the cells.
QStringList savedTable()
{
    // A component of its own, so that unsaved state in m_scripts cannot pass for saved state.
    clsDynaScript scripts;
    scripts.loadDynaArray();
    QStringList rows;
    // Both bounds are inclusive. An empty table still has one row with an empty text, which is why
    // tests compare it with a list holding one empty string and not with an empty list.
    for (int row = scripts.LBoundMenuArray(1); row <= scripts.UBoundMenuArray(1); ++row) {
        QStringList cells;
        for (int column = scripts.LBoundMenuArray(2); column <= scripts.UBoundMenuArray(2); ++column)
            cells += scripts.getMenuItem(row, column);
        rows += cells.join(u'|');
    }
    return rows;
}

/// Into the current row. The cell is not left, as when the next thing pressed is a button's key.
void type(const QWidget *editor, int column, const QString &text)
{
    // Current row and column decide where the text goes, so a test must have added or selected the
    // line before. Setting the current cell may already open its editor, and editItem is called
    // only when it did not. The text is set on the line edit and not committed here; the button
    // pressed next has to take it over.
    auto *table = control<QTableWidget>(editor, u"tblLines"_s);
    table->setCurrentCell(table->currentRow(), column);
    if (!table->indexWidget(table->currentIndex()))
        table->editItem(table->currentItem());
    qobject_cast<QLineEdit *>(table->indexWidget(table->currentIndex()))->setText(text);
}

}

class TestDynaScript : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { registerDynaScriptLibrary(); }
    void init()
    {
        // Replacing the value deletes the folder of the previous test together with its settings
        // file.
        m_work.emplace();
        setFolders(m_work->path(), m_work->path());
        m_scripts = createComponent<clsDynaScript>(u"zvDynaScript80.clsDynaScript"_s);
    }
    void cleanup()
    {
        // The component goes first, so that deletions it leaves for later are carried out here and
        // not during the next test.
        m_scripts.reset();
        deletePending();
    }

    void table();
    void lineBecomesCommand_data();
    void lineBecomesCommand();
    void menu();
    void editAndSave();
    void removeByKey();
    void editorRefuses();
    void editorClosedBehindBox();
    void cancelAsksAboutChanges();

private:
    // May be called while the editor is open; it then returns the same window. The editor reads
    // the stored table itself, so the editor tests do not call loadDynaArray.
    QWidget *openEditor()
    {
        m_scripts->show();
        return m_scripts->UserInterfacehWnd();
    }

    std::optional<QTemporaryDir> m_work;
    ComponentPtr<clsDynaScript> m_scripts;
};

// Covers reading: no table, broken JSON, rows of different length, cells outside the table and the
// lookup of a script by name.
void TestDynaScript::table()
{
    QCOMPARE(savedTable(), {QString()});
    store(u"[[\"broken"_s);
    QCOMPARE(savedTable(), {QString()});

    // Short rows are padded to the longest one. With three cells in the second row, the first
    // reads "One|A-----a|", the last cell being empty.
    store(uR"([["One", "A-----a"], ["Two", "B-----b", "C-----c"]])"_s);
    QCOMPARE(savedTable(), QStringList({u"One|A-----a|"_s, u"Two|B-----b|C-----c"_s}));
    m_scripts->loadDynaArray();
    // x is the row and y the column. The table has rows 0 to 1 and columns 0 to 2, so each point
    // lies just one step outside, and an empty text is expected instead of a failure.
    for (const QPoint outside : {QPoint(-1, 0), QPoint(2, 0), QPoint(1, -1), QPoint(1, 3)})
        QCOMPARE(m_scripts->getMenuItem(outside.x(), outside.y()), QString());

    QStringList commands = {u"old"_s}, ends, prompts;
    QVERIFY(m_scripts->read_CommandPromptFromDynaMnu(u"Two"_s, commands, ends, prompts));
    QCOMPARE(commands, QStringList({{}, u"B"_s, u"C"_s}));
    // An unknown name leaves one empty entry in each of the three lists, which makes three empty
    // strings together.
    QVERIFY(!m_scripts->read_CommandPromptFromDynaMnu(u"Three"_s, commands, ends, prompts));
    QCOMPARE(commands + ends + prompts, QStringList(3));
}

// A stored line is a command and a prompt with "-----" between them. The expected text names
// command, line end and prompt, separated by "|". The end is "vbcr" if the command or the whole
// line closes with <CR> in either case, otherwise "[none]".
void TestDynaScript::lineBecomesCommand_data()
{
    QTest::addColumn<QString>("line");
    QTest::addColumn<QString>("expected");
    QTest::newRow("no token") << "+++-----OK"
                              << "+++|[none]|OK";
    QTest::newRow("CR behind the command") << "ATZ<cr>-----OK"
                                           << "ATZ|vbcr|OK";
    QTest::newRow("CR at the end of the line") << "ATZ-----OK<CR>"
                                               << "ATZ|vbcr|OK";
    // Only the last <CR> of the command becomes the line end; the two before it turn into carriage
    // returns within the command.
    QTest::newRow("CR within") << "<CR>A<CR><CR>-----"
                               << "\rA\r|vbcr|";
    // Fields are filled in regardless of case, but in the command only. The prompt keeps its
    // <CUSTOM2> as written.
    QTest::newRow("custom fields") << "C <CUSTOM2>,<custom2><CR>-----<CUSTOM2>"
                                   << "C 17,17|vbcr|<CUSTOM2>";
    // The value of field 1 itself holds a separator, a field and a <CR>. None of them takes
    // effect, so the line has to be split and its end determined before the fields are filled in.
    QTest::newRow("a field is only text") << "<CUSTOM1>-----?"
                                          << "a-----<CUSTOM2><CR>|[none]|?";
    // Of the six hyphens the first five are the separator and the sixth belongs to the prompt,
    // which is "-> ".
    QTest::newRow("prompt begins with a hyphen") << " ------> "
                                                 << " |[none]|-> ";
}

void TestDynaScript::lineBecomesCommand()
{
    QFETCH(QString, line);
    QFETCH(QString, expected);
    // The line goes into the JSON text unescaped, so a data row must not contain quotes or
    // backslashes.
    store(uR"([["Box", "%1"]])"_s.arg(line));
    m_scripts->loadDynaArray();
    m_scripts->sCurrentCustomField1 = u"a-----<CUSTOM2><CR>"_s;
    m_scripts->sCurrentCustomField2 = u"17"_s;
    QStringList commands, ends, prompts;
    m_scripts->read_CommandPromptFromDynaMnu(u"Box"_s, commands, ends, prompts);
    // mid(1) drops the empty entry 0. With one line in the script, one entry of each list is left.
    QCOMPARE((commands.mid(1) + ends.mid(1) + prompts.mid(1)).join(u'|'), expected);
}

// The host supplies a hidden menu with one nameless action, the pattern. It stays in the menu
// throughout and is merely hidden while scripts are listed.
void TestDynaScript::menu()
{
    QWidget host;
    auto *menu = new QMenu(&host);
    menu->setObjectName(u"mnuSecurity"_s);
    menu->menuAction()->setVisible(false);
    QAction *pattern = menu->addAction(QString());

    m_scripts->loadDynaArray();
    m_scripts->addMenuDyna(&host);
    QVERIFY(!menu->menuAction()->isVisible() && pattern->isVisible());

    store(uR"([["One"], ["R&D"]])"_s);
    m_scripts->loadDynaArray();
    m_scripts->addMenuDyna(&host);
    QVERIFY(menu->menuAction()->isVisible() && !pattern->isVisible());
    // The pattern and one action for each of the two scripts.
    QCOMPARE(menu->actions().size(), 3);
    // The ampersand is doubled because Qt would take a single one as the mark of a shortcut key.
    // Name and data count scripts from 1, so the second row has number 2.
    QCOMPARE(control<QAction>(&host, u"mnuDyna_2"_s)->text(), u"R&&D"_s);
    QCOMPARE(control<QAction>(&host, u"mnuDyna_2"_s)->data().toInt(), 2);

    m_scripts->clearMenuDyna(&host);
    QCOMPARE(menu->actions(), {pattern});
    QVERIFY(!menu->menuAction()->isVisible());
}

// Goes through the editor's buttons in one session and compares what is saved at the end. Nothing
// is committed before cmdSave, which also closes the window.
void TestDynaScript::editAndSave()
{
    store(uR"([["Old", "X-----x"], ["Kept", "A-----a", "B-----b"]])"_s);
    const QSignalSpy commits(m_scripts.get(), &clsDynaScript::OnChangeCommit);
    Answers answers;
    QWidget *editor = openEditor();
    QCOMPARE(openEditor(), editor);

    press(editor, u"cmdRemoveScript"_s);
    // The name is trimmed, and a script may take its own name in another case.
    answers.expect(u"Name of the script"_s, u" kept "_s);
    press(editor, u"cmdRenameScript"_s);
    press(editor, u"cmdRemoveLine"_s);
    press(editor, u"cmdInsertLine"_s);
    // Quotes, comma, backslash and a letter outside ASCII have to survive the way into JSON and
    // back.
    type(editor, 0, u"\"é\", \\<CR>"_s);
    // The press also has to keep the text still being typed in the line above. The empty line
    // itself is not saved.
    press(editor, u"cmdAddLine"_s); // stays empty

    answers.expect(u"Name of the script"_s, u"New"_s);
    press(editor, u"cmdAddScript"_s);
    type(editor, 0, u"ATZ<CR>"_s);
    type(editor, 1, u"OK"_s);
    QCOMPARE(commits.size(), 0);
    press(editor, u"cmdSave"_s);

    QCOMPARE(commits.size(), 1);
    QVERIFY(!m_scripts->UserInterfacehWnd());
    QCOMPARE(savedTable(), QStringList({u"kept|\"é\", \\<CR>-----|B-----b"_s, u"New|ATZ<CR>-----OK|"_s}));

    editor = openEditor();
    // Two scripts but three clicks: the last one meets an empty list, as does cmdAddLine after it.
    // Neither may fail or leave anything in the saved table.
    for (int click = 0; click < 3; ++click)
        press(editor, u"cmdRemoveScript"_s);
    press(editor, u"cmdAddLine"_s);
    press(editor, u"cmdSave"_s);
    QCOMPARE(savedTable(), {QString()});
}

/// Pressed once more than there are lines.
void TestDynaScript::removeByKey()
{
    store(uR"([["One", "A-----a", "B-----b"]])"_s);
    QWidget *editor = openEditor();
    // Keys sent to the window reach the focused widget only once the window is active.
    QVERIFY(QTest::qWaitForWindowActive(editor));
    control<QPushButton>(editor, u"cmdRemoveLine"_s)->setFocus();
    for (const int linesLeft : {1, 0, 0}) {
        // Sent to the window and not to the button, so the key lands wherever the focus is. If the
        // focus moved on when the last line went, the third press could trigger another button and
        // close the editor.
        QTest::keyClick(editor->windowHandle(), Qt::Key_Space);
        QCOMPARE(control<QTableWidget>(editor, u"tblLines"_s)->rowCount(), linesLeft);
    }
    QVERIFY(editor->isVisible());
    QCOMPARE(savedTable(), {u"One|A-----a|B-----b"_s});
}

void TestDynaScript::editorRefuses()
{
    store(uR"([["One", "A-----a"]])"_s);
    const QSignalSpy commits(m_scripts.get(), &clsDynaScript::OnChangeCommit);
    Answers answers;
    QWidget *editor = openEditor();

    // Names are compared without regard to case, so ONE collides with One. After the message the
    // name is asked for again, and the empty answer gives up.
    answers.expect(u"Name of the script"_s, u"ONE"_s);
    answers.expect(u"There is already a script 'ONE'"_s);
    answers.expect(u"Name of the script"_s, QString());
    press(editor, u"cmdAddScript"_s);
    QCOMPARE(control<QListWidget>(editor, u"lstScripts"_s)->count(), 1);

    // "A-" and the prompt "a" would be stored as "A------a", which reads back as the command "A"
    // and the prompt "-a". With <CR> behind the hyphen the command can be told apart again.
    type(editor, 0, u"A-"_s);
    answers.expect(u"A command cannot hold '-----' or end with '-'"_s);
    press(editor, u"cmdSave"_s);

    type(editor, 0, u"A-<CR>"_s);
    // A directory in place of the settings file makes writing fail. The editor must then stay open
    // and report no commit, or the changes would be lost.
    QVERIFY(QFile::remove(workFile(u"Zarvello.ini"_s)) && QDir().mkdir(workFile(u"Zarvello.ini"_s)));
    answers.expect(u"The scripts could not be saved"_s);
    press(editor, u"cmdSave"_s);
    QCOMPARE(m_scripts->UserInterfacehWnd(), editor);
    QCOMPARE(commits.size(), 0);
}

/// As when the terminal closes.
void TestDynaScript::editorClosedBehindBox()
{
    struct ClosingHost : Answers {
        explicit ClosingHost(clsDynaScript &component)
            : scripts(component)
        {
        }
        // Closes the editor before each answer is given, so the code that asked resumes with its
        // window already closed. The name is not asked for again after the second box, unlike in
        // editorRefuses.
        Answer ask(const Box &box) override
        {
            scripts.closeWindow();
            return Answers::ask(box);
        }
        clsDynaScript &scripts;
    } host(*m_scripts);
    store(uR"([["One", "A-----a"]])"_s);
    host.expect(u"Name of the script"_s, u"One"_s);
    host.expect(u"There is already a script 'One'"_s);
    press(openEditor(), u"cmdAddScript"_s);
    QCOMPARE(m_scripts->UserInterfacehWnd(), nullptr);
}

// Without changes the editor closes unasked. With changes both the window's own close and
// cmdCancel ask first; No keeps the window, Yes closes it and leaves the stored table as it was.
void TestDynaScript::cancelAsksAboutChanges()
{
    store(uR"([["One", "A-----a"]])"_s);
    Answers answers;
    press(openEditor(), u"cmdCancel"_s);
    QVERIFY(!m_scripts->UserInterfacehWnd());

    QWidget *editor = openEditor();
    type(editor, 1, u"b"_s);
    answers.expect(u"discard your changes"_s, Answer::No);
    closeByUser(editor);
    QCOMPARE(m_scripts->UserInterfacehWnd(), editor);
    answers.expect(u"discard your changes"_s, Answer::Yes);
    press(editor, u"cmdCancel"_s);
    QVERIFY(!m_scripts->UserInterfacehWnd());
    QCOMPARE(savedTable(), {u"One|A-----a"_s});
}

QTEST_MAIN(TestDynaScript)
#include "testdynascript.moc"
