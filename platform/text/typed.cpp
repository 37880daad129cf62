/*
 * Turns typed text into one line, a number or a warning, leaning on the text functions for number
 * reading and Windows-1252 conversion.
 */
#include "platform/text/typed.h"

#include "platform/error/error.h"
#include "platform/text/text.h"

#include <limits>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

QString withoutControls(const QString &text)
{
    static const QRegularExpression atEnds(uR"(\A\p{Cc}+|\p{Cc}+\z)"_s);
    static const QRegularExpression within(uR"(\p{Cc}+)"_s);
    // The ends go first, or they would become blanks too: "\tA\r\nB\n" gives "A B".
    return QString(text).remove(atEnds).replace(within, u" "_s);
}

double typedNumber(const QString &text)
{
    try {
        return leadingNumber(text);
    } catch (const Error &) {
        return std::numeric_limits<double>::infinity();
    }
}

QString faultInOrder(const QString &typed)
{
    QStringList lacking;
    for (const char32_t code : typed.toStdU32String()) {
        const QString letter = QString::fromUcs4(&code, 1);
        // A lacking letter comes back as "?" and so differs; a typed "?" survives.
        if (fromAnsi(toAnsi(letter)) != letter && !lacking.contains(letter))
            lacking += letter;
    }
    return lacking.isEmpty() ? QString() : u"The order file cannot hold "_s + lacking.join(u", ");
}
