// What the site survey of the largest sample costs beside its load, and with ten times as many modules:
//
//     cmake --preset release && cmake --build --preset release --target surveytime && build/release/bin/surveytime
//
// Each new file has its key derived once from the password, which is slow on purpose. That time is shown apart.

#include "app/sitesurvey/frame.h"
#include "app/sitesurvey/sitesurvey.h"
#include "tests/loading/windowless.h"
#include "tests/support/facts.h"
#include "tests/support/preparedanswers.h"

#include <cstdio>
#include <QCoreApplication>
#include <QElapsedTimer>

using namespace Qt::StringLiterals;

namespace {

/// In milliseconds. The quickest run counts: other programs only ever slow one down.
struct Time {
    void take(const std::function<void()> &work)
    {
        QElapsedTimer clock;
        clock.start();
        work();
        best = std::min(best, double(clock.nsecsElapsed()) / 1e6);
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }

    double best = std::numeric_limits<double>::max();
};

constexpr int Runs = 100;

}

int main(int count, char **arguments)
{
    const QCoreApplication application(count, arguments);
    registerLayoutLibrary();
    const CaptureFacts sample = CaptureFacts::of(u"large-older"_s);
    WindowlessProgram windowless(sample.siteLocation());
    Program &program = windowless.program;
    PreparedAnswers answers;
    setDialogs(&answers);

    const auto load = [&] {
        sample.prepare(answers);
        if (!windowless.load(testData(u"logs/large-older.log"_s)))
            qFatal("The capture does not load");
    };

    program.paths.glbLayoutDbPath = defaultSurveyPath();
    clsLayout layout;
    pointAtSurvey(layout, program.paths);
    const auto build = [&] {
        if (!createSiteSurvey(program))
            qFatal("The survey cannot be built");
    };
    const auto modules = [&] {
        return surveyDatabase(layout).query(u"SELECT count(*) FROM AllModules"_s).first().value(0).toInt();
    };

    const auto deriveKey = [&] {
        Database::release(layout.DBFileName());
        surveyDatabase(layout);
    };

    // In turns, so that all meet the same machine.
    Time loading, key, once, tenfold;
    int sampleModules = 0;
    for (int run = 0; run < Runs; ++run) {
        loading.take(load);
        once.take(build);
        key.take(deriveKey);
        // A system has eight network groups at most, so all further modules are IPE modules.
        sampleModules = modules();
        program.site.glbShelves += QList<tShelf>(9 * sampleModules, program.site.glbShelves.at(1));
        tenfold.take(build);
    }

    const double small = once.best - key.best;
    const double large = tenfold.best - key.best;
    std::printf("load            %6.1f ms\n", loading.best);
    std::printf("key derivation  %6.1f ms\n", key.best);
    std::printf("%3d modules     %6.1f ms %5.2f x the load\n", sampleModules, small, small / loading.best);
    std::printf("%3d modules     %6.1f ms %5.2f x the sample\n", modules(), large, large / small);
}
