#pragma once

#include "app/common/logfile.h"
#include "app/common/state/loadedsite.h"

/// Serial ports in a LOG file before release 30. Comes behind the I/O devices, which tell whether there must be some.
/// Fails with 526.
void ReadSdiPorts(const QString &logFile, LoadedSite &site);

// Status prints of ports in other sections and files are read by the same rules.

/// Goes from the load of an overlay, "LD 42", behind its STAT command. False: another overlay is loaded first, as when
/// the switch has refused this one.
bool seekPortStatus(LogFile &log, QStringView overlay);

/// The ports then count as none, which the user must know.
void warnOfMissingPorts(QStringList &warnings, QStringView overlay);

/// Whether such a print ends with this line: ".****" or "END."
bool endsPortPrint(const QString &line);

/// The next line of such a print, trimmed; none at its end. A refusal like "LOOP DSBL" is too short for a port.
std::optional<QString> nextPortLine(LogFile &log);

/// Reads what stands behind the kind of a port: "0 PORT ENBL". The overlay that prints it, "LD 42", is for messages.
tSdiCard readPort(const LogFile &log, QStringView overlay, const QString &kind, QString text);
