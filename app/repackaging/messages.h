#pragma once

#include "app/common/state/loadstate.h"
#include "platform/boxes/boxes.h"
#include "platform/error/error.h"

#include <optional>

// What the repackaging window tells its user before and after a command.

enum class Command { Upload, SaveSummary, SaveDetails, PrintSummary, PrintDetails };

/// Of the two reports.
bool concernsSummary(Command command);

/// A warning that the user must acknowledge.
struct Notice {
    QString subject; ///< the end of its caption
    QString text;
};

Notice acdAgentsNotice();

/// Those that come before a command, in their order.
QList<Notice> noticesBefore(Command command, const LoadState &load);

Box wiredForMissingBox();

/// Asks whether an output may come from a survey with these differences: otherSurveyBox(..., u"create the ZVI file"_s).
Box otherSurveyBox(const QStringList &differences, const QString &work);

/// How a command ended that did not succeed. No value: it takes no box.
std::optional<Box> outcomeBox(Command command, const Error &outcome);

/// What the main window keeps saying of a file that could not be written. Empty for all other outcomes.
QString outcomeSaveInfo(Command command, const Error &outcome);
