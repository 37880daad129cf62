#pragma once

#include "platform/export.h"

#include <memory>
#include <QObject>
#include <QString>
#include <QVariant>

// Members of an object by name, in any letter case. Values are converted to the member's type by the rules for texts
// and numbers (platform/text); what cannot be converted throws TypeMismatch or Overflow.

/// The value of a property, or the result of a function without arguments.
PLATFORM_EXPORT QVariant member(QObject *object, const QString &name);
PLATFORM_EXPORT void setMember(QObject *object, const QString &name, const QVariant &value);
PLATFORM_EXPORT QVariant callMember(QObject *object, const QString &name, const QVariantList &arguments);

/// Runs the procedures of a generated script text. Make one for each run.
class PLATFORM_EXPORT ScriptHost {
public:
    ScriptHost();
    ~ScriptHost();

    /// Makes an object known to the script. It is not owned.
    void addObject(const QString &name, QObject *object);

    /// Parses the whole text; throws SyntaxError.
    void addCode(const QString &text);

    /// Runs a procedure. What it had set before a failure stays set.
    void run(const QString &procedure);

    struct Failure {
        qint32 number = 0;
        QString description;
        int line = 0;
    };

    /// What stopped the last call; number 0: nothing. Lines count from 1.
    const Failure &failure() const;

private:
    struct Data;
    std::unique_ptr<Data> d;
};
