#pragma once

#include <QStringList>

/// The name of a file without its folder and, unless it is to be kept, without its extension.
QString GetFileBaseName(const QString &path, bool keepExtension = false);

/// The folder of a file, with the separator at its end.
QString GetParentFolder(const QString &path);

/// Makes an empty file in the work folder, named from the prefix or "vbn", a unique part and ".tmp", and gives its
/// path. Whatever of these files is left is deleted at the next load. Empty when there can be none.
QString GetTempFileInDir(const QString &prefix);

/// Deletes the ".tmp" files of the work folder, but for one that is still needed.
void deleteTemporaryFiles(const QString &kept = {});

/// A folder as it fits into a narrow list: a path of more than length + 6 characters loses its middle ("C:\...\Site").
/// Empty when there is no such folder.
QString ShortenPathForDisplay(const QString &folder, int length);

/// Starts another program and waits until the user has closed it. False when it cannot be started.
bool RunAndWait(const QString &program, const QStringList &arguments);
