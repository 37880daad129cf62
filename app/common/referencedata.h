#pragma once

#include "platform/database/database.h"

/// Opens one of the reference databases, which share a password.
Database referenceDatabase(const QString &path);
