#pragma once

#include "platform/export.h"

#include <QByteArray>
#include <QMap>

/// The files in the zip archive that a workbook is, by their names. One that cannot be unpacked is empty.
PLATFORM_EXPORT QMap<QByteArray, QByteArray> archiveMembers(const QByteArray &archive);
