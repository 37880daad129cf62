#pragma once

#include "app/connections/frmproperty.h"
#include "tests/loading/windowless.h"
#include "tests/support/preparedanswers.h"
#include "tests/switch/testswitch.h"

#include <QTimer>

/// Prepared answers of a user who never cares to store the place of a window, and who takes note of some messages
/// whenever they come.
class SessionAnswers : public PreparedAnswers {
public:
    SessionAnswers() { setDialogs(this); }
    ~SessionAnswers() override { setDialogs(nullptr); }
    Q_DISABLE_COPY_MOVE(SessionAnswers)

    Answer ask(const Box &box) override;

    QStringList notices;
    bool ignoresDeniedOverlays = false;
};

/// A new user who has pressed Extract, and a switch to connect to.
class SwitchSession {
    WindowlessProgram m_windowless;

public:
    explicit SwitchSession(const TestSwitch::Setup &setup = {}, const QString &siteLocation = QStringLiteral("France"));
    ~SwitchSession();

    /// nullptr once they are closed.
    frmProperty *details() const { return m_details.get(); }
    frmTerminal *terminal() const { return details() ? details()->loadedTerminal() : nullptr; }

    void openDetails();
    /// Chooses the switch's kind of line and types what that needs.
    void fillIn();
    /// In the box of the connection details.
    void chooseLog(const QString &file);
    /// Presses OK, dials and passes the server if need be, and logs in, unless the switch is logged on already.
    /// False: the switch has not come to hear the password.
    bool logOn();

    /// Chooses a menu item of the terminal, and gives the commands that the switch has heard by its end.
    QStringList run(const QString &menuItem);

    void expectCompletion();

    Program &program = m_windowless.program;
    SessionAnswers answers;
    TestSwitch pbx;

private:
    bool passServer(qsizetype heardBefore);

    TestSwitch::Carrier m_carrier;
    FormSlot<frmProperty> m_details;
};

/// Does something once, as soon as a condition holds while events run.
class When {
public:
    When(const std::function<bool()> &condition, const std::function<void()> &deed)
    {
        m_timer.callOnTimeout([=, this] {
            if (condition()) {
                m_timer.stop();
                deed();
            }
        });
        m_timer.start(1);
    }

private:
    QTimer m_timer;
};

/// The lines of a file of commands.
QStringList commandsIn(const QString &file);
