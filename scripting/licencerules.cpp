#include "scripting/licencerules.h"

#include "platform/script/script.h"
#include "platform/text/text.h"
#include "scripting/ruletables.h"
#include "scripting/shareddata.h"

using namespace Qt::StringLiterals;

namespace {

const QString NoExpression = u"\"-\""_s;

QString writtenText(const Row &row, const QString &column)
{
    return row.isNull(column) ? NoExpression : row.text(column);
}

/// An empty cell is no expression either.
QString expression(const Row &row, const QString &column)
{
    return trimBlanks(row.text(column)).isEmpty() ? NoExpression : row.text(column);
}

clsISMOutputDetails licenceRule(const Row &row)
{
    clsISMOutputDetails rule{
        .ISM_Name = row.text(u"ISM"_s),
        .Condition = writtenText(row, u"Condition"_s),
        .Output_ZVI_Text = writtenText(row, u"ZVIOutput_text"_s),
        .Output_ZVI_Ref = expression(row, u"ZVIOutput_ref"_s),
        .Output_Summary_Text1 = writtenText(row, u"SummaryOutput_text1"_s),
        .Output_Summary_Ref1 = expression(row, u"SummaryOutput_ref1"_s),
        .Output_Summary_Text2 = writtenText(row, u"SummaryOutput_text2"_s),
        .Output_Summary_Ref2 = expression(row, u"SummaryOutput_ref2"_s),
        .PlainCalculation = expression(row, u"PlainCalculation"_s),
        .Comment = row.text(u"Comment"_s),
        .bVisibleInSummary = row.value(u"VisibleInSummary"_s).toBool(),
    };
    rule.bMultiOutput =
        trimBlanks(rule.Output_Summary_Ref1) != NoExpression && trimBlanks(rule.Output_Summary_Ref2) != NoExpression;
    return rule;
}

QStringList licenceNames(const clsSharedData &data)
{
    QStringList names;
    for (QObject *licence : data.colSystemISMs)
        names.append(member(licence, u"sName"_s).toString().toUpper());
    return names;
}

/// Words that stand for a licence's place, counted from 1. One that the system lacks gets the place behind the last.
QList<AliasWord> placeWords(const QStringList &licences, const QString &current)
{
    const qsizetype currentPlace = licences.indexOf(current.toUpper());
    if (currentPlace < 0)
        throw Error::own(444, u"License not found"_s);

    const auto place = [&](const QString &licence) {
        const qsizetype found = licences.indexOf(licence);
        return QString::number((found < 0 ? licences.size() : found) + 1);
    };
    return {{u"currentSLTIndex"_s, QString::number(currentPlace + 1)},
        {u"SLTIndexForWirelessVisitors"_s, place(u"WIRELESS VISITORS"_s)},
        {u"SLTIndexForDECTVisitors"_s, place(u"DECT VISITOR USER"_s)},
        {u"SLTIndexForACDAGENT"_s, place(u"ACD AGENTS"_s)}};
}

QList<AliasWord> columnWords(const clsSharedData &data, LicenceAliases &aliases, const QString &column)
{
    const std::pair key(data.sDatabaseName, column);
    if (!aliases.contains(key))
        aliases.insert(key, readAliases(data, u"ALIAS_OUTPUT_ISM"_s, column));
    return aliases.value(key);
}

/// Each alias word may bring place words, which are replaced before the next one is looked for.
/// Those of the text itself go with the first.
QString resolved(QString text, const QList<AliasWord> &words, const QList<AliasWord> &places)
{
    for (const AliasWord &alias : words)
        if (&alias == &words.first() || text.contains(alias.word))
            text = replaced(replaceAll(text, alias.word, alias.by), places);
    return text;
}

}

QString licenceProcedure(const QString &prefix, const QString &licence)
{
    return prefix + replaceAll(replaceAll(licence, u" "_s, {}), u"."_s, {});
}

bool readLicenceRules(
    const clsSharedData &data, const QString &licence, LicenceRules &all, QList<clsISMOutputDetails> &rules)
{
    rules.clear();
    return succeeds([&] {
        if (all.isEmpty())
            for (const Row &row : readRules(data, u"SELECT * FROM ISM_OUTPUT ORDER BY Priority DESC, rowid"_s))
                all[row.text(u"ISM"_s).toUpper()].append(licenceRule(row));
        rules = all.value(licence.toUpper());
    }) && !rules.isEmpty();
}

bool replaceLicenceAliases(const clsSharedData &data, LicenceAliases &aliases, QList<clsISMOutputDetails> &rules)
{
    return succeeds([&] {
        const auto places = placeWords(licenceNames(data), checkedItem(rules, 0).ISM_Name);
        const auto conditionWords = columnWords(data, aliases, u"Condition"_s);
        const auto orderWords = columnWords(data, aliases, u"ZVIOutput_ref"_s);
        const auto summaryWords = columnWords(data, aliases, u"SummaryOutput_ref1"_s);
        const auto secondWords = columnWords(data, aliases, u"SummaryOutput_ref2"_s);
        for (clsISMOutputDetails &rule : rules) {
            rule.Condition = resolved(rule.Condition, conditionWords, places);
            rule.Output_ZVI_Ref = resolved(rule.Output_ZVI_Ref, orderWords, places);
            rule.Output_Summary_Ref1 = resolved(rule.Output_Summary_Ref1, summaryWords, places);
            rule.Output_Summary_Ref2 = resolved(rule.Output_Summary_Ref2, secondWords, places);
            rule.PlainCalculation = resolved(rule.PlainCalculation, summaryWords, places);
        }
    });
}

QString licenceScript(
    const QString &prefix, const QList<clsISMOutputDetails> &rules, const RuleLines &linesOf, const QString &message)
{
    if (rules.isEmpty())
        return {};
    QStringList lines{u"Dim i, j"_s, u"Dim vOut"_s, u"Title = \"title of the programm\""_s};
    for (const clsISMOutputDetails &rule : rules) {
        lines += conditionLine(&rule == &rules.first(), rule.Condition);
        lines += linesOf(rule);
    }
    return procedureText(licenceProcedure(prefix, rules.first().ISM_Name), lines, message);
}

QString licenceLine(int vindex, const QString &code)
{
    return u"      fromPrjData.colSystemISMs("_s + QString::number(vindex) + u")."_s + code;
}

QString reportLine(int vindex, const QString &quantity)
{
    return licenceLine(vindex, u"sReported = "_s + trimBlanks(quantity));
}
