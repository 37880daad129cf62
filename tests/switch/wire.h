#pragma once

#include <QByteArray>

/// The switch's end of one line. Its calls block.
class Wire {
public:
    virtual ~Wire() = default;

    /// Empty: the other side has gone.
    virtual QByteArray read() = 0;
    virtual void write(const QByteArray &bytes) = 0;
};

/// Over descriptors that it does not own.
class PlainWire : public Wire {
public:
    PlainWire(int input, int output);

    QByteArray read() override;
    void write(const QByteArray &bytes) override;

private:
    int m_input;
    int m_output;
};

/// Asks for the terminal's type and size, and reports them.
class TelnetWire : public PlainWire {
public:
    explicit TelnetWire(int socket);

    QByteArray read() override;
    void write(const QByteArray &bytes) override;

private:
    /// How many of the pending bytes were taken; 0: they end within a command.
    qsizetype takeCommand(QByteArray &data);

    QByteArray m_pending;
};

/// Reports the client's names and terminal, and accepts every user.
class RloginWire : public PlainWire {
public:
    explicit RloginWire(int socket);
};

/// A modem in front of the switch. Unlike a real one it needs no silence around "+++".
class ModemWire : public Wire {
public:
    explicit ModemWire(Wire &port);

    /// Obeys commands until a call stands. Each number that is dialled gets this result. False: the port was closed.
    bool waitForCall(const QByteArray &dialResult);
    void loseCarrier();

    QByteArray read() override;
    void write(const QByteArray &bytes) override;

private:
    /// Empty: the port was closed.
    QByteArray readCommand();
    void say(const QByteArray &result);

    Wire &m_port;
    QByteArray m_pending;
    int m_pluses = 0;
    bool m_escaped = false;
};
