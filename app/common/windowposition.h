#pragma once

#include <QString>

class QWidget;

/// The placement a window goes back to on request. Lengths are in twips.
struct clsWindowPosition {
    int iWndState = 0; // 0 normal, 1 minimised, 2 maximised
    int lgWidth = 0;
    int lgHeight = 0;
    int lgTop = 0;
    int lgLeft = 0;
};

/// Puts a window that is about to open where it stood last, in the middle of the screen the first time. The section
/// names it in the settings store: "Terminal" or "CancelSend". Gives the placement it has by design.
clsWindowPosition RestoreWindowPosition(QWidget &window, const QString &section);

/// Keeps place, size and state of a window that closes, if they have changed and, when asked, the user agrees.
void SaveWindowPosition(const QWidget &window, const QString &section, bool askFirst);

void ApplyWindowPosition(QWidget &window, const clsWindowPosition &position);
