#pragma once

#include "platform/error/error.h"

/// Number and text of the program's own error that a call ends with: "261 Site ID not found". Empty when it ends well.
template <class Call> QString failureOf(Call call)
{
    try {
        call();
    } catch (const Error &error) {
        return QStringLiteral("%1 %2").arg(error.ownNumber()).arg(error.description);
    }
    return {};
}
