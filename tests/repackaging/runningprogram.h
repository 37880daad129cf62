#pragma once

#include "app/shell/frmmain.h"
#include "tests/repackaging/session.h"
#include "tests/shell/newuser.h"

/// The window of this name that is on the screen, if any.
QWidget *shownWindow(const QString &name);

/// Prepared answers, for the notices with a window of their own as well. File and folder boxes need none.
class SessionAnswers : public PreparedAnswers {
public:
    SessionAnswers();

    QString saveFile(const FileChoice &choice) override;
    QString folder(const FileChoice &choice) override;

    QTemporaryDir saved; ///< where the user saves everything
    bool cancelsFileBoxes = false;

private:
    void acknowledgeNotice();

    QTimer m_watch;
};

/// The whole program, started by a user who has set a site location and contact details, and worked with keys and
/// mouse. It needs an Application.
class RunningProgram {
    NewUser m_user;

public:
    RunningProgram(const QString &siteLocation, const clsUser &contact);

    /// As the session of a sample capture has them.
    explicit RunningProgram(const QString &capture);
    ~RunningProgram();

    /// Loads a copy of a capture with the Load command. The answers are prepared. False: no repackaging window opened.
    bool load(const QString &log);

    /// The same for a sample, whose answers up to the open window this prepares.
    bool loadSample(const QString &capture);

    /// The repackaging window; nullptr when it is not on the screen.
    QWidget *window() const;

    /// A control of that window. A missing one ends the test program.
    template <class Control = QWidget> Control *find(const QString &name) const
    {
        return control<Control>(window(), name);
    }

    /// What a control, a menu item or the title of the window shows. No value: there is none of this name to be seen.
    std::optional<QString> text(const QString &name) const;

    // Each gives false when the user could not do it.

    bool play(const Session::Step &step);
    bool choose(const QString &list, const QString &entry);
    /// Types over the text of a box, and stays in it.
    bool typeInto(const QString &box, const QString &keys);
    /// The same, and leaves it.
    bool enter(const QString &box, const QString &keys);
    bool click(const QString &button);
    bool chooseMenuItem(const QString &item);
    bool keepFeatures(const QList<int> &numbers);

    /// The paragraphs of a report on the screen, 0 or 1, with single blanks and without the empty ones.
    QStringList report(int index) const;

    /// The files that the user has saved, by a pattern of their names.
    QStringList savedFiles(const QString &pattern) const;

    Program &program = m_user.program;
    Settings &store = m_user.store;
    SessionAnswers answers;
    frmMain mainWindow{program};

private:
    template <class Control> Control *usable(const QString &name) const;

    QTemporaryDir m_captures;
};
