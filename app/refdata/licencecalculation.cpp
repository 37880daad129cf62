#include "app/refdata/licencecalculation.h"

#include "app/common/errors.h"
#include "app/common/outcome.h"
#include "app/common/referencedata.h"
#include "app/common/showfailure.h"
#include "app/refdata/licencescripts.h"
#include "app/refdata/predicates.h"
#include "platform/boxes/boxes.h"
#include "platform/text/text.h"
#include "scripting/calculism.h"
#include "scripting/ismoutputcalcul.h"

using namespace Qt::StringLiterals;

namespace {

constexpr std::pair<Licence::Position, QString SiteLicences::*> calculatedLicences[] = {
    {Licence::DigitalTelephones, &SiteLicences::glbCalcDigital},
    {Licence::DigitalTelephonesTotal, &SiteLicences::glbCalcDigital},
    {Licence::AnalogueTelephones, &SiteLicences::glbCalcAnalog},
    {Licence::AnalogueTelephonesTotal, &SiteLicences::glbCalcAnalog},
    {Licence::AcdAgents, &SiteLicences::glbCalcAcdAgent},
    {Licence::WirelessTelephones, &SiteLicences::glbCalcWireless},
    {Licence::DectUsers, &SiteLicences::glbCalcWireless},
    {Licence::ClassTelephones, &SiteLicences::glbCalcClass},
    {Licence::ClassTelephonesTotal, &SiteLicences::glbCalcClass},
    {Licence::WirelessVisitors, &SiteLicences::glbCalcVisitor},
    {Licence::DectVisitorUser, &SiteLicences::glbCalcVisitor},
    {Licence::InternetTelephones, &SiteLicences::glbCalcInternet},
};

/// Messaging ports count as licences in use: with a wrong number of them too few are left for telephones and agents.
QString negativeText(const QString &name, const QString &nameInSentence, int messagingPorts)
{
    if (messagingPorts < 1)
        return u"ERROR: %1 License value is negative. \r"
               "Please contact your Local Zarvello support\r"
               "%1 License value is forced to 0"_s.arg(name);
    return u"ERROR:   Calculated %1 License value is negative\r\r"
           "The %2 License value calculated is negative due to the Vocalane port value entered.\r"
           "Please ensure that the number of Vocalane ports entered is correct.\r"
           "If the Vocalane port value is not changed,  then the %1 License value will be set to 0."_s.arg(
               name, nameInSentence);
}

void calculate(const LoadState &load, LoadedSite &site)
{
    clsCalculISM formulas;
    shareSets(site, load, formulas.SharedData);
    const auto isWrong = [&](const QString &quantity) { return load.isUpgrade() && leadingNumber(quantity) < 0; };
    const auto forceToZero = [&](QString &quantity, const QString &name, const QString &nameInSentence) {
        dialogs().ask({.text = negativeText(name, nameInSentence, site.glbPilotAgents), .icon = Icon::Exclamation});
        quantity = u"0"_s;
    };

    site.glbCalcDigital = QString::number(formulas.calculateDigital());
    if (isWrong(site.glbCalcDigital))
        forceToZero(site.glbCalcDigital, u"Digital"_s, u"digital"_s);

    site.glbCalcAnalog = QString::number(formulas.calculateAnalog());
    if (isWrong(site.glbCalcAnalog))
        throw Error(0,
            u"Calculated Analog wired for value is negative.\r"
            "Zarvello has detected excess set counts and/or phantom port counts\r"
            "which will affect the license values calculated for this upgrade.\r"
            "Ensure that the phantom port and set counts in the LD 81 CNT table\r"
            "from the Summary Report are correct."_s);

    site.glbCalcAcdAgent = formulas.calculateACD_Agent();
    if (isWrong(site.glbCalcAcdAgent))
        forceToZero(site.glbCalcAcdAgent, u"ACD Agent"_s, u"ACD Agent"_s);

    site.glbCalcWireless = formulas.calculateWireless();
    site.glbCalcClass = formulas.calculateClass();
    site.glbCalcVisitor = formulas.calculateVisitor();
    site.glbCalcInternet = formulas.calculateInternet();
}

}

