#pragma once

#include "app/common/state/outputsource.h"
#include "app/reports/rtf.h"

#include <functional>
#include <optional>

// What both reports have in common: their files, their head and end, and what the user is told of a failure.

/// The numbers are those of the repackaging window's boxes and buttons.
enum class Report { Summary = 0, Detailed = 1 };

/// The file from which the repackaging window shows a report.
QString workingFile(Report report);

/// How the writing of a report ended.
struct ReportResult {
    bool written = false;
    std::optional<bool> commandsEnabled; // the report's Print and Save commands; no value: they stay as they are

    explicit operator bool() const { return written; }
};

/// Writes a report: its head, the given sections and the end line. A failure is shown, and leaves the file as it was.
ReportResult writeReport(
    Report report, const QString &path, const OutputSource &source, const std::function<void(RtfWriter &)> &sections);

/// Lets a function change the lines of a working file. False: there is no such file. Failures are the caller's.
bool changeReport(Report report, const std::function<void(QStringList &)> &change);

/// A day as both reports show it.
QString reportDate(QDate day);
