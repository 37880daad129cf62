#pragma once

#include "app/reports/reportfile.h"

/// Writes the detailed report: the site's hardware card by card, as the site survey has it now. A site without a
/// hardware configuration gets its identity alone, which does not enable the Print and Save commands.
ReportResult createDetailedReport(const QString &path, const OutputSource &source);
