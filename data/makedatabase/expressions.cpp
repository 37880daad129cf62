/*
 * Runs the expressions of the licence rules and upgrade routes as small scripts, and collects the
 * cells whose script fails or gives no number where one is needed. clsISMOutput and clsRoute
 * deliver the rules with their alias words replaced; these are matched by index with rowids
 * queried in the same order, so that a fault can name its line. The scripts read a shared data
 * object, and changing it between two tries changes the switch they see. Routes are tried once on
 * one switch, licence rules also in turn for each site and several kinds of switch, with the
 * licences printed and not printed.
 */
#include "data/makedatabase/expressions.h"

#include "app/common/state/licences.h"
#include "platform/boxes/boxes.h"
#include "platform/database/database.h"
#include "platform/error/error.h"
#include "platform/files/files.h"
#include "platform/script/script.h"
#include "platform/text/text.h"
#include "scripting/ismoutput.h"
#include "scripting/route.h"

#include <QRegularExpression>
#include <QSet>
#include <QTemporaryFile>
#include <ranges>

using namespace Qt::StringLiterals;

namespace {

/// Nobody is there to answer a script.
class NoUser : public Dialogs {
public:
    Answer ask(const Box &) override { return Answer::Yes; }
};

// Decides both how codeOf() puts the expression into a script and which results isSound() accepts.
enum class Kind {
    Ordered, ///< a number
    Reported, ///< a number, or "N/A" where the switch lacks the licence
    Shown, ///< anything
    Condition,
    Text, ///< stands between quotation marks in the script, which alias words may close and open again
};

bool isSound(const QString &value, Kind kind)
{
    switch (kind) {
    case Kind::Ordered:
        return isNumeric(value);
    case Kind::Reported:
        return isNumeric(value) || value == u"N/A";
    // For the other kinds it is enough that the script runs; faultOf() looks for leftover alias
    // words in a text by itself.
    default:
        return true;
    }
}

/// A cell, and what the alias words make of it.
struct Expression {
    QString column;
    QString resolved;
    Kind kind;
};

// Sets up one made-up switch, so that the expressions have values to work with. tryEverywhere()
// later overwrites site, region, size, model and release; the rest stays as it is here.
void describe(clsSharedData &data)
{
    data.Sys_Release = 25.4;
    data.Sys_Size = 2;
    data.Sys_Model = 1;
    data.Sys_Generic = u"25"_s;
    data.sSiteLocation = u"France"_s;
    data.sRegion = u"EUROPE"_s;
    data.FBPRelease_Ref = u"1"_s;
    data.sNotAvailableValue = u"0"_s;
    for (QString *allocation :
        {&data.sTNalloc_Analog, &data.sTNalloc_Digital, &data.sTNalloc_CLASS, &data.sSLOTalloc_Analog,
            &data.sSLOTalloc_Digital, &data.sSLOTalloc_CLASS, &data.sISMalloc_ACDAGENT, &data.sISMalloc_AST})
        *allocation = u"16"_s;
}

// Keeps what the tries of one table share: the script host, the object that takes the results, and
// the cells already reported. The host gets a pointer to the data, which must therefore live as
// long as scripts are run.
class Expressions {
public:
    Expressions(const SourceFile &file, Database &rules, const QString &object, clsSharedData &data)
        : m_file(file)
        , m_rules(rules)
    {
        // The licence rules and the routes call the shared data by different names, so the caller
        // gives the name. The name "result" is that used by codeOf().
        m_script.addObject(object, &data);
        m_script.addObject(u"result"_s, &m_result);
    }

    /// Tries the cells of a row.
    void check(int row, const QList<Expression> &expressions)
    {
        for (const Expression &expression : expressions)
            works(row, expression);
    }

    /// Tries one cell, and tells of its first fault.
    bool works(int row, const Expression &expression, const QString &where = {})
    {
        const QString fault = faultOf(expression);
        if (fault.isEmpty())
            return true;
        // A cell may fail for many sites and switches but is reported once, with the place of its
        // first failure. Later failures still return false, as tryInTurn() depends on that.
        if (const std::pair cell(row, expression.column); !m_faulty.contains(cell)) {
            m_faulty.insert(cell);
            m_faults.append(
                cellFault(m_file, row + 1, expression.column, written(row, expression.column), fault + where));
        }
        return false;
    }

