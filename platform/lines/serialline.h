#pragma once

#include "platform/lines/line.h"

#include <memory>

struct SerialSetup {
    int port = 1; ///< 1 to 20; its device is the setting "Device1" to "Device20" of "Properties"
    int bauds = 9600;
    int dataBits = 8;
    QChar parity = u'n'; ///< n, o, e, m, s
    double stopBits = 1;
    int flow = 0; ///< 0 none, 1 Xon/Xoff, 2 RTS, 3 both
};

/// A serial port, with or without a modem behind it.
class PLATFORM_EXPORT SerialLine : public Line {
    Q_OBJECT
public:
    /// The codes of `failed`. Only the last one closes the line.
    enum Failure {
        ReceiveOverflow = 1,
        Overrun = 2,
        ParityError = 4,
        FramingError = 8,
        Break = 10,
        SendQueueFull = 100,
        DeviceLost = 1000,
    };

    /// Up to this moment since the port was opened; 0 where the system does not count.
    struct ErrorCounts {
        int parity = 0;
        int framing = 0;
        int overrun = 0;
        int overflow = 0; ///< of the receive queue
    };

    explicit SerialLine(QObject *parent = nullptr);
    ~SerialLine() override;

    /// Also while open: the same port takes the new values and stays open. Stop bits and flow control that are not
    /// known stay as they are. False: the port is missing, busy or refuses the values, and the line is closed.
    bool open(const SerialSetup &setup);
    /// Why open() has failed, with the name of the device.
    QString obstacle() const;

    /// 1 and 2. This system's ports have no 1.5.
    static bool knowsStopBits(double stopBits);

    ErrorCounts errorCounts() const;

    State state() const override;
    void send(const QByteArray &bytes) override;
    qint64 unsent() const override;
    void close() override;

private:
    void takeReceived();
    void reportLineErrors();
    void lose(const QString &reason);

    struct Data;
    std::unique_ptr<Data> d;
};
