#pragma once

#include "app/terminal/script/dialogue.h"

#include <optional>

/// A command that has been sent, and what ends its answer.
struct Awaited {
    QString command; ///< as the script has it
    QString prompt;
    std::optional<QString> otherPrompt = {};
    std::optional<QString> nextCommand = {}; ///< none: this is the last line
    QString sent = {}; ///< in its place, without the carriage return; nothing for a password, which has no echo
    bool isExtraction = false; ///< other scripts may dial, hang up, or wait to be called back
    bool canBeAskedAgain = false; ///< so that the wait can end at another prompt
    bool endsInSilence = false; ///< the answers to earlier commands may still be on their way
};

/// What came before the prompt.
struct Reply {
    bool isOwnPrompt = false; ///< not the other one
    bool overlayDenied = false;
    bool overlayInUse = false;
    bool isShutOut = false; ///< one of the two, and the switch is back at its ">"
    bool isUncertain = false; ///< the print may lack something, or the switch has not understood the command
};

// Each wait returns when a prompt has come, the switch has refused an overlay, or the run is cancelled. What it takes
// from the line goes to display and LOG file, or to the pre-extraction, whose failure it throws. A switch that hangs
// leads to a question.

/// Sets glbSerialWaitBroken when a call does not get through. `ringBacks` is counted over a whole run.
/// A port that is gone, or a call that is needed and has ended, is reported and cancels the run.
Reply WaitForPromptSerial(const Dialogue &dialogue, const Awaited &awaited, int &ringBacks);
Reply WaitForPromptTelnet(const Dialogue &dialogue, const Awaited &awaited);
/// Letter case does not count here. `idlePeriod`: seconds of silence before the question.
Reply WaitForPromptSsh(const Dialogue &dialogue, const Awaited &awaited, int idlePeriod);

/// What a telnet wait looks for: the text's bytes, or a carriage return for an empty text.
QByteArray SetBytesArray(const QString &text);

/// For the status bar.
QString waitingStatus(const QString &prompt);
