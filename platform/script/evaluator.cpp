/*
 * Runs a parsed procedure by walking its tree: run takes the statements in order, execute acts on
 * each kind, and valueOf works out expressions by calling itself for their parts. A path starts at
 * a name in m_variables and goes on from object to object through callMember. Assignments change
 * only this evaluator's copy of the variables. Failures are thrown as Error, with m_line left at
 * the statement or branch that was being run.
 */
#include "platform/script/evaluator.h"

#include "platform/boxes/boxes.h"
#include "platform/error/error.h"
#include "platform/script/script.h"
#include "platform/script/values.h"
#include "platform/text/text.h"

#include <array>
#include <QCoreApplication>

using namespace Qt::StringLiterals;

namespace script {

namespace {

QObject *objectOf(const QVariant &value)
{
    if (!value.metaType().flags().testFlag(QMetaType::PointerToQObject))
        throw Error(Error::ObjectRequired);
    return value.value<QObject *>();
}

/// Text, kind and title; the kind is 16 for each icon in this order, plus the buttons.
QVariant showMessageBox(const QVariantList &arguments)
{
    static constexpr std::array icons{Icon::None, Icon::Critical, Icon::Question, Icon::Exclamation, Icon::Information};

    if (arguments.isEmpty() || arguments.size() > 3)
        throw Error(Error::WrongArgumentCount);
    // 36, which is vbYesNo + vbQuestion, splits into icon 36 / 16 = 2, the question, and buttons
    // 36 % 16 = 4.
    const int kind = toInt32(numberOf(arguments.value(1)));
    const int buttons = kind % 16;
    // Must come before the array is indexed and the number is cast; kinds from 80 on have no icon.
    if (kind < 0 || kind / 16 >= int(icons.size()) || buttons > int(Buttons::YesNo))
        throw Error(Error::InvalidArgument);

    const QString title = arguments.size() == 3 ? textOf(arguments[2]) : QCoreApplication::applicationName();
    const Answer answer = dialogs().ask({.text = textOf(arguments[0]),
        .icon = icons[kind / 16],
        .buttons = static_cast<Buttons>(buttons),
        .title = title});
    return static_cast<int>(answer);
}

}

Evaluator::Evaluator(const Variables &objects, int &line)
    : m_variables(objects)
    , m_line(line)
{
}

void Evaluator::run(const Block &block)
{
    for (const Statement &statement : block) {
        m_line = statement.line;
        std::visit([this](const auto &content) { execute(content); }, statement.content);
    }
}

void Evaluator::execute(const Assignment &assignment)
{
    const Step &target = assignment.target.back();
    const QVariant value = valueOf(assignment.value);
    // A single name sets or creates a variable. For a longer path everything but the last step is
    // followed to an object, whose member is then set; the value has been worked out before that.
    if (assignment.target.size() == 1)
        m_variables.insert(target.name.toLower(), value);
    else
        setMember(
            objectOf(follow(std::span(assignment.target).first(assignment.target.size() - 1))), target.name, value);
}

void Evaluator::execute(const Path &call)
{
    follow(call);
}

void Evaluator::execute(const Branches &branches)
{
    for (const Branch &branch : branches) {
        // Set for each condition tested, so that a failure in a later one names its own line.
        m_line = branch.line;
        if (flagOf(valueOf(branch.condition)))
            return run(branch.block);
    }
}

QVariant Evaluator::valueOf(const Expression &expression)
{
    return std::visit([this](const auto &content) { return valueOf(content); }, expression.content);
}

QVariant Evaluator::valueOf(const Chain &chain)
{
    // Strictly from left to right: 10, 3 and 2 with two subtractions give 7, then 5. There is one
    // operand more than operations, and every operand is evaluated.
    QVariant value = valueOf(chain.operands.front());
    for (std::size_t i = 0; i < chain.operations.size(); ++i)
        value = chain.operations[i](value, valueOf(chain.operands[i + 1]));
    return value;
}

QVariantList Evaluator::valuesOf(const std::vector<Expression> &expressions)
{
    QVariantList values;
    for (const Expression &expression : expressions)
        values.append(valueOf(expression));
    return values;
}

QVariant Evaluator::valueOf(const Step &start)
{
    const QString name = start.name.toLower();
    // Looked up before the variables, so a variable of this name could be set but not read.
    if (name == u"msgbox")
        return showMessageBox(valuesOf(start.arguments));
    if (!m_variables.contains(name))
        throw Error(Error::NoSuchMember, u"There is no name '%1'"_s.arg(start.name));
    return m_variables.value(name);
}

QVariant Evaluator::follow(std::span<const Step> path)
{
    QVariant value = valueOf(path.front());
    for (const Step &step : path.subspan(1))
        value = callMember(objectOf(value), step.name, valuesOf(step.arguments));
    return value;
}

}
