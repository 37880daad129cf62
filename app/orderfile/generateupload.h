#pragma once

#include "app/common/state/outputsource.h"
#include "app/reports/output/outcome.h"
#include "app/reports/output/outputwindow.h"

/// Outcome::NotWritten of the generate-upload command, with what its message names.
class OrderFileError : public Error {
public:
    OrderFileError(const Error &failure, const QString &routine, const QString &file)
        : Error(failure)
        , source(routine)
        , path(file)
    {
    }

    QString source;
    QString path; ///< empty when none had been chosen yet. Nothing of the new file is left, an earlier one stays
};

/// The generate-upload command: runs the checks, has the contact details confirmed where the region asks for it, asks
/// where to save, writes and seals the order file, and names it in the summary and in glbOrderFilePath. Throws an
/// Outcome otherwise; NotWritten is always an OrderFileError.
void save_QuorvaneReport(Program &all, const RepackChoices &choices, OutputWindow &window);
