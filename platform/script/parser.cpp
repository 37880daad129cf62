/*
 * Builds the tree of a script by recursive descent over a list of tokens. readProcedures reads
 * each Sub, readBlock its statements, and readExpression goes down one operator level at a time
 * until it reaches an operand. take moves on only when the wanted word or sign comes, while expect
 * throws when it does not. The position never passes the closing TextEnd, so next() always has a
 * token to show.
 */
#include "platform/script/parser.h"

#include "platform/error/error.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace script {

namespace {

/// Deeper brackets and blocks would use up the stack, here and when the script runs.
constexpr int MaximumDepth = 100;

bool isSame(QStringView a, QStringView b)
{
    return a.compare(b, Qt::CaseInsensitive) == 0;
}

bool isReserved(QStringView word)
{
    // These are refused as names behind a point, too, because readName serves every step of a
    // path.
    static constexpr QStringView reserved[] = {
        u"Sub", u"End", u"Dim", u"If", u"Then", u"ElseIf", u"Else", u"Or", u"And", u"Not"};
    return std::ranges::any_of(reserved, [word](QStringView other) { return isSame(word, other); });
}

bool isMessageBox(const Path &path)
{
    // Only a path of this single step is the message box. Behind a point it is a member like
    // others.
    return path.size() == 1 && isSame(path.front().name, u"MsgBox");
}

}

// The lexer gets the caller's variable as well, so a text that cannot be cut up reports its line
// in the same way.
Parser::Parser(const QString &text, int &line)
    : m_line(line)
    , m_tokens(readTokens(text, line))
{
}

Procedures Parser::readProcedures()
{
    Procedures procedures;
    while (next().kind != Token::TextEnd) {
        if (!atLineEnd()) {
            expect(u"Sub");
            const QString name = readName().toLower();
            expect(u"(");
            expect(u")");
            expectLineEnd();
            // A later Sub of the same name, in any letter case, replaces the earlier one.
            // readBlock stops in front of End and leaves it to be checked here.
            procedures.insert(name, readBlock());
            expect(u"End");
            expect(u"Sub");
        }
        expectLineEnd();
    }
    return procedures;
}

Block Parser::readBlock()
{
    const auto depth = goDeeper();

    Block block;
    // The closing word is not taken, since only the caller knows which one fits. An ElseIf outside
    // an If thus fails where "End" is expected.
    while (next().kind != Token::TextEnd && !comes(u"End") && !comes(u"ElseIf") && !comes(u"Else")) {
        if (take(u"Dim")) {
            // A variable is known from its first value on.
            do
                readName();
            while (take(u","));
        } else if (take(u"If")) {
            // Braces are worked out from left to right, so the line is noted before readBranches
            // moves on.
            block.push_back({next().line, readBranches()});
        } else if (!atLineEnd()) {
            block.push_back(readCallOrAssignment());
        }
        expectLineEnd();
    }
    return block;
}

Branches Parser::readBranches()
{
    Branches branches;
    do {
        const int line = next().line;
        Expression condition = readExpression();
        expect(u"Then");
        expectLineEnd();
        branches.push_back({line, std::move(condition), readBlock()});
    } while (take(u"ElseIf"));

    if (take(u"Else")) {
        const int line = next().line;
        expectLineEnd();
        // An ElseIf behind Else is not looked for again: it ends this block and fails at the "End"
        // below.
        branches.push_back({line, {QVariant(true)}, readBlock()});
    }
    expect(u"End");
    expect(u"If");
    return branches;
}

Statement Parser::readCallOrAssignment()
{
    const int line = next().line;
    Path path = readPath(Place::BeginsStatement);
    auto &arguments = path.back().arguments;
    if (!isMessageBox(path)) {
        // Only a target whose last step has no arguments can be assigned to. "a.b(1) = 2" goes on
        // as a call and fails at the "=".
        if (arguments.empty() && take(u"="))
            return {line, Assignment{std::move(path), readExpression()}};
        // No "=" has come, so this throws. A single name other than MsgBox is no statement by
        // itself.
        if (path.size() == 1)
            expect(u"=");
    }
    // Arguments without brackets run to the end of the line. Where bracketed ones were found,
    // nothing more is read, and the caller's expectLineEnd refuses what follows.
    if (arguments.empty() && !atLineEnd())
        arguments = readArguments();
    return {line, std::move(path)};
}

