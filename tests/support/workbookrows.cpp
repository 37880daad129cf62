#include "tests/support/workbookrows.h"

#include "platform/files/files.h"

#include <QtEndian>
#include <QXmlStreamReader>
#include <zlib.h>

namespace {

QByteArray inflated(QByteArray packed, quint32 size)
{
    QByteArray bytes(size, Qt::Uninitialized);
    z_stream stream = {};
    stream.next_in = reinterpret_cast<Bytef *>(packed.data());
    stream.avail_in = uInt(packed.size());
    stream.next_out = reinterpret_cast<Bytef *>(bytes.data());
    stream.avail_out = size;
    const bool isWhole = inflateInit2(&stream, -MAX_WBITS) == Z_OK && inflate(&stream, Z_FINISH) == Z_STREAM_END;
    inflateEnd(&stream);
    return isWhole ? bytes : QByteArray();
}

/// A file of a zip archive. Each has a head of 30 bytes, its name and extra fields in front of it.
QByteArray member(const QByteArray &archive, QByteArrayView name)
{
    constexpr int HeadSize = 30;
    for (qsizetype at = 0; at + HeadSize < archive.size() && archive.mid(at, 4) == "PK\3\4";) {
        const char *head = archive.constData() + at;
        const auto packedSize = qFromLittleEndian<quint32>(head + 18);
        const auto nameSize = qFromLittleEndian<quint16>(head + 26);
        const qsizetype begin = at + HeadSize + nameSize + qFromLittleEndian<quint16>(head + 28);
        if (archive.mid(at + HeadSize, nameSize) == name)
            return inflated(archive.mid(begin, packedSize), qFromLittleEndian<quint32>(head + 22));
        at = begin + packedSize;
    }
    return {};
}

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
    const QByteArray archive = readWholeFile(path);
    QStringList texts;
    for (QXmlStreamReader xml(member(archive, "xl/sharedStrings.xml")); nextElement(xml);)
        if (xml.name() == u"t")
            texts.append(xml.readElementText());

    QList<QVariantList> rows;
    for (QXmlStreamReader xml(member(archive, "xl/worksheets/sheet1.xml")); nextElement(xml);) {
        if (xml.name() == u"row") {
            rows.resize(xml.attributes().value(QLatin1StringView("r")).toInt());
        } else if (xml.name() == u"c") {
            const bool isText = xml.attributes().value(QLatin1StringView("t")) == u"s";
            const QString value = xml.readElementText(QXmlStreamReader::IncludeChildElements);
            rows.last().append(isText ? QVariant(texts.value(value.toInt())) : QVariant(value.toDouble()));
        }
    }
    return rows;
}
