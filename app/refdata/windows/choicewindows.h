#pragma once

#include "platform/boxes/boxes.h"
#include "platform/windows/windows.h"

/// Answers a question with a window of its own. One that hides has an answer; one that closes has none.
template <class Window> std::optional<QStringList> answerOf(const Choice &choice)
{
    FormSlot<Window> window;
    window.load(choice, windowInFront())->showModal();
    return window.get() ? std::optional(window.get()->answer()) : std::nullopt;
}

/// Lets the windows frmCLASSquantity and frmIpCardUsage answer their questions.
void registerReferenceDataWindows();
