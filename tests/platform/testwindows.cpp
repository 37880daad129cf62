/*
 * Runs the window classes of the platform through situations where events, closing and modal loops
 * meet. A slot loads a form, the form is shown and then unloaded, and the tests check what the
 * slot, the signals and the focus say at each stage. Much of what they check happens inside a
 * nested event loop, so timers are started before the blocking call and fire while it runs. An
 * unloaded form leaves its slot at once but is deleted only later by the event loop, which is why
 * QPointer watches it. Input goes either straight to a widget or through the window handle, where
 * modality and blocking take effect.
 */
#include "platform/error/error.h"
#include "platform/windows/grid.h"
#include "platform/windows/windows.h"
#include "tests/support/preparedanswers.h"

#include <QCheckBox>
#include <QComboBox>
#include <QElapsedTimer>
#include <QLineEdit>
#include <QListWidget>
#include <QMenuBar>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QShortcutEvent>
#include <QSignalSpy>
#include <QSpinBox>
#include <QTest>
#include <QTimer>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

namespace {

// The form that most tests use: two lines, a default button and a cancel button. With closesItself
// it unloads while it is still being opened, so that loading it yields no form.
class Form : public FormWindow {
public:
    explicit Form(bool closesItself = false)
        : m_closesItself(closesItself)
    {
        // The controls have no parent here. The layout and setCentralWidget hand them to the form,
        // which deletes them, so the public pointers below are valid only as long as the form is.
        auto *controls = new QWidget;
        auto *layout = new QVBoxLayout(controls);
        setCentralWidget(controls);
        layout->addWidget(first = new QLineEdit);
        layout->addWidget(second = new QLineEdit);
        layout->addWidget(ok = new QPushButton(u"OK"_s));
        layout->addWidget(cancel = new QPushButton(u"Cancel"_s));
        setDefaultButton(ok);
        setCancelButton(cancel);
    }

    // Appends a control behind the Cancel button. The layout gives it to the central widget, so
    // the caller must not delete the pointer that it gets.
    template <class Control> Control *add()
    {
        auto *control = new Control;
        centralWidget()->layout()->addWidget(control);
        return control;
    }

    void opened() override
    {
        if (m_closesItself)
            unload();
    }

    QLineEdit *first;
    QLineEdit *second;
    QPushButton *ok;
    QPushButton *cancel;
    // Decides whether the form may close. By default it agrees, and a test replaces it to refuse,
    // to record the reasons or to unload again during the question.
    std::function<bool(CloseReason)> mayClose = [](CloseReason) { return true; };

protected:
    bool queryUnload(CloseReason reason) override { return mayClose(reason); }

private:
    bool m_closesItself;
};

/// Closes itself when it shows, or cannot even open.
class BriefForm : public FormWindow {
public:
    // With fails the error leaves opened(), so the form never gets as far as being shown. Without
    // it the form opens and unloads itself in its show event.
    explicit BriefForm(bool fails)
        : m_fails(fails)
    {
    }

    void opened() override
    {
        if (m_fails)
            throw Error(Error::DatabaseNotUsable);
    }

protected:
    void showEvent(QShowEvent *) override { unload(); }

private:
    bool m_fails;
};

// Leaves the form active with the focus in its first line, which the focus checks take as their
// starting point. A failed QVERIFY returns from this helper only, so the calling test goes on,
// though it counts as failed.
void open(Form &form)
{
    form.show();
    QVERIFY(QTest::qWaitForWindowActive(&form));
    form.first->setFocus();
}

/// Keys and clicks on their way through the window system, which a modal window stops.
void type(QWidget &window, Qt::Key key)
{
    // The handle exists only after the window has been shown, so open() or a modal loop has to
    // come first.
    QTest::keyClick(window.windowHandle(), key);
    QCoreApplication::processEvents();
}

}

