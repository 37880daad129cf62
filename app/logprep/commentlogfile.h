#pragma once

#include "app/common/loadprogress.h"
#include "app/common/state/siteidentity.h"
#include "app/common/state/sitesections.h"

#include <QStringList>

/// Puts a marker line in front of each print that the readers need, such as "***LOGEXTRACT##ISS***", and notes which
/// optional prints a cleaned LOG file lacks. Warns of overlays that the switch refused. Of the system only size and
/// model count. Fails with 201 when a print is missing that must be there; the file then stays as it is.
void CommentLogFile(const QString &logFile, const SiteIdentity &system, SiteSections &sections, QStringList &warnings,
    LoadProgress &progress);
