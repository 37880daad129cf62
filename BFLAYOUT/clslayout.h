#pragma once

#include "BFLAYOUT/export.h"
#include "BFLAYOUT/survey/records.h"
#include "platform/components/components.h"

#include <QDateTime>

/// A site survey: the file that describes a switch module by module and slot by slot, and the bay-face window on it.
/// Every host first sets the file's name, its default name and its password.
class BFLAYOUT_EXPORT clsLayout : public Component {
    Q_OBJECT
public:
    clsLayout();
    ~clsLayout() override;

    bool bEditAll = false; ///< superloops, module types and the like may be changed too: for a survey made from scratch
    bool HasWiredForSlots = false; ///< the survey holds placeholders, whose numbers a save must keep
    int MUSCON_used = 0; ///< music connections in use, which the gateways must add up to
    QDateTime SaveTime; ///< of the last save; invalid before the first
    QString DBFileNameDflt; ///< name of the default file, without its folder
    QString DBPassword;

    // The library keeps no such counts: the window takes them from the survey.
    int WiredForAnalogSlots() const { return 0; }
    int WiredForDigitalSlots() const { return 0; }

    /// Full path of the file.
    QString DBFileName() const { return m_fileName; }
    void setDBFileName(const QString &path);

    /// Makes the file anew, with its ten empty tables. Asks the user to close an old one that is in use; throws when
    /// that is cancelled, and on any other failure.
    void CreateDB();

    // Rows are lists of items, as recordItems() makes them. False: the row is refused, for a key that is there already
    // or a column that is not. A file that cannot be opened or written throws. A Transaction of the caller is joined.

    bool InsertRecord(const QString &sDBFileName, const QString &tblName, const QStringList &fldNameAndContent);

    /// The condition is part of the statement: column names and numbers only, never a text from outside.
    bool UpdateRecord(const QString &sDBFileName, const QString &tblName, const QStringList &fldNameAndContent,
        const QString &sCondition);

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

    QString m_fileName;
};

inline constexpr QLatin1StringView LayoutClassId("zvLayout80.clsLayout");

/// Makes the library's classes known by their identifiers.
BFLAYOUT_EXPORT void registerLayoutLibrary();
