#pragma once

#include "platform/lines/networkline.h"

class PLATFORM_EXPORT TelnetLine : public NetworkLine {
    Q_OBJECT
public:
    using NetworkLine::NetworkLine;

    /// `terminal`: see VtDisplay::terminalName; empty means "vt100". Port 0 means 23.
    void open(const QString &host, int port, const QString &terminal);
    void send(const QByteArray &bytes) override;

private:
    void connected() override;
    void decode(const QByteArray &bytes) override;
};
