#pragma once

#include "app/common/state/outputsource.h"

#include <QVariantList>

/// Part code and quantity of the licences in use, then of the cards, as the site survey has them.
QList<QVariantList> billOfMaterials(const QString &surveyFile, const PartCodes &codes);

/// Asks for a file and writes the bill of materials into it as a workbook. Tells the user how it went.
void ExportBomReport(const OutputSource &source);
