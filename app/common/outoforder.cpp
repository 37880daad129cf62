#include "app/common/outoforder.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

/// Components with the same consequence share one warning.
void warnTogether(QStringList &warnings, const QStringList &components, const QString &consequence)
{
    if (components.isEmpty())
        return;
    const QString beginning = u"WARNING: Out of order: "_s;
    const QString end = u"\r    "_s + consequence;
    const auto sameReason = std::ranges::find_if(
        warnings, [&](const QString &warning) { return warning.startsWith(beginning) && warning.endsWith(end); });
    if (sameReason == warnings.end()) {
        warnings.append(beginning + components.join(u", ") + end);
        return;
    }
    QStringList all = sameReason->sliced(beginning.size()).chopped(end.size()).split(u", "_s);
    all += components;
    all.removeDuplicates();
    *sameReason = beginning + all.join(u", ") + end;
}

}

bool isMessage(const QString &line)
{
    static const QRegularExpression code(u"^ *[A-Z]{3,4}[0-9]{3,4}\\b"_s);
    return code.match(line).hasMatch();
}

bool isRefusal(const QString &line)
{
    static const QLatin1StringView states[] = {"DSBL"_L1, "UNEQ"_L1, "NOT RESPONDING"_L1};
    return isMessage(line)
        || std::ranges::any_of(states, [&line](QLatin1StringView state) { return line.contains(state); });
}

void warnOutOfOrder(QStringList &warnings, const QStringList &components, QStringView missing)
{
    warnTogether(warnings, components, u"Missing from report and order: "_s + missing.toString());
}

void warnOfUnknown(QStringList &warnings, const QString &component, QStringView unknown)
{
    warnTogether(warnings, {component}, u"Not known: "_s + unknown.toString());
}

void warnOfSilentCard(QStringList &warnings, const QString &card, bool isFreeBehind)
{
    const QString slotBehind = isFreeBehind ? u". The free slot behind it may be taken, too"_s : QString();
    warnOutOfOrder(warnings, {card}, u"card - Check the quantities of its ports"_s + slotBehind); // some may be known
}
