#pragma once

#include "platform/export.h"

#include <functional>
#include <memory>
#include <QApplication>
#include <QMainWindow>
#include <QPointer>

class QPushButton;

/// What holds for all windows of the program.
///
/// Colours: they are light, also on a dark desktop. Many texts have colours that mean something, and none of them could
/// be read on a dark ground.
///
/// Input: a window that has been hidden takes no key, click or close request any more, and one behind a modal window no
/// shortcut. On a busy machine or a remote screen they are still on their way when the window goes.
///
/// Errors: it is the last net for an Error that a handler let through. It shows it, and the program goes on.
class PLATFORM_EXPORT Application : public QApplication {
    Q_OBJECT
public:
    Application(int &argc, char **argv);
    bool notify(QObject *receiver, QEvent *event) override;
};

enum class CloseReason { User = 0, Code = 1, System = 2 };

/// Deletes a window or a component once no handler can be waiting in it for an answer or an event any more: when the
/// program is back in its outermost event loop. deleteLater() alone deletes it under a handler that waits in a box,
/// when a timer or a line closes the window from inside the box's event loop.
PLATFORM_EXPORT void deleteWhenIdle(QObject *object);

/// Every window of the system. It opens in the middle of the screen unless it was given another place.
class PLATFORM_EXPORT FormWindow : public QMainWindow {
    Q_OBJECT
public:
    /// Builds the controls, no more.
    explicit FormWindow(QWidget *owner = nullptr, Qt::WindowFlags flags = {});
    ~FormWindow() override;

    /// What the window does when it is loaded; FormSlot calls it before anything shows.
    virtual void opened() { }

    /// Enter presses it, unless a button has the focus: that one takes Enter itself.
    void setDefaultButton(QPushButton *button);
    /// Esc presses it.
    void setCancelButton(QPushButton *button);

    /// Returns when the window is hidden or unloaded; at once when it is already gone.
    void showModal();

    /// The window goes for good, and what it has opened with it; the questions among that stay unanswered. It is
    /// deleted when none of its handlers waits any more. False: the window refused, and nothing changed.
    bool unload(CloseReason reason = CloseReason::Code);

    void setVisible(bool visible) override;

Q_SIGNALS:
    void unloaded(CloseReason reason);
    /// The focus went to another control of this window.
    void lostFocus(QWidget *control);
    /// The status tip of the control under focus or pointer.
    void hint(const QString &text);

protected:
    virtual bool queryUnload(CloseReason) { return true; }

    void hideEvent(QHideEvent *event) override;
    void closeEvent(QCloseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    bool event(QEvent *event) override;

private:
    void followFocus(QWidget *old, QWidget *now);

    struct Data;
    std::unique_ptr<Data> d;
};

/// Holds at most one window of a kind.
template <class Form> class FormSlot {
public:
    FormSlot() = default;
    ~FormSlot()
    {
        if (QCoreApplication::instance()) // widgets cannot be deleted after the application
            delete m_form->data();
    }
    FormSlot(const FormSlot &) = delete;
    FormSlot &operator=(const FormSlot &) = delete;

    /// nullptr: not loaded.
    Form *get() const { return *m_form; }

    /// Opens the window hidden unless it is loaded already; nullptr: it unloaded itself.
    template <class... Arguments> Form *load(Arguments &&...arguments)
    {
        const auto kept = m_form; // stays when the slot itself goes meanwhile
        if (!*kept) {
            // A window that fails while it opens is not loaded.
            auto opening = std::make_unique<Form>(std::forward<Arguments>(arguments)...);
            Form *form = opening.get();
            *kept = form;
            QObject::connect(form, &FormWindow::unloaded, form, [kept, form] {
                if (*kept == form)
                    kept->clear();
            });
            form->opened();
            opening.release();
        }
        return *kept;
    }

    /// False: the window refused.
    bool unload(CloseReason reason = CloseReason::Code) { return !get() || get()->unload(reason); }

private:
    std::shared_ptr<QPointer<Form>> m_form = std::make_shared<QPointer<Form>>();
};

/// The window that a new box or window belongs to. Without an owner it could hide behind the window that waits for it,
/// and a modal one would block it.
PLATFORM_EXPORT QWidget *windowInFront();

/// Brings a window to the front; false when it is not open.
PLATFORM_EXPORT bool activateIfOpen(QWidget *window);

/// Gives a window this place, or the nearest one and as much of its size as the screen shows with the window's frame.
PLATFORM_EXPORT void placeOnScreen(QWidget &window, const QRect &place);

/// The controls of the window scroll where the screen is too small for them.
PLATFORM_EXPORT void letControlsScroll(QMainWindow &window);

/// The control keeps its room while it is hidden, so that nothing around it moves.
PLATFORM_EXPORT void keepRoom(QWidget *control, bool keeps = true);

/// While it lives the program's windows take no input. Nothing greys, and the window has the focus again at the end.
class PLATFORM_EXPORT InputBlock {
public:
    explicit InputBlock(QWidget *window);
    ~InputBlock();
    InputBlock(const InputBlock &) = delete;
    InputBlock &operator=(const InputBlock &) = delete;

private:
    QPointer<QWidget> m_window;
    std::unique_ptr<QWidget> m_block;
};

/// Another pointer while it lives.
class PLATFORM_EXPORT Pointer {
public:
    explicit Pointer(Qt::CursorShape shape = Qt::WaitCursor);
    ~Pointer();
    Pointer(const Pointer &) = delete;
    Pointer &operator=(const Pointer &) = delete;
};

/// Runs events until it is done (true) or the time is over (false). -1: no limit; 0: runs the waiting events once.
PLATFORM_EXPORT bool waitFor(const std::function<bool()> &done, int milliseconds = -1);

constexpr int pixels(int twips)
{
    return twips / 15;
}
