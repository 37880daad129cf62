#pragma once

#include "platform/boxes/boxes.h"

#include <QAbstractButton>
#include <QApplication>
#include <QCloseEvent>
#include <QTest>
#include <QTimer>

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

/// What a question gives when the user does something in its window.
template <class Use> std::optional<QStringList> chooseIn(const Choice &choice, Use use)
{
    QTimer::singleShot(0, [use] { use(QApplication::activeModalWidget()); });
    return dialogs().choose(choice);
}

/// Deletes what waits for the event loop.
inline void deletePending()
{
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}
