#include "app/terminal/script/section.h"

#include "platform/boxes/boxes.h"
#include "platform/error/error.h"
#include "platform/files/files.h"
#include "platform/text/text.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {

const QString lineFeedMark = u"vblf"_s;

/// The script file on its way through one section. Its owner has written it, so a fault is told by its line.
class SectionReader {
public:
    SectionReader(const QString &path, const QString &name)
        : m_file(path)
        , m_name(name)
    {
    }

    void seekHeading();
    QString nextLine();
    QStringList fieldsOf(const QString &line) const;
    bool atEnd() const { return m_file.atEnd(); }

private:
    QString readLine();
    void refuseLineFeed(const QString &line) const;
    [[noreturn]] void fail(const QString &fault) const
    {
        throw Error(
            Error::InvalidArgument, u"Section %1, line %2 of the script file "_s.arg(m_name).arg(m_lineNumber) + fault);
    }

    LineReader m_file;
    QString m_name;
    int m_lineNumber = 0;
};

void SectionReader::seekHeading()
{
    bool hasLineFeed = false;
    while (!atEnd()) {
        const QString line = readLine();
        hasLineFeed |= line.contains(u'\n');
        if (trimBlanks(line).startsWith(m_name, Qt::CaseInsensitive))
            return refuseLineFeed(line);
    }
    throw Error(Error::ReadPastEnd,
        hasLineFeed ? u"The lines of the script file must end with CR LF, not with LF alone"_s
                    : u"The script file has no section %1"_s.arg(m_name));
}

QString SectionReader::nextLine()
{
    const QString line = readLine();
    refuseLineFeed(line);
    return line;
}

QStringList SectionReader::fieldsOf(const QString &line) const
{
    const QStringList fields = line.split(u'\t');
    if (fields.size() < 4)
        fail(u"has fewer than three TABs"_s);
    return fields;
}

QString SectionReader::readLine()
{
    ++m_lineNumber;
    return m_file.readLine();
}

/// It ends no line: what stands behind it would be lost in a comment.
void SectionReader::refuseLineFeed(const QString &line) const
{
    if (line.contains(u'\n'))
        fail(u"ends with LF alone, and not with CR LF"_s);
}

ScriptLine scriptLineOf(const QStringList &fields, bool ignoreLineFeed)
{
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

}

QList<ScriptLine> readSection(const QString &path, const QString &name, bool ignoreLineFeed)
{
    SectionReader file(path, trimBlanks(name));
    file.seekHeading();

    QList<ScriptLine> lines;
    QString text = file.nextLine();
    do {
        if (!trimBlanks(text).isEmpty() && !text.startsWith(u'\''))
            lines.append(scriptLineOf(file.fieldsOf(text), ignoreLineFeed));
        text = file.nextLine();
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
