#pragma once

#include "platform/export.h"

#include <QByteArray>
#include <QString>

/// "0" to "9", no other script's digits.
constexpr bool isDigit(QChar character)
{
    return character >= u'0' && character <= u'9';
}

// Numbers read from texts. The three readings are not interchangeable.

/// The number a text begins with, 0 when it begins with none: "120 LEFT" 120, "004 0 2" 402, "N/A" 0.
/// Blanks, tabs and line feeds are skipped everywhere, also between digits; "&H" and "&O" begin hexadecimal and octal.
PLATFORM_EXPORT double leadingNumber(const QString &text);

/// Whether the whole text is one number: blanks around it, one point at most, an exponent.
PLATFORM_EXPORT bool isNumeric(QStringView text);

/// The whole text as a number; TypeMismatch when it is none.
PLATFORM_EXPORT double toNumber(QStringView text);

/// The nearest whole number, halves to the even one; Overflow outside the width.
PLATFORM_EXPORT int toInt16(double value);
PLATFORM_EXPORT qint32 toInt32(double value);

/// 7, 25.4, -3: up to 15 digits, no blank, always a point.
PLATFORM_EXPORT QString numberText(double value);

/// The next whole multiple of a step. A multiple comes back as the text it was. DivisionByZero for the step 0.
PLATFORM_EXPORT QString RoundUpToMultiple(const QString &quantity, const QString &step);

/// Without the blanks at both ends. Tabs and carriage returns stay.
PLATFORM_EXPORT QString trimBlanks(const QString &text);
PLATFORM_EXPORT QStringView trimBlanks(QStringView text);

/// Every occurrence of a word replaced; an empty word changes nothing.
PLATFORM_EXPORT QString replaceAll(const QString &text, const QString &word, const QString &by);

/// CR, LF and CR LF are each one line break, which becomes LF.
PLATFORM_EXPORT QString withLineBreaks(const QString &text);

/// Where a text, given in capitals, begins in bytes of any letter case; -1: nowhere. Letters are those of ASCII.
/// Fast enough to search whole files.
PLATFORM_EXPORT qsizetype indexOfCapitals(QByteArrayView bytes, QByteArrayView capitals);

// Windows-1252, one character for each byte. The five bytes without a character keep their value.

PLATFORM_EXPORT QString fromAnsi(QByteArrayView bytes);

/// Characters that the code page lacks become "?".
PLATFORM_EXPORT QByteArray toAnsi(const QString &text);
