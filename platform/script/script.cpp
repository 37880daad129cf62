/*
 * Keeps a script's objects and procedures by lower-case name and runs a procedure through the
 * evaluator. Parsing and running both go through attempt, which lends the work a line variable and
 * records an Error before passing it on. Callers can therefore catch the error and still ask
 * failure() for its line.
 */
#include "platform/script/script.h"

#include "platform/error/error.h"
#include "platform/script/evaluator.h"
#include "platform/script/parser.h"

using namespace Qt::StringLiterals;

struct ScriptHost::Data {
    script::Variables objects;
    script::Procedures procedures;
    Failure failure;

    /// Does a piece of work that keeps the line it has reached, and notes where it failed.
    template <class Work> void attempt(const Work &work)
    {
        // Cleared first, so that a success does not show the failure of an earlier call.
        failure = {};
        int line = 0;
        try {
            work(line);
        } catch (const Error &error) {
            failure = {error.number, error.description, line};
            throw;
        }
    }
};

ScriptHost::ScriptHost()
    : d(std::make_unique<Data>())
{
}

ScriptHost::~ScriptHost() = default;

void ScriptHost::addObject(const QString &name, QObject *object)
{
    d->objects.insert(name.toLower(), QVariant::fromValue(object));
}

void ScriptHost::addCode(const QString &text)
{
    // Nothing is added unless the whole text parses. Procedures of the same name are replaced.
    d->attempt([&](int &line) { d->procedures.insert(script::Parser(text, line).readProcedures()); });
}

void ScriptHost::run(const QString &procedure)
{
    d->attempt([&](int &line) {
        const auto found = d->procedures.constFind(procedure.toLower());
        if (found == d->procedures.constEnd())
            throw Error(Error::NoSuchMember, u"There is no procedure '%1'"_s.arg(procedure));
        script::Evaluator(d->objects, line).run(*found);
    });
}

const ScriptHost::Failure &ScriptHost::failure() const
{
    return d->failure;
}