class TestWindows : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void unloadFromOwnButton();
    void refusedUnload();
    void closedWhileOpening();
    void slotGoesFirst();
    void showModal();

    void keys_data();
    void keys();
    void lostFocus();
    void keyForADisabledButton();
    void hints();

    void inputForHiddenWindow();
    void acceleratorsInARow();
    void closedBehindItsQuestion();
    void inputBlock();
    void waits();
    void errorInHandler();

    void grid();
    void closedWindowOwnsNothing();
    void secondBoxHasOwnerOfFirst();
};

// The form is unloaded by the click of its own button, while the signal is still being delivered.
// Deleting it at once would pull the button away from under its own handler.
void TestWindows::unloadFromOwnButton()
{
    FormSlot<Form> slot;
    Form *old = slot.load();
    // Loading a filled slot returns the form that it already has, and loading alone does not show
    // it.
    QCOMPARE(slot.load(), old);
    QVERIFY(!old->isVisible());
    // The slot is empty as soon as unload() returns, so the same handler can load and show a
    // successor while the old form still exists.
    connect(old->ok, &QPushButton::clicked, old, [&] {
        slot.unload();
        QVERIFY(!slot.get());
        slot.load()->show();
    });
    const QPointer<Form> watched(old);
    old->show();
    old->ok->click();
    QVERIFY(watched); // deleted later
    QVERIFY(slot.get() && slot.get() != old && slot.get()->isVisible());
    // The retries run the event loop, and only there does the postponed deletion take place. The
    // new form must not go with the old one.
    QTRY_VERIFY(!watched);
    QVERIFY(slot.get());
}

void TestWindows::refusedUnload()
{
    FormSlot<Form> slot;
    Form *form = slot.load();
    form->show();
    QList<CloseReason> reasons;
    QSignalSpy unloaded(form, &FormWindow::unloaded);
    // The inner unload() returns false, so the negation lets the outer one pass. Had the inner
    // call asked as well, reasons would hold more than one entry and the calls would nest without
    // end.
    form->mayClose = [&](CloseReason reason) {
        reasons.append(reason);
        return !form->unload(); // asked again during the question: refused, and not asked twice
    };
    QVERIFY(slot.unload());
    QCOMPARE(reasons, {CloseReason::Code});
    QCOMPARE(unloaded.size(), 1);

    form = slot.load();
    form->show();
    // A refusal holds for both ways of closing: through the slot and through close() of the
    // widget. The form stays in its slot and stays visible.
    form->mayClose = [](CloseReason) { return false; };
    QVERIFY(!slot.unload());
    QVERIFY(!form->close());
    QVERIFY(slot.get() == form && form->isVisible());
}

void TestWindows::closedWhileOpening()
{
    FormSlot<Form> slot;
    // The argument reaches the constructor of the form, which then unloads itself in opened(). The
    // slot reports null instead of a form that is about to be deleted, and unloading the empty
    // slot counts as success.
    QVERIFY(!slot.load(true));
    QVERIFY(!slot.get());
    QVERIFY(slot.unload());
    QVERIFY(slot.load(false));

    FormSlot<BriefForm> brief;
    // The error passes through load() to the caller, and the slot stays empty instead of keeping a
    // half-opened form.
    QVERIFY_THROWS_EXCEPTION(Error, brief.load(true));
    QVERIFY(!brief.get());
    // The form unloads while it is being shown, so showModal() has to notice that and return.
    // Otherwise the test would hang here.
    brief.load(false)->showModal();
    QVERIFY(!brief.get());
}

void TestWindows::slotGoesFirst()
{
    auto slot = std::make_unique<FormSlot<Form>>();
    const QPointer<Form> form(slot->load());
    // The deletion is still pending when the slot goes away in the next line. It must neither
    // depend on the slot nor reach back into it.
    form->unload();
    slot.reset();
    QTRY_VERIFY(!form);
}

