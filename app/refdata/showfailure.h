#pragma once

#include "platform/boxes/boxes.h"
#include "platform/error/error.h"

/// Runs some work and shows its failure, if any, in place of passing it on. What was done before it stays.
template <class Work> void showFailure(Work work)
{
    try {
        work();
    } catch (const Error &failure) {
        dialogs().ask({.text = failure.description, .icon = Icon::Critical});
    }
}
