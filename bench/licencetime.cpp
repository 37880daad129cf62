// What one calculation of all licences costs: rules read, scripts made and run. It happens whenever the user changes an
// allocation.
//
//     cmake --preset release && cmake --build --preset release --target licencetime && build/release/bin/licencetime

#include "app/refdata/licencecalculation.h"
#include "tests/loading/windowless.h"
#include "tests/support/facts.h"
#include "tests/support/preparedanswers.h"

#include <cstdio>
#include <QCoreApplication>
#include <QElapsedTimer>

using namespace Qt::StringLiterals;

int main(int count, char **arguments)
{
    const QCoreApplication application(count, arguments);
    const CaptureFacts sample = CaptureFacts::of(u"large-older"_s);
    PreparedAnswers answers;
    sample.prepare(answers);
    setDialogs(&answers);
    WindowlessProgram windowless(sample.siteLocation());
    if (!windowless.load(testData(u"logs/large-older.log"_s)))
        qFatal("The capture does not load");

    constexpr int Runs = 20;
    Program &program = windowless.program;
    QElapsedTimer clock;
    clock.start();
    for (int run = 0; run < Runs; ++run) {
        CalculateLicences(program.load, program.site);
        BuildLicenceOutput(program.load, program.paths, {}, program.site);
    }
    std::printf("one calculation: %.1f ms\n", double(clock.nsecsElapsed()) / 1e6 / Runs);
}