void TestWindows::showModal()
{
    FormSlot<Form> slot;
    Form *form = slot.load();
    // Has to be set up before showModal(), which blocks; the timer fires inside its loop. Hiding
    // ends the loop but does not unload, so the slot keeps the form, and its modality is back to
    // what it was.
    QTimer::singleShot(0, form, [form] { form->hide(); });
    form->showModal();
    QCOMPARE(slot.get(), form);
    QCOMPARE(form->windowModality(), Qt::NonModal);

    QTimer::singleShot(0, form, [form] {
        QCOMPARE(QApplication::activeModalWidget(), form);
        form->unload();
    });
    form->showModal();
    QVERIFY(!slot.get());

    // The unloaded form still exists here, because no event loop has run since. Showing it modally
    // must return at once, as nothing would be left to end its loop.
    form = slot.load();
    form->unload();
    form->showModal(); // already gone
}

void TestWindows::keys_data()
{
    // The column holds functions instead of widgets, because a control can be made only once the
    // form of its row exists.
    QTest::addColumn<std::function<QWidget *(Form &)>>("control");
    // Names the button that Return must press: the default button, the focused button itself, or
    // none where the control needs Return for its own text.
    QTest::addColumn<QString>("enterPresses");
    using Pick = std::function<QWidget *(Form &)>;
    QTest::newRow("line") << Pick([](Form &form) { return form.first; }) << u"ok"_s;
    QTest::newRow("button") << Pick([](Form &form) { return form.add<QPushButton>(); }) << u"itself"_s;
    QTest::newRow("check box") << Pick([](Form &form) { return form.add<QCheckBox>(); }) << u"ok"_s;
    QTest::newRow("drop-down list") << Pick([](Form &form) { return form.add<QComboBox>(); }) << u"ok"_s;
    QTest::newRow("list") << Pick([](Form &form) { return form.add<QListWidget>(); }) << u"ok"_s;
    QTest::newRow("spin box") << Pick([](Form &form) { return form.add<QSpinBox>(); }) << u"ok"_s;
    QTest::newRow("long text") << Pick([](Form &form) { return form.add<QPlainTextEdit>(); }) << u"nothing"_s;
}

void TestWindows::keys()
{
    QFETCH(std::function<QWidget *(Form &)>, control);
    QFETCH(QString, enterPresses);
    Form form;
    QWidget *focused = control(form);
    QStringList pressed;
    connect(form.ok, &QPushButton::clicked, &form, [&] { pressed.append(u"ok"_s); });
    connect(form.cancel, &QPushButton::clicked, &form, [&] { pressed.append(u"cancel"_s); });
    if (auto *button = qobject_cast<QPushButton *>(focused))
        connect(button, &QPushButton::clicked, &form, [&] { pressed.append(u"itself"_s); });
    open(form);
    focused->setFocus();

    QTest::keyClick(focused, Qt::Key_Return);
    // Takes the entry of Return out of the list, so that after Escape only cancel may be left. A
    // Return that pressed two buttons would leave its second entry behind and fail below.
    QCOMPARE(pressed.isEmpty() ? u"nothing"_s : pressed.takeFirst(), enterPresses);
    QTest::keyClick(focused, Qt::Key_Escape);
    QCOMPARE(pressed, QStringList(u"cancel"_s));
    QCOMPARE(QApplication::focusWidget(), focused);
}

// Focus that goes to a box or to the menu bar and comes back does not count as lost. The signal
// comes only when another control of the form takes over.
void TestWindows::lostFocus()
{
    Form form;
    QMenu *menu = form.menuBar()->addMenu(u"&File"_s);
    menu->addAction(u"&Exit"_s);
    open(form);
    QStringList events;
    connect(&form, &FormWindow::lostFocus, &form,
        [&](QWidget *control) { events.append(control == form.first ? u"first"_s : u"other"_s); });
    connect(form.ok, &QPushButton::clicked, &form, [&] { events.append(u"click"_s); });

    // Closes the box from inside its own loop, as ask() returns only then. The wait after it lets
    // the focus come back to the first line.
    QTimer::singleShot(0, &form, [] { QApplication::activeModalWidget()->close(); });
    dialogs().ask({.text = u"A box"_s});
    QTRY_COMPARE(QApplication::focusWidget(), form.first);
    form.menuBar()->setFocus(Qt::MenuBarFocusReason);
    form.first->setFocus();
    QCOMPARE(events, QStringList());

    // The menu bar has the focus when the button is clicked, yet the line that had it before is
    // reported. That comes ahead of the click, so a click handler can rely on what the lostFocus
    // handler has done.
    form.menuBar()->setFocus(Qt::MenuBarFocusReason);
    QTest::mouseClick(form.ok, Qt::LeftButton);
    QCOMPARE(events, QStringList({u"first"_s, u"click"_s}));
}

