#pragma once

#include "app/common/outcome.h"
#include "app/common/state/outputsource.h"
#include "app/reports/output/outputwindow.h"

// Both commands return when the work is done, and else throw an Outcome.

/// Runs the checks, asks for a file and writes the report afresh into it; the window then shows what was saved, and
/// glbReportFilePath names it. An earlier file stays as it was unless the new one is whole.
void save_Report(Report report, const OutputSource &source, OutputWindow &window);

/// Runs the checks, all but that of the licence limits, asks for a printer and prints the report as it is shown.
void print_report(Report report, const OutputSource &source, OutputWindow &window);
