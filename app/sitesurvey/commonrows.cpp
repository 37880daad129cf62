#include "app/sitesurvey/commonrows.h"

#include "app/common/referencedata.h"
#include "app/common/state/codes.h"
#include "app/common/state/generics.h"
#include "app/refdata/predicates.h"
#include "BFLAYOUT/survey/codes.h"
#include "platform/text/text.h"

#include <QSet>

using namespace Qt::StringLiterals;

namespace {

QString wordAt(const QString &text, int index)
{
    return text.split(u' ', Qt::SkipEmptyParts).value(index);
}

/// Row, column or tier, which the location names in this order.
double coordinate(const clsIPNetworkComponent &component, int index)
{
    const QString word = wordAt(component.HW_Location, index);
    return isNumeric(word) ? toNumber(word) : 0;
}

QString orBlank(const QString &text)
{
    return text.isEmpty() ? u" "_s : text;
}

QString applicationFlags(const QStringList &applications)
{
    QString flags(9, u'X');
    for (const auto &[place, name] : Survey::Applications)
        if (applications.contains(name))
            flags[place] = u'Y';
    return flags;
}

}

void writeSystemProfile(SurveyWriter &survey, const Program &program)
{
    const LoadedSite &site = program.site;
    const QStringList version = program.state.glbVersion.split(u'.');
    survey.insert(u"SystemProfile"_s,
        recordItems({
            {"SystemName", site.glbSysType},
            {"SystemModel", site.glbSysModel},
            {"SystemSize", site.glbSysSize},
            {"SystemID", isKnownBySerialNo(program.load) ? site.glbSerialNo : site.glbSiteId},
            {"DB_version1", leadingNumber(version.value(0))},
            {"DB_version2", leadingNumber(version.value(1))},
            {"DB_version3", leadingNumber(version.value(2))},
        }));
}

void writeSuperloop(SurveyWriter &survey, int number, bool isBlocking)
{
    survey.insert(u"AllSLoops"_s,
        recordItems({{"SUPL_NO", u"%1"_s.arg(number, 3, 10, QChar(u'0'))}, {"Blocking", int(isBlocking)}}));
}

void copyCardCrossReference(SurveyWriter &survey, const DataPaths &paths)
{
    const auto rows = requiredRows(
        referenceDatabase(paths.glbMainDbPath), u"ZV_MNE, IPE_shelf, Eng_Code"_s, {u"CROSSREF_MNE_ENGCODE"_s, {}});
    QSet<QString> copied; // of a mnemonic that is listed twice the first row counts
    for (const Row &row : rows) {
        const QString mnemonic = row.text(u"ZV_MNE"_s);
        if (copied.contains(mnemonic.toUpper()))
            continue;
        copied.insert(mnemonic.toUpper());
        survey.insert(u"CROSSREF_MNE_ENGCODE"_s,
            recordItems({
                {"ZV_MNE", mnemonic},
                {"IPE_shelf", row.text(u"IPE_shelf"_s)},
                {"Eng_Code", row.text(u"Eng_Code"_s)},
            }));
    }
}

void writeNetworkEquipment(SurveyWriter &survey, const LoadedSite &site)
{
    const bool isDravona = site.glbSysModel == Z1;
    if (isDravona && !site.glbIpServersPresent.serverFound)
        return;
    const bool namesApplications = isDravona || site.glbSysSize == Large;

    int id = 0;
    for (const auto &component : site.glbIpComponents)
        survey.insert(u"NtwkEquipment"_s,
            recordItems({
                {"EQUIPT_ID", id++},
                {"TYPE", 1},
                {"Row", coordinate(*component, 0)},
                {"Col", coordinate(*component, 1)},
                {"Tier", coordinate(*component, 2)},
                {"EngCode", orBlank(trimBlanks(component->HW_EngCode).left(8))},
                {"Model", isDravona ? trimBlanks(component->SVR) : orBlank(trimBlanks(component->HW_Type))},
                {"StatusUP", int(component->PBXLINK_STATEUP)},
                {"IPAddress", trimBlanks(component->ELANIP)},
                {"Memory", leadingNumber(wordAt(component->HW_Memory, 0))},
                {"Disk", leadingNumber(wordAt(component->HW_Disk, 0))},
                {"APPS", applicationFlags(namesApplications ? component->APPS : QStringList())},
                {"Hostname", trimBlanks(component->HOSTNAME)},
            }));
}

void writeLicences(SurveyWriter &survey, const SiteLicences &site)
{
    for (const auto &licence : site.glbISMs)
        survey.insert(u"Licenses"_s,
            recordItems({
                {"NAME", licence->sName},
                {"TYPE", licence->sTypeInSummary},
                {"USED", licence->sUsed},
                {"TOTAL", licence->sTotal},
                {"PECCODE", licence->sPecCode},
            }));
}

bool isHardwareKnown(const Program &program)
{
    const LoadedSite &site = program.site;
    return HasEquipmentSections(site) && !IsType21OnGeneric10_15_20(site.glbSysType, site.glbSysGeneric, program.codes)
        && listsEquipment(site.glbSysGeneric);
}
