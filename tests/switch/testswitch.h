#pragma once

#include <QProcess>
#include <QStringList>

/// A switch that runs in a process of its own as long as this object lives. One that does not start ends the test.
///
/// It enters itself in the settings, so the test has set its work folder before: a serial switch as COM1, an rlogin
/// server as the rlogin port.
class TestSwitch {
public:
    enum Carrier { Modem, Direct, Telnet, Rlogin, Ssh }; // in the order of the connection kinds

    struct Setup {
        QString name = QStringLiteral("small-older"); ///< of a sample, or the path of a file "*.json"
        Carrier carrier = Telnet;
        QString start = {}; ///< "idle": logged on; "server". Empty: logged off, over SSH in the server's shell
        int bytesPerSecond = 0; ///< 0: no limit
        QString hangAt = {}; ///< falls silent in the middle of the answer to this command
        QString loseAt = {}; ///< loses the second half of that answer, and the prompt
        QString repeatAt = {}; ///< gives the prompt behind that answer twice, the second time before the next echo
        QString dropAt = {}; ///< drops the line there: a modem says "NO CARRIER", a direct line loses its device
        QString conflictAt = {}; ///< refuses this command once: another user has the overlay
        QString deny = {}; ///< refuses it each time: the user has no access
        int occurrence = 1; ///< when the command comes for this time; afterwards all is well again
        bool wakes = false; ///< a CR ends the silence
        bool resets = false; ///< the drop is a reset, not an orderly end
        bool speaksOldSsh = false; ///< only what newer clients have given up
        QStringList sshQuestions = {}; ///< takes the password as the answer to the first, and any answer to the others
        QString dialResult = {}; ///< the modem's answer to a number, if not "CONNECT 9600"
    };

    explicit TestSwitch(const Setup &setup);
    ~TestSwitch();

    static QString host() { return QStringLiteral("127.0.0.1"); }
    int port() const;
    QString device() const;

    QString user() const;
    QString password() const;
    QString serverUser() const;
    QString serverPassword() const;
    /// The state in which a new line finds it.
    QString start() const { return reported("start").value(0); }

    /// Enters the SSH server among the user's known hosts, so that no question comes.
    void makeKnown() const;

    /// The commands so far, without their CR. One whose answer has begun is among them.
    QStringList heard() const { return reported("heard"); }
    /// The texts so far behind a word of its report: "modem" (commands, and "+++"), "user", "localuser", "terminal",
    /// "columns", "ended" (an empty one for each session).
    QStringList reported(const char *word) const;

private:
    mutable QProcess m_process;
    mutable QByteArray m_report;
};
