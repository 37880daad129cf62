#include "app/terminal/script/clock.h"

#include <QAbstractEventDispatcher>
#include <QDeadlineTimer>
#include <QEventLoop>
#include <QTimer>

namespace {

Clock *replacementClock = nullptr;

}

qint64 Clock::now() const
{
    return QDeadlineTimer::current(Qt::PreciseTimer).deadline();
}

bool Clock::wait(int milliseconds, const Condition &done)
{
    QEventLoop loop;
    bool isOver = false;
    const auto end = [&] {
        // Once only: an inner wait or a box may keep this loop from returning for a long time.
        if (!std::exchange(isOver, true))
            loop.quit();
    };
    const auto look = [&] {
        if (!isOver && done())
            end();
    };

    // Events run at least once, so that the window answers also when there is never anything to wait for.
    QTimer deadline;
    deadline.setSingleShot(true);
    deadline.setTimerType(Qt::PreciseTimer);
    QObject::connect(&deadline, &QTimer::timeout, &loop, end);
    if (done()) {
        deadline.start(0);
    } else {
        deadline.start(qMax(milliseconds, 0));
        const auto *events = QAbstractEventDispatcher::instance();
        QObject::connect(events, &QAbstractEventDispatcher::awake, &loop, look);
        QObject::connect(events, &QAbstractEventDispatcher::aboutToBlock, &loop, look);
    }
    return loop.exec() != -1;
}

Clock &scriptClock()
{
    static Clock real;
    return replacementClock ? *replacementClock : real;
}

void setScriptClock(Clock *replacement)
{
    replacementClock = replacement;
}
