/*
 * Loads a listing into the package grid and takes pictures of the whole screen while three windows
 * are shown one after the other. Each window blocks in its modal loop, so its pictures, clicks and
 * closing are scheduled by timers beforehand. The times count from that scheduling, and the last
 * timers of each part end the loop so that the next part can begin. The first argument has to be
 * the path of the release database.
 */
#include "app/prefbp/frmbuildld22.h"
#include "app/prefbp/frmprint.h"
#include "app/prefbp/frmuserchoice.h"
#include "app/prefbp/packagegrid.h"
#include "app/prefbp/packagelisting.h"
#include "platform/files/files.h"
#include <QPixmap>
#include <QProcess>
#include <QPushButton>
#include <QScreen>
#include <QTimer>
using namespace Qt::StringLiterals;
int main(int argc, char **argv)
{
    Application app(argc, argv);
    dialogs().title = u"Zarvello 8.0.0"_s;
    setFolders(QCoreApplication::applicationDirPath() + u"/../../bin"_s, u"/tmp/zv/prefbp-work"_s);
    // Waits for the picture to be taken before it returns, which holds up the event loop
    // meanwhile; the gaps between the times leave room for that. The name is kept as a pointer and
    // has to be a literal.
    const auto shot = [](int ms, const char *name) {
        QTimer::singleShot(ms, [name] {
            QProcess::execute(u"import"_s, {u"-window"_s, u"root"_s, QLatin1StringView(name)});
        });
    };
    registerUserChoice();
    LoadedSite site;
    ProgramState program;
    PreFbpState preFbp;
    LoadState load;
    UserSettings settings;
    settings.glbUkJwSite = true;
    settings.glbDefaultPaths[0] = u"/tmp/zv/prefbp-work"_s;
    DataPaths paths;
    paths.glbReleaseDbPath = QString::fromLocal8Bit(argv[1]);
    const QString listing = u"/tmp/zv/prefbp-work/Bristol.LOG"_s;
    load.glbLoad = {3, listing, {}, listing};
    site.glbRelease = u"23.00"_s;
    preFbp.glbLd22SystemType = u"Vela 2E"_s;
    // The order matters: the names of the release fill the grid, the listing is read against them,
    // and only then are the packages found marked in the grid.
    LoadReleaseFeatures(paths, settings, site.glbRelease, site.glbFeatureMnemonics);
    BuildPackageGrid(site, preFbp);
    ReadPackageListNonFbp(listing, site, preFbp, site.glbErrors);
    ReadLicenseLimitsNonFbp(listing, preFbp, site.glbErrors);
    MarkBasicPackages(preFbp);
    MarkPackagesInGrid(preFbp);
    qInfo() << site.glbErrors << preFbp.packagesInGrid.size();

    FormSlot<frmBuildLD22> grid;
    auto *w = grid.load(preFbp, site, program, load, settings);
    shot(800, "/tmp/zv/prefbp-work/1.png");
    QTimer::singleShot(1500, [w] {
        w->findChild<QAction *>(u"mnuLimits"_s)->trigger();
        w->findChild<QTableWidget *>()->setCurrentCell(6, 5);
    });
    shot(2300, "/tmp/zv/prefbp-work/2.png");
    QTimer::singleShot(3000, [w] { w->findChild<QAction *>(u"mnuClear"_s)->trigger(); });
    shot(3600, "/tmp/zv/prefbp-work/3.png");
    QTimer::singleShot(4200, [w] { w->unload(); });
    // Returns when the timer at 4200 ms unloads the form, so the times below start afresh.
    w->showModal();

    shot(800, "/tmp/zv/prefbp-work/4.png");
    QTimer::singleShot(1500, [] { QApplication::activeModalWidget()->findChild<QPushButton *>(u"cmdOK"_s)->click(); });
    shot(2300, "/tmp/zv/prefbp-work/5.png");
    // Whatever modal window is in front at that moment is closed, and half a second later the next
    // one, so that choose() can return.
    QTimer::singleShot(3000, [] { QApplication::activeModalWidget()->close(); });
    QTimer::singleShot(3500, [] { QApplication::activeModalWidget()->close(); });
    dialogs().choose({.window = u"FrmUserChoice"_s,
        .question = u"Please, specify if the system is a ..."_s,
        .lines = {u"Z1 - 6"_s, u"RX-4 GV"_s},
        .title = u"System Type"_s});

    // Answers the question for a file with the listing, so no file dialog has to be worked by
    // timer.
    struct D : Dialogs {
        QString openFile(const FileChoice &) override { return f; }
        QString f;
    } d;
    d.f = listing;
    setDialogs(&d);
    FormSlot<frmPrint> print;
    auto *p = print.load(settings);
    shot(800, "/tmp/zv/prefbp-work/6.png");
    QTimer::singleShot(1500, [p] { p->findChild<QPushButton *>(u"cmdBrowse"_s)->click(); });
    shot(2300, "/tmp/zv/prefbp-work/7.png");
    QTimer::singleShot(3000, [p, &d] {
        // Only Browse needs the prepared file. Before Print is clicked the usual dialogs are back,
        // so that its box really appears in picture 8.
        setDialogs(nullptr);
        p->findChild<QPushButton *>(u"cmdPrint"_s)->click();
    });
    shot(3800, "/tmp/zv/prefbp-work/8.png");
    QTimer::singleShot(4500, [] { QApplication::activeModalWidget()->close(); });
    QTimer::singleShot(5000, [p] { p->unload(); });
    p->showModal();
}
