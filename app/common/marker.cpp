#include "app/common/marker.h"

#include "platform/text/text.h"

#include <algorithm>

namespace {

bool isFiller(char byte)
{
    return byte == ' ' || byte == ':';
}

/// Whether the line ends with a text, blanks and colons aside.
bool endsWith(QByteArrayView line, QByteArrayView capitals)
{
    const auto text = withoutFillers(line);
    return text.size() >= capitals.size() && indexOfCapitals(text.last(capitals.size()), capitals) == 0;
}

}

QByteArrayView withoutFillers(QByteArrayView line)
{
    return line.first(std::find_if_not(line.rbegin(), line.rend(), isFiller).base() - line.begin());
}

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
    // Nearly all lines end with something else, which is quickly seen.
    if (!endsWith(line, second.isEmpty() ? first : second))
        return false;
    const auto begin = start(line);
    if (begin < 0)
        return false;
    const auto rest = line.sliced(begin);
    if (second.isEmpty())
        return std::all_of(rest.begin() + first.size(), rest.end(), [](char c) { return c == ' '; });
    const auto fillers = std::count_if(rest.begin(), rest.end(), isFiller);
    return rest.size() - fillers == first.size() + second.size();
}
