#pragma once

#include <QFile>
#include <QList>
#include <QString>

/// A switch and the way to it; also an entry of the address book.
struct tConnection {
    QString sServerUserID; // log-in of a server on the way
    QString sServerPassword;
    QString sUserID; // log-in of the switch
    QString sPassword;
    QString sPhoneOrHost;
    int lgEmulation = 0; // 0 Auto, 1 vTty, 2 vt52, 3 vt100, 4/5 vt220 with 7/8 bits, 6/7 vt320 with 7/8 bits
    int lgPort = 0; // 0: the port that goes with the kind
    int lgConnType = 0; // 0 modem, 1 direct, 2 telnet, 3 rlogin, 4 SSH
    QString sCustom1;
    QString sCustom2;
};

struct tSerialSettings {
    int iCommPort = 0; // 1 to 20
    int lgBauds = 0;
    int iDatabits = 0;
    QString sParity; // n, o, e, m, s
    double dStopbit = 0; // 1, 1.5, 2
    int lgHandshaking = 0; // 0 none, 1 Xon/Xoff, 2 RTS, 3 both
    int lgEcho = 0; // 0 on, 1 off
};

struct tModemProfile {
    QString sDialPrefix;
    QString sDialSuffix;
    QString sHangupPrefix;
    QString sHangupSuffix;
    QString sInit;
    int lgGuardTime = 0; // milliseconds
    int iProfile = 0; // 0 custom, 1 V.90, 2 V.92
};

/// A line of the script section that runs on the switch.
struct ScriptLine {
    QString sCommand;
    QString sPrompt; // to wait for
    QString sCommandEnd;
    QString sComment; // shown as progress
};

/// The line to a switch, the capture that it fills and the section that runs on it.
struct ConnectionState {
    tConnection glbConnection;
    tSerialSettings glbSerial;
    tModemProfile glbModem;
    bool glbUseTelnet = false; // or rlogin
    bool glbUseSsh = false;
    bool glbForce7Bits = false; // for captured data
    QString glbLogFileName;
    QFile glbLogFileNo; // the capture while it is open
    QFile glbTempFileNo; // the same for a pre-extraction
    int glbTelnetErrCode = 0;
    QString glbTelnetErrText;
    bool glbCancelSend = false; // the user cancels the running section
    bool glbSerialWaitBroken = false; // a wait for a prompt was left early
    bool glbExtractInterrupted = false;
    QList<ScriptLine> script;
};
