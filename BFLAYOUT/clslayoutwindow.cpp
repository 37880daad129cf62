// The life of the layout window.

#include "BFLAYOUT/clslayout.h"

#include "BFLAYOUT/window/frmlayout.h"
#include "BFLAYOUT/window/pageqn.h"
#include "BFLAYOUT/window/pagez1.h"
#include "BFLAYOUT/window/slotgrid.h"
#include "platform/boxes/boxes.h"

#include <QScopedValueRollback>

using namespace Qt::StringLiterals;

namespace {

constexpr int OlderFamilyGrid = -1;

/// nullptr: no window is open, or it shows the other family.
template <class Page> Page *openPage(const FormSlot<frmLayout> &window)
{
    return window.get() ? qobject_cast<Page *>(&window.get()->page()) : nullptr;
}

SlotGrid *openGrid(const FormSlot<frmLayout> &window, int grid)
{
    ModulePage *page = openPage<PageQN>(window);
    if (grid == OlderFamilyGrid)
        page = openPage<PageZ1>(window);
    return page ? &page->grid(grid > 0 ? 1 : 0) : nullptr;
}

}

void clsLayout::Show()
{
    QString failure;
    const auto survey = openSurvey(m_fileName, &failure);
    if (!survey) {
        Hide();
        letGo(m_fileName);
        throw Error::own(0, failure);
    }
    m_survey = survey;
    m_shown = m_saved;
    showPage();
    showCommands();
    m_frmMain.get()->show();
}

/// nullptr: the file cannot be loaded, and the user has been told.
std::shared_ptr<OpenSurvey> clsLayout::openSurvey(const QString &file, QString *failure) const
{
    try {
        if (file.isEmpty())
            throw Error::own(0, u"Database Filename is not set"_s);
        const Pointer hourglass;
        return std::make_shared<OpenSurvey>(file, DBPassword);
    } catch (const Error &error) {
        dialogs().ask({.text = u"A problem occured when loading the Site Survey database file.\r"
                               "Ensure you select a valid Site Survey File for Zarvello"_s,
            .icon = Icon::Critical,
            .title = u"Zarvello"_s});
        if (failure)
            *failure = error.description;
        return {};
    }
}

/// The first one, of the family that the survey is of.
void clsLayout::showPage()
{
    const PageOptions options{bEditAll, MGXpecEngCode, MGExpanderEngCode};
    frmLayout &window = loadWindow();
    if (m_survey->iSystemModel() == QN) {
        window.setPage(std::make_unique<PageQN>(m_survey, options));
    } else {
        auto page = std::make_unique<PageZ1>(m_survey, options);
        connect(page.get(), &PageZ1::processorMoves, this, &clsLayout::raiseSwitchCPU);
        connect(page.get(), &PageZ1::edited, this, &clsLayout::ShowWiredForCounts);
        connect(page.get(), &PageZ1::ClickGridCell, this, &clsLayout::ShowWiredForCounts);
        window.setPage(std::move(page));
    }
    connect(&window.page(), &ModulePage::edited, this, [this] { m_shown.isBehind = true; });
    RefreshLayoutWindow();
    window.page().focusPageButton();
}

/// For a survey without edits.
void clsLayout::showCommands()
{
    m_frmMain.get()->setChanged(false);
    m_frmMain.get()->offerSave(m_shown.canBeSaved());
    m_frmMain.get()->offerOwnSurvey(!m_shown.isHosts);
}

frmLayout &clsLayout::loadWindow()
{
    if (frmLayout *loaded = m_frmMain.get())
        return *loaded;
    frmLayout *window = m_frmMain.load();
    connect(window, &frmLayout::SaveAll, this, &clsLayout::m_frmMain_SaveAll);
    connect(window, &frmLayout::Rollback, this, &clsLayout::m_frmMain_Rollback);
    connect(window, &frmLayout::ExitForm, this, &clsLayout::m_frmMain_ExitForm);
    connect(window, &frmLayout::OpenNewSiteSurvey, this, &clsLayout::m_frmMain_OpenNewSiteSurvey);
    connect(window, &frmLayout::OpenOwnSiteSurvey, this, &clsLayout::m_frmMain_OpenOwnSiteSurvey);
    connect(window, &frmLayout::SaveNewSiteSurvey, this, &clsLayout::m_frmMain_SaveNewSiteSurvey);
    connect(window, &frmLayout::unloaded, this, [this] {
        m_survey.reset();
        letGo(m_fileName);
    });
    return *window;
}

