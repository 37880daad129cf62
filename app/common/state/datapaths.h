#pragma once

#include <QString>

/// Database and address-book files.
struct DataPaths {
    QString glbMainDbPath;
    QString glbReleaseDbPath; // the one without a password
    QString glbEngCodeDbPath;
    QString glbScriptsDbPath;
    QString glbLayoutDbPath; // site survey of the open window
    QString glbBookmarkPath; // older address book, converted once
    QString glbBookmarkIniPath; // template of the address book
};
