#include "app/terminal/transports.h"

#include "app/terminal/connectionsettings.h"
#include "app/terminal/socketerrors.h"
#include "platform/boxes/boxes.h"
#include "platform/error/error.h"
#include "platform/lines/vtdisplay.h"
#include "platform/text/text.h"

#include <QApplication>
#include <QScopedValueRollback>

using namespace Qt::StringLiterals;

namespace {

constexpr VtDisplay::Emulation UsualEmulation = VtDisplay::Vt220;

void showPlainBox(const QString &text)
{
    dialogs().ask({.text = text, .title = QCoreApplication::applicationName()});
}

void showCriticalBox(const QString &text)
{
    dialogs().ask({.text = text, .icon = Icon::Critical});
}

/// No value: "Auto".
std::optional<VtDisplay::Emulation> emulationOf(const tConnection &connection)
{
    if (connection.lgEmulation < 1 || connection.lgEmulation >= emulationNames().size())
        return std::nullopt;
    return static_cast<VtDisplay::Emulation>(connection.lgEmulation - 1);
}

QString serialTroubleText(int code, const SerialLine::ErrorCounts &counts)
{
    switch (code) {
    case SerialLine::ReceiveOverflow:
        return u"Receive Queue overflow"_s;
    case SerialLine::Overrun:
        return u"Receive OverRun Error"_s;
    case SerialLine::ParityError:
        return u"Receive Parity error"_s;
    case SerialLine::FramingError:
        return u"Receive Framing error"_s;
    case SerialLine::Break:
        return u"Break detected"_s;
    case SerialLine::SendQueueFull:
        return u"TX queue is full"_s;
    default:
        return u"Error %1: P=%2 F=%3O=%4"_s.arg(code).arg(counts.parity).arg(counts.framing).arg(counts.overrun);
    }
}

}

Transports::Transports(Program &state, Console &console, Capture &capture, VtDisplay &display)
    : m_connection(state.line)
    , m_extract(state.extract)
    , m_console(console)
    , m_capture(capture)
    , m_display(display)
    , m_sender(state, *this, console)
{
    for (const Line *line : std::initializer_list<Line *>{&m_serial, &m_telnet, &m_rlogin, &m_ssh})
        connect(line, &Line::received, this, &Transports::takeReceived);
    for (const Line *link : std::initializer_list<Line *>{&m_telnet, &m_rlogin, &m_ssh})
        connect(link, &Line::stateChanged, this, &Transports::linkChanged);
    connect(&m_serial, &Line::failed, this, &Transports::serialFailed);
    connect(&m_telnet, &Line::failed, this, &Transports::telnetFailed);
    connect(&m_rlogin, &Line::failed, this, &Transports::telnetFailed);
    connect(&m_ssh, &Line::failed, this, [this](int, const QString &text) { sshFailed(text); });
    connect(&m_ssh, &Line::stateChanged, this, &Transports::sshStateChanged);
}

Transports::~Transports()
{
    for (const Line *line : std::initializer_list<Line *>{&m_serial, &m_telnet, &m_rlogin, &m_ssh})
        line->disconnect(this);
}

QStringList Transports::receiveErrors() const
{
    if (&m_sender.line() != &m_serial)
        return {};
    const SerialLine::ErrorCounts now = m_serial.errorCounts();
    const std::pair<SerialLine::Failure, int> kinds[] = {
        {SerialLine::ReceiveOverflow, now.overflow - m_errorsBefore.overflow},
        {SerialLine::Overrun, now.overrun - m_errorsBefore.overrun},
        {SerialLine::ParityError, now.parity - m_errorsBefore.parity},
        {SerialLine::FramingError, now.framing - m_errorsBefore.framing},
    };
    QStringList errors;
    for (const auto &[code, count] : kinds)
        if (count > 0)
            errors.append(u"%1: %2"_s.arg(serialTroubleText(code, now)).arg(count));
    return errors;
}

