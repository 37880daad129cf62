/*
 * Works out which software packages a site drops, loses and gains on its way to the target release
 * and a service level. A level is passed around as its place in desiredLevels(), where place 0 is
 * the equivalent level, and is turned back into a row of glbLevelMatrix by its name. The results
 * stay in the LoadedSite, so repackageSite() must have set the equivalent level and the packages
 * in use before a level is chosen.
 */
#include "app/repackaging/servicelevels.h"

#include "app/common/referencedata.h"
#include "app/refdata/features.h"
#include "app/refdata/predicates.h"
#include "app/refdata/repackaging.h"
#include "app/reports/changinglines.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

namespace {

/// Package 0 alone stands for none.
bool isNone(const QList<int> &packages)
{
    return packages.isEmpty() || packages == QList{0};
}

}

QString droppedFeaturesNotice(const QString &targetRelease, const SiteFeatures &features)
{
    const double release = leadingNumber(targetRelease);
    const QList<int> &dropped = release < 26 ? features.glbUnsupportedFeatures : features.glbRetiredSystemFeatures;
    if (isNone(dropped))
        return {};
    // From 26 on the notice counts releases from 23: 26 is shown as 3 and 27 as 4.
    if (release >= 26)
        return u"The following features are not supported on QN 6000 Rls %1 and will be removed from your keycode\r\r%2"_s
            .arg(numberText(release - 23), featureListText(dropped));
    // "25.40" is shown whole, while "25.00" is cut to "25".
    const bool hasIssue = leadingNumber(targetRelease.right(2)) > 0;
    return u"The following Features are not supported on Release %1\rand will be removed from your keycode\r\r%2"_s.arg(
        hasIssue ? targetRelease : targetRelease.left(2), featureListText(dropped));
}

QStringList desiredLevels(const SiteFeatures &features)
{
    QStringList names;
    // Parts that are not numeric are skipped: "3;x;5" gives the names of levels 3 and 5, at places
    // 0 and 1.
    for (const QString &level : features.glbLevelChildren.value(features.glbEquivLevel).split(u';'))
        if (isNumeric(level))
            names.append(checkedItem(features.glbLevelNames, toInt16(toNumber(level))));
    return names;
}

void chooseDesiredLevel(int place, LoadedSite &site)
{
    site.glbRemovedFeatures.clear();
    site.glbAddedFeatures.clear();
    const QList<bool> equivalent = site.glbLevelMatrix.value(site.glbEquivLevel);
    // The search starts at 1, so entry 0 is never matched. A name that is not found gives -1, for
    // which value() returns an empty row, and the loop below then finds nothing.
    const QList<bool> desired =
        site.glbLevelMatrix.value(site.glbLevelNames.indexOf(desiredLevels(site).value(place), 1));
    // With equivalent packages {0, 1}, desired {0, 2} and 0 and 1 in use, place 1 loses package 1
    // and gains package 2. A package in use that the equivalent level lacks is not counted as
    // lost.
    for (int package = 0; package < desired.size(); ++package) {
        const bool inUse = site.glbRepackFeatures.contains(package);
        if (place > 0 && inUse && equivalent.value(package) && !desired[package])
            site.glbRemovedFeatures.append(package);
        if (!inUse && desired[package])
            site.glbAddedFeatures.append(package);
    }
    RemovePackage418(site, site.glbAddedFeatures);
}

QString lostFeaturesText(const QList<int> &packages)
{
    constexpr int PerLine = 7;
    QStringList lines;
    for (qsizetype first = 0; first < packages.size(); first += PerLine)
        lines.append(featureListText(packages.mid(first, PerLine)));
    // Eight packages give two lines and no final break; fourteen give two full lines and a break
    // after the second.
    return lines.join(u" -\n ") + (!packages.isEmpty() && packages.size() % PerLine == 0 ? u"\n"_s : QString());
}

void repackageFor2540(Program &program)
{
    LoadedSite &site = program.site;
    const LoadState &load = program.load;
    if (!needsLevelOf2540(site, load))
        return;

    const QString reference = u"25.40"_s;
    // A scratch set, so that the site's own level names and equivalent level survive; only the
    // three results below are copied back.
    SiteFeatures features;
    features.glbSystemFeatures = site.glbSystemFeatures;
    LoadFeatureLevels(program.paths, reference, features.glbLevelChildren, features.glbLevelNames);
    LoadFeatureSets(FeatureSetKey::of(site, reference), program.paths, load, program.settings, site, features);
    repackageSite(load.glbTargetRelease, features, site.glbErrors);
    site.glbLevelNames2540 = features.glbLevelNames;
    site.glbEquivLevel2540 = features.glbEquivLevel;
    site.glbRepackFeatures = features.glbRepackFeatures; // later choices of a level go by these
}

QList<clsSwFeature> optionalFeatures(const DataPaths &paths, const SiteFeatures &features)
{
    QList<clsSwFeature> found;
    if (isNone(features.glbOptionalSystemFeatures))
        return found;
    Database database = referenceDatabase(paths.glbMainDbPath);
    for (const int number : features.glbOptionalSystemFeatures) {
        if (std::ranges::count(found, number, &clsSwFeature::Number) > 0) // the capture has its line twice
            continue;
        const QList<Row> rows = database.query(
            u"SELECT MNE, DESCRIPTION FROM FEAT_DESCRIPTION WHERE FEAT_NUM = ? ORDER BY rowid"_s, {number});
        // A package without a description still has to be offered, so its number serves as its
        // name. Of several rows the first by rowid counts.
        if (rows.isEmpty())
            found.append({number, QString::number(number), {}, true});
        else
            found.append({number, rows.first().text(u"MNE"_s), rows.first().text(u"DESCRIPTION"_s), true});
    }
    return found;
}
