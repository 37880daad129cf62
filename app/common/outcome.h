#pragma once

#include "platform/error/error.h"

/// Why a report was not saved or printed, or no order file written: the own number of the Error that the command
/// throws. Each command's last number stands for all other failures, with their number and text as its description.
namespace Outcome {
enum Number {
    WiredForMissing = 2001,
    NoIdentity = 2002,
    LimitsRefused = 2003, ///< or a limit is missing from the reference data, which has been shown
    LostFeaturesRefused = 2004,
    NoFileChosen = 2005,
    NotReplaced = 2006,
    NotWritten = 2007,
    NotPrinted = 2008,
    SavingFailed = 2009,
    PrintingFailed = 2010,
    OrderFailed = 2011,
    NoPrinterChosen = 2012,
    InvalidEmail = 2013, ///< the user has been told
    FeaturesNotChosen = 2014, ///< likewise
    SurveyRefused = 2015 ///< the site survey does not fit the loaded site, or lacks edits
};

/// The program's own numbers from 2001 to 2999 are kept for outcomes.
inline bool isOutcome(const Error &failure)
{
    return failure.ownNumber() > 2000 && failure.ownNumber() < 3000;
}
}

/// NotWritten of the generate-upload command, with what its message names.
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

/// A failure under the number of an outcome, with its own number and text as the description.
inline Error asOutcome(Outcome::Number outcome, const Error &failure)
{
    return Error::own(outcome, QStringLiteral("%1: %2").arg(QString::number(failure.number), failure.description));
}

/// Runs a command. Outcomes pass as they are, every other failure becomes this one.
template <class Command> void withOutcome(Outcome::Number otherwise, Command command)
{
    try {
        command();
    } catch (const Error &failure) {
        if (Outcome::isOutcome(failure))
            throw;
        throw asOutcome(otherwise, failure);
    }
}
