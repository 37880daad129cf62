#pragma once

#include "app/common/state/outputsource.h"

// Single lines of the working files, brought up to date after a change of the user's. Each update gives false when the
// summary has no working file; after true the caller loads the file anew. Failures are the caller's.

bool updateSummaryZviFileName(const OutputSource &source);
bool updateSummaryEmailAddress(const OutputSource &source);

/// The site ID or serial number, in the detailed report too if that has a working file.
bool updateSystemId(const OutputSource &source);

/// The desired service level, and the features that go and come with it.
bool updateSummaryServiceLevel(const OutputSource &source);

bool updateSummaryOptionalFeatures(const OutputSource &source);

/// Adds the SLT and CNT tables or takes them out, as chkViewRawData says.
bool updateSummarySwitchData(const OutputSource &source);