    /// Of the condition that was tried last.
    bool holds() const { return m_result.bVisibleInSummary; }

    const QStringList &faults() const { return m_faults; }

private:
    QString faultOf(const Expression &expression)
    {
        // An @ word that is still there has not been replaced. In "a@b" the @ follows a letter, so
        // it doesn't count.
        static const QRegularExpression aliasWord(u"(?<!\\w)@\\w+"_s);
        const auto unknown = aliasWord.match(expression.resolved);
        try {
            m_script.addCode(u"Sub Try()\r\n"_s + codeOf(expression) + u"\r\nEnd Sub\r\n"_s);
            m_script.run(u"Try"_s);
        } catch (const Error &error) {
            // If the script fails and an alias word is left over, naming the word says more than
            // the script's own message.
            return unknown.hasMatch() ? u"there is no word %1"_s.arg(unknown.captured()) : error.description;
        }
        // Between quotation marks an unknown word is plain text and the script runs, so this needs
        // a check of its own.
        if (expression.kind == Kind::Text && unknown.hasMatch())
            return u"there is no word %1"_s.arg(unknown.captured());
        // For a condition, sReported may still hold an earlier result, but isSound() accepts
        // anything for that kind.
        if (!isSound(m_result.sReported, expression.kind))
            return u"it gives \"%1\", which is no number"_s.arg(m_result.sReported);
        return {};
    }

    /// Takes the value as the program does.
    static QString codeOf(const Expression &expression)
    {
        switch (expression.kind) {
        case Kind::Condition:
            // The property only serves to carry the outcome of the condition to holds().
            return u"result.bVisibleInSummary = "_s + expression.resolved;
        case Kind::Text:
            // The resolved text: up to " & fromPrj.X & " users, becomes: result.sReported = "up to
            // " & fromPrj.X & " users". The marks inside it close the text and open it again.
            return u"result.sReported = \""_s + expression.resolved + u'"';
        default:
            return u"result.sReported = "_s + expression.resolved;
        }
    }

    QString written(int row, const QString &column)
    {
        const QString table = QFileInfo(m_file.path).baseName();
        // The row must be a rowid from placesOf(); rows[0] below relies on there being such a row.
        const auto rows = m_rules.query(u"SELECT [%1] FROM [%2] WHERE rowid = ?"_s.arg(column, table), {row});
        return rows[0].value(0).isValid() ? rows[0].value(0).toString() : u"\\N"_s;
    }

