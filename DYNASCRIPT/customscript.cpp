/*
 * Turns scripts into stored text and back, and lines into what the terminal runs. In the store a
 * script is a row of cells, the name first and then one cell for each line, where the separator
 * parts command from prompt. Tokens are stored as written; replaceTokens puts in their values only
 * later, so the same script can serve different connections.
 */
#include "DYNASCRIPT/customscript.h"

#include "platform/settings/settings.h"

#include <QJsonArray>
#include <QJsonDocument>

using namespace Qt::StringLiterals;

namespace {

// One setting holds the whole script table, as a JSON list of rows.
const QString StoreName = u"Zarvello"_s;
const QString Section = u"DynaScript"_s;
const QString Key = u"Scripts"_s;

bool takeCarriageReturn(QString &text)
{
    if (!text.endsWith(CarriageReturnToken, Qt::CaseInsensitive))
        return false;
    text.chop(CarriageReturnToken.size());
    return true;
}

}

CustomLine CustomLine::fromCell(const QString &cell)
{
    // The first separator counts: 'ATZ-----OK' splits at 3 into 'ATZ' and 'OK'. A cell without one
    // is all command.
    const qsizetype place = cell.indexOf(LineSeparator);
    if (place < 0)
        return {cell, {}};
    return {cell.first(place), cell.sliced(place + LineSeparator.size())};
}

QString CustomLine::cell() const
{
    return command + LineSeparator + prompt;
}

bool CustomLine::isSound() const
{
    // Command 'A-' with prompt 'OK' makes the cell 'A------OK', which splits at 1 into 'A' and
    // '-OK', so this line is not sound.
    return fromCell(cell()) == *this;
}

ReadyLine replaceTokens(CustomLine line, const QString &customField1, const QString &customField2)
{
    // The closing token may stand behind the command or at the end of the whole line.
    const bool behindCommand = takeCarriageReturn(line.command);
    // A separate statement, so that the prompt loses its token even if the command had one, too.
    const bool behindPrompt = takeCarriageReturn(line.prompt);
    ReadyLine ready = {.endsWithCr = behindCommand || behindPrompt, .prompt = line.prompt};

    // In one pass: what a custom field holds is never taken for a token.
    const std::pair<QLatin1StringView, QString> tokens[] = {
        {CustomField1Token, customField1}, {CustomField2Token, customField2}, {CarriageReturnToken, u"\r"_s}};
    // Each step takes a whole token or one character: 'AT' and the token of field 1, which holds
    // '9', become 'AT9' in three steps.
    for (QStringView rest = line.command; !rest.isEmpty();) {
        const auto *token = std::ranges::find_if(
            tokens, [rest](const auto &known) { return rest.startsWith(known.first, Qt::CaseInsensitive); });
        const bool isToken = token != std::end(tokens);
        ready.command += isToken ? QStringView(token->second) : rest.first(1);
        rest = rest.sliced(isToken ? token->first.size() : 1);
    }
    return ready;
}

QList<CustomScript> savedScripts()
{
    // Missing or unreadable text parses to an empty array, and the result is then an empty list.
    const QJsonArray rows = QJsonDocument::fromJson(Settings(StoreName).text(Section, Key).toUtf8()).array();
    QList<CustomScript> scripts;
    for (const QJsonValue row : rows) {
        const QStringList cells = row.toVariant().toStringList();
        CustomScript script = {cells.value(0)};
        for (const QString &cell : cells.mid(1))
            if (!cell.isEmpty())
                script.lines += CustomLine::fromCell(cell);
        if (!script.name.isEmpty())
            scripts += script;
    }
    return scripts;
}

void saveScripts(const QList<CustomScript> &scripts)
{
    QJsonArray rows;
    for (const CustomScript &script : scripts) {
        QJsonArray cells = {script.name};
        for (const CustomLine &line : script.lines)
            cells.append(line.cell());
        rows.append(cells);
    }
    Settings(StoreName).setText(Section, Key, QString::fromUtf8(QJsonDocument(rows).toJson(QJsonDocument::Compact)));
}
