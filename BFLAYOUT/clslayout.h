#pragma once

#include "BFLAYOUT/export.h"
#include "BFLAYOUT/survey/records.h"
#include "BFLAYOUT/survey/rows.h"
#include "platform/components/components.h"
#include "platform/windows/windows.h"

#include <QDateTime>

class frmLayout;
struct GroupExchange;
class OpenSurvey;

/// A site survey: the file that describes a switch module by module and slot by slot, and the bay-face window on it.
/// Every host first sets the file's name, its default name and its password.
///
/// That file, DBFileName, is the host's own: reports and orders come from it, and the host writes cards into it at any
/// time. A file that the user names is another one, and changes only by Save and Save as:
/// - Save writes the edits into the host's file, then all of that into the user's file, if there is one. When only the
///   latter fails, nothing is lost: Save stays open, and Save as offers another place.
/// - Save as makes a file the user's.
/// - Open takes the rows of a file over as an edit, and makes it the user's. Undo Last leads back. Nothing reads that
///   file again, so it may vanish.
/// - When Save has put an opened survey in the place of the host's, that one is kept aside, and the button Own survey
///   takes it back, as an edit likewise.
/// - What the host writes meanwhile shows in the window, and Save offers it to the user's file.
class BFLAYOUT_EXPORT clsLayout : public Component {
    Q_OBJECT
public:
    clsLayout();
    ~clsLayout() override;

    /// For a survey made from scratch: superloops, module types and the like may be changed, too, and a survey of any
    /// kind of system opened in its place.
    bool bEditAll = false;
    bool HasWiredForSlots = false; ///< the survey holds placeholders
    WiredForCounts WiredForSlots; ///< how many there shall be: those that the user has allocated
    int MUSCON_used = 0; ///< music connections in use, which the gateways must add up to
    QDateTime SaveTime; ///< of the last save; invalid before the first
    QString DBFileNameDflt; ///< name of the default file, without its folder
    QString DBPassword;
    QString MGXpecEngCode; ///< marks a gateway whose cards the survey does not know
    QString MGExpanderEngCode; ///< of an expander that the user adds

    // The library keeps no such counts: the window takes them from the survey.
    int WiredForAnalogSlots() const { return 0; }
    int WiredForDigitalSlots() const { return 0; }

    /// Full path of the host's file.
    QString DBFileName() const { return m_fileName; }
    void setDBFileName(const QString &path);

    /// Closes a survey's file, whose user may want to move it, or the disk that it is on. That happens when its window
    /// closes; a host calls it once it is done with a survey that no window shows. Whoever still reads the file opens
    /// it again, which takes a while.
    static void letGo(const QString &file);

    /// Makes the file anew, with its ten empty tables. Asks the user to close an old one that is in use; throws when
    /// that is cancelled, and on any other failure.
    void CreateDB();

    // Rows are lists of items, as recordItems() makes them. False: the row is refused, for a key that is there already
    // or a column that is not. A file that cannot be opened or written throws. A Transaction of the caller is joined.

    bool InsertRecord(const QString &sDBFileName, const QString &tblName, const QStringList &fldNameAndContent);

    /// The condition is part of the statement: column names and numbers only, never a text from outside.
    bool UpdateRecord(const QString &sDBFileName, const QString &tblName, const QStringList &fldNameAndContent,
        const QString &sCondition);

    /// Opens the file and shows its first module, without blocking the host. When that fails the user is told, no
    /// window is open, and error 0 is thrown.
    void Show();

    /// Closes the window without a question; unsaved edits are lost.
    void Hide();
    void closeWindow() override { Hide(); }

    /// nullptr: no window is open.
    QWidget *UserInterfacehWnd() const;

    /// Whether the window shows edits that the file lacks.
    bool HasUnsavedEdits() const;

    /// Whether the window shows the survey that the host has made, not one that the user has opened in its place.
    bool ShowsOwnSurvey() const { return m_shown.isHosts; }

    /// For a host that has changed slots in the file: the window takes them in, beside the user's unsaved edits.
    /// Nothing happens without a window.
    void RefreshSlotsDisplay();

    // Steps of the window that a host may run as well. Nothing happens unless a page of that family is open.
    // Grids are numbered -1 in the older family, 0 for a gateway and 1 for its expander.

    void displayZ1();
    void displayQN();
    void setColorFlag();
    void setColorFlagQN(bool bForExpander);
    void m_frmMain_txtCardOptionValidate(int Index, int currentgrid);
    void m_frmMain_cboCardOptionValidate(int Index, int currentgrid);
    void m_frmMain_grdSlotsEnterCell();
    void m_frmMain_grdSlotsQNEnterCell(int iCurrentQNGrid);

Q_SIGNALS:
    /// The user leaves the window. The host hides it, or lets go of this object.
    void KillLayout();

    /// A save has changed the file.
    void RefreshLayoutReport();

    void SiteSurveyDBNameChange();

    /// The processor moves from the chosen group to the target group; the host rewrites the slots of their modules
    /// through objLayout. Network modules are numbered 2 * group + side; a module that a group lacks has the ID -1.
    void SwitchCPU(int sModuleIDChosenA, int sModuleIDChosenB, int sModuleIDTargetA, int sModuleIDTargetB,
        int sNetModuleNoChosenA, int sNetModuleNoChosenB, int sNetModuleNoTargetA, int sNetModuleNoTargetB,
        clsLayout *objLayout);

private:
    void CreateBlankDB();
    bool writeRecord(const QString &file, const std::optional<RecordStatement> &statement);
    void execute(const QString &file, const RecordStatement &statement);

    /// What the user knows a survey by.
    struct Origin {
        QString userFile; ///< empty: none
        bool isBehind = false; ///< the user's file lacks changes
        bool isHosts = true; ///< not opened in place of the host's survey

        bool canBeSaved() const { return isBehind && !userFile.isEmpty(); }
    };

    std::shared_ptr<OpenSurvey> openSurvey(const QString &file, QString *failure = nullptr) const;
    frmLayout &loadWindow();
    void showPage();
    void showCommands();
    void showCaption();
    void RefreshLayoutWindow();
    void ShowWiredForCounts();
    void raiseSwitchCPU(const GroupExchange &move);

    void raiseRefreshLayoutReport();
    bool passesChecks();
    void saveSurvey();
    bool saveUserFile(const QString &file);
    bool mayTakePlace(const OpenSurvey &opened) const;
    void showInstead(OpenSurvey &other, const Origin &origin);
    bool m_frmMain_SaveAll();
    void m_frmMain_Rollback();
    void m_frmMain_ExitForm();
    void m_frmMain_OpenNewSiteSurvey();
    void m_frmMain_OpenOwnSiteSurvey();
    void m_frmMain_SaveNewSiteSurvey();

    QString m_fileName;
    std::shared_ptr<OpenSurvey> m_survey; ///< while the window is open
    std::shared_ptr<OpenSurvey> m_ownSurvey; ///< the host's, while an opened one is in its place
    Origin m_saved; ///< of the survey in the host's file
    Origin m_shown; ///< of the one in the window
    bool m_switchingCpu = false; ///< the host's writes belong to an edit of the user
    FormSlot<frmLayout> m_frmMain;
};

inline constexpr QLatin1StringView LayoutClassId("zvLayout80.clsLayout");

/// Makes the library's classes known by their identifiers.
BFLAYOUT_EXPORT void registerLayoutLibrary();
