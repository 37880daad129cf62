/*
 * Drives a serial port through QSerialPort and asks the Linux driver directly for error counters
 * and for bytes not yet sent. open() finds the device in the settings, opens it and applies the
 * values, or changes them on a port that is open already. Received data and lost devices are
 * handled in queued calls, which therefore check that the port is still open. Line errors are
 * found by comparing counters when data arrives.
 */
#include "platform/lines/serialline.h"

#include "platform/settings/settings.h"

#include <linux/serial.h>
#include <QDir>
#include <QSerialPort>
#include <sys/ioctl.h>
#include <termios.h>

using namespace Qt::StringLiterals;

namespace {

constexpr int LastPort = 20;
constexpr qint64 PortBuffer = 64 * 1024;

enum Flow { NoFlow, XonXoff, Rts, BothFlows };

struct LineError {
    int serial_icounter_struct::*count;
    SerialLine::Failure code;
    const char *text;
};

constexpr LineError LineErrors[] = {
    {&serial_icounter_struct::buf_overrun, SerialLine::ReceiveOverflow, "The receive queue has overflowed"},
    {&serial_icounter_struct::overrun, SerialLine::Overrun, "A character was overrun"},
    {&serial_icounter_struct::parity, SerialLine::ParityError, "Parity error"},
    {&serial_icounter_struct::frame, SerialLine::FramingError, "Framing error"},
    {&serial_icounter_struct::brk, SerialLine::Break, "Break"},
};

// Port 3 is the setting "Device3", or ttyS2 without one, and becomes /dev/ttyS2. An absolute path
// in the setting is used as it stands.
QString deviceOf(int port)
{
    const QString name =
        Settings(u"Zarvello"_s).text(u"Properties"_s, u"Device%1"_s.arg(port), u"ttyS%1"_s.arg(port - 1));
    return QDir(u"/dev"_s).filePath(name);
}

/// Why a device does not open.
QString obstacleAt(const QString &path, const QSerialPort &device)
{
    const QFileInfo file(path);
    if (!file.exists())
        return u"There is no device %1"_s.arg(path);
    if (!file.isReadable() || !file.isWritable()) {
        QString text = u"You have no right to use %1"_s.arg(path);
        if (file.permission(QFile::ReadGroup | QFile::WriteGroup) && file.group() != u"root")
            text += u". Ask your administrator to add you to the group %1, then log in to the computer again"_s.arg(
                file.group());
        return text;
    }
    if (device.error() == QSerialPort::PermissionError)
        return u"Another program uses %1"_s.arg(path);
    return u"%1: %2"_s.arg(path, device.errorString());
}

/// All 0 where the driver does not count.
serial_icounter_struct countsOf(const QSerialPort &device)
{
    serial_icounter_struct counts = {};
    ioctl(device.handle(), TIOCGICOUNT, &counts);
    return counts;
}

bool setParity(QSerialPort &device, QChar letter)
{
    constexpr QSerialPort::Parity parities[] = {QSerialPort::NoParity, QSerialPort::OddParity, QSerialPort::EvenParity,
        QSerialPort::MarkParity, QSerialPort::SpaceParity};
    // The place of the letter picks the parity: 'e' is at 2, EvenParity. An unknown or capital
    // letter gives -1 and is refused.
    const qsizetype place = "noems"_L1.indexOf(letter);
    return place >= 0 && device.setParity(parities[place]);
}

bool setFlow(QSerialPort &device, int flow)
{
    switch (flow) {
    case NoFlow:
        return device.setFlowControl(QSerialPort::NoFlowControl);
    case XonXoff:
        return device.setFlowControl(QSerialPort::SoftwareControl);
    case Rts:
        return device.setFlowControl(QSerialPort::HardwareControl);
    case BothFlows: { // QSerialPort knows one kind at a time
        termios modes = {};
        if (!device.setFlowControl(QSerialPort::HardwareControl) || tcgetattr(device.handle(), &modes) != 0)
            return false;
        // Added to the modes read back after the hardware setting, so that RTS/CTS stays on beside
        // Xon/Xoff.
        modes.c_iflag |= IXON | IXOFF;
        return tcsetattr(device.handle(), TCSANOW, &modes) == 0;
    }
    default:
        return true;
    }
}

bool configure(QSerialPort &device, const SerialSetup &setup)
{
    if (setup.dataBits < QSerialPort::Data5 || setup.dataBits > QSerialPort::Data8)
        return false;
    if (SerialLine::knowsStopBits(setup.stopBits)
        && !device.setStopBits(setup.stopBits == 2 ? QSerialPort::TwoStop : QSerialPort::OneStop))
        return false;
    // Stops at the first value refused, with the earlier ones already set; open() then closes the
    // port.
    return device.setBaudRate(setup.bauds) && device.setDataBits(QSerialPort::DataBits(setup.dataBits))
        && setParity(device, setup.parity) && setFlow(device, setup.flow);
}

}

