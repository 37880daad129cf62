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

/// The port settings component. What the user confirms there holds for the whole program at once.
ComponentPtr<clsPort> createPortSettings(ConnectionState &line);

/// Opens its window with the settings in force, or brings it to the front.
void showPortSettings(clsPort &port, const ConnectionState &line, bool offerSevenBits);

/// At most four characters can be typed. A longer port of an address book entry is shown whole.
void limitPortBox(QLineEdit *box);

/// The number that the text of a port box begins with; 0, which stands for the usual port, if none.
int portNumberOf(const QString &text);
