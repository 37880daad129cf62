/*
 * Opens the program's modal boxes, operates them as a user would, and checks what they show and
 * what their calls return. Such a call blocks until its box closes, so a test first queues its
 * actions with whenOpen, and the event loop of the box runs them; the actions must end by closing
 * the box, or the call would not return. The tests share the dialogs() object, a temporary folder
 * and the help window, and cleanup() resets dialogs and help between them. The last two tests use
 * PreparedAnswers, which replies from a list of expectations instead.
 */
#include "platform/boxes/boxes.h"
#include "platform/error/error.h"
#include "platform/files/files.h"
#include "platform/windows/windows.h"
#include "tests/support/preparedanswers.h"

#include <QDialog>
#include <QFileDialog>
#include <QLabel>
#include <QLineEdit>
#include <QListView>
#include <QPushButton>
#include <QScreen>
#include <QTemporaryDir>
#include <QTest>
#include <QTextBrowser>
#include <QTimer>

using namespace Qt::StringLiterals;

namespace {

/// Does something with the next box as soon as it is open.
void whenOpen(const std::function<void(QDialog &)> &act)
{
    // The timer fires once an event loop runs, which is inside the blocking call that follows.
    // While no dialog is modal the function queues itself again. The action is copied into the
    // timer because whenOpen has long returned by then; what the action captures by reference must
    // live until the box closes.
    QTimer::singleShot(0, qApp, [act] {
        if (auto *box = qobject_cast<QDialog *>(QApplication::activeModalWidget()))
            act(*box);
        else
            whenOpen(act);
    });
}

void press(const QDialog &box, const QString &text)
{
    // The & that marks a shortcut key is removed from a copy of the label, so "&Yes" is found as
    // "Yes" and the button itself is unchanged.
    const QList<QPushButton *> buttons = box.findChildren<QPushButton *>();
    const auto button = std::find_if(
        buttons.begin(), buttons.end(), [&](QPushButton *each) { return each->text().remove(u'&') == text; });
    // The macro returns from press() when no button fits, before the end iterator could be
    // dereferenced, and reports the label sought.
    QVERIFY2(button != buttons.end(), qPrintable(text));
    (*button)->click();
}

}

class TestBoxes : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void initTestCase();
    void cleanup();

    void text();
    void longTextKeepsItsQuestionInView();
    void escape_data();
    void escape();
    void escapeStopsTheWork();
    void helpLeavesTheQuestionOpen();
    void helpOwnsNoBox();
    void helpOutlivesModalWindows();
    void ownerClosesUnderTheBox();
    void input();
    void filters();
    void newFile_data();
    void newFile();
    void selectedFolder_data();
    void selectedFolder();
    void askToReplace();
    void missingFolder();
    void folder();
    void choice();

    void preparedAnswers();
    void preparedChoices_data();
    void preparedChoices();

private:
    // Shared by all tests of the run, so files and folders that one test or data row creates are
    // still there for the next. It is deleted with the object.
    QTemporaryDir m_folder;
};

void TestBoxes::initTestCase()
{
    // This title is what a box shows when it brings none of its own; text() checks both cases.
    dialogs().title = u"Zarvello 8.0.0"_s;
    setFolders(m_folder.path(), m_folder.path());
    QVERIFY(QDir(m_folder.path()).mkdir(u"help"_s));
    // Each page holds just its own name, so the text in the help window tells which page is open.
    for (const char *page : {"contents", "95"}) {
        QFile file(m_folder.filePath(u"help/%1.html"_s.arg(QLatin1String(page))));
        QVERIFY(file.open(QIODevice::WriteOnly));
        file.write(page);
    }
}

// Runs after each test, even a failed one. A PreparedAnswers is local to its test and already
// destroyed here, so dialogs() must stop referring to it. A help window left open would be found
// by the next test that searches for one.
void TestBoxes::cleanup()
{
    setDialogs(nullptr);
    closeHelp();
}

