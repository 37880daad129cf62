#pragma once

#include "BFLAYOUT/survey/opensurvey.h"

/// The bay face of an older-family survey as the body of a rich text of fixed pitch, one module in bold red:
///
///     |   IPE #3   |    IGS     |     four lines, tier 3 on top
///     |  CORE #0   |  NET 0,0   |
///     |============|============|
///     |   Col-0    |   Col-1    |
///     |~~~~~~~~~~Row-0~~~~~~~~~~|     further rows follow to the right
///
/// Empty when a module stands above the top tier.
BFLAYOUT_EXPORT QString BuildLayoutMatrixRTF(OpenSurvey &survey, int markedModuleId);

/// The whole rich text around such a body.
QByteArray layoutMatrixDocument(const QString &body);
