#pragma once

#include "app/common/state/outputsource.h"
#include "app/reports/output/outputwindow.h"
#include "platform/boxes/boxes.h"

// What is checked before a report or an order leaves the program. A check passes, corrects the site after asking the
// user, or throws an Outcome. Corrections stay when a later check stops the output.

void checkWiredFor(const OutputWindow &window);

/// Asks for a site ID, or the serial number where it takes its place, that is not valid.
void checkIdentity(const OutputSource &source, OutputWindow &window);

/// Offers to reduce the licences of an American upgrade to what the target release allows, logs that with the
/// questions of the load, and rebuilds the summary.
void checkLicenceLimits(const OutputSource &source, OutputWindow &window);

/// For a changed allocation, before the summary is rebuilt: a licence that is no longer above its limit is ordered as
/// allocated, and its reduction leaves the log. Throws when the licence rules fail; all reductions then stay.
void withdrawNeedlessReductions(const OutputSource &source);

/// Brings up the window of the optional features until the user has confirmed and closed it.
void checkOptionalFeatures(OutputWindow &window);

void checkLostFeatures(OutputWindow &window);

/// Asks before a file that exists is replaced.
void checkReplacing(const QString &path);

/// The full path that the user chooses in a save box.
QString askWhereToSave(const FileChoice &choice);
