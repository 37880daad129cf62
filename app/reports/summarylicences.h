#pragma once

#include "app/common/state/outputsource.h"
#include "app/reports/rtf.h"
#include "scripting/ismoutput.h"

// Wording and quantity of a licence's lines come from the rules of the scripts database.

/// What the rules of a licence are made into.
enum class LicenceScript { Summary, AcdAst, Order };

/// Reads the rules of the licence at this place of glbISMs, and runs them on the shared data as it has been filled.
void runLicenceRules(clsISMOutput &rules, int place, LicenceScript kind, QObject *stream = nullptr);

/// The licences of a category, "Service" or "System". Those that are always calculated get their lines and their
/// reported quantity anew; the others are written as they were. Fails when a licence has no rules, or they fail.
void writeSummaryLicences(RtfWriter &rtf, const QString &category, const OutputSource &source);

/// Gives ACD AGENTS, and then AST, the quantity that it reports before any allocation. Fails as above.
void calcAcdAstLicences(const OutputSource &source);
