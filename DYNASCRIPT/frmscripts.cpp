/*
 * Edits a copy of the saved scripts, m_scripts, in a list of names and a table with the lines of
 * the selected one. Row numbers tie them together: list row n is script n, and table row n is line
 * n of it. Typed text goes from the table through takeCell into m_scripts; added and removed lines
 * go into m_scripts first, and showLines rebuilds the table. Methods that act on the scripts call
 * finishTyping first, so that text in an open cell is not lost. Only save writes to the store.
 */
#include "DYNASCRIPT/frmscripts.h"

#include "platform/boxes/boxes.h"
#include "platform/error/error.h"

#include <QShortcut>

using namespace Qt::StringLiterals;

namespace {

constexpr int HelpTopic = 505;

enum Column { Command, Prompt };

QString tokenLegend()
{
    const std::pair<QLatin1StringView, QString> tokens[] = {
        {CarriageReturnToken, u"carriage return, as in ATZ"_s + CarriageReturnToken},
        {CustomField1Token, u"custom field 1 of the address book entry"_s},
        {CustomField2Token, u"custom field 2 of the address book entry"_s},
    };
    QString rows;
    for (const auto &[token, meaning] : tokens)
        rows += u"<tr><td><b>%1</b>&nbsp;&nbsp;</td><td>%2</td></tr>"_s.arg(
            QString(token).toHtmlEscaped(), meaning.toHtmlEscaped());
    return u"A command may hold:<table>%1</table>"_s.arg(rows);
}

QList<CustomScript> withoutEmptyLines(QList<CustomScript> scripts)
{
    for (CustomScript &script : scripts)
        script.lines.removeAll(CustomLine());
    return scripts;
}

}

frmScripts::frmScripts(QWidget *owner)
    : FormWindow(owner, Qt::Dialog)
{
    setupUi(this);
    lblTokens->setText(tokenLegend());
    tblLines->horizontalHeader()->setSectionResizeMode(QHeaderView::Stretch);
    for (const CustomScript &script : std::as_const(m_scripts))
        lstScripts->addItem(script.name);
    lstScripts->setCurrentRow(0);
    // The signals are connected only after this, so the first display needs its own call. Without
    // scripts the current row stays -1, and the call then empties the table and disables the
    // buttons.
    showScript();

    connect(lstScripts, &QListWidget::currentRowChanged, this, &frmScripts::showScript);
    connect(cmdAddScript, &QPushButton::clicked, this, &frmScripts::addScript);
    connect(cmdRenameScript, &QPushButton::clicked, this, &frmScripts::renameScript);
    connect(cmdRemoveScript, &QPushButton::clicked, this, &frmScripts::removeScript);

    connect(tblLines, &QTableWidget::itemChanged, this, &frmScripts::takeCell);
    connect(cmdAddLine, &QPushButton::clicked, this, [this] { insertLine(tblLines->rowCount()); });
    connect(cmdInsertLine, &QPushButton::clicked, this, [this] { insertLine(tblLines->currentRow()); });
    connect(cmdRemoveLine, &QPushButton::clicked, this, &frmScripts::removeLine);

    connect(cmdSave, &QPushButton::clicked, this, [this] {
        if (save())
            unload();
    });
    connect(cmdCancel, &QPushButton::clicked, this, [this] { unload(CloseReason::User); });
    connect(cmdHelp, &QPushButton::clicked, this, [] { showHelp(HelpTopic); });
    connect(new QShortcut(Qt::Key_F1, this), &QShortcut::activated, cmdHelp, &QPushButton::click);
    setCancelButton(cmdCancel);
}

CustomScript &frmScripts::current()
{
    return m_scripts[lstScripts->currentRow()];
}

void frmScripts::addScript()
{
    finishTyping();
    const QString name = askForName({});
    if (name.isEmpty())
        return;
    // Goes into m_scripts before the list: selecting the new row runs showScript, which looks up
    // the script at that row.
    m_scripts += CustomScript{name};
    lstScripts->addItem(name);
    lstScripts->setCurrentRow(lstScripts->count() - 1);
    insertLine(0);
}

void frmScripts::renameScript()
{
    finishTyping();
    const QString name = askForName(current().name);
    if (name.isEmpty())
        return;
    current().name = name;
    lstScripts->currentItem()->setText(name);
}

void frmScripts::removeScript()
{
    finishTyping();
    const int row = lstScripts->currentRow();
    {
        // takeItem can change the current row and would run showScript in the middle of the
        // removal. The call after the block does it once, even if the row number stays the same.
        const QSignalBlocker untilBothHaveLostIt(lstScripts);
        m_scripts.removeAt(row);
        delete lstScripts->takeItem(row);
    }
    showScript();
}

