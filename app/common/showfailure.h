#pragma once

#include "platform/boxes/boxes.h"
#include "platform/error/error.h"

/// Runs some work, shows its failure, and passes it on.
template <class Work> auto showAndPassOn(Work work)
{
    try {
        return work();
    } catch (const Error &failure) {
        dialogs().ask({.text = failure.description, .icon = Icon::Critical});
        throw;
    }
}

/// Runs some work and shows its failure, if any. What was done before it stays.
template <class Work> void showFailure(Work work)
{
    try {
        showAndPassOn(work);
    } catch (const Error &) {
        return;
    }
}
