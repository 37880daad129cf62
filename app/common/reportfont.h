#pragma once

#include "app/common/state/usersettings.h"

#include <QFont>

QFont fontOf(const tPrinterFont &font);

/// Lets the user choose the font of the reports. False: it stays as it is.
bool ChooseReportFont(tPrinterFont &font);