    SourceFile m_file;
    Database &m_rules;
    ScriptHost m_script;
    clsISM m_result;
    QSet<std::pair<int, QString>> m_faulty;
    QStringList m_faults;
};

/// What the scripts of a licence use of a rule.
struct LicenceRule {
    int row;
    Expression condition;
    QList<Expression> quantities; ///< that count when the condition holds
    QList<Expression> others;
};

// Collects just the cells that take effect for this rule, so an unused one may hold anything. The
// first quantity must always be a number, while those of Kind::Reported may be N/A.
LicenceRule licenceRule(int row, const clsISMOutputDetails &rule)
{
    LicenceRule cells{row, {u"Condition"_s, rule.Condition, Kind::Condition},
        {{u"ZVIOutput_ref"_s, rule.Output_ZVI_Ref, Kind::Ordered}},
        {{u"ZVIOutput_text"_s, rule.Output_ZVI_Text, Kind::Text}}};
    // The same two licences for which the rules on ISM_OUTPUT demand a PlainCalculation.
    if (QStringList{u"ACD AGENTS"_s, u"AST"_s}.contains(rule.ISM_Name, Qt::CaseInsensitive))
        cells.quantities.append({u"PlainCalculation"_s, rule.PlainCalculation, Kind::Reported});
    if (!rule.bVisibleInSummary)
        return cells;
    cells.quantities.append({u"SummaryOutput_ref1"_s, rule.Output_Summary_Ref1, Kind::Reported});
    cells.others << Expression{u"SummaryOutput_text1"_s, rule.Output_Summary_Text1, Kind::Text}
                 << Expression{u"Comment"_s, rule.Comment, Kind::Text};
    if (rule.bMultiOutput) {
        cells.quantities.append({u"SummaryOutput_ref2"_s, rule.Output_Summary_Ref2, Kind::Shown});
        cells.others.append({u"SummaryOutput_text2"_s, rule.Output_Summary_Text2, Kind::Text});
    }
    return cells;
}

/// The places of the rows in the order in which the generators read them.
QList<Row> placesOf(Database &rules, const QString &condition, const QVariantList &values = {})
{
    // The generators' lists hold no rowids, so this order must stay the same as theirs, or faults
    // would be told for the wrong rows. Equal priorities are settled by rowid. The condition is a
    // table name, with or without a WHERE clause.
    return rules.query(u"SELECT rowid FROM %1 ORDER BY Priority DESC, rowid"_s.arg(condition), values);
}

using Licences = QList<std::shared_ptr<clsISM>>;

/// Blanks around a number don't count, but they show where texts have been joined.
void describe(const Licences &licences, bool arePrinted)
{
    for (const auto &licence : licences) {
        // The three numbers fit together: 120 in all, 100 used, 20 left. N/A stands for a licence
        // that isn't printed.
        licence->sTotal = arePrinted ? u" 120 "_s : u"N/A"_s;
        licence->sUsed = arePrinted ? u" 100 "_s : u"N/A"_s;
        licence->sLeft = arePrinted ? u" 20 "_s : u"N/A"_s;
        licence->sReported = u"120"_s;
    }
}

/// The rules of each licence, the first to be tried first.
QList<QList<LicenceRule>> rulesOf(const Licences &licences, clsISMOutput &output, Database &rules)
{
    QList<QList<LicenceRule>> all;
    for (const auto &licence : licences) {
        if (!output.getISMOutput(licence->sName) || !output.replaceAlias())
            continue; // it has no rules
        const QList<Row> places = placesOf(rules, u"ISM_OUTPUT WHERE ISM = ?"_s, {licence->sName});
        all.emplaceBack();
        for (qsizetype i = 0; i < places.size(); ++i)
            all.last().append(licenceRule(places[i].value(0).toInt(), output.colAllOutputPerISM[i]));
    }
    return all;
}

/// Does what the program does: the first rule whose condition holds gives the quantities.
void tryInTurn(Expressions &expressions, const QList<LicenceRule> &rules, const QString &where)
{
    for (const LicenceRule &rule : rules) {
        // When a condition can't be worked out, it is unknown whether the later rules would be
        // reached, so the licence ends here.
        if (!expressions.works(rule.row, rule.condition, where))
            return;
        if (!expressions.holds())
            continue;
        for (const Expression &quantity : rule.quantities)
            expressions.works(rule.row, quantity, where);
        return;
    }
}

struct SwitchKind {
    qint16 size;
    qint16 model;
    double release;
};

// Each pairing of size and model occurs at least once. With 5 sites, one call of tryEverywhere()
// goes through 5 * 6 = 30 switches.
constexpr SwitchKind switchKinds[] = {{1, 1, 18}, {2, 1, 24.1}, {1, 1, 25.3}, {2, 1, 25.4}, {1, 2, 27.5}, {2, 2, 30}};

void tryEverywhere(Expressions &expressions, const QList<QList<LicenceRule>> &licences, const QList<Row> &sites,
    const QString &printed, clsSharedData &data)
{
    for (const Row &site : sites) {
        // The scripts read this very object, so assigning to it is all that is needed before the
        // next try.
        data.sSiteLocation = site.text(u"SITE"_s);
        data.sRegion = site.text(u"REGION"_s);
        for (const auto &[size, model, release] : switchKinds) {
            data.Sys_Size = size;
            data.Sys_Model = model;
            data.Sys_Release = release;
            const QString where =
                u" (site %1, release %2, licence %3)"_s.arg(data.sSiteLocation, numberText(release), printed);
            for (const QList<LicenceRule> &rules : licences)
                tryInTurn(expressions, rules, where);
        }
    }
}

QStringList brokenLicenceRules(
    const SourceFile &file, Database &rules, const DatabaseSource &source, const QString &path, const QList<Row> &sites)
{
    const Licences licences = makeLicences({});
    clsISMOutput output;
    clsSharedData &data = output.SharedData;
    data.sDatabaseName = path;
    data.sDatabasePass = source.password;
    // Only plain pointers are handed over; the list of licences above keeps the objects alive
    // until the function ends.
    for (const auto &licence : licences)
        data.colSystemISMs.append(licence.get());
    describe(data);
    describe(licences, true);

    Expressions expressions(file, rules, u"fromPrjData"_s, data);
    const auto all = rulesOf(licences, output, rules);
    for (const LicenceRule &rule : all | std::views::join) // also those that apply nowhere below
        expressions.check(rule.row, QList{rule.condition} + rule.quantities + rule.others);
    tryEverywhere(expressions, all, sites, u"printed"_s, data);
    // Changes the licence objects that the data already points to, so the second round sees N/A
    // everywhere.
    describe(licences, false);
    tryEverywhere(expressions, all, sites, u"not printed"_s, data);
    return expressions.faults();
}

// LD22, a key of a second question and an empty target are no releases, so expressionsOf() leaves
// out their GoToFBP and Operation cells.
bool isRelease(const QString &target)
{
    return !target.isEmpty() && target != u"LD22" && !target.startsWith(u"subcondition", Qt::CaseInsensitive);
}

QList<Expression> expressionsOf(const clsRouteDetails &route)
{
    QList<Expression> expressions{{u"Question"_s, route.Question, Kind::Text}};
    // Such a condition is a key that Target2 of another route refers to, and no script.
    if (!route.Condition.startsWith(u"subcondition", Qt::CaseInsensitive))
        expressions << Expression{u"Condition"_s, route.Condition, Kind::Condition};
    if (isRelease(route.Target1))
        expressions << Expression{u"GoToFBP1"_s, route.GoToFBP1, Kind::Condition}
                    << Expression{u"Operation1"_s, route.Operation1, Kind::Text};
    if (isRelease(route.Target2))
        expressions << Expression{u"GoToFBP2"_s, route.GoToFBP2, Kind::Condition}
                    << Expression{u"Operation2"_s, route.Operation2, Kind::Text};
    return expressions;
}

QStringList brokenRoutes(const SourceFile &file, Database &rules, const DatabaseSource &source, const QString &path)
{
    QTemporaryFile licencePrint; // some conditions read it
    if (!licencePrint.open())
        throw Error::ofFile(Error::PermissionDenied, licencePrint.fileTemplate());
    writeAll(licencePrint, "REQ SLT\r\nREQ END\r\n");
    // The file is read by its name, so the text must have left the buffer before the first try. It
    // is deleted together with licencePrint.
    licencePrint.flush();

    clsRoute routes;
    routes.SharedData.sDatabaseName = path;
    routes.SharedData.sDatabasePass = source.password;
    routes.SharedData.LOGFilename = licencePrint.fileName();
    describe(routes.SharedData);
    if (!routes.getRoutes() || !routes.replaceAlias())
        return {file.shown + u": there are no routes"_s};

    Expressions expressions(file, rules, u"fromPrj"_s, routes.SharedData);
    const QList<Row> places = placesOf(rules, u"UPG_ROUTES"_s);
    for (qsizetype i = 0; i < places.size(); ++i)
        expressions.check(places[i].value(0).toInt(), expressionsOf(routes.colAllRoutes[i]));
    return expressions.faults();
}

}

