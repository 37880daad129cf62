#pragma once

#include "platform/boxes/boxes.h"

/// Asks a question with Yes and No, and logs it with its answer. The box shows the question itself unless it has a text
/// of its own.
bool askAndLog(const QString &question, QStringList &questionLog, Box box = {});

/// Asks for a whole number from 0 to the largest allowed until the user gives one, as typed. Empty: cancelled.
QString askNumber(Input question, int largest);
