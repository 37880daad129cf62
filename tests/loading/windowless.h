#pragma once

#include "app/shell/program.h"
#include "tests/support/installeddata.h"

/// The program without its windows, in an empty work folder.
class WindowlessProgram : public LoadWindows {
public:
    /// The site location decides about region and packages.
    explicit WindowlessProgram(const QString &siteLocation);

    /// Loads a LOG file as the command line does. True when the repackaging window would open now.
    bool load(const QString &file);

    void showRepackaging() override { m_isLoaded = true; }

    Program program;

private:
    InstalledData m_data;
    bool m_isLoaded = false;
};
