#pragma once

#include "app/reports/reportfile.h"

class clsOptionalChoices;
class QTextDocument;

/// What saving, printing and ordering need of the window that offers them.
class OutputWindow {
public:
    virtual ~OutputWindow() = default;

    /// Whether a visible, enabled box of the wired-for frame is blank.
    virtual bool wiredForBoxIsEmpty() const = 0;

    /// The site ID or the serial number is another now: panel and both reports must show it.
    virtual void plSystemIDTextChange() = 0;

    /// nullptr when the button of the optional features is hidden or disabled.
    virtual clsOptionalChoices *optionalChoices() = 0;

    /// The features that the desired service level lacks, as listed.
    virtual QString lostFeatures() const = 0;

    /// Writes a report afresh into a file. False: it failed, and the user has been told.
    virtual bool writeReport(Report report, const QString &path) = 0;

    /// Shows the working file of a report anew.
    virtual void loadReport(Report report) = 0;

    virtual const QTextDocument &shownReport(Report report) const = 0;

    virtual void showStatus(const QString &text) = 0;

    /// "" when the user cancels.
    virtual QString browseFolder(const QString &title, const QString &startPath) = 0;

    // What the user has answered once. The checks set both; the window clears the second with each new service level.
    bool mb_SiteIdConfirmed = false;
    bool mb_LostFeaturesConfirmed = false;
};
