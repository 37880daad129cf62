#pragma once

#include "app/reports/rtf.h"

// The switch's own tables, quoted from the marked LOG file as paragraphs of rich text.

/// The licences of the LD 22 SLT print. Empty, after a warning, when they cannot be read.
QString getLogExtractSLT(const QString &logPath);

/// The set counts of the LD 81 CNT print, narrowed to fit a page. Fails in the same way.
QString getLogExtractCNT(const QString &logPath);

inline constexpr char16_t SwitchDataHeading[] = u"Existing Switch Data";

/// The section with both tables. It is the last one of the summary.
void writeSwitchData(RtfWriter &rtf, const QString &logPath);