/// The next press of the key that has disabled its button is not for the button behind that.
void TestWindows::keyForADisabledButton()
{
    Form form;
    open(form);
    form.ok->setFocus();
    connect(form.ok, &QPushButton::clicked, form.ok, [&] { form.ok->setEnabled(false); });
    const QSignalSpy cancelled(form.cancel, &QPushButton::clicked);
    // The first Space clicks OK and disables it. The second Space and the Return then find no
    // enabled OK, and neither may fall through to Cancel.
    for (const Qt::Key key : {Qt::Key_Space, Qt::Key_Space, Qt::Key_Return})
        type(form, key);
    QVERIFY(!form.ok->isEnabled());
    QCOMPARE(cancelled.size(), 0);
    // The keyboard still works after that: Tab moves on to the first line.
    type(form, Qt::Key_Tab);
    QCOMPARE(QApplication::focusWidget(), form.first);
}

void TestWindows::hints()
{
    Form form;
    form.second->setStatusTip(u"The second line"_s);
    QSignalSpy hint(&form, &FormWindow::hint);
    open(form);
    form.second->setFocus();
    // The earliest hint must already be that of the second line, so focusing the first line in
    // open(), which has no status tip, may not send one. Taking it out leaves the list empty for
    // the mouse events below.
    QCOMPARE(hint.takeFirst().constFirst(), u"The second line"_s);

    // Made by hand, so that the result does not depend on where the mouse pointer is. Entering
    // sends the tip and leaving sends an empty text, which clears it.
    QEnterEvent enter({}, {}, {});
    QCoreApplication::sendEvent(form.second, &enter);
    QEvent leave(QEvent::Leave);
    QCoreApplication::sendEvent(form.second, &leave);
    QCOMPARE(hint.size(), 2);
    QCOMPARE(hint.at(0).constFirst(), u"The second line"_s);
    QCOMPARE(hint.at(1).constFirst(), QString());
}

/// A second Esc may be on its way when the first one closes the window.
void TestWindows::inputForHiddenWindow()
{
    Form form;
    open(form);
    int pressed = 0;
    // Hides the form but does not unload it, so its window handle is still there to take the
    // second Escape and the click. Neither may count.
    connect(form.cancel, &QPushButton::clicked, &form, [&] {
        ++pressed;
        form.hide();
    });
    type(form, Qt::Key_Escape);
    type(form, Qt::Key_Escape);
    QTest::mouseClick(form.windowHandle(), Qt::LeftButton, {}, form.cancel->geometry().center());
    QCOMPARE(pressed, 1);
}

/// The second one must not reach its button behind the box that the first one opens.
void TestWindows::acceleratorsInARow()
{
    Form form;
    form.ok->setText(u"&OK"_s);
    form.cancel->setText(u"&Cancel"_s);
    open(form);
    QStringList events;
    connect(form.ok, &QPushButton::clicked, &form, [&] {
        // The box stays open for 200 ms, long enough for the timer below with its 0 ms to fire
        // inside the loop of the box.
        QTimer::singleShot(200, &form, [] { QApplication::activeModalWidget()->close(); });
        QTimer::singleShot(0, &form, [&] {
            // Sent directly to the button, past the modal check of the window system. The form has
            // to drop it by itself, and may not keep it for after the box either.
            QShortcutEvent late(form.cancel->shortcut(), 0); // as on a screen, until the box is in front
            QApplication::sendEvent(form.cancel, &late);
        });
        dialogs().ask({.text = u"A box"_s});
        events.append(u"box closed"_s);
    });
    connect(form.cancel, &QPushButton::clicked, &form, [&] { events.append(u"cancelled"_s); });
    QTest::keyClick(form.windowHandle(), Qt::Key_O, Qt::AltModifier);
    QTest::qWait(150); // a late click would come now
    QCOMPARE(events, QStringList(u"box closed"_s));
}

