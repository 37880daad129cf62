#pragma once

#include <functional>
#include <QtGlobal>

/// The time of a dialogue with a switch. Events run during each wait, and each wait has its own deadline.
class Clock {
public:
    using Condition = std::function<bool()>;

    virtual ~Clock() = default;

    /// Milliseconds from some moment on. Never goes back.
    virtual qint64 now() const;

    /// Until the condition holds or the time is over. It is looked at after each event and never in between, so a wait
    /// ends at once and costs nothing while it lasts. False: the program ends, and there is no more waiting.
    virtual bool wait(int milliseconds, const Condition &done);

    /// The same, for a time that the dialogue lets pass on purpose.
    virtual bool pause(int milliseconds, const Condition &done) { return wait(milliseconds, done); }
};

Clock &scriptClock();

/// Another clock, for tests; nullptr puts the real one back.
void setScriptClock(Clock *replacement);
