#include "app/common/marker.h"

#include "platform/text/text.h"

#include <algorithm>

Marker::Marker(const QString &text)
    : first(toAnsi(text.section(u'|', 0, 0)))
    , second(toAnsi(text.section(u'|', 1)))
{
}

qsizetype Marker::start(QByteArrayView line) const
{
    const auto begin = indexOfCapitals(line, first);
    return second.isEmpty() || begin < indexOfCapitals(line, second) ? begin : -1;
}

bool Marker::inAnyOrder(QByteArrayView line) const
{
    return indexOfCapitals(line, first) >= 0 && indexOfCapitals(line, second) >= 0;
}

bool Marker::endsLine(QByteArrayView line) const
{
    const auto begin = start(line);
    if (begin < 0)
        return false;
    const auto rest = line.sliced(begin);
    if (second.isEmpty())
        return std::all_of(rest.begin() + first.size(), rest.end(), [](char c) { return c == ' '; });
    const auto fillers = std::count_if(rest.begin(), rest.end(), [](char c) { return c == ' ' || c == ':'; });
    return rest.size() - fillers == first.size() + second.size();
}
