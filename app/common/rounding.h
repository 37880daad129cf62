#pragma once

#include <QString>

/// The nearest multiple of a step that is not below the value, or with roundUp false not above it: 2.3 gives 3 for the
/// step 1. Overflow beyond 32767 steps, DivisionByZero for the step 0.
double RoundToDecimals(double value, double step, bool roundUp = true);

/// The same for a text; 0 when it is no number.
double RoundToDecimals(const QString &value, double step, bool roundUp = true);
