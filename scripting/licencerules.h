#pragma once

#include "scripting/export.h"

#include <functional>
#include <QList>
#include <QString>
#include <QStringList>

class clsSharedData;

/// What a licence reports, and when: one of its rules. An expression that the table lacks is the text "-".
struct clsISMOutputDetails {
    QString ISM_Name;
    QString Condition;
    QString Output_ZVI_Text;
    QString Output_ZVI_Ref;
    QString Output_Summary_Text1;
    QString Output_Summary_Ref1;
    QString Output_Summary_Text2;
    QString Output_Summary_Ref2;
    QString PlainCalculation; ///< the quantity before any allocation
    QString Comment;
    bool bMultiOutput = false; ///< has a second line in the summary
    bool bVisibleInSummary = false;
};

/// The name of a licence's procedure: "ScriptZVI_" and "H.323 ACCESS PORTS" make "ScriptZVI_H323ACCESSPORTS".
SCRIPTING_EXPORT QString licenceProcedure(const QString &prefix, const QString &licence);

/// Reads the rules of a licence, the first to be tried first, in place of those in the list. False: it has none.
bool readLicenceRules(const clsSharedData &data, const QString &licence, QList<clsISMOutputDetails> &rules);

/// Puts the words of the script language and the places of the licences in the rules. False: the licence is unknown.
bool replaceLicenceAliases(const clsSharedData &data, QList<clsISMOutputDetails> &rules);

using RuleLines = std::function<QStringList(const clsISMOutputDetails &rule)>;

/// A procedure that does the lines of the first rule whose condition holds; "" without rules.
QString licenceScript(
    const QString &prefix, const QList<clsISMOutputDetails> &rules, const RuleLines &linesOf, const QString &message);

/// Code that begins with a member of the licence at a place: "sReported = ".
QString licenceLine(int vindex, const QString &code);

/// Takes the quantity over into the licence.
QString reportLine(int vindex, const QString &quantity);