Path Parser::readPath(Place place)
{
    Path path;
    do {
        path.push_back({readName(), {}});
        // "WriteLine ("a") & b" has one argument that only begins with a bracket.
        const bool beginsArgument = place == Place::BeginsStatement && next().afterBlank;
        // The first name is a variable or an object and takes no brackets, except MsgBox. Inside
        // an expression a blank before the bracket makes no difference.
        if ((path.size() > 1 || isMessageBox(path)) && comes(u"(") && !beginsArgument)
            path.back().arguments = readBracketedArguments();
    } while (take(u"."));
    return path;
}

std::vector<Expression> Parser::readArguments()
{
    std::vector<Expression> arguments;
    do
        arguments.push_back(readExpression());
    while (take(u","));
    return arguments;
}

std::vector<Expression> Parser::readBracketedArguments()
{
    expect(u"(");
    if (take(u")"))
        return {};
    auto arguments = readArguments();
    expect(u")");
    return arguments;
}

Expression Parser::readExpression(std::size_t level)
{
    // Behind the last level come the operands, which ends the recursion.
    if (level == operatorLevels().size())
        return readOperand();

    Expression first = readExpression(level + 1);
    // Without an operator of this level the operand goes up as it is, so a single value is not
    // wrapped once per level.
    Operation operation = takeOperator(level);
    if (!operation)
        return first;

    Chain chain;
    chain.operands.push_back(std::move(first));
    // "10 - 3 - 2" becomes the operands 10, 3, 2 and two subtractions, to be worked out from the
    // left as 5. There is always one operand more than operations.
    for (; operation; operation = takeOperator(level)) {
        chain.operations.push_back(operation);
        chain.operands.push_back(readExpression(level + 1));
    }
    return {std::move(chain)};
}

Operation Parser::takeOperator(std::size_t level)
{
    for (const Operator &candidate : operatorLevels()[level])
        if (take(candidate.sign))
            return candidate.apply;
    return nullptr;
}

Expression Parser::readOperand()
{
    // Brackets, signs, Not and nested arguments all come back through here, so this one place
    // limits how deep an expression goes.
    const auto depth = goDeeper();

    // Not takes in a whole comparison but no And or Or: "Not a = b And c" is "(Not (a = b)) And
    // c".
    if (take(u"Not"))
        return {Chain{{{QVariant()}, readExpression(ComparisonLevel)}, {invert}}};
    // The sign belongs to the next operand alone, so "-2 * 3" is (-2) * 3. The empty value on the
    // left counts as 0.
    if (take(u"-"))
        return {Chain{{{QVariant()}, readOperand()}, {subtract}}};
    if (take(u"(")) {
        Expression inner = readExpression();
        expect(u")");
        return inner;
    }
    if (next().kind == Token::Value)
        return {m_tokens[m_position++].value};
    return {readPath(Place::InExpression)};
}

QScopedValueRollback<int> Parser::goDeeper()
{
    if (m_depth == MaximumDepth)
        fail(u"too many brackets or blocks in one another"_s);
    // The old depth returns when the result is destroyed, also when an error is thrown. Callers
    // must keep the result in a variable, or the depth falls back at once.
    return QScopedValueRollback(m_depth, m_depth + 1);
}

QString Parser::readName()
{
    if (next().kind != Token::Word || isReserved(next().text))
        fail(u"name or value expected"_s);
    return m_tokens[m_position++].text.toString();
}

bool Parser::comes(QStringView wordOrSign) const
{
    // The kind is tested so that a quoted text "Then" is not taken for the word.
    return (next().kind == Token::Word || next().kind == Token::Sign) && isSame(next().text, wordOrSign);
}

bool Parser::take(QStringView wordOrSign)
{
    const bool found = comes(wordOrSign);
    m_position += found;
    return found;
}

void Parser::expect(QStringView wordOrSign)
{
    if (!take(wordOrSign))
        fail(u"%1 expected"_s.arg(wordOrSign));
}

bool Parser::atLineEnd() const
{
    return next().kind == Token::LineEnd || next().kind == Token::TextEnd;
}

void Parser::expectLineEnd()
{
    if (!atLineEnd())
        fail(u"end of line expected"_s);
    // TextEnd is not passed, so the last line of a script needs no line break.
    m_position += next().kind == Token::LineEnd;
}

void Parser::fail(const QString &what)
{
    // The line is that of the token that did not fit, which has not been taken yet.
    m_line = next().line;
    throw Error(Error::SyntaxError, u"Syntax error: "_s + what);
}

}
