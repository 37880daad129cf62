#pragma once

#include "platform/database/database.h"

/// Opens one of the reference databases, which share a password.
Database referenceDatabase(const QString &path);

/// Opens a site survey as it was last saved.
Database savedSurvey(const QString &path);
