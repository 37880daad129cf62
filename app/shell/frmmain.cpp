#include "app/shell/frmmain.h"

#include "app/common/files.h"
#include "app/common/state/regions.h"
#include "app/prefbp/frmprint.h"
#include "app/refdata/predicates.h"
#include "app/refdata/windows/frmcreaterls.h"
#include "app/shell/loadcommand.h"
#include "app/shell/startup.h"
#include "platform/boxes/boxes.h"

#include <QDate>
#include <QScopedValueRollback>
#include <utility>

using namespace Qt::StringLiterals;

namespace {

bool confirmsExit()
{
    return dialogs().ask({.text = u"Are you sure you want to exit?"_s,
               .icon = Icon::Question,
               .buttons = Buttons::YesNo,
               .title = u"Exit?"_s})
        == Answer::Yes;
}

}

frmMain::frmMain(Program &program)
    : FormWindow(nullptr,
        Qt::Window | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowSystemMenuHint
            | Qt::WindowMinimizeButtonHint | Qt::WindowCloseButtonHint)
    , m_program(program)
    , m_loadForms(program, *this)
{
    setupUi(this);
    layout()->setSizeConstraint(QLayout::SetFixedSize);
    statusbar->setContentsMargins(8, 0, 8, 2);
    statusbar->addWidget(status_line, 1);
    statusbar->addPermanentWidget(Comments);
    statusbar->addPermanentWidget(Dayte);
    Dayte->setText(QDate::currentDate().toString(u"dd - MM - yyyy"_s));
    ClearMainDetails();
    setDefaultButton(cmd_loadLOG);

    connect(this, &FormWindow::hint, status_line, &QLabel::setText);
    connect(cmd_loadLOG, &QPushButton::clicked, this, &frmMain::loadLogFile);
    connect(cmd_load22extract, &QPushButton::clicked, this, &frmMain::openConnectionDetails);
    connect(cmd_print, &QPushButton::clicked, this, &frmMain::printListing);
    connect(cmd_exit, &QPushButton::clicked, this, &frmMain::exitProgram);
    connect(fil_print, &QAction::triggered, this, [this] {
        setCursor(Qt::WaitCursor);
        Comments->setText(u"PRINTING FILE: PLEASE WAIT"_s);
        printListing();
        Comments->clear();
        unsetCursor();
    });
    connect(fil_defaults, &QAction::triggered, this, &frmMain::openSystemDefaults);
    connect(fil_end, &QAction::triggered, this, &frmMain::exitProgram);
    connect(add_new_rel, &QAction::triggered, this, &frmMain::maintainReleases);
    connect(fil_help_on_zarvelo, &QAction::triggered, this, [] { showHelp(0); });
    connect(fil_about, &QAction::triggered, this, &frmMain::showAbout);
    connect(this, &FormWindow::unloaded, qApp, [] { QCoreApplication::exit(); });
}

void frmMain::opened()
{
    if (!startUp(m_program, *this, QCoreApplication::arguments().sliced(1)))
        unload();
}

void frmMain::ShowMainDetails(bool visible)
{
    const SiteIdentity &site = m_program.site;
    pnlRelease->setText(site.glbReleaseDisplay.isEmpty() ? site.glbRelease : site.glbReleaseDisplay);
    pnlGeneric->setText(site.glbSysGeneric);
    pnlSystem->setText(site.glbSysType);
    showSite();
    pages->setCurrentWidget(visible ? siteDetails : picture);
}

void frmMain::ClearMainDetails()
{
    for (QLabel *value : {pnlRelease, pnlGeneric, pnlSystem, pnlSiteId})
        value->clear();
    ReportSaveInfo->hide();
    pages->setCurrentWidget(picture);
}

void frmMain::showSaveInfo(const QString &text, bool orderFileMissing)
{
    const bool reportFailed = m_program.state.glbSaveState != SaveState::NoneFailed;
    ReportSaveInfo->setText(reportFailed && orderFileMissing ? text + u"\nWARNING: no 'ZVI' file saved"_s : text);
    ReportSaveInfo->setVisible(!text.isEmpty());
}

