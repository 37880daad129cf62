/*
 * Shows which packages a system has, as a coloured grid, with its four licence limits beneath the
 * same state. The constructor writes what stays for the life of the window, such as the package
 * names, and showState() writes what clear() can change. Asking for another load merely sets a
 * flag in the program state and unloads the window, so the loading itself is left to the code that
 * reads the flag.
 */
#include "app/prefbp/frmbuildld22.h"

#include "app/prefbp/packagegrid.h"

#include <QScreen>

using namespace Qt::StringLiterals;

namespace {

// A limit that was found reads like "TNS: 100 (60 used, 40 left)"; one that was not reads "TNS:
// N/A".
QString limitText(const QString &name, const tLicenceLimit &limit)
{
    return limit.bFound ? u"%1: %2 (%3 used, %4 left)"_s.arg(name, limit.sTotal, limit.sUsed, limit.sLeft)
                        : u"%1: N/A"_s.arg(name);
}

}

// The first three states are kept by reference and must outlive the window; load and settings are
// read here and not kept.
frmBuildLD22::frmBuildLD22(PreFbpState &preFbp, LoadedSite &site, ProgramState &program, const LoadState &load,
    const UserSettings &settings, QWidget *owner)
    : FormWindow(owner, Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowCloseButtonHint)
    , m_preFbp(preFbp)
    , m_site(site)
    , m_program(program)
{
    setupUi(this);
    mnuISM->menuAction()->setVisible(settings.glbUkJwSite);
    fraLimits->hide();
    if (load.glbLoad.lgLoadType != LoadType::NewSystem)
        name_panel->setText(load.glbLoad.sFileName.toLower());
    lbrelease->setText(site.glbRelease);
    total_pkgs_panel->setText(QString::number(preFbp.packagesInGrid.size()));
    // The names go in before showState(), which colours an unmarked cell by whether it holds text.
    grdPkg->showNames(preFbp.glbGridPackageNames);
    showState();

    // GridCellIndex takes the column first, the signal gives the row first: row 3 of column 2 is
    // package 53.
    connect(grdPkg, &Grid::enterCell, this,
        [this](int row, int column) { PkgIndexMarker->setText(QString::number(GridCellIndex(column, row))); });
    connect(mnuLimits, &QAction::toggled, this, [this](bool shown) {
        fraLimits->setVisible(shown);
        fitToScreen();
    });
    connect(mnuLoad, &QAction::triggered, this, &frmBuildLD22::loadAnother);
    connect(mnuClear, &QAction::triggered, this, &frmBuildLD22::clear);
    connect(mnuClose, &QAction::triggered, this, [this] { unload(); });
    // The window follows the size hints of its contents, so it resizes when the limits appear or
    // the grid gets other room.
    layout()->setSizeConstraint(QLayout::SetFixedSize);
    fitToScreen();
}

/// The grid gets what the other controls leave of the screen.
void frmBuildLD22::fitToScreen()
{
    ensurePolished();
    const int titleBar = style()->pixelMetric(QStyle::PM_TitleBarHeight);
    // The grid's present hint is part of the hint of the rows, so taking it off leaves the height
    // of the rest: 700 less 500 is 200.
    const int others = rows->sizeHint().height() - grdPkg->sizeHint().height();
    const QMargins margins = rows->contentsMargins();
    grdPkg->setRoom(screen()->availableSize()
        - QSize(margins.left() + margins.right(), others + menubar->sizeHint().height() + titleBar));
}

/// The window grows downwards, and moves up where the screen ends.
void frmBuildLD22::resizeEvent(QResizeEvent *event)
{
    FormWindow::resizeEvent(event);
    const QRect room = screen()->availableGeometry();
    const int excess = frameGeometry().bottom() - room.bottom();
    // A frame that ends 60 pixels below the room moves up by 60, but not beyond the top, which
    // keeps the title bar in reach.
    if (isVisible() && excess > 0)
        move(x(), std::max(room.top(), y() - excess));
}

/// What the load found, or nothing after clear().
void frmBuildLD22::showState()
{
    system_panel->setText(m_preFbp.glbLd22SystemType);
    grdPkg->showPackages(m_preFbp.packagesInGrid);
    lbRan->setText(limitText(u"RAN CON"_s, m_preFbp.glbRanLimit));
    lbMus->setText(limitText(u"MUS CON"_s, m_preFbp.glbMusLimit));
    lbTns->setText(limitText(u"TNS"_s, m_preFbp.glbTnsLimit));
    lbAgnt->setText(limitText(u"AGNT"_s, m_preFbp.glbAgntLimit));
}

/// The release's packages stay, none of them marked.
void frmBuildLD22::clear()
{
    // This empties the names in the state too; the cells keep theirs because showNames() is not
    // called again.
    ResetLoadState(m_preFbp, m_program, m_site);
    for (QLineEdit *panel : {name_panel, total_pkgs_panel, PkgIndexMarker})
        panel->clear();
    // Without a current item the grid draws no frame around a package.
    grdPkg->setCurrentItem(nullptr);
    showState();
}

void frmBuildLD22::loadAnother()
{
    // Set before unload(), so that the request stands by the time the window is gone.
    m_program.glbReloadRequested = true;
    unload();
}
