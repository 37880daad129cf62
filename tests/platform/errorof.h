#pragma once

#include "platform/error/error.h"

/// The number of the Error that a call ends with, 0 when it ends well.
template <class Call> qint32 errorOf(Call call)
{
    try {
        call();
    } catch (const Error &error) {
        return error.number;
    }
    return 0;
}
