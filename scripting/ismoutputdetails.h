#pragma once

#include "scripting/export.h"

#include <QString>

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
    qint16 Priority = 0; ///< stays 0: the place among the rules is the rank
    bool bMultiOutput = false; ///< has a second line in the summary
    bool bVisibleInSummary = false;
};

/// The name of a licence's procedure: "ScriptZVI_" and "H.323 ACCESS PORTS" make "ScriptZVI_H323ACCESSPORTS".
SCRIPTING_EXPORT QString licenceProcedure(const QString &prefix, const QString &licence);
