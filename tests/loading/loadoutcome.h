#pragma once

#include "tests/support/facts.h"

/// What came of the load of a capture.
struct LoadOutcome {
    QStringList problems; ///< wrong questions, and a load that did not end well
    QStringList warnings;
    QList<Fact> facts;

    /// The problems, and a line for each warning and fact that is not as expected.
    QStringList differencesFrom(const CaptureFacts &expected) const;
};

/// Runs the Load LOG command of a new program with the expected answers. It loads a copy, so that the folder of the
/// capture stays as it is.
LoadOutcome loadCapture(const QString &log, const CaptureFacts &expected);
