#include "app/reports/logextracts.h"

#include "app/common/logfile.h"
#include "platform/boxes/boxes.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

namespace {

struct Table {
    QStringView section;
    QStringView firstWord; // of the line in front of the rows
    QStringView secondWord;
};

/// The line in front of the rows, then the rows; all trimmed. Empty when the file has no such table.
QStringList readTable(const QString &logPath, const Table &table)
{
    LogFile log(logPath);
    if (!log.findSection(table.section))
        return {};
    auto head = log.find(table.firstWord);
    while (head && !head->contains(table.secondWord, Qt::CaseInsensitive))
        head = log.find(table.firstWord);
    if (!head || log.atEnd())
        return {};

    QStringList lines{trimBlanks(*head)};
    while (const auto line = log.nextInSection())
        if (const QString row = trimBlanks(*line); row.contains(u"    ") && row.back().isDigit())
            lines.append(row);
    return lines;
}

QStringList readTableOrWarn(const QString &logPath, const Table &table)
{
    QStringList lines;
    try {
        lines = readTable(logPath, table);
    } catch (const Error &) {
        // The summary goes on without the table.
    }
    if (lines.isEmpty())
        dialogs().ask({.text = u"Zarvello is unable to include %1 table in Summary report"_s.arg(table.section),
            .icon = Icon::Exclamation});
    return lines;
}

/// Takes eleven blanks out of the first gap of ten or more. One always stays, so that columns never join.
QString narrowed(QString row)
{
    const qsizetype gap = row.indexOf(QString(10, u' '));
    if (gap < 0)
        return row;
    const qsizetype width = row.size() - gap - trimBlanks(row.mid(gap)).size();
    return row.remove(gap, std::min<qsizetype>(width - 1, 11));
}

QString quoted(const QStringList &rows)
{
    QString block = uR"(\ql\plain\f0\fs20 )"_s; // without the blank a row's first digit would join the size
    for (const QString &row : rows)
        block += Rtf(row).paragraph().code() + u"\r\n"_s;
    return block;
}

}

QString getLogExtractSLT(const QString &logPath)
{
    const QStringList lines = readTableOrWarn(logPath, {u"SLT", u"REQ", u"SLT"});
    return lines.isEmpty() ? QString() : quoted(lines.mid(1));
}

QString getLogExtractCNT(const QString &logPath)
{
    QStringList lines = readTableOrWarn(logPath, {u"CNT", u"FEAT", u"CUST"});
    std::ranges::transform(lines, lines.begin(), narrowed);
    return lines.isEmpty() ? QString() : quoted(lines);
}

void writeSwitchData(RtfWriter &rtf, const QString &logPath)
{
    const auto writeTable = [&](const Rtf &title, const QString &table) {
        rtf.format(RtfWriter::SubHeading);
        rtf.line(title);
        rtf.WriteLine(table);
        rtf.line();
    };
    rtf.heading(SwitchDataHeading);
    writeTable(u"LD 22 SLT:", getLogExtractSLT(logPath));
    writeTable(u"LD 81 CNT:", getLogExtractCNT(logPath));
}