struct SerialLine::Data {
    QSerialPort device;
    int port = 1;
    QString obstacle;
    int openings = 0; ///< tells a late signal of an earlier opening
    // Both hold running totals of the driver: atOpening is the base for errorCounts(), and
    // reported has the totals last compared, so that an error is signalled once.
    serial_icounter_struct atOpening = {};
    serial_icounter_struct reported = {};
};

SerialLine::SerialLine(QObject *parent)
    : Line(parent)
    , d(std::make_unique<Data>())
{
    // Queued: the port announces no more data as long as a handler of its own signal runs.
    connect(&d->device, &QSerialPort::readyRead, this, &SerialLine::takeReceived, Qt::QueuedConnection);
    connect(&d->device, &QSerialPort::errorOccurred, this, [this](QSerialPort::SerialPortError error) {
        if (error != QSerialPort::ResourceError && error != QSerialPort::ReadError && error != QSerialPort::WriteError)
            return;
        // The text is fetched now, as a later error could replace it. If the line is closed and
        // opened again before the call runs, openings has gone from, say, 4 to 5 and the call does
        // nothing.
        const auto loseThisOpening = [this, opening = d->openings, reason = d->device.errorString()] {
            if (opening == d->openings)
                lose(reason);
        };
        QMetaObject::invokeMethod(this, loseThisOpening, Qt::QueuedConnection);
    });
}

SerialLine::~SerialLine()
{
    blockSignals(true);
    SerialLine::close();
}

bool SerialLine::open(const SerialSetup &setup)
{
    if (setup.port != d->port)
        close();
    d->port = setup.port;
    const QString path = deviceOf(setup.port);
    // Set in advance as the reason for the returns below that give no other.
    d->obstacle = u"%1 does not take these settings"_s.arg(path);
    if (d->device.isOpen()) {
        if (!configure(d->device, setup))
            close();
        return d->device.isOpen();
    }

    if (setup.port < 1 || setup.port > LastPort)
        return false;
    ++d->openings;
    d->device.setPortName(path);
    if (!d->device.open(QIODevice::ReadWrite)) {
        d->obstacle = obstacleAt(path, d->device);
        return false;
    }
    if (!configure(d->device, setup)) {
        // Not close(): Open was not announced, so Closed must not be either.
        d->device.close();
        return false;
    }
    receive();
    // The driver's totals need not start at 0 with an opening. With 7 parity errors here and 9
    // later, errorCounts() gives 2.
    d->atOpening = d->reported = countsOf(d->device);
    Q_EMIT stateChanged(Open);
    return true;
}

QString SerialLine::obstacle() const
{
    return d->obstacle;
}

bool SerialLine::knowsStopBits(double stopBits)
{
    return stopBits == 1 || stopBits == 2;
}

SerialLine::ErrorCounts SerialLine::errorCounts() const
{
    const serial_icounter_struct now = d->device.isOpen() ? countsOf(d->device) : d->reported;
    return {now.parity - d->atOpening.parity, now.frame - d->atOpening.frame, now.overrun - d->atOpening.overrun,
        now.buf_overrun - d->atOpening.buf_overrun};
}

Line::State SerialLine::state() const
{
    return d->device.isOpen() ? Open : Closed;
}

void SerialLine::send(const QByteArray &bytes)
{
    if (!d->device.isOpen())
        return;
    // Checked before adding: at 65536 bytes a further block of whatever size is taken, at 65537 it
    // is dropped with a signal and the line stays open.
    if (unsent() > PortBuffer)
        Q_EMIT failed(SendQueueFull, u"The send queue is full"_s);
    else
        d->device.write(bytes);
}

qint64 SerialLine::unsent() const
{
    if (!d->device.isOpen())
        return 0;
    int inDriver = 0;
    ioctl(d->device.handle(), TIOCOUTQ, &inDriver);
    // What Qt still holds plus what the driver holds; the second part counts as 0 if the driver
    // does not tell.
    return d->device.bytesToWrite() + inDriver;
}

void SerialLine::close()
{
    if (!d->device.isOpen())
        return;
    if (unsent() > 0) // or the driver holds the program up until they have left
        d->device.clear(QSerialPort::Output);
    d->device.close();
    Q_EMIT stateChanged(Closed);
}

void SerialLine::takeReceived()
{
    // Errors go first, and a handler of theirs may close the port, hence the check after it.
    reportLineErrors();
    if (d->device.isOpen())
        arrived(d->device.readAll());
}

void SerialLine::reportLineErrors()
{
    if (!d->device.isOpen())
        return;
    const serial_icounter_struct now = countsOf(d->device);
    // Replaced before the signals, so that a handler that runs events does not cause the same
    // errors to be told twice. Three new parity errors give one signal.
    const serial_icounter_struct before = std::exchange(d->reported, now);
    for (const LineError &error : LineErrors)
        if (now.*error.count > before.*error.count)
            Q_EMIT failed(error.code, QString::fromLatin1(error.text));
}

void SerialLine::lose(const QString &reason)
{
    if (!d->device.isOpen())
        return;
    // Closed directly, since close() would send stateChanged before failed.
    d->device.close();
    Q_EMIT failed(DeviceLost, reason);
    if (!d->device.isOpen())
        Q_EMIT stateChanged(Closed);
}
