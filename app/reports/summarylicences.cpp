/*
 * Makes scripts from the licence rules, runs them and writes the resulting lines into the summary.
 * A clsISMOutput is created for a run over several licences, and shareForSummary must fill its
 * shared data before the first of them. runLicenceRules then loads the rules of one licence,
 * replaces their aliases, generates the script and runs it, and throws at the first step that
 * fails.
 */
#include "app/reports/summarylicences.h"

#include "app/common/referencedata.h"
#include "app/refdata/licencescripts.h"
#include "platform/error/error.h"

using namespace Qt::StringLiterals;

namespace {

// Pairs the method that creates a script with the beginning of the name of the procedure to be run
// in it.
struct Generator {
    QString (clsISMOutput::*create)(int) const;
    QStringView procedure; // the licence's name follows
};

/// By LicenceScript.
constexpr Generator generators[] = {
    {&clsISMOutput::CreateScriptSummary, u"ScriptSummary_"},
    {&clsISMOutput::CreateScriptforACDAST, u"ScriptforACDAST"},
    {&clsISMOutput::CreateScriptZVI, u"ScriptZVI_"},
};

void shareForSummary(const OutputSource &source, clsSharedData &data)
{
    shareLicences(source.site, source.load, source.paths, source.choices, data);
    data.sCurrentReport = u"Summary"_s;
    data.sNotAvailableValue = u"N/A"_s;
    // The same codes as in Rtf::paragraph and Rtf::cells.
    data.rtfEOL = uR"(\par)"_s;
    data.rtfTabChar = uR"(\tab )"_s;
}

/// Of two licences with the same place in the summary the first counts.
QList<int> licencesOf(const QString &category, const QList<std::shared_ptr<clsISM>> &licences)
{
    // A licence is compared with the last one taken, which is enough because the list is in
    // summary order: places 3, 3, 4 give the first and the third.
    QList<int> places;
    for (const int place : licencesInSummaryOrder(licences))
        if (licences[place]->sTypeInSummary == category
            && (places.isEmpty() || licences[places.last()]->iIndexInSummary != licences[place]->iIndexInSummary))
            places.append(place);
    return places;
}

}

void runLicenceRules(clsISMOutput &rules, int place, LicenceScript kind, QObject *stream)
{
    const auto &licence = *static_cast<const clsISM *>(checkedItem(rules.SharedData.colSystemISMs, place));
    if (!rules.getISMOutput(licence.sName))
        throw missingRows({u"ISM_OUTPUT"_s, {{u"ISM"_s, licence.sName}}});
    if (!rules.replaceAlias())
        throw Error::own(0, u"Error while formatting License output (ReplaceAlias() function)"_s);

    // The kind is the index, so generators must keep the order of LicenceScript.
    const Generator &generator = generators[static_cast<int>(kind)];
    const QString procedure = generator.procedure.toString();
    // The generator gets the place counted from 1, while glbISMs counts from 0.
    const QString script = (rules.*generator.create)(place + 1);
    // The name is cut at the underscore: "ScriptSummary_" is reported as CreateScriptSummary().
    if (script.isEmpty())
        throw Error::own(
            0, u"Error while designing the License output (Create%1() function)"_s.arg(procedure.section(u'_', 0, 0)));
    runLicenceScript(script, procedure, licence, rules.SharedData, stream);
}

void writeSummaryLicences(RtfWriter &rtf, const QString &category, const OutputSource &source)
{
    rtf.format(RtfWriter::SubHeading);
    rtf.line(category + u" Licenses:"_s);
    rtf.format(RtfWriter::Body, {3980, 4120, 5000});

    clsISMOutput rules;
    shareForSummary(source, rules.SharedData);
    for (const int place : licencesOf(category, source.site.glbISMs)) {
        const clsISM &licence = *source.site.glbISMs[place];
        if (licence.bAlwaysCalculate)
            runLicenceRules(rules, place, LicenceScript::Summary, &rtf);
        // Read after the rules have run, since they may have set these lines anew. The texts are
        // rich text already and must not be escaped again.
        for (const QString &line : {licence.sLineOutput1, licence.sLineOutput2})
            if (!line.isEmpty())
                rtf.WriteLine(line);
    }
    rtf.line();
}

void calcAcdAstLicences(const OutputSource &source)
{
    clsISMOutput rules;
    shareForSummary(source, rules.SharedData);
    for (const int place : {Licence::AcdAgents, Licence::Ast})
        runLicenceRules(rules, place, LicenceScript::AcdAst);
}
