/*
 * Answers questions about the loaded site from the state that OutputSource carries, so that its
 * users draw the same conclusions. Most functions just combine flags, counts and texts of that
 * state. requireSurveyOfSiteKind also reads the survey database and throws when it does not fit
 * the site; the two virtual office counts rely on the CNT print, so callers ask hasRedundancyPrint
 * first.
 */
#include "app/reports/sitefacts.h"

#include "app/common/referencedata.h"
#include "app/logread/system/packages.h"
#include "app/refdata/predicates.h"
#include "platform/database/database.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

bool hasHardwareConfiguration(const OutputSource &source)
{
    return !IsType21OnGeneric10_15_20(source.site.glbSysType, source.site.glbSysGeneric, source.codes)
        && HasEquipmentSections(source.site);
}

void requireSurveyOfSiteKind(const OutputSource &source)
{
    const LoadedSite &site = source.site;
    const QString &file = source.paths.glbLayoutDbPath;
    // Other kinds of system pass without a look at the survey.
    const bool hasModules =
        site.isLarge(Z1) || site.isLarge(QN) || (site.glbSysModel == QN && site.glbSysSize == Small);
    if (!hasModules || !QFileInfo::exists(file)) // a missing one fails where it is read
        return;
    // One row of another model or size is enough to fail; a table without rows passes.
    const QList<Row> others =
        savedSurvey(file).query(u"SELECT 1 FROM SystemProfile WHERE SystemModel <> ? OR SystemSize <> ?"_s,
            {int(site.glbSysModel), int(site.glbSysSize)});
    if (!others.isEmpty())
        throw Error::own(0, u"The Site Survey is of another kind of system"_s);
}

bool isLargestModel(const OutputSource &source)
{
    // The model number may stand anywhere in the type.
    return source.site.glbSysType.contains(source.codes.LargestModelNumber);
}

QString systemTypeText(const OutputSource &source, const QString &joint)
{
    const SiteIdentity &site = source.site;
    if (!isLargestModel(source))
        return site.glbSysType;
    // With the joint " with ", the type is followed by " with FNF" or " with IGS".
    return site.glbSysType + joint + (site.glbPkg365Present ? u"FNF"_s : u"IGS"_s);
}

QString softwareType(const OutputSource &source)
{
    if (!source.load.glbDsnSystem)
        return u"Commercial"_s;
    return isNorthAmericanDsn(source.load, source.settings, source.site) ? u"DSN North American"_s
                                                                         : u"DSN International"_s;
}

bool isChinaFeature(const LoadState &load, int number)
{
    // Upper and lower case do not matter, but the site must be just this word.
    return load.glbLoadSite.toUpper() == u"CHINA" && (number == 126 || number == 285 || number == 292);
}

QList<tShelf> remoteShelves(const SiteLoops &site)
{
    QList<tShelf> remotes;
    for (const tShelf &shelf : site.glbShelves)
        if (shelf.sShelfKind == u"FIB" || shelf.sShelfKind == u"CARR" || shelf.sShelfKind == u"FIBR")
            remotes.append(shelf);
    return remotes;
}

bool hasRedundancyPrint(const LoadedSite &site)
{
    return site.isLarge(QN) && !site.glbGeoRedMissing;
}

bool hasHighAvailability(const LoadState &load)
{
    return IsPackageInLog(load.glbLoad.sLOGFilename, Package::HighAvailability);
}

double k561xVirtualOfficeSets(const LoadedSite &site)
{
    // With a count of "40" and 5 and 3 sets of the two models, 32 are left as virtual ones.
    return toNumber(site.glbSetCounts[SetRow::Sets].sCount7) - site.glbSets5611 - site.glbSets5612;
}

double e740xVirtualOfficeSets(const LoadedSite &site)
{
    return toNumber(site.glbSetCounts[SetRow::Sets].sCount9) - toNumber(site.glbSetCounts[SetRow::Vola].sCount9);
}

double reportedSum(const SiteLicences &site, std::initializer_list<Licence::Position> licences)
{
    double sum = 0;
    // Reported quantities are texts: "12" and "8" give 20.
    for (const Licence::Position licence : licences)
        sum += leadingNumber(checkedItem(site.glbISMs, licence)->sReported);
    return sum;
}

QString dongleDate(const tDongle &dongle, const QString &unknown)
{
    const QDateTime &made = dongle.dtManufactured;
    if (!made.isValid())
        return unknown;
    // Midnight is taken for a date without a time, so 15 March 2004 at 0:00 shows as 15-03-2004.
    return made.toString(made.time() == QTime(0, 0) ? u"dd-MM-yyyy"_s : u"dd-MM-yyyy HH:mm:ss"_s);
}
