#pragma once

#include "app/common/state/program.h"
#include "app/terminal/script/clock.h"
#include "app/terminal/script/console.h"
#include "platform/lines/line.h"

/// The three transports. The connection's flags say which of them carries the dialogue.
class Lines {
public:
    virtual ~Lines() = default;

    virtual Line &serial() = 0;
    /// Or rlogin, whichever was opened last.
    virtual Line &telnet() = 0;
    virtual Line &ssh() = 0;

    /// What was wrong with characters received since the extraction began, a line for each kind of fault.
    virtual QStringList receiveErrors() const = 0;
};

/// Sends to the switch and waits. Events run during every wait, and every wait ends when the run is cancelled.
class Sender {
public:
    Sender(Program &state, Lines &lines, const Console &console);

    /// The transport of the current connection.
    Line &line() const;
    QStringList receiveErrors() const { return m_lines.receiveErrors(); }

    /// What a line has brought, as display, search and capture are to see it: without the NULs that a switch pads with,
    /// and cut to seven bits if the user wants that.
    QByteArray receiveFrom(Line &line, qint64 most = -1) const;

    /// The flag stays set after a run, so it counts during one only.
    bool isCancelled() const;

    /// No line end is added. With the delay the characters go one by one. Says nothing of a failure.
    void SendToSwitch(const QString &text, bool asciiDelay = false);

    /// A carriage return that belongs to no command: it is to wake the switch.
    void wakeSwitch();
    /// Keys of the user, at any time. What they have only begun to type is spoilt before the next command.
    void sendKeys(const QByteArray &keys);
    /// How many returns have gone out beside the commands. The switch answers each with one more prompt.
    int extraReturns() const { return m_extraReturns; }
    /// Of these, the ones before the last command. Others may go out while it is still being sent.
    int earlierReturns() const { return m_earlierReturns; }
    /// The other keys of the user.
    int extraLetters() const { return m_extraLetters; }

    // Lengths are milliseconds, and 0 means 100.

    void Pause(double length);
    /// Ends early when the telnet link is closed or has something to read.
    void PauseTelnet(double length);
    /// Ends early when the SSH link is not being opened or has something to read.
    void PauseSSH(double length);
    void PauseSSHIgnoreData(double length) { Pause(length); }

    /// For something that the other side does.
    void waitUntil(const Clock::Condition &done, int milliseconds);

    /// The shell in front of the switch, behind SSH, has had its command, or a script gives it.
    bool bLoginSent = false;

    /// The switch sends back what it is sent.
    bool hasEcho = false;

private:
    void pauseUntil(const Clock::Condition &done, double length);
    Line *lineToSendOn() const;

    ConnectionState &m_connection;
    const ExtractionData &m_extract;
    Lines &m_lines;
    const Console &m_console;
    bool m_programEnds = false;
    int m_extraReturns = 0;
    int m_earlierReturns = 0;
    int m_extraLetters = 0;
    QByteArray m_halfTyped; ///< by the user, without Enter so far
};

/// A number of the section "Properties" in the settings store.
double propertyNumber(const QString &key, double missing);
