#pragma once

#include "app/shell/program.h"
#include "platform/settings/settings.h"
#include "PORTSETTINGS/clsport.h"
#include "tests/dialogs/controls.h"
#include "tests/support/installeddata.h"
#include "tests/support/preparedanswers.h"

#include <QTimer>

/// A user who starts the program for the first time: with an empty home folder and no settings.
class NewUser {
    QTemporaryDir m_home;
    InstalledData m_data;

public:
    NewUser()
    {
        qputenv("HOME", m_home.path().toLocal8Bit());
        workFile(QStringLiteral("ZVFiles/ZVBookmark61.CFG")); // makes the folder
        registerPortSettingsLibrary();
        setDialogs(&answers);
        program.paths = m_data.paths;
        QObject::connect(&m_watch, &QTimer::timeout, &m_watch, [this] { useNextWindow(); });
        m_watch.start(1);
    }
    ~NewUser()
    {
        setDialogs(nullptr);
        deletePending();
    }

    /// What the user does in the modal windows that come, one after the other.
    void inNextWindow(const std::function<void(QWidget *)> &use) { m_uses.append(use); }

    QString home() const { return m_home.path(); }

    /// What was not asked as expected, and windows that did not come.
    QStringList failures() const
    {
        return answers.failures()
            + (m_uses.isEmpty() ? QStringList() : QStringList{QStringLiteral("A window did not open")});
    }

    PreparedAnswers answers;
    Program program;
    Settings store{QStringLiteral("Zarvello")};

private:
    void useNextWindow()
    {
        QWidget *window = QApplication::activeModalWidget();
        if (window && !m_uses.isEmpty())
            m_uses.takeFirst()(window);
    }

    QList<std::function<void(QWidget *)>> m_uses;
    QTimer m_watch;
};
