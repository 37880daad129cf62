#include "scripting/calculism.h"

#include "app/common/state/codes.h"
#include "app/common/state/regions.h"
#include "scripting/ruletables.h"

using namespace Qt::StringLiterals;

namespace {

QString quantityText(int quantity)
{
    return (quantity < 0 ? u""_s : u" "_s) + QString::number(quantity);
}

bool sparesUnconfiguredUnits(const clsSharedData &data)
{
    return isLicensedByTns(data.sRegion, data.sSiteLocation, data.Sys_Size == Small, data.Sys_Release);
}

}

QString clsCalculISM::calculateInternet() const
{
    return quantityText(SharedData.i_IP_set);
}

QString clsCalculISM::calculateVisitor() const
{
    return quantityText(SharedData.i_wireless_visitors);
}

QString clsCalculISM::calculateClass() const
{
    return quantityText(SharedData.i_class_sets);
}

QString clsCalculISM::calculateWireless() const
{
    const clsSharedData &data = SharedData;
    const bool isSmallCanadian = data.sSiteLocation == u"Canada" && data.Sys_Size == Small; // of any release
    const bool spared = sparesUnconfiguredUnits(data) || isSmallCanadian;
    return quantityText(data.i_analogue_wireless_sets + data.i_DCS_wireless_set + (spared ? 0 : data.i_unconfig_Wrls));
}

QString clsCalculISM::calculateACD_Agent() const
{
    const clsSharedData &data = SharedData;
    return quantityText(
        data.i_acd_analogue_set + data.i_acd_digital_set + data.i_acd_IP_set - data.i_mail_agent - data.i_pilot_agent);
}

qint32 clsCalculISM::calculateAnalog() const
{
    const clsSharedData &data = SharedData;
    return data.i_analogue_set + data.i_acd_analogue_set
        + (sparesUnconfiguredUnits(data) ? 0 : data.i_unconfig_units500) - data.i_class_sets
        - data.i_analog_phantom_port;
}

qint32 clsCalculISM::calculateDigital() const
{
    const clsSharedData &data = SharedData;
    return data.i_digital_voice_set + data.i_acd_digital_set
        + (sparesUnconfiguredUnits(data) ? 0 : data.i_unconfig_units2000) - data.i_digital_phantom_port
        - data.i_mail_agent - data.i_pilot_agent;
}

bool clsCalculISM::getCalculISM()
{
    return succeeds([this] {
        const QString sql = u"SELECT Condition, ISM_NAME, EXPRESSION FROM CALCUL_ISM ORDER BY Priority, rowid"_s;
        for (const Row &row : readRules(SharedData, sql))
            colAllCalculISMs.append({.ISM_Name = row.text(u"ISM_NAME"_s),
                .Expression = row.text(u"EXPRESSION"_s),
                .Condition = row.text(u"Condition"_s)});
    });
}

bool clsCalculISM::replaceAlias()
{
    return succeeds([this] {
        const auto words = readAliases(SharedData, u"ALIAS_CALCULS_ISM"_s, u"EXPRESSION"_s);
        for (clsCalculISMDetails &rule : colAllCalculISMs)
            rule.Expression = replaced(rule.Expression, words);
    });
}
