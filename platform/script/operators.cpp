#include "platform/script/operators.h"

#include "platform/error/error.h"
#include "platform/script/values.h"

#include <cmath>

namespace script {

namespace {

/// Nothing goes with texts as well as with numbers.
bool areTexts(const QVariant &left, const QVariant &right)
{
    const auto isText = [](const QVariant &value) { return !value.isValid() || value.typeId() == QMetaType::QString; };
    return isText(left) && isText(right);
}

/// Below 0, 0 or above 0, as left is less than, equal to or greater than right.
int compare(const QVariant &left, const QVariant &right)
{
    if (areTexts(left, right))
        return textOf(left).compare(textOf(right));
    const double a = numberOf(left);
    const double b = numberOf(right);
    return (a > b) - (a < b);
}

QVariant result(double number)
{
    if (!std::isfinite(number))
        throw Error(Error::Overflow);
    return number;
}

QVariant add(const QVariant &left, const QVariant &right)
{
    if (areTexts(left, right))
        return textOf(left) + textOf(right);
    return result(numberOf(left) + numberOf(right));
}

QVariant multiply(const QVariant &left, const QVariant &right)
{
    return result(numberOf(left) * numberOf(right));
}

QVariant divide(const QVariant &left, const QVariant &right)
{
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
    return !flagOf(right);
}

const std::vector<std::vector<Operator>> &operatorLevels()
{
    using Value = const QVariant &;
    static const std::vector<std::vector<Operator>> levels{
        {{u"Or", [](Value a, Value b) { return QVariant(flagOf(a) || flagOf(b)); }}},
        {{u"And", [](Value a, Value b) { return QVariant(flagOf(a) && flagOf(b)); }}},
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
