#include "app/terminal/script/section.h"

#include "platform/boxes/boxes.h"
#include "platform/error/error.h"
#include "platform/files/files.h"
#include "platform/text/text.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {

const QString lineFeedMark = u"vblf"_s;

ScriptLine scriptLineOf(const QString &text, bool ignoreLineFeed)
{
    const QStringList fields = text.split(u'\t');
    if (fields.size() < 4)
        throw Error(Error::InvalidArgument, u"A line of the script file has fewer than three TABs"_s);

    ScriptLine line{.sCommand = fields[0],
        .sPrompt = trimBlanks(fields[1]),
        .sCommandEnd = trimBlanks(fields[2]),
        .sComment = fields.size() > 4 ? trimBlanks(fields[3]) : fields[3]};
    if (ignoreLineFeed) {
        line.sCommand.remove(lineFeedMark);
        line.sPrompt.remove(lineFeedMark);
    }
    if (const qsizetype mark = line.sPrompt.indexOf(lineFeedMark); mark >= 0)
        line.sPrompt.replace(mark, lineFeedMark.size(), u'\n');
    return line;
}

void seekHeading(LineReader &file, const QString &name)
{
    while (!file.atEnd())
        if (trimBlanks(file.readLine()).startsWith(name, Qt::CaseInsensitive))
            return;
    throw Error(Error::ReadPastEnd, u"The script file has no section %1"_s.arg(name));
}

}

QList<ScriptLine> readSection(const QString &path, const QString &name, bool ignoreLineFeed)
{
    LineReader file(path);
    seekHeading(file, trimBlanks(name));

    QList<ScriptLine> lines;
    QString text = file.readLine();
    do {
        if (!trimBlanks(text).isEmpty() && !text.startsWith(u'\''))
            lines.append(scriptLineOf(text, ignoreLineFeed));
        text = file.readLine();
    } while (!text.contains(u"{end}") && !file.atEnd());
    return lines;
}

bool read_CommandPrompt(const QString &strOption, bool ignoreLineFeed, QList<ScriptLine> &script)
{
    script.clear();
    const QFileInfo file(installedFile(u"Config/ZV_SCRIPT80.TXT"_s));
    try {
        script = readSection(file.filePath(), strOption, ignoreLineFeed);
        return true;
    } catch (const Error &failure) {
        const bool isEmpty = file.isFile() && file.size() == 0;
        dialogs().ask(
            {.text = isEmpty ? u"Error sending commands"_s : u"Error reading commands\r"_s + failure.description,
                .icon = Icon::Exclamation});
        return false;
    }
}

bool isMarker(const ScriptLine &line)
{
    const QString &command = line.sCommand;
    return line.sComment != HoldsCustomField && command.contains(u"or")
        && (command.contains(u"end") || command.contains(u"..."));
}

bool namesOtherPrompt(const ScriptLine &line)
{
    const QString &command = line.sCommand;
    return line.sComment != HoldsCustomField && command.contains(u"or", Qt::CaseInsensitive)
        && command.contains(u"...");
}
