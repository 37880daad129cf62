#include "scripting/ismoutput.h"

#include "platform/text/text.h"
#include "scripting/licencerules.h"

using namespace Qt::StringLiterals;

namespace {

const QString SummaryMessage = u"Error printing License: Some Licenses may be missing in report"_s;

/// The code that puts a summary line together: label, colon, quantity and remark.
QString summaryLine(const QString &label, const QString &quantity, const QString &comment)
{
    const QString remark = trimBlanks(comment);
    return trimBlanks(label) + u"\" & fromPrjData.rtfTabChar & \":\" & fromPrjData.rtfTabChar & "_s
        + trimBlanks(quantity) + u" & vbTab & \""_s + (remark.isEmpty() ? remark : u'(' + remark + u')')
        + u"\" & fromPrjData.rtfEOL"_s;
}

QStringList summaryLines(const clsISMOutputDetails &rule, int vindex)
{
    const QString line1 = summaryLine(rule.Output_Summary_Text1, rule.Output_Summary_Ref1, rule.Comment);
    const QString line2 = summaryLine(rule.Output_Summary_Text2, rule.Output_Summary_Ref2, rule.Comment);
    const QString commentMark = rule.bVisibleInSummary ? u""_s : u"'"_s; // hidden lines stay, without effect
    QStringList lines;
    if (rule.bVisibleInSummary)
        lines << licenceLine(vindex, u"sLineOutput1 =\""_s + line1) << reportLine(vindex, rule.Output_Summary_Ref1)
              << licenceLine(vindex, u"bVisibleInSummary = True"_s);
    else
        lines << commentMark + licenceLine(vindex, u"sLineOutput1= \""_s + line1);

    // Only allocations change after the first calculation.
    const bool allocated = rule.Output_Summary_Ref1.contains(u"alloc_", Qt::CaseInsensitive);
    lines << licenceLine(vindex, u"bAlwaysCalculate = "_s + (allocated ? u"True"_s : u"False"_s));

    if (rule.bMultiOutput)
        lines << commentMark + licenceLine(vindex, u"sLineOutput2 = \""_s + line2);
    return lines;
}

QStringList orderLines(const clsISMOutputDetails &rule, int vindex)
{
    return {u"      fromPrjTs.WriteLine (\""_s + trimBlanks(rule.Output_ZVI_Text) + u"\" & fromPrjData.rtfTabChar  & "_s
            + trimBlanks(rule.Output_ZVI_Ref) + u')',
        reportLine(vindex, rule.Output_ZVI_Ref)};
}

}

bool clsISMOutput::getISMOutput(const QString &ISM_Name)
{
    return readLicenceRules(SharedData, ISM_Name, m_rules, colAllOutputPerISM);
}

bool clsISMOutput::replaceAlias()
{
    return replaceLicenceAliases(SharedData, m_aliases, colAllOutputPerISM);
}

QString clsISMOutput::CreateScriptSummary(int vindex) const
{
    const auto lines = [&](const clsISMOutputDetails &rule) { return summaryLines(rule, vindex); };
    return licenceScript(u"ScriptSummary_"_s, colAllOutputPerISM, lines, SummaryMessage);
}

QString clsISMOutput::CreateScriptforACDAST(int vindex) const
{
    const auto lines = [&](const clsISMOutputDetails &rule) {
        return QStringList{reportLine(vindex, rule.PlainCalculation)};
    };
    return licenceScript(u"ScriptforACDAST"_s, colAllOutputPerISM, lines, SummaryMessage);
}

QString clsISMOutput::CreateScriptZVI(int vindex) const
{
    const auto lines = [&](const clsISMOutputDetails &rule) { return orderLines(rule, vindex); };
    return licenceScript(u"ScriptZVI_"_s, colAllOutputPerISM, lines, u"Error printing License"_s);
}
