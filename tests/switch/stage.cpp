#include "tests/switch/stage.h"

#include "tests/switch/sshwire.h"

#include <arpa/inet.h>
#include <chrono>
#include <fcntl.h>
#include <functional>
#include <netinet/tcp.h>
#include <poll.h>
#include <QThread>
#include <termios.h>
#include <thread>
#include <unistd.h>

namespace {

int failure(const char *what)
{
    perror(what);
    return 1;
}

void say(Wire &wire, const QByteArray &bytes, int bytesPerSecond)
{
    if (bytesPerSecond <= 0)
        return wire.write(bytes);
    const int block = qMax(1, bytesPerSecond / 100);
    auto due = std::chrono::steady_clock::now(); // a late wake-up is made up for, so a busy machine keeps the rate
    for (qsizetype done = 0; done < bytes.size(); done += block) {
        const QByteArray part = bytes.mid(done, block);
        due += std::chrono::microseconds(part.size() * 1'000'000 / bytesPerSecond);
        std::this_thread::sleep_until(due);
        wire.write(part);
    }
}

Player newPlayer(Performance &performance)
{
    return {performance.data.value(u"states").toObject(), performance.start, performance.mishap};
}

/// Until the caller goes (false) or the switch drops the line (true).
bool play(Player &player, Wire &wire, const Performance &performance)
{
    say(wire, player.greeting(), performance.bytesPerSecond);
    while (!player.hasDropped()) {
        const QByteArray typed = wire.read();
        if (typed.isEmpty())
            break;
        say(wire, player.take(typed), performance.bytesPerSecond);
    }
    report("ended");
    return player.hasDropped();
}

bool playAnew(Wire &wire, Performance &performance)
{
    Player player = newPlayer(performance);
    return play(player, wire, performance);
}

/// The master of a new pseudo terminal that passes all bytes unchanged; -1: there is none.
int openPseudoTerminal()
{
    const int master = posix_openpt(O_RDWR | O_NOCTTY);
    termios modes = {};
    if (master < 0 || grantpt(master) != 0 || unlockpt(master) != 0 || tcgetattr(master, &modes) != 0)
        return -1;
    cfmakeraw(&modes);
    tcsetattr(master, TCSANOW, &modes);
    close(open(ptsname(master), O_RDWR | O_NOCTTY)); // only from now on does it tell when nobody holds it open
    report("device", ptsname(master));
    return master;
}

void waitUntilOpened(int master)
{
    for (pollfd line = {.fd = master}; poll(&line, 1, 0) > 0 && (line.revents & POLLHUP);)
        QThread::msleep(10);
}

/// Calls `serve` for each connection to a port of the loopback address. It returns whether the switch dropped the line.
int listenOnLoopback(const Performance &performance, const std::function<bool(int socket)> &serve)
{
    const int on = 1;
    const int server = socket(AF_INET, SOCK_STREAM, 0);
    setsockopt(server, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in place = {AF_INET, htons(performance.port), {htonl(INADDR_LOOPBACK)}};
    auto *address = reinterpret_cast<sockaddr *>(&place);
    socklen_t size = sizeof place;
    if (bind(server, address, size) != 0 || listen(server, 8) != 0 || getsockname(server, address, &size) != 0)
        return failure("Cannot listen");
    report("port", QByteArray::number(ntohs(place.sin_port)));

    for (int caller; (caller = accept(server, nullptr, nullptr)) >= 0; close(caller)) {
        setsockopt(caller, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
        if (serve(caller) && performance.resets) {
            const linger atOnce = {.l_onoff = 1, .l_linger = 0};
            setsockopt(caller, SOL_SOCKET, SO_LINGER, &atOnce, sizeof atOnce);
        } else { // closing with unread bytes would be a reset too
            shutdown(caller, SHUT_WR);
            for (PlainWire rest(caller, caller); !rest.read().isEmpty();) { }
        }
    }
    return failure("Cannot accept a caller");
}

template <class Kind> int playAsServer(Performance &performance)
{
    return listenOnLoopback(performance, [&](int socket) {
        Kind wire(socket);
        return playAnew(wire, performance);
    });
}

}

int playOnStandardStreams(Performance &performance)
{
    termios before = {};
    const bool onTerminal = tcgetattr(STDIN_FILENO, &before) == 0;
    if (onTerminal) {
        termios raw = before;
        cfmakeraw(&raw);
        tcsetattr(STDIN_FILENO, TCSANOW, &raw);
    }

    /// In raw mode the terminal no longer turns Ctrl+C and Ctrl+D into an end.
    struct Keyboard : PlainWire {
        using PlainWire::PlainWire;
        QByteArray read() override
        {
            const QByteArray keys = PlainWire::read();
            return keys == "\003" || keys == "\004" ? QByteArray() : keys;
        }
    } wire(STDIN_FILENO, STDOUT_FILENO);
    playAnew(wire, performance);

    if (onTerminal)
        tcsetattr(STDIN_FILENO, TCSADRAIN, &before);
    return 0;
}

/// As with a cable, the switch does not notice when the port is closed. A drop takes the device away.
int playOnDirectLine(Performance &performance)
{
    const int master = openPseudoTerminal();
    if (master < 0)
        return failure("No pseudo terminal");
    PlainWire wire(master, master);
    Player player = newPlayer(performance);
    do
        waitUntilOpened(master);
    while (!play(player, wire, performance));
    return 0;
}

int playBehindModem(Performance &performance)
{
    const int master = openPseudoTerminal();
    if (master < 0)
        return failure("No pseudo terminal");
    PlainWire port(master, master);
    while (true) {
        waitUntilOpened(master);
        for (ModemWire modem(port); modem.waitForCall(performance.dialResult);)
            if (playAnew(modem, performance))
                modem.loseCarrier();
    }
}

int playAsTelnetServer(Performance &performance)
{
    return playAsServer<TelnetWire>(performance);
}

int playAsRloginServer(Performance &performance)
{
    return playAsServer<RloginWire>(performance);
}

int playAsSshServer(Performance &performance)
{
    SshHost host(performance.hostKeyFile, performance.speaksOldSsh);
    host.questions = performance.sshQuestions;
    const auto text = [&](QStringView key) { return performance.data.value(key).toString().toUtf8(); };
    host.passwords = {{text(u"user"), text(u"password")}, {text(u"serverUser"), text(u"serverPassword")}};
    return listenOnLoopback(performance, [&](int socket) {
        SshWire wire(host, socket);
        const bool dropped = playAnew(wire, performance);
        if (dropped && performance.resets)
            wire.breakOff();
        return dropped;
    });
}
