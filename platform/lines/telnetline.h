#pragma once

#include "platform/lines/socketline.h"

#include <bitset>

class PLATFORM_EXPORT TelnetLine : public SocketLine {
    Q_OBJECT
public:
    static constexpr int UsualPort = 23;

    using SocketLine::SocketLine;

    /// `terminal`: see VtDisplay::terminalName; empty means "vt100". Port 0 means the usual one.
    void open(const QString &host, int port, const QString &terminal);
    void send(const QByteArray &bytes) override;

private:
    enum class Expect { Data, DataAfterCr, Command, Option, Request, RequestCommand };

    void begin() override;
    void decode(const QByteArray &bytes) override;
    void take(quint8 byte, QByteArray &data);
    void takeCommand(quint8 command, QByteArray &data);
    void negotiate(quint8 verb, quint8 option);
    void tell(quint8 option, const QByteArray &value);

    QByteArray m_terminal;
    Expect m_expect = Expect::Data;
    quint8 m_verb = 0;
    QByteArray m_request; ///< of a subnegotiation
    std::bitset<256> m_ours; ///< options in force on this side
    std::bitset<256> m_theirs;
};
