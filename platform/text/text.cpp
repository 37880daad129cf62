/*
 * Converts between texts, numbers and Windows-1252 bytes, and searches bytes for a word in any
 * letter case. Numbers are read in two ways: toNumber wants the whole text to be one, while
 * leadingNumber takes what the text begins with. For decimal numbers both measure with
 * decimalLength and convert with decimalValue, which relies on having been given only what was
 * measured. Whole numbers of limited size come from nearest, which throws instead of wrapping
 * round.
 */
#include "platform/text/text.h"

#include "platform/error/error.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <limits>
#include <numeric>

using namespace Qt::StringLiterals;

namespace {

bool isSign(QChar c)
{
    return c == u'+' || c == u'-';
}

qsizetype digitsAt(QStringView text, qsizetype from)
{
    // A start at the end of the text is allowed and counts no digits, so callers may ask behind a
    // last point or E.
    const auto begin = text.begin() + std::min(from, text.size());
    return std::find_if_not(begin, text.end(), isDigit) - begin;
}

/// How many characters at the start of a text are a decimal number: "-12.5E3", ".5", "7.". An E without digits behind
/// it is no exponent.
qsizetype decimalLength(QStringView text)
{
    // "-12.5E3" is measured as 1 for the sign, 3 with the whole digits, 5 with the fraction and 7
    // with the exponent.
    qsizetype length = !text.isEmpty() && isSign(text.front()) ? 1 : 0;
    const qsizetype whole = digitsAt(text, length);
    length += whole;
    qsizetype fraction = 0;
    if (length < text.size() && text[length] == u'.') {
        fraction = digitsAt(text, length + 1);
        length += 1 + fraction;
    }
    // A sign or a point alone is no number.
    if (whole + fraction == 0)
        return 0;

    if (length < text.size() && text[length].toUpper() == u'E') {
        // For "7E+" no digits follow, so the length stays 1 and the exponent is left out.
        const qsizetype sign = length + 1 < text.size() && isSign(text[length + 1]) ? 1 : 0;
        if (const qsizetype exponent = digitsAt(text, length + 1 + sign))
            length += 1 + sign + exponent;
    }
    return length;
}

double decimalValue(QStringView number)
{
    // Most are short whole numbers, and readers take millions of them.
    constexpr qsizetype exactDigits = 15;
    // Fifteen digits always fit a double exactly, so adding them up loses nothing. An empty text
    // also comes this way and gives 0, which is what leadingNumber returns for "abc".
    if (number.size() <= exactDigits && std::ranges::all_of(number, isDigit))
        return std::accumulate(number.begin(), number.end(), 0.0,
            [](double value, QChar digit) { return 10 * value + digit.unicode() - u'0'; });

    const double value = number.toDouble();
    // "1E999" is written correctly but too large, and becomes infinite.
    if (!std::isfinite(value))
        throw Error(Error::Overflow);
    return value;
}

double wholeNumber(QStringView text, int base)
{
    // Only the digits of the base are kept, so reading stops at the first other character: "1FG"
    // in base 16 is 31. A double does not wrap round on long input.
    const auto digits = "0123456789ABCDEF"_L1.first(base);
    double value = 0;
    for (const QChar c : text) {
        const qsizetype digit = digits.indexOf(c, 0, Qt::CaseInsensitive);
        if (digit < 0)
            break;
        value = value * base + digit;
    }
    return value;
}

template <class Integer> Integer nearest(double value)
{
    // Halves go to the even neighbour in the usual rounding mode: 2.5 becomes 2 and 3.5 becomes 4.
    // The range is tested after rounding, so for 16 bits 32767.4 passes and 32767.5 throws.
    const double whole = std::nearbyint(value);
    // Turned round so that "not a number" fails, too.
    if (!(whole >= std::numeric_limits<Integer>::min() && whole <= std::numeric_limits<Integer>::max()))
        throw Error(Error::Overflow);
    return static_cast<Integer>(whole);
}

/// Windows-1252 from 0x80 to 0x9F; elsewhere a byte is its own character.
constexpr char16_t Special[] = {0x20AC, 0x0081, 0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021, 0x02C6, 0x2030, 0x0160,
    0x2039, 0x0152, 0x008D, 0x017D, 0x008F, 0x0090, 0x2018, 0x2019, 0x201C, 0x201D, 0x2022, 0x2013, 0x2014, 0x02DC,
    0x2122, 0x0161, 0x203A, 0x0153, 0x009D, 0x017E, 0x0178};
constexpr int FirstSpecial = 0x80;
// The table has 32 entries, so this is 0xA0.
constexpr int AfterSpecial = FirstSpecial + static_cast<int>(std::size(Special));

QChar ansiCharacter(char byte)
{
    const auto code = static_cast<uchar>(byte);
    return code >= FirstSpecial && code < AfterSpecial ? Special[code - FirstSpecial] : char16_t(code);
}

char ansiByte(QChar character)
{
    const char16_t code = character.unicode();
    if (code < FirstSpecial || (code >= AfterSpecial && code <= 0xFF))
        return static_cast<char>(code);
    // Codes that Windows-1252 leaves open, such as 0x81, stand in the table as themselves, so
    // every byte survives fromAnsi and toAnsi. Other characters become "?", and one made of two
    // surrogates becomes two.
    const auto special = std::find(std::begin(Special), std::end(Special), code);
    return special == std::end(Special) ? '?' : static_cast<char>(FirstSpecial + (special - std::begin(Special)));
}

constexpr qsizetype CapitalsBlock = 64;

constexpr char toCapital(char byte)
{
    return byte >= 'a' && byte <= 'z' ? static_cast<char>(byte - 'a' + 'A') : byte;
}

/// Whether the first two characters of a text and its last one occur in a block, as far apart. Ignoring one bit takes
/// in their small letters (and a few other bytes), and without any branch the compiler compares many bytes at once.
bool mayBeginIn(const char *block, QByteArrayView capitals)
{
    // The mask clears the one bit in which small and capital ASCII letters differ. It is applied
    // to both sides, so a true match is never missed. A false one only costs the exact comparison
    // in indexOfCapitals.
    constexpr char AnyCase = ~('a' - 'A');
    // For a word of one character all three tests look at the same place.
    const qsizetype next = capitals.size() > 1 ? 1 : 0;
    const qsizetype end = capitals.size() - 1;
    const char first = capitals.front() & AnyCase;
    const char second = capitals[next] & AnyCase;
    const char last = capitals.back() & AnyCase;
    const auto isAt = [block](qsizetype place, char capital) {
        return static_cast<char>((block[place] & AnyCase) == capital);
    };
    char found = 0;
    for (qsizetype i = 0; i < CapitalsBlock; ++i)
        found |= isAt(i, first) & isAt(i + next, second) & isAt(i + end, last);
    return found != 0;
}

}

