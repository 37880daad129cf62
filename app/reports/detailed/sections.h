#pragma once

#include "app/common/state/outputsource.h"
#include "app/reports/rtf.h"

// The sections of the detailed report. Their failures end the report.

/// Small Dravona systems: totals and slots of the cabinets.
void writeCabinets(RtfWriter &rtf, const OutputSource &source);

/// Small QN 6000 systems: totals and slots of the gateways and their expanders. Fails when they hold no card.
void writeSmallGateways(RtfWriter &rtf, const OutputSource &source);

// Large QN 6000 systems

/// Totals and slots; nothing when the call servers hold no card.
void writeCallServers(RtfWriter &rtf, const OutputSource &source);

/// Totals, slots and, from release 28 on, the DSP daughterboards.
void writeMediaGateways(RtfWriter &rtf, const OutputSource &source);

// Large Dravona systems

void writeIpeModules(RtfWriter &rtf, const OutputSource &source);

/// Totals and slots. Fails when the survey has no such cards, or no network group.
void writeCoreAndNetworkModules(RtfWriter &rtf, const OutputSource &source);

/// Loops by kind and network group, then one by one.
void writeNetworks(RtfWriter &rtf, const LoadedSite &site);

/// Where the modules stand, and the notes on the networks.
void writeBayface(RtfWriter &rtf, const DataPaths &paths);

/// The modules by row, column and tier, as lines for a font of fixed pitch, and no longer than a printed page is wide.
/// The module with this ID is highlighted. Empty when the survey cannot be read or a module stands where none can.
QString BuildModuleGridRtf(const DataPaths &paths, int moduleId);

// All large systems

void writeMemoryAllocation(RtfWriter &rtf, const tCpuConfig &cpu);
