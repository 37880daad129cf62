#pragma once

#include "platform/database/database.h"
#include "platform/error/error.h"

#include <QList>
#include <QString>
#include <QStringList>

class clsSharedData;

// What the generators share: reading the rule tables, replacing alias words, building the text of a procedure.

/// The rows of a rule table; throws when there are none.
QList<Row> readRules(const clsSharedData &data, const QString &sql, const QVariantList &values = {});

struct AliasWord {
    QString word;
    QString by;
};

/// The alias words for the texts of one rule column, in the order of their table.
QList<AliasWord> readAliases(const clsSharedData &data, const QString &table, const QString &column);

/// Applies the replacements one after the other, each to what the one before has left.
QString replaced(QString text, const QList<AliasWord> &replacements);

/// The first condition of a chain opens it, the others follow.
QString conditionLine(bool first, const QString &condition);

/// A procedure around a chain of conditions. Its message appears when none of them holds.
QString procedureText(const QString &name, const QStringList &body, const QString &message);

/// Runs a step that reports nothing but whether it was done.
template <class Step> bool succeeds(const Step &step)
{
    try {
        step();
        return true;
    } catch (const Error &) {
        return false;
    }
}
