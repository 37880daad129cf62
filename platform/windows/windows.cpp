#include "platform/windows/windows.h"

#include "platform/boxes/boxes.h"
#include "platform/error/error.h"

#include <QDeadlineTimer>
#include <QEventLoop>
#include <QTimer>

using namespace Qt::StringLiterals;

namespace {

/// Waits look at their condition at least this often, for what changes without an event.
constexpr int LookEvery = 10;

}

bool Application::notify(QObject *receiver, QEvent *event)
{
    try {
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
