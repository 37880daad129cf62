#pragma once

#include "app/common/loadprogress.h"
#include "app/common/state/program.h"

/// What the Load LOG command shows. Without windows nothing is shown, and the load request is taken as it stands.
class LoadWindows : public LoadProgress {
public:
    // Of LoadProgress, status() and bar() show at once. aborted() also lets events run, so that Esc is seen; it is
    // asked every few milliseconds while the file is cleaned, and between the steps of a load.

    /// The Load File dialog. It fills glbLoad; type 0 stands for a dialog that was cancelled.
    virtual void chooseFile() { }

    /// The release list, for a release without a package list. The chosen one takes its place in the loaded site.
    virtual void chooseRelease() { }

    /// Empties and hides the details of the loaded system.
    virtual void clearDetails() { }

    /// The wait panel, with the hourglass. Meanwhile the main window takes no input but Esc. The texts are those of the
    /// first two labels.
    virtual void showWaitPanel(const QString & /*program*/, const QString & /*file*/) { }
    virtual void hideWaitPanel() { }

    // What follows a load. The package grid returns when it is closed, the other two at once.

    virtual void showPackageGrid() { }
    virtual void showRepackaging() { }
    virtual void showOrderFileBuilder() { }
};
