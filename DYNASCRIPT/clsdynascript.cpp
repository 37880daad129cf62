/*
 * Keeps the user's scripts in one list in memory and serves it in three ways: as items of a host
 * menu, as a table read cell by cell, and as the lines of one script ready to run. The list is
 * empty until loadDynaArray has read the store, so that call comes first. The editor works on its
 * own copy and writes to the store, not to this list. After OnChangeCommit the caller has to load
 * again and rebuild the menu to see the changes.
 */
#include "DYNASCRIPT/clsdynascript.h"

#include "DYNASCRIPT/frmscripts.h"

#include <QMenu>

using namespace Qt::StringLiterals;

namespace {

QMenu *scriptsMenu(const QWidget *host)
{
    return host->findChild<QMenu *>(u"mnuSecurity"_s);
}

}

struct clsDynaScript::Data {
    QList<CustomScript> scripts;
    FormSlot<frmScripts> editor;
};

clsDynaScript::clsDynaScript()
    : d(std::make_unique<Data>())
{
}

clsDynaScript::~clsDynaScript() = default;

void clsDynaScript::loadDynaArray()
{
    d->scripts = savedScripts();
}

void clsDynaScript::addMenuDyna(QWidget *host) const
{
    QMenu *menu = scriptsMenu(host);
    if (!menu || d->scripts.isEmpty())
        return;
    // Takes the items of an earlier call away first, so that a second call does not list a script
    // twice.
    clearMenuDyna(host);
    for (QAction *item : menu->actions())
        item->setVisible(false);
    int number = 0;
    for (const CustomScript &script : std::as_const(d->scripts)) {
        // A single & would mark a shortcut letter in the menu text: 'R&D' has to be written as
        // 'R&&D' to show as 'R&D'.
        QAction *item = menu->addAction(QString(script.name).replace(u'&', u"&&"_s));
        item->setObjectName(u"mnuDyna_%1"_s.arg(++number));
        item->setData(number);
    }
    menu->menuAction()->setVisible(true);
}

void clsDynaScript::clearMenuDyna(QWidget *host) const
{
    QMenu *menu = scriptsMenu(host);
    if (!menu)
        return;
    for (QAction *item : menu->actions())
        if (item->data().toInt() > 0) {
            menu->removeAction(item);
            // The item lives on until deleteLater takes effect; without its name a search for
            // 'mnuDyna_1' cannot find it in place of a new one.
            item->setObjectName({});
            item->deleteLater(); // its script may be running
        }
    menu->menuAction()->setVisible(false);
}

int clsDynaScript::LBoundMenuArray(int) const
{
    return 0;
}

int clsDynaScript::UBoundMenuArray(int Dimension) const
{
    if (Dimension == 1)
        return qMax(0, int(d->scripts.size()) - 1);
    int mostLines = 0;
    for (const CustomScript &script : std::as_const(d->scripts))
        mostLines = qMax(mostLines, int(script.lines.size()));
    // Column 0 is the name, so the count of lines is also the last column: 4 lines give 4.
    return mostLines;
}

QString clsDynaScript::getMenuItem(int X, int Y) const
{
    const CustomScript script = d->scripts.value(X);
    if (Y == 0)
        return script.name;
    return Y > 0 && Y <= script.lines.size() ? script.lines[Y - 1].cell() : QString();
}

QString clsDynaScript::Separator()
{
    return LineSeparator;
}

bool clsDynaScript::read_CommandPromptFromDynaMnu(
    const QString &strScriptName, QStringList &a_command, QStringList &a_commandEnd, QStringList &a_Prompt) const
{
    a_command = a_commandEnd = a_Prompt = QStringList(1);
    const auto script = std::ranges::find(d->scripts, strScriptName, &CustomScript::name);
    if (script == d->scripts.end())
        return false;
    for (const CustomLine &line : std::as_const(script->lines)) {
        const ReadyLine ready = replaceTokens(line, sCurrentCustomField1, sCurrentCustomField2);
        a_command += ready.command;
        a_commandEnd += ready.endsWithCr ? u"vbcr"_s : u"[none]"_s;
        a_Prompt += ready.prompt;
    }
    return true;
}

void clsDynaScript::show()
{
    if (activateIfOpen(d->editor.get()))
        return;
    frmScripts *editor = d->editor.load(windowInFront());
    connect(editor, &frmScripts::saved, this, &clsDynaScript::OnChangeCommit);
    editor->show();
}

void clsDynaScript::closeWindow()
{
    d->editor.unload();
}

bool clsDynaScript::closeEditor()
{
    return d->editor.unload(CloseReason::User);
}

QWidget *clsDynaScript::UserInterfacehWnd() const
{
    return d->editor.get();
}

void registerDynaScriptLibrary()
{
    registerComponent(u"zvDynaScript80.clsDynaScript"_s, [] { return new clsDynaScript; });
}
