#include "app/refdata/predicates.h"

#include "app/common/referencedata.h"
#include "app/common/state/codes.h"
#include "app/common/state/regions.h"
#include "app/common/state/slottexts.h"
#include "platform/database/database.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

bool HasEquipmentSections(const LoadedSite &site)
{
    return !site.glbCequMissing && !(site.glbSupOrXpeMissing && site.glbSysSize == Large);
}

bool IsType21OnGeneric10_15_20(const QString &systemType, const QString &generic, const PartCodes &codes)
{
    const double number = toNumber(generic.size() == 4 ? generic.left(2) : generic);
    return (systemType.contains(u"21") || systemType.contains(codes.Z1Model3Number))
        && (number == 10 || number == 15 || number == 20);
}

bool IsRegionException(const SiteIdentity &site, const LoadState &load)
{
    if (load.glbLoadRegion == u"U.K. - JW")
        return true;
    const double release = site.releaseNumber();
    return load.glbLoadRegion == u"ASIA-PAC." && load.glbLoadSite != u"Australia/NewZealand" && site.glbSysSize == Small
        && release > 22 && release < 24.2;
}

bool isKnownBySerialNo(const LoadState &load)
{
    return isAmericanRegion(load.glbLoadRegion);
}

bool isNorthAmericanDsn(const LoadState &load, const UserSettings &settings, const SiteIdentity &site)
{
    const bool isAmerican = settings.glbSiteLocation == u"Canada" || settings.glbSiteLocation == u"US"
        || (settings.glbSiteRegion == u"CALA" && !site.glbSuppPackage);
    return load.glbLoadRegion == u"NA" && isAmerican;
}

bool needsLevelOf2540(const SiteIdentity &site, const LoadState &load)
{
    const double release = leadingNumber(site.glbReleaseMajor);
    return release >= 15 && release <= 26 && !isAmericanRegion(load.glbLoadRegion)
        && load.glbOperationDescription.contains(u"QN 6000 Rls");
}

bool allocatesTns(const SiteIdentity &site, const LoadState &load, const PartCodes &codes)
{
    return isLicensedByTns(load.glbLoadRegion, load.glbLoadSite, site.glbSysSize == Small, site.releaseNumber())
        || IsType21OnGeneric10_15_20(site.glbSysType, site.glbSysGeneric, codes);
}

bool HasElanForRelease24(const QString &release, const QList<tIoDevice> &devices, bool vocalaneFound)
{
    return !vocalaneFound && leadingNumber(release.left(2)) >= 24
        && std::ranges::any_of(devices, [](const tIoDevice &device) { return device.sDevice == u"ELAN"; });
}

bool CheckElanAml(const QString &release, const QList<tCabinetSlot> &cabinetSlots, const QList<tIoDevice> &devices,
    bool vocalaneFound, int slot)
{
    if (!HasElanForRelease24(release, devices, vocalaneFound))
        return false;
    if (slot == 50) // the last one
        return true;

    const auto isAmlInSlot10 = [](const tIoDevice &device) {
        return device.sDevice == u"AML" && leadingNumber(device.sCard) == 10;
    };
    if (slot == 10 && std::ranges::any_of(devices, isAmlInSlot10))
        return false;

    // The server takes two slots. Behind the last slot of a cabinet nothing is listed.
    return checkedItem(cabinetSlots, slot + 1).sSlotKind == SlotText::Free || slot % 10 == 0;
}

QString ExtractPartCode(const QString &text, const QString &word, const PartCodes &codes)
{
    if (!text.startsWith(word))
        return text;
    const qsizetype begin = text.indexOf(codes.PartCodePrefix, word.size());
    return begin >= 0 && text.size() - begin >= 8 ? text.mid(begin) : text;
}

namespace {

/// Release 23 came on both media; systems that read it from a CD have an IOD/UC card.
QString mediaOfRelease23(const QString &surveyFile, const QString &cardCode)
{
    try {
        Database survey = savedSurvey(surveyFile);
        const auto cards =
            survey.query(u"SELECT 1 FROM AllModules JOIN AllUEM ON AllModules.ModuleID = AllUEM.Module_ID "
                         "WHERE AllModules.Type1 = 2 "
                         "OR AllModules.Type1 = 1 AND substr(AllUEM.CardID, 1, ?) = ? COLLATE NOCASE LIMIT 1"_s,
                {cardCode.size(), cardCode});
        return cards.isEmpty() ? u"indeterminate"_s : u"CD ROM"_s;
    } catch (const Error &) {
        return u"indeterminate"_s;
    }
}

}

QString GetInstallMediaKind(const SiteIdentity &site, const DataPaths &paths, const PartCodes &codes)
{
    if (site.glbSysSize != Large)
        return u"N/A"_s;
    if (leadingNumber(site.glbSysGeneric.left(2)) > 33)
        return u"Flash Card"_s;

    const double release = leadingNumber(site.glbReleaseMajor);
    if (release == 23)
        return mediaOfRelease23(paths.glbLayoutDbPath, codes.IodUcCardCode);
    return release < 23 ? u"Floppy Disk"_s : u"CD ROM"_s;
}

QString licenceSystemType(const SiteIdentity &site)
{
    if (site.glbGatewayModules)
        return u"BG3500B"_s;
    if (site.glbSysSize == Large)
        return u"LARGE"_s;
    if (site.glbGatewaySystem == 1 || (site.glbSysSize == Small && site.glbSysModel == QN))
        return u"BG3500TS"_s;
    return u"VELA2C"_s;
}
