#include "platform/windows/windows.h"

#include "platform/boxes/boxes.h"
#include "platform/error/error.h"

#include <QAbstractButton>
#include <QAbstractEventDispatcher>
#include <QDeadlineTimer>
#include <QEventLoop>
#include <QScreen>
#include <QScrollArea>
#include <QScrollBar>
#include <QShortcutEvent>
#include <QThread>
#include <QTimer>
#include <QWindow>

using namespace Qt::StringLiterals;

namespace {

/// Waits look at their condition at least this often, for what changes without an event.
constexpr int LookEvery = 10;

bool isInput(const QEvent &event)
{
    constexpr QEvent::Type types[] = {QEvent::KeyPress, QEvent::KeyRelease, QEvent::MouseButtonPress,
        QEvent::MouseButtonDblClick, QEvent::MouseButtonRelease, QEvent::Close};
    return std::ranges::find(types, event.type()) != std::end(types);
}

const QWindow *windowOf(const QObject *control)
{
    while (control && !control->isWidgetType())
        control = control->parent();
    return control ? static_cast<const QWidget *>(control)->window()->windowHandle() : nullptr;
}

bool isBehindModalWindow(const QWindow *window)
{
    const QWindow *modal = QGuiApplication::modalWindow();
    return window && modal && modal != window && !modal->isAncestorOf(window, QWindow::IncludeTransients);
}

QPalette lightPalette()
{
    QPalette palette(QColor(0xf4, 0xf6, 0xf9), QColor(0xe6, 0xec, 0xf3));
    palette.setColor(QPalette::Disabled, QPalette::Base, palette.color(QPalette::Window));
    palette.setColor(QPalette::Highlight, QColor(0x30, 0x8c, 0xc6));
    palette.setColor(QPalette::HighlightedText, Qt::white);
    palette.setColor(QPalette::Link, QColor(21, 70, 128));
    palette.setColor(QPalette::LinkVisited, QColor(21, 70, 128));
    return palette;
}

/// It asks for as much room as if nothing scrolled, and for that of the bar that a smaller screen makes necessary.
class ScrollingControls : public QScrollArea {
public:
    explicit ScrollingControls(QWidget *controls)
    {
        setFrameShape(NoFrame);
        setFocusPolicy(Qt::NoFocus);
        setWidgetResizable(true);
        setWidget(controls);
    }

    QSize sizeHint() const override
    {
        const QSize all = widget()->sizeHint();
        const QSize shown = screen()->availableSize();
        return all
            + QSize(all.height() > shown.height() ? verticalScrollBar()->sizeHint().width() : 0,
                all.width() > shown.width() ? horizontalScrollBar()->sizeHint().height() : 0);
    }
};

/// A list of completions holds the keyboard for its text box, and what is typed while it closes is for that box.
bool isForBoxOfList(const QWindow *list, const QEvent &event)
{
    if (list->type() != Qt::Popup || (event.type() != QEvent::KeyPress && event.type() != QEvent::KeyRelease))
        return false;
    const QWidget *popup = list->handle() ? QWidget::find(list->winId()) : nullptr; // winId() would make one
    const QWidget *box = popup ? popup->focusProxy() : nullptr;
    return box && box->isVisible() && !isBehindModalWindow(windowOf(box));
}

/// Input for a window comes to its QWindow first.
bool comesTooLate(const QObject *receiver, const QEvent &event)
{
    if (receiver->isWindowType() && isInput(event)) {
        const auto *window = static_cast<const QWindow *>(receiver);
        return !window->isVisible() && !isForBoxOfList(window, event);
    }
    // The window that has the shortcut stays the active one until the system has brought the modal one to the front.
    return event.type() == QEvent::Shortcut && isBehindModalWindow(windowOf(receiver));
}

/// An accelerator lets the button look pressed and clicks it 100 ms later: by then its window may have been closed, or
/// a box of another command may be open.
bool clicksAtOnce(QObject *receiver, const QEvent &event)
{
    auto *button = qobject_cast<QAbstractButton *>(receiver);
    if (!button || event.type() != QEvent::Shortcut || static_cast<const QShortcutEvent &>(event).isAmbiguous())
        return false;
    if (button->isCheckable() && button->focusPolicy() & Qt::ClickFocus)
        button->setFocus();
    button->click();
    return true;
}

}