bool Transports::takeSerialSettings()
{
    const tSerialSettings &serial = m_connection.glbSerial;
    if (serial.sParity.size() != 1 || !u"noems"_s.contains(serial.sParity)) {
        showCriticalBox(u"Parity unknown. Please, reselect Parity"_s);
        return false;
    }
    m_setup.port = serial.iCommPort;
    m_setup.bauds = serial.lgBauds;
    m_setup.dataBits = serial.iDatabits;
    m_setup.parity = serial.sParity.front();

    if (SerialLine::knowsStopBits(serial.dStopbit))
        m_setup.stopBits = serial.dStopbit;
    else
        showCriticalBox(u"Stop bit unknown. Please, reselect StopBit"_s);
    if (serial.lgHandshaking >= 0 && serial.lgHandshaking <= 3)
        m_setup.flow = serial.lgHandshaking;
    else
        showCriticalBox(u"Flow control unknown. Please, reselect a Flow control"_s);
    if (serial.lgEcho == 0 || serial.lgEcho == 1)
        m_echoesKeys = serial.lgEcho == 0;
    return true;
}

bool Transports::openSerial()
{
    if (m_serial.state() == Line::Open && m_connection.glbSerial.iCommPort != m_setup.port)
        CloseLine();
    m_display.setEmulation(emulationOf(m_connection.glbConnection).value_or(UsualEmulation));
    if (!takeSerialSettings())
        return false;

    try {
        setUpPort(); // closing an open one would make a modem hang up
    } catch (const Error &) {
        return false;
    }
    m_sender.Pause(1000);
    return true;
}

void Transports::OpenLine()
{
    m_serial.close();
    setUpPort();
}

/// Opens the port. One that is open takes the values and stays open.
void Transports::setUpPort()
{
    const bool wasOpen = m_serial.state() == Line::Open;
    const bool isOpen = m_serial.open(m_setup);
    if (!wasOpen || !isOpen) {
        m_console.setPanel(Console::Status, isOpen ? u"Status: Line Opened"_s : u"Status: Line Closed"_s);
        Q_EMIT serialPortChanged(isOpen);
    }
    m_console.setPanel(Console::Port, u"COM%1"_s.arg(m_setup.port));
    if (!isOpen) {
        const QString text = u"Port %1 can not be opened\r\r%2"_s.arg(m_setup.port).arg(m_serial.obstacle());
        dialogs().ask({.text = text, .icon = Icon::Exclamation});
        throw Error::own(283);
    }
    m_console.setPanel(Console::Settings,
        u"Settings: %1,%2,%3,%4"_s.arg(m_setup.bauds).arg(m_setup.dataBits).arg(m_setup.parity).arg(m_setup.stopBits));
}

void Transports::CloseLine()
{
    m_serial.close();
    m_console.setPanel(Console::Status, u"Status: Line Closed "_s);
    Q_EMIT serialPortChanged(false);
}

void Transports::serialFailed(int code)
{
    Q_EMIT serialTrouble(serialTroubleText(code, m_serial.errorCounts()));
    if (code == SerialLine::DeviceLost)
        CloseLine();
}

bool Transports::openTelnet()
{
    const auto emulation = emulationOf(m_connection.glbConnection);
    m_terminalName = emulation ? VtDisplay::terminalName(*emulation) : QString();
    m_display.setEmulation(emulation.value_or(UsualEmulation));

    connectTelnet();
    const auto isDecided = [this] { return telnet().state() != Line::Opening; };
    while (!isDecided() && !m_sender.isCancelled())
        m_sender.waitUntil(isDecided, 1000);

    if (m_connection.glbTelnetErrCode > 0)
        reportFatalError(m_connection);
    return m_connection.glbTelnetErrCode <= 0;
}