/// Empty: the user gave up.
QString frmScripts::askForName(const QString &oldName)
{
    QString name = oldName;
    while (isVisible()) { // the host may close the editor behind a box
        // Outer blanks go and inner ones shrink to one, so '  My   modem ' becomes 'My modem'.
        // Blanks alone count as giving up.
        name = dialogs().input({.prompt = u"Name of the script:"_s, .title = windowTitle(), .text = name}).simplified();
        if (name.isEmpty())
            return {};
        const auto hasThisName = [&](const CustomScript &script) {
            // The script being renamed does not stand in its own way, so 'modem' can become
            // 'Modem'. For a new script oldName is empty and excludes none.
            return script.name != oldName && script.name.compare(name, Qt::CaseInsensitive) == 0;
        };
        if (std::ranges::none_of(m_scripts, hasThisName))
            return name;
        dialogs().ask({.text = u"There is already a script '%1'"_s.arg(name), .icon = Icon::Exclamation});
    }
    return {};
}

void frmScripts::showScript()
{
    showLines(0);
}

void frmScripts::showLines(int currentRow)
{
    const QList<CustomLine> lines = m_scripts.value(lstScripts->currentRow()).lines;
    {
        // Filling the table raises itemChanged as typing does; blocked, so that takeCell does not
        // write these cells back.
        const QSignalBlocker notTyped(tblLines);
        tblLines->setRowCount(int(lines.size()));
        for (int row = 0; row < lines.size(); ++row) {
            tblLines->setItem(row, Command, new QTableWidgetItem(lines[row].command));
            tblLines->setItem(row, Prompt, new QTableWidgetItem(lines[row].prompt));
        }
    }
    // After the last of 4 lines is removed, row 3 becomes row 2. An empty table gives -1, which is
    // no current cell.
    tblLines->setCurrentCell(qMin(currentRow, tblLines->rowCount() - 1), Command);
    enableButtons();
}

void frmScripts::enableButtons()
{
    const bool hasScript = lstScripts->currentRow() >= 0;
    cmdRenameScript->setEnabled(hasScript);
    cmdRemoveScript->setEnabled(hasScript);
    fraLines->setEnabled(hasScript);
    cmdInsertLine->setEnabled(tblLines->rowCount() > 0);
    cmdRemoveLine->setEnabled(tblLines->rowCount() > 0);
}

void frmScripts::insertLine(int row)
{
    finishTyping();
    // showLines rebuilds the table from m_scripts, so the new line has to be there first. The rows
    // then match the lines again, as takeCell needs.
    current().lines.insert(row, CustomLine());
    showLines(row);
    tblLines->setFocus();
    tblLines->editItem(tblLines->currentItem());
}

void frmScripts::removeLine()
{
    finishTyping();
    const int row = tblLines->currentRow();
    current().lines.removeAt(row);
    showLines(row);
}

void frmScripts::takeCell(const QTableWidgetItem *cell)
{
    CustomLine &line = current().lines[cell->row()];
    (cell->column() == Command ? line.command : line.prompt) = cell->text();
}

/// A button pressed by its key leaves the focus in a cell, whose text counts only when the cell is left.
void frmScripts::finishTyping()
{
    QTableWidgetItem *cell = tblLines->currentItem();
    // Leaving the current cell commits the open editor, which raises itemChanged and so runs
    // takeCell. The cell becomes current again because callers such as removeLine read the current
    // row afterwards.
    tblLines->setCurrentItem(nullptr);
    tblLines->setCurrentItem(cell);
}

/// Shows the first line that is not.
bool frmScripts::linesAreSound()
{
    for (int number = 0; number < m_scripts.size(); ++number) {
        const QList<CustomLine> &lines = m_scripts[number].lines;
        const auto line = std::ranges::find_if_not(lines, &CustomLine::isSound);
        if (line == lines.end())
            continue;
        // Selecting another script runs showScript, which moves to its first line; the cell is
        // therefore set afterwards.
        lstScripts->setCurrentRow(number);
        tblLines->setCurrentCell(int(line - lines.begin()), Command);
        dialogs().ask(
            {.text = u"A command cannot hold '%1' or end with '-'"_s.arg(LineSeparator), .icon = Icon::Exclamation});
        return false;
    }
    return true;
}

bool frmScripts::save()
{
    finishTyping();
    if (!linesAreSound())
        return false;
    try {
        saveScripts(withoutEmptyLines(m_scripts));
    } catch (const Error &error) {
        dialogs().ask({.text = u"The scripts could not be saved.\r"_s + error.description, .icon = Icon::Critical});
        return false;
    }
    // Comes after the write, so a listener that reads the store finds the new scripts.
    Q_EMIT saved();
    return true;
}

bool frmScripts::queryUnload(CloseReason reason)
{
    finishTyping();
    // An added line that stays empty is no change and leads to no question. Reasons other than the
    // user's close the editor without asking.
    if (reason != CloseReason::User || withoutEmptyLines(m_scripts) == m_atOpening)
        return true;
    return dialogs().ask({.text = u"Do you want to discard your changes to the scripts?"_s,
               .icon = Icon::Question,
               .buttons = Buttons::YesNo,
               .preset = Answer::No})
        == Answer::Yes;
}