double leadingNumber(const QString &text)
{
    QString dense = text;
    // Blanks inside the text go, too, so "1 2" reads as 12.
    dense.removeIf([](QChar c) { return c == u' ' || c == u'\t' || c == u'\n'; });

    // "&H1F" gives 31. Only leadingNumber knows these prefixes; isNumeric refuses them.
    if (dense.startsWith("&H"_L1, Qt::CaseInsensitive))
        return wholeNumber(QStringView(dense).sliced(2), 16);
    if (dense.startsWith("&O"_L1, Qt::CaseInsensitive))
        return wholeNumber(QStringView(dense).sliced(2), 8);
    return decimalValue(QStringView(dense).first(decimalLength(dense)));
}

bool isNumeric(QStringView text)
{
    const QStringView number = trimBlanks(text);
    // Only spaces around the number are allowed: "12 mm" is not numeric, nor is a number behind a
    // tab.
    return !number.isEmpty() && decimalLength(number) == number.size();
}

double toNumber(QStringView text)
{
    if (!isNumeric(text))
        throw Error(Error::TypeMismatch);
    return decimalValue(trimBlanks(text));
}

int toInt16(double value)
{
    return nearest<qint16>(value);
}

qint32 toInt32(double value)
{
    return nearest<qint32>(value);
}

