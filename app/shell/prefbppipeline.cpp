/*
 * Fills the package grid by running lists of small steps in order. LoadNonFbpRelease clears the
 * state of the earlier load, runs either the steps for a new system or those that read the working
 * copy, then the steps common to both, and opens the grid. The steps hand their results on through
 * program.site, program.load and program.preFbp, so their order matters.
 */
#include "app/shell/prefbppipeline.h"

#include "app/common/errors.h"
#include "app/common/logcopy.h"
#include "app/common/state/codes.h"
#include "app/common/state/resetloaderdata.h"
#include "app/logread/loops/listedsystem.h"
#include "app/logread/system/identity.h"
#include "app/logread/system/release.h"
#include "app/prefbp/packagegrid.h"
#include "app/prefbp/packagelisting.h"
#include "app/refdata/features.h"
#include "app/refdata/releases.h"
#include "app/shell/loadsteps.h"
#include "platform/text/text.h"

#include <span>

using namespace Qt::StringLiterals;

namespace {

using ListingStep = void (*)(Program &program, LoadWindows &windows);

const QString &logFile(const Program &program)
{
    return program.load.glbLoad.sLOGFilename;
}

void takeNewRelease(Program &program, LoadWindows &)
{
    program.site.glbRelease = program.load.glbLoad.sNewRelease;
    // The first two characters are the major release: 23.10 gives 23.
    program.site.glbReleaseMajor = program.site.glbRelease.left(2);
    program.load.glbDsnSystem = false; // the file loaded before may have had it
}

/// A new system is taken for a small one of the generic that most of them have.
FeatureSetKey featureSetsOf(const Program &program)
{
    const QString release = program.site.glbReleaseMajor + u".00"_s;
    // A new system has no file to tell its generic and size, so fixed values stand in the key.
    if (program.load.glbLoad.lgLoadType == LoadType::NewSystem)
        return {release, u"VEL2"_s, 21};
    return FeatureSetKey::of(program.site, release);
}

/// From release 24 on the packages stand in the feature sets; one site keeps to the package lists.
void readPackageNames(Program &program, LoadWindows &windows)
{
    LoadedSite &site = program.site;
    if (leadingNumber(site.glbReleaseMajor) > 23 && !program.settings.glbUkJwSite) {
        LoadFeatureSets(featureSetsOf(program), program.paths, program.load, program.settings, site, site);
        return;
    }
    // The bare release 23 becomes 23.00, while 23.10 stays as it is.
    if (!site.glbRelease.contains(u'.')) // a bare package list tells no issue
        site.glbRelease += u".00"_s;
    // The user's choice replaces glbRelease in the site, so the next line already loads the
    // features of the chosen release.
    if (!FillReleaseList(program.paths).contains(site.glbRelease))
        windows.chooseRelease();
    LoadReleaseFeatures(program.paths, program.settings, site.glbRelease, site.glbFeatureMnemonics);
}

void readLicenceLimits(Program &program, LoadWindows &)
{
    const bool isPackageList = program.load.glbLogKind == LogKind::PackageList;
    const auto read = isPackageList ? ReadLicenseLimitsNonFbpOld : ReadLicenseLimitsNonFbp;
    read(logFile(program), program.preFbp, program.site.glbErrors);
}

constexpr ListingStep newSystemSteps[] = {
    takeNewRelease,
    readPackageNames,
    [](Program &p, LoadWindows &) { BuildPackageGrid(p.site, p.preFbp); },
};

// Release and generic come before the system definition and the package names, and the grid is
// built before the packages of the file are entered in it.
constexpr ListingStep listingSteps[] = {
    [](Program &p, LoadWindows &) { warnOfOtherExtractions(p); },
    [](Program &p, LoadWindows &) { GetReleaseFromFile(logFile(p), p.load.glbLogKind, p.site); },
    [](Program &p, LoadWindows &) { GetGenericFromFile(logFile(p), p.site); },
    [](Program &p, LoadWindows &) {
        ReadSystemDefinitionNonFbp(logFile(p), p.paths, p.codes, p.site, p.load, p.preFbp);
    },
    readPackageNames,
    [](Program &p, LoadWindows &) { BuildPackageGrid(p.site, p.preFbp); },
    [](Program &p, LoadWindows &) { ReadPackageListNonFbp(logFile(p), p.site, p.preFbp, p.site.glbErrors); },
    [](Program &p, LoadWindows &) { GetSiteIdFromFile(logFile(p), p.site); },
    readLicenceLimits,
    [](Program &p, LoadWindows &) { MarkBasicPackages(p.preFbp); },
    [](Program &p, LoadWindows &) {
        UpdateFeatureList(p.site.glbFeatureEditNumber, p.site.glbFeatureEditAction, p.site.glbSystemFeatures);
    },
    [](Program &p, LoadWindows &) {
        MarkSystemTypePackage(p.site.glbFeatureEditNumber, p.site.glbFeatureEditAction, p.preFbp);
    },
};

// The errors file comes last, so that it also holds what the earlier steps have added to
// glbErrors.
constexpr ListingStep gridSteps[] = {
    [](Program &p, LoadWindows &) { MarkPackagesInGrid(p.preFbp); },
    [](Program &p, LoadWindows &) { WriteErrorsFile(p.site, p.load); },
};

}

void LoadNonFbpRelease(Program &program, int systemSize, LoadWindows &windows)
{
    // A step that throws ends the whole run, and the grid is not shown. runStep returns normally
    // from a failure that the load can do without, and the next step follows.
    const auto run = [&](std::span<const ListingStep> steps) {
        for (const ListingStep step : steps)
            runStep(program, windows, 270, [&] { step(program, windows); });
    };

    ResetLoadState(program.preFbp, program.state, program.site);
    resetLoaderData(program.site, program.state, program.line, program.preFbp);
    // Set after both resets, since they work on the same site and could clear it.
    program.site.glbSysSize = systemSize;
    program.load.glbOperationDescription = u"Upgrade/Expansion for non FBP Release"_s;

    // The lists differ in length, so the second span gets a dynamic extent, to which the first can
    // convert; the conditional needs one type.
    run(program.load.glbLoad.lgLoadType == LoadType::NewSystem ? std::span(newSystemSteps)
                                                               : std::span<const ListingStep>(listingSteps));
    run(gridSteps);
    windows.showPackageGrid();
}