void TestBoxes::text()
{
    whenOpen([](QDialog &box) {
        QCOMPARE(box.windowTitle(), u"Zarvello 8.0.0"_s);
        // \r, \r\n and \n each become one line break, the one at the end is dropped, and the tab
        // and the markup come through unchanged.
        QCOMPARE(box.findChild<QLabel *>()->text(), u"one\ntwo\nthree\nfour\t<b>five</b>"_s);
        const auto buttons = box.findChildren<QPushButton *>();
        QCOMPARE(buttons.size(), 2);
        // The preset No is the second button, so Return would choose it rather than the first.
        QVERIFY(buttons.at(1)->isDefault());
        box.close();
    });
    dialogs().ask(
        {.text = u"one\rtwo\r\nthree\nfour\t<b>five</b>\r"_s, .buttons = Buttons::YesNo, .preset = Answer::No});

    whenOpen([](QDialog &box) {
        QCOMPARE(box.windowTitle(), u"Repackaging"_s);
        box.close();
    });
    dialogs().ask({.text = u"-"_s, .title = u"Repackaging"_s});
}

void TestBoxes::longTextKeepsItsQuestionInView()
{
    whenOpen([](QDialog &box) {
        QVERIFY(box.height() < box.screen()->availableGeometry().height());
        const auto labels = box.findChildren<QLabel *>();
        // The last paragraph must have a label of its own, apart from the 500 lines above it;
        // otherwise the question would be out of sight.
        QVERIFY(std::any_of(labels.begin(), labels.end(),
            [](const QLabel *label) { return label->text() == "Errors\nDo you want to proceed"_L1; }));
        box.close();
    });
    // Each repeated line ends with \r, so the next \r makes the empty line that separates the
    // question.
    dialogs().ask({.text = u"- WARNING: a line\r"_s.repeated(500) + u"\rErrors\rDo you want to proceed"_s});

    // Here the lines are the end.
    whenOpen([](QDialog &box) {
        QVERIFY(box.height() < box.screen()->availableGeometry().height());
        box.close();
    });
    // The text after the empty line is itself 14000 characters long, so keeping the last paragraph
    // whole in view would make the box taller than the screen.
    dialogs().ask({.text = u"These features are not supported\r\r"_s + u"1234 - "_s.repeated(2000)});
}

// Escape gives Cancel where there is such a button, otherwise No, and Ok where that is the sole
// button. Abort, Retry, Ignore has no answer for it, so the box stays open; the Retry expected
// there comes from the button that escape() presses afterwards.
void TestBoxes::escape_data()
{
    QTest::addColumn<Buttons>("buttons");
    QTest::addColumn<Answer>("answer");
    QTest::newRow("ok") << Buttons::Ok << Answer::Ok;
    QTest::newRow("ok, cancel") << Buttons::OkCancel << Answer::Cancel;
    QTest::newRow("yes, no, cancel") << Buttons::YesNoCancel << Answer::Cancel;
    QTest::newRow("yes, no") << Buttons::YesNo << Answer::No;
    QTest::newRow("abort, retry, ignore: nothing") << Buttons::AbortRetryIgnore << Answer::Retry;
}

void TestBoxes::escape()
{
    QFETCH(Buttons, buttons);
    QFETCH(Answer, answer);
    whenOpen([&](QDialog &box) {
        QTest::keyClick(&box, Qt::Key_Escape);
        // Checked inside the action, because after ask() returns the box is gone in any case.
        QCOMPARE(box.isVisible(), buttons == Buttons::AbortRetryIgnore);
        if (box.isVisible())
            press(box, u"Retry"_s);
    });
    QCOMPARE(dialogs().ask({.text = u"?"_s, .buttons = buttons}), answer);
}

void TestBoxes::escapeStopsTheWork()
{
    const Box question = {.text = u"?"_s, .buttons = Buttons::YesNo};
    // In force until the end of the function, so it covers the calls below. The callback throws,
    // and that error has to come out of the dialog call itself.
    const EscapeStops stops([] { throw Error::own(1); });
    // Pressing No is an answer and does not stop the work; closing the same box does.
    whenOpen([](QDialog &box) { press(box, u"No"_s); });
    QCOMPARE(dialogs().ask(question), Answer::No);
    whenOpen([](QDialog &box) { box.close(); });
    QVERIFY_THROWS_EXCEPTION(Error, dialogs().ask(question));
    // With a Cancel button in the box, closing it is an ordinary answer and nothing is thrown.
    whenOpen([](QDialog &box) { box.close(); });
    QCOMPARE(dialogs().ask({.text = u"!"_s, .buttons = Buttons::OkCancel}), Answer::Cancel);

    // An input has no answer that means no, so even its Cancel button stops the work. Without
    // EscapeStops the same button returns an empty text, as input() checks.
    whenOpen([](QDialog &box) { press(box, u"Cancel"_s); });
    QVERIFY_THROWS_EXCEPTION(Error, dialogs().input({.prompt = u"How many"_s}));
    // An empty optional is how a choice window says that it was closed without an answer.
    registerChoice(u"closed"_s, [](const Choice &) { return std::optional<QStringList>(); });
    QVERIFY_THROWS_EXCEPTION(Error, dialogs().choose({.window = u"closed"_s, .question = {}}));
}

