#pragma once

#include "app/reports/reportfile.h"

/// Writes the summary report: the system, its licences and features, its spare capacity and what the user answered.
/// The licences keep the quantities that it reports.
ReportResult createSummaryReport(const QString &path, const OutputSource &source);
