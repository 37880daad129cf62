#pragma once

#include "BFLAYOUT/export.h"
#include "BFLAYOUT/survey/records.h"
#include "BFLAYOUT/survey/rows.h"
#include "platform/database/database.h"

#include <optional>

/// The site survey that the layout window has open: the rows of its file, with the edits that are not saved yet.
class BFLAYOUT_EXPORT OpenSurvey {
public:
    /// Throws for a file that cannot be read, and for one whose rows make no survey with a module in it.
    OpenSurvey(const QString &file, const QString &password);

    int iSystemModel() const { return m_model; }
    int iSystemSize() const { return m_size; }
    QString sSystemID() const { return m_systemId; }

    // The older family.

    QList<ModuleZ1> rsAllModules();
    QList<NetworkGroup> rsAllGroups();
    std::optional<NetworkGroup> group(int groupId);
    /// No value: the survey has no such superloop.
    std::optional<bool> isBlocking(const QString &superloop);
    /// The placeholders that there are now, and when the survey was loaded.
    WiredForCounts wiredFor();
    WiredForCounts wiredForAsLoaded() const { return m_wiredForAsLoaded; }

    // The later family.

    QList<ModuleQN> allModulesQN();
    /// The modules that have a page: gateways, cabinets, and the first shelf of a call server.
    QList<ModuleQN> rsModulesQN();
    /// Expanders, and the second shelf of a call server.
    QList<ModuleQN> rsExpandersQN();
    /// The music connections that the gateways add up to now, and when the survey was loaded.
    int musicConnections();
    int musicConnectionsAsLoaded() const { return m_musicAsLoaded; }

    // Both families.

    QString moduleTable() const;
    QString slotTable() const;
    /// In the order in which they were written.
    QList<SurveySlot> slotsOf(int moduleId);
    QList<Row> query(const QString &sql, const QVariantList &values = {});

    // Edits stay in memory until they are saved.

    void edit(const QString &sql, const QVariantList &values);
    void updateModule(int moduleId, std::initializer_list<RecordField> fields);
    void updateSlot(int slotId, std::initializer_list<RecordField> fields);
    void updateGroup(int groupId, std::initializer_list<RecordField> fields);
    /// When the function throws, its edits are taken back.
    void together(const std::function<void()> &edits);
    /// Those since the last save.
    bool hasEdits() const;
    /// Takes over all rows of another survey, as one edit.
    void replaceBy(OpenSurvey &other);
    /// Until that edit is saved or undone.
    bool isReplaced() const { return m_isReplaced; }

    // When one of these throws, the file and the edits are as they were.

    void save();
    void undo();
    /// Takes in what others have written to the file.
    void refresh();

    /// Copies the file as it was saved last. The old copy stays when that fails.
    void copyTo(const QString &file) const;

private:
    void readProfile();
    void checkRows();
    void takeTotals();
    WiredForCounts wiredForInFile() const;
    QList<ModuleQN> modulesQN(const QString &condition);
    void update(const QString &table, const QString &key, int id, std::initializer_list<RecordField> fields);

    QString m_file;
    QString m_password;
    std::unique_ptr<WorkingCopy> m_rows;
    int m_model = 0;
    int m_size = 0;
    QString m_systemId;
    WiredForCounts m_wiredForAsLoaded;
    int m_musicAsLoaded = 0;
    bool m_isReplaced = false;
};