void CalculateLicences(const LoadState &load, LoadedSite &site)
{
    showAndPassOn([&] {
        underNumber(513, [&] {
            calculate(load, site);
            for (const auto &[licence, quantity] : calculatedLicences)
                checkedItem(site.glbISMs, licence)->lgCalculated = toInt32(leadingNumber(site.*quantity));
            checkedItem(site.glbISMs, Licence::VqtIsdnTrunks)->lgCalculated = site.glbVqtTrunkPorts;
        });
    });
}

int calculateAnalogISM(const LoadState &load, const LoadedSite &site)
{
    try {
        clsCalculISM formulas;
        shareSets(site, load, formulas.SharedData);
        formulas.SharedData.i_class_sets = 0;
        return toInt16(formulas.calculateAnalog());
    } catch (const Error &failure) {
        dialogs().ask({.text = u"An error occured during the Analog License calculation\r"_s + failure.description,
            .icon = Icon::Exclamation});
        return 0;
    }
}

void BuildLicenceOutput(const LoadState &load, const DataPaths &paths, const RepackChoices &choices, LoadedSite &site)
{
    for (const auto &licence : site.glbISMs)
        if (licence->bAlwaysCalculate)
            licence->sReported.clear();

    clsISMOutputCalcul rules;
    shareLicences(site, load, paths, choices, rules.SharedData);
    shareOrderFormat(rules.SharedData);
    for (const int place : licencesInSummaryOrder(site.glbISMs)) {
        const clsISM &licence = *site.glbISMs[place];
        if (!licence.bAlwaysCalculate)
            continue;
        if (!rules.getISMOutputCalcul(licence.sName))
            throw missingRows({u"ISM_OUTPUT"_s, {{u"ISM"_s, licence.sName}}});
        if (!rules.replaceAlias())
            throw Error::own(0, u"Error while formatting License output (ReplaceAlias() function)"_s);
        const QString script = rules.CreateScriptZVI(place + 1);
        if (script.isEmpty())
            throw Error::own(0, u"Error while creating the License output of "_s + licence.sName);
        runLicenceScript(script, u"ScriptZVI_"_s, licence, rules.SharedData);
    }
}

namespace {

/// A release without a limit of its own has the largest of all releases.
int licenceLimit(const Database &database, const QString &release, const QString &systemType, const QString &licence)
{
    TableRows rows{u"ISM_DEFAULT"_s,
        {{u"TARGET_SYSTEM_TYPE"_s, systemType}, {u"ISM_NAME"_s, licence}, {u"TARGET_RELEASE"_s, release}}};
    const QString column = u"MAX_LIMIT"_s;
    QList<Row> limits = requiredRows(database, column, rows).first(1);
    if (limits.first().text(column) == u"N/A") {
        rows.key.removeLast();
        limits = requiredRows(database, column, rows);
    }

    int largest = 0;
    for (const Row &limit : std::as_const(limits))
        largest = std::max(largest, toInt16(leadingNumber(limit.text(column))));
    return largest;
}

QList<LicenceExcess> findExcesses(const QString &release, const DataPaths &paths, const LoadedSite &site)
{
    const Database database = referenceDatabase(paths.glbScriptsDbPath);
    const QString systemType = licenceSystemType(site);
    QList<LicenceExcess> excesses;
    for (const auto &licence : site.glbISMs) {
        if (!licence->bVisibleInSummary)
            continue;
        const int limit = licenceLimit(database, release, systemType, licence->sName);
        if (leadingNumber(licence->sReported) > limit)
            excesses.append({licence->sName, limit, licence->sReported});
    }
    return excesses;
}

}

QList<LicenceExcess> CheckIsmLimits(const LoadState &load, const DataPaths &paths, const LoadedSite &site)
{
    return showAndPassOn([&] {
        try {
            return findExcesses(load.glbTargetRelease, paths, site);
        } catch (const Error &failure) {
            if (failure.cause != Error::Cause::Table)
                throw;
            throw Error::own(Outcome::LimitsRefused, obstacleOf(failure, load));
        }
    });
}
