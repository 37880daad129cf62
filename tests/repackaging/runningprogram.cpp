/*
 * Runs the whole program for the tests and operates it as a user would, with real mouse clicks and
 * key presses on its windows. The constructor stores the settings and starts the program; load()
 * then brings up the frmRlsFBP window, on which most other methods work. Each action first waits
 * until that window is active and reports false if the control is absent, hidden or disabled.
 * Meanwhile SessionAnswers answers file boxes and closes notices.
 */
#include "tests/repackaging/runningprogram.h"

#include "app/shell/libraries.h"
#include "app/shell/startup.h"
#include "app/shell/systemdefaults.h"

#include <QCheckBox>
#include <QGroupBox>
#include <QListWidget>
#include <QPlainTextEdit>
#include <QScrollArea>
#include <QTextEdit>
#include <QTreeWidget>

using namespace Qt::StringLiterals;

namespace {

// In milliseconds, so a window gets one minute to become active.
constexpr int Patience = 60000;

/// The elements of a control array, such as "cmdSave(0)", are named like "cmdSave_0".
QString objectNameOf(QString control)
{
    return control.replace(u'(', u'_').remove(u')');
}

// Accepts null and returns false for it, so callers can pass on the result of a window search
// unchecked.
bool activate(QWidget *window)
{
    if (!window)
        return false;
    QCoreApplication::processEvents(); // boxes that have just closed give up the focus
    window->activateWindow();
    return QTest::qWaitForWindowActive(window, Patience);
}

/// Through the window, so that the click moves the focus and meets whatever lies on top. The tests' screen is small.
void clickAt(QWidget *control, QPoint place)
{
    // Scrolling comes first, because the place of the control within its window is worked out
    // afterwards and would otherwise be outdated.
    if (const auto *form = qobject_cast<QMainWindow *>(control->window()))
        if (auto *scrolling = qobject_cast<QScrollArea *>(form->centralWidget()))
            scrolling->ensureWidgetVisible(control);
    QTest::mouseClick(control->window()->windowHandle(), Qt::LeftButton, {}, control->mapTo(control->window(), place));
}

void clickOn(QAbstractButton *button)
{
    clickAt(button, {button->height() / 2, button->height() / 2}); // a check box takes no click behind its text
}

}

// Skips hidden windows of the same name and returns null if none is visible.
QWidget *shownWindow(const QString &name)
{
    const QWidgetList windows = QApplication::topLevelWidgets();
    const auto shown = std::ranges::find_if(
        windows, [&](const QWidget *each) { return each->objectName() == name && each->isVisible(); });
    return shown == windows.end() ? nullptr : *shown;
}

SessionAnswers::SessionAnswers()
{
    // A modal box runs an event loop of its own while its caller waits. The timer still fires in
    // that loop, which is how the box gets closed.
    QObject::connect(&m_watch, &QTimer::timeout, &m_watch, [this] { acknowledgeNotice(); });
    m_watch.start(1);
}

// Recognises a notice by its label lbText; other modal windows are left alone. The text is copied
// before OK is pressed, since the notice may be gone afterwards. The error is caught here because
// an exception must not escape into Qt's event handling.
void SessionAnswers::acknowledgeNotice()
{
    const QWidget *notice = QApplication::activeModalWidget();
    const auto *text = notice ? notice->findChild<QLabel *>(u"lbText"_s) : nullptr;
    if (!text)
        return;
    const Box box{.text = text->text(), .title = notice->windowTitle()};
    press(notice, u"cmdOK"_s);
    try {
        ask(box);
    } catch (const Error &) {
        // failures() names it
    }
}

QString SessionAnswers::saveFile(const FileChoice &choice)
{
    // A filter such as "Text|*.txt" has the pattern as its second part; without the star, ".txt"
    // is left to append to the name.
    const QString extension = choice.filter.section(u'|', 1, 1).mid(1); // which the real box adds
    return cancelsFileBoxes ? QString() : saved.filePath(choice.name + extension);
}