/// Each would belong to the other when help moves to the next box.
void TestBoxes::helpOwnsNoBox()
{
    FormWindow window;
    window.show();
    whenOpen([](QDialog &box) {
        QTest::keyClick(&box, Qt::Key_F1);
        box.close();
    });
    const Box question = {.text = u"?"_s, .help = 95};
    dialogs().ask(question);
    // The list is kept in a variable because the iterator found below points into it.
    const QWidgetList windows = QApplication::topLevelWidgets();
    const auto help = std::ranges::find(windows, u"Zarvello Help"_s, &QWidget::windowTitle);
    QVERIFY(help != windows.end());
    // With help in front, a box that simply took the active window as its parent would now belong
    // to help.
    QApplication::setActiveWindow(*help);
    whenOpen([&](QDialog &box) {
        QCOMPARE(box.parentWidget(), &window);
        box.close();
    });
    dialogs().ask(question);
}

/// It moves from the box to the modal window below, and is left when that closes, too.
void TestBoxes::helpOutlivesModalWindows()
{
    FormWindow window;
    // Has to be set before the window is shown, since Qt applies a change of modality only at the
    // next showing.
    window.setWindowModality(Qt::ApplicationModal);
    window.show();
    whenOpen([](QDialog &box) {
        QTest::keyClick(&box, Qt::Key_F1);
        box.close();
    });
    dialogs().ask({.text = u"?"_s, .help = 95});
    const QWidgetList windows = QApplication::topLevelWidgets();
    const auto help = std::ranges::find(windows, u"Zarvello Help"_s, &QWidget::windowTitle);
    QVERIFY(help != windows.end());
    // The transient parent is the window that help belongs to at the moment. It is asked for anew
    // each time, and the comparisons wait, because the move may take some turns of the event loop.
    const auto owner = [help] { return (*help)->windowHandle()->transientParent(); };
    QTRY_COMPARE(owner(), window.windowHandle());
    window.hide();
    // Help has no owner once the last modal window is hidden, and stays visible on its own.
    QTRY_COMPARE(owner(), nullptr);
    QVERIFY((*help)->isVisible());
}

void TestBoxes::helpLeavesTheQuestionOpen()
{
    whenOpen([](QDialog &box) {
        // Gives the text of the visible help page, or an empty text when none is open.
        const auto page = [] {
            const QWidgetList windows = QApplication::topLevelWidgets();
            for (const QWidget *window : windows)
                if (const auto *browser = window->findChild<QTextBrowser *>(); browser && window->isVisible())
                    return browser->toPlainText();
            return QString();
        };
        press(box, u"Help"_s);
        QCOMPARE(page(), u"95"_s);
        // Closing help first proves that F1 opens it by itself, and not that the page from the
        // button was still there.
        closeHelp();
        QTest::keyClick(&box, Qt::Key_F1);
        QCOMPARE(page(), u"95"_s);
        showHelp(7); // a topic without a page
        QCOMPARE(page(), u"contents"_s);
        // Neither the button nor the key may count as an answer; the box closes only with the Yes
        // below.
        QVERIFY(box.isVisible());
        press(box, u"Yes"_s);
    });
    const Box box = {.text = u"?"_s, .buttons = Buttons::YesNo, .help = 95, .helpButton = true};
    QCOMPARE(dialogs().ask(box), Answer::Yes);
}