void Transports::connectTelnet()
{
    const tConnection &connection = m_connection.glbConnection;
    const QString host = trimBlanks(connection.sPhoneOrHost);
    m_connection.glbTelnetErrCode = 0;
    m_connection.glbTelnetErrText.clear();
    telnet().close();
    if (connection.lgConnType == ConnType::Rlogin) {
        m_telnetOrRlogin = &m_rlogin;
        // The switch's rlogin users are numbers.
        m_rlogin.open(host, numberText(leadingNumber(connection.sUserID)), m_terminalName);
    } else {
        m_telnetOrRlogin = &m_telnet;
        m_telnet.open(host, connection.lgPort, m_terminalName);
    }
}

void Transports::telnetFailed(int code, const QString &text)
{
    const QScopedValueRollback busy(m_handlers, m_handlers + 1);
    const QString notice = recordSocketError(code, text, m_connection);
    if (m_connection.glbTelnetErrCode > 0)
        telnet().close();
    if (!notice.isEmpty())
        showPlainBox(notice);
}

void Transports::openSsh()
{
    const tConnection &connection = m_connection.glbConnection;
    m_display.setEmulation(UsualEmulation);
    m_ssh.open(trimBlanks(connection.sPhoneOrHost), connection.lgPort, connection.sUserID, connection.sPassword);
}

/// The window stays after a link that never came up, so that the reason can be read: a sentence a line, as the display
/// is wider than the window.
void Transports::sshFailed(const QString &text)
{
    if (!m_sshIsUp)
        m_display.show(toAnsi(u"Connect failed: %1\r\n"_s.arg(text).replace(u". "_s, u".\r\n"_s)));
}

void Transports::sshStateChanged(Line::State state)
{
    m_console.setPanel(Console::Status, m_ssh.stateText());
    if (state == Line::Open) {
        m_sshIsUp = true;
        m_display.show("Connected!\r\n");
        m_console.setPanel(Console::Port, u"connected"_s);
    } else if (state == Line::Closed) {
        m_sender.bLoginSent = false;
        m_lastShown.clear();
        m_console.setPanel(Console::Port, u"disconnect"_s);
        QApplication::beep();
        if (std::exchange(m_sshIsUp, false) && m_display.isVisible()) {
            {
                const QScopedValueRollback busy(m_handlers, m_handlers + 1);
                reportDroppedConnection();
            }
            Q_EMIT sshDropped();
        }
    }
}

void Transports::answerShellPrompt(const QByteArray &shown)
{
    if (!m_connection.glbUseSsh || m_sender.bLoginSent)
        return;
    m_lastShown = (m_lastShown + shown.right(2)).right(2);
    if (m_lastShown != "$ " && m_lastShown != "% " && m_lastShown != "# ")
        return;
    m_sender.bLoginSent = true;
    m_ssh.send("qnlogin\r\n");
    m_sender.Pause(100);
    m_ssh.send("\r\n");
}

void Transports::reconnect()
{
    if (m_connection.glbUseTelnet && telnet().state() == Line::Closed)
        connectTelnet();
    if (m_connection.glbUseSsh && m_ssh.state() == Line::Closed)
        openSsh();
}

void Transports::closeLinks()
{
    m_sshIsUp = false;
    m_ssh.close();
    telnet().close();
}

void Transports::sendKeys(const QByteArray &keys)
{
    const Line &line = m_sender.line();
    if (line.state() != Line::Open)
        return;
    m_sender.sendKeys(keys);
    if (&line == &m_serial && m_echoesKeys)
        m_display.show(keys);
}

void Transports::takeReceived()
{
    Line &line = m_sender.line();
    if (m_isTaking)
        return;

    // More may come while a box tells of a failure; it is taken afterwards, in its turn.
    const QScopedValueRollback taking(m_isTaking, true);
    const QScopedValueRollback busy(m_handlers, m_handlers + 1);
    while (!m_extract.bScriptRunning && line.waiting() > 0) {
        QByteArray text = m_sender.receiveFrom(line);
        m_console.showReceived(text);
        if (&line == &m_serial)
            m_capture.WriteReceivedTextToLog(text);
        else if (&line == &telnet())
            m_capture.WriteTelnetTextToLog(text);
    }
}
