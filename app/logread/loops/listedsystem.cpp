/*
 * Derives the system type from the generic and the packages listed in a log. The reference
 * database gives a first type and the CPU; the package list then sets the site's flags and the
 * region, and the release can still change the type. These steps build on each other, so their
 * order matters.
 */
#include "app/logread/loops/listedsystem.h"

#include "app/common/logcopy.h"
#include "app/common/referencedata.h"
#include "app/common/state/generics.h"
#include "app/logread/system/packages.h"
#include "app/logread/system/systemdefinition.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

namespace {

void readGeneric(const DataPaths &paths, SiteIdentity &site, QString &systemType)
{
    const auto rows = requiredRows(referenceDatabase(paths.glbMainDbPath), u"SYSTEM, CPU"_s,
        {u"VERSIONLD22"_s, {{u"VERSION"_s, site.glbSysGeneric}}});
    systemType = rows[0].text(u"SYSTEM"_s);
    site.glbGenericCpu = rows[0].text(u"CPU"_s);
}

/// A package list begins with its first line, other files have one somewhere.
QList<SoftwarePackage> readPackages(LogFile &log, int logKind)
{
    // Reads past the heading or the BASIC line. In a package list this search would swallow the
    // first package.
    if (logKind != LogKind::PackageList)
        while (const auto line = log.next())
            if (line->contains("PKG"_L1, Qt::CaseInsensitive) || line->contains("BASIC"_L1, Qt::CaseInsensitive))
                break;
    if (log.atEnd())
        log.fail(u"Package 0 (BASIC) not found");
    return findDecidingPackages(log, u"REQ");
}

}

void ReadSystemDefinitionNonFbp(const QString &logFile, const DataPaths &paths, const PartCodes &codes,
    SiteIdentity &site, LoadState &load, PreFbpState &preFbp)
{
    // A reference, so each change below goes straight into the state of the caller.
    QString &systemType = preFbp.glbLd22SystemType;
    readLog(logFile, 212, [&](LogFile &log) {
        readGeneric(paths, site, systemType);
        const QList<SoftwarePackage> packages = readPackages(log, load.glbLogKind);
        // These flags are only ever added to: a package found in an earlier log stays set if this
        // one lacks it.
        site.glbSuppPackage |= packages.contains(Package::SUPP);
        site.glbCallerIdPackages |= packages.contains(Package::CNUMB) || packages.contains(Package::CNAME);
        // Needs the type that readGeneric has just stored.
        site.glbPkg365Present |= packages.contains(Package::FibreRing) && systemType.contains(codes.LargestModelNumber);
        correctRegion(logFile, packages.contains(Package::SUPP), load);

        const double release = leadingNumber(site.glbReleaseMajor);
        // Replaces the type from the database: release 18 gives "Vela 2", release 19 "Vela 2E".
        if (isVela2(site.glbSysGeneric))
            systemType = release <= 18 ? u"Vela 2"_s : u"Vela 2E"_s;
        // isVela8C stands last because it may ask the user; the checks in front keep it from
        // running for other models or releases below 21.
        if (release >= 21 && systemType.contains(codes.LargestModelNumber)
            && isVela8C(packages.contains(Package::Z1_8), packages.contains(Package::Z1_8C),
                u"Is this system an Z1 - 8C\r%1"_s, site))
            systemType += u'C';
    });
}
