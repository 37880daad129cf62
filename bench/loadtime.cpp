// What the load of a long capture costs, as a multiple of `wc -l` on the same file:
//
//     cmake --preset release && cmake --build --preset release --target loadtime && build/release/bin/loadtime
//
// The captures are the largest sample with more cards and sets.

#include "tests/loading/windowless.h"
#include "tests/support/facts.h"
#include "tests/support/fixturefile.h"
#include "tests/support/preparedanswers.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdio>
#include <malloc.h>
#include <numeric>
#include <QCoreApplication>
#include <QFileInfo>
#include <QProcess>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

using Milliseconds = std::chrono::duration<double, std::milli>;
using Clock = std::chrono::steady_clock;

constexpr int Megabyte = 1000 * 1000;
constexpr int Runs = 7; // the quickest counts: other programs only ever slow a run down

const QString sample = u"large-older"_s;

/// Where a list of cards or sets stands in the sample.
struct List {
    const char *begin;
    const char *end;
};

constexpr List cardLists[] = {
    {".IDC 004 0 07", ".IDC\r"},
    {"TYPE 500 TN 004 0 07", "REQ:"},
    {"TYPE 2000 DES NONE", "REQ:"},
};
constexpr List setList = {"NO DES  09 JAN 2001", "NACT"};

/// The same lines for other loops. The sample has cards on every fourth loop from 4 to 44, so there is room for 20
/// copies; the 21st is the first again. That suits sets: they have a line for each of their keys.
QByteArray copyOf(const QByteArray &lines, int copy)
{
    static const QRegularExpression loopOfCard(u"\\b0[0-4]\\d(?= \\d \\d\\d\\b)"_s); // no phantom or virtual one
    const int shift = copy % 4 + copy / 4 % 5 * 48;
    const QString original = QString::fromLatin1(lines);
    QString shifted = original;
    for (const auto &loop : loopOfCard.globalMatch(original))
        shifted.replace(loop.capturedStart(), 3, u"%1"_s.arg(loop.captured().toInt() + shift, 3, 10, QChar(u'0')));
    return shifted.toLatin1();
}

void addCopies(const List &list, int count, QByteArray &capture)
{
    const auto begin = capture.indexOf(list.begin);
    const auto end = capture.indexOf(list.end, begin);
    const QByteArray lines = capture.sliced(begin, end - begin);
    QByteArray copies;
    for (int copy = 1; copy <= count; ++copy)
        copies += copyOf(lines, copy);
    capture.insert(end, copies);
}

QByteArray enlarged(QByteArray capture, int megabytes)
{
    for (const List &list : cardLists)
        addCopies(list, megabytes - 1, capture);
    const auto setLines = capture.indexOf(setList.end, capture.indexOf(setList.begin)) - capture.indexOf(setList.begin);
    addCopies(setList, int((megabytes * Megabyte - capture.size()) / setLines), capture);
    return capture;
}

/// The parts of a load, by what the wait panel says meanwhile. The first is the work without the panel.
struct Part {
    const char *name;
    const char *status;
};

constexpr Part parts[] = {
    {"first readers and route", ""},
    {"cleaning", "Cleaning LOG file"},
    {"marking", "Commenting LOG file"},
    {"validation", "Validating LOG file"},
    {"validation of sums", "Repairing LOG file"},
    {"readers", "Loading data"},
    {"package reader", "Loading Features"},
    {"warnings", "Collecting Errors"},
};

using Times = std::array<Milliseconds, std::size(parts)>;

class TimedProgram : public WindowlessProgram {
public:
    TimedProgram()
        : WindowlessProgram(CaptureFacts::of(sample).siteLocation())
    {
    }

    void status(const QString &text) override
    {
        const auto part =
            std::ranges::find_if(parts, [&](const Part &each) { return text == QLatin1StringView(each.status); });
        begin(part - std::begin(parts));
    }
    void hideWaitPanel() override { begin(0); }

    Times timesOf(const QString &capture)
    {
        PreparedAnswers answers;
        CaptureFacts::of(sample).prepare(answers);
        setDialogs(&answers);
        m_times = {};
        m_since = Clock::now();
        if (!load(capture) || !answers.failures().isEmpty())
            qFatal("The capture does not load: %s", qUtf8Printable(answers.failures().join(u'\n')));
        begin(0);
        setDialogs(nullptr);
        return m_times;
    }

private:
    void begin(std::size_t part)
    {
        const auto now = Clock::now();
        m_times.at(m_part) += now - m_since;
        m_since = now;
        m_part = part;
    }

    Times m_times{};
    std::size_t m_part = 0;
    Clock::time_point m_since;
};

Milliseconds timeOfWc(const QString &capture)
{
    QProcess wc;
    const auto start = Clock::now();
    wc.start(u"wc"_s, {u"-l"_s, capture});
    if (!wc.waitForFinished())
        qFatal("wc fails");
    return Clock::now() - start;
}

/// Lets the peak count from here on, without the memory that the making of the capture took.
void forgetPeakMemory()
{
    malloc_trim(0);
    QFile file(u"/proc/self/clear_refs"_s);
    if (!file.open(QIODevice::WriteOnly | QIODevice::Unbuffered) || file.write("5") != 1)
        qFatal("The peak of the memory cannot be reset");
}

double peakMemory()
{
    QFile file(u"/proc/self/status"_s);
    if (!file.open(QIODevice::ReadOnly))
        qFatal("The peak of the memory cannot be read");
    static const QRegularExpression peak(u"VmHWM:\\s*(\\d+) kB"_s);
    return peak.match(QString::fromLatin1(file.readAll())).captured(1).toDouble() / 1000;
}

void measure(TimedProgram &program, const QString &capture)
{
    forgetPeakMemory();
    Milliseconds wc = timeOfWc(capture);
    Times best = program.timesOf(capture);
    for (int run = 1; run < Runs; ++run) {
        wc = std::min(wc, timeOfWc(capture));
        std::ranges::transform(best, program.timesOf(capture), best.begin(), std::ranges::min);
    }

    const auto print = [wc](const char *name, Milliseconds time) {
        std::printf("%-24s %8.1f ms %7.1f x\n", name, time.count(), time / wc);
    };
    std::printf("\n%.1f MB, %.1f MB of memory\n", double(QFileInfo(capture).size()) / Megabyte, peakMemory());
    print("wc -l", wc);
    for (std::size_t part = 0; part < std::size(parts); ++part)
        print(parts[part].name, best[part]);
    print("whole load", std::accumulate(best.begin(), best.end(), Milliseconds()));
}

}

int main(int count, char **arguments)
{
    const QCoreApplication application(count, arguments);
    QFile file(testData(u"logs/%1.log"_s.arg(sample)));
    if (!file.open(QIODevice::ReadOnly))
        qFatal("The sample cannot be read");
    const QByteArray capture = file.readAll();

    TimedProgram program;
    program.timesOf(FixtureFile(capture).path()); // opens the databases
    for (const int megabytes : {1, 10, 20}) {
        const FixtureFile enlargedFile(enlarged(capture, megabytes));
        measure(program, enlargedFile.path());
    }
}