void TestBoxes::ownerClosesUnderTheBox()
{
    // Created with new because the action deletes it while the box is open. A local object would
    // be destroyed a second time at the end of the test.
    auto *owner = new QWidget;
    owner->show();
    // The box takes the active window as its parent, so it must not open before this one is
    // active.
    QVERIFY(QTest::qWaitForWindowActive(owner));
    whenOpen([&](QDialog &box) {
        QCOMPARE(box.parentWidget(), owner);
        // This destroys the box as well, as a child of its owner, so nothing may touch it
        // afterwards. ask() must still return, with the answer that Escape would give.
        delete owner;
    });
    QCOMPARE(dialogs().ask({.text = u"?"_s, .buttons = Buttons::YesNo}), Answer::No);
}

void TestBoxes::input()
{
    whenOpen([](QDialog &box) {
        auto *text = box.findChild<QLineEdit *>();
        // The preset text is selected as a whole, so typing 2 replaces it; otherwise the result
        // would be the sentence with a 2 added.
        QCOMPARE(text->selectedText(), u"Your input must be between 0 and 3"_s);
        QTest::keyClicks(text, u"2"_s);
        QTest::keyClick(text, Qt::Key_Return);
    });
    QCOMPARE(dialogs().input({.prompt = u"How many"_s, .text = u"Your input must be between 0 and 3"_s}), u"2"_s);

    whenOpen([](QDialog &box) {
        auto *text = box.findChild<QLineEdit *>();
        QTest::keyClicks(text, u"pass"_s);
        QCOMPARE(text->displayText(), u"****"_s);
        press(box, u"Cancel"_s);
    });
    // The typed text is given up: Cancel returns an empty string, not "pass".
    QCOMPARE(dialogs().input({.prompt = u"Password"_s, .masked = true}), QString());
}

void TestBoxes::filters()
{
    whenOpen([](QDialog &box) {
        // A cast to a reference throws if the box is not Qt's own file dialog, which the tests
        // need in order to reach its parts.
        auto &files = dynamic_cast<QFileDialog &>(box);
        // The patterns follow the name in parentheses, even if it has some already, since Qt reads
        // the last ones. *.* becomes *, which also fits names without a dot, and the semicolon
        // between two patterns becomes a blank.
        QCOMPARE(files.nameFilters(),
            QStringList({u"BOM Files (*.xls) (*.xls)"_s, u"All files (*.*) (*)"_s, u"Captures (*.log *.txt)"_s}));
        box.close();
    });
    const QString filter = u"BOM Files (*.xls)|*.xls|All files (*.*)|*.*|Captures|*.log;*.txt"_s;
    QCOMPARE(dialogs().openFile({.title = u"Open"_s, .filter = filter}), QString());
}

void TestBoxes::newFile_data()
{
    QTest::addColumn<QString>("name");
    // Index into the filters of newFile(): 0 is *.rtf, 1 is all files, 2 is *.txt.
    QTest::addColumn<int>("kind");
    QTest::addColumn<QString>("saved");
    QTest::newRow("name alone") << u"order"_s << 0 << u"order.rtf"_s;
    // The .2024 must not pass for an extension, so .rtf is still added.
    QTest::newRow("a date is no extension") << u"Ulm 12.03.2024"_s << 0 << u"Ulm 12.03.2024.rtf"_s;
    QTest::newRow("typed in capitals") << u"ORDER.RTF"_s << 0 << u"ORDER.RTF"_s;
    QTest::newRow("of another kind") << u"order.txt"_s << 0 << u"order.txt"_s;
    QTest::newRow("another kind chosen") << u"order"_s << 2 << u"order.txt"_s;
    QTest::newRow("all files") << u"order.doc"_s << 1 << u"order.doc"_s;
    // The filter chosen names no extension, so the name gets .rtf, that of the first filter.
    QTest::newRow("all files, name alone") << u"order"_s << 1 << u"order.rtf"_s;
    // Qt's file dialog reads quoted parts as several file names; here they must remain one name.
    QTest::newRow("double quotes") << u"with \"two\" \"quotes\""_s << 0 << u"with \"two\" \"quotes\".rtf"_s;
}

