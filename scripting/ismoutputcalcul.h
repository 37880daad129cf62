#pragma once

#include "platform/components/components.h"
#include "scripting/licencerules.h"
#include "scripting/shareddata.h"

#include <QList>

/// The same rules serve to calculate a licence and to write it.
using clsISMOutputCalculDetails = clsISMOutputDetails;

/// Makes the procedure that calculates what a licence reports, without writing anything. It knows the shared data as
/// "fromPrjData".
class SCRIPTING_EXPORT clsISMOutputCalcul : public Component {
    Q_OBJECT

public:
    clsSharedData SharedData;
    QList<clsISMOutputCalculDetails> colAllOutputCalculPerISM;

    /// Reads the rules of a licence in place of those read before. False: there are none.
    bool getISMOutputCalcul(const QString &ISM_Name);

    /// Makes the rules ready for the script. Once for each reading.
    bool replaceAlias();

    /// "ScriptZVI_...", or "" without rules. vindex is the licence's place in colSystemISMs, from 1.
    QString CreateScriptZVI(int vindex) const;

    /// Always "": these rules have no texts for the summary. Its procedures come from clsISMOutput.
    QString CreateScriptSummary(int /*vindex*/) const { return {}; }

private:
    LicenceRules m_rules;
    LicenceAliases m_aliases;
};
