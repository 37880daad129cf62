#pragma once

#include "DYNASCRIPT/export.h"
#include "platform/components/components.h"

#include <memory>
#include <QStringList>

class QWidget;

/// The user's own terminal scripts: kept in the settings store, listed in a menu of the host, changed in an editor.
///
/// The script table has a row for each script, from 0: column 0 is its name, the others are its lines, each a command,
/// the separator and a prompt. Without any script the table is one empty cell.
class DYNASCRIPT_EXPORT clsDynaScript : public Component {
    Q_OBJECT
public:
    clsDynaScript();
    ~clsDynaScript() override;

    /// Reads the saved scripts into the table.
    void loadDynaArray();

    /// Adds an item for each script to the host's QMenu "mnuSecurity", shows that menu and hides its item "mnuDyna_0".
    /// Row i - 1 gets the item "mnuDyna_i", whose data() is i; the host hears of it by QMenu::triggered.
    void addMenuDyna(QWidget *host) const;
    /// Takes these items away again and hides the menu.
    void clearMenuDyna(QWidget *host) const;

    /// Dimension 1: rows, 2: columns.
    int LBoundMenuArray(int Dimension) const;
    int UBoundMenuArray(int Dimension) const;
    /// Row X, column Y; empty outside the table.
    QString getMenuItem(int X, int Y) const;
    static QString Separator();

    /// The lines of a script, from entry 1 on; entry 0 is empty. A command end is "vbcr" or "[none]".
    /// False: there is no such script.
    bool read_CommandPromptFromDynaMnu(
        const QString &strScriptName, QStringList &a_command, QStringList &a_commandEnd, QStringList &a_Prompt) const;

    /// Opens the editor without blocking the caller.
    void show();
    void closeWindow() override;
    /// As the user does. False: there are changes to keep, and the editor stays.
    bool closeEditor();
    /// nullptr: the editor is not open.
    QWidget *UserInterfacehWnd() const;

    // Of the current connection; they take the place of their tokens in a command.
    QString sCurrentCustomField1;
    QString sCurrentCustomField2;

Q_SIGNALS:
    /// The user saved changes in the editor.
    void OnChangeCommit();

private:
    struct Data;
    std::unique_ptr<Data> d;
};

/// Makes the class known as "zvDynaScript80.clsDynaScript".
DYNASCRIPT_EXPORT void registerDynaScriptLibrary();