/// The line drops, and a timer closes the window that waits for an answer.
void TestWindows::closedBehindItsQuestion()
{
    FormSlot<Form> slot;
    const QPointer<Form> form(slot.load());
    open(*form);
    Answer answer{};
    bool waited = false;
    connect(form->ok, &QPushButton::clicked, form, [&] {
        // Fires in the loop of the question, so the form is unloaded while its own click handler
        // is still waiting for the answer. The question then has to end by itself, with No.
        QTimer::singleShot(0, this, [&] { slot.unload(); });
        answer = dialogs().ask({.text = u"Discard?"_s, .buttons = Buttons::YesNo});
        // Runs the event loop for 50 ms in a condition that never comes true, to give a deletion
        // the chance to happen too early. The form has to survive that, as its handler is still
        // running.
        waitFor([] { return false; }, 50);
        waited = !form.isNull();
        // Showing the unloaded form again must not bring it back. It still has to be destroyed, or
        // the outermost loop would not end.
        if (form)
            form->show();
    });
    // Started by a timer so that the handler runs within the outermost loop. That loop ends only
    // with the destruction of the form, which can follow once the handler has returned.
    QTimer::singleShot(0, form->ok, &QPushButton::click);
    QEventLoop outermost;
    connect(form, &QObject::destroyed, &outermost, &QEventLoop::quit);
    outermost.exec();
    QCOMPARE(answer, Answer::No);
    QVERIFY(waited);
}

void TestWindows::inputBlock()
{
    Form form;
    open(form);
    {
        // Holds back input for the form until the end of this scope. The form is not disabled for
        // it, as that would take the focus away from its line.
        const InputBlock block(&form);
        type(form, Qt::Key_A);
        QVERIFY(form.isEnabled());
        QCOMPARE(QApplication::focusWidget(), form.first);

        // A question in the meantime takes its answer.
        QTimer::singleShot(50, &form, [] { type(*QApplication::activeModalWidget(), Qt::Key_Escape); });
        QCOMPARE(dialogs().ask({.text = u"?"_s, .buttons = Buttons::YesNo}), Answer::No);
        // The block is still in force after the question has closed.
        type(form, Qt::Key_B);
    }
    QVERIFY(QTest::qWaitForWindowActive(&form));
    type(form, Qt::Key_C);
    // Only the key from after the block arrives. The A and B are dropped, not kept and delivered
    // later, or the text would be longer.
    QCOMPARE(form.first->text(), u"c"_s);
}

void TestWindows::waits()
{
    bool ran = false;
    QTimer::singleShot(0, this, [&] { ran = true; });
    // Even with a limit of 0 ms, events that are already due are handled before the wait gives up.
    QVERIFY(waitFor([&] { return ran; }, 0));
    QElapsedTimer clock;
    clock.start();
    QVERIFY(!waitFor([] { return false; }, 60));
    // Five milliseconds less than the limit, because timers may fire slightly early.
    QVERIFY(clock.elapsed() >= 55);

    // The outer wait is over first, but returns only after the inner one.
    QStringList ended;
    bool outer = false;
    bool inner = false;
    // This handler runs inside the outer wait. Its own wait lasts 60 ms, while the condition of
    // the outer one is met almost at once. The outer call lies below it on the stack and cannot
    // return first, so the order is inner, then outer.
    QTimer::singleShot(0, this, [&] {
        QTimer::singleShot(0, this, [&] { outer = true; });
        QTimer::singleShot(60, this, [&] { inner = true; });
        QVERIFY(waitFor([&] { return inner; }, 5000));
        ended.append(u"inner"_s);
    });
    QVERIFY(waitFor([&] { return outer; }, 5000));
    ended.append(u"outer"_s);
    QCOMPARE(ended, QStringList({u"inner"_s, u"outer"_s}));
}

