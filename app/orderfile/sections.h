#pragma once

#include "app/common/state/outputsource.h"

class TextWriter;

// The sections of an order file. Each builder writes where the stream stands, markers included, and throws when it
// cannot finish. Those of the equipment go by the site's generic and system type and, but for the Vela 2 line, by the
// survey at glbLayoutDbPath.

/// Who orders for which switch, its licences, service levels and features. The licences keep the quantities ordered.
void build_ZVI_HEADER(TextWriter &stream, const OutputSource &source);

/// The call servers and gateways with their ports. Fails when there are none.
void build_ZVI_ENG_SUMMARY_QN6000E(TextWriter &stream, const OutputSource &source);

/// The signalling servers whose link is up.
void build_ZVI_SS_SUMMARY(TextWriter &stream, const OutputSource &source);

// A line for each slot in use. Without a hardware configuration the user is told, and the layout stays empty.

void build_ZVI_LAYOUT_VEL2(TextWriter &stream, const OutputSource &source);
void build_ZVI_LAYOUT_QN6000S(TextWriter &stream, const OutputSource &source);
void build_ZVI_LAYOUT_LARGE(TextWriter &stream, const OutputSource &source);
void build_ZVI_LAYOUT_QN6000E(TextWriter &stream, const OutputSource &source);

/// The questions of the load and their answers.
void build_ZVI_EVENTSLOG(TextWriter &stream, const OutputSource &source);