QString SessionAnswers::folder(const FileChoice &)
{
    return cancelsFileBoxes ? QString() : saved.path();
}

RunningProgram::RunningProgram(const QString &siteLocation, const clsUser &contact)
{
    QCoreApplication::setApplicationName(u"Zarvello"_s);
    QCoreApplication::setApplicationVersion(u"8.0.0"_s);
    // Tests close windows while they go on running, and the last one closed must not end the
    // application.
    QGuiApplication::setQuitOnLastWindowClosed(false);
    registerLibraries();
    setDialogs(&answers);

    // The settings have to be stored, and the answers registered, before startUp(), which fails
    // the whole test program if it returns false.
    const QString section = u"Environment"_s;
    store.setText(section, u"Site61"_s, ScrambleSiteValue(siteLocation));
    store.setText(section, u"UserName"_s, contact.sName);
    store.setText(section, u"UserCompany"_s, contact.sCompanyName);
    store.setText(section, u"UserEmailAddress"_s, contact.sEmailAddress);
    if (!startUp(program, mainWindow, {}))
        qFatal("The program does not start: %s", qPrintable(answers.failures().join(u'\n')));
    mainWindow.show();
}

RunningProgram::RunningProgram(const QString &capture)
    : RunningProgram(CaptureFacts::of(capture).siteLocation(), Session::of(capture).user)
{
}

RunningProgram::~RunningProgram()
{
    // The window is closed and pending deletions are carried out while the members, among them the
    // program and the answers, still exist.
    if (QWidget *open = window())
        open->close();
    deletePending();
}

bool RunningProgram::load(const QString &log)
{
    // The program gets a copy in a temporary folder, so the sample itself stays unchanged. Its
    // path has to be set before the click that starts loading. The result tells whether the window
    // came up and became active.
    const QString copy = m_captures.filePath(QFileInfo(log).fileName());
    writeWholeFile(copy, readWholeFile(log));
    if (!activate(&mainWindow))
        return false;
    program.state.glbCmdLineFile = copy;
    clickOn(control<QAbstractButton>(&mainWindow, u"cmd_loadLOG"_s));
    return activate(window());
}

bool RunningProgram::loadSample(const QString &capture)
{
    CaptureFacts::of(capture).prepare(answers);
    // value(0) gives an empty entry if the session has no answers, so nothing more is expected
    // then. The box must be announced before load(), during which it appears.
    const QString firstBox = Session::of(capture).answers.value(0).text;
    if (firstBox.contains(u"are not supported"))
        answers.expect(firstBox);
    return load(testData(u"logs/%1.log"_s.arg(capture)));
}

QWidget *RunningProgram::window() const
{
    return shownWindow(u"frmRlsFBP"_s);
}

// No value means that the control is not visible, while an empty string means that it is visible
// without text or selection. Menu items are searched separately because a QAction is not a widget.
// A list gives its selected entry, a group box its title.
std::optional<QString> RunningProgram::text(const QString &name) const
{
    if (!window())
        return {};
    if (name == window()->objectName())
        return window()->windowTitle();
    if (const auto *item = window()->findChild<QAction *>(name); item && item->isVisible())
        return item->text();
    const QWidget *shown = window()->findChild<QWidget *>(objectNameOf(name));
    if (!shown || !shown->isVisible())
        return {};
    if (const auto *list = qobject_cast<const QListWidget *>(shown))
        return list->selectedItems().isEmpty() ? QString() : list->selectedItems().first()->text();
    if (const auto *lines = qobject_cast<const QPlainTextEdit *>(shown))
        return lines->toPlainText();
    return shown->property(qobject_cast<const QGroupBox *>(shown) ? "title" : "text").toString();
}

template <class Control> Control *RunningProgram::usable(const QString &name) const
{
    auto *found = activate(window()) ? window()->findChild<Control *>(objectNameOf(name)) : nullptr;
    return found && found->isVisible() && found->isEnabled() ? found : nullptr;
}

