#pragma once

#include "tests/loading/windowless.h"
#include "tests/repackaging/session.h"

/// A sample capture as the repackaging window has it when it builds the site survey, without any window.
class OpenedSample : public WindowlessProgram {
public:
    /// "large-older". The function may change the loaded site before it is opened. A failure ends the test program.
    explicit OpenedSample(const QString &capture, const std::function<void(Program &)> &change = {});

    Session session;
    Repackaging repackaging{program};

private:
    QTemporaryDir m_folder; ///< of the capture's copy and its errors file
};
