#pragma once

#include "app/common/state/outputsource.h"

class TextWriter;

/// One slot of the layout section, as it is printed.
struct LayoutLine {
    QString row;
    QString column;
    QString tier;
    QString engCode;
    QString slot;
    QString card;

    /// The same place as its module's power supply.
    LayoutLine asPowerSupply() const;

    /// The same place as a numbered slot; an empty card text reads "N/A".
    LayoutLine asSlot(const QString &number, const QString &cardText) const;
};

void writeSmallSystemLine(TextWriter &stream, const LayoutLine &line);

// The lines of one group of modules in the survey. Every failure's text begins with "Error adding Core Module equipment
// Loops information".

// Large Dravona

void writeLayoutCoreModules(TextWriter &stream, const OutputSource &source);
void writeLayoutGroupModules(TextWriter &stream, const OutputSource &source);
void writeLayoutIpeModules(TextWriter &stream, const OutputSource &source);
void writeLayoutIgsModules(TextWriter &stream, const OutputSource &source);

// QN 6000

void writeLayoutCallServersQN(TextWriter &stream, const OutputSource &source);
void writeLayoutGatewaysQN(TextWriter &stream, const OutputSource &source);
void writeLayoutSmallQN(TextWriter &stream, const OutputSource &source);