QString numberText(double value)
{
    // Below this limit the cast to qint64 is sure to fit, and whole numbers are written without an
    // exponent. Others get 15 digits, which hides binary remainders: 0.1 + 0.2 is written as 0.3.
    constexpr double LongestWhole = 1e15;
    if (std::trunc(value) == value && std::abs(value) < LongestWhole)
        return QString::number(static_cast<qint64>(value));
    return QString::number(value, 'G', 15);
}

QString RoundUpToMultiple(const QString &quantity, const QString &step)
{
    // 64 bits keep the remainder defined even for the smallest 32-bit value and a step of -1.
    const qint64 value = toInt32(leadingNumber(quantity));
    const qint64 wholeStep = toInt32(leadingNumber(step));
    // A step that only rounds to 0, such as "0.4", is refused as well.
    if (wholeStep == 0)
        throw Error(Error::DivisionByZero);
    // A quantity that already fits comes back as it was written. For 10 and a step of 4, 10 / 4 is
    // 2, and (2 + 1) * 4 gives 12.
    if (value % wholeStep == 0)
        return quantity;
    return numberText(static_cast<double>(value / wholeStep + 1) * leadingNumber(step));
}

QString trimBlanks(const QString &text)
{
    // The view selects the other overload; with the QString itself this would call itself for
    // ever.
    return trimBlanks(QStringView(text)).toString();
}

QStringView trimBlanks(QStringView text)
{
    while (text.startsWith(u' '))
        text = text.sliced(1);
    while (text.endsWith(u' '))
        text.chop(1);
    return text;
}

QString replaceAll(const QString &text, const QString &word, const QString &by)
{
    // QString would put the replacement between all characters if the word were empty.
    return word.isEmpty() ? text : QString(text).replace(word, by);
}

QString withLineBreaks(const QString &text)
{
    // Pairs go first, or each would become two line breaks.
    return QString(text).replace(u"\r\n"_s, u"\n"_s).replace(u'\r', u'\n');
}

// The word must be given in capitals: only the searched bytes are raised, so a small letter in it
// would match nothing.
qsizetype indexOfCapitals(QByteArrayView bytes, QByteArrayView capitals)
{
    if (capitals.isEmpty())
        return 0;
    // Counts the places where the word could start. If it is longer than the bytes, this is 0 or
    // less and the loop does not run.
    const qsizetype starts = bytes.size() - capitals.size() + 1;
    for (qsizetype block = 0; block < starts; block += CapitalsBlock) {
        // The quick test reads up to 63 + capitals.size() - 1 bytes behind the block's start,
        // which is inside the bytes only while 64 starts are left. A shorter last block is
        // compared directly.
        if (starts - block >= CapitalsBlock && !mayBeginIn(bytes.data() + block, capitals))
            continue;
        // Only the start is kept within the block, so a match that reaches into the next one is
        // found.
        for (qsizetype start = block; start < std::min(block + CapitalsBlock, starts); ++start)
            if (std::equal(capitals.begin(), capitals.end(), bytes.begin() + start,
                    [](char capital, char byte) { return capital == toCapital(byte); }))
                return start;
    }
    return -1;
}

QString fromAnsi(QByteArrayView bytes)
{
    // One byte gives exactly one character, so the size is known and every place is filled below.
    QString text(bytes.size(), Qt::Uninitialized);
    std::transform(bytes.begin(), bytes.end(), text.begin(), ansiCharacter);
    return text;
}

QByteArray toAnsi(const QString &text)
{
    QByteArray bytes(text.size(), Qt::Uninitialized);
    std::transform(text.begin(), text.end(), bytes.begin(), ansiByte);
    return bytes;
}
