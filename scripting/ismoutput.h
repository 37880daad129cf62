#pragma once

#include "platform/components/components.h"
#include "scripting/licencerules.h"
#include "scripting/shareddata.h"

#include <QList>

/// Makes the procedures that write a licence into the summary and the order file. They know the shared data as
/// "fromPrjData" and the order file as "fromPrjTs".
/// vindex is the licence's place in colSystemISMs, from 1. A script without rules is "".
class SCRIPTING_EXPORT clsISMOutput : public Component {
    Q_OBJECT

public:
    clsSharedData SharedData;
    QList<clsISMOutputDetails> colAllOutputPerISM;

    /// Reads the rules of a licence in place of those read before. False: there are none.
    bool getISMOutput(const QString &ISM_Name);

    /// Makes the rules ready for a script. Once for each reading.
    bool replaceAlias();

    /// "ScriptSummary_...": the licence's lines in the summary, its quantity, and whether it is calculated again.
    QString CreateScriptSummary(int vindex) const;

    /// "ScriptforACDAST...": the quantity before any allocation.
    QString CreateScriptforACDAST(int vindex) const;

    /// "ScriptZVI_...": the licence's line in the order file, and its quantity.
    QString CreateScriptZVI(int vindex) const;

private:
    LicenceRules m_rules;
    LicenceAliases m_aliases;
};
