/*
 * Derives CPU, size, package flags and region from the generic and the package print.
 * ReadSystemDefinition looks the generic up in the reference database, lets readPackages find the
 * print and findDecidingPackages scan it, and hands the result to correctRegion. The generic must
 * already be in SiteIdentity and the log kind in LoadState. The DSN flag has to be settled before
 * the region is corrected, since the correction depends on it.
 */
#include "app/logread/system/systemdefinition.h"

#include "app/common/logcopy.h"
#include "app/common/referencedata.h"
#include "platform/boxes/boxes.h"
#include "scripting/shareddata.h"

using namespace Qt::StringLiterals;

namespace {

// Other packages in the print are passed over. A package that is to be tested for in the result
// has to be in this list.
constexpr SoftwarePackage decidingPackages[] = {Package::ATVN, Package::ACDR, Package::SLP, Package::SUPP,
    Package::Z1_8, Package::Z1_8C, Package::CNUMB, Package::CNAME, Package::FibreRing};

/// Package prints of older releases have no numbers: nothing stands behind the name.
bool isListed(const SoftwarePackage &package, const QString &line)
{
    // The blank behind the name keeps it from matching the start of a longer word. The line gets a
    // blank as well, so that a name at its very end is found.
    return line.contains(u" %1"_s.arg(package.number))
        || (!package.name.isEmpty() && (line + u' ').contains(package.name + ' '_L1));
}

void readGeneric(const DataPaths &paths, SiteIdentity &site)
{
    const auto firstOf = [&](const QString &table, const QString &column) {
        // The first row for the generic decides in both tables.
        const TableRows rows{table, {{u"VERSION"_s, site.glbSysGeneric}}};
        return requiredRows(referenceDatabase(paths.glbMainDbPath), column, rows).first().value(column);
    };
    site.glbGenericCpu = firstOf(u"GENERIC"_s, u"CPU"_s).toString();
    site.glbSysSize = firstOf(u"SYSTEM_DEF"_s, u"SYSTEM_SIZE"_s).toInt();
}

// A marked file has a section for the print. Otherwise a package list starts at BASIC and other
// logs at the header with TYPE and PKG, and both end at REQ.
QList<SoftwarePackage> readPackages(LogFile &log, LogState state, int logKind)
{
    if (state == LogState::Marked) {
        log.seekSection(u"PKG", u"get the list of Features");
        return findDecidingPackages(log, SectionMark);
    }
    if (logKind == LogKind::PackageList) {
        if (!log.SeekLogMarkers({u"BASIC"_s}))
            log.fail(u"Package 0 (BASIC) not found");
    } else if (!log.SeekLogMarkers({u"TYPE|PKG"_s})) {
        log.fail(u"PKG command not found");
    }
    return findDecidingPackages(log, u"REQ");
}

/// DSN software has three packages of its own. A site with some of them may have it, too.
bool hasDsnSoftware(const QList<SoftwarePackage> &packages)
{
    // The three tests add up as 0 or 1 each. None or all three settle the matter; with one or two
    // the user is asked.
    const int found =
        packages.contains(Package::ATVN) + packages.contains(Package::ACDR) + packages.contains(Package::SLP);
    if (found == 0 || found == 3)
        return found == 3;
    return dialogs().ask({
               .text = u"Is this system running approved Defence Switched Network (DSN) equipped sofware"_s,
               .icon = Icon::Question,
               .buttons = Buttons::YesNo,
           })
        == Answer::Yes;
}

void setRegion(LoadState &load, const QString &site)
{
    load.glbLoadRegion = u"NA"_s;
    load.glbLoadSite = site;
    load.glbFbpReference = 3;
}

}

QList<SoftwarePackage> findDecidingPackages(LogFile &log, QStringView endText)
{
    QList<SoftwarePackage> found;
    bool atEnd = false;
    while (!atEnd) {
        // The end of the file is treated like the end text, which ends the loop. Lines are
        // compared in capitals, so the end text must be in capitals, too.
        const QString line = log.next().value_or(endText.toString()).toUpper();
        for (const SoftwarePackage &package : decidingPackages)
            if (isListed(package, line))
                found.append(package);
        // The tests come after the search, so packages in the last line still count.
        atEnd = isListed(Package::FibreRing, line) || line.contains(endText);
    }
    return found;
}

void correctRegion(const QString &logFile, bool suppListed, LoadState &load)
{
    // This rule goes first: it sets the site to US, so the DSN rule below then has nothing left to
    // do.
    if (load.glbLoadRegion == u"CALA" && !suppListed)
        setRegion(load, u"US"_s);
    if (load.glbDsnSystem && load.glbLoadSite != u"Canada" && load.glbLoadSite != u"US") {
        constexpr int canadianTns = 32676; // not 32767
        // Only exactly 32676 TNS makes the site Canadian; 32767 gives US.
        const bool canadian = clsSharedData::ism_extractSLTEnabledNC(u"TNS"_s, logFile) == canadianTns;
        setRegion(load, canadian ? u"Canada"_s : u"US"_s);
    }
}

void ReadSystemDefinition(
    const QString &logFile, LogState state, const DataPaths &paths, SiteIdentity &site, LoadState &load)
{
    readLog(logFile, 212, [&](LogFile &log) {
        readGeneric(paths, site);
        const QList<SoftwarePackage> packages = readPackages(log, state, load.glbLogKind);
        site.glbSuppPackage = packages.contains(Package::SUPP);
        site.glbPkg365Present = packages.contains(Package::FibreRing);
        site.glbCallerIdPackages = packages.contains(Package::CNUMB) || packages.contains(Package::CNAME);
        // The flag is only set here, not cleared, so a value from an earlier read survives a
        // marked file.
        if (state == LogState::Cleaned && hasDsnSoftware(packages))
            load.glbDsnSystem = true;
        correctRegion(logFile, site.glbSuppPackage, load);
    });
}
