#pragma once

#include "platform/boxes/boxes.h"

/// Asks a question with Yes and No, and logs it with its answer. The box shows the question itself unless it has a text
/// of its own.
bool askAndLog(const QString &question, QStringList &questionLog, Box box = {});

/// Asks for a text that is not shown while it is typed. Empty: cancelled.
QString PasswordInputBox(const QString &prompt, const QString &title);

/// Whether a text is a whole number from 0 to the largest allowed.
bool isCount(const QString &text, int largest);

/// Asks for such a number until the user gives one, as typed. For a load only, which Cancel stops.
QString askNumber(Input question, int largest);
