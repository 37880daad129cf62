#pragma once

#include <QStringList>

// A site survey as a folder of text files, TABLE.tsv for each table: the column names, then the rows in their order.
// A tab stands between cells, and \N for Null. The survey's password is the installed one, so the folders are set.

/// The folder with the survey that a sample capture gives: "large-older".
QString sampleSurvey(const QString &capture);

/// Gives the user a password that the database takes as its key. To derive a key from another one takes seconds under
/// the sanitizers, for each new survey.
void useQuickSurveyPassword();

/// Makes a survey file with the rows of such a folder.
void makeSurvey(const QString &file, const QString &folder);

/// A line for each row that is not as the folder has it.
QStringList surveyDifferences(const QString &file, const QString &folder);

/// Whether this program still has the file open.
bool isHeldOpen(const QString &file);

/// The rows of a query as lines, with a separator between their cells and \N for Null.
QStringList surveyRows(const QString &file, const QString &sql, QChar separator = u'|');
