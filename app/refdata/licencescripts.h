#pragma once

#include "app/common/state/datapaths.h"
#include "app/common/state/loadedsite.h"
#include "app/common/state/loadstate.h"
#include "app/common/state/repackchoices.h"
#include "scripting/shareddata.h"

// The licence formulas and the generated licence scripts, as the program feeds and runs them.

/// Tells formulas and scripts about the site: its place, release, size and family.
void shareSite(const SiteIdentity &site, const LoadState &load, clsSharedData &data);

/// The same, and the sets, agents and ports that need licences.
void shareSets(const LoadedSite &site, const LoadState &load, clsSharedData &data);

/// Tells the licence scripts all they need: rules database, site, the user's allocations, and the licences themselves,
/// which they change. Report kind, line ends and the word for missing values are the caller's. Fails when the site has
/// no count of voice-mail ports.
void shareLicences(const LoadedSite &site, const LoadState &load, const DataPaths &paths, const RepackChoices &choices,
    clsSharedData &data);

/// Sets what the order file needs: "0" for missing values, a tab between fields.
void shareOrderFormat(clsSharedData &data);

/// Places in glbISMs by the licences' place in the summary. Those that it leaves out are missing.
QList<int> licencesInSummaryOrder(const QList<std::shared_ptr<clsISM>> &licences);

/// Runs the procedure of a licence: "ScriptZVI_" and its name. The script writes its lines to the stream, if any. What a
/// rule cannot work out is a fault of its table.
void runLicenceScript(const QString &script, const QString &prefix, const clsISM &licence, clsSharedData &data,
    QObject *stream = nullptr);
