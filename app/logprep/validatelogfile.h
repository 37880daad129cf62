#pragma once

#include "app/common/state/siteidentity.h"
#include "app/common/state/sitesections.h"

#include <QStringList>

/// Tests that a marked LOG file has all that the readers will need, and notes what they must do without. Of the system
/// count size, model, generic with suffix, and major release. Fails with 202 at the first thing missing.
void ValidateLogFile(const QString &logFile, const SiteIdentity &system, SiteSections &sections, QStringList &warnings);