void clsLayout::Hide()
{
    m_frmMain.unload();
}

QWidget *clsLayout::UserInterfacehWnd() const
{
    return m_frmMain.get();
}

bool clsLayout::HasUnsavedEdits() const
{
    return m_survey && m_survey->hasEdits();
}

void clsLayout::showCaption()
{
    const QString &file = m_shown.userFile.isEmpty() ? m_fileName : m_shown.userFile;
    const QString name = file.mid(qMax(file.lastIndexOf(u'/'), file.lastIndexOf(u'\\')) + 1);
    const bool isDefault = name.compare(DBFileNameDflt, Qt::CaseInsensitive) == 0;
    m_frmMain.get()->setWindowTitle(isDefault ? u"BayFace Layout"_s : u"BayFace Layout - %1 loaded"_s.arg(name));
}

void clsLayout::RefreshLayoutWindow()
{
    if (!m_frmMain.get())
        return;
    showCaption();
    m_frmMain.get()->page().display();
    ShowWiredForCounts();
}

void clsLayout::ShowWiredForCounts()
{
    frmLayout *window = m_frmMain.get();
    if (!window)
        return;
    if (HasWiredForSlots && m_survey->iSystemModel() == Z1)
        window->showWiredFor(frmLayout::WiredFor{.toFit = WiredForSlots, .set = m_survey->wiredFor()});
    else
        window->showWiredFor({});
}

void clsLayout::RefreshSlotsDisplay()
{
    if (!m_frmMain.get())
        return;
    if (!m_switchingCpu) // else the host has written to the open survey itself
        m_survey->refresh();
    RefreshLayoutWindow();
    if (!m_survey->hasEdits())
        m_frmMain.get()->offerSave(m_shown.canBeSaved());
}

void clsLayout::raiseSwitchCPU(const GroupExchange &move)
{
    const auto &[giving, taking] = move;
    const QScopedValueRollback switching(m_switchingCpu, true);
    Q_EMIT SwitchCPU(giving.ModuleID0, giving.ModuleID1, taking.ModuleID0, taking.ModuleID1, 2 * giving.GroupID,
        2 * giving.GroupID + 1, 2 * taking.GroupID, 2 * taking.GroupID + 1, this);
}

void clsLayout::displayZ1()
{
    if (openPage<PageZ1>(m_frmMain))
        RefreshLayoutWindow();
}

void clsLayout::displayQN()
{
    if (openPage<PageQN>(m_frmMain))
        RefreshLayoutWindow();
}

void clsLayout::setColorFlag()
{
    if (auto *page = openPage<PageZ1>(m_frmMain))
        page->setColorFlag();
}

void clsLayout::setColorFlagQN(bool bForExpander)
{
    if (auto *page = openPage<PageQN>(m_frmMain))
        page->setColorFlagQN(bForExpander);
}

/// The grid knows which of its editors is open.
void clsLayout::m_frmMain_txtCardOptionValidate(int, int currentgrid)
{
    if (SlotGrid *grid = openGrid(m_frmMain, currentgrid))
        grid->validateEditor();
}

void clsLayout::m_frmMain_cboCardOptionValidate(int Index, int currentgrid)
{
    m_frmMain_txtCardOptionValidate(Index, currentgrid);
}

void clsLayout::m_frmMain_grdSlotsEnterCell()
{
    if (SlotGrid *grid = openGrid(m_frmMain, OlderFamilyGrid))
        grid->enterSlot();
}

void clsLayout::m_frmMain_grdSlotsQNEnterCell(int iCurrentQNGrid)
{
    if (SlotGrid *grid = openGrid(m_frmMain, iCurrentQNGrid == 0 ? 0 : 1))
        grid->enterSlot();
}