Application::Application(int &argc, char **argv)
    : QApplication(argc, argv)
{
    setPalette(lightPalette());
}

bool Application::notify(QObject *receiver, QEvent *event)
{
    if (comesTooLate(receiver, *event)) {
        event->ignore();
        return true;
    }
    try {
        if (clicksAtOnce(receiver, *event))
            return true;
        return QApplication::notify(receiver, event);
    } catch (const Error &error) {
        try {
            dialogs().ask({.text = u"Error #%1\r%2"_s.arg(QString::number(error.ownNumber()), error.description),
                .icon = Icon::Exclamation});
        } catch (const Error &) {
            // The box itself failed; there is nobody left to tell, and nothing may leave the event loop.
        }
        return true;
    }
}

void deleteWhenIdle(QObject *object)
{
    if (QThread::currentThread()->loopLevel() <= 1) {
        object->deleteLater();
        return;
    }
    QObject::connect(QAbstractEventDispatcher::instance(), &QAbstractEventDispatcher::awake, object, [object] {
        if (QThread::currentThread()->loopLevel() <= 1)
            object->deleteLater();
    });
}

void placeOnScreen(QWidget &window, const QRect &place)
{
    constexpr QSize UsualFrame(8, 36); // known only when the window is on the screen
    const QSize known = window.frameGeometry().size() - window.size();
    const QSize frame = known.isNull() ? UsualFrame : known;

    const QScreen *screen = QGuiApplication::screenAt(place.center());
    const QRect room = (screen ? screen : window.screen())->availableGeometry();
    const QSize size = (place.size() + frame).boundedTo(room.size());
    if (size - frame != window.size())
        window.resize(size - frame);
    window.move(std::clamp(place.x(), room.x(), room.right() + 1 - size.width()),
        std::clamp(place.y(), room.y(), room.bottom() + 1 - size.height()));
}

void letControlsScroll(QMainWindow &window)
{
    window.setCentralWidget(new ScrollingControls(window.takeCentralWidget()));
}

void keepRoom(QWidget *control, bool keeps)
{
    QSizePolicy policy = control->sizePolicy();
    policy.setRetainSizeWhenHidden(keeps);
    control->setSizePolicy(policy);
}

bool activateIfOpen(QWidget *window)
{
    if (!window || window->isHidden())
        return false;
    window->setWindowState(window->windowState() & ~Qt::WindowMinimized);
    window->raise();
    window->activateWindow();
    return true;
}

InputBlock::InputBlock(QWidget *window)
    : m_window(window)
    , m_block(std::make_unique<QWidget>())
{
    // A modal window that never shows: it stops input without greying anything or taking the focus.
    m_block->setAttribute(Qt::WA_DontShowOnScreen);
    m_block->setWindowModality(Qt::ApplicationModal);
    m_block->show();
}

InputBlock::~InputBlock()
{
    m_block->hide();
    if (m_window && m_window->isVisible())
        m_window->activateWindow();
}

Pointer::Pointer(Qt::CursorShape shape)
{
    QApplication::setOverrideCursor(shape);
}

Pointer::~Pointer()
{
    QApplication::restoreOverrideCursor();
}

bool waitFor(const std::function<bool()> &done, int milliseconds)
{
    const QDeadlineTimer end(milliseconds);
    while (!done()) {
        QEventLoop step;
        const int pause = end.isForever() ? LookEvery : qMin<int>(LookEvery, end.remainingTime());
        QTimer::singleShot(pause, &step, &QEventLoop::quit);
        if (step.exec() == -1) // the program ends
            return false;
        if (end.hasExpired())
            return done();
    }
    return true;
}
