#pragma once

#include "app/common/state/outputsource.h"
#include "app/reports/rtf.h"

// The lines that the user can change without a new report. Writers and updates take them from here, so that an updated
// report reads like a new one.

struct LabelledLine {
    Rtf label;
    Rtf value;

    Rtf text() const { return Rtf::labelled(label, value); }
};

/// "12 - 34"; "0" for none.
QString featureListText(const QList<int> &features);

// Of the summary

LabelledLine emailAddressLine(const OutputSource &source);
LabelledLine orderFileLine(const OutputSource &source);
LabelledLine systemIdLine(const OutputSource &source);
LabelledLine desiredLevelLine(const OutputSource &source);
LabelledLine removedFeaturesLine(const OutputSource &source);
LabelledLine addedFeaturesLine(const OutputSource &source);

/// Features that the user gives up are struck through.
LabelledLine optionalFeaturesLine(const OutputSource &source);

// Of the detailed report

/// The site's location and, in the second column, its ID or serial number.
LabelledLine siteLine(const OutputSource &source);
