/*
 * Keeps two lists of scripts, the one read at opening and the one being edited, and compares them
 * to decide whether closing needs a question.
 */
#pragma once

#include "DYNASCRIPT/customscript.h"
#include "platform/windows/windows.h"
#include "ui_frmscripts.h"

/// The editor of the custom scripts. Nothing changes in the store before Save.
class frmScripts : public FormWindow, private Ui::frmScripts {
    Q_OBJECT
public:
    explicit frmScripts(QWidget *owner);

Q_SIGNALS:
    void saved();

protected:
    bool queryUnload(CloseReason reason) override;

private:
    void addScript();
    void renameScript();
    void removeScript();
    QString askForName(const QString &oldName);

    void showScript();
    void showLines(int currentRow);
    void enableButtons();
    void insertLine(int row);
    void removeLine();
    void takeCell(const QTableWidgetItem *cell);
    void finishTyping();

    // Needs a selected script, as the row is used unchecked.
    CustomScript &current();
    bool linesAreSound();
    bool save();

    const QList<CustomScript> m_atOpening = savedScripts();
    // Has to stand after m_atOpening: members are initialised in the order of their declaration.
    QList<CustomScript> m_scripts = m_atOpening;
};
