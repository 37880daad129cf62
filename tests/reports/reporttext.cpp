/*
 * Reads an RTF file through a QTextDocument, so that tests compare the text of its paragraphs and
 * not its control words.
 */
#include "tests/reports/reporttext.h"

#include "platform/files/files.h"
#include "platform/richtext/richtext.h"

#include <QTextDocument>

QStringList reportLines(const QString &rtfFile)
{
    QTextDocument document;
    readRtf(readWholeFile(rtfFile), document);
    QStringList lines = document.toPlainText().split(u'\n');
    for (QString &line : lines)
        line = line.simplified();
    lines.removeAll(QString());
    return lines;
}
