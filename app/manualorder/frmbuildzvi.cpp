#include "app/manualorder/frmbuildzvi.h"

#include "app/common/showfailure.h"
#include "app/common/state/resetloaderdata.h"
#include "app/sitesurvey/sitesurvey.h"
#include "platform/boxes/help.h"

using namespace Qt::StringLiterals;

frmBuildZVI::frmBuildZVI(Program &program)
    : FormWindow(nullptr,
        Qt::Window | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowMinimizeButtonHint
            | Qt::WindowCloseButtonHint)
    , m_program(program)
{
    setupUi(this);
    layout()->setSizeConstraint(QLayout::SetFixedSize);
    setWindowTitle(program.state.glbMsgDialogTitle + u" - New ZVI"_s);
    setDefaultButton(cmdLayout);
    setCancelButton(cmdClose);
    openHelpByF1(this, u"newzvi"_s);

    connect(cboGeneric, &QComboBox::currentIndexChanged, this, &frmBuildZVI::offerSystemTypes);
    connect(cmdLayout, &QPushButton::clicked, this, &frmBuildZVI::selectModules);
    connect(cmdClose, &QPushButton::clicked, this, [this] { unload(); });
}

void frmBuildZVI::opened()
{
    showFailure([&] {
        m_systems = largeZ1Systems(m_program.paths);
        for (const auto &[generic, types] : std::as_const(m_systems))
            cboGeneric->addItem(generic);
        cboRelease->addItems(knownReleases(m_program.paths));
    });
    cmdLayout->setEnabled(!m_systems.isEmpty());
}

/// The layout window may hold edits, and asks about them itself.
bool frmBuildZVI::queryUnload(CloseReason reason)
{
    return reason == CloseReason::System || !mLayout || !activateIfOpen(mLayout->UserInterfacehWnd());
}

void frmBuildZVI::offerSystemTypes()
{
    cboSystemType->clear();
    cboSystemType->addItems(m_systems.value(cboGeneric->currentIndex()).second);
}

void frmBuildZVI::selectModules()
{
    showFailure([&] {
        auto dialog = createComponent<clsCustomizeLayout>(u"zvCustomizeLayout80.clsCustomizeLayout"_s);
        dialog->sDBName = m_program.paths.glbMainDbPath;
        dialog->sGeneric = cboGeneric->currentText();
        dialog->sSystemType = cboSystemType->currentText();
        dialog->sSystemRelease = cboRelease->currentText();
        dialog->veSystemModel = Z1;
        dialog->veSystemSize = Large;
        dialog->bIsFNF = chkFNF->isChecked();
        connect(
            dialog.get(), &clsCustomizeLayout::KillCustomLayout, this, &frmBuildZVI::mCustomLayout_KillCustomLayout);
        dialog->Show();
        mCustomLayout = std::move(dialog);
    });
}

void frmBuildZVI::mCustomLayout_KillCustomLayout(bool bCancel)
{
    const ModuleCounts counts{.core = mCustomLayout->iModulesCore,
        .coreNet = mCustomLayout->iModulesCoreNet,
        .network = mCustomLayout->iModulesNetwork,
        .ipe = mCustomLayout->iModuleIPE,
        .wallMounted = mCustomLayout->iModuleIPE_WM,
        .interGroup = mCustomLayout->iModuleIGS};
    if (const QString fault = counts.fault(); !bCancel && !fault.isEmpty()) {
        dialogs().ask({.text = fault, .icon = Icon::Exclamation, .title = u"Incoherent configuration"_s});
        return; // the dialog stays for another choice
    }
    mCustomLayout.reset();
    activateWindow();
    if (!bCancel)
        showLayout(counts);
}

/// The typed system takes the place of the one that was loaded.
void frmBuildZVI::describeSite()
{
    LoadedSite &site = m_program.site;
    resetLoaderData(site, m_program.state, m_program.line, m_program.preFbp);
    site.glbSysModel = Z1;
    site.glbSysSize = Large;
    site.glbSysGeneric = cboGeneric->currentText();
    site.glbSysType = cboSystemType->currentText();
    site.glbRelease = cboRelease->currentText();
}

void frmBuildZVI::createLayout()
{
    mLayout = createComponent<clsLayout>(LayoutClassId);
    pointAtSurvey(*mLayout, m_program.paths);
    mLayout->HasWiredForSlots = false;
    mLayout->MUSCON_used = txtMUSCON->value();
    mLayout->bEditAll = true;
    // The user may open a survey of the later family in its place.
    mLayout->MGXpecEngCode = m_program.codes.MGXpecEngCode;
    mLayout->MGExpanderEngCode = m_program.codes.MGExpanderEngCode;

    connect(mLayout.get(), &clsLayout::KillLayout, this, &frmBuildZVI::mLayout_KillLayout);
    connect(mLayout.get(), &clsLayout::SiteSurveyDBNameChange, this,
        [this] { m_program.paths.glbLayoutDbPath = mLayout->DBFileName(); });
    connect(mLayout.get(), &clsLayout::SwitchCPU, this,
        [](int chosenA, int chosenB, int targetA, int targetB, int, int, int, int, clsLayout *objLayout) {
            clearMovedModules(*objLayout, {.chosenModules = {chosenA, chosenB}, .targetModules = {targetA, targetB}});
        });
}

void frmBuildZVI::showLayout(const ModuleCounts &counts)
{
    describeSite();
    m_program.paths.glbLayoutDbPath = defaultSurveyPath();
    if (!createLayoutDBLargeZ1Blank(m_program, counts))
        return;
    createLayout();
    positionLargeModules(*mLayout, m_program.paths);
    try {
        mLayout->Show();
        centralWidget()->setEnabled(false); // another layout would replace the file under the open one
    } catch (const Error &) {
        mLayout.reset(); // it has told the user
    }
}

void frmBuildZVI::mLayout_KillLayout()
{
    mLayout.reset();
    centralWidget()->setEnabled(true);
    activateWindow();
    cmdLayout->setFocus();
}
