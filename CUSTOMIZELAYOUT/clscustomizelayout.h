#pragma once

#include "app/common/state/codes.h"
#include "CUSTOMIZELAYOUT/export.h"
#include "platform/components/components.h"
#include "platform/windows/windows.h"

class frmCustomLayout;

/// Lets the user choose how many modules of each kind a blank site-survey layout gets. The window opens without
/// blocking its caller's code, but takes the input of the program's other windows.
class CUSTOMIZELAYOUT_EXPORT clsCustomizeLayout : public Component {
    Q_OBJECT
public:
    clsCustomizeLayout();
    ~clsCustomizeLayout() override;

    // The system, set by the host.
    QString sDBName; ///< path of the main reference database
    QString sGeneric;
    QString sSystemType; ///< as the host shows it
    QString sSystemRelease;
    int veSystemModel = UnknownModel;
    int veSystemSize = UnknownSize; ///< kept for the host
    bool bIsFNF = false;

    // The modules chosen, good once KillCustomLayout comes.
    int iModulesCore = 0;
    int iModulesCoreNet = 0;
    int iModulesNetwork = 0;
    int iModuleIPE = 0;
    int iModuleIPE_WM = 0;
    int iModuleIGS = 0;
    int iModuleCallServer = 0;
    int iModuleMGExpansion = 0; ///< chassis
    int iModuleMGExpander = 0;
    int iModuleMGCabinet = 0;
    int iModuleCOTS = 0;

    /// Throws error 1 when the database does not know the system, and what the database throws.
    void Show();
    void closeWindow() override;

    /// nullptr: no window is open.
    QWidget *UserInterfacehWnd() const;

    /// Whether systems on this generic take an IGS module.
    bool IsSystemIGSFNF(const QString &generic, int model) const;

Q_SIGNALS:
    /// False: the choice is confirmed, and the host closes the window by letting go of this object.
    void KillCustomLayout(bool bCancel);

private:
    frmCustomLayout &openWindow();
    void exitForm(const frmCustomLayout &window, bool bCancel);
    void takeCounts(const frmCustomLayout &window);
    QString incoherence(const frmCustomLayout &window) const;

    FormSlot<frmCustomLayout> m_frmMain;
};

/// Makes the class known as "zvCustomizeLayout80.clsCustomizeLayout".
CUSTOMIZELAYOUT_EXPORT void registerCustomizeLayoutLibrary();
