/*
 * Turns one script text into the tree that the evaluator runs. The constructor cuts up the whole
 * text, and readProcedures then goes through the tokens once, so a parser serves for a single text
 * and a single call.
 */
#pragma once

#include "platform/script/lexer.h"
#include "platform/script/tree.h"

#include <QScopedValueRollback>

namespace script {

class Parser {
public:
    /// On a SyntaxError `line` is the line that is wrong.
    Parser(const QString &text, int &line);

    Procedures readProcedures();

private:
    // Where a statement begins, arguments may stand without brackets, so a blank before "("
    // decides whose bracket it is.
    enum class Place { InExpression, BeginsStatement };

    Block readBlock();
    Branches readBranches();
    Statement readCallOrAssignment();
    Path readPath(Place place);
    std::vector<Expression> readArguments();
    std::vector<Expression> readBracketedArguments();
    Expression readExpression(std::size_t level = 0);
    Operation takeOperator(std::size_t level); ///< nullptr: none comes
    Expression readOperand();
    QString readName();
    QScopedValueRollback<int> goDeeper(); ///< for as long as the result lives

    const Token &next() const { return m_tokens[m_position]; }
    bool comes(QStringView wordOrSign) const;
    bool take(QStringView wordOrSign);
    void expect(QStringView wordOrSign);
    bool atLineEnd() const;
    void expectLineEnd();
    [[noreturn]] void fail(const QString &what);

    // Belongs to the caller and must outlive the parser.
    int &m_line;
    std::vector<Token> m_tokens;
    std::size_t m_position = 0;
    // Counts the blocks and operands now open in one another.
    int m_depth = 0;
};

}
