#pragma once

#include "platform/components/components.h"
#include "scripting/export.h"
#include "scripting/shareddata.h"

#include <QList>
#include <QString>

/// One upgrade route: where a system goes for which the condition holds, by the user's answer when there are two.
struct clsRouteDetails {
    QString Condition = {}; ///< "subcondition ..." is the key of a second question
    QString Question = {};
    QString Target1 = {}; ///< a release, or "LD22": the package listing
    QString Target2 = {}; ///< also the key of a second question
    QString GoToFBP1 = {};
    QString GoToFBP2 = {};
    QString Operation1 = {};
    QString Operation2 = {};
    bool MultiChoice = false; ///< has two targets
};

/// Turns the upgrade routes of the rules database into the procedure "ScriptRoutes", which settles the target release,
/// the operation and the way the load goes on. It knows the shared data as "fromPrj".
class SCRIPTING_EXPORT clsRoute : public Component {
    Q_OBJECT

public:
    clsSharedData SharedData;
    QList<clsRouteDetails> colAllRoutes;

    /// Adds the routes, the first to be tried first. False: they could not be read, or there are none.
    bool getRoutes();

    /// Puts the words of the script language in place of the alias words.
    bool replaceAlias();

    /// "" when a second question is missing.
    QString CreateScript() const;
};
