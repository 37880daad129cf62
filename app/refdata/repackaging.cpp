#include "app/refdata/repackaging.h"

#include "app/common/lists.h"
#include "app/common/state/codes.h"
#include "platform/text/text.h"

#include <algorithm>
#include <QMap>

using namespace Qt::StringLiterals;

SplitPackages SplitByMembership(const QList<int> &reference, const QList<int> &packages)
{
    SplitPackages split;
    for (const int package : packages)
        (reference.contains(package) ? split.inReference : split.others).append(package);
    return split;
}

QList<int> ListDifference(const QList<int> &reference, const QList<int> &packages)
{
    return SplitByMembership(reference, packages).others;
}

namespace {

/// Two groups of service levels. A site that needs packages of either group alone gets the level that unites them.
struct Branches {
    QList<int> lower;
    QList<int> upper;
    int united;
};

bool isCarried(const SiteFeatures &features, int level, int package)
{
    return features.glbLevelMatrix.value(level).value(package);
}

/// Whether a package was matched at one of these levels that none of the others carries.
bool needsBranch(const SiteFeatures &features, const QMap<int, QList<int>> &matched, const QList<int> &levels,
    const QList<int> &otherLevels)
{
    return std::ranges::any_of(levels, [&](int level) {
        return std::ranges::any_of(matched.value(level), [&](int package) {
            return package != 0
                && std::ranges::none_of(otherLevels, [&](int other) { return isCarried(features, other, package); });
        });
    });
}

/// The lowest level that carries a package, 0 for none. An unknown package counts for the first level.
int lowestLevel(const SiteFeatures &features, int package, QStringList &warnings)
{
    const auto levels = int(features.glbLevelMatrix.size());
    if (levels > 1 && (package < 0 || package >= features.glbLevelMatrix[1].size())) {
        warnings.append(u"WARNING: Feature not recognized "_s + QString::number(package));
        return 1;
    }
    for (int level = 1; level < levels; ++level)
        if (isCarried(features, level, package))
            return level;
    return 0;
}

}

void RepackageFeatures(const QString &targetRelease, SiteFeatures &features, QStringList &warnings)
{
    features.glbEquivLevel = 0;
    features.glbUnsupportedFeatures.clear();
    QMap<int, QList<int>> matched; // packages by the level found for them
    for (const int package : std::as_const(features.glbRepackFeatures)) {
        const int level = lowestLevel(features, package, warnings);
        features.glbEquivLevel = std::max(features.glbEquivLevel, level);
        (level == 0 ? features.glbUnsupportedFeatures : matched[level]).append(package);
    }

    const Branches branches = leadingNumber(targetRelease) < 26 ? Branches{{3, 4}, {5, 6}, 7} : Branches{{3}, {4}, 5};
    if ((branches.lower + branches.upper).contains(features.glbEquivLevel)
        && needsBranch(features, matched, branches.lower, branches.upper)
        && needsBranch(features, matched, branches.upper, branches.lower))
        features.glbEquivLevel = branches.united;
}

void repackageSite(const QString &targetRelease, SiteFeatures &features, QStringList &warnings)
{
    const auto [current, retired] = SplitByMembership(features.glbRetiredFeatures, features.glbSystemFeatures);
    const auto [general, specific] = SplitByMembership3(features.glbGenericFeatures, current);
    const auto [remaining, optional] =
        SplitByMembership2(features.glbOptionalFeatures, ListDifference(features.glbExceptionFeatures, general));
    features.glbRetiredSystemFeatures = retired;
    features.glbSystemSpecificFeatures = specific;
    features.glbOptionalSystemFeatures = optional;
    features.glbRepackFeatures = remaining.isEmpty() ? QList{0} : remaining; // every site has package 0
    RepackageFeatures(targetRelease, features, warnings);
}

void RemovePackage418(const SiteIdentity &site, QList<int> &features)
{
    constexpr int Package = 418;
    if (toNumber(site.glbReleaseMajor) >= 28.5 && site.isLarge(QN))
        return;
    while (features.contains(Package))
        RemoveArrayItem(features, features.indexOf(Package));
}
