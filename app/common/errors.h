#pragma once

#include "app/common/state/loadstate.h"
#include "app/common/state/programstate.h"
#include "app/common/state/sitemessages.h"
#include "platform/boxes/boxes.h"
#include "platform/error/error.h"

/// What stands in the way of some work when the LOG file cannot help it: a file, or a table of the reference data with
/// the site that needs it. Empty for all other failures.
QString obstacleOf(const Error &failure, const LoadState &load);

/// The same, or whom to ask for help.
QString reasonOrAdvice(const Error &failure, const LoadState &load);

/// Shows a failure of a load or a data extraction and adds it to the load's lines. True: the work may go on with its
/// next step; only the site ID and the licence limits of a package list can be missed.
bool ShowProcessError(const Error &failure, QStringList &glbErrors);

/// Writes the lines that the load has gathered to the errors file beside the loaded file, shows them, and forgets them.
/// Yes: nothing to report, or the user wants to go on. No: the user does not. Cancel: the load cannot go on.
Answer ReportLogValidationErrors(SiteMessages &messages, const LoadState &load, const ProgramState &program);

/// Writes the lines to the errors file and keeps them.
void WriteErrorsFile(SiteMessages &messages, const LoadState &load);
