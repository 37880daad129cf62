#include "app/terminal/script/runners.h"

#include "app/common/questions.h"
#include "app/terminal/connectionsettings.h"
#include "app/terminal/script/interpreter.h"
#include "app/terminal/script/section.h"
#include "DYNASCRIPT/clsdynascript.h"
#include "platform/boxes/boxes.h"
#include "platform/text/text.h"
#include "platform/windows/windows.h"

#include <QScopeGuard>

using namespace Qt::StringLiterals;

namespace {

/// True, once, after a run that was interrupted.
bool takeInterruption(const Dialogue &dialogue)
{
    return std::exchange(dialogue.state.line.glbExtractInterrupted, false);
}

bool reportInterruption(const Dialogue &dialogue, const QString &text = u"Extraction interrupted. Please try again"_s)
{
    const bool isInterrupted = takeInterruption(dialogue);
    if (isInterrupted)
        dialogs().ask({.text = text, .icon = Icon::Information});
    return isInterrupted;
}

/// Opens the serial port unless it is open, and gives the device behind it a second. False: the user has been told.
bool wakeSerialLine(const Dialogue &dialogue)
{
    try {
        if (dialogue.sender.line().state() != Line::Open)
            dialogue.console.OpenLine();
    } catch (const Error &) {
        return false;
    }
    dialogue.sender.Pause(1000);
    return !dialogue.sender.isCancelled();
}

/// Asks for a value that is missing, and trims it. The hint in the box is no answer.
void complete(QString &value, const Input &question)
{
    if (trimBlanks(value).isEmpty()) {
        const QString answer = trimBlanks(dialogs().input(question));
        value = answer == question.text ? QString() : answer;
    }
    value = trimBlanks(value);
}

auto enablingMenusAtEnd(const Dialogue &dialogue)
{
    return qScopeGuard([&console = dialogue.console] { console.EnableAllMenus(); });
}

QList<ScriptLine> customLines(clsDynaScript &scripts, const QString &name, const QString &field1, const QString &field2)
{
    scripts.sCurrentCustomField1 = field1;
    scripts.sCurrentCustomField2 = field2;
    QStringList commands;
    QStringList commandEnds;
    QStringList prompts;
    scripts.read_CommandPromptFromDynaMnu(name, commands, commandEnds, prompts);

    QList<ScriptLine> lines;
    for (qsizetype entry = 1; entry < commands.size(); ++entry)
        lines.append({.sCommand = commands[entry], .sPrompt = prompts[entry], .sCommandEnd = commandEnds[entry]});
    return lines;
}

}

void RunSystemLogin(const Dialogue &dialogue)
{
    tConnection &connection = dialogue.state.line.glbConnection;
    if (isSerialKind(connection) && !wakeSerialLine(dialogue))
        return;

    const auto menus = enablingMenusAtEnd(dialogue);
    complete(connection.sUserID,
        {.prompt = u"Enter Username:"_s,
            .title = u"Username"_s,
            .text = u"Please, Enter a User here (blank if none)"_s});
    connection.sPassword = trimBlanks(connection.sPassword);
    if (connection.sPassword.isEmpty())
        connection.sPassword = trimBlanks(PasswordInputBox(u"Enter Password:"_s, u"Password"_s));
    if (connection.sPassword.isEmpty())
        return;

    runScriptSection(dialogue, connection.lgConnType == ConnType::Rlogin ? u" LogonPWDRlogin"_s : u" LogonPWD"_s);
    if (!reportInterruption(dialogue))
        dialogue.console.StartTiming();
}

void RunDialScript(const Dialogue &dialogue)
{
    dialogue.console.DisableAllMenus();
    const auto menus = enablingMenusAtEnd(dialogue);
    const Pointer hourglass(Qt::BusyCursor);

    tConnection &connection = dialogue.state.line.glbConnection;
    if (!isSerialKind(connection) || !wakeSerialLine(dialogue) || connection.lgConnType != ConnType::Modem)
        return;
    complete(connection.sPhoneOrHost,
        {.prompt = u"Enter the Dravona1 System Phone Number:"_s,
            .title = u"Dial Number"_s,
            .text = u"Please, Enter the Switch No here"_s});
    if (connection.sPhoneOrHost.isEmpty())
        return;

    runScriptSection(dialogue, u" Dial"_s);
    reportInterruption(dialogue, u"Extraction interrupted. Please, try again"_s);
}

void RunServerLogin(const Dialogue &dialogue)
{
    runScriptSection(dialogue, u" ServerLogon"_s);
}

void RunLogout(const Dialogue &dialogue)
{
    dialogue.console.DisableAllMenus();
    const auto menus = enablingMenusAtEnd(dialogue);
    const Pointer hourglass(Qt::BusyCursor);

    const bool isModem = dialogue.state.line.glbConnection.lgConnType == ConnType::Modem;
    runScriptSection(dialogue, isModem ? u" LogoutModem"_s : u" LogoutDirect"_s);
    if (takeInterruption(dialogue)) {
        dialogs().ask({.text = u"Please, close the Modem connection manually\r"
                               "by typing '+++' - the following prompt must be 'OK\r"
                               "Then, Type 'ATH' followed by <enter>"_s,
            .icon = Icon::Exclamation});
        dialogue.console.setPanel(Console::Status, u"To exit, press '+++' then ATH"_s);
    }
    dialogue.capture.clearPreExtractionText();
}

void RunCustomScript(const Dialogue &dialogue, clsDynaScript &scripts, int item)
{
    const QString name = scripts.getMenuItem(item - 1, 0);
    if (name.isEmpty())
        return;
    if (scripts.getMenuItem(item - 1, 1).size() <= clsDynaScript::Separator().size()) {
        dialogs().ask(
            {.text = u"Script '%1' doesn't have any valid command line"_s.arg(name), .icon = Icon::Exclamation});
        return;
    }

    ConnectionState &line = dialogue.state.line;
    const QList<ScriptLine> withoutFields = customLines(scripts, name, {}, {});
    line.script = customLines(scripts, name, line.glbConnection.sCustom1, line.glbConnection.sCustom2);
    for (qsizetype number = 0; number < line.script.size(); ++number)
        if (line.script[number].sCommand != withoutFields[number].sCommand)
            line.script[number].sComment = HoldsCustomField.toString();

    const auto menus = enablingMenusAtEnd(dialogue);
    process_Command(dialogue, name);
    reportInterruption(dialogue);
}
