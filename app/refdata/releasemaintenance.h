#pragma once

#include "app/common/loadprogress.h"
#include "app/common/state/datapaths.h"

#include <QStringList>

// Changes of the release table, which has a column with the package list of each release. Each of them is made as a
// whole or not at all.

/// Whether a release text has the form "25.40".
bool isReleaseNumber(const QString &release);

bool isReleaseKnown(const DataPaths &paths, const QString &release);

/// Gives a new release the packages of another one. False when there are none.
bool CreateRelease(const DataPaths &paths, const QString &newRelease, const QString &fromRelease);

/// The releases that the user has added: neither the default copy nor one of these files would bring them back.
QStringList addedReleases(const DataPaths &paths, const QStringList &files);

/// Puts the default copy in the table's place. Fails with 400 when one of the two tables is missing.
void BackUpReleases(const DataPaths &paths);

/// The files of a folder that hold the package list of a release: "25_40.txt".
QStringList releaseFiles(const QString &folder);

/// Makes the table anew from such files, one package a line. Releases without a file are gone then.
void ImportReleaseFiles(
    const DataPaths &paths, const QString &folder, const QStringList &files, LoadProgress &progress);
