#pragma once

#include "app/common/state/connectionstate.h"
#include "PORTSETTINGS/clsport.h"

class QLabel;
class QLineEdit;

// What the connection details and the address book have in common.

inline constexpr Qt::WindowFlags FixedWindowHints =
    Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowSystemMenuHint | Qt::WindowCloseButtonHint;

/// A line in the window's status bar that shows its hints. No text widens the window.
QLabel *addStatusLine(FormWindow &window);

/// The way to a switch, as a window shows it. The terminal goes on with its own until the user opens this one.
struct LineChoice {
    tConnection connection;
    tSerialSettings serial; // of modem and direct lines
    bool force7Bits = false; // for captured data
};

/// The port settings component. What the user confirms there goes into the choice.
ComponentPtr<clsPort> createPortSettings(LineChoice &choice, bool offersSevenBits);

/// Opens its window with the settings of the choice, or brings it to the front.
void showPortSettings(clsPort &port, const LineChoice &choice);

/// 0: a line of this kind has no port to choose.
int usualPort(int kind);

/// Refuses keys that would make a port above 65535.
void limitPortBox(QLineEdit *box);

/// The number that the text of a port box begins with; 0, which stands for the usual port, if none.
int portNumberOf(const QString &text);
