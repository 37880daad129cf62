#include "platform/windows/windows.h"

#include "platform/boxes/boxes.h"

#include <QCloseEvent>
#include <QEventLoop>
#include <QKeyEvent>
#include <QMenuBar>
#include <QPushButton>
#include <QScopedValueRollback>
#include <QScreen>
#include <QStatusTipEvent>

struct FormWindow::Data {
    QPointer<QPushButton> defaultButton;
    QPointer<QPushButton> cancelButton;
    QPointer<QWidget> beforeMenu; ///< had the focus when the menu bar took it
    QPointer<QEventLoop> modal; ///< runs while showModal does
    bool asking = false; ///< queryUnload runs
    bool gone = false;
};

namespace {

bool press(QPushButton *button)
{
    if (!button || button->isHidden() || !button->isEnabled())
        return false;
    button->click();
    return true;
}

/// The focus of a button that is disabled goes to the next control. Often the button's own command disables it, and the
/// next press of the same key would then be for another button.
bool wasDisabled(const QWidget *focused)
{
    return qobject_cast<const QAbstractButton *>(focused) && !focused->isEnabled();
}

QPointer<FormWindow> &lastActive()
{
    static QPointer<FormWindow> window;
    return window;
}

}

FormWindow::FormWindow(QWidget *owner, Qt::WindowFlags flags)
    : QMainWindow(owner, flags)
    , d(std::make_unique<Data>())
{
    connect(qApp, &QApplication::focusChanged, this, &FormWindow::followFocus);
}

FormWindow::~FormWindow()
{
    disconnect(qApp, nullptr, this, nullptr); // the focus still moves while the controls are deleted
}

void FormWindow::setDefaultButton(QPushButton *button)
{
    if (d->defaultButton)
        d->defaultButton->setDefault(false);
    d->defaultButton = button;
    if (button)
        button->setDefault(true);
}

void FormWindow::setCancelButton(QPushButton *button)
{
    d->cancelButton = button;
}

void FormWindow::showModal()
{
    if (d->gone || d->modal)
        return;

    const QPointer<FormWindow> self(this); // the window may be deleted before the loop ends
    const QPointer<QWidget> before(QApplication::activeWindow());
    hide();
    setWindowModality(Qt::ApplicationModal);
    QEventLoop loop;
    d->modal = &loop;
    connect(this, &QObject::destroyed, &loop, &QEventLoop::quit);
    show();
    if (self && isVisible()) // it may close itself as it shows
        loop.exec();

    if (self && !d->gone)
        setWindowModality(Qt::NonModal);
    if (before && before != self && before->isVisible())
        before->activateWindow();
}

bool FormWindow::unload(CloseReason reason)
{
    if (d->gone)
        return true;
    if (d->asking) // a timer or the line may ask again while a question is open; its answer decides
        return false;
    {
        const QScopedValueRollback asking(d->asking, true);
        if (!queryUnload(reason))
            return false;
    }

    d->gone = true;
    hide();
    const QWidgetList owned = findChildren<QWidget *>();
    for (QWidget *each : owned)
        if (each->isWindow())
            each->hide();
    Q_EMIT unloaded(reason);
    deleteWhenIdle(this);
    return true;
}

/// The place is settled before the window is made. A window without a frame that moves later may take itself to be in
/// the corner of the screen, and opens its boxes and lists there.
void FormWindow::setVisible(bool visible)
{
    if (visible && d->gone) // a handler that has waited may not know it yet
        return;
    if (visible && !isVisible() && !testAttribute(Qt::WA_Moved)) {
        if (!testAttribute(Qt::WA_Resized)) {
            ensurePolished();
            adjustSize();
            setAttribute(Qt::WA_Resized, false);
        }
        QRect place = frameGeometry();
        place.moveCenter(screen()->availableGeometry().center());
        placeOnScreen(*this, place);
    }
    QMainWindow::setVisible(visible);
}

void FormWindow::hideEvent(QHideEvent *event)
{
    QMainWindow::hideEvent(event);
    if (d->modal && !event->spontaneous())
        d->modal->quit();
}

void FormWindow::closeEvent(QCloseEvent *event)
{
    const CloseReason reason = qApp->isSavingSession() ? CloseReason::System
        : event->spontaneous()                         ? CloseReason::User
                                                       : CloseReason::Code;
    event->setAccepted(unload(reason));
}

void FormWindow::keyPressEvent(QKeyEvent *event)
{
    bool done = false;
    if (event->matches(QKeySequence::Cancel)) {
        done = press(d->cancelButton);
    } else if (event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter) {
        auto *focused = qobject_cast<QPushButton *>(focusWidget());
        done = press(focused ? focused : d->defaultButton.data());
    }
    if (!done)
        QMainWindow::keyPressEvent(event);
}

bool FormWindow::event(QEvent *event)
{
    if (event->type() == QEvent::WindowActivate)
        lastActive() = this;
    if (event->type() != QEvent::StatusTip)
        return QMainWindow::event(event);
    Q_EMIT hint(static_cast<QStatusTipEvent *>(event)->tip());
    return true;
}

void FormWindow::followFocus(QWidget *old, QWidget *now)
{
    if (!now || now->window() != this || d->gone)
        return;
    if (wasDisabled(old) && now != this) {
        const QSignalBlocker unseen(this);
        return setFocus();
    }
    if (!now->statusTip().isEmpty())
        Q_EMIT hint(now->statusTip());

    // The menu bar only borrows the focus.
    if (qobject_cast<QMenuBar *>(now)) {
        d->beforeMenu = old;
        return;
    }
    if (qobject_cast<QMenuBar *>(old))
        old = d->beforeMenu;
    if (old && old != now && old->window() == this)
        Q_EMIT lostFocus(old);
}

QWidget *windowInFront()
{
    const auto onScreen = [](const QWidget *window) {
        return window && window->isVisible() && !window->testAttribute(Qt::WA_DontShowOnScreen) && !isHelp(window);
    };
    // A window that has just closed is the active one until the system says otherwise.
    if (QWidget *active = QApplication::activeWindow(); onScreen(active))
        return active;
    if (QWidget *modal = QApplication::activeModalWidget(); onScreen(modal))
        return modal;
    if (onScreen(lastActive())) // one box follows another
        return lastActive();
    const QWidgetList windows = QApplication::topLevelWidgets();
    const auto shown = std::find_if(windows.begin(), windows.end(),
        [&](const QWidget *window) { return onScreen(window) && qobject_cast<const FormWindow *>(window); });
    return shown == windows.end() ? nullptr : *shown;
}
