#pragma once

#include <QStringList>

/// What a load has to tell.
struct SiteMessages {
    QStringList glbErrors; // a line with "ERROR" anywhere makes the summary critical; each summary empties the list
    QStringList glbQuestionLog; // question and answer are two items, in the order asked
    bool glbLoadWarnings = false;
    bool glbLoadErrorsState = false; // a summary of this load was critical
    QString glbErrFileName; // empty: named after the chosen file

    static void members(auto &self, auto &&visit)
    {
        visit("glbErrors", self.glbErrors);
        visit("glbQuestionLog", self.glbQuestionLog);
        visit("glbLoadWarnings", self.glbLoadWarnings);
        visit("glbLoadErrorsState", self.glbLoadErrorsState);
        visit("glbErrFileName", self.glbErrFileName);
    }
};
