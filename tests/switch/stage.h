#pragma once

#include "tests/switch/player.h"

/// A switch and how it behaves.
struct Performance {
    QJsonObject data;
    QString start;
    int bytesPerSecond = 0; ///< 0: as fast as the line takes them
    Mishap mishap;
    bool resets = false; ///< a network line is dropped with a reset
    QByteArray dialResult;
    QString hostKeyFile;
    bool speaksOldSsh = false;
    QByteArrayList sshQuestions;
    int port = 0;
};

// Where the switch is played. Each gives the exit code; all but the first serve one caller after the other.

int playOnStandardStreams(Performance &performance);
int playOnDirectLine(Performance &performance);
int playBehindModem(Performance &performance);
int playAsTelnetServer(Performance &performance);
int playAsRloginServer(Performance &performance);
int playAsSshServer(Performance &performance);
