#include "data/makedatabase/expressions.h"

#include "app/common/state/licences.h"
#include "platform/boxes/boxes.h"
#include "platform/database/database.h"
#include "platform/error/error.h"
#include "platform/files/files.h"
#include "platform/script/script.h"
#include "scripting/ismoutput.h"
#include "scripting/route.h"

#include <QRegularExpression>
#include <QTemporaryFile>

using namespace Qt::StringLiterals;

namespace {

/// Nobody is there to answer a script.
class NoUser : public Dialogs {
public:
    Answer ask(const Box &) override { return Answer::Yes; }
};

enum class Kind {
    Value,
    Condition,
    Text, ///< stands between quotation marks in the script, which alias words may close and open again
};

/// A cell, and what the alias words make of it.
struct Expression {
    QString column;
    QString resolved;
    Kind kind;
};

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

class Expressions {
public:
    Expressions(const SourceFile &file, Database &rules, const QString &object, clsSharedData &data)
        : m_file(file)
        , m_rules(rules)
    {
        m_script.addObject(object, &data);
    }

    /// Tries the cells of a row.
    void check(int row, const QList<Expression> &expressions)
    {
        for (const Expression &expression : expressions)
            if (const QString fault = faultOf(expression); !fault.isEmpty())
                m_faults.append(cellFault(m_file, row + 1, expression.column, written(row, expression.column), fault));
    }

    const QStringList &faults() const { return m_faults; }

private:
    QString faultOf(const Expression &expression)
    {
        static const QRegularExpression aliasWord(u"(?<!\\w)@\\w+"_s);
        const auto unknown = aliasWord.match(expression.resolved);
        try {
            m_script.addCode(u"Sub Try()\r\n"_s + codeOf(expression) + u"\r\nEnd Sub\r\n"_s);
            m_script.run(u"Try"_s);
        } catch (const Error &error) {
            return unknown.hasMatch() ? u"there is no word %1"_s.arg(unknown.captured()) : error.description;
        }
        return expression.kind == Kind::Text && unknown.hasMatch() ? u"there is no word %1"_s.arg(unknown.captured())
                                                                   : QString();
    }

    static QString codeOf(const Expression &expression)
    {
        switch (expression.kind) {
        case Kind::Condition:
            return u"If "_s + expression.resolved + u" Then\r\nEnd If"_s;
        case Kind::Text:
            return u"result = \""_s + expression.resolved + u'"';
        default:
            return u"result = "_s + expression.resolved;
        }
    }

    QString written(int row, const QString &column)
    {
        const QString table = QFileInfo(m_file.path).baseName();
        const auto rows = m_rules.query(u"SELECT [%1] FROM [%2] WHERE rowid = ?"_s.arg(column, table), {row});
        return rows[0].value(0).isValid() ? rows[0].value(0).toString() : u"\\N"_s;
    }

    SourceFile m_file;
    Database &m_rules;
    ScriptHost m_script;
    QStringList m_faults;
};

/// What the scripts of a licence use of a rule.
QList<Expression> expressionsOf(const clsISMOutputDetails &rule)
{
    QList<Expression> expressions{
        {u"Condition"_s, rule.Condition, Kind::Condition},
        {u"ZVIOutput_text"_s, rule.Output_ZVI_Text, Kind::Text},
        {u"ZVIOutput_ref"_s, rule.Output_ZVI_Ref, Kind::Value},
        {u"SummaryOutput_ref1"_s, rule.Output_Summary_Ref1, Kind::Value},
        {u"PlainCalculation"_s, rule.PlainCalculation, Kind::Value},
    };
    if (rule.bVisibleInSummary)
        expressions << Expression{u"SummaryOutput_text1"_s, rule.Output_Summary_Text1, Kind::Text}
                    << Expression{u"Comment"_s, rule.Comment, Kind::Text};
    if (rule.bVisibleInSummary && rule.bMultiOutput)
        expressions << Expression{u"SummaryOutput_text2"_s, rule.Output_Summary_Text2, Kind::Text}
                    << Expression{u"SummaryOutput_ref2"_s, rule.Output_Summary_Ref2, Kind::Value};
    return expressions;
}

/// The places of the rows in the order in which the generators read them.
QList<Row> placesOf(Database &rules, const QString &condition, const QVariantList &values = {})
{
    return rules.query(u"SELECT rowid FROM %1 ORDER BY Priority DESC, rowid"_s.arg(condition), values);
}

QStringList brokenLicenceRules(
    const SourceFile &file, Database &rules, const DatabaseSource &source, const QString &path)
{
    clsISMOutput output;
    output.SharedData.sDatabaseName = path;
    output.SharedData.sDatabasePass = source.password;
    describe(output.SharedData);
    const auto licences = makeLicences({});
    for (const auto &licence : licences) {
        licence->sTotal = licence->sReported = u"120"_s;
        licence->sUsed = u"100"_s;
        licence->sLeft = u"20"_s;
        output.SharedData.colSystemISMs.append(licence.get());
    }

    Expressions expressions(file, rules, u"fromPrjData"_s, output.SharedData);
    for (const auto &licence : licences) {
        if (!output.getISMOutput(licence->sName) || !output.replaceAlias())
            continue; // it has no rules
        const QList<Row> places = placesOf(rules, u"ISM_OUTPUT WHERE ISM = ?"_s, {licence->sName});
        for (qsizetype i = 0; i < places.size(); ++i)
            expressions.check(places[i].value(0).toInt(), expressionsOf(output.colAllOutputPerISM[i]));
    }
    return expressions.faults();
}

bool isRelease(const QString &target)
{
    return !target.isEmpty() && target != u"LD22" && !target.startsWith(u"subcondition", Qt::CaseInsensitive);
}

QList<Expression> expressionsOf(const clsRouteDetails &route)
{
    QList<Expression> expressions{{u"Question"_s, route.Question, Kind::Text}};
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

QStringList brokenExpressions(const Sources &sources, const DatabaseSource &source, const QString &folder)
{
    NoUser noUser;
    setDialogs(&noUser);
    const QString path = folder + u'/' + source.name + u".mdb"_s;
    Database rules(path, source.password);
    QStringList faults;
    addFaults(faults, brokenLicenceRules(sources[source.name + u"/ISM_OUTPUT.tsv"_s], rules, source, path));
    addFaults(faults, brokenRoutes(sources[source.name + u"/UPG_ROUTES.tsv"_s], rules, source, path));
    setDialogs(nullptr);
    return faults;
}
