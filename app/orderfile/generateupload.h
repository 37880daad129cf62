#pragma once

#include "app/common/outcome.h"
#include "app/common/state/outputsource.h"
#include "app/reports/output/outputwindow.h"

/// The generate-upload command: runs the checks, has the contact details confirmed where the region asks for it, asks
/// where to save, writes and seals the order file, and names it in the summary and in glbOrderFilePath. Throws an
/// Outcome otherwise; NotWritten is always an OrderFileError.
void save_QuorvaneReport(Program &all, const RepackChoices &choices, OutputWindow &window);
