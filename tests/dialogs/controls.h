#pragma once

#include <QAbstractButton>
#include <QCloseEvent>
#include <QTest>

/// A control of a window by its name. A missing one ends the test program.
template <class Control> Control *control(const QWidget *window, const QString &name)
{
    auto *found = window->findChild<Control *>(name);
    if (!found)
        qFatal("No control named %s", qPrintable(name));
    return found;
}

inline void press(const QWidget *window, const QString &button)
{
    control<QAbstractButton>(window, button)->click();
}

/// Closes a window as its title bar does.
inline void closeByUser(QWidget *window)
{
    QCloseEvent event;
    QSpontaneKeyEvent::setSpontaneous(&event);
    qApp->notify(window, &event);
}

/// Deletes what waits for the event loop.
inline void deletePending()
{
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}
