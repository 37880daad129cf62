#include "app/common/rounding.h"

#include "platform/error/error.h"
#include "platform/text/text.h"

#include <cmath>

double RoundToDecimals(double value, double step, bool roundUp)
{
    if (step == 0)
        throw Error(Error::DivisionByZero);
    return step * toInt16(roundUp ? std::ceil(value / step) : std::floor(value / step));
}

double RoundToDecimals(const QString &value, double step, bool roundUp)
{
    return isNumeric(value) ? RoundToDecimals(toNumber(value), step, roundUp) : 0;
}