QList<QStringList> brokenExpressions(
    const Sources &sources, const QList<DatabaseSource> &databases, const QString &folder)
{
    NoUser noUser;
    setDialogs(&noUser);
    const auto pathOf = [&](const DatabaseSource &database) { return folder + u'/' + database.name + u".mdb"_s; };
    // The order of the list matters: CTRY_SITE is in the first database, the rules and routes in
    // the second.
    const DatabaseSource &main = databases[0];
    const DatabaseSource &source = databases[1];
    const QString path = pathOf(source);
    const auto sites = Database(pathOf(main), main.password).query(u"SELECT SITE, REGION FROM CTRY_SITE"_s);
    const auto rulesWith = [&](const QString &words, const QString &table) {
        // A fault can come from the rule or from an alias word put into it, so blamed() gets both
        // files.
        return blamed(sources[u"%1/%2.tsv"_s.arg(source.name, table)], sources[u"%1/%2.tsv"_s.arg(source.name, words)]);
    };
    Database rules(path, source.password);
    const QList<QStringList> faults{
        brokenLicenceRules(rulesWith(u"ALIAS_OUTPUT_ISM"_s, u"ISM_OUTPUT"_s), rules, source, path, sites),
        brokenRoutes(rulesWith(u"ALIAS_UPGRADE_ROUTES"_s, u"UPG_ROUTES"_s), rules, source, path)};
    setDialogs(nullptr);
    return faults;
}
