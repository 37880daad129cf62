#pragma once

#include "platform/export.h"

#include <QString>

class QWidget;

/// F1 in this window opens a help page of its own: "load".
PLATFORM_EXPORT void openHelpByF1(QWidget *window, const QString &page);
