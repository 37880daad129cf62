/*
 * Reads the sheet from the XML in the archive. The shared strings come first, because a text cell
 * holds only the index of its string.
 */
#include "tests/support/workbookrows.h"

#include "platform/files/files.h"
#include "platform/workbook/archive.h"

#include <QXmlStreamReader>

namespace {

bool nextElement(QXmlStreamReader &xml)
{
    while (!xml.atEnd())
        if (xml.readNext() == QXmlStreamReader::StartElement)
            return true;
    return false;
}

}

QList<QVariantList> workbookRows(const QString &path)
{
    const auto members = archiveMembers(readWholeFile(path));
    QStringList texts;
    // One entry for each <t>, so the indexes fit only while no string is split into several runs.
    for (QXmlStreamReader xml(members["xl/sharedStrings.xml"]); nextElement(xml);)
        if (xml.name() == u"t")
            texts.append(xml.readElementText());

    QList<QVariantList> rows;
    for (QXmlStreamReader xml(members["xl/worksheets/sheet1.xml"]); nextElement(xml);) {
        if (xml.name() == u"row") {
            // Row numbers count from 1 and must rise. After row 2, row 5 makes the list five long,
            // with 3 and 4 empty, and last() is row 5.
            rows.resize(xml.attributes().value(QLatin1StringView("r")).toInt());
        } else if (xml.name() == u"c") {
            const bool isText = xml.attributes().value(QLatin1StringView("t")) == u"s";
            const QString value = xml.readElementText(QXmlStreamReader::IncludeChildElements);
            // Cells are appended without a look at their column: a gap moves the later ones to the
            // left.
            rows.last().append(isText ? QVariant(texts.value(value.toInt())) : QVariant(value.toDouble()));
        }
    }
    return rows;
}