void TestWindows::errorInHandler()
{
    PreparedAnswers answers;
    setDialogs(&answers);
    // The error thrown in the timer handler has to end up as this box, with its number and text.
    // It does not come out of waitFor(), which goes on and returns true.
    answers.expect(u"Error #286\rUnable to read"_s);
    bool thrown = false;
    const auto fail = [&] {
        thrown = true;
        throw Error::own(286, u"Unable to read"_s);
    };
    QTimer::singleShot(0, this, fail);
    QVERIFY(waitFor([&] { return thrown; }, 5000));
    QCOMPARE(answers.failures(), QStringList());

    thrown = false;
    // No further box is expected, so showing the error fails in turn. That counts as one failure
    // and must not end the program or the wait.
    QTimer::singleShot(0, this, fail); // now the box fails, too
    QVERIFY(waitFor([&] { return thrown; }, 5000));
    QCOMPARE(answers.failures().size(), 1);
    // The answers are a local object, so they are taken out before it goes.
    setDialogs(nullptr);
}

void TestWindows::grid()
{
    QWidget window;
    Grid grid(1, 1, &window);
    grid.move(10, 20);
    grid.resize(500, 300);
    grid.setSize(3, 4);
    // The last cell of the grid, in a column that is then hidden. Hiding must not lose its text.
    grid.setText(2, 3, u"data"_s);
    grid.setColumnHidden(3, true);
    window.show();
    QCOMPARE(grid.text(2, 3), u"data"_s);

    QSignalSpy entered(&grid, &Grid::enterCell);
    QTest::mouseClick(grid.viewport(), Qt::LeftButton, {}, grid.visualItemRect(grid.item(0, 1)).center());
    QCOMPARE(entered.size(), 0); // fixed
    QTest::mouseClick(grid.viewport(), Qt::LeftButton, {}, grid.visualItemRect(grid.item(1, 1)).center());
    // The click has already entered this cell, so setting it again sends nothing. Only the step to
    // row 2 adds a second entry.
    grid.setCurrentCell(1, 1);
    grid.setCurrentCell(2, 1);
    QCOMPARE(entered, QList<QVariantList>({{1, 1}, {2, 1}}));

    // Shrinking throws the cells away, so the grown grid is empty at the same place. Neither
    // change counts as entering a cell.
    grid.setSize(1, 1);
    grid.setSize(3, 4);
    QCOMPARE(grid.text(2, 3), QString());
    QCOMPARE(entered.size(), 2);
}

/// A box that belonged to it would be deleted with it.
void TestWindows::closedWindowOwnsNothing()
{
    Form behind;
    open(behind);
    FormSlot<Form> slot;
    Form *closed = slot.load();
    open(*closed);
    slot.unload();
    // The unloaded form still exists, as its deletion waits for the event loop, and it is the
    // active window again. The owner for a box must nevertheless be the form behind it.
    QApplication::setActiveWindow(closed); // as on a screen, where the word of the change comes later
    QCOMPARE(QApplication::activeWindow(), closed);
    QCOMPARE(windowInFront(), &behind);
}

/// Another owner would come up with the box and cover the window that the user works in.
void TestWindows::secondBoxHasOwnerOfFirst()
{
    Form forms[2];
    for (Form &form : forms)
        open(form);
    // Both forms take their turn, so an answer that is simply the form opened last would fail for
    // the first one.
    for (Form &owner : forms) {
        owner.activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&owner));
        QApplication::setActiveWindow(nullptr); // as after the first box, until the window manager answers
        QCOMPARE(windowInFront(), &owner);
    }
}

int main(int argc, char **argv)
{
    Application application(argc, argv);
    // Tests hide and close their only window and go on waiting afterwards. Quitting with the last
    // window would end those loops early.
    Application::setQuitOnLastWindowClosed(false);
    TestWindows test;
    return QTest::qExec(&test, argc, argv);
}

#include "testwindows.moc"
