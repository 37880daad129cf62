#pragma once

#include "app/terminal/script/clock.h"

/// While it lives, scripts make no pauses. Waits for the switch last as long as ever, so a busy machine does not look
/// like a hanging switch.
class NoPauses : public Clock {
public:
    NoPauses() { setScriptClock(this); }
    ~NoPauses() override { setScriptClock(nullptr); }
    Q_DISABLE_COPY_MOVE(NoPauses)

    bool pause(int, const Condition &done) override { return wait(0, done); }
};
