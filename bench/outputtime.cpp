// What both reports and the order file cost, beside the load of the same capture, and how that grows with the site:
//
//     cmake --preset release && cmake --build --preset release --target outputtime && build/release/bin/outputtime
//
// The sites are the two large samples, then the same with many times their peripheral modules in the survey.

#include "app/common/orderseal.h"
#include "app/orderfile/orderfile.h"
#include "app/reports/detailedreport.h"
#include "app/reports/summaryreport.h"
#include "platform/database/database.h"
#include "platform/settings/settings.h"
#include "tests/repackaging/openedsample.h"
#include "tests/support/preparedanswers.h"
#include "tests/support/survey.h"

#include <algorithm>
#include <cstdio>
#include <limits>
#include <QCoreApplication>
#include <QElapsedTimer>

using namespace Qt::StringLiterals;

namespace {

constexpr int Runs = 7; // the quickest counts: other programs only ever slow a run down

// Apart from the capture's name, these are pieces of SQL that addCopies puts into its statements:
// two table names, a condition and an assignment.
struct Sample {
    QString capture;
    QString modules;
    QString cardSlots;
    QString isPeripheral;
    QString ofItsOwn; // sets a copy apart from its module; ?1 is the number of the copy
};

// In the first sample a copy gets its own number as Row. In the second its SuperLoop moves up by
// 100 per copy, so 4 becomes 204 in copy 2.
const Sample samples[] = {
    {u"large-older"_s, u"AllModules"_s, u"AllUEM"_s, u"Type1 = 3"_s, u"Row = ?1"_s},
    {u"large-later"_s, u"AllModulesQN"_s, u"AllUEMQN"_s, u"Type <> 4"_s, u"SuperLoop = SuperLoop + 100 * ?1"_s},
};

// Each round takes the peripheral modules and their slots into the tables m and s, renumbers them
// there and appends them to the survey. Module 5 becomes 2005 in copy 2. The single transaction
// saves a commit per statement; with no copies the loop does nothing.
void addCopies(Database &survey, const Sample &sample, int copies)
{
    Transaction transaction(survey);
    for (int copy = 1; copy <= copies; ++copy) {
        // ModuleID < 1000 picks the original modules alone, so a round does not copy the copies of
        // earlier rounds. The slots must be selected before m is renumbered, because they are
        // found by the old module numbers.
        survey.runScript(u"CREATE TABLE m AS SELECT * FROM %1 WHERE ModuleID < 1000 AND %3;"
                         "CREATE TABLE s AS SELECT * FROM %2 WHERE Module_ID IN (SELECT ModuleID FROM m)"_s.arg(
                             sample.modules, sample.cardSlots, sample.isPeripheral));
        survey.execute(u"UPDATE m SET ModuleID = ModuleID + 1000 * ?1, "_s + sample.ofItsOwn, {copy});
        survey.execute(u"UPDATE s SET Module_ID = Module_ID + 1000 * ?1, SlotID = SlotID + 1000 * ?1"_s, {copy});
        // Dropping both tables lets the next round create them again, and none of them remains in
        // the survey after the commit.
        survey.runScript(u"INSERT INTO %1 SELECT * FROM m; INSERT INTO %2 SELECT * FROM s;"
                         "DROP TABLE m; DROP TABLE s"_s.arg(sample.modules, sample.cardSlots));
    }
    transaction.commit();
}

class Best {
public:
    // Work returns whether it succeeded. A failure ends the program, so a run that broke off early
    // cannot pass for the quickest.
    template <class Work> void measure(Work work)
    {
        QElapsedTimer clock;
        clock.start();
        if (!work())
            qFatal("The work has failed");
        milliseconds = std::min(milliseconds, double(clock.nsecsElapsed()) / 1e6);
    }

    // Starts at the largest double, so that the first run replaces it whatever it took.
    double milliseconds = std::numeric_limits<double>::max();
};

double loadTime(const QString &capture)
{
    const CaptureFacts facts = CaptureFacts::of(capture);
    WindowlessProgram program(facts.siteLocation());
    const QString copy = workFile(u"capture.log"_s);
    QFile::copy(testData(u"logs/%1.log"_s.arg(capture)), copy);
    Best load;
    for (int run = 0; run < Runs; ++run) {
        PreparedAnswers answers;
        facts.prepare(answers);
        setDialogs(&answers);
        load.measure([&] { return program.load(copy); });
        // The answers live only for this round of the loop, so the dialogs must let go of them
        // before they are destroyed.
        setDialogs(nullptr);
    }
    return load.milliseconds;
}

// Here times includes the original modules: 10 means the sample and 9 copies, and 1 leaves the
// survey as it was made.
void measureOutputs(const Sample &sample, int times)
{
    OpenedSample opened(sample.capture);
    const OutputSource &source = opened.repackaging.source;
    makeSurvey(source.paths.glbLayoutDbPath, sampleSurvey(sample.capture));
    Database survey(source.paths.glbLayoutDbPath, secret(u"SurveyPassword"_s));
    addCopies(survey, sample, times - 1);

    Best summary, detailed, order;
    for (int run = 0; run < Runs; ++run) {
        // The flag is set again in every round, so that each of the runs starts its summary in the
        // same state.
        for (const auto &licence : source.site.glbISMs)
            licence->bAlwaysCalculate = true; // as for the first summary of a site
        summary.measure([&] { return createSummaryReport(workingFile(Report::Summary), source).written; });
        detailed.measure([&] { return createDetailedReport(workingFile(Report::Detailed), source).written; });
        // Writing and sealing count together. The file is sealed last, when its content is there,
        // and the closing true is the result that Best::measure asks for.
        order.measure([&] {
            const QString path = workFile(u"order.zvi"_s);
            createQuorvaneReport(path, source);
            sealOrderFile(path);
            return true;
        });
    }
    // Counted after the copying. Only peripheral modules are copied, so the number need not grow
    // by exactly 10 or 100.
    const int slotCount = survey.query(u"SELECT count(*) FROM "_s + sample.cardSlots).first().value(0).toInt();
    std::printf("%6d slots: summary %5.1f  detailed %6.1f  order file %6.1f  together %6.1f ms\n", slotCount,
        summary.milliseconds, detailed.milliseconds, order.milliseconds,
        summary.milliseconds + detailed.milliseconds + order.milliseconds);
}

}

int main(int count, char **arguments)
{
    const QCoreApplication application(count, arguments);
    for (const Sample &sample : samples) {
        std::printf("%s: load %.1f ms\n", qPrintable(sample.capture), loadTime(sample.capture));
        for (const int times : {1, 10, 100})
            measureOutputs(sample, times);
    }
}
