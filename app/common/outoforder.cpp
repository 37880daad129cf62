#include "app/common/outoforder.h"

#include "app/common/words.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

bool isRefusal(const QString &line)
{
    static const QRegularExpression code(u"^ *[A-Z]{3,4}[0-9]{3,4}\\b"_s);
    static const QLatin1StringView states[] = {"DSBL"_L1, "UNEQ"_L1, "NOT RESPONDING"_L1};
    return code.match(line).hasMatch()
        || std::ranges::any_of(states, [&line](QLatin1StringView state) { return line.contains(state); });
}

void warnOutOfOrder(QStringList &warnings, const QStringList &components, QStringView missing)
{
    if (!components.isEmpty())
        warnAbout(warnings,
            u"Out of order: %1\r    Missing from report and order: %2"_s.arg(components.join(u", "), missing));
}
