#pragma once

#include "platform/database/database.h"

/// Makes the ten empty tables of a site survey in a blank database: all of them, or none.
void createSurveyTables(Database &database);

/// Throws when one of the tables is missing, or a column of one.
void checkSurveyTables(WorkingCopy &survey);

/// Edits a survey until it holds the rows of another one.
void replaceSurvey(WorkingCopy &survey, WorkingCopy &other);
