#pragma once

#include "app/common/state/connectionstate.h"

#include <QStringList>

/// The values of tConnection::lgConnType.
namespace ConnType {
enum Kind { Modem, Direct, Telnet, Rlogin, Ssh };
}

/// Modem or direct line.
inline bool isSerialKind(const tConnection &connection)
{
    return connection.lgConnType == ConnType::Modem || connection.lgConnType == ConnType::Direct;
}

/// In the order of tConnection::lgEmulation, from "Auto".
QStringList emulationNames();

/// Fills the serial record and the modem profile from the settings store. Serial values that cannot be read are
/// reported once and give way to the defaults. Never fails.
void LoadPropertySettings(ConnectionState &line);

/// Throws PermissionDenied.
void saveSerialSettings(const tSerialSettings &serial);

/// Empties the texts. Kind, port and emulation stay.
void ClearConnectionRecord(tConnection &connection);
