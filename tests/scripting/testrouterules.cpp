/*
 * Runs the upgrade routes of the installed database as one script against many made-up systems.
 * initTestCase() writes small licence logs and builds the script; forEachSystem() then sets up
 * release, feature package reference and log in the shared data and hands each system to a test.
 * One test plays through the answers a user can give and checks the target that is reached. The
 * other numbers the routes to find any that no system takes.
 */
#include "platform/boxes/boxes.h"
#include "platform/script/script.h"
#include "platform/text/text.h"
#include "scripting/route.h"
#include "tests/scripting/installedrules.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <QMap>
#include <QTest>

using namespace Qt::StringLiterals;

namespace {

/// Gives prepared answers, from the first again for each run of a script.
class Answers : public Dialogs {
public:
    Answer ask(const Box &box) override
    {
        // The question is noted first, so its number is the size less one. Beyond the prepared
        // answers the reply is Ok; clearing questions starts again at the first answer.
        questions += box.text;
        return answers.value(questions.size() - 1, Answer::Ok);
    }

    QList<Answer> answers;
    QStringList questions;
};

}

/// The installed upgrade routes, run as the program runs them. What fails here is the table of routes.
class TestRouteRules : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void initTestCase();
    void cleanupTestCase();
    void answers();
    void everyRouteIsTaken();

private:
    void makeLog(const QString &name, const QByteArray &quantity);
    void forEachSystem(clsSharedData &data, const std::function<void(const QString &system)> &work) const;

    InstalledRules m_rules;
    QTemporaryDir m_logs;
    Answers m_answers;
    clsRoute m_route;
    ScriptHost m_script;
};

void TestRouteRules::initTestCase()
{
    setDialogs(&m_answers);
    // Three logs of the same form: one with an ordinary count and two whose figure stands for a
    // licence that was not counted.
    makeLog(u"counted"_s, "120");
    makeLog(u"default"_s, "32767");
    makeLog(u"AST default"_s, "5000");

    // The routes must be fetched and their aliases replaced before CreateScript() turns them into
    // code. everyRouteIsTaken() also relies on the routes loaded here.
    m_rules.giveTo(m_route.SharedData);
    QVERIFY(m_route.getRoutes());
    QVERIFY(m_route.replaceAlias());
    m_script.addObject(u"fromPrj"_s, &m_route.SharedData);
    try {
        m_script.addCode(m_route.CreateScript());
    } catch (const Error &error) {
        QFAIL(qPrintable(error.description + u", line "_s + QString::number(m_script.failure().line)));
    }
}

void TestRouteRules::cleanupTestCase()
{
    setDialogs(nullptr);
}

void TestRouteRules::makeLog(const QString &name, const QByteArray &quantity)
{
    QFile log(m_logs.filePath(name));
    QVERIFY(log.open(QIODevice::WriteOnly));
    log.write("REQ  SLT\r\n");
    for (const QByteArray licence :
        {"ACD AGENTS", "ANALOGUE TELEPHONES", "CLASS TELEPHONES", "DIGITAL TELEPHONES", "WIRELESS TELEPHONES", "AST"})
        log.write(licence + "   " + quantity + "   LEFT 0\r\n");
}

/// Systems of each release, with and without feature packages, with licences counted and never counted.
void TestRouteRules::forEachSystem(clsSharedData &data, const std::function<void(const QString &system)> &work) const
{
    // The fixed releases are joined by every target release in the table, so a system that already
    // has a target release is tried too. Each release gives 4 references times 3 logs, 12 systems.
    QList<double> releases{15.0, 22.08, 23.1, 24.2, 25.15, 25.3, 28.5};
    for (const QString &target : m_rules.column(u"SELECT DISTINCT TARGET_RELEASE FROM ISM_DEFAULT"_s))
        releases += toNumber(target);
    for (const double release : std::as_const(releases))
        for (const QString &reference : {u"0"_s, u"1"_s, u"2"_s, u"3"_s})
            for (const QString &log : {u"counted"_s, u"default"_s, u"AST default"_s}) {
                data.Sys_Release = release;
                // The model follows from the release: 25.3 gives model 1 and 28.5 gives model 2.
                data.Sys_Model = release < 26 ? 1 : 2;
                data.Sys_Size = 2;
                data.Sys_Generic = u"25"_s;
                data.sSiteLocation = u"Australia/NewZealand"_s;
                data.FBPRelease_Ref = reference;
                data.LOGFilename = m_logs.filePath(log);
                work(u"release %1, reference %2, licences %3"_s.arg(release).arg(reference, log));
            }
}

