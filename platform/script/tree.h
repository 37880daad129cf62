#pragma once

#include "platform/script/operators.h"

#include <QHash>
#include <variant>

// A script as the parser leaves it for the evaluator.
namespace script {

struct Expression;

struct Step {
    QString name;
    std::vector<Expression> arguments;
};

/// "fromPrjData.colSystemISMs(5).sLeft". It begins with a variable, an object or MsgBox.
using Path = std::vector<Step>;

/// Operators that bind alike, worked out from the left. A long sum is one flat chain, not a deep tree.
struct Chain {
    std::vector<Expression> operands;
    std::vector<Operation> operations;
};

struct Expression {
    std::variant<QVariant, Path, Chain> content;
};

struct Assignment {
    Path target;
    Expression value;
};

struct Statement;
using Block = std::vector<Statement>;

struct Branch {
    int line;
    Expression condition;
    Block block;
};

/// If with its ElseIf and Else, whose condition is True.
using Branches = std::vector<Branch>;

struct Statement {
    int line;
    std::variant<Assignment, Path, Branches> content; ///< a path alone is a call
};

/// By their names in lower case.
using Procedures = QHash<QString, Block>;

}
