// How long the user waits for the repackaging window, also as multiples of the load of the same capture:
//
//     cmake --preset release && cmake --build --preset release --target repackagingtime
//     build/release/bin/repackagingtime
//
// It opens its windows on the screen; QT_QPA_PLATFORM=offscreen does without one.

#include "app/shell/loadcommand.h"
#include "tests/repackaging/runningprogram.h"

#include <cstdio>
#include <QElapsedTimer>
#include <QTabWidget>

using namespace Qt::StringLiterals;

namespace {

constexpr int Runs = 7;

const QString sample = u"large-older"_s; // the largest, and the one with placeholder cards

template <class Work> double millisecondsOf(Work work)
{
    QElapsedTimer watch;
    watch.start();
    work();
    return double(watch.nsecsElapsed()) / 1e6;
}

struct Times {
    QList<double> load;
    QList<double> opening;
    QList<double> allocation;
};

void measure(RunningProgram &user, const QString &capture, Times &times)
{
    CaptureFacts::of(sample).prepare(user.answers);
    user.program.state.glbCmdLineFile = capture;
    LoadWindows none;
    times.load.append(millisecondsOf([&] { loadLog(user.program, none); }));

    user.answers.expect(u"are not supported"_s);
    LoadForms forms(user.program, user.mainWindow);
    times.opening.append(millisecondsOf([&] {
        forms.showRepackaging();
        if (!user.window() || !QTest::qWaitForWindowExposed(user.window()))
            qFatal("The window does not open");
        user.window()->repaint();
    }));

    user.click(u"cmdPreView"_s);
    user.typeInto(u"txtDigitalAllocated"_s, u"3"_s);
    auto *pages = user.find<QTabWidget>(u"tabReport"_s);
    times.allocation.append(millisecondsOf([&] {
        user.find(u"cmdPreView"_s)->setFocus();
        for (const int page : {1, 0}) {
            pages->setCurrentIndex(page);
            pages->repaint();
        }
    }));
    if (!user.report(1).join(u' ').contains(u"W_F_Digi") || !user.answers.failures().isEmpty())
        qFatal("The reports do not follow the box");
    user.click(u"cmdExit"_s);
}

}

int main(int count, char **arguments)
{
    const Application application(count, arguments);
    RunningProgram user(sample);
    const QString capture = user.answers.saved.filePath(u"capture.log"_s);
    QFile::copy(testData(u"logs/%1.log"_s.arg(sample)), capture);

    Times times;
    for (int run = 0; run < Runs; ++run)
        measure(user, capture, times);

    // The first run opens the databases and finds the fonts; of the others the quickest counts.
    const auto print = [&](const char *name, const QList<double> &runs) {
        const double best = std::ranges::min(runs);
        std::printf("%-26s first %6.1f ms %5.2f x, best %6.1f ms %5.2f x\n", name, runs.first(),
            runs.first() / times.load.first(), best, best / std::ranges::min(times.load));
    };
    print("load", times.load);
    print("end of load to window", times.opening);
    print("box left to both reports", times.allocation);
}
