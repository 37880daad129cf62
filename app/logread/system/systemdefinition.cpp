#include "app/logread/system/systemdefinition.h"

#include "app/common/logcopy.h"
#include "app/common/referencedata.h"
#include "platform/boxes/boxes.h"
#include "scripting/shareddata.h"

using namespace Qt::StringLiterals;

namespace {

struct DecidingPackage {
    int number;
    const char *mnemonic = "";

    /// Package prints of older releases have no numbers: nothing stands behind the name.
    bool isIn(const QString &line) const
    {
        const QLatin1StringView name(mnemonic);
        return line.contains(u" %1"_s.arg(number)) || (!name.isEmpty() && (line + u' ').contains(name + ' '_L1));
    }
};

constexpr DecidingPackage decidingPackages[] = {
    {68, "ATVN"},
    {69, "ACDR"},
    {106, "SLP"},
    {131, "SUPP"},
    {298},
    {299},
    {332, "CNUMB"},
    {333, "CNAME"},
    {365},
};

void readGeneric(const DataPaths &paths, SiteIdentity &site)
{
    const auto firstOf = [&](const QString &table, const QString &column) {
        const TableRows rows{table, {{u"VERSION"_s, site.glbSysGeneric}}};
        return requiredRows(referenceDatabase(paths.glbMainDbPath), column, rows).first().value(column);
    };
    site.glbGenericCpu = firstOf(u"GENERIC"_s, u"CPU"_s).toString();
    site.glbSysSize = firstOf(u"SYSTEM_DEF"_s, u"SYSTEM_SIZE"_s).toInt();
}

QSet<int> readPackages(LogFile &log, LogState state, int logKind)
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
bool hasDsnSoftware(const QSet<int> &packages)
{
    const int found = packages.contains(68) + packages.contains(69) + packages.contains(106);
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

QSet<int> findDecidingPackages(LogFile &log, QStringView endText)
{
    QSet<int> found;
    bool atEnd = false;
    while (!atEnd) {
        const QString line = log.next().value_or(endText.toString()).toUpper();
        for (const DecidingPackage &package : decidingPackages)
            if (package.isIn(line))
                found.insert(package.number);
        atEnd = line.contains(" 365"_L1) || line.contains(endText);
    }
    return found;
}

void correctRegion(const QString &logFile, bool suppListed, LoadState &load)
{
    if (load.glbLoadRegion == u"CALA" && !suppListed)
        setRegion(load, u"US"_s);
    if (load.glbDsnSystem && load.glbLoadSite != u"Canada" && load.glbLoadSite != u"US") {
        constexpr int canadianTns = 32676; // not 32767
        const bool canadian = clsSharedData::ism_extractSLTEnabledNC(u"TNS"_s, logFile) == canadianTns;
        setRegion(load, canadian ? u"Canada"_s : u"US"_s);
    }
}

void ReadSystemDefinition(
    const QString &logFile, LogState state, const DataPaths &paths, SiteIdentity &site, LoadState &load)
{
    readLog(logFile, 212, [&](LogFile &log) {
        readGeneric(paths, site);
        const QSet<int> packages = readPackages(log, state, load.glbLogKind);
        site.glbSuppPackage = packages.contains(131);
        site.glbPkg365Present = packages.contains(365);
        site.glbCallerIdPackages = packages.contains(332) || packages.contains(333);
        if (state == LogState::Cleaned && hasDsnSoftware(packages))
            load.glbDsnSystem = true;
        correctRegion(logFile, site.glbSuppPackage, load);
    });
}
