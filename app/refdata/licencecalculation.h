#pragma once

#include "app/common/state/datapaths.h"
#include "app/common/state/loadedsite.h"
#include "app/common/state/loadstate.h"
#include "app/common/state/repackchoices.h"

// Licence quantities of the loaded site.

/// Works out the licences that the site's sets, agents and ports need (lgCalculated). For an upgrade a negative
/// quantity becomes 0 with a word to the user; a negative one of analogue telephones is shown and fails with 513,
/// like every other failure.
void CalculateLicences(const LoadState &load, LoadedSite &site);

/// The licences of analogue telephones if none of them had CLASS services. Shows a failure, and then gives 0.
int calculateAnalogISM(const LoadState &load, const LoadedSite &site);

/// Gives each licence that is always calculated the quantity for the order file (sReported), by the rules of the
/// scripts database.
void BuildLicenceOutput(const LoadState &load, const DataPaths &paths, const RepackChoices &choices, LoadedSite &site);

/// A licence that reports more than the target release allows.
struct LicenceExcess {
    QString name;
    int limit = 0;
    QString reported;
};

/// All of them; only licences that the summary shows count. Every failure is shown first; a licence without a limit in
/// the scripts database fails with Outcome::LimitsRefused.
QList<LicenceExcess> CheckIsmLimits(const LoadState &load, const DataPaths &paths, const LoadedSite &site);
