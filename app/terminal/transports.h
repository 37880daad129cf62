#pragma once

#include "app/terminal/script/capture.h"
#include "app/terminal/script/sender.h"
#include "platform/lines/rloginline.h"
#include "platform/lines/serialline.h"
#include "platform/lines/sshline.h"
#include "platform/lines/telnetline.h"

class VtDisplay;

/// The lines of the terminal window, and what is done about their events. While a script runs it takes the received
/// data itself; at other times it goes from here to the display and the capture.
class Transports : public QObject, public Lines {
    Q_OBJECT
public:
    Transports(Program &state, Console &console, Capture &capture, VtDisplay &display);
    ~Transports() override;

    Line &serial() override { return m_serial; }
    Line &telnet() override { return *m_telnetOrRlogin; }
    Line &ssh() override { return m_ssh; }

    QStringList receiveErrors() const override;
    /// Those so far belong to no extraction.
    void forgetReceiveErrors() { m_errorsBefore = m_serial.errorCounts(); }

    Sender &sender() { return m_sender; }

    // These open the current connection. False: the user has been told why not.

    bool openSerial();
    /// Or rlogin. Returns when the link is open or has failed. A time-out is reported, but counts as no failure here.
    bool openTelnet();
    /// Returns at once.
    void openSsh();

    /// Opens the serial port anew, as it was set up last. Throws 283 after it has told the user.
    void OpenLine();
    /// Closes the serial port, and shows that.
    void CloseLine();

    /// Begins to open a telnet, rlogin or SSH link that is closed.
    void reconnect();
    /// Ends such a link without a word.
    void closeLinks();

    void sendKeys(const QByteArray &keys);

    /// Passes on what the line of the connection has received, unless a script runs.
    void takeReceived();

    /// Looks at shown text for the first prompt of a shell behind SSH, and goes on from there to the switch.
    void answerShellPrompt(const QByteArray &shown);

    /// An event of a line is being handled, with a pause or a box.
    bool isBusy() const { return m_handlers > 0; }

Q_SIGNALS:
    void serialPortChanged(bool isOpen);
    /// A telnet, rlogin or SSH link has another state.
    void linkChanged();
    void serialTrouble(const QString &text);
    /// The user has been told.
    void sshDropped();

private:
    bool takeSerialSettings();
    void setUpPort();
    void connectTelnet();
    void telnetFailed(int code, const QString &text);
    void serialFailed(int code);
    void sshFailed(const QString &text);
    void sshStateChanged(Line::State state);

    ConnectionState &m_connection;
    const ExtractionData &m_extract;
    Console &m_console;
    Capture &m_capture;
    VtDisplay &m_display;
    Sender m_sender;

    SerialLine m_serial;
    TelnetLine m_telnet;
    RloginLine m_rlogin;
    SshLine m_ssh;
    Line *m_telnetOrRlogin = &m_telnet;

    SerialSetup m_setup;
    SerialLine::ErrorCounts m_errorsBefore;
    bool m_echoesKeys = false;
    QString m_terminalName; ///< told to a telnet or rlogin host
    bool m_sshIsUp = false; ///< and not being closed from here
    QByteArray m_lastShown;
    bool m_isTaking = false;
    int m_handlers = 0;
};
