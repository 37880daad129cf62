#include "scripting/route.h"

#include "scripting/ruletables.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

struct RouteAnswer {
    QString target;
    QString goToFbp;
    QString operation;
};

RouteAnswer firstAnswer(const clsRouteDetails &route)
{
    return {route.Target1, route.GoToFBP1, route.Operation1};
}

RouteAnswer secondAnswer(const clsRouteDetails &route)
{
    return {route.Target2, route.GoToFBP2, route.Operation2};
}

bool isPackageListing(const QString &target)
{
    return target == u"LD22";
}

/// Whether a condition or a target is the key of a second question.
bool isSecondQuestion(const QString &text)
{
    return text.startsWith(u"subcondition", Qt::CaseInsensitive);
}

QStringList listingLines(int tabs)
{
    return {QString(tabs, u'\t') + u"fromPrj.bProceedWithLD22 = True"_s, {}};
}

QStringList releaseLines(const RouteAnswer &answer, int tabs)
{
    const QString data = QString(tabs, u'\t') + u"fromPrj."_s;
    return {data + u"s_TargetRelease = \""_s + answer.target + u'"', data + u"b_GotoFbp = "_s + answer.goToFbp,
        data + u"s_operationDescription = \""_s + answer.operation + u'"', data + u"bProceedWithLD22 = False"_s, {}};
}

QStringList answerLines(const RouteAnswer &answer, int releaseTabs, int listingTabs)
{
    return isPackageListing(answer.target) ? listingLines(listingTabs) : releaseLines(answer, releaseTabs);
}

/// A question with what follows Yes and No. The end stands behind the latter.
QStringList questionLines(const clsRouteDetails &route, int blanks, const QStringList &yes, const QStringList &no)
{
    const QString indent(blanks, u' ');
    const QString box = u"MsgBox(\""_s + route.Question + u"\", vbYesNo + vbQuestion, fromprj.sMsgDialogTitle)"_s;
    QStringList lines{indent + u"ret = "_s + box, indent + u"If ret = vbYes then"_s};
    lines += yes;
    lines += indent + u"Else"_s;
    return lines + no;
}

const clsRouteDetails &secondQuestion(const QList<clsRouteDetails> &routes, const QString &key)
{
    const auto found =
        std::find_if(routes.begin(), routes.end(), [&](const auto &route) { return route.Condition == key; });
    if (found == routes.end())
        throw Error(Error::NoSuchItem);
    return *found;
}

QStringList routeLines(const clsRouteDetails &route, const QList<clsRouteDetails> &routes)
{
    const QString indent(11, u' ');
    if (isSecondQuestion(route.Target2)) {
        const clsRouteDetails &second = secondQuestion(routes, route.Target2);
        QStringList no =
            questionLines(second, 15, answerLines(firstAnswer(second), 5, 5), answerLines(secondAnswer(second), 5, 5));
        no += QString(16, u' ') + u"End If"_s;
        no += indent + u"End if"_s;
        return questionLines(route, 11, answerLines(firstAnswer(route), 4, 5), no);
    }
    if (route.MultiChoice) {
        QStringList no = answerLines(secondAnswer(route), 4, 4);
        no += indent + u"End If"_s;
        return questionLines(route, 11, answerLines(firstAnswer(route), 4, 4), no);
    }

    // Without a question the listing stands in the second target.
    return isPackageListing(route.Target2) ? listingLines(4) : releaseLines(firstAnswer(route), 4);
}

}

bool clsRoute::getRoutes()
{
    return succeeds([this] {
        for (const Row &row : readRules(SharedData, u"SELECT * FROM UPG_ROUTES ORDER BY Priority DESC, rowid"_s)) {
            clsRouteDetails route{
                .Condition = row.text(u"Condition"_s),
                .Question = row.text(u"Question"_s),
                .Target1 = row.text(u"Target1"_s),
                .Target2 = row.text(u"Target2"_s),
                .GoToFBP1 = row.text(u"GoToFBP1"_s),
                .GoToFBP2 = row.text(u"GoToFBP2"_s),
                .Operation1 = row.text(u"Operation1"_s),
                .Operation2 = row.text(u"Operation2"_s),
            };
            route.MultiChoice = !route.Target1.isEmpty() && !route.Target2.isEmpty();
            colAllRoutes.append(route);
        }
    });
}

bool clsRoute::replaceAlias()
{
    return succeeds([this] {
        const auto conditionWords = readAliases(SharedData, u"ALIAS_UPGRADE_ROUTES"_s, u"Condition"_s);
        const auto questionWords = readAliases(SharedData, u"ALIAS_UPGRADE_ROUTES"_s, u"Question"_s);
        for (clsRouteDetails &route : colAllRoutes) {
            route.Condition = replaced(route.Condition, conditionWords);
            route.Question = replaced(route.Question, questionWords);
        }
    });
}

QString clsRoute::CreateScript() const
{
    QString script;
    succeeds([&] {
        QStringList lines{u"Dim ret"_s};
        for (const clsRouteDetails &route : colAllRoutes)
            if (!isSecondQuestion(route.Condition)) {
                const bool first = &route == &colAllRoutes.first();
                lines += conditionLine(first, route.Condition);
                lines += routeLines(route, colAllRoutes);
            }
        script = procedureText(u"ScriptRoutes"_s, lines, u"Upgrade route not supported"_s);
    });
    return script;
}
