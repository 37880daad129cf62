#pragma once

#include <QStringList>

/// What a load has to tell.
struct SiteMessages {
    QStringList glbErrors; // a line with "ERROR" anywhere makes the summary critical; each summary empties the list
    QStringList glbQuestionLog; // question and answer are two items, in the order asked
    bool glbLoadWarnings = false;
    bool glbLoadErrorsState = false; // a summary of this load was critical
    QString glbErrFileName; // empty: named after the chosen file
};
