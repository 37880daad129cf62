#include "app/common/orderseal.h"

#include "platform/error/error.h"
#include "platform/files/files.h"
#include "platform/settings/settings.h"
#include "platform/text/text.h"

#include <numeric>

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

QByteArray littleEndian(const QString &text)
{
    QByteArray bytes;
    bytes.reserve(2 * text.size());
    for (const QChar character : text)
        bytes.append(static_cast<char>(character.cell())).append(static_cast<char>(character.row()));
    return bytes;
}

}

void FileByteSum(qint32 &sum, const QString &path)
{
    const QByteArray bytes = readWholeFile(path);
    sum = toInt32(std::accumulate(bytes.begin(), bytes.end(), double(sum),
        [](double total, char byte) { return total + static_cast<unsigned char>(byte); }));
}

QString XorText(QString text, char16_t key)
{
    for (QChar &character : text)
        character = QChar(character.unicode() ^ key);
    return text;
}

void XorFile(const QString &path, char16_t key, bool wholeFile)
{
    const QString lineEnd = u"\r\n"_s;
    QString scrambled(QChar::ByteOrderMark);
    if (wholeFile)
        scrambled += XorText(fromAnsi(readWholeFile(path)), key) + lineEnd;
    else
        for (LineReader lines(path); !lines.atEnd();)
            scrambled += XorText(lines.readLine(), key) + lineEnd;
    writeWholeFile(path, littleEndian(scrambled));
}

void sealOrderFile(const QString &path)
{
    const char16_t key = orderFileKey();
    qint32 sum = 0;
    FileByteSum(sum, path);
    TextWriter order(path, TextWriter::Append);
    order.WriteLine(QString::number(sum));
    order.close();
    XorFile(path, key, true);
}
