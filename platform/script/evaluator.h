#pragma once

#include "platform/script/tree.h"

#include <span>

namespace script {

/// Objects and variables by their names in lower case.
using Variables = QHash<QString, QVariant>;

/// One run of a procedure.
class Evaluator {
public:
    /// `line` follows the run, so that it names the line of a failure.
    Evaluator(const Variables &objects, int &line);

    void run(const Block &block);

private:
    void execute(const Assignment &assignment);
    void execute(const Path &call);
    void execute(const Branches &branches);

    QVariant valueOf(const Expression &expression);
    QVariant valueOf(const QVariant &constant) { return constant; }
    QVariant valueOf(const Path &path) { return follow(path); }
    QVariant valueOf(const Chain &chain);
    QVariant valueOf(const Step &start);
    QVariantList valuesOf(const std::vector<Expression> &expressions);
    QVariant follow(std::span<const Step> path);

    Variables m_variables;
    int &m_line;
};

}
