#include "platform/workbook/archive.h"

#include <QtEndian>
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

}

/// Each has a head of 30 bytes, its name and extra fields in front of it.
QMap<QByteArray, QByteArray> archiveMembers(const QByteArray &archive)
{
    constexpr int HeadSize = 30;
    QMap<QByteArray, QByteArray> members;
    for (qsizetype at = 0; at + HeadSize < archive.size() && archive.mid(at, 4) == "PK\3\4";) {
        const char *head = archive.constData() + at;
        const auto packedSize = qFromLittleEndian<quint32>(head + 18);
        const auto nameSize = qFromLittleEndian<quint16>(head + 26);
        const qsizetype begin = at + HeadSize + nameSize + qFromLittleEndian<quint16>(head + 28);
        members[archive.mid(at + HeadSize, nameSize)] =
            inflated(archive.mid(begin, packedSize), qFromLittleEndian<quint32>(head + 22));
        at = begin + packedSize;
    }
    return members;
}
