/*
 * Connects a running load with the real windows. Dialogs and the package grid are modal, so the
 * load waits until they are closed; the repackaging and order file windows take the main window's
 * place and the call returns at once. Between showWaitPanel and hideWaitPanel the panel shows the
 * progress, and without a panel status and bar do nothing. The panel's button sets glbAbortLoad,
 * which aborted() reports after letting events run.
 */
#include "app/shell/loadforms.h"

#include "app/manualorder/frmbuildzvi.h"
#include "app/prefbp/frmbuildld22.h"
#include "app/repackaging/window/frmrlsfbp.h"
#include "app/shell/frmloadoptions.h"
#include "app/shell/frmmain.h"
#include "app/shell/frmreleaselist.h"

namespace {

/// Shows a window until the user has closed it.
template <class Form, class... Arguments> void askIn(Arguments &&...arguments)
{
    FormSlot<Form> slot;
    if (Form *form = slot.load(std::forward<Arguments>(arguments)..., windowInFront()))
        form->showModal();
}

// The condition never holds and the limit is 0, so this handles what is waiting and goes on.
void runWaitingEvents()
{
    waitFor([] { return false; }, 0);
}

}

LoadForms::LoadForms(Program &program, frmMain &window)
    : m_program(program)
    , m_window(window)
{
}

LoadForms::~LoadForms() = default;

void LoadForms::status(const QString &text)
{
    if (panelWaitBack *panel = m_panel.get()) {
        panel->lbuserInfoStatusLoading->setText(text);
        // Draws at once, because the load keeps the event loop from doing it soon.
        panel->lbuserInfoStatusLoading->repaint();
    }
}

void LoadForms::bar(int value, int maximum)
{
    if (panelWaitBack *panel = m_panel.get()) {
        // The maximum goes first: after an old maximum of 100, the value 150 of 200 would not be
        // taken as it is.
        panel->ggLoad->setMaximum(maximum);
        panel->ggLoad->setValue(value);
    }
}

/// Esc need not be seen at once, and running events takes its time.
bool LoadForms::aborted()
{
    constexpr int Interval = 50;
    if (m_sinceEvents.isValid() && m_sinceEvents.elapsed() < Interval)
        return m_program.load.glbAbortLoad;
    runWaitingEvents();
    // Started after the events have run, so the time they took does not count towards the
    // interval.
    m_sinceEvents.start();
    return m_program.load.glbAbortLoad;
}

void LoadForms::chooseFile()
{
    askIn<frmLoadOptions>(m_program, m_currentFolder);
}

void LoadForms::chooseRelease()
{
    askIn<frmReleaseList>(m_program.paths, m_program.state, m_program.site);
}

void LoadForms::clearDetails()
{
    m_window.ClearMainDetails();
}

void LoadForms::showWaitPanel(const QString &program, const QString &file)
{
    panelWaitBack *panel = m_panel.load(&m_window);
    QObject::connect(panel->cmdESC, &QPushButton::clicked, panel, [this] { m_program.load.glbAbortLoad = true; });
    panel->lbuserInfo1->setText(program);
    panel->lbuserInfo2->setText(file);
    panel->showOver(*m_window.centralWidget());
    m_hourglass.emplace();
    constexpr int LongestStart = 500;
    waitFor([&] { return panel->isActiveWindow(); }, LongestStart); // painted, and Esc goes there
}

void LoadForms::hideWaitPanel()
{
    m_hourglass.reset();
    // loadLog calls this at its end even if no panel was shown; the main window is then not
    // activated.
    if (!m_panel.get())
        return;
    m_panel.unload();
    m_window.activateWindow();
}

void LoadForms::showPackageGrid()
{
    askIn<frmBuildLD22>(m_program.preFbp, m_program.site, m_program.state, m_program.load, m_program.settings);
    if (m_program.load.glbLoad.lgLoadType == LoadType::LogFile)
        m_window.ShowMainDetails(true);
}

void LoadForms::showRepackaging()
{
    frmRlsFBP *repackaging = m_repackaging.load(m_program);
    if (!repackaging)
        return;
    QObject::connect(repackaging, &frmRlsFBP::saveInfo, &m_window, &frmMain::showSaveInfo);
    // This function returns while the window is still open, so the details wait for its unloaded
    // signal.
    QObject::connect(repackaging, &FormWindow::unloaded, &m_window, [this] { m_window.ShowMainDetails(true); });
    m_window.giveWayTo(*repackaging);
}

void LoadForms::showOrderFileBuilder()
{
    m_window.giveWayTo(*m_builder.load(m_program));
}
