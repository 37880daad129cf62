/*
 * Reaches the members of a QObject by name through Qt's meta-object. A call looks for a property
 * first, and only when there is none for an invokable function that takes exactly as many
 * arguments as were given. Reading a member is a call without arguments and takes the same path.
 * New values and function arguments are converted to the declared type before Qt gets them, so one
 * that does not fit throws before anything is written or called.
 */
#include "platform/error/error.h"
#include "platform/script/script.h"
#include "platform/script/values.h"
#include "platform/text/text.h"

#include <QMetaMethod>
#include <QMetaProperty>
#include <vector>

using namespace Qt::StringLiterals;
using namespace script;

namespace {

bool sameName(QByteArrayView member, const QString &name)
{
    return name.compare(QLatin1StringView(member), Qt::CaseInsensitive) == 0;
}

Error memberError(Error::Platform number, const QString &name)
{
    return Error(number, u"%1: '%2'"_s.arg(Error(number).description, name));
}

// What every QObject has is left out of both searches: no script renames an object.

/// Not valid when there is no such property.
QMetaProperty findProperty(const QObject &object, const QString &name)
{
    const QMetaObject &type = *object.metaObject();
    for (int i = QObject::staticMetaObject.propertyCount(); i < type.propertyCount(); ++i)
        if (sameName(type.property(i).name(), name))
            return type.property(i);
    return {};
}

QMetaMethod findFunction(const QObject &object, const QString &name, qsizetype argumentCount)
{
    const QMetaObject &type = *object.metaObject();
    // A function of the right name with another number of parameters only makes the error more
    // exact. The search goes on, since an overload further down may still fit.
    auto missing = Error::NoSuchMember;
    for (int i = QObject::staticMetaObject.methodCount(); i < type.methodCount(); ++i) {
        const QMetaMethod function = type.method(i);
        // Signals and slots have other method types and are passed by, so a script reaches only
        // what is marked as invokable.
        if (function.methodType() != QMetaMethod::Method || !sameName(function.name(), name))
            continue;
        if (function.parameterCount() == argumentCount)
            return function;
        missing = Error::WrongArgumentCount;
    }
    throw memberError(missing, name);
}

/// An item of a collection, counted from 1.
QVariant item(const QVariant &collection, const QVariant &position)
{
    // Only a list of objects can be indexed. An argument given to any other property counts as one
    // too many.
    if (collection.metaType() != QMetaType::fromType<QObjectList>())
        throw Error(Error::WrongArgumentCount);
    const auto items = collection.value<QObjectList>();
    // The position is rounded like any whole number: "2.5" becomes 2, and that is index 1.
    return QVariant::fromValue(checkedItem(items, qsizetype(toInt32(numberOf(position))) - 1));
}

QVariant callFunction(QObject *object, const QMetaMethod &function, const QVariantList &arguments)
{
    static const auto anyType = QMetaType::fromType<QVariant>();

    // The call takes the address of its result, then of each argument in the parameter's own type.
    QList<QMetaType> types{function.returnMetaType()};
    // The first place receives the result and must already hold a value of the return type,
    // because the call writes into it.
    QVariantList values{types.first() == anyType ? QVariant() : QVariant(types.first())};
    for (int i = 0; i < function.parameterCount(); ++i) {
        types.append(function.parameterMetaType(i));
        // findFunction has matched the number of arguments, so at(i) stays within the list.
        values.append(convertedTo(types.last(), arguments.at(i)));
    }
    std::vector<void *> addresses;
    // Addresses are taken only when the list is complete, as appending may move its elements. For
    // a parameter of type QVariant the variant itself is passed, for others the data inside it.
    for (qsizetype i = 0; i < values.size(); ++i)
        addresses.push_back(types.at(i) == anyType ? &values[i] : values[i].data());

    QMetaObject::metacall(object, QMetaObject::InvokeMetaMethod, function.methodIndex(), addresses.data());
    return values.first();
}

}

QVariant member(QObject *object, const QString &name)
{
    return callMember(object, name, {});
}

void setMember(QObject *object, const QString &name, const QVariant &value)
{
    if (!object)
        throw Error(Error::ObjectNotSet);
    const QMetaProperty property = findProperty(*object, name);
    // A property that was not found is not writable either, so this one test refuses both missing
    // and read-only properties.
    if (!property.isWritable())
        throw memberError(Error::NoSuchMember, name);
    property.write(object, convertedTo(property.metaType(), value));
}

QVariant callMember(QObject *object, const QString &name, const QVariantList &arguments)
{
    if (!object)
        throw Error(Error::ObjectNotSet);
    const QMetaProperty property = findProperty(*object, name);
    if (!property.isValid())
        return callFunction(object, findFunction(*object, name, arguments.size()), arguments);
    // The only argument that a property can take is a position in its collection.
    if (arguments.size() > 1)
        throw memberError(Error::WrongArgumentCount, name);
    const QVariant value = property.read(object);
    return arguments.isEmpty() ? value : item(value, arguments.first());
}