void TestBoxes::newFile()
{
    QFETCH(QString, name);
    QFETCH(int, kind);
    QFETCH(QString, saved);
    FileChoice choice = {.title = u"Save"_s,
        .filter = u"Rich Text Files ( *.rtf)|*.rtf|All files (*.*)|*.*|Text Files (*.txt)|*.txt"_s,
        .folder = m_folder.path()};
    whenOpen([&](QDialog &box) {
        auto &files = dynamic_cast<QFileDialog &>(box);
        files.selectNameFilter(files.nameFilters().at(kind));
        box.findChild<QLineEdit *>(u"fileNameEdit"_s)->setText(name);
        QTest::keyClick(&box, Qt::Key_Return);
    });
    QCOMPARE(dialogs().saveFile(choice), m_folder.filePath(saved));

    // The second half passes the name in as a preset and leaves the filter alone, so the expected
    // names hold only for the first filter.
    if (kind != 0)
        return;
    choice.name = name;
    whenOpen([](QDialog &box) { QTest::keyClick(&box, Qt::Key_Return); });
    QCOMPARE(dialogs().saveFile(choice), m_folder.filePath(saved));
}

void TestBoxes::selectedFolder_data()
{
    QTest::addColumn<QString>("name");
    QTest::newRow("plain") << u"order.rtf"_s;
    QTest::newRow("double quotes") << u"with \"quotes\".rtf"_s;
}

/// It is opened, and the file saved in it.
void TestBoxes::selectedFolder()
{
    QFETCH(QString, name);
    // For the second data row the folder exists already, so the result is not checked.
    QDir(m_folder.path()).mkdir(u"orders"_s);
    whenOpen([&](QDialog &box) {
        box.findChild<QLineEdit *>(u"fileNameEdit"_s)->setText(name);
        auto &list = *box.findChild<QListView *>(u"listView"_s);
        // Looks the folder up by its shown name below the current root of the list, with a fresh
        // index each time.
        const auto orders = [&] {
            return list.model()->match(list.model()->index(0, 0, list.rootIndex()), Qt::DisplayRole, u"orders"_s);
        };
        // The file system model fills in the background, so the entry may take a moment to appear.
        QTRY_COMPARE(orders().size(), 1);
        list.setCurrentIndex(orders().first());
        // The first accept only enters the selected folder; the second one saves there. The typed
        // name must survive the step between them.
        QMetaObject::invokeMethod(&box, "accept");
        QVERIFY(box.isVisible());
        QMetaObject::invokeMethod(&box, "accept");
    });
    QCOMPARE(
        dialogs().saveFile({.title = u"Save"_s, .folder = m_folder.path()}), m_folder.filePath(u"orders/"_s + name));
}

/// For the file with its extension.
void TestBoxes::askToReplace()
{
    const QString survey = m_folder.filePath(u"kept.mdb"_s);
    writeWholeFile(survey, "old");
    // Counts the labels that name the full path with .mdb, although the preset name is just
    // "kept".
    int questions = 0;
    whenOpen([&](QDialog &box) {
        for (const char *answer : {"No", "Yes"}) {
            // Queued before the accept, which blocks in the question until it is answered. No
            // leaves the file box open for the second round; Yes closes it.
            whenOpen([&](QDialog &question) {
                for (const QLabel *label : question.findChildren<QLabel *>())
                    questions += label->text().startsWith(survey + u" already exists."_s);
                press(question, QString::fromLatin1(answer));
            });
            QMetaObject::invokeMethod(&box, "accept");
        }
    });
    QCOMPARE(dialogs().saveFile({.title = u"Save"_s,
                 .filter = u"SiteSurvey Files (*.mdb)|*.mdb"_s,
                 .folder = m_folder.path(),
                 .name = u"kept"_s,
                 .askToReplace = true}),
        survey);
    // One question for No and one for Yes.
    QCOMPARE(questions, 2);
}

/// Its disk may have been removed.
void TestBoxes::missingFolder()
{
    whenOpen([](QDialog &box) { QMetaObject::invokeMethod(&box, "accept"); });
    // The folder "gone" is never created. The box falls back to the documents folder and keeps the
    // preset name.
    const FileChoice choice = {.title = u"Save"_s, .folder = m_folder.filePath(u"gone"_s), .name = u"order.zvi"_s};
    QCOMPARE(dialogs().saveFile(choice), QDir(documentsFolder()).filePath(u"order.zvi"_s));
}

void TestBoxes::folder()
{
    whenOpen([](QDialog &box) {
        QVERIFY(box.width() <= box.screen()->availableGeometry().width());
        QMetaObject::invokeMethod(&box, "accept");
    });
    // The path goes in with a slash at its end and must come back without it.
    QCOMPARE(dialogs().folder({.title = u"Folder"_s, .folder = m_folder.path() + u'/'}), m_folder.path());
}

