#include "scripting/ismoutputcalcul.h"

#include "scripting/licencerules.h"

using namespace Qt::StringLiterals;

bool clsISMOutputCalcul::getISMOutputCalcul(const QString &ISM_Name)
{
    return readLicenceRules(SharedData, ISM_Name, m_rules, colAllOutputCalculPerISM);
}

bool clsISMOutputCalcul::replaceAlias()
{
    return replaceLicenceAliases(SharedData, m_aliases, colAllOutputCalculPerISM);
}

QString clsISMOutputCalcul::CreateScriptZVI(int vindex) const
{
    const auto lines = [&](const clsISMOutputCalculDetails &rule) {
        return QStringList{reportLine(vindex, rule.Output_ZVI_Ref)};
    };
    return licenceScript(u"ScriptZVI_"_s, colAllOutputCalculPerISM, lines, u"Error calculating License"_s);
}
