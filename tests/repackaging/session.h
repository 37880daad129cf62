#pragma once

#include "app/repackaging/repackaging.h"
#include "tests/support/facts.h"

#include <functional>
#include <QMap>

/// What a user does in the repackaging window, and what the window shows and asks meanwhile.
struct Session {
    struct Step {
        enum Kind { Choose, Type, Press, Features };
        Kind kind = Press;
        QString control;
        QString text; ///< chosen or typed
        QList<int> features; ///< those that stay ticked
    };

    clsUser user;
    QMap<QString, QString> opened; ///< texts by the names of the controls
    QList<Step> steps;
    QList<CaptureFacts::Reply> answers;
    QMap<QString, QString> changed;

    /// Reads "NAME.outputs/session.json" of the sample captures.
    static Session of(const QString &capture);

    static Session fromFile(const QString &path);

    /// Makes the choices of the steps in a repackaging that is open. Buttons are not pressed. The function is called
    /// where the window writes reports anew: for each box that is left with another number.
    void playWithoutWindow(Repackaging &repackaging, const std::function<void(Wired::Box)> &onChange = {}) const;
};