/// What depends on the site: two regions know a system by its serial number, and two others still use releases from
/// before the service levels.
void frmMain::showSite()
{
    const bool bySerialNo = isKnownBySerialNo(m_program.load);
    lbSiteId->setText(bySerialNo ? u"Serial No."_s : u"Site ID."_s);
    pnlSiteId->setText(bySerialNo ? m_program.site.glbSerialNo : m_program.site.glbSiteId);
    customer_name->setText(m_program.settings.glbSiteLocation);

    const bool hasPackageLists = isEuropeanRegion(m_program.load.glbLoadRegion);
    cmd_print->setEnabled(hasPackageLists);
    fil_print->setEnabled(hasPackageLists);
    upgrade->menuAction()->setVisible(hasPackageLists);
}

bool frmMain::event(QEvent *event)
{
    if (event->type() == QEvent::Show)
        cmd_loadLOG->setFocus(); // an activation that came too late, to the hidden window, has moved it on
    if (event->type() == QEvent::WindowActivate || event->type() == QEvent::Show) {
        showSite();
        // Not at once: a load would run inside the event.
        QMetaObject::invokeMethod(this, &frmMain::actOnRequests, Qt::QueuedConnection);
    }
    return FormWindow::event(event);
}

/// Starts what the command line or the package grid has asked for.
void frmMain::actOnRequests()
{
    if (m_loading || !isVisible())
        return;
    const int action = std::exchange(m_program.state.glbCmdLineAction, 0);
    if (std::exchange(m_program.state.glbReloadRequested, false) || action == 1)
        cmd_loadLOG->click();
    else if (action == 2)
        cmd_load22extract->click();
}

void frmMain::loadLogFile()
{
    if (m_loading) // a load runs events, and not every one has the wait panel in front
        return;
    {
        const QScopedValueRollback loading(m_loading, true);
        setDefaultButton(nullptr);
        loadLog(m_program, m_loadForms);
        setDefaultButton(cmd_loadLOG);
    }
    actOnRequests();
}

/// The connection details, and the terminal behind them, take the main window's place.
void frmMain::openConnectionDetails()
{
    if (m_loading)
        return;
    ClearMainDetails();
    try {
        giveWayTo(*m_connection.load(m_program));
    } catch (const Error &failure) {
        dialogs().ask({.text = failure.description, .icon = Icon::Exclamation});
    }
}

void frmMain::printListing()
{
    FormSlot<frmPrint> form;
    form.load(m_program.settings, this)->showModal();
}

/// nullptr: the system defaults cannot be read, and the program is to end.
frmSystemDefaults *frmMain::loadSystemDefaultsForm()
{
    try {
        return m_defaults.load(m_program, m_adminAccepted);
    } catch (const Error &failure) {
        const bool lacksComponent = failure.number == Error::CannotCreateObject;
        dialogs().ask({.text = failure.description, .icon = lacksComponent ? Icon::Critical : Icon::Exclamation});
        return nullptr;
    }
}

bool frmMain::askSystemDefaults()
{
    frmSystemDefaults *defaults = loadSystemDefaultsForm();
    if (!defaults)
        return false;
    bool stored = false;
    bool ends = false;
    connect(defaults, &frmSystemDefaults::stored, this, [&] { stored = true; });
    connect(defaults, &frmSystemDefaults::programEnds, this, [&] {
        ends = true;
        m_defaults.unload();
    });
    defaults->showModal();
    return stored || (!ends && !confirmsExit());
}

void frmMain::openSystemDefaults()
{
    frmSystemDefaults *defaults = loadSystemDefaultsForm();
    if (!defaults) {
        QCoreApplication::exit();
        return;
    }
    connect(defaults, &frmSystemDefaults::programEnds, qApp, [] { QCoreApplication::exit(); });
    connect(defaults, &FormWindow::unloaded, this, [this] { ShowMainDetails(pages->currentWidget() == siteDetails); });
    giveWayTo(*defaults);
}

void frmMain::giveWayTo(FormWindow &other)
{
    connect(&other, &FormWindow::unloaded, this, [this] {
        show();
        activateWindow();
    });
    other.show();
    hide();
}

void frmMain::maintainReleases()
{
    FormSlot<frmCreateRls> form;
    form.load(m_program.paths, m_program.settings.glbUkJwSite, this)->showModal();
}

void frmMain::showAbout()
{
    m_about.load(m_program.state.glbVersion, frmSignOn::About, this)->show();
}

void frmMain::exitProgram()
{
    if (!confirmsExit())
        return;
    closeHelp();
    QCoreApplication::exit();
}

bool frmMain::queryUnload(CloseReason reason)
{
    if (reason != CloseReason::Code && !confirmsExit())
        return false;
    closeHelp();
    deleteTemporaryFiles();
    return true;
}
