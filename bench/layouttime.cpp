// What the layout window costs on surveys of 99 modules, from the key or click to the end of the painting:
//
//     cmake --preset release && cmake --build --preset release --target layouttime && build/release/bin/layouttime
//
// The surveys are the two large samples with more modules. Without a screen, add "-platform offscreen".

#include "app/sitesurvey/sitesurvey.h"
#include "tests/layout/layoutwindow.h"

#include <algorithm>
#include <cstdio>
#include <QElapsedTimer>

using namespace Qt::StringLiterals;

namespace {

/// 83 more IPE modules like the first.
constexpr auto MoreModules =
    "CREATE TEMP TABLE more AS WITH RECURSIVE n(id) AS (SELECT 16 UNION ALL SELECT id + 1 FROM n WHERE id < 98) "
    "SELECT id FROM n;"
    "INSERT INTO AllModules SELECT id, 0, id / 4, id % 4, id, EngCode, Type1, Type2, Type3, GroupID, SEG0, SEG1, SEG2, "
    "SEG3, FREENAME, 0 FROM more, AllModules WHERE ModuleID = 0;"
    "INSERT INTO AllUEM SELECT id * 100 + SlotID, id, Slot_No, CardID, ActionToRun, UnusedPort, SUPL, CardIDInit, "
    "DaughterBoard FROM more, AllUEM WHERE Module_ID = 0;";

/// 38 more gateways with their expanders.
constexpr auto MoreGateways =
    "CREATE TEMP TABLE more AS WITH RECURSIVE n(id) AS (SELECT 12 UNION ALL SELECT id + 1 FROM n WHERE id < 49) "
    "SELECT id FROM n;"
    "INSERT INTO AllModulesQN (ModuleID, Row, Col, Tier, Module_No, EngCode, Type, ShelfNo, SuperLoop, IsDedicated, "
    "MUSCON) SELECT 2 * id + Tier, 1, id, Tier, id, EngCode, Type, 0, 100 + 4 * id, 1, 0 FROM more, AllModulesQN "
    "WHERE ModuleID IN (3, 4);"
    "INSERT INTO AllUEMQN (SlotID, Module_ID, Slot_No, CardID, ActionToRun, CardIDInit) SELECT id * 100 + SlotID, "
    "2 * id + Module_ID - 3, Slot_No, CardID, 1, CardID FROM more, AllUEMQN WHERE Module_ID IN (3, 4)";

// The prepare step runs before each measurement and outside the clock. The vector keeps one time
// per run, so times must be at least 1, or the median and the slowest would be read from an empty
// list.
void measure(const char *what, int times, const std::function<void()> &step, const std::function<void()> &prepare = {})
{
    std::vector<double> milliseconds;
    for (int i = 0; i < times; ++i) {
        if (prepare)
            prepare();
        // Painting and events that prepare left waiting are dealt with here, before the clock
        // starts. The second call, after the step, is inside the measured time, so that the
        // repainting which the step asks for counts too.
        QCoreApplication::processEvents();
        QElapsedTimer clock;
        clock.start();
        step();
        QCoreApplication::processEvents();
        milliseconds.push_back(double(clock.nsecsElapsed()) / 1e6);
    }
    // Sorted times make the median the element at times / 2 and the slowest the last. Of 40 runs
    // that is index 20, the upper of the two middle ones; of a single run, median and slowest are
    // the same.
    std::ranges::sort(milliseconds);
    std::printf("  %-22s median %6.1f ms, slowest %6.1f ms\n", what, milliseconds[times / 2], milliseconds.back());
}

void measureCard(SampleLayout &sample, const char *grid)
{
    // The letter depends on what the grid shows: B if slot 1 holds A, otherwise A. Every run
    // therefore types something other than the present card, and no run measures an entry that
    // changes nothing.
    const auto typeCard = [&] {
        sample.clickSlot(grid, "1");
        sample.key(Qt::Key_Return);
        sample.type(sample.text(grid).contains(u"|1 A|") ? "B" : "A");
    };
    // Only this key is measured for "a card"; the clicks and the typing belong to editCard, which
    // runs as preparation.
    const auto enter = [&] { sample.key(Qt::Key_Return); };
    const auto editCard = [&] {
        sample.clickSlot(grid, "2");
        typeCard();
    };
    measure("a card", 40, enter, editCard);
    // Undo and Save each need a fresh change to work on, so a card is typed and entered before
    // every click, outside the measured time.
    const auto prepare = [&] {
        editCard();
        enter();
    };
    measure(
        "Undo Last", 10, [&] { sample.click("cmdRollBack"); }, prepare);
    measure(
        "Save", 10, [&] { sample.click("cmdSaveAll"); }, prepare);
}

void olderFamily()
{
    // The extra modules come first, and their script ends in a semicolon, so the second script can
    // simply be appended. The joined text is a temporary that lives only until this statement
    // ends.
    SampleLayout sample("large-older", (QByteArray(MoreModules) + ProcessorInGroup0).constData());
    // The bench handles the signal itself: the first two numbers are the chosen modules and the
    // last two the target ones. The connection is direct, so the clearing runs within the emitting
    // call and counts in "moving the processor".
    QObject::connect(sample.layout.get(), &clsLayout::SwitchCPU, [&](int a, int b, int c, int d) {
        clearMovedModules(*sample.layout, {.chosenModules = {a, b}, .targetModules = {c, d}});
    });
    std::printf("Dravona, %s modules\n", qPrintable(sample.saved("SELECT count(*) FROM AllModules")));
    measure("opening", 1, [&] { sample.show(); });
    // Among 99 modules, 98 turns lead from the first to the last.
    measure("turning a page", 98, [&] { sample.turnOn(); });
    measureCard(sample, "grdSlots");
    measure("blocking", 40, [&] { sample.click("chkBlock_0"); });
    // The arrow key goes to the widget with the focus, so the box gets it once, before the
    // measurement starts.
    sample.find("cboCol")->setFocus();
    measure("a coordinate", 30, [&] { sample.key(Qt::Key_Down); });
    sample.turnTo(14);
    measure("moving the processor", 20, [&] { sample.click("chkCPU"); });
}

void laterFamily()
{
    // For each id from 12 to 49 the script copies modules 3 and 4, which makes 76 further modules.
    SampleLayout sample("large-later", MoreGateways);
    std::printf("QN 6000, %s modules\n", qPrintable(sample.saved("SELECT count(*) FROM AllModulesQN")));
    measure("opening", 1, [&] { sample.show(); });
    measure("turning a page", 50, [&] { sample.turnOn(); });
    measureCard(sample, "grdSlotsQNExpsion");
    measure("expander in or out", 40, [&] { sample.click("chkExpderExist"); });
    sample.turnTo(2);
    // The preparation puts 55 back before each run, so that every Backspace meets the same text.
    // Without it, later runs would press the key in an empty box.
    measure(
        "music connections", 40, [&] { sample.key(Qt::Key_Backspace); }, [&] { sample.typeOver("txtMGMUSCON", "55"); });
}

}

// The application object must exist before the first window, and it takes the -platform option out
// of the arguments.
int main(int argc, char **argv)
{
    const QApplication application(argc, argv);
    olderFamily();
    laterFamily();
}
