#pragma once

#include "platform/lines/line.h"

/// The lines of the terminal window, and what is done about their events.
class Transports : public QObject {
    Q_OBJECT
public:
    Line &serial();
    /// Or rlogin, whichever was opened last.
    Line &telnet();
    Line &ssh();

    /// Closes the serial port, and shows that.
    void CloseLine();
    /// Ends a telnet, rlogin or SSH link without a word.
    void closeLinks();
};