bool RunningProgram::play(const Session::Step &step)
{
    switch (step.kind) {
    case Session::Step::Choose:
        return choose(step.control, step.text);
    case Session::Step::Type:
        return enter(step.control, step.text);
    case Session::Step::Features:
        return keepFeatures(step.features);
    default:
        // A check box that is already checked counts as done, since another click would clear it.
        // For other buttons the cast gives null and the click follows.
        const auto *box = usable<QCheckBox>(step.control);
        return (box && box->isChecked()) || click(step.control);
    }
}

bool RunningProgram::choose(const QString &list, const QString &entry)
{
    auto *entries = usable<QListWidget>(list);
    const QListWidgetItem *item = entries ? entries->findItems(entry, Qt::MatchExactly).value(0) : nullptr;
    if (!item)
        return false;
    // The rectangle of an item is relative to the visible part of the list, so the item is
    // scrolled into view before its centre is taken.
    entries->scrollToItem(item);
    clickAt(entries->viewport(), entries->visualItemRect(item).center());
    return true;
}

bool RunningProgram::typeInto(const QString &box, const QString &keys)
{
    auto *edit = usable<QLineEdit>(box);
    if (!edit)
        return false;
    edit->setFocus();
    // The old text is selected so that the first key replaces it. Empty keys would type nothing
    // and leave it there, hence the Delete.
    QTest::keySequence(edit, QKeySequence::SelectAll);
    if (keys.isEmpty())
        QTest::keyClick(edit, Qt::Key_Delete);
    QTest::keyClicks(edit, keys);
    return true;
}

bool RunningProgram::enter(const QString &box, const QString &keys)
{
    if (!typeInto(box, keys))
        return false;
    // Moves the focus away, so that the box is left as it is when a user goes on to the next
    // control.
    find(u"cmdPreView"_s)->setFocus();
    return true;
}

bool RunningProgram::click(const QString &button)
{
    auto *found = usable<QAbstractButton>(button);
    if (found)
        clickOn(found);
    return found;
}

bool RunningProgram::chooseMenuItem(const QString &item)
{
    auto *found = usable<QAction>(item);
    if (found)
        found->trigger();
    return found;
}

// Clicks only the rows whose check mark differs from the wish, and confirms with OK in any case.
// The result is true only if each number was found: for {5, 9} with just 5 in the list, kept is 1
// against a size of 2. A number given twice fails in the same way.
bool RunningProgram::keepFeatures(const QList<int> &numbers)
{
    QWidget *dialog = click(u"cmdOptionalSelect"_s) ? shownWindow(u"frmOptionalChoices"_s) : nullptr;
    if (!activate(dialog))
        return false;
    auto *features = control<QTreeWidget>(dialog, u"lstOptions"_s);
    int kept = 0;
    for (int row = 0; row < features->topLevelItemCount(); ++row) {
        const QTreeWidgetItem *feature = features->topLevelItem(row);
        const bool wanted = numbers.contains(feature->text(0).toInt());
        features->scrollToItem(feature);
        if (wanted != (feature->checkState(0) == Qt::Checked))
            clickAt(features->viewport(), features->visualItemRect(feature).center());
        kept += wanted;
    }
    clickOn(control<QAbstractButton>(dialog, u"OKButton"_s));
    return kept == numbers.size();
}

// Runs of white space become one space and blank lines are dropped, so comparisons do not depend
// on the layout of the report.
QStringList RunningProgram::report(int index) const
{
    QStringList lines;
    for (const QString &paragraph : find<QTextEdit>(u"rchReport_%1"_s.arg(index))->toPlainText().split(u'\n'))
        if (const QString line = paragraph.simplified(); !line.isEmpty())
            lines.append(line);
    return lines;
}

// Searches the folder that saveFile() and folder() hand to the program, so it finds what the
// program saved there.
QStringList RunningProgram::savedFiles(const QString &pattern) const
{
    QStringList paths;
    for (const QFileInfo &file : QDir(answers.saved.path()).entryInfoList({pattern}, QDir::Files))
        paths.append(file.filePath());
    return paths;
}
