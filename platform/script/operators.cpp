/*
 * Works out the operators of a script and lists them by how tightly they bind. The parser picks
 * functions from that table and stores them in the tree, so the table decides both syntax and
 * meaning. Operands are read through textOf, numberOf and flagOf, which throw on what they cannot
 * read. Arithmetic ends in result, which lets no infinite number go on.
 */
#include "platform/script/operators.h"

#include "platform/error/error.h"
#include "platform/script/values.h"
#include "platform/text/text.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace script {

namespace {

/// Nothing goes with texts as well as with numbers.
bool areTexts(const QVariant &left, const QVariant &right)
{
    // Nothing plus nothing is therefore an empty text and not 0.
    const auto isText = [](const QVariant &value) { return !value.isValid() || value.typeId() == QMetaType::QString; };
    return isText(left) && isText(right);
}

/// Below 0, 0 or above 0, as left is less than, equal to or greater than right.
int compare(const QVariant &left, const QVariant &right)
{
    // Two texts compare character by character, with letter case: "10" is less than "9". If one
    // side is a number, both are read as numbers, and 10 is greater than "9".
    if (areTexts(left, right))
        return textOf(left).compare(textOf(right));
    const double a = numberOf(left);
    const double b = numberOf(right);
    return (a > b) - (a < b);
}

QVariant result(double number)
{
    // 1e308 * 10 ends here, as the product is infinite.
    if (!std::isfinite(number))
        throw Error(Error::Overflow);
    return number;
}

/// Texts are joined. Two quantities that travel as texts are refused: "100" and "20" would make 10020.
QVariant add(const QVariant &left, const QVariant &right)
{
    // One side that is no text makes it a sum: 5 + "7" is 12, and 5 + "a" throws TypeMismatch.
    if (!areTexts(left, right))
        return result(numberOf(left) + numberOf(right));
    const QString a = textOf(left);
    const QString b = textOf(right);
    // One numeric text alone is no reason to refuse: "Page " + "3" gives "Page 3".
    if (isNumeric(a) && isNumeric(b))
        throw Error(Error::TypeMismatch,
            u"\"%1\" + \"%2\" joins two texts: use getSum to add them, or & to join them"_s.arg(a, b));
    return a + b;
}

// Both sides are read, whatever the first one says: what is no condition is found everywhere.

QVariant either(const QVariant &left, const QVariant &right)
{
    const bool holds = flagOf(left);
    // The right side stands first, because || would skip reading it once the left one holds.
    return flagOf(right) || holds;
}

QVariant both(const QVariant &left, const QVariant &right)
{
    const bool holds = flagOf(left);
    return flagOf(right) && holds;
}

QVariant multiply(const QVariant &left, const QVariant &right)
{
    return result(numberOf(left) * numberOf(right));
}

QVariant divide(const QVariant &left, const QVariant &right)
{
    // The divisor is read and tested before the left side, so "a" / 0 reports DivisionByZero and
    // not TypeMismatch.
    const double divisor = numberOf(right);
    if (divisor == 0)
        throw Error(Error::DivisionByZero);
    return result(numberOf(left) / divisor);
}

}

QVariant subtract(const QVariant &left, const QVariant &right)
{
    return result(numberOf(left) - numberOf(right));
}

QVariant invert(const QVariant &, const QVariant &right)
{
    // This is a logical Not and works on no bits: Not 5 is False.
    return !flagOf(right);
}

const std::vector<std::vector<Operator>> &operatorLevels()
{
    using Value = const QVariant &;
    // Comparisons must stay at index ComparisonLevel, where the parser continues after Not. Signs
    // are matched as whole tokens, so "<" may stand before "<=" in a row.
    static const std::vector<std::vector<Operator>> levels{
        {{u"Or", either}},
        {{u"And", both}},
        {
            {u"=", [](Value a, Value b) { return QVariant(compare(a, b) == 0); }},
            {u"<>", [](Value a, Value b) { return QVariant(compare(a, b) != 0); }},
            {u"<", [](Value a, Value b) { return QVariant(compare(a, b) < 0); }},
            {u">", [](Value a, Value b) { return QVariant(compare(a, b) > 0); }},
            {u"<=", [](Value a, Value b) { return QVariant(compare(a, b) <= 0); }},
            {u">=", [](Value a, Value b) { return QVariant(compare(a, b) >= 0); }},
        },
        {{u"&", [](Value a, Value b) { return QVariant(textOf(a) + textOf(b)); }}},
        {{u"+", add}, {u"-", subtract}},
        {{u"*", multiply}, {u"/", divide}},
    };
    return levels;
}

}
