#pragma once

#include "app/common/state/connectionstate.h"

/// Takes note of a failure of a telnet or rlogin link in glbTelnetErrCode and glbTelnetErrText; a code there means that
/// the link must end. Gives what the user is to be told at once, mostly nothing.
QString recordSocketError(int code, const QString &text, ConnectionState &line);

/// Tells of the failure on record.
void reportFatalError(const ConnectionState &line);

/// For a line that has ended without a code.
void reportDroppedConnection();