void TestBoxes::choice()
{
    registerChoice(u"FrmUserChoice"_s, [](const Choice &choice) -> std::optional<QStringList> {
        return QApplication::overrideCursor()->shape() == Qt::ArrowCursor ? choice.lines.mid(1, 1) : QStringList();
    });
    const Pointer busy;
    QCOMPARE(dialogs().choose({.window = u"FrmUserChoice"_s, .question = u"Which"_s, .lines = {u"a"_s, u"b"_s}}),
        QStringList(u"b"_s));
    // The waiting pointer has to be back after the choice, as busy is still in scope.
    QCOMPARE(QApplication::overrideCursor()->shape(), Qt::WaitCursor);
    // A window name that nobody registered is an error, not a cancelled choice.
    QVERIFY_THROWS_EXCEPTION(Error, dialogs().choose({.window = u"frmUnknown"_s, .question = {}}));
}

void TestBoxes::preparedAnswers()
{
    PreparedAnswers answers;
    setDialogs(&answers);
    // An expectation names a part of the text: "proceed" fits "Do you want to proceed".
    answers.expect(u"proceed"_s, Answer::Yes);
    answers.expect(u"folder"_s, u"/reports"_s);
    QCOMPARE(dialogs().ask({.text = u"Do you want to proceed"_s, .buttons = Buttons::YesNo}), Answer::Yes);
    QCOMPARE(dialogs().folder({.title = u"Choose a folder"_s}), u"/reports"_s);
    QVERIFY(answers.failures().isEmpty());
    // The question is counted as shown, the choice of a folder is not.
    QCOMPARE(answers.shown.size(), 1);

    QVERIFY_THROWS_EXCEPTION(Error, dialogs().ask({.text = u"Surprise"_s}));
    // The failure is recorded as well as thrown, so it is still known if the code under test
    // catches the error.
    QVERIFY(answers.failures().constLast().contains(u"Surprise"_s));
    answers.expect(u"Saved"_s, Answer::Yes); // a box with an OK button only
    QVERIFY_THROWS_EXCEPTION(Error, dialogs().ask({.text = u"Saved"_s}));
    answers.expect(u"never asked"_s);
    // The unexpected box, the answer that did not fit and the expectation still open make three.
    QCOMPARE(answers.failures().size(), 3);
}

void TestBoxes::preparedChoices_data()
{
    QTest::addColumn<QString>("answer");
    QTest::addColumn<bool>("several");
    QTest::addColumn<QStringList>("lines");
    QTest::addColumn<bool>("possible");
    const QStringList lines = {u"card 1"_s, u"card 2"_s, u"trunk"_s};
    QTest::newRow("one line") << u"card 1"_s << false << lines << true;
    // An empty answer picks no line, which is allowed only where several can be ticked.
    QTest::newRow("a line is needed") << QString() << false << lines << false;
    QTest::newRow("two lines") << u"card 1\rcard 2"_s << true << lines << true;
    QTest::newRow("nothing ticked") << QString() << true << lines << true;
    // "trunk" has index 2, the one that preparedChoices() locks.
    QTest::newRow("locked line") << u"trunk"_s << true << lines << false;
    // Without lines the answer is a number, and the maximum of 12 is itself allowed.
    QTest::newRow("number") << u"12"_s << false << QStringList() << true;
    QTest::newRow("number too large") << u"13"_s << false << QStringList() << false;
}

void TestBoxes::preparedChoices()
{
    QFETCH(QString, answer);
    QFETCH(bool, several);
    QFETCH(QStringList, lines);
    QFETCH(bool, possible);
    PreparedAnswers answers;
    answers.expect(u"Which"_s, answer);
    const Choice choice = {
        .window = u"w"_s, .question = u"Which"_s, .lines = lines, .several = several, .locked = {2}, .maximum = 12};
    if (possible)
        QCOMPARE(answers.choose(choice).value().join(u'\r'), answer);
    else
        QVERIFY_THROWS_EXCEPTION(Error, answers.choose(choice));
}

QTEST_MAIN(TestBoxes)
#include "testboxes.moc"
