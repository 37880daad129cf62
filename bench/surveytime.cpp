// What the site survey of the largest sample costs beside its load, and with ten times as many modules:
//
//     cmake --preset release && cmake --build --preset release --target surveytime && build/release/bin/surveytime
//
// Each new file has its key derived once from the password, which is slow on purpose. That time is shown apart.

#include "app/sitesurvey/frame.h"
#include "app/sitesurvey/sitesurvey.h"
#include "platform/boxes/boxes.h"
#include "tests/loading/windowless.h"
#include "tests/support/facts.h"

#include <cstdio>
#include <QCoreApplication>
#include <QElapsedTimer>

using namespace Qt::StringLiterals;

namespace {

/// In milliseconds. The quickest run counts: other programs only ever slow one down.
double timeOf(const std::function<void()> &work)
{
    double best = std::numeric_limits<double>::max();
    for (int run = 0; run < 40; ++run) {
        QElapsedTimer clock;
        clock.start();
        work();
        best = std::min(best, double(clock.nsecsElapsed()) / 1e6);
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
    return best;
}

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

    const double load = timeOf([&] {
        sample.prepare(answers);
        if (!windowless.load(testData(u"logs/large-older.log"_s)))
            qFatal("The capture does not load");
    });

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

    build();
    const int sampleModules = modules();
    const double key = timeOf([&] {
        Database::release(layout.DBFileName());
        surveyDatabase(layout);
    });
    const double survey = timeOf(build) - key;

    // A system has eight network groups at most, so all further modules are IPE modules.
    QList<tShelf> &shelves = program.site.glbShelves;
    shelves += QList<tShelf>(9 * sampleModules, shelves.at(1));
    const double tenfold = timeOf(build) - key;

    std::printf("load            %6.1f ms\n", load);
    std::printf("key derivation  %6.1f ms\n", key);
    std::printf("%3d modules     %6.1f ms %5.2f x the load\n", sampleModules, survey, survey / load);
    std::printf("%3d modules     %6.1f ms %5.2f x the sample\n", modules(), tenfold, tenfold / survey);
}
