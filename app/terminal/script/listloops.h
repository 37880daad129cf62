#pragma once

#include "app/terminal/script/macros.h"

#include <array>

/// Repeats the lines of a script for each item of the extraction's lists. One for each run.
class ListLoops {
public:
    ListLoops(const QList<ScriptLine> &script, const ExtractionData &extract);

    /// The line to go on with when a command has been answered and the run stands at this line.
    qsizetype lineAfter(const QString &command, qsizetype line);

    ListPositions positions;

private:
    qsizetype linesToRepeat(const QString &word);
    qsizetype lineAfterGroup(qsizetype line);

    const QList<ScriptLine> &m_script;
    const ExtractionData &m_extract;
    std::array<bool, 5> m_isGroupOpen = {};
};