void TestRouteRules::answers()
{
    const QStringList targets = m_rules.column(u"SELECT DISTINCT TARGET_RELEASE FROM ISM_DEFAULT"_s);
    // Compared as numbers, since as text "9" would come after "25". The list must not be empty,
    // because the result is dereferenced at once.
    const QString newest = *std::ranges::max_element(targets, {}, toNumber);
    // The ways through up to two questions: Yes at once, No and then Yes, or No twice.
    const QList<QList<Answer>> allAnswers{{Answer::Yes}, {Answer::No, Answer::Yes}, {Answer::No, Answer::No}};
    clsSharedData &data = m_route.SharedData;
    QStringList faults;

    forEachSystem(data, [&](const QString &system) {
        QStringList reached;
        for (const auto &answers : allAnswers) {
            m_answers.answers = answers;
            // Questions and target are cleared before each run; otherwise the answers would not
            // start from the first, and an old target could pass for a new one.
            m_answers.questions.clear();
            data.s_TargetRelease.clear();
            m_script.run(u"ScriptRoutes"_s);
            if (data.bProceedWithLD22)
                continue;
            reached += data.s_TargetRelease;
            const bool isUpgrade = data.s_operationDescription.startsWith(u"Upgrade to ");
            // The target must be in the table and not below the whole part of the present release:
            // from 25.3 the least is 25. The description has to say whether it is an upgrade or an
            // expansion.
            if (!targets.contains(data.s_TargetRelease) || !data.b_GotoFbp
                || toNumber(data.s_TargetRelease) < std::floor(data.Sys_Release)
                || !(isUpgrade || data.s_operationDescription.startsWith(u"Expansion on ")))
                faults += system + u": "_s + data.s_TargetRelease + u", "_s + data.s_operationDescription;
        }
        // Taken over all answers, each system must reach some target, and one of them must be the
        // newest unless its AST count is a default.
        if (reached.isEmpty() || !(reached.contains(newest) || data.ASTDefaulted()))
            faults += system + u" is not offered "_s + newest;
    });
    QCOMPARE(faults.join(u'\n'), u""_s);
}

/// Each route leads to its own place in the table, so that the script tells which one was taken.
void TestRouteRules::everyRouteIsTaken()
{
    clsRoute marked;
    QMap<QString, QString> untaken;
    for (const clsRouteDetails &route : std::as_const(m_route.colAllRoutes))
        if (!route.Condition.startsWith(u"subcondition")) {
            // The map grows by one with each route, so the places run 1, 2, 3 and so on, and each
            // leads back to its condition.
            const QString place = QString::number(untaken.size() + 1);
            marked.colAllRoutes += {.Condition = route.Condition, .Target1 = place, .GoToFBP1 = u"True"_s};
            untaken.insert(place, route.Condition);
        }
    ScriptHost script;
    script.addObject(u"fromPrj"_s, &marked.SharedData);
    script.addCode(marked.CreateScript());
    // The place of the route taken comes back as the target release and is struck off. Striking
    // off one that is already gone does no harm, so what remains are the conditions that no system
    // met.
    forEachSystem(marked.SharedData, [&](const QString &) {
        script.run(u"ScriptRoutes"_s);
        untaken.remove(marked.SharedData.s_TargetRelease);
    });
    QCOMPARE(untaken.values().join(u'\n'), u""_s);
}

QTEST_GUILESS_MAIN(TestRouteRules)
#include "testrouterules.moc"
