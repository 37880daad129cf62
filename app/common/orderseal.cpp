#include "app/common/orderseal.h"

#include "platform/error/error.h"
#include "platform/settings/settings.h"
#include "platform/text/text.h"

#include <numeric>
#include <QFile>
#include <QSaveFile>

using namespace Qt::StringLiterals;

namespace {

/// One byte wide; an order never leaves unsealed.
char16_t orderFileKey()
{
    const double key = leadingNumber(secret(u"OrderFileKey"_s));
    if (key < 1 || key > 255)
        throw Error(Error::InvalidArgument, u"Error: Enter a value for XOR"_s);
    return static_cast<char16_t>(key);
}

qint64 byteSum(const QByteArray &bytes)
{
    return std::accumulate(bytes.begin(), bytes.end(), qint64(0),
        [](qint64 sum, char byte) { return sum + static_cast<unsigned char>(byte); });
}

QByteArray littleEndian(const QString &text, char16_t key)
{
    QByteArray bytes;
    bytes.reserve(2 * text.size());
    for (const QChar character : text) {
        const char16_t code = character.unicode() ^ key;
        bytes.append(static_cast<char>(code & 0xFF)).append(static_cast<char>(code >> 8));
    }
    return bytes;
}

}

void sealOrderFile(const QString &path)
{
    const char16_t key = orderFileKey();
    QFile order(path);
    if (!order.open(QIODevice::ReadOnly))
        throw Error::ofFile(Error::FileNotFound, path, order.errorString());
    const QByteArray content = order.readAll();
    const QString text = fromAnsi(content + QByteArray::number(byteSum(content)) + "\r\n");

    QSaveFile sealed(path);
    if (!sealed.open(QIODevice::WriteOnly))
        throw Error::ofFile(Error::PermissionDenied, path, sealed.errorString());
    // Byte-order mark and last line end stay readable.
    sealed.write("\xFF\xFE" + littleEndian(text, key) + littleEndian(u"\r\n"_s, 0));
    if (!sealed.commit())
        throw Error::ofFile(Error::PermissionDenied, path, sealed.errorString());
}
