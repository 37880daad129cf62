#pragma once

#include "platform/database/database.h"

/// Makes the ten empty tables of a site survey in a blank database: all of them, or none.
void createSurveyTables(Database &database);
