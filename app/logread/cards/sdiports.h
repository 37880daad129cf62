#pragma once

#include "app/common/logfile.h"
#include "app/common/state/sitecards.h"

/// Serial ports in a LOG file before release 30. Fails with 526.
void ReadSdiPorts(const QString &logFile, QList<tSdiCard> &ports);

// Status prints of ports in other sections and files are read by the same rules.

/// Whether such a print ends with this line: ".****" or "END."
bool endsPortPrint(const QString &line);

/// The next line of such a print, trimmed; none at its end.
std::optional<QString> nextPortLine(LogFile &log);

/// Reads what stands behind the kind of a port: "0 PORT ENBL". The overlay that prints it, "LD 42", is for messages.
tSdiCard readPort(const LogFile &log, QStringView overlay, const QString &kind, QString text);
