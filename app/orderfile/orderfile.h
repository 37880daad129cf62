#pragma once

#include "app/common/state/outputsource.h"

class TextWriter;

/// Writes the plain text of the order, not yet sealed. A section that fails throws Outcome::NotWritten, "Error in " and
/// the name of its builder.
void createQuorvaneReport(const QString &path, const OutputSource &source);

/// What stands between header and events log for the site's size and family; nothing where one of them is unknown.
/// Fails as above.
void writeEquipmentSections(TextWriter &stream, const OutputSource &source);

/// Adds the lines of one text file to another that exists. What cannot be added is left out without a word.
void appendTextFile(const QString &sourcePath, const QString &targetPath);
