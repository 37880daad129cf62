#pragma once

#include "app/common/state/sitecards.h"

// Serial ports from status prints without a section of their own.

/// Ports in the capture of a connected switch. Fails with 521.
void ReadLd42SdiPorts(const QString &captureFile, QList<tSdiCard> &ports);

/// Ports in a LOG file of release 30 or later. Fails with 521.
void ReadLd37SdiPorts(const QString &logFile, QList<tSdiCard> &ports, QStringList &warnings);

/// Gives the ports their types: both prints list them in the same order. Whatever goes wrong, the rest stays untyped.
void ReadLd22TtyPorts(const QString &logFile, QList<tSdiCard> &ports);
