#pragma once

#include "app/common/loadprogress.h"

#include <QString>

/// Makes a capture ready for marking and reading: whole print lines of plain characters, nothing that the switch
/// printed in between, and an end line. Fails with 200, or with 1 when the user stops it; the file then stays as it is.
///
/// Of several extractions only the last whole one stays, and its time is given back: "Mon 15 Mar 2004 at 10:22:33".
QString CleanLogFile(const QString &path, LoadProgress &progress);

/// Takes page headers and blank lines out of a capture. Fails with 200.
void RemovePageHeaders(const QString &path);

/// Takes the patch notices out of a file; false when it has none. Fails with 295.
bool RemovePatchInformation(const QString &path);
